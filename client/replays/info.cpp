#include "client/data/player.h"
#include "client/replays/internal.h"
#include "engine/files.h"
#include "engine/options.h"
#include "engine/text.h"

// One of the player's replays, and what can be done with it.

namespace {

constexpr double gap = 10;

struct Column {
    ElementRef panel;
    Area rest{panel, gap, gap};

    ElementRef write(double height, std::string_view text, const AdaptedTextOptions& options) {
        return MVMenu::spawnLabel(panel, rest.takeTop(height), text, options);
    }
    Area next() { return rest.takeBottom(std::min(panel->size.h / 10, 64.), gap); } // from below
    ElementRef add(std::string_view text, Callback<void()> action) {
        return MVMenu::spawnButton(panel, next(), text, std::move(action));
    }
};

bool isMissing(const std::string& player) { return player.empty() || player == " "; }

std::string playersOf(const ReplayInfo& replay) {
    const auto& players = replay.bouts;
    std::string text = players.empty() || isMissing(players[0]) ? tr("REPLAYSDATACORRUPT") : players[0];
    for (size_t i = 1; i < players.size(); ++i)
        if (!isMissing(players[i])) text += " " + tr("WORDVS") + " " + players[i];
    return text;
}

// After the last word, or under it where that leaves no room.
void addTagButton(const ElementRef& tags, const ReplayRef& replay) {
    constexpr double side = 18;
    const double line = getFontMod(tags->textFont) * 10 * tags->textScale;
    double x = tags->dispstr.empty() ? 0 : shownWidth(tags->dispstr.back(), tags->textFont) * tags->textScale + 3,
           y = (double(tags->dispstr.size()) - 1) * line + 1;
    if (x + side > tags->size.w) {
        x = 0;
        y += line;
    }
    if (readsFromTheRight()) x = tags->size.w - side - x;
    MVMenu::spawnButton(tags, {x, std::min(y, tags->size.h - side), side, side}, {}, [replay] {
        Replays::showTagsModify(replay);
    })->addAdaptedText("+", {.font = FONTS::LMEDIUM});
}

void showAutosaveToggle(Column& column) {
    auto strip = addPart(column.panel, column.next(),
                         {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR, .shapeType = ROUNDED, .rounded = 4});
    const double side = strip->size.h - 16;
    const auto [box, text] = inColumns({strip, 8, 4}, {side, REST}, 12);
    MVMenu::spawnToggle2(strip, centred(box, side), get_option("autosave") != 0,
                         [](bool isOn) { set_option("autosave", isOn); });
    MVMenu::spawnLabel(strip, text, tr("REPLAYSAUTOSAVEOPTION"),
                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.8});
}

// At the end of another button.
void addShareButton(const ElementRef& button, const std::string& file) {
    const double side = button->size.h;
    button->size.w -= side + gap;
    for (const ElementRef& label : button->child) label->size.w -= side + gap;
    MVMenu::spawnButton(button->parent, {-side - gap, button->shift.y, side, side}, {}, [file] { share_file(file); })
        ->addChild({.shift = {side / 5, side / 5},
                    .bgImage = PLATFORM == "ANDROID" ? "../textures/menu/general/buttons/share-android.tga"
                                                     : "../textures/menu/general/buttons/share-ios.tga"});
}

bool canUploadReplay(const ReplayInfo& replay) {
    const std::string me = lower(MV_MENU_PLAYER_INFO.username);
    const auto isMe = [&](const std::string& name) { return lower(name) == me; };
    return !replay.uploaded && !me.empty() && (isMe(replay.author) || std::ranges::any_of(replay.bouts, isMe));
}
}

void Replays::showReplayInfo(const ElementRef& panel, const ReplayList& list, size_t index) {
    panel->kill(true);
    MVMenu::addBottomBloodSmudge(panel, 2);
    Column column{panel};
    if (ReplaysInternal::SelectedFolder == "replay/autosave") showAutosaveToggle(column);
    if (index >= list.size()) {
        MVMenu::spawnLabel(panel, column.rest, tr("REPLAYSEMPTYFOLDER"));
        return;
    }
    const ReplayRef replay = list[index];
    auto& selected = ReplaysInternal::SelectedReplay;
    selected.replay = replay;
    selected.list = list;
    selected.idx = index;

    const ElementRef manage = column.add(tr("REPLAYSMANAGE"), [replay] { showReplayManageWindow(replay); });
    if (PLATFORM == "ANDROID" || PLATFORM == "IPHONEOS") addShareButton(manage, replay->filename);
    if (canUploadReplay(*replay)) column.add(tr("BUTTONUPLOAD"), [replay] { showUploadWindow(replay); });
    column.add(tr("BUTTONVIEW"), [replay, list, index] { playReplay(*replay, list, index); });

    const double line = std::min({panel->size.h / 16, 50., column.rest.h / 7.6});
    const auto write = [&](double lines, const std::string& text, int align = CENTERMID) {
        return column.write(lines * line, text, {.font = FONTS::LMEDIUM, .align = align, .maxscale = 0.7});
    };
    column.write(2 * line, replay->name, {.font = FONTS::BIG, .maxscale = MVMenu::headingScale(0.65)});
    write(1.6, replay->author == "autosave" ? replay->author : tr("REPLAYSBY") + " " + replay->author);
    write(1, tr("REPLAYSPLAYERS") + ": " + playersOf(*replay), CENTERBOT);
    write(1, tr("REPLAYSMOD") + ": " + replay->mod);
    addTagButton(write(2, tr("REPLAYSTAGS") + ": " + (replay->tags == " " ? tr("WORDNONE") : replay->tags), LEFT),
                 replay);
}
