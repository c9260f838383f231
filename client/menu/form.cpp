#include "client/menu/form.h"

FormRows::FormRows(const ElementRef& section, int count, double highest)
    : section(section), height(std::min(highest, section->size.h / count)) {}
FormRows::FormRows(const ScrollableList& list)
    : section(list.listingHolder), height(list.firstBar->size.h), list(list) {}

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
    const double width = section->size.w;
    auto row = section->addChild({.pos = {0, y}, .size = {width, rowHeight}});
    y += rowHeight;
    return row->addChild({.size = {width, rowHeight - 6}});
}
std::pair<ElementRef, ElementRef> FormRows::addHalves() {
    const ElementRef row = add();
    const double width = row->size.w / 2;
    const auto half = [&](double x) { return row->addChild({.pos = {x, 0}, .size = {width - 5, row->size.h}}); };
    return {half(0), half(width + 5)};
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
DropdownRef fillWithDropdown(const ElementRef& row, std::vector<DropdownElement> choices) {
    return MVMenu::spawnDropdown(row->addChild({.shapeType = ROUNDED, .rounded = 4}), std::move(choices));
}
ElementRef fillWithField(const ElementRef& row, Shared<std::string> text, std::string_view hint,
                         const TextFieldInputSettings& settings) {
    return MVMenu::spawnTextField2(row, {0, 0, row->size.w, row->size.h}, std::move(text), hint, settings);
}
