#include "client/base/helpers.h"
#include "client/community/internal.h"
#include "client/rooms/rooms.h"
#include "client/ui/finger.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/text.h"

// Friends and where they play, beside those who are ignored.

namespace {

constexpr double barHeight = 50;
double friendHeight() { return fingerRow(40); }

void getOnline(const ElementRef& view);
void showFriends(const ElementRef& view, double offset = 0);

// Both the key and the button beside it take the name. Gives the button.
ElementRef addNameField(const ElementRef& bar, double buttonWidth, std::string_view hint, std::string_view refusal,
                        Callback<void(const std::string& name)> take) {
    const auto [field, button] = inColumns(Area(bar, 10, 5), {REST, buttonWidth}, 5);
    const Shared<std::string> name;
    const auto submit = [name, take, refusal = std::string(refusal)] {
        name->empty() ? MVMenu::showStatusMessage(refusal) : take(std::string(*name));
    };
    MVMenu::spawnTextField2(bar, field, name, hint, {.textScale = 0.8, .customRegex = Friends::nameCharacters})
        ->addEnterAction(submit);
    return MVMenu::spawnButton(bar, button, {}, submit, MV_MENU_BUTTON_TRANS);
}

void addIconButton(const ElementRef& row, double x, const char* icon, Callback<void()> action) {
    const double side = friendHeight() - 8;
    Community::spawnIconButton(row, {x, 4, side, side}, icon, std::move(action));
}

// ---- Friends

// "[abc]ann", who is shown because the clan is a friend.
bool isOfClan(const std::string& name) {
    const size_t bracket = name.find_first_of(")]}");
    return bracket != name.npos && bracket + 1 < name.size();
}

// Name, room and the button that leads there.
std::array<Area, 3> cellsOf(double width, double y = 0) {
    return inColumns({34, y, width - 39 - friendHeight(), friendHeight()},
                     {width / 3 - 34, REST, std::min(150., width / 4)}, 10);
}

void showFriend(const ElementRef& row, const FriendInfo& known, Callback<void()> remove) {
    auto [name, room, join] = cellsOf(row->size.w);
    Community::addOnlineMark(row, Area(row, 12).takeLeft(12),
                             known.online ? UICOLORGREEN : MV_MENU_DEFAULT_INACTIVE_COLOR);
    MVMenu::spawnLabel(row, name, known.username, {.align = LEFTMID, .maxscale = 0.8});
    if (isOfClan(known.username))
        join.w += friendHeight();
    else
        addIconButton(row, row->size.w - friendHeight(), MV_MENU_BUTTON_CROSSWHITE, std::move(remove));
    if (!known.online) return;
    MVMenu::spawnLabel(row, room, known.room, {.align = LEFTMID, .maxscale = 0.8});
    Community::spawnJoinButton(row, Area(join, 0, 4), known.room);
}

// A new list of the rooms is there for who has waited a little.
void addRefreshButton(const ElementRef& bar, Area place, const ElementRef& view) {
    const double w = std::min(shownWidth(tr("WORDREFRESHACTION"), FONTS::MEDIUM) + 70, bar->size.w / 2 - 20);
    auto button = MVMenu::spawnButton(
        bar, place.takeRight(w), {}, [view] { getOnline(view); }, MV_MENU_BUTTON_TRANS);
    button->inactiveColor = Color{0, 0, 0, 0};
    Tint color(1, 1, 1, 0.4);
    button->uiColor = color.share();
    MVMenu::showTextWithImage(button, tr("WORDREFRESHACTION"), FONTS::MEDIUM, 26,
                              "../textures/menu/general/buttons/reload.tga", {.useUiColor = true, .maxTextScale = 0.9});
    button->deactivate(true);
    inEachFrame(bar, [button, color, until = UIElement::clock + RoomList::RefreshPeriod]() mutable {
        if (button->isActive() || UIElement::clock <= until) return;
        button->activate(true);
        color->a = 1;
    });
}

void addTopBar(const ElementRef& bar, const ElementRef& view, bool hasRows) {
    const auto [title, refresh] = inColumns(Area(bar, 10, 4).takeTop(friendHeight() - 4), {REST, REST});
    MVMenu::spawnTitle(bar, title, tr("FRIENDSLISTTITLE"), 0.55, LEFTMID);
    addRefreshButton(bar, refresh, view);
    if (!hasRows) return;
    const auto [name, room, join] = cellsOf(bar->size.w - 20, friendHeight());
    const AdaptedTextOptions small{.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7};
    MVMenu::spawnLabel(bar, name, tr("FRIENDSLISTLEGENDPLAYER"), small);
    MVMenu::spawnLabel(bar, room, tr("FRIENDSLISTLEGENDROOM"), small);
}

void showNobody(const ElementRef& view) {
    const auto [upper, lower] = inRows({view, 20}, {REST, REST});
    MVMenu::spawnTitle(view, upper, tr("FRIENDSLISTEMPTY") + " :(", 0.6, CENTERBOT);
    MVMenu::spawnLabel(view, Area(lower, 0, 10), tr("FRIENDSLISTEMPTYINFO"), {.align = CENTER, .maxscale = 0.9});
}

void showFriends(const ElementRef& view, double offset) {
    view->kill(true);
    auto friends = Friends::FriendsList;
    friends.insert(friends.end(), Friends::ClanFriends.begin(), Friends::ClanFriends.end());
    friends = table::qsort(friends, {{&FriendInfo::username}, {&FriendInfo::online, SORT_DESCENDING}});

    const ScrollableList list =
        MVMenu::prepareScrollableList(view, {.firstBarSize = 2 * friendHeight(), .secondBarSize = barHeight});
    const ElementRef& holder = list.listingHolder;
    MVMenu::addBottomBloodSmudge(list.secondBar, 1);
    addTopBar(list.firstBar, view, !friends.empty());
    addNameField(list.secondBar, std::min(220., view->size.w / 3), tr("FRIENDSLISTSEARCHDEFAULT"),
                 tr("FRIENDSADDERRORNAMEINVALID"), [](const std::string& name) { Friends::addFriend(name); })
        ->addChild({.shift = {10, 3}})
        ->addAdaptedText(tr("QUEUELISTDROPDOWNADDFRIEND"), {.maxscale = 0.9});
    if (friends.empty()) return showNobody(list.listingView);

    const auto remove = [view, holder](const std::string& name) {
        Friends::removeFriend(name);
        showFriends(view, MVMenu::scrolledBy(holder));
    };
    const RowsOnDemand rows{friends.size(), friendHeight(), [holder, friends, remove](size_t place) {
                                const FriendInfo& known = friends[place];
                                auto row = addRow(holder, friendHeight(), place);
                                showFriend(row, known, [remove, name = known.username] { remove(name); });
                                return row;
                            }};
    MVMenu::scrollRows(list, rows);
    MVMenu::scrollBy(holder, offset);
}

void getOnline(const ElementRef& view) {
    view->kill(true);
    const auto show = [view] {
        Friends::updateStates();
        showFriends(view);
    };
    if (!RoomList::RefreshIfNeeded()) return show();
    const Shared<bool> isThere = false;
    MVMenu::awaitData(
        view,
        {.isThere = [isThere] { return *isThere; }, .show = show, .askAgain = [] { RoomList::RefreshIfNeeded(); }});
    listen(view->addChild({}), "roomlist_update", [isThere] { *isThere = true; });
}

// ---- Those who are ignored

Change ignoredChanged; // the window that changes it outlives the list

void showIgnored(const ElementRef& row, const IgnoreListEntry& entry, const Callback<void()>& changed) {
    const auto types = Friends::getIgnoreTypes();
    const double slot = std::min(friendHeight(), row->size.w / 2 / double(types.size() + 1)), icon = slot * 0.7;
    Area rest = row;
    addIconButton(row, rest.takeRight(slot).x, "../textures/menu/general/buttons/edit.tga",
                  [name = entry.name, changed] { Friends::manageIgnoreList(name, changed); });
    for (const Friends::IgnoreListMode& type : types) {
        if (!(entry.mode & type.mode)) continue;
        auto sign = addPart(row, centred(rest.takeRight(slot), icon), {.bgImage = type.icon, .interactive = true});
        MVMenu::displayPopup(sign, tr(type.hint), {.side = POPUP_LEFT});
    }
    MVMenu::spawnLabel(row, inColumns(rest, {12, REST, 5})[1], entry.name, {.align = LEFTMID, .maxscale = 0.8});
}

void showIgnoreList(const ElementRef& view, const Shared<double>& position) {
    view->kill(true);
    const Callback<void()> changed = [] { ignoredChanged.tell(); };
    const std::vector<IgnoreListEntry> ignored = Friends::getIgnoreList();
    const ScrollableList list = MVMenu::showList(
        view,
        {.title = tr("IGNORELISTTITLE"),
         .count = ignored.size(),
         .rowHeight = friendHeight(),
         .fill = [ignored, changed](const ElementRef& row, size_t place) { showIgnored(row, ignored[place], changed); },
         .clickable = false,
         .firstBarSize = barHeight,
         .smudge = 2,
         .position = position});
    addNameField(list.secondBar, barHeight - 10, tr("IGNORELISTINPUTHINT"), tr("IGNORELISTADDERRORNAMEINVALID"),
                 [changed](const std::string& name) { Friends::manageIgnoreList(name, changed); })
        ->addChild({.shift = {8, 8}, .bgImage = "../textures/menu/general/buttons/addsign.tga"});
}
}

std::string Friends::nameCharacters(std::string_view input) {
    std::string name(input);
    std::erase_if(name, [](char c) { return !isLetterOrDigit(c) && c != '_' && c != '-'; });
    return name;
}

void Friends::showMain() {
    usage_event("friendslist");
    const ElementRef section = MVMenu::beginSideScreen(
        SideScreen::FRIENDS, {{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen}});
    const auto [friends, ignored] = MVMenu::addPanels(section, {0.7 * REST, 0.3 * REST});
    getOnline(friends);
    const auto show = [ignored = ignored, position = Shared<double>(0.)] { showIgnoreList(ignored, position); };
    ignoredChanged.listen(ignored, show);
    show();
}
