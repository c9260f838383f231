#include "client/base/characters.h"
#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/data/webpage.h"
#include "client/progress/internal.h"
#include "client/store/store.h"
#include "engine/draw.h"
#include "engine/network.h"
#include "engine/text.h"

// One message, with what can be clicked in it.

namespace {

constexpr double textLine = 25, margin = 25, scale = Notifications::messageScale;

// The pieces of a link, on one line or on several, answer the pointer together.
struct Link {
    std::vector<ElementRef> pieces;
    Color color() const {
        for (const ElementRef& piece : pieces)
            if (piece->hoverState != BTN_NONE) return *piece->getButtonColor().value_or(*piece->bgColor);
        return *pieces[0]->bgColor;
    }
};
using Links = std::vector<std::shared_ptr<Link>>;

const ButtonColors ownItems{MV_MENU_DEFAULT_ORANGE, MV_MENU_DEFAULT_DARKER_ORANGE, MV_MENU_DEFAULT_YELLOW},
    pages{MV_MENU_DEFAULT_DARKER_BLUE, MV_MENU_DEFAULT_DARKEST_BLUE, MV_MENU_DEFAULT_BLUE};

void follow(const NotificationMessageAttachment& link) {
    if (!link.isInventory) return openPage(link.url);
    Notifications::quit();
    Store::prepareInventory();
}

double widthOf(std::string_view text) { return shownWidth(text, FONTS::LMEDIUM) * scale; }

// A row with a line on it. Places are told from the side where the line begins.
struct Row {
    ElementRef element;
    bool isFromTheRight;
    double place(double at, double width) const { return isFromTheRight ? element->size.w - at - width : at; }
};
bool beginsAtTheRight(const std::string& line) {
    constexpr std::string_view sign = "\uFFFC"; // is seen where the line begins
    return !line.empty() && asSeen(std::string(sign) + line).ends_with(sign);
}

// Both give where the text ends.
double addText(const Row& row, double x, std::string_view text) {
    const size_t blanks = std::min(text.find_first_not_of(' '), text.size()); // which aren't drawn at a text's start
    const double end = x + widthOf(text);
    x += widthOf(text.substr(0, blanks));
    text.remove_prefix(blanks);
    text = text.substr(0, text.find_last_not_of(' ') + 1);
    if (text.empty()) return end;
    const double width = widthOf(text); // no more than that: texts may stand at its right
    auto label = row.element->addChild({.pos = {row.place(x, width), 0}, .size = {width, textLine}});
    label->addCustomDisplay(true, [l = label.get(), text = std::string(text)] {
        l->uiText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .scale = scale});
    });
    return end;
}
double addPiece(const Row& row, double x, std::string_view text, const NotificationMessageAttachment& target,
                const std::shared_ptr<Link>& link) {
    const double width = widthOf(text);
    const ButtonColors& colors = target.isInventory ? ownItems : pages;
    auto piece = row.element->addChild({.pos = {row.place(x, width), 0},
                                        .size = {width, textLine},
                                        .bgColor = colors.normal,
                                        .hoverColor = colors.hover,
                                        .pressedColor = colors.pressed,
                                        .interactive = true});
    link->pieces.push_back(piece);
    piece->addCustomDisplay(true, [p = piece.get(), text = std::string(text), link] {
        p->uiText(text, {.font = FONTS::LMEDIUM, .align = LEFTMID, .scale = scale, .col1 = link->color()});
    });
    piece->addMouseUpHandler([target] { follow(target); });
    return x + width;
}

void addMark(const Row& row, const NotificationMessageBit& bit) {
    const double x = margin + bit.indent;
    if (bit.quote)
        row.element->addChild({.pos = {row.place(x - 15, 2), 0}, .size = {2, textLine}, .bgColor = UICOLORWHITE});
    if (bit.list)
        addPart(row.element, centred({row.place(x - 20, 6), 0, 6, textLine}, 6),
                {.bgColor = UICOLORWHITE, .shapeType = ROUNDED, .rounded = 3});
}

