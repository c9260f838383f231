#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/keyboard.h"
#include "engine/text.h"
#include "engine/window.h"
#include "standin/input.h"
#include "standin/service/network.h"
#include "standin/talk/console.h"
#include "standin/talk/panel.h"
#include "standin/talk/textline.h"
#include "standin/talk/words.h"
#include "standin/window.h"
#include <algorithm>
#include <deque>

using panel::fill, panel::use;

namespace {

struct Box {
    std::string message, yes;
    Callback<void()> action, refusal;
    Callback<void(std::string_view)> named; // instead of it, where the box asks for a name
    bool mayBeEmpty = false;                // that name
    bool isRequest = false;                 // the action is the answer to a request that waits for it
    TextLine name{.most = 32};

    WindowSize laidFor; // the window when these were made:
    double width = 0, height = 0;
    std::vector<std::string> rows;
    double scale = 1; // of the message, so that all of it can be read
};
std::deque<Box> boxes; // the first one is shown

std::string note; // by tell
double noteEnds = 0;

constexpr Color veil{0, 0, 0, 0.55}, ground{0.67, 0.11, 0.11, 1}, edge{0.55, 0.05, 0.05, 1},
    hovered{0.8, 0.25, 0.25, 1}, ink{0.1, 0.08, 0.08, 1}, white{1, 1, 1, 1},
    slate{0.25, 0.03, 0.04, 1}; // dark, as the colours in the client's messages are light
constexpr double gap = 12, margin = 24, buttonHeight = 48, fieldHeight = 34, choiceHeight = 24;
constexpr int font = 4; // keeps its size in every language

void write(std::string_view text, const Color& color, double middle, double y, double scale = 1, int face = font) {
    use(color);
    draw_text_angle_scale(text, middle - get_string_length(text, face) * scale / 2, y, 0, scale, face);
}

Area areaOf(Box& box) {
    const WindowSize size = get_window_size();
    if (size.width != box.laidFor.width || size.height != box.laidFor.height) {
        box.laidFor = size;
        constexpr double sides = 2 * gap + 2 * margin, usual = 620;
        const double widest = std::min(std::max(usual, 0.65 * size.width), size.width - 40.);
        box.width = std::min(usual, widest);
        // The client may have broken its lines, for a box of half the window.
        for (const std::string& row : wrapped(box.message, font, widest - sides))
            box.width = std::max(box.width, std::ceil(get_string_length(row, font)) + sides);
        const double around = buttonHeight + 3 * gap + 2 * margin + (box.named ? fieldHeight + gap : 0);
        for (box.scale = 1; box.scale > 0.3; box.scale -= 0.1) {
            box.rows = wrapped(box.message, font, (box.width - sides) / box.scale);
            box.height = double(box.rows.size()) * choiceHeight * box.scale + around;
            if (box.height <= size.height - 40) break;
        }
    }
    return {(size.width - box.width) / 2, (size.height - box.height) / 2, box.width, box.height};
}
// On either side of the window's middle: the client tells the answer by the pointer's half.
Area button(const Area& box, bool yes) {
    const double w = (box.w - 3 * gap) / 2;
    return {yes ? box.x + w + 2 * gap : box.x + gap, box.y + box.h - buttonHeight - gap, w, buttonHeight};
}
void drawButton(const Area& area, std::string_view text) {
    const bool under = area.holds(input::x, input::y);
    fill(area, under ? hovered : edge);
    if (under) window.cursor = 1;
    write(localize_rtl(text), white, area.x + area.w / 2, area.y + (area.h - choiceHeight) / 2, 1, FONTS::MEDIUM);
}

void drawBox(Box& box) {
    const Area area = areaOf(box);
    use(veil);
    draw_quad(0, 0, layoutWidth(), layoutHeight());
    fill({area.x - 2, area.y - 2, area.w + 4, area.h + 4}, edge, 8);
    fill(area, ground);
    fill({area.x + gap, area.y + gap, area.w - 2 * gap, area.h - 3 * gap - buttonHeight}, slate);
    double y = area.y + gap + margin;
    for (const std::string& row : box.rows) {
        write(row, white, area.x + area.w / 2, y, box.scale);
        y += choiceHeight * box.scale;
    }
    if (box.named) {
        const Area field{area.x + gap + margin, y + gap, area.w - 2 * gap - 2 * margin, fieldHeight};
        fill(field, edge, 4);
        fill({field.x + 1, field.y + 1, field.w - 2, field.h - 2}, white, 3);
        use(ink);
        box.name.draw(field.x + 10, field.y + 5, field.w - 20, font);
    }
    drawButton(button(area, false), spoken("Cancel"));
    drawButton(button(area, true), box.yes.empty() ? spoken("Confirm") : box.yes);
}
void drawNote() {
    const double width = get_string_length(note, font) + 2 * margin,
                 y = layoutHeight() - inUnits(window.safeBottom) - 110;
    fill({(layoutWidth() - width) / 2, y, width, 44}, edge);
    write(localize_rtl(note), white, layoutWidth() / 2, y + 10);
}

void openBox(Box box) {
    boxes.push_back(std::move(box));
    if (boxes.back().named) listen_for_text(true);
}

// A box is answered by the pointer's half of the window: where a key answered, the pointer goes there.
void answerByKey(bool yes) {
    dialog::answer(yes);
    if (!dialog::isOpen()) input::move(layoutWidth() * (yes ? 0.75 : 0.25), input::y);
}
}

