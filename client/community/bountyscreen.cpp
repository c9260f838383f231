#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/community/internal.h"
#include "client/data/player.h"
#include "client/data/request.h"
#include "client/rooms/rooms.h"
#include "engine/console.h"
#include "engine/network.h"

// The latest bounties, the player's own part in them, and a form for a new one.

namespace {

// ---- What the player has to do with them

// Gives the place of its value.
ElementRef addStat(const ElementRef& view, const Area& place, const char* icon, std::string_view caption) {
    auto panel = addPart(view, place, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const double h = place.h, side = std::min({128., h / 2 - 10, place.w - 20});
    const auto [picture, name, value] = inRows({panel, 10}, {h / 2 + 5, h / 6 - 5, h / 3 - 5});
    addPart(panel, centred(Area(panel, 0, 10).takeTop(side), side), {.bgImage = icon});
    MVMenu::spawnLabel(panel, name, caption, {.maxscale = 0.9});
    return addPart(panel, value);
}

void showMainView(const ElementRef& view, const PlayerBountyInfo& info, const std::string& refusal = {}) {
    usage_event("bounties");
    const auto [above, title, stats, below] = inRows({view, 10}, {5, 40, REST, 10});
    const auto [own, placed] = inColumns(stats, {REST, REST}, 10);
    MVMenu::spawnTitle(view, title, tr("BOUNTYYOURSTATISTICS"));
    if (!info.claimed) return MVMenu::spawnLabel(view, stats, refusal.empty() ? tr("ERRORTRYAGAIN") : refusal), void();
    addStat(view, own, "../textures/menu/general/quests/bountiesuser.tga", tr("BOUNTYCLAIMEDBOUNTIES"))
        ->addAdaptedText(num(*info.claimed), {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.8)});
    addStat(view, placed, "../textures/menu/general/quests/bountiesstats.tga", tr("BOUNTYUSERBOUNTIES"))
        ->addAdaptedText(tr("WORDTOTAL") + ": " + num(info.userTotal) + "\n" + tr("WORDCLAIMED") + ": " +
                             num(info.userClaimed),
                         {.maxscale = 0.9});
}

void requestStats(const ElementRef& area, const ElementRef& view) {
    Request::send(
        {.call = [name =
                      MV_MENU_PLAYER_INFO.username] { download_server_info("bountystats" + param("username", name)); },
         .name = "mvMenuBountyUserinfo",
         .during = MVMenu::displayLoadingMark(view, tr("BOUNTYREFRESHINGSTATS")),
         .success = [view](const std::string& reply) { showMainView(view, Bounty::ParseUserStats(reply)); },
         .refused = [view](const std::string& why) { showMainView(view, {}, why); },
         .failure =
             [area] {
                 area->kill(true);
                 area->addChild({.shift = {20, 20}})->addAdaptedText(tr("ACCOUNTINFOERROR"));
             }});
}

// ---- The latest

constexpr double rowHeight = 35;
Change ListChanged;

// Of two or three rows of the list.
using Fill = Callback<void(const ElementRef& row)>;

void addReward(const ElementRef& row, const PlayerBounty& bounty) {
    constexpr double icon = 22;
    const auto [target, price] = inColumns(Area(row, 10), {REST, 100}, icon + 10);
    auto label =
        MVMenu::spawnLabel(row, price, numberFormat(bounty.reward) + " QC", {.align = RIGHTMID, .maxscale = 0.9});
    const Area beforeText = Area(row, 15 + MVMenu::getTextSize(*label).w).takeRight(icon);
    addPart(row, centred(beforeText, icon), {.bgImage = "../textures/store/morvacredit_tiny.tga"});
    MVMenu::spawnLabel(row, target, tr(bounty.decap ? "WORDDECAPV"_key : "WORDBEAT"_key) + " " + bounty.player,
                       {.align = LEFTMID, .maxscale = 0.9});
}
void addWhereabouts(const ElementRef& row, const PlayerBounty& bounty) {
    Area rest(row, 12, 0);
    Community::addOnlineMark(row, rest.takeStart(12, 6), bounty.room.empty() ? UICOLORRED : UICOLORGREEN);
    MVMenu::spawnLabel(row, rest, bounty.room.empty() ? tr("BOUNTYOFFLINE") : tr("BOUNTYONLINEIN") + " " + bounty.room,
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75});
}
void addClaim(const ElementRef& row, const PlayerBounty& bounty) {
    MVMenu::spawnLabel(row, inColumns(row, {12, REST, 10})[1],
                       tr("BOUNTYCLAIMEDBY") + " " + bounty.claimedby + " " + tr("BOUNTYCLAIMEDBYIN") + " " +
                           MVMenu::getTime(bounty.claimed, 1),
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75});
}
void addJoinButton(const ElementRef& row, const PlayerBounty& bounty) {
    Community::spawnJoinButton(row, inRows(Area(row, 10), {2, REST, 4})[1], bounty.room);
}

