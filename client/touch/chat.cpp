#include "engine/chat.h"
#include "client/data/player.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/touch/internal.h"
#include "client/ui/lend.h"
#include "engine/hooks.h"
#include "engine/options.h"
#include "engine/sound.h"

// The chat of touch screens: its button with the number of tabs that wait to be read, and the panel that it opens.

using namespace MVHudInternal;

namespace {

ElementRef ChatHolder; // of the panel; hidden while it is closed
std::string awaited;   // to whom a whisper is about to begin

double edge() { return std::max(SAFE_Y, 30.); }

void addBadge(const ElementRef& button) {
    const double w = button->size.w / 2, h = button->size.h / 3;
    const ElementRef badge = button->addChild({.size = {w, h},
                                               .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                               .shapeType = ROUNDED,
                                               .rounded = h / 2,
                                               .uiColor = UICOLORWHITE});
    placeFrom(*badge, button->size.w - w * 0.8, -h * 0.2);
    const ElementRef label = badge->addChild({.shift = {2, 2}});
    button->addCustomDisplay([=, badge = badge.get(), label = label.get(), shown = -1L]() mutable {
        const auto unread = std::ranges::count_if(ChatTabs, [](const auto& tab) { return tab.second.hasUnread; });
        if (std::exchange(shown, unread) == unread) return;
        badge->setVisible(unread > 0, true);
        label->addAdaptedText(num(unread), {.font = FONTS::LMEDIUM});
    });
}

// The strip of tabs at the left, the messages, and below them the line to write in.
void fillPanel(const ElementRef& panel) {
    constexpr double soft = 10; // the edge under which the messages go
    const double left = SAFE_X + ChatTabWidth(), below = 50 + edge();
    const ElementRef area = addPart(panel, inColumns(panel, {left, REST}).back());
    const ScrollableList list = MVMenu::prepareScrollableList(
        area, {.firstBarSize = 1, .secondBarSize = below, .scrollSize = 16, .accentColor = Color{1, 1, 1, 0}});
    const auto addBelow = [&](double y, double h, UIElementOptions look) {
        look.size = {panel->size.w, h};
        placeFrom(*list.secondBar->addChild(std::move(look)), -left, y);
    };
    addBelow(0, soft, {.bgGradient = Gradient{{1, 1, 1, 0}, UICOLORWHITE}});
    addBelow(soft, below - soft, {.bgColor = UICOLORWHITE});
    spawnChatList(list);
    spawnChatInput(list.secondBar);
    const ElementRef strip = list.toReload->addChild({.size = {left, panel->size.h - 2 * edge()}});
    placeFrom(*strip, -left, edge());
    spawnChatTabs(strip);
    area->onShow = [top = list.toReload.get()] { top->reload(); }; // over the messages again
}

// What he is told must not go to anybody else.
void openAwaited(int id) {
    const auto isSame = [](std::string_view a, std::string_view b) {
        return lower(PlayerInfo::Get(a).username) == lower(PlayerInfo::Get(b).username);
    };
    if (!id || awaited.empty() || !isSame(get_chat_tab_name(id), awaited)) return;
    awaited.clear();
    switchChatTab(id);
    enterChatInput();
}

// Whatever the engine's chat would show.
void pushChatMessage(std::string_view text, int type, int id) {
    if (type == MSGTYPE::INGAME && (get_option("chatcensor") & 2)) return; // the player hides the game's own
    keepMessage(text, type, id);
    if (!ChatTabs.contains(id)) spawnChatTabButton(id);
    if (isChatOpen()) openAwaited(id);
    if (id == ChatActiveTab) {
        RequiresChatRefresh = true;
        return;
    }
    ChatTabs[id].hasUnread = true;
    if (!isChatOpen()) play_sound(SoundId::SND_MESSAGE);
}

void closeWhispers() {
    while (ChatTabs.rbegin()->first > 0) destroyChatTabButton(ChatTabs.rbegin()->first);
}

void toggleChatOff() {
    leaveChatInput();
    MVHud::toggleChat(false);
}
}

bool MVHud::isChatOpen() { return MVMenu::isAlive(ChatHolder) && ChatHolder->displayed; }

UIElementSize MVHud::ChatSize() { return {std::clamp(600 + ChatTabWidth(), 0.45 * WIN_W, 0.7 * WIN_W), WIN_H}; }

void MVHud::spawnChatButton() {
    const double side = DefaultSmallerButtonSize();
    ChatButtonHolder = addHolder(0.4 * side, -1.5 * side, side);
    const ElementRef button =
        generateTouchButton(ChatButtonHolder, {.image = "../textures/menu/general/buttons/chat.tga", .scale = 0.6})
            .button;
    button->addMouseUpHandler([] { toggleChat(true); });
    addBadge(button);
    showWhile(ChatButtonHolder, button, [] { return !isChatOpen(); });
}

void MVHud::spawnChat() {
    lendOption(MainElement, "chat", 0); // the engine's own
    ChatHolder = MainElement->addChild({.pos = {0, WIN_H}, .size = {WIN_W, WIN_H}, .interactive = true});
    ChatHolder->addMouseUpHandler(toggleChatOff);
    const ElementRef panel = ChatHolder->addChild({.size = {ChatSize().w + SAFE_X, WIN_H},
                                                   .bgColor = {1, 1, 1, 0.7},
                                                   .uiColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                                                   .interactive = true});
    fillPanel(panel);
    spawnMiniChat();
    ChatHolder->hide(true);
}

void MVHud::toggleChat(bool isOpen) {
    if (!MVMenu::isAlive(ChatHolder)) return;
    if (!isOpen) {
        expandChatTabs(false);
        awaited.clear();
    }
    slidePanel(ChatHolder, {0, isOpen ? 0 : WIN_H}, isOpen);
}
void MVHud::awaitWhisper(const std::string& player) {
    toggleChat(true);
    awaited = player;
    for (const auto& [id, tab] : std::map(ChatTabs)) openAwaited(id);
}

void MVHud::loadChat() {
    LearnCommands();
    add_hook("console_post", HookNameChat, pushChatMessage);
    add_hook("new_mp_game", HookNameUI, toggleChatOff);
    forgetWithPlayer([] {
        closeWhispers();
        clearChatInput(); // it may have been for one of them
    });
}
