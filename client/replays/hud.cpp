#include "client/replays/internal.h"
#include "client/tools/tools.h"
#include "client/touch/touch.h"
#include "client/ui/keys.h"
#include "client/ui/stage.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "engine/platform.h"

// The bar's frame: it comes with a replay and goes with it.

using Replays::GameHud, Replays::GameHudRight;

namespace {

constexpr double slideSpeed = 1.65; // a second

double height() { return std::max(65 * MV_MENU_GLOBAL_SCALE, 56.); }
double width() {
    const double margin = is_mobile() ? 2.5 * MVHud::DefaultButtonSize() : std::max(height(), 0.15 * WIN_W - height());
    return std::min(1600., WIN_W - 2 * margin);
}
double shownTop() { return WIN_H - height() - std::max(SAFE_Y, 40.); }
double shownLeft() { return WIN_W - height() - std::max(SAFE_X, 15.); } // of what stands at the right

const WorldState& world() { return UIElement::WorldState; }
bool isAlone() { return world().game_type == GameType::SINGLEPLAYER; }

// ---- What it is made of

ElementRef addArrow(const Area& place, const char* image, int direction) {
    auto button = MVMenu::spawnButton(GameHud.view, place, {}, [direction] { GameHud.PlayQueue(direction); });
    addPart(button, centred(button, place.w * 2 / 3), {.bgImage = image});
    return button;
}

void fill() {
    const double arrow = height() * 2 / 3;
    auto [left, progress, right] = inColumns(GameHud.view, {arrow, REST, arrow}, 10);
    GameHud.prevReplay = addArrow(left, "../textures/menu/general/buttons/arrowleft.tga", -1);
    GameHud.nextReplay = addArrow(right, "../textures/menu/general/buttons/arrowright.tga", 1);
    const double whole = progress.w;
    const Area speed = GameHud.hasCache && !GameHudRight
                           ? progress.takeRight(std::min(std::max(350., 0.1 * whole), 0.5 * whole - 5), 10)
                           : Area();
    Replays::spawnReplayProgressSlider(addPart(GameHud.view, progress));
    if (GameHud.hasCache) Replays::spawnReplaySpeedSlider(GameHudRight ? GameHudRight : addPart(GameHud.view, speed));
}

// It makes room for an open panel of a phone, and for the shader editor.
void slide() {
    static bool gaveWay = false;
    const bool givesWay = MVHud::isPanelOpen() || Atmospheres::isShaderEditorOpen(),
               isAway = GameHud.hidden || givesWay;
    if (std::exchange(gaveWay, givesWay) != givesWay) GameHud.toggleClock = UIElement::clock;
    const double way = slideSpeed * (UIElement::clock - GameHud.toggleClock);
    GameHud.view->moveTo({}, UITween::SineTween(GameHud.view->pos.y, isAway ? WIN_H : shownTop(), way));
    if (GameHudRight) GameHudRight->moveTo(UITween::SineTween(GameHudRight->pos.x, isAway ? WIN_W : shownLeft(), way));
    if (!GameHud.hidden || GameHud.view->pos.y < WIN_H) return;
    GameHud.view->hide();
    if (GameHudRight) GameHudRight->hide();
}

void follow() {
    if (!world().replay_mode)
        GameHud.hidden = true;
    else if (const bool hasCache = get_replay_cache() > 0; hasCache != GameHud.hasCache) {
        GameHud.hasCache = hasCache;
        Replays::spawnReplayAdvancedGui();
    }
    const bool leads = isAlone() && (GameHud.queue || GameHud.offersFolder);
    for (const ElementRef& button : {GameHud.prevReplay, GameHud.nextReplay})
        if (button->isDisplayed() != leads) button->setVisible(leads, true);
    slide();
}

// ---- Coming and going

void toggle(bool isShown) {
    if (GameHud.hidden != isShown) return;
    GameHud.hidden = !isShown;
    GameHud.toggleClock = clock_real();
    if (!isShown) return; // it slides out first
    GameHud.view->show();
    if (GameHudRight) GameHudRight->show();
    if (MVMenu::StatusMessage) MVMenu::StatusMessage->view->reload(); // over it
}

void comeAndGo() {
    static bool played = false;
    const bool plays = get_world_state().replay_mode, isWanted = !is_mobile() || get_option("hud") == 1;
    if (std::exchange(played, plays) && !plays) set_hint_override(); // who fights on needs no keyframes
    if (GameHud.hidden && !GameHud.manualHidden && !Stage::isTaken())
        toggle(plays && get_world_state().game_type == GameType::SINGLEPLAYER && isWanted);
    else if (!GameHud.hidden && plays && !isWanted)
        toggle(false);
}

void beginGame() {
    set_hint_override();
    toggle(false);
    GameHud.queue.reset();
    GameHud.offersFolder = false;
}

// On every layout of keys: code and place.
bool takeKey(int code, int scancode) {
    const bool isNext = code == ']' || code == '}' || scancode == 48,
               isPrevious = code == '[' || code == '{' || scancode == 47;
    if (!HeldWithKey.ctrl || !isAlone() || !(isNext || isPrevious)) return false;
    GameHud.PlayQueue(isNext ? 1 : -1);
    return true;
}
}

void ReplayHud::PlayQueue(int direction) {
    if (!queue || queue->empty()) return direction > 0 ? play_next_replay() : play_prev_replay();
    const ReplayList list = *queue; // which the new game forgets
    const size_t next = (currentQueueIndex + (direction > 0 ? 1 : list.size() - 1)) % list.size();
    if (!ReplaysInternal::hasMod(list[next]->mod)) return Replays::playReplay(*list[next], list, next);
    open_replay(ReplaysInternal::belowReplays(list[next]->filename), cacheMode);
    queue = list;
    currentQueueIndex = next;
}

void Replays::toggleHud(bool isShown) { toggle(isShown); }
void Replays::toggleHud() {
    toggle(GameHud.hidden);
    GameHud.manualHidden = GameHud.hidden;
}

void Replays::spawnReplayAdvancedGui() {
    const ElementRef &view = GameHud.view, &right = GameHudRight;
    const bool isSeen = view->displayed;
    set_hint_override();
    view->kill(true);
    view->size = {width(), height()};
    view->moveTo((WIN_W - width()) / 2, WIN_H); // it slides in from there
    if (right) {
        right->kill(true);
        right->size = {height(), WIN_H - 3.7 * MVHud::DefaultButtonSize()};
        right->moveTo(WIN_W, 1.2 * MVHud::DefaultButtonSize());
    }
    fill();
    if (isSeen) return;
    view->hide();
    if (right) right->hide();
}

void Replays::loadHud() {
    GameHud.hidden = true;
    GameHud.view = UIElement::make({.uiColor = UICOLORWHITE});
    if (is_mobile()) GameHudRight = UIElement::make({.uiColor = UICOLORWHITE});
    GameHud.view->hide();
    spawnReplayAdvancedGui();
    GameHud.view->addCustomDisplay(true, follow);

    add_hook("new_game", HookNameUI, beginGame);
    for (const char* event : {"new_mp_game", "new_game_mp"}) add_hook(event, HookNameUI, [] { set_hint_override(); });
    add_hook("pre_draw", HookNameUI, comeAndGo);
    add_hook("resolution_changed", HookNameUI, spawnReplayAdvancedGui);
    LanguageChanged.listen(spawnReplayAdvancedGui);
    add_hook("key_up", HookNameUI, takeKey);
}
