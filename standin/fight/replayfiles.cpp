#include "client/base/text.h"
#include "engine/options.h"
#include "engine/replays.h"
#include "standin/fight/course.h"
#include "standin/fight/fighters.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include <algorithm>
#include <cmath>

namespace fs = std::filesystem;

namespace {

constexpr std::uintmax_t largest = 16 << 20; // far more than the longest match needs

fs::path inFolder(const std::string& path) { return *folder::find("replay/" + path); }

bool hasControl(std::string_view text) { return std::ranges::any_of(text, isControl); }
bool isFileName(std::string_view name) {
    return !name.empty() && name.find_first_of("/\\") == name.npos && !hasControl(name);
}

ReplayError reason(const std::error_code& error) { return error ? ReplayError(error.message()) : ReplayError(); }

// Moves a file or a folder to a place that is free.
ReplayError move(std::string_view from, std::string_view to, bool isFolder) {
    const auto source = replay::locate(from), target = replay::locate(to);
    if (!source || !target) return "That is outside of the replay folder.";
    std::error_code error;
    const auto there = fs::status(inFolder(*source), error);
    if (isFolder ? !fs::is_directory(there) : !fs::is_regular_file(there))
        return isFolder ? "There is no such folder." : "There is no such replay.";
    if (fs::exists(fs::symlink_status(inFolder(*target), error))) return "There is already one with that name.";
    if (!fs::is_directory(inFolder(*target).parent_path(), error)) return "The folder to move it to doesn't exist.";
    fs::rename(inFolder(*source), inFolder(*target), error);
    return reason(error);
}
}

std::optional<std::string> replay::locate(std::string_view path) {
    if (hasControl(path) || path.starts_with('/') || path.find('\\') != path.npos) return {};
    std::string inside = fs::path(path).lexically_normal().generic_string();
    if (inside.ends_with('/')) inside.pop_back();
    if (inside.empty() || inside == "." || inside == ".." || inside.starts_with("../")) return {};
    if (!folder::find("replay/" + inside)) return {};
    return inside;
}

std::optional<Recording> replay::load(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(inFolder(path), error);
    const auto text = error || size > largest ? std::nullopt : folder::read("replay/" + path);
    int unreadable = 0;
    auto recording = text ? read(*text, unreadable) : std::nullopt;
    if (!error && !recording) log_line("replay " + path + ": that is none");
    if (recording && unreadable) log_line("replay " + path + ": " + num(unreadable) + " lines can't be read");
    return recording;
}

bool match::saveReplay(std::string_view name) {
    if (!isFileName(name)) {
        log_line("savereplay: \"" + std::string(name) + "\" can't be a file's name");
        return false;
    }
    if (!world.replay_mode) {
        if (frozen) recorder::note(true);
        recorder::sign();
    }
    Recording saved = recorder::recording;
    saved.name = name;
    return folder::write("replay/my replays/" + std::string(name) + ".rpl", replay::write(saved));
}

void match::autosave() {
    if (!get_option("autosave") || fighters::all.size() < 2) return;
    recorder::sign();
    Recording saved = recorder::recording;
    saved.name = "vs"; // the library then shows the file's name
    saved.author.clear();
    std::string name = saved.players[0] + "_vs_" + saved.players[1];
    std::ranges::replace_if(
        name,
        [](char c) {
            return !isFileName({&c, 1});
        },
        '_');
    size_t end = std::min<size_t>(name.size(), 200);               // a file's name has room for the scores then
    while (end < name.size() && (name[end] & 0xC0) == 0x80) --end; // not within a character
    name.resize(end);
    for (const int player : {0, 1}) name += (player ? "_" : "-") + num(std::ceil(fighters::all[player].score));
    std::string free = name;
    std::error_code none;
    for (int i = 2; fs::exists(inFolder("autosave/" + free + ".rpl"), none); ++i) free = name + "_" + num(i);
    folder::write("replay/autosave/" + free + ".rpl", replay::write(saved));
}

ReplayError rename_replay(std::string_view path, std::string_view newPath) {
    journal::call("rename_replay", path, newPath);
    return move(path, newPath, false);
}
ReplayError rename_replay_subfolder(std::string_view path, std::string_view newPath) {
    journal::call("rename_replay_subfolder", path, newPath);
    return move(path, newPath, true);
}
ReplayError delete_replay(std::string_view path) {
    journal::call("delete_replay", path);
    const auto file = replay::locate(path);
    std::error_code error;
    if (!file) return "That is outside of the replay folder.";
    if (!fs::is_regular_file(inFolder(*file), error)) return "There is no such replay.";
    fs::remove(inFolder(*file), error);
    return reason(error);
}
ReplayError add_replay_subfolder(std::string_view path) {
    journal::call("add_replay_subfolder", path);
    const auto name = replay::locate(path);
    std::error_code error;
    if (!name) return "That can't be a folder's name.";
    if (fs::exists(inFolder(*name), error)) return "There is already one with that name.";
    fs::create_directories(inFolder(*name), error);
    return reason(error);
}
ReplayError remove_replay_subfolder(std::string_view path) {
    journal::call("remove_replay_subfolder", path);
    const auto name = replay::locate(path);
    std::error_code error;
    if (!name) return "That is outside of the replay folder.";
    if (!fs::is_directory(inFolder(*name), error)) return "There is no such folder.";
    if (!fs::is_empty(inFolder(*name), error)) return "The folder isn't empty.";
    fs::remove(inFolder(*name), error);
    return reason(error);
}
