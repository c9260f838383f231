#pragma once
#include "client/ui/look.h"
#include "engine/callback.h"
#include "engine/types.h"
#include <string>
#include <vector>

// The world builder lets a player put up simple solids in the game's 3D view and keep them in a file. They aren't part
// of the fight: the script draws them itself.

namespace WorldBuilder {

struct Shape {
    double posx = 0, posy = 0, posz = 0;
    double sizex = 1, sizey = 1, sizez = 1; // a sphere's radius in x, a cylinder's radius in x and its length in y
    double colorr = 0, colorg = 0, colorb = 1, colora = 1;
    double rotx = 0, roty = 0, rotz = 0; // degrees
    bool selected = true;                // it belongs to the group, which every edit changes
    double mass = 0.1;
    std::string material = "steel", style = "box"; // or "sphere", "cylinder"; a file may bring others
    double flags = 0;                              // 8 static, 6 instagib, 16 no grab

    void draw(double grown = 0) const;
};

struct World {
    static constexpr size_t most = 12; // that a player can put up; a file may bring more
    std::vector<Shape> shapelist;
    int currentshape = 0; // its number, from 1; 0 is none

    Shape* current() { return currentshape > 0 ? &shapelist[size_t(currentshape) - 1] : nullptr; }
    void new_shape(Shape shape = {}) {
        shapelist.push_back(std::move(shape));
        currentshape = int(shapelist.size());
    }
    template <class F>
    void changeGroup(F change) {
        for (Shape& shape : shapelist)
            if (shape.selected) change(shape);
    }
};

// ---- worldfile.cpp: environment objects as the game reads them. Both tell in the chat how it went.

void dumpmod(const std::string& name, const World& world);
void readmod(const std::string& name, World& world);

// ---- worldhelp.cpp

class HelpText {
    std::vector<std::string> textbuffer;
    int filepos = 0; // the first line that is shown

public:
    HelpText();
    void scroll(int lines);
    void helpscreen() const;
};

// ---- worldpanels.cpp: what stands at the window's sides

struct Button {
    std::string set; // the panel that it belongs to
    double xpos, ypos, width, height;
    Color color;
    std::string text;
    Callback<void()> func;
    bool use3d = true, isPressed = false;

    bool inbetween(const Point& pointer) const;
    void draw(const Point& pointer) const;
};

// While the one for colours, mass or flags is open, the whole group takes its values.
class Panels {
    World& world;
    struct {
        bool color = false, mass = false, flags = false, info = true, help = false;
    } screen;
    struct {
        double r = 0, g = 0, b = 0, a = 0, m = 0;
    } adjust;
    struct Flag {
        int value;
        const char* label;
        double x, y;
        bool isOn = false;
    } flag[3] = {{16, "No Grab", 30, 380}, {8, "Static", 46, 340}, {6, "Instagib", 32, 360}};
    HelpText help;
    std::vector<Button> buttlist;

    void removebuttonset(std::string_view set);
    void addSteps(const char* set, double x, double y, double apart, const Color& face, double& value, double most);
    void drawButtons(const Point& pointer, bool ofHelp);
    void drawObject();
    void drawColor();
    void drawMass();
    void drawFlags();

public:
    explicit Panels(World& world) : world(world) {}
    void toggleInfo() { screen.info = !screen.info; }
    void toggleColor();
    void openMass(); // anew if it is open
    void toggleFlags();
    void toggleHelp();
    bool click(const Point& pointer); // whether there is a button
    void release();
    void draw(const Point& pointer);
};
}
