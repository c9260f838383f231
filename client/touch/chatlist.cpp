#include "client/base/characters.h"
#include "client/touch/internal.h"
#include "client/ui/listen.h"
#include "engine/draw.h"
#include <algorithm>

// The messages of the tab that is shown, the newest at the bottom.

namespace MVHudInternal {
namespace {

constexpr double ChatElementHeight = 25, margin = 16, textScale = 0.72;

struct ChatRow {
    ChatMessageRef message;
    int line; // of the message, from 0; -1 is the mark over the first new one
    auto place() const { return std::pair(message->number, line); }
};
using ChatRows = std::vector<ChatRow>;

ScrollableList list;
ElementRef bar;
std::shared_ptr<const ChatRows> rows = std::make_shared<ChatRows>();

double rowWidth() { return list.listingHolder->size.w - 2 * margin; }

// Of a tab that the player returns to, the first message that he hasn't seen there; 0 when there is none.
long findFirstNew() {
    const long lastSeen = ChatTabs[ChatActiveTab].lastSeen;
    if (lastSeen)
        for (const ChatMessageRef& message : ChatMessages)
            if (message->tab == ChatActiveTab && message->number > lastSeen) return message->number;
    return 0;
}

std::shared_ptr<const ChatRows> readRows(long firstNew) {
    const auto found = std::make_shared<ChatRows>();
    for (const ChatMessageRef& message : ChatMessages) {
        if (message->tab != ChatActiveTab) continue;
        if (message->number == firstNew) found->push_back({message, -1});
        const size_t lines = layOutMessage(message->panel, message->text, textScale, rowWidth()).size();
        for (size_t line = 0; line < lines; ++line) found->push_back({message, int(line)});
    }
    return found;
}

// A line that ends in a tag.
void fillMark(const ElementRef& row) {
    constexpr double radius = 9; // of the tag's round end
    const auto [line, round, text] = inColumns(row, {REST, 10 + radius, 70 - radius});
    addPart(row, centred(line, line.w, 2), {.bgColor = MV_MENU_DEFAULT_BG_COLOR});
    const auto tag =
        addPart(row, centred(text, text.w, 2 * radius), {.bgColor = MV_MENU_DEFAULT_BG_COLOR, .uiColor = UICOLORWHITE});
    tag->addCustomDisplay([tag = tag.get()] {
        setColor(*tag->bgColor);
        draw_disk(tag->pos.x, tag->pos.y + radius, 0, radius, 2, 1, 180, 180, 0);
    });
    tag->addChild({})->addAdaptedText(upperCase(tr("WORDNEW")), {.font = FONTS::LMEDIUM, .maxscale = 0.6});
}

ElementRef buildRow(const ChatRows& all, size_t place) {
    const double free = list.listingHolder->size.h - double(all.size()) * ChatElementHeight;
    const ElementRef row =
        list.listingHolder->addChild({.pos = {margin, double(place) * ChatElementHeight + std::max(free, 0.)},
                                      .size = {rowWidth(), ChatElementHeight}});
    const auto& [message, line] = all[place];
    if (line < 0)
        fillMark(row);
    else
        row->addCustomDisplay(true, [row = row.get(), shown = message->panel.lines[size_t(line)]](bool first) {
            if (first) return;
            row->uiText(shown.text, {.font = chatFont(),
                                     .align = LEFTMID,
                                     .scale = textScale,
                                     .col1 = shown.color.value_or(MV_MENU_DEFAULT_DARKEST_COLOR)});
        });
    return row;
}

// The newest message stays in view, or else what the player has scrolled to.
void refreshChat() {
    static int shownTab = 0;
    static long firstNew = 0;
    const bool isOtherTab = std::exchange(shownTab, ChatActiveTab) != ChatActiveTab;
    if (isOtherTab) firstNew = findFirstNew();
    const ElementRef& holder = list.listingHolder;
    const double above = -holder->shift.y - holder->size.h; // of the view, where the list was scrolled to
    const auto before = std::exchange(rows, readRows(firstNew));
    const bool followsNewest = isOtherTab || above + holder->size.h >= double(before->size()) * ChatElementHeight;

    constexpr double end = 1e6;
    bar = MVMenu::scrollRows(
        list,
        RowsOnDemand{rows->size(), ChatElementHeight, [all = rows](size_t place) { return buildRow(*all, place); }},
        {.posShift = end});
    if (!bar->interactive) bar->hide(true);
    if (followsNewest) return;
    const auto first = size_t(std::max(above, 0.) / ChatElementHeight);
    const auto same = std::ranges::lower_bound(*rows, (*before)[first].place(), {}, &ChatRow::place);
    const double moved = (double(same - rows->begin()) - double(first)) * ChatElementHeight;
    holder->moveTo({}, -(above + moved) - holder->size.h);
    bar->listReload();
}

bool isHeld() { return list.listingView->scrollableListTouchScrollActive || (bar && bar->hoverState == BTN_DN); }
}

void spawnChatList(const ScrollableList& view) {
    list = view;
    rows = std::make_shared<ChatRows>();
    RequiresChatRefresh = true;
    listen(list.toReload, "pre_draw", [] {
        if (isChatOpen() && !isHeld() && std::exchange(RequiresChatRefresh, false)) refreshChat();
    });
}
}
