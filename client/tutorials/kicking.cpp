#include "client/data/texts.h"
#include "client/tools/tools.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "engine/platform.h"

// The third lesson: turns are planned ahead, and good openers are kept.

using namespace TutorialsInternal;

namespace {

const std::vector<MemoryMove>& demonstrationMoves() {
    static const std::vector<MemoryMove> moves = {
        Tutorials::makeMove("Noobclap", "Simple hand clap move", "", {"33332332333333333333 11"}),
        Tutorials::makeMove("Right Uppercut", "Two-turn punch", "",
                            {"34333343233333333233 00", "34233323133323331233 00"}),
        Tutorials::makeMove("High Kick", "High left leg kick", "",
                            {"33213332323323323322 00", "33213331323323323322 00"})};
    return moves;
}

void awaitMoveMemory(const ElementRef& view, bool isOpening, Callback<void()> done) {
    constexpr const char* name = "tutorial3movememory";
    auto& events = isOpening ? MoveMemory::OnOpenedEvents : MoveMemory::OnClosedEvents;
    events[name] = std::move(done);
    view->atEnd([&events] { events.erase(name); });
    if (!isOpening) MoveMemory::toggleTutorialQuit(true);
}

StepFunction requireKeyPress(char key, bool withCap) {
    return [=](const ElementRef& view, const ReqTable& reqTable) {
        if (key == 'm') MoveMemory::TutorialMode = true;
        waitForKey(view, reqTable, {.key = key, .cap = withCap ? std::optional(keyCapPlace(key)) : std::nullopt});
    };
}

// Its window's button closes it, too.
void requireClosing(const ElementRef& view, const ReqTable& reqTable) {
    requireKeyPress('m', false)(view, reqTable);
    awaitMoveMemory(view, false, [reqTable, key = reqTable->records.back()] { Tutorials::meet(reqTable, key); });
}

// ---- The same by touch: the hub's button leads to the move memory.

StepFunction requireMoveMemory(bool isOpening) {
    return [isOpening](const ElementRef& view, const ReqTable& reqTable) {
        const RequirementRef requirement = Tutorials::addRequirement("waitmovememory", reqTable);
        const auto done = [=] { Tutorials::meet(reqTable, requirement); };
        awaitMoveMemory(view, isOpening, done);
        MVHud::SetTutorialHubOverride([=] { MVHud::showLessonHub(view, done); });
        view->atEnd([] { MVHud::SetTutorialHubOverride(nullptr); });
        addRing(view, MVHud::HubButtonHolder);
    };
}

// The teacher makes room for the buttons, and comes back.
StepFunction moveMessage(bool isUp) {
    return [isUp] {
        static std::optional<double> before;
        const ElementRef& window = Tutorials::MessageView;
        window->updatePos();
        const double room = MVHud::HoldAllButtonHolder->size.h;
        if (isUp) before = window->pos.y;
        slideTo(window, {}, isUp ? *before - room : before.value_or(window->pos.y + room));
    };
}

// ---- What is kept

// The window can be looked at, and not used.
void showMovememoryMoves() {
    MoveMemory::TutorialMode = true;
    for (const MemoryMove& move : demonstrationMoves())
        if (!MoveMemory::isMoveStored(move)) move.writeToFile();
    MoveMemory::Quit();
    MoveMemory::showMain();
    const ElementRef window = MoveMemory::MainElement;
    if (!window) return;
    const auto fill = [w = window.get()] {
        MoveMemory::spawnOpeners(MoveMemory::MovesHolder, demonstrationMoves());
        w->addChild({.interactive = true});
    };
    fill();
    listen(window, "resolution_changed", fill); // after the window has its own moves again
    LanguageChanged.listen(window, fill);
}
}

MemoryMove Tutorials::makeMove(std::string name, std::string desc, std::string mod,
                               const std::vector<std::string_view>& turns) {
    MemoryMove move{.name = std::move(name), .desc = std::move(desc), .mod = std::move(mod)};
    for (const std::string_view turn : turns) {
        MemoryMove::Turn& states = move.movements[int(move.movements.size()) + 1];
        for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) states[joint] = turn[size_t(joint)] - '0';
        states[MemoryMove::RIGHT_GRIP] = turn[21] - '0';
        states[MemoryMove::LEFT_GRIP] = turn[22] - '0';
    }
    return move;
}

StepFunctions TutorialsInternal::kicking() {
    StepFunctions functions = {{"RequireKeyPressCShow", requireKeyPress('c', true)},
                               {"RequireKeyPressC", requireKeyPress('c', false)},
                               {"RequireKeyPressMShow", requireKeyPress('m', true)},
                               {"RequireKeyPressM", requireClosing},
                               {"RequireKeyPressSpaceShow", requireKeyPress(' ', true)},
                               {"RequireKeyPressSpace", requireKeyPress(' ', false)},
                               {"ShowMovememoryMoves", showMovememoryMoves},
                               {"HideMovememoryMoves", MoveMemory::Quit},
                               {"CheckJointStateChange",
                                [](const ElementRef& view, const ReqTable& reqTable) {
                                    waitForJointChange(view, reqTable, "jointstatecheck");
                                }},
                               {"MoveMessageViewMobile", [] {}},
                               {"MoveMessageViewMobileBack", [] {}}};
    if (!is_mobile()) return functions;
    functions["RequireKeyPressCShow"] = functions["RequireKeyPressC"] = waitForHoldAll;
    functions["RequireKeyPressMShow"] = requireMoveMemory(true);
    functions["RequireKeyPressM"] = requireMoveMemory(false);
    functions["RequireKeyPressSpaceShow"] = functions["RequireKeyPressSpace"] = waitForReady;
    functions["MoveMessageViewMobile"] = moveMessage(true);
    functions["MoveMessageViewMobileBack"] = moveMessage(false);
    return functions;
}
