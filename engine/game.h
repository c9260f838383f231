#pragma once
#include <string>
#include <string_view>

// The course of a fight: turns are planned while the game is frozen, then run. And the replay that is played.

// Starts a new game with the rules that are set. "leave_game", "match_begin", "new_game" and "enter_freeze" are raised
// before it returns. The game is the player's own: he leaves the room that he is in. There, `safe` only reports him as
// ready instead.
void start_new_game(bool safe = false);
// Holds the fight or the replay at this frame, and lets it run on from there. A turn that is planned waits for
// step_game. A pause is apart from it: the player's own, which holds everything.
void freeze_game();
void unfreeze_game();
void toggle_game_pause(bool singleFrame = false); // with the flag a paused game runs one frame
bool is_game_paused();
int is_game_frozen();                     // 1 while a turn is planned, 0 in a replay
bool players_accept_input();              // whether the selected fighter's joints and hands can be set
void step_game(bool singleFrame = false); // commits the turn and runs it, or just its first frame
// Returns at once; the frames then pass, one for each drawn one, through the ends of turns, and the game is held at the
// last. A second call sets a new end.
void run_frames(int frames);
// From a replay: takes the fight over here. Raises "leave_game" and "enter_freeze" before replay_mode reads 0.
void edit_game();
void select_player(int player, bool mute = false); // -1 selects none; raises "player_select" when it changes
void disable_player_select(int player);            // that one can't be selected; -1 allows all again

// Of this game: how long after its end the next one starts by itself, 4 as usual; -1: it never does.
void set_gameover_timelimit(double limit);
void set_gameover(int type, int winner); // a GAMEOVER_TYPE
void set_dq(int player);
int get_turn_frame(int turn); // that turn's length in frames
void step_to_end();           // an older toggle_game_pause
void speedgraph_reset();

// Replays, named below the replay folder; ".rpl" may be left out. Seeking, other speeds and playing backwards need the
// cache. One that can't be read changes nothing; any other raises "leave_game" and "new_game" before the call returns.
// A failed integrity check raises "replay_integrity_fail"; 0 checks nothing.
void open_replay(std::string_view path, int cache = 0, double maxPositionError = 0, double maxVelocityError = 0);
void rewind_replay();                   // plays it, or the fight so far, from frame 0; raises "leave_game" alone
void rewind_replay_to_frame(int frame); // up to 98 frames after the match's end; it goes on from there as it was
void play_next_replay();                // of the same folder, the first after the last
void play_prev_replay();
double get_replay_cache(); // above 0 while the replay is held frame by frame
struct ReplaySpeed {
    double current = 1, previous = 1; // the second one resumes after a pause
};
ReplaySpeed get_replay_speed();
void set_replay_speed(double speed, bool now = true); // below 0 backwards; not now: only as the previous one

// The rules. Their names are also those of the single-rule calls, which know "dqflag" besides.
namespace GamerulesFlags {
enum { DISQUALIFICATION = 1, DISMEMBERMENT = 2, NO_GRIP = 4, FRACTURE = 8 };
}
struct GameRules {
    std::string mod = "classic.mvm"; // the file, perhaps with folders
    int matchframes = 500;
    std::string turnframes = "10"; // separated by commas
    int flags = 0;
    int grip = 1, dismemberment = 1, fracture = 0, disqualification = 0;
    int dqtimeout = 0, dismemberthreshold = 100, fracturethreshold = 100;
    int pointthreshold = 0, winpoint = 0;
    int dojotype = 0, dojosize = 0;
    int engagedistance = 100, engageheight = 0, engagerotation = 0;
    std::string engageplayerpos, engageplayerrot; // take the place of the three, for up to four fighters
    int damage = 0;
    std::string gravity = "0.00 0.00 -9.82";
    int sumo = 0, reactiontime = 10, drawwinner = 0, maxcontacts = 4;
    int ghostlength = 0, ghostspeed = 0, ghostcustom = 0;
    int grabmode = 0, tearthreshold = 0;
    int numplayers = 2;
};
GameRules get_game_rules();                      // in force
std::string get_gamerule(std::string_view rule); // as it was last set; empty for one that doesn't exist
void set_gamerule(std::string_view rule, std::string_view value); // for the next game
void set_default_rules();                                         // those of the classic mod, likewise
