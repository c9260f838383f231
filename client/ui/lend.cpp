#include "client/ui/lend.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "engine/options.h"
#include <algorithm>
#include <map>

namespace {

struct Loan {
    const UIElement* borrower;
    int value;
};
struct Lent {
    int own; // the player's value
    std::vector<Loan> loans;
};
std::map<std::string, Lent> lent;

// Nothing for an option that is the player's.
Lent* findLent(const std::string& name) {
    const auto option = lent.find(name);
    if (option == lent.end()) return nullptr;
    if (get_option(name) == option->second.loans.back().value) return &option->second;
    lent.erase(option); // he has changed it
    return nullptr;
}

void giveBack(const std::string& name, const UIElement* borrower) {
    Lent* option = findLent(name);
    if (!option) return;
    std::erase_if(option->loans, [=](const Loan& loan) { return loan.borrower == borrower; });
    set_option(name, option->loans.empty() ? option->own : option->loans.back().value);
    if (option->loans.empty()) lent.erase(name);
}

// ---- The world's shader

struct Shader {
    std::string file;
    std::vector<Color> settings = {};
};
struct ShaderLoan {
    const UIElement* borrower;
    Shader before;
};
std::vector<ShaderLoan> shaderLoans; // each one's over that of the one before
std::string shaderFile;              // the last one's

void loadShader(const std::string& file) {
    shaderFile = file;
    runCmd("lws " + file, false, CMD_ECHO_FORCE_DISABLED); // without a word about it in the chat
}
Shader shaderNow() {
    Shader now{shaderFile};
    for (int id = 0; id < ShaderOptionId::NUM_SHADER_OPTIONS; ++id) now.settings.push_back(get_shader_option(id));
    return now;
}
void showShader(const Shader& shader) {
    loadShader(shader.file);
    std::vector<int> changed; // by the player, or by whoever had lent it
    for (int id = 0; id < int(shader.settings.size()); ++id)
        if (!(get_shader_option(id) == shader.settings[size_t(id)])) changed.push_back(id);
    for (const int id : changed) set_shader_option(id, shader.settings[size_t(id)], id == changed.back());
}

// The player's own, as the game's settings name it.
std::string GetDefaultWorldShader() {
    constexpr std::string_view word = "customworldshader ";
    for (const std::string& line : Files::Open("../custom.cfg").readAll()) {
        if (!line.starts_with(word)) continue;
        const std::string name = replaced(replaced(line.substr(word.size()), "\"", ""), "data/shader/", "");
        return name.size() < 5 ? "default.inc" : name;
    }
    return "default.inc"; // he has never saved any
}

void giveShaderBack(const UIElement* borrower) {
    const auto loan = std::ranges::find(shaderLoans, borrower, &ShaderLoan::borrower);
    if (loan == shaderLoans.end()) return;
    const Shader before = std::move(loan->before);
    const auto next = shaderLoans.erase(loan);
    next == shaderLoans.end() ? showShader(before) : void(next->before = before);
}
}

void lendOption(const ElementRef& borrower, const std::string& name, int value) {
    Lent* option = findLent(name);
    if (!option) option = &(lent[name] = {get_option(name), {}});
    set_option(name, value);
    const bool hadIt = std::erase_if(option->loans, [&](const Loan& loan) { return loan.borrower == borrower.get(); });
    option->loans.push_back({borrower.get(), get_option(name)});
    if (!hadIt) borrower->atEnd([name, b = borrower.get()] { giveBack(name, b); });
}

void lendShader(const ElementRef& borrower, const std::string& file) {
    if (shaderLoans.empty()) shaderFile = GetDefaultWorldShader();
    if (shaderLoans.empty() || shaderLoans.back().borrower != borrower.get()) {
        giveShaderBack(borrower.get()); // to the one above him
        shaderLoans.push_back({borrower.get(), shaderNow()});
        borrower->atEnd([b = borrower.get()] { giveShaderBack(b); });
    }
    if (!file.empty()) loadShader(file);
}
void chooseShader(const std::string& file) {
    loadShader(file);
    for (ShaderLoan& loan : shaderLoans) loan.before = shaderNow();
}

void saveOptions() {
    const Shader shader = shaderNow();
    if (!shaderLoans.empty()) showShader(shaderLoans.front().before);
    for (const auto& [name, option] : std::map(lent))
        if (findLent(name)) set_option(name, option.own);
    save_custom_config();
    for (const auto& [name, option] : lent) set_option(name, option.loans.back().value);
    if (!shaderLoans.empty()) showShader(shader);
}
