#pragma once
#include "engine/types.h"
#include <string>

// What tori's joint or hand under the pointer is called, and what it does now.
class LessonTooltips {
    struct Part {
        int id = -1; // none
        std::string name = {};
        Vector3Base pos = {};
    };
    Part joint, hand;

public:
    void set_joint_tooltip(int player, int joint);
    void set_hand_tooltip(int player, int body);
    bool isOverJoint() const { return joint.id >= 0; }
    bool isOverHand() const { return hand.id >= 0; }
    void draw() const;
};
