#include "client/base/characters.h"
#include "client/rooms/internal.h"
#include "client/tools/tools.h"
#include "engine/console.h"
#include <cctype>

// A room of the player's own. Joining a name that there isn't opens it; what it shall be like follows once he is in.

namespace {

constexpr int fewestPlayers = 2, mostPlayers = 32, usualPlayers = 12;

struct Belt {
    std::string_view name;
    int least, most; // qi; 0 can't be chosen as this end
};
constexpr Belt belts[] = {
    {"BELTWHITE"_key, 0, 19},      {"BELTYELLOW"_key, 20, 49},       {"BELTORANGE"_key, 50, 99},
    {"BELTGREEN"_key, 100, 199},   {"BELTBLUE"_key, 200, 499},       {"BELTBROWN"_key, 500, 999},
    {"BELTBLACK"_key, 1000, 1999}, {"BELTMASTER"_key, 15000, 19999}, {"BELTCUSTOM"_key, 20000, 49999},
    {"BELTGOD"_key, 50000, 99999}, {"BELTONE"_key, 100000, 0}};

struct Form {
    MenuWindow window;
    Shared<std::string> name = {}, desc = {}, password = {}, minBelt = {}, maxBelt = {}, maxClients = {}, mod = {};
};

Callback<std::string(std::string_view)> onlyLettersAnd(std::string_view others) { // and digits
    return [others](std::string_view input) {
        const auto isAllowed = [&](char c) { return (c > 0 && std::isalnum(c)) || others.find(c) != others.npos; };
        const auto first = std::ranges::find_if(input, isAllowed);
        return std::string(first, std::find_if_not(first, input.end(), isAllowed));
    };
}

// ---- Creating it

void setUp(const Form& form) {
    const auto tell = [](const char* command, const Shared<std::string>& value) {
        if (!value->empty()) runCmd(command + *value, true);
    };
    tell("loadmod ", form.mod);
    if (!form.mod->empty()) runCmd("reset", true);
    tell("desc ", form.desc);
    tell("passwd ", form.password);
    tell("minbelt ", form.minBelt);
    tell("maxbelt ", form.maxBelt);
    tell("maxclients ", form.maxClients);
}
void create(const Form& form) {
    const auto join = [name = *form.name] { runCmd("join " + name, true); };
    const ElementRef &view = form.window.view, &overlay = form.window.overlay;
    view->kill(true);
    MVMenu::awaitData(view, {.message = tr("ROOMLISTCREATEPLEASEWAIT"), .askAgain = join});
    listen(overlay, "new_mp_game", [form] { // with the window goes what was to happen in the room
        const bool isOwn = get_bouts().size() + get_spectators().size() <= 1; // or somebody opened it just before
        if (isOwn) setUp(form);
        form.window.overlay->kill();
        close_menu();
        if (!isOwn) MVMenu::showStatusMessage(tr("ROOMLISTCREATEROOMNAMETAKEN"));
    });
    join();
}

// ---- The form

// Buttons at both sides of a control, by which it is stepped through.
ElementRef addSteps(const ElementRef& row, Callback<void(int by)> step) {
    const auto [back, control, on] = inColumns(row, {row->size.h, REST, row->size.h}, 5);
    const auto add = [&](const Area& place, const char* sign, int by) {
        MVMenu::spawnButton(row, place, {}, [step, by] { step(by); })->addAdaptedText(sign, {.maxscale = 0.8});
    };
    add(back, "<", -1);
    add(on, ">", 1);
    return addPart(row, control);
}

void addBelts(const ElementRef& row, const Shared<std::string>& value, int Belt::*end) {
    std::vector<DropdownElement> choices = {{tr("ROOMLISTCREATENORESTRICTIONS"), [value] { *value = "0"; }}};
    for (const Belt& belt : belts)
        if (belt.*end)
            choices.push_back({tr(belt.name) + " " + tr("WORDBELT"), [value, qi = num(belt.*end)] { *value = qi; }});
    const Shared<DropdownRef> dropdown;
    *dropdown = fillWithDropdown(addSteps(row, [dropdown](int by) { (*dropdown)->step(by); }), std::move(choices));
}

void addPlayerLimit(const ElementRef& row, const Shared<std::string>& value) {
    const auto step = [value](int by) {
        const int now = value->empty() ? usualPlayers : wholeNumber(*value), next = now + by;
        if (by < 0 ? next >= fewestPlayers : next <= mostPlayers) *value = num(next);
    };
    fillWithField(addSteps(row, step), value, num(usualPlayers),
                  {.textAlign = CENTERMID, .isNumeric = true, .allowNegative = false});
}

// Who joined a room by the same name would be in somebody else's.
bool isTaken(const std::string& name) {
    return std::ranges::any_of(RoomList::GetRooms(),
                               [&](const RoomRef& room) { return lowerCase(room->name) == lowerCase(name); });
}
std::string_view refusalOf(const std::string& name) {
    if (name.empty()) return "ROOMLISTCREATEROOMNAMEEMPTYERROR"_key;
    return isTaken(name) ? "ROOMLISTCREATEROOMNAMETAKEN"_key : std::string_view();
}

// Why the button can't be pressed is told while it can't.
void addCreateButton(const ElementRef& bar, const Form& form, const ElementRef& nameField) {
    const Area place = centred(bar, std::min(350., bar->size.w / 2), bar->size.h - 10);
    auto button = fillWithButton(addPart(bar, place), tr("ROOMLISTCREATEROOMBUTTON"), [form] { create(form); });
    const auto check = [=, name = form.name, veil = Shared<ElementRef>()] {
        const std::string_view refusal = refusalOf(*name);
        button->setActive(refusal.empty(), true);
        if (*veil) std::exchange(*veil, nullptr)->kill();
        if (refusal.empty()) return;
        *veil = addPart(bar, place, {.interactive = true});
        MVMenu::displayPopup(*veil, tr(refusal), {.side = POPUP_ABOVE});
    };
    nameField->addInputCallback(check);
    check();
}

void displayCreateRoomMods(const ElementRef& view, const ElementRef& footer, const Shared<std::string>& mod) {
    ModListOptions mods{.list = MVMenu::prepareScrollableList(view, {.firstBarSize = 76, .secondBarSize = 0})};
    const ElementRef& bar = mods.list.firstBar;
    const auto [field, title] = inRows({bar, 5, 4}, {34, 30}, 2);
    mods.field =
        MVMenu::spawnTextField2(bar, field, mod, tr("ROOMLISTCREATEROOMMODFIELD"),
                                {.textScale = 0.8, .customRegex = onlyLettersAnd(".-_"), .keepFocusOnHide = true});
    mods.title = addPart(bar, {title, 5, 0});
    mods.choose = [field = mods.field](const std::string& file) {
        field->clearTextfield();
        field->textfieldUpdate(file); // whole, whatever may be typed
    };
    mods.list.toReload->onShow = [footer] { footer->reload(); }; // the rows go under it
    mods.field->addInputCallback([mods, last = std::string()]() mutable {
        if (std::exchange(last, *mods.field->textfieldstr) == last) return;
        *Mods::ListShift = 0;
        Mods::SpawnMainList(mods);
    });
    Mods::RefreshCurrentFolder();
    Mods::SpawnMainList(mods);
}
}

