#pragma once
#include <string_view>

// The others in the player's room. Nobody is really there, and journeys say themselves who does what; for a player a
// clockwork lets them come and go, talk, wait in the queue, fight and win.
namespace crowd {
void advance();                     // once a frame
void endFight();                    // the player leads his own fighter again
void hear(std::string_view player); // a whisper, which is answered
int fightsAhead();                  // before the player's own; 0 when he has it, or doesn't wait for one
}
