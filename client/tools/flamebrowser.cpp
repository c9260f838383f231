#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/request.h"
#include "client/tools/internal.h"
#include "engine/network.h"

// Flames that players have forged, as the server knows them, and those that the player keeps.

namespace {

using namespace Flames;

std::map<int, FlamePreview> FLAMES_BROWSER_INFO; // by the slots
std::optional<FlameSearch> FLAMES_SEARCH_DATA;

// ---- Replies

size_t tabsIn(std::string_view line) { return size_t(std::ranges::count(line, '\t')); }

// ---- Asking for them

void lookUp(const WindowRef& w, const std::string& id, const ElementRef& cover, bool endsSearch) {
    Request::send({.call = [id] { download_server_info("flame_fetch_settings" + param("flameid", id)); },
                   .name = "flameidfetch",
                   .during = cover,
                   .success =
                       [=, slot = FLAMES_CURRENT_FLAMEID](const std::string& reply) {
                           FlamePreview preview = readPreview(reply);
                           preview.id = id;
                           FLAMES_BROWSER_INFO[slot] = preview;
                           if (endsSearch) FLAMES_SEARCH_DATA.reset();
                           if (FLAMES_MENU_MODE == FLAMES_MODE_BROWSER) showMode(w, FLAMES_MODE_BROWSER);
                       },
                   .failureText = tr("ERRORTRYAGAIN")});
}
// Until the answer comes, or the browser is left: its buttons go then.
ElementRef coverList(const WindowRef& w) {
    const auto cover = w->list.listingView->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR_TRANS, .interactive = true});
    MVMenu::displayLoadingMark(cover, tr("NETWORKLOADING"));
    w->list.secondBar->addChild({})->atEnd([cover] { cover->kill(); });
    return cover;
}

void search(const WindowRef& w, const ElementRef& field, const ElementRef& button) {
    const std::string query = *field->textfieldstr;
    if (query.empty()) return;
    Tools::leaveField(*field);
    for (const ElementRef& control : {field, button}) control->deactivate(true);
    const auto end = [=] {
        field->clearTextfield();
        for (const ElementRef& control : {field, button}) control->activate(true);
    };
    const auto tell = [end](const std::string& text) {
        end();
        MVMenu::showStatusMessage(text);
    };
    Request::send({.call = [query] { download_server_info("flame_search" + param("search", query)); },
                   .name = "flamesearch",
                   .during = coverList(w),
                   .success =
                       [=](const std::string& reply) {
                           end();
                           FlameSearch found = readSearch(reply);
                           if (found.isEmpty()) return MVMenu::showStatusMessage(tr("FLAMESSEARCHNONEFOUND"));
                           found.query = query;
                           FLAMES_BROWSER_INFO.erase(FLAMES_CURRENT_FLAMEID);
                           FLAMES_SEARCH_DATA = found;
                           showMode(w, FLAMES_MODE_BROWSER);
                       },
                   .refused = tell,
                   .failure = [=] { tell(tr("REQUESTUNKNOWNERROR")); }});
}

// ---- The browser

void addText(const ElementRef& row, double from, double to, std::string_view text, int align, double scale = 0.7) {
    const double w = row->size.w - 20;
    MVMenu::spawnLabel(row, {10 + from * w, 3, (to - from) * w - 5, row->size.h - 6}, text,
                       {.font = FONTS::LMEDIUM, .align = align, .maxscale = scale});
}

void addIdRow(const WindowRef& w, const std::string& id) {
    const ElementRef row = w->addRow();
    addText(row, 0, 0.5, tr("STOREFLAMEID"), LEFTMID);
    const Shared<std::string> text = id;
    const auto place = addPart(row, inColumns({row, 10, 5}, {REST, REST})[1], {.shapeType = ROUNDED, .rounded = 4});
    const auto field = MVMenu::spawnTextField2(place, {}, text, tr("STOREFLAMEID"),
                                               {.textScale = 0.7,
                                                .isNumeric = true,
                                                .allowNegative = false,
                                                .inputType = KEYBOARD_INPUT::NUMBERPAD,
                                                .returnKeyType = KEYBOARD_RETURN::SEARCH});
    field->addEnterAction([w, row, text, f = field.get()] {
        if (text->empty()) return;
        Tools::leaveField(*f);
        const auto cover = row->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true});
        MVMenu::displayLoadingMarkSmall(cover, tr("NETWORKLOADING"), FONTS::LMEDIUM, 20, 0.7);
        lookUp(w, *text, cover, true);
    });
}

