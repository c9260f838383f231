#include "client/data/player.h"
#include "client/store/preview.h"
#include "client/ui/aside.h"
#include "client/ui/finger.h"
#include "client/ui/stage.h"
#include "engine/appearance.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/hooks.h"

// Items on the player's own fighter, in a fight that was made for it. The menu slides out of the window meanwhile. What
// stands above it comes into view: a list of all that can be tried on, and a likeness of the game's own display, which
// is off.

namespace {

constexpr const char* ingameSet = Store::HookNameVanilla;

struct Previewer {
    ElementRef view, section;
};
Previewer VanillaPreviewer; // while the preview runs

// ---- The list beside the fighter

bool isLocked(const StoreItem& item) {
    const PlayerInfoData& me = MV_MENU_PLAYER_INFO.data;
    return item.qi > me.qi && (item.now_usd_price <= 0 || item.now_usd_price > me.st);
}

std::vector<StoreItem> itemsToTryOn(int catid) {
    std::vector<StoreItem> items;
    for (const auto& [id, item] : Store::Items)
        if (item.catid == catid && (item.now_qc_price > 0 || item.now_usd_price > 0) && !item.hidden)
            items.push_back(item);
    return table::qsort(
        items, {{&StoreItem::qi}, {&StoreItem::now_usd_price}, {&StoreItem::now_qc_price}, {&StoreItem::itemname}});
}

void showVanillaSectionItem(const ElementRef& row, const StoreItem& item) {
    auto button = MVMenu::spawnButton(row, Area(row, 5, 2), {}, [item] { Store::doItemPreviewVanilla(item); });
    const bool hasColor =
        StoreInternal::isIn(StoreInternal::Categories::Colors, item.catid) && StoreInternal::isItemColor(item.colorid);
    constexpr double icon = 26;
    Area rest(button, hasColor ? 5 : 10, 3, 10, 3);
    if (hasColor)
        addPart(button, centred(rest.takeLeft(icon, 10), icon),
                {.bgColor = {0, 0, 0, 0.5}, .shapeType = ROUNDED, .rounded = 4})
            ->addChild({.shift = {2, 2}, .bgColor = get_color_rgba(item.colorid)}, true);
    if (isLocked(item))
        addPart(button, centred(rest.takeRight(icon, 5), icon),
                {.bgImage = "../textures/menu/general/buttons/locked.tga"});
    MVMenu::spawnLabel(button, rest, item.itemname, {.align = LEFTMID});
}

void loadOwnLook() { load_player(tori, MV_MENU_PLAYER_INFO.username); }

void spawnVanillaSectionView(int catid, const Shared<double>& position = 0.) {
    if (!MVMenu::isAlive(VanillaPreviewer.view)) return;
    if (VanillaPreviewer.section) VanillaPreviewer.section->kill();
    const std::vector<StoreItem> items = itemsToTryOn(catid);
    const ElementRef& view = VanillaPreviewer.view;
    auto box = VanillaPreviewer.section =
        addPart(view, Area(view, std::max(SAFE_X, 10.), 50).takeLeft(std::min(450., WIN_W * 0.4)),
                {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true});
    standBeside(box);
    const ScrollableList list = MVMenu::showList(
        box, {.count = items.size(),
              .rowHeight = fingerRow(40),
              .fill = [items](const ElementRef& row, size_t place) { showVanillaSectionItem(row, items[place]); },
              .clickable = false,
              .secondBarSize = 40,
              .smudge = 0,
              .position = position});
    for (Change* change : {&Store::CatalogueChanged, &ProfileChanged})
        change->listen(box, [catid, position] { spawnVanillaSectionView(catid, position); });

    std::vector<DropdownElement> categories;
    for (const int category : StoreInternal::previewableCategories())
        categories.push_back({.text = Store::getCategoryInfo(category).name,
                              .action = [category] { spawnVanillaSectionView(category); },
                              .selected = category == catid});
    MVMenu::spawnDropdown(list.firstBar->addChild({.shift = {10, 8}, .bgColor = MV_MENU_DEFAULT_DARKEST_COLOR}),
                          std::move(categories), {.elementHeight = 25, .listTextSettings = {.scale = 0.7}});
    MVMenu::spawnButton(list.secondBar, Area(list.secondBar, 10, 4), tr("SHADERSRESETTODEFAULT"), loadOwnLook,
                        MV_MENU_BUTTON_TRANS);
}

bool isMenuAway() { return MVMenu::isAlive(MVMenu::MenuMain) && MVMenu::MenuMain->pos.y > 0; }

bool isStoreOpen() {
    const int screen = MV_MENU_SPECIAL_SCREEN_ISOPEN;
    if (screen == SideScreen::NONE) return MV_LAST_MENU_SCREEN_OPEN == MenuSection::STORE;
    return screen == SideScreen::STORE_SECTION || screen == SideScreen::INVENTORY;
}

void spawnVanillaControls() {
    auto view = MVMenu::MenuMain->addChild({.pos = {0, -2 * WIN_H}, .size = {WIN_W, WIN_H}});
    listen(view, "pre_draw", [] {
        if (!isStoreOpen()) Store::endPreview();
    });
    VanillaPreviewer = {.view = view};
    Store::VanillaHud = {};
    const auto [upper, lower] = inRows({view, WIN_W / 2, 10, std::max(SAFE_X, 20.), 0}, {60, 30});
    const AdaptedTextOptions look{.font = FONTS::BIG, .align = RIGHTMID};
    const ElementRef score = MVMenu::spawnLabel(view, upper, num(table::randomPlace(10'000'001)), look),
                     name = MVMenu::spawnLabel(view, lower, MV_MENU_PLAYER_INFO.username, look);
    view->addCustomDisplay([view = view.get(), score, name] {
        score->uiColor = name->uiColor = Store::VanillaHud.texts;
        setColor(Store::VanillaHud.timer, 1);
        draw_disk(view->pos.x + WIN_W / 2, view->pos.y + 43, 20, 40, 15, 1, 180, -150, 0);
    });
}

// ---- The scene

// Tori falls apart, which shows the colour of blood, and then moves anyhow.
void startScene() {
    edit_game(); // which leaves the replay: what follows is the game that may be left
    add_hook("leave_game", ingameSet, [] {
        if (isMenuAway()) MVMenu::toggleHidden();
    });
    dismember_joint(tori, JOINTS::ABS);
    dismember_joint(tori, JOINTS::LUMBAR);
    run_frames(12);
    add_hook("draw2d", ingameSet, [] {
        if (UIElement::WorldState.match_frame < 20) return;
        remove_hook("draw2d", ingameSet);
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint)
            set_joint_state(tori, joint, JOINT_STATE::FORWARD + int(table::randomPlace(4)));
    });
}

