#include "client/data/request.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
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
    Callback<void()> netcall;                        // none for one that its caller starts
    Callback<bool()> isWanted = [] { return true; }; // before it is sent; else it lapses
    ElementRef during = {}, cover = {};              // which go with it then
    bool asksPlayer = false;                         // in the engine's dialog box
    bool isAside = false;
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
// In place of an answer.
bool isErrorPage(std::string_view reply) {
    const size_t start = reply.find_first_not_of(" \t\r\n");
    return start != reply.npos && reply[start] == '<';
}
void endFirst(bool failed) {
    if (inFlight.empty()) return;
    RequestData request = std::move(inFlight.front());
    inFlight.pop_front();
    end(std::move(request), failed);
}

void listenFor(RequestData request) {
    add_hook("network_complete", Request::HookName, [] { endFirst(isErrorPage(get_network_response())); });
    add_hook("network_error", Request::HookName, [] { endFirst(true); });
    inFlight.push_back(std::move(request));
}

void launchNext() {
    while (!waiting.empty() && !waiting.front().isWanted()) {
        const RequestData lapsed = std::move(waiting.front());
        waiting.pop_front();
        lapsed.promise->ready = lapsed.promise->failed = true;
        for (const ElementRef& e : {lapsed.during, lapsed.cover})
            if (e) e->kill();
    }
    if (waiting.empty()) return remove_hook("draw2d", Request::HookName);
    if (get_network_task() || (openQuestions && waiting.front().asksPlayer)) return;
    if (!inFlight.empty()) return endFirst(true); // never asked, so no answer will come
    remove_hook("draw2d", Request::HookName);
    debug("Queueing next request " + waiting.front().name);
    const Callback<void()> netcall = waiting.front().netcall;
    listenFor(std::move(waiting.front()));
    waiting.pop_front();
    if (!guarded([&] { netcall(); })) endFirst(true);
}

bool isUnderWay(std::string_view name) {
    const auto isIt = [name](const RequestData& r) { return r.promise && r.name == name; };
    return std::ranges::any_of(waiting, isIt) || std::ranges::any_of(inFlight, isIt);
}

bool isGone(const ElementRef& e) { return e && e->destroyed; }

struct Answers {
    Callback<bool()> isWanted;
    RequestCallback success, error;
};

// Whether the player is still the one who asked.
Callback<bool()> isSamePlayer() {
    return [player = get_master().master.nick] { return player == get_master().master.nick; };
}

Answers answersToAction(const ServerRequest& r) {
    const auto isOfPlayer = isSamePlayer();
    // Tells the player, or lets the screen do so if it is still there.
    const auto end = [=](const Callback<void()>& onScreen, const Callback<std::string()>& text) {
        const bool isHere = !isGone(r.during) && !isGone(r.cover) && !isGone(r.owner);
        for (const ElementRef& e : {r.during, r.cover})
            if (e) e->kill();
        if (!isOfPlayer()) return;
        r.changes();
        isHere || !text ? onScreen() : Request::tellPlayer(text());
    };
    return {isOfPlayer,
            [=, success = r.success, tells = r.tells] {
                const std::string reply = get_network_response();
                end([=] { success(reply); }, tells ? [=] { return tells(reply); } : Callback<std::string()>());
            },
            [=, failure = r.failure] {
                const std::string& text = tr("REQUESTNOOUTCOME");
                end([=] { failure ? failure(text) : Request::tellPlayer(text); }, [text] { return text; });
            }};
}

Answers answersOf(const ServerRequest& r) {
    if (r.isAction()) return answersToAction(r);
    const Callback<bool()> isWanted = [during = r.during, owner = r.owner, ofPlayer = r.ofPlayer,
                                       isOfPlayer = isSamePlayer()] {
        return !isGone(during) && !isGone(owner) && (!ofPlayer || isOfPlayer());
    };
    // Whether anybody still waits; what stood there meanwhile is taken away.
    const auto isAwaited = [isWanted, during = r.during, cover = r.cover] {
        const bool isAwaited = isWanted();
        for (const ElementRef& e : {during, cover})
            if (e) e->kill();
        return isAwaited;
    };
    return {isWanted,
            [isAwaited, success = r.success] {
                if (isAwaited()) success(get_network_response());
            },
            [isAwaited, failure = r.failure, text = r.failureText] {
                if (!isAwaited()) return;
                if (failure) return failure(get_network_error());
                Request::tellPlayer(text.empty() ? tr("REQUESTUNKNOWNERROR") : text);
            }};
}

PromiseRef refuse(const ElementRef& cover, bool isAction) {
    if (cover) cover->kill();
    if (isAction) Request::tellPlayer(tr("REQUESTFINISHINGACTIVE"));
    const PromiseRef promise = stamped({});
    promise->ready = promise->failed = true;
    return promise;
}

void add(RequestData request) {
    const auto place = request.isAside ? waiting.end() : std::ranges::find_if(waiting, &RequestData::isAside);
    waiting.insert(place, std::move(request));
    launchSoon();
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
    add({std::move(name), promise, std::move(success), std::move(error), std::move(netcall)});
    return promise;
}
PromiseRef Request::send(ServerRequest r) {
    if ((r.once || r.isAction()) && isUnderWay(r.name)) return refuse(r.cover, r.isAction());
    if (r.owner && r.cover) r.owner->atEnd([cover = r.cover] { cover->kill(); });
    const auto [isWanted, success, error] = answersOf(r);
    const PromiseRef promise = stamped(std::move(r.promise));
    add({std::move(r.name), promise, success, error, std::move(r.call), isWanted, r.during, r.cover, false, r.aside});
    return promise;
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
    if ((question.changes || question.tells) && isUnderWay(question.name)) {
        question.cancelled();
        return refuse(question.cover, true);
    }
    const PromiseRef promise = stamped({});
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
    const auto [isOfPlayer, success, error] = answersOf({.cover = question.cover,
                                                         .owner = question.owner,
                                                         .ofPlayer = true,
                                                         .success = question.success,
                                                         .failure = question.failure,
                                                         .changes = question.changes,
                                                         .tells = question.tells});
    const auto isWanted = [=, cover = question.cover, owner = question.owner] {
        return isOfPlayer() && !isGone(cover) && !isGone(owner);
    };
    add({question.name, promise, success, error, open, isWanted, {}, question.cover, true});
    return promise;
}

void DialogAnswer::ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed,
                       Callback<void()> cancelled) {
    const ElementRef cover = DialogAnswer::coverWindow();
    onAnswer([cover, confirmed, cancelled](double x) {
        cover->kill();
        (isYes(x, false) ? confirmed : cancelled)();
    });
    show_dialog_box(action, message, data);
}
