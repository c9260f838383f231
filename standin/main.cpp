#include "client/base/text.h"
#include "engine/options.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/frame.h"
#include "standin/journeys/journeys.h"
#include "standin/picker.h"
#include "standin/picture/picture.h"
#include "standin/service/account.h"
#include "standin/service/quests.h"
#include "standin/sound/speakers.h"
#include "standin/window.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

namespace fs = std::filesystem;

namespace {

constexpr const char* help = R"(./play                     opens the game
./play friendslist         opens its main menu at a place: friendslist, "clans NAME", 15 (the store), register
./play --picture FILE      draws the game's screen to a PNG file, without a window
./play --journey FILE      plays a journey: a text file that tells what a player does and sees

--platform NAME   the game's build for linux, windows, apple, android or ios
--steam           the build for Steam
--touch           the mouse plays a finger, as it does on a phone
--size WxH        the window's size in pixels
--scale N         the interface's largest size, 1 to 4; it follows the window otherwise
--safe L,T,R,B    margins in pixels that the interface keeps free, as on a phone with rounded corners
--home FOLDER     where the player's files lie ($XDG_DATA_HOME/morvanta or ~/.local/share/morvanta)
--game FOLDER     where the game's own files lie
)";

struct Wanted {
    std::string place; // where the main menu opens
    fs::path picture, journey;
    std::optional<double> width, height, scale;
} wanted;

// The numbers that stand between the marks: "1280x720", "44,0,44,21".
std::optional<std::vector<double>> numbers(const std::string& text, char mark, size_t count) {
    std::vector<double> found;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, mark);) {
        const auto number = parseNumber(part);
        if (!number || *number < 0 || *number > 16384) return {};
        found.push_back(*number);
    }
    if (found.size() != count) return {};
    return found;
}

bool takeSize(const std::string& text) {
    const auto size = numbers(text, 'x', 2);
    if (!size || (*size)[0] < 64 || (*size)[1] < 64) return false;
    wanted.width = (*size)[0];
    wanted.height = (*size)[1];
    return true;
}
bool takeScale(const std::string& text) {
    const auto scale = numbers(text, ' ', 1);
    if (!scale || (*scale)[0] < 1 || (*scale)[0] > 4) return false;
    wanted.scale = (*scale)[0];
    return true;
}
bool takeMargins(const std::string& text) {
    const auto margins = numbers(text, ',', 4);
    if (!margins) return false;
    window.safeLeft = int((*margins)[0]);
    window.safeTop = int((*margins)[1]);
    window.safeRight = int((*margins)[2]);
    window.safeBottom = int((*margins)[3]);
    return true;
}
bool takePlace(const std::string& text) {
    wanted.place = text;
    return text == "friendslist" || text == "15" || text == "register" || text.starts_with("clans ");
}

struct Option {
    std::string_view name;
    bool hasValue;
    bool (*take)(const std::string& value);
};
const Option options[] = {
    {"--picture", true, [](const std::string& file) { return !(wanted.picture = file).empty(); }},
    {"--journey", true, [](const std::string& file) { return !(wanted.journey = file).empty(); }},
    {"--home", true, [](const std::string& folder) { return !(launch.home = folder).empty(); }},
    {"--game", true, [](const std::string& folder) { return fs::is_directory(launch.game = folder); }},
    {"--platform", true, [](const std::string& name) { return choose_platform(name); }},
    {"--steam", false, [](const std::string&) { return launch.steam = true; }},
    {"--touch", false, [](const std::string&) { return launch.touch = true; }},
    {"--size", true, takeSize},
    {"--scale", true, takeScale},
    {"--safe", true, takeMargins},
};

// What was wrong with the arguments; nothing when they were understood.
std::string readArguments(const std::vector<std::string>& arguments) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        const auto option = std::ranges::find(options, word, &Option::name);
        if (option == std::end(options)) {
            if (takePlace(word)) continue;
            return "there is no " + word;
        }
        if (option->hasValue && ++i == arguments.size()) return word + " needs a value";
        if (!option->take(arguments[i])) return word + " can't be " + arguments[i];
    }
    return {};
}

fs::path playersFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return fs::path(data) / "morvanta";
    const char* home = std::getenv("HOME");
    return home && *home ? fs::path(home) / ".local/share/morvanta" : fs::path();
}

// The screen as it is two seconds after the start, at a clock of its own.
int drawPicture(const fs::path& file) {
    clocks::step = 1 / 60.0;
    fit_window();
    start_game(wanted.place);
    for (int frame = 0; frame < 120; ++frame) play_frame();
    const bool saved = picture::save(file);
    if (!saved) std::fprintf(stderr, "can't write %s\n", file.c_str());
    return saved ? 0 : 1;
}

int playInWindow() {
    speakers::open();
    start_game(wanted.place);
    for (bool open = true; open; show_window()) play_frame([&] { open = pump_window(); });
    close_file_picker();
    return 0; // what SDL and the graphics driver hold ends with the program
}
}

int main(int count, char** words) {
    const std::vector<std::string> arguments(words + 1, words + count);
    if (std::ranges::count(arguments, "--help")) {
        std::fputs(help, stdout);
        return 0;
    }
    if (const std::string wrong = readArguments(arguments); !wrong.empty()) {
        std::fprintf(stderr, "%s; ./play --help tells what there is\n", wrong.c_str());
        return 2;
    }
    if (!wanted.journey.empty()) return run_journey(wanted.journey);
    if (launch.home.empty()) launch.home = playersFolder();
    if (launch.home.empty()) {
        std::fputs("there is no home folder; name one for the player's files with --home\n", stderr);
        return 2;
    }
    if (const auto wrong = folder::lay()) {
        std::fprintf(stderr, "the game can't be laid into %s: %s; --home names another folder\n", launch.home.c_str(),
                     wrong.message().c_str());
        return 2;
    }
    account::resume();
    quests::watch();
    if (wanted.width) set_option("width", int(*wanted.width));
    if (wanted.height) set_option("height", int(*wanted.height));
    if (wanted.scale) set_option("highdpi", int(*wanted.scale * 10));
    if (!wanted.picture.empty()) return drawPicture(wanted.picture);
    if (open_window("Morvanta")) return playInWindow();
    std::puts("There is no display here: the game's screen is drawn to morvanta.png");
    return drawPicture("morvanta.png");
}
