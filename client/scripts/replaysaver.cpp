#include "client/menu/defines.h"
#include "client/menu/window.h"
#include "client/replays/replays.h"
#include "client/scripts/internal.h"
#include "client/ui/stage.h"
#include "engine/clock.h"
#include "engine/world.h"
#include <ctime>

// Saves the fight every minute, for as long as its bar stands in the corner.

namespace {

constexpr double width = 300, height = 25;

std::string hourNow() {
    const std::time_t now = clock_date();
    char text[32];
    std::strftime(text, sizeof text, "%y%m%d-%I%p", std::localtime(&now));
    return text;
}

struct Autosaver {
    std::string name;
    double checked = -60; // seconds
    int savedFrame = -1;

    void check() {
        if (UIElement::clock - checked <= 60) return;
        checked = UIElement::clock;
        const int frame = get_world_state().match_frame;
        if (frame == savedFrame) return;
        savedFrame = frame;
        Replays::saveFight(name + "-" + hourNow(), true);
    }
};

void addHelp(const ElementRef& bar, const std::string& name) {
    const auto popup = MVMenu::spawnHelpMark(bar, {2, 0, height, height},
                                             "Current replay will be automatically saved as \"my replays\\" + name +
                                                 "\" every minute with the date appended at the end",
                                             {});
    if (popup) popup->moveTo({}, -(height + popup->size.h + 5));
}
}

void ShelfScripts::replaysaver() {
    const std::string name = ARG.empty() ? "autosave" : ARG;
    const auto bar = UIElement::make(
        {.size = {width, height}, .bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 3});
    MVMenu::keepPlaced(bar, [](Area window) { return window.takeRight(width).takeBottom(height); });
    Stage::Changed.listen(bar, [b = bar.get()] { b->setVisible(!Stage::isTaken()); }); // it rests, as other scripts do
    bar->addChild({.shift = {30, 2}})->addAdaptedText("Auto Replay Saver: On");
    addHelp(bar, name);
    const auto close = bar->addChild({.pos = {-height, 0},
                                      .size = {height, height},
                                      .bgColor = UICOLORRED,
                                      .hoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                                      .pressedColor = MV_MENU_DEFAULT_LIGHTEST_COLOR,
                                      .interactive = true});
    close->addMouseUpHandler([bar] { bar->kill(); });
    const auto cross = close->addChild({.shift = {5, 5}, .bgImage = MV_MENU_BUTTON_CROSSWHITE});
    cross->addCustomDisplay([saver = Autosaver{name}]() mutable { saver.check(); });
}
