#include "client/base/helpers.h"
#include "client/base/text.h"
#include "client/tools/internal.h"
#include "client/ui/listen.h"
#include "client/ui/registry.h"
#include "engine/game.h"
#include "engine/platform.h"

// A row for each rule, with the control that changes it.

namespace {

using namespace Gamerules;

constexpr const char* axes[] = {"x", "y", "z"};
constexpr const char* players[] = {"Tori", "Uke", "Nage", "P4"};

struct Editor {
    Editors& all;
    const Gamerule& rule;
    std::shared_ptr<GameruleChanges> changes = all.changedValues;

    const std::string& value() const { return valueOf(rule, *changes); }
    // What a control calls; it outlives the editor.
    Callback<void(const std::string& value)> setter(bool isTyped = false) const {
        return [changes = changes, name = rule.name, isTyped](const std::string& value) {
            (*changes)[name] = {value, isTyped};
        };
    }
    Callback<void()> update() const { return rule.triggerUpdate ? all.rebuild : Callback<void()>(); }

    ElementRef addPanel() const {
        auto row = all.addRow();
        return row->addChild(
            {.shift = {6, 2}, .bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
    }
    // The title, and the room for the control at its right.
    ElementRef addTitled(double titlePart) const {
        auto panel = addPanel();
        const auto [title, control] = inColumns(panel, {titlePart * REST, (1 - titlePart) * REST});
        MVMenu::spawnLabel(panel, Area(title, rule.isRefinement ? 18 : 8, 0, 4, 0), tr(rule.title),
                           {.align = LEFTMID, .maxscale = rule.isRefinement ? 0.75 : 0.9});
        if (titlePart == 1) return panel;
        return addPart(panel, {control, 0, 3, 4, 3}, {.shapeType = ROUNDED, .rounded = 4});
    }

    void addField() const;
    void addText() const;
    void addCheckBox() const;
    void addChoice() const;
    void addSlider() const;
    void addPlaces() const;
    void addVector(const ElementRef& panel, const Area& place, const std::vector<Shared<std::string>>& numbers,
                   size_t from, const Callback<void()>& changed, bool isLast) const;
};

std::string onlyLengths(std::string_view input) {
    std::string lengths(input);
    std::erase_if(lengths, [](char c) { return (c < '0' || c > '9') && c != ','; });
    return lengths;
}

void Editor::addField() const {
    TextFieldInputSettings settings{.textAlign = CENTERMID,
                                    .textScale = 0.7,
                                    .isNumeric = rule.type == GAMERULE_INT,
                                    .allowNegative = rule.allowNegative,
                                    .inputType = KEYBOARD_INPUT::NUMBERPAD,
                                    .returnKeyType = KEYBOARD_RETURN::DONE};
    if (rule.name == "turnframes") settings.customRegex = onlyLengths;
    const Shared<std::string> text = value();
    const auto field = MVMenu::spawnTextField2(addTitled(0.66), {}, text, {}, settings);
    field->addInputCallback([text, set = setter(true)] { set(*text); });
    field->addEnterAction([f = field.get(), rebuild = all.rebuild] {
        Tools::leaveField(*f);
        rebuild();
    });
    all.chain(field, rule);
    if (!rule.triggerUpdate) return;
    // Others are listed with it or without it, once the player has left the field and done what he left it for.
    listen(field, "pre_draw", [f = field.get(), text, before = *text, rebuild = all.rebuild] {
        const auto isPressed = [](const UIElement& e) { return e.hoverState == BTN_DN; };
        if (f->keyboard || *text == before || (*text != "0" && before != "0")) return;
        if (!UIMouseHandler.walk(isPressed)) rebuild();
    });
}

void Editor::addText() const {
    const auto place = addTitled(0.5);
    place->addAdaptedText(value(), {.align = RIGHTMID, .maxscale = 0.7, .minscale = 0.7});
    if (place->dispstr.size() < 2) return;
    place->addAdaptedText(value(), {.align = RIGHTMID, .maxscale = 0.7, .minscale = 0.4});
    MVMenu::displayPopup(place, value(), {.forceManualPosCheck = true});
}

void Editor::addCheckBox() const {
    const auto place = addTitled(0.66);
    const double side = place->size.h;
    const auto box = addPart(place, Area(place).takeRight(side), {.shapeType = ROUNDED, .rounded = 4});
    const auto toggle = MVMenu::spawnToggle2(box, {}, value() != "0", [set = setter(), update = update()](bool on) {
        set(on ? "1" : "0");
        update();
    });
    all.chain(toggle->button, rule);
}

void Editor::addChoice() const {
    std::vector<DropdownElement> choices;
    for (const GameruleOption& option : rule.options)
        choices.push_back({.text = tr(option.title),
                           .action =
                               [set = setter(), update = update(), value = num(option.value)] {
                                   set(value);
                                   update();
                               },
                           .selected = option.value == numberOr(value(), -1)});
    MVMenu::spawnDropdown(addTitled(0.5), std::move(choices),
                          {.maxHeight = 124,
                           .textSettings = {.scale = 0.6, .uppercase = false},
                           .listTextSettings = {.scale = 0.5, .uppercase = false}});
}

void Editor::addSlider() const {
    const bool isSpeed = rule.name == "ghostspeed";
    const double now = numberOr(value(), 0);
    const GameruleSliderSettings& range = rule.slider;
    SliderCallbacks callbacks{
        .sliderFunc = [set = setter(), isSpeed](double p) { set(num(isSpeed ? ghostSpeedOfSlider(p) : int(p))); }};
    if (isSpeed) callbacks.sliderLabelFunc = [](double p) { return num(ghostSpeedOfSlider(p) / 100.); };
    MVMenu::spawnSlider2(addTitled(0.5), {}, isSpeed ? sliderOfGhostSpeed(now) : now,
                         {.minValue = range.minValue,
                          .maxValue = range.maxValue,
                          .minValueDisp = range.minValueDisp,
                          .maxValueDisp = range.maxValueDisp,
                          .textWidth = 30,
                          .sliderRadius = 20,
                          .boundParent = all.list.listingView},
                         std::move(callbacks));
}

// Three fields in a row of their own.
void Editor::addVector(const ElementRef& panel, const Area& place, const std::vector<Shared<std::string>>& numbers,
                       size_t from, const Callback<void()>& changed, bool isLast) const {
    for (size_t i = 0; const Area& part : inColumns(place, 3, 4)) {
        const bool isEnd = isLast && i == 2;
        const auto field = MVMenu::spawnTextField2(
            addPart(panel, part, {.shapeType = ROUNDED, .rounded = 4}), {}, numbers[from + i], axes[i],
            {.textAlign = CENTERMID,
             .textScale = 0.7,
             .isNumeric = true,
             .allowDecimal = true,
             .inputType = KEYBOARD_INPUT::NUMBERPAD,
             .returnKeyType = isEnd ? KEYBOARD_RETURN::DONE : KEYBOARD_RETURN::NEXT});
        field->addInputCallback(changed);
        if (is_mobile())
            field->addEnterAction(
                [f = field.get(), isEnd, rebuild = all.rebuild] { isEnd ? rebuild() : f->tabswitchaction(); });
        all.chain(field, rule, from + i++);
    }
}

void Editor::addPlaces() const {
    const bool isGravity = rule.name == "gravity";
    addTitled(1);
    std::vector<Shared<std::string>> numbers;
    size_t count = 1;
    if (isGravity) {
        auto fields = explode(value(), " ");
        fields.resize(3);
        for (const std::string& field : fields) numbers.emplace_back(field);
    } else {
        const auto wanted = changes->find("numplayers");
        const std::string fighters = wanted == changes->end() ? get_gamerule("numplayers") : wanted->second.gameValue;
        count = size_t(parseWhole(fighters, 1, 4).value_or(2));
        for (const auto& place : parseEngageValue(value()))
            for (const std::string& number : place) numbers.emplace_back(number);
        numbers.erase(numbers.begin() + long(3 * count), numbers.end());
    }
    const auto changed = [numbers, set = setter(true), separator = isGravity ? " " : ","] {
        std::string text;
        for (const auto& number : numbers) text += separator + *number;
        set(text.substr(1));
    };
    for (size_t i = 0; i < count; ++i) {
        const auto panel = addPanel();
        Area rest(panel, 4, 3);
        if (!isGravity)
            MVMenu::spawnLabel(panel, Area(rest.takeLeft(56), 4, 0), players[i], {.align = LEFTMID, .maxscale = 0.75});
        addVector(panel, rest, numbers, 3 * i, changed, i + 1 == count);
    }
}
}

void Editors::chain(const ElementRef& control, const Gamerule& rule, size_t place) {
    controls[rule.name + num(place)] = control;
    control->addTabAction([holder = list.listingHolder](const ElementRef& target, bool) {
        ElementRef row = target;
        while (row && row->parent != holder) row = row->parent;
        if (row) MVMenu::scrollIntoView(holder, row->shift.y, row->size.h);
    });
    if (last) {
        last->addTabSwitch(control);
        control->addTabSwitchPrev(last);
    }
    last = control;
}

void Editors::showGamerule(const Gamerule& rule) {
    const Editor editor{*this, rule};
    switch (rule.type) {
    case GAMERULE_BOOL:
        return editor.addCheckBox();
    case GAMERULE_ENUM:
        return editor.addChoice();
    case GAMERULE_SLIDER:
        return editor.addSlider();
    case GAMERULE_CUSTOM:
        return editor.addPlaces();
    default:
        return rule.readonly ? editor.addText() : editor.addField();
    }
}
