#include "client/base/outside.h"
#include "client/community/internal.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "engine/downloads.h"
#include <set>

// Logos and heads are shown as they lie there, and again when the server has sent newer ones.

namespace {

std::set<int> LOGOCACHE; // whose logo was asked for in this run, and has come if there is one

std::string fileOf(int clanid) { return "/clans/" + num(clanid) + ".tga"; }
ImagePath logoOf(int clanid) { return {"../textures" + fileOf(clanid), Clans::DefaultLogo}; }

// Across the logo's bottom while it is on its way. Then it fades.
struct LoadingStrip {
    ElementRef element;
    Tint color;
    bool isOver = false;

    void draw() {
        if (!isOver) return;
        color->a -= 0.05 * UIElement::frames;
        element->bgColor->a = color->a / 2;
        if (color->a <= 0) element->kill();
    }
};
std::shared_ptr<LoadingStrip> addLoadingStrip(const ElementRef& logo) {
    constexpr double height = 30, opacity = 0.8;
    Tint color(1, 1, 1, opacity);
    auto element =
        addPart(logo, Area(logo).takeBottom(height), {.bgColor = {0, 0, 0, opacity / 2}, .uiColor = color.share()});
    MVMenu::displayLoadingMarkSmall(element, tr("CLANSUPDATINGLOGO"), FONTS::MEDIUM, 24);
    const auto strip = std::make_shared<LoadingStrip>(LoadingStrip{element, color});
    element->addCustomDisplay([strip] { strip->draw(); });
    return strip;
}

ImagePath headOf(const std::string& name) {
    PlayerInfo player;
    player.username = name;
    player.getItems(PLAYERINFO_CSCOPE_TEXTURES);
    return player.getHeadTexture();
}
}

ElementRef Clans::showClanLogo(const ElementRef& parent, const Rect& rect, int clanid) {
    auto logo = addPart(parent, rect, {.bgImage = logoOf(clanid)});
    loadClanLogo(clanid, logo);
    return logo;
}

void Clans::loadClanLogo(int clanid, const ElementRef& logo, bool reload) {
    if (LOGOCACHE.contains(clanid) && !reload) return;
    download_clan_logo(clanid);
    Downloader::await(
        fileOf(clanid),
        [strip = addLoadingStrip(logo), logo, clanid](bool hasCome) {
            strip->isOver = true;
            if (!Downloader::isOwed(fileOf(clanid))) LOGOCACHE.insert(clanid);
            if (hasCome) logo->updateImage(logoOf(clanid));
        },
        logo);
}

struct Clans::RosterHeads::State {
    std::vector<std::string> waiting = {}; // the next one is the last
    struct Shown {
        std::string player;
        std::weak_ptr<UIElement3D> head;
    };
    std::vector<Shown> shown = {};

    void renew(const std::string& player) {
        std::erase_if(shown, [](const Shown& s) { return s.head.expired() || s.head.lock()->destroyed; });
        for (const Shown& s : shown)
            if (s.player == player) s.head.lock()->updateImage(headOf(player));
    }
    static void fetchNext(const std::shared_ptr<State>& state, const ElementRef& owner) {
        if (state->waiting.empty()) return;
        const std::string player = std::move(state->waiting.back()), folder = "custom/" + lower(player);
        state->waiting.pop_back();
        download_head(player);
        const auto finish = [state, owner, player] {
            state->renew(player);
            fetchNext(state, owner);
        };
        Downloader::await(
            folder + "/item.dat", [=] { Downloader::await(folder + "/head.tga", finish, owner); }, owner);
    }
};

Clans::RosterHeads::RosterHeads(const ElementRef& owner, std::vector<std::string> players)
    : state(std::make_shared<State>()) {
    for (std::string& player : players) // the player's own one is there
        if (player != MV_MENU_PLAYER_INFO.username && !customFolder(player).empty() &&
            !in_array(player, state->waiting))
            state->waiting.push_back(std::move(player));
    std::ranges::reverse(state->waiting);
    State::fetchNext(state, owner);
}

ElementRef Clans::RosterHeads::showPlayerAvatar(const ElementRef& parent, double avatarWidth,
                                                const std::string& player) const {
    auto holder = parent->addChild({.size = {avatarWidth, avatarWidth}, .viewport = true});
    auto head = UIElement3D::makeViewport(holder, {.globalid = parent->globalid})
                    ->addChild({.pos = {0, 0, 10},
                                .size = {1, 1, 1},
                                .shapeType = SPHERE,
                                .bgColor = UICOLORWHITE,
                                .bgImage = headOf(player)});
    state->shown.push_back({player, head});
    return holder;
}
