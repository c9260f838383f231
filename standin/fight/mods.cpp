#include "standin/fight/mods.h"
#include "client/base/text.h"
#include "engine/files.h"
#include "engine/rulenames.h"
#include "standin/fight/course.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>
#include <sstream>

namespace {

constexpr std::string_view ofObjects[] = {"env_obj", "shape",    "pos",  "color", "rot",
                                          "sides",   "material", "mass", "flag"};

// "loadmod" names a mod at the root "/judo.mvm", a replay perhaps "data/mod/judo.mvm".
std::optional<std::string> locate(std::string_view name) {
    if (name.starts_with("data/mod/")) name.remove_prefix(9);
    while (name.starts_with('/')) name.remove_prefix(1);
    if (name.empty()) return {};
    if (const auto found = find_mod(name); found && found->ends_with(".mvm")) return found;
    return name.ends_with(".mvm") ? std::nullopt : find_mod(std::string(name) + ".mvm");
}

// Adds what the file says: its rules, and as they are the lines that are none.
void apply(Mod& mod, const std::string& file) {
    std::istringstream in(folder::read("data/mod/" + file).value_or(""));
    mod.rules.mod = file;
    mod.lines.clear();
    for (std::string line; std::getline(in, line);) {
        line.erase(line.find_last_not_of(" \t\r") + 1);
        const size_t first = std::min(line.find_first_not_of(" \t"), line.size());
        const size_t end = std::min(line.find_first_of(" \t", first), line.size());
        const std::string_view word = std::string_view(line).substr(first, end - first);
        if (word.empty() || word.starts_with('#') || std::ranges::find(ofObjects, word) != std::end(ofObjects))
            mod.lines.push_back(line);
        else if (!rulebook::set(mod.rules, word, std::string_view(line).substr(std::min(end + 1, line.size()))))
            log_line("mod " + file + ": \"" + line + "\" is no rule");
    }
}
}

Mod mods::classic() {
    Mod mod;
    apply(mod, "classic.mvm");
    return mod;
}

std::optional<Mod> mods::read(std::string_view name) {
    const auto file = locate(name);
    if (!file) {
        log_line("there is no mod " + std::string(name));
        return {};
    }
    Mod mod = classic();
    if (*file == "classic.mvm") return mod;
    apply(mod, *file);
    return mod;
}

bool export_mod(std::string_view path) {
    journal::call("export_mod", path);
    std::string text;
    for (const std::string_view rule : GameRuleName::all)
        if (const std::string value = rulebook::text(match::rules, rule); !value.empty())
            text += std::string(rule) + " " + value + "\n";
    for (const std::string& line : match::objectLines) text += line + "\n";
    return folder::write(path, text);
}
