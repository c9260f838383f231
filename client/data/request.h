#pragma once
#include "engine/callback.h"
#include <memory>
#include <string>
#include <string_view>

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
    // What stands on the screen meanwhile goes with the answer. A question's loading mark may have gone before, with
    // its screen: then nobody waits for the answer and neither callback runs. That of an action counts in any case.
    std::shared_ptr<UIElement> during = {}, cover = {};
    std::shared_ptr<UIElement> owner = {}; // the screen of a question without a mark: likewise, but it stays
    bool ofPlayer = false; // the answer is about who is logged in: nobody waits for it once it is somebody else
    Callback<void(const std::string& reply)> success = {};
    Callback<void(const std::string& error)> failure = {}; // in place of telling the player; `[] {}` tells nobody
    std::string failureText = {};                          // what he is told; a general message if left out
    PromiseRef promise = {};                               // of callers who keep more in it
    bool once = false;                                     // not while one of that name waits or runs
    bool aside = false;                                    // a picture or the like: after all that the player waits for

    // Either makes it an action, which costs or gives the player something, or hands something in. It is done for the
    // player who has ordered it, and once at a time. An answer that doesn't come or can't be read leaves open whether
    // it was done: `failure` gets the words for that.
    Callback<void()> changes = {};                              // reads anew what it may have changed
    Callback<std::string(const std::string& reply)> tells = {}; // what the player is told when its screen has gone
    bool isAction() const { return changes || tells; }
};

namespace Request {
inline constexpr const char *ver = "5.71", *HookName = "__mvNetworkManager";
inline Callback<void(std::string_view message)> tellPlayer; // the menu does

PromiseRef send(ServerRequest request);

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

// An action that runs as a request, and so waits for its turn:
//
//     DialogAnswer::request({.action = MARKET_CANCEL, .message = tr("MARKETCONFIRMCANCEL"), .data = num(offer.id),
//                            .name = "marketplace_cancel", .success = [view] { showOffers(view); }});
struct DialogRequest {
    int action = 0;
    std::string message = {}, data = {};
    std::string name = "netrequest";
    std::shared_ptr<UIElement> cover = {}; // stands from now on until the action has ended or a no
    std::shared_ptr<UIElement> owner = {}; // who asks; the question lapses with him, and with the cover
    Callback<void()> changes = {};         // these two as those of a ServerRequest
    Callback<std::string(const std::string& reply)> tells = {};
    Callback<void(const std::string& reply)> success = {}; // after a yes
    Callback<void(const std::string& error)> failure = {}; // likewise, in place of telling the player
    Callback<void()> cancelled = {};                       // after a no; the request has ended by then
    Callback<void()> opening = {};                         // just before the box opens
    Callback<void()> confirmed = {};                       // after a yes, while the server works
    bool middleConfirms = true;                            // what a pointer in the very middle of the window means
};

namespace DialogAnswer {
inline Callback<std::shared_ptr<UIElement>()> coverWindow; // the menu does
PromiseRef request(DialogRequest question);
// For an action whose outcome nobody reports. The window is covered until the answer is known.
void ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed,
         Callback<void()> cancelled = {});
}
