#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/tools/internal.h"

// Atmosphere files: a word and its values on each line. Objects are written as in mods, so that a mod's may be used.

namespace {

using Values = std::vector<std::string_view>;
using Entity = AtmosphereEntity3D;

// A word that is no number leaves what was there.
void readNumber(double& number, std::string_view word) { number = numberOr(word, number); }
bool readVector(Vector3Base& vector, const Values& values) {
    if (values.size() < 3) return false;
    readNumber(vector.x, values[0]);
    readNumber(vector.y, values[1]);
    readNumber(vector.z, values[2]);
    return true;
}
void readSpread(AtmosphereSpread& spread, const Values& values, size_t count) {
    if (values.size() < count) return;
    for (size_t i = 0; i < count; ++i) readNumber(spread.by[i], values[i]);
}
void readSteps(Entity& entity, std::array<AtmosphereStep, 3>& steps, const Values& values) {
    if (values.size() < 3) return;
    for (size_t i = 0; i < 3; ++i)
        if (const auto number = parseNumber(values[i]))
            steps[i] = *number;
        else
            steps[i] = std::string(values[i]);
    entity.animated = true;
}
// Colours may go up to 255 too.
void scaleColor(double& r, double& g, double& b) {
    if (std::max({r, g, b}) <= 2) return;
    for (double* channel : {&r, &g, &b}) *channel /= 256;
}
void readColor(Color& color, const Values& values) {
    if (values.size() < 4) return;
    readNumber(color.r, values[0]);
    readNumber(color.g, values[1]);
    readNumber(color.b, values[2]);
    readNumber(color.a, values[3]);
    scaleColor(color.r, color.g, color.b);
}

int shapeOf(std::string_view kind) {
    if (kind.starts_with("cylinder") || kind.starts_with("capsule")) return CAPSULE;
    return kind.starts_with("sphere") ? SPHERE : CUBE;
}
void readShape(Entity& entity, std::string_view kind) {
    entity.model.clear();
    entity.shape = shapeOf(kind);
    if (!kind.starts_with("custom ")) return;
    const std::string_view model = trimmed(kind.substr(7));
    entity.shape = CUSTOMOBJ;
    entity.model = model;
}

// "rcol", "rcolor", "randomcolour": the latter part may be any of "o", "u" and "r".
bool isRandomColor(std::string_view word) {
    for (const std::string_view start : {"rcol", "randomcol"})
        if (word.starts_with(start) && word.find_first_not_of("our", start.size()) == word.npos) return true;
    return false;
}

void readObjectLine(Entity& entity, std::string_view word, std::string_view rest) {
    const Values values = valuesOf(rest);
    const auto first = [&] { return values.empty() ? std::nullopt : parseNumber(values[0]); };
    const auto is = [&](std::string_view name, std::string_view other = {}) { return word == name || word == other; };
    const auto readLevel = [&](int& level) { level = int(std::clamp(first().value_or(level), -1., 3.)); };
    constexpr std::string_view precision = "_precision";

    if (is("parent"))
        entity.parent = rest;
    else if (is("shape"))
        readShape(entity, rest);
    else if (is("size", "sides"))
        readVector(entity.size, values);
    else if (is("pos"))
        readVector(entity.pos, values);
    else if (is("rot"))
        readVector(entity.rot, values);
    else if (is("rsize", "randomsize"))
        readSpread(entity.rsize, values, 3);
    else if (is("rpos", "randompos"))
        readSpread(entity.rpos, values, 3);
    else if (is("rsize_precision", "randomsize_precision"))
        entity.rsize.precision = first().value_or(0);
    else if (is("rpos_precision", "randompos_precision"))
        entity.rpos.precision = first().value_or(0);
    else if (is("rotate"))
        readSteps(entity, entity.rotation, values);
    else if (is("move"))
        readSteps(entity, entity.movement, values);
    else if (is("color", "colour") || is("col"))
        readColor(entity.color, values);
    else if (isRandomColor(word)) {
        readSpread(entity.rcolor, values, 4);
        scaleColor(entity.rcolor.by[0], entity.rcolor.by[1], entity.rcolor.by[2]);
    } else if (word.ends_with(precision) && isRandomColor(word.substr(0, word.size() - precision.size())))
        entity.rcolor.precision = first().value_or(0);
    else if (is("count"))
        entity.count = int(std::clamp(first().value_or(1), 0., 1e6));
    else if (is("no_depth"))
        entity.ignoreDepth |= rest.starts_with('1');
    else if (is("min_level"))
        readLevel(entity.min_level);
    else if (is("max_level"))
        readLevel(entity.max_level);
}

std::string shaderFile(std::string_view name) {
    const size_t ending = name.rfind(".inc");
    const bool hasEnding = ending != name.npos && ending + 5 >= name.size();
    return std::string(name) + (hasEnding ? "" : ".inc");
}

void readShaderOption(Atmosphere& atmosphere, const Values& values) {
    if (values.size() < 5) return;
    const auto& options = Atmospheres::SHADER_OPTIONS();
    const auto named = std::ranges::find(options, upperCase(values[0]), &ShaderOption::name);
    const auto id = named == options.end() ? parseWhole(values[0], 0, int(options.size()) - 1)
                                           : std::optional(int(named - options.begin()));
    const auto a = parseNumber(values[1]), b = parseNumber(values[2]), c = parseNumber(values[3]),
               d = parseNumber(values[4]);
    if (id && a && b && c && d) atmosphere.shaderopts[*id] = {*a, *b, *c, *d};
}

// These would outlast the atmosphere once the settings are saved, and could lock the player out of the menu.
bool mayBeSet(std::string_view option) {
    return !in_array(lower(option), std::array<std::string, 3>{"newmenu", "chatcensor", "menudebug"});
}
void readOption(Atmosphere& atmosphere, const Values& values) {
    if (values.size() < 2 || !mayBeSet(values[0])) return;
    if (const auto value = parseWhole(values[1])) atmosphere.opts.emplace_back(values[0], *value);
}
}

Atmosphere Atmospheres::ParseFile(std::string_view text) {
    Atmosphere atmosphere;
    bool isPlayer = true; // what follows describes a fighter, or nothing yet
    for (std::string_view line : linesOf(text)) {
        line = trimmed(line);
        const size_t end = std::min(line.find_first_of(" \t"), line.size());
        const std::string_view word = line.substr(0, end), rest = trimmed(line.substr(end));
        if (rest.empty()) continue;
        if (word == "shader") {
            if (isPathBelow(rest)) atmosphere.shader = shaderFile(rest);
        } else if (word == "shaderopt")
            readShaderOption(atmosphere, valuesOf(rest));
        else if (word == "opt")
            readOption(atmosphere, valuesOf(rest));
        else if (word == "env_obj") {
            atmosphere.entities.push_back({.name = std::string(rest)});
            isPlayer = false;
        } else if (word == "player" && isDigit(rest[0]))
            isPlayer = true;
        else if (!isPlayer)
            readObjectLine(atmosphere.entities.back(), word, rest);
    }
    return atmosphere;
}
