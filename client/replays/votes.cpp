#include "client/data/request.h"
#include "client/replays/internal.h"
#include "engine/network.h"

// What players think of a replay: stars, and comments that come with them.

namespace {

constexpr int most = 5;
constexpr const char *filled = "../textures/menu/general/buttons/star.tga",
                     *outline = "../textures/menu/general/buttons/starborder.tga",
                     *glow = "../textures/menu/general/buttons/starborderglow.tga";

// Calls add with the place of each star, from 1.
template <class Add>
void placeStars(const ElementRef& element, Add add) {
    const double side = std::floor(std::min({64., element->size.w / most, element->size.h}));
    for (int star = 0; const Area& place : inColumns(centred(element, most * side, side), most)) add(++star, place);
}

// Stars to choose from. Gives how many are chosen.
Shared<int> showReplayRatingVote(const ElementRef& element) {
    const Shared<int> chosen;
    const auto stars = std::make_shared<std::vector<ElementRef>>();
    placeStars(element, [&](int star, const Area& place) {
        stars->push_back(addPart(element, place, {.bgImage = outline}));
        auto button = stars->back()->addChild({.bgImage = glow,
                                               .imageColor = {1, 1, 1, 0},
                                               .imageHoverColor = {1, 1, 1, 0.85},
                                               .imagePressedColor = UICOLORWHITE,
                                               .interactive = true});
        button->addMouseUpHandler([chosen, stars, star] {
            *chosen = star;
            for (int i = 0; i < most; ++i) (*stars)[size_t(i)]->updateImage(i < star ? filled : outline);
        });
    });
    return chosen;
}

void confirm(const MenuWindow& window, const ReplayServerInfo& replay, int stars, const std::string& comment) {
    DialogAnswer::ask(Replays::ReplayVoteAction,
                      tr("REPLAYSVOTECONFIRM1") + " " + num(stars) + " " + tr("REPLAYSVOTECONFIRM2"),
                      num(replay.id) + ";" + num(stars) + ";" + comment, [window] {
                          window.overlay->kill();
                          Replays::getServerReplays();
                      });
}

// ---- Comments

// A comment is a heading and as many rows as its text needs, two lines each.
struct VoteRow {
    std::string text, date = {};
    bool isHeading = false, isLast = false;
};
constexpr double voteHeight = 30, voteScale = 0.6;

std::vector<VoteRow> rowsOf(const std::vector<ReplayComment>& comments, double width) {
    std::vector<VoteRow> rows;
    for (const ReplayComment& comment : comments) {
        rows.push_back({comment.user, comment.date, true});
        const auto lines = textAdapt(comment.comment, FONTS::LMEDIUM, voteScale, width);
        for (size_t i = 0; i < lines.size(); i += 2)
            rows.push_back({lines[i] + (i + 1 < lines.size() ? "\n" + lines[i + 1] : "")});
        rows.back().isLast = true;
    }
    return rows;
}

void showRow(const ElementRef& row, const VoteRow& data) {
    auto box = addPart(row, {row, 5, data.isHeading ? 5. : 0., 5, 0},
                       {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                        .shapeType = ROUNDED,
                        .rounded = {data.isHeading ? 4 : 0, data.isLast ? 4 : 0}});
    if (!data.isHeading)
        return void(MVMenu::spawnLabel(box, Area(box, 10, 0), data.text,
                                       {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = voteScale}));
    const auto [left, right] = inColumns({box, 10}, {REST, REST});
    MVMenu::spawnLabel(box, left, data.text, {.align = LEFTMID, .maxscale = 0.8});
    MVMenu::spawnLabel(
        box, right, data.date,
        {.font = FONTS::LMEDIUM, .align = RIGHTMID, .maxscale = 0.6, .col1 = MV_MENU_DEFAULT_INACTIVE_COLOR});
}

void showReplayCommentList(const ReplayServerInfo& replay, const std::vector<ReplayComment>& comments) {
    const double width = std::min(WIN_W * 0.75, 900.);
    const MenuWindow window = MVMenu::spawnWindow({width, std::min(WIN_H * 0.6, 550.)});
    const std::vector<VoteRow> rows = rowsOf(comments, width - 60);
    const ScrollableList list =
        MVMenu::showList(window.view, {.count = rows.size(),
                                       .rowHeight = voteHeight,
                                       .fill = [rows](const ElementRef& row, size_t i) { showRow(row, rows[i]); },
                                       .clickable = false,
                                       .firstBarSize = 50,
                                       .secondBarSize = 60,
                                       .smudge = 0});
    window.addTitle(list.firstBar, replay.name + " " + tr("WORDBY") + " " + replay.author);
    MVMenu::spawnButton(list.secondBar, Area(list.secondBar, width / 4, 8), tr("REPLAYSADDCOMMENT"),
                        [replay] { Replays::showReplayVoteWindow(replay); });
}
}

void Replays::showReplayRating(const ElementRef& element, const ReplayServerInfo& replay, bool withOwn) {
    const int stars = replay.votes > 0 ? int(std::floor(replay.score / replay.votes + 0.5)) : 0;
    placeStars(element, [&](int star, const Area& place) {
        auto image = addPart(element, place, {.bgImage = star <= stars ? filled : outline});
        if (withOwn && star <= stars && star <= replay.uservote) image->addChild({.bgImage = glow});
    });
}

void Replays::showReplayVoteWindow(const ReplayServerInfo& replay) {
    const double width = std::min(std::max(WIN_W / 2, 400.), 600.), height = std::min(std::max(WIN_H / 2, 320.), 400.);
    const MenuWindow window =
        MVMenu::spawnWindow({width, height}, tr("REPLAYSVOTINGON", {replay.name, tr("REPLAYSREPLAY")}));
    const ElementRef& view = window.view;
    const auto [upper, lower, bar] = inRows(view, {REST, 2 * REST, 70});
    const Shared<int> stars = showReplayRatingVote(addPart(view, {upper, 10, 10, 10, 0}));
    const Shared<std::string> comment;
    MVMenu::spawnTextField2(view, Area(lower, 10, 10, 10, 0), comment,
                            tr("REPLAYSCOMMENT") + " (" + tr("WORDOPTIONAL") + ")",
                            {.textAlign = LEFT, .textScale = 0.65, .allowMultiline = true});
    auto button = MVMenu::spawnButton(view, Area(bar, width / 4, 10), tr("BUTTONSUBMIT"),
                                      [=] { confirm(window, replay, *stars, *comment); });
    button->inactiveColor = MV_MENU_DEFAULT_INACTIVE_COLOR_DARK;
    button->addCustomDisplay([b = button.get(), stars] { b->setActive(*stars > 0); });
}

void Replays::showReplayComments(const ReplayServerInfo& replay) {
    Request::send({.call = [replay] { fetch_replay_comments(replay.id); },
                   .name = "netCommunityReplayComments",
                   .during = Wait(tr("REPLAYSCOMMENTSDOWNLOADING")).overlay,
                   .success =
                       [replay](const std::string& reply) {
                           std::vector<ReplayComment> comments = ParseReplayComments(reply);
                           std::erase_if(comments, [](const ReplayComment& c) { return c.comment.empty(); });
                           if (!comments.empty()) return showReplayCommentList(replay, comments);
                           MVMenu::showConfirmationWindow(tr("REPLAYSNOCOMMENTS"),
                                                          [replay] { showReplayVoteWindow(replay); });
                       },
                   .failure =
                       [](const std::string& error) {
                           MVMenu::showStatusMessage(tr("REPLAYSERRORGETTINGCOMMENTS") + "\n" + error);
                       }});
}
