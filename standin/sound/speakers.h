#pragma once

// What is heard, where there is a sound device and a player who listens. Journeys and pictures stay silent.
namespace speakers {
void open();                         // without a device everything stays silent
void play(int sound, double volume); // a SoundId, as loud as the player's options allow; the volume is a part of that

bool isOpen();

void followFight(); // after each of its frames
void followPlan();  // once a frame: what the player changes, and a turn's start and end
}
