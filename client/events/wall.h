#pragma once
#include "client/events/internal.h"

// Challenges with a wall. In one all of tori has to get through a hole in it, in the other one his head has to hit a
// box.

namespace EventScripts {

struct HoleInTheWall {
    const char* name;
    std::string_view title = {}, head = {};
    bool isTranslated = false;
    std::optional<size_t> longestName = {}; // of an entry
    double messageLeft = 0.57;              // a part of the lost screen's width
    Color messageColor = MV_MENU_DEFAULT_YELLOW;
    std::optional<Color> messageShadow = MV_MENU_DEFAULT_DARKER_COLOR;
    double messageOutline = 1.5;
};
extern const std::vector<HoleInTheWall> holesInTheWall;
StepFunctions holeSteps(const HoleInTheWall& event);

struct HeadInTheBox {
    struct Box {
        Vector3Base centre, size;
    };
    const char* name;
    std::string_view head;
    Box boxes[3];
};
extern const std::vector<HeadInTheBox> headsInTheBox;
StepFunctions headSteps(const HeadInTheBox& event);
}
