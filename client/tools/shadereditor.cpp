#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/menu/menu.h"
#include "client/menu/place.h"
#include "client/tools/internal.h"
#include "client/touch/touch.h"
#include "client/ui/lend.h"
#include "client/ui/stage.h"
#include "engine/draw.h"
#include "engine/platform.h"
#include "engine/window.h"

// A bar along the window's bottom: the world's shader changes as its sliders are moved.

namespace {

using namespace Atmospheres;

ElementRef bar; // while the editor is open

struct ShaderEditor {
    ElementRef sliders;
    int option = ShaderOptionId::BACKGROUND_COLOR;
    bool isChanged = false; // since the last frame
    Color value = {};
};
using EditorRef = std::shared_ptr<ShaderEditor>;

const ShaderOption& shown(const ShaderEditor& editor) { return SHADER_OPTIONS()[size_t(editor.option)]; }

// One that moves needs no fine sky yet.
void passOn(ShaderEditor& editor) {
    constexpr int coarse = 64;
    if (std::exchange(editor.isChanged, false)) set_shader_option(editor.option, editor.value, true, coarse);
}
void finish(ShaderEditor& editor) {
    passOn(editor);
    if (shown(editor).skyreload) set_shader_option(editor.option, editor.value);
}

void spawnSliders(const EditorRef& editor) {
    const ElementRef& holder = editor->sliders;
    const ShaderOption& option = shown(*editor);
    holder->kill(true);
    editor->value = get_shader_option(editor->option);
    constexpr double Color::*parts[] = {&Color::r, &Color::g, &Color::b, &Color::a};
    const std::vector<Area> places = inColumns(holder, option.names.size());
    for (size_t i = 0; i < places.size(); ++i) {
        const auto change = [editor, part = parts[i]](double value) {
            editor->value.*part = value;
            editor->isChanged = true;
        };
        MVMenu::spawnSlider2(holder, Area(places[i], 5, 0), editor->value.*parts[i],
                             {.minValue = option.minValue,
                              .maxValue = option.maxValue,
                              .decimal = 2,
                              .isBoolean = option.boolean,
                              .displayName = option.names[i],
                              .textWidth = std::min(30., places[i].w / 6)},
                             {.sliderFunc = change, .onMouseUp = [editor] { finish(*editor); }});
    }
}

// ---- Saving

void write(const std::string& path) {
    if (!Tools::replaceWhole(path, shaderText())) MVMenu::showStatusMessage(tr("ERRORCREATINGFILE"));
}
void saveAs(std::string name) {
    const size_t ending = name.rfind(".inc");
    if (ending != name.npos && ending + 5 >= name.size()) name.resize(ending);
    name += ".inc";
    if (!isPathName(name)) return MVMenu::showStatusMessage(tr("ERRORCREATINGFILE"));
    const std::string path = "../data/shader/" + name;
    if (!Files::Exists(path)) return write(path);
    MVMenu::showConfirmationWindow([] { return tr("SHADERSERRORFILEEXISTS"); }, [path] { write(path); });
}

// ---- The bar

// The bar takes their place.
void showTouchButtons(bool isShown) {
    using namespace MVHud;
    std::vector<ElementRef> holders = MiscButtonHolders;
    holders.insert(holders.end(), {ChatButtonHolder, GhostButtonHolder, CommitStepButtonHolder, HoldAllButtonHolder,
                                   GripButtonHolder});
    MVHud::setVisible(holders, isShown);
}

void place(const ElementRef& holder) {
    const WindowSafeSize safe = get_window_safe_size();
    const double y = safe.y + safe.height - 90;
    holder->size = {WIN_W, WIN_H - y};
    holder->moveTo(0, y);
    if (!is_mobile()) return;
    constexpr int fade = 15; // lines over it, into the game
    const auto edge = holder->addChild({.size = {WIN_W, fade}});
    placeFrom(*edge, 0, -fade);
    edge->addCustomDisplay(true, [e = edge.get()] {
        const Color& back = *e->parent->bgColor;
        for (int line = 0; line < fade; ++line) {
            set_color(back.r, back.g, back.b, back.a * (line + 0.5) / fade);
            draw_quad(e->pos.x, e->pos.y + line, e->size.w, 1);
        }
    });
    holder->addCustomDisplay(
        [h = holder.get()] {
            const Color back = get_shader_option(ShaderOptionId::BACKGROUND_COLOR);
            *h->bgColor = {back.r, back.g, back.b, 0.8};
        },
        true);
}

void fillBar(const EditorRef& editor, const ElementRef& holder) {
    place(holder);
    const double width = std::max(WIN_W * 0.8, std::min(WIN_W - 2 * SAFE_X - 16, 900.));
    const auto box =
        addPart(holder, centred({0, 15, WIN_W, 60}, width, 60),
                {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .shapeType = ROUNDED, .rounded = 5, .interactive = true});
    const auto [choice, sliders, buttons] = inColumns(box, {REST, 2 * REST, REST});
    const auto [save, close] = inColumns({buttons, 8, 10}, {REST, 40}, 8);
    std::vector<DropdownElement> options;
    for (int id = 0; id < worldShaderOptions; ++id)
        options.push_back(
            {.text = replaced(std::string(SHADER_OPTIONS()[size_t(id)].name), "_", " "), .action = [editor, id] {
                 editor->option = id;
                 spawnSliders(editor);
             }});
    MVMenu::spawnDropdown(
        addPart(box, {choice, 8, 10}, {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4}),
        std::move(options),
        {.selectedItem = editor->option, .textSettings = {.scale = 0.7}, .listTextSettings = {.scale = 0.6}});
    editor->sliders = addPart(box, {sliders, 0, 2});
    spawnSliders(editor);
    MVMenu::spawnButton(box, save, tr("SHADERSSAVESHADER"), [] {
        MVMenu::showConfirmationWindowInput([] { return tr("SHADERSSAVING"); }, [] { return tr("SHADERSINPUTNAME"); },
                                            {}, saveAs);
    });
    Tools::spawnIconButton(box, close, MV_MENU_BUTTON_CROSSWHITE, [] { bar->kill(); });
}
}

bool Atmospheres::isShaderEditorOpen() { return MVMenu::isAlive(bar); }

void Atmospheres::ShowShaderControls() {
    Tools::closeWindow(bar);
    const bool onPhone = is_mobile();
    const ElementRef holder = bar =
        UIElement::make({.globalid = onPhone ? MV_HUD_HUB_GLOBALID : MV_MENU_HUB_GLOBALID, .interactive = onPhone});
    showTouchButtons(false);
    for (const char* option : {"hint", "feedback"}) lendOption(holder, option, 0); // they would lie under it
    holder->killAction = [] {
        bar = nullptr;
        showTouchButtons(true);
    };
    const auto editor = std::make_shared<ShaderEditor>();
    MVMenu::keepFilled(holder, [editor, h = holder.get()] { fillBar(editor, h->shared_from_this()); });
    listen(holder, "pre_draw", [editor] { passOn(*editor); });
    Stage::Changed.listen(holder, [h = holder.get()] { h->kill(); });
}
