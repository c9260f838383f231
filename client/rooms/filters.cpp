#include "client/rooms/internal.h"

// Which rooms are listed.

using namespace RoomListInternal;

namespace {

struct FilterRow {
    std::string_view text;
    RoomListFilterState RoomListFilters::*state;
};
constexpr FilterRow filterRows[] = {{"ROOMLISTFILTERBELTMATCH"_key, &RoomListFilters::MatchesBelt},
                                    {"ROOMLISTFILTEROFFICIALONLY"_key, &RoomListFilters::IsOfficial},
                                    {"ROOMLISTFILTERPASSWORDPROTECTED"_key, &RoomListFilters::PasswordProtected},
                                    {"ROOMLISTTOURNAMENT"_key, &RoomListFilters::IsTournament},
                                    {"ROOMLISTRANKED"_key, &RoomListFilters::IsRanked},
                                    {"ROOMLISTFILTERDUELROOM"_key, &RoomListFilters::DuelMode},
                                    {"ROOMLISTFILTERHASENTRYFEE"_key, &RoomListFilters::HasEntryFee}};

struct Choice {
    std::string_view text;
    RoomListFilterState state;
};
constexpr Choice choices[] = {
    {"SETTINGSENABLED"_key, FILTER_ON}, {"SETTINGSDISABLED"_key, FILTER_OFF}, {"ROOMLISTFILTERANY"_key, FILTER_ANY}};

// Beside the navigation bar, or below its right end.
Point placeBesideNavigation(const UIElementSize& window) {
    const ElementRef& bar = MVMenu::NavigationBar;
    if (SCREEN_RATIO > 2) return {bar->pos.x + bar->size.w + 10, bar->pos.y};
    return {bar->pos.x + bar->size.w - window.w, bar->pos.y + bar->size.h + 10};
}
}

void RoomListInternal::showFilters() {
    constexpr double rowHeight = 46;
    const UIElementSize size(500, std::size(filterRows) * rowHeight + 20);
    const ElementRef overlay = MVMenu::spawnWindowOverlay({.withMouseHandler = true});
    auto window = overlay->addChild({.pos = placeBesideNavigation(size),
                                     .size = size,
                                     .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                     .shapeType = ROUNDED,
                                     .rounded = 4,
                                     .interactive = true});
    FormRows rows(window->addChild({.shift = {15, 10}}), std::size(filterRows), rowHeight);
    for (const FilterRow& row : filterRows) {
        std::vector<DropdownElement> elements;
        for (const Choice& choice : choices)
            elements.push_back({.text = tr(choice.text),
                                .action =
                                    [overlay, member = row.state, state = choice.state] {
                                        RoomList::Filters.*member = state;
                                        FiltersChanged.tell();
                                        overlay->kill();
                                        showFilters(); // for the next one
                                    },
                                .selected = RoomList::Filters.*row.state == choice.state});
        fillWithDropdown(rows.addLabelled(tr(row.text)), std::move(elements));
    }
}
