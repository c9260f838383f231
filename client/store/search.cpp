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

void Store::showSearchResults(const std::map<int, std::vector<StoreItem>>& searchResults,
                              const std::string& searchString) {
    MVMenu::clearNavSection();
    const ElementRef& viewElement = MVMenu::CurrentSection;
    MVMenu::showNavigationBar(getNavigation(), {.customNav = true, .customNavHighlight = true});
    showSearchBar(searchString);
    if (searchResults.empty()) {
        auto panel = MVMenu::spawnPanel(viewElement);
        const bool isShort = countCharacters(searchString) < shortestSearch;
        panel->addChild({.shift = {20, 20}})
            ->addAdaptedText(isShort ? tr("STORESEARCHSTRINGSHORT") : tr("STORESEARCHNOITEMS"));
        return;
    }

    const auto columns = StoreInternal::addColumns(viewElement);
    const auto groups = std::make_shared<std::vector<std::pair<int, std::vector<StoreItem>>>>(searchResults.begin(),
                                                                                              searchResults.end());
    const auto showGroup = [items = columns.items, groups, searchString](size_t place) {
        const auto& [category, found] = (*groups)[place];
        showSectionItems(items, category, searchString, found);
    };
    std::vector<std::string> names;
    for (const auto& [category, found] : *groups) names.push_back(getCategoryInfo(category).name);
    showGroup(0);
    StoreInternal::listCategories(columns.categories,
                                  {.title = tr("SEARCHRESULTS1") + "'" + searchString + "' " + tr("SEARCHRESULTS2"),
                                   .names = names,
                                   .open = showGroup});
}

void Store::showSearchBar(const std::string& searchString) {
    const auto bar = MVMenu::spawnSearchBar(searchString, tr("STORESEARCHHINT"));
    if (!bar) return;
    bar->field->addEnterAction([](const std::string& text) {
        if (text.find_first_not_of(" \t\r\n\v\f") == text.npos) return showStoreSection({.section = LastSection});
        showSearchResults(getSearchSections(text), text);
    });
}
