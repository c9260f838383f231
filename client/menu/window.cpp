#include "client/base/helpers.h"
#include "client/menu/menu.h"
#include "client/ui/listen.h"
#include "client/ui/registry.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include <map>

namespace {

// Shown anew when the window has another size.
void fillOverlay(const ElementRef& overlay, const Callback<void()>& fill) {
    listen(overlay, "resolution_changed", [o = overlay.get(), fill] {
        o->kill(true);
        fill();
    });
    fill();
}

// Who is asked the same again has one question to answer.
void replaceOpen(const ElementRef& overlay, std::string_view title) {
    static std::map<std::string, std::weak_ptr<UIElement>> open;
    std::erase_if(open, [](const auto& window) { return window.second.expired(); });
    const ElementRef before = std::exchange(open[std::string(title)], overlay).lock();
    if (before) before->kill();
}

ElementRef spawnBox(const ElementRef& overlay, const Rect& rect) {
    return overlay->addChild({.pos = {rect.x, rect.y},
                              .size = {rect.w, rect.h},
                              .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                              .shapeType = ROUNDED,
                              .rounded = 5,
                              .interactive = true});
}

Point keepInView(const UIElementSize& window, double x, double y) {
    return {std::max(0., std::min(x, WIN_W - window.w)), std::max(0., std::min(y, WIN_H - window.h))};
}

// Two lines by which the player moves the window.
ElementRef addGrip(const ElementRef& bar, const ElementRef& window, const Shared<WindowRect>& place) {
    auto grip = bar->addChild({.bgColor = UICOLORWHITE,
                               .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                               .pressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                               .interactive = true});
    grip->addCustomDisplay(true, [grip = grip.get()] {
        const Color color = **grip->getButtonColor();
        set_color(color.r, color.g, color.b, color.a);
        const double x = grip->pos.x + grip->size.w / 2 - 15;
        draw_quad(x, grip->pos.y + 10, 30, 2);
        draw_quad(x, grip->pos.y + 18, 30, 2);
    });
    grip->addMouseHandlers(
        [grip, window](int, double x, double y) {
            disable_mouse_camera_movement();
            grip->pressedPos = window->getLocalPos(x, y);
        },
        enable_mouse_camera_movement,
        [grip, window, place](double x, double y) {
            if (grip->hoverState != BTN_DN) return;
            const Point to = keepInView(window->size, x - grip->pressedPos.x, y - grip->pressedPos.y);
            window->moveTo(to.x, to.y);
            place->x = to.x;
            place->y = to.y;
        },
        {}, enable_mouse_camera_movement);
    grip->killAction = [grip] {
        if (grip->hoverState == BTN_DN) enable_mouse_camera_movement();
    };
    return grip;
}
}

ElementRef MVMenu::spawnWindowOverlay(WindowOverlayOptions o) {
    const UIElementOptions look{
        .globalid = o.globalid, .size = {WIN_W, WIN_H}, .window = true, .bgColor = {0, 0, 0, 0.4}, .interactive = true};
    auto overlay = isAlive(MenuMain) && !o.globalid ? MenuMain->addChild(look) : UIElement::make(look);
    UIOverlays.push_back(overlay.get());
    listen(overlay, "resolution_changed", [o = overlay.get()] { // what it holds stays in the middle
        const double right = (WIN_W - o->size.w) / 2, down = (WIN_H - o->size.h) / 2;
        o->size = {WIN_W, WIN_H};
        for (const ElementRef& box : o->child) box->moveTo(right, down, true);
    });
    if (o.withMouseHandler) overlay->addMouseUpHandler([overlay] { overlay->kill(); });

    UIElement::handleMouseHover(MOUSE_X, MOUSE_Y); // what the pointer rested on is covered
    MV_MENU_POPUPS_DISABLED = true;
    overlay->killAction = [o = overlay.get(), closed = std::move(o.killAction)] {
        std::erase(UIOverlays, o);
        MV_MENU_POPUPS_DISABLED = false; // a switch: the first overlay to go turns it off
        closed();
    };
    return overlay;
}

ElementRef MVMenu::showConfirmationWindow(std::string_view message, Callback<void()> confirmAction,
                                          const ConfirmationOptions& o) {
    const ElementRef made = spawnWindowOverlay({.globalid = o.globalid});
    fillOverlay(made, [o, confirmAction, message = std::string(message), raw = made.get()] {
        const ElementRef overlay = raw->shared_from_this();
        const int count = o.thirdAction ? 3 : 2;
        const double width = WIN_W * (count + 1) / 7, height = WIN_H / 5;
        auto box = spawnBox(overlay, {(WIN_W - width) / 2, (WIN_H - height) / 2, width, height});
        auto text = box->addChild({.pos = {10, 10}, .size = {width - 20, height - 80}});
        text->addAdaptedText(message);
        while (text->textScale < 1 && box->size.h < WIN_H * 0.75) {
            box->size.h += 50;
            text->size.h += 50;
            box->moveTo({}, box->shift.y - 25);
            text->addAdaptedText(message);
        }

        const auto closeAnd = [overlay](const Callback<void()>& action) {
            return [overlay, action] {
                overlay->kill();
                action();
            };
        };
        const double share = width / count;
        spawnButton(box, {10, -60, share - 15, 50}, tr("BUTTONCANCEL"), closeAnd(o.cancelAction));
        if (o.thirdAction)
            spawnButton(box, {share + 5, -60, share - 10, 50}, o.thirdButtonText, closeAnd(o.thirdAction));
        spawnButton(box, {width - share + 5, -60, share - 15, 50}, tr("BUTTONCONTINUE"), closeAnd(confirmAction));
    });
    return made;
}

