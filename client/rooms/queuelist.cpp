#include "client/menu/place.h"
#include "client/rooms/flags.h"
#include "client/rooms/internal.h"
#include "client/touch/touch.h"
#include "client/ui/contrast.h"
#include "engine/console.h"
#include "engine/options.h"
#include "engine/platform.h"
#include "engine/text.h"
#include "engine/window.h"

// The names of all who are in the room, at the right of the game: those who fight or wait for it with their flags,
// below them those who watch.

using namespace QueueListInternal;

namespace {

constexpr double frameWidth = 400, scrollWidth = 8, flagSide = 16;

// A finger needs more room, and a phone is held further away.
double nameHeight() { return is_mobile() ? 40 : 25; }
double nameScale() { return is_mobile() ? 1.4 : 1; }

ElementRef MainElement;
ScrollableList list;
Shared<double> position = 0.; // where it is scrolled to
int LastHudOption = 1;        // the option, as it was last seen
bool isOutdated = false;

void drawName(UIElement& plate, const std::string& caption) {
    const Tint color = **plate.getButtonColor();
    const bool isHovered = plate.hoverState != BTN_NONE;
    plate.uiText(caption, {.y = -2,
                           .font = FONTS::SMALL,
                           .align = RIGHTMID,
                           .scale = nameScale(),
                           .shadow = isHovered ? 5. : 3.,
                           .col1 = color,
                           .col2 = outlineOf(*color)});
    if (isHovered) set_mouse_cursor(1);
}

// What doesn't keep a press or the pointer from the game behind it.
UIElementOptions throughOptions(Point pos, UIElementSize size) {
    return {.pos = pos, .size = size, .interactive = true, .clickThrough = true, .hoverThrough = true};
}

void addMarks(const ElementRef& plate, const QueueListPlayerInfo& player) {
    if (!player.spectator) {
        const AtlasData flag = FlagManager::GetFlagInfoByCode(player.flag_code);
        addPart(plate, centred({plate->size.w + 5, 0, flagSide, nameHeight()}, flagSide),
                {.bgImage = flag.filename, .imageAtlas = true, .atlas = flag.atlas});
    }
    const QueueListInfoField* badge = GetStatusIcon(player);
    if (!badge) return;
    auto icon = plate->addChild(throughOptions({}, {nameHeight(), nameHeight()}));
    placeFrom(*icon, 2 - nameHeight(), 0);
    showBadge(icon, Area(icon), *badge);
    MVMenu::displayPopup(icon, tr(badge->text), {.side = POPUP_LEFT, .maxHeight = nameHeight()});
}

void AddPlayer(const QueueListPlayerRef& player) {
    const std::string caption = captionOf(*player);
    const double width = shownWidth(caption, FONTS::SMALL) * nameScale() + 5,
                 beside = player->spectator ? 10 : 10 + flagSide;
    Color color = getNameColor(*player);
    color.a = player->spectator ? 0.5 : 0.9;
    UIElementOptions options = throughOptions({-width - beside, 0}, {width, nameHeight()});
    options.bgColor = color;
    color.a += 0.1;
    options.hoverColor = options.pressedColor = color;
    const ElementRef plate = player->button = list.listingHolder->addChild(std::move(options));
    plate->about = player->pInfo.username;
    plate->addCustomDisplay(true, [p = plate.get(), caption](bool first) {
        if (!first) drawName(*p, caption); // it isn't in its row yet
    });
    addMarks(plate, *player);
    const auto open = [player] { QueueList::show(player); };
    plate->addMouseUpHandler(open);
    plate->addMouseUpRightHandler(open);
}

void ReloadMainView() {
    const WindowSafeSize safe = get_window_safe_size();
    const double margin = std::max<double>(safe.x, WIN_W - safe.width - safe.x);
    MainElement = UIElement::make({.globalid = QueueList::Globalid,
                                   .pos = {WIN_W - frameWidth - margin, 150},
                                   .size = {frameWidth, std::max(safe.y + safe.height - 350., 3 * nameHeight())}});
    list = MVMenu::prepareScrollableList(
        MainElement, {.firstBarSize = 1, .scrollSize = scrollWidth, .accentColor = Color{0, 0, 0, 0}});
    for (const ElementRef& e : {list.firstBar, list.secondBar, list.listingView}) e->clickThrough = true;
}

void showList() {
    isOutdated = false;
    if (!MVMenu::isAlive(MainElement)) ReloadMainView();
    std::vector<ElementRef> rows;
    double widest = 0;
    for (const auto* players : {&QueueList::Cache.Players.Bouts, &QueueList::Cache.Players.Specs})
        for (const QueueListPlayerRef& player : *players) {
            if (!player) continue;
            if (!player->button) AddPlayer(player);
            player->button->moveTo({}, double(rows.size()) * nameHeight());
            widest = std::max(widest, player->button->size.w);
            rows.push_back(player->button);
        }
    // No larger than its names, so that the game beside them stays free.
    const UIElementSize size(widest + 2 * nameHeight(),
                             std::min(MainElement->size.h - 2, double(rows.size()) * nameHeight()));
    list.listingView->size = size;
    list.listingView->moveTo(-size.w, 1);
    list.listingHolder->size = {size.w - scrollWidth, size.h};
    list.scrollBackground->size.h = size.h;
    const ElementRef bar = MVMenu::scrollRows(list, rows, {.posShift = position});
    if (!bar->interactive) bar->hide(true);
    MVHud::raisePanel();
}

void Destroy() {
    DestroyPopup();
    if (const ElementRef old = std::exchange(MainElement, nullptr)) old->kill();
    QueueList::Cache = {};
}
void Reload() {
    if (LastHudOption && readRoom())
        isOutdated = true;
    else
        Destroy();
}

// For another window, and for another language.
void rebuild() {
    Destroy();
    Reload();
}

void UpdateVisibility() {
    if (const int option = get_option("hud"); option != LastHudOption) {
        LastHudOption = option;
        Reload();
    }
    if (isOutdated) showList();
}
}

void QueueList::load() {
    for (const char* event : {"new_game", "new_mp_game", "bout_update", "spec_update"})
        add_hook(event, HookName, Reload);
    LanguageChanged.listen(rebuild);
    add_hook("resolution_changed", HookName, rebuild);
    add_hook("pre_draw", HookName, UpdateVisibility);
    Reload();
}
