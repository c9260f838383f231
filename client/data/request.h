#pragma once
#include "engine/callback.h"
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

// Server calls, one at a time and in order. The call starts in a later frame, when the network is free and somebody
// still waits for it:
//
//     Request::send({.call = [name] { download_server_info("bountystats" + param("username", name)); },
//                    .name = "bountystats",
//                    .during = MVMenu::displayLoadingMark(view).view,
//                    .success = [view](const std::string& reply) { showStats(view, reply); }});

class UIElement;

struct RequestPromise {
    bool ready = false, failed = false; // ready once the callback has returned
    std::string id;
    double timestamp = 0;
    virtual ~RequestPromise() = default; // callers may add what they read from the reply
};
using PromiseRef = std::shared_ptr<RequestPromise>;
using RequestCallback = Callback<void(const PromiseRef& promise)>;

struct ServerRequest {
    Callback<void()> call = {};
    std::string name = "netrequest";
    // What stands on the screen meanwhile goes with the answer. A loading mark may have gone before, with its screen:
    // then nobody waits for the answer and neither callback runs.
    std::shared_ptr<UIElement> during = {}, cover = {};
    std::shared_ptr<UIElement> owner = {}; // the screen of a question without a mark: likewise, but it stays
    bool ofPlayer = false; // who is logged in asks for himself: once it is somebody else, nobody asks or waits
    Callback<void(const std::string& reply)> success = {};
    Callback<void(const std::string& why)> refused = {};   // by the server, in its words; a failure if left out
    Callback<void(const std::string& error)> failure = {}; // in place of telling the player; `[] {}` tells nobody
    std::string failureText = {};                          // what he is told; a general message if left out
    PromiseRef promise = {};                               // of callers who keep more in it
    bool isWritten = false;                                // by a player: the answer may begin with any word
    bool once = false;                                     // not while one of that name waits or runs
    bool aside = false;                                    // a picture or the like: after all that the player waits for
};

// An action is what the player asks the server to do that costs or gives him something, or hands something in:
//
//     Request::act({.call = [order] { buy_qc(order); },
//                   .name = "morvashop_purchase" + num(item.itemid),
//                   .cover = window.overlay,
//                   .changes = refreshPossessions,
//                   .outcome = [](const std::string& reply) { return outcomeIn(reply); },
//                   .done = [item](const ActionOutcome& outcome) { offerUse(item, outcome.reply); }});
//
// It is done for the player who has ordered it, and once at a time, whatever he closes and opens meanwhile. When it has
// ended he hears of it wherever he is. Without an answer that can be read nobody knows whether it was done: he is told
// to look, and what it changes is read anew then too.
struct ActionOutcome {
    std::string text; // for the player
    bool isDone = false;
    std::string reply = {};   // from which it was read; empty while nobody knows the outcome
    std::string refused = {}; // why a part of it wasn't done, which the player hears besides
};

// Reads an answer as `GatewayAnswer` does. Why it was refused follows the text for that.
Callback<std::optional<ActionOutcome>(const std::string& reply)> gatewayOutcome(std::string done, std::string refused,
                                                                                std::string separator = ": ");

// A callback that a record can't be made without.
template <class Signature>
struct Needed : Callback<Signature> {
    using Callback<Signature>::Callback;
    Needed() = delete;
    Needed(Callback<Signature> f) : Callback<Signature>(std::move(f)) {}
};

struct ServerAction {
    // What begins it: a call, or the engine's dialog box, which asks the player first and does the action after a yes.
    Callback<void()> call = {};
    int action = 0;
    std::string message = {}, data = {};

    std::string name; // with what it is about: another item can be bought meanwhile, the same one can't
    // The screen that it was ordered on. The cover goes with the end, the owner stays; a question that hasn't been
    // asked yet lapses with either.
    std::shared_ptr<UIElement> cover = {}, owner = {};
    Needed<void(const ActionOutcome& outcome)> changes;                     // reads anew what it may have changed
    Needed<std::optional<ActionOutcome>(const std::string& reply)> outcome; // nothing for a reply that is none
    // What the screen does in place of telling the player, if it is still there.
    Callback<void(const ActionOutcome& outcome)> done = {};
    Callback<void(const ActionOutcome& outcome)> failed = {}; // it was refused, or nobody knows

    Callback<void()> cancelled = {}; // after a no, when it runs already, or when another player has logged in
    Callback<void()> opening = {};   // just before the box opens
    Callback<void()> confirmed = {}; // after a yes, while the server works
    bool middleConfirms = true;      // what a pointer in the very middle of the window means
};

namespace Request {
inline constexpr const char *ver = "5.71", *HookName = "__mvNetworkManager";
inline Callback<void(std::string_view message)> tellPlayer; // the menu does

PromiseRef send(ServerRequest request);

PromiseRef act(ServerAction action);
bool isActing(std::string_view name); // for the player who is logged in: a screen that is opened meanwhile shows it
void remindOfActions();               // tells him that there are some, if so

// The same by hand: the answer is read in the callbacks, with get_network_response() and get_network_error().
PromiseRef queue(Callback<void()> netcall, std::string name = "netrequest", RequestCallback success = {},
                 RequestCallback error = {}, PromiseRef promise = nullptr);
// For a call that the caller starts by himself, just before or after this.
PromiseRef make(std::string name = "netrequest", RequestCallback success = {}, RequestCallback error = {},
                PromiseRef promise = nullptr);
// Both end the request in flight, whose answer nobody waits for any more; its callbacks don't run.
void finalize(std::string_view name);
bool cancelCurrentRequest(); // false when there is none
}

// The engine's dialog box asks the player before it performs a server action, and doesn't tell what he answered: where
// the pointer is afterwards does.
namespace DialogAnswer {
inline Callback<std::shared_ptr<UIElement>()> coverWindow; // the menu does
// For an action whose outcome nobody reports. The window is covered until the answer is known.
void ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed,
         Callback<void()> cancelled = {});
}
