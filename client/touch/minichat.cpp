#include "client/menu/place.h"
#include "client/touch/internal.h"
#include "client/ui/contrast.h"
#include "client/ui/tween.h"

// The last lines of the chat over the fight, while its panel is closed.

namespace MVHudInternal {
namespace {

constexpr double miniScale = 0.55, lineHeight = 20, ChatMiniDisplayPeriod = 20, fading = 3; // seconds
constexpr int ChatMiniMaxMessages = 10, mostLines = 11;

void draw(UIElement& view) {
    int lines = 0, messages = 0;
    for (auto next = ChatMessages.rbegin(); next != ChatMessages.rend(); ++next) {
        ChatMessage& message = **next;
        const double left = message.clock + ChatMiniDisplayPeriod - UIElement::clock;
        if (left < 0 || messages == ChatMiniMaxMessages) return;
        if (message.tab != ChatActiveTab) continue;
        ++messages;
        const double alpha = UITween::SineEaseOut((left - 1) / fading);
        const auto& texts = layOutMessage(message.mini, message.text, miniScale, view.size.w);
        for (auto line = texts.rbegin(); line != texts.rend(); ++line) {
            if (lines == mostLines) return;
            Color color = line->color.value_or(MV_MENU_DEFAULT_DARKEST_COLOR);
            color.a = alpha;
            view.child[size_t(lines++)]->uiText(line->text, {.font = chatFont(),
                                                             .align = LEFTBOT,
                                                             .scale = miniScale,
                                                             .shadow = 4,
                                                             .col1 = color,
                                                             .col2 = outlineOf(color, alpha)});
        }
    }
}
}

void spawnMiniChat() {
    const double x = 3 * MVHud::DefaultSmallerButtonSize();
    MVHud::ChatMiniHolder = MVHud::MainElement->addChild(
        {.pos = {x, 0}, .size = {0.75 * MVHud::ChatSize().w, WIN_H - 0.35 * MVHud::DefaultButtonSize()}});
    Area free = MVHud::ChatMiniHolder;
    for (int line = 0; line < mostLines; ++line) // the lowest first; each keeps what it has measured
        addPart(MVHud::ChatMiniHolder, free.takeBottom(lineHeight));
    MVHud::ChatMiniHolder->addCustomDisplay(true, [view = MVHud::ChatMiniHolder.get()](bool first) {
        constexpr double replayBar = 80; // whose room the lines leave free
        placeFrom(*view, view->shift.x, UIElement::WorldState.replay_mode ? -replayBar : 0);
        if (!first && !isChatOpen() && !isCameraFree()) draw(*view);
    });
}
}
