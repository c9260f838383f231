#include "client/data/texts.h"
#include "client/events/opener.h"
#include "engine/world.h"
#include <algorithm>
#include <cmath>
#include <cstdio>

// The opener challenges: how each judges a run, and the rules that it is played by.

using namespace Tutorials;

namespace EventScripts {
namespace {

// ---- What uke has come to

bool isTorn(int joint) { return get_joint_dismember(uke, joint); }
int countTorn() {
    int count = 0;
    for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint) count += isTorn(joint);
    return count;
}
// How high each part of him is: joints at their lowest point, bodies in their middle.
template <class F>
double heightOf(double height, F&& choose) {
    for (int joint = JOINTS::NECK; joint <= JOINTS::L_ANKLE; ++joint)
        height = choose(height, get_joint_pos(uke, joint).z - get_joint_radius(uke, joint));
    for (int body = BODYPARTS::HEAD; body <= BODYPARTS::L_FOOT; ++body)
        height = choose(height, get_body_info(uke, body).pos.z);
    return std::ceil(height * 100 - 0.5) / 100;
}

// ---- What the player is told

std::string withDecimals(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", value);
    return text;
}

// Changes the text that an additional task has in the step file.
template <class F>
void rewrite(size_t line, F&& change) {
    if (line >= TaskViewHolder.extra.size()) return;
    const TutorialTask& task = TaskViewHolder.extra[line];
    task.textView->addAdaptedText(change(getText(task.text)),
                                  {.font = FONTS::LMEDIUM, .align = LEFTMID, .maxscale = 0.6});
}
void tell(const std::string& value) {
    rewrite(0, [&](const std::string& text) { return text.substr(0, text.find(':')) + ": " + value; });
}
// Another number wherever one stands before that unit.
std::string withNumber(std::string_view text, int number, std::string_view unit = {}) {
    std::string changed;
    while (!text.empty()) {
        const size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
        const bool isMeant = digits && text.substr(digits).starts_with(unit);
        const size_t length = std::max<size_t>(digits, 1);
        changed += isMeant ? num(number) : std::string(text.substr(0, length));
        text.remove_prefix(length);
    }
    return changed;
}

// The main task, and the optional one.
void reach(Tally& tally, double value, double enough, double more) {
    tally.part = std::max(tally.part, value / enough);
    if (value >= enough && !std::exchange(REPLAY_CAN_BE_SUBMITTED, true)) taskComplete(true);
    if (value >= more) taskOptComplete(1);
}

// ---- How a run is judged

// His head has to come off. Who cuts him in two and leaves his limbs on gets more.
void cutHead(Tally&) {
    using namespace JOINTS;
    if (isTorn(NECK)) {
        REPLAY_CAN_BE_SUBMITTED = true;
        taskOptComplete(1);
    }
    constexpr int trunk[] = {CHEST, LUMBAR, ABS},
                  limbs[] = {R_PECS, R_SHOULDER, L_PECS, L_SHOULDER, R_GLUTE, L_GLUTE, R_HIP, L_HIP};
    if (std::ranges::any_of(trunk, isTorn) && std::ranges::none_of(limbs, isTorn)) taskOptComplete(2);
}

void tearForPrizes(Tally& tally) {
    constexpr struct {
        int st[5], qc; // how many joints each step is worth a Dariz Azizu more, and what each joint is worth
    } prizeRewards = {{2, 5, 9, 14, 20}, 700};
    const int count = countTorn();
    const bool isEnough = count >= prizeRewards.st[0];
    tally.part = std::max(tally.part, double(count) / prizeRewards.st[0]);
    REPLAY_CAN_BE_SUBMITTED |= isEnough;
    const int st = int(std::ranges::count_if(prizeRewards.st, [=](int step) { return count >= step; }));
    rewrite(0, [=](const std::string& text) { return withNumber(text, count); });
    rewrite(1, [=](const std::string& text) {
        return withNumber(withNumber(text, st, " ST"), isEnough ? count * prizeRewards.qc : 0, " QC");
    });
}

void injure(Tally& tally) { reach(tally, injuryOfUke(), 100'001, 300'001); }

void throwHigh(Tally& tally) {
    const double highest = heightOf(0, [](double a, double b) { return std::max(a, b); });
    tally.height = std::max(tally.height, highest);
    tell(withDecimals(highest) + "m (" + withDecimals(tally.height) + "m " + tr("EVENTSMOST") + ")");
    reach(tally, tally.height, 15, 50);
}

void keepAloft(Tally& tally) {
    const double lowest = heightOf(100, [](double a, double b) { return std::min(a, b); });
    tally.frames = lowest >= 0.35 ? tally.frames + 1 : 0;
    tally.maxFrames = std::max(tally.maxFrames, tally.frames);
    const bool wasLonger = tally.maxFrames > tally.frames;
    const std::string frames = " " + tr("EVENTSFRAMES");
    tell(num(tally.frames) + frames +
         (wasLonger ? " (" + num(tally.maxFrames) + frames + " " + tr("EVENTSBEST") + ")" : ""));
    reach(tally, tally.maxFrames, 200, 650);
}

void tear(Tally& tally) {
    const int dismembers = countTorn();
    tell(counted(dismembers, "EVENTSTORNJOINT"_key, "EVENTSTORNJOINTS"_key));
    reach(tally, dismembers, 3, 5);
}

void beFast(Tally& tally) {
    double fastest = 0;
    for (int body = BODYPARTS::HEAD; body <= BODYPARTS::L_FOOT; ++body) {
        const Vector3Base v = get_body_linear_vel(tori, body);
        fastest = std::max(fastest, std::hypot(v.x, v.y, v.z));
    }
    fastest = std::floor(fastest * 100 + 0.5) / 100;
    tally.maxVelocity = std::max(tally.maxVelocity, fastest);
    tell(num(tally.maxVelocity) + " (" + tr("EVENTSCURRENT") + " " + num(fastest) + ")");
    reach(tally, tally.maxVelocity, 40, 55);
}

constexpr const char *host = "rook", *guest = "marrow"; // accounts
}

