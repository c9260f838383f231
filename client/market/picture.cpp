#include "client/base/outside.h"
#include "client/data/downloader.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "engine/network.h"
#include <set>

// The pictures of premium shops, twice as wide as high.

namespace {

constexpr const char* placeholder = "../textures/store/inventory/noise.tga";
constexpr double pictureWidth = 1024, pictureHeight = pictureWidth / 2;

std::string fileOf(std::string_view player) { return "store/market/" + std::string(player) + ".tga"; }

std::set<std::string> outdated; // whose pictures, by their names in lower case

void refreshShopImage(const ElementRef& image, const std::string& player) {
    const std::string name = lower(player);
    const auto await = [image, name] {
        const auto show = [image, name] { // it may have come for a page that has gone since
            if (!Downloader::isOwed(fileOf(name))) outdated.erase(name);
            image->updateImage(Market::shopImage(name));
        };
        Downloader::await(fileOf(name), show, image);
    };
    Request::send({.call = [player] { download_server_file("marketplace" + param("user", player) + "&shop_image", 0); },
                   .name = "marketplace_shopimage",
                   .owner = image,
                   .success = await,
                   .refused = [name] { outdated.erase(name); },
                   .failure = [] {}});
}
}

void Market::outdateShopImage(std::string_view player) { outdated.insert(lower(player)); }

ImagePath Market::shopImage(std::string_view player) {
    if (!isPathName(player)) return placeholder;
    return {"../textures/" + fileOf(player), placeholder};
}

// Of a lower place the middle is seen.
ElementRef Market::spawnShopImage(const ElementRef& parent, const Rect& rect, std::string_view player) {
    const double seen = std::min(pictureWidth * rect.h / rect.w, pictureHeight);
    return addPart(parent, rect,
                   {.bgImage = shopImage(player),
                    .imageAtlas = true,
                    .atlas = {0, (pictureHeight - seen) / 2, pictureWidth, seen}});
}

void Market::showShopPicture(const ElementRef& panel, const Rect& rect, std::string_view owner,
                             const MarketShopData& shop) {
    constexpr double gap = 10;
    auto picture = spawnShopImage(panel, rect, lower(owner));
    if (outdated.contains(lower(owner))) refreshShopImage(picture, std::string(owner));
    MVMenu::addOuterRounding(picture, panel->bgColor, {gap});
    if (shop.description.empty()) return;
    auto box = addPart(picture, {picture, gap, gap},
                       {.bgColor = {0, 0, 0, 0.75}, .shapeType = ROUNDED, .rounded = 5, .uiColor = UICOLORWHITE});
    auto text = box->addChild({.shift = {gap, gap}});
    text->addAdaptedText(shop.description,
                         {.font = FONTS::LMEDIUM, .align = RIGHTBOT, .maxscale = 0.7, .minscale = 0.6});
    const UIElementSize written = MVMenu::getTextSize(*text);
    text->size = {std::min(text->size.w, written.w),
                  std::min(text->size.h, written.h + 1)}; // the last line needs more room
    box->size = {text->size.w + 2 * gap, text->size.h + 2 * gap};
    box->moveTo(-box->size.w - gap, -box->size.h - gap);
}
