#include "client/base/characters.h"
#include "client/menu/layout.h"
#include "client/menu/place.h"
#include "client/ui/finger.h"
#include "engine/camera.h"
#include "engine/platform.h"

namespace {

void write(const ElementRef& label, const std::string& text, const DropdownSettings& look, int align) {
    label->addAdaptedText(look.uppercase ? upperCase(text) : text,
                          {.font = look.fontid, .align = look.alignment.value_or(align), .maxscale = look.scale});
}

struct Dropdown final : UIDropdown, std::enable_shared_from_this<Dropdown> {
    DropdownOptions options;
    ElementRef text;           // of the box
    ElementRef list, toReload; // made when it first opens; what lies over its rows if they scroll
    int current = -1;
    bool hidBox = false;

    int selectedId() const override { return std::max(current, 0); }
    void open() override;
    void raise() const {
        if (!layer->displayed) return;
        layer->reload();
        if (toReload) toReload->reload();
    }
    void close() {
        if (!layer->displayed) return;
        layer->hide(true);
        if (hidBox) selectedElement->show(true);
    }
    void selectItem(int item) override;
    void step(int by) override { selectItem(selectedId() + by); }
    void kill() override {
        layer->kill();
        selectedElement->kill();
    }
};
using Ref = std::shared_ptr<Dropdown>;

void Dropdown::selectItem(int item) {
    if (item < 0 || item >= int(displayOptions.size())) return;
    const DropdownElement& chosen = displayOptions[size_t(item)];
    write(text, chosen.text, options.textSettings, LEFTMID);
    close();
    if (item == current) return;
    const auto paint = [](const DropdownElement& choice, const Color& color) {
        if (choice.element) choice.element->bgColor = color;
    };
    if (current >= 0) paint(displayOptions[size_t(current)], MV_MENU_DEFAULT_LIGHTER_COLOR);
    paint(chosen, MV_MENU_DEFAULT_BG_COLOR);
    current = item;
    chosen.action();
}

void buildBox(const Ref& d, const ElementRef& holder, const std::string& shown) {
    d->selectedElement =
        holder->addChild({.bgColor = holder->bgColor->a > 0 ? *holder->bgColor : MV_MENU_DEFAULT_DARKER_COLOR,
                          .hoverColor = holder->hoverColor.value_or(MV_MENU_DEFAULT_DARKEST_COLOR),
                          .pressedColor = holder->pressedColor.value_or(MV_MENU_DEFAULT_BG_COLOR),
                          .inactiveColor = holder->inactiveColor.value_or(MV_MENU_DEFAULT_INACTIVE_COLOR_TRANS),
                          .interactive = true,
                          .scrollEnabled = true,
                          .clickThrough = holder->clickThrough,
                          .hoverThrough = holder->hoverThrough},
                         true);
    const auto [margin, label, arrow] = inColumns(holder, {10, REST, holder->size.h});
    d->text = addPart(d->selectedElement, {label, 0, 2});
    write(d->text, shown, d->options.textSettings, LEFTMID);
    d->text->killAction = [d] { d->displayOptions.clear(); }; // the actions may hold what holds the dropdown
    addPart(d->selectedElement, arrow, {.bgImage = "../textures/menu/general/buttons/arrowbotwhite.tga"});

    d->selectedElement->addMouseUpHandler([d] { d->open(); });
    d->selectedElement->addMouseDownHandler([d](int button, double, double) {
        if (button < MOUSE_WHEEL || d->selectedElement->hoverState != BTN_HVR) return false;
        d->step(button == MOUSE_WHEEL ? -1 : 1);
        return true;
    });
}

ElementRef addChoice(const Ref& d, const ElementRef& holder, int item, bool scrolls) {
    DropdownElement& choice = d->displayOptions[size_t(item)];
    const ElementRef row = addRow(holder, d->options.elementHeight, size_t(item));
    choice.element =
        row->addChild({.shift = {3, 1},
                       .bgColor = item == d->current ? MV_MENU_DEFAULT_BG_COLOR : MV_MENU_DEFAULT_LIGHTER_COLOR,
                       .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                       .pressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                       .inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK,
                       .shapeType = d->selectedElement->shapeType,
                       .rounded = d->selectedElement->roundedInternal,
                       .interactive = true,
                       .clickThrough = scrolls, // a drag that begins on a row scrolls the list
                       .hoverThrough = scrolls});
    auto label = choice.element->addChild({.shift = {7, 0}});
    if (choice.locked) {
        label->uiColor = UICOLORBLACK;
        choice.element->deactivate(true);
    }
    write(label, choice.text, d->options.listTextSettings, CENTERMID);
    choice.element->addMouseUpHandler([d, item] {
        enable_mouse_camera_movement();
        d->selectItem(item);
    });
    return row;
}

// Its bars are as high as a row, so that they cover those that lie partly outside, and fade into the list.
void buildScrollingRows(const Ref& d, const ElementRef& body) {
    const double height = d->options.elementHeight;
    const size_t count = d->displayOptions.size();
    auto frame = body->addChild({.shift = {0, 2}}, true);
    const ScrollableList parts = MVMenu::prepareScrollableList(
        frame, {.firstBarSize = height, .scrollSize = 15, .accentColor = MV_MENU_DEFAULT_LIGHTER_COLOR});
    const Color edge = *d->selectedElement->bgColor, clear{edge.r, edge.g, edge.b, 0};
    parts.firstBar->addChild({.bgGradient = Gradient{edge, clear}});
    parts.secondBar->addChild({.bgGradient = Gradient{clear, edge}});

    std::vector<ElementRef> rows;
    for (size_t i = 0; i < count; ++i) {
        rows.push_back(addChoice(d, parts.listingHolder, int(i), true));
        rows.back()->hide(true);
    }
    auto bar =
        MVMenu::spawnScrollBar(parts.listingHolder, count, height, SCROLL_VERTICAL, MV_MENU_DEFAULT_LIGHTER_COLOR);
    const double lane = bar->parent->size.h - bar->size.h,
                 part = double(d->selectedId()) / std::max(double(count) - 1, 1.);
    parts.listingHolder->scrollBar = bar;
    d->toReload = parts.toReload;
    bar->makeScrollBar(
        {.listHolder = parts.listingHolder, .listElements = rows, .toReload = parts.toReload, .posShift = lane * part});
}

void buildList(const Ref& d) {
    const DropdownOptions& o = d->options;
    const ElementRef& box = d->selectedElement;
    const double rows = double(d->displayOptions.size()) * o.elementHeight,
                 height = std::min(o.maxHeight.value_or(WIN_H - 4 * o.elementHeight), rows + 6);
    const bool scrolls = height < rows;
    d->layer->scrollEnabled = !scrolls; // the wheel closes it, or turns the list
    d->list = d->layer->addChild({.size = {box->size.w, height},
                                  .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                  .shapeType = box->shapeType,
                                  .rounded = box->roundedInternal});
    auto body = d->list->addChild({.shift = {1, 1}, .bgColor = MV_MENU_DEFAULT_LIGHTER_COLOR}, true);
    if (scrolls) return buildScrollingRows(d, body);
    for (size_t i = 0; i < d->displayOptions.size(); ++i) addChoice(d, body, int(i), false);
}

void Dropdown::open() {
    if (layer->destroyed || layer->displayed) return;
    layer->show(true);
    if (!list) buildList(shared_from_this());
    const Point box = layer->parent->pos;
    const double lower = options.noOverlaying ? options.elementHeight : 0, height = list->size.h, bottom = WIN_H - 25;
    double top = box.y + lower;
    if (options.forceDisplayAbove || top + height > bottom)
        top = box.y - height >= 25 ? box.y - height : bottom - height - lower;
    placeFrom(*layer, -box.x, -box.y);
    list->moveTo(box.x, top);
    layer->updatePos();
    hidBox = selectedElement->displayed;
    selectedElement->hide(true);
    if (toReload) toReload->reload();
    MVMenu::RaiseDropdown = [d = weak_from_this()] {
        if (const auto opened = d.lock()) opened->raise();
    };
}

void fitFinger(DropdownOptions& o) {
    constexpr double rows = 5; // that a list which scrolls shows at least
    o.elementHeight = fingerRow(o.elementHeight);
    o.listTextSettings.scale = std::max(o.listTextSettings.scale, 0.9); // its rows have room for it
    if (o.maxHeight) o.maxHeight = std::max(*o.maxHeight, rows * o.elementHeight);
}

// Its place among the given ones; -1 for none.
int findFirstChoice(const std::vector<DropdownElement>& elements, std::optional<int> wanted) {
    if (elements.empty() || wanted == -1) return -1;
    if (wanted) return *wanted >= 0 && *wanted < int(elements.size()) ? *wanted : 0;
    const auto marked = std::ranges::find(elements, true, &DropdownElement::selected);
    return marked == elements.end() ? 0 : int(marked - elements.begin());
}
}

DropdownRef MVMenu::spawnDropdown(const ElementRef& holder, std::vector<DropdownElement> elements,
                                  const DropdownOptions& options) {
    const int first = findFirstChoice(elements, options.selectedItem);
    const std::string shown = first < 0 ? "" : elements[size_t(first)].text;
    const auto d = std::make_shared<Dropdown>();
    d->options = options;
    if (is_mobile()) fitFinger(d->options);
    for (int i = 0; i < int(elements.size()); ++i) {
        if (elements[size_t(i)].hidden) continue;
        if (i == first) d->current = int(d->displayOptions.size());
        d->displayOptions.push_back(std::move(elements[size_t(i)]));
    }
    buildBox(d, holder, shown);
    d->layer = holder->addChild({.size = {WIN_W, WIN_H}, .interactive = !options.keepFocus});
    d->layer->addMouseDownHandler([d] {
        d->close();
        return true;
    });
    d->layer->hide(true);
    return d;
}
