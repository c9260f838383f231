#include "client/base/lines.h"
#include "client/community/community.h"
#include "client/menu/window.h"
#include "client/rooms/internal.h"
#include "client/touch/touch.h"
#include "client/ui/finger.h"
#include "engine/clock.h"
#include "engine/game.h"
#include "engine/globals.h"

// What can be done with a player of the room: by everybody, and by those who keep order in it.

using namespace QueueListInternal;

namespace {

void tellServer(const std::string& command) { runCmd(command, true); }

// ---- Rows

// What the rows of one card are added to.
struct Controls {
    ElementRef box;
    Area& rest;
    std::string name;
    double rowHeight;

    void addLine() { addPart(box, {rest.takeTop(5), 10, 2}, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR}); }
    ElementRef addRow(std::string_view text) {
        auto row = addPart(box, rest.takeTop(rowHeight),
                           {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                            .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                            .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                            .interactive = true});
        row->addChild({.shift = {15, 5}})
            ->addAdaptedText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = rowHeight / 40});
        return row;
    }
    void add(bool isOffered, std::string_view text, Callback<void()> action) {
        if (!isOffered) return;
        addRow(tr(text))->addMouseUpHandler([action] {
            action();
            DestroyPopup();
        });
    }
    // A command of the room's server, followed by the name.
    void addCommand(bool isOffered, std::string_view text, const char* command) {
        add(isOffered, text, [command = command + (" " + name)] { tellServer(command); });
    }
};

void addPlayerActions(Controls& rows) {
    const std::string& name = rows.name;
    const bool isFriend = Friends::isFriend(name);
    rows.add(!Friends::isIgnored(name, IGNORE_MODE::CHAT), "QUEUELISTDROPDOWNWHISPER"_key, [name] {
        MVHud::awaitWhisper(name);
        runCmd("whisper " + name);
    });
    rows.add(!isFriend, "QUEUELISTDROPDOWNADDFRIEND"_key, [name] { Friends::addFriend(name); });
    rows.add(isFriend, "QUEUELISTDROPDOWNREMOVEFRIEND"_key, [name] { Friends::removeFriend(name); });
    rows.add(true, "QUEUELISTIGNORESETTINGS"_key, [name] { Friends::manageIgnoreList(name); });
    rows.add(true, "QUEUELISTDROPDOWNREPORT"_key, [name] { QueueList::report(name); });
}

// ---- The place in the queue

// A choice that stands for all; what is listed are the others.
void addChoices(const ElementRef& holder, std::string_view caption, std::vector<DropdownElement> choices) {
    choices.insert(choices.begin(), {.text = tr(caption), .hidden = true, .selected = true});
    MVMenu::spawnDropdown(holder, std::move(choices),
                          {.textSettings = {.scale = holder->size.h / 50}, .listTextSettings = {.scale = 0.6}});
}

void showNudgeToPosition(const std::string& name, const ElementRef& row, int id) {
    row->kill(true);
    auto holder = row->addChild({.shift = {10, 2}, .shapeType = ROUNDED, .rounded = 3});
    const auto [number, button] = inColumns(holder, {REST, 100});
    const Shared<std::string> place = num(id - 1);
    const auto nudge = [name, place] { tellServer("nudge " + name + " " + *place); };
    auto field = MVMenu::spawnTextField2(holder, number, place, tr("QUEUELISTDROPDOWNNUDGECHOOSE"),
                                         {.fontId = FONTS::SMALL, .isNumeric = true, .keepFocusOnHide = true});
    field->addEnterAction(nudge);
    MVMenu::spawnButton(holder, button, tr("QUEUELISTDROPDOWNNUDGE"), [nudge] {
        nudge();
        DestroyPopup();
    });
    field->btnDown(1, 0, 0);
}

void showNudge(const std::string& name, const ElementRef& pressed, int id) {
    auto row = pressed->parent->addChild({.pos = pressed->shift, .size = pressed->size});
    pressed->kill();
    auto holder =
        row->addChild({.shift = {5, 0}, .bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 3});
    const auto move = [name](const char* way) {
        return [command = way + (" " + name)] {
            tellServer(command);
            DestroyPopup();
        };
    };
    addChoices(holder, "QUEUELISTDROPDOWNNUDGECHOOSE"_key,
               {{tr("QUEUELISTDROPDOWNNUDGEUP"), move("nudgeup")},
                {tr("QUEUELISTDROPDOWNNUDGEDOWN"), move("nudgedown")},
                {tr("QUEUELISTDROPDOWNNUDGECUSTOM"), [name, row, id] { showNudgeToPosition(name, row, id); }}});
}

// ---- Keeping order

