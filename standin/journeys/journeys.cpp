#include "standin/journeys/journeys.h"
#include "client/ui/registry.h"
#include "engine/clock.h"
#include "standin/folder.h"
#include "standin/frame.h"
#include "standin/journeys/play.h"
#include "standin/journeys/values.h"
#include "standin/picture/picture.h"
#include "standin/window.h"
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;
using journey::Lasts;

// Each run of the game, from a `start` to the next, is a process of its own. The client and the engine keep their state
// in many places, and only a new process has none of it for certain. All are forked from one that reads the journey and
// does nothing else: so it outlives a crash, can tell in which line that was, and removes the game's folder at the end.
// A run finds there what the one before has left; what the journey had prepared besides, it prepares again.

namespace {

// What a run tells those that follow.
struct Report {
    size_t next = 0;       // the command that it is at, or that follows it
    size_t saved = 0;      // the first one since the game saved its settings
    std::int64_t date = 0; // the calendar goes on
    bool isTold = false;   // why it failed
};
Report* report = nullptr;

void beginWorld() {
    launch.journey = journal::on = true;
    launch.service = false;
    std::string name = (fs::temp_directory_path() / "morvanta-journey-XXXXXX").string();
    if (!mkdtemp(name.data())) throw JourneyError("can't make a folder for the game: " + name);
    launch.home = name;
    folder::lay();

    constexpr std::int64_t newYear2030 = 1893456000;
    clocks::step = 0.02;
    clocks::setReal(100);
    clocks::setDate(newYear2030 + 12 * 60 * 60);
    clocks::seed(1);
}

void savePicture(const Command& command) {
    const char* folder = std::getenv("MORVANTA_PICTURES");
    if (!folder || !journey::isRunning) return;
    const fs::path file =
        fs::path(folder) / (command.file.stem().string() + "-" + std::to_string(command.line) + ".png");
    std::error_code failed;
    fs::create_directories(folder, failed);
    if (picture::save(file)) std::fprintf(stderr, "    picture: %s\n", file.c_str());
}

void tell(const Command& command, const std::string& what) {
    std::fprintf(stderr, "%s: %s\n    %s\n", command.place().c_str(), command.written.c_str(), what.c_str());
}

// How long it lasts that a command has set; nothing for other commands.
std::optional<Lasts> lasting(const Command& command) {
    if (!command.words[0].is("set") || command.words.size() < 2) return {};
    return journey::lasting(plain(command.words[1].text));
}

bool needsMatch(const Command& command) {
    const auto lasts = lasting(command);
    return lasts == Lasts::IN_GAME || lasts == Lasts::IN_MATCHES;
}

// What the journey has prepared before a `start`.
void prepareAgain(std::span<const Command> commands) {
    for (size_t i = 0; i < commands.size(); ++i) {
        const auto step = journey::steps.find(commands[i].words[0].text);
        if (step == journey::steps.end() || !step->second.isRepeated) continue;
        const Lasts lasts = lasting(commands[i]).value_or(Lasts::ALWAYS);
        if (lasts == Lasts::ALWAYS || (lasts == Lasts::UNTIL_SAVED && i >= report->saved))
            journey::perform(commands[i]);
    }
}

void start(std::span<const Command> before, const Command& command) {
    Words words(std::span(command.words).subspan(1));
    const std::string arg = words.empty() ? "" : words.text(), arg1 = words.empty() ? "" : words.text();
    words.end();
    prepareAgain(before);
    clocks::setDate(report->date);
    fit_window();
    journey::isRunning = true;
    journey::awaitTaker();
    start_game(arg, arg1);
    const bool isFirst = std::ranges::none_of(before, [](const Command& c) { return c.words[0].is("start"); });
    for (const Command& c : before) {
        const auto lasts = lasting(c); // what was set of a game before there was one is of the first
        if (lasts == Lasts::IN_MATCHES || (isFirst && lasts == Lasts::IN_GAME)) journey::perform(c);
    }
    journey::frame();
}

bool hasSavedSettings(long since) {
    return std::ranges::any_of(
        journal::calls, [&](const Call& call) { return call.when > since && call.name == "save_custom_config"; });
}

// Performs the commands of one run, up to the `start` of the next. False when one failed.
bool play(const std::vector<Command>& commands, size_t first) {
    for (size_t i = first; i < commands.size(); ++i) {
        const Command& command = commands[i];
        const bool isStart = command.words[0].is("start");
        const bool isLast = i + 1 == commands.size() || commands[i + 1].words[0].is("start");
        report->next = i;
        if (isStart && i > first) return true;
        const long before = journal::noted;
        try {
            if (isStart)
                start(std::span(commands).first(i), command);
            else if (journey::isRunning || !needsMatch(command))
                journey::perform(command);
            if (isLast) journey::clearStage();
        } catch (const std::exception& error) {
            tell(command, error.what());
            savePicture(command);
            report->isTold = true;
            return false;
        }
        if (hasSavedSettings(before)) report->saved = i + 1;
        report->date = clock_date();
    }
    report->next = commands.size();
    return true;
}

// Waits for a run, and tells how it ended if it ended badly without a word.
bool endedWell(pid_t run, const std::vector<Command>& commands) {
    int status = 0;
    while (waitpid(run, &status, 0) < 0 && errno == EINTR) {
    }
    if (report->isTold) return false;
    if (status == 0) return true;
    const std::string how =
        WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "code " + std::to_string(WEXITSTATUS(status));
    tell(commands[std::min(report->next, commands.size() - 1)], "the game ended: " + how);
    return false;
}
}

int run_journey(const fs::path& file) {
    std::vector<Command> commands;
    try {
        commands = read_script(file);
        beginWorld();
    } catch (const JourneyError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
    void* shared = mmap(nullptr, sizeof(Report), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    report = new (shared) Report;
    report->date = clock_date();

    std::signal(SIGINT, SIG_IGN); // ends the run, and then this process in its own way
    bool isGood = true;
    for (size_t next = 0; isGood && next < commands.size(); next = report->next) {
        std::fflush(nullptr);
        const pid_t run = fork();
        if (run == 0) {
            std::signal(SIGINT, SIG_DFL);
            const bool isPlayed = play(commands, next);
            UIElementManager.walk([](UIElement& e) { e.kill(); }); // what is open isn't lost memory
            return isPlayed ? 0 : 1;
        }
        isGood = endedWell(run, commands);
    }
    fs::remove_all(launch.home);
    return isGood ? 0 : 1;
}
