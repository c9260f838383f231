#include "client/data/downloader.h"
#include "client/progress/internal.h"
#include "client/touch/touch.h"
#include "client/ui/listen.h"
#include "engine/globals.h"
#include "engine/platform.h"
#include <deque>

// After a fight: how far the player's quests have moved, one after the other, and the reward of one that is finished.

namespace {

struct Step {
    int quest, progress;
};

std::vector<Step> stepsIn(std::string_view text) {
    std::vector<Step> steps;
    for (const std::string& word : explode(text, " ")) {
        const size_t colon = std::min(word.find(':'), word.size());
        const auto quest = parseWhole(word.substr(0, colon)),
                   progress = parseWhole(word.substr(colon + (colon < word.size())), 0);
        if (quest && progress) steps.push_back({*quest, *progress});
    }
    return steps;
}

// A quest's progress, which grows from what was known before. At its end it offers the reward.
struct Meter {
    QuestRef quest;
    int before;
    ElementRef outline, bar, fill, label;
    Tint words = UICOLORWHITE; // the texts beside it

    double widthOf(int progress) const {
        return std::clamp(bar->size.w * progress / quest->requirement, 2 * bar->rounded, bar->size.w);
    }
    void grow(double ratio) {
        const double part = UITween::SineTween(0, 1, ratio);
        fill->size.w = widthOf(before) + (widthOf(quest->progress) - widthOf(before)) * part;
        const int count = before + int((quest->progress - before) * part);
        show(num(count) + " / " + num(quest->requirement), 1);
    }
    void offer(double ratio) {
        fill->size.w = bar->size.w * (1 - UITween::SineEaseOut(ratio));
        if (ratio >= 1) fill->hide(true);
        const std::string& text = ratio < 0.5 ? label->str : tr("QUESTSCLAIMREWARD");
        show(std::string(text), std::fabs(1 - 2 * std::min(ratio, 1.)));
    }

private:
    void show(const std::string& text, double alpha) {
        label->uiColor = Color{1, 1, 1, alpha};
        label->uiShadowColor = Color{0, 0, 0, alpha};
        if (label->str != text) label->addAdaptedText(text, {.maxscale = 0.8, .shadow = 2});
    }
};
using MeterRef = std::shared_ptr<Meter>;

void addTexts(const ElementRef& view, const Area& place, const MeterRef& meter) {
    const QuestData& quest = *meter->quest;
    const auto [name, description] = inRows(place, {REST, REST});
    const Tint color = meter->words.share();
    MVMenu::spawnLabel(view, name, Quests::getQuestName(quest), {.align = LEFTMID, .maxscale = 0.9, .col1 = color});
    MVMenu::spawnLabel(view, description, Quests::descriptionOf(quest),
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.75, .col1 = color});
}
void addMeter(const ElementRef& view, const Rect& place, const MeterRef& meter) {
    constexpr double border = 2, rounding = 5;
    meter->outline = addPart(view, place,
                             {.bgColor = {1, 1, 1, 0.3},
                              .hoverColor = MV_MENU_DEFAULT_YELLOW,
                              .pressedColor = MV_MENU_DEFAULT_ORANGE,
                              .shapeType = ROUNDED,
                              .rounded = rounding,
                              .interactive = is_mobile()});
    meter->outline->deactivate(true);
    meter->bar = meter->outline->addChild({.shift = {border, border}, .bgColor = MV_MENU_DEFAULT_BG_COLOR}, true);
    meter->fill = meter->bar->addChild({.bgColor = UICOLORWHITE}, true);
    meter->label = meter->bar->addChild({.shift = {10, 2}});
    meter->grow(0);
}

void claim(const QuestRef& quest) { Quests::claim({quest}); }

// ---- On desktops a panel slides in from the right

constexpr UIElementSize panelSize(350, 115);
constexpr double lowest = 115; // above the bar of a replay
constexpr double slideTime = 0.3, growTime = 1, offerTime = 0.7;

struct Panel {
    MeterRef meter;
    double duration;
    ElementRef view, closeButton, timer;
    std::optional<double> shown = {}, left = {};

    void leave() {
        if (!left) left = UIElement::clock;
    }
    void slide(double out) { view->moveTo(WIN_W - (panelSize.w + 10) * (1 - std::clamp(out, 0., 1.))); }

