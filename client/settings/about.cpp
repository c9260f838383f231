#include "client/data/player.h"
#include "client/home/home.h"
#include "client/settings/internal.h"
#include "client/ui/tween.h"
#include "engine/console.h"
#include <cmath>

// The credits. They rise over the whole menu, which comes back when they have passed or the player clicks.

namespace {

constexpr const char *logo = "../textures/menu/logos/morvanta_legacy.tga",
                     *title = "../textures/menu/logos/morvantagametitle_legacy.tga",
                     *portraits = "../textures/menu/about/";
constexpr const char* team[] = {"Oda", "Timo"};
constexpr double fadeTime = 0.5; // seconds

struct Roll {
    ElementRef roll;
    Area rest = roll; // it grows with what is added
    ElementRef add(double height, double gap = 0) { return addPart(roll, rest.takeTop(height, gap)); }
    void write(std::string_view text, double height, double gap, const AdaptedTextOptions& options = {}) {
        add(height, gap)->addAdaptedText(text, options);
    }
    void addPicture(const char* picture, double width, double height, double gap = 0) {
        addPart(roll, centred(rest.takeTop(height, gap), width, height), {.bgImage = picture});
    }
};

void addTeam(Roll& roll) {
    const double width = roll.roll->size.w, count = std::size(team), side = std::min(256., width / count);
    auto row = roll.add(side, 60);
    const std::vector<Area> places = inColumns(centred(row, count * side, side), std::size(team));
    for (size_t i = 0; i < std::size(team); ++i) {
        auto portrait = addPart(row, places[i], {.bgImage = portraits + std::string(team[i]) + ".tga"});
        portrait->addAdaptedText(team[i], {.font = FONTS::BIG,
                                           .align = CENTERBOT,
                                           .maxscale = 0.7,
                                           .shadow = 4,
                                           .col1 = UICOLORWHITE,
                                           .col2 = UICOLORBLACK});
    }
}

void addMusician(Roll& roll) {
    auto box = roll.add(60, 40)->addChild({.bgColor = UICOLORWHITE, .shapeType = ROUNDED, .rounded = 15});
    const auto [name, merit] = inRows(box, {35, 25});
    MVMenu::spawnLabel(box, name, "Mira", {.font = FONTS::BIG});
    MVMenu::spawnLabel(box, merit, "for the music that plays while you fall");
}

// Gives the last line.
ElementRef fill(Roll& roll) {
    const double large = MVMenu::headingScale(1);
    const AdaptedTextOptions heading{.font = FONTS::BIG, .maxscale = large, .intensity = 0.2},
        big{.font = FONTS::BIG, .maxscale = large};
    roll.addPicture(logo, 256, 256, -40); // the title begins within it
    roll.addPicture(title, 400, 100);
    roll.write("A game by Studio Fallobst", 50, 50,
               {.font = FONTS::BIG, .maxscale = 0.65 * large, .shadow = 2, .col1 = UICOLORWHITE, .col2 = UICOLORBLACK});
    roll.write("The team", 40, 0, heading);
    addTeam(roll);
    roll.write("Special thanks to", 40, 20, heading);
    addMusician(roll);
    roll.write("The game's staff", 35, 0, big);
    roll.write("for looking after it through all these years", 25, 40);
    const std::string& player = MV_MENU_PLAYER_INFO.username;
    roll.write(player.empty() ? "All the players" : "And you, " + player, 35, 0, big);
    auto last = roll.add(25);
    last->addAdaptedText("Thank you for playing!");
    return last;
}

void fadeOut(const ElementRef& screen) {
    screen->addCustomDisplay([s = screen.get(), start = UIElement::clock] {
        s->bgColor->a = UITween::SineTween(1, 0, (UIElement::clock - start) / fadeTime);
        if (s->bgColor->a <= 0) s->kill();
    });
}
}

void Settings::showAbout() {
    usage_event("settingsabout");
    MVMenu::UserBar->hide();
    auto screen = MVMenu::MenuMain->addChild({.size = {WIN_W, WIN_H},
                                              .window = true,
                                              .bgColor = UICOLORWHITE,
                                              .uiColor = UICOLORBLACK,
                                              .interactive = true});
    screen->killAction = [] {
        if (MVMenu::isAlive(MVMenu::UserBar)) MVMenu::UserBar->show();
    };
    screen->addMouseUpHandler([screen] { screen->kill(); });

    Roll roll{screen->addChild({.pos = {WIN_W / 5, WIN_H}, .size = {WIN_W * 3 / 5, 1}})};
    const ElementRef last = fill(roll);
    const double step = std::max(std::floor(WIN_H / 700), 1.);
    roll.roll->addCustomDisplay(true, [r = roll.roll.get(), step] { r->moveTo({}, -step * UIElement::frames, true); });
    auto marker = last->addChild({});
    marker->addCustomDisplay([m = marker.get(), screen] {
        if (m->pos.y + m->size.h > 0) return;
        m->kill();
        fadeOut(screen);
    });
}
