#include "client/community/internal.h"

// What is ignored of one player.

namespace {

constexpr Friends::IgnoreListMode types[] = {
    {IGNORE_MODE::CHAT, "../textures/menu/general/buttons/chat.tga", "IGNORELISTCHAT"_key},
    {IGNORE_MODE::SOUNDS, "../textures/menu/general/buttons/sound.tga", "IGNORELISTSOUNDS"_key},
    {IGNORE_MODE::PARTICLES, "../textures/menu/general/buttons/particles.tga", "IGNORELISTPARTICLES"_key},
    {IGNORE_MODE::MODELS, "../textures/menu/general/buttons/objitems.tga", "IGNORELISTMODELS"_key}};

void apply(const std::string& name, int mode) {
    remove_ignore_list(name, IGNORE_MODE::ALL);
    if (mode) add_ignore_list(name, mode);
}
}

std::span<const Friends::IgnoreListMode> Friends::getIgnoreTypes() { return types; }

void Friends::manageIgnoreList(const std::string& player, Callback<void()> onComplete) {
    constexpr double rowHeight = 50;
    constexpr int rowCount = std::size(types) + 1;
    const std::string name = lower(player);
    const MenuWindow window = MVMenu::spawnWindow({std::min(WIN_W / 2, 650.), 75 + rowCount * rowHeight},
                                                  tr("IGNORELISTMANAGEWINDOW", {name}), false);
    FormRows rows(window.view->addChild({.shift = {20, 10}}), rowCount, rowHeight);
    const Shared<int> mode = ignoreModeOf(name);
    for (const IgnoreListMode& type : types) {
        const ElementRef row = rows.add();
        const auto [text, toggle] = inColumns(row, {REST, 30}, 10);
        MVMenu::spawnLabel(row, text, tr(type.hint), {.align = LEFTMID, .maxscale = 0.8});
        MVMenu::spawnToggle2(row, centred(toggle, 30), *mode & type.mode,
                             [mode, bit = type.mode](bool on) { *mode = on ? *mode | bit : *mode & ~bit; });
    }
    const ElementRef last = rows.add();
    MVMenu::spawnButton(last, Area(last, last->size.w / 4), tr("WORDAPPLY"), [=, overlay = window.overlay] {
        apply(name, *mode);
        overlay->kill();
        onComplete();
    });
}
