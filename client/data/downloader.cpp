#include "client/data/downloader.h"
#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/data/filekinds.h"
#include "client/data/player.h"
#include "client/ui/listen.h"
#include "engine/downloads.h"
#include "engine/files.h"
#include <algorithm>
#include <set>
#include <utility>

namespace {

struct FileAction {
    std::string ending;
    Callback<void(const std::string& path)> run;
};
std::vector<FileAction> actions;

struct Wait {
    std::string ending;
    Callback<void(bool hasCome)> done;
    std::weak_ptr<UIElement> owner;
    bool isOwned, hasCome = false;
    int frames = 0;
};
std::vector<std::shared_ptr<Wait>> waits;
std::vector<std::string> arrived; // since the last frame began

bool isOver(Wait& wait) {
    // What a reply has announced is listed after its handlers, and so seen in the next frame at the latest.
    constexpr int untilListed = 2;
    return wait.hasCome || (++wait.frames > untilListed && !Downloader::isComing(wait.ending));
}

std::set<std::string> owed; // files in whose place something else has come

// What isn't the file that it came in place of is deleted: so that is asked for again when it is needed. Whoever had a
// good one has put it back by now.
bool keep(const std::string& path) {
    const bool isThere = Files::Exists("../" + path);
    if (isThere && isOfItsKind(path, Files::Open("../" + path, "rb").readText())) {
        owed.erase(path);
        return true;
    }
    if (isThere) delete_file(path, true);
    owed.insert(path);
    return false;
}

void pass() {
    for (const std::string& path : std::exchange(arrived, {})) {
        for (size_t i = 0; i < actions.size(); ++i)
            if (path.ends_with(actions[i].ending)) guarded([&] { FileAction(actions[i]).run(path); });
        if (!keep(path)) continue;
        for (const auto& wait : waits) wait->hasCome |= path.ends_with(wait->ending);
    }
    for (const auto& wait : std::vector(waits)) { // more may come meanwhile
        const auto owner = wait->owner.lock();
        const bool isGone = wait->isOwned && (!owner || owner->destroyed);
        if (!isGone && !isOver(*wait)) continue;
        std::erase(waits, wait);
        if (!isGone) guarded([&] { wait->done(wait->hasCome); });
    }
    if (waits.empty() && arrived.empty()) remove_hook("pre_draw", Downloader::HookName);
}
void passSoon() { add_hook("pre_draw", Downloader::HookName, pass); }

void finish(const std::string& path) {
    arrived.push_back(path);
    passSoon();

    ++Downloader::finished;
    Downloader::next();
}
}

void Downloader::next() {
    if (Queue.empty()) return;
    const auto download = std::move(Queue.front());
    Queue.pop_front();
    download();
}

void Downloader::askForOwnFiles() {
    if (PlayerInfo::Get().username.empty()) return;
    download_global_quests();
    download_inventory();
}

void Downloader::load() {
    static bool initialized = false;
    if (std::exchange(initialized, true)) return;
    if (!PlayerInfo::Get().username.empty()) {
        queue(download_global_quests);
        queue([] { download_inventory(); });
    }
    queue(download_clan);
    add_hook("downloader_complete", HookName, finish);
}

size_t Downloader::queue(Callback<void()> download) {
    if (download) Queue.push_back(std::move(download));
    return Queue.size();
}

void Downloader::onFile(std::string ending, Callback<void(const std::string&)> run) {
    actions.push_back({std::move(ending), std::move(run)});
}

void Downloader::await(std::string ending, Callback<void(bool)> done, const ElementRef& owner) {
    waits.push_back(std::make_shared<Wait>(Wait{std::move(ending), std::move(done), owner, owner != nullptr}));
    passSoon();
}
bool Downloader::isComing(const std::string& ending) {
    return std::ranges::any_of(get_downloads(),
                               [&](const std::string& file) { return file.find(ending) != file.npos; });
}

bool Downloader::isOwed(const std::string& ending) {
    return std::ranges::any_of(owed, [&](const std::string& file) { return file.ends_with(ending); });
}

std::string Downloader::SafeCall(Callback<void()> f) {
    if (!f) return "";
    return listenOnce("pre_draw", [f] { guarded([&] { f(); }); });
}
