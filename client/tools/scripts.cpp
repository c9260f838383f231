#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/tools/internal.h"
#include "engine/files.h"

// Scripts are files of data/script. Those that start with the game have a line in its start-up commands:
// "ls my/belts.mvx ARGUMENTS".

namespace {

using namespace Scripts;

constexpr const char *top = "data/script", *profile = "../profile.mvs";
std::vector<std::string> AutoStartMisc; // the profile's other lines

bool IsDefaultDirectory(std::string_view name) {
    return in_array(name, std::array<std::string_view, 5>{"system", "morvaui", "tutorial", "morvashop", "events"});
}
bool isScript(std::string_view file) { return file.size() > 3 && file.ends_with("mvx"); }

ScriptDirectoryRef readFolder(const std::string& path, const std::string& name, const ScriptDirectoryRef& parent,
                              int depth) {
    constexpr int deepest = 16; // a link may lead back up
    const auto folder =
        std::make_shared<ScriptDirectory>(ScriptDirectory{.name = name, .path = path, .parent = parent});
    for (std::string& file : get_files(path, ""))
        if (isScript(file)) folder->files.push_back(std::move(file));
    if (depth == deepest) return folder;
    for (const std::string& below : get_folders(path))
        if (parent || !IsDefaultDirectory(below))
            folder->contents.push_back(readFolder(path + "/" + below, below, folder, depth + 1));
    return folder;
}

std::string TrimFilename(std::string_view file) {
    if (file.starts_with("data/script/")) file.remove_prefix(12);
    if (file.starts_with('/')) file.remove_prefix(1);
    return std::string(file);
}

bool isThere(std::string_view path) {
    const std::string file = std::string(top) + "/" + TrimFilename(path);
    const size_t slash = file.rfind('/');
    return in_array(file.substr(slash + 1), get_files(file.substr(0, slash), ""));
}

// Paths may hold blanks, and so may arguments: the first beginning that names a script is the path.
AutostartScript readAutostart(std::string_view line) {
    const size_t first = std::min(line.find(' '), line.size());
    size_t end = first;
    while (end < line.size() && !isThere(line.substr(0, end))) end = std::min(line.find(' ', end + 1), line.size());
    if (end == line.size() && !isThere(line)) end = first;
    return {std::string(line.substr(0, end)), std::string(line.substr(std::min(end + 1, line.size())))};
}

bool UpdateProfile(const std::vector<AutostartScript>& scripts) {
    std::string text;
    for (const std::string& line : AutoStartMisc) text += line + "\n";
    for (const AutostartScript& script : scripts) text += "ls " + script.path + " " + script.args + "\n";
    if (!Tools::replaceWhole(profile, text)) return false;
    AutoStart = scripts;
    return true;
}

// ---- The risk scan

bool hasAny(std::string_view line, std::initializer_list<std::string_view> parts) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return line.find(part) != line.npos; });
}
bool opensFiles(std::string_view line) {
    if (hasAny(line, {"Files.open", "Files.Open", "Files:open", "Files:Open", "Files:new", "file_open("})) return true;
    for (size_t at = 0; (at = line.find("io", at)) != line.npos; ++at) { // "io.open", "io.popen"
        const std::string_view call = line.substr(std::min(at + 3, line.size()));
        if (call.starts_with("open") || call.starts_with("popen")) return true;
    }
    return false;
}
bool isOwn(std::string_view script) {
    const std::string_view path = script.substr(0, script.find_first_of("\"'"));
    const auto begins = [&](std::string_view folder) { return path.starts_with(folder); };
    return (begins("system/") || begins("system.") || begins("morvaui/") || begins("morvaui.")) &&
           path.find("..") == path.npos;
}
bool runsOthers(std::string_view line) {
    for (const std::string_view call : {"dofile(", "require(", "loadfile(", "loadstring("})
        for (size_t at = 0; (at = line.find(call, at)) != line.npos; ++at)
            if (!isOwn(line.substr(std::min(at + call.size() + 1, line.size())))) return true; // after the quote
    return false;
}
}

ScriptDirectoryRef Scripts::getScriptFiles() { return readFolder(top, "", nullptr, 0); }

bool Scripts::getAutostartScripts() {
    const auto text = Tools::readWhole(profile);
    if (!text) return false;
    AutoStart.clear();
    AutoStartMisc.clear();
    for (const std::string_view line : linesOf(*text))
        if (line.starts_with("ls "))
            AutoStart.push_back(readAutostart(line.substr(3)));
        else
            AutoStartMisc.emplace_back(line);
    return true;
}

const AutostartScript* Scripts::findAutostartScript(std::string_view file) {
    const auto found = std::ranges::find(AutoStart, TrimFilename(file),
                                         [](const AutostartScript& script) { return TrimFilename(script.path); });
    return found == AutoStart.end() ? nullptr : &*found;
}

bool Scripts::addAutostartScript(std::string_view file, const std::string& launchArgs) {
    if (!getAutostartScripts()) return false;
    if (findAutostartScript(file)) return true;
    std::vector<AutostartScript> scripts = AutoStart;
    const AutostartScript& added = scripts.emplace_back(AutostartScript{TrimFilename(file), oneLine(launchArgs)});
    if (!UpdateProfile(scripts)) return false;
    print("Adding autostart script " + added.path + " with launch args \"" + added.args + "\"");
    return true;
}

bool Scripts::removeAutostartScript(std::string_view file) {
    if (!getAutostartScripts()) return false;
    std::vector<AutostartScript> scripts = AutoStart;
    if (const AutostartScript* found = findAutostartScript(file))
        scripts.erase(scripts.begin() + (found - &AutoStart[0]));
    return UpdateProfile(scripts);
}

ScriptRisks Scripts::scan(std::string_view text) {
    ScriptRisks risks;
    for (const std::string_view line : linesOf(text)) {
        risks.fileAccess = risks.fileAccess || opensFiles(line);
        risks.otherScripts = risks.otherScripts || runsOthers(line);
    }
    return risks;
}
