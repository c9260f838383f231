#include "engine/files.h"
#include "engine/platform.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/picture/picture.h"
#include "standin/talk/console.h"
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>

namespace fs = std::filesystem;

namespace {

std::map<int, std::FILE*> opened; // by file_open

std::string belowRoot(std::string_view path, bool root) { return (root ? "" : "data/script/") + std::string(path); }

int emptyFolder(std::string_view path) {
    const auto directory = folder::find(path);
    std::error_code failed;
    if (fs::exists(*directory, failed))
        for (const auto& entry : fs::directory_iterator(*directory, failed)) fs::remove_all(entry, failed);
    return failed.value();
}

void deleteFile(std::string_view folderName, std::string_view file) {
    if (!folder::remove(std::string(folderName) + std::string(file)))
        log_line("can't delete " + std::string(folderName) + std::string(file));
}
}

std::FILE* io_open(std::string_view path, std::string_view mode, bool root, std::string& error) {
    const auto file = folder::find(belowRoot(path, root));
    std::error_code failed;
    if (!file || fs::is_directory(*file, failed)) {
        error = std::string(path) + ": " + std::strerror(file ? EISDIR : EACCES);
        return nullptr;
    }
    const bool isWritten = mode.find_first_of("wa+") != mode.npos;
    std::FILE* opened = !isWritten || folder::own(*file, !mode.starts_with('w'))
                            ? std::fopen(file->c_str(), std::string(mode).c_str())
                            : nullptr;
    if (!opened) error = std::string(path) + ": " + std::strerror(errno);
    return opened;
}

std::optional<int> file_open(std::string_view path, std::string_view mode, bool root) {
    std::string error;
    std::FILE* file = io_open(path, mode, root, error);
    if (!file) return {};
    const int index = opened.empty() ? 1 : opened.rbegin()->first + 1;
    opened[index] = file;
    return index;
}
std::string file_read(int file) {
    std::string text;
    const auto found = opened.find(file);
    if (found == opened.end()) return text;
    char block[16384];
    while (const size_t n = std::fread(block, 1, sizeof block, found->second)) text.append(block, n);
    return text;
}
bool file_write(int file, std::string_view text) {
    const auto found = opened.find(file);
    return found != opened.end() && std::fwrite(text.data(), 1, text.size(), found->second) == text.size() &&
           std::fflush(found->second) == 0;
}
void file_close(int file) {
    const auto found = opened.find(file);
    if (found == opened.end()) return;
    std::fclose(found->second);
    opened.erase(found);
}

bool replace_file(std::string_view path, std::string_view by, bool root) {
    const auto old = folder::find(belowRoot(path, root)), next = folder::find(belowRoot(by, root));
    std::error_code failed;
    if (old && next) fs::rename(*next, *old, failed);
    return old && next && !failed;
}
void delete_file(std::string_view path, bool root) { folder::remove(belowRoot(path, root)); }

std::vector<std::string> get_files(std::string_view path, std::string_view suffix) {
    auto names = folder::list(path);
    for (std::string& script : console::scriptsIn(path)) { // players load these as they do their own
        const auto place = std::ranges::lower_bound(names, script);
        if (place == names.end() || *place != script) names.insert(place, std::move(script));
    }
    std::erase_if(names, [&](const std::string& name) { return !name.ends_with(suffix); });
    return names;
}
std::vector<std::string> get_folders(std::string_view path) {
    std::vector<std::string> names;
    std::error_code none;
    if (const auto directory = folder::find(path))
        for (const auto& entry : fs::directory_iterator(*directory, none))
            if (entry.is_directory(none)) names.push_back(entry.path().filename().string());
    std::ranges::sort(names);
    return names;
}
bool is_folder(std::string_view path) {
    const auto directory = folder::find(path);
    std::error_code none;
    return directory && fs::is_directory(*directory, none);
}

std::optional<std::string> find_mod(std::string_view name) {
    const fs::path mods = *folder::find("data/mod");
    if (!folder::find("data/mod/" + std::string(name))) return {};
    std::error_code none;
    if (fs::is_regular_file(mods / name, none)) return std::string(name);
    for (const auto& entry :
         fs::recursive_directory_iterator(mods, fs::directory_options::skip_permission_denied, none))
        if (entry.path().filename() == name) return entry.path().lexically_relative(mods).generic_string();
    return {};
}
void delete_mod(std::string_view file) {
    journal::call("delete_mod", file);
    deleteFile("data/mod/", file);
}
void delete_shader(std::string_view file) {
    journal::call("delete_shader", file);
    deleteFile("data/shader/", file);
}

int remove_cache() {
    journal::call("remove_cache");
    return emptyFolder("cache");
}
std::optional<int> remove_customs() {
    if (!is_mobile()) return {};
    journal::call("remove_customs");
    return emptyFolder("custom");
}
void share_file(std::string_view path) { journal::call("share_file", path); }

void screenshot(std::string_view file, int type) {
    journal::call("screenshot", file, type);
    picture::keep("screenshots/" + std::string(file));
}
