#include "client/menu/window.h"
#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/ui/listen.h"
#include "client/ui/registry.h"
#include "client/ui/stage.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include <algorithm>

namespace {

std::vector<ElementRef> fieldsIn(const UIElement& view) {
    std::vector<ElementRef> fields;
    for (const ElementRef& e : view.child) {
        if (e->textfield) fields.push_back(e);
        std::ranges::copy(fieldsIn(*e), std::back_inserter(fields));
    }
    return fields;
}
// What lies over a game goes when somebody else has it.
void goWithGame(const ElementRef& window) {
    Stage::Changed.listen(window, [w = window.get()] { w->kill(); });
}
// What a player was about to do in the menu isn't the next one's.
void goWithPlayer(const ElementRef& window) {
    if (!window->parent) return;
    ProfileChanged.listen(window, [w = window.get(), player = MV_MENU_PLAYER_INFO.username] {
        if (MV_MENU_PLAYER_INFO.username != player) w->kill();
    });
}
void typeAgain(const ElementRef& field, const std::string& text) {
    if (*field->textfieldstr == text) return; // it is kept elsewhere
    *field->textfieldstr = text;
    field->textfieldindex = countCharacters(text);
    field->isEdited = true;
    field->textInputCustom();
}

// Who is asked the same again has one question to answer.
void replaceOpen(const ElementRef& overlay, const Wording& title) {
    struct Open {
        Wording title;
        std::weak_ptr<UIElement> overlay;
    };
    static std::vector<Open> windows;
    std::erase_if(windows, [](const Open& window) { return !MVMenu::isAlive(window.overlay.lock()); });
    const auto before = std::ranges::find_if(windows, [&](const Open& window) { return window.title() == title(); });
    const ElementRef replaced = before == windows.end() ? nullptr : before->overlay.lock();
    if (replaced) windows.erase(before);
    windows.push_back({title, overlay});
    if (replaced) replaced->kill();
}

ElementRef spawnBox(const ElementRef& overlay, const Rect& rect) {
    return addPart(overlay, rect,
                   {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5, .interactive = true});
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
        setColor(**grip->getButtonColor());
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

void MVMenu::buildAnew(ElementRef view, const Callback<ElementRef()>& build) {
    const auto hasFocus = [](const ElementRef& field) { return field->keyboard; };
    const auto before = fieldsIn(*view);
    const auto typedInto = size_t(std::ranges::find_if(before, hasFocus) - before.begin());
    const auto fields = fieldsIn(*build());
    for (const ElementRef& field : fields) {
        if (!field->keyboard) continue; // which a window gives to its first one
        field->keyboard = false;
        field->disableMenuKeyboard();
        enable_camera_movement();
    }
    // Any other may show what has another value now, as the window's size.
    for (size_t i = 0; fields.size() == before.size() && i < fields.size(); ++i)
        if ((i == typedInto && before[i]->isEdited) || fields[i]->textfieldstr->empty())
            typeAgain(fields[i], *before[i]->textfieldstr);
    if (typedInto >= std::min(before.size(), fields.size())) return;
    const ElementRef& field = fields[typedInto];
    field->tabaction(field, false); // which brings it into view
    field->btnDown(MOUSE_LEFT, 0, 0);
    field->textfieldindex = before[typedInto]->textfieldindex;
}

void MVMenu::keepFilled(const ElementRef& element, Callback<void()> fill) {
    const auto renew = [e = element.get(), fill] {
        const ElementRef view = e->shared_from_this();
        buildAnew(view, [&] {
            view->kill(true);
            fill();
            return view;
        });
    };
    listen(element, "resolution_changed", renew);
    LanguageChanged.listen(element, renew);
    fill();
}

void MVMenu::keepPlaced(const ElementRef& element, Callback<Area(Area outer)> place) {
    const auto lay = [e = element.get(), place] {
        const Area at = place(e->parent ? Area(e->parent) : Area(0, 0, WIN_W, WIN_H));
        e->size = {at.w, at.h};
        e->moveTo(at.x, at.y);
    };
    listen(element, "resolution_changed", lay);
    lay();
}

ElementRef MVMenu::spawnWindowOverlay(WindowOverlayOptions o) {
    const bool isInMenu = isAlive(MenuMain) && o.globalid.value_or(MV_MENU_MAIN_GLOBALID) == MV_MENU_MAIN_GLOBALID;
    const UIElementOptions look{.size = {WIN_W, WIN_H}, .window = true, .bgColor = {0, 0, 0, 0.4}, .interactive = true};
    auto overlay = isInMenu ? MenuMain->addChild(look) : UIElement::make(look);
    if (!isInMenu) goWithGame(overlay);
    listen(overlay, "resolution_changed", [o = overlay.get()] { // what it holds stays in the middle
        const double right = (WIN_W - o->size.w) / 2, down = (WIN_H - o->size.h) / 2;
        o->size = {WIN_W, WIN_H};
        for (const ElementRef& box : o->child) box->moveTo(right, down, true);
    });
    if (o.withMouseHandler) overlay->addMouseUpHandler([overlay] { overlay->kill(); });

    UIElement::handleMouseHover(MOUSE_X, MOUSE_Y); // what the pointer rested on is covered
    MV_MENU_POPUPS_DISABLED = true;
    overlay->killAction = [closed = std::move(o.killAction)] {
        MV_MENU_POPUPS_DISABLED = false; // a switch: the first overlay to go turns it off
        closed();
    };
    return overlay;
}

static Wording fixed(std::string_view text) {
    return [text = std::string(text)] { return text; };
}

ElementRef MVMenu::showConfirmationWindow(std::string_view message, Callback<void()> confirmAction,
                                          const ConfirmationOptions& o) {
    return showConfirmationWindow(fixed(message), std::move(confirmAction), o);
}
ElementRef MVMenu::showConfirmationWindow(const Wording& message, Callback<void()> confirmAction,
                                          const ConfirmationOptions& o) {
    const ElementRef made = spawnWindowOverlay({.globalid = o.globalid});
    Stage::keepKeys(made);
    goWithPlayer(made);
    replaceOpen(made, message);
    keepFilled(made, [o, confirmAction, message, raw = made.get()] {
        const ElementRef overlay = raw->shared_from_this();
        const int count = o.thirdAction ? 3 : 2;
        const double width = WIN_W * (count + 1) / 7;
        auto box = spawnBox(overlay, centred(overlay, width, WIN_H / 5));
        auto text = addPart(box, {box, 10, 10, 10, 70});
        text->addAdaptedText(message());
        while (text->textScale < 1 && box->size.h < WIN_H * 0.75) {
            box->size.h += 50;
            text->size.h += 50;
            box->moveTo({}, box->shift.y - 25);
            text->addAdaptedText(message());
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
    return showConfirmationWindowInput(fixed(title), fixed(hint), fixed(o.subtitle), std::move(confirmAction), o);
}
ElementRef MVMenu::showConfirmationWindowInput(const Wording& title, const Wording& hint, const Wording& subtitleOf,
                                               Callback<void(const std::string&)> confirmAction,
                                               const ConfirmationInputOptions& o) {
    const ElementRef made = spawnWindowOverlay({.globalid = o.globalid});
    goWithPlayer(made);
    replaceOpen(made, title);
    keepFilled(made, [=, typed = Shared<std::string>(), raw = made.get()] {
        const ElementRef overlay = raw->shared_from_this();
        const std::string subtitle = subtitleOf();
        const double more = subtitle.empty() ? 0 : 20;
        auto box = spawnBox(overlay, {WIN_W / 4, WIN_H / 2 - 80 - more, WIN_W / 2, 160 + more});
        Area rest(box, 10, 5);
        spawnTitle(box, rest.takeTop(45), title(), 0.65);
        if (!subtitle.empty())
            spawnLabel(box, rest.takeTop(20, 5), subtitle, {.font = FONTS::LMEDIUM, .maxscale = 0.6});
        auto field = spawnTextField2(box, Area(rest, 0, 10).takeTop(30), typed, hint(), {.fontId = FONTS::SMALL});
        const auto closeAnd = [overlay, typed](const Callback<void(const std::string&)>& action) {
            return [overlay, typed, action] {
                overlay->kill();
                action(*typed);
            };
        };
        const auto [cancel, confirm] = inColumns(Area(box, 10, 10).takeBottom(40), {REST, REST}, 10);
        spawnButton(box, cancel, tr("BUTTONCANCEL"), closeAnd(o.cancelAction), MV_MENU_BUTTON_TRANS);
        spawnButton(box, confirm, tr("BUTTONCONTINUE"), closeAnd(confirmAction), MV_MENU_BUTTON_TRANS);
        field->addEnterAction(closeAnd(confirmAction));
        field->btnDown(1, 0, 0);
    });
    return made;
}

namespace {
MenuWindow addWindow(const ElementRef& overlay, const UIElementSize& size, std::string_view title) {
    const ElementRef box = spawnBox(overlay, centred(overlay, size.w, size.h));
    if (title.empty()) return {overlay, box, box};
    const auto [bar, view] = inRows(box, {55, REST});
    const MenuWindow made{overlay, box, addPart(box, view)};
    made.addTitle(addPart(box, bar, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {5, 0}}),
                  title);
    return made;
}
}

MenuWindow MVMenu::spawnWindow(const UIElementSize& size, std::string_view title, bool closesOnClickBeside) {
    const ElementRef overlay = spawnWindowOverlay({.withMouseHandler = closesOnClickBeside});
    goWithPlayer(overlay);
    if (!title.empty()) replaceOpen(overlay, fixed(title));
    return addWindow(overlay, size, title);
}
ElementRef MVMenu::spawnWindow(const GameWindow& window) {
    const ElementRef overlay = spawnWindowOverlay();
    if (!window.title().empty()) replaceOpen(overlay, window.title);
    keepFilled(overlay, [window, o = overlay.get()] {
        const UIElementSize size = window.size();
        window.fill(
            addWindow(o->shared_from_this(), {std::min(size.w, WIN_W), std::min(size.h, WIN_H)}, window.title()));
    });
    return overlay;
}
void MenuWindow::addTitle(const ElementRef& bar, std::string_view title) const {
    const auto [left, middle, close] = inColumns(bar, {bar->size.h, REST, bar->size.h});
    MVMenu::spawnTitle(bar, Area(middle, 10, 5), title, 0.65);
    MVMenu::spawnCloseButton(bar, close, [overlay = overlay] { overlay->kill(); });
}

namespace {
MoveableWindow addFrame(const ElementRef& window, const Shared<WindowRect>& place) {
    auto body = window->addChild({.shift = {2, 2}, .bgColor = MV_MENU_DEFAULT_BG_COLOR}, true);
    const auto [top, view] = inRows(body, {30, REST});
    auto bar = addPart(body, top, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {4, 0}});
    auto grip = addGrip(bar, window, place);
    MVMenu::spawnButton(bar, Area(bar).takeRight(top.h), {}, [window] {
        window->kill();
    })->addChild({.shift = {2, 2}, .bgImage = MV_MENU_BUTTON_CROSSWHITE});
    return {window, addPart(body, view), grip};
}
}

MoveableWindow MVMenu::spawnMoveableWindow(Shared<WindowRect> place, int globalid) {
    return spawnMoveableWindow(place, ToolWindow(), globalid);
}
MoveableWindow MVMenu::spawnMoveableWindow(const Shared<WindowRect>& place, const ToolWindow& tool, int globalid) {
    const auto size = [place, wanted = tool.size] {
        if (wanted) return wanted();
        return UIElementSize(place->w.value_or(std::min(400., WIN_W / 2)),
                             place->h.value_or(std::min(std::max(650., WIN_H / 2), WIN_H - 100)));
    };
    const auto window = UIElement::make({.globalid = globalid,
                                         .size = size(),
                                         .window = true,
                                         .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                         .shapeType = ROUNDED,
                                         .rounded = 4,
                                         .interactive = true});
    goWithGame(window);
    const auto made = std::make_shared<MoveableWindow>(MoveableWindow{window});
    keepFilled(window, [=, fill = tool.fill, w = window.get()] {
        w->size = size();
        const Point at = keepInView(w->size, place->x.value_or(SAFE_X + 10), place->y.value_or(SAFE_Y + 10));
        w->moveTo(at.x, at.y);
        w->updatePos();
        *made = addFrame(w->shared_from_this(), place);
        fill(*made);
    });
    return *made;
}
