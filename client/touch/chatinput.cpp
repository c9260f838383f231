#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/touch/internal.h"
#include "engine/chat.h"
#include "engine/keyboard.h"

// The line that the player writes in: a message for the tab that is shown, or a command after a slash.

namespace MVHudInternal {
namespace {

enum Key { UP = 273, DOWN };

ElementRef field;

// ---- What was sent before, and after it what is being written, empty at first.

std::vector<std::string> ChatMessageHistory;
size_t ChatMessageHistoryIndex = 0;

void loadChatHistory() {
    ChatMessageHistory = get_chat_history();
    ChatMessageHistory.emplace_back();
    ChatMessageHistoryIndex = ChatMessageHistory.size() - 1;
}
void remember(const std::string& text) {
    add_chat_history(text);
    ChatMessageHistory.insert(ChatMessageHistory.end() - 1, text);
    ChatMessageHistoryIndex = ChatMessageHistory.size() - 1;
}

// ---- Commands

// "join" of "/join den"; empty for a message.
std::string_view commandWord(std::string_view text) {
    if (!text.starts_with('/')) return {};
    size_t length = 0;
    for (const std::string_view c : splitCharacters(text.substr(1))) {
        if (!isLetter(c) && !(c >= "0" && c <= "9")) break;
        length += c.size();
    }
    return text.substr(1, length);
}

// The keyboard would correct a command as if it were a word.
void adaptKeyboard() {
    const bool isMessage = commandWord(*field->textfieldstr).empty();
    if (std::exchange(field->autoCompletion, isMessage) != isMessage)
        set_menu_keyboard(field->inputType, isMessage, field->returnKeyType);
}

// ---- The field

void write(const std::string& text) {
    *field->textfieldstr = text;
    field->textfieldindex = countCharacters(text);
    adaptKeyboard();
}

void recall(int key) {
    if (key == UP)
        ChatMessageHistoryIndex -= ChatMessageHistoryIndex > 0;
    else if (key == DOWN)
        ChatMessageHistoryIndex = std::min(ChatMessageHistoryIndex + 1, ChatMessageHistory.size() - 1);
    else
        return;
    write(ChatMessageHistory[ChatMessageHistoryIndex]);
}

void send() {
    const std::string text = *field->textfieldstr;
    if (text.empty()) return;
    write("");
    const std::string_view word = commandWord(text);
    if (word == "addtab" || word == "closetab") return; // the engine's own chat has these
    remember(withoutPassword(text));
    if (word.empty())
        send_chat_message(text, ChatActiveTab);
    else
        runCmd(text.substr(1), UIElement::WorldState.game_type == GameType::MULTIPLAYER);
}

// It leaves an open keyboard open.
ElementRef addButton(const ElementRef& bar, const Area& place, Callback<void()> action) {
    const ElementRef button =
        MVMenu::spawnButton(bar, place, {}, std::move(action),
                            {MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR, MV_MENU_DEFAULT_LIGHTER_COLOR});
    button->addMouseDownHandler([] {
        if (field->menuKeyboardId) field->btnDown(MOUSE_LEFT, 0, 0);
    });
    return button;
}
}

void spawnChatInput(const ElementRef& view) {
    const std::string begun = field ? *field->textfieldstr : ""; // in a window of another size
    const ElementRef bar = addPart(
        view, Area(view, 20, 10).takeTop(40),
        {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR, .shapeType = ROUNDED, .rounded = 4, .uiColor = UICOLORWHITE});
    const auto [earlier, text, sending] = inColumns(bar, {35, REST, 85});
    const ElementRef arrow = addButton(bar, earlier, [] { recall(UP); });
    addPart(arrow, centred(arrow, 20), {.bgImage = "../textures/menu/general/buttons/arrowleft.tga"});
    field = MVMenu::spawnTextField2(bar, text, {}, {},
                                    {.fontId = chatFont(),
                                     .textScale = 0.75,
                                     .textColor = UICOLORWHITE,
                                     .darkerMode = true,
                                     .keepFocusOnHide = true,
                                     .inputType = KEYBOARD_INPUT::DEFAULT,
                                     .returnKeyType = KEYBOARD_RETURN::SEND});
    field->addInputCallback(adaptKeyboard);
    field->addKeyboardHandlers(recall);
    field->addEnterAction(send);
    addButton(bar, sending, send)->addChild({.shift = {5, 5}})->addAdaptedText(tr("BUTTONSEND"));
    loadChatHistory();
    write(begun);
}

void enterChatInput() { field->btnDown(MOUSE_LEFT, 0, 0); }
void leaveChatInput() {
    field->keyboard = false;
    field->disableMenuKeyboard();
}
void clearChatInput() { write(""); }

void LearnCommands() {
    constexpr std::string_view words =
        "em sh sp spec jo rf sa dl rt pa pass passwd lm loadmod ls loadscript opt co rec lp loadplayer am sm dm echo "
        "ec setowner maxrake minbet betframes cancelbets fuke specall muteall unmuteall nudgeup nudgedown fspec fenter "
        "fjoin fknock enterfee afkpenalty decapprize dismemberprize op deop minbelt maxbelt queuejump maxclients "
        "realtimeghost motd desc modlist buynudge nudgeprice selfbet minsb stopbet clanvip viponly setafk";
    for (const std::string& word : explode(words, " ")) keyboard_learn_word(word);
}
}
