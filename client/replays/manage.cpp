#include "client/base/lines.h"
#include "client/replays/internal.h"

// The windows that rename, move and delete a replay, and those that make, rename and delete folders.

using namespace ReplaysInternal;

namespace {

// Along a window's bottom.
void addButtons(const ElementRef& view, Callback<void()> remove, Callback<void()> save) {
    const auto [above, bar] = inRows({view, 10, 10}, {REST, std::min(45., view->size.h / 4)});
    MVMenu::spawnButtons(view, inColumns(bar, {REST, 2 * REST}, 10),
                         {{tr("WORDDELETE"), std::move(remove)}, {tr("BUTTONSAVE"), std::move(save)}});
}
void showAnew(const MenuWindow& window) {
    window.overlay->kill();
    Replays::showMain();
}

// ---- A replay

struct Editor {
    MenuWindow window;
    ReplayRef replay;
    std::string folder = folderOf(replay->filename);
    Shared<std::string> file = baseNameOf(replay->filename), name = replay->name, newFolder = folder;

    bool move() const;
    void save() const;
    void remove() const;
};

std::string withoutEnding(std::string typed) {
    while (lower(typed).ends_with(".rpl")) typed.resize(typed.size() - 4);
    return typed;
}

bool Editor::move() const {
    const std::string& from = replay->filename;
    const std::string before = baseNameOf(from), name = *file == before ? before : withoutEnding(*file),
                      to = *newFolder + "/" + name + ".rpl";
    if (to == from) return true;
    const bool isNewName = name != before;
    const ReplayError problem = isNewName && !isReplayName(name) ? tr("REPLAYSERRORCHARACTERS") : moveReplay(from, to);
    if (problem) {
        const bool stays = *newFolder == folder;
        MVMenu::showStatusMessage(tr(stays ? "REPLAYSERRORRENAMINGREPLAY" : "REPLAYSERRORMOVINGREPLAY") + ": " +
                                  *problem);
        return false;
    }
    followInCache({{from, to}});
    replay->filename = to;
    if (*newFolder != folder) SelectedFolder = folder;
    return true;
}
void Editor::save() const {
    if (valuesOf(*name).empty()) return MVMenu::showStatusMessage(tr("REPLAYSERROREMPTYNAME"));
    if (!move()) return;
    ReplayInfo next = *replay;
    next.name = *name;
    Replays::updateReplayCache(*replay, &next);
    showAnew(window);
}
void Editor::remove() const {
    if (const ReplayError problem = delete_replay(belowReplays(replay->filename)))
        return MVMenu::showStatusMessage(tr("REPLAYSERRORDELETING", {tr("REPLAYSREPLAY")}) + ": " + *problem);
    Replays::updateReplayCache(*replay);
    showAnew(window);
}

// ---- Folders

void addChoices(std::vector<DropdownElement>& choices, const std::string& folder, int level,
                const FolderChoice& choice) {
    for (const std::string& name : foldersIn(folder)) {
        const std::string path = folder + "/" + name, value = choice.withRoot ? path : belowReplays(path);
        const std::string indent = level ? "\uE000" + std::string(size_t(3 * level), ' ') : "";
        choices.push_back({.text = indent + name,
                           .action = [value, choose = choice.choose] { choose(value); },
                           .selected = value == choice.chosen});
        addChoices(choices, path, level + 1, choice);
    }
}

MenuWindow spawnFolderWindow(const std::string& title) {
    return MVMenu::spawnWindow({std::max(WIN_W / 2, 400.), 200}, title, false);
}
ElementRef addNameField(const ElementRef& view, const Shared<std::string>& name, const std::string& hint) {
    const Area above(view, 0, 0, 0, 55);
    return MVMenu::spawnTextField2(view, centred(above, above.w - 20, 40), name, hint, {.textScale = 0.8});
}

bool removeFolder(const std::string& path) {
    const ReplayError problem = remove_replay_subfolder(belowReplays(path));
    if (problem)
        MVMenu::showStatusMessage(tr("REPLAYSERRORDELETING", {tr("REPLAYSERRORDELETINGFOLDER") + " " + path}) + ": " +
                                  *problem);
    return !problem;
}
// Moves all replays below a folder to another place, and removes what is empty then. False if something stays.
bool dissolve(const ReplayDirectory& folder, const std::string& target, Moves& moves) {
    bool isEmpty = true;
    for (const ReplayDirectoryRef& below : folder.folders) isEmpty &= dissolve(*below, target, moves);
    for (const ReplayRef& replay : folder.replays) {
        const std::string &from = replay->filename, to = target + "/" + fileNameOf(from);
        if (const ReplayError problem = moveReplay(from, to)) {
            MVMenu::showStatusMessage(tr("REPLAYSERRORMOVING", {from, tr("REPLAYSERRORMOVINGTO"), belowReplays(to)}) +
                                      ": " + *problem);
            return false;
        }
        moves[from] = to;
    }
    return isEmpty && removeFolder(folder.fullname);
}
void askToRemoveFolder(const MenuWindow& window, const ReplayDirectoryRef& folder) {
    const auto remove = [window, folder] {
        Moves moves;
        const std::string above = folderOf(folder->fullname);
        if (dissolve(*folder, above, moves)) SelectedFolder = above;
        followInCache(moves);
        showAnew(window);
    };
    if (folder->replays.empty() && folder->folders.empty()) return remove();
    MVMenu::showConfirmationWindow(tr("REPLAYSFOLDERNOTEMPTYDELETEWARNING"), remove);
}

void renameFolder(const MenuWindow& window, const ReplayDirectory& folder, const std::string& typed) {
    const std::string name(trimmed(typed)), &from = folder.fullname, to = folderOf(from) + "/" + name;
    if (name == folder.name) return window.overlay->kill();
    const ReplayError problem = isFolderName(name) ? moveFolder(from, to) : tr("REPLAYSFOLDERALPHANUMERIC");
    if (problem) return MVMenu::showStatusMessage(tr("REPLAYSERRORRENAMINGFOLDER") + ": " + *problem);
    followInCache({{from, to}});
    SelectedFolder = to;
    showAnew(window);
}

bool isNewFolderName(std::string_view name) {
    const auto isAllowed = [](char c) { return isLetterOrDigit(c) || c == '+' || c == ' '; };
    return name.size() > 1 && name[0] != ' ' && std::ranges::all_of(name.substr(1), isAllowed) &&
           isFolderName(trimmed(name));
}
void createFolder(const MenuWindow& window, const std::string& typed) {
    if (!isNewFolderName(typed)) return MVMenu::showStatusMessage(tr("REPLAYSFOLDERALPHANUMERIC"));
    const std::string path = SelectedFolder + "/" + std::string(trimmed(typed));
    if (const ReplayError problem = add_replay_subfolder(belowReplays(path)))
        return MVMenu::showStatusMessage(tr("REPLAYSERRORADDINGFOLDER") + ": " + *problem);
    SelectedFolder = path;
    showAnew(window);
}
}

