#pragma once
#include <string>

// Set by the engine before the client starts; only ARG and ARG1 are written by the client.

inline std::string PLATFORM = "LINUX"; // "WINDOWS", "APPLE", "LINUX", "ANDROID", "IPHONEOS" or "UNKNOWN"
inline bool REPLAY_VIEWER = false;     // a build that only shows replays
inline std::string MORVANTA_VERSION = "5.72", BUILD_VERSION = "1";
inline std::string BETA_VERSION; // follows the version in the menu; empty in a release

// The argument of the script that is being started. The main menu reads ARG, or ARG1 when ARG is empty, and clears
// both; a script that wants the menu to open somewhere sets ARG1 just before it opens it.
inline std::string ARG, ARG1;

// Tables stay tables:
// clang-format off

// The client changes BIG and MEDIUM with the language: read them when a text is drawn, never keep them.
namespace FONTS {
inline int BIG = 0, SMALL = 1, MEDIUM = 2, LMEDIUM = 4, BIGGER = 9;
}

// Kinds of chat and console lines. From USER on a player wrote them.
namespace MSGTYPE {
enum { NONE = 0, SERVER = 1, URL = 2, INGAME = 4, USER = 8, PLAYER = 16, WHISPER = 32, ECHO = 64 };
}

namespace HAPTICS {
enum { IMPACT, SELECTION };
}

namespace JOINTS {
enum {
    NECK, CHEST, LUMBAR, ABS, R_PECS, R_SHOULDER, R_ELBOW, L_PECS, L_SHOULDER, L_ELBOW,
    R_WRIST, L_WRIST, R_GLUTE, L_GLUTE, R_HIP, L_HIP, R_KNEE, L_KNEE, R_ANKLE, L_ANKLE
};
}

namespace JOINT_STATE {
enum { FORWARD = 1, BACK, HOLD, RELAX };
}

// The lower legs are left before right, every other pair is right before left.
namespace BODYPARTS {
enum {
    HEAD, BREAST, CHEST, STOMACH, GROIN, R_PECS, R_BICEPS, R_TRICEPS, L_PECS, L_BICEPS, L_TRICEPS,
    R_HAND, L_HAND, R_BUTT, L_BUTT, R_THIGH, L_THIGH, L_LEG, R_LEG, R_FOOT, L_FOOT
};
}

namespace KEYBOARD_INPUT {
enum { DEFAULT, ASCII, NUMBERPAD, EMAIL };
}
namespace KEYBOARD_RETURN {
enum { DEFAULT, SEND, DONE, NEXT, SEARCH, CONTINUE };
}

// Bits of what is ignored of a player.
namespace IGNORE_MODE {
enum { CHAT = 1, SOUNDS = 2, MODELS = 4, PARTICLES = 8, ALL = 15 };
}

namespace TEXTURE_WRAP {
enum { CLAMP_TO_EDGE, CLAMP_TO_BORDER, MIRRORED_REPEAT, REPEAT };
}
namespace INPUT_TYPE {
enum { MOUSE, TOUCH, CONTROLLER };
}
namespace GAMEOVER_TYPE {
enum { END_SCORE, END_DRAW, END_DQ, END_TRIGGER };
}
namespace CAMERA_MODE {
enum { DEFAULT, TORI, UKE, FREE, FREE_ORBITAL };
}
namespace CAMERA_CACHE_MODE {
enum { NONE, PREPARE, RECORDING, PLAY };
}

// Bits of a render effect.
namespace EFFECT_TYPE {
enum { NONE = 0, CELSHADED = 1, FRESNEL = 2, DITHERING = 4, VORONOI = 8, COLORSHIFT = 16 };
}

// The palette. 0 means no colour; a valid id is below NUM_COLORS.
namespace COLORS {
enum {
    NONE, WHITE, RED, DARK_RED, BLUE, DARK_BLUE, PURPLE, BLACK, GREY, YELLOW, GREEN, NEPTUNE, ECTO, SPRING, VIOLET,
    PINK, ORANGE, SKIN, LIGHT_ORANGE, BROWN, BLOOD, RELAX, RELAX_SEL, HOLD, HOLD_SEL, FRACTURE, ACID, AMETHYST, AQUA,
    BRONZE, DEMON, DRAGON, ELF, GOLD, MARINE, NOXIOUS, ORC, QUICKSILVER, RADIOACTIVE, SAPPHIRE, TOXIC, VAMPIRE,
    CHRONOS, GAIA, GLADIATOR, HYDRA, PHAROS, SPHINX, TITAN, TYPHON, PURE, BOREAL, WILDFIRE, BLOSSOM, TESLA, HAWK,
    DBLUE, GARNET, HPINK, CERULEAN, LPINK, PUMPKIN, AZURITE, IVORY, PARROT, SHAMAN, SAKURA, PEACH, FLAME, DEEP, RUBY,
    CRIMSON, NOVA, MAROON, CORAL, INDIGO, SANGRIA, TEXT, TEXT_BG, TEXT_SEL, TEXT_DISABLED, MENU_TEXT, MENU_TEXT_BG,
    MENU_TEXT_SEL, MENU_TEXT_DISABLED, MSG_NOTYPE, MSG_WHISPER, MSG_SERVER, MSG_SRVURL, MSG_INGAME, MSG_GAMURL,
    MSG_USER, MSG_PLAYER, MSG_URL, MSG_URLSEL, OPAL, VOID, ANTIQUEWHITE2, CADETBLUE3, CHOCOLATE, DARKGOLDENROD4,
    DARKOLIVEGREEN, DARKSLATEBLUE, DARKSEAGREEN1, DARKSLATEGREY, DEEPPINK3, DODGERBLUE4, HOTPINK4, LEMONCHIFFON4,
    LIGHTBLUE3, MIDNIGHTBLUE, PALEVIOLETRED4, VIOLETRED4, PURPLE4, MEDIUMORCHID4, MAGENTA4, MEDIUMPURPLE3, THISTLE4,
    FIREBRICK3, AQUAMARINE, BURLYWOOD4, LIGHTPINK4, MEDIUMSPRINGGREEN, PALEGREEN, SGIOLIVEDRAB, MONOCHROME, OMNI, ZEAL,
    MAGMA, CRUSHER, SUPERIOR, DARK_PURPLE, SAKURA2, MANA, FOSSIL, METEOR, DIAMOND, IVY, RUIN, HERA, SUNSTONE,
    DARKBROWN, TENNISGREEN, WISP, PHANTOM, ULTRABLUE, NEON, NUM_COLORS
};
static_assert(RELAX == 21 && TEXT == 77 && MSG_NOTYPE == 85 && ANTIQUEWHITE2 == 97 && TENNISGREEN == 142);
static_assert(NUM_COLORS == 147);
}
