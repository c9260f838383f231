#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/replays/internal.h"
#include "client/ui/stage.h"
#include "engine/console.h"
#include "engine/downloads.h"
#include "engine/files.h"
#include "engine/game.h"
#include "engine/options.h"

// Opening a replay. The engine is busy with it for a while, so the player is told first.

namespace {

// In the count-th frame from now on. The owner may be filled anew meanwhile.
void afterFrames(const ElementRef& owner, int count, Callback<void()> f) {
    listen(owner, "pre_draw", [f, left = count]() mutable {
        if (--left == 0) f();
    });
}

void open(const Wait& wait, const std::string& path, const Callback<void(int)>& opened) {
    wait.say(tr("REPLAYSLOADINGREPLAY"));
    afterFrames(wait.overlay, 4, [overlay = wait.overlay.get(), path, opened] {
        const int cache = get_option("replaycache") == 2;
        open_replay(ReplaysInternal::belowReplays(path), cache);
        overlay->kill(); // it may stand over the game
        opened(cache);
        close_menu();
    });
}
}

std::string ReplaysInternal::modName(const std::string& mod) {
    return mod.substr(0, mod.size() - (mod.ends_with(".mvm") ? 4 : 0));
}
bool ReplaysInternal::hasMod(const std::string& mod) {
    return mod == "classic" || !isPathName(mod) || find_mod(modName(mod) + ".mvm");
}
void ReplaysInternal::openReplay(const Wait& wait, const std::string& path, const std::string& mod,
                                 Callback<void(int)> opened) {
    if (hasMod(mod)) return open(wait, path, opened);
    const auto forget = [overlay = wait.overlay.get()] { overlay->kill(); }; // he has gone elsewhere meanwhile
    listen(wait.overlay, "new_mp_game", forget);
    Stage::Changed.listen(wait.overlay, forget);
    wait.say(tr("MODSDOWNLOADINGMOD"));
    download_mod(modName(mod));
    const auto go = [wait, path, opened] { open(wait, path, opened); }; // without the mod, if it doesn't come
    Downloader::await("data/mod/downloads/" + modName(mod) + ".mvm", go, wait.overlay);
}

void Replays::playReplay(const ReplayInfo& replay, const ReplayList& queue, size_t index) {
    ReplaysInternal::openReplay(Wait(tr("REPLAYSLOADINGREPLAY")), replay.filename, replay.mod,
                                [queue, index](int cache) {
                                    GameHud.cacheMode = cache;
                                    GameHud.queue = queue;
                                    GameHud.currentQueueIndex = index;
                                });
}
