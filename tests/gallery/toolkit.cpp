// Draws one of each thing that the toolkit has, to be looked at closely:
//
//     cmake --build build/check --target gallery
//
// leaves build/check/gallery.png, and gallery-double.png at twice the interface's size.
#include "client/ui/toolkit.h"
#include "client/ui/registry.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/picture/picture.h"
#include "standin/window.h"
#include <unistd.h>

namespace {

constexpr Color PAPER{0.82, 0.8, 0.76, 1}, INK{0.1, 0.1, 0.12, 1}, RED{0.67, 0.11, 0.11, 1}, DARK{0.3, 0.05, 0.05, 1},
    PALE{1, 1, 1, 0.5};
ElementRef page;

ElementRef box(const Rect& at, UIElementOptions look = {}) {
    look.pos = {at.x, at.y};
    look.size = {at.w, at.h};
    return page->addChild(std::move(look));
}
void write(const Rect& at, std::string_view text, AdaptedTextOptions options = {}) {
    box(at, {.bgColor = PALE})->addAdaptedText(text, options);
}
void caption(double x, double y, std::string_view text) {
    box({x, y, 400, 15})->addAdaptedText(text, {.font = FONTS::SMALL, .align = LEFTMID});
}

// A sheet of four cells, each with a frame, so that one sees what is cut and what shines through from beside it.
std::string sheet() {
    constexpr int side = 64, cell = side / 2;
    std::string tga{0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, side, 0, side, 0, 32, 0x28};
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const bool isFrame = x % cell == 0 || y % cell == 0 || x % cell == cell - 1 || y % cell == cell - 1;
            const char on = char(isFrame ? 255 : 200), off = isFrame ? char(255) : char(40);
            tga += {x < cell ? on : off, y < cell ? on : off, (x < cell) == (y < cell) ? off : on, char(255)};
        }
    return tga;
}

void showBoxes(double x, double y) {
    caption(x, y, "square, rounded, at the top, at the bottom, a disk, a veil, between pixels");
    const Rect at{x, y + 20, 60, 40};
    auto next = [&, n = 0]() mutable { return Rect{at.x + 70 * n++, at.y, at.w, at.h}; };
    box(next(), {.bgColor = RED});
    box(next(), {.bgColor = RED, .shapeType = ROUNDED, .rounded = 10});
    box(next(), {.bgColor = RED, .shapeType = ROUNDED, .rounded = {12, 0}});
    box(next(), {.bgColor = RED, .shapeType = ROUNDED, .rounded = {0, 4}});
    box({next().x, at.y, 40, 40}, {.bgColor = RED, .shapeType = ROUNDED, .rounded = 100});
    box(next(), {.bgColor = {0, 0, 0, 0.3}, .shapeType = ROUNDED, .rounded = 10});
    box({next().x + 0.3, at.y + 0.6, 59.5, 39.7}, {.bgColor = {0, 0, 0, 0.3}, .shapeType = ROUNDED, .rounded = 7.3});
    box(next(), {.bgColor = RED, .innerShadow = {3, 5}, .shadowColor = {{INK, UICOLORWHITE}}});
    box(next(), {.bgColor = RED,
                 .shapeType = ROUNDED,
                 .rounded = 10,
                 .innerShadow = {0, 5},
                 .shadowColor = TopBottomTint(DARK)});
    box(next(), {.bgColor = RED,
                 .shapeType = ROUNDED,
                 .rounded = {15, 5},
                 .innerShadow = 4,
                 .shadowColor = {{UICOLORWHITE, INK}}});
}

void showImages(double x, double y) {
    caption(x, y, "gradients, a picture, its pattern, a cell, tinted, missing");
    const std::string picture = "../textures/gallery.tga";
    const Gradient redToWhite{RED, UICOLORWHITE};
    auto next = [&, n = 0]() mutable { return Rect{x + 70 * n++, y + 20, 60, 60}; };
    box(next(), {.bgGradient = redToWhite});
    box(next(), {.bgGradient = redToWhite, .bgGradientMode = BODYPARTS::L_THIGH});
    box(next(), {.bgImage = picture});
    box(next(), {.bgImage = picture, .imagePatterned = true, .atlas = {.w = 24, .h = 24}});
    box(next(), {.bgImage = picture, .imageAtlas = true, .atlas = {32, 0, 32, 32}});
    box(next(), {.bgImage = picture, .imageColor = {1, 1, 1, 0.4}});
    box(next(), {.bgImage = "../textures/none.tga"});
}

