#pragma once
#include <array>
#include <optional>

// Who has won, by the rules in force.
namespace referee {
struct Verdict {
    int end = -1;                 // the match frame at which the match ended
    int out = -1;                 // who was disqualified
    bool isPlayedOn = false;      // all the same, turn by turn and for as long as the player likes
    std::array<int, 4> down = {}; // for how many frames each fighter has touched the ground with what may not
    bool isFinal() const { return end >= 0 && !isPlayedOn; }
};
inline Verdict verdict;

std::optional<int> decide(); // after each frame: how the match has just ended, a GAMEOVER_TYPE
int without(int player);     // who wins when that fighter is out
}
