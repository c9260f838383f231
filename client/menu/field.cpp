#include "client/base/characters.h"
#include "client/menu/widgets.h"
#include "client/ui/text.h"
#include "engine/camera.h"

namespace {

struct FieldLook {
    UITextOptions text;
    bool hasCursor, hintDuringInput;
    ElementRef glow, hint; // the first lies over the box, while the field is typed into
    Tint hintColor;        // transparent while there is a text
    std::string shown = {};

    void draw(UIElement& field) {
        if (!field.keyboard && field.menuKeyboardId) field.disableMenuKeyboard();
        const bool showsHint = field.textfieldstr->empty() || (field.keyboard && hintDuringInput);
        const Color color = text.col1 ? **text.col1 : UICOLORWHITE;
        *hintColor = {color.r, color.g, color.b, showsHint ? color.a / 2 : 0};
        glow->bgColor->a = field.keyboard ? 0.15 : 0;
        if (field.keyboard && hintDuringInput) return;
        shown = *field.textfieldstr;
        if (field.keyboard && hasCursor)
            shown = withSign(characterRange(*field.textfieldstr, 0, field.textfieldindex), "|",
                             characterRange(*field.textfieldstr, field.textfieldindex));
        UITextOptions place = text;
        if (field.textfieldstr->empty()) place.x = beforeHint();
        if (!shown.empty()) field.uiText(shown, place);
    }
    double beforeHint() const { // where the cursor doesn't stand on it
        constexpr double room = 4;
        if (text.align % 3 == 1) return -MVMenu::getTextSize(*hint).w / 2 - room;
        return text.align % 3 ? room : -room;
    }
};
}

ElementRef MVMenu::spawnTextField2(const ElementRef& view, const WidgetRect& rect, Shared<std::string> text,
                                   std::string_view hint, const TextFieldInputSettings& o) {
    auto frame = view->addChild({.pos = {rect.x, rect.y},
                                 .size = {rect.w.value_or(view->size.w), rect.h.value_or(view->size.h)},
                                 .bgColor = MV_MENU_DEFAULT_DARKEST_COLOR},
                                true);
    auto box = frame->addChild({.shift = {1, 1},
                                .bgColor = lighter(MV_MENU_DEFAULT_BG_COLOR, o.darkerMode ? 0 : 0.05),
                                .hoverColor = lighter(MV_MENU_DEFAULT_BG_COLOR, o.darkerMode ? 0.05 : 0.1),
                                .inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK,
                                .interactive = true},
                               true);
    auto glow = box->addChild({.bgColor = {1, 1, 1, 0}}, true);
    glow->diskSlices = 500;
    UIElementOptions options{.shift = {4, 1},
                             .interactive = true,
                             .clickThrough = true,
                             .hoverThrough = true,
                             .textfield = true,
                             .textfieldstr = std::move(text),
                             .textfieldsingleline = !o.allowMultiline,
                             .textfieldkeepfocusonhide = o.keepFocusOnHide,
                             .maxLength = o.maxLength,
                             .isNumeric = o.isNumeric,
                             .allowNegative = o.allowNegative,
                             .allowDecimal = o.allowDecimal,
                             .customRegex = o.customRegex,
                             .inputType = o.inputType,
                             .returnKeyType = o.returnKeyType,
                             .autoCompletion = o.autoCompletion};
    if (o.textColor) options.uiColor = *o.textColor;
    auto field = box->addChild(std::move(options));
    field->addMouseDownHandler([f = field.get()] {
        f->keyboard = true;
        f->enableMenuKeyboard();
        disable_camera_movement();
    });

    Tint hintColor;
    hintColor.share();
    auto label = field->addChild({});
    label->addAdaptedText(hint, {.font = o.fontId, .align = o.textAlign, .maxscale = o.textScale, .col1 = hintColor});
    label->killAction = [f = field.get()] { // the field's own one is free for callers
        if (f->keyboard) enable_camera_movement();
    };
    FieldLook look{{.font = o.fontId, .align = o.textAlign, .scale = o.textScale, .textfield = true},
                   !o.noCursor,
                   o.showDefaultDuringInput,
                   glow,
                   label,
                   hintColor};
    if (field->uiColor) look.text.col1 = *field->uiColor;
    field->addCustomDisplay(true, [f = field.get(), look]() mutable { look.draw(*f); });
    return field;
}
