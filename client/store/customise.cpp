#include "client/store/customise.h"
#include "client/base/lines.h"
#include "engine/network.h"
#include <bit>

// Opens the window, and changes an item's level.

namespace {

struct Section {
    std::string_view name;
    void (*show)(const CustomizeWindow&);
};
std::vector<Section> sectionsFor(const InventoryItem& item) {
    const StoreItem info = Store::getItemInfo(item.itemid);
    const Section texture{"Texture", [](const CustomizeWindow& window) { customizeItemTexture(window); }};
    std::vector<Section> sections;
    if (info.isTexture() && item.uploadable) sections.push_back(texture);
    if (item.upgradeable() && info.catid != StoreCategory::JointTextures)
        sections.push_back({"Level", customizeItemLevel});
    if (info.supportsEffects()) sections.push_back({"Effects", customizeItemEffect});
    if (!info.isTexture() && item.uploadable) sections.push_back(texture);
    return sections;
}

void addSectionButtons(const ElementRef& bar, const CustomizeWindow& window) {
    const std::vector<Section> sections = sectionsFor(*window.item);
    const double width = bar->size.w / double(std::max<size_t>(sections.size(), 1));
    const auto current = std::make_shared<ElementRef>();
    for (const Section& section : sections) {
        const double x = double(bar->child.size()) * width;
        auto button = MVMenu::spawnButton(bar, {x, 0, width - 5, bar->size.h}, section.name, {});
        button->addMouseUpHandler([button = button.get(), current, window, show = section.show] {
            if (*current) (*current)->bgColor = MV_MENU_BUTTON.normal;
            *current = button->shared_from_this();
            button->bgColor = MV_MENU_BUTTON.pressed;
            show(window);
        });
    }
    if (!sections.empty()) bar->child.front()->btnUp(1, 0, 0);
}

// ---- Levels

const StoreItemModel* modelOf(const InventoryItem& item) {
    const auto model = Store::Models.find(item.itemid);
    return model != Store::Models.end() && model->second.upgradeable() ? &model->second : nullptr;
}

// The action takes the items, what is paid, and the level to show: 0 unlocks the next one.
void askForLevel(const CustomizeWindow& window, const std::string& question, double price, int level) {
    Store::spawnInventoryUpdateWaiter(StoreInternal::InventoryActions::Upgrade, question,
                                      num(window.item->inventid) + ";" + num(price) + ";" + num(level),
                                      window.closing());
}

void addLevelChoice(FormRows& rows, const CustomizeWindow& window) {
    const InventoryItem& item = *window.item;
    rows.addTitle(tr("INVENTORYCHOOSEITEMUPGRADELEVEL"));
    const auto target = std::make_shared<int>(0);
    const ElementRef choice = rows.add(),
                     apply = fillWithButton(rows.add(), tr("INVENTORYAPPLYUPGRADE"), [=] {
                         askForLevel(window,
                                     tr("STOREDIALOGCHANGELEVEL1") + " " + num(*target) + " " +
                                         tr("STOREDIALOGCHANGELEVEL2") + " " + window.item->name() + "?",
                                     0, *target);
                     });
    apply->deactivate();
    std::vector<DropdownElement> levels;
    for (int level = 1; level <= item.upgrade_max_level; ++level) {
        const bool isCurrent = level == item.upgrade_level;
        levels.push_back({.text = StoreInternal::levelName({window.item}, level),
                          .action =
                              [apply, target, level] {
                                  *target = level;
                                  apply->activate();
                              },
                          .selected = isCurrent,
                          .locked = isCurrent});
    }
    fillWithDropdown(choice, std::move(levels));
}

void addNextLevel(FormRows& rows, const CustomizeWindow& window) {
    const InventoryItem& item = *window.item;
    rows.addTitle(tr("INVENTORYUPGRADEITEMNEXTLEVEL"));
    const std::string price =
        item.upgrade_price > 0 ? num(item.upgrade_price) + " QC" : tr("STOREITEMUPGRADEPRICEFREE");
    auto buy = fillWithButton(rows.add(), tr("STOREITEMUPGRADEFOR") + " " + price, [window] {
        const InventoryItem& item = *window.item;
        askForLevel(window,
                    tr("STOREDIALOGUPGRADE1") + "\n" + item.name() + " " + tr("STOREDIALOGUPGRADE2") + " " +
                        num(item.upgrade_level + 1) + "?",
                    item.upgrade_price, 0);
    });
    const double missing = item.upgrade_games - item.games_played;
    if (missing <= 0) return;
    buy->deactivate(true);
    rows.add()->addAdaptedText(tr("STOREYOUNEEDTOPLAYGAMES1") + " " + num(missing) + " " +
                                   tr("STOREYOUNEEDTOPLAYGAMES2"),
                               {.align = CENTER, .maxscale = 0.7});
}
}

void customizeItemLevel(const CustomizeWindow& window) {
    window.customizeSectionHolder->kill(true);
    constexpr int rowsAtMost = 6;
    FormRows rows(window.customizeSectionHolder, rowsAtMost);
    const InventoryItem& item = *window.item;
    if (item.upgrade_max_level > 1) addLevelChoice(rows, window);
    const StoreItemModel* model = modelOf(item);
    if (model && item.upgrade_max_level < int(model->levels.size())) addNextLevel(rows, window);
}

void Store::showInventoryItemCustomize(const InventoryItemRef& item) {
    const double forEffects = 40. * std::popcount(unsigned(item->effectid)); // which take a row each
    const auto [overlay, window, view] =
        MVMenu::spawnWindow({std::min(WIN_W - 40, 640.), std::min(WIN_H - 30, 400 + forEffects)},
                            tr("INVENTORYCUSTOMIZING") + " " + item->name());
    constexpr double bar = 40, top = bar + 20;
    auto sections = view->addChild({.pos = {10, 10}, .size = {view->size.w - 15, bar}});
    auto area = view->addChild({.pos = {10, top}, .size = {view->size.w - 20, view->size.h - top - 10}});
    addSectionButtons(sections, {item, overlay, window, area});
}

// ---- What the sections are made of

ElementRef CustomizeWindow::cover(std::string_view message) const {
    auto layer =
        customizeHolder->addChild({.bgColor = {0, 0, 0, 0.7}, .uiColor = UICOLORWHITE, .interactive = true}, true);
    MVMenu::displayLoadingMark(layer, message);
    return layer;
}

void CustomizeWindow::request(DialogRequest change, void (*show)(const CustomizeWindow&)) const {
    change.cover = cover(tr("MESSAGEPLEASEWAIT"));
    change.success = [window = *this, show, done = change.success](const std::string& reply) {
        done(reply);
        if (const auto refusal = refusalIn(reply)) MVMenu::showStatusMessage(*refusal);
        if (!window.overlay->destroyed) show(window);
    };
    change.middleConfirms = false;
    DialogAnswer::request(std::move(change));
}
