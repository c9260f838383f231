#pragma once
#include "standin/fight/match.h"
#include "standin/fight/replay.h"
#include <array>

// What the match's own files share.
namespace match {
inline Mod next;                             // what the next game begins with
inline std::vector<std::string> objectLines; // of the mod in force
inline int games = 0;                        // set up so far: a handler of an event may begin another one
inline int toRun = 0;                        // frames that run_frames asked for
inline std::optional<double> gameoverLimit;  // of this game, by scripts, as they count it; 4 is the usual time
inline std::array<bool, 4> locked{};         // fighters that can't be selected
constexpr int afterwards = 98;               // frames that a match runs on after its end

void start();    // the next game
void autosave(); // the match that has just ended, if the player wants that
void lay();      // everything as at a match's first frame
void adopt(const Mod& mod);
void passFrame(bool silent = false); // the fighters move
void planHere();                     // a turn, whatever was under way
void freeze();                       // here a turn is planned, or the replay stands
void unfreeze();                     // what was frozen runs on
void step(bool single);
void run(int frames);
void pause(bool single);
void selectPlayer(int player);
}

// What the fighters are told, and telling it again.
namespace recorder {
inline Recording recording; // of this match, or the replay that plays

void begin(const Mod& mod);
void note(bool turn);                   // before a frame of the fight: what has changed, and whether a turn begins
const Recording::Turn* tell(int frame); // before a frame of the replay; the turn that begins there
void takeOver(int frame);               // the fight goes on from here; what came later is forgotten
void sign();                            // the fighters' names and how they ended
}

// The replay that plays.
namespace playback {
inline std::string file; // below the replay folder; empty for a match that was fought here
inline Mod left;         // what the fight was begun with that the player left to watch it
struct Tolerance {       // how far the fighters may be from where they were in the fight; 0: as far as they like
    double position = 0, velocity = 0;
};
inline Mod& fight() { return match::world.replay_mode ? left : match::next; }  // what it goes on with after a replay
bool open(std::string_view path, bool cache, const Tolerance& tolerance = {}); // below the replay folder
void openNeighbour(int direction);
bool advance();   // as match::advance
bool passFrame(); // one match frame; false at the end
void seek(int frame);
void rewind(); // the fight too, which then plays as a replay
void edit();
void leave(); // a fight follows
bool runs();  // frames pass
}