bool dialog::isOpen() { return !boxes.empty(); }
bool dialog::isRequest() { return std::ranges::any_of(boxes, &Box::isRequest); }
void dialog::draw() {
    if (isOpen())
        drawBox(boxes.front());
    else if (clock_real() < noteEnds)
        drawNote();
}

bool dialog::takesButton(int code, bool down) {
    static bool pressed = false;
    const bool clicked = std::exchange(pressed, isOpen() && down && code == 1) && !down;
    if (!isOpen()) return false;
    if (clicked) click(input::x, input::y);
    return true;
}
void dialog::click(double x, double y) {
    if (!isOpen()) return;
    const Area box = areaOf(boxes.front());
    const bool yes = button(box, true).holds(x, y);
    if (!yes && !button(box, false).holds(x, y)) return;
    answer(yes);
    input::move(x, y);
}
void dialog::key(int code) {
    if (KEYS::isEnter(code) || code == KEYS::ESCAPE)
        answerByKey(code != KEYS::ESCAPE);
    else
        boxes.front().name.key(code);
}
void dialog::type(std::string_view text) {
    if (boxes.front().named) boxes.front().name.type(text);
}

void dialog::answer(bool yes) {
    if (!isOpen()) return;
    const Box& asked = boxes.front();
    if (yes && asked.named && asked.name.text.empty() && !asked.mayBeEmpty) return;
    const Box box = std::move(boxes.front());
    boxes.pop_front();
    if (box.named) listen_for_text(false);
    if (!yes) return box.refusal();
    box.action();
    box.named(box.name.text);
}

void dialog::ask(std::string_view message, std::string_view yes, Callback<void()> action, Callback<void()> refusal) {
    openBox({.message = std::string(message),
             .yes = std::string(yes),
             .action = std::move(action),
             .refusal = std::move(refusal)});
}
void dialog::askName(std::string_view message, std::string_view yes, Callback<void(std::string_view)> action,
                     bool mayBeEmpty) {
    openBox({.message = std::string(message),
             .yes = std::string(yes),
             .named = std::move(action),
             .mayBeEmpty = mayBeEmpty});
}
void dialog::tell(std::string_view text) {
    note = text;
    noteEnds = clock_real() + 5;
}

void open_dialog_box(int action, std::string_view message, std::string_view data, bool network) {
    journal::call("open_dialog_box", action, message, data, network);
    const Call call{"open_dialog_box", {num(action), std::string(message), std::string(data), num(int(network))}};
    const auto act = [call, network] {
        if (network)
            network::start(call);
        else
            network::act(call);
    };
    openBox({.message = std::string(message), .action = act, .isRequest = network});
}
