#include "client/base/lines.h"
#include "client/data/webpage.h"
#include "client/menu/window.h"
#include "client/rooms/internal.h"
#include "client/ui/listen.h"
#include "engine/network.h"

// Tells the game's staff of a player.

namespace {

constexpr std::string_view reasons[] = {"REPORTSREASONHARASSMENT"_key, "REPORTSREASONSPAM"_key,
                                        "REPORTSREASONCHEATING"_key, "REPORTSREASONSCAMMING"_key,
                                        "REPORTSREASONOTHER"_key};
constexpr int scamming = 3; // for which the staff opens a thread

// What the callbacks of one form share. That may be filled anew at any time.
struct Report {
    std::string name;
    MenuWindow window = {};
    int reason = 0;
    Shared<std::string> message = {};
    std::optional<double> sent = {};        // when, until there is an answer
    std::optional<std::string> thread = {}; // the answer to one that has arrived
    ElementRef cover = {};                  // over the form since it was sent
};
using ReportRef = std::shared_ptr<Report>;

const std::string& thanksFor(const Report& report) {
    return tr(report.reason == scamming ? "REPORTSSUCCESSSCAMMING"_key : "REPORTSSUCCESSDEFAULT"_key);
}

void showDone(const Report& report) {
    const ElementRef& cover = report.cover;
    constexpr double height = 50;
    const auto [above, below] = inRows(cover, {REST, REST});
    const auto [first, second] = inRows({below, cover->size.w / 4, 10}, {height, height}, 10);
    MVMenu::spawnLabel(cover, Area(above, 20, 10, 20, 0), thanksFor(report), {.align = CENTERBOT});
    const auto addButton = [&](const Area& place, Callback<void()> action) {
        return MVMenu::spawnButton(cover, place, {}, std::move(action));
    };
    if (const std::string& thread = *report.thread; report.reason == scamming)
        MVMenu::showTextExternal(addButton(first, [thread] { openPage(FORUM + "showthread.php?t=" + thread); }),
                                 tr("REPORTSREPORTTHREAD") + ": ID " + thread);
    else
        MVMenu::showTextWithImage(addButton(first, [] { openPage(WEBSITE + "discord"); }), tr("DISCORDSERVER"),
                                  FONTS::MEDIUM, height * 0.8, "../textures/menu/logos/discord.tga");
    addButton(second, [overlay = report.window.overlay] { overlay->kill(); })->addAdaptedText(tr("BUTTONCLOSEWINDOW"));
}

void showWaiting(const Report& report) {
    constexpr double patience = 10; // seconds
    const UILoadingMark mark = MVMenu::displayLoadingMark(report.cover, tr("MESSAGEPLEASEWAIT"));
    inEachFrame(report.cover, [mark, until = *report.sent + patience, isLate = false]() mutable {
        if (!isLate && UIElement::clock > until)
            mark.textView->addAdaptedText(tr("REPORTSLONGWAITMESSAGE"), {.align = CENTER});
        isLate = UIElement::clock > until;
    });
}

void showState(Report& report) {
    if (report.cover) std::exchange(report.cover, nullptr)->kill();
    if (!report.sent && !report.thread) return;
    report.cover = report.window.window->addChild({.bgColor = MV_MENU_DEFAULT_BG_COLOR, .interactive = true}, true);
    report.thread ? showDone(report) : showWaiting(report);
}

void submit(const ReportRef& report) {
    report->sent = UIElement::clock;
    showState(*report);
    const auto end = [report](const ActionOutcome& outcome) {
        report->sent.reset();
        if (outcome.isDone) report->thread = GatewayAnswer(outcome.reply).text;
        if (!report->window.overlay->destroyed) showState(*report);
    };
    const auto read = [thanks = thanksFor(*report)](const std::string& reply) {
        return gatewayOutcome(thanks, tr("ACCOUNTINFOERROR"), "\n")(reply).value_or(
            ActionOutcome{tr("ACCOUNTINFOERROR")});
    };
    Request::act({.call = [report] { report_player(report->name, num(report->reason), *report->message, ""); },
                  .name = "reportPlayer" + report->name,
                  .owner = report->window.overlay,
                  .changes = end,
                  .outcome = read,
                  .done = [] {}, // the form shows it
                  .failed =
                      [](const ActionOutcome& outcome) {
                          MVMenu::showStatusMessage(outcome.reply.empty() ? tr("ACCOUNTINFOERROR") : outcome.text);
                      },
                  .cancelled = [end] { end({}); }});
}

void ask(const ReportRef& report) {
    const auto question = [name = report->name] {
        return tr("REPORTSCONFIRMATION", {name}) + questionMark() + "\n" + tr("REPORTSABUSENOTICE");
    };
    MVMenu::showConfirmationWindow(question, [report] { submit(report); });
}

void fill(const ReportRef& report) {
    const ElementRef view = report->window.view;
    Area rest(view, 60, 20);
    const auto [label, choice] = inColumns(rest.takeTop(40, 10), {rest.w / 4 - 10, REST}, 10);
    const AdaptedTextOptions small{
        .font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.7, .col1 = Color{1, 1, 1, 0.9}};

    MVMenu::spawnLabel(view, label, tr("REPORTSREPORTREASON"), small);
    std::vector<DropdownElement> choices;
    for (int i = 0; i < int(std::size(reasons)); ++i)
        choices.push_back({.text = tr(reasons[i]),
                           .action = [r = report.get(), i] { r->reason = i; },
                           .selected = i == report->reason});
    fillWithDropdown(addPart(view, choice), std::move(choices));

    MVMenu::spawnLabel(view, rest.takeTop(25, 3), tr("REPORTSEXTRAMESSAGE"), small);
    MVMenu::spawnTextField2(view, rest.takeTop(110, 12), report->message, tr("REPORTSEXTRAMESSAGETIP"),
                            {.fontId = FONTS::SMALL, .textAlign = LEFT, .allowMultiline = true, .darkerMode = true});
    MVMenu::spawnLabel(view, rest.takeTop(50), tr("REPORTSCHATLOGINFO") + "\n" + tr("REPORTSABUSENOTICE"),
                       {.font = FONTS::LMEDIUM, .maxscale = 0.6});
    MVMenu::spawnButton(view, centred(Area(view, 0, 10).takeBottom(40), view->size.w / 2, 40), tr("BUTTONSUBMIT"),
                        [report] { ask(report); });
}
}

void QueueList::report(const std::string& name) {
    const auto report = std::make_shared<Report>(Report{name});
    MVMenu::spawnWindow({.size = [] { return UIElementSize(std::min(0.6 * WIN_W, 800.), 400); },
                         .title = [name] { return tr("REPORTSREPORTINGPLAYER") + ": " + name; },
                         .fill =
                             [report](const MenuWindow& window) {
                                 report->window = window;
                                 fill(report);
                                 showState(*report);
                             }});
}
