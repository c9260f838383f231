#include "client/base/lines.h"
#include "client/data/request.h"
#include "client/replays/internal.h"
#include "engine/network.h"

// Hands one of the player's replays to the community.

namespace {

struct Upload {
    MenuWindow window;
    std::string file;
    Shared<std::string> name, description, tags;

    void send() const;
    void finish(const ActionOutcome& outcome) const;
};

void Upload::send() const {
    Request::act({.call = [u = *this] { upload_replay(*u.name, *u.description, *u.tags, u.file); },
                  .name = "replayupload" + file,
                  .cover = Wait(tr("REPLAYUPLOADINPROGRESS")).overlay,
                  .owner = window.overlay,
                  .changes = [] {}, // other players see it
                  .outcome = Replays::readUpload,
                  .done = [u = *this](const ActionOutcome& outcome) { u.finish(outcome); },
                  .failed = [u = *this](const ActionOutcome& outcome) { u.finish(outcome); }});
}
void Upload::finish(const ActionOutcome& outcome) const {
    const auto close = [overlay = window.overlay] { overlay->kill(); };
    // The player may try again, or give up.
    if (!outcome.isDone) return void(MVMenu::showConfirmationWindow(outcome.text, {}, {.cancelAction = close}));
    close();
    MVMenu::showStatusMessage(outcome.text);
}

ElementRef addField(const ElementRef& view, const Area& row, std::string_view label, std::string_view info,
                    const Shared<std::string>& text, bool isLong) {
    const auto [left, right] = inColumns(row, {row.w * 0.4 - 10, REST}, 10);
    const auto [upper, lower] = inRows(left, {25, REST});
    MVMenu::spawnLabel(view, upper, label, {.align = LEFTMID, .maxscale = 0.8});
    MVMenu::spawnLabel(view, lower, info, {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.6});
    return MVMenu::spawnTextField2(view, Area(right, 0, 0, 0, 8), text, {},
                                   {.textAlign = isLong ? LEFT : LEFTMID, .textScale = 0.7, .allowMultiline = isLong});
}
}

std::optional<ActionOutcome> Replays::readUpload(const std::string& reply) {
    if (reply.empty()) return {};
    const auto outcome = gatewayOutcome(tr("REPLAYUPLOADSUCCESSFUL"), tr("REPLAYUPLOADERROR"))(reply);
    return outcome ? outcome : ActionOutcome{tr("REPLAYUPLOADERROR") + ": " + reply}; // some give the reason alone
}

void Replays::showUploadWindow(const ReplayRef& replay) {
    const double width = std::max(WIN_W * 2 / 3, 500.);
    const MenuWindow window = MVMenu::spawnWindow(
        {width, 370}, tr("REPLAYSUPLOAD", {replay->name, tr("REPLAYSUPLOADMORVANTASERVERS")}), false);
    const std::string tags = replay->tags + " " + replay->hiddentags;
    const Upload upload{window, replay->filename, replay->name, {}, std::string(trimmed(tags))};
    const ElementRef& view = window.view;
    const auto [first, second, third] = inRows({view, 15, 10}, {55, 90, 90}, 5);
    const ElementRef name = addField(view, first, tr("REPLAYSNAME"), tr("REPLAYSNAMEINFO"), upload.name, false);
    name->deactivate(true);
    name->parent->deactivate(true);
    addField(view, second, tr("REPLAYSDESC"), tr("REPLAYSDESCINFO"), upload.description, true);
    addField(view, third, tr("REPLAYSTAGS"), tr("REPLAYSTAGSINFO"), upload.tags, true);
    auto button = MVMenu::spawnButton(view, centred(Area(view, 0, 10).takeBottom(40), width / 2, 40),
                                      tr("BUTTONUPLOAD"), [upload] { upload.send(); });
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    button->addCustomDisplay(
        [b = button.get(), upload] { b->setActive(!upload.name->empty() && !upload.description->empty()); });
}
