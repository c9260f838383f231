#pragma once
#include "engine/types.h"
#include <filesystem>

// Puts a frame together. Draws are kept as short records and become a picture only when there is a display or somebody
// wants to see it: a journey that saves no picture never touches the GPU.
namespace picture {
inline Color color;            // in force: set_color writes it, 2D and 3D draws take it
inline bool isBlurred = false; // the world, behind the main menu
inline bool isHurried = false; // the processor paints it for a window, and has to keep up with the fight
inline bool isLost = false;    // the window has been covered or the like: it is shown the picture again

void begin();                                 // forgets the last frame's draws
void beginLevel();                            // what is drawn in 2D from here on lies over the viewports below it
size_t levels();                              // above the lowest one
bool show();                                  // into the window's back buffer; false when the window has it already
bool save(const std::filesystem::path& file); // the last frame, as PNG (or PPM by its ending); works without a display
bool keep(std::string_view path); // likewise, in the game's folder: he is told when it can't be, and there is none then
void reload();                    // gives up what lies on the GPU; it is made again when needed
}
