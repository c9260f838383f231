#pragma once
#include "client/ui/element.h"

// The game's view steps aside for what lies over the fighters and changes what is seen of them: its middle glides to
// that of the widest place beside all such elements, and back when they have gone.
void standBeside(const ElementRef& cover);
