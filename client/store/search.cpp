#include "client/base/characters.h"
#include "client/store/internal.h"

// Finds what is for sale by its name.

namespace {
constexpr int shortestSearch = 3; // characters
}

std::optional<int> Store::getSearchCategory(int catid) {
    using namespace StoreInternal;
    if (isIn(Categories::Colors, catid)) return -1;
    return isIn(Categories::Hidden, catid) ? std::nullopt : std::optional(catid);
}

std::map<int, std::vector<StoreItem>> Store::getSearchSections(std::string_view searchString, bool isSale) {
    std::map<int, std::vector<StoreItem>> found;
    if (countCharacters(searchString) < shortestSearch) return found;
    const std::string wanted = lowerCase(searchString);
    for (const auto& [id, item] : Items) {
        if (isSale && !item.on_sale) continue;
        const std::string name = lowerCase(item.itemname);
        if (name.find(wanted) == name.npos || name.find("test") != name.npos) continue;
        if (const auto group = getSearchCategory(item.catid)) found[*group].push_back(item);
    }
    return found;
}

static void tellNothingFound(const ElementRef& area, std::string_view searchString) {
    const bool isShort = countCharacters(searchString) < shortestSearch;
    StoreInternal::ShownItem = 0;
    area->kill(true);
    MVMenu::spawnPanel(area)
        ->addChild({.shift = {20, 20}})
        ->addAdaptedText(isShort ? tr("STORESEARCHSTRINGSHORT") : tr("STORESEARCHNOITEMS"));
}

void Store::showSearchResults(const std::string& searchString, bool isSale) {
    const ElementRef view = StoreInternal::beginStoreScreen(), area = view->addChild({});
    MVMenu::OpenAgain = [=] { showSearchResults(searchString, isSale); };
    showSearchBar(searchString);
    const auto show = [=, open = Shared<int>(-1)](const auto& showFound) {
        StoreInternal::StoreGroups found{.category = open, .marksOpen = false};
        found.title = tr("SEARCHRESULTS1") + "'" + searchString + "' " + tr("SEARCHRESULTS2");
        for (auto& [category, items] : getSearchSections(searchString, isSale))
            found.groups.push_back({category, items});
        found.groups.empty() ? tellNothingFound(area, searchString) : showFound(area, found);
    };
    show(StoreInternal::showGroups);
    CatalogueChanged.listen(area, [show] { show(StoreInternal::renewGroups); });
}

void Store::showSearchBar(const std::string& searchString) {
    const auto bar = MVMenu::spawnSearchBar(searchString, tr("STORESEARCHHINT"));
    if (!bar) return;
    bar->field->addEnterAction([](const std::string& text) {
        if (trimmed(text).empty()) return showStoreSection({.section = LastSection});
        showSearchResults(text);
    });
}
