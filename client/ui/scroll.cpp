#include "client/base/helpers.h"
#include "client/ui/finger.h"
#include "client/ui/flick.h"
#include "client/ui/registry.h"
#include "client/ui/tween.h"
#include "engine/camera.h"
#include "engine/hooks.h"
#include "engine/platform.h"
#include <algorithm>
#include <cmath>
#include <numbers>

constexpr double glideTime = 0.3; // after a drag, in seconds

// A list whose rows are shown only while they lie in view. Lengths and places are those along its axis.
//
// The list holder is as long as the view and hangs from the view's far edge: its shift runs from -holder length, where
// the first row stands at the view's start, to -(length of all rows).
struct ScrollList : ScrollBarOptions {
    ElementRef bar, view;
    struct Row {
        size_t place;
        ElementRef element;
    };
    std::vector<Row> enabled;        // those that are shown
    std::optional<double> barTarget; // where the bar was dragged to since the last frame

    // Dragging the list itself.
    bool touchActive = false;
    bool isClick = false; // as long as the pointer stays near where it was pressed
    double pressedAt = 0, lastCoordinate = 0, lastMove = 0;
    double way = 0;                 // since the last frame
    double glides = 0, glidden = 0; // how far after the release, and of this until now
    Flick flick;

    bool vertical() const { return orientation == SCROLL_VERTICAL; }
    double along(const Point& p) const { return vertical() ? p.y : p.x; }
    double& along(Point& p) const { return vertical() ? p.y : p.x; }
    double length(const UIElement& e) const { return vertical() ? e.size.h : e.size.w; }
    void place(UIElement& e, double at) const { vertical() ? e.moveTo({}, at) : e.moveTo(at); }

    size_t count() const { return onDemand.build ? onDemand.count : listElements->size(); }
    double rowLength() const {
        return onDemand.build ? onDemand.length : listElements->empty() ? 0 : length(*listElements->front());
    }
    double total() const { return double(count()) * rowLength(); }
    double holderLength() const { return length(*listHolder); }
    double holderShift() const { return along(listHolder->shift); }
    double travel() const { return length(*bar->parent) - length(*bar); }
    bool fits() const { return total() <= holderLength(); }

    void remember() { *posShift = along(bar->shift); }
    void scrollReload() {
        if (bar->holder) bar->holder->reload();
        bar->reload();
    }

    void reloadListElements();
    void coverRows(); // the bars lie over them
    void coverNewRows() {
        if (listHolder->renewed) coverRows();
    }
    void killRowsOnDemand();
    bool scrollTo(double shift);
    void mouseScroll(double rows);
    void barScroll(double position, bool override = false);
    void touchScroll(double by);
    bool wheel(double steps);
    void dragBar();
    void dragList();
    void endDrag();
};

void ScrollList::reloadListElements() {
    const std::vector<Row> before = std::exchange(enabled, {});
    for (const Row& row : before) row.element->hide(true);
    const double row = rowLength(), offset = holderShift() + length(*view), far = holderShift();
    if (row <= 0) return;
    const auto show = [&](size_t i) {
        if (i >= count()) return;
        const auto built = std::ranges::find(before, i, &Row::place);
        const ElementRef e = !onDemand.build         ? (*listElements)[i]
                             : built != before.end() ? built->element
                                                     : onDemand.build(i);
        enabled.push_back({i, e});
        e->show(true);
    };
    size_t next = size_t(std::fabs(std::ceil(-offset / row)));
    if (next > 0 && double(next) * row + offset > 0) show(next - 1);
    for (; next < count() && offset + double(next) * row >= 0 && far + double(next) * row <= 0; ++next) show(next);
    if (onDemand.build)
        for (const Row& row : before)
            if (std::ranges::find(enabled, row.place, &Row::place) == enabled.end()) row.element->kill();
    coverRows();
}
void ScrollList::coverRows() {
    listHolder->renewed = false;
    if (toReload) toReload->reload();
}

// No further than the list's ends, and the bar with it. Whether the list moved.
bool ScrollList::scrollTo(double shift) {
    const double before = holderShift(), start = -holderLength();
    const double after = std::clamp(shift, std::min(-total(), start), start);
    place(*listHolder, after);
    place(*bar, fits() ? 0 : travel() * (after - start) / (-total() - start));
    return after != before;
}

