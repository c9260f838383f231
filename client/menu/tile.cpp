#include "client/base/files.h"
#include "client/data/downloader.h"
#include "client/menu/layout.h"
#include "client/menu/menu.h"
#include "client/ui/image.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/sound.h"

namespace {

constexpr double margin = 10;

// The colour that the tile has now, for all that stands on it.
Tint followColor(const ElementRef& tile) {
    Tint color = *tile->bgColor;
    color.share();
    inEachFrame(tile, [tile = tile.get(), color]() mutable {
        const auto now = tile->getButtonColor();
        *color = now ? **now : *tile->bgColor;
    });
    return color;
}

// Shows the fallback until the picture is there, and a loading mark on it for as long as it is on its way.
void awaitPicture(const ElementRef& picture, const ImagePath& image) {
    if (image.fallback.empty()) return;
    const std::string path = "../" + pathBelowRoot(image.path);
    const auto isComing = [path] {
        return MVMenu::isPictureAwaited(path.substr(path.rfind('/') + 1)) || Files::Open(path).isDownloading();
    };
    if (isComing()) {
        const UILoadingMark mark = MVMenu::displayLoadingMark(picture, {}, picture->size.h / 5);
        mark.view->addCustomDisplay(
            [=] {
                if (isComing()) return;
                picture->updateImage(image);
                mark.kill();
            },
            true);
    }
    if (!picture->bgImageDefault) return;
    // The server may have it later.
    inEachFrame(picture, [p = picture.get(), image, path, seen = Downloader::finished]() mutable {
        if (!p->bgImageDefault || std::exchange(seen, Downloader::finished) == Downloader::finished) return;
        if (Files::Exists(path)) p->updateImage(image);
    });
}

struct TileLayout {
    UIElementSize picture;
    bool isSecond; // the other picture
    double titleHeight, subtitleHeight;
};
TileLayout measure(const UIElementSize& tile, const MenuSectionButton& data) {
    const bool hasTitle = !data.title.empty(), hasSubtitle = !data.subtitle.empty();
    const double title = hasTitle ? std::min(WIN_H / 15, tile.h / (hasSubtitle ? 5 : 3)) : 0,
                 subtitle = hasSubtitle ? std::min(WIN_H / 15, tile.h / 6) : 0;
    const UIElementSize first = MVMenu::getImageDimensions(tile.w, tile.h, data.ratio);
    if (data.image.path.empty()) return {first, false, hasTitle ? tile.h / 2 : 0, hasSubtitle ? tile.h / 3 : 0};
    if (!data.ratio2 || first.h <= tile.h - 2 * margin - title - subtitle) return {first, false, title, subtitle};
    return {MVMenu::getImageDimensions(tile.w, tile.h - title - subtitle, data.ratio2), true, title, subtitle};
}

void addTexts(const ElementRef& band, const MenuSectionButton& data, const TileLayout& layout) {
    const auto [above, below] = inRows(band, {layout.titleHeight, layout.subtitleHeight});
    double subtitleScale = 1;
    if (!data.title.empty()) {
        const auto title = MVMenu::spawnTitle(band, above, data.title, 1, data.subtitle.empty() ? LEFT : LEFTBOT);
        subtitleScale = std::min(1., title->textScale * 1.5); // stays the smaller one in small windows
    }
    if (!data.subtitle.empty())
        MVMenu::spawnLabel(band, below, data.subtitle,
                           {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = subtitleScale});
}

void lock(const ElementRef& tile, const ElementRef& picture, std::string_view message) {
    tile->deactivate(true);
    auto veil = picture->addChild({.bgColor = MV_MENU_DEFAULT_INACTIVE_COLOR_TRANS});
    auto box = addPart(veil, Area(veil, margin, margin).takeBottom(std::min(40., veil->size.h / 3)),
                       {.bgColor = {0, 0, 0, 0.7}, .shapeType = ROUNDED, .rounded = 4});
    box->addChild({.shift = {margin, 2}})->addAdaptedText(message, {.font = FONTS::LMEDIUM});
}
}

UIElementSize MVMenu::getImageDimensions(double width, double height, double ratio) {
    const double w = std::min(width - 2 * margin, (height - 2 * margin) / ratio);
    return {w, w * ratio};
}

ElementRef MVMenu::spawnTile(const ElementRef& parent, const Rect& rect) {
    return addPart(parent, rect,
                   {.bgColor = MV_MENU_DEFAULT_BG_COLOR,
                    .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                    .pressedColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                    .interactive = true});
}

HomeButton MVMenu::showHomeButton(const ElementRef& tile, const MenuSectionButton& data, const TileOptions& o) {
    const TileLayout layout = measure(tile->size, data);
    const UIElementSize& size = layout.picture;
    const ImagePath& image = layout.isSecond ? data.image2 : data.image;
    const bool hasText = layout.titleHeight + layout.subtitleHeight > 0;
    tile->hoverSound = SoundId::SND_MENU_CLICK;
    HomeButton parts{.color = followColor(tile)};

    // The smudge lies under the text, or under the picture where there is none.
    const auto addSmudge = [&] {
        if (o.smudge) addBottomBloodSmudge(tile, *o.smudge)->imageColor = parts.color;
    };
    if (!hasText) addSmudge();
    parts.image = addPart(tile, centred(Area(tile, 0, margin).takeTop(size.h), size.w, size.h),
                          {.bgImage = image, .disableUnload = data.disableUnload});
    awaitPicture(parts.image, image);
    if (hasText) addSmudge();

    const auto [above, band] = inRows({tile, margin, 0}, {REST, layout.titleHeight + layout.subtitleHeight});
    const auto [seen, covered] = inRows(parts.image, {std::clamp(above.h - margin, 0., size.h), REST});
    if (covered.h > 0) addPart(parts.image, covered, {.bgColor = parts.color});
    parts.imageBoundary = addPart(parts.image, seen);
    parts.button = addPart(tile, band);
    addTexts(parts.button, data, layout);

    tile->addMouseUpHandler([quit = data.quit, action = data.action] {
        if (quit) close_menu();
        action();
    });
    const std::string& lockedMessage = o.lockedMessage.empty() ? data.lockedMessage : o.lockedMessage;
    if (data.locked && !lockedMessage.empty()) lock(tile, parts.imageBoundary, lockedMessage);
    addOuterRounding(parts.imageBoundary, parts.color);
    return parts;
}

void MVMenu::showSection(const std::vector<MenuSectionButton>& tiles, std::optional<double> shift,
                         std::string_view lockedMessage) {
    if (!isAlive(CurrentSection)) CreateCurrentSectionView();
    if (!isAlive(CurrentSection)) return;
    const UIElementSize section = CurrentSection->size;
    Area rest(CurrentSection), column;
    rest.takeLeft(shift ? *shift + 15 : 5);
    for (size_t i = 0; i < tiles.size(); ++i) {
        const MenuSectionButton& data = tiles[i];
        if (column.h <= 0) column = rest.takeLeft(section.w * data.size - 10, 10);
        const Area place = column.takeTop(data.vsize ? section.h * *data.vsize - 5 : section.h, 10);
        const bool endsColumn = column.h <= 0;
        showHomeButton(spawnTile(CurrentSection, place), data,
                       {.smudge = endsColumn ? std::optional(int(i) + 1) : std::nullopt,
                        .lockedMessage = std::string(lockedMessage)});
    }
}
