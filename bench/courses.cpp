#include "bench/home.h"
#include "client/events/events.h"
#include "client/events/opener.h"
#include "client/events/race.h"
#include "client/events/wall.h"
#include "engine/hooks.h"
#include "standin/clock.h"
#include "standin/fight/fighters.h"
#include "standin/fight/match.h"
#include <cmath>
#include <cstdio>
#include <fstream>
#include <random>

// How hard the events are: plays each with the space bar alone, with random turns and with turns that are searched for,
// and prints how often and how soon it was finished, and after how many plays each of its optional tasks was done.
// Those that take more practice than that are done by a replay in plans/, which the game can show as well.
//
//     courses [TRIES [EVENT...]]

using namespace EventScripts;

namespace {

std::minstd_rand chance{7};
bool happens(double probability) { return double(chance() - 1) < probability * 2147483646.; }

using Turns = std::map<int, std::map<int, int>>; // joints' states by the number of the turn
constexpr int hands = 20;                        // added to a hand's number, for its grip
void setPart(int part, int state) {
    part < hands ? set_joint_state(tori, part, state) : set_grip_info(tori, part - hands, state);
}

struct Outcome {
    int frame = unfinished; // of the finish
    double distance = 1e9; // from where tori came nearest to the goal, or the part of an opener's task that was missing
    std::map<int, double> tasks = {}; // the same for the optional ones, by their ids; those that were done are missing
    bool isFinished() const { return frame < unfinished; }
    bool operator<(const Outcome& other) const {
        return frame != other.frame ? frame < other.frame : distance < other.distance;
    }
};

struct Course {
    std::string name, mainStep;
    std::optional<Vector3Base> goal = {};
    const Race* race = nullptr;
    const Opener* opener = nullptr;
};
std::vector<Course> allCourses() {
    std::vector<Course> courses;
    for (const Race& race : races)
        courses.push_back({race.name, race.mainStep, (race.hasGoal ? race.goal : race.checkPoints[0]).centre, &race});
    for (const HoleInTheWall& hole : holesInTheWall)
        courses.push_back({hole.name, "DeveVuZorOrur", Vector3Base{0, -16, 3}});
    for (const HeadInTheBox& head : headsInTheBox)
        courses.push_back({head.name, "ZizoReDadEdov", head.boxes[0].centre});
    for (const Opener& opener : openers) courses.push_back({opener.name, "OpenerChallenge", {}, nullptr, &opener});
    return courses;
}

double between(Vector3Base place, const Vector3Base& centre, bool inHeight) {
    place = {place.x - 1 - centre.x, place.y + 0.1 - centre.y, inHeight ? place.z - centre.z : 0};
    return std::hypot(place.x, place.y, place.z);
}
// How far tori is from a zone, or the thing that is to be in the goal with him.
double distanceTo(const Race& race, const Zone& zone) {
    if (race.bonusObject && !zone.visible) return between(get_obj_pos(race.bonusObject), race.goal.centre, true);
    return between(get_body_info(tori, BODYPARTS::STOMACH).pos, zone.centre, !zone.rad);
}

// While nothing has come of an opener yet, who is nearer to uke is better off.
double betweenFighters() {
    const Vector3Base from = get_body_info(tori, BODYPARTS::STOMACH).pos,
                      to = get_body_info(uke, BODYPARTS::STOMACH).pos;
    return std::hypot(from.x - to.x, from.y - to.y);
}

void lower(double& least, double value) { least = std::min(least, value); }
void look(const Course& course, Outcome& outcome) {
    if (course.goal) lower(outcome.distance, between(get_body_info(tori, BODYPARTS::STOMACH).pos, *course.goal, false));
    if (course.opener) lower(outcome.distance, 1 - tally.part + (tally.part ? 0 : betweenFighters()));
    for (const TutorialTask& task : Tutorials::TaskViewHolder.optional) {
        double& least = outcome.tasks.try_emplace(task.id, 1e9).first->second;
        if (course.opener) lower(least, 1 - tally.part);
        if (course.race)
            for (const Zone& zone : course.race->checkPoints)
                if (zone.task == task.id) lower(least, distanceTo(*course.race, zone));
    }
}

// A step of the event, frame by frame, until it is over or the caller has seen enough.
template <class F>
int runStep(const Course& course, const std::string& step, F&& goesOn) {
    Tutorials::CurrentStep = std::make_shared<TutorialStep>();
    const ElementRef view = Tutorials::MainView->addChild({});
    const auto reqTable = std::make_shared<TutorialStepRequirements>();
    Tutorials::FunctionFiles.at("events/" + course.name)().at(step)(view, reqTable);
    while (!reqTable->ready && goesOn()) {
        match::advance();
        clocks::advance();
        call_hook("draw2d");
    }
    remove_hooks(Tutorials::StepHook);
    view->kill();
    return reqTable->ready ? reqTable->skip : -1;
}

Outcome play(const Course& course, const Turns& turns) {
    Tutorials::CurrentTutorial = course.name;
    runStep(course, "PrepareNewGame", [] { return false; });
    if (course.opener) runStep(course, "PlayOpener", [frames = 0]() mutable { return ++frames < 1000; });

    Outcome outcome;
    int turn = 0, frames = 0;
    const auto note = [&] {
        if (REPLAY_CAN_BE_SUBMITTED && !outcome.isFinished()) outcome.frame = match::world.match_frame;
    };
    const int skip = runStep(course, course.mainStep, [&] {
        const WorldState& world = match::world;
        note();
        const bool goesOn = course.opener && !std::ranges::all_of(Tutorials::TaskViewHolder.optional,
                                                                  &TutorialTask::complete); // an opener's more is more
        if ((outcome.isFinished() && !goesOn) || world.replay_mode || world.match_frame >= world.game_frame ||
            ++frames > 3000)
            return false;
        look(course, outcome);
        if (match::frozen) {
            if (const auto states = turns.find(turn++); states != turns.end())
                for (const auto& [part, state] : states->second) setPart(part, state);
            step_game();
        }
        return true;
    });
    note();
    if (skip == 0) outcome.frame = match::world.match_frame;
    for (const TutorialTask& task : Tutorials::TaskViewHolder.optional)
        if (task.complete) outcome.tasks.erase(task.id);
    remove_hooks(Tutorials::StaticHook);
    return outcome;
}

void change(std::map<int, int>& states, double part) {
    for (int joint = 0; joint < 20; ++joint)
        if (happens(part)) states[joint] = 1 + int(chance() % 4);
}
Turns randomTurns() {
    Turns turns;
    change(turns[0], 0.8);
    for (int turn = 1; turn < 12; ++turn)
        if (happens(0.35)) change(turns[turn], 0.3);
    return turns;
}

Turns varied(Turns turns) {
    for (int changes = 1 + int(chance() % 3); changes > 0; --changes)
        change(turns[int(chance() % 10)], happens(0.5) ? 0.1 : 0.4);
    return turns;
}

// Those of a replay in which an opener's optional tasks are done.
Turns knownTurns(const Course& course) {
    if (!course.opener) return {};
    std::ifstream in(launch.game / "../bench/plans" / (course.name + ".rpl"));
    std::vector<std::string> lines;
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    Turns turns;
    for (const Turn& turn : readTurns(lines)) {
        if (turn.frame < course.opener->openerStopframe) continue;
        auto& states = turns[(turn.frame - course.opener->openerStopframe) / 10] = turn.moves;
        for (const auto& [hand, grip] : turn.grip) states[hands + hand] = grip;
    }
    return turns;
}

// The plays of one event. For each of its tasks the one is kept that came nearest to it.
class Trials {
    struct Nearest {
        double distance = 1e10;
        Turns turns = {};
        int plays = 0; // until it was done
    };
    const Course& course;
    std::map<int, Nearest> tasks;
    int plays = 0;

public:
    Outcome best;
    Turns turns;
    explicit Trials(const Course& course) : course(course) {}
    Outcome add(const Turns& tried);
    void searchTasks(int tries);
};
Outcome Trials::add(const Turns& tried) {
    const Outcome outcome = play(course, tried);
    ++plays;
    if (outcome < best) best = outcome, turns = tried;
    for (const TutorialTask& task : Tutorials::TaskViewHolder.optional) {
        Nearest& nearest = tasks[task.id];
        if (nearest.plays) continue;
        const auto missed = outcome.tasks.find(task.id);
        if (missed == outcome.tasks.end())
            nearest.plays = plays;
        else if (missed->second < nearest.distance)
            nearest = {missed->second, tried};
    }
    return outcome;
}
void Trials::searchTasks(int tries) {
    const Turns known = knownTurns(course);
    const Outcome shown = known.empty() ? Outcome{} : play(course, known);
    for (auto& [id, nearest] : tasks) {
        for (int i = 0; i < tries && !nearest.plays; ++i) add(varied(nearest.turns));
        std::printf("   task %d ", id);
        if (nearest.plays)
            std::printf("after %d", nearest.plays);
        else if (course.opener)
            std::printf("never: %.1f times the main task", 1 - nearest.distance);
        else
            std::printf("never: %.1f off", nearest.distance);
        if (!known.empty())
            std::printf(shown.tasks.contains(id) ? ", nor by the known plan" : ", done by the known plan");
    }
}

void tell(const Outcome& outcome) {
    outcome.isFinished() ? std::printf("%6d frames", outcome.frame) : std::printf("%6.1f off   ", outcome.distance);
}

void measure(const Course& course, int tries) {
    Tutorials::loadOverlay();
    for (const TutorialStepRef& step : Tutorials::loadTutorial(course.name, "events/"))
        for (const TutorialTask& task : step->taskoptional) Tutorials::addOptionalTask(task, nullptr);
    Trials trials(course);
    std::printf("%-16s idle ", course.name.c_str());
    tell(trials.add({}));

    int finished = 0;
    for (int i = 0; i < tries; ++i) finished += trials.add(randomTurns()).isFinished();
    std::printf("   random %3d of %d, best ", finished, tries);
    tell(trials.best);

    int first = trials.best.isFinished() ? 0 : -1;
    for (int i = 0; i < 5 * tries; ++i)
        if (trials.add(varied(trials.turns)).isFinished() && first < 0) first = i + 1;
    std::printf("   searched ");
    tell(trials.best);
    first < 0 ? std::printf("   never finished") : std::printf("   first after %d", first);
    trials.searchTasks(5 * tries);
    std::printf("\n");
    std::fflush(stdout);
}
}

int main(int count, char** words) {
    const int tries = count > 1 ? std::atoi(words[1]) : 40;
    const std::vector<std::string> wanted(words + std::min(count, 2), words + count);
    const Home home;
    clocks::step = 0.02;
    for (const Opener& opener : openers) { // which the server sends otherwise
        const std::string file = std::string("replay/system/events/") + opener.name + ".rpl";
        std::ifstream in(launch.game / "service/files" / file);
        folder::write(file, std::string(std::istreambuf_iterator<char>(in), {}));
    }
    match::begin();
    EventScripts::load();
    for (const Course& course : allCourses())
        if (wanted.empty() || in_array(course.name, wanted)) measure(course, tries);
}