void ScrollList::mouseScroll(double rows) {
    if (fits() || !scrollTo(holderShift() + rows * rowLength())) return;
    scrollReload();
    reloadListElements();
}
void ScrollList::touchScroll(double by) {
    if (fits() || !scrollTo(holderShift() - by)) return;
    if (!isClick) forgetPresses();
    std::vector<ElementRef> pressed; // what lies in the rows loses its press with them, unless it may be clicked yet
    if (isClick)
        UIMouseHandler.walk([&](UIElement& e) {
            if (e.hoverState == BTN_DN) pressed.push_back(e.shared_from_this());
        });
    reloadListElements();
    for (const auto& e : pressed)
        if (e->isactive) e->hoverState = BTN_DN;
}

void ScrollList::killRowsOnDemand() {
    if (!std::exchange(onDemand, {}).build) return;
    for (const Row& row : std::exchange(enabled, {})) row.element->kill();
}

void ScrollList::barScroll(double position, bool override) {
    if (count() == 0 || (fits() && !override)) return;
    const double quarter = std::floor(length(*bar) / 4);
    double& grabbed = along(bar->pressedPos);
    if (position <= 0 || fits()) {
        grabbed = std::max(grabbed, quarter); // so that the bar waits until the pointer is back on it
        place(*bar, 0);
        place(*listHolder, -holderLength());
    } else if (position >= travel()) {
        grabbed = std::min(grabbed, length(*bar->parent) - quarter);
        place(*bar, travel());
        place(*listHolder, -total());
    } else {
        place(*bar, position);
        place(*listHolder, -holderLength() + (holderLength() - total()) * position / travel());
    }
    reloadListElements();
}

bool ScrollList::wheel(double steps) {
    const bool only = std::ranges::count(UIScrollbarHandler, bar->window, &UIElement::window) == 1 &&
                      listHolder->scrollBar.lock() != bar;
    const Point corner = view->pos;
    const bool over = MOUSE_X > corner.x && MOUSE_X < corner.x + view->size.w && MOUSE_Y > corner.y &&
                      MOUSE_Y < corner.y + view->size.h;
    if (!only && !over) return false;
    mouseScroll(steps * scrollSpeed);
    remember();
    return true;
}

// At most one move of the bar in each frame, however often the pointer moved.
void ScrollList::dragBar() {
    if (const auto target = std::exchange(barTarget, {})) barScroll(*target);
}

void ScrollList::endDrag() {
    view->scrollableListTouchScrollActive = touchActive = false;
    if (std::exchange(isClick, false))
        way = 0;
    else
        glides = -flick.speed() * glideTime * 2 / std::numbers::pi; // begins as fast as the finger was
    enable_mouse_camera_movement();
}
void ScrollList::dragList() {
    if (touchActive && view->hoverState == BTN_NONE) endDrag(); // its press was lost without a release
    const double pause = clock_real() - lastMove;
    double by = std::exchange(way, 0); // the finger may have moved more than once
    if (touchActive && by == 0 && pause > 0.035) flick.begin(lastCoordinate); // held still
    if (!touchActive && glidden != glides) {
        const double now = UITween::SineEaseOut(pause / glideTime, glides);
        by += now - std::exchange(glidden, now);
    }
    if (by == 0) return;
    touchScroll(by);
    remember();
}

