#include "client/menu/request.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/menu/texts.h"
#include "client/menu/widgets.h"
#include "client/ui/listen.h"
#include "engine/clock.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/platform.h"
#include <algorithm>
#include <deque>
#include <utility>

namespace {

struct RequestData {
    std::string name;
    PromiseRef promise;
    RequestCallback success, error;
    Callback<void()> netcall; // none for one that its caller starts
    bool asksPlayer = false;  // in the engine's dialog box
};
std::deque<RequestData> waiting;
// Those whose answer is on its way, in the order in which they asked: so the answers come. At most one is the queue's.
// One without a promise was given up.
std::deque<RequestData> inFlight;
int openQuestions = 0; // the next one waits: a movement of the pointer can't answer two

void debug(const std::string& text) {
    if (MV_MENU_DEBUG) print(text);
}

PromiseRef stamped(PromiseRef promise) {
    if (!promise) promise = std::make_shared<RequestPromise>();
    promise->id = generate_uid();
    promise->timestamp = clock_real();
    return promise;
}

void launchNext();
void launchSoon() {
    const bool busy = std::ranges::any_of(inFlight, [](const RequestData& r) { return bool(r.netcall); });
    if (!waiting.empty() && !busy) add_hook("draw2d", Request::HookName, launchNext);
}

void end(RequestData request, bool failed) {
    debug(failed ? get_network_error() : get_network_response());
    launchSoon();
    if (!request.promise) return;
    request.promise->failed = failed;
    guarded([&] { (failed ? request.error : request.success)(request.promise); });
    request.promise->ready = true;
}
void endFirst(bool failed) {
    if (inFlight.empty()) return;
    RequestData request = std::move(inFlight.front());
    inFlight.pop_front();
    end(std::move(request), failed);
}

void listenFor(RequestData request) {
    add_hook("network_complete", Request::HookName, [] { endFirst(false); });
    add_hook("network_error", Request::HookName, [] { endFirst(true); });
    inFlight.push_back(std::move(request));
}

void launchNext() {
    if (get_network_task() || (openQuestions && waiting.front().asksPlayer)) return;
    if (!inFlight.empty()) return endFirst(true); // never asked, so no answer will come
    remove_hook("draw2d", Request::HookName);
    debug("Queueing next request " + waiting.front().name);
    const Callback<void()> netcall = waiting.front().netcall;
    listenFor(std::move(waiting.front()));
    waiting.pop_front();
    if (!guarded([&] { netcall(); })) endFirst(true);
}

struct Answers {
    RequestCallback success, error;
};
Answers answersOf(const ServerRequest& r) {
    // Whether anybody still waits; what stood there meanwhile is taken away.
    const auto isAwaited = [during = r.during, cover = r.cover, owner = r.owner, ofPlayer = r.ofPlayer,
                            player = get_master().master.nick] {
        const bool isAwaited = !(during && during->destroyed) && !(owner && owner->destroyed) &&
                               !(ofPlayer && player != get_master().master.nick);
        for (const ElementRef& e : {during, cover})
            if (e) e->kill();
        return isAwaited;
    };
    return {[isAwaited, success = r.success] {
                if (isAwaited()) success(get_network_response());
            },
            [isAwaited, failure = r.failure, text = r.failureText] {
                if (!isAwaited()) return;
                if (failure) return failure(get_network_error());
                MVMenu::showStatusMessage(text.empty() ? tr("REQUESTUNKNOWNERROR") : text);
            }};
}

auto find(const PromiseRef& promise) { return std::ranges::find(inFlight, promise, &RequestData::promise); }

void giveUp(std::deque<RequestData>::iterator request) {
    if (request == inFlight.end()) return;
    if (get_network_task())
        *request = {}; // its answer still comes
    else
        inFlight.erase(request);
    launchSoon();
}
}

PromiseRef Request::queue(Callback<void()> netcall, std::string name, RequestCallback success, RequestCallback error,
                          PromiseRef promise) {
    promise = stamped(std::move(promise));
    if (!netcall) {
        debug("Usage Request:queue(function netCall, string callName, function onSuccess, function onError)");
        promise->id.clear();
        promise->ready = promise->failed = true;
        return promise;
    }
    debug((waiting.empty() && inFlight.empty() ? "Launching" : "Queueing") + (" a request (guid " + promise->id) + ")");
    waiting.push_back({std::move(name), promise, std::move(success), std::move(error), std::move(netcall)});
    launchSoon();
    return promise;
}
PromiseRef Request::send(ServerRequest r) {
    const auto [success, error] = answersOf(r);
    return queue(std::move(r.call), std::move(r.name), success, error, std::move(r.promise));
}
PromiseRef Request::make(std::string name, RequestCallback success, RequestCallback error, PromiseRef promise) {
    promise = stamped(std::move(promise));
    listenFor({std::move(name), promise, std::move(success), std::move(error), {}});
    return promise;
}
void Request::finalize(std::string_view name) { giveUp(std::ranges::find(inFlight, name, &RequestData::name)); }
bool Request::cancelCurrentRequest() {
    const auto current = std::ranges::find_if(inFlight, [](const RequestData& r) { return bool(r.netcall); });
    const bool any = current != inFlight.end();
    giveUp(current);
    return any;
}

namespace {

// While the box is open the client gets no input: the first movement comes after the answer.
void onAnswer(Callback<void(double x)> answered) {
    ++openQuestions;
    listenOnce("mouse_move", [answered](double x) {
        --openQuestions;
        answered(x);
    });
}
bool isYes(double x, bool middleConfirms) { return x > WIN_W / 2 || (x == WIN_W / 2 && middleConfirms); }

void cancel(const DialogRequest& question, const PromiseRef& promise) {
    giveUp(find(promise));
    if (question.cover) question.cover->kill();
    question.cancelled();
}

// The pointer may have been moved before the client saw it. An action that doesn't begin was never confirmed.
void doubt(const DialogRequest& question, const PromiseRef& promise) {
    const std::string set = ownHookSet();
    add_hook("draw2d", set, [set, question, promise, until = clock_real() + 2] {
        const bool isOpen = find(promise) != inFlight.end() && !get_network_task();
        if (isOpen && clock_real() < until) return;
        remove_hooks(set);
        if (isOpen) cancel(question, promise);
    });
}
}

PromiseRef DialogAnswer::request(DialogRequest question) {
    const auto promise = std::make_shared<RequestPromise>();
    const auto answered = [question, promise](double x) {
        if (find(promise) == inFlight.end()) return;
        const bool runs = get_network_task();
        if (!runs && !isYes(x, question.middleConfirms)) return cancel(question, promise);
        if (!runs) doubt(question, promise);
        question.confirmed();
    };
    const auto open = [question, answered] {
        question.opening();
        onAnswer(answered);
        show_dialog_box(question.action, question.message, question.data, true);
    };
    const auto [success, error] =
        answersOf({.cover = question.cover, .success = question.success, .failure = question.failure});
    Request::queue(open, question.name, success, error, promise);
    waiting.back().asksPlayer = true;
    return promise;
}

void DialogAnswer::ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed,
                       Callback<void()> cancelled) {
    const ElementRef cover = MVMenu::spawnWindowOverlay();
    onAnswer([cover, confirmed, cancelled](double x) {
        cover->kill();
        (isYes(x, false) ? confirmed : cancelled)();
    });
    show_dialog_box(action, message, data);
}
