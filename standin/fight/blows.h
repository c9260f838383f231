#pragma once
#include "standin/fight/bodies.h"

// What collisions do to the fighters: injuries and score, bruises, blood, torn and broken joints.
namespace blows {
constexpr double forceOf = 5;    // mass times speed in the units of the rules' thresholds: a good kick has 100
void strike(const Touch& touch); // solids count as step.cpp lays them out: 21 for each fighter, then the objects
void part();                     // forgets who has hit whom once they have come apart
void bleed();                    // lets the drops fly for a frame
}