namespace {

using ScrollListRef = std::shared_ptr<ScrollList>;

void followDrags(const ScrollListRef& l) {
    const std::string id = generate_uid(), barHook = "__uiManagerBarScroller" + id,
                      touchHook = "__uiManagerTouchScroller" + id, coverHook = "__uiManagerRowCover" + id;
    add_hook("pre_draw", barHook, [l] { l->dragBar(); });
    add_hook("pre_draw", touchHook, [l] { l->dragList(); });
    add_hook("draw3d", coverHook, [l] { l->coverNewRows(); }); // after what is built at the frame's start
    l->bar->addChild({})->killAction = [l, barHook, touchHook, coverHook] {
        if (l->touchActive || l->bar->hoverState == BTN_DN) l->endDrag();
        remove_hooks(barHook);
        remove_hooks(touchHook);
        remove_hooks(coverHook);
        l->listElements = {}; // the view may live on and be dragged
        l->killRowsOnDemand();
    };
}

void letBarBeDragged(const ScrollListRef& l) {
    UIElement& bar = *l->bar;
    bar.btnDown = [l](int button, double x, double y) {
        if (button >= MOUSE_WHEEL) return l->wheel(y);
        if (is_mobile()) disable_mouse_camera_movement();
        l->bar->pressedPos = l->bar->getLocalPos(x, y);
        l->bar->hoverState = BTN_DN;
        return false;
    };
    bar.btnHover = [l](double x, double y) {
        if (l->bar->hoverState != BTN_DN) return;
        const double shift = l->along(l->bar->shift);
        l->barTarget = l->along(l->bar->getLocalPos(x, y)) - l->along(l->bar->pressedPos) + shift;
        *l->posShift = shift;
    };
    bar.btnUp = bar.btnUpOutside = [l] {
        l->scrollReload();
        if (is_mobile()) enable_mouse_camera_movement();
    };
}

void letListBeDragged(const ScrollListRef& l) {
    UIElement& view = *l->view;
    view.btnDown = [l](int button, double x, double y) {
        if (button == MOUSE_RIGHT) return false; // whose press outlasts it
        disable_mouse_camera_movement();
        l->view->scrollableListTouchScrollActive = l->touchActive = true;
        l->isClick = true;
        l->way = l->glides = l->glidden = 0;
        l->pressedAt = l->lastCoordinate = l->vertical() ? y : x;
        l->flick.begin(l->pressedAt);
        return false;
    };
    view.btnHover = [l](double x, double y) {
        if (!l->touchActive) return;
        const double now = l->vertical() ? y : x;
        if (now == l->lastCoordinate) return; // a release tells its place, too
        l->isClick = l->isClick && std::fabs(now - l->pressedAt) < fingerSlack();
        l->lastMove = clock_real();
        l->flick.move(now);
        l->way += l->lastCoordinate - now;
        l->lastCoordinate = now;
    };
    view.btnUp = view.btnUpOutside = [l] { l->endDrag(); };
}
}

static bool isWithin(const UIElement& e, const UIElement& view) {
    const UIElement* at = e.parent.get();
    while (at && at != &view) at = at->parent.get();
    return at != nullptr;
}
bool isInList(const UIElement& e) {
    return std::ranges::any_of(UIScrollbarHandler, [&](auto* bar) { return isWithin(e, *bar->list->view); });
}
void pressListsAround(const UIElement& e, double x, double y) {
    for (UIElement* bar : UIScrollbarHandler) {
        UIElement& view = *bar->list->view;
        if (!view.isactive || view.hoverState == BTN_DN || !isWithin(e, view)) continue;
        view.hoverState = BTN_DN;
        view.btnDown(MOUSE_LEFT, x, y);
    }
}

void UIElement::makeHorizontalScrollBar(ScrollBarOptions options) {
    options.orientation = SCROLL_HORIZONTAL;
    makeScrollBar(std::move(options));
}

void UIElement::makeScrollBar(ScrollBarOptions options) {
    if (destroyed || !parent || !options.listHolder || !options.listHolder->parent) return;
    const auto l = std::make_shared<ScrollList>();
    static_cast<ScrollBarOptions&>(*l) = std::move(options);
    l->bar = shared_from_this();
    l->view = l->listHolder->parent;
    list = l;
    if (std::ranges::find(UIScrollbarHandler, this) == UIScrollbarHandler.end()) UIScrollbarHandler.push_back(this);

    if (l->vertical()) l->listHolder->moveTo(0);
    if (l->holderShift() == 0) l->place(*l->listHolder, -l->holderLength());
    pressedPos = {};
    l->barScroll(*l->posShift, true);
    l->listHolder->updatePos();
    if (destroyed) return; // by a row that was shown

    followDrags(l);
    letBarBeDragged(l);
    letListBeDragged(l);
    handleMouseHover(MOUSE_X, MOUSE_Y); // what is hovered may have changed
}

void UIElement::listReload() {
    const auto l = list;
    if (!l) return;
    l->scrollTo(l->holderShift());
    l->reloadListElements();
}
