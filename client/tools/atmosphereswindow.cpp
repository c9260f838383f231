#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/tools/internal.h"
#include "client/ui/lend.h"
#include "engine/files.h"

// The shaders and the atmospheres of the game's folder.

namespace {

using namespace Atmospheres;

const Tools::WindowPlace atmospheresPlace;
const Shared<double> ListShift = 0.;

void chooseAtmosphere(const std::string& file) {
    LoadAtmo(file);
    SetDefaultAtmo(file);
}

struct Tab {
    std::string_view name;
    const char *path, *ext;
    void (*choose)(const std::string& file);
};
constexpr Tab tabs[] = {{"SHADERSNAME"_key, "data/shader", "inc", chooseShader},
                        {"SHADERSATMOSNAME"_key, "data/atmospheres", "atmo", chooseAtmosphere}};
size_t SelectedScreen = 0; // of them

std::vector<std::string> filesOf(const Tab& tab, const std::string& search) {
    std::vector<std::string> files = get_files(tab.path, tab.ext);
    std::erase_if(files, [&](const std::string& file) {
        const std::string name = lowerCase(file);
        const auto has = [&](std::string_view part) { return name.find(part) != name.npos; };
        return has("default") || has("atmo.cfg") || !has(search);
    });
    return files;
}

constexpr double atmosphereRow = 36;
struct ListedFile {
    std::string text;
    Callback<void()> choose;
    const char* icon = nullptr;
};

ElementRef showFile(const ElementRef& holder, size_t place, const ListedFile& file) {
    constexpr double side = 18;
    const auto row = MVMenu::spawnRow(holder, place, atmosphereRow);
    Area rest(row, 12);
    if (file.icon) addPart(row, centred(rest.takeStart(side, 8), side), {.bgImage = file.icon});
    MVMenu::spawnLabel(row, rest, file.text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    row->addMouseUpHandler(file.choose);
    return row;
}

void listAtmospheres(const ScrollableList& list, const ElementRef& searchField) {
    const Tab& tab = tabs[SelectedScreen];
    const std::string search = lowerCase(*searchField->textfieldstr), ending = "." + std::string(tab.ext);
    const ListedFile reset{tr("SHADERSRESETTODEFAULT"), [=] { tab.choose("default" + ending); }},
        back{tr("NAVBUTTONBACK"), [=] {
                 searchField->clearTextfield();
                 listAtmospheres(list, searchField);
             }};
    std::vector<ListedFile> rows{search.empty() ? reset : back};
    rows[0].icon = "../textures/menu/general/back.tga";
    for (const std::string& file : filesOf(tab, search))
        rows.push_back(
            {file.ends_with(ending) ? file.substr(0, file.size() - ending.size()) : file, [=] { tab.choose(file); }});
    const ElementRef& holder = list.listingHolder;
    holder->kill(true);
    const auto build = [holder, rows](size_t place) { return showFile(holder, place, rows[place]); };
    MVMenu::scrollRows(list, RowsOnDemand{rows.size(), atmosphereRow, build}, {.posShift = ListShift});
}

void addTabs(const ElementRef& bar, Callback<void()> update) {
    const std::vector<Area> places = inColumns({bar, 10, 6}, std::size(tabs), 10);
    const auto buttons = std::make_shared<std::vector<ElementRef>>();
    for (size_t i = 0; i < std::size(tabs); ++i) {
        const auto open = [buttons, update, i] {
            (*buttons)[SelectedScreen]->activate(true);
            (*buttons)[i]->deactivate(true);
            SelectedScreen = i;
            *ListShift = 0;
            update();
        };
        buttons->push_back(MVMenu::spawnButton(bar, places[i], tr(tabs[i].name), open, MV_MENU_BUTTON_DARKEST));
        buttons->back()->inactiveColor = MV_MENU_DEFAULT_LIGHTER_COLOR;
    }
    (*buttons)[SelectedScreen]->deactivate(true);
}

void fillAtmospheres(const ElementRef& view, const Shared<std::string>& search) {
    const auto list = MVMenu::prepareScrollableList(view, {.firstBarSize = 45, .secondBarSize = 80});
    const Shared<ElementRef> field;
    const auto update = [list, field] { listAtmospheres(list, *field); };
    *field = Tools::spawnSearchField(list, search, [update] {
        *ListShift = 0;
        update();
    });
    addTabs(list.firstBar, update);
    const ElementRef& bottom = list.secondBar;
    MVMenu::spawnButton(
        bottom, {5, -38, bottom->size.w - 10, 33}, tr("SHADERSEDITOR"),
        [] {
            Quit();
            ShowShaderControls();
        },
        MV_MENU_BUTTON_TRANS);
    update();
}
}

void Atmospheres::showMain() {
    Tools::openWindow(MainElement, atmospheresPlace,
                      {.fill = [search = Shared<std::string>()](const MoveableWindow& window) {
                          fillAtmospheres(window.view, search);
                      }});
}
void Atmospheres::Quit() { Tools::closeWindow(MainElement); }