std::vector<DropdownElement> ReplaysInternal::getReplayFoldersDropdownOptions(const FolderChoice& choice) {
    std::vector<DropdownElement> choices;
    if (choice.withRoot)
        choices.push_back({.text = "replay",
                           .action = [choose = choice.choose] { choose("replay"); },
                           .selected = choice.chosen == "replay"});
    addChoices(choices, "replay", choice.withRoot, choice);
    return choices;
}

void Replays::showReplayManageWindow(const ReplayRef& replay) {
    const Editor editor{MVMenu::spawnWindow({std::min(800., std::max(WIN_W * 0.7, 400.)), std::min(350., WIN_H * 0.6)},
                                            tr("REPLAYSMANAGING", {"\"" + replay->name + "\"", tr("REPLAYSREPLAY")}),
                                            false),
                        replay};
    const ElementRef& view = editor.window.view;
    FormRows rows(addPart(view, Area(view, 10, 10).takeTop(view->size.h * 0.75 - 10)), 3, 50);
    fillWithField(rows.addLabelled(tr("FILENAME")), editor.file, {}, {.textScale = 0.8});
    fillWithField(rows.addLabelled(tr("REPLAYSREPLAYNAME")), editor.name, {}, {.textScale = 0.8});
    fillWithDropdown(rows.addLabelled(tr("REPLAYSREPLAYDIR")),
                     getReplayFoldersDropdownOptions(
                         {.choose = [chosen = editor.newFolder](const std::string& path) { *chosen = path; },
                          .chosen = editor.folder,
                          .withRoot = true}),
                     {.listTextSettings = {.alignment = LEFTMID}});
    addButtons(
        view,
        [editor] {
            MVMenu::showConfirmationWindow(tr("REPLAYSCONFIRMDELETION") + " " + fileNameOf(editor.replay->filename) +
                                               " " + tr("REPLAYSCONFIRMDELETION2"),
                                           [editor] { editor.remove(); });
        },
        [editor] { editor.save(); });
}

void Replays::showEditFolderWindow() {
    const ReplayDirectoryRef folder = findFolder(SelectedFolder);
    const MenuWindow window =
        spawnFolderWindow(tr("REPLAYSTAGSMODIFYING", {"\"" + folder->fullname + "\"", tr("REPLAYSMODIFYINGFOLDER")}));
    const Shared<std::string> name = folder->name;
    addNameField(window.view, name, tr("REPLAYSFOLDERNAME"));
    addButtons(
        window.view, [window, folder] { askToRemoveFolder(window, folder); },
        [window, folder, name] { renameFolder(window, *folder, *name); });
}

void Replays::showNewFolderWindow() {
    if (std::ranges::count(SelectedFolder, '/') >= MaxFolderLevels)
        return MVMenu::showStatusMessage(tr("REPLAYSFOLDERLEVELERROR1") + " " + num(MaxFolderLevels) + " " +
                                         tr("REPLAYSFOLDERLEVELERROR2"));
    const MenuWindow window = spawnFolderWindow(tr("REPLAYSADDINGFOLDER") + " " + SelectedFolder);
    const Shared<std::string> name;
    const auto create = [window, name] { createFolder(window, *name); };
    const ElementRef field = addNameField(window.view, name, tr("REPLAYSNEWFOLDERNAME"));
    field->addEnterAction(create);
    const ElementRef& view = window.view;
    MVMenu::spawnButton(view, centred(Area(view, 0, 10).takeBottom(45), view->size.w / 2, 45), tr("BUTTONCREATE"),
                        create);
    field->btnDown(1, 0, 0);
}
