#include "standin/folder.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <set>
#include <utility>

namespace fs = std::filesystem;

namespace {

// Names, line by line, the files that were laid before: a missing one was deleted by the player.
constexpr const char* laidList = ".laid";

std::set<std::string> readLaid() {
    std::set<std::string> laid;
    std::ifstream in(launch.home / laidList);
    for (std::string line; std::getline(in, line);) laid.insert(line);
    return laid;
}

// Journeys begin without lessons and events, and write those that they need.
bool isLeftOut(const fs::path& name) {
    return name == "service" || name == "sample" ||
           (launch.journey && (name == "data/tutorials" || name == "data/script/events" || name == "data/mod/system"));
}

void layTree(const fs::path& from, std::set<std::string>& laid, std::ofstream& list) {
    std::error_code none;
    for (auto at = fs::recursive_directory_iterator(from, none); at != fs::recursive_directory_iterator(); ++at) {
        const fs::path name = at->path().lexically_relative(from);
        if (at->is_directory()) {
            if (isLeftOut(name))
                at.disable_recursion_pending();
            else
                fs::create_directories(launch.home / name);
            continue;
        }
        const fs::path to = launch.home / name;
        const auto there = fs::symlink_status(to, none);
        if (fs::is_symlink(there)) fs::remove(to); // the shipped files may have moved
        if (fs::is_regular_file(there)) continue;
        const bool isNew = laid.insert(name.generic_string()).second;
        if (!isNew && !fs::is_symlink(there)) continue; // deleted by the player
        fs::create_symlink(fs::absolute(at->path()), to);
        if (isNew) list << name.generic_string() << '\n';
    }
}
}

void folder::lay() {
    fs::create_directories(launch.home);
    auto laid = readLaid();
    std::ofstream list(launch.home / laidList, std::ios::app);
    layTree(launch.game, laid, list);
    layTree(MORVANTA_PICTURES, laid, list); // which the build has drawn
    if (!launch.journey) layTree(launch.game / "sample", laid, list);
}

std::string folder::nameOf(std::string_view path) {
    constexpr std::string_view customs = "custom/";
    if (!path.starts_with(customs)) return std::string(path);
    const size_t end = std::min(path.find('/', customs.size()), path.size());
    return lower(path.substr(0, end)) + std::string(path.substr(end));
}

std::optional<fs::path> folder::find(std::string_view path) {
    constexpr size_t longest = 255; // that a name can be
    if (path.find('\0') != path.npos || path.starts_with('/') || path.size() > 8 * longest) return {};
    const fs::path inside = fs::path(nameOf(path)).lexically_normal();
    if (inside.begin() != inside.end() && *inside.begin() == "..") return {};
    if (std::ranges::any_of(inside, [](const fs::path& name) { return name.native().size() > longest; })) return {};
    return launch.home / inside;
}

std::optional<fs::path> folder::picked(std::string_view file) {
    return fs::path(file).is_absolute() ? fs::path(file) : find(file);
}

void folder::own(const fs::path& file, bool keepContent) {
    std::error_code none;
    if (!fs::is_symlink(file, none)) return;
    const fs::path shipped = fs::read_symlink(file);
    fs::remove(file);
    if (keepContent) fs::copy_file(shipped, file);
}

std::optional<std::string> folder::read(std::string_view path) {
    const auto file = find(path);
    if (!file || !fs::is_regular_file(*file)) return {};
    std::ifstream in(*file, std::ios::binary);
    if (!in) return {};
    std::error_code failed;
    const auto size = fs::file_size(*file, failed);
    std::string content(failed ? 0 : size, '\0'); // read in one go: byte by byte took a journey a quarter of its time
    in.read(content.data(), static_cast<std::streamsize>(content.size()));
    content.resize(static_cast<size_t>(in.gcount()));
    return content;
}
bool folder::write(std::string_view path, std::string_view content) {
    const auto file = find(path);
    std::error_code failed;
    if (!file || fs::is_directory(*file, failed)) return false;
    fs::create_directories(file->parent_path(), failed);
    const fs::path beside = file->string() + ".new"; // so that the file is never half written, whatever happens
    std::ofstream out(beside, std::ios::binary);
    out.write(content.data(), static_cast<std::streamsize>(content.size()));
    out.close();
    if (out) fs::rename(beside, *file, failed);
    if (out && !failed) return true;
    fs::remove(beside, failed);
    return false;
}
bool folder::remove(std::string_view path) {
    const auto file = find(path);
    std::error_code failed;
    return file && fs::remove(*file, failed) && !failed;
}
std::vector<std::string> folder::list(std::string_view path) {
    std::vector<std::string> names;
    const auto directory = find(path);
    if (!directory) return names;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(*directory, none)) {
        const std::string& whole = entry.path().native();
        names.push_back(whole.substr(whole.rfind('/') + 1));
    }
    std::erase(names, laidList);
    std::ranges::sort(names);
    return names;
}

bool folder::Watch::hasChanged(std::string_view path) {
    const double now = clock_real();
    if (looked >= 0 && std::abs(now - looked) < 1) return false;
    looked = now;
    std::error_code missing;
    const auto place = find(path);
    const auto time = place ? fs::last_write_time(*place, missing) : fs::file_time_type();
    const auto before = std::exchange(written, place && !missing ? std::optional(time) : std::nullopt);
    return written != before;
}

void log_line(std::string_view text) {
    std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
    if (launch.home.empty()) return;
    std::ofstream(launch.home / "stderr.txt", std::ios::app) << "[" << num(clock_real()) << "] " << text << '\n';
}
