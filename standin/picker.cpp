#include "standin/picker.h"
#include "engine/files.h"
#include "engine/hooks.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/picture/gpu.h"
#include <cstdlib>
#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Picker {
    pid_t process = 0;
    int output = -1;
    std::string chosen; // what has been read of it
} picker;

bool isInstalled(const std::string& program) {
    const char* path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access((folder + "/" + program).c_str(), X_OK) == 0) return true;
    return false;
}

std::string upper(std::string text) {
    for (char& c : text)
        if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
    return text;
}
// "jpg;png" as "*.jpg *.JPG *.png *.PNG".
std::string patterns(const std::string& extensions) {
    std::istringstream list(extensions);
    std::string found;
    for (std::string extension; std::getline(list, extension, ';');) {
        if (!found.empty()) found += ' ';
        found += extension == "*" ? "*" : "*." + extension + " *." + upper(extension);
    }
    return found;
}

std::vector<std::string> zenity(const std::vector<std::string>& kinds) {
    std::vector<std::string> words = {"zenity", "--file-selection", "--title=Morvanta"};
    for (size_t i = 0; i + 1 < kinds.size(); i += 2)
        words.push_back("--file-filter=" + kinds[i] + " | " + patterns(kinds[i + 1]));
    return words;
}
std::vector<std::string> kdialog(const std::vector<std::string>& kinds) {
    std::string filter;
    for (size_t i = 0; i + 1 < kinds.size(); i += 2)
        filter += (i ? ";;" : "") + kinds[i] + " (" + patterns(kinds[i + 1]) + ")";
    return {"kdialog", "--title", "Morvanta", "--getopenfilename", ".", filter};
}

bool start(std::vector<std::string> words) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return false;
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const int failed = posix_spawnp(&picker.process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    picker.output = ends[0];
    fcntl(picker.output, F_SETFL, O_NONBLOCK);
    if (!failed) return true;
    picker.process = 0;
    close_file_picker();
    return false;
}
}

bool open_file_browser(const std::vector<std::string>& kinds) {
    if (journal::on) journal::calls.push_back({"open_file_browser", kinds});
    if (launch.journey) return true;
    if (!gpu::screen) return false;
    close_file_picker();
    if (isInstalled("zenity")) return start(zenity(kinds));
    return isInstalled("kdialog") && start(kdialog(kinds));
}

void poll_file_picker() {
    if (!picker.process) return;
    char block[4096];
    ssize_t size;
    while ((size = read(picker.output, block, sizeof block)) > 0) picker.chosen.append(block, size);
    if (size < 0) return; // nothing yet
    std::string chosen = std::move(picker.chosen);
    while (chosen.ends_with('\n')) chosen.pop_back();
    close_file_picker();
    call_hook_text("filebrowser_select", chosen);
}

void close_file_picker() {
    if (picker.process) {
        kill(picker.process, SIGTERM);
        waitpid(picker.process, nullptr, 0);
    }
    if (picker.output >= 0) close(picker.output);
    picker = {};
}
