#pragma once
#include "engine/callback.h"
#include <memory>
#include <string>
#include <string_view>

// Server calls, one at a time and in order. The call starts in a later frame, when the network is free; its answer is
// read in the callbacks, with get_network_response() and get_network_error():
//
//     Request::queue([name] { download_server_info("bountystats" + param("username", name)); }, "bountystats",
//                    [view] { showStats(view, get_network_response()); }, [view] { showError(view); });

struct RequestPromise {
    bool ready = false, failed = false; // ready once the callback has returned
    std::string id;
    double timestamp = 0;
    virtual ~RequestPromise() = default; // callers may add what they read from the reply
};
using PromiseRef = std::shared_ptr<RequestPromise>;
using RequestCallback = Callback<void(const PromiseRef& promise)>;

namespace Request {
inline constexpr const char *ver = "5.71", *HookName = "__mvNetworkManager";

// `promise` is given by callers who keep more in it.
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
    RequestCallback success = {}, error = {}; // after a yes
    Callback<void()> cancelled = {};          // after a no; the request has ended by then
    Callback<void()> opening = {};            // just before the box opens
    Callback<void()> confirmed = {};          // after a yes, while the server works
    bool middleConfirms = true;               // what a pointer in the very middle of the window means
};

namespace DialogAnswer {
PromiseRef request(DialogRequest question);
// For an action whose outcome nobody reports. The window is covered until the answer is known.
void ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed,
         Callback<void()> cancelled = {});
}
