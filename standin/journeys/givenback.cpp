#include "client/base/text.h"
#include "client/ui/stage.h"
#include "engine/options.h"
#include "engine/sound.h"
#include "standin/fight/appearance.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/fight/ghost.h"
#include "standin/folder.h"
#include "standin/hooks.h"
#include "standin/journeys/play.h"
#include "standin/picture/camera.h"
#include "standin/settings/settings.h"
#include "standin/talk/chat.h"
#include "standin/talk/console.h"

// Whoever takes the game over, a lesson or the like, gives it back as it was. Every journey that plays one sees to it.

namespace {

// All that the client can change of the engine and no new game puts right, by names for the message.
using State = std::map<std::string, std::string>;
State state;
std::map<std::string, int> hooks;
std::optional<std::string> saved; // the player's settings

template <class... T>
std::string inWords(const T&... values) {
    std::string text;
    ((text += journal::word(values) + ' '), ...);
    return text;
}
std::string inWords(const Flame& flame) {
    return inWords(flame.texture, std::vector(flame.settings.begin(), flame.settings.end()));
}

// Of those who fight now: another game has others, perhaps, or their customs have come meanwhile.
void addFighters(State& now) {
    for (size_t i = 0; i < fighters::all.size(); ++i) {
        const Look& look = looks::all[i];
        const size_t version = std::hash<std::string>()(folder::read(look.customs + "/item.dat").value_or(""));
        const std::string name = "fighter " + num(i) + " in " + look.customs + " (" + num(version % 1000) + ")";
        for (const JointColors& joint : look.joints) now[name + ", joints"] += inWords(joint.force, joint.relax);
        for (const Flame& flame : look.flames) now[name + ", flames"] += inWords(flame);
    }
    for (const Flame& flame : looks::ofScripts) now["flames"] += inWords(flame);
    now["flames"] += inWords(looks::flamesPlay);
    for (const bool isLocked : match::locked) now["locked"] += inWords(isLocked);
}
void addSettings(State& now) {
    constexpr std::string_view others[] = {"beginner", "invertedcam", // which lessons settle for good
                                           "width", "height"};        // and the window
    for (const auto& [name, value] : settings().options)
        if (std::ranges::find(others, name) == std::end(others)) now["option." + std::string(name)] = num(value);
    now["shader"] = settings().worldShader;
    for (int id = 0; id < ShaderOptionId::NUM_SHADER_OPTIONS; ++id) now["shader"] += inWords(get_shader_option(id));
    now["volume"] = num(get_volume());
    for (const SoundCategory& sound : settings().sounds) now["sounds"] += inWords(sound.enabled, sound.default_);
}
State stateNow() {
    State now;
    addFighters(now);
    addSettings(now);
    const camera::Freedom& freedom = camera::freedom;
    now["camera"] = inWords(get_camera_mode().mode, camera::view.fov, freedom.minimum, freedom.maximum, freedom.pace,
                            freedom.byKeys, freedom.byMouse);
    now["ghost"] = num(ghost::mode);
    now["time after the end"] = match::gameoverLimit ? num(*match::gameoverLimit) : "usual";
    now["selection"] = match::world.selected_player < 0 ? "nobody" : "somebody"; // whom the pointer was over
    now["chat"] = chat::hotkey ? "open" : "closed";
    return now;
}

// What belongs to no game, but to a window or to a wait for something.
bool isPassing(std::string_view hook) {
    constexpr std::string_view events[] = {"pre_draw ", "camera ", "network_complete ", "network_error "};
    return hook.find(" __ui") != hook.npos ||
           std::ranges::any_of(events, [&](std::string_view event) { return hook.starts_with(event); });
}
std::string changes() {
    std::string text;
    const bool hasSettled = folder::read("custom.cfg") != saved; // something meanwhile, in the menu
    for (const auto& [name, value] : stateNow()) {
        const auto before = state.find(name);
        if (before == state.end() || before->second == value || (hasSettled && name.starts_with("option."))) continue;
        text += "\n    " + name + " is " + value + "\n    " + std::string(name.size(), ' ') + " not " + before->second;
    }
    for (const auto& [name, count] : count_hooks())
        if (count > hooks[name] && !isPassing(name)) text += "\n    " + name + " is still heard";
    return text;
}
}

void journey::awaitTaker() {
    Stage::Changed.listen([] {
        static bool isAsked = false;
        if (!state.empty() || isAsked) return; // one follows another
        isAsked = true;
        Stage::Changed.tellNow(); // what lies over the game goes first, and puts back what it has changed
        isAsked = false;
        state = stateNow();
        hooks = count_hooks();
        saved = folder::read("custom.cfg");
    });
}
void journey::checkStage() {
    static std::string left;
    static bool isFree = false;
    const WorldState& world = match::world;
    const bool wasFree = std::exchange(isFree, !Stage::isTaken() && !world.game_type && !world.replay_mode &&
                                                   !console::mainMenuIsOpen());
    if (state.empty() || !isFree) return;
    if (!wasFree) {
        left = changes();
        return; // he may be on his way into a room
    }
    state.clear();
    if (!left.empty()) throw JourneyError("the game isn't given back as it was taken:" + left);
}
void journey::clearStage() {
    if (state.empty()) return;
    Stage::quit();
    const bool isLeft = await([] {
        if (console::mainMenuIsOpen()) console::toggleMainMenu();
        return state.empty();
    });
    if (!isLeft) throw JourneyError("what has the game can't be left");
}
