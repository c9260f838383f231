#pragma once
#include <cstdio>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files of the game. Opening starts at data/script, or with the root flag at the game's folder; ".." climbs, but never
// out of the game's folder. Modes are those of fopen.

std::FILE* io_open(std::string_view path, std::string_view mode, bool root, std::string& error); // the caller closes it

// The same by index, where the platform has no file handles.
std::optional<int> file_open(std::string_view path, std::string_view mode, bool root);
std::string file_read(int file);                  // all of it
bool file_write(int file, std::string_view text); // whether the system has taken it
void file_close(int file);

// Puts a file in the place of another one, in one step: whatever happens, one of them is there, and whole. The other
// need not exist. False when it can't be done, and then nothing has changed.
bool replace_file(std::string_view path, std::string_view by, bool root);
void delete_file(std::string_view path, bool root);

// Folders, named below the game's folder.
// The names in it that end so, in their order; without a suffix those of folders too.
std::vector<std::string> get_files(std::string_view folder, std::string_view suffix);
std::vector<std::string> get_folders(std::string_view folder);
bool is_folder(std::string_view path);

std::optional<std::string> find_mod(std::string_view file); // where it lies below data/mod, in whatever folder there
bool export_mod(std::string_view path);                     // writes the current mod to a file of the game's folder
void delete_mod(std::string_view file);                     // below data/mod
void delete_shader(std::string_view file);                  // below data/shader

int remove_cache();                  // 0, or an error code
std::optional<int> remove_customs(); // likewise, on mobile builds

// The platform's file picker: whether there is one. The choice comes with "filebrowser_select".
bool open_file_browser(const std::vector<std::string>& descriptionsAndExtensions);
void share_file(std::string_view path);

namespace ScreenshotType {
enum { SCREENSHOT_PNG_BMP, SCREENSHOT_PPM };
}
// Of what is drawn by now, to a file below the folder screenshots. One that can't be written isn't there.
void screenshot(std::string_view file, int type = ScreenshotType::SCREENSHOT_PNG_BMP);
