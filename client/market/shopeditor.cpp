#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/market/internal.h"
#include "engine/files.h"
#include "engine/network.h"

// The player's own shop: its title, its description and, if it is a premium one, its picture.

namespace {

struct ShopTexts {
    Shared<std::string> title, description;
    std::string picture = {}; // a new one, by its path
};
using ShopTextsRef = std::shared_ptr<ShopTexts>;

// The fields of what is sent stand with this between them.
constexpr std::string_view separator = "{^:}";
std::string withoutSeparator(std::string text) {
    while (text.find(separator) != text.npos) text = replaced(std::move(text), separator, "");
    return text;
}

void choosePicture(const ElementRef& button, const ShopTextsRef& texts) {
    const auto say = [button, texts] {
        button->kill(true);
        const std::string& picture = texts->picture;
        button->addChild({.shift = {10, 3}})
            ->addAdaptedText(picture.empty() ? tr("MARKETCHOOSENEWSHOPIMAGE")
                                             : tr("GENERALSELECTEDFILE") + ": " + picture,
                             {.maxscale = 0.8});
    };
    say();
    listen(button, "filebrowser_select", [say, texts](const std::string& file) {
        texts->picture = file;
        say();
        return 1;
    });
    button->addMouseUpHandler([button = button.get()] {
        if (!open_file_browser({"Image Files", "jpg;jpeg;png;tga;gif;bmp", "All Files", "*"})) return;
        button->kill(true);
        MVMenu::displayLoadingMarkSmall(button->shared_from_this(), {});
    });
}

// ---- Saving

// The 3 of "GATEWAY 0; 1 3"; without one the status itself.
std::string errorCode(const std::string& reply) {
    const std::string text = GatewayAnswer(reply).text;
    return text.empty() ? std::string(valuesOf(trimmed(reply)).back()) : text;
}

// `saved` tells what became of the texts.
void upload(const std::string& picture, const std::string& saved, const Callback<void()>& update) {
    const auto read = [](const std::string& reply) {
        auto outcome = gatewayOutcome(tr("MARKETSHOPIMAGEUPDATED"), "")(reply);
        if (outcome && !outcome->isDone)
            outcome->text = tr("MARKETSHOPIMAGEUPDATEERROR") + " (" + errorCode(reply) + ")";
        return outcome;
    };
    const auto tell = [saved](const ActionOutcome& outcome) { MVMenu::showStatusMessage(saved + "\n" + outcome.text); };
    Request::act({.call = [picture] { upload_texture_image("marketplace_shop_promo", picture); },
                  .name = "marketplace_saveshopimage",
                  .cover = MV_MENU_MAIN_ISOPEN ? Market::spawnWaiter() : nullptr,
                  .changes = update,
                  .outcome = read,
                  .done = tell,
                  .failed = tell});
}

void save(const ShopTextsRef& texts, const Callback<void()>& update) {
    const auto tell = [](const MarketGatewayReply& reply) { return reply.outcome() + reply.notes(); };
    Market::confirmWaiterModal(
        {.action = MARKET_SAVESHOP,
         .message = tr("MARKETMODIFYSHOPCONFIRM"),
         .data = withoutSeparator(*texts->title) + std::string(separator) + withoutSeparator(*texts->description),
         .answered =
             [picture = texts->picture, update, tell](const MarketGatewayReply& reply) {
                 picture.empty() ? update() : upload(picture, tell(reply), update);
             },
         .text = tell});
}
}

void Market::showModifyUserShop(const MarketShopData& shop, Callback<void()> saved) {
    const bool isPremium = shop.tier >= TIER_PREMIUM;
    const ElementRef view = openModal({WIN_W * 3 / 7, isPremium ? 480. : 400.}, true).view;
    const auto [heading, titleName, title, aboutName, about, below] =
        inRows({view, gap, gap}, {45, 24, 36, 24, REST, isPremium ? 100. : 50.});
    const auto texts = std::make_shared<ShopTexts>(
        ShopTexts{shop.title, replaced(replaced(shop.description, "\\n", "\n"), "\r\n", "\n")});
    const auto addField = [&](const Rect& label, const Area& field, std::string_view name,
                              const Shared<std::string>& text, bool isLong) {
        MVMenu::spawnLabel(view, label, name, {.font = FONTS::LMEDIUM, .align = LEFTBOT, .maxscale = 0.7});
        MVMenu::spawnTextField2(view, field, text, name,
                                {.textAlign = isLong ? LEFT : LEFTMID,
                                 .textScale = 0.7,
                                 .allowMultiline = isLong,
                                 .maxLength = isLong ? 512 : 32,
                                 .inputType = KEYBOARD_INPUT::DEFAULT});
    };
    MVMenu::spawnTitle(view, heading, tr("MARKETMODIFYINGSHOPINFO"));
    addField(titleName, title, tr("MARKETSHOPTITLE"), texts->title, false);
    addField(aboutName, about, tr("MARKETSHOPDESC"), texts->description, true);
    if (isPremium) choosePicture(MVMenu::spawnButton(view, Area(below, 0, gap).takeTop(40), {}, {}), texts);
    spawnButtons(view,
                 {{tr("BUTTONCANCEL"), clearModal}, {tr("BUTTONSUBMIT"), [texts, saved] { save(texts, saved); }}});
}
