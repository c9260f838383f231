#pragma once
#include "client/ui/look.h"

// The pictures that elements hold. Elements with the same one share its texture, which is given up with the last.

// Shown in place of a picture that is missing.
inline std::string UIElementDefaultTexture = "../textures/menu/logos/morvanta.tga";

struct HeldImage {
    int texture = -1;
    bool isDefault = false; // a fallback, because the picture is missing or still being downloaded
};
HeldImage holdImage(const ImagePath& image);
HeldImage holdGradient(const Color& from, const Color& to, int body);
void releaseImage(int texture);

// Where the file of a picture or model lies below the game's folder. Their paths start at the scripts' folder, "../" at
// data, "../../" at the game's folder.
std::string pathBelowRoot(std::string path);
