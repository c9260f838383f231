#include "client/base/helpers.h"
#include "client/community/community.h"
#include "client/data/texts.h"
#include "client/menu/layout.h"
#include "engine/clock.h"
#include "engine/draw.h"
#include "engine/hooks.h"
#include <numbers>

// Somebody on Discord wants to join the player's game. The engine starts the script for each request, whether or not
// the menu has ever been opened.

namespace {

constexpr const char* hookSet = "__mvDiscordRPCVisuals";
constexpr double questionWidth = 405, questionHeight = 110, edge = 5, fromBottom = 200;
constexpr Color background{0.06, 0.06, 0.07, 1};
constexpr ButtonColors acceptColors{{0.345, 0.396, 0.949, 1}, {0.45, 0.5, 1, 1}, {0.25, 0.3, 0.75, 1}},
    declineColors{{0.2, 0.2, 0.22, 1}, {0.75, 0.15, 0.15, 1}, {0.5, 0.08, 0.08, 1}};

int instancesOpen = 0;

Area seenOf(const ElementRef& popup) { return inColumns(popup, {edge, REST}).back(); } // beside the window's edge

// ---- Bubbles rise behind the texts

struct Bubble {
    double x, y, radius, shade;
};
double between(double least, double most) { return least + (most - least) * random_number(); }
Bubble newBubble() {
    return {between(between(15, 390), 390), between(between(15, 95), 95), between(2, 6), between(0.4, 0.9)};
}

void drawBubbles(const UIElement& popup, std::vector<Bubble>& bubbles) {
    constexpr size_t count = 30;
    constexpr double bottom = 70, top = 6;
    while (bubbles.size() < count) {
        bubbles.push_back(newBubble());
        bubbles.back().y = bottom;
    }
    for (Bubble& b : bubbles) {
        set_color(b.shade, b.shade, 1, 2 * std::max(b.y - 5.5, 0.) / questionHeight);
        draw_disk(popup.pos.x + b.x + b.radius / 2, popup.pos.y + b.y + b.radius / 2, 0, b.radius, 20, 1, 0, 360, 0);
        b.y -= 0.2 * UIElement::frames;
        b.x -= 0.08 * UIElement::frames;
    }
    std::erase_if(bubbles, [](const Bubble& b) { return b.y < top; });
}
void addBubbles(const ElementRef& popup) {
    std::vector<Bubble> bubbles(30);
    std::ranges::generate(bubbles, newBubble);
    addPart(popup, seenOf(popup))->addCustomDisplay(true, [popup = popup.get(), bubbles]() mutable {
        drawBubbles(*popup, bubbles);
    });
}

// ---- In from the window's left edge, and out again: a step a frame

double step() { return std::numbers::pi / 60 * UIElement::frames; }

void slideIn(const ElementRef& popup) {
    popup->addCustomDisplay(
        [popup = popup.get(), way = 0.]() mutable {
            if (popup->pos.x >= -edge) return;
            const double x = -questionWidth + questionWidth * std::sin(way += step());
            popup->moveTo(x < -edge && way < std::numbers::pi / 2 ? x : -edge);
        },
        true);
}
void quit(const ElementRef& popup, const std::vector<ElementRef>& buttons) {
    for (const ElementRef& button : buttons) button->deactivate(true);
    popup->addCustomDisplay(
        [popup, way = 0.]() mutable {
            const double x = -questionWidth * std::sin(way += step());
            if (way < std::numbers::pi / 2 && x > -questionWidth) return popup->moveTo(x);
            popup->kill();
            if (!--instancesOpen) remove_hooks(hookSet);
        },
        true);
}

void addAnswers(const ElementRef& popup, const Area& place, const std::string& user) {
    const auto buttons = std::make_shared<std::vector<ElementRef>>();
    const auto add = [&](const Area& button, std::string_view text, void (*answer)(std::string_view),
                         const ButtonColors& colors) {
        buttons->push_back(MVMenu::spawnButton(
            popup, button, text,
            [popup, buttons, answer, user] {
                quit(popup, *buttons);
                answer(user);
            },
            colors));
    };
    const auto [accept, decline] = inColumns(place, {REST, REST}, 10);
    add(accept, tr("DISCORDACCEPT"), discord_accept_join, acceptColors);
    add(decline, tr("DISCORDDECLINE"), discord_reject_join, declineColors);
}

void show(const std::string& name, const std::string& user) {
    ++instancesOpen;
    auto popup = UIElement::make({.globalid = DISCORD_GLOBALID,
                                  .pos = {-questionWidth, WIN_H - fromBottom},
                                  .size = {questionWidth, questionHeight},
                                  .bgColor = background,
                                  .shapeType = ROUNDED,
                                  .rounded = 5,
                                  .interactive = true});
    addBubbles(popup);
    const auto [question, answers] = inRows(Area(seenOf(popup), 10, 10), {REST, REST}, 10);
    const auto [logo, text] = inColumns(question, {question.h, REST}, 10);
    const auto [asker, wish] = inRows(text, {22, REST});
    addPart(popup, logo, {.bgImage = "../textures/menu/logos/discord.tga"});
    MVMenu::spawnLabel(popup, asker, name, {.font = FONTS::LMEDIUM, .align = LEFTMID});
    MVMenu::spawnLabel(popup, wish, tr("DISCORDWANTSTOJOIN"),
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7});
    addAnswers(popup, answers, user);
    slideIn(popup);
}
}

// ARG holds a name, the user's id and a picture that isn't shown.
void DiscordRPC::run() {
    const auto fields = explode(ARG, " ");
    std::vector<std::string> given;
    std::ranges::copy_if(fields, std::back_inserter(given), [](const std::string& field) { return !field.empty(); });
    if (given.size() < 3 || fields[0].empty()) return;
    loadToolkit();
    add_hook("draw2d", hookSet, [] { UIElement::drawVisuals(DISCORD_GLOBALID); });
    show(given[0], given[1]);
}
