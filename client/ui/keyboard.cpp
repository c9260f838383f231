#include "engine/keyboard.h"
#include "client/base/characters.h"
#include "client/base/text.h"
#include "client/ui/keys.h"
#include "client/ui/registry.h"
#include "client/ui/stage.h"
#include "engine/camera.h"
#include "engine/chat.h"
#include "engine/platform.h"
#include <algorithm>

namespace {

// Gives a key or text to the newest element in focus, and on the way to those that always listen.
template <class Accepts, class Give>
int dispatch(Accepts accepts, Give give) {
    return UIKeyboardHandler.walkNewestFirst([&](UIElement& e) {
        if (!e.keyboard || !accepts(e)) return false;
        give(e);
        return !e.permanentListener;
    });
}

Callback<void()> focusMove(const ElementRef& source, const ElementRef& to, std::vector<double> arguments) {
    arguments.resize(3);
    return [source = std::weak_ptr(source), to = std::weak_ptr(to), arguments] {
        if (const auto from = source.lock()) from->onLoseFocus();
        UIKeyboardHandler.walk([](UIElement& e) { e.keyboard = false; });
        const auto target = to.lock();
        if (!target || target->destroyed) return;
        target->hoverState = BTN_HVR;
        target->btnDown(int(arguments[0]), arguments[1], arguments[2]);
        if (target->textfield && !target->destroyed) {
            target->keyboard = true;
            disable_camera_movement();
        }
        target->onReceiveFocus();
    };
}

// Emoji are no words, and Chinese and Japanese ones are sent when they are done.
bool isWordCharacter(std::string_view c) {
    const char32_t code = codePoint(c);
    const bool isDone = (code >= 0x3040 && code <= 0x9FFF) || code >= 0xFE00;
    return c == "'" || (c >= "0" && c <= "9") || (isLetter(c) && !isDone);
}

// An on-screen keyboard sends the whole word that it completed or corrected: how much of what stands around the cursor
// it takes the place of.
struct Word {
    int before = 0, after = 0;
};
Word replacedBy(std::string_view input, const std::string& text, int cursor) {
    const auto characters = splitCharacters(text), typed = splitCharacters(input);
    const auto at = characters.begin() + cursor;
    const auto begin = std::find_if_not(std::make_reverse_iterator(at), characters.rend(), isWordCharacter).base(),
               end = std::find_if_not(at, characters.end(), isWordCharacter);
    if (begin == at) return {};
    const int before = int(at - begin);
    const bool hasBlanks = codePoint(*begin) < 0xE00; // around its words, and a corrected one begins like the wrong one
    if (hasBlanks) return lowerCase(*begin) == lowerCase(typed[0]) ? Word{before, int(end - at)} : Word{};
    // Thai words stand side by side, and Korean ones are sent in pieces: only what is typed again is replaced.
    const int same = int(std::mismatch(begin, end, typed.begin(), typed.end()).first - begin);
    return same < before ? Word{} : Word{before, same - before};
}

struct InputFilter {
    bool isNumeric, allowNegative, allowDecimal;
    Callback<std::string(std::string_view)> customRegex;
};

// Whoever shares the text may have cut it.
void keepCursorWithin(UIElement& field) {
    field.textfieldindex = std::clamp(field.textfieldindex, 0, countCharacters(*field.textfieldstr));
}

void typeInto(UIElement& field, std::string_view typed, const InputFilter& filter) {
    keepCursorWithin(field);
    std::string input = filter.customRegex ? filter.customRegex(typed) : std::string(typed);
    const int length = countCharacters(input);
    const bool isPaste = length > 1 && input == get_clipboard_text();
    bool isNegative = false;
    if (filter.isNumeric) {
        isNegative = filter.allowNegative && input.starts_with('-');
        std::erase_if(input, [&](char c) { return !isDigit(c) && !(filter.allowDecimal && c == '.'); });
    }
    Word replaced;
    if (length > 1 && !isPaste && !input.empty())
        replaced = replacedBy(input, *field.textfieldstr, field.textfieldindex);
    if (isNegative && field.textfieldindex == replaced.before) input.insert(0, "-");
    if (!input.empty()) field.textfieldUpdate(input, replaced.before, replaced.after);
}
}

void UIElement::becomeTextfield(UIElementOptions& o) {
    textfield = true;
    textfieldstr = o.textfieldstr ? std::move(o.textfieldstr) : Shared<std::string>();
    textfieldindex = countCharacters(*textfieldstr);
    textfieldsingleline = o.textfieldsingleline;
    textfieldkeepfocusonhide = o.textfieldkeepfocusonhide;
    maxLength = o.maxLength;
    inputType = o.inputType;
    autoCompletion = o.autoCompletion;
    returnKeyType = o.returnKeyType;
    textInput = [this, filter = InputFilter{o.isNumeric, o.allowNegative, o.allowDecimal, o.customRegex}](
                    std::string_view input) { typeInto(*this, input, filter); };
    keyDown = [this](int key) {
        if (textfieldKeyDown(key)) textInputCustom();
    };
    keyUp = [this](int key) { textfieldKeyUp(key); };
}

