#include "client/scripts/lessons/tooltips.h"
#include "client/ui/text.h"
#include "engine/camera.h"
#include "engine/draw.h"
#include "engine/text.h"
#include "engine/world.h"

namespace {

void drawRow(std::string_view text, double x, double y, double grey, const Color& ink) {
    set_color(grey, grey, grey, 0.8);
    draw_quad(x, y, 200, 30);
    setColor(ink, 1);
    draw_text(asSeen(text), x + 10, y + 2, FONTS::MEDIUM);
}
void drawTooltip(const Vector3Base& pos, std::string_view name, std::string_view state) {
    drawRow(name, pos.x + 30, pos.y + 10, 0.7, {0, 0, 0});
    drawRow(state, pos.x + 30, pos.y + 40, 0.8, {0, 0.3, 0});
}
}

void LessonTooltips::set_joint_tooltip(int player, int id) {
    joint = {};
    if (player == tori && id >= 0) joint = {id, get_joint_info(tori, id).name, get_joint_screen_pos(tori, id)};
    if (joint.name == "Abs") joint.name = "ABS";
}
void LessonTooltips::set_hand_tooltip(int player, int body) {
    hand = {};
    if (player == tori && (body == BODYPARTS::L_HAND || body == BODYPARTS::R_HAND))
        hand = {body, body == BODYPARTS::L_HAND ? "Left hand" : "Right hand", get_body_screen_pos(tori, body)};
}

void LessonTooltips::draw() const {
    if (isOverHand()) drawTooltip(hand.pos, hand.name, get_grip_info(tori, hand.id) ? "GRAB" : "RELEASE");
    if (isOverJoint()) drawTooltip(joint.pos, joint.name, get_joint_info(tori, joint.id).screen_state);
}
