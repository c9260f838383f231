#include "client/base/outside.h"
#include "client/home/home.h"
#include "client/home/internal.h"
#include "client/menu/layout.h"
#include "client/menu/place.h"
#include "client/store/store.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/platform.h"
#include "engine/sound.h"
#include "engine/text.h"
#include <cmath>

// The strip at the top right: the player's turning head, name, clan, balances and belt.

namespace MVMenu {
namespace {

constexpr const char *qcIcon = "../textures/store/morvacredit.tga", *stIcon = "../textures/store/darizazizu.tga";

// Lengths below are for a window of at least 1280 × 720, as the whole menu's.
double scaled(double length) { return length * MV_MENU_GLOBAL_SCALE; }
double beltSize() { return scaled(80); }
double beltWidth() { return scaled(112); } // with its name

struct Pill {
    ElementRef element, text;
};
// What the callbacks of one bar share.
struct Bar {
    ElementRef view, clan, beltIcon, beltTitle;
    Pill qc, st;
    double width = 0; // up to the belt, or to the window's margin
};
using BarRef = std::shared_ptr<Bar>;

bool hasWarnings() {
    return UserAccountInfo && UserAccountInfo->ready &&
           std::ranges::any_of(UserAccountInfo->rows(), [](const ServerUserinfoRow& row) { return !row.hint.empty(); });
}

// Turns one way and back, once round each.
void swing(const MVHeadAvatarViewport& head) {
    if (UIElement::lightUIMode) return;
    const auto turn = [root = head.rootHolder.get(), a = std::numbers::pi / 2](bool first) mutable {
        if (first) return;
        root->rotate(0, 0, std::cos(a) * UIElement::frames);
        a += std::numbers::pi / 570 * UIElement::frames;
    };
    head.rootHolder->addCustomDisplay(turn); // the viewport itself has no display
}

void fillPill(const Pill& pill, int balance) {
    pill.element->size.w = scaled(400);
    pill.text->size.w = scaled(360);
    pill.text->addAdaptedText(numberFormat(balance),
                              {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = scaled(0.8)});
    pill.text->size.w = getTextSize(*pill.text).w + 2;
    pill.element->size.w = pill.text->size.w + pill.text->shift.x + scaled(10);
}

Pill addPill(const BarRef& bar, Point pos, const char* icon, int balance, std::string_view info, int category) {
    const double height = scaled(28), side = scaled(24);
    Pill pill;
    pill.element = bar->view->addChild({.pos = pos,
                                        .size = {scaled(400), height},
                                        .bgColor = MV_MENU_BUTTON_TRANS.normal,
                                        .hoverColor = MV_MENU_BUTTON_TRANS.hover,
                                        .pressedColor = MV_MENU_BUTTON_TRANS.pressed,
                                        .shapeType = ROUNDED,
                                        .rounded = height / 2,
                                        .interactive = true,
                                        .hoverSound = SoundId::SND_MENU_CLICK});
    pill.element->addChild(
        {.pos = {scaled(4), scaled(2)}, .size = {side, side}, .bgImage = icon, .disableUnload = true});
    pill.text = pill.element->addChild({.pos = {scaled(32), 0}});
    pill.element->addMouseUpHandler([category] {
        if (Store::Ready) Store::showStoreSection({.category = category});
    });
    // Further left it would lie behind the head.
    if (const ElementRef popup = displayPopup(pill.element, info)) popup->moveTo(0, height + 5);
    fillPill(pill, balance);
    return pill;
}

void showBelt(const BarRef& bar) {
    const auto& belt = MV_MENU_PLAYER_INFO.data.belt;
    if (!belt) return;
    bar->beltIcon->updateImage(belt->icon);
    bar->beltTitle->addAdaptedText(belt->title(),
                                   {.font = FONTS::LMEDIUM, .align = CENTERBOT, .maxscale = scaled(0.7), .shadow = 2});
}

void showClan(const BarRef& bar) {
    const PlayerInfoClan& clan = MV_MENU_PLAYER_INFO.clan;
    if (!bar->clan || !clan.id) return;
    const std::string name = clan.name.empty() ? "" : "  |  " + clan.name;
    bar->clan->addAdaptedText(tr("MAINMENUUSERCLAN") + ": " + clan.tag + name,
                              {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = scaled(0.75)});
}

void addAccount(const BarRef& bar) {
    const std::string name = MV_MENU_PLAYER_INFO.username.empty() ? "Tori" : MV_MENU_PLAYER_INFO.username;
    const std::string& label = tr("NAVBUTTONACCOUNT");
    const bool warns = hasWarnings();
    const double mark = warns ? scaled(20) : 0, height = scaled(24),
                 width = scaled(shownWidth(label, FONTS::LMEDIUM) * 0.7 + 24) + mark;

    // The display face in every language; a long name gives way to the button.
    auto title = bar->view->addChild({.pos = {0, scaled(4)}, .size = {bar->width - width - scaled(12), scaled(38)}});
    title->addAdaptedText(name, {.font = 0, .align = LEFTMID, .maxscale = scaled(0.65), .shadow = 2});
    title->size.w = std::min(title->size.w, getTextSize(*title).w + 4);

    auto button = bar->view->addChild({.pos = {title->size.w + scaled(10), scaled(12)},
                                       .size = {width, height},
                                       .bgColor = MV_MENU_BUTTON_TRANS.normal,
                                       .hoverColor = MV_MENU_BUTTON_TRANS.hover,
                                       .pressedColor = MV_MENU_BUTTON_TRANS.pressed,
                                       .shapeType = ROUNDED,
                                       .rounded = 4,
                                       .interactive = true});
    button->addChild({.size = {width - mark, height}})
        ->addAdaptedText(label, {.font = FONTS::LMEDIUM, .maxscale = scaled(0.7)});
    if (warns)
        button->addChild({.pos = {-mark - scaled(4), 0}, .size = {mark, height}, .uiColor = MV_MENU_DEFAULT_YELLOW})
            ->addAdaptedText("!", {.font = FONTS::BIG, .maxscale = scaled(0.4)});
    button->addMouseUpHandler([] {
        if (get_master().master.nick.empty()) return open_menu(MenuId::DISPLAY_LOGIN);
        openSideScreen(SideScreen::ACCOUNT);
    });
    UserBarHasWarnings = warns;
}

void addBalances(const BarRef& bar) {
    const PlayerInfo& me = MV_MENU_PLAYER_INFO;
    double y = scaled(44);
    if (me.clan.id) {
        bar->clan = bar->view->addChild({.pos = {0, y}, .size = {bar->width - scaled(10), scaled(20)}});
        showClan(bar);
        y += scaled(22);
    }
    bar->qc = addPill(bar, {0, y}, qcIcon, me.data.qc, tr("USERBARQCINFO"), StoreCategory::Morvacredits);
    bar->st = addPill(bar, {bar->qc.element->size.w + scaled(8), y}, stIcon, me.data.st, tr("USERBARSTINFO"),
                      StoreCategory::DarizAzizus);

    const Area belt(bar->width, scaled(6), beltWidth(), beltSize());
    bar->beltIcon = addPart(bar->view, centred(belt, beltSize()), {.disableUnload = true});
    bar->beltTitle = addPart(bar->view, inRows(belt, {REST, REST}).back());
    showBelt(bar);
}

// New balances, clan and belt show without the head starting afresh.
void refresh(const BarRef& bar) {
    if (!std::exchange(MV_MENU_CUSTOMS_REFRESHED, false)) return;
    fillPill(bar->qc, MV_MENU_PLAYER_INFO.data.qc);
    bar->st.element->moveTo(bar->qc.element->size.w + scaled(8));
    fillPill(bar->st, MV_MENU_PLAYER_INFO.data.st);
    showClan(bar);
    showBelt(bar);
}

void scaleEffect(RenderEffect& effect, double ripples, double shift) {
    if (effect.id == EFFECT_TYPE::NONE) return;
    effect.voronoiScale /= ripples;
    effect.shiftScale = shift;
}
Color objectColor(const PlayerCustomObject& object) {
    if (object.colorid <= COLORS::NONE || object.colorid >= COLORS::NUM_COLORS) return {1, 1, 1, object.alpha / 255.};
    Color color = get_color_rgba(object.colorid);
    color.a = object.alpha / 255.;
    return color;
}
}

MVHeadAvatarViewport showPlayerHeadAvatar(const ElementRef& viewElement, PlayerInfo player, bool extraSize) {
    if (player.items.scope != PLAYERINFO_CSCOPE_ALL) player.getItems(PLAYERINFO_CSCOPE_ALL);
    PlayerInfoCustoms& customs = player.items;
    const std::string folder = "../" + customFolder(player.username);
    const double side = std::min(viewElement->size.w, viewElement->size.h) * (extraSize ? 2 : 1);
    const double r = extraSize ? 0.45 : 0.9, ripples = extraSize ? 5 : 2.5, shift = extraSize ? 1 : 0.5;

    MVHeadAvatarViewport avatar;
    avatar.view = viewElement->addChild({.size = {side, side}, .viewport = true});
    placeFrom(*avatar.view, (viewElement->size.w - side) / 2, (viewElement->size.h - side) / 2);
    avatar.objectViewport = UIElement3D::makeViewport(avatar.view, {.globalid = viewElement->globalid});
    avatar.rootHolder = avatar.objectViewport->addChild({.rot = {0, 0, -10}});

    scaleEffect(customs.effects.head, ripples, shift);
    const PlayerCustomObject &onHead = customs.objs.body[BODYPARTS::HEAD], &onNeck = customs.objs.joint[JOINTS::NECK];
    auto head = avatar.rootHolder->addChild({.pos = {0, 0, 10},
                                             .size = {r, r, r},
                                             .shapeType = SPHERE,
                                             .bgColor = {1, 1, 1, onHead.equipped && onHead.partless ? 0 : 1},
                                             .bgImage = player.getHeadTexture(),
                                             .effects = customs.effects.head});

    scaleEffect(customs.effects.force, ripples * 0.55, shift / 0.55);
    Color neckColor = get_color_rgba(std::clamp(customs.colors.force, 0, COLORS::NUM_COLORS - 1));
    if (onNeck.equipped && onNeck.partless) neckColor.a = 0;
    auto neck = head->addChild({.pos = {0, 0.25 * r, -0.75 * r},
                                .size = {0.55 * r, 0.55 * r, 0.55 * r},
                                .shapeType = SPHERE,
                                .bgColor = neckColor,
                                .effects = customs.effects.force});

    const auto addModel = [&](const Element3DRef& part, const PlayerCustomObject& object, const char* file,
                              double scale) {
        if (!object.equipped) return;
        part->addChild({.size = {scale, scale, scale}, .objModel = folder + file, .bgColor = objectColor(object)});
    };
    addModel(head, onHead, "/head", onHead.dynamic ? 2 * r : 10 * r);
    addModel(neck, onNeck, "/j_neck", onNeck.dynamic ? 2 * 0.55 * r : 10 * r);
    return avatar;
}

void buildUserBar() {
    if (isAlive(UserBar)) UserBar->kill();
    if (!isAlive(MenuMain)) return;
    MV_MENU_CUSTOMS_REFRESHED = false;
    const bool isWide = SCREEN_RATIO > 2;
    const double image = std::ceil((isWide ? 1024 : 640) * MV_MENU_GLOBAL_SCALE), height = image / (isWide ? 8 : 5);
    const double width = std::min(image, WIN_W / 2);
    UserBar = MenuMain->addChild({.pos = {-width, 0}, .size = {width, 100}});
    UserBar->addChild({.size = {image, height},
                       .bgImage = isWide ? MV_MENU_USERBAR_WIDE : MV_MENU_USERBAR_MAIN,
                       .imageColor = MV_MENU_DEFAULT_BG_COLOR,
                       .disableUnload = true,
                       .interactive = is_mobile()});

    const Area place = centred({0, 0, height, 0.93 * height}, 0.93 * height); // it ends above the tabs' badges
    swing(showPlayerHeadAvatar(addPart(UserBar, place), MV_MENU_PLAYER_INFO, true));

    const auto bar = std::make_shared<Bar>();
    const bool isGuest = MV_MENU_PLAYER_INFO.username.empty();
    bar->view = addPart(UserBar, inColumns(UserBar, {height, REST}).back());
    bar->width = bar->view->size.w - (isGuest ? 0 : beltWidth()) - std::max({SAFE_X, SAFE_Y, isWide ? 30. : 10.});
    if (!isGuest) {
        addBalances(bar);
        bar->view->addCustomDisplay([bar] { refresh(bar); });
    }
    addAccount(bar); // last: it is drawn above the others and takes the pointer first
}
}
