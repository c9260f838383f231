#include "client/base/outside.h"
#include "client/data/player.h"
#include "client/store/preview.h"
#include "engine/draw.h"

// The player's fighter, made of boxes, balls and capsules, as models are tried on it.

namespace {

enum Drawn { ITSELF, BY_LAYERS, BY_LAYERS_ALWAYS, NEVER };
struct PartShape {
    int part, shape;
    Vector3Base pos, size;
    const char* file; // of its texture
    Drawn drawn;
    Vector3Base layerSize = {}, layerRot = {};
};
struct JointShape {
    int joint;
    Vector3Base pos;
    double radius;
};

// In the order in which they are drawn.
constexpr Vector3Base thigh{0.48, 1.2, 0}, leg{0.52, 1.2, 0}, upright{90, 90, 0}, mirrored{0, 0, 180};
constexpr PartShape parts[] = {
    {BODYPARTS::HEAD, SPHERE, {0, 0, 0}, {0.8, 0.8, 0.8}, "head", ITSELF},
    {BODYPARTS::BREAST, CUBE, {0, 0.2, -1.8}, {0.8, 0.4, 1.2}, "breast", ITSELF},
    {BODYPARTS::L_PECS, CUBE, {1, 0.2, -2}, {0.8, 0.6, 0.8}, "l_pec", ITSELF},
    {BODYPARTS::R_PECS, CUBE, {-1, 0.2, -2}, {0.8, 0.6, 0.8}, "r_pec", ITSELF},
    {BODYPARTS::CHEST, CUBE, {0, 0.2, -2.8}, {2, 0.6, 0.8}, "chest", ITSELF},
    {BODYPARTS::STOMACH, CUBE, {0, 0.4, -3.6}, {1.4, 0.8, 0.6}, "stomach", BY_LAYERS, {0.6, 0.8, 1.4}, upright},
    {BODYPARTS::GROIN, CUBE, {0, 0.6, -4.4}, {0.8, 0.6, 0.8}, "groin", BY_LAYERS, {0.8, 0.6, 0.8}, upright},
    {BODYPARTS::L_THIGH, CAPSULE, {0.8, 0.6, -6.2}, {0.48, 0.48, 2.16}, "l_thigh", BY_LAYERS_ALWAYS, thigh},
    {BODYPARTS::R_THIGH, CAPSULE, {-0.8, 0.6, -6.2}, {0.48, 0.48, 2.16}, "r_thigh", BY_LAYERS_ALWAYS, thigh},
    {BODYPARTS::L_LEG, CAPSULE, {0.8, 0.6, -8.6}, {0.52, 0.52, 2.24}, "l_leg", BY_LAYERS_ALWAYS, leg},
    {BODYPARTS::R_LEG, CAPSULE, {-0.8, 0.6, -8.6}, {0.52, 0.52, 2.24}, "r_leg", BY_LAYERS_ALWAYS, leg},
    {BODYPARTS::L_FOOT, CUBE, {0.8, 0.2, -10.2}, {0.8, 2, 0.32}, "l_foot", BY_LAYERS_ALWAYS, {2, 0.32, 0.8}, upright},
    {BODYPARTS::R_FOOT, CUBE, {-0.8, 0.2, -10.2}, {0.8, 2, 0.32}, "r_foot", BY_LAYERS_ALWAYS, {2, 0.32, 0.8}, upright},
    {BODYPARTS::L_BICEPS,
     CUBE,
     {2.2, 0.2, -1.4},
     {1.6, 0.8, 0.8},
     "l_biceps",
     BY_LAYERS_ALWAYS,
     {1.6, 0.8, 0.8},
     mirrored},
    {BODYPARTS::R_BICEPS, CUBE, {-2.2, 0.2, -1.4}, {1.6, 0.8, 0.8}, "r_biceps", BY_LAYERS_ALWAYS, {1.6, 0.8, 0.8}},
    {BODYPARTS::L_TRICEPS,
     CUBE,
     {3.8, 0.2, -1.4},
     {1.6, 0.4, 0.4},
     "l_triceps",
     BY_LAYERS_ALWAYS,
     {1.6, 0.4, 0.4},
     mirrored},
    {BODYPARTS::R_TRICEPS, CUBE, {-3.8, 0.2, -1.4}, {1.6, 0.4, 0.4}, "r_triceps", BY_LAYERS_ALWAYS, {1.6, 0.4, 0.4}},
    {BODYPARTS::L_HAND,
     CUBE,
     {5.4, 0, -1.4},
     {0.88, 0.88, 0.88},
     "l_hand",
     BY_LAYERS_ALWAYS,
     {0.88, 0.88, 0.88},
     mirrored},
    {BODYPARTS::R_HAND, CUBE, {-5.4, 0, -1.4}, {0.88, 0.88, 0.88}, "r_hand", BY_LAYERS_ALWAYS, {0.88, 0.88, 0.88}},
    {BODYPARTS::R_BUTT, CUBE, {-0.8, 0.6, -4.8}, {0.4, 0.4, 0.4}, "", NEVER},
    {BODYPARTS::L_BUTT, CUBE, {0.8, 0.6, -4.8}, {0.4, 0.4, 0.4}, "", NEVER}};

constexpr JointShape joints[] = {
    {JOINTS::NECK, {0, 0.2, -0.6}, 0.44},          {JOINTS::L_PECS, {0.6, 0, -1.8}, 0.72},
    {JOINTS::R_PECS, {-0.6, 0, -1.8}, 0.72},       {JOINTS::L_SHOULDER, {1.4, 0.2, -1.4}, 0.72},
    {JOINTS::R_SHOULDER, {-1.4, 0.2, -1.4}, 0.72}, {JOINTS::L_ELBOW, {3, 0.2, -1.4}, 0.64},
    {JOINTS::R_ELBOW, {-3, 0.2, -1.4}, 0.64},      {JOINTS::L_WRIST, {4.8, 0.2, -1.4}, 0.44},
    {JOINTS::R_WRIST, {-4.8, 0.2, -1.4}, 0.44},    {JOINTS::CHEST, {0, 0.2, -2.4}, 0.72},
    {JOINTS::LUMBAR, {0, 0.4, -3.2}, 0.64},        {JOINTS::ABS, {0, 0.6, -4}, 0.56},
    {JOINTS::L_GLUTE, {0.4, 1, -4.56}, 0.64},      {JOINTS::R_GLUTE, {-0.4, 1, -4.56}, 0.64},
    {JOINTS::L_HIP, {0.84, 0.6, -5}, 0.64},        {JOINTS::R_HIP, {-0.84, 0.6, -5}, 0.64},
    {JOINTS::L_KNEE, {0.8, 0.6, -7.4}, 0.56},      {JOINTS::R_KNEE, {-0.8, 0.6, -7.4}, 0.56},
    {JOINTS::L_ANKLE, {0.8, 0.8, -9.6}, 0.44},     {JOINTS::R_ANKLE, {-0.8, 0.8, -9.6}, 0.44}};

// The player's fighter as this figure shows it.
struct Dress {
    Color torso, layers[2];
    std::string folder;
    StoreCustomTextures textures;