// What holds the buttons in their states, which the pointer would change.
std::vector<std::pair<ElementRef, int>> buttons;

void showButtons(double x, double y) {
    caption(x, y, "a button: at rest, hovered, in focus, pressed, disabled");
    constexpr int disabled = -1;
    for (const int state : {int(BTN_NONE), int(BTN_HVR), int(BTN_FOCUS), int(BTN_DN), disabled}) {
        auto button = box({x, y + 20, 100, 30}, {.bgColor = RED,
                                                 .hoverColor = DARK,
                                                 .pressedColor = UICOLORWHITE,
                                                 .inactiveColor = Color{0.6, 0.6, 0.6, 1},
                                                 .shapeType = ROUNDED,
                                                 .rounded = 4,
                                                 .uiColor = UICOLORWHITE,
                                                 .interactive = true});
        button->addCustomDisplay([b = button.get()] {
            b->uiText("Continue", {.scale = 0.8, .col1 = b->hoverState == BTN_DN ? RED : UICOLORWHITE});
        });
        state == disabled ? button->deactivate() : buttons.push_back({button, state});
        x += 110;
    }
}

void showAlignments(double x, double y) {
    caption(x, y, "nine alignments");
    const int aligned[] = {LEFT, CENTER, RIGHT, LEFTMID, CENTERMID, RIGHTMID, LEFTBOT, CENTERBOT, RIGHTBOT};
    for (int i = 0; i < 9; ++i) write({x + i % 3 * 130, y + 20 + i / 3 * 60, 120, 50}, "Tgyj|", {.align = aligned[i]});
}

void showTexts(double x, double y) {
    caption(x, y, "fitted, wrapped, cut, outlined, turned");
    const std::string text = "Two fighters meet, and only one of them keeps the head on";
    write({x, y + 20, 180, 24}, text);
    write({x, y + 50, 180, 100}, text, {.font = FONTS::LMEDIUM, .maxscale = 0.8});
    write({x, y + 156, 180, 44}, text, {.align = LEFT, .maxscale = 0.8, .minscale = 0.8});
    write({x + 190, y + 20, 180, 50}, "Outlined", {.shadow = 4, .col1 = UICOLORWHITE, .col2 = INK});
    write({x + 190, y + 76, 180, 30}, "Outlined", {.shadow = 2, .col1 = UICOLORWHITE, .col2 = RED});
    write({x + 190, y + 112, 180, 60}, "Victory", {.font = FONTS::BIG, .shadow = 6, .col1 = UICOLORWHITE, .col2 = RED});
    box({x + 380, y + 20, 24, 180}, {.bgColor = PALE});
    auto turned = box({x + 380, y + 200, 180, 24});
    turned->addCustomDisplay([t = turned.get()] { t->uiText("Turned", {.align = LEFT, .angle = -90}); });
}

void showFonts(double x, double y) {
    caption(x, y, "the fonts, and 12 at half its size");
    write({x + 290, y + 20, 230, 96}, "9 Win", {.font = 9, .align = LEFTMID});
    for (const int font : {0, 1, 2, 3, 4, 5, 6, 7, 8, 12}) {
        const double scale = font < 10 ? 1 : 0.5, height = getFontMod(font) * 10 * scale;
        write({x, y + 20, 280, height}, num(font) + " Fighter gy 柔道",
              {.font = font, .align = LEFTMID, .maxscale = scale});
        y += height + 4;
    }
}

