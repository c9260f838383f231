#pragma once
#include <cstdio>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The one way to the game's files. A path that begins with "../" starts at the game's folder, any other at the folder
// of the scripts. Opening never fails loudly: a file that is missing or still being downloaded has no data.
//
// What is written anew takes the old file's place when it is closed, and only if all of it could be written. Until
// then, and without a `close`, the old one stays:
//
//     File file = Files::Open("movememory.mm", FILES_MODE_WRITE);
//     for (const Move& move : moves) file.writeLine(lineOf(move));
//     return file.close();

inline constexpr const char *FILES_MODE_READONLY = "r", *FILES_MODE_WRITE = "w+", *FILES_MODE_APPEND = "a",
                            *FILES_MODE_READWRITE = "r+";

// What an open file is known by: a handle, or an index where the platform has no handles.
class FileData {
    std::FILE* handle = nullptr;
    std::optional<int> index;
    bool isNew = false;     // it lies beside the one that it is to replace
    bool isComplete = true; // nothing that was written has failed
    friend class File;

public:
    explicit operator bool() const { return handle || index; }
};

class File {
    void open(std::string_view openMode);
    bool end(bool keep);

public:
    std::string path; // without the leading "../"
    bool isroot = false;
    std::string mode;
    FileData data;

    File(std::string_view path, std::string_view mode);
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;
    ~File() { end(false); }

    explicit operator bool() const { return bool(data); }
    void reopen(std::string_view newMode = {}); // without a mode: the first one
    std::string readText();                     // all of it, as it is
    std::vector<std::string> readAll();         // its lines, without line ends
    bool write(std::string_view text);
    bool writeLine(std::string_view line); // adds the line end if there is none
    bool isDownloading() const;
    bool close(); // whether all that was written is in the file now; false also for one that wasn't open
};

namespace Files {
inline constexpr const char* ver = "5.68";

inline File Open(std::string_view path, std::string_view mode = FILES_MODE_READONLY) { return File(path, mode); }
bool Exists(std::string_view path);
void WriteDebug(std::string_view text, bool rewrite = false); // a line in debug.txt
void LogError(std::string_view text);                         // a line in stderr.txt

// Older names of Open.
inline File make(std::string_view path, std::string_view mode = FILES_MODE_READONLY) { return File(path, mode); }
inline File open(std::string_view path, std::string_view mode = FILES_MODE_READONLY) { return File(path, mode); }
}
