#pragma once
#include "standin/fight/fighters.h"

// The ghost: how the coming frames would pass with the joints and grips as they are set now.
namespace ghost {
inline int mode = GhostMode::GHOST_SELECTED; // which fighters' ghosts are drawn
// From the next frame on. Worked out when something has changed since the last call, so it costs little to ask for in
// every drawn frame; valid until the next call.
const std::vector<fighters::Moment>& ahead(int frames);
}
