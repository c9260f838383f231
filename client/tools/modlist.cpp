#include "client/base/characters.h"
#include "client/data/texts.h"
#include "client/menu/widgets.h"
#include "client/tools/internal.h"
#include "client/tools/tools.h"
#include "engine/files.h"
#include "engine/globals.h"

// The mods of the game's folder, as a tree of folders of which one is open.

namespace {

constexpr std::string_view modEnding = ".mvm";
constexpr const char *folderIcon = "../textures/menu/general/folder.tga",
                     *backIcon = "../textures/menu/general/back.tga",
                     *modIcon = "../textures/menu/general/buttons/arrowright.tga";

ModFolderRef root, current; // the tree that was read last, and the open folder of it

std::string_view nameOf(const ModFolder& folder) {
    return std::string_view(folder.name).substr(folder.name.rfind('/') + 1);
}

// What isn't hidden and has no ending, such as "readme.txt" has.
bool isFolder(std::string_view name) {
    if (name.starts_with('.') || name == "system" || name == "modmaker_draft") return false;
    const size_t dot = name.rfind('.');
    return dot == name.npos || dot + 1 == name.size() || !std::ranges::all_of(name.substr(dot + 1), [](char c) {
               return isLetter({&c, 1});
           });
}

ModFolderRef readFolder(const std::string& path, const ModFolderRef& parent, int depth) {
    constexpr int deepest = 16; // a link may lead back up
    const auto folder = std::make_shared<ModFolder>(ModFolder{.name = path, .parent = parent});
    auto names = get_files(path, "");
    if (PLATFORM == "IPHONEOS") std::ranges::sort(names);
    for (const std::string& name : names)
        if (name.ends_with(modEnding))
            folder->mods.push_back(name);
        else if (isFolder(name) && depth < deepest)
            folder->contents.push_back(readFolder(path + "/" + name, folder, depth + 1));
    return folder;
}

ModFolderRef findFolder(const ModFolderRef& from, const std::string& path) {
    if (from->name == path) return from;
    for (const ModFolderRef& folder : from->contents)
        if (const ModFolderRef found = findFolder(folder, path)) return found;
    return nullptr;
}

struct Row {
    const char* icon;
    std::string text;
    int depth = 0;
    ModFolderRef folder = nullptr; // that it opens
    std::string mod = {};          // or the file that it stands for
    std::string path = {};
};
using Rows = std::vector<Row>;

void addFolder(Rows& rows, const ModFolderRef& folder, int depth = 0) {
    rows.push_back({folderIcon, Mods::CleanFolderName(nameOf(*folder)), depth, folder});
}
void addMod(Rows& rows, const ModFolder& folder, const std::string& mod, const char* icon = nullptr, int depth = 0) {
    constexpr std::string_view top = "data/mod/";
    const std::string path = (folder.name + "/").substr(std::min(top.size(), folder.name.size() + 1)) + mod;
    rows.push_back({icon, Mods::NameOf(mod), depth, nullptr, mod, folder.parent.lock() ? path : "/" + mod});
}
bool isFound(std::string_view mod, const std::string& search) {
    return lowerCase(Mods::NameOf(mod)).find(search) != std::string::npos;
}

// Folders in which nothing is found are left out.
void addFound(Rows& rows, const ModFolder& folder, const std::string& search, int depth = 0) {
    for (const ModFolderRef& below : folder.contents) {
        if (nameOf(*below) == "modmaker") continue;
        addFolder(rows, below, depth);
        const size_t first = rows.size();
        addFound(rows, *below, search, depth + 1);
        for (const std::string& mod : below->mods)
            if (isFound(mod, search)) addMod(rows, *below, mod, modIcon, depth);
        if (rows.size() == first) rows.pop_back();
    }
}

// The player's own drafts stand last.
void addModmaker(Rows& rows, const ModFolderRef& folder, const std::string& search) {
    addFolder(rows, folder);
    if (search.empty()) return;
    const size_t first = rows.size();
    for (const std::string& mod : folder->mods)
        if (lowerCase(mod).find(search) != mod.npos) addMod(rows, *folder, mod, modIcon);
    if (rows.size() == first) rows.pop_back();
}

Rows rowsOf(const ModFolder& folder, const std::string& search) {
    Rows rows;
    const ModFolderRef parent = folder.parent.lock();
    if (parent || !search.empty()) rows.push_back({backIcon, tr("NAVBUTTONBACK"), 0, parent ? parent : root});
    ModFolderRef modmaker;
    for (const ModFolderRef& below : folder.contents)
        if (nameOf(*below) == "modmaker")
            modmaker = below;
        else if (search.empty())
            addFolder(rows, below);
    if (!search.empty()) addFound(rows, folder, search);
    if (modmaker) addModmaker(rows, modmaker, search);
    for (const std::string& mod : folder.mods)
        if (isFound(mod, search)) addMod(rows, folder, mod);
    return rows;
}

void showFolder(const ModListOptions& options);

ElementRef showRow(const ModListOptions& o, const Row& row, size_t place) {
    const ElementRef line = addRow(o.list.listingHolder, o.rowHeight, place);
    auto button =
        Tools::spawnRowButton(line, Area(line, 5, 2),
                              {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    const double side = o.rowHeight / 2;
    Area rest(button, 5 + row.depth * 20, 0, 5, 0);
    if (row.icon) addPart(button, centred(rest.takeStart(side, 5), side), {.bgImage = row.icon});
    MVMenu::spawnLabel(button, rest, row.text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
    button->addMouseUpHandler([o, row] {
        if (!row.folder) return o.choose(o.byPath ? row.path : row.mod);
        *Mods::ListShift = 0;
        if (o.field) o.field->clearTextfield();
        current = row.folder;
        showFolder(o);
    });
    return line;
}

void showFolder(const ModListOptions& o) {
    const std::string search = o.field ? lowerCase(*o.field->textfieldstr) : "";
    const Rows rows = rowsOf(*current, search);
    const ElementRef& holder = o.list.listingHolder;
    holder->kill(true);
    if (o.title)
        o.title->addAdaptedText(current == root ? tr("MAINMENUMODLISTNAME") : Mods::CleanFolderName(nameOf(*current)),
                                {.align = LEFTMID});
    if (rows.empty()) holder->addChild({.shift = {10, 0}})->addAdaptedText(tr("NOFILESFOUND") + " :(");
    const auto build = [o, rows](size_t place) { return showRow(o, rows[place], place); };
    MVMenu::scrollRows(o.list, RowsOnDemand{rows.size(), o.rowHeight, build}, {.posShift = Mods::ListShift});
}
}

ModFolderRef Mods::GetModFiles(const std::string& path) { return readFolder(path, nullptr, 0); }
void Mods::RefreshCurrentFolder() {
    const std::string open = current ? current->name : "";
    root = GetModFiles();
    current = findFolder(root, open);
    if (!current) current = root;
}

std::string Mods::NameOf(std::string_view file) {
    return std::string(file.substr(0, file.ends_with(modEnding) ? file.size() - modEnding.size() : file.npos));
}
std::string Mods::CleanFolderName(std::string_view name) {
    const auto letters = splitCharacters(name);
    const auto is = [&](size_t i, auto change) { return i < letters.size() && change(letters[i]) != letters[i]; };
    std::string clean;
    for (size_t i = 0; i < letters.size(); ++i) {
        clean += i ? std::string(letters[i]) : upperCase(letters[i]);
        if (letters[i] == "_" || !is(i + 1, lowerCase) || !is(i + 2, upperCase)) continue; // a word begins
        clean += " " + std::string(letters[i + 1]) + std::string(letters[i + 2]);
        i += 2;
    }
    return replaced(clean, "_", " & ");
}

void Mods::SpawnMainList(const ModListOptions& options) {
    if (!current) RefreshCurrentFolder();
    showFolder(options);
}