    void offer(double ratio) {
        if (closeButton) std::exchange(closeButton, nullptr)->kill();
        meter->offer(ratio);
        UITween::fade(*view->bgColor, MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_ORANGE, ratio);
        UITween::fade(*meter->bar->bgColor, MV_MENU_DEFAULT_BG_COLOR, MV_MENU_DEFAULT_DARKEST_ORANGE, ratio);
        UITween::fade(*meter->words, UICOLORWHITE, {0, 0, 0, 0.8}, ratio);
        if (ratio >= 0.5 && !view->isActive()) view->activate(true);
    }
    // Its time begins when it is first seen: not while the menu covers the game.
    void move() {
        const double now = UIElement::clock;
        if (!shown) shown = now;
        const double since = now - *shown - slideTime;
        if (since < 0) return slide(-since / slideTime);
        if (since >= duration) leave();
        if (left && now - *left >= slideTime) return view->kill();
        slide(left ? (now - *left) / slideTime : 0);
        timer->size.w = panelSize.w * std::min(since / std::max(duration, 0.01), 1.);
        if (since <= growTime || !meter->quest->canBeClaimed()) return meter->grow(since / growTime);
        offer((since - growTime) / offerTime);
    }
};

ElementRef showPanel(const MeterRef& meter, double duration) {
    auto view = UIElement::make({.globalid = MV_MENU_HUB_GLOBALID,
                                 .pos = {WIN_W, WIN_H - lowest - panelSize.h},
                                 .size = panelSize,
                                 .window = true,
                                 .bgColor = MV_MENU_DEFAULT_BG_COLOR,
                                 .hoverColor = MV_MENU_DEFAULT_YELLOW,
                                 .pressedColor = MV_MENU_DEFAULT_ORANGE,
                                 .interactive = true});
    view->deactivate(true);
    const auto panel = std::make_shared<Panel>(Panel{meter, duration, view});
    addTexts(view, {view, 15, 8, 40, 53}, meter);
    addMeter(view, Area(view, 15, 72, 15, 13), meter);
    panel->timer = view->addChild({.pos = {0, -3}, .size = {0, 3}, .bgColor = UICOLORWHITE});
    panel->closeButton = MVMenu::spawnCloseButton(view, {-28, 4, 24, 24}, [panel] { panel->leave(); });
    view->addMouseUpHandler([panel] {
        if (panel->left) return;
        panel->leave();
        claim(panel->meter->quest);
    });
    view->addCustomDisplay(
        [panel](bool first) {
            if (!first) panel->move();
        },
        true);
    return view;
}

// ---- On phones a banner slides down from the top

ElementRef showBanner(const MeterRef& meter, double duration) {
    const MVHudPopup banner = MVHudPopup::New(duration);
    const auto [texts, bar] = inColumns({banner.view, 15, 0}, {REST, REST});
    addTexts(banner.view, {texts, 0, 10, 10, 10}, meter);
    addMeter(banner.view, Area(bar, 0, bar.h / 4), meter);
    meter->outline->addMouseUpHandler([meter, close = banner.Close] {
        meter->outline->deactivate(true);
        close();
        claim(meter->quest);
    });
    const auto move = [meter](double since) {
        constexpr double pause = 0.4, offerTime = 0.5;
        if (since <= pause + growTime || !meter->quest->canBeClaimed()) return meter->grow((since - pause) / growTime);
        const double ratio = (since - pause - growTime) / offerTime;
        meter->offer(ratio);
        UITween::fade(*meter->outline->bgColor, {1, 1, 1, 0.3}, MV_MENU_DEFAULT_DARKEST_ORANGE, ratio);
        meter->bar->bgColor->a = std::max(0., 1 - ratio);
        if (ratio >= 0.5 && !meter->outline->isActive()) meter->outline->activate(true);
    };
    inEachFrame(banner.view, [move, shown = std::optional<double>()](bool first) mutable {
        if (first) return;
        if (!shown) shown = UIElement::clock;
        move(UIElement::clock - *shown);
    });
    return banner.view;
}

// ---- One after the other

int thirds(const QuestData& quest) { return int(3. * quest.progress / quest.requirement); }

std::deque<Step> waitingSteps; // also of a later run
ElementRef openPopup;

void showNext() {
    while (!waitingSteps.empty() && !MVMenu::isAlive(openPopup)) {
        const Step step = waitingSteps.front();
        waitingSteps.pop_front();
        const QuestRef quest = Quests::getQuestById(step.quest);
        if (!quest) continue;
        const int before = quest->progress, thirdsBefore = thirds(*quest);
        Quests::setQuestProgress(*quest, step.progress);
        if (thirds(*quest) == thirdsBefore) continue; // too little to tell of
        const double duration =
            quest->progress < before ? 0 : Quests::PopupDisplayDuration * (quest->canBeClaimed() ? 3 : 1);
        const auto meter = std::make_shared<Meter>(Meter{quest, before});
        openPopup = is_mobile() ? showBanner(meter, duration) : showPanel(meter, duration);
        openPopup->atEnd([] { Downloader::SafeCall(showNext); });
    }
}
}

void QuestPopup::run() {
    std::ranges::copy(stepsIn(std::exchange(ARG, {})), std::back_inserter(waitingSteps));
    showNext();
}
void QuestPopup::forget() {
    waitingSteps.clear();
    if (openPopup) openPopup->kill();
}
