/*
 * Lists the files that the game asks for, writes them into its folder in a later frame and then
 * calls the hook downloader_complete. The functions for players' requests note the call in the
 * journal and hand paths to network::download, which leaves out what is already there. The list
 * empties as network::finishDownloads runs in later frames, while network::deliver lets one file
 * skip the wait. What a file contains is settled first by the map that network::serve fills, and
 * after it by the service.
 */
#include "engine/downloads.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/service/server.h"
#include "standin/service/uploads.h"
#include <algorithm>
#include <map>

namespace {

struct Download {
    std::string file;
    long since; // the frame in which it was listed; it arrives in a later one
};
std::vector<Download> downloads;
std::map<std::string, std::optional<std::string>, std::less<>> served; // by journeys
std::map<std::string, int, std::less<>> replays; // which one the player gets under a name of his own

// An entry in served comes first, even an empty one: nullopt there means that the file isn't
// offered, though the service may have it. Only without an entry does launch.service count.
std::optional<std::string> offered(std::string_view file) {
    if (const auto found = served.find(file); found != served.end()) return found->second;
    if (!launch.service) return {};
    const auto replay = replays.find(file);
    return replay == replays.end() ? server::file(file) : uploads::file(replay->second);
}

// The content is asked for anew, so a change made since the listing counts. If nobody offers the
// file by now, it is dropped without a hook.
void arrive(const std::string& file) {
    const auto content = offered(file);
    if (!content) return;
    if (folder::write(file, *content))
        call_hook_text("downloader_complete", file);
    else
        log_line("download: can't write " + file);
}

// Whether a name that a player, a room or a replay gave can be part of the file's path.
bool isGoodName(std::string_view name) {
    if (isPathName(name)) return true;
    log_line("download: bad name \"" + std::string(name) + "\"");
    return false;
}
}

void network::download(std::vector<std::string> files) {
    for (std::string& file : files) {
        if (!folder::find(file)) {
            log_line("download: not in the game's folder: " + file);
            continue;
        }
        if (std::ranges::find(downloads, file, &Download::file) != downloads.end()) continue;
        const auto content = offered(file);
        // A file that already has this content is not listed, so no downloader_complete follows
        // for it. One that nobody offers yet is listed all the same.
        if (content && content == folder::read(file)) continue;
        downloads.push_back({std::move(file), clocks::frame});
    }
}

void network::finishDownloads() {
    for (size_t i = 0; i < downloads.size();) { // handlers may list more, or clear the list
        if (downloads[i].since == clocks::frame || isHeld({downloads[i].file, {}})) {
            ++i;
            continue;
        }
        // The name is moved out and the entry erased before the hook runs, because a handler that
        // changes the list could invalidate a reference into it. i stays, as the next entry has
        // moved to its place.
        const std::string file = std::move(downloads[i].file);
        downloads.erase(downloads.begin() + static_cast<std::ptrdiff_t>(i));
        arrive(file);
    }
}

void network::serve(std::string path, std::optional<std::string> content) {
    served[folder::nameOf(path)] = std::move(content);
}
bool network::isServed(std::string_view path) {
    const auto found = served.find(path);
    return found != served.end() && found->second;
}
void network::deliver(std::string path) {
    path = folder::nameOf(path);
    if (!offered(path)) return log_line("deliver: nobody serves " + path);
    // Taken off the list first, or finishDownloads would let the file arrive a second time.
    std::erase_if(downloads, [&](const Download& download) { return download.file == path; });
    arrive(path);
}

std::vector<std::string> get_downloads() {
    std::vector<std::string> files;
    for (const Download& download : downloads) files.push_back(download.file);
    return files;
}
void clear_download() {
    journal::call("clear_download");
    if (downloads.size() > 1) downloads.resize(1);
}

void download_morvashop() {
    journal::call("download_morvashop");
    network::download({"data/store.txt", "data/store_obj.txt"});
}
void download_inventory(std::string_view name) {
    journal::call("download_inventory", name);
    network::download({name.empty() ? "data/inventory.txt" : "data/uinvent.tmp"});
}
void download_clan() {
    journal::call("download_clan");
    network::download({"data/clans.txt", "data/clanlevels.txt", "data/clanachievements.txt"});
}
void download_clan_logo(int clan) {
    journal::call("download_clan_logo", clan);
    network::download({"data/textures/clans/" + num(clan) + ".tga"});
}
void download_quest(std::string_view name) {
    journal::call("download_quest", name);
    network::download({"data/quest.txt"});
}
void download_global_quests() {
    journal::call("download_global_quests");
    network::download({"data/quests_global.dat"});
}
void download_head(std::string_view name) {
    journal::call("download_head", name);
    const std::string customs = "custom/" + lower(name);
    if (isGoodName(name)) network::download({customs + "/head.tga", customs + "/item.dat"});
}
void download_mod(std::string_view name) {
    journal::call("download_mod", name);
    if (isGoodName(name)) network::download({"data/mod/downloads/" + std::string(name) + ".mvm"});
}
void download_replay(int replay, std::string_view name) {
    journal::call("download_replay", replay, name);
    if (!isGoodName(name)) return;
    const std::string file = "replay/downloads/" + std::string(name) + ".rpl";
    // Noted before the download, because offered looks the number up by this path. A second call
    // with the same name replaces the number, even while the file is still listed.
    replays[file] = replay;
    network::download({file});
}
void download_fetch_bounties() {
    journal::call("download_fetch_bounties");
    network::download({"data/bounties.txt"});
}
