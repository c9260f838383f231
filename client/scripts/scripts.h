#pragma once

// Scripts that a player starts by hand: a world builder, helpers for recording, training partners and lessons.

namespace ScriptShelf {
void load();
}