std::string forgedAndOwned(const FoundFlame& flame, int section) {
    const std::string forged = tr("STOREFLAMEFORGEDBY") + " " + flame.forger,
                      owned = tr("STOREITEMOWNEDBY") + " " + flame.owner;
    if (section == FlameSearch::FORGER) return owned;
    if (section == FlameSearch::OWNER) return forged;
    return flame.forger == flame.owner ? tr("FLAMESFORGEDANDOWNEDBY") + " " + flame.forger : forged + "\n" + owned;
}

void addFound(const WindowRef& w, const FoundFlame& flame, int section, bool isShown) {
    const ElementRef row = w->addRow();
    const auto button = Tools::spawnRowButton(row, Area(row, 5, 2));
    if (isShown) button->bgColor = MV_MENU_DEFAULT_DARKER_ORANGE;
    addText(button, 0, 0.5, flame.name, LEFTMID, 0.75);
    addText(button, 0.5, 1, forgedAndOwned(flame, section), RIGHTMID, 0.6);
    button->addMouseUpHandler([w, id = flame.id] { lookUp(w, id, coverList(w), false); });
}

// Gives the row of the flame that is shown, or the first one.
size_t addResults(const WindowRef& w, const std::string& shownId) {
    size_t shown = 0;
    const FlameSearch& data = *FLAMES_SEARCH_DATA;
    const std::string quoted = "\"" + data.query + "\"";
    const std::array headings = {tr("FLAMESSEARCHNAME1") + " " + quoted + " " + tr("FLAMESSEARCHNAME2"),
                                 tr("FLAMESSEARCHFORGER") + " " + data.query,
                                 tr("FLAMESSEARCHOWNER") + " " + data.query};
    w->addRow();
    addText(w->addRow(), 0, 1, tr("FLAMESSEARCHRESULTS") + " " + quoted + ":", LEFTMID, 0.85);
    for (int section = 0; section < FlameSearch::SECTIONS; ++section) {
        const auto& found = data.found[size_t(section)];
        if (found.empty()) continue;
        addText(w->addRow(), 0, 1, "- " + headings[size_t(section)] + ":", LEFTMID);
        for (const FoundFlame& flame : found) {
            if (!shown && flame.id == shownId) shown = w->rows().size();
            addFound(w, flame, section, flame.id == shownId);
        }
    }
    return shown;
}

// ---- The stored ones

void confirmRemoval(const WindowRef& w, const StoredFlame& flame) {
    const auto question = [name = flame.name] {
        return tr("FLAMESDELETESTOREDCONFIRM") + " (" + name + ")?\n" + tr("CONFIRMACTIONCANNOTBEUNDONE");
    };
    MVMenu::showConfirmationWindow(question,
                                   [w, flame] {
                                       removeStored(flame);
                                       if (FLAMES_MENU_MODE != FLAMES_MODE_BROWSER_STORED) return;
                                       const ElementRef& rows = w->list.listingHolder;
                                       const double from = MVMenu::scrolledBy(rows);
                                       showMode(w, FLAMES_MODE_BROWSER_STORED);
                                       MVMenu::scrollBy(rows, from);
                                   },
                                   {.globalid = MV_MENU_HUB_GLOBALID});
}

void useStored(const WindowRef& w, const StoredFlame& stored) {
    FlameSettings& flame = currentFlame() = {};
    for (size_t id = 0; id < std::min(flame.size(), stored.values.size()); ++id) {
        const FlameParameter& parameter = getFlameParameters()[id];
        flame[id] = std::clamp(stored.values[id], parameter.min, parameter.max);
    }
    showMode(w, FLAMES_MODE_FORGER);
}

void addStored(const WindowRef& w, const StoredFlame& flame) {
    const ElementRef row = w->addRow();
    const double side = row->size.h - 8;
    Area rest(row, 5, 2, 8, 2);
    const Area bin = rest.takeRight(side, 5);
    const auto button = Tools::spawnRowButton(row, rest);
    const std::string part = bodyPartName(flame.values[0]);
    addText(button, 0, 0.62, flame.name, LEFTMID, 0.75);
    addText(button, 0.62, 1, tr("FLAMESBODYPARTFOR") + " " + withinLine(part), RIGHTMID, 0.6);
    button->addMouseUpHandler([w, flame] { useStored(w, flame); });
    Tools::spawnIconButton(row, centred(bin, side), "../textures/menu/general/buttons/trash.tga",
                           [w, flame] { confirmRemoval(w, flame); });
}

void beginList(const WindowRef& w) {
    w->list.listingHolder->kill(true);
    w->list.listingHolder->moveTo(0, 0);
}
}

bool FlameSearch::isEmpty() const {
    return std::ranges::all_of(found, [](const auto& section) { return section.empty(); });
}

