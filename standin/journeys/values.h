#pragma once
#include "client/base/text.h"
#include "standin/journal.h"
#include "standin/journeys/words.h"
#include <string>
#include <string_view>
#include <vector>

// What `set` writes and `is` reads.
namespace journey {
using Texts = std::vector<std::string>;

// How long a value lasts that a journey has set.
enum class Lasts {
    ALWAYS,      // in every run
    UNTIL_SAVED, // or until the game has saved its own settings
    IN_FOLDER,   // the game's folder keeps it
    IN_MATCHES,  // in every run, once there is a match to set it in
    IN_GAME      // until a new game begins
};

// A name that ends in a dot begins those of a family: "rule." those of "rule.matchframes" and all others. What belongs
// to a fighter stands here once, as "fighter.joint.".
struct Name {
    std::string rest; // what follows in a family
    int player = 0;   // for a fighter's
};
struct Value {
    std::string_view name;
    Lasts lasts;
    Texts (*read)(const Name& name);
    void (*write)(const Name& name, Words& words); // none for what can only be read
};
extern const std::vector<Value> settingValues, fightValues;

Lasts lasting(const std::string& name);
void set(Words& words);
Texts read(const std::string& name);

template <class... N>
Texts listed(N... numbers) {
    return {num(double(numbers))...};
}
}
