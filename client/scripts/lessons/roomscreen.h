#pragma once
#include <string>

// What a room looks like, for who has never been in one.
struct RoomScreen {
    enum Panel { NONE, FIGHTING, WAITING, SPECTATORS };

    Panel panel = NONE; // that the message is about
    std::string playername;

    void draw(double width, double alpha, double seconds) const; // the turn has run for that long
};