double injuryOfUke() {
    const auto info = get_player_info(uke);
    return info ? std::floor(info->injury + 0.5) : 0;
}

const std::vector<Opener> openers = {
    {.name = "openerchallenge",
     .openerStopframe = 60,
     .rules = {{"matchframes", "1000"}, {"engagedistance", "-200"}, {"fracture", "0"}, {"gravity", "0 0 -15"}},
     .head = host,
     .resumeSkip = 4,
     .judge = cutHead,
     .testsReplays = false,
     .testsEachFrame = true,
     .hasToggle = false,
     .offersReplays = false,
     .autosaves = false,
     .marksTask = false,
     .showsUke = false,
     .rewindsToHere = true,
     .rulesKey = RulesKey::HOLDS,
     .submit = wideSubmit},
    {.name = "openerch2",
     .openerStopframe = 50,
     .rules = {{"matchframes", "1000"}, {"engagedistance", "300"}, {"fracture", "0"}, {"gravity", "0 0 -30"}},
     .head = host,
     .resumeSkip = 4,
     .judge = tearForPrizes,
     .testsReplays = false,
     .autosaves = false,
     .showsUke = false,
     .rulesKey = RulesKey::HOLDS},
    {.name = "openerch3",
     .openerStopframe = 100,
     .rules = {{"matchframes", "800"},
               {"engagedistance", "174"},
               {"fracture", "0"},
               {"gravity", "0 0 -19"},
               {"dismemberthreshold", "100"}},
     .head = host,
     .resumeSkip = 4,
     .judge = injure,
     .testsReplays = false,
     .rulesKey = RulesKey::HOLDS},
    {.name = "openerch4",
     .openerStopframe = 150,
     .rules = {{"matchframes", "900"},
               {"engagedistance", "260"},
               {"fracture", "0"},
               {"gravity", "0 0 -15"},
               {"dismemberthreshold", "100"},
               {"flags", "2"}},
     .head = host,
     .resumeSkip = 4,
     .judge = throwHigh,
     .rulesKey = RulesKey::HOLDS},
    {.name = "openerch5",
     .openerStopframe = 50,
     .rules = {{"matchframes", "1500"},
               {"engagedistance", "160"},
               {"gravity", "0 0 -9.82"},
               {"flags", "6"},
               {"dismemberthreshold", "150"}},
     .head = host,
     .judge = keepAloft,
     .showsFloor = true},
    {.name = "openerch6",
     .openerStopframe = 50,
     .rules = {{"matchframes", "1000"},
               {"engagedistance", "200"},
               {"gravity", "0 0 -30"},
               {"flags", "2"},
               {"dismemberthreshold", "100"}},
     .head = guest,
     .judge = tear},
    {.name = "openerch7",
     .openerStopframe = 130,
     .rules = {{"matchframes", "1000"},
               {"engagedistance", "274"},
               {"gravity", "0 0 -9.82"},
               {"flags", "2"},
               {"dismemberthreshold", "100"}},
     .head = host,
     .judge = beFast,
     .testsOpener = false},
    {.name = "openerch8",
     .openerStopframe = 153,
     .rules = {{"matchframes", "1500"},
               {"engagedistance", "800"},
               {"gravity", "0 0 -30"},
               {"engageplayerpos", "-10,-21,1,0,8,1"},
               {"flags", "0"}},
     .hasMod = true,
     .head = host}};
}
