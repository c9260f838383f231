#pragma once

// What lies on the shelf. The player starts a script from the script browser, or on the console with "ls NAME
// ARGUMENT".
//
// Each is a function that runs anew at every start, with the argument in ARG. What it keeps is an object of this run,
// which its handlers hold (ukedrivers.cpp has a small one). The hook sets are the script's own: started again, the new
// run's handlers take the place of the old one's, and the old object goes with the last of them. Sets without "__mv"
// are those of such scripts, and "unload" on the console ends them.

namespace ShelfScripts {

// Training partners.
void opener();
void randomUke();
void ukebot();
}
