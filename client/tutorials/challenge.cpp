#include "client/base/helpers.h"
#include "client/rooms/rooms.h"
#include "client/tools/tools.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/world.h"
#include <algorithm>
#include <ranges>

// The fourth lesson: a fight against Uke, who has learnt his moves from the best.

using namespace TutorialsInternal;

namespace {

struct UkeMove : MemoryMove {
    std::string message; // the key of what he says about it
};
const std::vector<UkeMove>& allMoves() {
    const auto move = [](const char* name, const char* desc, const char* message,
                         const std::vector<std::string_view>& turns) {
        return UkeMove{Tutorials::makeMove(name, desc, "aikido", turns), message};
    };
    static const std::vector<UkeMove> moves = {
        move("H-Kick", "Hollin's aikido kick", "HOLLINKICK",
             {"32332331333322333333 10", "32332331333322333333 10", "32332331333322333333 00",
              "32333331333321333333 00", "32333331333323333333 00"}),
        move("Kick lift", "Pippard's infamous aikido kick lift", "PIPPARDKICK",
             {"11121322441422122322 01", "11131322211122121322 01", "14214114211112122114 01"}),
        move("Floor throw", "Aikido throw by wrenhold", "WRENHOLDTHROW",
             {"44442442444422442244 00", "32334334343323413333 11", "31231322343321221431 11",
              "31221122243312221431 11", "31221222243322124421 11", "31221212222311222422 11"}),
        move("Saffo's Kick Lift", "Aikido kick lift by Saffo", "SAFFOKICKLIFT",
             {"32232331331322213233 10", "32232331331322213133 10", "32232231331311233133 10",
              "32232234331311233133 10"}),
        move("Floor push", "Wrenhold's aikido floor push", "WRENHOLDPUSH",
             {"44442442444422442244 00", "32334334333333414333 11", "32322331133333211433 11",
              "32322331133333221133 11", "32122331123133221133 11", "32122331123133221133 11",
              "32122321121133241423 11"}),
        move("Dojo push", "Wrenhold's aikido dojo push", "WRENHOLDPUSH2",
             {"42242144444424244444 00", "42242244444424214444 10", "41241242244411121141 11",
              "41241242244411121141 11", "41141242144421111141 11"})};
    return moves;
}

// Both last until the game is closed.
std::optional<UkeMove> FIGHTUKE_MOVE; // the last one
bool MOVEMEMORY_USED = false;         // the player has looked for help there
bool hasFought = false;               // he has, in the last fight

bool isEndless() { // who has won before fights on for as long as he likes
    return Tutorials::getConfig().next > lessonNumber().value_or(0);
}

void chooseMove() {
    usage_event("tutorial4fight");
    FIGHTUKE_MOVE = allMoves()[table::randomPlace(allMoves().size())];
    MoveMemory::playMove(*FIGHTUKE_MOVE, uke, false);
}

// Which of the steps that follow fits the fight's end.
int stepsToSkip(bool hasWon, bool endless) {
    if (hasWon) return endless ? 6 : 8;
    return GAME_COUNT == 1 && !MOVEMEMORY_USED && !endless ? 2 : 0;
}

bool hasBegun() {
    const auto isMoved = [](int joint) { return get_joint_info(tori, joint).state != JOINT_STATE::HOLD; };
    return std::ranges::any_of(std::views::iota(0, int(JOINTS::L_ANKLE) + 1), isMoved);
}
void standStill(const std::vector<BodyInfo>& stance) {
    for (size_t i = 0; i < stance.size(); ++i) {
        const int body = int(i);
        set_body_pos(uke, body, stance[i].pos.x, stance[i].pos.y, stance[i].pos.z);
        set_body_rotation_m(uke, body, stance[i].rot);
        set_body_linear_vel(uke, body, 0, 0, 0);
        set_body_angular_vel(uke, body, 0, 0, 0);
    }
    MoveMemory::stopMove(uke);
    for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) set_joint_state(uke, joint, JOINT_STATE::HOLD);
    for (const int hand : {BODYPARTS::R_HAND, BODYPARTS::L_HAND}) set_grip_info(uke, hand, 0);
}
void beginMoveAnew() {
    const bool wasFirst = std::exchange(MoveMemory::FirstTurn, true);
    MoveMemory::playMove(*FIGHTUKE_MOVE, uke, false);
    MoveMemory::FirstTurn = wasFirst;
}
bool isFought() {
    if (hasFought || !hasBegun()) return hasFought;
    if (!MoveMemory::PlaybackActive[uke]) beginMoveAnew();
    return hasFought = true;
}

