#include "client/base/files.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "client/data/customsfile.h"
#include "client/data/player.h"
#include <span>

std::vector<std::string> customsLines(std::string_view player) {
    const std::string folder = customFolder(player);
    return folder.empty() ? std::vector<std::string>() : Files::Open(folder + "/item.dat").readAll();
}

namespace {

using Values = std::span<const std::string_view>;
std::string_view at(Values values, size_t i) { return i < values.size() ? values[i] : std::string_view(); }

// A line's word, and in "OBJ12" the number that ends it; without one it is beyond every list.
struct Tag {
    std::string_view word;
    size_t number;
};
Tag tagOf(std::string_view text) {
    const size_t length = text.find_last_not_of("0123456789") + 1;
    return {text.substr(0, length), size_t(wholeNumber(text.substr(length), 99, -1))};
}

int color(std::string_view text, int otherwise = 0) {
    const int id = wholeNumber(text, COLORS::NUM_COLORS - 1);
    return id ? id : otherwise;
}
void readColor(std::string_view word, Values values, PlayerInfoCustomColors& colors) {
    if (at(values, 0) != "0") return;
    if (word == "FORCOL") colors.force = color(at(values, 1), colors.force);
    if (word == "RELCOL") colors.relax = color(at(values, 1), colors.relax);
    if (word == "GRADCOL1") colors.pgrad = color(at(values, 1));
    if (word == "GRADCOL2") colors.sgrad = color(at(values, 1));
    if (word == "BODCOL") colors.torso = at(values, 1) == "0" && at(values, 2) == "1" ? color(at(values, 3)) : 0;
}

// A custom texture is worn where its value is 0.
bool isWorn(Values values, size_t i) { return parseNumber(at(values, i)) == 0; }
void readTextures(std::string_view word, Values values, PlayerInfoCustomTextures& textures) {
    if (word == "TEXBODY")
        for (size_t i = 0; i < textures.body.size(); ++i) textures.body[i] = isWorn(values, i);
    if (word == "TEXGUI") textures.gui = {isWorn(values, 0), isWorn(values, 1), isWorn(values, 2), isWorn(values, 3)};
}

// Objects and effects begin with a 1 when they are on.
PlayerCustomObject objectFrom(Values values) {
    if (values.size() < 7) return {.equipped = true};
    return {.equipped = true,
            .colorid = color(values[1]),
            .alpha = wholeNumber(values[2], 255),
            .textured = values[3] == "1",
            .dynamic = values[4] == "1",
            .partless = values[5] == "1",
            .ghosted = values[6] == "1"};
}
void readObject(const Tag& tag, Values values, PlayerInfoCustomObjects& objects) {
    if (at(values, 0) != "1") return;
    if (tag.word == "OBJ" && tag.number < objects.body.size()) objects.body[tag.number] = objectFrom(values);
    if (tag.word == "OBJJOINT" && tag.number < objects.joint.size()) objects.joint[tag.number] = objectFrom(values);
}
void readEffect(const Tag& tag, Values values, PlayerInfoCustomEffects& effects) {
    RenderEffect* slots[] = {&effects.force, &effects.relax, &effects.body, &effects.head};
    if (tag.word != "EFFECT" || tag.number >= std::size(slots) || at(values, 0) != "1") return;
    const auto number = [values](size_t i) { return numberOr(at(values, i), 0); };
    *slots[tag.number] = {.id = wholeNumber(at(values, 1)),
                          .glowColor = color(at(values, 2)),
                          .glowIntensity = number(3),
                          .ditherPixelSize = number(4),
                          .voronoiColor = color(at(values, 6)),
                          .voronoiScale = number(5),
                          .shiftColor = color(at(values, 7)),
                          .shiftPeriod = number(8)};
}
}

const PlayerInfoCustoms& PlayerInfo::getItems(int scope) {
    items = {.scope = scope};
    for (const std::string& text : customsLines(username)) {
        const WordLine line(text);
        if (line.number) continue;
        const std::string_view word = line.word;
        const auto values = valuesOf(line.value);
        if (scope & PLAYERINFO_CSCOPE_COLORS) readColor(word, values, items.colors);
        if (scope & PLAYERINFO_CSCOPE_TEXTURES) readTextures(word, values, items.textures);
        if (scope & PLAYERINFO_CSCOPE_OBJECTS) readObject(tagOf(word), values, items.objs);
        if (scope & PLAYERINFO_CSCOPE_EFFECTS) readEffect(tagOf(word), values, items.effects);
    }
    return items;
}
