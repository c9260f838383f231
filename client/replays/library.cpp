#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/replays/internal.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include <deque>
#include <unordered_map>

// The folders and what lies in them.

using namespace ReplaysInternal;

namespace {

// ---- What is listed

bool hasEnding(std::string_view name) {
    const size_t dot = name.rfind('.');
    return dot != name.npos && dot + 1 < name.size() && std::ranges::all_of(name.substr(dot + 1), isLatinLetter);
}
bool isEventTemp(std::string_view name) {
    return name.substr(std::min(name.find_first_not_of('-'), name.size())).starts_with("eventtmp");
}
bool isHidden(std::string_view name) {
    return name.starts_with('.') || name.find("onlinereplaytempfile") != name.npos ||
           name.find("localreplaytempfile") != name.npos;
}
bool isFolder(const std::string& path) {
    const std::string name = fileNameOf(path);
    return !isHidden(name) && !isEventTemp(name) && name != "system" && !hasEnding(name) && is_folder(path);
}

// ---- The scan

// Goes on from frame to frame, whatever the player does meanwhile.
struct Scan {
    bool includeEventTemp;
    std::string cache = {};                                            // its text,
    std::unordered_map<std::string_view, std::string_view> lines = {}; // each file's last line in it,
    std::string added = {};                                            // and what comes after them
    std::unordered_map<std::string, std::string_view> similar = {};    // the same by looser names, once needed

    std::deque<ReplayDirectoryRef> waiting = {Replays::RootFolder};
    ReplayDirectoryRef folder = {}; // that is being read
    std::vector<std::string> names = {};
    size_t taken = 0; // of them

    double began = UIElement::clock;
    std::shared_ptr<MVMenuStatusMessage> message = {};

    bool readCache();
    void adoptTags(ReplayInfo& replay);
    ReplayRef recordOf(const std::string& path);
    void take(const std::string& name);
    bool step();
    void tell();
    void end();
};
std::shared_ptr<Scan> scan; // while one runs

bool Scan::readCache() {
    File file = Files::Open(CacheFile);
    if (!file) return Files::Open(CacheFile, FILES_MODE_WRITE).close();
    cache = file.readText();
    if (!cache.empty() && !cache.ends_with('\n')) added = "\n"; // the game was ended while it wrote there
    for (const std::string_view line : linesOf(cache)) lines[line.substr(0, line.find('\t'))] = line;
    return true;
}

// Older versions kept "my duel.rpl" for the file "my_duel.rpl", and some systems change capitals. What has a file of
// its own keeps its tags for itself.
void Scan::adoptTags(ReplayInfo& replay) {
    const auto looseName = [](std::string_view path) { return replaced(lowerCase(path), " ", "_"); };
    if (similar.empty())
        for (const auto& [file, line] : lines) similar[looseName(file)] = line;
    const auto line = similar.find(looseName(replay.filename));
    const auto known = line == similar.end() ? std::nullopt : ReplayInfo::FromString(line->second);
    const auto isIts = [&](const std::string& name) { return folder->fullname + "/" + name == known->filename; };
    if (!known || std::ranges::any_of(names, isIts)) return;
    replay.tags = known->tags;
    replay.uploaded = known->uploaded;
}

ReplayRef Scan::recordOf(const std::string& path) {
    if (const auto line = lines.find(path); line != lines.end())
        if (auto known = ReplayInfo::FromString(line->second)) return std::make_shared<ReplayInfo>(std::move(*known));
    const auto replay = std::make_shared<ReplayInfo>(path);
    if (!replay->readHeader()) return replay; // it may be readable the next time
    adoptTags(*replay);
    const std::string line = replay->ToString();
    if (line.starts_with(path + "\t")) added += line + "\n";
    return replay;
}

void Scan::take(const std::string& name) {
    const std::string path = folder->fullname + "/" + name;
    if (name.ends_with(".rpl")) {
        if (!isHidden(name) && (includeEventTemp || !isEventTemp(name))) folder->replays.push_back(recordOf(path));
    } else if (isFolder(path)) {
        folder->folders.push_back(std::make_shared<ReplayDirectory>(ReplayDirectory{name, path, folder}));
        waiting.push_back(folder->folders.back());
    }
}

void sort(ReplayList& replays) {
    std::vector<std::pair<std::string, ReplayRef>> sorted;
    sorted.reserve(replays.size());
    for (ReplayRef& replay : replays) sorted.emplace_back(lower(replay->filename), std::move(replay));
    std::ranges::sort(sorted, {}, &std::pair<std::string, ReplayRef>::first);
    for (size_t i = 0; i < sorted.size(); ++i) replays[i] = std::move(sorted[i].second);
}

// Does a little. False when nothing is left to do.
bool Scan::step() {
    if (folder && taken < names.size()) {
        take(names[taken++]);
    } else if (folder) {
        if (folder->fullname != "replay/autosave") sort(folder->replays); // these stay in the engine's order
        folder = nullptr;
    } else if (!waiting.empty()) {
        folder = waiting.front();
        waiting.pop_front();
        names = get_files(folder->fullname, "");
        taken = 0;
    }
    return folder || !waiting.empty();
}

// Other messages are left to be read.
void Scan::tell() {
    constexpr double patience = 0.3; // seconds; most scans are over by then
    if (UIElement::clock - began < patience || !folder) return;
    const double part = names.empty() ? 1 : double(taken) / double(names.size());
    const std::string text = tr("REPLAYSUPDATINGCACHE") + " (" + folder->fullname + ")\n" + num(std::ceil(part * 100)) +
                             "% " + tr("WORDDONE");
    if (!message || message->view->destroyed) {
        if (MVMenu::StatusMessage && !MVMenu::StatusMessage->view->destroyed) return;
        MVMenu::showStatusMessage(text);
        message = MVMenu::StatusMessage;
    } else if (message->messageView->str != text)
        message->messageView->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.9});
    message->endTime = UIElement::clock + 100;
}

