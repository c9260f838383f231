#include "client/menu/downloader.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/menu/player.h"
#include "engine/downloads.h"
#include "engine/hooks.h"
#include <utility>

namespace {
void startNext() {
    ++Downloader::finished;
    if (Downloader::Queue.empty()) return;
    const auto download = std::move(Downloader::Queue.front());
    Downloader::Queue.pop_front();
    download();
}
}

void Downloader::load() {
    static bool initialized = false;
    if (std::exchange(initialized, true)) return;
    if (!PlayerInfo::Get().username.empty()) {
        queue(download_global_quests);
        queue([] { download_inventory(); });
    }
    queue(download_clan);
    add_hook("downloader_complete", "__mvDownloaderManagerStatic", startNext);
}

size_t Downloader::queue(Callback<void()> download) {
    if (download) Queue.push_back(std::move(download));
    return Queue.size();
}

std::string Downloader::SafeCall(Callback<void()> f) {
    if (!f) return "";
    const std::string set = generate_uid();
    add_hook("pre_draw", set, [set, f] {
        remove_hooks(set);
        guarded([&] { f(); });
    });
    return set;
}
