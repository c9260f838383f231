#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/options.h"
#include <iterator>
#include <string>

namespace {

struct Entry {
    const char* name;
    unsigned rgb = 0;
    const char* soldAs = nullptr; // where the shop calls it something else
};

// clang-format off
constexpr Entry palette[] = {
    {"None", 0xC9C4BE}, {"White", 0xFFFFFF}, {"Red", 0xE81E1E}, {"Dark Red", 0x8C0F0F}, {"Blue", 0x2B5FF0, "Vortex"},
    {"Dark Blue", 0x10288C}, {"Purple", 0x8A2BC8}, {"Black", 0x000000}, {"Grey", 0x808080},
    {"Yellow", 0xFFE81A, "Static"}, {"Green", 0x28B428, "Spring"}, {"Neptune", 0x1C7FA6}, {"Ecto", 0x9CFFB4},
    {"Spring", 0x7CE83C}, {"Violet", 0xB45AF0}, {"Pink", 0xFF8CC8}, {"Orange", 0xF07814, "Copper"}, {"Skin", 0xF0C09A},
    {"Light Orange", 0xFFB45A}, {"Brown", 0x7A4A22}, {"Blood", 0xA80808},

    // The states of joints, which are read on dark and on light ground.
    {"Relax", 0x2FA090, "Juryo"}, {"Relax Selected", 0x3CB496, "Aurora"}, {"Hold", 0xC88C28},
    {"Hold Selected", 0xE0962A},

    {"Fracture", 0xC8B4B4}, {"Acid", 0xB4F000}, {"Amethyst", 0x9A66CC}, {"Aqua", 0x28E0E8}, {"Bronze", 0xB0762E},
    {"Demon", 0x6E0A14}, {"Dragon", 0xC83C0A}, {"Elf", 0x4FA05A}, {"Gold", 0xF5C828}, {"Marine", 0x0F4678},
    {"Noxious", 0x8CA01E}, {"Orc", 0x5A7332}, {"Quicksilver", 0xBEC8D2}, {"Radioactive", 0x64FF28},
    {"Sapphire", 0x5A9BFF}, {"Toxic", 0x50C800}, {"Vampire", 0x500A1E}, {"Chronos", 0x5A6EAA}, {"Gaia", 0x3C7840},
    {"Gladiator", 0xA08250}, {"Hydra", 0x148C78}, {"Pharos", 0xFFDC8C}, {"Sphinx", 0xD2AA64}, {"Titan", 0x788290},
    {"Typhon", 0x3C5064}, {"Pure", 0xF0F8FF}, {"Boreal", 0x64DCC8}, {"Wildfire", 0xFF5000}, {"Blossom", 0xFFA0B4},
    {"Tesla", 0x78C8FF}, {"Hawk", 0x96643C}, {"Deep Blue", 0x1E3CB4}, {"Garnet", 0xAA1428, "Crimson"},
    {"Hot Pink", 0xFF32A0, "Raptor"}, {"Cerulean", 0x1EA0DC, "Plasma"}, {"Light Pink", 0xFFC8DC},
    {"Pumpkin", 0xFF9614, "Amber"}, {"Azurite", 0x1E50A0}, {"Ivory", 0xFFFFEB}, {"Parrot", 0x1E966E, "Viridian"},
    {"Shaman", 0x7D5AA0}, {"Sakura", 0xFFB7C9}, {"Peach", 0xFFC8A0}, {"Flame", 0xFF6E1E}, {"Deep", 0x14141C, "Onyx"},
    {"Ruby", 0xD20A46}, {"Crimson", 0xFF4646, "Supernova"}, {"Nova", 0xFFF0B4}, {"Maroon", 0x780A28},
    {"Coral", 0xFF7864}, {"Indigo", 0x50508C, "Adamantium"}, {"Sangria", 0x8C1446},

    // Texts and messages: what colours they have is up to the atmosphere.
    {"Text"}, {"Text Background"}, {"Text Selected"}, {"Text Disabled"}, {"Menu Text"}, {"Menu Text Background"},
    {"Menu Text Selected"}, {"Menu Text Disabled"}, {"Message", 0, "Void"}, {"Whisper", 0, "Imperial"},
    {"Server Message", 0, "Platinum"}, {"Server Link"}, {"Game Message", 0, "Cobra"}, {"Game Link"}, {"User Message"},
    {"Player Message"}, {"Link"}, {"Link Selected"},

    {"Opal", 0x3F7A5C, "Hunter"}, {"Void", 0x281E3C}, {"Antique White", 0xEEDFCC, "Ivory"}, {"Cadet Blue", 0x7AC5CD},
    {"Chocolate", 0xD2691E}, {"Dark Goldenrod", 0x8B6508, "Old Gold"}, {"Dark Olive Green", 0x556B2F, "Camo"},
    {"Dark Slate Blue", 0x483D8B, "Magnetite"}, {"Dark Sea Green", 0xC1FFC1}, {"Dark Slate Grey", 0x2F4F4F, "Vulcan"},
    {"Deep Pink", 0xCD1076, "Hot Pink"}, {"Dodger Blue", 0x104E8B, "Raider"}, {"Hot Pink", 0x8B3A62, "Tyrian"},
    {"Lemon Chiffon", 0x8B8970, "Kevlar"}, {"Light Blue", 0x9AC0CD, "Maya"}, {"Midnight Blue", 0x191970, "Alpha"},
    {"Pale Violet Red", 0x8B475D}, {"Violet Red", 0x8B2252}, {"Purple", 0x551A8B, "Demolition"},
    {"Medium Orchid", 0x7A378B, "Persia"}, {"Magenta", 0x8B008B, "Velvet"}, {"Medium Purple", 0x8968CD, "Warrior"},
    {"Thistle", 0x8B7B8B}, {"Firebrick", 0xCD2626, "Mysterio"}, {"Aquamarine", 0x7FFFD4},
    {"Burlywood", 0x8B7355, "Superfly"}, {"Light Pink", 0x8B5F65, "Knox"}, {"Medium Spring Green", 0x00FA9A},
    {"Pale Green", 0x98FB98, "Helios"}, {"Olive Drab", 0x8E8E38, "Olive"}, {"Monochrome", 0x505050, "Impure"},
    {"Omni", 0xDCDCF0}, {"Zeal", 0xE6005A}, {"Magma", 0xE63200}, {"Crusher", 0x5A5046}, {"Superior", 0x3246DC},
    {"Dark Purple", 0x3C1464, "Astro"}, {"Sakura", 0xFA96AA}, {"Mana", 0x3CBEFA}, {"Fossil", 0xC8BE9B},
    {"Meteor", 0x6E5A5A}, {"Diamond", 0xC8F5FF}, {"Ivy", 0x1E6428}, {"Ruin", 0x9B8C78}, {"Hera", 0xE6A0E6},
    {"Sunstone", 0xFFA050}, {"Dark Brown", 0x46280F}, {"Tennis Green", 0xC8F03C}, {"Wisp", 0xD2E6DC},
    {"Phantom", 0x7864A0}, {"Ultra Blue", 0x0A1EFF}, {"Neon", 0x1EFFC8}};
// clang-format on
static_assert(std::size(palette) == COLORS::NUM_COLORS);

const Entry& entryOf(int color) {
    if (color < 0 || color >= COLORS::NUM_COLORS) throw ScriptError("there is no colour " + std::to_string(color));
    return palette[color];
}
}

Color get_color_rgba(int color) {
    const unsigned rgb = entryOf(color).rgb;
    if (color < COLORS::TEXT || color > COLORS::MSG_URLSEL)
        return {(rgb >> 16) / 255., (rgb >> 8 & 255) / 255., (rgb & 255) / 255., 1};
    const Color chosen = get_shader_option(ShaderOptionId::CUSTOM_COLOR_TEXT + color - COLORS::TEXT);
    return {chosen.r, chosen.g, chosen.b, 1};
}

ColorInfo get_color_info(int color) {
    const Entry& entry = entryOf(color);
    const Color rgba = get_color_rgba(color);
    return {entry.name, entry.soldAs ? entry.soldAs : entry.name, rgba.r, rgba.g, rgba.b};
}
