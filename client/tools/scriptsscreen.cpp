#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/webpage.h"
#include "client/menu/menu.h"
#include "client/tools/internal.h"
#include "engine/console.h"

// The player's scripts, folder by folder, and what is to be known before one is started.

namespace {

using namespace Scripts;

constexpr double gap = 10;

struct Screen {
    ElementRef MainView, InfoView;
    ScriptDirectoryRef top, folder; // of which the first holds all
    Shared<double> position = 0.;
};
using ScreenRef = std::shared_ptr<Screen>;
void showScriptsList(const ScreenRef& screen);
void showScriptInfo(const ScreenRef& screen, const std::string& path, const Shared<std::string>& args);

constexpr double pillScale = 0.65, pillHeight = 26;
double pillWidth(std::string_view text) { return shownWidth(text, FONTS::LMEDIUM) * pillScale + 26; }
void addPill(const ElementRef& parent, const Area& place, std::string_view text, const Color& color,
             std::string_view hint = {}) {
    const auto pill =
        addPart(parent, centred(place, std::min(pillWidth(text), place.w), pillHeight),
                {.bgColor = color, .shapeType = ROUNDED, .rounded = pillHeight / 2, .interactive = !hint.empty()});
    pill->addChild({.shift = {10, 2}})->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = pillScale});
    if (!hint.empty()) MVMenu::displayPopup(pill, hint, {.side = POPUP_BELOW});
}

// ---- A script

void addWarning(const ElementRef& box) {
    const auto [text, button] = inRows({box, gap, 5}, {REST, 36}, 5);
    addPart(box, text)->addAdaptedText(tr("USERSCRIPTSTHIRDPARTYWARNING1") + MVMenu::EmptyLine +
                                           tr("USERSCRIPTSTHIRDPARTYWARNING2") + MVMenu::EmptyLine +
                                           tr("USERSCRIPTSTHIRDPARTYWARNING3"),
                                       {.font = FONTS::LMEDIUM, .maxscale = 0.75});
    const auto link = MVMenu::spawnButton(box, button, {}, [] { openPage(FORUM + "forumdisplay.php?f=65"); });
    MVMenu::showTextExternal(link, tr("USERSCRIPTSFORUMBOARD"));
}

void setAutostart(const ScreenRef& s, const std::string& path, const Shared<std::string>& args, bool on) {
    const bool isDone = on ? addAutostartScript(path, *args) : removeAutostartScript(path);
    if (isDone) return showScriptsList(s);
    MVMenu::showStatusMessage(tr("ERRORCREATINGFILE"));
    showScriptInfo(s, path, args); // with the switch as it was
}

void addControls(const ScreenRef& s, const std::string& path, const Shared<std::string>& args, const Area& place) {
    const ElementRef& view = s->InfoView;
    const auto [arguments, autostart, load] = inRows(place, {REST, REST, REST}, 6);
    MVMenu::spawnButton(view, load, tr("USERLOADSCRIPT"), [path, args] {
        runCmd("ls " + path + " " + *args);
        close_menu();
    });
    const ElementRef row =
        addPart(view, autostart, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const auto [label, choices] = inColumns(row, {0.6 * REST, 0.4 * REST});
    MVMenu::spawnLabel(row, Area(label, gap, 0), tr("USERAUTOSTARTLABEL"), {.align = LEFTMID, .maxscale = 0.8});
    const bool isOn = findAutostartScript(path);
    const auto choice = [&](std::string_view key, bool on) {
        return DropdownElement{
            .text = tr(key), .action = [=] { setAutostart(s, path, args, on); }, .selected = on == isOn};
    };
    MVMenu::spawnDropdown(
        addPart(row, {choices, 0, 4, 4, 4}, {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4}),
        {choice("SETTINGSDISABLED"_key, false), choice("SETTINGSENABLED"_key, true)},
        {.textSettings = {.scale = 0.8}, .listTextSettings = {.scale = 0.8}});
    MVMenu::spawnTextField2(addPart(view, arguments, {.shapeType = ROUNDED, .rounded = 4}), {}, args,
                            tr("USERAUTOSTARARGSHINT"), {.textScale = 0.8});
}

void addRisks(const ElementRef& view, const std::string& path, Area place) {
    const ScriptRisks risks = scan(Files::Open(path.substr(path.starts_with('/'))).readText());
    const auto add = [&](bool isRaised, const std::string& text, const std::string& hint) {
        if (isRaised) addPill(view, place.takeTop(pillHeight, 6), text, {0.85, 0.1, 0.05, 1}, hint);
    };
    add(risks.fileAccess, tr("USERFILEACCESSWARNING"), tr("USERFILEACCESSWARNINGHINT"));
    add(risks.otherScripts, tr("USEROTHERSCRIPTSWARNING"), tr("USEROTHERSCRIPTSWARNINGHINT"));
}

// Without a path only what holds for all of them.
void showScriptInfo(const ScreenRef& s, const std::string& path = {}, const Shared<std::string>& args = {}) {
    const ElementRef& view = s->InfoView;
    view->kill(true);
    MVMenu::addBottomBloodSmudge(view, 2);
    Area rest(view, gap, 5, gap, gap);
    const Area title = rest.takeTop(45, 5);
    const Area warning = rest.takeBottom(std::min(view->size.h / 3, 300.), 6), controls = rest.takeBottom(132);
    addWarning(addPart(view, warning, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4}));
    if (path.empty()) return;
    MVMenu::spawnTitle(view, title, path.substr(path.rfind('/') + 1));
    addRisks(view, path, rest);
    addControls(s, path, args, controls);
}

