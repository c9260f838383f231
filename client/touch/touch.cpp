#include "client/touch/touch.h"

// How the area comes into the game.

void Touch::load() {}