ElementRef MVMenu::showConfirmationWindowInput(std::string_view title, std::string_view hint,
                                               Callback<void(const std::string&)> confirmAction,
                                               const ConfirmationInputOptions& o) {
    const ElementRef made = spawnWindowOverlay({.globalid = o.globalid});
    replaceOpen(made, title);
    fillOverlay(made, [o, confirmAction, title = std::string(title), hint = std::string(hint),
                       typed = Shared<std::string>(), raw = made.get()] {
        const ElementRef overlay = raw->shared_from_this();
        const bool hasSubtitle = !o.subtitle.empty();
        const double width = WIN_W / 2, more = hasSubtitle ? 20 : 0;
        auto box = spawnBox(overlay, {WIN_W / 4, WIN_H / 2 - 80 - more, width, 160 + more});
        box->addChild({.pos = {10, 5}, .size = {width - 20, 45}})
            ->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = headingScale(0.65)});
        if (hasSubtitle)
            box->addChild({.pos = {10, 50}, .size = {width - 20, 20}})
                ->addAdaptedText(o.subtitle, {.font = FONTS::LMEDIUM, .maxscale = 0.6});

        auto field =
            spawnTextField2(box, {10, hasSubtitle ? 85. : 60., width - 20, 30}, typed, hint, {.fontId = FONTS::SMALL});
        const auto closeAnd = [overlay, typed](const Callback<void(const std::string&)>& action) {
            return [overlay, typed, action] {
                overlay->kill();
                action(*typed);
            };
        };
        spawnButton(box, {10, -50, width / 2 - 15, 40}, tr("BUTTONCANCEL"), closeAnd(o.cancelAction),
                    MV_MENU_BUTTON_TRANS);
        spawnButton(box, {width / 2 + 5, -50, width / 2 - 15, 40}, tr("BUTTONCONTINUE"), closeAnd(confirmAction),
                    MV_MENU_BUTTON_TRANS);
        field->btnDown(1, 0, 0);
    });
    return made;
}

MenuWindow MVMenu::spawnWindow(const UIElementSize& size, std::string_view title, bool closesOnClickBeside) {
    const ElementRef overlay = spawnWindowOverlay({.withMouseHandler = closesOnClickBeside}),
                     box = spawnBox(overlay, {(WIN_W - size.w) / 2, (WIN_H - size.h) / 2, size.w, size.h});
    if (title.empty()) return {overlay, box, box};
    replaceOpen(overlay, title);
    constexpr double bar = 55;
    const MenuWindow made{overlay, box, box->addChild({.pos = {0, bar}, .size = {size.w, size.h - bar}})};
    made.addTitle(
        box->addChild(
            {.size = {size.w, bar}, .bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {5, 0}}),
        title);
    return made;
}
void MenuWindow::addTitle(const ElementRef& bar, std::string_view title) const {
    const double side = bar->size.h;
    bar->addChild({.shift = {side + 10, 5}})
        ->addAdaptedText(title, {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.65)});
    MVMenu::spawnCloseButton(bar, {-side, 0, side, side}, [overlay = overlay] { overlay->kill(); });
}

MoveableWindow MVMenu::spawnMoveableWindow(Shared<WindowRect> place, int globalid) {
    constexpr double gripHeight = 30;
    const UIElementSize size(place->w.value_or(std::min(400., WIN_W / 2)),
                             place->h.value_or(std::min(std::max(650., WIN_H / 2), WIN_H - 100)));
    auto window =
        UIElement::make({.globalid = globalid,
                         .pos = keepInView(size, place->x.value_or(SAFE_X + 10), place->y.value_or(SAFE_Y + 10)),
                         .size = size,
                         .window = true,
                         .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                         .shapeType = ROUNDED,
                         .rounded = 4,
                         .interactive = true});
    auto body = window->addChild({.shift = {2, 2}, .bgColor = MV_MENU_DEFAULT_BG_COLOR}, true);
    auto bar = body->addChild({.size = {body->size.w, gripHeight},
                               .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                               .shapeType = ROUNDED,
                               .rounded = {4, 0}});
    auto grip = addGrip(bar, window, place);
    spawnButton(bar, {-gripHeight, 0, gripHeight, gripHeight}, {}, [window] {
        window->kill();
    })->addChild({.shift = {2, 2}, .bgImage = MV_MENU_BUTTON_CROSSWHITE});
    auto view = body->addChild({.pos = {0, gripHeight}, .size = {body->size.w, body->size.h - gripHeight}});
    return {window, view, grip};
}