void addRows(const ScrollableList& list, const MessageText& message) {
    const ElementRef& holder = list.listingHolder;
    addRow(holder, textLine);
    Links links;
    for (size_t i = 0; i < message.attachments.size(); ++i) links.push_back(std::make_shared<Link>());
    for (const MessageLine& line : Notifications::layOutMessage(message, holder->size.w - 2 * margin)) {
        const Row row{addRow(holder, textLine), beginsAtTheRight(line.text)};
        const NotificationMessageBit& bit = message.bits[line.bit];
        addMark(row, bit);
        double x = addText(row, margin + bit.indent, characterRange(line.text, 0, line.from));
        if (line.attachment)
            x = addPiece(row, x, characterRange(line.text, line.from, line.to - line.from),
                         message.attachments[*line.attachment], links[*line.attachment]);
        addText(row, x, characterRange(line.text, line.to));
    }
    MVMenu::scrollRows(list, holder->child);
}

void showHeading(const ElementRef& bar, const NotificationMessage& message) {
    const auto [title, aside] = inColumns({bar, 10, 5}, {REST, bar->size.w / 3 - 10}, 10);
    const auto [user, date] = inRows(aside, {REST, REST});
    MVMenu::spawnTitle(bar, title, message.title, 0.55, LEFTMID);
    MVMenu::spawnLabel(bar, user, message.user, {.align = RIGHTBOT, .maxscale = 0.9});
    MVMenu::spawnLabel(bar, date, message.date, {.font = FONTS::LMEDIUM, .align = RIGHT, .maxscale = 0.7});
}

ElementRef coverWhole(const ElementRef& view) {
    auto cover = view->addChild({.bgColor = {0, 0, 0, 0.4}, .interactive = true});
    MVMenu::displayLoadingMark(cover);
    return cover;
}

void remove(const ElementRef& view, const NotificationMessageRef& message) {
    const auto read = [](const std::string& reply) -> std::optional<ActionOutcome> {
        if (reply.empty()) return {};
        if (const auto outcome = gatewayOutcome("", tr("ERRORTRYAGAIN"), "\n")(reply)) return outcome;
        return digitsIn(reply) == 1 ? ActionOutcome{.isDone = true} : ActionOutcome{tr("ERRORTRYAGAIN")};
    };
    const auto forget = [message](const ActionOutcome& outcome) {
        const bool isKnown = !outcome.reply.empty();
        if (outcome.isDone || !isKnown) Inbox::DeleteMessage(message, isKnown);
    };
    Request::act({.call = [id = message->id] { delete_notification(id); },
                  .name = "notifications_delete_" + num(message->id),
                  .cover = coverWhole(view),
                  .changes = forget,
                  .outcome = read});
}

void showButtons(const ElementRef& view, const ElementRef& bar, const NotificationMessageRef& message) {
    const auto [forum, remover] = inColumns(centred(bar, bar->size.w - 20, 40), {REST, REST}, 10);
    const auto openForum = [id = message->id] { openPage(FORUM + "private.php?do=showpm&pmid=" + num(id), true); };
    MVMenu::showTextExternal(MVMenu::spawnButton(bar, forum, {}, openForum), tr("NOTIFICATIONSVIEWPMFORUMS"));
    MVMenu::spawnButton(bar, remover, tr("WORDDELETE"), [view, message] {
        MVMenu::showConfirmationWindow(tr("NOTIFICATIONSDELETECONFIRM1") + " " + message->user + "\n" +
                                           tr("NOTIFICATIONSDELETECONFIRM2"),
                                       [view, message] { remove(view, message); });
    });
}
}

void Notifications::showNotificationText(const ElementRef& view, const NotificationMessageRef& message) {
    view->kill(true);
    const ScrollableList list = MVMenu::prepareScrollableList(view, {.firstBarSize = 60, .secondBarSize = 70});
    MVMenu::addBottomBloodSmudge(list.secondBar, 2);
    showHeading(list.firstBar, *message);
    showButtons(view, list.secondBar, message);
    addRows(list, *message->text);
}
