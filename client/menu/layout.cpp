#include "client/menu/layout.h"

Area Area::takeStart(double width, double gap) {
    return readsFromTheRight() ? takeRight(width, gap) : takeLeft(width, gap);
}
Area Area::takeLeft(double width, double gap) {
    const Area part(x, y, width, h);
    x += width + gap;
    w -= width + gap;
    return part;
}
Area Area::takeRight(double width, double gap) {
    w -= width + gap;
    return {x + w + gap, y, width, h};
}
Area Area::takeTop(double height, double gap) {
    const Area part(x, y, w, height);
    y += height + gap;
    h -= height + gap;
    return part;
}
Area Area::takeBottom(double height, double gap) {
    h -= height + gap;
    return {x, y + h + gap, w, height};
}
Area centred(const Area& area, double width, std::optional<double> height) {
    const double h = height.value_or(width);
    return {area.x + (area.w - width) / 2, area.y + (area.h - h) / 2, width, h};
}

void divide(const Area& area, bool inRows, std::span<const double> lengths, double gap, std::span<Area> parts) {
    double rest = (inRows ? area.h : area.w) - gap * double(parts.size() - 1), shares = 0;
    for (const double length : lengths) (length < 0 ? shares : rest) -= length;
    Area next = area;
    for (size_t i = 0; i < parts.size(); ++i) {
        const double length = lengths[i] < 0 ? rest * -lengths[i] / shares : lengths[i];
        (inRows ? next.h : next.w) = length;
        parts[i] = next;
        (inRows ? next.y : next.x) += length + gap;
    }
}
std::vector<Area> inRows(const Area& area, size_t count, double gap) {
    std::vector<Area> parts(count);
    divide(area, true, std::vector(count, REST), gap, parts);
    return parts;
}
std::vector<Area> inColumns(const Area& area, size_t count, double gap) {
    std::vector<Area> parts(count);
    divide(area, false, std::vector(count, REST), gap, parts);
    return parts;
}

ElementRef addPart(const ElementRef& parent, const Area& place, UIElementOptions look) {
    look.pos = {place.x, place.y};
    look.size = {place.w, place.h};
    return parent->addChild(std::move(look));
}
ElementRef addRow(const ElementRef& holder, double height, std::optional<size_t> place, UIElementOptions look) {
    size_t next = holder->child.size();
    while (next && holder->child[next - 1]->destroyed) --next; // what stood there until the rows came
    return addPart(holder, {0, double(place.value_or(next)) * height, holder->size.w, height}, std::move(look));
}

std::vector<ElementRef> MVMenu::spawnButtons(const ElementRef& view, std::span<const Area> places,
                                             const Buttons& buttons, const ButtonColors& colors) {
    std::vector<ElementRef> spawned;
    for (const auto& [text, action] : buttons)
        spawned.push_back(spawnButton(view, places[spawned.size()], text, action, colors));
    return spawned;
}
ElementRef MVMenu::addPanel(const ElementRef& parent, const Area& place) {
    return addPart(parent, place, {.bgColor = MV_MENU_DEFAULT_BG_COLOR});
}

// ---- Forms

FormRows::FormRows(const ElementRef& section, int count, double highest)
    : section(section), height(std::min(highest, section->size.h / count)), rest(section) {}
FormRows::FormRows(const ScrollableList& list)
    : section(list.listingHolder), height(list.firstBar->size.h), rest(section), list(list) {}

FormRows FormRows::scrolling(const ElementRef& section, int count) {
    constexpr double lowest = 32, inList = 40;
    if (section->size.h / count >= lowest) return {section, count};
    return FormRows(
        MVMenu::prepareScrollableList(section, {.firstBarSize = inList, .accentColor = MV_MENU_DEFAULT_BG_COLOR}));
}
void FormRows::addHeading(std::string_view text) {
    if (!list) return addTitle(text);
    list->firstBar->addChild({.shift = {10, 5}})->addAdaptedText(text, {.maxscale = 0.8});
}
ElementRef FormRows::addLast() { return list ? list->secondBar->addChild({.shift = {0, 3}}) : add(); }
void FormRows::scroll() {
    if (list) MVMenu::scrollRows(*list, section->child);
}

ElementRef FormRows::add(double rowHeight) {
    if (!rowHeight || list) rowHeight = height; // those of a list are alike
    const ElementRef row = addPart(section, rest.takeTop(rowHeight));
    return addPart(row, Area(row).takeTop(rowHeight - 6));
}
std::pair<ElementRef, ElementRef> FormRows::addHalves() {
    const ElementRef row = add();
    const auto [left, right] = inColumns(row, {REST, REST}, 10);
    return {addPart(row, left), addPart(row, right)};
}
ElementRef FormRows::addLabelled(std::string_view label) {
    const auto [name, control] = addHalves();
    name->addAdaptedText(label, {.align = LEFTMID, .maxscale = 0.8});
    return control;
}
void FormRows::addTitle(std::string_view text) {
    add(height * 0.9)->addAdaptedText(text, {.align = CENTERBOT, .maxscale = 0.8});
}

ElementRef fillWithButton(const ElementRef& row, std::string_view text, Callback<void()> action) {
    auto button = MVMenu::spawnButton(row, {0, 0, row->size.w, row->size.h}, text, std::move(action));
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    return button;
}
DropdownRef fillWithDropdown(const ElementRef& row, std::vector<DropdownElement> choices,
                             const DropdownOptions& options) {
    return MVMenu::spawnDropdown(row->addChild({.shapeType = ROUNDED, .rounded = 4}), std::move(choices), options);
}
ElementRef fillWithField(const ElementRef& row, Shared<std::string> text, std::string_view hint,
                         const TextFieldInputSettings& settings) {
    return MVMenu::spawnTextField2(row, {0, 0, row->size.w, row->size.h}, std::move(text), hint, settings);
}
