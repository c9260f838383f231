#include "client/data/request.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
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
    Callback<bool()> isOwnAction = {};               // of who is logged in
    Callback<void()> lapsed = {};                    // then, in place of an answer
    bool asksPlayer = false;                         // in the engine's dialog box
    bool isWritten = false;                          // the answer, by a player
    bool isAside = false;
};
std::deque<RequestData> waiting;
// Those whose answer is on its way, in the order in which they asked: so the answers come. At most one is the queue's.
// One without a promise was given up.
std::deque<RequestData> inFlight;
int openQuestions = 0; // the next one waits: a movement of the pointer can't answer two

std::string error; // of the request that has ended last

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
    debug(failed ? error : get_network_response());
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
    add_hook("network_complete", Request::HookName, [] {
        error = tr("REQUESTUNKNOWNERROR");
        endFirst(isErrorPage(get_network_response(), !inFlight.empty() && inFlight.front().isWritten));
    });
    add_hook("network_error", Request::HookName, [] {
        error = get_network_error();
        endFirst(true);
    });
    inFlight.push_back(std::move(request));
}

void launchNext() {
    while (!waiting.empty() && !waiting.front().isWanted()) {
        const RequestData lapsed = std::move(waiting.front());
        waiting.pop_front();
        lapsed.promise->ready = lapsed.promise->failed = true;
        guarded([&] { lapsed.lapsed(); });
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

bool isGone(const ElementRef& e) { return e && e->destroyed; }
void takeAway(const ElementRef& during, const ElementRef& cover) {
    for (const ElementRef& e : {during, cover})
        if (e) e->kill();
}

struct Answers {
    Callback<bool()> isWanted;
    RequestCallback success, error;
};

// Whether the player is still the one who asked.
Callback<bool()> isSamePlayer() {
    return [player = get_master().master.nick] { return player == get_master().master.nick; };
}

Answers answersOf(const ServerRequest& r) {
    const Callback<bool()> isWanted = [during = r.during, owner = r.owner, ofPlayer = r.ofPlayer,
                                       isOfPlayer = isSamePlayer()] {
        return !isGone(during) && !isGone(owner) && (!ofPlayer || isOfPlayer());
    };
    // Whether anybody still waits; what stood there meanwhile is taken away.
    const auto isAwaited = [isWanted, during = r.during, cover = r.cover] {
        const bool isAwaited = isWanted();
        takeAway(during, cover);
        return isAwaited;
    };
    const auto fail = [failure = r.failure](const std::string& why, const std::string& text) {
        failure ? failure(why) : Request::tellPlayer(text.empty() ? tr("REQUESTUNKNOWNERROR") : text);
    };
    const auto refusalOf = [isWritten = r.isWritten](const std::string& reply) {
        const bool isFree = isWritten && WordLine(reply).word == reply;
        return isFree ? std::nullopt : refusalIn(reply);
    };
    return {isWanted,
            [isAwaited, fail, refusalOf, success = r.success, refused = r.refused](const PromiseRef& promise) {
                const std::string reply = get_network_response();
                const auto refusal = refusalOf(reply);
                promise->failed = refusal.has_value();
                if (!isAwaited()) return;
                if (!refusal) return success(reply);
                const std::string why = refusal->empty() ? tr("REQUESTUNKNOWNERROR") : *refusal;
                refused ? refused(why) : fail(why, why);
            },
            [isAwaited, fail, text = r.failureText] {
                if (isAwaited()) fail(error, text);
            }};
}

template <class IsMeant>
bool isAnyUnderWay(IsMeant isMeant) {
    return std::ranges::any_of(waiting, [&](const RequestData& r) { return isMeant(r) && r.isWanted(); }) ||
           std::ranges::any_of(inFlight, [&](const RequestData& r) { return isMeant(r) && r.promise; });
}

PromiseRef refused() {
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
    if (r.once && isAnyUnderWay([&](const RequestData& other) { return other.name == r.name && other.isWanted(); }))
        return refused();
    const auto [isWanted, success, error] = answersOf(r);
    const PromiseRef promise = stamped(std::move(r.promise));
    add({.name = std::move(r.name),
         .promise = promise,
         .success = success,
         .error = error,
         .netcall = std::move(r.call),
         .isWanted = isWanted,
         .lapsed = [during = r.during, cover = r.cover] { takeAway(during, cover); },
         .isWritten = r.isWritten,
         .isAside = r.aside});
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

// Whether the screen that asked is still there. It has nothing to wait for any more.
bool uncover(const ServerAction& action) {
    const bool isHere = !isGone(action.cover) && !isGone(action.owner);
    if (action.cover) action.cover->kill();
    return isHere;
}
void callOff(const ServerAction& action) {
    if (uncover(action)) action.cancelled();
}
void cancel(const ServerAction& action, const PromiseRef& promise) {
    giveUp(find(promise));
    callOff(action);
}

// The pointer may have been moved before the client saw it. An action that doesn't begin was never confirmed.
void doubt(const ServerAction& action, const PromiseRef& promise) {
    const std::string set = ownHookSet();
    add_hook("draw2d", set, [set, action, promise, until = clock_real() + 2] {
        const bool isOpen = find(promise) != inFlight.end() && !get_network_task();
        if (isOpen && clock_real() < until) return;
        remove_hooks(set);
        if (isOpen) cancel(action, promise);
    });
}

void askPlayer(const ServerAction& action, const PromiseRef& promise) {
    action.opening();
    onAnswer([action, promise](double x) {
        if (find(promise) == inFlight.end()) return;
        const bool runs = get_network_task();
        if (!runs && !isYes(x, action.middleConfirms)) return cancel(action, promise);
        if (!runs) doubt(action, promise);
        action.confirmed();
    });
    show_dialog_box(action.action, action.message, action.data, true);
}

// Without a reply nobody knows what has become of it.
void end(const ServerAction& action, bool isOfPlayer, const std::optional<std::string>& reply) {
    if (!isOfPlayer) return callOff(action);
    const bool isHere = uncover(action) && (action.cover || action.owner);
    auto outcome = reply ? action.outcome(*reply) : std::nullopt;
    if (outcome)
        outcome->reply = *reply;
    else
        outcome = {tr("REQUESTNOOUTCOME")};
    action.changes(*outcome);
    const auto& show = outcome->isDone ? action.done : action.failed;
    const bool isShown = isHere && show;
    if (isShown) show(*outcome);
    const std::string told = isShown && outcome->refused.empty() ? "" : inLines(outcome->text, outcome->refused);
    if (!told.empty()) Request::tellPlayer(told);
}
}

PromiseRef Request::act(ServerAction action) {
    if (isActing(action.name)) {
        tellPlayer(tr("REQUESTSTILLRUNS"));
        callOff(action);
        return refused();
    }
    if (action.owner && action.cover) action.owner->atEnd([cover = action.cover] { cover->kill(); });
    const PromiseRef promise = stamped({});
    const auto isOfPlayer = isSamePlayer();
    RequestData request{.name = action.name,
                        .promise = promise,
                        .success = [=] { end(action, isOfPlayer(), get_network_response()); },
                        .error = [=] { end(action, isOfPlayer(), {}); },
                        .netcall = action.call,
                        .isWanted = isOfPlayer,
                        .isOwnAction = isOfPlayer,
                        .lapsed = [=] { callOff(action); }};
    if (!action.call) {
        request.asksPlayer = true;
        request.netcall = [=] { askPlayer(action, promise); };
        request.isWanted = [=] { return isOfPlayer() && !isGone(action.cover) && !isGone(action.owner); };
    }
    add(std::move(request));
    return promise;
}
bool Request::isActing(std::string_view name) {
    return isAnyUnderWay([name](const RequestData& r) { return r.name == name && r.isOwnAction(); });
}
void Request::remindOfActions() {
    if (isAnyUnderWay([](const RequestData& r) { return r.isOwnAction(); })) tellPlayer(tr("REQUESTSTILLRUNS"));
}

Callback<std::optional<ActionOutcome>(const std::string&)> gatewayOutcome(std::string done, std::string refused,
                                                                          std::string separator) {
    return [=](const std::string& reply) -> std::optional<ActionOutcome> {
        const GatewayAnswer answer(reply);
        if (!answer.isDone) return {};
        if (*answer.isDone) return ActionOutcome{.text = done, .isDone = true, .refused = answer.refused};
        const std::string text = refused + (answer.text.empty() ? "" : separator + answer.text);
        return ActionOutcome{text.empty() ? tr("REQUESTUNKNOWNERROR") : text};
    };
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
