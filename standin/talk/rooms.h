#pragma once
#include "engine/rooms.h"
#include "standin/fight/mods.h"
#include <string>
#include <string_view>
#include <vector>

// Rooms to play in with others, and the server of the one that the player is in. Nobody else is really there: the
// others are records, and stay where commands put them.
namespace rooms {
struct Room : RoomListInfo {
    Mod fight;                   // what is fought with there, as its operators have set it
    std::string password, given; // by the player, who isn't asked again
    bool own = false;            // opened by the player; it closes when everybody has left
};
struct Player : QueuePlayerInfo {
    bool spectates = false, placed = false; // by setPlayer
    bool hasEntry = true;                   // without one his place in the lists stays empty
    std::string address;
};
inline std::vector<Room> offered;
inline std::vector<Player> players; // in the player's own room: the queue and the spectators, each in this order
inline bool isReady = false;        // the player, for the next game; the others always are
inline bool changed = false;        // these players, which the client hears of with the next frame

// Fields by their names, as text: ("duel1", "max_clients", "8"), ("Eve", "in", "spectators"). Who is named for the
// first time comes last. False for a field that doesn't exist or a value that it can't have.
void openRoom(std::string_view name); // with fields of its own choice, if there is none by that name
void addPlayer(std::string_view nick);
bool setRoom(std::string_view name, std::string_view field, std::string_view value);
void closeRoom(std::string_view name);
bool setPlayer(std::string_view nick, std::string_view field, std::string_view value);
void removePlayer(std::string_view nick);

// These give what the player is told; nothing when all went well.
std::string join(std::string_view name, std::string_view password = {}); // a new room when there is none by that name
std::string connect(std::string_view address);                           // "203.0.113.7:22100"

Room* current(); // nothing outside a room
bool hasSay();   // over the rules: whoever is alone, and a room's operators
Player* find(std::string_view nick);
Player* self();
void leave();
void send(std::string_view command); // to the server, which answers in a later frame
void say(std::string_view text);
void speak(const Player& player, std::string_view text); // so that all hear it
void announce(std::string_view text);                    // by the server
void seat(Player& player, bool spectates);               // at the end of the queue, or among those who watch
std::string stranger();                                  // somebody who may be met and isn't here
std::string help(); // the room's commands that the player may give, as a line more; none outside a room
void answer();      // what the server has to say by now
void advance();     // once a frame: what the service and the server have done since
}
