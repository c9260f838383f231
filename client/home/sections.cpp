#include "client/home/home.h"
#include "client/menu/layout.h"
#include "client/settings/settings.h"
#include "client/tools/tools.h"
#include "client/tutorials/tutorials.h"
#include "engine/console.h"
#include "engine/options.h"
#include "engine/text.h"

// The sections of large tiles, and the window that lists the hotkeys.

namespace MVMenu {
namespace {

constexpr const char* menu = "../textures/menu/";

// The tools' scripts open their window, or close it when it is open.
Callback<void()> runTool(const char* script) {
    return [script] { runCmd("ls " + std::string(script)); };
}

struct Hotkey {
    std::vector<std::vector<std::string>> keys; // each one key, or alternatives
    std::string desc;
    bool dash = false; // a range
};
struct HotkeyGroup {
    std::string name;
    std::vector<Hotkey> items;
};

std::string boundKey(std::string_view option) { return Settings::getKeyName(get_option(option)); }

std::vector<HotkeyGroup> hotkeys() {
    const bool second = get_option("keyframesavemode") != 0;
    const std::string modes[] = {tr("SETTINGSKEYFRAMESAVEMODE1"), tr("SETTINGSKEYFRAMESAVEMODE2")};
    const std::string keyframe = tr("HOTKEYSREPLAYKEYFRAME") + " @ ";
    return {
        {tr("HOTKEYSBASICCONTROLS"),
         {{{{"w", "a", "s", "d"}, {"shift"}}, tr("HOTKEYSCAMERACONTROLS")},
          {{{"c"}}, tr("HOTKEYSHOLDALL")},
          {{{"x"}}, tr("HOTKEYSHOLDRELAX")},
          {{{"z"}}, tr("HOTKEYSCONTRACTEXTEND")},
          {{{"l"}}, tr("HOTKEYSGRABUNGRAB")},
          {{{"v"}}, tr("HOTKEYSGRABALL")},
          {{{"f"}}, tr("HOTKEYSSAVEREPLAY")},
          {{{"g"}}, tr("HOTKEYSTORIGHOST")},
          {{{"b"}}, tr("HOTKEYSPLAYERSGHOST")},
          {{{"space"}}, tr("HOTKEYSTURN")},
          {{{"space"}, {"shift"}}, tr("HOTKEYSSTEPONCE")},
          {{{"1"}, {"7"}}, tr("HOTKEYSCAMERAMODES"), true}}},
        {tr("HOTKEYSCHAT"),
         {{{{"enter", "t"}}, tr("HOTKEYSOPENCHAT")},
          {{{boundKey("chattoggle")}}, tr("HOTKEYSTOGGLECHAT")},
          {{{"pgup", "pgdn"}}, tr("HOTKEYSSCROLLCHAT")},
          {{{"home", "end"}}, tr("HOTKEYSSCROLLCHATMAX")}}},
        {tr("HOTKEYSREPLAYS"),
         {{{{boundKey("replayhudtoggle")}}, tr("SETTINGSREPLAYHUDTOGGLE")},
          {{{"r"}}, tr("HOTKEYSREPLAYRESTART")},
          {{{"p"}}, tr("HOTKEYSREPLAYPAUSE")},
          {{{"e"}}, tr("HOTKEYSREPLAYEDIT")},
          {{{"k"}}, keyframe + modes[second]},
          {{{"alt", "ctrl"}, {"k"}}, keyframe + modes[!second]},
          {{{"shift"}, {"k"}}, tr("HOTKEYSREPLAYKEYFRAMESCLEAR")},
          {{{"<", ">"}, {"shift"}}, tr("HOTKEYSREPLAYSPEED")},
          {{{"ctrl"}, {"]"}}, tr("HOTKEYSREPLAYNEXT")},
          {{{"ctrl"}, {"["}}, tr("HOTKEYSREPLAYPREV")}}},
        {tr("HOTKEYSOTHER"),
         {{{{"m"}}, tr("HOTKEYSMOVEMEMORY")},
          {{{"ctrl"}, {"m"}}, tr("HOTKEYSMODLIST")},
          {{{"alt"}, {"m"}}, tr("HOTKEYSMODMAKER")},
          {{{"ctrl"}, {"h"}}, tr("HOTKEYSSHADERS")},
          {{{"ctrl"}, {"g"}}, tr("HOTKEYSGAMERULES")},
          {{{"ctrl"}, {"enter"}}, tr("HOTKEYSFULLSCREEN")},
          {{{"f5", "f6", "f7", "f8"}}, tr("HOTKEYSSCREENSHOT")}}},
    };
}

void addKeys(const ElementRef& row, Area free, const Hotkey& hotkey) {
    const auto addSign = [&](const char* sign, int align, double after) {
        const double width = shownWidth(sign, FONTS::MEDIUM) + 10;
        addPart(row, free.takeLeft(width, after))->addAdaptedText(sign, {.align = align});
    };
    const auto addCap = [&](const std::string& key) {
        const double width = free.h - 10 + shownWidth(key, FONTS::MEDIUM);
        auto cap = addPart(row, Area(free.takeLeft(width, 3), 0, 5),
                           {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 4});
        auto face = cap->addChild({.shift = {1, 1},
                                   .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                   .innerShadow = 2,
                                   .shadowColor = {{MV_MENU_DEFAULT_LIGHTER_COLOR, MV_MENU_DEFAULT_DARKEST_COLOR}}},
                                  true);
        face->addAdaptedText(key);
    };
    for (size_t i = 0; i < hotkey.keys.size(); ++i) {
        if (i > 0) addSign(hotkey.dash ? "-" : "+", CENTERMID, 5);
        for (size_t k = 0; k < hotkey.keys[i].size(); ++k) {
            if (k > 0) addSign(",", LEFTBOT, 0);
            addCap(hotkey.keys[i][k]);
        }
    }
}

void addHotkeyRows(const ScrollableList& list) {
    const ElementRef& holder = list.listingHolder;
    for (const HotkeyGroup& group : hotkeys()) {
        addRow(holder, 50)
            ->addChild({.shift = {10, 0}})
            ->addAdaptedText(
                group.name,
                {.font = FONTS::BIG, .align = LEFTMID, .maxscale = MVMenu::headingScale(0.6), .intensity = 0.2});
        for (const Hotkey& hotkey : group.items) {
            auto row = addRow(holder, 50);
            auto bar = addPart(row, inColumns(Area(row, 0, 2), {10, REST, 2})[1],
                               {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 3});
            const auto [text, keys] = inColumns(Area(bar, 10), {0.42 * bar->size.w - 10, REST}, 10);
            addPart(bar, text)->addAdaptedText(hotkey.desc, {.align = LEFTMID});
            addKeys(bar, keys, hotkey);
        }
    }
    scrollRows(list, holder->child);
}
}

void showPlaySection() {
    const bool isGuest = MV_MENU_PLAYER_INFO.username.empty();
    std::vector<MenuSectionButton> tiles = {{.title = tr("MAINMENUFREEPLAYNAME"),
                                             .subtitle = tr("MAINMENUFREEPLAYDESC"),
                                             .image = "../textures/menu/freeplay.tga",
                                             .ratio = 0.5,
                                             .size = isGuest ? 0.667 : 0.5,
                                             .action = [] { open_menu(MenuId::DISPLAY_FREE); },
                                             .disableUnload = true},
                                            {.title = tr("MAINMENUREPLAYSNAME"),
                                             .subtitle = tr("MAINMENUREPLAYSDESC"),
                                             .image = "../textures/menu/replays2.tga",
                                             .ratio = 1.055,
                                             .size = isGuest ? 0.333 : 0.25,
                                             .action = showReplays,
                                             .disableUnload = true}};
    if (!isGuest)
        tiles.push_back({.title = tr("MAINMENUROOMLISTNAME"),
                         .subtitle = tr("MAINMENUROOMLISTDESC"),
                         .image = "../textures/menu/multiplayer.tga",
                         .ratio = 1.055,
                         .size = 0.25,
                         .action = [] { openSideScreen(SideScreen::ROOMLIST); },
                         .disableUnload = true});
    showSection(tiles);
}

void showPracticeSection() { showSection(Tutorials::getMainMenuButtons()); }

void showToolsSection() {
    const auto tile = [](std::string_view name, std::string_view desc, const char* image, double ratio,
                         const char* image2, std::optional<double> vsize, Callback<void()> action, bool quit = false) {
        return MenuSectionButton{.title = tr(name),
                                 .subtitle = tr(desc),
                                 .image = menu + std::string(image),
                                 .ratio = ratio,
                                 .image2 = image2 ? ImagePath(menu + std::string(image2)) : ImagePath(),
                                 .ratio2 = image2 ? 0.5 : 0,
                                 .size = 0.25,
                                 .vsize = vsize,
                                 .action = std::move(action),
                                 .quit = quit,
                                 .disableUnload = true};
    };
    showSection({
        tile("MAINMENUMODLISTNAME"_key, "MAINMENUMODLISTDESC"_key, "modlist2.tga", 1.055, nullptr, {},
             runTool("system/mods"), true),
        tile("MAINMENUGAMERULESNAME"_key, "MAINMENUGAMERULESDESC"_key, "gamerules2.tga", 1.055, nullptr, {},
             runTool("system/gamerules"), true),
        tile("MAINMENUMODMAKERNAME"_key, "MAINMENUMODMAKERDESC"_key, "modmaker2.tga", 1.055, "modmaker3.tga", 0.5,
             [] { open_menu(MenuId::DISPLAY_MOD_MAKER); }),
        tile("MAINMENUSCRIPTSNAME"_key, "MAINMENUSCRIPTSDESC"_key, "scripts.tga", 1.055, "scripts2.tga", 0.5,
             Scripts::showMain),
        tile("MAINMENUSHADERSNAME"_key, "MAINMENUSHADERSDESC"_key, "shaders2.tga", 0.5, nullptr, 0.5,
             runTool("system/atmo"), true),
        tile("MAINMENUHOTKEYSNAME"_key, "MAINMENUHOTKEYSDESC"_key, "hotkeys.tga", 1.055, "hotkeys2.tga", 0.5,
             showHotkeys),
    });
}

void showHotkeys() {
    const ElementRef overlay = spawnWindowOverlay({.withMouseHandler = true});
    Area place = centred(overlay, std::min(0.8 * WIN_W, 1200.), std::min(WIN_H - 200, 800.));
    place.y = std::max(place.y, 120.); // below the player's name
    auto window = addPart(
        overlay, place, {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 4, .interactive = true});
    const auto list = prepareScrollableList(window, {.accentColor = MV_MENU_DEFAULT_BG_COLOR});
    list.firstBar->addChild({.shift = {10, 0}})
        ->addAdaptedText(tr("MAINMENUHOTKEYSNAME"), {.font = FONTS::BIG, .maxscale = headingScale(1)});
    spawnCloseButton(list.firstBar, {-45, 5, 40, 40}, [overlay] { overlay->kill(); });
    addHotkeyRows(list);
}
}
