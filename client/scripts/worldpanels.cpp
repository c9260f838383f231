#include "client/base/helpers.h"
#include "client/scripts/worldbuilder.h"
#include "engine/draw.h"
#include "engine/text.h"

using namespace WorldBuilder;

namespace {

constexpr Color grey{0.7, 0.7, 0.7}, red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};

void drawPanel(double x, double y, double width, double height) {
    setColor(UICOLORWHITE, 0.5);
    draw_quad(x, y, width, height);
    setColor(UICOLORBLACK);
}
}

// ---- Buttons

bool Button::inbetween(const Point& pointer) const {
    return pointer.x > xpos && pointer.x < xpos + width && pointer.y > ypos && pointer.y < ypos + height;
}
void Button::draw(const Point& pointer) const {
    const auto fill = [this](double inset, double smaller, const Color& face, double alpha = 1) {
        setColor(face, alpha);
        draw_quad(xpos + inset, ypos + inset, width - smaller, height - smaller);
    };
    fill(0, 0, UICOLORBLACK);
    fill(2, 4, color);
    if (use3d && !isPressed) {
        fill(2, 6, UICOLORWHITE, 0.5);
        fill(4, 6, UICOLORBLACK, 0.5);
        fill(4, 8, color);
    }
    setColor(UICOLORBLACK);
    draw_text(text, xpos + width / 2 - 8. * double(text.size()) / 2, ypos + height / 2 - 10, FONTS::SMALL);
    if (inbetween(pointer)) fill(0, 0, UICOLORBLACK, 0.2);
}

void Panels::removebuttonset(std::string_view set) {
    std::erase_if(buttlist, [set](const Button& button) { return button.set == set; });
}

bool Panels::click(const Point& pointer) {
    const auto button = std::ranges::find_if(buttlist, [&](const Button& b) { return b.inbetween(pointer); });
    if (button == buttlist.end()) return false;
    button->isPressed = true;
    const Callback<void()> func = button->func; // may close its panel
    func();
    return true;
}
void Panels::release() {
    for (Button& button : buttlist) button.isPressed = false;
}
void Panels::drawButtons(const Point& pointer, bool ofHelp) {
    for (Button& button : buttlist) {
        button.isPressed = button.isPressed && button.inbetween(pointer);
        if ((button.set == "help") == ofHelp) button.draw(pointer);
    }
}

// ---- The object

void Panels::drawObject() {
    const Shape* shape = world.current();
    if (!screen.info || !shape) return;
    drawPanel(WIN_W - 180, 90, 180, 300);
    const Shape& s = *shape;
    double y = 80;
    for (const std::string& line :
         {"OBJECT " + num(world.currentshape), std::string(18, '='), "Object Shape: " + s.style,
          "Position X: " + num(s.posx), "Position Y: " + num(s.posy), "Position Z: " + num(s.posz),
          "Size X: " + num(s.sizex), "Size Y: " + num(s.sizey), "Size Z: " + num(s.sizez), "Rotation X: " + num(s.rotx),
          "Rotation Y: " + num(s.roty), "Rotation Z: " + num(s.rotz), "Mass: " + num(s.mass), "Flags: " + num(s.flags)})
        draw_right_text(line, 10, y += 20, FONTS::SMALL);
}

// ---- Its colours

// A button for less and one for more.
void Panels::addSteps(const char* set, double x, double y, double apart, const Color& face, double& value,
                      double most) {
    buttlist.push_back({set, x, y, 30, 20, face, "-", [&value] {
                            if (value > 0) value -= 0.1;
                        }});
    buttlist.push_back({set, x + apart, y, 30, 20, face, "+", [&value, most] {
                            if (value < most) value += 0.1;
                        }});
}

void Panels::toggleColor() {
    removebuttonset("color");
    screen.color = !screen.color;
    if (!screen.color) return;
    if (const Shape* s = world.current()) adjust = {s->colorr, s->colorg, s->colorb, s->colora, adjust.m};
    addSteps("color", 30, 100, 30, red, adjust.r, 1);
    addSteps("color", 30, 120, 30, green, adjust.g, 1);
    addSteps("color", 30, 140, 30, blue, adjust.b, 1);
    addSteps("color", 30, 160, 30, UICOLORWHITE, adjust.a, 1);
}
void Panels::drawColor() {
    if (!screen.color) return;
    drawPanel(20, 90, 105, 100);
    set_color(adjust.r, adjust.g, adjust.b, adjust.a);
    draw_quad(95, 100, 20, 80);
    world.changeGroup([this](Shape& shape) {
        shape.colorr = adjust.r;
        shape.colorg = adjust.g;
        shape.colorb = adjust.b;
        shape.colora = adjust.a;
    });
}

// ---- Its mass

void Panels::openMass() {
    removebuttonset("mass");
    screen.mass = true;
    adjust.m = world.current() ? world.current()->mass : 0.1;
    addSteps("mass", 35, 250, 45, grey, adjust.m, 20);
    buttlist.push_back({"mass", 35, 270, 75, 20, grey, "OK", [this] {
                            screen.mass = false;
                            removebuttonset("mass");
                        }});
}
void Panels::drawMass() {
    if (!screen.mass) return;
    drawPanel(20, 200, 105, 100);
    draw_text("Mass:", 52, 205, FONTS::SMALL);
    draw_text(num(adjust.m), 62, 225, FONTS::SMALL);
    world.changeGroup([this](Shape& shape) { shape.mass = adjust.m; });
}

// ---- Its flags

void Panels::toggleFlags() {
    removebuttonset("flags");
    screen.flags = !screen.flags;
    if (!screen.flags) return;
    double left = world.current() ? world.current()->flags : 0;
    for (Flag& f : flag) {
        f.isOn = left >= f.value;
        if (f.isOn) left -= f.value;
        buttlist.push_back({"flags", 100, f.y + 2, 16, 16, red, "", [&f] { f.isOn = !f.isOn; }, false});
    }
}
void Panels::drawFlags() {
    if (!screen.flags) return;
    drawPanel(20, 310, 105, 100);
    draw_text("Flags", 50, 310, FONTS::SMALL);
    draw_quad(25, 335, 95, 1);
    double sum = 0;
    for (const Flag& f : flag) {
        draw_text(f.label, f.x, f.y, FONTS::SMALL);
        if (f.isOn) sum += f.value;
    }
    const Flag* next = flag;
    for (Button& button : buttlist)
        if (button.set == "flags") button.color = next++->isOn ? green : red;
    world.changeGroup([sum](Shape& shape) { shape.flags = sum; });
}

// ---- The help

void Panels::toggleHelp() {
    removebuttonset("help");
    screen.help = !screen.help;
    if (!screen.help) return;
    buttlist.push_back({"help", 750, 30, 20, 20, grey, "-", [this] { help.scroll(-1); }});
    buttlist.push_back({"help", 750, 550, 20, 20, grey, "+", [this] { help.scroll(1); }});
}

void Panels::draw(const Point& pointer) {
    drawObject();
    drawColor();
    drawMass();
    drawFlags();
    drawButtons(pointer, false);
    if (!screen.help) return;
    help.helpscreen();
    drawButtons(pointer, true);
}
