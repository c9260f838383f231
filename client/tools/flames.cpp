#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/tools/internal.h"
#include "engine/world.h"

// What flames are made of, and what they cost.

namespace {

using namespace FlameSettingId;
constexpr std::nullopt_t chance = std::nullopt;
constexpr int color = 255, force = 100;

int randomWithin(int low, int high) { return low + int(table::randomPlace(size_t(high - low) + 1)); }

FlameParameter slider(const char* name, std::optional<int> value, int max = 100, int min = 0,
                      std::optional<int> depends = {}) {
    return {.name = name, .value = value, .min = min, .max = max, .depends = depends};
}
FlameParameter onOff(const char* name, int value = 0) {
    return {.name = name, .value = value, .max = 1, .toggle = true};
}
}

const std::vector<FlameParameter>& Flames::getFlameParameters() {
    constexpr int part = BODYPARTS::L_FOOT;
    static const std::vector<FlameParameter> parameters = {
        slider("FLAME_BODYPART", chance, part),
        slider("FLAME_TIMESTEP", 60),
        slider("FLAME_DAMPING", 100),
        onOff("FLAME_BLEND"),
        onOff("FLAME_SINK", 1),
        slider("FLAME_COLOR_R", chance, color),
        slider("FLAME_COLOR_G", chance, color),
        slider("FLAME_COLOR_B", chance, color),
        slider("FLAME_COLOR_A", chance, color),
        slider("FLAME_COLOR_RANDOM", 0, color),
        slider("FLAME_TARGET_COLOR_R", chance, color),
        slider("FLAME_TARGET_COLOR_G", chance, color),
        slider("FLAME_TARGET_COLOR_B", chance, color),
        slider("FLAME_TARGET_COLOR_A", chance, color),
        slider("FLAME_TARGET_COLOR_RANDOM", 0, color),
        slider("FLAME_TARGET_COLOR_SCALE", 30),
        slider("FLAME_AGE_START", 0),
        slider("FLAME_AGE_LIMIT", 60),
        slider("FLAME_AGE_SIGMA", 0, 200),
        slider("FLAME_EMIT_SCALE", 20),
        slider("FLAME_EMIT_AMOUNT", 25),
        slider("FLAME_SIZE", 20),
        slider("FLAME_SIZE_RANDOM", 0),
        slider("FLAME_TARGET_SIZE", 10),
        slider("FLAME_TARGET_SIZE_SCALE", 0),
        slider("FLAME_TARGET_SIZE_RANDOM", 10),
        slider("FLAME_RANDOM_DISPLACE_X", 0),
        slider("FLAME_RANDOM_DISPLACE_Y", 0),
        slider("FLAME_RANDOM_DISPLACE_Z", 0),
        slider("FLAME_DISPLACE_RANDOM", 0),
        onOff("FLAME_RELATIVE_VELOCITY", 1),
        slider("FLAME_GRAVITY_X", 0, force, -force),
        slider("FLAME_GRAVITY_Y", 0, force, -force),
        slider("FLAME_GRAVITY_Z", 25, force, -force),
        slider("FLAME_VELOCITY_X", 0, force, -force),
        slider("FLAME_VELOCITY_Y", 0, force, -force),
        slider("FLAME_VELOCITY_Z", 0, force, -force),
        slider("FLAME_VELOCITY_RANDOM", 0),
        onOff("FLAME_ORBIT"),
        slider("FLAME_ORBIT_BODYPART", 0, part, 0, FLAME_ORBIT),
        slider("FLAME_ORBIT_MAGNITUDE", 0, 100, 0, FLAME_ORBIT),
        slider("FLAME_ORBIT_EPSILON", 0, 100, 0, FLAME_ORBIT),
        onOff("FLAME_GRAVITATE"),
        slider("FLAME_GRAVITATE_MAGNITUDE", 0, 100, 0, FLAME_GRAVITATE),
        slider("FLAME_GRAVITATE_EPSILON", 0, 100, 0, FLAME_GRAVITATE),
        slider("FLAME_GRAVITATE_MAX_RADIUS", 0, 100, 0, FLAME_GRAVITATE),
        onOff("FLAME_FOLLOW"),
        slider("FLAME_FOLLOW_MAGNITUDE", 0, 100, 0, FLAME_FOLLOW),
        slider("FLAME_FOLLOW_EPSILON", 0, 100, 0, FLAME_FOLLOW),
        onOff("FLAME_SINK_BODY"),
        slider("FLAME_SINK_BODY_BODYPART", 0, part, 0, FLAME_SINK_BODY),
        slider("FLAME_SINK_BODY_RADIUS", 0, 100, 0, FLAME_SINK_BODY),
        onOff("FLAME_RELATIVE_GRAVITY"),
    };
    return parameters;
}
std::string FlameParameter::label() const { return replaced(std::string(name).substr(6), "_", " "); }