FlamePreview Flames::readPreview(std::string_view reply) {
    FlamePreview preview;
    const auto add = [&](std::string_view title, std::string_view value) {
        preview.displayInfo.emplace_back(title, std::string(value));
    };
    for (const std::string_view line : linesOf(reply)) {
        const size_t end = std::min(line.find(';'), line.size());
        const std::string_view word = line.substr(0, end), value = line.substr(std::min(end + 1, line.size()));
        if (end == line.size()) continue;
        if (word == "FLAME")
            preview.settings = valuesIn(value);
        else if (word == "FLAMENAME")
            add("FLAMESFLAMENAME"_key, value);
        else if (word == "FLAMEDATE")
            add("FLAMESFORGEDATE"_key, value);
        else if (word == "FLAMEOWNER")
            add("FLAMESOWNER"_key, value);
        else if (word == "FLAMEFORGED") { // "Some_One 2800"
            const auto values = valuesOf(value);
            add("STOREFLAMEFORGEDBY"_key, values.empty() ? "" : values[0]);
            if (values.size() > 1) add("FLAMESSPAWNCOST"_key, numberFormat(std::string(values[1])) + " QC");
        }
    }
    return preview;
}

FlameSearch Flames::readSearch(std::string_view reply) {
    constexpr std::string_view sections[] = {"SEARCHNAMES;", "SEARCHFORGER;", "SEARCHOWNER;"};
    FlameSearch search;
    std::vector<FoundFlame>* section = nullptr;
    std::optional<size_t> fields; // as many as the first row has
    for (const std::string_view line : linesOf(reply)) {
        const auto begun = std::ranges::find_if(sections, [&](std::string_view tag) { return line.starts_with(tag); });
        if (begun != std::end(sections)) {
            section = &search.found[size_t(begun - sections)];
            continue;
        }
        if (!section || line.empty()) continue;
        if (!fields) fields = tabsIn(line);
        if (*fields < 4 || tabsIn(line) < *fields) continue;
        FoundFlame flame;
        LineReader(line) >> flame.id >> flame.name >> flame.forger >> flame.owner;
        if (!flame.owner.empty()) section->push_back(flame);
    }
    return search;
}

void Flames::forgetFound() {
    FLAMES_BROWSER_INFO.clear();
    FLAMES_SEARCH_DATA.reset();
}

void Flames::addSearch(const WindowRef& w, const ElementRef& bar) {
    const auto [text, button] = inColumns(bar, {REST, std::min(110., bar->size.w / 3)}, 6);
    const auto field =
        MVMenu::spawnTextField2(addPart(bar, text, {.shapeType = ROUNDED, .rounded = 4}), {}, w->search,
                                tr("FLAMESSEARCHFLAMES"), {.textScale = 0.7, .returnKeyType = KEYBOARD_RETURN::SEARCH});
    const Shared<ElementRef> start;
    *start = MVMenu::spawnButton(
        bar, button, tr("BUTTONSEARCH"), [=] { search(w, field, *start); }, MV_MENU_BUTTON_TRANS);
    (*start)->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    field->addEnterAction([=, f = field.get()] { search(w, f->shared_from_this(), *start); });
}

void Flames::sendPreview() {
    const auto found = FLAMES_BROWSER_INFO.find(FLAMES_CURRENT_FLAMEID);
    if (found == FLAMES_BROWSER_INFO.end()) return;
    const std::vector<int>& settings = found->second.settings;
    for (size_t id = 0; id < std::min(settings.size(), size_t(FlameSettingId::NUM_FLAME_SETTINGS)); ++id)
        set_flame_setting(int(id), settings[id], FLAMES_CURRENT_FLAMEID);
}

void Flames::spawnBrowseMenu(const WindowRef& w) {
    beginList(w);
    const auto found = FLAMES_BROWSER_INFO.find(FLAMES_CURRENT_FLAMEID);
    const FlamePreview preview = found == FLAMES_BROWSER_INFO.end() ? FlamePreview() : found->second;
    addIdRow(w, preview.id);
    sendPreview();
    for (const auto& [title, value] : preview.displayInfo) {
        const ElementRef row = w->addRow();
        addText(row, 0, 0.5, tr(title), LEFTMID);
        addText(row, 0.5, 1, value, RIGHTMID);
    }
    const size_t shown = FLAMES_SEARCH_DATA ? addResults(w, preview.id) : 0;
    MVMenu::scrollRows(w->list, w->rows());
    MVMenu::scrollIntoView(w->list.listingHolder, double(shown) * Window::rowHeight, Window::rowHeight);
}

void Flames::spawnBrowseMenuStored(const WindowRef& w) {
    beginList(w);
    for (const StoredFlame& flame : readStored()) addStored(w, flame);
    if (w->rows().empty()) addText(w->addRow(), 0, 1, tr("NOFILESFOUND") + " :(", CENTERMID);
    MVMenu::scrollRows(w->list, w->rows());
}