void Scan::end() {
    if (!findFolder(SelectedFolder)) SelectedFolder = "replay";
    Replays::CacheReady = true;
    if (!message || message->view->destroyed) return;
    if (UIElement::clock - message->startTime <= 1) return message->view->kill();
    message->messageView->addAdaptedText(tr("REPLAYSDATACACHEREADY"), {.font = FONTS::LMEDIUM, .maxscale = 0.9});
    message->endTime = UIElement::clock + 2;
}

void goOn() {
    const int rate = get_option("framerate");
    const double until = clock_real() + 0.5 / (rate > 0 ? rate : 60); // half of a frame
    bool more = true;
    while (more && clock_real() < until) guarded([&] { more = scan->step(); }); // what fails is passed over
    if (!scan->added.empty()) Files::Open(CacheFile, FILES_MODE_APPEND).write(std::exchange(scan->added, ""));
    if (more) return scan->tell();
    remove_hook("pre_draw", "__mvReplaysScan");
    std::exchange(scan, nullptr)->end();
}

ReplayDirectoryRef find(const ReplayDirectoryRef& in, std::string_view path) {
    if (in->fullname == path) return in;
    for (const ReplayDirectoryRef& folder : in->folders)
        if (const ReplayDirectoryRef found = find(folder, path)) return found;
    return nullptr;
}
}

void Replays::getReplayFiles(bool includeEventTemp) {
    CacheReady = false;
    RootFolder = std::make_shared<ReplayDirectory>(ReplayDirectory{"replay", "replay"});
    scan = std::make_shared<Scan>(Scan{includeEventTemp});
    if (!scan->readCache()) MVMenu::showStatusMessage("replaycache.dat: " + tr("ERRORCREATINGFILE"));
    add_hook("pre_draw", "__mvReplaysScan", [] {
        if (UIElement::clock != scan->began) goOn(); // this frame has had its share
    });
    goOn();
}

ReplayDirectoryRef ReplaysInternal::findFolder(std::string_view path) { return find(Replays::RootFolder, path); }

std::string ReplaysInternal::belowReplays(std::string_view path) {
    constexpr std::string_view root = "replay/";
    return std::string(path.starts_with(root) ? path.substr(root.size()) : path == "replay" ? "" : path);
}
std::string ReplaysInternal::folderOf(std::string_view path) { return std::string(path.substr(0, path.rfind('/'))); }
std::string ReplaysInternal::fileNameOf(std::string_view path) { return std::string(path.substr(path.rfind('/') + 1)); }
std::string ReplaysInternal::baseNameOf(std::string_view path) {
    std::string name = fileNameOf(path);
    if (name.ends_with(".rpl")) name.resize(name.size() - 4);
    return name;
}

bool ReplaysInternal::isReplayName(std::string_view name) {
    return isPathName(name) && name.find("..") == name.npos && !isHidden(name) && !isEventTemp(name);
}
bool ReplaysInternal::isFolderName(std::string_view name) {
    return isReplayName(name) && name != "system" && !hasEnding(name);
}
std::vector<std::string> ReplaysInternal::foldersIn(const std::string& path) {
    std::vector<std::string> names = get_files(path, "");
    std::erase_if(names, [&](const std::string& name) { return !isFolder(path + "/" + name); });
    return names;
}

ReplayError ReplaysInternal::moveReplay(const std::string& from, const std::string& to) {
    if (Files::Exists("../" + to)) return tr("REPLAYSNAMETAKEN");
    return rename_replay(belowReplays(from), belowReplays(to));
}
ReplayError ReplaysInternal::moveFolder(const std::string& from, const std::string& to) {
    if (is_folder(to)) return tr("REPLAYSNAMETAKEN");
    return rename_replay_subfolder(belowReplays(from), belowReplays(to));
}
