#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/platform.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "engine/window.h"
#include <cmath>

// The tabs under the menu's title, or left of the section in wide windows. There is no scrolling: the font shrinks
// until every button fits.

namespace MVMenu {
namespace {

constexpr Color idle{0.2, 0.2, 0.2, 0};
constexpr double smallestScale = 0.2;

struct Button {
    MenuNavButton data;
    double length = 0;  // along the bar
    ElementRef element; // none while it is hidden: its place is kept, so that the others don't move when it comes
};

// What the callbacks of one bar share.
struct Bar {
    std::vector<Button> buttons;
    NavigationOptions options;
    ElementRef element;
    double scale = headingScale(0.65), padding = 0;
    bool isVertical = false;

    double lineHeight() const { return getFontMod(FONTS::BIG) * 10 * scale; }
};
using BarRef = std::shared_ptr<Bar>;

double textWidth(const std::string& text) { return shownWidth(text, FONTS::BIG); }
double beside() { return 110 * getFontMod(FONTS::BIG) / getFontMod(0); } // the text, in a flat bar

// Above and below a label, as a share of a flat bar's height. Arabic letters leave more of their line free.
double labelMargin() { return FONTS::BIG ? 0.1 : 1 / 6.; }

void select(const BarRef& bar, const Button& chosen) {
    for (const Button& button : bar->buttons)
        if (button.element) button.element->bgColor = idle;
    chosen.element->bgColor = MV_MENU_DEFAULT_BG_COLOR;
}

void click(const BarRef& bar, size_t index) {
    const Button& button = bar->buttons[index];
    const auto id = button.data.sectionId;
    if (bar->options.customNav) {
        if (bar->options.customNavHighlight && id != bar->options.selectedId && id != MenuSection::CLOSE) {
            bar->options.selectedId = id.value_or(0);
            select(bar, button);
        }
        return Callback<void()>(button.data.action)();
    }
    if (id == MenuSection::CLOSE) return close_menu();
    if (!id || id == MV_LAST_MENU_SCREEN_OPEN || !Sections.contains(*id)) return;
    CurrentSection->kill(true);
    MV_LAST_MENU_SCREEN_OPEN = *id;
    select(bar, button);
    openMenu(*id);
}

bool isSelected(const Bar& bar, const MenuNavButton& data) {
    if (!data.sectionId) return false;
    if (!bar.options.customNav) return data.sectionId == MV_LAST_MENU_SCREEN_OPEN;
    return bar.options.customNavHighlight && data.sectionId == bar.options.selectedId;
}

// Fine diagonal lines over selected and hovered buttons.
void drawHatch(const UIElement& e) {
    const Color& c = e.hoverState == BTN_NONE ? *e.bgColor : *e.animateColor;
    if (c.a == 0) return;
    set_color(std::max(c.r - 0.1, 0.), c.g, c.b, c.a);
    const double x = e.pos.x, y = e.pos.y, w = e.size.w, h = e.size.h;
    for (double at = 10; at < w + h; at += 10) { // from the left or bottom edge up to the top or right one
        const double low = std::min(at, h), high = std::max(at - w, 0.);
        draw_line(x + at - low, y + low, x + at - high, y + high, 0.5);
    }
}

// A short piece between its ends would be thinner than a pixel, and pale: it lies a little over them.
void drawPill(double x, double y, double w, double h) {
    draw_disk(x + h / 2, y + h / 2, 0, h / 2, is_mobile() ? 0 : 50, 1, 180, 180, 0);
    draw_quad(x + h / 2 - 1, y, w - h + 2, h);
    draw_disk(x + w - h / 2, y + h / 2, 0, h / 2, is_mobile() ? 0 : 50, 1, 0, 180, 0);
}

ElementRef addPill(const ElementRef& parent, Point pos, UIElementSize size, const std::string& text, double scale) {
    auto pill = parent->addChild({.pos = pos, .size = size, .uiColor = UICOLORBLACK});
    pill->addCustomDisplay(true, [p = pill.get(), text, scale] {
        setColor(MV_MENU_DEFAULT_ORANGE);
        drawPill(p->pos.x, p->pos.y, p->size.w, p->size.h);
        p->uiText(text, {.font = FONTS::BIG, .scale = scale});
    });
    return pill;
}

void addLabel(const Bar& bar, const Button& button) {
    const double height = bar.element->size.h;
    const double margin = std::min(15., 0.45 * beside() * bar.scale); // or the text would have to shrink again
    auto label = button.element->addChild({.shift = {margin, height * labelMargin()}});
    label->addAdaptedText(button.data.text, {.font = FONTS::BIG, .maxscale = bar.scale});
    const std::string& badge = button.data.misctext;
    if (badge.empty()) return;
    // On the corner, where it takes no room: it may come late.
    const double high = std::clamp(height * 0.42, 14., 20.), scale = high / getFontMod(FONTS::BIG) / 10,
                 wide = std::max(textWidth(badge) * scale + high * 0.7, high);
    const ElementRef pill = addPill(button.element, {}, {wide, high}, badge, scale);
    placeFrom(*pill, button.length - wide - 2, -high / 2);
}

// Wide windows: the badge is a tab that sticks out of the bar.
void addTab(const BarRef& bar, const Button& button) {
    const double h = std::min(45., std::ceil(bar->lineHeight() + 20));
    const double w = std::max(0.8 * h, textWidth("!") * bar->scale * 0.8 + 20);
    auto tab = bar->element->addChild(
        {.pos = {bar->element->size.w, button.element->shift.y + (button.length - h) / 2}, .size = {w - 10, h}});
    tab->addCustomDisplay([bar, t = tab.get(), e = button.element.get(), h] {
        const auto draw = [&](const Color& c) {
            setColor(c);
            draw_quad(t->pos.x, t->pos.y, t->size.w - h / 2, h);
            draw_disk(t->pos.x + t->size.w - h / 2, t->pos.y + h / 2, 0, h / 2, is_mobile() ? 0 : 50, 1, 0, 180, 0);
        };
        draw(*bar->element->bgColor);
        if (e->hoverState != BTN_NONE || e->bgColor->a > 0)
            draw(e->hoverState == BTN_NONE ? *e->bgColor : *e->animateColor);
    });
    placeFrom(*addPill(tab, {}, {w, 0.8 * h}, "!", bar->scale * 0.8), tab->size.w - w - 0.1 * h, 0.1 * h);
}

void addButton(const BarRef& bar, size_t index, double at) {
    Button& button = bar->buttons[index];
    const MenuNavButton& data = button.data;
    const UIElementSize whole = bar->element->size;
    button.element = bar->element->addChild(
        {.pos = bar->isVertical ? Point(0, at) : Point(at, 0),
         .size = bar->isVertical ? UIElementSize(whole.w, button.length) : UIElementSize(button.length, whole.h),
         .bgColor = isSelected(*bar, data) ? MV_MENU_DEFAULT_BG_COLOR : data.bgColor.value_or(idle),
         .hoverColor = data.hoverColor.value_or(MV_MENU_DEFAULT_BG_COLOR),
         .pressedColor = data.pressedColor.value_or(MV_MENU_DEFAULT_DARKER_COLOR),
         .interactive = true,
         .hoverSound = SoundId::SND_MENU_CLICK});
    button.element->about = data.text; // the bar is built anew when what it tells has changed
    if (data.uiColor) button.element->uiColor = *data.uiColor;
    button.element->addCustomDisplay([e = button.element.get()] { drawHatch(*e); });
    button.element->addMouseUpHandler([bar, index] { click(bar, index); });
}

// Places the buttons from both ends towards the middle.
void addButtons(const BarRef& bar, double margin) {
    const double end = bar->isVertical ? bar->element->size.h : bar->element->size.w;
    double near = margin, far = end - margin;
    for (size_t i = 0; i < bar->buttons.size(); ++i) {
        const double length = bar->buttons[i].length;
        if (bar->buttons[i].data.right) far -= length;
        if (!bar->buttons[i].data.hidden) addButton(bar, i, bar->buttons[i].data.right ? far : near);
        if (!bar->buttons[i].data.right) near += length;
    }
}

bool fitHorizontal(Bar& bar, double width, double height) {
    const double margin = std::min(0.05 * width, 100.);
    double total = margin;
    for (Button& button : bar.buttons) {
        button.length = (textWidth(button.data.text) + beside()) * bar.scale;
        total += button.length;
    }
    return bar.lineHeight() <= (0.99 - 2 * labelMargin()) * height && total <= width - 60;
}

bool fitVertical(Bar& bar, double width, double height) {
    const double line = bar.lineHeight();
    double total = 0;
    for (Button& button : bar.buttons) {
        const auto lines = textAdapt(button.data.text, FONTS::BIG, bar.scale, width - 30, {.check = true});
        for (const auto& text : lines)
            if (textWidth(text) * bar.scale > width - 30) return false;
        button.length = std::ceil(double(lines.size()) * (line + 1)) + 20 - 2 * bar.padding;
        total += button.length;
    }
    return total <= height - (line + 20);
}

// Below the smallest readable size the font stays, and the room around the texts shrinks.
template <class Fit>
void fit(Bar& bar, Fit fits) {
    while (bar.scale - 0.05 >= smallestScale) {
        bar.scale -= 0.05;
        if (fits()) return;
    }
    while (bar.padding < 9 && !fits()) ++bar.padding;
}

void addBar(const BarRef& bar, Point pos, UIElementSize size) {
    bar->element = NavigationBar = MenuMain->addChild({.pos = pos,
                                                       .size = size,
                                                       .bgColor = {0, 0, 0, 0.9},
                                                       .shapeType = ROUNDED,
                                                       .rounded = 10,
                                                       .interactive = is_mobile()});
    NavigationBar->killAction = [] { HasCustomNavigation = false; };
}

void showVertical(const BarRef& bar) {
    const double s = MV_MENU_GLOBAL_SCALE, width = std::min(WIN_W / 8, 300.), height = WIN_H - 220 * s;
    bar->isVertical = true;
    addBar(bar, {std::max<double>(get_window_safe_size().x, 50 * s), 130 * s}, {width, height});
    fit(*bar, [&] { return fitVertical(*bar, width, height); });
    addButtons(bar, 10);
    for (const Button& button : bar->buttons) {
        if (!button.element) continue;
        auto label = button.element->addChild({.shift = {15, 10 - bar->padding}});
        label->addCustomDisplay([l = label.get(), text = button.data.text, scale = bar->scale] {
            l->uiText(text, {.font = FONTS::BIG, .scale = scale});
        });
        if (!button.data.misctext.empty()) addTab(bar, button);
    }
}

void showHorizontal(const BarRef& bar) {
    const double s = MV_MENU_GLOBAL_SCALE, width = WIN_W - 100 * s, height = std::min(WIN_H / 16, 60.);
    addBar(bar, {50 * s, 130 * s}, {width, height});
    fit(*bar, [&] { return fitHorizontal(*bar, width, height); });
    addButtons(bar, 30);
    for (const Button& button : bar->buttons)
        if (button.element) addLabel(*bar, button);
}

void showBar(std::vector<MenuNavButton> data, const NavigationOptions& options, bool isCustom) {
    if (isAlive(NavigationBar)) NavigationBar->kill();
    NavigationBar = nullptr;
    if (!isAlive(MenuMain)) return;
    const auto bar = std::make_shared<Bar>();
    bar->options = options;
    for (MenuNavButton& button : data) bar->buttons.push_back({.data = std::move(button)});
    HasCustomNavigation = isCustom;
    SCREEN_RATIO > 2 ? showVertical(bar) : showHorizontal(bar);
}
}

void showNavigationBar() { showBar(getMainNavigationButtons(), {}, false); }
void showNavigationBar(std::vector<MenuNavButton> buttonsData, const NavigationOptions& options) {
    showBar(std::move(buttonsData), options, true);
}
void reloadNavigationIfNeeded() {
    if (MV_MENU_MAIN_ISOPEN && !MV_MENU_SPECIAL_SCREEN_ISOPEN && !HasCustomNavigation) showNavigationBar();
}
}
