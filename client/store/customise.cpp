#include "client/store/customise.h"
#include <bit>

// The window's frame, and the buttons that lead to its sections.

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
    const std::vector<Area> places = inColumns(bar, sections.size(), 5);
    const Marked marked;
    for (const Section& section : sections) {
        auto button = MVMenu::spawnButton(bar, places[bar->child.size()], section.name, {});
        button->addMouseUpHandler([=, show = section.show] {
            marked.mark(button, MV_MENU_BUTTON.pressed);
            show(window);
        });
    }
    if (!sections.empty()) bar->child.front()->btnUp(1, 0, 0);
}
}

void Store::showInventoryItemCustomize(const InventoryItemRef& item) {
    const double forEffects = 40. * std::popcount(unsigned(item->effectid)); // which take a row each
    const auto [overlay, window, view] =
        StoreInternal::spawnItemWindow({item}, {std::min(WIN_W - 40, 640.), std::min(WIN_H - 30, 400 + forEffects)},
                                       tr("INVENTORYCUSTOMIZING", {item->name()}));
    const auto [sections, area] = inRows({view, 10, 10}, {40, REST}, 10);
    const ElementRef bar = addPart(view, sections);
    addSectionButtons(bar, {item, overlay, window, addPart(view, area)});
}

ElementRef CustomizeWindow::cover(std::string_view message) const {
    auto layer =
        customizeHolder->addChild({.bgColor = {0, 0, 0, 0.7}, .uiColor = UICOLORWHITE, .interactive = true}, true);
    MVMenu::displayLoadingMark(layer, message);
    return layer;
}

void CustomizeWindow::request(const ItemChange& change, void (*show)(const CustomizeWindow&)) const {
    const auto read = [changed = changed(), read = gatewayOutcome(changed().text, "", "")](const std::string& reply) {
        return read(reply).value_or(changed); // some changes are answered without a word
    };
    Request::act({.action = change.action,
                  .message = change.message,
                  .data = change.data,
                  .name = change.name + num(item->inventid),
                  .cover = cover(tr("MESSAGEPLEASEWAIT")),
                  .owner = overlay,
                  .changes = Store::refreshPossessions,
                  .outcome = read,
                  .done = [window = *this, show] { show(window); },
                  .failed =
                      [window = *this, show](const ActionOutcome& outcome) {
                          MVMenu::showStatusMessage(outcome.text);
                          if (!outcome.reply.empty()) show(window);
                      },
                  .middleConfirms = false});
}
ActionOutcome CustomizeWindow::changed() const { return {tr("INVENTORYITEMCHANGED") + " " + item->name(), true}; }
