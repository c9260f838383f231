#pragma once
#include "standin/fight/fighters.h"
#include "standin/picture/painter.h"
#include <string_view>
#include <vector>

// The world as the game itself shows it.
namespace arena {
painter::Surroundings surroundings(); // but for the camera and the clock
void paintSky();
void paintFloor(bool isSolid);
void unload();

// Fighters and their ghosts, the mod's objects, blood, and the rings of who touches the floor with what may not.
void gather(Drawings& drawings);
bool isShown(int player);
// What a fighter wears beyond his clothes: models, hair, and the trails of his hands and feet.
void adorn(Drawings& drawings, int player);
void addModels(Drawings& drawings, int player, const Fighter& fighter); // on him or on his ghost
void burn(Drawings& drawings);                                          // everybody's flames
void bleed(Drawings& drawings);
void addComicLines(Drawings& drawings); // around what has just been hit
bool isReplaced(int player, int place); // by a model; places are those of Look::models

// What the player wants to see of all that.
bool isDressed();
bool isWorn(int player, std::string_view option); // 1 stands for everybody's, 2 for the player's own
bool hasItemEffects();
double clock(); // of flames and effects
}
