#pragma once
#include "client/ui/listen.h"

// Who has the game. There is one under all screens, with its fight, its keys, its options and its chat. It is the
// player's own, in free play or in a room, until a lesson, an event or the like takes it over:
//
//     Stage::take([](const ElementRef& act) { // whoever had it has left, and so has the player his room
//         act->atEnd(putBack);
//         Stage::setOption("hud", 0);         // for as long as the game is the caller's
//     });
//
// The element ends when somebody else takes the game, when the player enters a room, or with Stage::leave(). What hangs
// on it ends with it; so it does when the function fails. Then the rules, the ghost, the camera and the choice of
// fighters are as the player had them: nobody needs to put those back. What lies over a game, as a tool's window does,
// goes when the game changes hands, before the next one begins:
//
//     Stage::Changed.listen(window, [w = window.get()] { w->kill(); });

namespace Stage {
void take(Callback<void(const ElementRef& act)> begin);
void leave(); // the game is the player's own again
void quit();  // likewise, and he has a new fight: for who leaves him in the middle of one
// For who has the game and doesn't want to be left by mistake. The question is asked before somebody else takes it and
// before the player enters a room, and calls `go` after a yes. It returns false when there is nothing to lose.
void askFirst(Callback<bool(Callback<void()> go)> question);
int keepOutOfRoom(); // when the engine is about to let the player into one: 1 while he is asked, else the game is his
// Begins a game of the taker's own, whose rules hold for it alone; without `begin` the present one goes on. `next` is
// called for the first one that isn't begun so: as a rule that is the player's, and all is his again.
void play(const Callback<void()>& begin, Callback<void()> next = leave);
bool isTaken();
inline Change Changed; // somebody else has the game, who may be the player again

void setOption(const std::string& name, int value);
// The chat's key does nothing, until the game is the player's own. Who closes the chat for a moment alone, as a text
// field does, opens it only if it was open before.
void closeChat();
void openChat();

// An `add_hook` for what belongs to the game under the menu: while that is open, it neither draws over it nor hears the
// player's hands. What belongs to the player's own game, as his scripts do, rests while somebody else has it.
void hear(std::string_view event, std::string_view set, HookHandler handler);
template <class F>
void hear(std::string_view event, std::string_view set, F f) {
    hear(event, set, hook_handler(std::move(f)));
}
void keepKeys(const ElementRef& question);         // from the game while it lives, but for those that lead to the menu
bool keeps(int key, int scancode, bool isPressed); // whether such a one, or the menu, does
}
