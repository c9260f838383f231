#pragma once
#include "engine/appearance.h"
#include "engine/types.h"
#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// How the fighters look, for whoever draws them. It stays from game to game. Colours are ids of the palette, 0 for
// none.

struct Flame {
    std::array<int, FlameSettingId::NUM_FLAME_SETTINGS> settings = {}; // all 0: there is no flame
    std::string texture;                                               // a file below the game's folder
};
struct TrailPiece {
    int limb;
    Vector3Base from, to;
};
struct WornModel {
    std::string file; // below the game's folder, without ".obj"
    int color = 0, alpha = 255;
    bool dynamic = false;  // as big as what it sits on
    bool partless = false; // and in its place
};
struct Look {
    std::string customs; // the folder of whose it is; none for a guest
    std::array<JointColors, 20> joints;
    std::array<int, 21> bodies = {};
    int replayJoint = 0, blood = 0, torso = 0, ghost = 0, groundImpact = 0, hairColor = 0, timex = 0;
    int gradientPrimary = 0, gradientSecondary = 0;
    std::array<std::optional<Color>, 4> trails; // by BodyTrail
    std::vector<TrailPiece> trailPieces;        // drawn by scripts, the latest last
    enum { FORCE, RELAX, BODY, HEAD };
    std::array<DrawEffect, 4> effects;
    std::array<HairSettings, 16> hair = {};      // as it is worn
    std::array<HairSettings, 16> hairSlots = {}; // as it will be, after reset_hair
    std::array<Flame, 5> flames;
    std::array<std::string, 21> textures; // of the parts that wear one, files below the game's folder
    // By where they sit, as the store counts: on a body part, from firstJoint on a joint, from firstOnFloor around him.
    enum { firstJoint = 21, firstOnFloor = 41 };
    std::map<int, WornModel> models;
};

namespace looks {
inline std::array<Look, 4> all;
inline std::array<Flame, 5> ofScripts; // flames that scripts manage by themselves
inline int scriptSteps = 0;            // how far those have burnt
inline bool flamesPlay = true;

Look& of(int player);                         // throws for a player who doesn't exist
void wear(int player, std::string_view name); // as load_player, for the engine itself
// For a new game or a replay: everybody wears his own customs again, and those without a name none. Who was there
// before keeps his flames, as the client puts back itself what it has tried.
void dress(const std::vector<std::string>& names);
std::string modelName(int place); // of a model's file among the customs: "head", "j_neck"
}
