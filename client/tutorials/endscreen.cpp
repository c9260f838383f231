#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/data/texts.h"
#include "client/tutorials/internal.h"
#include "client/ui/listen.h"
#include "engine/console.h"
#include "engine/draw.h"

// What the player can do after the last step.

using namespace TutorialsInternal;

namespace {

std::vector<MenuSectionButton> defaultButtons(std::optional<int> next) {
    std::vector<MenuSectionButton> buttons;
    const auto add = [&](std::string_view title, double size, const std::string& image, Callback<void()> action) {
        buttons.push_back({.title = std::string(title), .image = image, .size = size, .action = std::move(action)});
    };
    if (next)
        add(tr("TUTORIALSCONTINUETONEXT"), 0.66, "../textures/menu/tutorial" + num(*next) + ".tga",
            [next] { Tutorials::runTutorial(num(*next), {}, RequireCloseMenu); });
    add(tr("TUTORIALSBACKTOMAIN"), next ? 0.33 : 0.66,
        next ? "../textures/menu/multiplayer.tga" : "../textures/menu/freeplay.tga", [] {
            if (RequireCloseMenu) close_menu();
            Tutorials::quit();
        });
    return buttons;
}

// The picture comes when the button can be clicked, from under its colour.
void addPicture(const ElementRef& button, const ImagePath& image, const UIElementSize& size) {
    auto picture = button->addChild({.pos = {10, 10}, .size = size, .bgImage = image, .disableUnload = true});
    auto veil = picture->addChild({.bgColor = button->animateColor.share()});
    veil->addCustomDisplay(true, [veil = veil.get(), button = button.get(), alpha = 1.]() mutable {
        const auto now = button->getButtonColor();
        setColor(now ? **now : *button->bgColor, alpha);
        draw_quad(veil->pos.x, veil->pos.y, veil->size.w, veil->size.h);
        alpha -= 0.1 * UIElement::frames;
        if (alpha <= 0) veil->kill();
    });
}

void addButton(const ElementRef& row, const Area& place, const MenuSectionButton& data, double widest) {
    auto button = addPart(row, place,
                          {.bgColor = withAlpha(MV_MENU_DEFAULT_BG_COLOR, 0),
                           .hoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                           .pressedColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                           .interactive = true});
    button->deactivate();
    const double share = (row->size.w - 40 / widest) * data.size;
    const UIElementSize picture =
        data.size >= 0.5 ? UIElementSize(share, share / 2) : UIElementSize(place.w - 20, share);
    button->addMouseUpHandler(data.action);
    await(button, [=, button = button.get()] {
        button->bgColor->a = std::min(1., button->bgColor->a + 0.05 * UIElement::frames);
        if (button->bgColor->a < 1) return false;
        button->activate();
        const ElementRef e = button->shared_from_this();
        addPicture(e, data.image, picture);
        MVMenu::spawnLabel(e, Area(e, 10, 10).takeBottom(e->size.h / 5), data.title);
        return true;
    });
}

// In the middle of the window, as large as that is now.
void showButtons(const ElementRef& area, const std::vector<MenuSectionButton>& buttons) {
    area->kill(true);
    const double width = std::min({0.8 * WIN_W, 2 * WIN_H, 1024.}), height = width / 2.5;
    auto row = addPart(area, centred({0, 0, WIN_W, WIN_H}, width, height));
    Area free = row;
    if (buttons.size() == 1) free.takeLeft(0.17 * width + 20);
    double widest = 0;
    for (const MenuSectionButton& data : buttons) widest = std::max(widest, data.size);
    for (const MenuSectionButton& data : buttons)
        addButton(row, free.takeLeft(width * data.size - 20, 40), data, widest);
}
}

void Tutorials::showTutorialEnd(std::vector<MenuSectionButton> buttons) {
    TUTORIAL_LEAVEGAME = isAtEnd = true;
    usage_event("tutorial" + CurrentTutorial + "complete");
    std::optional<int> next = lessonNumber();
    if (next && !Files::Exists("../data/tutorials/tutorial" + num(++*next) + ".dat")) next.reset();
    UpdateConfig(next.has_value());
    if (buttons.empty()) buttons = defaultButtons(next);

    const ElementRef area = MainView->addChild({});
    showButtons(area, buttons);
    listen(area, "resolution_changed",
           [area = area.get(), buttons] { showButtons(area->shared_from_this(), buttons); });
}
