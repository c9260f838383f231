#include "client/base/helpers.h"
#include "client/data/player.h"
#include "client/tutorials/internal.h"
#include "engine/camera.h"
#include "engine/game.h"
#include "engine/hooks.h"
#include "engine/platform.h"

// What a step does to the game.

namespace TutorialsInternal {
std::string accountOf(const std::string& name) {
    return name == "PLAYER" ? MV_MENU_PLAYER_INFO.username : name == "SENSEI" ? "senseitutorial" : name;
}

void startNewGame(const std::string& mod) {
    Tutorials::changeGame([&] {
        if (mod.empty())
            start_new_game();
        else
            runCmd("lm " + mod);
    });
}

void loadReplay(const std::string& replay, int cache) {
    ReplayCache = cache != 0;
    const bool isElsewhere = replay.starts_with("../");
    const std::string path = isElsewhere ? replay.substr(std::min(replay.find_first_not_of('/', 2), replay.size()))
                                         : "system/tutorial/" + replay;
    Tutorials::changeGame([&] {
        open_replay(path, cache);
        if (ReplayCache) set_replay_speed(0);
        freeze_game();
    });
}

void loadPlayers(const std::map<int, std::string>& players) {
    for (const auto& [slot, name] : players) runCmd("loadplayer " + num(slot) + " " + accountOf(name));
}

void moveJoints(const std::map<int, std::vector<TutorialMove>>& moves) {
    for (const auto& [player, list] : moves)
        for (const TutorialMove& move : list) set_joint_state(player, move.joint, move.state);
}

void editGame() {
    Tutorials::changeGame(edit_game);
    set_camera_mode(CAMERA_MODE::DEFAULT);
    if (is_mobile()) call_hook("spec_update");
}
}

void Tutorials::setGhostMode(int mode) { set_ghost(mode); }
