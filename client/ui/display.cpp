#include "client/ui/element.h"
#include "client/ui/registry.h"
#include "client/ui/tween.h"
#include "engine/console.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include "engine/platform.h"
#include <algorithm>

void setColor(const Color& c) { setColor(c, c.a); }
void setColor(const Color& c, double alpha) { set_color(c.r, c.g, c.b, alpha); }

namespace {

void drawQuarter(double x, double y, double radius, int slices, double start) {
    draw_disk(x, y, 0, radius, slices, 1, start, 90, 0);
}

// On phones the straight pieces overlap their neighbours, so that no seam shows between them. Where something shines
// through, the overlap itself would be one.
double overlap(const Color& color) {
    static const double units = is_mobile() ? 0.2 : 0;
    return color.a < 1 ? 0 : units;
}
}

void UIElement::setRounded(TopBottom radius) {
    const double most = std::min(size.w, size.h);
    if (radius.top + radius.bottom > most) radius = {std::min(radius.top, most / 2), std::min(radius.bottom, most / 2)};
    roundedInternal = radius;
    rounded = std::max(radius.top, radius.bottom);
    diskSlices = is_mobile() ? 0 : int(std::min(5 * rounded, 50.));
}

std::optional<Tint> UIElement::getButtonColor() const {
    if (hoverState == BTN_DN) return pressedColor;
    return hoverState == BTN_HVR ? animateColor : bgColor;
}
Tint UIElement::getImageColor() const { return currentImageColor(); }

const Tint& UIElement::currentImageColor() const {
    if (!interactive) return imageColor;
    if (!isactive) return imageInactiveColor ? *imageInactiveColor : imageColor;
    if (hoverState == BTN_DN && imagePressedColor) return *imagePressedColor;
    return hoverState == BTN_NONE ? imageColor : imageAnimateColor;
}

void UIElement::animate() {
    *animateColor = *bgColor;
    *imageAnimateColor = *imageColor;
    if (hoverState == BTN_NONE) return;
    const double ratio = lightUIMode ? 1 : (clock - hoverClock) / animationDuration;
    if (hoverColor) UITween::fade(*animateColor, *bgColor, **hoverColor, ratio);
    if (imageHoverColor) UITween::fade(*imageAnimateColor, *imageColor, **imageHoverColor, ratio);
    if ((hoverState == BTN_HVR || hoverState == BTN_DN) && (hoverColor || imageHoverColor)) set_mouse_cursor(1);
}

void UIElement::drawInnerShadow() const {
    const double x = pos.x, y = pos.y, w = size.w, h = size.h;
    if (shapeType != ROUNDED) {
        setColor(*shadowColor.top);
        draw_quad(x, y, w, h / 2);
        setColor(*shadowColor.bottom);
        draw_quad(x, y + h / 2, w, h / 2);
        return;
    }
    const double r1 = roundedInternal.top, r2 = roundedInternal.bottom;
    double o = overlap(*shadowColor.top);
    setColor(*shadowColor.top);
    drawQuarter(x + r1, y + r1, r1, diskSlices, -180);
    drawQuarter(x + w - r1, y + r1, r1, diskSlices, 90);
    draw_quad(x + r1 - o, y, w - 2 * r1 + 2 * o, r1);
    draw_quad(x, y + r1 - o, w, h / 2 - r1 + o);
    o = overlap(*shadowColor.bottom);
    setColor(*shadowColor.bottom);
    drawQuarter(x + r2, y + h - r2, r2, diskSlices, -90);
    drawQuarter(x + w - r2, y + h - r2, r2, diskSlices, 0);
    draw_quad(x + r2 - o, y + h - r2, w - 2 * r2 + 2 * o, r2);
    draw_quad(x, y + h / 2, w, h / 2 - r2 + o);
}

void UIElement::drawBody() const {
    const double x = pos.x, y = pos.y + innerShadow.top, w = size.w, h = size.h - innerShadow.top - innerShadow.bottom;
    if (shapeType != ROUNDED) {
        draw_quad(x, y, w, h);
        return;
    }
    const double r1 = roundedInternal.top, r2 = roundedInternal.bottom, o = overlap(*currentColor());
    drawQuarter(x + r1, y + r1, r1, diskSlices, -180);
    drawQuarter(x + r2, y + h - r2, r2, diskSlices, -90);
    drawQuarter(x + w - r1, y + r1, r1, diskSlices, 90);
    drawQuarter(x + w - r2, y + h - r2, r2, diskSlices, 0);
    draw_quad(x + r1 - o, y, w - 2 * r1 + 2 * o, r1);
    draw_quad(x, y + r1 - o, w, h - r1 - r2 + 2 * o);
    draw_quad(x + r2 - o, y + h - r2, w - 2 * r2 + 2 * o, r2 + o);
}

const Tint& UIElement::currentColor() const {
    if (!interactive) return bgColor;
    if (isactive && hoverState != BTN_DN) return animateColor;
    if (!isactive && inactiveColor) return *inactiveColor;
    return hoverState == BTN_DN && pressedColor ? *pressedColor : bgColor;
}

void UIElement::drawLook() const {
    if (innerShadow.top > 0 || innerShadow.bottom > 0) drawInnerShadow();
    setColor(*currentColor());
    drawBody();
    if (bgImage < 0) return;
    const Color& tint = *currentImageColor();
    if (tint.a > 0)
        draw_quad(pos.x, pos.y, size.w, size.h, bgImage, drawMode, tint, {atlas.w, atlas.h, atlas.x, atlas.y});
}

void UIElement::display() {
    if (customDisplayBefore) customDisplayBefore(false);
    if (destroyed) return;
    if (interactive) animate();
    if (!customDisplayOnly && (bgColor->a > 0 || bgImage >= 0 || interactive)) drawLook();
    if (customDisplay) customDisplay(false);
}

double shadeOf(const UIElement& window) {
    return window.size.w >= WIN_W && window.size.h >= WIN_H ? window.bgColor->a : 0;
}

void UIElement::drawVisuals(int globalid) {
    static long visits = 0;
    const auto layer = UIVisualManager.find(globalid);
    if (layer == UIVisualManager.end()) return;
    constexpr long aMoment = 100; // a few frames' visits
    const long visit = ++visits, before = std::exchange(UILayersDrawn[globalid], visit);
    if (!before || visit - before > aMoment) ++UIArrivals; // it has a place among the others again
    static std::map<int, long> ordered;
    putInOrder(layer->second, ordered[globalid], isDrawnBefore);
    layer->second.walk([&](UIElement& e) { e.refreshPos(visit); });
    layer->second.walkWithAdded([&](UIElement& e) {
        if (std::exchange(e.drawn, visit) == visit) return; // it was raised since
        e.refreshPos(visit);
        const bool isShade = e.isWindow && shadeOf(e) > 0;
        if (e.isWindow && !isShade) begin_level();
        e.display();
        if (isShade) begin_level();
    });
}
