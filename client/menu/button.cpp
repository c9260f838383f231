#include "client/menu/layout.h"
#include "engine/draw.h"
#include "engine/sound.h"

// What has a caption, or stands on a ground of its own colour, is raised: it would be a bare text otherwise.
static const ButtonColors& seenOn(const UIElement* ground, const ButtonColors& colors, bool hasCaption) {
    static const ButtonColors raised{
        MV_MENU_DEFAULT_LIGHTER_COLOR, {0.86, 0.36, 0.36, 1}, MV_MENU_DEFAULT_LIGHTEST_COLOR};
    if (hasCaption && colors.normal == MV_MENU_BUTTON.normal) return raised;
    while (ground && ground->bgColor->a < 0.5) ground = ground->parent.get();
    return ground && *ground->bgColor == colors.normal ? raised : colors;
}

ElementRef MVMenu::spawnButton(const ElementRef& parent, const Rect& rect, std::string_view text,
                               Callback<void()> action, const ButtonColors& wanted) {
    const ButtonColors& colors = seenOn(parent.get(), wanted, !text.empty());
    auto button = addPart(parent, rect,
                          {.bgColor = colors.normal,
                           .hoverColor = colors.hover,
                           .pressedColor = colors.pressed,
                           .shapeType = ROUNDED,
                           .rounded = 4,
                           .interactive = true});
    if (!text.empty()) button->addChild({.shift = {10, 3}})->addAdaptedText(text);
    button->addMouseUpHandler(std::move(action));
    return button;
}

ElementRef MVMenu::createImageButtons(const ElementRef& parent, const Rect& rect, const ButtonImages& images,
                                      const ButtonColors& colors, double round) {
    auto button = addPart(parent, rect,
                          {.bgColor = colors.normal,
                           .hoverColor = colors.hover,
                           .pressedColor = colors.pressed,
                           .shapeType = round > 0 ? ROUNDED : SQUARE,
                           .rounded = round,
                           .interactive = true,
                           .hoverSound = SoundId::SND_MENU_CLICK});
    const auto showIn = [&](int state, const ImagePath& image) {
        const auto picture = button->addChild({.bgImage = image});
        picture->addCustomDisplay(true, [p = picture.get(), state] {
            if (p->parent->hoverState != state) return;
            draw_quad(p->pos.x, p->pos.y, p->size.w, p->size.h, p->bgImage, Draw2DQuadMode::NORMAL, UICOLORWHITE);
        });
    };
    showIn(BTN_NONE, images.normal);
    showIn(BTN_HVR, images.hover.value_or(images.normal));
    showIn(BTN_DN, images.pressed.value_or(images.normal));
    return button;
}

ElementRef MVMenu::spawnCloseButton(const ElementRef& view, const Rect& rect,
                                    Callback<void(int, double, double)> close) {
    auto button = view->addChild({.pos = {rect.x, rect.y},
                                  .size = {rect.w, rect.h},
                                  .bgColor = MV_MENU_BUTTON.normal,
                                  .hoverColor = MV_MENU_BUTTON.hover,
                                  .pressedColor = MV_MENU_BUTTON.pressed,
                                  .interactive = true},
                                 true);
    button->addChild({.shift = {rect.w / 5, rect.h / 5}, .bgImage = MV_MENU_BUTTON_CROSSWHITE});
    button->addMouseUpHandler(std::move(close));
    return button;
}
