/*
 * Ties names such as "fighter.joint.3" to a function that reads the value and mostly another that
 * sets it from a journey's words. What follows the listed name comes as rest, which numbered turns
 * into indexes. Places, speeds, names, scores and injuries are written to the pins, and
 * fighters::show() follows, while the readers look at the fighter himself. The fields of the match
 * and the grips are written directly, and a joint's damage goes both ways.
 */
#include "engine/appearance.h"
#include "engine/camera.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include "standin/journeys/values.h"
#include "standin/picture/scene.h"
#include <algorithm>

// The fight as journeys set and read it.

using journey::Lasts;
using journey::listed;
using journey::Name;
using journey::Texts;
using journey::Value;

namespace {

// The numbers that a name ends with, "4" or "0..9"; all where there is none.
std::vector<int> numbered(const std::string& text, size_t count) {
    // "4" gives 4 alone, "0..9" gives ten numbers, and an empty text gives 0 to count - 1. What is
    // no number, a backward range or an end at count or beyond throws, and so does any text when
    // count is 0. The list is therefore never empty, and readers may take its first element.
    const size_t dots = text.find("..");
    const auto first = text.empty() ? 0 : parseNumber(text.substr(0, dots));
    const auto last = text.empty() ? double(count) - 1 : dots == text.npos ? first : parseNumber(text.substr(dots + 2));
    if (!first || !last || *first < 0 || *first > *last || *last >= double(count))
        throw JourneyError('"' + text + "\" is none of the numbers 0 to " + num(count - 1));
    std::vector<int> numbers;
    for (int i = int(*first); i <= *last; ++i) numbers.push_back(i);
    return numbers;
}

Vector3Base vector(Words& words) {
    const double x = words.number(), y = words.number();
    return {x, y, words.number()};
}
Texts listedVector(const Vector3Base& v) { return listed(v.x, v.y, v.z); }

// Places and speeds are pinned: they stay so until they are set again.
template <size_t N>
void pin(std::array<std::optional<Vector3Base>, N>& pins, const Name& name, Words& words) {
    // Read once before the loop, as the words are used up by it: each number of a range gets the
    // same value.
    const Vector3Base value = vector(words);
    for (const int i : numbered(name.rest, N)) pins[i] = value;
    fighters::show();
}
fighters::Pins& pins(const Name& name) { return fighters::pins[name.player]; }
const Fighter& fighter(const Name& name) { return fighters::at(name.player); }

void setBody(const Name& name, Words& words) { pin(pins(name).bodies, name, words); }
void setSpeed(const Name& name, Words& words) { pin(pins(name).speeds, name, words); }
void setJointPlace(const Name& name, Words& words) { pin(pins(name).joints, name, words); }
// A reader gives one place even for a range: "3..5" reads body 3, while the setter would pin all
// three.
Texts bodyPlace(const Name& name) { return listedVector(fighter(name).bodies[numbered(name.rest, 21)[0]].pos); }
Texts speed(const Name& name) { return listedVector(fighter(name).bodies[numbered(name.rest, 21)[0]].velocity); }
Texts jointPlace(const Name& name) { return listedVector(fighter(name).joints[numbered(name.rest, 20)[0]].pos); }

// Answers with the same words that setJoint takes. Torn is asked first, so it hides broken where
// both are set.
Texts joint(const Name& name) {
    const Joint& joint = fighter(name).joints[numbered(name.rest, 20)[0]];
    if (joint.dismembered) return {"torn"};
    return joint.fractured ? Texts{"broken"} : listed(joint.state);
}
void setJoint(const Name& name, Words& words) {
    const bool torn = words.take("torn"), broken = !torn && words.take("broken");
    // A 0 leaves the joint's state alone further down, so a torn or broken joint keeps the state
    // it had.
    const int state = torn || broken ? 0 : int(words.number());
    for (const int i : numbered(name.rest, 20)) {
        Joint& joint = fighters::at(name.player).joints[i];
        // Both flags are written each time, in the pins and in the fighter, so the words undo each
        // other: "broken" clears torn, and a number clears both.
        pins(name).torn[i] = joint.dismembered = torn;
        pins(name).broken[i] = joint.fractured = broken;
        if (state) joint.state = state;
    }
}

// The outcome is an index into grips: the comparison gives 0 for "11" and 1 for "12". Other names
// throw, so the index stays in range.
size_t hand(const Name& name) {
    if (name.rest != "11" && name.rest != "12") throw JourneyError("the hands are 11, the right one, and 12");
    return name.rest == "12";
}

// "0.5": a flame and its setting.
std::pair<int, int> flameSetting(const Name& name) {
    // "0.5" is split at index 1 into flame 0 and setting 5. The min keeps dot + 1 within the text,
    // since substr throws beyond its end.
    const size_t dot = std::min(name.rest.find('.'), name.rest.size() - 1);
    return {numbered(name.rest.substr(0, dot), 5)[0],
            numbered(name.rest.substr(dot + 1), FlameSettingId::NUM_FLAME_SETTINGS)[0]};
}
Texts flame(const Name& name) {
    const auto [slot, setting] = flameSetting(name);
    // Mind the order: player, slot and setting here, but setting, value, slot and player in the
    // call that sets it.
    return listed(get_flame_setting(name.player, slot, setting));
}
void setFlame(const Name& name, Words& words) {
    const auto [slot, setting] = flameSetting(name);
    journal::unnoted([&] { set_flame_setting(setting, int(words.number()), slot, name.player); });
}

void setObject(const Name& name, Words& words) {
    constexpr size_t most = 256;
    const Vector3Base value = vector(words);
    for (const int i : numbered(name.rest, most)) {
        // Grows only as far as needed: "object.7" makes a list of 3 into one of 8. An empty rest
        // pins all 256.
        if (fighters::objectPins.size() <= size_t(i)) fighters::objectPins.resize(size_t(i) + 1);
        fighters::objectPins[size_t(i)] = value;
    }
    fighters::show();
}
// The range comes from the objects that are there, not from the pins, so reading throws where
// there are none.
Texts object(const Name& name) {
    return listedVector(fighters::objects[numbered(name.rest, fighters::objects.size())[0]].body.pos);
}

// The match.

constexpr std::pair<std::string_view, int WorldState::*> worldFields[] = {
    {"game_type", &WorldState::game_type},
    {"game_paused", &WorldState::game_paused},
    {"paused", &WorldState::game_paused},
    {"replay_mode", &WorldState::replay_mode},
    {"match_frame", &WorldState::match_frame},
    {"turn_frame", &WorldState::turn_frame},
    {"turn_timeout", &WorldState::turn_timeout},
    {"reaction_time", &WorldState::reaction_time},
    {"game_frame", &WorldState::game_frame},
    {"frame_tick", &WorldState::frame_tick},
    {"num_players", &WorldState::num_players},
    {"num_bouts", &WorldState::num_bouts},
    {"selected_player", &WorldState::selected_player},
    {"selected_joint", &WorldState::selected_joint},
    {"selected_body", &WorldState::selected_body},
    {"match_turn", &WorldState::match_turn},
    {"match_turn_frame", &WorldState::match_turn_frame},
    {"winner", &WorldState::winner}};

// Gives a reference, so that one lookup serves both reading and setting. "paused" and
// "game_paused" lead to the same field.
int& worldField(const Name& name) {
    const auto field =
        std::ranges::find(worldFields, name.rest, &std::pair<std::string_view, int WorldState::*>::first);
    if (field == std::end(worldFields)) throw JourneyError("a game has no \"" + name.rest + '"');
    return match::world.*field->second;
}

void setRule(const Name& name, Words& words) {
    const std::string value = words.text();
    // This comes first because it can refuse: a value that is rejected throws before set_gamerule
    // is reached, and the next game's rules stay as they were.
    if (!rulebook::set(match::rules, name.rest, value))
        throw JourneyError("the rule " + name.rest + " can't be \"" + value + '"');
    journal::unnoted([&] { set_gamerule(name.rest, value); }); // the next game's too
}

void setCamera(const Name&, Words& words) {
    // Takes six numbers, the camera's place and then the point it looks at. Declarators are
    // evaluated from left to right, which keeps the words in that order.
    const Vector3Base pos = vector(words), lookat = vector(words);
    scene::placeCamera(pos, lookat);
}
// Lists the numbers in the order in which setCamera takes them, so what was read can be set again.
Texts camera(const Name&) {
    const auto [pos, lookat, perp, other] = get_camera_info();
    return listed(pos.x, pos.y, pos.z, lookat.x, lookat.y, lookat.z);
}
}

