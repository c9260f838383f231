#pragma once
#include "standin/journal.h"
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The engine's network task and its download queue.
namespace network {
struct Answer {
    std::string text;
    bool failed = false;
    std::vector<std::string> files = {}; // what it announces, below the game's folder
};

// Starts the task, or lets it wait for its turn. `call` is the engine function with its arguments. `done` runs with the
// answer before the event. A task with a fault can't be sent, and fails with that text.
void start(Call call, std::function<void(const Answer&)> done = {}, std::string fault = {});
void startQuietly(Call call, std::function<void(const Answer&)> done = {}); // no event, no task; in a later frame
void act(const Call& call); // the service does it at once: what is downloaded next is as it is afterwards
void download(std::vector<std::string> files); // listed at once, if they aren't current

void finishTask();      // once a frame: reports a task that has ended
void finishDownloads(); // once a frame, after it: brings the next files

// What journeys say, the latest first: answers by call, calls whose answers are kept back (a file's path stands for its
// download), files of the service.
void reply(Call call, Answer answer);
void hold(Call call);
void free(Call call);
bool isHeld(const Call& call);
std::optional<Answer> replyFor(const Call& call); // also for dialog actions and console commands
void serve(std::string path, std::optional<std::string> content);
bool isServed(std::string_view path);
void deliver(std::string path); // arrives now, unasked
}
