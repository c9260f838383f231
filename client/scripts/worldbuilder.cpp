#include "client/scripts/worldbuilder.h"
#include "client/base/helpers.h"
#include "client/data/webpage.h"
#include "client/scripts/internal.h"
#include "client/tools/tools.h"
#include "client/ui/stage.h"
#include "engine/camera.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include "engine/text.h"
#include <memory>
#include <numbers>

// The editor: its keys, what the mouse drags, and the solids in the 3D view.

using namespace WorldBuilder;

void Shape::draw(double grown) const {
    const Vector3Base pos = {posx, posy, posz}, angles = {rotx, roty, rotz};
    if (style == "box") draw_box(pos, {sizex + grown, sizey + grown, sizez + grown}, angles);
    if (style == "sphere") draw_sphere(pos, sizex + grown);
    if (style == "cylinder") draw_capsule(pos, sizey + grown, sizex + grown, angles);
}

namespace {

enum Key { BACKSPACE = 8, RETURN = 13, ESCAPE = 27, DELETE = 127, KEYPAD = 256, CAPS_LOCK = 301, RIGHT_SHIFT = 303 };
bool isShift(int key) { return key == RIGHT_SHIFT || key == RIGHT_SHIFT + 1; }

enum Mode { MOVE, SIZE, ROTATE };

struct Editor {
    World world;
    Panels panels{world};

    struct {
        double x = 0, y = 0, storex = 0, storey = 0; // the latter: dragged since it last did something
        int down = 0;                                // the button that is held
    } mouse;
    struct {
        int x = 0, y = 0, z = 0; // on the screen: to the right, down and, in the world, downwards
    } movecmd;                   // for the next frame
    int mode = MOVE;
    bool finetune = false, shiftstate = false;
    int keyset = 0; // of the two layouts
    double timer = 0;

    // The question for a file's name, while there is one. What was typed stays for the next.
    std::string input, preload;
    void (*calledfunc)(const std::string& name, World& world) = nullptr;

    int keydown(int key);
    int keyup(int key);
    void doinput(const char* prompt, void (*then)(const std::string& name, World& world));
    void inputkeydown(int key);
    void input2d() const;

    void mousemove(double x, double y);
    int mousedown(int button);
    void mouseup();

