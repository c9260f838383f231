#include "client/base/helpers.h"
#include "client/tools/internal.h"
#include "engine/game.h"
#include "engine/world.h"

// What the game rules' window knows of the rules.

namespace {

const std::vector<Gamerule>& theRules() {
    constexpr int normal = 100; // ghost speed
    static const std::vector<Gamerule> rules = {
        {.name = "mod", .title = "Mod name", .type = GAMERULE_STRING, .readonly = true},
        {.name = "numplayers",
         .title = "Num Players",
         .type = GAMERULE_ENUM,
         .triggerUpdate = true,
         .options = {{1, "One Player"}, {2, "Two Players"}, {3, "Three Players"}, {4, "Four Players"}}},
        {.name = "matchframes", .title = "Match Frames"},
        {.name = "turnframes", .title = "Turn Frames", .type = GAMERULE_STRING},
        {.name = "flags", .title = "Flags", .hidden = true},
        {.name = "dojosize", .title = "Dojo Size", .triggerUpdate = true},
        {.name = "dojotype",
         .title = "Dojo Type",
         .type = GAMERULE_ENUM,
         .depends = {"dojosize"},
         .options = {{0, "Square"}, {1, "Round"}}},
        {.name = "engagedistance", .title = "Engage Distance", .allowNegative = true},
        {.name = "engageheight", .title = "Engage Height"},
        {.name = "engagerotation", .title = "Engage Rotation", .allowNegative = true},
        {.name = "damage",
         .title = "Damage Scoring",
         .type = GAMERULE_ENUM,
         .options = {{0, "Opponent Only"}, {1, "Both Players"}, {2, "Only Self"}}},
        {.name = "gravity", .title = "Gravity", .type = GAMERULE_CUSTOM},

        {.name = "disqualification",
         .title = "Disqualification",
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_DQ,
         .triggerUpdate = true},
        {.name = "dqtimeout", .title = "DQ Timeout", .section = GAMERULES_SECTION_DQ, .depends = {"disqualification"}},
        {.name = "dqflag",
         .title = "DQ Mode",
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_DQ,
         .depends = {"dqtimeout"},
         .options = {{0, "Follow Timeout"}, {1, "Instant Outside Dojo"}}},
        {.name = "sumo",
         .title = "DQ Sumo Mode",
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_DQ,
         .depends = {"disqualification", "dojosize"},
         .options = {{0, "Hands + Feet"}, {1, "Hands + Wrists + Feet + Ankles"}}},

        {.name = "dismemberment",
         .title = "Dismemberment",
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_DISMEMBER,
         .triggerUpdate = true},
        {.name = "dismemberthreshold",
         .title = "Dismember Threshold",
         .section = GAMERULES_SECTION_DISMEMBER,
         .depends = {"dismemberment"}},

        {.name = "fracture",
         .title = "Fracture",
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_FRACTURE,
         .triggerUpdate = true},
        {.name = "fracturethreshold",
         .title = "Fracture Threshold",
         .section = GAMERULES_SECTION_FRACTURE,
         .depends = {"fracture"}},

        {.name = "ghostcustom",
         .title = "Custom Ghosts",
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_GHOST,
         .triggerUpdate = true},
        {.name = "ghostlength",
         .title = "Ghost Length",
         .type = GAMERULE_SLIDER,
         .section = GAMERULES_SECTION_GHOST,
         .depends = {"ghostcustom"},
         .slider = {0, 500}},
        {.name = "ghostspeed",
         .title = "Ghost Speed",
         .type = GAMERULE_SLIDER,
         .section = GAMERULES_SECTION_GHOST,
         .depends = {"ghostcustom"},
         .slider = {normal * 0.1, normal * 1.5, "0.1x", "5x"}},

        {.name = "grip",
         .title = "Grip",
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_GRAB,
         .triggerUpdate = true},
        {.name = "grabmode",
         .title = "Grab Mode",
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_GRAB,
         .depends = {"grip"},
         .triggerUpdate = true,
         .options = {{0, "Fixed"}, {1, "Rotatable"}}},
        {.name = "tearthreshold",
         .title = "Tear Threshold",
         .section = GAMERULES_SECTION_GRAB,
         .depends = {"grip", "grabmode"},
         .dependsAll = true},

        {.name = "pointthreshold", .title = "Point Score Threshold", .section = GAMERULES_SECTION_MISC},
        {.name = "winpoint", .title = "Win Points Requirement", .section = GAMERULES_SECTION_MISC},
        {.name = "engageplayerpos",
         .title = "Custom Player Position",
         .type = GAMERULE_CUSTOM,
         .section = GAMERULES_SECTION_MISC,
         .null = "0,0,0,0,0,0"},
        {.name = "engageplayerrot",
         .title = "Custom Player Rotation",
         .type = GAMERULE_CUSTOM,
         .section = GAMERULES_SECTION_MISC,
         .null = "0,0,0,0,0,0"},
        {.name = "reactiontime", .title = "Turn Reaction Time", .section = GAMERULES_SECTION_MISC},
        {.name = "drawwinner",
         .title = "Winner on Draw",
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_MISC,
         .options = {{0, "Default"}, {1, "Tori Wins"}, {2, "Uke Wins"}}},
        {.name = "maxcontacts", .title = "Max Contacts", .section = GAMERULES_SECTION_MISC},
    };
    return rules;
}

std::string fileName(std::string mod) {
    if (!mod.ends_with(".mvm")) mod += ".mvm";
    return mod.substr(mod.find_last_of("/\\") + 1);
}
}