const std::vector<FlameGroup>& Flames::getFlameGroups() {
    const auto run = [](int from, int to) {
        std::vector<int> ids;
        for (int id = from; id <= to; ++id) ids.push_back(id);
        return ids;
    };
    static const std::vector<FlameGroup> groups = {
        {"FLAMESSECTIONGENERAL"_key, run(0, 4)},
        {"FLAMESSECTIONCOLOR"_key, run(5, 15)},
        {"FLAMESSECTIONSIZE"_key, run(16, 25)},
        {"FLAMESSECTIONGRAVITYDISPLACEMENT"_key, {31, 32, 33, 52, 34, 35, 36, 37, 30, 26, 27, 28, 29}},
        {"FLAMESSECTIONADVANCED"_key, run(38, 51)},
    };
    return groups;
}

bool Flames::hasDependency(int setting) {
    return std::ranges::any_of(getFlameParameters(), [&](const FlameParameter& p) { return p.depends == setting; });
}
FlameSettings Flames::getDefaultFlame() {
    FlameSettings flame;
    for (size_t id = 0; id < flame.size(); ++id) flame[id] = getFlameParameters()[id].value;
    flame[FLAME_TIMESTEP] = randomWithin(30, 100);
    return flame;
}
void Flames::fill(FlameSettings& flame) {
    for (size_t id = 0; id < flame.size(); ++id) {
        const FlameParameter& parameter = getFlameParameters()[id];
        if (!flame[id]) flame[id] = parameter.toggle ? *parameter.value : randomWithin(parameter.min, parameter.max);
    }
}

int Flames::getFlameCostEstimate(const FlameSettings& flame) {
    const auto P = [&](int id) -> double { return flame[size_t(id)].value_or(0); };
    const auto share = [](double value, double of = 100) { return std::fabs(value / of); };
    const double targetColor = std::fabs(P(FLAME_TARGET_COLOR_SCALE)) > 0, targetSize = P(FLAME_TARGET_SIZE_SCALE) != 0;
    double sum = 15000 + 20000 * std::fabs(P(FLAME_BLEND)) + 10000 * share(P(FLAME_COLOR_RANDOM), color);
    sum += (10000 * share(P(FLAME_TARGET_COLOR_RANDOM), color) +
            2500 * share(P(FLAME_COLOR_R) - P(FLAME_TARGET_COLOR_R), color) +
            2500 * share(P(FLAME_COLOR_G) - P(FLAME_TARGET_COLOR_G), color) +
            2500 * share(P(FLAME_COLOR_B) - P(FLAME_TARGET_COLOR_B), color)) *
           targetColor;
    sum += 5000 * share(P(FLAME_AGE_LIMIT));
    sum += 30000 * share(P(FLAME_EMIT_AMOUNT));
    sum += 10000 * share(P(FLAME_SIZE));
    sum += share(P(FLAME_SIZE) - P(FLAME_TARGET_SIZE)) * targetSize * 10000;
    sum += 5000 * share(P(FLAME_SIZE_RANDOM) + P(FLAME_TARGET_SIZE_RANDOM) * targetSize);
    for (const int id : {FLAME_RANDOM_DISPLACE_X, FLAME_RANDOM_DISPLACE_Y, FLAME_RANDOM_DISPLACE_Z})
        sum += 2500 * share(P(id));
    sum += 5000 * share(P(FLAME_RANDOM_DISPLACE_RANDOM));
    sum += 100 * std::fabs(P(FLAME_GRAVITY_X));
    sum += 100 * std::fabs(P(FLAME_GRAVITY_Y));
    sum += 100 * std::fabs(P(FLAME_GRAVITY_Z) - 30);
    for (const int id : {FLAME_VELOCITY_X, FLAME_VELOCITY_Y, FLAME_VELOCITY_Z}) sum += 100 * std::fabs(P(id));
    sum += 5000 * share(P(FLAME_VELOCITY_RANDOM));
    for (const int id : {FLAME_ORBIT, FLAME_GRAVITATE, FLAME_FOLLOW, FLAME_SINK_BODY}) sum += 10000 * std::fabs(P(id));
    return int(std::floor(sum / 100)) * 100;
}

