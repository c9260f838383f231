#pragma once

// What lies on the shelf. A player starts one from the script browser, or on the console with "ls NAME ARGUMENT".
//
// Each is a function that runs anew at every start, with the argument in ARG. What it keeps is an object of this run,
// which its handlers hold (ukedrivers.cpp has a small one). The hook sets are the script's own: started again, the new
// run's handlers take the place of the old one's, and the old object goes with the last of them. Set names without a
// leading "__" are left to such scripts: "unload" on the console ends them all. What they hear through Stage::hear
// rests while a lesson or the like has the game.

namespace ShelfScripts {

// For watching and recording.
void belts();
void movie();
void replaysaver();
void tooltip();
void renderman();

void worldbuilder();

// Training partners.
void opener();
void randomUke();
void ukebot();

// Lessons and practices (lessons/). The first one leads to the second, and that to the fights against uke.
void introLesson();
void movesLesson();
void fightUke();
void comebackPractice();
}