// Uke would fall over his own opener. Once the player has run a turn without fighting him, he stands and waits.
void awaitFight(const ElementRef& view) {
    hasFought = false;
    await(view, isFought);
    std::vector<BodyInfo> stance;
    for (int body = BODYPARTS::HEAD; body <= BODYPARTS::L_FOOT; ++body) stance.push_back(get_body_info(uke, body));
    add_hook("enter_frame", Tutorials::StepHook, [stance] {
        if (!isFought()) standStill(stance);
    });
}

void challengeUke(const ElementRef& view, const ReqTable& reqTable) {
    chooseMove();
    awaitFight(view);
    MVHud::SetTutorialHubOverride([view] { MVHud::showLessonHub(view, [] { MOVEMEMORY_USED = true; }); });
    view->atEnd([] { MVHud::SetTutorialHubOverride(nullptr); });
    add_hook("key_up", Tutorials::StepHook, [](int key) {
        if (isModifierHeld()) return 1;
        if (key == 'm') MOVEMEMORY_USED = true;
        return 0;
    });
    awaitGameEnd(view, [=, endless = isEndless()] {
        const bool hasWon = get_world_state().winner == WorldStateWinner::TORI;
        if (hasWon && !MoveMemory::isMoveStored(*FIGHTUKE_MOVE)) {
            FIGHTUKE_MOVE->writeToFile();
            MoveMemory::getOpeners();
        }
        reqTable->skip = stepsToSkip(hasWon, endless);
        Tutorials::reqDelay(view, reqTable, 0);
    });
}

void setUkeMessage(const ElementRef& view, const ReqTable& reqTable) {
    const std::string* said = FIGHTUKE_MOVE && !hasFought ? Tutorials::getMessage("WAITED") : nullptr;
    if (FIGHTUKE_MOVE && !said) said = Tutorials::getMessage(FIGHTUKE_MOVE->message);
    Tutorials::showMessage(view, reqTable, said, "Uke");
}

void setChallengeIntro(const ElementRef& view, const ReqTable& reqTable) {
    if (isEndless()) Tutorials::CurrentStep->skip = 6;
    Tutorials::reqDelay(view, reqTable, 0);
}

void endingScreen() {
    RoomList::RefreshIfNeeded();
    const auto button = [](const char* title, double size, const char* image, Callback<void()> action) {
        return MenuSectionButton{.title = title, .image = image, .size = size, .action = std::move(action)};
    };
    Tutorials::showTutorialEnd(
        {button("Keep fighting Uke to train your skills and unlock new moves", 0.5, "../textures/menu/tutorial4.tga",
                [id = Tutorials::CurrentTutorial] { Tutorials::runTutorial(id); }),
         button("Put your skills against real players online", 0.25, "../textures/menu/matchmaking.tga",
                Tutorials::beginnerConnect),
         button("Return to main menu", 0.25, "../textures/menu/multiplayer.tga", Tutorials::quit)});
}

// From that frame on the game may begin anew by itself.
void watchGameEnd(int last) {
    add_hook("draw2d", Tutorials::StaticHook, [last, isRaised = false]() mutable {
        const int frame = UIElement::WorldState.match_frame;
        if (frame >= last && !TUTORIAL_LEAVEGAME)
            TUTORIAL_LEAVEGAME = isRaised = true;
        else if (isRaised && frame >= 1 && frame < last)
            TUTORIAL_LEAVEGAME = isRaised = false;
    });
}
}

std::vector<MemoryMove> Tutorials::ukeMoves() { return {allMoves().begin(), allMoves().end()}; }

void TutorialsInternal::awaitGameEnd(const ElementRef& view, Callback<void()> ended) {
    remove_hook("draw2d", Tutorials::StaticHook); // of the game before
    add_hook("leave_game", Tutorials::StaticHook, [] { return TUTORIAL_LEAVEGAME; });
    const auto isOver = std::make_shared<bool>(false);
    add_hook("end_game", Tutorials::StepHook, [isOver] { *isOver = true; });
    await(view, [=, begun = UIElement::clock] {
        const WorldState& world = UIElement::WorldState;
        if (UIElement::clock <= begun || (world.winner == WorldStateWinner::NONE && !*isOver)) return false;
        ++GAME_COUNT;
        watchGameEnd(world.match_frame + Tutorials::afterwards);
        ended();
        return true;
    });
}

StepFunctions TutorialsInternal::challenge() {
    return {{"ChallengeUke", challengeUke},
            {"FreezeGame", freeze_game},
            {"SetUkeMessage", setUkeMessage},
            {"SetChallengeIntro", setChallengeIntro},
            {"EndingScreen", endingScreen}};
}
