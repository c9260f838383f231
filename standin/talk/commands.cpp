#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "standin/fight/appearance.h"
#include "standin/fight/match.h"
#include "standin/folder.h"
#include "standin/hooks.h"
#include "standin/journal.h"
#include "standin/launch.h"
#include "standin/picture/scene.h"
#include "standin/service/account.h"
#include "standin/service/network.h"
#include "standin/service/purchases.h"
#include "standin/settings/settings.h"
#include "standin/talk/chat.h"
#include "standin/talk/console.h"
#include "standin/talk/players.h"
#include "standin/talk/rooms.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <sys/wait.h>
#include <unistd.h>

// The console: what players type after a slash, and scripts through run_cmd.

namespace {

std::string text(std::string_view a, std::string_view b) { return std::string(a) + std::string(b); }

// Games and rules. In a room its server has the say, except when the player goes on alone ("lm").
std::string loadMod(std::string_view name) {
    return match::loadMod(name) ? text("The mod is ", match::rules.mod) : text("There is no mod ", name);
}
std::string loadModAlone(std::string_view name) {
    rooms::leave();
    return loadMod(name);
}
std::string loadModHere(std::string_view name) {
    if (!rooms::current()) return loadMod(name);
    rooms::send(text("loadmod ", name));
    return {};
}
std::string restart(std::string_view) {
    if (rooms::current())
        rooms::send("reset");
    else
        journal::unnoted([] { start_new_game(); });
    return {};
}
std::string setRule(std::string_view rest) {
    const std::string_view rule = takeWord(rest);
    if (get_gamerule(rule).empty() && rest.empty()) return text("There is no rule ", rule);
    if (!rest.empty() && !rooms::hasSay()) return "Only operators may do that";
    if (!rest.empty()) journal::unnoted([&] { set_gamerule(rule, rest); });
    return text(rule, " is ") + get_gamerule(rule) + (rest.empty() ? "" : " from the next game on");
}

// Replays.
std::string saveReplay(std::string_view name) {
    return match::saveReplay(name) ? text("Saved ", name) + ".rpl" : text("Can't save a replay as ", name);
}
std::string loadReplay(std::string_view path) {
    if (!match::loadReplay(path)) return text("There is no replay ", path);
    rooms::leave();
    return {};
}

// Settings.
std::string setOption(std::string_view rest) {
    const std::string_view name = takeWord(rest);
    auto& options = settings().options;
    if (!options.contains(name)) return text("There is no option ", name);
    const auto value = parseWhole(rest);
    if (!rest.empty() && !value) return text(rest, " is no number");
    if (value) journal::unnoted([&] { set_option(name, *value); });
    return text(name, " is ") + num(get_option(name));
}
std::string loadShader(std::string_view name) {
    return load_world_shader(name) ? text("The shader is ", name) : text("There is no shader ", name);
}

// Players.
std::string addBuddy(std::string_view name) {
    if (name.empty()) return "Whom? /addbuddy NAME";
    players::befriend(name);
    return text(name, " is your buddy now");
}
std::string removeBuddy(std::string_view name) {
    players::unfriend(name);
    return text(name, " is no buddy of yours");
}
std::string wear(int player, std::string_view name) {
    if (player < 0 || player >= match::world.num_players) return "There is no such fighter";
    looks::wear(player, name.empty() ? std::string_view(account::known.nick) : name);
    return {};
}
std::string loadPlayer(std::string_view rest) { // "1 ann"
    const std::string_view player = takeWord(rest);
    return wear(parseWhole(player).value_or(-1), rest);
}
std::string loadPlayerShort(std::string_view rest) { // "1ann"
    if (rest.empty()) return "Who, and as whom? /lp 0NAME";
    const int player = rest[0] - '0';
    rest.remove_prefix(1);
    return wear(player, rest);
}
std::string whisper(std::string_view name) {
    if (name.empty()) return "To whom? /whisper NAME";
    const int tab = chat::whisperTo(name);
    chat::choose(tab);
    console::print(text("You whisper to ", name), MSGTYPE::INGAME, tab);
    return {};
}
std::string emote(std::string_view words) {
    chat::emote(words);
    return {};
}

// Rooms.
std::string join(std::string_view rest) {
    const std::string_view name = takeWord(rest);
    return rooms::join(name, rest);
}
std::string connect(std::string_view rest) {
    const std::string_view address = takeWord(rest);
    return rooms::connect(text(address, ":") + std::string(rest));
}

// The rest.
std::string say(std::string_view words) {
    console::print(words, MSGTYPE::ECHO);
    return {};
}
// A path may hold blanks: the shortest beginning that is a script is the path, and what follows is the script's
// argument.
std::string runScript(std::string_view rest) {
    if (!rest.starts_with("system/")) call_hook("unload"); // the game's own windows stand beside what runs
    for (size_t end = 0; end < rest.size();) {
        end = std::min(rest.find(' ', end + 1), rest.size());
        const std::string_view path = rest.substr(0, end);
        std::string_view arg = rest.substr(end);
        arg.remove_prefix(std::min(arg.find_first_not_of(' '), arg.size()));
        if (console::runScript(path, arg)) return {};
        if (console::isScriptFile(path))
            return text("This game can't run ", path) + ": it only has the scripts that were built into it";
    }
    return text("There is no script ", takeWord(rest));
}
std::string unloadScripts(std::string_view) {
    call_hook("unload");
    remove_script_hooks();
    return "The scripts that were started have ended, but for those with a bar to close";
}
std::string clear(std::string_view) {
    chat::clear();
    return {};
}
std::string turnCamera(std::string_view player) {
    const auto number = parseWhole(player);
    if (!number || *number < 0 || *number >= match::world.num_players) return text("There is no fighter ", player);
    scene::turnCamera(*number);
    return {};
}
std::string purchase(std::string_view rest) {
    if (takeWord(rest) != "purchase" || !launch.steam) return "Steam isn't here";
    ask_to_pay(wholeNumber(rest));
    return {};
}
std::string matchmake(std::string_view) { return "Nobody else looks for a match"; }
// "load data/models/store/3001.obj 0 9 47 255 1 0 1": the fighter, where on him, colour, alpha, whether it is textured,
// as big as what it sits on, and in its place.
std::string wearModel(std::string_view rest, int first, int count) {
    const std::string_view word = takeWord(rest);
    std::string_view file = takeWord(rest);
    std::array<int, 7> n = {0, 0, 0, 255};
    for (int& number : n) number = parseWhole(takeWord(rest)).value_or(number);
    const auto& [player, place, color, alpha, isTextured, dynamic, partless] = n;
    if (word != "load" || file.empty()) return "Which model? load FILE FIGHTER PLACE";
    if (player < 0 || player >= match::world.num_players || place < 0 || place >= count)
        return "There is no such place";
    if (file.ends_with(".obj")) file.remove_suffix(4);
    looks::of(player).models[first + place] = {std::string(file), color, alpha, dynamic == 1, partless == 1};
    return {};
}
std::string wearOnPart(std::string_view rest) { return wearModel(rest, 0, 21); }
std::string wearOnJoint(std::string_view rest) { return wearModel(rest, Look::firstJoint, 20); }
std::string standOnFloor(std::string_view rest) { return wearModel(rest, Look::firstOnFloor, 100); }

// Joins a movie's frames. It works in the game's folder and gets its words one by one, never through a shell.
std::string encode(std::string_view rest) {
    if (launch.journey) return {};
    std::vector<std::string> words{"ffmpeg", "-nostdin", "-y"};
    if (rest.find("-i ") == rest.npos) words.emplace_back("-i"); // the first file is the one to read
    while (!rest.empty()) words.emplace_back(takeWord(rest));
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const pid_t child = fork();
    if (child == 0) {
        if (chdir(launch.home.c_str()) == 0) execvp(arguments[0], arguments.data());
        _exit(127);
    }
    int status = -1;
    if (child > 0) waitpid(child, &status, 0);
    return status == 0 ? "The movie is ready"
                       : "ffmpeg couldn't make the movie. Its pictures are in the folder screenshots";
}

struct Command {
    std::string_view word;
    std::string (*run)(std::string_view rest); // gives what it prints
    std::string_view about = {}, rest = {};    // under what help lists it, and what follows it there
};
std::string help(std::string_view);
// clang-format off
constexpr Command commands[] = {
    {"reset", restart, "A new fight"}, {"lm", loadModAlone, "A new fight", "MOD"},
    {"set", setRule, "A new fight", "RULE VALUE"},
    {"savereplay", saveReplay, "Replays", "NAME"}, {"loadreplay", loadReplay, "Replays", "FILE"},
    {"loadplayer", loadPlayer, "Looks", "0 PLAYER"}, {"lws", loadShader, "Looks", "SHADER"},
    {"zp", turnCamera, "Looks", "0"},
    {"em", emote, "Chat", "TEXT"}, {"whisper", whisper, "Chat", "PLAYER"}, {"addbuddy", addBuddy, "Chat", "PLAYER"},
    {"removebuddy", removeBuddy, "Chat", "PLAYER"}, {"clear", clear, "Chat"},
    {"join", join, "Rooms", "ROOM"}, {"connect", connect, "Rooms", "ADDRESS PORT"},
    {"option", setOption, "The game", "NAME VALUE"}, {"ls", runScript, "The game", "SCRIPT"},
    {"unload", unloadScripts, "The game"},
    {"help", help, "The game"},

    {"ab", addBuddy}, {"cb", clear}, {"co", connect}, {"echo", say}, {"ffmpeg", encode}, {"jo", join},
    {"loadmod", loadModHere}, {"lp", loadPlayerShort}, {"matchmake", matchmake}, {"obj", wearOnPart},
    {"objfloor", standOnFloor}, {"objjoint", wearOnJoint}, {"opt", setOption}, {"rb", removeBuddy}, {"rt", restart},
    {"steam", purchase}};
// clang-format on

// A line for each thing that they are about.
std::string help(std::string_view) {
    std::string lines;
    std::string_view about;
    for (const Command& command : commands) {
        if (command.about.empty()) break;
        lines += command.about == about ? ", /" : text(lines.empty() ? "" : "\n", command.about) + ": /";
        lines += text(command.word, command.rest.empty() ? "" : " ") + std::string(command.rest);
        about = command.about;
    }
    return lines + rooms::help();
}

const Command* find(std::string_view text) {
    const Command* command = std::ranges::find(commands, takeWord(text), &Command::word);
    return command == std::end(commands) ? nullptr : command;
}
std::string obey(std::string_view text) {
    const Command* command = find(text);
    const std::string_view word = takeWord(text);
    if (command) return command->run(text);
    const std::string complaint = "There is no command " + std::string(word);
    log_line(complaint);
    return complaint;
}
}

