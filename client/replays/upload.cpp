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
    void finish(const std::string& reply) const;
    void tell(const std::string& problem) const;
};

void Upload::send() const {
    Request::send(
        {.call = [u = *this] { upload_replay(*u.name, *u.description, *u.tags, u.file); },
         .name = "replayupload",
         .cover = Wait(tr("REPLAYUPLOADINPROGRESS")).overlay,
         .success = [u = *this](const std::string& reply) { u.finish(reply); },
         .failure = [u = *this](const std::string& error) { u.tell(tr("REPLAYUPLOADFAILED") + ": " + error); }});
}
void Upload::finish(const std::string& reply) const {
    if (!reply.starts_with("SUCCESS")) return tell(tr("REPLAYUPLOADERROR") + ": " + refusalIn(reply).value_or(reply));
    window.overlay->kill();
    MVMenu::showStatusMessage(tr("REPLAYUPLOADSUCCESSFUL"));
}
// The player may try again, or give up.
void Upload::tell(const std::string& problem) const {
    MVMenu::showConfirmationWindow(problem, {}, {.cancelAction = [overlay = window.overlay] { overlay->kill(); }});
}

ElementRef addField(const ElementRef& view, const Rect& row, std::string_view label, std::string_view info,
                    const Shared<std::string>& text, bool isLong) {
    constexpr double line = 25;
    const double left = row.w * 0.4;
    MVMenu::spawnLabel(view, {row.x, row.y, left - 10, line}, label, {.align = LEFTMID, .maxscale = 0.8});
    MVMenu::spawnLabel(view, {row.x, row.y + line, left - 10, row.h - line}, info,
                       {.font = FONTS::LMEDIUM, .align = LEFT, .maxscale = 0.6});
    return MVMenu::spawnTextField2(view, {row.x + left, row.y, row.w - left, row.h - 8}, text, {},
                                   {.textAlign = isLong ? LEFT : LEFTMID, .textScale = 0.7, .allowMultiline = isLong});
}
}

void Replays::showUploadWindow(const ReplayRef& replay) {
    const double width = std::max(WIN_W * 2 / 3, 500.);
    const MenuWindow window = MVMenu::spawnWindow(
        {width, 370}, tr("REPLAYSUPLOAD") + " " + replay->name + " " + tr("REPLAYSUPLOADMORVANTASERVERS"), false);
    const std::string tags = replay->tags + " " + replay->hiddentags;
    const Upload upload{window, replay->filename, replay->name, {}, std::string(ReplaysInternal::trimmed(tags))};
    const ElementRef& view = window.view;
    const auto row = [width](double y, double height) { return Rect{15, y, width - 30, height}; };
    const ElementRef name = addField(view, row(10, 55), tr("REPLAYSNAME"), tr("REPLAYSNAMEINFO"), upload.name, false);
    name->deactivate(true);
    name->parent->deactivate(true);
    addField(view, row(70, 90), tr("REPLAYSDESC"), tr("REPLAYSDESCINFO"), upload.description, true);
    addField(view, row(165, 90), tr("REPLAYSTAGS"), tr("REPLAYSTAGSINFO"), upload.tags, true);
    auto button =
        MVMenu::spawnButton(view, {width / 4, -50, width / 2, 40}, tr("BUTTONUPLOAD"), [upload] { upload.send(); });
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    button->addCustomDisplay(
        [b = button.get(), upload] { b->setActive(!upload.name->empty() && !upload.description->empty()); });
}
