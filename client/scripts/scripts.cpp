#include "client/scripts/scripts.h"

// The scripts by the names under which they are started.

void ScriptShelf::load() {}