    void changeStyle();
    void copy_shape();
    void remove_shape();
    Vector3Base input_to_real();
    void translate(Shape& shape, const Vector3Base& change) const;
    void highlight() const;
    void aim();
    void on3d();
    void on2d();
};

// ---- Keys

struct Binding {
    int key[2]; // in either layout
    void (*down)(Editor&);
    void (*up)(Editor&) = [](Editor&) {};
};
void endMode(Editor& e) { e.mode = MOVE; }
void setGroup(Editor& e, bool isIn) {
    if (Shape* shape = e.world.current()) shape->selected = isIn;
}

constexpr Binding keylayout[] = {
    {{KEYPAD + 8, 'w'}, [](Editor& e) { e.movecmd.y = -1; }},
    {{KEYPAD + 2, 'x'}, [](Editor& e) { e.movecmd.y = 1; }},
    {{KEYPAD + 4, 'a'}, [](Editor& e) { e.movecmd.x = -1; }},
    {{KEYPAD + 6, 'd'}, [](Editor& e) { e.movecmd.x = 1; }},
    {{KEYPAD + 7, 'q'}, [](Editor& e) { e.movecmd.z = -1; }},
    {{KEYPAD + 1, 'z'}, [](Editor& e) { e.movecmd.z = 1; }},
    {{KEYPAD + 14, '3'}, [](Editor& e) { setGroup(e, true); }},  // plus
    {{KEYPAD + 13, '1'}, [](Editor& e) { setGroup(e, false); }}, // minus
    {{KEYPAD + 0, 'e'}, [](Editor& e) { e.mode = SIZE; }, endMode},
    {{KEYPAD + 10, 'r'}, [](Editor& e) { e.mode = ROTATE; }, endMode}, // the point
    {{CAPS_LOCK, CAPS_LOCK}, [](Editor& e) { e.finetune = true; }, [](Editor& e) { e.finetune = false; }},
    {{'m', 'm'}, [](Editor& e) { e.panels.openMass(); }},
    {{'h', 'h'}, [](Editor& e) { e.panels.toggleHelp(); }},
    {{'k', 'k'}, [](Editor& e) { e.keyset = !e.keyset; }},
    {{DELETE, DELETE}, [](Editor& e) { e.remove_shape(); }},
    {{'c', 'c'}, [](Editor& e) { e.panels.toggleColor(); }},
    {{'f', 'f'}, [](Editor& e) { e.panels.toggleFlags(); }},
    {{'i', 'i'}, [](Editor& e) { e.panels.toggleInfo(); }},
    {{KEYPAD + 5, 's'}, [](Editor& e) { e.changeStyle(); }},
    {{KEYPAD + 12, '`'}, // times
     [](Editor& e) {
         if (e.world.shapelist.size() < World::most) e.world.new_shape();
     }},
    {{'p', 'p'}, [](Editor& e) { e.copy_shape(); }},
    {{KEYPAD + 15, '2'}, // Enter
     [](Editor& e) {
         if (e.world.current()) e.world.currentshape = e.world.currentshape % int(e.world.shapelist.size()) + 1;
     }},
    {{RETURN, RETURN},
     [](Editor& e) { e.doinput("Filename to save: ", [](auto& name, World& world) { dumpmod(name, world); }); }},
    {{'l', 'l'}, [](Editor& e) { e.doinput("Filename to load: ", readmod); }}};

const Binding* bindingOf(int key, int keyset) {
    const auto found = std::ranges::find_if(keylayout, [=](const Binding& b) { return b.key[keyset] == key; });
    return found == std::end(keylayout) ? nullptr : found;
}

int Editor::keydown(int key) {
    if (isShift(key)) shiftstate = true;
    if (calledfunc) {
        inputkeydown(key);
        return 1;
    }
    for (int line = 0; line < 6; ++line) echo("  "); // what was said before moves out of the way
    const Binding* binding = bindingOf(key, keyset);
    if (binding) binding->down(*this);
    return binding || isShift(key);
}
int Editor::keyup(int key) {
    if (isShift(key)) shiftstate = false;
    if (calledfunc) return 1;
    const Binding* binding = bindingOf(key, keyset);
    if (binding) binding->up(*this);
    return binding || isShift(key);
}

// ---- The question for a file's name

void Editor::doinput(const char* prompt, void (*then)(const std::string& name, World& world)) {
    preload = prompt;
    calledfunc = then;
}
void Editor::inputkeydown(int key) {
    constexpr std::string_view okinput = "abcdefghijklmnopqrstuvwxyz1234567890`-=[]\\;,./",
                               shiftinput = "ABCDEFGHIJKLMNOPQRSTUVWXYZ!@#$%^&*()~_+{}|:<>?";
    static_assert(okinput.size() == shiftinput.size());
    if (key == RETURN || key == ESCAPE) {
        const auto then = std::exchange(calledfunc, nullptr);
        if (key == RETURN) then(input, world);
    } else if (key == BACKSPACE) {
        if (!input.empty()) input.pop_back();
    } else if (const size_t place = key < 128 ? okinput.find(char(key)) : okinput.npos; place != okinput.npos)
        input += (shiftstate ? shiftinput : okinput)[place];
}
void Editor::input2d() const {
    set_color(1, 1, 1, 0.8);
    draw_quad(0, 270, 800, 60);
    set_color(0, 0, 0, 1);
    draw_text(preload + input, 10, 285, FONTS::MEDIUM);
}

// ---- The mouse

void Editor::mousemove(double x, double y) {
    if (mouse.down == 1) {
        mouse.storex += x - mouse.x;
        mouse.storey += y - mouse.y;
    }
    mouse.x = x;
    mouse.y = y;
}
int Editor::mousedown(int button) {
    mouse.down = button;
    if (panels.click({mouse.x, mouse.y})) return 1;
    mouse.storex = mouse.storey = 0;
    return 0;
}
void Editor::mouseup() {
    mouse.down = 0;
    panels.release();
}

// ---- The solids

void Editor::changeStyle() {
    Shape* shape = world.current();
    if (!shape) return;
    shape->style = shape->style == "box" ? "sphere" : shape->style == "sphere" ? "cylinder" : "box";
}
void Editor::copy_shape() {
    Shape* shape = world.current();
    if (!shape || world.shapelist.size() >= World::most) return;
    Shape copy = *shape;
    shape->selected = false;
    copy.selected = true;
    world.new_shape(copy);
}
void Editor::remove_shape() {
    if (!world.current()) return;
    world.shapelist.erase(world.shapelist.begin() + world.currentshape - 1);
    world.currentshape = std::min(world.currentshape, int(world.shapelist.size()));
}

// What keys and drags have asked for since the last frame, in the world. The world's axis that is nearest to the
// direction toward the camera is "down" on the screen.
Vector3Base Editor::input_to_real() {
    constexpr double sens = 8;
    const auto drag = [](double stored, int& command) {
        if (std::abs(stored) > sens) command = stored > 0 ? 1 : -1;
    };
    if (!shiftstate) drag(mouse.storex, movecmd.x);
    drag(mouse.storey, shiftstate ? movecmd.z : movecmd.y);
    mouse.storex = 0;
    if (movecmd.y || movecmd.z) mouse.storey = 0;

    const double step = (mode == ROTATE ? 4 : 0.25) / (finetune ? 4 : 1);
    const auto [pos, lookat, perp, other] = get_camera_info();
    const double angle = std::atan2(pos.y - lookat.y, pos.x - lookat.x) * 180 / std::numbers::pi;
    Vector3Base toward = {-1, 0, 0};
    if (angle >= -135 && angle < -45) toward = {0, -1, 0};
    if (angle >= -45 && angle < 45) toward = {1, 0, 0};
    if (angle >= 45 && angle < 135) toward = {0, 1, 0};
    const auto [x, y, z] = std::exchange(movecmd, {});
    return {step * (y * toward.x - x * toward.y), step * (y * toward.y + x * toward.x), -step * z};
}

void Editor::translate(Shape& s, const Vector3Base& change) const {
    const auto add = [&change](double& x, double& y, double& z) {
        x += change.x;
        y += change.y;
        z += change.z;
    };
    if (mode == MOVE) add(s.posx, s.posy, s.posz);
    if (mode == SIZE) add(s.sizex, s.sizey, s.sizez);
    if (mode != ROTATE) return;
    add(s.rotx, s.roty, s.rotz);
    for (double* angle : {&s.rotx, &s.roty, &s.rotz})
        if (std::abs(*angle) >= 360) *angle -= std::copysign(360, *angle);
}

void Editor::highlight() const {
    set_color(1, 1, 1, timer / 10);
    world.shapelist[size_t(world.currentshape) - 1].draw(0.05);
}

void Editor::aim() {
    if (const Shape* shape = world.current())
        set_camera_lookat(shape->posx, shape->posy, shape->posz);
    else
        set_camera_lookat(1, 0, 1);
}

void Editor::on3d() {
    timer = std::fmod(timer + 0.25 * UIElement::frames, 6);
    world.changeGroup([this, change = input_to_real()](Shape& shape) { translate(shape, change); });
    for (const Shape& shape : world.shapelist) {
        set_color(shape.colorr, shape.colorg, shape.colorb, shape.selected ? shape.colora : 0.5);
        shape.draw();
    }
    if (world.current()) highlight();
    set_color(1, 1, 1, 0.5);
    draw_box({0, 0, 0}, {1000, 1000, 0.01});
}

void Editor::on2d() {
    panels.draw({mouse.x, mouse.y});
    if (calledfunc) input2d();
}
}

void ShelfScripts::worldbuilder() {
    const auto e = std::make_shared<Editor>();
    Stage::hear("mouse_button_down", "mouse", [e](int button) { return e->mousedown(button); });
    Stage::hear("mouse_button_up", "mouse", [e] { e->mouseup(); });
    Stage::hear("mouse_move", "mouse", [e](double x, double y) { e->mousemove(x, y); });
    Stage::hear("draw2d", "drawscreen", [e] { e->on2d(); });
    Stage::hear("camera", "drawshapes", [e] { e->aim(); });
    Stage::hear("draw3d", "drawshapes", [e] { e->on3d(); });
    Stage::hear("key_down", "keypressdown", [e](int key) { return e->keydown(key); });
    Stage::hear("key_up", "keypressup", [e](int key) { return e->keyup(key); });
    MoveMemory::Init(); // it has the key m, too: behind these it only gets what they leave
    echo("World Builder v0.2");
    echo("For comments and suggestions please see:");
    echo(FORUM);
    echo("Press 'h' for help.");
}
