#include "standin/frame.h"
#include "engine/globals.h"
#include "engine/hooks.h"
#include "engine/scripts.h"
#include "standin/clock.h"
#include "standin/fight/match.h"
#include "standin/input.h"
#include "standin/journal.h"
#include "standin/picture/picture.h"
#include "standin/picture/scene.h"
#include "standin/service/network.h"
#include "standin/sound/speakers.h"
#include "standin/talk/console.h"
#include "standin/talk/rooms.h"
#include "standin/window.h"

namespace {

void draw() {
    input::hold();
    journal::drawn.clear();
    picture::begin();
    scene::begin();
    call_hook("pre_draw");
    scene::aimCamera();
    call_hook("camera");
    scene::enter(scene::WORLD);
    call_hook("draw3d");
    scene::enter(scene::NONE);
    match::draw();
    console::draw();
    call_hook("draw2d");
    scene::enter(scene::VIEWPORT);
    call_hook("draw_viewport");
    scene::enter(scene::NONE);
    picture::beginLevel();
    dialog::draw();
    scene::enter(scene::WORLD);
    call_hook("post_draw3d");
    scene::enter(scene::NONE);
}

// What passes of the fight at one moment: of a replay at double speed two frames.
void fight() {
    bool isMoreDue = true;
    while (isMoreDue) {
        isMoreDue = match::advance();
        speakers::followFight();
        draw();
    }
}
}

void start_game(std::string_view arg, std::string_view arg1) {
    start_client();
    match::begin();
    console::runStartupCommands();
    ARG1 = arg1;
    console::runScript("system/menu_main", arg);
}

void play_frame(const Callback<void()>& player) {
    clocks::advance();
    window.cursor = 0;
    player();
    network::finishTask();
    network::finishDownloads();
    rooms::advance();
    // Each frame of the fight is drawn, at its own time, as the client counts and measures there. A slow machine shows
    // the last one.
    int due = clocks::matchFrames();
    for (; due > 1 && match::runs(); --due) {
        clocks::late = due - 1;
        fight();
    }
    clocks::late = 0;
    due > 0 ? fight() : draw();
    speakers::followPlan();
}
