#include "engine/options.h"
#include "client/base/text.h"
#include "engine/console.h"
#include "engine/hooks.h"
#include "engine/optionnames.h"
#include "engine/platform.h"
#include "engine/window.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/launch.h"
#include "standin/picture/picture.h"
#include "standin/settings/settings.h"
#include "standin/talk/words.h"
#include "standin/window.h"
#include <algorithm>

namespace {

constexpr const char* configuration = "custom.cfg";

// clang-format off
// What a first run begins with, where it isn't 0. Journeys begin with these alone.
constexpr std::pair<std::string_view, int> everywhere[] = {
    {"newmenu", 1}, {"hud", 1}, {"chat", 1}, {"uke", 1}, {"autoupdate", 1}, {"tooltip", 1}, {"movememory", 1},
    {"framerate", 60}};
constexpr std::pair<std::string_view, int> forPlayers[] = {
    // What is shown during a fight.
    {"gui", 1}, {"score", 1}, {"timer", 1}, {"spectator", 1}, {"name", 1}, {"emote", 1}, {"shout", 1}, {"button", 1},
    {"text", 1}, {"hint", 1}, {"feedback", 1}, {"message", 1}, {"info", 1}, {"replayspeed", 1}, {"cursor", 1},
    {"tori", 1}, {"p3", 1}, {"p4", 1}, {"grip", 1}, {"flag", 1}, {"avatar", 1}, {"jointflash", 1}, {"playertext", 1},
    // The picture: what the settings call medium.
    {"shaders", 1}, {"fluid", 2}, {"blood", 2}, {"bloodstains", 1}, {"bruise", 1}, {"bumpmapping", 1}, {"trails", 1},
    {"hair", 1}, {"obj", 1}, {"effects", 3}, {"particles", 1}, {"bodytextures", 1}, {"ghostobj", 1}, {"itemeffects", 1},
    {"fixedframerate", 1}, {"mipmaplevels", 1}, {"jointobjopacity", 100}, {"antialiasing", 1},
    {"highdpi", automaticScale}, {"dpiawareness", 1}, {"comicfx", 1},
    // Sound, in 128ths.
    {"sound", 1}, {"music", 1}, {"soundvolume", 96}, {"musicvolume", 64}, {"voicevolume", 96},
    // Playing.
    {"mousebuttons", 3}, {"smoothcam", 1}, {"camerasensitivityh", 100}, {"camerasensitivityy", 100},
    {"scrollcontrols", 1}, {"replaycache", 2}, {"sysreplaycache", 2}, {"memsize", 1}, {"chatcensor", 1},
    {"showbroadcast", 1}, {"discordjoin", 1}, {"replayhudtoggle", 'h'}, {"chattoggle", 'y'}};
// clang-format on

std::string inQuotes(std::string_view text) { return '"' + std::string(text) + '"'; }
std::string withoutQuotes(std::string_view text) {
    std::string plain(text);
    std::erase(plain, '"');
    return plain;
}

void keepWindowSize(Settings& s) {
    s.options["width"] = window.width;
    s.options["height"] = window.height;
}

// One line of custom.cfg: a name and what it is set to. Anything else is passed over.
void read(Settings& s, std::string_view line) {
    const std::string_view name = takeWord(line);
    if (name == "customworldshader") s.worldShader = withoutQuotes(line);
    if (name == "gamelanguage") s.language = withoutQuotes(line);
    if (name == "soundcategory") {
        const auto id = parseWhole(takeWord(line)), enabled = parseWhole(takeWord(line)), own = parseWhole(line);
        if (id && enabled && own && *id >= 0 && *id < int(s.sounds.size()))
            s.sounds[size_t(*id)] = {.enabled = *enabled != 0, .default_ = *own != 0};
    }
    const auto option = s.options.find(name);
    const auto value = parseWhole(line);
    if (option != s.options.end() && value) option->second = *value;
}

}

Settings read_settings() {
    Settings s;
    for (const std::string_view name : GameOption::all) s.options[name] = 0;
    for (const auto& [name, value] : everywhere) s.options[name] = value;
    if (launch.service)
        for (const auto& [name, value] : forPlayers) s.options[name] = value;
    keepWindowSize(s);
    for (const std::string& line : linesOfFile(configuration)) read(s, line);
    add_hook("resolution_changed", "standin", [] { keepWindowSize(settings()); });
    return s;
}

Settings& settings() {
    static Settings s = read_settings();
    return s;
}

int get_option(std::string_view name) {
    if (name == "shaders" && is_mobile()) return 1; // phones draw with nothing else
    const auto option = settings().options.find(name);
    if (option == settings().options.end()) return 0;
    const bool isAutomatic = name == "highdpi" && option->second == automaticScale;
    return isAutomatic ? window.scale : option->second; // the settings begin with what the player sees
}
void set_option(std::string_view name, int value) {
    journal::call("set_option", name, value);
    const auto option = settings().options.find(name);
    if (option == settings().options.end()) return log_line("set_option: there is no option " + std::string(name));
    option->second = value;
}

void save_custom_config() {
    journal::call("save_custom_config");
    Settings& s = settings();
    s.options["sysreplaycache"] = s.options["replaycache"]; // there is always room for what the player has chosen
    std::string text = "customworldshader " + inQuotes(s.worldShader) + "\ngamelanguage " + inQuotes(s.language) + '\n';
    for (const std::string_view name : GameOption::all) {
        const auto staged = s.staged.find(name);
        text += std::string(name) + ' ' + num(staged == s.staged.end() ? s.options.at(name) : staged->second) + '\n';
    }
    for (size_t i = 0; i < s.sounds.size(); ++i)
        text += "soundcategory " + num(i) + ' ' + num(s.sounds[i].enabled) + ' ' + num(s.sounds[i].default_) + '\n';
    if (!folder::write(configuration, text)) log_line("can't write " + std::string(configuration));
}

void set_graphics_option(int id, int value) {
    journal::call("set_graphics_option", id, value);
    if (id < 0 || id >= int(std::size(GraphicsOption::all))) return;
    const std::string_view name = GraphicsOption::all[id];
    const bool isLargest = name == "highdpi" && value == get_maximum_dpi_scale(); // and so in any other window
    settings().staged[name] = isLargest ? automaticScale : value;
}
void reload_graphics() {
    journal::call("reload_graphics");
    for (const auto& [name, value] : std::exchange(settings().staged, {})) settings().options[name] = value;
    picture::reload();
    fit_window();
}

std::string get_language() { return settings().language; }
void set_language(std::string_view language, bool deferred) {
    journal::call("set_language", language, deferred);
    const std::string file = lower(language) + ".txt";
    if (folder::read("data/language/" + file) || folder::read("data/script/system/language/" + file))
        settings().language = lower(language);
    else
        log_line("there is no language " + std::string(language));
}