void showBountyList(const ElementRef& view, const Shared<double>& position) {
    view->kill(true);
    std::vector<std::pair<Fill, bool>> rows; // and whether a new bounty begins
    for (const PlayerBounty& bounty : Bounty::sorted()) {
        const auto add = [&](auto fill, bool isFirst = false) {
            rows.emplace_back(
                [bounty, fill](const ElementRef& row) {
                    row->about = bounty.player;
                    fill(row, bounty);
                },
                isFirst);
        };
        add(addReward, true);
        add(bounty.claimedby.empty() ? addWhereabouts : addClaim);
        if (bounty.claimedby.empty() && !bounty.room.empty()) add(addJoinButton);
    }
    const auto fill = [rows](const ElementRef& row, size_t place) {
        if (rows[place].second && place)
            addPart(row, Area(row, 10).takeTop(1), {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR});
        rows[place].first(row);
    };
    MVMenu::showList(view, {.title = tr("BOUNTYLATEST"),
                            .emptyText = tr("BOUNTYLISTEMPTY"),
                            .count = rows.size(),
                            .rowHeight = rowHeight,
                            .fill = fill,
                            .clickable = false,
                            .smudge = 2,
                            .position = position});
}

// ---- A new one

// Beside the form, which stays.
void readListAnew() {
    const auto read = [](const std::string& reply) {
        Bounty::DataList.clear();
        Bounty::ParseBountyData(reply);
        ListChanged.tell();
    };
    Request::send({.call = [] { download_server_info("bounties"); },
                   .name = "mvMenuBountyNetworkFetch",
                   .success = read,
                   .failure = [] {}});
}

struct BountyForm {
    Shared<std::string> player, amount, text, claimtext;
};

void showResult(std::string_view text, Callback<void()> closed) {
    const MenuWindow window = MVMenu::spawnWindow({std::min(WIN_W * 0.8, 600.), 220}, {}, false);
    const ElementRef& view = window.view;
    MVMenu::spawnLabel(view, Area(view, 20, 15).takeTop(130), text);
    const Area button = Area(view, view->size.w / 4, 15).takeBottom(45);
    MVMenu::spawnButton(view, button, tr("BUTTONOK"), [overlay = window.overlay, closed] {
        overlay->kill();
        closed();
    });
}

void place(const BountyOrder& order) {
    const MenuWindow window = MVMenu::spawnWindow({std::min(WIN_W * 0.8, 500.), 120}, {}, false);
    const auto showState = [view = window.view](std::string_view text) {
        view->kill(true);
        MVMenu::displayLoadingMarkSmall(view, text);
    };
    showState(tr("REQUESTFINISHINGACTIVE"));
    const auto changes = [](const ActionOutcome& outcome) {
        PlayerInfo::refreshBalances();
        Bounty::LastUpdate.reset();
        if (outcome.reply.empty()) readListAnew(); // the player is told to look
    };
    const std::string amount = num(order.amount),
                      placed = tr("BOUNTYSUCCESS1") + " " + order.player + " " + tr("BOUNTYSUCCESS2") + " " + amount +
                               " " + tr("WORDMORVACREDITS") + "!",
                      refused = tr("BOUNTYERROR1", {amount, tr("BOUNTYERROR2"), order.player});
    const auto showList = [] {
        if (MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::BOUNTIES) Bounty::prepare(true);
    };
    Request::act({.action = Bounty::BOUNTY_ADD_ACTION,
                  .message = order.question(),
                  .data = order.data(),
                  .name = "mvMenuBountyAddRequest" + order.player,
                  .cover = window.overlay,
                  .changes = changes,
                  .outcome = gatewayOutcome(placed, refused, ":\n"),
                  .done = [placed, showList] { showResult(placed, showList); },
                  .failed = [](const ActionOutcome& outcome) { showResult(outcome.text, {}); },
                  .confirmed = [showState] { showState(tr("NETWORKLOADING")); },
                  .middleConfirms = false});
}