void RoomList::createRoom() {
    const ElementRef& navigation = MVMenu::NavigationBar;
    const double margin = SCREEN_RATIO > 2 ? navigation->pos.y : navigation->pos.x;
    const UIElementSize size(std::min(1000., WIN_W - 2 * margin), std::min(500., WIN_H - 2 * margin));
    const Form form{MVMenu::spawnWindow(size, tr("ROOMLISTCREATEROOMTITLE"))};
    const ElementRef& view = form.window.view;
    const auto [top, bar] = inRows(view, {REST, 60});
    const auto [left, right] = inColumns(top, {2 * REST, REST});

    FormRows rows = FormRows::scrolling(addPart(view, {left, 15, 10, 15, 0}), 6);
    const auto addText = [&](std::string_view label, const Shared<std::string>& text, const std::string& hint,
                             const TextFieldInputSettings& settings = {}) {
        return fillWithField(rows.addLabelled(tr(label)), text, hint, settings);
    };
    const ElementRef name = addText("ROOMLISTCREATEROOMNAME"_key, form.name, "", {.customRegex = onlyLettersAnd("")});
    addText("ROOMLISTCREATEROOMDESC"_key, form.desc, MV_MENU_PLAYER_INFO.username + "'s server");
    addText("ROOMLISTCREATEROOMPASS"_key, form.password, tr("ROOMLISTCREATEROOMPASSINFO"));
    addBelts(rows.addLabelled(tr("ROOMLISTCREATEROOMMINBELT")), form.minBelt, &Belt::least);
    addBelts(rows.addLabelled(tr("ROOMLISTCREATEROOMMAXBELT")), form.maxBelt, &Belt::most);
    addPlayerLimit(rows.addLabelled(tr("ROOMLISTCREATEROOMMAXCLIENTS")), form.maxClients);
    rows.scroll();

    auto footer = addPart(
        view, bar,
        {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = {0, 5}, .interactive = true});
    addCreateButton(footer, form, name);
    displayCreateRoomMods(addPart(view, right), footer, form.mod);
}