// "game.speed" and "game.frozen" have entries of their own ahead of "game.", because worldField
// knows neither and would throw. "rule.mod" stands ahead of "rule." as its setter changes the name
// alone and doesn't go through the rulebook. The plural names, such as "fighter.at.bodies", are
// for an empty rest: setting then pins all of them, and reading gives the first.
const std::vector<Value> journey::fightValues = {
    {"game.speed", Lasts::IN_GAME, [](const Name&) { return listed(match::speed.current); },
     [](const Name&, Words& words) { match::speed.current = match::speed.previous = words.number(); }},
    {"game.frozen", Lasts::IN_GAME, [](const Name&) { return listed(match::frozen); },
     [](const Name&, Words& words) { match::frozen = words.number() != 0; }},
    {"game.", Lasts::IN_GAME, [](const Name& name) { return listed(worldField(name)); },
     [](const Name& name, Words& words) { worldField(name) = int(words.number()); }},
    {"rule.mod", Lasts::IN_MATCHES, [](const Name&) { return Texts{match::rules.mod}; },
     [](const Name&, Words& words) { match::rules.mod = match::next.rules.mod = words.text(); }}, // only its name
    {"rule.", Lasts::IN_MATCHES, [](const Name& name) { return Texts{get_gamerule(name.rest)}; }, setRule},
    {"camera", Lasts::IN_GAME, camera, setCamera},
    {"object.", Lasts::ALWAYS, object, setObject},

    {"fighter.name", Lasts::ALWAYS, [](const Name& name) { return Texts{fighter(name).name}; },
     [](const Name& name, Words& words) { pins(name).name = words.text(), fighters::show(); }},
    {"fighter.score", Lasts::IN_GAME, [](const Name& name) { return listed(fighter(name).score); },
     [](const Name& name, Words& words) { pins(name).score = words.number(), fighters::show(); }},
    {"fighter.injury", Lasts::IN_GAME, [](const Name& name) { return listed(fighter(name).injury); },
     [](const Name& name, Words& words) { pins(name).injury = words.number(), fighters::show(); }},
    {"fighter.joint.", Lasts::IN_GAME, joint, setJoint},
    {"fighter.grip.", Lasts::IN_GAME, [](const Name& name) { return listed(fighter(name).grips[hand(name)]); },
     [](const Name& name, Words& words) { fighters::at(name.player).grips[hand(name)] = int(words.number()); }},
    {"fighter.flame.", Lasts::IN_MATCHES, flame, setFlame},
    {"fighter.at.joints", Lasts::ALWAYS, jointPlace, setJointPlace},
    {"fighter.at.joint.", Lasts::ALWAYS, jointPlace, setJointPlace},
    {"fighter.at.bodies", Lasts::ALWAYS, bodyPlace, setBody},
    {"fighter.at.body.", Lasts::ALWAYS, bodyPlace, setBody},
    {"fighter.speed.", Lasts::ALWAYS, speed, setSpeed}};
