#include "client/scripts/scripts.h"
#include "client/scripts/internal.h"
#include "engine/scripts.h"

// The scripts by the names under which they are started.

void ScriptShelf::load() {
    using namespace ShelfScripts;
    add_script("belts", belts);
    add_script("movie", movie);
    add_script("replaysaver", replaysaver);
    add_script("renderman", renderman);
    add_script("tooltip", tooltip);
    add_script("opener", opener);
    add_script("random", randomUke);
    add_script("ukebot", ukebot);
    add_script("worldbuilder", worldbuilder);
    add_script("tutorial/tutorial6", introLesson); // by these names the engine starts them, too
    add_script("tutorial/tutorial7", movesLesson);
    add_script("tutorial/fight_uke_v01", fightUke);
    add_script("tutorial/cbpractice", comebackPractice);
}
