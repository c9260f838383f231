#include "standin/folder.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include "standin/talk/console.h"
#include <algorithm>
#include <cmath>
#include <fcntl.h>
#include <fstream>
#include <set>
#include <sys/file.h>
#include <unistd.h>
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
           (!launch.service && (name == "data/tutorials" || name == "data/script/events" || name == "data/mod/system"));
}
// Texts, scripts and textures, without which there is no game.
bool isNeeded(std::string_view name) {
    return name.starts_with("data/language/") || name.starts_with("data/script/") || name.starts_with("data/textures/");
}

// Several games may run in one folder: one at a time changes what is in it.
class Lock {
    int folder = open(launch.home.c_str(), O_RDONLY | O_CLOEXEC);

public:
    Lock() { flock(folder, LOCK_EX); }
    ~Lock() { close(folder); }
    Lock(const Lock&) = delete;
};

fs::path besideOf(const fs::path& file) { return file.string() + ".new"; }

// Puts what was written beside a file in its place, so that there is always one of them, and whole.
std::error_code replace(const fs::path& file, std::error_code failed) {
    if (!failed) fs::rename(besideOf(file), file, failed);
    std::error_code none;
    if (failed) fs::remove(besideOf(file), none);
    return failed;
}

std::error_code put(const fs::path& file, std::string_view content) {
    std::ofstream out(besideOf(file), std::ios::binary);
    out.write(content.data(), static_cast<std::streamsize>(content.size()));
    out.close();
    return replace(file, out ? std::error_code() : std::make_error_code(std::errc::io_error));
}

std::error_code link(const fs::path& shipped, const fs::path& to) {
    std::error_code failed;
    if (fs::read_symlink(to, failed) == shipped) return {};
    fs::create_directories(to.parent_path(), failed);
    if (failed) return failed;
    fs::remove(besideOf(to), failed); // of a start that was ended
    fs::create_symlink(shipped, besideOf(to), failed);
    return replace(to, failed);
}

std::error_code layTree(const fs::path& from, std::set<std::string>& laid) {
    std::error_code missing, none;
    for (auto at = fs::recursive_directory_iterator(from, none); at != fs::recursive_directory_iterator(); ++at) {
        const fs::path path = at->path().lexically_relative(from), to = launch.home / path;
        if (at->is_directory(none)) {
            if (isLeftOut(path)) at.disable_recursion_pending();
            continue;
        }
        const std::string name = path.generic_string();
        const auto there = fs::symlink_status(to, none);
        const bool isDeleted = !fs::exists(there) && laid.contains(name) && !isNeeded(name);
        if (isDeleted || (fs::exists(there) && !fs::is_symlink(there))) continue; // by the player, or his own
        if (const auto failed = link(fs::absolute(at->path()), to); !failed)
            laid.insert(name);
        else if (isNeeded(name))
            missing = failed;
    }
    return missing;
}

// Takes away the links to what this version no longer ships.
void dropOld(std::set<std::string>& laid) {
    std::erase_if(laid, [](const std::string& name) {
        const fs::path file = launch.home / name;
        std::error_code none;
        return fs::is_symlink(file, none) && !fs::exists(file, none) && fs::remove(file, none);
    });
}
}

std::error_code folder::lay() {
    std::error_code failed;
    fs::create_directories(launch.home, failed);
    if (failed) return failed;
    const Lock lock;
    const auto known = readLaid();
    auto laid = known;
    for (const fs::path& tree : {launch.game, fs::path(MORVANTA_PICTURES), launch.game / "sample"}) {
        if (!launch.service && tree.filename() == "sample") continue;
        if (const auto missing = layTree(tree, laid)) failed = missing;
    }
    dropOld(laid);
    std::string list;
    for (const std::string& name : laid) list += name + '\n';
    if (laid != known) put(launch.home / laidList, list);
    return failed;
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

bool folder::own(const fs::path& file, bool keepContent) {
    std::error_code failed;
    if (!fs::is_symlink(file, failed)) return true;
    if (!keepContent) return fs::remove(file, failed);
    const Lock lock;
    fs::copy_file(file, besideOf(file), fs::copy_options::overwrite_existing, failed);
    return !replace(file, failed);
}

bool folder::tell(bool isKept, std::string_view path) {
    static bool isTold = false;
    if (!std::exchange(isTold, !isKept) && !isKept) dialog::tell(std::string(path) + " can't be written");
    return isKept;
}

std::optional<std::string> folder::contentOf(const fs::path& file) {
    std::error_code failed;
    if (!fs::is_regular_file(file, failed)) return {};
    std::ifstream in(file, std::ios::binary);
    if (!in) return {};
    const auto size = fs::file_size(file, failed);
    std::string content(failed ? 0 : size, '\0'); // read in one go: byte by byte took a journey a quarter of its time
    in.read(content.data(), static_cast<std::streamsize>(content.size()));
    content.resize(static_cast<size_t>(in.gcount()));
    return content;
}
std::optional<std::string> folder::read(std::string_view path) {
    const auto file = find(path);
    return file ? contentOf(*file) : std::nullopt;
}
bool folder::write(std::string_view path, std::string_view content) {
    const auto file = find(path);
    std::error_code failed;
    if (!file || fs::is_directory(*file, failed)) return false;
    fs::create_directories(file->parent_path(), failed);
    const Lock lock;
    return tell(!put(*file, content), path);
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
