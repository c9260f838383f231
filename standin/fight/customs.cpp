#include "client/base/outside.h"
#include "client/base/text.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "standin/fight/anatomy.h"
#include "standin/fight/appearance.h"
#include "standin/fight/numbers.h"
#include "standin/folder.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <sstream>

// A player's customs: a thing a line, its name, "0;" and the values. What is missing or broken stays as it was.

namespace {
constexpr const char* pictures[] = {"head",      "breast",  "chest",    "stomach",   "groin",  "r_pec",  "r_biceps",
                                    "r_triceps", "l_pec",   "l_biceps", "l_triceps", "r_hand", "l_hand", "r_butt",
                                    "l_butt",    "r_thigh", "l_thigh",  "l_leg",     "r_leg",  "r_foot", "l_foot"};

int colorAt(const std::vector<double>& values, size_t i) {
    const double color = i < values.size() ? values[i] : 0;
    return color > 0 && color < int(COLORS::NUM_COLORS) ? static_cast<int>(color) : 0;
}

void readEffect(DrawEffect& effect, std::vector<double> values) {
    values.resize(9);
    if (values[0] != 1) return; // not worn
    effect = {.id = toInt(values[1]),
              .glowColor = colorAt(values, 2),
              .glowIntensity = values[3],
              .ditherPixelSize = values[4],
              .rippleScale = values[5],
              .rippleColor = colorAt(values, 6),
              .shiftColor = colorAt(values, 7),
              .shiftPeriod = values[8]};
}

// "OBJ0" and "OBJJOINT0", worn or not, colour, alpha, textured, as big as the part, in its place.
void readModel(Look& look, const std::string& folder, std::string_view name, std::vector<double> values) {
    name.remove_prefix(3);
    const bool onJoint = name.starts_with("JOINT");
    if (onJoint) name.remove_prefix(5);
    const int id = toInt(numberOr(name, -1)), place = onJoint ? Look::firstJoint + id : id;
    values.resize(6);
    if (values[0] != 1 || id < 0 || id >= (onJoint ? 20 : 21)) return;
    look.models[place] = {.file = folder + "/" + looks::modelName(place),
                          .color = colorAt(values, 1),
                          .alpha = toInt(values[2]),
                          .dynamic = values[4] == 1,
                          .partless = values[5] == 1};
}

void readHair(Look& look, const std::vector<double>& values) {
    HairSettings strand = {};
    for (size_t i = 0; i < std::min(values.size(), strand.size()); ++i) strand[i] = toInt(values[i]);
    if (strand[0] >= 0 && strand[0] < int(look.hair.size())) look.hair[size_t(strand[0])] = strand;
}

void readCustom(Look& look, const std::string& folder, std::string_view name, std::string_view text, size_t& flames) {
    const std::vector<double> values = numbersIn(text);
    if (name == "FORCOL")
        for (JointColors& joint : look.joints) joint.force = colorAt(values, 1);
    if (name == "RELCOL")
        for (JointColors& joint : look.joints) joint.relax = colorAt(values, 1);
    if (name == "GRADCOL1") look.gradientPrimary = colorAt(values, 1);
    if (name == "GRADCOL2") look.gradientSecondary = colorAt(values, 1);
    if (name == "BODCOL") look.torso = colorAt(values, 3);
    if (name == "BLOODCOL") look.blood = colorAt(values, 0);
    if (name == "GHOSTCOL") look.ghost = colorAt(values, 0);
    if (name == "DQCOL") look.groundImpact = colorAt(values, 0);
    if (name == "HAIRCOL") look.hairColor = colorAt(values, 0);
    if (name.size() == 6 && name.starts_with("TRAIL") && name[5] >= '0' && name[5] <= '3' && colorAt(values, 0))
        look.trails[size_t(name[5] - '0')] = get_color_rgba(colorAt(values, 0));
    if (name == "HAIR") readHair(look, values);
    if (name == "TEXBODY") {
        const std::vector<double> textures = numbersIn(text, 1);
        for (size_t i = 0; i < look.textures.size(); ++i)
            look.textures[i] = i < textures.size() && textures[i] == 0 ? folder + "/" + pictures[i] + ".tga" : "";
    }
    if (name.size() == 7 && name.starts_with("EFFECT") && name[6] >= '0' && name[6] <= '3')
        readEffect(look.effects[name[6] - '0'], values);
    if (name.starts_with("OBJ")) readModel(look, folder, name, values);
    if (name.starts_with("FLAME") && flames < look.flames.size()) { // their order counts, not the digit in the name
        auto& settings = look.flames[flames++].settings;
        for (size_t i = 0; i < std::min(values.size(), settings.size()); ++i) settings[i] = toInt(values[i]);
    }
}
}

std::string looks::modelName(int place) {
    if (place < Look::firstJoint) return pictures[place];
    std::string name = "j_" + lower(anatomy::hinges[place - Look::firstJoint].name);
    std::ranges::replace(name, ' ', '_');
    return name;
}

void looks::dress(const std::vector<std::string>& names) {
    for (size_t player = 0; player < all.size(); ++player) {
        const Look before = all[player];
        wear(int(player), player < names.size() ? bareName(names[player]) : std::string_view());
        if (all[player].customs == before.customs) all[player].flames = before.flames;
    }
}

void looks::wear(int player, std::string_view name) {
    Look& look = of(player);
    look = {};
    if (name.empty()) return; // a guest
    std::string folder = customFolder(name);
    if (folder.empty()) return log_line("No player can be called \"" + commandText(name) + "\"");
    folder.erase(0, 3); // the "../" that scripts need
    look.customs = folder;
    std::istringstream lines(folder::read(folder + "/item.dat").value_or(""));
    size_t flames = 0;
    for (std::string line; std::getline(lines, line);) {
        const size_t blank = line.find(' ');
        if (blank == line.npos || line.find(';') != blank + 2) continue;
        readCustom(look, folder, line.substr(0, blank), line.substr(blank + 3), flames);
    }
}
