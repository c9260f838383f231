#include "client/base/guard.h"
#include "client/menu/menu.h"
#include "client/tools/internal.h"
#include "client/ui/keys.h"
#include "engine/globals.h"
#include "engine/options.h"

// The stored moves in a window over the game: a click plays one on the fighter who is selected.

namespace {

using namespace MoveMemory;

constexpr double ElementHeight = 35, headerHeight = 40, gripHeight = 30;
ElementRef TutorialModeOverlay; // over its grip
bool isQuitAllowed = false;     // in a tutorial
ElementRef Listed;              // the rows' holder

void run(const std::map<std::string, Callback<void()>>& events) {
    for (const auto& [name, event] : std::map(events)) guarded(event);
}

void addHeader(const ElementRef& bar) {
    const double side = headerHeight - 10;
    const double left = TutorialMode ? 10 : side + 15;
    MVMenu::spawnTitle(bar, Area(Area(bar).takeTop(headerHeight), left, 4), tr("MOVEMEMORYTITLE"));
    if (TutorialMode) return;
    const auto button = Tools::spawnIconButton(bar, {8, 5, side, side}, "../textures/menu/general/buttons/addsign.tga",
                                               recordMove, MV_MENU_BUTTON_TRANS);
    MVMenu::displayPopup(button, tr("MOVEMEMORYRECORDINFO"), {.side = POPUP_RIGHT});
}

// ---- Rows

size_t heightOf(const MemoryMove& move) { return move.desc.empty() ? 1 : 2; } // in rows

void confirmDeletion(const MemoryMove& move) {
    MVMenu::showConfirmationWindow([] { return tr("MOVEMEMORYDELETEMOVECONFIRM"); },
                                   [move] {
                                       deleteMove(move);
                                       if (MoveMemory::MainElement) reload();
                                   });
}

// The name, and under it what the player has written about it. Both rows are one button and light up together.
struct MoveButton {
    MemoryMove move;
    double inset;
    Color color;
    Tint shown = Tint(color).share();
    std::weak_ptr<UIElement> halves[2] = {}; // those in view

    void light() {
        int state = BTN_NONE;
        for (const auto& half : halves)
            if (const ElementRef e = half.lock()) state = std::max(state, e->hoverState);
        *shown = state == BTN_DN ? MV_MENU_DEFAULT_LIGHTER_COLOR : state ? MV_MENU_DEFAULT_DARKEST_COLOR : color;
    }
};
struct MoveRow {
    std::shared_ptr<MoveButton> button;
    size_t half = 0; // that it shows
};

std::vector<MoveRow> rowsOf(const std::vector<MemoryMove>& moves, double inset, const Color& color) {
    std::vector<MoveRow> rows;
    for (const MemoryMove& move : moves) {
        const auto button = std::make_shared<MoveButton>(MoveButton{move, inset, color});
        for (size_t i = 0; i < heightOf(move); ++i) rows.push_back({button, i});
    }
    return rows;
}

void addName(const ElementRef& half, const MemoryMove& move) {
    const double side = half->size.h - 4;
    Area name(half, 10);
    if (!TutorialMode) name.takeRight(side, 5);
    MVMenu::spawnLabel(half, name, move.name,
                       {.font = FONTS::MEDIUM, .align = LEFTMID, .maxscale = 0.9, .minscale = 0.7});
    if (TutorialMode) return;
    const ElementRef button = Tools::spawnIconButton(
        half, Area(half, 5, 2).takeRight(side), "../textures/menu/general/buttons/trash.tga",
        [move] { confirmDeletion(move); }, MV_MENU_BUTTON_TRANS);
    button->setRounded(side / 2);
}
void addDescription(const ElementRef& half, const MemoryMove& move) {
    addPart(half, Area(half, 10))
        ->addAdaptedText(move.desc, {.font = FONTS::LMEDIUM,
                                     .align = LEFT,
                                     .maxscale = 0.65,
                                     .minscale = 0.4,
                                     .col1 = MV_MENU_DEFAULT_INACTIVE_COLOR});
}

ElementRef addHalf(const ElementRef& holder, size_t place, const MoveRow& shown) {
    const auto& [button, i] = shown;
    const bool isFirst = i == 0, isLast = i + 1 == heightOf(button->move);
    const ElementRef row = addRow(holder, ElementHeight, place);
    const double top = isFirst ? 2 : 0, bottom = isLast ? 2 : 0;
    const ElementRef half = addPart(row, {row, button->inset, top, button->inset, bottom},
                                    {.bgColor = button->shown,
                                     .shapeType = ROUNDED,
                                     .rounded = {isFirst ? 4 : 0, isLast ? 4 : 0},
                                     .interactive = true,
                                     .clickThrough = true,
                                     .hoverThrough = true});
    button->halves[i] = half;
    half->addMouseUpHandler([b = button] { playMove(b->move); });
    half->addCustomDisplay([b = button] { b->light(); }, true);
    (isFirst ? addName : addDescription)(half, button->move);
    return row;
}

// ---- Suggestions

// As many of the moves for this mod as there is room for.
std::vector<MemoryMove> suggestionsFor(double height) {
    std::vector<MemoryMove> shown;
    double rows = 1; // with the heading
    for (const MemoryMove& move : getSuggestedMoves()) {
        if ((rows + 2) * ElementHeight > height) break;
        rows += double(heightOf(move));
        shown.push_back(move);
    }
    return shown;
}
double suggestionsHeight(const std::vector<MemoryMove>& moves) {
    if (moves.empty()) return 0;
    size_t rows = 1;
    for (const MemoryMove& move : moves) rows += heightOf(move);
    return double(rows) * ElementHeight;
}
void spawnSuggested(const ElementRef& bar, const std::vector<MemoryMove>& moves) {
    const auto [header, suggestions] = inRows({bar, 10}, {headerHeight, suggestionsHeight(moves)});
    const auto block =
        addPart(bar, suggestions, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 4});
    addRow(block, ElementHeight)
        ->addChild({.shift = {10, 4}})
        ->addAdaptedText(tr("MOVEMEMORYSUGGESTEDMOVES"), {.maxscale = 0.8});
    for (size_t place = 1; const MoveRow& row : rowsOf(moves, 2, MV_MENU_DEFAULT_BG_COLOR))
        addHalf(block, place++, row);
}