void submit(const BountyForm& form) {
    const BountyOrder order(*form.player, *form.amount, *form.text, *form.claimtext);
    if (order.player.empty()) return MVMenu::showStatusMessage(tr("BOUNTYERRORNOUSER"));
    if (order.amount < Bounty::least) return MVMenu::showStatusMessage(tr("BOUNTYERRORAMOUNT"));
    place(order);
}

// Shows no more than what is sent.
void keepClean(const ElementRef& field) {
    field->addInputCallback([field = field.get()] {
        std::string& text = *field->textfieldstr;
        const int before = countCharacters(text);
        text = Bounty::cleanText(text);
        field->textfieldindex = std::max(0, field->textfieldindex - before + countCharacters(text));
    });
}

void displayBountyAdd(const ElementRef& view) {
    const BountyForm form;
    FormRows rows(view->addChild({.shift = {10, 5}}), 4);
    rows.addTitle(tr("BOUNTYADDBOUNTYTITLE"));
    const auto [left, right] = rows.addHalves();
    const ElementRef above = rows.add(), below = rows.add();
    auto [textPlace, button] = inColumns(above, {0.7 * above->size.w, REST}, 10);
    button.h += below->parent->shift.y - above->parent->shift.y; // beside both
    const auto addText = [&](const ElementRef& row, const Shared<std::string>& text, std::string_view hint) {
        auto field = MVMenu::spawnTextField2(row, textPlace, text, hint, {.textScale = 0.8});
        keepClean(field);
        return field;
    };
    const ElementRef fields[] = {
        fillWithField(left, form.player, tr("BOUNTYADDUSERNAME"), {.textScale = 0.8}),
        fillWithField(right, form.amount, tr("BOUNTYADDAMOUNT"),
                      {.textScale = 0.8, .isNumeric = true, .allowNegative = false, .maxLength = 9}),
        addText(above, form.text, tr("BOUNTYADDTEXT")), addText(below, form.claimtext, tr("BOUNTYADDCLAIMTEXT"))};
    for (size_t i = 0; i + 1 < std::size(fields); ++i) fields[i]->addTabSwitch(fields[i + 1]);
    MVMenu::spawnButton(above, button, tr("BOUNTYADDBOUNTY"), [form] { submit(form); });
}

// ---- The screen

ElementRef beginScreen() {
    return MVMenu::beginSideScreen(SideScreen::BOUNTIES,
                                   {{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen}});
}

void showBounties(const ElementRef& section) {
    section->kill(true);
    MVMenu::OpenAgain = [] { showBounties(beginScreen()); }; // whatever the list's age is: the form mustn't wait
    const auto [area, list] = MVMenu::addPanels(section, {0.6 * REST, 0.4 * REST});
    const auto [stats, form] = inRows(area, {REST, std::min(0.4 * area->size.h, 200.)});
    MVMenu::addBottomBloodSmudge(area, 1);
    const ElementRef view = addPart(area, stats);
    displayBountyAdd(addPart(area, form));
    requestStats(area, view);
    const Shared<double> position = 0.;
    showBountyList(list, position);
    const auto show = [list = list, position] { showBountyList(list, position); };
    ListChanged.listen(list, show);
    listen(list, "roomlist_update", [show] {
        Bounty::findRooms();
        show();
    });
}

bool isStale() {
    return Bounty::DataList.empty() || !Bounty::LastUpdate ||
           *Bounty::LastUpdate + Bounty::StalePeriod < UIElement::clock;
}
}

void Bounty::prepare(bool reload) {
    const ElementRef section = beginScreen();
    RoomList::RefreshIfNeeded();
    if (!reload && !isStale()) return showBounties(section);
    DataList.clear();
    const ElementRef panel = MVMenu::spawnPanel(section);
    MVMenu::displayLoadingMark(panel, tr("BOUNTYUPDATINGLIST"));
    Request::send({.call = [] { download_server_info("bounties"); },
                   .name = "mvMenuBountyNetworkFetch",
                   .during = panel,
                   .success =
                       [section](const std::string& reply) {
                           ParseBountyData(reply);
                           showBounties(section);
                       },
                   .failure =
                       [](const std::string& error) {
                           MVMenu::showStatusMessage(tr("ERRORTRYAGAIN") + "\n" + error);
                           MVMenu::leaveSideScreen();
                       }});
}
