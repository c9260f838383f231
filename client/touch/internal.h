#pragma once
#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "client/menu/lists.h"
#include "client/touch/touch.h"
#include <deque>
#include <map>

// What the area's files share with nobody else.

namespace MVHud {
inline constexpr const char *HookNameUI = "__mvHudTouchInterface", *HookNameChat = "__mvHudChatInterface",
                            *HookNameCamera = "__mvHudFreeCamJoystick";

// frame.cpp: whenever the window's size changes, all of it is built anew
void loadHud();
void Reload();

// upright.cpp
void askToTurn(); // in each frame

// fightbuttons.cpp
void spawnCommitButton();
void spawnGhostButton();
void spawnHoldRelaxAllButton();
void spawnRewindButton();
void spawnPauseButton();
void spawnEditButton();
void spawnGripButton();
void spawnCancelMoveButton();

// camera.cpp
void spawnCameraButtons();

// hub.cpp
void spawnHubButton();
void spawnHub();
void reloadHubDynamicButtons(bool force = false);

// chat.cpp
void spawnChatButton();
void spawnChat();
void loadChat(); // once, after the first build
}

namespace MVHudInternal {
// frame.cpp
struct MVHudButton {
    ElementRef holder;
    Callback<bool()> shouldBeDisplayed;
};
inline std::vector<MVHudButton> ButtonsToRefresh; // those that come and go with events of the fight
void refreshButtons();
bool isPlaying(); // whether the player is one of those who fight

// touchbutton.cpp
ElementRef addHolder(double x, double y, double side); // in the frame
struct TouchButton {
    ElementRef button, icon; // the latter if it has one
};
struct TouchIcon {
    std::string image = {}; // none without one
    double scale = 1;       // of the button's side
    Rect atlas = {};        // a cell of the picture
};
TouchButton generateTouchButton(const ElementRef& holder, const TouchIcon& icon = {}); // fills the holder
void addLabel(const ElementRef& button, Callback<std::string_view()> text);            // asked for in each frame
void showIf(bool isNeeded, const ElementRef& button);
// The holder itself is hidden and shown by others.
void showWhile(const ElementRef& holder, const ElementRef& button, Callback<bool()> isNeeded);

// The menu of a button that is held down. Lifting the finger over an entry chooses it, lifting it elsewhere closes the
// menu; it is no tap on the button then.
struct HoldMenuEntry {
    std::string text;
    Callback<void()> action = {};       // without one it can't be chosen
    std::optional<bool> isChecked = {}; // shown beside the text
};
struct HoldMenu {
    UIElementSize size;
    double x = 0, above = 0; // within the holder, and over it
    Callback<std::vector<HoldMenuEntry>()> entries = {};
    Callback<bool()> mayOpen = {}; // always
};
void addHoldMenu(const ElementRef& button, HoldMenu menu);

// camera.cpp
bool isCameraFree(); // then its stick is shown

// hub.cpp
inline Callback<void()> TutorialHubOverride;

// panels.cpp: the hub and the chat fill the window. While they are closed they are hidden beside it.
void slidePanel(const ElementRef& panel, Point to, bool isOpening);

// chat.cpp
using MVHud::isChatOpen;

// chatlog.cpp: what was said in all tabs
struct ChatLine {
    std::string text;
    std::optional<Color> color = {}; // in which it begins
};
struct ChatMessage {
    long number = 0; // counts on
    std::string text = {};
    int tab = 0;
    double clock = 0; // when it came
    struct Layout {
        double width = 0; // for which its lines were made
        std::vector<ChatLine> lines = {};
    };
    Layout panel = {}, mini = {};
};
using ChatMessageRef = std::shared_ptr<ChatMessage>;
inline constexpr size_t ChatMaxHistory = 2000;
inline std::deque<ChatMessageRef> ChatMessages; // the oldest first
void keepMessage(std::string_view text, int type, int tab);
std::optional<Color> getLastColorFromString(std::string_view text); // that it ends in
int chatFont();
const std::vector<ChatLine>& layOutMessage(ChatMessage::Layout& layout, const std::string& text, double scale,
                                           double width);

// chattabs.cpp: whispers have tabs of their own, by the engine's ids; 0 is everybody's
struct ChatTab {
    bool hasUnread = false;
    long lastSeen = 0; // the newest message when the player left it
    ElementRef button = {};
};
inline std::map<int, ChatTab> ChatTabs;
inline int ChatActiveTab = 0;
double ChatTabWidth();
void spawnChatTabs(const ElementRef& strip);
void spawnChatTabButton(int tab);
void destroyChatTabButton(int tab); // closes it, and forgets what was said in it
void switchChatTab(int tab);
void expandChatTabs(bool isExpanded); // shows their names

// chatlist.cpp: the messages of the tab that is shown
void spawnChatList(const ScrollableList& list);
inline bool RequiresChatRefresh = false; // the next time that it is seen

// chatinput.cpp
void spawnChatInput(const ElementRef& bar);
void enterChatInput();
void leaveChatInput(); // and the on-screen keyboard with it
void clearChatInput();
void LearnCommands(); // so that the keyboard doesn't correct them

// minichat.cpp
void spawnMiniChat();
}
