#include "client/base/characters.h"
#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "engine/platform.h"

namespace {

// A horizontal list is a vertical one turned by a quarter: lengths run along it, widths across.
struct Axis {
    bool vertical;
    explicit Axis(int orientation) : vertical(orientation == SCROLL_VERTICAL) {}
    template <size_t N>
    std::array<Area, N> along(const Area& area, const double (&lengths)[N]) const {
        return vertical ? inRows(area, lengths) : inColumns(area, lengths);
    }
    template <size_t N>
    std::array<Area, N> across(const Area& area, const double (&widths)[N]) const {
        return vertical ? inColumns(area, widths) : inRows(area, widths);
    }
    double length(const UIElement& e) const { return vertical ? e.size.h : e.size.w; }
    double width(const UIElement& e) const { return vertical ? e.size.w : e.size.h; }
};

void raisePopups() {
    static bool isRaising = false; // what is raised may hold a list, too
    if (std::exchange(isRaising, true)) return;
    for (size_t i = 0; i < MVMenu::Popups.size(); ++i)
        if (const ElementRef popup = MVMenu::Popups[i].lock(); popup && popup->parent && popup->parent->displayed)
            popup->reload();
    MVMenu::RaiseDropdown();
    isRaising = false;
}

// On phones the thumb stands out from its track; with a mouse it is a veil over it.
ButtonColors thumbColors(const Color& track) {
    if (!is_mobile()) return {{0, 0, 0, 0.3}, {0, 0, 0, 0.5}, {1, 1, 1, 0.6}};
    const auto channels = [&](double part, double rest) {
        return Color{track.r * part + rest, track.g * part + rest, track.b * part + rest, 1};
    };
    return {channels(0.8, 0), channels(0.6, 0), channels(0.4, 0.6)};
}

ElementRef addBar(const ScrollableList& list, RowsOnDemand rows, ScrollBarOptions options) {
    const ElementRef &holder = list.listingHolder, earlier = holder->scrollBar.lock();
    const bool isDragged = earlier && earlier->hoverState == BTN_DN;
    if (earlier && !earlier->destroyed) {
        earlier->holder->kill();
        earlier->parent->kill();
    }
    auto bar =
        MVMenu::spawnScrollBar(holder, rows.count, rows.length, list.orientation, list.scrollBackground->bgColor);
    holder->scrollBar = bar;
    if (!bar->interactive) *options.posShift = 0; // kept from a longer list
    options.listHolder = holder;
    options.toReload = list.toReload;
    options.orientation = list.orientation;
    options.onDemand = std::move(rows);
    bar->makeScrollBar(std::move(options));
    if (isDragged && bar->isactive) { // and still is
        bar->hoverState = BTN_DN;
        bar->pressedPos = earlier->pressedPos;
    }
    if (list.listingView->hoverState == BTN_DN) list.listingView->btnDown(MOUSE_LEFT, MOUSE_X, MOUSE_Y);
    return bar;
}
}

ScrollableList MVMenu::prepareScrollableList(const ElementRef& view, const ScrollableListOptions& o) {
    const Axis axis(o.orientation);
    const auto [first, between, second] =
        axis.along(view, {o.firstBarSize, REST, o.secondBarSize.value_or(o.firstBarSize)});
    const TopBottom corners = axis.vertical ? view->roundedInternal : TopBottom();
    Tint color = o.accentColor;
    color.share();

    ScrollableList list{.orientation = o.orientation};
    list.toReload = view->addChild({}, true);
    list.toReload->onShow = raisePopups;
    list.firstBar =
        addPart(list.toReload, first,
                {.bgColor = color, .shapeType = view->shapeType, .rounded = {corners.top, 0}, .interactive = true});
    list.secondBar =
        addPart(list.toReload, second,
                {.bgColor = color, .shapeType = view->shapeType, .rounded = {0, corners.bottom}, .interactive = true});
    list.listingView = addPart(view, between, {.interactive = true});
    const auto [rows, strip] = axis.across(list.listingView, {REST, o.scrollSize});
    list.listingHolder = addPart(list.listingView, rows);
    list.scrollBackground = addPart(list.listingView, strip, {.bgColor = color});
    return list;
}

ElementRef MVMenu::spawnScrollBar(const ElementRef& holder, size_t count, double rowLength, int orientation,
                                  const Tint& trackColor) {
    const Axis axis(orientation);
    const ElementRef& view = holder->parent;
    const double all = double(count) * rowLength, length = axis.length(*holder);
    const Area beside = axis.along(axis.across(view, {axis.width(*holder), REST})[1], {length})[0];
    const double part = all > length ? std::max(length / all, 0.1) : 1;
    const ButtonColors colors = thumbColors(*trackColor);

    auto track = addPart(view, beside, {.bgColor = trackColor});
    auto lane = addPart(view, axis.vertical ? Area(beside, beside.w / 4, 5) : Area(beside, 5, beside.h / 4));
    auto thumb = addPart(lane, axis.along(lane, {axis.length(*lane) * part})[0],
                         {.bgColor = colors.normal,
                          .hoverColor = colors.hover,
                          .pressedColor = colors.pressed,
                          .shapeType = ROUNDED,
                          .rounded = 10,
                          .interactive = part < 1,
                          .scrollEnabled = true});
    thumb->holder = track;
    return thumb;
}

