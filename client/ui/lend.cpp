#include "client/ui/lend.h"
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
}

void lendOption(const ElementRef& borrower, const std::string& name, int value) {
    Lent* option = findLent(name);
    if (!option) option = &(lent[name] = {get_option(name), {}});
    set_option(name, value);
    const bool hadIt = std::erase_if(option->loans, [&](const Loan& loan) { return loan.borrower == borrower.get(); });
    option->loans.push_back({borrower.get(), get_option(name)});
    if (!hadIt) borrower->atEnd([name, b = borrower.get()] { giveBack(name, b); });
}

void saveOptions() {
    for (const auto& [name, option] : std::map(lent))
        if (findLent(name)) set_option(name, option.own);
    save_custom_config();
    for (const auto& [name, option] : lent) set_option(name, option.loans.back().value);
}
