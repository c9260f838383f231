#include "client/base/characters.h"
#include "client/base/helpers.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/tutorials/internal.h"
#include "client/ui/text.h"
#include "client/ui/tween.h"
#include "engine/draw.h"
#include "engine/sound.h"
#include "engine/text.h"
#include <algorithm>

// The white fade, the task window and the hint bar. The message window has a file of its own.

using namespace TutorialsInternal;

ElementRef TutorialsInternal::slideTo(const ElementRef& element, Callback<double()> x, std::optional<double> y,
                                      Callback<void(double seconds)> meanwhile) {
    element->updatePos();
    auto mover = element->addChild({.size = {0, 0}});
    mover->addCustomDisplay([=, element = element.get(), start = UIElement::clock] {
        const double seconds = UIElement::clock - start;
        const Point from = element->pos, corner = element->parent->pos;
        placeFrom(*element, x ? UITween::SineTween(from.x - corner.x, x(), seconds) : from.x - corner.x,
                  y ? UITween::SineTween(from.y - corner.y, *y, seconds) : from.y - corner.y);
        meanwhile(seconds);
        if (seconds >= 1) mover->kill();
    });
    return mover;
}

namespace Tutorials {

void showOverlay(const ElementRef& view, const ReqTable& reqTable, bool out, double speed) {
    const RequirementRef requirement = addRequirement("transition", reqTable);
    if (StepOverlay) StepOverlay->kill();
    StepOverlay = (out ? MainView : view)->addChild({.size = {WIN_W, WIN_H}, .bgColor = UICOLORWHITE});
    StepOverlay->addCustomDisplay(
        [=, overlay = StepOverlay.get(), start = UIElement::clock] {
            const double ratio = (UIElement::clock - start) * speed;
            overlay->bgColor->a = out ? UITween::SineTween(0, 1, ratio) : UITween::SineTween(1, 0, ratio);
            setMessageViewportOpacity(1 - overlay->bgColor->a); // it would lie over the cover
            if (ratio >= 1 && !requirement->ready) meet(reqTable, requirement);
        },
        true);
}

void showWaitButton(bool hide) {
    const ElementRef& button = ContinueButton.button;
    if (hide) return button->hide();
    button->show();
    button->activate();
    button->deactivate();
}

// ---- The task window

namespace {

// A text of its own colour that comes into view within a second.
void fadeIn(const ElementRef& area, const ReqTable& reqTable, const RequirementRef& requirement) {
    area->uiColor = Tint(1, 1, 1, 0).share(); // what stands on it fades too
    await(area, [=, area = area.get(), start = UIElement::clock] {
        double& alpha = (*area->uiColor)->a;
        alpha = UITween::SineTween(alpha, 1, UIElement::clock - start);
        if (alpha < 1) return false;
        meet(reqTable, requirement);
        return true;
    });
}

void forgetTasks() {
    for (auto* list : {&TaskViewHolder.optional, &TaskViewHolder.extra}) {
        for (const TutorialTask& task : *list) task.element->kill();
        list->clear();
    }
}

constexpr double rowHeight = 40, rowMargin = 10;

void writeTask(const std::string& text) {
    TaskView->addAdaptedText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
}
void writeRow(const TutorialTask& task, const std::string& text) {
    task.textView->addAdaptedText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.6});
}

TutorialTask addRow(TutorialTask task, const std::string* text, size_t place, bool hasMark) {
    const ElementRef& window = TaskViewHolder.view;
    task.complete = task.failed = false;
    task.element =
        window->addChild({.size = {window->size.w, rowHeight}, .bgColor = withAlpha(MV_MENU_DEFAULT_BG_COLOR, 0.7)});
    Area free = inColumns(task.element, {SAFE_X + rowMargin, REST, rowMargin})[1];
    if (hasMark) {
        auto box = addPart(task.element, centred(free.takeStart(30, 10), 24),
                           {.bgColor = {0, 0, 0, 0.2}, .shapeType = ROUNDED, .rounded = 3});
        task.mark = box->addChild({.bgImage = "../textures/menu/general/buttons/checkmark.tga"});
        task.markFail = box->addChild({.bgImage = "../textures/menu/general/buttons/cross.tga"});
        task.mark->hide(true);
        task.markFail->hide(true);
    }
    task.textView = addPart(task.element, Area(free, 0, 4));
    writeRow(task, text ? *text : "");
    TaskWindowBody->reload(); // the row comes from behind it
    const double target = window->size.h + rowHeight * double(place);
    await(task.element, [row = task.element.get(), target, y = 0., start = UIElement::clock]() mutable {
        const double ratio = UIElement::clock - start;
        if (row->shift.y != y) return true; // a step function has given it another place
        row->moveTo({}, y = UITween::SineTween(y, target, ratio));
        return ratio >= 1;
    });
    return task;
}

