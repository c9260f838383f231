#include "client/base/helpers.h"
#include "client/community/internal.h"
#include "client/data/player.h"
#include "client/data/webpage.h"
#include "engine/sound.h"

// The player's own clan, beside a list of those that are active.

namespace {

using Filters = Shared<ClanListFilters>;

constexpr double clansTitle = 60, clanHeight = 45;

const Shared<double> position = 0.; // of the list: a clan's page leads back to it
void showClanList(const ElementRef& column, const Filters& options = nullptr);

ElementRef addBottomButton(const ElementRef& column, Callback<void()> action) {
    const double h = std::min(50., column->size.h / 6);
    auto button =
        MVMenu::spawnButton(column, Area(column, 15, 20).takeBottom(h), {}, std::move(action), MV_MENU_BUTTON_TRANS);
    button->hoverSound = SoundId::SND_MENU_CLICK;
    return button;
}

// ---- The player's own clan

// Two of those who stand where he does.
std::string clanMates(const PlayerInfo& me) {
    const auto clan = Clans::Data.find(me.clan.id);
    if (clan == Clans::Data.end()) return {};
    std::vector<std::string> names = me.clan.isleader ? clan->second.leaders : clan->second.members;
    std::erase_if(names, [&](const std::string& name) { return lower(name) == lower(me.username); });
    names = table::shuffle(names);
    names.resize(std::min(names.size(), size_t(2)));
    return table::implode(names, " " + tr("GENERALSTRINGAND") + " ");
}

void showNoClan(const ElementRef& column) {
    const auto [above, title, gap, text, below] =
        inRows(Area(column, 15), {3 * REST, 4 * REST, REST, 8 * REST, 8 * REST});
    MVMenu::spawnTitle(column, title, tr("CLANSPLAYERCLANLESS"));
    MVMenu::spawnLabel(column, text, tr("CLANSPLAYERCLANLESSINFOMSG"), {.align = CENTER});
    MVMenu::showTextExternal(addBottomButton(column, [] { openPage(FORUM + "clan_register.php"); }),
                             tr("CLANSCREATENEWCLAN"));
}

void showUserClan(const ElementRef& column) {
    column->kill(true);
    const PlayerInfo& me = MV_MENU_PLAYER_INFO;
    if (!me.clan.id) return showNoClan(column);
    auto [title, card, below] = inRows(Area(column, 10), {REST, 6 * REST, REST});
    title.takeTop(5);
    MVMenu::spawnTitle(column, title, tr("CLANSMYCLAN"));
    auto [logo, texts] = inRows(card, {2 * REST, REST});
    if (logo.h > 60) {
        const double side = std::min({256., std::floor(logo.h), logo.w});
        Clans::showClanLogo(column, centred(logo.takeTop(side), side), me.clan.id);
    }
    const std::string mates = clanMates(me);
    const double line = (texts.h - 20) / 3;
    texts.takeTop(5);
    MVMenu::spawnTitle(column, texts.takeTop(line), me.clan.name, 0.6);
    MVMenu::spawnLabel(column, texts.takeTop(mates.empty() ? 2 * line : line),
                       tr(me.clan.isleader ? "CLANSCLANLEADER"_key : "CLANSCLANMEMBER"_key), {.maxscale = 0.9});
    if (!mates.empty())
        MVMenu::spawnLabel(column, texts.takeTop(line), tr("CLANSTOGETHERWITH") + " " + mates,
                           {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    addBottomButton(column, [id = me.clan.id] { Clans::showClan(id); })->addAdaptedText(tr("CLANSVIEWCLAN"));
}

// ---- What is listed

struct SortField {
    std::string_view name;
    const char* field;
};
constexpr SortField sortFields[] = {{"CLANFILTERSRANK"_key, "rank"},
                                    {"CLANFILTERSCLANNAME"_key, "name"},
                                    {"CLANFILTERSCLANTAG"_key, "tag"},
                                    {"CLANFILTERSCLANID"_key, "id"},
                                    {"CLANFILTERSOFFICIALSTATUS"_key, "is_official"},
                                    {"CLANFILTERSJOINMODE"_key, "join_mode"}};

// Rows of one height in a rounded box: the first has what is chosen at its right end, the second describes it.
class FilterRows {
    static constexpr double height = 50;
    const ElementRef& holder;

    ElementRef addBox(TopBottom gap, TopBottom rounded) {
        const ElementRef row = addRow(holder, height);
        return addPart(row, inRows(Area(row, 10), {gap.top, REST, gap.bottom})[1],
                       {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = rounded});
    }

public:
    explicit FilterRows(const ElementRef& holder) : holder(holder) {}

    ElementRef add(std::string_view label, std::string_view description = {}) {
        const bool isSingle = description.empty();
        const ElementRef box = addBox({3, isSingle ? 3 : 0}, {4, isSingle ? 4 : 0});
        MVMenu::spawnLabel(box, inColumns(box, {15, box->size.w / 2 - 15, REST})[1], label,
                           {.align = LEFTMID, .maxscale = 0.9});
        if (!isSingle)
            addBox({0, 3}, {0, 4})
                ->addChild({.shift = {15, 2}})
                ->addAdaptedText(description, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75});
        return box;
    }
};

void addToggle(const ElementRef& row, bool value, Callback<void(bool)> set) {
    MVMenu::spawnToggle2(row, centred(Area(row, 10).takeRight(30), 30), value, std::move(set));
}
void addChoice(const ElementRef& row, std::vector<DropdownElement> choices) {
    const Area place = Area(row, 10, 5).takeRight(row->size.w / 2 - 10);
    MVMenu::spawnDropdown(
        addPart(row, place, {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4}),
        std::move(choices));
}

// Of the list and of its filters, with the way to the other one.
void addTitle(const ElementRef& bar, std::string_view text, const char* icon, Callback<void()> change) {
    const auto [left, title, button] =
        inColumns(Area(bar, 0, 5).takeTop(clansTitle - 10), {clansTitle, REST, clansTitle});
    MVMenu::spawnTitle(bar, title, text);
    Community::spawnIconButton(bar, Area(button, 5), icon, std::move(change));
}

void showClanListFilters(const ElementRef& column, const Filters& options) {
    column->kill(true);
    const Filters chosen = options ? options : Filters(ClanListFilters());
    const auto search = [column, chosen] {
        *position = 0;
        showClanList(column, chosen);
    };
    const ScrollableList list =
        MVMenu::prepareScrollableList(column, {.firstBarSize = clansTitle, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    addTitle(list.firstBar, tr("CLANSSEARCHFILTERS"), "../textures/menu/general/buttons/filters.tga", search);

    FilterRows rows(list.listingHolder);
    addToggle(rows.add(tr("CLANFILTERSFFAONLY"), tr("CLANFILTERSFFAONLYDESC")), chosen->join_mode,
              [chosen](bool on) { chosen->join_mode = on; });
    addToggle(rows.add(tr("CLANFILTERSOFFICIALONLY"), tr("CLANFILTERSOFFICIALONLYDESC")), chosen->is_official,
              [chosen](bool on) { chosen->is_official = on; });
    std::vector<DropdownElement> fields;
    for (const SortField& sort : sortFields)
        fields.push_back({.text = tr(sort.name),
                          .action = [chosen, &sort] { chosen->sortby = sort.field; },
                          .selected = chosen->sortby == sort.field});
    addChoice(rows.add(tr("SORTBYNAME")), std::move(fields));
    const auto order = [chosen](std::string_view name, bool desc) {
        return DropdownElement{
            .text = tr(name), .action = [chosen, desc] { chosen->desc = desc; }, .selected = chosen->desc == desc};
    };
    addChoice(rows.add(tr("SORTORDERNAME")),
              {order("SORTORDERASCENDING"_key, SORT_ASCENDING), order("SORTORDERDESCENDING"_key, SORT_DESCENDING)});
    MVMenu::scrollRows(list, list.listingHolder->child);
    const ElementRef& bar = list.secondBar;
    const Area place = Area(bar, bar->size.w / 4, 5).takeTop(45);
    MVMenu::spawnButton(bar, place, tr("CLANSSEARCH"), search)->hoverSound = SoundId::SND_MENU_CLICK;
}

// ---- The list

constexpr double legendHeight = clanHeight / 2;
// Rank, name, status and join mode.
std::array<Area, 4> cellsOf(double width, double y, double height) {
    return inColumns({10, y, width - 12, height}, {55, 0.6 * REST, 0.2 * REST, 0.2 * REST});
}

void addLegend(const ElementRef& bar, double width) {
    const auto [rank, name, status, join] = cellsOf(width, clansTitle, legendHeight);
    const auto add = [&](const Rect& cell, std::string_view text) {
        MVMenu::spawnLabel(bar, cell, text, {.font = FONTS::LMEDIUM, .maxscale = 0.65});
    };
    add(rank, tr("CLANSLEGENDRANK"));
    add(name, tr("CLANSLEGENDTAGNAME"));
    add(status, tr("CLANSLEGENDSTATUS"));
    add(join, tr("CLANSLEGENDJOINMODE"));
}

void showRow(const ElementRef& row, const Clan& clan) {
    const auto [rank, name, status, join] = cellsOf(row->size.w, 0, clanHeight);
    const auto [left, middle, right] = inColumns(name, {REST, 20, REST});
    row->about = num(clan.id);
    const auto add = [&](const Rect& cell, std::string_view text, int align = CENTERMID) {
        MVMenu::spawnLabel(row, cell, text, {.align = align, .maxscale = 0.8});
    };
    add(rank, clan.rank ? num(clan.rank) : "-");
    add(left, clan.tag, RIGHTMID);
    add(middle, "|");
    add(right, clan.name, LEFTMID);
    add(status, tr(clan.is_official ? "CLANSTATEOFFICIAL"_key : "CLANSTATEUNOFFICIAL"_key));
    add(join, tr(clan.join_mode == CLAN_JOINMODE_FREEFORALL ? "CLANSTATEFREEFORALL"_key : "CLANSTATEINVITEONLY"_key));
    row->addMouseUpHandler([id = clan.id] { Clans::showClan(id); });
}

void showClanList(const ElementRef& column, const Filters& options) {
    column->kill(true);
    if (options) Clans::SearchFilters = options;
    const auto clans = Clans::populateClanList(Clans::SearchFilters ? *Clans::SearchFilters : ClanListFilters());
    const ScrollableList list =
        MVMenu::showList(column, {.emptyText = tr("CLANSLISTEMPTYMSG"),
                                  .count = clans.size(),
                                  .rowHeight = clanHeight,
                                  .fill = [clans](const ElementRef& row, size_t i) { showRow(row, clans[i]); },
                                  .firstBarSize = clansTitle + legendHeight,
                                  .secondBarSize = clanHeight,
                                  .position = position});
    const ElementRef& bar = list.firstBar;
    addTitle(bar, tr("CLANSCLANLIST"), "../textures/menu/general/buttons/filtersoutline.tga",
             [column, options] { showClanListFilters(column, options); });
    addLegend(bar, list.listingHolder->size.w);
    Clans::DataChanged.listen(column->addChild({}), [column, options] { showClanList(column, options); });
}
}

void Clans::showMain(const std::string& clantag) {
    if (!MVMenu::isAlive(MVMenu::CurrentSection)) MVMenu::CreateCurrentSectionView();
    const ElementRef section = MVMenu::CurrentSection;
    section->kill(true);
    if (!isReady()) return awaitClans(section, tr("CLANSUPDATINGWAIT"), isReady, [clantag] { showMain(clantag); });
    if (const Clan* clan = clantag.empty() ? nullptr : findClan(clantag)) return showClan(clan->id);
    const auto [mine, list] = MVMenu::addPanels(section, {0.3 * REST, 0.7 * REST});
    showUserClan(mine);
    for (Change* change : {&ProfileChanged, &DataChanged}) change->listen(mine, [mine = mine] { showUserClan(mine); });
    showClanList(list);
}
