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
}
