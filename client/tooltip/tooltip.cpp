#include "client/base/characters.h"
#include "client/base/guard.h"
#include "client/data/texts.h"
#include "client/tools/tools.h"
#include "client/tooltip/internal.h"
#include "engine/appearance.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "engine/platform.h"

// The box beside a joint or a body part.

namespace Tooltip {
namespace {

constexpr Color FractureColor{0.44, 0.41, 1, 1}, DismemberColor{1, 0, 0, 1};
constexpr double margin = 10; // of the texts, and from the window's right and bottom edge

ElementRef HolderElement;
bool GrabDisplayActive = false; // a hand's box is shown: joints have none meanwhile, and no ring

// ---- A box

// The world moves on, and what the box tells is over.
void closeWhenOver(int frame) {
    const WorldState world = get_world_state();
    if (world.replay_mode || world.match_frame != frame || world.selected_player < 0 || MV_MENU_MAIN_ISOPEN) Destroy();
}

// With a row for the state under the name, if it is to have one.
ElementRef spawnTooltipMain(const std::string& name, const Vector3Base& at, bool hasState) {
    const double width = std::max(200., shownWidth(name, FONTS::MEDIUM) + 2 * margin), height = hasState ? 70 : 40,
                 nameHeight = hasState ? height * 2 / 3 : height;
    const ElementRef box = HolderElement->addChild(
        {.size = {width, height}, .bgColor = {1, 1, 1, 0.4}, .shapeType = ROUNDED, .rounded = 4});
    box->moveTo(std::min(at.x + 15, WIN_W - margin - width), std::min(at.y - 5, WIN_H - margin - height));
    box->addChild({.shift = {1, 1}, .bgColor = withAlpha(MV_MENU_DEFAULT_DARKEST_COLOR, 0.6)}, true);
    MVMenu::spawnLabel(box, {margin, 5, width - 2 * margin, nameHeight - 5}, name,
                       {.font = FONTS::MEDIUM, .align = LEFTMID});
    box->addCustomDisplay([frame = get_world_state().match_frame] { closeWhenOver(frame); });
    return box->addChild({.pos = {margin, nameHeight}, .size = {width - 2 * margin, height - nameHeight}});
}

// `draw` draws a mark around the given point.
void showState(UIElement& row, std::string_view text, Callback<void(double x, double y, double radius)> drawMark,
               bool isOutlined = false) {
    const double radius = row.size.h / 2, beside = row.size.h + 5;
    const bool isFromRight = readsFromTheRight();
    drawMark(isFromRight ? row.pos.x + row.size.w - radius : row.pos.x + radius, row.pos.y + radius, radius);
    UITextOptions options{.x = isFromRight ? -beside : beside, .font = FONTS::LMEDIUM, .align = LEFTMID, .scale = 0.7};
    if (isOutlined) options.shadow = 0.2, options.col2 = DismemberColor;
    row.uiText(text, options);
}

// ---- Joints

void drawJointMark(const JointColors& colors, int state, double x, double y, double radius) {
    using namespace JOINT_STATE;
    const auto disk = [&](int color, double size, double start, double sweep) {
        setColor(get_color_rgba(color));
        draw_disk(x, y, 0, size, 0, 1, start, sweep, 0);
    };
    if (state != HOLD) disk(colors.relax ? colors.relax : int(COLORS::RELAX), radius * 2 / 3, 0, 360);
    if (state == RELAX) return;
    const double start = state == FORWARD ? 40 : state == BACK ? 220 : 0;
    disk(colors.force ? colors.force : int(COLORS::HOLD), radius - 0.5, start, state == HOLD ? 360 : 180);
}

// "DISMEMBERED" until the next turn: it can't change before.
void showInjury(const ElementRef& row, const std::string& text, const Color& color) {
    row->addCustomDisplay(true, [row = row.get(), text = upperCase(text), color] {
        showState(
            *row, text,
            [color](double x, double y, double radius) {
                setColor(color);
                draw_disk(x, y, 0, radius, 0, 1, 0, 360, 0);
            },
            true);
    });
}
void showJointState(const ElementRef& row, int player, int joint) {
    row->addCustomDisplay(true, [=, row = row.get()] {
        const JointInfo now = get_joint_info(player, joint);
        showState(*row, now.screen_state, [&](double x, double y, double radius) {
            drawJointMark(get_joint_colors(player, joint), now.state, x, y, radius);
        });
    });
}

// Whether the selection is dealt with here.
bool showTooltipJoint(int player, int joint) {
    if (GrabDisplayActive) return false;
    if (isWheelOpen()) return true;
    Destroy();
    if (get_world_state().replay_mode || !isJoint(joint) || !get_option("tooltip")) return false;
    const ElementRef row =
        spawnTooltipMain(get_joint_info(player, joint).name, get_joint_screen_pos(player, joint), true);
    if (get_joint_dismember(player, joint))
        showInjury(row, tr("TOOLTIPDISMEMBERED"), DismemberColor);
    else if (get_joint_fracture(player, joint))
        showInjury(row, tr("TOOLTIPFRACTURED"), FractureColor);
    else
        showJointState(row, player, joint);
    return true;
}

// ---- Body parts

void drawGripMark(bool isGripping, double x, double y, double radius) {
    const double side = radius;
    set_color(0.9, 0.9, 0.9, 1);
    if (!isGripping) return draw_quad(x - side / 2, y - side / 2, side, side);
    draw_quad(x - side / 2, y + side / 4, side, side / 4);
    set_color(0, 0.7, 0, 1);
    draw_disk(x, y - side / 8, 0, side / 4, 0, 1, 0, 360, 0);
}

void showTooltipBody(int player, int body) {
    DestroyAndDeselect();
    const std::string name = Flames::bodyPartName(body);
    if (get_world_state().replay_mode || name.empty()) return;
    GrabDisplayActive = body == BODYPARTS::R_HAND || body == BODYPARTS::L_HAND;
    const ElementRef row = spawnTooltipMain(name, get_body_screen_pos(player, body), GrabDisplayActive);
    if (!GrabDisplayActive) return;
    row->addCustomDisplay(true, [=, row = row.get()] {
        const bool isGripping = get_grip_info(player, body) != 0;
        showState(*row, isGripping ? "GRABBING" : "UNGRABBING",
                  [=](double x, double y, double radius) { drawGripMark(isGripping, x, y, radius); });
    });
}

// ---- What the player selects

void EnableFocusCam() {
    if (is_mobile()) set_option("focuscam", get_option("camerafocus"));
}

int selectJoint(int player, int joint) {
    if (STORE_VANILLA_PREVIEW) return 0;
    const bool isCrushed = !is_mobile() && player >= 0 && isJoint(joint) &&
                           (get_joint_dismember(player, joint) || get_joint_fracture(player, joint));
    if (!players_accept_input() && !isCrushed) return 0;
    const bool isShown = showTooltipJoint(player, joint);
    EnableFocusCam();
    return isShown && isTouched();
}
void selectBody(int player, int body) {
    if (!players_accept_input() || STORE_VANILLA_PREVIEW) return;
    EnableFocusCam();
    if (get_option("tooltip")) showTooltipBody(player, body);
}
}

bool isJoint(int joint) { return joint >= JOINTS::NECK && joint <= JOINTS::L_ANKLE; }
bool isGripShown() { return GrabDisplayActive; }

ElementRef addToHolder(UIElementOptions options) { return HolderElement->addChild(std::move(options)); }
void Destroy() { HolderElement->kill(true); }
void DestroyAndDeselect() {
    GrabDisplayActive = false;
    Destroy();
    TouchDeselect();
}

void Init() {
    if (!HolderElement) HolderElement = UIElement::make({.globalid = MV_TOOLTIP_GLOBALID, .size = {0, 0}});
    DestroyAndDeselect();
    remove_hooks(HookName);
    add_hook("joint_select", HookName, selectJoint);
    add_hook("body_select", HookName, selectBody);
    if (is_mobile()) addTouchHooks();
    for (const char* event : {"enter_frame", "exit_freeze", "leave_game", "new_game"})
        add_hook(event, HookName, DestroyAndDeselect);
    add_hook("player_select", HookName, [] {
        DestroyAndDeselect();
        EnableFocusCam();
    });
}
}
