#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "engine/text.h"

UIElementSize MVMenu::getTextSize(const UIElement& label) {
    double width = 0;
    for (const std::string& line : label.dispstr) width = std::max(width, shownWidth(line, label.textFont));
    return {width * label.textScale, double(label.dispstr.size()) * getFontMod(label.textFont) * 10 * label.textScale};
}

ElementRef MVMenu::spawnLabel(const ElementRef& parent, const Rect& rect, std::string_view text,
                              const AdaptedTextOptions& options) {
    const ElementRef label = addPart(parent, rect);
    label->addAdaptedText(text, options);
    return label;
}
ElementRef MVMenu::spawnTitle(const ElementRef& parent, const Rect& rect, std::string_view text, double maxscale,
                              int align) {
    return spawnLabel(parent, rect, text, {.font = FONTS::BIG, .align = align, .maxscale = headingScale(maxscale)});
}

void Marked::mark(const ElementRef& element, const Color& color) const {
    if (const ElementRef last = std::exchange(state->element, element)) last->bgColor = state->before;
    state->before = *element->bgColor;
    element->bgColor = color;
}

void MVMenu::showTextWithImage(const ElementRef& view, std::string_view text, int fontid, double imgScale,
                               const ImagePath& image, const MenuTextImageOptions& o) {
    const double size = std::min(imgScale, view->size.h);
    const Area room(view, size * 0.8, 0, size * 0.35, 0);
    const ElementRef label = addPart(view, room);
    label->addAdaptedText(text, {.x = size * (o.textLeft ? 0.7 : -0.7),
                                 .font = fontid,
                                 .maxscale = o.maxTextScale,
                                 .intensity = fontid == FONTS::BIG ? 0.5 : 1});
    Area beside = centred(room, size);
    beside.x += getTextSize(*label).w / (o.textLeft ? -2 : 2);
    const Tint white = UICOLORWHITE;
    addPart(view, beside,
            {.bgImage = image,
             .imageColor = o.imageColor   ? *o.imageColor
                           : o.useUiColor ? view->uiColor.value_or(white)
                                          : white});
}

void MVMenu::showTextExternal(const ElementRef& view, std::string_view text, bool useUiColor) {
    showTextWithImage(view, text, FONTS::MEDIUM, 26, "../textures/menu/general/buttons/external.tga",
                      {.useUiColor = useUiColor});
}