// When several have the id, the last one is completed and the first one taken back.
TutorialTask* GetOptionalTask(int id) {
    TutorialTask* found = nullptr;
    for (TutorialTask& task : TaskViewHolder.optional)
        if (task.id == id) found = &task;
    return found;
}
TutorialTask* firstTask(int id) {
    const auto task = std::ranges::find(TaskViewHolder.optional, id, &TutorialTask::id);
    return task == TaskViewHolder.optional.end() ? nullptr : &*task;
}

// A white disk grows over a mark.
void PlayTaskAnimation(const ElementRef& mark) {
    if (!MVMenu::isAlive(mark)) return;
    await(mark, [mark = mark.get(), start = UIElement::clock] {
        const double ratio = UITween::SineEaseIn(UIElement::clock - start);
        set_color(1, 1, 1, ratio * 0.7);
        draw_disk(mark->pos.x + mark->size.w / 2, mark->pos.y + mark->size.h / 2, 0, ratio * mark->size.w, 50, 1, 0,
                  360, 0);
        return ratio >= 1;
    });
}
}

void showTask(const ReqTable& reqTable, const std::string* message) {
    const RequirementRef requirement = addRequirement("message", reqTable);
    TaskView->kill(true);
    if (message) writeTask(*message);
    fadeIn(TaskView, reqTable, requirement);
}

void showTaskWindow(const ReqTable& reqTable, bool hide, bool keepTasks) {
    static ElementRef mover;
    const RequirementRef requirement = addRequirement("taskwindowmove", reqTable);
    if (!hide && !keepTasks) TaskMark->hide(true);
    if (mover) mover->kill();
    mover = slideTo(
        TaskViewHolder.view, [hide] { return taskWindowX(!hide); }, {},
        [=](double seconds) {
            if (seconds >= 1 && hide && !keepTasks) forgetTasks();
        });
    mover->atEnd([=] { meet(reqTable, requirement); }); // another slide may have taken its place
}

void addOptionalTask(const TutorialTask& task, const std::string* text) {
    auto& tasks = TaskViewHolder.optional;
    tasks.push_back(addRow(task, text, tasks.size(), true));
}
void addAdditionalTask(const TutorialTask& task, const std::string* text) {
    auto& tasks = TaskViewHolder.extra;
    tasks.push_back(addRow(task, text, tasks.size(), false));
}

void taskComplete(bool noOptFail) {
    TaskMark->show(true);
    if (!noOptFail)
        for (const TutorialTask& task : TaskViewHolder.optional)
            if (!task.complete) task.markFail->show(true);
    PlayTaskAnimation(TaskMark);
    play_sound(SoundId::SND_FIGHT_ALERT);
}
void taskOptComplete(int id, bool noSound) {
    TutorialTask* task = GetOptionalTask(id);
    if (!task) return;
    task->complete = true;
    if (task->mark->isDisplayed()) return;
    task->mark->show(true);
    PlayTaskAnimation(task->mark);
    if (!noSound) play_sound(SoundId::SND_FIGHT_ALERT);
}
void taskOptIncomplete(int id) {
    TutorialTask* task = firstTask(id);
    if (!task) return;
    task->mark->hide(true);
    task->markFail->hide(true);
    task->complete = task->failed = false;
}
void taskOptFail(int id) {
    TutorialTask* task = firstTask(id);
    if (!task) return;
    task->markFail->show(true);
    task->failed = true;
}

// ---- The hint bar