void addModeration(Controls& rows, const QueueListPlayerInfo& player, bool byStaff) {
    const bool isProtected = isStaff(player);
    rows.addCommand(!player.muted && !player.op && !isProtected, "QUEUELISTDROPDOWNMUTE"_key, "mute");
    rows.addCommand(player.muted, "QUEUELISTDROPDOWNUNMUTE"_key, "unmute");
    rows.addCommand(!player.op && !isProtected, "QUEUELISTDROPDOWNOP"_key, "op");
    rows.addCommand(player.op && !isProtected, "QUEUELISTDROPDOWNDEOP"_key, "deop");
    rows.addCommand(!player.spectator, "QUEUELISTDROPDOWNFSPEC"_key, "fspec");
    rows.addCommand(player.spectator, "QUEUELISTDROPDOWNFENTER"_key, "fenter");
    if (!player.spectator && player.id > get_game_rules().numplayers) { // those before him can't be passed
        const ElementRef row = rows.addRow(tr("QUEUELISTDROPDOWNNUDGETOPOSITION"));
        row->addMouseUpHandler([name = rows.name, row, id = player.id] { showNudge(name, row, id); });
    }
    rows.addCommand(!isProtected, "QUEUELISTDROPDOWNKICK"_key, "kick");
    rows.addCommand(!isProtected, "QUEUELISTDROPDOWNBAN"_key, "ban add");
    rows.add(byStaff && !isProtected, "QUEUELISTDROPDOWNIPBAN"_key, [name = rows.name] { placeIPBan(name); });
}

void fillMassControls(const ElementRef& holder) {
    const auto tell = [](const char* command) {
        return [command] {
            tellServer(command);
            DestroyPopup();
        };
    };
    const auto ask = [&](std::string_view question, const char* command) {
        return [=, confirmed = tell(command)] {
            // After a no the same can be chosen again.
            MVMenu::showConfirmationWindow([question] { return tr(question); }, confirmed,
                                           {.cancelAction = [holder] { fillMassControls(holder); }});
        };
    };
    holder->kill(true);
    addChoices(holder, "QUEUELISTDROPDOWNMASSCONTROLS"_key,
               {{tr("QUEUELISTDROPDOWNSCRAMBLE"), ask("QUEUELISTDROPDOWNSCRAMBLECONFIRM"_key, "scramble")},
                {tr("QUEUELISTDROPDOWNSPECTATEALL"), ask("QUEUELISTDROPDOWNSPECALLCONFIRM"_key, "specall")},
                {tr("QUEUELISTDROPDOWNMUTEALL"), tell("muteall")},
                {tr("QUEUELISTDROPDOWNUNMUTEALL"), tell("unmuteall")}});
}
void addMassControls(Controls& rows) {
    fillMassControls(MVMenu::addPanel(rows.box, rows.rest.takeTop(rows.rowHeight, 2)));
}

// ---- Banning an address, which only the server knows

struct AddressBan {
    std::string name;
    double until;
};
std::vector<AddressBan> bans; // that wait for their answer

// "7 [tag]Bob 203.0.113.9 Playing Authorized", perhaps behind other words: his address, or nothing in any other line.
std::string addressIn(std::string_view line, const std::string& name) {
    constexpr std::string_view end = " Playing Authorized";
    if (!line.ends_with(end)) return {};
    const auto words = valuesOf(line.substr(0, line.size() - end.size()));
    const auto isNumber = [](std::string_view word) { return word.find_first_not_of("0123456789") == word.npos; };
    size_t at = 1; // of his name
    while (at + 1 < words.size() &&
           !(isNumber(words[at - 1]) && lower(PlayerInfo::Get(words[at]).username) == lower(name)))
        ++at;
    if (at + 1 >= words.size()) return {};
    const std::string_view address = words.back();
    const bool isAddress = address.find_first_not_of("0123456789abcdefABCDEF.:") == address.npos &&
                           address.find_first_of(".:") != address.npos;
    return isAddress ? std::string(address) : "";
}

void stopHearing() {
    if (bans.empty()) remove_hook("console", QueueList::HookName);
}
bool hear(const std::string& line, int type) {
    std::erase_if(bans, [](const AddressBan& ban) { return ban.until < clock_real(); });
    stopHearing();
    if (bans.empty() || type != MSGTYPE::SERVER) return false;
    for (const AddressBan& ban : std::vector(bans)) {
        const std::string address = addressIn(stripColors(line), ban.name);
        if (address.empty()) continue;
        std::erase_if(bans, [&](const AddressBan& other) { return other.name == ban.name; });
        stopHearing();
        tellServer("ban silentadd " + address);
        tellServer("kick " + ban.name);
        break;
    }
    return true; // addresses aren't for the chat
}
}

void QueueListInternal::placeIPBan(const std::string& name) {
    constexpr double patience = 15; // seconds
    bans.push_back({name, clock_real() + patience});
    add_hook("console", QueueList::HookName, hear);
    tellServer("status " + name);
}

void QueueListInternal::addPlayerControls(const ElementRef& box, Area& rest, const QueueListPlayerInfo& player,
                                          const QueueListPlayerInfo& me) {
    constexpr double lowest = 30, most = 13; // rows of who keeps order, with the lines between them
    const bool keepsOrder = isStaff(me) || me.op;
    const double room = keepsOrder ? (WIN_H - SAFE_Y - 20 - rest.y) / most : WIN_H;
    Controls rows{box, rest, player.pInfo.username, std::max(lowest, std::min(fingerRow(lowest), room))};
    if (!player.isMe) {
        rows.addLine();
        addPlayerActions(rows);
    }
    if (!keepsOrder) return;
    rows.addLine();
    addModeration(rows, player, isStaff(me));
    rows.addLine();
    addMassControls(rows);
}
