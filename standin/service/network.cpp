/*
 * Runs the calls that the engine sends over the network. Tasks stand in a queue of which only the
 * first can end; quiet ones lie beside it and end independently. finishTask, called once a frame,
 * finds the answer when a task ends, not when it starts, so replies and holds that a journey sets
 * in between still count. It then stores the text for the scripts, runs the callback, fires the
 * event and lists the announced files.
 */
#include "standin/service/network.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "engine/downloads.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "standin/clock.h"
#include "standin/launch.h"
#include "standin/service/server.h"
#include "standin/talk/console.h"
#include <algorithm>
#include <deque>
#include <ranges>

namespace {

struct Task {
    Call call;
    std::function<void(const network::Answer&)> done;
    std::string fault;
    long since; // the frame in which it was asked for; it ends in a later one
    // Keeps awaitsModel, which is asked again each frame, from listing the same files twice.
    bool hasListed = false;
};
std::deque<Task> tasks; // the first one runs, the others wait
std::vector<Task> quietTasks;
std::string response, error;
bool reporting = false; // the end of a task; what is started meanwhile leaves its reply readable

std::vector<std::pair<Call, network::Answer>> replies;
std::vector<std::pair<Call, bool>> holds; // whether the call is kept back

// A journey may describe the arguments encoded, as they were sent, or in plain text: both are
// tried.
bool describes(const Call& described, Call made) {
    if (journal::fits(described, made)) return true;
    for (std::string& arg : made.args) arg = decoded(arg);
    return journal::fits(described, made);
}

network::Answer answerTo(const Task& task) {
    network::Answer answer;
    // The order decides: a journey's reply beats a fault, and a fault beats the service. Without a
    // service, a call still succeeds if one of the files it announces is served.
    if (const auto said = network::replyFor(task.call))
        answer = *said;
    else if (!task.fault.empty())
        answer = {task.fault, true};
    else if (launch.service)
        answer = server::answer(task.call);
    else if (std::ranges::any_of(server::announced(task.call, ""), network::isServed))
        answer.text = "SUCCESS 0;";
    // A failure or refusal brings no files, so nothing is downloaded for it.
    if (!answer.failed && !refusalIn(answer.text))
        std::ranges::copy(server::announced(task.call, answer.text), std::back_inserter(answer.files));
    return answer;
}

// The frame in which a task began is ruled out, so a caller never sees its callback run before
// start has returned.
bool mayEnd(const Task& task) { return task.since != clocks::frame && !network::isHeld(task.call); }

// Models are there when their request ends; other files come after it.
bool bringsModel(const Call& call) { return call.name == "download_server_file" && call.args[1] == "1"; }
// Lists the model's files at the first call and holds the task back while one of them is still in
// the download queue.
bool awaitsModel(Task& task) {
    if (!bringsModel(task.call)) return false;
    const std::vector<std::string> files = answerTo(task).files;
    if (!std::exchange(task.hasListed, true)) network::download(files);
    return std::ranges::any_of(get_downloads(), [&](const std::string& file) { return in_array(file, files); });
}

void finishQuietTasks() {
    for (size_t i = 0; i < quietTasks.size();) {
        if (!mayEnd(quietTasks[i])) {
            ++i;
            continue;
        }
        // Taken out of the list before its callback runs, since that may start another quiet task
        // and move the vector's contents. The index stays, as the next task has slipped into this
        // place.
        const Task task = std::move(quietTasks[i]);
        quietTasks.erase(quietTasks.begin() + static_cast<std::ptrdiff_t>(i));
        const network::Answer answer = answerTo(task);
        if (task.done) task.done(answer);
    }
}
}

void network::start(Call call, std::function<void(const Answer&)> done, std::string fault) {
    if (tasks.empty() && !reporting) {
        response.clear();
        error.clear();
    }
    tasks.push_back({std::move(call), std::move(done), std::move(fault), clocks::frame});
}
void network::startQuietly(Call call, std::function<void(const Answer&)> done) {
    quietTasks.push_back({std::move(call), std::move(done), {}, clocks::frame});
}
// Passes by the queue: no event, no callback and no stored response. Only a refusal is shown.
void network::act(const Call& call) {
    if (const auto refusal = refusalIn(answerTo({call, {}, {}, clocks::frame}).text)) dialog::tell(*refusal);
}

void network::finishTask() {
    finishQuietTasks();
    // awaitsModel stands last because it starts downloads: it mustn't be reached while the task
    // may not end yet.
    if (tasks.empty() || dialog::isRequest() || !mayEnd(tasks.front()) || awaitsModel(tasks.front())) return;
    const Task task = std::move(tasks.front());
    // Off the queue before the callback and the event, so get_network_task no longer counts it
    // there.
    tasks.pop_front();
    const Answer answer = answerTo(task);
    response = answer.failed ? "" : answer.text;
    error = answer.failed ? answer.text : "";
    // Without this, a task started by the callback or the event would find the queue empty and
    // clear the response that scripts are about to read.
    reporting = true;
    if (task.done) task.done(answer);
    call_hook(answer.failed ? "network_error" : "network_complete");
    reporting = false;
    // A model's files were listed by awaitsModel already and have arrived.
    if (!bringsModel(task.call)) download(answer.files);
}

int get_network_task() { return !tasks.empty(); }
std::string get_network_response() { return response; }
std::string get_network_error() { return error; }

void network::reply(Call call, Answer answer) { replies.emplace_back(std::move(call), std::move(answer)); }
void network::hold(Call call) { holds.emplace_back(std::move(call), true); }
// Doesn't remove the hold but adds a later entry that outweighs it. A new hold after that counts
// again.
void network::free(Call call) { holds.emplace_back(std::move(call), false); }
std::optional<network::Answer> network::replyFor(const Call& call) {
    for (const auto& [described, answer] : replies | std::views::reverse)
        if (describes(described, call)) return answer;
    return {};
}
bool network::isHeld(const Call& call) {
    for (const auto& [described, held] : holds | std::views::reverse)
        if (describes(described, call)) return held;
    return false;
}
