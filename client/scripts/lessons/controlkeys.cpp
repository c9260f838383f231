#include "client/scripts/lessons/controlkeys.h"
#include "client/scripts/rounded.h"
#include "engine/chat.h"
#include "engine/draw.h"
#include "engine/keyboard.h"
#include "engine/text.h"

namespace {

bool isOneOf(std::string_view keys, int key) { return key > 0 && key < 128 && keys.find(char(key)) != keys.npos; }
bool movesCamera(int key) { return isOneOf("wasd", key); }

// Caps fade in with the message. Once one of them was pressed they stay as they are.
struct Cap {
    double x, y, width, outerRadius, innerRadius;
    const char* label;
    double labelX, labelY;
};
void draw(const Cap& cap, double alpha, bool isKnown, bool isHeld) {
    const double face = isKnown ? 0.9 : alpha - 0.1;
    set_color(0.6, 0.6, 0.6, face);
    draw_rounded_quad(cap.x, cap.y, cap.width, 82, cap.outerRadius);
    set_color(0.9, 0.9, 0.9, face);
    draw_rounded_quad(cap.x + 1, cap.y + 1, cap.width - 2, 80, cap.innerRadius);
    const Color letter = isHeld ? Color{0.72, 0.29, 0.29} : Color{0, 0, 0};
    setColor(letter, isKnown ? 1 : alpha);
    for (int bold = 0; bold < 2; ++bold) draw_text(cap.label, cap.labelX, cap.labelY, FONTS::BIG);
}
}

int ControlKeys::key_down_func(int key) {
    if (isOneOf("pqe ", key) || (isOneOf("zxc", key) && !zxc_render)) return 1;
    if (movesCamera(key)) {
        if (!wasd_render) return 1;
        held.insert(key);
        wasd_press = true;
    }
    if (!get_shift_key_state()) return 0;
    if (!shift_render) return 1;
    return pressed_shift = shift_press = true, 0;
}

int ControlKeys::key_up_func(int key) {
    if (key == KEYS::ENTER) hide_chat_button();
    held.erase(key);
    if (!get_shift_key_state()) pressed_shift = false;
    return key == KEYS::ENTER || key == 'p';
}

void ControlKeys::draw_camera_controls(double height, double alpha, bool withShift) const {
    const double top = height / 4;
    const auto isHeld = [this](char key) { return held.contains(key); };
    draw({129, top - 13, 82, 7, 5, "W", 151, top}, alpha, wasd_press, isHeld('w'));
    draw({29, top + 87, 82, 7, 5, "A", 52, top + 100}, alpha, wasd_press, isHeld('a'));
    draw({129, top + 87, 82, 7, 5, "S", 154, top + 100}, alpha, wasd_press, isHeld('s'));
    draw({229, top + 87, 82, 7, 5, "D", 254, top + 100}, alpha, wasd_press, isHeld('d'));
    if (withShift) draw({29, top + 197, 282, 7, 7, "SHIFT", 52, top + 210}, alpha, shift_press, pressed_shift);
}
