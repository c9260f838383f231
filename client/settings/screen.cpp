#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/settings/internal.h"
#include "engine/console.h"

// The four screens of options, and the button that applies what was changed on them.

namespace {

using namespace Settings;

constexpr double rowHeight = 50;

int MV_MENU_SETTINGS_SCREEN_ACTIVE = SettingsScreen::SETTINGS_GRAPHICS;
ElementRef listHolder;

constexpr std::string_view titles[] = {"SETTINGSGRAPHICS"_key, "SETTINGSEFFECTS"_key, "SETTINGSAUDIO"_key,
                                       "SETTINGSOTHER"_key}; // by SettingsScreen, from 1
const std::string& titleOf(int id) { return tr(titles[id - 1]); }

// ---- The Apply button

struct {
    enum { NOTHING, CHANGES, WITH_RESTART } state = NOTHING;
    ElementRef button, label;

    void show() const {
        if (!MVMenu::isAlive(button)) return;
        button->setActive(state != NOTHING, true);
        if (state == NOTHING) button->deactivate(true);
        const std::string restart = state == WITH_RESTART ? " (" + tr("SETTINGSRESTARTREQUIRED") + ")" : "";
        label->addAdaptedText(state == NOTHING ? tr("SETTINGSNOCHANGES") : tr("SETTINGSAPPLY") + restart);
    }
    void build(const ElementRef& bar) {
        button = MVMenu::spawnButton(bar, Area(bar, bar->size.w / 4, 10), {}, [this] {
            const bool reload = applyStored();
            state = NOTHING;
            reload ? reloadGraphics() : redrawSettings();
        });
        button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
        label = button->addChild({.shift = {10, 3}});
        show();
    }
} apply;

// ---- Controls

void addToggle(const ElementRef& row, const SettingsItem& item) {
    MVMenu::spawnToggle2(row, Area(row, 10, 8).takeRight(row->size.h - 16), item.val != 0, [item](bool on) {
        item.action ? item.action(on) : leave(item.systemname, on, item.change);
        settingsApplyActivate(item.reload);
        if (item.redraw) redrawSettings();
    });
}

void addSlider(const ElementRef& row, const SettingsItem& item) {
    const Shared<double> value = item.val;
    const auto change = [item, value](double now) {
        *value = now;
        leave(item.systemname, item.kept ? item.kept(now) : now, item.change);
        settingsApplyActivate();
    };
    MVMenu::spawnSlider2(
        row, inColumns({row, 10, 0}, {REST, REST})[1], item.val, item.slider,
        {.sliderFunc = change, .onMouseUp = [item, value] { item.onMouseUp(*value); }, .sliderLabelFunc = item.label});
}

// The next key that is pressed becomes the option's.
void addKeyField(const ElementRef& box, const SettingsItem& item) {
    const ElementRef field = MVMenu::spawnTextField2(box, {}, getKeyName(int(item.val)), tr("SETTINGSPRESSKEYTOASSIGN"),
                                                     {.textAlign = CENTERMID,
                                                      .textScale = 0.8,
                                                      .isNumeric = true,
                                                      .noCursor = true,
                                                      .showDefaultDuringInput = true});
    field->addKeyboardHandlers([f = field.get(), item](int key) {
        *f->textfieldstr = getKeyName(key);
        f->keyboard = false;
        f->disableMenuKeyboard();
        leave(item.systemname, key, {.reload = item.reload});
        settingsApplyActivate(item.reload);
    });
}

void addNumberField(const ElementRef& box, const SettingsItem& item) {
    const ElementRef field =
        MVMenu::spawnTextField2(box, {}, num(item.val), item.name,
                                {.textAlign = CENTERMID, .textScale = 0.8, .isNumeric = true, .allowNegative = false});
    field->addInputCallback([text = field->textfieldstr, item] {
        if (item.valueVerifyAction) *text = item.valueVerifyAction(*text);
        if (text->empty()) return void(Stored.erase(item.systemname));
        leave(item.systemname, numberOr(*text, 0), {.reload = item.reload});
        settingsApplyActivate(item.reload);
    });
}

void addDropdown(const ElementRef& box, const SettingsItem& item) {
    MVMenu::spawnDropdown(box, item.dropdown,
                          {.elementHeight = 30,
                           .maxHeight = WIN_H - 100,
                           .selectedItem = item.selected,
                           .textSettings = {.scale = 0.7},
                           .listTextSettings = {.scale = 0.6}});
}

void addControl(const ElementRef& row, const SettingsItem& item) {
    if (item.type == SettingControlType::TOGGLE) return addToggle(row, item);
    if (item.type == SettingControlType::SLIDER) return addSlider(row, item);
    auto box = addPart(row, Area(row, 10, 6).takeRight(row->size.w / 3),
                       {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4});
    if (item.type == SettingControlType::DROPDOWN) return addDropdown(box, item);
    if (item.type == SettingControlType::INPUT)
        return item.inputspecial ? addKeyField(box, item) : addNumberField(box, item);
    auto button =
        MVMenu::spawnButton(box, Area(box), {}, [item] { item.action(0); },
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    button->addChild({.shift = {10, 3}})
        ->addAdaptedText(upperCase(item.text), {.font = FONTS::LMEDIUM, .maxscale = 0.7});
}

void fillRow(const ElementRef& holder, const SettingsItem& item) {
    auto row = addPart(holder, {holder, 10, 2, 2, 2},
                       {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 3});
    const double control = item.type == SettingControlType::TOGGLE ? row->size.h : row->size.w / 2;
    Area name(row, 10, 4, 10 + control, 4);
    if (const double side = row->size.h - 20; !item.hint.empty())
        MVMenu::spawnHelpMark(row, centred(name.takeStart(side, 10), side), item.hint, {.side = POPUP_RIGHT},
                              MV_MENU_BUTTON_DARKEST);
    MVMenu::spawnLabel(row, name, item.name, {.align = LEFTMID, .maxscale = 0.9});
    addControl(row, item);
}

void fillList(const ScrollableList& list, int id) {
    const ElementRef& holder = list.listingHolder;
    for (const SettingsSection& section : getSettingsData(id)) {
        if (section.items.empty()) continue;
        addRow(holder, rowHeight)
            ->addChild({.shift = {10, 3}})
            ->addAdaptedText(
                section.name,
                {.font = FONTS::BIG, .align = LEFTBOT, .maxscale = MVMenu::headingScale(0.6), .intensity = 0.2});
        for (const SettingsItem& item : section.items)
            if (!item.hidden) fillRow(addRow(holder, rowHeight), item);
    }
    addRow(holder, rowHeight); // so that the last one isn't at the very end
    MVMenu::scrollRows(list, holder->child);
}

std::vector<MenuNavButton> getNavigationButtons() {
    std::vector<MenuNavButton> buttons = {
        {.text = tr("NAVBUTTONTOMAIN"), .action = Quit},
        {.text = tr("SETTINGSABOUT"), .sectionId = -1, .action = showAbout, .right = true}};
    for (int id = int(std::size(titles)); id > 0; --id)
        buttons.push_back({.text = titleOf(id), .sectionId = id, .action = [id] { showSettings(id); }, .right = true});
    return buttons;
}
}

void Settings::settingsApplyActivate(bool restart) {
    if (restart)
        apply.state = apply.WITH_RESTART;
    else if (apply.state == apply.NOTHING)
        apply.state = apply.CHANGES;
    apply.show();
}

void Settings::showSettings(int id, bool keepStoredSettings) {
    if (!keepStoredSettings) usage_event("settings" + num(id));
    MV_MENU_SETTINGS_SCREEN_ACTIVE = id;
    const ElementRef section = MVMenu::CurrentSection;
    const double from = keepStoredSettings ? MVMenu::scrolledBy(listHolder) : 0;
    section->kill(true);

    auto panel = section->addChild({.shift = {5, 0}, .bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const ScrollableList list = MVMenu::prepareScrollableList(panel, {.firstBarSize = 50, .secondBarSize = 60});
    listHolder = list.listingHolder;
    MVMenu::spawnTitle(list.firstBar, Area(list.firstBar, 10, 5), titleOf(id));
    MVMenu::addBottomBloodSmudge(list.secondBar);
    apply.build(list.secondBar);
    fillList(list, id);
    MVMenu::scrollBy(listHolder, from);
}

void Settings::redrawSettings() {
    if (MV_MENU_SPECIAL_SCREEN_ISOPEN == SideScreen::SETTINGS && MVMenu::isAlive(MVMenu::CurrentSection))
        showSettings(MV_MENU_SETTINGS_SCREEN_ACTIVE, true);
}
void Settings::reloadGraphics() {
    reload_graphics();
    redrawSettings();
}

// Changes that were made before stay pending.
static void openAgain() {
    const auto stored = Stored;
    const auto state = apply.state;
    Settings::showMain();
    Stored = stored;
    apply.state = state;
    redrawSettings();
}

void Settings::showMain() {
    Stored.clear();
    apply.state = apply.NOTHING;
    MVMenu::beginSideScreen(
        SideScreen::SETTINGS, getNavigationButtons(),
        {.customNav = true, .customNavHighlight = true, .selectedId = MV_MENU_SETTINGS_SCREEN_ACTIVE});
    MVMenu::OpenAgain = openAgain;
    showSettings(MV_MENU_SETTINGS_SCREEN_ACTIVE);
}

void Settings::Quit() {
    MV_MENU_SETTINGS_SCREEN_ACTIVE = SettingsScreen::SETTINGS_GRAPHICS;
    MVMenu::leaveSideScreen();
}