namespace {

std::string hint; // that is shown
ElementRef words; // over its text

double textAlpha() { return (*HintMessageView->uiColor)->a; } // with which they come into view

// Where a part of a line stands.
ElementRef coverWord(const ElementRef& area, size_t line, std::string_view text, size_t from, size_t to) {
    const double scale = area->textScale, height = 28 * scale, lines = double(area->dispstr.size());
    const auto width = [&](std::string_view part) { return get_string_length(part, area->textFont) * scale; };
    const double x = (area->size.w - width(text)) / 2 + width(text.substr(0, from)),
                 y = (area->size.h - lines * 24 * scale) / 2 + double(line) * 24 * scale;
    return words->addChild({.pos = {x - 1, y - 2 * scale}, .size = {width(text.substr(from, to - from)) + 2, height}});
}

// "Press ~c~" shows a key.
void addKeys(const ElementRef& area, size_t line, std::string_view text) {
    for (size_t from = text.find('~'); from != text.npos;) {
        const size_t to = text.find('~', from + 1);
        if (to == text.npos) return;
        auto cap = coverWord(area, line, text, from, to + 1);
        cap->bgColor = MV_MENU_DEFAULT_DARKEST_COLOR;
        cap->shapeType = ROUNDED;
        cap->setRounded(4);
        auto key = cap->addChild({.shift = {1, 1}, .bgColor = MV_MENU_DEFAULT_BG_COLOR}, true);
        key->addAdaptedText(asSeen(text.substr(from + 1, to - from - 1)), // turned back, as it is turned when drawn
                            {.font = FONTS::LMEDIUM, .maxscale = area->textScale});
        cap->addCustomDisplay([cap = cap.get(), key = key.get()] { cap->bgColor->a = key->bgColor->a = textAlpha(); },
                              true);
        from = text.find('~', to + 1);
    }
}

// Words in capitals stand out.
void addStressedWords(const ElementRef& area, size_t line, std::string_view text) {
    const auto next = [&](size_t at) { return characterRange(text.substr(at), 0, 1); };
    const auto isCapital = [](std::string_view c) { return isLetter(c) && lowerCase(c) != c; };
    for (size_t from = 0, to; from < text.size(); from = to + next(to).size()) {
        int capitals = 0;
        for (to = from; isCapital(next(to)); ++capitals) to += next(to).size();
        if (capitals < 2) continue;
        auto word = coverWord(area, line, text, from, to);
        word->uiColor = MV_MENU_DEFAULT_DARKER_COLOR;
        word->uiShadowColor = UICOLORWHITE;
        word->addAdaptedText(text.substr(from, to - from),
                             {.font = FONTS::LMEDIUM, .maxscale = area->textScale, .shadow = 3});
        word->addCustomDisplay([word = word.get()] { (*word->uiColor)->a = (*word->uiShadowColor)->a = textAlpha(); },
                               true);
    }
}

void layHint() {
    const ElementRef& area = HintMessageView;
    if (words) words->kill();
    words = area->addChild({});
    for (size_t line = 0; line < area->dispstr.size(); ++line) {
        const std::string seen = asSeen(area->dispstr[line]);
        addStressedWords(area, line, seen);
        addKeys(area, line, seen);
    }
}
void addHintText(const std::string& text) {
    HintMessageView->addAdaptedText(hint = text, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
}

ElementRef fadeHintBar(double target) { // gives what ends with it
    static ElementRef fade;
    if (fade) fade->kill();
    fade = HintView->addChild({.size = {0, 0}});
    await(fade, [start = UIElement::clock, target, fade = fade] {
        const double ratio = UIElement::clock - start;
        double& alpha = HintView->bgColor->a;
        alpha = UITween::SineTween(alpha, target, ratio);
        if (ratio < 1) return false;
        fade->kill();
        return true;
    });
    return fade;
}
constexpr double hintBarAlpha = 0.7;
}

void showHint(const ReqTable& reqTable, const std::string* message) {
    const RequirementRef requirement = addRequirement("message", reqTable);
    HintMessageView->kill(true);
    if (message) addHintText(*message);
    if (message && HintView->bgColor->a < hintBarAlpha) fadeHintBar(hintBarAlpha);
    fadeIn(HintMessageView, reqTable, requirement);
    layHint();
}

// The bar comes with its first text: an empty one would only darken the game.
void showHintWindow(const ReqTable& reqTable, bool hide) {
    const RequirementRef requirement = addRequirement("hintmessagefade", reqTable);
    if (hide) {
        HintMessageView->kill(true);
        HintMessageView->dispstr.clear();
        HintMessageView->addCustomDisplay(true, [] {});
    }
    fadeHintBar(HintMessageView->dispstr.empty() ? 0 : hintBarAlpha)->atEnd([=] { meet(reqTable, requirement); });
}
}

void TutorialsInternal::fitTasks() {
    if (!TaskView->str.empty()) Tutorials::writeTask(std::string(TaskView->str));
    for (const auto* list : {&Tutorials::TaskViewHolder.optional, &Tutorials::TaskViewHolder.extra})
        for (const TutorialTask& task : *list) {
            task.element->size.w = Tutorials::TaskViewHolder.view->size.w;
            task.textView->size.w = task.element->size.w - task.textView->shift.x - Tutorials::rowMargin;
            Tutorials::writeRow(task, std::string(task.textView->str));
        }
}

void TutorialsInternal::fitHint() {
    if (Tutorials::HintMessageView->dispstr.empty()) return; // it is hidden
    Tutorials::addHintText(std::string(Tutorials::hint));
    Tutorials::layHint();
}
