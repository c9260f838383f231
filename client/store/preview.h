#pragma once
#include "client/store/internal.h"
#include "client/ui/element3d.h"

// The pieces of the store's turning previews. A scene's middle is at (0, 0, 10); z is up, and y leads away from who
// looks.

// A part of the figure: where things sit on it, and what draws it.
struct StorePlayerPreviewBody {
    Element3DRef element;
    std::vector<Element3DRef> linked = {}; // what draws it in the element's place
    void hide() const;
};
struct StorePlayerPreview {
    std::array<StorePlayerPreviewBody, 21> bodypart; // by BODYPARTS
    std::array<StorePlayerPreviewBody, 20> joint;    // by JOINTS
};
struct StoreCustomTexture {
    bool equipped = false;
    std::string path = {}; // without one: the player's own
};
using StoreCustomTextures = std::map<int, StoreCustomTexture>; // by BODYPARTS

struct PreviewScene {
    ElementRef holder;
    Element3DRef turntable, root;
};

namespace StoreInternal {
inline constexpr int FirstJointPlace = 21, FirstFloorPlace = 41; // of StoreModel::bodyid; the first ones are body parts

bool isItemColor(int colorid); // of the palette
bool replacesItsPlace(const StoreModel& model);
}

// The game's own display is off while items are tried on in it. These colours go on a likeness.
struct VanillaHudColors {
    Color texts = MV_MENU_DEFAULT_DARKER_COLOR, timer = MV_MENU_DEFAULT_DARKER_COLOR;
};

namespace Store {
inline VanillaHudColors VanillaHud;
void doItemPreviewVanilla(const StoreItem& item); // puts it on the fighter in the game

// The player's fighter, with the head at the holder's place. Its gradients' layers have the given alpha. The textures
// take the place of those that the player wears.
StorePlayerPreview showPlayerBody(const Element3DRef& previewHolder, double trans,
                                  const StoreCustomTextures& customTextures = {});
// The models of one item, or of those of a set, on the player's figure. False when none is there yet; then, unless told
// otherwise, they are downloaded and the item's panel is drawn again.
bool showObjPreview(const std::vector<StoreItem>& items, const PreviewScene& scene, double trans, int level,
                    const ModelUpdate& update);
}
