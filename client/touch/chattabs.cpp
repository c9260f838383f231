#include "client/base/helpers.h"
#include "client/home/home.h"
#include "client/menu/place.h"
#include "client/touch/internal.h"
#include "client/ui/listen.h"
#include "engine/chat.h"

// The strip of tabs at the chat's left: a player's head for each whisper. Expanded it names them, and closes them.

namespace MVHudInternal {
namespace {

constexpr int namedWidth = 5; // in heights of a tab

ElementRef ChatTabHolder;
struct {
    bool isOn = false;
    double since = 0;
} expansion;

double expansionRatio() {
    constexpr double perSecond = 3;
    return (UIElement::clock - expansion.since) * perSecond;
}
double stripWidth() { return SAFE_X + (expansion.isOn ? namedWidth : 1) * ChatTabWidth(); }
// Of a tab: the head, and what stands beside it while the strip is wide.
std::array<Area, 2> tabParts() {
    const double side = ChatTabWidth();
    return inColumns({SAFE_X, 0, namedWidth * side, side}, {side, REST});
}

Color colorOf(int id) {
    if (id == ChatActiveTab) return MV_MENU_DEFAULT_BG_COLOR_TRANS;
    return ChatTabs[id].hasUnread ? MV_MENU_DEFAULT_ORANGE : UICOLORWHITE;
}

void followStrip(const ElementRef& button) {
    button->addCustomDisplay(
        [button = button.get()] {
            button->size.w = UITween::SineTween(button->size.w, stripWidth(), expansionRatio());
        },
        true);
}

ElementRef addButton(int slot) {
    const double side = ChatTabWidth();
    return ChatTabHolder->addChild(
        {.pos = {0, slot * side}, .size = {stripWidth(), side}, .bgColor = {1, 1, 1, 0}, .interactive = true});
}

void addExpandButton() {
    const ElementRef button = addButton(0);
    button->bgColor = MV_MENU_DEFAULT_BG_COLOR;
    button->pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR;
    followStrip(button);
    const ElementRef arrow = addPart(button, centred(tabParts()[0], ChatTabWidth() / 2));
    arrow->addCustomDisplay(
        [arrow = arrow.get(), shown = std::optional<bool>()]() mutable {
            if (std::exchange(shown, expansion.isOn) != expansion.isOn)
                arrow->updateImage(expansion.isOn ? "../textures/menu/general/buttons/arrowleft.tga"
                                                  : "../textures/menu/general/buttons/arrowright.tga");
        },
        true);
    button->addMouseUpHandler([] { expandChatTabs(!expansion.isOn); });
}

// A round frame with the partner's head.
void addHead(const ElementRef& button, const PlayerInfo& partner, bool isPlayer) {
    const double inset = ChatTabWidth() / 12;
    const Area head(tabParts()[0], inset, inset);
    const auto frame = addPart(button, head, {.bgColor = UICOLORWHITE, .shapeType = ROUNDED, .rounded = head.w / 2});
    if (isPlayer)
        MVMenu::showPlayerHeadAvatar(frame, partner);
    else
        frame->addChild({.shift = {inset, inset},
                         .bgImage = "../textures/menu/general/buttons/chatglobal.tga",
                         .imageColor = MV_MENU_DEFAULT_BG_COLOR});
}

// Beside it, while the strip is wide: his name, and what closes the tab.
void addName(const ElementRef& button, std::string_view name, int id) {
    const double side = ChatTabWidth(), cross = side / 2;
    Tint color = MV_MENU_DEFAULT_DARKEST_COLOR;
    const auto names = addPart(button, tabParts()[1], {.uiColor = color.share()});
    const auto [text, closing] = inColumns(names, {REST, side});
    MVMenu::spawnLabel(names, Area(text, 5), name, {.font = FONTS::LMEDIUM, .align = LEFTMID});
    if (id) {
        const auto close = addPart(names, centred(closing, cross),
                                   {.bgColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK,
                                    .pressedColor = UICOLORRED,
                                    .shapeType = ROUNDED,
                                    .rounded = 5,
                                    .interactive = true});
        close->addChild({.shift = {cross / 5, cross / 5}, .bgImage = MV_MENU_BUTTON_CROSSWHITE});
        close->addMouseUpHandler([id] { destroyChatTabButton(id); });
    }
    inEachFrame(button, [=, button = button.get(), names = names.get()]() mutable {
        if (names->displayed != expansion.isOn) names->setVisible(expansion.isOn, true);
        color->a = std::clamp(expansionRatio(), 0.01, 1.);
        button->bgColor->a = expansion.isOn ? 0.9 * color->a : 0; // the chat's lines lie below
    });
}

// Where the player is, and that he has seen all there.
void enterTab(int id) {
    ChatTabs[ChatActiveTab].lastSeen = ChatMessages.empty() ? 0 : ChatMessages.back()->number;
    ChatActiveTab = id;
    ChatTabs[id].hasUnread = false;
    RequiresChatRefresh = true;
}
}

double ChatTabWidth() { return std::min(60., WIN_H / 10); }

void spawnChatTabs(const ElementRef& view) {
    ChatTabHolder = view;
    expansion = {};
    enterTab(ChatActiveTab); // what the player is writing is for who stands there
    addExpandButton();
    for (const auto& [id, tab] : ChatTabs) spawnChatTabButton(id);
}

void spawnChatTabButton(int id) {
    ChatTab& tab = ChatTabs[id];
    const int slot = 1 + int(std::distance(ChatTabs.begin(), ChatTabs.find(id)));
    tab.button = addButton(slot);
    const auto back = tab.button->addChild(
        {.bgGradient = Gradient{UICOLORWHITE, {1, 1, 1, 0}}, .bgGradientMode = BODYPARTS::R_THIGH});
    back->addCustomDisplay(
        [id, back = back.get(), button = tab.button.get()] {
            back->size.w = button->size.w;
            back->imageColor = colorOf(id);
        },
        true);
    followStrip(tab.button);
    const PlayerInfo partner = id ? PlayerInfo::Get(get_chat_tab_name(id)) : PlayerInfo();
    addHead(tab.button, partner, id);
    addName(tab.button, id ? partner.username : tr("CHATGLOBAL"), id);
    tab.button->addMouseUpHandler([id] { switchChatTab(id); });
    if (!ChatTabHolder->displayed) tab.button->hide(); // comes with the strip
}

void destroyChatTabButton(int id) {
    const auto closed = ChatTabs.find(id);
    if (!id || closed == ChatTabs.end()) return;
    if (id == ChatActiveTab) switchChatTab(0);
    closed->second.button->kill();
    ChatTabs.erase(closed);
    std::erase_if(ChatMessages, [id](const ChatMessageRef& message) { return message->tab == id; });
    int slot = 0;
    for (const auto& [next, tab] : ChatTabs) tab.button->moveTo({}, ++slot * ChatTabWidth());
    close_chat_tab(id);
}

void switchChatTab(int id) {
    if (id != ChatActiveTab) enterTab(id);
}

void expandChatTabs(bool isExpanded) {
    if (expansion.isOn != isExpanded) expansion = {isExpanded, UIElement::clock};
}
}
