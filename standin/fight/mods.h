#pragma once
#include "standin/fight/rules.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A mod's file, below data/mod: a rule a line, its name and its value, and the blocks of its objects. Rules that it
// leaves out are those of classic.mvm.
struct Mod {
    Rules rules;
    std::vector<std::string> lines; // for fighters::setObjects
};

namespace mods {
// By its path below the mods' folder or by its file's name alone; ".mvm" may be left out. Nothing, and a line in the
// log, when there is none.
std::optional<Mod> read(std::string_view name);
Mod classic();
}
