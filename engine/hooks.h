#pragma once
#include "engine/callback.h"
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

// What the engine calls the client with. Handlers are kept by event and hook set: a second registration for the same
// pair replaces the first and takes the last place. They run in the order of registration. A result other than 0
// discards the event: later handlers aren't called, and the engine leaves out its own handling.
//
// Handlers may add and remove handlers, themselves included, and raise events. A removed one is never called again;
// one that is added during a pass of its event is first called at the next.

// What an event brings: at most one text and three numbers.
struct HookArgs {
    std::string_view text = {};
    double number[3] = {};
};
using HookHandler = Callback<int(const HookArgs&)>;

// Every event, with what its handlers are given.
namespace HookEvent {
// clang-format off
inline constexpr std::string_view all[] = {
    // For each picture, in this order. Each frame of the fight has one, shown or not: only there comes enter_frame.
    "enter_frame", "pre_draw", "camera", "draw3d", "draw2d", "draw_viewport", "post_draw3d",
    // The fight. leave_game is raised inside the calls that start, rewind or edit a game. end_game: how it ended.
    "new_game", "new_mp_game", "new_game_mp", "match_begin", "end_game", "leave_game", "enter_freeze", "exit_freeze",
    "player_select",
    "joint_select", // player, joint (-1 none); discarding refuses the change
    "body_select",  // player, body (-1 none); discarding refuses the change
    // Input. Keys: key code (SDL 1.2 numbering), scancode (USB HID). Buttons: button, x, y; 1 primary or touch, 3
    // secondary, 4 and 5 the wheel up and down, whose y is the wheel's amount.
    "key_down", "key_up", "text_input", "mouse_button_down", "mouse_button_up", "mouse_move", "touch_toggle_hud",
    "touch_fingermotion_ignore", "input_type_change", "resolution_changed",
    // Chat and console lines: text, MSGTYPE, tab. Discarding "console" keeps the line from being printed.
    "console", "console_post",
    // The network. downloader_complete: the file's path, to be matched by its end. roomlist_update: an error or "".
    "network_complete", "network_error", "downloader_complete", "roomlist_update", "bout_update", "spec_update",
    "login",
    // The platform. The files' paths; purchase_status: success, error code.
    "filebrowser_select", "dropfile", "purchase_status",
    // Raised for scripts of players; the client has no use for them.
    "spec_select_player", "play", "bout_mouse_down", "bout_mouse_up", "spec_mouse_down", "spec_mouse_up",
    "bout_mouse_over", "bout_mouse_outside", "spec_mouse_over", "spec_mouse_outside", "command", "unload", "key_hold",
    "mod_trigger", "replay_integrity_fail", "browser"};
// clang-format on
}

void add_hook_handler(std::string_view event, std::string_view set, HookHandler handler);
void remove_hook(std::string_view event, std::string_view set);
void remove_hooks(std::string_view set);
std::vector<HookHandler> get_hooks(std::string_view event);

// Runs the handlers of an event as the engine does, without the engine's own handling. Returns what discarded it, or 0.
int call_hook_args(std::string_view event, const HookArgs& args);

template <class... N>
int call_hook(std::string_view event, N... numbers) {
    return call_hook_args(event, HookArgs{{}, {static_cast<double>(numbers)...}});
}
inline int call_hook_text(std::string_view event, std::string_view text, double first = 0, double second = 0) {
    return call_hook_args(event, HookArgs{text, {first, second}});
}

namespace hook_detail {
template <class F>
struct Signature : Signature<decltype(&F::operator())> {};
template <class C, class R, class... A>
struct Signature<R (C::*)(A...) const> : Signature<R (*)(A...)> {};
template <class C, class R, class... A>
struct Signature<R (C::*)(A...)> : Signature<R (*)(A...)> {};
template <class R, class... A>
struct Signature<R (*)(A...)> {
    using arguments = std::tuple<std::decay_t<A>...>;
    using result = R;
};

template <class T>
T take(const HookArgs& args, int& next) {
    if constexpr (std::is_arithmetic_v<T>)
        return static_cast<T>(args.number[next++]);
    else
        return T(args.text);
}
template <class... T>
std::tuple<T...> takeAll(const HookArgs& args, std::tuple<T...>*) {
    [[maybe_unused]] int next = 0;
    return std::tuple<T...>{take<T>(args, next)...}; // braces: from left to right
}
}

// A handler of a function that names the arguments that it wants, in the event's order, and may return nothing.
template <class F>
HookHandler hook_handler(F f) {
    using S = hook_detail::Signature<F>;
    return HookHandler([f = std::move(f)](const HookArgs& args) mutable -> int {
        auto values = hook_detail::takeAll(args, static_cast<typename S::arguments*>(nullptr));
        if constexpr (std::is_void_v<typename S::result>) {
            std::apply(f, std::move(values));
            return 0;
        } else
            return static_cast<int>(std::apply(f, std::move(values)));
    });
}

// add_hook("key_up", "__mvReplays", [](int key) { return key == 'r'; })
template <class F>
void add_hook(std::string_view event, std::string_view set, F f) {
    add_hook_handler(event, set, hook_handler(std::move(f)));
}