std::vector<Gamerule> Gamerules::getRules() {
    std::vector<Gamerule> rules = theRules();
    const bool inRoom = get_world_state().game_type == 1;
    int section = GAMERULES_SECTION_DEFAULT;
    for (Gamerule& rule : rules) {
        rule.gameValue = get_gamerule(rule.name);
        if (rule.name == "mod") rule.gameValue = fileName(rule.gameValue);
        if (rule.name == "numplayers") rule.hidden = inRoom;
        rule.isRefinement =
            rule.section == section && section != GAMERULES_SECTION_DEFAULT && section != GAMERULES_SECTION_MISC;
        section = rule.section;
    }
    return rules;
}

Gamerules::PlayerPlaces Gamerules::parseEngageValue(std::string_view text) {
    PlayerPlaces places;
    const auto fields = explode(text, ",");
    for (size_t i = 0; i < std::min<size_t>(fields.size(), 12); ++i) places[i / 3][i % 3] = fields[i];
    return places;
}

double Gamerules::sliderOfGhostSpeed(double speed) { return speed <= 100 ? speed : 100 + (speed - 100) / 8; }
int Gamerules::ghostSpeedOfSlider(double p) { return int(p <= 100 ? p : 100 + 20 * std::floor((p - 100) / 2.5)); }

const std::string& Gamerules::valueOf(const Gamerule& rule, const GameruleChanges& changes) {
    const auto changed = changes.find(rule.name);
    return changed == changes.end() ? rule.gameValue : changed->second.gameValue;
}

bool Gamerules::findRuleValue(std::string_view name, const std::vector<Gamerule>& rules,
                              const GameruleChanges& changes) {
    const auto rule = std::ranges::find(rules, name, &Gamerule::name);
    return rule != rules.end() && valueOf(*rule, changes) != rule->null;
}

bool Gamerules::isListed(const Gamerule& rule, std::string_view search, const std::vector<Gamerule>& rules,
                         const GameruleChanges& changes) {
    if (rule.hidden) return false;
    if (!search.empty()) return rule.name.find(search) != search.npos || rule.title.find(search) != search.npos;
    const auto isSet = [&](const std::string& name) { return findRuleValue(name, rules, changes); };
    if (rule.depends.empty()) return true;
    return rule.dependsAll ? std::ranges::all_of(rule.depends, isSet) : std::ranges::any_of(rule.depends, isSet);
}

bool Gamerules::apply(const std::vector<Gamerule>& rules, const GameruleChanges& changes) {
    bool any = false;
    for (const Gamerule& rule : rules) {
        const auto change = changes.find(rule.name);
        if (change == changes.end()) continue;
        std::string value = change->second.gameValue;
        if (change->second.isTyped && value == rule.gameValue) continue;
        const bool isNothing = !value.empty() && value.find_first_not_of("0.,") == value.npos;
        if (rule.name == "engageplayerpos" && isNothing) value = "0"; // the mod's own places
        set_gamerule(rule.name, value);
        any = true;
    }
    return any;
}