void putBack() {
    STORE_VANILLA_PREVIEW = false;
    remove_hooks(ingameSet);
    MVMenu::HideButton->show();
    if (const ElementRef view = std::exchange(VanillaPreviewer, {}).view) view->kill();
}

void preparePreviewVanilla(const ElementRef& act) {
    STORE_VANILLA_PREVIEW = true;
    act->atEnd(putBack);
    for (const char* option : {"uke", "hud", "tooltip"}) Stage::setOption(option, 0);
    Stage::closeChat();
    open_replay("system/morvashop.rpl");
    loadOwnLook();
    start_morvashop_camera(0);
    add_hook("draw2d", ingameSet, [] {
        if (UIElement::WorldState.match_frame >= 15) startScene();
    });
}
}

std::vector<int> StoreInternal::previewableCategories() {
    std::vector<int> categories(std::begin(Categories::Colors), std::end(Categories::Colors));
    for (const int category : {Categories::Objects3D, Categories::HairStyles, Categories::FullToris})
        categories.push_back(category);
    return categories;
}

void Store::itemPreviewVanilla(const StoreItem& item) {
    if (!STORE_VANILLA_PREVIEW)
        return Stage::take([item](const ElementRef& act) {
            preparePreviewVanilla(act);
            spawnVanillaControls();
            itemPreviewVanilla(item);
        });
    spawnVanillaSectionView(item.catid);
    // It leads back and forth, and would lie on the search bar.
    if (MVMenu::isAlive(MVMenu::BottomPanel)) MVMenu::BottomPanel->hide(true);
    MVMenu::HideButton->show(true);
    MVMenu::toggleHidden();
    close_menu();
    doItemPreviewVanilla(item);
}

void Store::endPreview() {
    if (!STORE_VANILLA_PREVIEW) return;
    Stage::leave();
    start_new_game();
}
