#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/scripts/internal.h"
#include "client/ui/lend.h"
#include "client/ui/stage.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/world.h"
#include <memory>

// Turns a replay into a movie: it is played again, its pictures are kept as files, and ffmpeg joins them.

namespace {

constexpr const char* movieSet = "moviemaker";

class MovieMaker {
    int prefix = 100 + int(table::randomPlace(9901)); // of this movie's files
    double drawn = 0;                                 // frames since the last one that was saved
    int frame = 0;                                    // its number
    bool fullspeed = true, capture = false;
    int shown = -1, still = 0; // the match frame of the last picture, and for how many it has been the same
    ElementRef hud;            // shows it for as long as it lives

    void start() {
        rewind_replay();
        runCmd("cb");
        hud = UIElement::make({});
        lendOption(hud, "hud", 1);
        capture = true;
    }
    void toggleSpeed() {
        fullspeed = !fullspeed;
        runCmd(fullspeed ? "echo x1.5" : "echo x0.5");
    }

    // A replay that has ended stands at its last frame until the player leaves it.
    bool isOver() {
        constexpr int most = 100;
        const int now = get_world_state().match_frame;
        const bool isHeld = is_game_paused() || get_replay_speed().current == 0; // by the player
        still = now == std::exchange(shown, now) && !isHeld ? still + 1 : 0;
        if (still < most) return false;
        end_capture();
        return !capture;
    }

public:
    void explain() const {
        runCmd("echo --== Movie Capture Script " + num(prefix) + " ==--");
        runCmd("echo 1. Select and pause a replay");
        runCmd("echo 2. Press SPACE to start the capture");
        runCmd("echo 3. After that use SPACE to toggle slowmotion");
        runCmd("echo when replay ends. movie is created in your morvanta directory");
    }
    int keyUp(int key) {
        if (key != ' ') return 0;
        capture ? toggleSpeed() : start();
        return 1;
    }
    void take_screenshot() {
        if (!capture || isOver()) return;
        const int every = fullspeed ? 3 : 1;
        drawn += std::min(UIElement::frames, 1.); // quick displays show each of them several times
        if (drawn < every - 0.5) return;
        drawn -= every;
        char number[16];
        std::snprintf(number, sizeof number, "%04i", ++frame);
        const std::string picture = num(prefix) + "_screenshot_" + number + ".ppm";
        screenshot(picture, ScreenshotType::SCREENSHOT_PPM);
        if (Files::Exists("../screenshots/" + picture)) return;
        runCmd("echo The pictures can't be written: there is no movie");
        giveBackHud();
        *this = {};
    }
    void end_capture() {
        if (!capture || frame < 2) return;
        capture = false;
        const std::string movie = num(prefix) + "_movie.mpeg";
        runCmd("echo Creating MPEG movie. program will freeze during create. Please wait");
        runCmd("echo running ffmpeg and saving to " + movie);
        runCmd("ffmpeg screenshots/" + num(prefix) + "_screenshot_%04d.ppm " + movie);
        giveBackHud();
        *this = {};
    }
    void giveBackHud() {
        if (hud) hud->kill();
    }
};
}

void ShelfScripts::movie() {
    const auto maker = std::make_shared<MovieMaker>();
    maker->explain();
    Stage::hear("draw2d", movieSet, [maker] { maker->take_screenshot(); });
    Stage::hear("key_up", movieSet, [maker](int key) { return maker->keyUp(key); });
    add_hook("leave_game", movieSet, [maker] { maker->end_capture(); });
    add_hook("unload", movieSet, [maker] { maker->giveBackHud(); });
}
