/*
 * Opens, reads and writes files by a handle or by an index, whichever the platform offers, with
 * FileData hiding which. A mode that begins with w writes to a file beside the real one, and `end`
 * either puts that in the old one's place or deletes it. `close` asks for the first, the
 * destructor for the second, so a writer that gives up halfway leaves the old file alone. The log
 * functions at the end go the same way.
 */
#include "client/base/files.h"
#include "client/base/guard.h"
#include "client/base/text.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "engine/files.h"
#include "engine/globals.h"
#include "engine/platform.h"
#include <algorithm>
#include <utility>

namespace {

bool opensByIndex() { return is_mobile() || (PLATFORM == "APPLE" && !is_steam()); }

// Where the final extension begins, a dot and letters only; the text's end if there is none.
size_t extensionOf(std::string_view path) {
    // A dot in a folder's name is no extension, since the slash after it isn't a letter.
    const size_t dot = path.rfind('.');
    if (dot == path.npos || dot + 1 == path.size()) return path.size();
    return std::all_of(path.begin() + dot + 1, path.end(), isLatinLetter) ? dot : path.size();
}

constexpr const char* beside = ".new"; // where a file is written that is to replace another

void writeLog(std::string_view path, std::string_view mode, const std::string& line) {
    File log = Files::Open(path, mode);
    log.writeLine(line);
    // Needed for a rewritten log, which would be dropped without it. A log that can't be opened is
    // passed over in silence, as there is nowhere left to report it.
    log.close();
}
}

File::File(std::string_view name, std::string_view openMode)
    : path(name), isroot(name.starts_with("../")), mode(openMode) {
    // isroot was taken from the name above; from here on the path is without its "../", and isroot
    // alone says where it starts.
    if (isroot) path.erase(0, 3);
    open(mode);
}
// The other is left without data, so its destructor neither closes this file nor deletes what is
// being written.
File::File(File&& other) noexcept
    : path(std::move(other.path)),
      isroot(other.isroot),
      mode(std::move(other.mode)),
      data(std::exchange(other.data, {})) {}
// What this one had open goes to the other and ends with it, unclosed: a file that was being
// written anew is then given up.
File& File::operator=(File&& other) noexcept {
    std::swap(path, other.path);
    std::swap(isroot, other.isroot);
    std::swap(mode, other.mode);
    std::swap(data, other.data);
    return *this;
}

void File::open(std::string_view openMode) {
    if (isDownloading()) return;
    // Modes "a" and "r+" work in the file itself, so for them nothing is replaced at the end.
    data.isNew = openMode.starts_with('w');
    const std::string file = data.isNew ? path + beside : path;
    if (opensByIndex()) {
        data.index = file_open(file, openMode, isroot);
        return;
    }
    std::string error;
    data.handle = io_open(file, openMode, isroot, error);
}

void File::reopen(std::string_view newMode) {
    // Closing first brings what was written into place, so that a reading mode then finds the new
    // text.
    close();
    open(newMode.empty() ? std::string_view(mode) : newMode);
}

std::string File::readText() {
    // Only a handle needs the loop below, which ends when a block comes back empty, at the end of
    // the file or on an error.
    if (data.index) return file_read(*data.index);
    std::string text;
    if (!data.handle) return text;
    char block[16384];
    while (const size_t n = std::fread(block, 1, sizeof block, data.handle)) text.append(block, n);
    return text;
}

std::vector<std::string> File::readAll() {
    std::string text = readText();
    std::erase(text, '\r');
    std::vector<std::string> lines;
    for (size_t from = 0; from < text.size();) {
        // The last line may lack its line end. "a\n\nb\n" gives a, an empty line and b, with
        // nothing after the final line end.
        const size_t end = std::min(text.find('\n', from), text.size());
        lines.emplace_back(text, from, end - from);
        from = end + 1;
    }
    return lines;
}

bool File::write(std::string_view text) {
    if (!data) return false;
    const bool isWritten = data.index ? file_write(*data.index, text)
                                      : std::fwrite(text.data(), 1, text.size(), data.handle) == text.size();
    // One failure is remembered for good: later writes may succeed, but `end` won't let the file
    // replace the old one.
    data.isComplete &= isWritten;
    return isWritten;
}

bool File::writeLine(std::string_view line) {
    if (!data) return false;
    return line.ends_with('\n') ? write(line) : write(std::string(line) + '\n');
}

bool File::isDownloading() const {
    // Extensions are left out of the comparison, so store.txt also waits for a download of
    // data/store.zip.
    const std::string_view stem(path.data(), extensionOf(path));
    for (const std::string& entry : get_downloads()) {
        const size_t dot = extensionOf(entry);
        if (dot < entry.size() && std::string_view(entry.data(), dot).ends_with(stem)) return true;
    }
    return false;
}

bool File::end(bool keep) {
    // The data is taken out first, so the destructor finds nothing left to do after a `close`.
    const FileData open = std::exchange(data, {});
    if (!open) return false;
    bool isWritten = open.isComplete;
    if (open.index) file_close(*open.index);
    // Buffered text may reach the disk only now, so a full disk can show here first. That is why
    // this counts before the old file is replaced.
    if (open.handle) isWritten &= std::fclose(open.handle) == 0;
    if (!open.isNew) return isWritten;
    if (keep && isWritten && replace_file(path, path + beside, isroot)) return true;
    // Reached when the file isn't to be kept, a write failed or the replacing did; the old file is
    // still there.
    delete_file(path + beside, isroot);
    return false;
}
bool File::close() { return end(true); }

// Found out by opening it, so a file that is still being downloaded doesn't exist yet.
bool Files::Exists(std::string_view path) { return bool(Open(path, "rb")); }

void Files::WriteDebug(std::string_view text, bool rewrite) {
    writeLog("../debug.txt", rewrite ? FILES_MODE_WRITE : FILES_MODE_APPEND,
             num(clock_real()) + ": " + std::string(text));
}
void Files::LogError(std::string_view text) {
    writeLog("../stderr.txt", FILES_MODE_APPEND, "[LogError " + num(clock_real()) + "] " + std::string(text));
}
void logError(const char* what) { Files::LogError(what); }
