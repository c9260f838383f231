#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/menu/window.h"
#include "client/touch/touch.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "client/ui/tween.h"
#include "engine/draw.h"
#include "engine/platform.h"
#include "engine/sound.h"

// What stands over the game during a run, as it is laid out at its start.

using namespace TutorialsInternal;

namespace {

constexpr double taskTop = 20, taskHeight = 50, nameHeight = 36, progressHeight = 5;

// On touch screens the Continue button takes the place of the touch HUD's Ready button.
double buttonSide() { return is_mobile() ? MVHud::DefaultButtonSize() : std::clamp(WIN_H / 9, 50., 90.); }
double buttonMargin() { return std::max({SAFE_X, SAFE_Y, 20.}); }
double buttonLeft() { return WIN_W - (is_mobile() ? 2.2 * buttonSide() : buttonMargin() + buttonSide()); }
double buttonTop() {
    return WIN_H - buttonSide() - (is_mobile() ? 0.5 * MVHud::DefaultSmallerButtonSize() : buttonMargin());
}
// Beside it there may be a button, and a clock in the window's middle.
double taskWidth() { return std::min(400., WIN_W / 2 - 95) + SAFE_X; }
double messageWidth() { return std::min(750., WIN_W / 2.5) + SAFE_X; }

void addTaskWindow() {
    auto window = Tutorials::MainView->addChild({.size = {taskWidth(), taskHeight}});
    placeFrom(*window, taskWindowX(false), taskTop);
    Tutorials::TaskViewHolder = {.view = window};
    TaskWindowBody = window->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const auto [margin, mark, text, end] = inColumns(window, {SAFE_X, taskHeight, REST, 10});
    auto frame =
        addPart(TaskWindowBody, Area(mark, 10, 10), {.bgColor = {0, 0, 0, 0.2}, .shapeType = ROUNDED, .rounded = 4});
    Tutorials::TaskMark = frame->addChild({.bgImage = "../textures/menu/general/buttons/checkmark.tga"});
    Tutorials::TaskMark->hide(true);
    TaskView = addPart(TaskWindowBody, Area(text, 0, 5));
}

ElementRef glyph; // on the Continue button
void placeGlyph() {
    const double side = buttonSide(), inset = side / 6;
    glyph->moveTo(inset, inset);
    glyph->size = {side - 2 * inset, side - 2 * inset};
}

void addContinueButton() {
    const double side = buttonSide();
    auto button = Tutorials::MainView->addChild(
        {.pos = {buttonLeft(), buttonTop()},
         .size = {side, side},
         .bgColor = MV_MENU_DEFAULT_BG_COLOR,
         .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
         .pressedColor = MV_MENU_DEFAULT_DARKEST_COLOR,
         .inactiveColor = is_mobile() ? Color{1, 1, 1, 0} : MV_MENU_DEFAULT_LIGHTEST_COLOR,
         .shapeType = ROUNDED,
         .rounded = side,
         .interactive = true,
         .hoverSound = SoundId::SND_MENU_CLICK});
    Tutorials::ContinueButton = {.button = button};
    button->addMouseUpHandler(pressButton);
    addPulse(button);
    glyph = button->addChild(
        {.bgImage = "../textures/menu/general/buttons/playpause.tga", .imageAtlas = true, .atlas = {0, 0, 128, 128}});
    placeGlyph();
    if (is_mobile()) // until it is needed, the other one is seen
        glyph->addCustomDisplay(
            [=, glyph = glyph.get(), button = button.get()] { glyph->imageColor->a = button->isactive; }, true);
}

// In the left half, beside the touch HUD's camera button: the others stand at the right.
ElementRef addHintOfTouch() {
    HintView->addCustomDisplay(true, [] {});
    const double buttons = std::min(buttonLeft(), WIN_W - 3.1 * MVHud::DefaultButtonSize()); // which it doesn't darken
    auto [text, fading, clear] = inColumns(HintView, {WIN_W / 2, REST, WIN_W - buttons + 10});
    addPart(HintView, text, {.bgColor = HintView->bgColor.share()});
    const ElementRef end =
        addPart(HintView, fading, {.bgGradient = {{UICOLORBLACK, {0, 0, 0, 0}}}, .bgGradientMode = BODYPARTS::R_THIGH});
    end->addCustomDisplay([end = end.get()] { end->imageColor->a = HintView->bgColor->a; }, true);
    text.takeLeft(std::max(SAFE_X, 2.9 * MVHud::DefaultSmallerButtonSize()));
    text.takeBottom(progressHeight);
    return addPart(HintView, text);
}

// The text keeps clear of the button, and stands in the middle.
void placeHint() {
    const double top = buttonTop() - 10, side = 1.5 * (buttonMargin() + buttonSide());
    HintView->moveTo(0, top);
    HintView->size = {WIN_W, WIN_H - top};
    Tutorials::HintMessageView->moveTo(side);
    Tutorials::HintMessageView->size = {WIN_W - 2 * side, HintView->size.h - progressHeight};
}

void addHintBar() {
    const double height = WIN_H - buttonTop() + 10;
    HintView = Tutorials::MainView->addChild({.pos = {0, -height}, .size = {WIN_W, height}, .bgColor = {0, 0, 0, 0}});
    if (is_mobile())
        Tutorials::HintMessageView = addHintOfTouch();
    else {
        Tutorials::HintMessageView = HintView->addChild({});
        placeHint();
    }
}

void addMessageWindow() {
    const double width = messageWidth(), bodyHeight = std::clamp(WIN_H / 5, 100., 160.);
    auto window = Tutorials::MainView->addChild({.size = {width, nameHeight + bodyHeight}, .interactive = true});
    const double bottom = is_mobile() ? WIN_H - 3.15 * MVHud::DefaultSmallerButtonSize() : buttonTop(); // over them all
    Tutorials::MessageView = window;
    placeFrom(*window, messageWindowX(false), bottom - 20 - window->size.h);
    window->addMouseUpHandler([] { doSkip = true; });

    // The portrait covers the left ends of the name's box and the text's, which lies over the former.
    const double portrait = bodyHeight - 20, covered = portrait / 2;
    const auto [name, body] = inRows(window, {nameHeight, REST});
    const Area box = inColumns(body, {covered, REST})[1];
    MessageViewNameBG = addPart(window, {portrait + 10, 0, box.w / 2, nameHeight + 10},
                                {.bgColor = ofNobody, .shapeType = ROUNDED, .rounded = 10});
    MessageViewNameBG->addChild({.bgImage = "../textures/menu/general/tutorial_speech_box_dotted.tga"});
    MessageViewName = addPart(MessageViewNameBG, Area(MessageViewNameBG, 15, 4).takeTop(nameHeight - 6));
    MessageViewBG = addPart(window, box,
                            {.bgColor = UICOLORWHITE,
                             .shapeType = ROUNDED,
                             .rounded = {10, 10},
                             .innerShadow = {0, 10},
                             .shadowColor = {{ofNobody, ofNobody}},
                             .uiColor = UICOLORBLACK,
                             .uiShadowColor = Color{0, 0, 0, 0}});
    const Area lines = inRows(MessageViewBG, {10, REST, 20})[1];
    MessageViewHolder = addPart(MessageViewBG, inColumns(lines, {covered + 20, REST, 15 + SAFE_X})[1]);
    auto frame = addPart(window, {0, nameHeight + 5, portrait, portrait},
                         {.bgColor = UICOLORBLACK, .shapeType = ROUNDED, .rounded = portrait});
    MessageHeadViewport = frame->addChild({.shift = {5, 5}});
}

// The window with the moves opens under the task and over the hint.
void placeMoves() {
    const double top = taskTop + taskHeight + 10;
    *MoveMemory::Place = {SAFE_X + 10, top, {}, buttonTop() - 20 - top};
}

// Fills up as the marked steps begin.
void addProgressStrip() {
    auto strip = Tutorials::MainView->addChild({});
    MVMenu::keepPlaced(strip, [](Area view) { return view.takeBottom(progressHeight); });
    strip->addCustomDisplay(true, [strip = strip.get(), shown = 0.](bool first) mutable {
        using namespace Tutorials;
        if (first || !TotalSteps) return;
        if (shown < ProgressStep) shown = std::min(shown + 0.05 * UIElement::frames, double(ProgressStep));
        setColor(MV_MENU_DEFAULT_BG_COLOR);
        draw_quad(strip->pos.x, strip->pos.y, std::min(WIN_W, WIN_W / TotalSteps * shown), strip->size.h);
    });
}
}

