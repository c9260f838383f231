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
// and prints how often and how soon it was finished.
//
//     courses [TRIES [EVENT...]]

using namespace EventScripts;

namespace {

std::minstd_rand chance{7};
bool happens(double probability) { return double(chance() - 1) < probability * 2147483646.; }

using Turns = std::map<int, std::map<int, int>>; // joints' states by the number of the turn

struct Outcome {
    int frame = unfinished; // of the finish
    double distance = 1e9;  // between the goal and where tori came nearest to it
    bool isFinished() const { return frame < unfinished; }
    bool operator<(const Outcome& other) const {
        return frame != other.frame ? frame < other.frame : distance < other.distance;
    }
};

struct Course {
    std::string name, mainStep;
    std::optional<Vector3Base> goal = {};
};
std::vector<Course> allCourses() {
    std::vector<Course> courses;
    for (const Race& race : races)
        courses.push_back({race.name, race.mainStep, (race.hasGoal ? race.goal : race.checkPoints[0]).centre});
    for (const HoleInTheWall& hole : holesInTheWall)
        courses.push_back({hole.name, "DeveVuZorOrur", Vector3Base{0, -16, 3}});
    for (const HeadInTheBox& head : headsInTheBox)
        courses.push_back({head.name, "ZizoReDadEdov", head.boxes[0].centre});
    for (const Opener& opener : openers) courses.push_back({opener.name, "OpenerChallenge"});
    return courses;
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
    if (course.mainStep == "OpenerChallenge")
        runStep(course, "PlayOpener", [frames = 0]() mutable { return ++frames < 1000; });

    Outcome outcome;
    int turn = 0, frames = 0;
    const int skip = runStep(course, course.mainStep, [&] {
        const WorldState& world = match::world;
        if (REPLAY_CAN_BE_SUBMITTED || world.replay_mode || world.match_frame >= world.game_frame || ++frames > 3000)
            return false;
        if (course.goal) {
            const Vector3Base at = get_body_info(tori, BODYPARTS::STOMACH).pos;
            outcome.distance =
                std::min(outcome.distance, std::hypot(at.x - 1 - course.goal->x, at.y + 0.1 - course.goal->y));
        }
        if (match::frozen) {
            if (const auto states = turns.find(turn++); states != turns.end())
                for (const auto& [joint, state] : states->second) set_joint_state(tori, joint, state);
            step_game();
        }
        return true;
    });
    if (REPLAY_CAN_BE_SUBMITTED || skip == 0) outcome.frame = match::world.match_frame;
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

void measure(const Course& course, int tries) {
    const auto tell = [](const Outcome& outcome) {
        if (outcome.isFinished())
            std::printf("%6d frames", outcome.frame);
        else
            std::printf("%6.1f m off  ", outcome.distance < 1e9 ? outcome.distance : 0);
    };
    std::printf("%-16s idle ", course.name.c_str());
    Turns best;
    Outcome result = play(course, best);
    tell(result);

    int finished = 0;
    for (int i = 0; i < tries; ++i) {
        const Turns turns = randomTurns();
        const Outcome outcome = play(course, turns);
        finished += outcome.isFinished();
        if (outcome < result) result = outcome, best = turns;
    }
    std::printf("   random %3d of %d, best ", finished, tries);
    tell(result);

    int first = result.isFinished() ? 0 : -1;
    for (int i = 0; i < 5 * tries; ++i) {
        Turns turns = best;
        for (int changes = 1 + int(chance() % 3); changes > 0; --changes)
            change(turns[int(chance() % 10)], happens(0.5) ? 0.1 : 0.4);
        const Outcome outcome = play(course, turns);
        if (!(outcome < result)) continue;
        result = outcome, best = turns;
        if (first < 0 && outcome.isFinished()) first = i + 1;
    }
    std::printf("   searched ");
    tell(result);
    first < 0 ? std::printf("   never finished\n") : std::printf("   first after %d\n", first);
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
    Tutorials::loadOverlay();
    EventScripts::load();
    for (const Course& course : allCourses())
        if (wanted.empty() || in_array(course.name, wanted)) measure(course, tries);
}