void showFields(double x, double y) {
    caption(x, y, "fields");
    const auto field = [&](UIElementOptions options, double height, std::string_view text, bool hasCursor) {
        options.textfield = true;
        options.textfieldstr = std::string(text);
        options.bgColor = UICOLORWHITE;
        auto f = box({x, y += 20, 200, height}, std::move(options));
        f->addCustomDisplay([f = f.get(), hasCursor] {
            std::string shown = *f->textfieldstr;
            if (hasCursor) shown += '|';
            f->uiText(shown, {.font = FONTS::LMEDIUM,
                              .align = f->textfieldsingleline ? LEFTMID : LEFT,
                              .scale = 0.8,
                              .textfield = true});
        });
        y += height - 14;
    };
    field({.textfieldsingleline = true}, 24, "", false);
    field({.textfieldsingleline = true}, 24, "Ann", true);
    field({.textfieldsingleline = true}, 24, "The beginning of this isn't seen", true);
    field({.textfieldsingleline = true, .isNumeric = true}, 24, "-1200.5", true);
    field({}, 70, "First line\nSecond line\n\nThe fourth line is longer than that\nand the last", true);
}

void showList(const Rect& at, double place) {
    auto view = box(at, {.bgColor = PALE, .interactive = true});
    auto holder = view->addChild({.size = {at.w - 16, at.h}});
    auto track =
        view->addChild({.pos = {-12, 4}, .size = {8, at.h - 8}, .bgColor = PALE, .shapeType = ROUNDED, .rounded = 4});
    auto bar = track->addChild({.size = {8, 40}, .bgColor = RED, .interactive = true, .scrollEnabled = true}, true);
    std::vector<ElementRef> rows;
    for (int i = 0; i < 20; ++i) {
        rows.push_back(holder->addChild({.pos = {0, i * 25}, .size = {at.w - 16, 25}}));
        rows.back()
            ->addChild({.shift = {2, 1}, .bgColor = i % 2 ? RED : DARK, .uiColor = UICOLORWHITE})
            ->addAdaptedText("Row " + num(i + 1), {.maxscale = 0.8});
        rows.back()->hide();
    }
    auto frame = view->addChild({.pos = {0, -at.h - 25}, .size = {at.w, at.h + 50}});
    frame->addChild({.size = {at.w, 25}, .bgColor = INK});
    frame->addChild({.pos = {0, -25}, .size = {at.w, 25}, .bgColor = INK});
    bar->makeScrollBar({.listHolder = holder, .listElements = rows, .toReload = frame, .posShift = place});
}

void showLayers(double x, double y) {
    caption(x, y, "a layer over another");
    UIElement::make(
        {.globalid = MV_TOOLTIP_GLOBALID, .pos = {x + 30, y + 40}, .size = {60, 40}, .bgColor = {0, 0, 0, 0.5}});
    box({x, y + 20, 60, 40}, {.bgColor = RED});
    box({x + 60, y + 30, 60, 40}, {.bgColor = UICOLORWHITE});
}

void build() {
    page = UIElement::make({.size = {WIN_W, WIN_H}, .bgColor = PAPER, .uiColor = INK});
    showBoxes(20, 10);
    showImages(20, 80);
    showButtons(20, 170);
    showAlignments(20, 230);
    showTexts(20, 440);
    showLayers(440, 230);
    showFonts(740, 10);
    showFields(740, 485);
    caption(960, 485, "lists");
    for (int i = 0; i < 3; ++i) showList({960. + i * 100, 530, 90, 150}, i * 51);
}

bool draw(const std::filesystem::path& file, int scale) {
    window.scale = scale * 10;
    resize_window(1280 * scale, 720 * scale);
    build();
    for (const auto& [button, state] : std::exchange(buttons, {})) button->hoverState = state;
    for (int frame = 0; frame < 20; ++frame) {
        clocks::advance();
        picture::begin();
        call_hook("pre_draw");
        call_hook("draw2d");
        for (const int layer : {MV_MENU_HUB_GLOBALID, MV_TOOLTIP_GLOBALID}) UIElement::drawVisuals(layer);
    }
    const bool isSaved = picture::save(file);
    UIElementManager.walk([](UIElement& e) { e.kill(); });
    return isSaved;
}
}

int main(int, char** words) {
    const std::filesystem::path pictures = words[1];
    launch.home = std::filesystem::temp_directory_path() / ("morvanta-gallery-" + std::to_string(getpid()));
    clocks::step = 0.02;
    folder::lay();
    folder::write("data/textures/gallery.tga", sheet());
    loadToolkit();
    const bool isDrawn = draw(pictures / "gallery.png", 1) && draw(pictures / "gallery-double.png", 2);
    std::filesystem::remove_all(launch.home);
    return isDrawn ? 0 : 1;
}