double TutorialsInternal::taskWindowX(bool shown) { return shown ? 0 : -taskWidth(); }
double TutorialsInternal::messageWindowX(bool shown) { return shown ? WIN_W - Tutorials::MessageView->size.w : WIN_W; }

// While the button can be pressed, rings grow out of it.
void TutorialsInternal::addPulse(const ElementRef& button, bool always) {
    constexpr double pause = 0.2;
    inEachFrame(button, [button = button.get(), always, start = 0.]() mutable {
        if (!always && !button->isactive) return void(start = 0);
        if (start == 0) start = UIElement::clock + pause;
        const double ratio = UITween::SineEaseOut(UIElement::clock - start), radius = button->size.w / 2;
        setColor(MV_MENU_DEFAULT_BG_COLOR, 1 - ratio);
        if (ratio > 0)
            draw_disk(button->pos.x + radius, button->pos.y + radius, radius, radius * (1 + ratio / 2), 50, 1, 0, 360,
                      0);
        if (ratio >= 1) start = UIElement::clock + pause;
    });
}

namespace {

void widen(std::initializer_list<ElementRef> parts, double by) {
    for (const ElementRef& part : parts) part->size.w += by;
}

// The window has another size.
void fitOverlay() {
    using namespace Tutorials;
    const UIElementSize before = MainView->size;
    const bool isSpeaking = MessageView->pos.x < before.w, hasTask = TaskViewHolder.view->pos.x >= 0;
    MainView->size = {WIN_W, WIN_H};
    for (const ElementRef& child : MainView->child) { // the step, the white fade, a timer
        if (child->size.w != before.w) continue;
        child->size = {WIN_W, child->size.h == before.h ? WIN_H : child->size.h};
        child->invalidatePosition(); // for what stands at its far edges
    }
    ContinueButton.button->moveTo(buttonLeft(), buttonTop());
    ContinueButton.button->size = {buttonSide(), buttonSide()};
    ContinueButton.button->setRounded(buttonSide());
    placeGlyph();

    widen({TaskViewHolder.view, TaskWindowBody, TaskView}, taskWidth() - TaskViewHolder.view->size.w);
    placeFrom(*TaskViewHolder.view, taskWindowX(hasTask), taskTop);
    fitTasks();
    const double wider = messageWidth() - MessageView->size.w;
    widen({MessageView, MessageViewBG, MessageViewHolder}, wider);
    widen({MessageViewNameBG, MessageViewNameBG->child[0], MessageViewName}, wider / 2);
    placeFrom(*MessageView, messageWindowX(isSpeaking), buttonTop() - 20 - MessageView->size.h);
    fitMessage();
    placeHint();
    fitHint();
    placeMoves();
}
}

void Tutorials::loadOverlay() {
    releaseButton();
    if (MainView) MainView->kill();
    if (MainView3D) MainView3D->kill();
    StepOverlay = nullptr;
    doSkip = true;
    lastAuthor.clear();
    TotalSteps = ProgressStep = 0;

    MainView = UIElement::make({.globalid = Globalid,
                                .size = {WIN_W, WIN_H},
                                .uiColor = UICOLORWHITE,
                                .uiShadowColor = MV_MENU_UI_TEXT_SHADOW_COLOR});
    if (!is_mobile()) listen(MainView, "resolution_changed", fitOverlay); // phones keep theirs
    MainView3D = UIElement3D::make({.globalid = Globalid, .pos = {1, 0, 0}});
    addTaskWindow();
    addContinueButton();
    addHintBar();
    addMessageWindow();
    ContinueButton.button->reload();
    ContinueButton.button->deactivate();
    addProgressStrip();
    MainView->atEnd([before = *MoveMemory::Place] { *MoveMemory::Place = before; });
    placeMoves();
}
