#include "client/ui/listen.h"
#include "client/base/guard.h"
#include "client/base/text.h"

std::string ownHookSet() {
    static long last = 0;
    return "__uiListener" + num(++last);
}

ElementRef inEachFrame(const ElementRef& owner, Callback<void(bool first)> f) {
    const ElementRef heart = owner->addChild({.size = {0, 0}});
    heart->addCustomDisplay(true, std::move(f));
    return heart;
}
void await(const ElementRef& owner, Callback<bool()> isSo) {
    const ElementRef poller = owner->addChild({.size = {0, 0}});
    poller->addCustomDisplay(true, [poller, isSo] { // which may end its owner
        if (isSo()) poller->kill();
    });
}

void Change::tell() {
    if (listeners.empty()) return;
    ++told;
    if (!std::exchange(isTelling, true)) listenOnce("pre_draw", [this] { pass(); });
}

void Change::tellNow() {
    ++told;
    pass();
}

void Change::pass() {
    isTelling = false;
    const long now = told;
    for (const auto& listener : std::vector(listeners)) { // they come and go meanwhile
        if (listener->heard >= now || !listener->f) continue;
        listener->heard = now;
        guarded([&] { listener->f(); });
    }
}

void Change::listen(Callback<void()> f) {
    listeners.push_back(std::make_shared<Listener>(Listener{told, std::move(f)}));
}
void Change::listen(const ElementRef& owner, Callback<void()> f) {
    if (owner->destroyed) return;
    listen(std::move(f));
    owner->atEnd([this, listener = listeners.back()] {
        listener->f = nullptr;
        std::erase(listeners, listener);
    });
}
