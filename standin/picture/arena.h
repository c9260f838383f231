#pragma once
#include "standin/picture/painter.h"
#include <vector>

// The world as the game itself shows it: floor and sky, the fighters, the mod's objects.
namespace arena {
bool isShown(int player);
void gather(std::vector<Drawing>& drawings);
painter::Surroundings surroundings(); // but for the camera
void paintSky();
void paintFloor();
void unload();
}
