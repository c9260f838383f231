#include "client/menu/menu.h"
#include "client/touch/touch.h"
#include "client/ui/flick.h"
#include "engine/camera.h"
#include <deque>

// The banners, and the queue that shows one at a time. A finger drags a banner, flicks it away or holds it, which gives
// it back that time.

namespace {

struct Banner {
    ElementRef view;
    double duration;
    double rest = std::max(10., SAFE_Y);             // its place while it is shown
    std::optional<double> shown = {}, released = {}; // since when
    bool hasArrived = false, isClosed = false;

    struct Touch {
        double since, y;  // where the finger was in the last frame
        double moved = 0; // how far it has come since
        Flick flick = {};
    };
    std::optional<Touch> touch = {};

    void launch() {
        shown = UIElement::clock;
        view->reload(); // shown, and over the buttons
    }
    void close() {
        constexpr double begun = 0.2; // of the way out
        if (!shown) return view->kill();
        hasArrived = isClosed = true;
        shown = UIElement::clock - duration - begun;
    }

    void press(double y) {
        disable_mouse_camera_movement();
        touch = {UIElement::clock, y};
        touch->flick.begin(y);
    }
    void release() {
        enable_mouse_camera_movement();
        if (!touch) return;
        if (!isClosed) *shown += UIElement::clock - touch->since;
        touch.reset();
        released = UIElement::clock;
    }

    void slideIn(double ratio) {
        const double y = std::ceil(UITween::SineTween(view->pos.y, rest, ratio));
        hasArrived = y >= rest;
        if (hasArrived) shown = std::max(*shown, UIElement::clock - duration); // a short one begins to leave now
        view->moveTo({}, y);
    }
    void slideOut(double ratio) const {
        const double out = -view->size.h, y = std::floor(UITween::SineTween(view->pos.y, out, ratio));
        y > out ? view->moveTo({}, y) : view->kill();
    }
    void drag() {
        constexpr double quick = 900, out = 0.8; // in a second, and a part of the banner's height
        const double by = std::exchange(touch->moved, 0), y = std::min(view->pos.y + by, rest);
        touch->y += by;
        view->moveTo({}, y);
        if (std::fabs(touch->flick.speed()) > quick || y < -out * view->size.h) close();
    }
    void move() {
        if (!shown) return;
        const double now = UIElement::clock, over = now - *shown - duration;
        if (!hasArrived)
            slideIn(now - *shown);
        else if (over > 0)
            slideOut(over);
        else if (touch && touch->moved != 0)
            drag();
        else if (!touch && released && view->pos.y != rest)
            view->moveTo({}, std::ceil(UITween::SineTween(view->pos.y, rest, 2 * (now - *released))));
    }
};
using BannerRef = std::shared_ptr<Banner>;

std::deque<BannerRef> waiting;
ElementRef active;

void showNext() {
    while (!MVMenu::isAlive(active) && !waiting.empty()) {
        const BannerRef next = waiting.front();
        waiting.pop_front();
        active = next->view;
        if (MVMenu::isAlive(active)) next->launch();
    }
    for (const BannerRef& banner : waiting) banner->view->hide();
}
// On the banners' own layer, which rests while the menu is open.
void watchQueue() {
    static ElementRef watcher;
    if (MVMenu::isAlive(watcher)) return;
    watcher = UIElement::make({.globalid = MV_HUD_GLOBALID});
    watcher->addCustomDisplay(true, [](bool first) {
        if (!first) showNext();
    });
}

ElementRef spawnView() {
    const UIElementSize size(std::min(1000., 0.6 * WIN_W), std::min(100., 0.2 * WIN_H));
    return UIElement::make({.globalid = MV_HUD_GLOBALID,
                            .pos = {(WIN_W - size.w) / 2, -size.h},
                            .size = size,
                            .bgColor = withAlpha(MV_MENU_DEFAULT_BG_COLOR, 0.9),
                            .shapeType = ROUNDED,
                            .rounded = 10,
                            .interactive = true});
}
}

MVHudPopup MVHudPopup::New(double duration) {
    watchQueue();
    const auto banner = std::make_shared<Banner>(Banner{spawnView(), duration});
    const auto release = [banner] { banner->release(); };
    banner->view->addMouseHandlers([banner](int, double, double y) { return banner->press(y), false; }, release,
                                   [banner](double, double y) {
                                       if (!banner->touch) return;
                                       banner->touch->flick.move(y);
                                       banner->touch->moved = y - banner->touch->y;
                                   },
                                   {}, release);
    banner->view->addCustomDisplay([banner] { banner->move(); }, true);
    banner->view->atEnd([banner] {
        if (banner->touch) enable_mouse_camera_movement();
    });
    waiting.push_back(banner);
    return {banner->view, [banner] { banner->close(); }};
}