ElementRef MVMenu::scrollRows(const ScrollableList& list, std::vector<ElementRef> rows, ScrollBarOptions options) {
    for (const ElementRef& row : rows) row->hide(true);
    const size_t count = rows.size();
    const double length = rows.empty() ? 0 : Axis(list.orientation).length(*rows[0]);
    options.listElements = std::move(rows);
    return addBar(list, {count, length}, std::move(options));
}
ElementRef MVMenu::scrollRows(const ScrollableList& list, RowsOnDemand rows, ScrollBarOptions options) {
    return addBar(list, std::move(rows), std::move(options));
}

double MVMenu::scrolledBy(const ElementRef& holder) {
    const bool isFilled = holder && !holder->destroyed && holder->scrollBar.lock();
    return isFilled ? -holder->shift.y - holder->size.h : 0;
}
void MVMenu::scrollBy(const ElementRef& holder, double from) {
    const ElementRef bar = holder->scrollBar.lock();
    if (!bar || from == scrolledBy(holder)) return;
    holder->moveTo({}, -holder->size.h - from);
    bar->listReload();
}
void MVMenu::scrollIntoView(const ElementRef& holder, double top, double height) {
    const double from = scrolledBy(holder), beyond = top + height - holder->size.h;
    if (top < from) return scrollBy(holder, top);
    if (beyond > from) scrollBy(holder, std::ceil(beyond / height) * height);
}

ElementRef MVMenu::spawnRow(const ElementRef& holder, size_t place, double height) {
    return addRow(holder, height, place,
                  {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                   .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                   .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                   .interactive = true,
                   .clickThrough = true,
                   .hoverThrough = true});
}

ScrollableList MVMenu::showList(const ElementRef& view, ListOptions o) {
    const ScrollableList list =
        prepareScrollableList(view, {.firstBarSize = o.firstBarSize, .secondBarSize = o.secondBarSize});
    const ElementRef &bar = list.firstBar, &holder = list.listingHolder;
    if (!o.title.empty()) spawnTitle(bar, Area(bar, 10, 5), o.title);
    if (o.smudge) addBottomBloodSmudge(list.secondBar, o.smudge);
    if (!o.count) list.listingView->addChild({.shift = {20, 20}})->addAdaptedText(o.emptyText);
    const auto build = [holder, o](size_t place) {
        auto row = o.clickable ? spawnRow(holder, place, o.rowHeight) : addRow(holder, o.rowHeight, place);
        o.fill(row, place);
        return row;
    };
    scrollRows(list, RowsOnDemand{o.count, o.rowHeight, build}, {.posShift = o.position});
    return list;
}

void MVMenu::spawnPager(const ElementRef& holder, int page, int pages, Callback<void(int)> open) {
    auto label = holder->addChild({});
    label->addAdaptedText(upperCase(tr("PAGINATIONPAGE")) + " " + num(page) + " " + upperCase(tr("PAGINATIONPAGEOF")) +
                              " " + num(pages),
                          {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.7});
    constexpr double gap = 5;
    const double height = holder->size.h, width = height * 5 / 6,
                 room = holder->size.w - getTextSize(*label).w - 2 * gap;
    const std::vector<int> numbers = generatePaginationData(pages, int(room / (width + gap)), page);
    Area rest(holder);
    const Area buttons = rest.takeRight(double(numbers.size()) * (width + gap) - gap, 2 * gap);
    label->size.w = rest.w;
    for (size_t i = 0; const Area& place : inColumns(buttons, numbers.size(), gap)) {
        const int number = numbers[i++];
        auto button = spawnButton(
            holder, place, {}, [open, number] { open(number); }, MV_MENU_BUTTON_TRANS);
        button->addChild({.shift = {3, 3}})->addAdaptedText(num(number), {.maxscale = 0.7});
        if (number == page) {
            button->bgColor = MV_MENU_DEFAULT_LIGHTER_COLOR;
            button->deactivate(true);
        }
    }
}

std::vector<int> MVMenu::generatePaginationData(int totalPages, int maxPages, int currentPage) {
    const int last = std::max(totalPages, 1), current = std::clamp(currentPage, 1, last), most = std::max(maxPages, 1);
    std::vector<int> pages{1, last, current};
    const auto add = [&](int page) {
        if (page >= 1 && page <= last) pages.push_back(page);
    };
    const auto tidy = [&] {
        std::ranges::sort(pages);
        pages.erase(std::unique(pages.begin(), pages.end()), pages.end());
    };
    for (const int distance : {1, 10, 50, 100, 500}) {
        add(current - distance);
        add(current + distance);
    }
    tidy();
    const auto count = [&] { return int(pages.size()); };

    for (int distance = 2; count() < std::min(most, last); ++distance) {
        add(current - distance);
        add(current + distance);
        tidy();
    }

    // Too many: those a quarter of the room away from the current page go first.
    const int step = (most + 3) / 4;
    for (int pass = 0; count() > most && pass <= 100; ++pass) {
        const int place = int(std::ranges::find(pages, current) - pages.begin());
        if (place + step < count() - 1) pages.erase(pages.begin() + place + step);
        if (count() == most) break;
        if (place - step > 0) pages.erase(pages.begin() + place - step);
    }
    return pages;
}
