#pragma once
#include "engine/callback.h"
#include <memory>
#include <string>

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
PromiseRef make(std::string name, RequestCallback success = {}, RequestCallback error = {},
                PromiseRef promise = nullptr);
// Ends the request in flight, whose answer will never come; its callbacks don't run.
void finalize(const std::string& name);
bool cancelCurrentRequest(); // false when there is none
}

// The player's answer to the engine's dialog box.
namespace DialogAnswer {
// Shows the box from within a request whose action runs on the server, and calls back when the player has answered.
// A "yes" without an action that starts is a "no" after two seconds, so that the queue goes on.
// `cancelled` runs after the request has ended; on a yes its own callbacks follow.
PromiseRef request(int action, std::string message, std::string data, std::string name, RequestCallback success,
                   RequestCallback error, Callback<void()> cancelled);
// For an action whose outcome nobody reports.
void ask(int action, const std::string& message, const std::string& data, Callback<void(bool confirmed)> answered);
}