void UIElement::addKeyboardHandlers(Callback<void(int)> down, Callback<void(int)> up) {
    if (down) keyDownCustom = std::move(down);
    if (up) keyUpCustom = std::move(up);
}
void UIElement::addTabSwitch(const ElementRef& next, std::vector<double> btnDownArg) {
    nextInput = next;
    tabswitchaction = focusMove(shared_from_this(), next, std::move(btnDownArg));
}
void UIElement::addTabSwitchPrev(const ElementRef& previous, std::vector<double> btnDownArg) {
    prevInput = previous;
    tabswitchprevaction = focusMove(shared_from_this(), previous, std::move(btnDownArg));
}
void UIElement::clearTextfield() {
    if (!textfield) return;
    textfieldstr->clear();
    textfieldindex = 0;
}

void UIElement::enableMenuKeyboard() {
    if (destroyed) return;
    MV_MENU_INPUT_ISACTIVE = true;
    if (textfield)
        enable_menu_keyboard({.x = pos.x,
                              .y = pos.y,
                              .width = size.w,
                              .height = size.h + 10, // keeps the on-screen keyboard off it
                              .text = *textfieldstr,
                              .type = inputType,
                              .autocompletion = autoCompletion,
                              .returnkey = returnKeyType});
    else if (!is_mobile())
        enable_menu_keyboard();
    menuKeyboardId = 1;
    if (!MV_MENU_MAIN_ISOPEN) chat_input_deactivate();
}
void UIElement::disableMenuKeyboard() {
    menuKeyboardId = 0;
    if (UIKeyboardHandler.walk([](UIElement& e) { return e.menuKeyboardId != 0; })) return;
    MV_MENU_INPUT_ISACTIVE = false;
    disable_menu_keyboard();
    Stage::openChat();
}

void UIElement::textfieldUpdate(std::string_view input, int consumeSymbols, int consumeSymbolsAfter) {
    std::string& text = *textfieldstr;
    if (maxLength > 0) {
        const int kept = countCharacters(text) - consumeSymbols - consumeSymbolsAfter;
        input = shortened(input, std::max(maxLength - kept, 0));
    }
    const size_t from = characterOffset(text, textfieldindex - consumeSymbols);
    const size_t to = characterOffset(text, textfieldindex + consumeSymbolsAfter);
    text.replace(from, to - from, input);
    size_t cursor = from + input.size();
    if (textfieldsingleline) {
        const auto drop = [&](std::string_view what) {
            for (size_t at = text.find(what); at != text.npos; at = text.find(what, at)) {
                text.erase(at, what.size());
                if (at < cursor) cursor -= std::min(cursor - at, what.size());
            }
        };
        drop("\\n");
        drop("\n");
        drop("\r");
    }
    textfieldindex = countCharacters(std::string_view(text).substr(0, cursor));
    isEdited = true;
}

bool UIElement::textfieldKeyDown(int key) {
    keepCursorWithin(*this);
    const std::string& text = *textfieldstr;
    const int next = std::min(wholeFrom(text, textfieldindex + 1), countCharacters(text));
    switch (key) {
    case KEYS::BACKSPACE:
        if (textfieldindex == 0) return false;
        textfieldUpdate("", textfieldindex - backspace(text, textfieldindex));
        return true;
    case KEYS::DELETE:
    case KEYS::KEYPAD_PERIOD:
        textfieldUpdate("", 0, next - textfieldindex);
        return true;
    case KEYS::LEFT:
        textfieldindex = wholeUpTo(text, std::max(textfieldindex - 1, 0));
        return false;
    case KEYS::RIGHT:
        textfieldindex = next;
        return false;
    case KEYS::ENTER:
    case KEYS::KEYPAD_ENTER:
        if (textfieldsingleline) return false;
        textfieldUpdate("\n");
        return true;
    case 'v': {
        const auto pasted = HeldWithKey.ctrl ? get_clipboard_text() : std::nullopt;
        if (!pasted || pasted->empty()) return false;
        textfieldUpdate(*pasted);
        return true;
    }
    default:
        return false;
    }
}

void UIElement::textfieldKeyUp(int key) {
    if (textfield && KEYS::isEnter(key) && enteraction) {
        enteraction(*textfieldstr);
        return;
    }
    if (key != KEYS::TAB) return;
    const bool previous = HeldWithKey.ctrl;
    const ElementRef target = (previous ? prevInput : nextInput).lock();
    if (!target || target->destroyed) return;
    tabaction(target, previous);
    (previous ? tabswitchprevaction : tabswitchaction)();
}

int UIElement::handleKeyDown(int key) {
    return dispatch([](UIElement&) { return true; },
                    [&](UIElement& e) {
                        e.keyDown(key);
                        e.keyDownCustom(key);
                    });
}
int UIElement::handleKeyUp(int key) {
    return dispatch([](UIElement&) { return true; },
                    [&](UIElement& e) {
                        e.keyUp(key);
                        e.keyUpCustom(key);
                    });
}
int UIElement::handleInput(std::string_view text) {
    return dispatch([](UIElement& e) { return e.textfield; },
                    [&](UIElement& e) {
                        e.textInput(text);
                        e.textInputCustom();
                    });
}
