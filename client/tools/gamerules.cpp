#include "client/base/helpers.h"
#include "client/tools/internal.h"
#include "engine/game.h"
#include "engine/world.h"

// What the game rules' window knows of the rules.

namespace {

const std::vector<Gamerule>& theRules() {
    constexpr int normal = 100; // ghost speed
    static const std::vector<Gamerule> rules = {
        {.name = "mod", .title = "RULEMODNAME"_key, .type = GAMERULE_STRING, .readonly = true},
        {.name = "numplayers",
         .title = "RULENUMPLAYERS"_key,
         .type = GAMERULE_ENUM,
         .triggerUpdate = true,
         .options = {{1, "RULEONEPLAYER"_key},
                     {2, "RULETWOPLAYERS"_key},
                     {3, "RULETHREEPLAYERS"_key},
                     {4, "RULEFOURPLAYERS"_key}}},
        {.name = "matchframes", .title = "RULEMATCHFRAMES"_key},
        {.name = "turnframes", .title = "RULETURNFRAMES"_key, .type = GAMERULE_STRING},
        {.name = "flags", .title = "RULEFLAGS"_key, .hidden = true},
        {.name = "dojosize", .title = "RULEDOJOSIZE"_key, .triggerUpdate = true},
        {.name = "dojotype",
         .title = "RULEDOJOTYPE"_key,
         .type = GAMERULE_ENUM,
         .depends = {"dojosize"},
         .options = {{0, "RULESQUARE"_key}, {1, "RULEROUND"_key}}},
        {.name = "engagedistance", .title = "RULEENGAGEDISTANCE"_key, .allowNegative = true},
        {.name = "engageheight", .title = "RULEENGAGEHEIGHT"_key},
        {.name = "engagerotation", .title = "RULEENGAGEROTATION"_key, .allowNegative = true},
        {.name = "damage",
         .title = "RULEDAMAGESCORING"_key,
         .type = GAMERULE_ENUM,
         .options = {{0, "RULEOPPONENTONLY"_key}, {1, "RULEBOTHPLAYERS"_key}, {2, "RULEONLYSELF"_key}}},
        {.name = "gravity", .title = "RULEGRAVITY"_key, .type = GAMERULE_CUSTOM},

        {.name = "disqualification",
         .title = "RULEDISQUALIFICATION"_key,
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_DQ,
         .triggerUpdate = true},
        {.name = "dqtimeout",
         .title = "RULEDQTIMEOUT"_key,
         .section = GAMERULES_SECTION_DQ,
         .depends = {"disqualification"}},
        {.name = "dqflag",
         .title = "RULEDQMODE"_key,
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_DQ,
         .depends = {"dqtimeout"},
         .options = {{0, "RULEFOLLOWTIMEOUT"_key}, {1, "RULEINSTANTOUTSIDEDOJO"_key}}},
        {.name = "sumo",
         .title = "RULEDQSUMOMODE"_key,
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_DQ,
         .depends = {"disqualification", "dojosize"},
         .options = {{0, "RULEHANDSFEET"_key}, {1, "RULEHANDSWRISTSFEETANKLES"_key}}},

        {.name = "dismemberment",
         .title = "RULEDISMEMBERMENT"_key,
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_DISMEMBER,
         .triggerUpdate = true},
        {.name = "dismemberthreshold",
         .title = "RULEDISMEMBERTHRESHOLD"_key,
         .section = GAMERULES_SECTION_DISMEMBER,
         .depends = {"dismemberment"}},

        {.name = "fracture",
         .title = "RULEFRACTURE"_key,
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_FRACTURE,
         .triggerUpdate = true},
        {.name = "fracturethreshold",
         .title = "RULEFRACTURETHRESHOLD"_key,
         .section = GAMERULES_SECTION_FRACTURE,
         .depends = {"fracture"}},

        {.name = "ghostcustom",
         .title = "RULECUSTOMGHOSTS"_key,
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_GHOST,
         .triggerUpdate = true},
        {.name = "ghostlength",
         .title = "RULEGHOSTLENGTH"_key,
         .type = GAMERULE_SLIDER,
         .section = GAMERULES_SECTION_GHOST,
         .depends = {"ghostcustom"},
         .slider = {0, 500}},
        {.name = "ghostspeed",
         .title = "RULEGHOSTSPEED"_key,
         .type = GAMERULE_SLIDER,
         .section = GAMERULES_SECTION_GHOST,
         .depends = {"ghostcustom"},
         .slider = {normal * 0.1, normal * 1.5, "0.1x", "5x"}},

        {.name = "grip",
         .title = "RULEGRIP"_key,
         .type = GAMERULE_BOOL,
         .section = GAMERULES_SECTION_GRAB,
         .triggerUpdate = true},
        {.name = "grabmode",
         .title = "RULEGRABMODE"_key,
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_GRAB,
         .depends = {"grip"},
         .triggerUpdate = true,
         .options = {{0, "RULEFIXED"_key}, {1, "RULEROTATABLE"_key}}},
        {.name = "tearthreshold",
         .title = "RULETEARTHRESHOLD"_key,
         .section = GAMERULES_SECTION_GRAB,
         .depends = {"grip", "grabmode"},
         .dependsAll = true},

        {.name = "pointthreshold", .title = "RULEPOINTSCORETHRESHOLD"_key, .section = GAMERULES_SECTION_MISC},
        {.name = "winpoint", .title = "RULEWINPOINTSREQUIREMENT"_key, .section = GAMERULES_SECTION_MISC},
        {.name = "engageplayerpos",
         .title = "RULECUSTOMPLAYERPOSITION"_key,
         .type = GAMERULE_CUSTOM,
         .section = GAMERULES_SECTION_MISC,
         .null = "0,0,0,0,0,0"},
        {.name = "engageplayerrot",
         .title = "RULECUSTOMPLAYERROTATION"_key,
         .type = GAMERULE_CUSTOM,
         .section = GAMERULES_SECTION_MISC,
         .null = "0,0,0,0,0,0"},
        {.name = "reactiontime", .title = "RULETURNREACTIONTIME"_key, .section = GAMERULES_SECTION_MISC},
        {.name = "drawwinner",
         .title = "RULEWINNERONDRAW"_key,
         .type = GAMERULE_ENUM,
         .section = GAMERULES_SECTION_MISC,
         .options = {{0, "RULEDEFAULT"_key}, {1, "RULETORIWINS"_key}, {2, "RULEUKEWINS"_key}}},
        {.name = "maxcontacts", .title = "RULEMAXCONTACTS"_key, .section = GAMERULES_SECTION_MISC},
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
    const bool inRoom = get_world_state().game_type == GameType::MULTIPLAYER;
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
    if (!search.empty()) return rule.name.find(search) != search.npos || tr(rule.title).find(search) != search.npos;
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
