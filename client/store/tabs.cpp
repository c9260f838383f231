#include "client/base/helpers.h"
#include "client/store/internal.h"
#include "client/tools/tools.h"
#include "engine/console.h"

// All that the store knows of its tabs. A new one is an entry here; its texts and its tile's pictures come beside it.

using namespace StoreInternal;

namespace {
void openFlameForge() {
    close_menu();
    if (!Flames::isOpen()) runCmd("ls system/flames"); // which would close an open one
}

constexpr StoreTab all[] = {{.id = Tabs::Colors,
                             .name = "STORECOLORS"_key,
                             .title = "STORECOLORSNAME"_key,
                             .description = "STORECOLORSDESC"_key,
                             .picture = "colors",
                             .categories = Categories::Colors},
                            {.id = Tabs::Advanced,
                             .name = "STOREADVANCED"_key,
                             .title = "STOREADVANCEDNAME"_key,
                             .description = "STOREADVANCEDDESC"_key,
                             .picture = "advanced2",
                             .categories = Categories::Advanced},
                            {.id = Tabs::FlameForge,
                             .name = "STOREFLAMEFORGE"_key,
                             .title = "STOREFLAMEFORGENAME"_key,
                             .description = "STOREFLAMEFORGEDESC"_key,
                             .picture = "flameforge",
                             .smudge = 3,
                             .open = openFlameForge},
                            {.id = Tabs::Account,
                             .name = "STOREACCOUNT"_key,
                             .title = "STOREACCOUNT"_key,
                             .description = "STOREACCOUNTDESC"_key,
                             .picture = "account",
                             .smudge = 4,
                             .categories = Categories::Account}};
}
const std::span<const StoreTab> StoreInternal::tabs = all;

StoreCategoryDisplayInfo Store::GetStoreSection(int sectionid) {
    const auto tab = std::ranges::find(tabs, sectionid, &StoreTab::id);
    if (tab == tabs.end()) return {tr("UNDEF"), {}};
    return {tr(tab->title), {tab->categories.begin(), tab->categories.end()}};
}

std::optional<int> Store::getItemMainSection(int category) {
    for (const StoreTab& tab : tabs)
        if (isIn(tab.categories, category)) return tab.id;
    return {};
}
