#include "engine/platform.h"
#include "standin/journal.h"
#include "standin/launch.h"
#include "standin/picture/picture.h"

// What phones and stores offer is noted and has no other effect.

namespace {
int tutorialLevel = 0;

constexpr std::pair<std::string_view, std::string_view> platforms[] = {
    {"linux", "LINUX"}, {"windows", "WINDOWS"}, {"apple", "APPLE"}, {"android", "ANDROID"}, {"ios", "IPHONEOS"}};
}

bool choose_platform(std::string_view name) {
    for (const auto& [called, platform] : platforms)
        if (name == called) {
            PLATFORM = platform;
            return true;
        }
    return false;
}

bool is_mobile() { return PLATFORM == "ANDROID" || PLATFORM == "IPHONEOS"; }
bool is_steam() { return launch.steam; }
bool is_steam_logon() { return launch.steam; }
std::optional<double> get_steam_stat(std::string_view) { return {}; }

bool enable_blur() {
    journal::call("enable_blur");
    return picture::isBlurred = !is_mobile();
}
void disable_blur() {
    journal::call("disable_blur");
    picture::isBlurred = false;
}
void play_haptics(double strength, int kind) { journal::call("play_haptics", strength, kind); }

void request_app_review() { journal::call("request_app_review"); }
void open_achievements() { journal::call("open_achievements"); }
bool is_gamecenter_available() { return PLATFORM == "IPHONEOS"; }
void open_gamecenter_dashboard() { journal::call("open_gamecenter_dashboard"); }
void award_achievement(int achievement) { journal::call("award_achievement", achievement); }

int get_tutorial_level() { return tutorialLevel; }
void set_tutorial_level(int tutorial) {
    journal::call("set_tutorial_level", tutorial);
    tutorialLevel = tutorial;
}
void set_ranking_qualifygames(int games) { journal::call("set_ranking_qualifygames", games); }
