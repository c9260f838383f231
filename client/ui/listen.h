#pragma once
#include "client/ui/element.h"
#include "engine/hooks.h"

// Hearing of what happens. The engine keeps one handler for each event and hook set, and another one under the same
// names takes its place: here each gets a set of its own.

std::string ownHookSet();

// For as long as an element lives, shown or not. The handler names the event's arguments that it wants.
template <class F>
void listen(const ElementRef& owner, std::string_view event, F f) {
    if (owner->destroyed) return;
    const std::string set = ownHookSet();
    add_hook(event, set, std::move(f));
    owner->atEnd([set] { remove_hooks(set); });
}

// The next time alone. The name that it gives ends the wait, with remove_hooks.
template <class F>
std::string listenOnce(std::string_view event, F f) {
    const std::string set = ownHookSet();
    add_hook_handler(event, set, HookHandler([set, handler = hook_handler(std::move(f))](const HookArgs& args) {
                         remove_hooks(set);
                         return handler(args);
                     }));
    return set;
}

// In each frame in which the owner is shown, from now on. The element that it gives ends it.
ElementRef inEachFrame(const ElementRef& owner, Callback<void(bool first)> f);
// Asks in each of them, until it is so.
void await(const ElementRef& owner, Callback<bool()> isSo);

// That a value which screens show is another one now. Whoever renews the value tells it; a listener hears it once, at
// the start of the next frame, however often it was told until then. Who began to listen since has seen the new value.
//
//     inline Change InventoryChanged;                               // beside the value
//     InventoryChanged.tell();                                      // where it is renewed
//     InventoryChanged.listen(list, [page] { showAnew(page); });    // where it is shown
class Change {
    struct Listener {
        long heard;
        Callback<void()> f;
    };
    std::vector<std::shared_ptr<Listener>> listeners;
    long told = 0;
    bool isTelling = false; // at the start of the next frame
    void pass();

public:
    void tell();
    void tellNow();                  // for what mustn't be a frame late
    void listen(Callback<void()> f); // for good
    void listen(const ElementRef& owner, Callback<void()> f);
};
