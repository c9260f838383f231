#include "client/base/helpers.h"
#include "client/market/internal.h"

// Searching by name, with suggestions over the field.

namespace {
bool isPointedAt(const UIElement& e) {
    return MOUSE_X >= e.pos.x && MOUSE_X <= e.pos.x + e.size.w && MOUSE_Y >= e.pos.y && MOUSE_Y <= e.pos.y + e.size.h;
}
}

void Market::suggestWhileTyping(const ElementRef& field, Suggest suggest, double maxHeight) {
    const ElementRef frame = field->parent;
    const auto list = std::make_shared<DropdownRef>();
    const auto close = [list] {
        if (const DropdownRef open = std::exchange(*list, nullptr)) open->kill();
    };
    const auto open = [=, field = field.get()] {
        close();
        std::vector<DropdownElement> suggestions = suggest(*field->textfieldstr);
        if (suggestions.empty()) return;
        *list = MVMenu::spawnDropdown(frame, std::move(suggestions),
                                      {.elementHeight = 0.8 * frame->size.h,
                                       .maxHeight = maxHeight,
                                       .selectedItem = -1,
                                       .listTextSettings = {.scale = 0.65},
                                       .keepFocus = true,
                                       .forceDisplayAbove = true});
        (*list)->selectedElement->hide(true);
        (*list)->open();
    };
    field->addInputCallback(open);
    // They stay as long as the field has the cursor, or they are pressed, which takes it from the field.
    frame->addChild({})->addCustomDisplay([=, field = field.get(), hadCursor = false]() mutable {
        const bool isBack = !std::exchange(hadCursor, field->keyboard) && field->keyboard;
        if (isBack && !*list && !field->textfieldstr->empty()) return open();
        if (*list && !field->keyboard && !isPointedAt(*(*list)->layer->child.front())) close();
    });
}

void Market::showSearchBar(const std::string& hint, const std::optional<MarketFilters>& searchOptions) {
    const auto bar = MVMenu::spawnSearchBar({}, hint.empty() ? tr("STORESEARCHHINT") : hint);
    if (!bar) return;
    const auto search = [searchOptions](const std::string& text, bool distinct) {
        MarketFilters filters = searchOptions.value_or(MarketFilters{.distinct = distinct});
        filters.search = text;
        showSearchOffers(filters);
    };
    const auto suggest = [search](const std::string& text) {
        const auto [categories, items] = searchItemsAndCategories(text);
        std::vector<std::string> names;
        for (const auto& [id, name] : categories) names.push_back(name);
        std::vector<DropdownElement> suggestions;
        for (const std::string& name : table::qsort(names, {{std::identity()}}))
            suggestions.push_back(
                {.text = tr("MARKETITEMCATEGORY") + ": " + name, .action = [search, name] { search(name, true); }});
        for (const StoreItem& item : table::qsort(items, {{&StoreItem::itemname}}))
            suggestions.push_back({.text = item.itemname, .action = [id = item.itemid] { showItemPage(id); }});
        return suggestions;
    };
    suggestWhileTyping(bar->field, suggest, WIN_H / 2);
    bar->field->addEnterAction([search](const std::string& text) {
        const auto [categories, items] = searchItemsAndCategories(text);
        search(text, !categories.empty() || items.size() > 1);
    });
}