// ---- The list

struct ScriptRow {
    const char* icon;
    std::string text;
    ScriptDirectoryRef folder = nullptr; // that it opens
    std::string path = {};               // or its script
};

std::string belowTop(const std::string& path) { return path.substr(std::min<size_t>(path.size(), 12)); } // data/script/

std::vector<ScriptRow> rowsOf(const ScriptDirectory& folder) {
    std::vector<ScriptRow> rows;
    if (const auto parent = folder.parent.lock())
        rows.push_back({"../textures/menu/general/back.tga", tr("NAVBUTTONBACK"), parent});
    for (const ScriptDirectoryRef& below : folder.contents)
        rows.push_back({"../textures/menu/general/folder.tga", below->name, below});
    for (const std::string& file : folder.files)
        rows.push_back({nullptr, file, nullptr, belowTop(folder.path) + "/" + file});
    return rows;
}

void open(const ScreenRef& s, const ScriptDirectoryRef& folder) {
    s->folder = folder;
    *s->position = 0;
    showScriptsList(s);
    showScriptInfo(s);
}

void showRow(const ScreenRef& s, const ElementRef& line, const ScriptRow& row) {
    const double side = line->size.h / 2;
    Area rest(line, 15, 0, 10, 0);
    if (row.icon) addPart(line, centred(rest.takeStart(side, 10), side), {.bgImage = row.icon});
    if (const std::string& mark = tr("USERAUTOSTARTENABLED"); !row.path.empty() && findAutostartScript(row.path))
        addPill(line, rest.takeRight(pillWidth(mark), 10), mark, MV_MENU_DEFAULT_DARKEST_COLOR);
    MVMenu::spawnLabel(line, rest, row.text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.9});
    line->addMouseUpHandler([s, row] {
        if (row.folder) return open(s, row.folder);
        const AutostartScript* started = findAutostartScript(row.path);
        showScriptInfo(s, row.path, started ? started->args : std::string());
    });
}

void showScriptsList(const ScreenRef& s) {
    const std::vector<ScriptRow> rows = rowsOf(*s->folder);
    const std::string path = belowTop(s->folder->path);
    const double height = std::clamp(std::ceil(WIN_H / 20), 40., 55.);
    s->MainView->kill(true);
    MVMenu::showList(s->MainView,
                     {.title = tr("USERSCRIPTSNAME") + (path.empty() ? "" : ": " + path),
                      .emptyText = tr("NOFILESFOUND") + " :(",
                      .count = rows.size(),
                      .rowHeight = height,
                      .fill = [s, rows](const ElementRef& line, size_t place) { showRow(s, line, rows[place]); },
                      .firstBarSize = 60,
                      .secondBarSize = height,
                      .position = s->position});
}
}

void Scripts::showMain() {
    usage_event("scripts");
    const ElementRef section =
        MVMenu::beginSideScreen(SideScreen::NONE, {{.text = tr("NAVBUTTONTOMAIN"), .action = MVMenu::leaveSideScreen}});
    MVMenu::OpenAgain = showMain;
    const auto [list, info] = MVMenu::addPanels(section, {REST, std::min(0.4 * section->size.w, 550.)}, true);
    getAutostartScripts();
    const auto screen = std::make_shared<Screen>(Screen{list, info, getScriptFiles()});
    open(screen, screen->top);
}
