#include "client/base/characters.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/home/home.h"
#include "client/menu/defines.h"
#include "client/tutorials/internal.h"
#include "client/ui/tween.h"
#include <cmath>

// Who speaks shows his head, and his words type themselves out beside it.

using namespace TutorialsInternal;

namespace {

constexpr Color ofOthers{0.2, 0.34, 0.87, 1};
ElementRef typing;  // goes on when its step is over, until another message begins
std::string speech; // all of what is typed, or stands there

void colorWindow(const Color& color) {
    *MessageViewNameBG->bgColor = color;
    *MessageViewBG->shadowColor.bottom = color;
}
void nameSpeaker(const std::string& name) {
    MessageViewName->kill(true);
    MessageViewName->addAdaptedText(name, {.font = FONTS::LMEDIUM, .align = LEFTMID});
}

void showSpeaker(const std::string& speaker) {
    if (std::exchange(lastAuthor, speaker) == speaker) return;
    MessageHeadViewport->kill(true);
    if (speaker == "PLAYER") {
        const std::string& me = MV_MENU_PLAYER_INFO.username;
        MVMenu::showPlayerHeadAvatar(MessageHeadViewport, MV_MENU_PLAYER_INFO);
        colorWindow(MV_MENU_DEFAULT_BG_COLOR);
        nameSpeaker(me.empty() ? "Tori" : me);
    } else {
        MVMenu::showPlayerHeadAvatar(MessageHeadViewport, PlayerInfo::Get(accountOf(speaker)));
        colorWindow(ofOthers);
        nameSpeaker(speaker);
    }
}

bool isColorCodeCut(std::string_view shown) { // "^0" of "^07"
    const size_t caret = shown.rfind('^');
    return caret != shown.npos && shown.size() - caret <= 3 &&
           shown.find_first_not_of("0123456789", caret + 1) == shown.npos;
}

struct Typewriter {
    std::vector<std::string_view> characters;
    std::string text;
    size_t shown = 0;
    double last = UIElement::clock;

    explicit Typewriter(std::string whole) : text(std::move(whole)) { characters = splitCharacters(text); }
    bool isDone() const { return shown == characters.size(); }
    std::string visible() const { return std::string(characterRange(text, 0, int(shown))); }

    void advance() {
        constexpr double perSecond = 25, pause = 0.1;
        constexpr std::string_view pauses = ".,?!-:;";
        if (UIElement::clock <= last) return;
        const size_t from = shown;
        showUpTo(shown + size_t(math::round((UIElement::clock - last) * perSecond)));
        if (shown == from) return;
        last = UIElement::clock;
        for (size_t i = from; i < shown; ++i)
            if (pauses.find(characters[i]) != pauses.npos) {
                showUpTo(i + 2); // with the blank after it
                last += pause;
                return;
            }
    }

private:
    void showUpTo(size_t end) {
        shown = std::min(end, characters.size());
        while (!isDone() && isColorCodeCut(visible())) ++shown;
    }
};

// As large as all of it will be.
void showPart(const std::string& part) {
    const ElementRef& area = MessageViewHolder;
    const double scale = area->textScale;
    area->addAdaptedText(part, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = scale, .minscale = scale});
}

void type(const std::string& text, const ReqTable& reqTable, const RequirementRef& requirement) {
    const auto writer = std::make_shared<Typewriter>(text);
    if (typing) typing->kill(); // a step's function may say something else than the step
    typing = Tutorials::MessageView->addChild({.size = {0, 0}});
    typing->atEnd([=] { Tutorials::meet(reqTable, requirement); });
    MessageViewHolder->addAdaptedText(speech = text, {.font = FONTS::LMEDIUM});
    await(typing, [=, typing = typing] {
        if (doSkip)
            writer->shown = writer->characters.size();
        else
            writer->advance();
        showPart(writer->visible());
        if (!writer->isDone()) return false;
        doSkip = true;
        typing->kill();
        return true;
    });
}
}

void TutorialsInternal::fitMessage() {
    const std::string shown = MessageViewHolder->str, name = MessageViewName->str;
    if (shown.empty()) return;
    nameSpeaker(name);
    MessageViewHolder->addAdaptedText(speech, {.font = FONTS::LMEDIUM});
    showPart(shown);
}

namespace Tutorials {
void showMessage(const ElementRef& view, const ReqTable& reqTable, const std::string* message, const std::string& by) {
    const RequirementRef requirement = addRequirement("message", reqTable);
    if (typing) typing->kill();
    MessageViewHolder->addAdaptedText("");
    doSkip = false;
    if (!message)
        Files::LogError("Tutorials step " + num(CurrentStep->id) + " missing message (" + MVMenu::textLanguage() + ")");
    await(view, [=, text = message ? *message : ""] {
        const ElementRef& area = MessageViewHolder;
        if (area->pos.x <= 0 || area->pos.x + area->size.w > WIN_W) return false; // the window is on its way
        showSpeaker(by);
        type(text, reqTable, requirement);
        return true;
    });
}

void setStepMessage(const std::string& key, const std::string& by) {
    CurrentStep->message = key;
    if (!by.empty()) CurrentStep->messageby = by;
}

void setMessageViewportOpacity(double alpha) {
    const auto fade = [alpha](const auto& self, const Element3DRef& element) -> void {
        for (const Element3DRef& child : element->child) {
            child->bgColor->a = alpha;
            self(self, child);
        }
    };
    for (const ElementRef& head : MessageHeadViewport->child)
        for (const Element3DRef& scene : head->scene) fade(fade, scene);
}

void showMessageWindow(const ReqTable& reqTable, bool hide) {
    static ElementRef mover;
    const RequirementRef requirement = addRequirement("messagewindowmove", reqTable);
    if (mover) mover->kill();
    mover = slideTo(
        MessageView, [hide] { return messageWindowX(!hide); }, {},
        [hide](double seconds) {
            setMessageViewportOpacity(UITween::SineTween(hide, !hide, seconds * 1.5));
            if (!hide || seconds < 1) return;
            lastAuthor.clear();
            colorWindow(ofNobody);
            MessageViewHolder->addAdaptedText("");
            MessageViewName->addAdaptedText("");
        });
    mover->atEnd([=] { meet(reqTable, requirement); });
}
}
