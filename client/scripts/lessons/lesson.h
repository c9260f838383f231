#pragma once
#include "client/base/helpers.h"
#include "client/scripts/lessons/button.h"
#include "client/scripts/lessons/tooltips.h"
#include "client/ui/stage.h"
#include "engine/hooks.h"
#include <memory>
#include <optional>

// The older lessons run over the game by themselves: a box at the bottom of the window says what to do, and a round
// button in its corner leads on. A lesson is a table of steps, which follow one another.

struct LessonStep {
    enum Scene { SAME, BOX_RISES, BOX_SINKS, CLEARS, WHITENS }; // a white sheet leaves the game, or covers it

    std::vector<std::string> lines = {}; // one or two, which fade in
    Scene scene = SAME;
    double pace = 0.02;           // of the sheet, in each frame
    Callback<void()> begin = {};  // in its first frame
    Callback<void()> during = {}; // in each, below the lines

    // It is done when all of this is. A step that names nothing of it waits for its scene and its lines.
    Callback<bool()> until = {}; // this has been true; the scene isn't waited for then
    bool button = false;         // and since then the button was clicked
    double lasts = 0, stays = 0; // seconds since it began, and since its scene and its lines were there

    Callback<void()> end = {}; // then, before the lines fade out
    bool keepsLines = false;   // they don't: the next step goes on with them
};

class Lesson : public std::enable_shared_from_this<Lesson> {
public:
    virtual ~Lesson() = default;
    void start_tutorial();

protected:
    Lesson();

    // What a lesson is made of.
    std::vector<LessonStep> steps;
    int actions = 1;                // that close the ring around the button
    bool buttonAwaitsLines = false; // until they have faded in
    Callback<void()> next;          // the lesson that is offered at its end
    virtual void prepare() = 0;     // the game
    virtual void restore() = 0;     // what it has changed
    virtual void tut_visuals();     // what is drawn in each frame, below all else: the box and the button
    virtual double lineTop(size_t line) const;

    // Handlers that end with the lesson, or with the step.
    template <class F>
    void listen(std::string_view event, const char* set, F handler) {
        Stage::hear(event, set,
                    HookHandler([self = shared_from_this(), handle = hook_handler(std::move(handler))](
                                    const HookArgs& args) { return handle(args); }));
    }
    template <class F>
    void listenForStep(std::string_view event, F handler) {
        listen(event, "conditions", std::move(handler));
    }

    // Whether the event has brought what is wanted since the step began. `keeps`: the game hears nothing of it.
    Callback<bool()> hasHeard(std::string_view event, Callback<bool(int what)> isWanted, bool keeps = false);

    static void command(const std::string& text); // nobody reads what it prints
    void showTooltips(bool shown);
    LessonTooltips tooltips;

    double width = 0, height = 0; // of the window
    int completion = 0;           // actions so far
    double trans_modifier = 0;    // how far the lines have faded in
    double height_modifier = 0;   // how far the box has risen, in pixels
    double run_delay() const;     // seconds since the step began
    const LessonStep& step() const { return steps[current]; }

private:
    // The step that is under way.
    size_t current = 0;
    bool hasBegun = false, change_init = false, isReady = false, isOver = false; // all is there; `until` was true
    bool wait_for_continue = false;
    double t0 = 0, t1 = 0; // when it began, and when all was there

    double sheet = 0;             // how white the game is
    double completion_change = 0; // what the ring shows
    double redness = 0;           // of the button
    bool isPressed = false, hand_joint_render = false;
    LessonButton proceed, next_tut, quit;

    bool tut_end() const { return current == steps.size(); }
    bool isLive() const;
    template <class F>
    void eachLiveButton(F f);
    void mouse_up(double x, double y);
    void run(const ElementRef& act);
    void end();

    void fitWindow();
    void play();
    void begin();
    bool message_transition();
    bool isDone();
    void step_change();
    void drawLines() const;
    void drawEnd();
};

bool approach(double& value, double goal, double by); // moves it there, so much in each frame; true at its end
bool isAtFrame(int frame);                            // the replay, or at its end; also when none plays
void draw_sheet(double alpha);
