#include "client/base/guard.h"
#include "client/store/internal.h"
#include "engine/draw.h"
#include "engine/platform.h"

// The effects that an owned item carries.

using namespace StoreInternal;

namespace {

constexpr double capsulePadding = 10, capsuleGap = 5;

Color colorOf(int id) {
    Color color = UICOLORBLACK;
    if (id < 0) return color; // of an offer, which hides it
    guarded([&] {
        const ColorInfo info = get_color_info(id);
        color = {info.r, info.g, info.b, 1};
    });
    return color;
}

// As wide as its text, or of a given width. The latter takes taps.
ElementRef addCapsule(const ElementRef& view, Point pos, double height, const Color& color, const std::string& text,
                      double width = 0) {
    auto capsule = view->addChild({.pos = pos,
                                   .size = {300, height},
                                   .bgColor = color,
                                   .shapeType = ROUNDED,
                                   .rounded = height / 2,
                                   .uiColor = get_color_contrast_ratio(color) > 0.5 ? UICOLORBLACK : UICOLORWHITE,
                                   .interactive = width > 0 && is_mobile()});
    auto label = capsule->addChild({});
    label->addAdaptedText(text, {.font = FONTS::LMEDIUM, .maxscale = 0.6});
    label->size.w = capsule->size.w = width > 0 ? width : MVMenu::getTextSize(*label).w + 2 * capsulePadding;
    return capsule;
}
}

int StoreInternal::GetItemEffectColorid(const InventoryItem& item, const StoreItemEffect& effect) {
    if (!effect.use_colorid) return effect.colorid;
    return effect.id == 2 ? item.glow_colorid : effect.id == 8 ? item.voronoi_colorid : item.shift_colorid;
}
std::string StoreInternal::effectName(const InventoryItem& item, const StoreItemEffect& effect) {
    if (!effect.use_colorid) return std::string(effect.name);
    if (GetItemEffectColorid(item, effect) < 0)
        return std::string(effect.name.substr(1)); // of an offer, which hides it
    std::string color = "???";
    guarded([&] { color = get_color_info(GetItemEffectColorid(item, effect)).game_name; });
    if (!color.empty() && color[0] >= 'a' && color[0] <= 'z') color[0] -= 'a' - 'A';
    return color.append(effect.name);
}

void Store::showItemEffectCapsules(const InventoryItem& item, const ElementRef& view, double height,
                                   std::optional<Point> extraDataShift) {
    if (item.effectid <= 0 || getItemInfo(item.itemid).catid == StoreCategory::ItemEffects) return;
    const Point start = extraDataShift.value_or(Point(0, (view->size.h - height) / 2));
    double x = start.x;
    std::vector<std::string> folded;
    for (const StoreItemEffect& effect : ItemEffects) {
        if (!(item.effectid & effect.id)) continue;
        const std::string name = effectName(item, effect);
        auto capsule = addCapsule(view, {x, start.y}, height, colorOf(GetItemEffectColorid(item, effect)), name);
        if (const double end = x + capsule->size.w + capsuleGap; end + 2 * height + start.x > view->size.w) {
            folded.push_back(name);
            capsule->kill();
        } else
            x = end;
    }
    if (folded.empty()) return;
    auto rest = addCapsule(view, {x, start.y}, height, UICOLORWHITE, "+" + num(folded.size()), 2 * height);
    MVMenu::displayPopup(rest, table::implode(folded, "\n"), {.side = POPUP_RIGHT, .forceManualPosCheck = true});
}