std::string Flames::textOf(const FlameSettings& flame) {
    std::string text;
    for (const auto& value : flame) text += num(value.value_or(0)) + " ";
    return text;
}
// Every whole number, whatever stands between them.
std::vector<int> Flames::valuesIn(std::string_view text) {
    constexpr std::string_view digits = "0123456789";
    std::vector<int> values;
    for (size_t at = 0; (at = text.find_first_of(digits, at)) != text.npos;) {
        const size_t end = std::min(text.find_first_not_of(digits, at), text.size());
        const size_t start = at > 0 && text[at - 1] == '-' ? at - 1 : at;
        values.push_back(int(std::clamp(numberOr(text.substr(start, end - start), 0), -1e6, 1e6)));
        at = end;
    }
    return values;
}

std::string Flames::bodyPartName(int part) {
    if (part < 0 || part > BODYPARTS::L_FOOT) return "";
    const std::string name = get_body_info(0, part).name;
    if (name.starts_with("L_")) return "LEFT " + name.substr(2);
    return name.starts_with("R_") ? "RIGHT " + name.substr(2) : name;
}

// ---- What the fighter wears

namespace {

// "FLAME1 0; 4 30 ...": a line for each flame, in the order of the slots.
std::string_view withoutTag(std::string_view line) {
    const bool hasTag =
        line.size() > 9 && isDigit(line[5]) && line[6] == ' ' && isDigit(line[7]) && line.substr(8, 2) == "; ";
    return hasTag ? line.substr(10) : line;
}
std::vector<std::vector<int>> flamesOfCustoms() {
    std::vector<std::vector<int>> flames;
    const std::string folder = customFolder(MV_MENU_PLAYER_INFO.username);
    if (folder.empty()) return flames;
    for (const std::string& line : Files::Open(folder + "/item.dat").readAll())
        if (line.starts_with("FLAME") && flames.size() < FlameSlots)
            flames.push_back(Flames::valuesIn(withoutTag(line)));
    return flames;
}
}

void Flames::storeCurrentFlames() {
    FlameSnapshot snapshot;
    const auto own = flamesOfCustoms();
    snapshot.worn = int(own.size());
    for (int slot = 0; slot < FlameSlots; ++slot)
        for (int id = 0; id < NUM_FLAME_SETTINGS; ++id) {
            const bool isKnown = slot < int(own.size()) && id < int(own[size_t(slot)].size());
            snapshot.at(slot, id) = isKnown ? own[size_t(slot)][size_t(id)] : get_flame_setting(0, slot, id);
        }
    FLAMES_USER_DATA = snapshot;
}
void Flames::renewSnapshot() {
    if (!FLAMES_USER_DATA) return;
    FlameSnapshot& snapshot = *FLAMES_USER_DATA;
    const auto own = flamesOfCustoms();
    for (int slot = 0; slot < std::max(snapshot.worn, int(own.size())); ++slot)
        for (int id = 0; id < NUM_FLAME_SETTINGS; ++id) {
            const bool isKnown = slot < int(own.size()) && id < int(own[size_t(slot)].size());
            snapshot.at(slot, id) = isKnown ? own[size_t(slot)][size_t(id)] : 0;
        }
    snapshot.worn = int(own.size());
}
void Flames::recoverPlayerFlames() {
    if (!FLAMES_USER_DATA) return;
    for (int slot = 0; slot < FlameSlots; ++slot)
        for (int id = 0; id < NUM_FLAME_SETTINGS; ++id) set_flame_setting(id, FLAMES_USER_DATA->at(slot, id), slot);
}

void Flames::buildParameters() {
    if (FLAMES_PARAMETERS) return;
    FLAMES_PARAMETERS.emplace();
    for (int slot = 0; slot < FlameSlots; ++slot) {
        FlameSettings& flame = (*FLAMES_PARAMETERS)[size_t(slot)];
        flame = getDefaultFlame();
        bool isEmpty = true;
        for (int id = 0; id < NUM_FLAME_SETTINGS; ++id) isEmpty &= !FLAMES_USER_DATA || !FLAMES_USER_DATA->at(slot, id);
        for (int id = 0; id < NUM_FLAME_SETTINGS && !isEmpty; ++id) flame[size_t(id)] = FLAMES_USER_DATA->at(slot, id);
    }
}
