#pragma once
#include <string>

// Turns a table of poses into drawings of fighters, each a <g> with the pose's name. shapes/poses.txt tells how the
// table is written, shapes/fighter.svg has the parts that a fighter is made of.
std::string drawPoses(const std::string& table);
