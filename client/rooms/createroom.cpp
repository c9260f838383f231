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
    const double side = row->size.h;
    const auto add = [&](double x, const char* sign, int by) {
        MVMenu::spawnButton(row, {x, 0, side, side}, {}, [step, by] {
            step(by);
        })->addAdaptedText(sign, {.maxscale = 0.8});
    };
    add(0, "<", -1);
    add(-side, ">", 1);
    return row->addChild({.pos = {side + 5, 0}, .size = {row->size.w - 2 * side - 10, side}});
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
    const double w = std::min(350., bar->size.w / 2), x = (bar->size.w - w) / 2, h = bar->size.h - 10;
    auto button = fillWithButton(bar->addChild({.pos = {x, 5}, .size = {w, h}}), tr("ROOMLISTCREATEROOMBUTTON"),
                                 [form] { create(form); });
    const auto check = [=, name = form.name, veil = Shared<ElementRef>()] {
        const std::string_view refusal = refusalOf(*name);
        button->setActive(refusal.empty(), true);
        if (*veil) std::exchange(*veil, nullptr)->kill();
        if (refusal.empty()) return;
        *veil = bar->addChild({.pos = {x, 5}, .size = {w, h}, .interactive = true});
        MVMenu::displayPopup(*veil, tr(refusal), {.side = POPUP_ABOVE});
    };
    nameField->addInputCallback(check);
    check();
}

void displayCreateRoomMods(const ElementRef& view, const ElementRef& footer, const Shared<std::string>& mod) {
    constexpr double fieldHeight = 34;
    ModListOptions mods{.list = MVMenu::prepareScrollableList(view, {.firstBarSize = 76, .secondBarSize = 0})};
    const ElementRef& bar = mods.list.firstBar;
    mods.field =
        MVMenu::spawnTextField2(bar, {5, 4, bar->size.w - 10, fieldHeight}, mod, tr("ROOMLISTCREATEROOMMODFIELD"),
                                {.textScale = 0.8, .customRegex = onlyLettersAnd(".-_"), .keepFocusOnHide = true});
    mods.title = bar->addChild({.pos = {10, fieldHeight + 6}, .size = {bar->size.w - 20, 30}});
    mods.choose = [field = mods.field](const std::string& file) {
        field->clearTextfield();
        field->textInput(file);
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
    constexpr double barHeight = 60;
    const ElementRef& navigation = MVMenu::NavigationBar;
    const double margin = SCREEN_RATIO > 2 ? navigation->pos.y : navigation->pos.x;
    const UIElementSize size(std::min(1000., WIN_W - 2 * margin), std::min(500., WIN_H - 2 * margin));
    const Form form{MVMenu::spawnWindow(size, tr("ROOMLISTCREATEROOMTITLE"))};
    const ElementRef& view = form.window.view;
    const double height = view->size.h - barHeight, left = size.w * 2 / 3;

    FormRows rows = FormRows::scrolling(view->addChild({.pos = {15, 10}, .size = {left - 30, height - 10}}), 6);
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

    auto footer = view->addChild({.pos = {0, -barHeight},
                                  .size = {size.w, barHeight},
                                  .bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                                  .shapeType = ROUNDED,
                                  .rounded = {0, 5},
                                  .interactive = true});
    addCreateButton(footer, form, name);
    displayCreateRoomMods(view->addChild({.pos = {left, 0}, .size = {size.w - left, height}}), footer, form.mod);
}
