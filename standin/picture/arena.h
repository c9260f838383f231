#pragma once
#include "standin/picture/painter.h"
#include <vector>

// The world as the game itself shows it.
namespace arena {
painter::Surroundings surroundings(); // but for the camera and the clock
void paintSky();
void paintFloor();
void unload();

// Fighters and their ghosts, the mod's objects, blood, and the rings of who touches the floor with what may not.
void gather(std::vector<Drawing>& drawings);
bool isShown(int player);
// What a fighter wears beyond his clothes: models, hair, and the trails of his hands and feet.
void adorn(std::vector<Drawing>& drawings, int player);
void burn(std::vector<Drawing>& drawings); // everybody's flames
bool isReplaced(int player, int place);    // by a model; places are those of Look::models
}
