#pragma once
#include "client/base/text.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What is owned and what is sold, each as its line, cut into values. These are the places of those that count here.
using Line = std::vector<std::string>;
enum Owned {
    INVENTID = 1,
    ITEMID,
    LEVEL,
    FLAME_NAME,
    ACTIVATEABLE,
    FLAME_ID,
    PART,
    ACTIVE = 9,
    TRADEABLE,
    UPLOADABLE,
    SET,
    UNPACKABLE = 15,
    GAMES,
    MAX_LEVEL = 19,
    EFFECTS,
    EFFECT_COLORS,        // of glow, ripples and shift
    EFFECT_FORMS = 24,    // a digit for each effect, for the service alone
    FLAME = EFFECT_FORMS, // of a flame its settings
    OWNED_VALUES = 24
};
enum Sold { CATEGORY = 1, SOLD_ID = 3, NAME, DOLLARS = 7, INGAME = 15, COLOR = 16, CONTENTS = 20, SOLD_VALUES = 21 };

std::vector<Line> linesWith(std::string_view text, size_t last, std::string_view tag = {}); // that have a value there
std::string written(const std::vector<Line>& lines);
std::string dateToday(); // "2030-01-31"

Line soldAs(std::string_view item);
Line* withId(std::vector<Line>& items, std::string_view id);

// Effects are fused into colours, and come in forms.
namespace effects {
std::string details(const Line& item);                                  // the forms that an item's effects can take
std::string fuse(std::vector<Line>& items, const Line& idsAndPrice);    // "107;124;500"
std::string upgrade(std::vector<Line>& items, std::string_view orders); // "107;12;0|107;22;2|"
std::string lineFor(int slot, const Line& item);                        // of the fighter's customs
}

// What players have forged: game/service/flames.txt, a line each.
namespace flames {
std::optional<std::string> answer(std::string_view request);
}

// The pictures that players upload: an item's lies below its id.
namespace textures {
std::string take(const std::string& id, const std::string& file, int width = 0, int height = 0); // the reply
std::optional<std::string> of(const std::string& id);
void remove(const std::string& id);
}

void wear(const std::vector<Line>& items); // the fighter's customs follow from what is active