bool console::knows(std::string_view command) { return find(command); }

void console::run(std::string_view text, bool online) {
    const std::string command = commandText(text);
    if (online) return rooms::send(command);
    std::string output = obey(command);
    if (const auto reply = network::replyFor({"run_cmd", {command}})) output = reply->text;
    for (const std::string_view line : linesOf(output)) print(line, MSGTYPE::INGAME);
}

void console::runStartupCommands() {
    for (const std::string& command : linesOfFile("profile.mvs"))
        if (!command.empty()) run(command);
}

void run_cmd(std::string_view text, bool online, bool silent) {
    const std::string command = commandText(text);
    journal::call("run_cmd", command, online, silent);
    if (!silent && !command.starts_with("echo ")) console::print("/" + command, MSGTYPE::ECHO);
    console::run(command, online);
}

void console::print(std::string_view text, int type, int tab) {
    const bool byPlayer = type >= MSGTYPE::USER && type < MSGTYPE::ECHO;
    const std::string line = byPlayer ? oneLine(text) : std::string(text);
    if (byPlayer && players::ignoredFor(bareName(senderOf(line))) & IGNORE_MODE::CHAT) return;
    if (call_hook_text("console", line, type, tab)) return;
    show(line, type, tab);
    call_hook_text("console_post", line, type, tab);
}
void echo(std::string_view text, int tab, bool nocallback) {
    journal::call("echo", text, tab, nocallback);
    if (nocallback)
        console::show(text, MSGTYPE::ECHO, tab);
    else
        console::print(text, MSGTYPE::ECHO, tab);
}
