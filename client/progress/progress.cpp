#include "client/progress/progress.h"

// How the area comes into the menu.

void Progress::load() {}
