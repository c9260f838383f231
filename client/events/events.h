#pragma once

// Races and challenges against the clock: what their step files ask for by name.

namespace EventScripts {
void load();
}