void spawnList(const ElementRef& holder, const std::vector<MemoryMove>& moves,
               const std::vector<MemoryMove>& suggested = {}) {
    holder->kill(true);
    const double block = suggested.empty() ? 0 : suggestionsHeight(suggested) + 4;
    const auto list = MVMenu::prepareScrollableList(
        holder,
        {.firstBarSize = headerHeight + block, .secondBarSize = headerHeight, .accentColor = MV_MENU_DEFAULT_BG_COLOR});
    addHeader(list.firstBar);
    if (!suggested.empty()) spawnSuggested(list.firstBar, suggested);
    Tools::spawnOption(list.secondBar, {list.secondBar, 5, 5}, tr("MOVEMEMORYRUNFROMBEGINNING"), FirstTurn,
                       [](bool on) { FirstTurn = on; });
    const auto rows = rowsOf(moves, 10, MV_MENU_DEFAULT_DARKER_COLOR);
    const auto build = [holder = list.listingHolder, rows](size_t place) {
        return addHalf(holder, place, rows[place]);
    };
    MVMenu::scrollRows(list, RowsOnDemand{rows.size(), ElementHeight, build});
    Listed = list.listingHolder;
}

void showStored() {
    const auto suggested = suggestionsFor(std::min(MovesHolder->size.h / 4, 5 * ElementHeight));
    std::vector<MemoryMove> others = Storage;
    std::erase_if(others, [&](const MemoryMove& move) {
        return std::ranges::find(suggested, move.id, &MemoryMove::id) != suggested.end();
    });
    spawnList(MovesHolder, others, suggested);
}

void showNone() {
    Area rest(MovesHolder, 20);
    if (!TutorialMode) {
        addHeader(MovesHolder);
        rest.takeTop(headerHeight);
    }
    MVMenu::spawnLabel(MovesHolder, rest, tr("MOVEMEMORYNOMOVESFOUND"));
}

void coverGrip(const ElementRef& window) {
    const double width = window->size.w - (isQuitAllowed ? gripHeight : 0);
    TutorialModeOverlay = window->addChild({.size = {width, gripHeight}, .interactive = true});
}
}

void MoveMemory::spawnOpeners(const ElementRef& holder, const std::vector<MemoryMove>& moves) {
    spawnList(holder, moves);
}

void MoveMemory::showMain() {
    if (!getOpeners() && !TutorialMode) return;
    run(OnOpenedEvents);
    isQuitAllowed = false;
    const auto fill = [](const MoveableWindow& window) {
        MovesHolder = window.view;
        if (TutorialMode) coverGrip(window.window);
        Storage.empty() ? showNone() : showStored();
    };
    Tools::openWindow(MoveMemory::MainElement, Place, {.fill = fill}, [] {
        MovesHolder = TutorialModeOverlay = Listed = nullptr;
        run(OnClosedEvents);
    });
}
void MoveMemory::Quit() { Tools::closeWindow(MoveMemory::MainElement); }
void MoveMemory::reload() {
    const double from = MVMenu::scrolledBy(Listed);
    Quit();
    showMain();
    if (Listed) MVMenu::scrollBy(Listed, from);
}

void MoveMemory::toggleTutorialQuit(bool allowed) {
    isQuitAllowed = allowed;
    if (!TutorialModeOverlay) return;
    TutorialModeOverlay->kill();
    coverGrip(MoveMemory::MainElement);
}

void MoveMemory::Init() {
    add_hook("key_up", HookName, [](int key) {
        if (key != 'm' || HeldWithKey.ctrl || HeldWithKey.alt) return;
        if (MV_MENU_INPUT_ISACTIVE || MV_MENU_MAIN_ISOPEN) return; // it is typed, or the window would stay unseen
        if (MoveMemory::MainElement)
            Quit();
        else if (get_option("movememory") == 1)
            showMain();
    });
    getOpeners();
}
