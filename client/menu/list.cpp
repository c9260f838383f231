#include "client/base/characters.h"
#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "engine/platform.h"

namespace {

// A horizontal list is a vertical one turned by a quarter: lengths run along it, widths across.
struct Axis {
    bool vertical;
    explicit Axis(int orientation) : vertical(orientation == SCROLL_VERTICAL) {}
    Point at(double along, double across) const { return vertical ? Point(across, along) : Point(along, across); }
    UIElementSize sized(double length, double width) const {
        return vertical ? UIElementSize(width, length) : UIElementSize(length, width);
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
    const double width = axis.width(*view), first = o.firstBarSize, second = o.secondBarSize.value_or(first),
                 length = axis.length(*view) - first - second;
    const TopBottom corners = axis.vertical ? view->roundedInternal : TopBottom();
    Tint color = o.accentColor;
    color.share();

    ScrollableList list{.orientation = o.orientation};
    list.toReload = view->addChild({}, true);
    list.toReload->onShow = raisePopups;
    list.firstBar = list.toReload->addChild({.size = axis.sized(first, width),
                                             .bgColor = color,
                                             .shapeType = view->shapeType,
                                             .rounded = {corners.top, 0},
                                             .interactive = true});
    list.secondBar = list.toReload->addChild({.pos = axis.at(-second, 0),
                                              .size = axis.sized(second, width),
                                              .bgColor = color,
                                              .shapeType = view->shapeType,
                                              .rounded = {0, corners.bottom},
                                              .interactive = true});
    list.listingView =
        view->addChild({.pos = axis.at(first, 0), .size = axis.sized(length, width), .interactive = true});
    list.listingHolder = list.listingView->addChild({.size = axis.sized(length, width - o.scrollSize)});
    list.scrollBackground = list.listingView->addChild(
        {.pos = axis.at(0, -o.scrollSize), .size = axis.sized(length, o.scrollSize), .bgColor = color});
    return list;
}

ElementRef MVMenu::spawnScrollBar(const ElementRef& holder, size_t count, double rowLength, int orientation,
                                  const Tint& trackColor) {
    const Axis axis(orientation);
    const ElementRef& view = holder->parent;
    const double all = double(count) * rowLength, length = axis.length(*holder), start = axis.width(*holder),
                 width = axis.width(*view) - start;
    const double part = all > length ? std::max(length / all, 0.1) : 1;
    const ButtonColors colors = thumbColors(*trackColor);

    auto track = view->addChild({.pos = axis.at(0, start), .size = axis.sized(length, width), .bgColor = trackColor});
    auto lane = view->addChild({.pos = axis.at(5, start + width / 4), .size = axis.sized(length - 10, width / 2)});
    auto thumb = lane->addChild({.size = axis.sized(axis.length(*lane) * part, width / 2),
                                 .bgColor = colors.normal,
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