    Dress(double trans, const StoreCustomTextures& replaced) : textures(replaced) {
        const PlayerInfoCustoms& items = MV_MENU_PLAYER_INFO.items;
        torso = get_color_rgba(items.colors.torso);
        layers[0] = get_color_rgba(items.colors.pgrad);
        layers[1] = get_color_rgba(items.colors.sgrad);
        for (Color& layer : layers) layer.a = trans;
        folder = "../" + customFolder(MV_MENU_PLAYER_INFO.username) + "/";
        for (int part = 0; part < int(items.textures.body.size()); ++part)
            textures.try_emplace(part, StoreCustomTexture{items.textures.body[size_t(part)]});
    }
    // Nothing when the part wears none.
    std::string textureOf(const PartShape& part) const {
        const StoreCustomTexture& texture = textures.at(part.part);
        if (!texture.equipped) return part.part == BODYPARTS::HEAD ? DefaultHeadTexture : "";
        return texture.path.empty() ? folder + part.file + ".tga" : texture.path;
    }
};

StorePlayerPreviewBody showPart(const Element3DRef& holder, const PartShape& part, const Dress& dress) {
    if (part.drawn == NEVER) return {holder->addChild({.pos = part.pos, .size = part.size, .shapeType = part.shape})};
    const std::string texture = dress.textureOf(part);
    const bool isWhole = part.drawn == ITSELF || (part.drawn == BY_LAYERS && !texture.empty());
    StorePlayerPreviewBody body{holder->addChild({.pos = part.pos,
                                                  .size = part.size,
                                                  .shapeType = part.shape,
                                                  .bgColor = texture.empty() ? dress.torso : UICOLORWHITE,
                                                  .bgImage = isWhole ? texture : std::string()})};
    if (isWhole) return body;

    body.element->addCustomDisplay(true, [] {}); // its layers are seen instead
    const auto addLayer = [&](const Color& color, const std::string& image) {
        body.linked.push_back(holder->addChild({.pos = part.pos,
                                                .size = part.layerSize,
                                                .rot = part.layerRot,
                                                .shapeType = part.shape,
                                                .bgColor = color,
                                                .bgImage = image}));
    };
    if (!texture.empty()) {
        addLayer(UICOLORWHITE, texture);
        return body;
    }
    const bool isBox = part.shape == CUBE;
    const std::string presets = "../textures/store/presets/";
    addLayer(dress.layers[0], presets + (isBox ? "prgrad.tga" : "gradient1.tga"));
    addLayer(dress.layers[1], presets + (isBox ? "secgrad.tga" : "gradient2.tga"));
    return body;
}
}

void StorePlayerPreviewBody::hide() const {
    if (linked.empty()) return element->kill();
    for (const Element3DRef& layer : linked) layer->kill();
}

StorePlayerPreview Store::showPlayerBody(const Element3DRef& previewHolder, double trans,
                                         const StoreCustomTextures& customTextures) {
    const Dress dress(trans, customTextures);
    StorePlayerPreview figure;
    for (const PartShape& part : parts) figure.bodypart[size_t(part.part)] = showPart(previewHolder, part, dress);
    const Color force = get_color_rgba(MV_MENU_PLAYER_INFO.items.colors.force);
    for (const JointShape& joint : joints)
        figure.joint[size_t(joint.joint)] = {previewHolder->addChild(
            {.pos = joint.pos, .size = {joint.radius, 0, 0}, .shapeType = SPHERE, .bgColor = force})};
    return figure;
}
