#include "client/data/player.h"
#include "client/store/preview.h"
#include "engine/draw.h"
#include "engine/options.h"
#include <cmath>

// The turning previews of the item panel: for each category a small scene that shows what an item colours, beside the
// player's own look.

namespace {

// ---- What the scenes are made of

Color colorOf(const StoreItem& item) {
    return StoreInternal::isItemColor(item.colorid) ? get_color_rgba(item.colorid) : Color{1, 1, 1, 0};
}

// Effects are laid out for a whole fighter. These parts are smaller, and so are the patterns on them.
RenderEffect scaled(RenderEffect effect, double ripples, double shift) {
    constexpr double usual = 7;
    effect.voronoiScale = (effect.voronoiScale ? effect.voronoiScale : usual) / ripples;
    effect.shiftScale = shift;
    return effect;
}

struct Scene : PreviewScene {
    const StoreItem& item;
    Color color, force, relax, primary, secondary;
    RenderEffect forceEffect, relaxEffect, headEffect, bodyEffect; // as the player has them

    Scene(const PreviewScene& scene, const StoreItem& item) : PreviewScene(scene), item(item) {
        const PlayerInfoCustoms& mine = MV_MENU_PLAYER_INFO.items;
        color = colorOf(item);
        force = get_color_rgba(mine.colors.force);
        relax = get_color_rgba(mine.colors.relax);
        primary = get_color_rgba(mine.colors.pgrad);
        secondary = get_color_rgba(mine.colors.sgrad);
        forceEffect = mine.effects.force;
        relaxEffect = mine.effects.relax;
        headEffect = mine.effects.head;
        bodyEffect = mine.effects.body;
        bodyEffect.voronoiScale = 1;
        bodyEffect.voronoiFresnel = false;
        bodyEffect.shiftScale = 0.45;
    }

    using Effect = std::optional<RenderEffect>;
    Element3DRef ball(const Vector3Base& pos, double radius, const Color& color, const Effect& effect = {}) const {
        return root->addChild(
            {.pos = pos, .size = {radius, radius, radius}, .shapeType = SPHERE, .bgColor = color, .effects = effect});
    }
    Element3DRef box(const Vector3Base& pos, const Vector3Base& size, const Vector3Base& rot, const Color& color,
                     const Effect& effect = {}) const {
        return root->addChild(
            {.pos = pos, .size = size, .rot = rot, .shapeType = CUBE, .bgColor = color, .effects = effect});
    }
    // A body part in a gradient.
    Element3DRef limb(int part, const Vector3Base& pos, const Vector3Base& size, const Vector3Base& rot,
                      std::optional<Gradient> gradient = {}, int shape = CUBE) const {
        return root->addChild({.pos = pos,
                               .size = size,
                               .rot = rot,
                               .shapeType = shape,
                               .bgColor = UICOLORWHITE,
                               .bgGradient = gradient.value_or(Gradient{primary, secondary}),
                               .bgGradientMode = part,
                               .effects = bodyEffect});
    }
    Element3DRef model(const char* name, double scale, const Vector3Base& pos, const Vector3Base& rot,
                       const Color& color, const Effect& effect = {}, const Element3DRef& parent = nullptr) const {
        return (parent ? parent : root)
            ->addChild({.pos = pos,
                        .size = {scale, scale, scale},
                        .rot = rot,
                        .objModel = std::string("../models/store/presets/") + name,
                        .bgColor = color,
                        .effects = effect});
    }
    Element3DRef ownHead(const Vector3Base& pos, const Vector3Base& rot) const {
        return root->addChild({.pos = pos,
                               .size = {0.8, 0.8, 0.8},
                               .rot = rot,
                               .shapeType = SPHERE,
                               .bgColor = UICOLORWHITE,
                               .bgImage = MV_MENU_PLAYER_INFO.getHeadTexture(),
                               .effects = scaled(headEffect, 5.6, 0.5625)});
    }
};

// ---- The scenes

void showBlood(const Scene& s) { s.model("blood", 1.6, {0, 0, -0.3}, {-90, 80, 0}, s.color); }

void showJoint(const Scene& s) {
    const bool isForce = s.item.catid == StoreCategory::ForceColors;
    const RenderEffect force = scaled(s.forceEffect, 5.5, 0.45), relax = scaled(s.relaxEffect, 4, 0.5625);
    if (isForce) {
        s.model("force", 2, {}, {15, 0, 40}, s.color);
        s.ball({}, 0.8, s.relax, relax);
    } else {
        s.model("force", 2, {}, {15, 0, 40}, s.force, force);
        s.ball({}, 0.8, s.color);
    }
}

void showArm(const Scene& s) {
    const bool isPrimary = s.item.catid == StoreCategory::PrimaryGradients;
    const Gradient gradient = isPrimary ? Gradient{s.color, s.secondary} : Gradient{s.primary, s.color};
    const RenderEffect joint = scaled(s.forceEffect, 3.5, 0.9);
    s.ball({0, -1.95, 0}, 0.6, s.force, joint);
    auto triceps = s.limb(BODYPARTS::L_TRICEPS, {0, -0.95, 0}, {2, 0.65, 0.65}, {0, 0, 90}, gradient);
    s.ball({0, 0.05, 0}, 0.5, s.force, joint);
    auto hand = s.limb(BODYPARTS::L_HAND, {0, 0.6, 0}, {1.2, 1.2, 1.2}, {0, 0, 90}, gradient);
    if (isPrimary) triceps->effects = hand->effects = {};
    s.turntable->moveTo(0, 2.1, 0.45);
    s.root->rotate(10, 40, 100);
}

// Leaves the box again and again, and fades.
void showGhost(const Scene& s) {
    auto box = s.limb(BODYPARTS::HEAD, {}, {1, 1, 1}, {10, 60, 40});
    auto ghost = box->addChild({.size = {1, 1, 1}, .shapeType = CUBE, .bgColor = withAlpha(s.color, 0.5)});
    ghost->addCustomDisplay(
        [ghost = ghost.get(), age = 0.]() mutable {
            double& alpha = ghost->bgColor->a;
            if (alpha <= 0) {
                ghost->moveTo(-ghost->shift.x, -ghost->shift.y);
                ghost->resetRotation();
                alpha = 0.5;
                age = 0;
                return;
            }
            const double frames = UIElement::frames;
            ghost->moveTo(0.02 * frames, -0.005 * frames);
            ghost->rotate(0.4 * frames);
            age += frames;
            if (age > 50) alpha -= 0.01 * frames;
        },
        true);
    s.root->moveTo(0.2, 0.65, -0.55); // the middle of its way
    s.turntable->moveTo(0, 1.2, 0);
}

void showRing(const Scene& s) {
    constexpr double r = 0.8;
    auto head = s.ownHead({-0.3, 0, 0}, {170, 20, -190});
    RenderEffect neck = s.forceEffect;
    neck.voronoiScale = head->effects->voronoiScale * 0.56;
    neck.shiftScale = 0.3125;
    head->addChild({.pos = {0, 1.8 / 9 * r, -5.8 / 9 * r},
                    .size = {5 * r / 9, 5 * r / 9, 5 * r / 9},
                    .shapeType = SPHERE,
                    .bgColor = s.force,
                    .effects = neck});
    s.model("dq", 7, {0, 0, -0.8}, {}, s.color);
    s.turntable->moveTo(0, 0.3, 0.15);
}

void showTorso(const Scene& s) {
    const RenderEffect joint = scaled(s.forceEffect, 4.67, 0.675);
    for (const Vector3Base& pos : {Vector3Base{0, 0.3, 0.35}, {0, 0.3, -0.55}, {-0.6, 0.2, 0.65}, {0.6, 0.2, 0.65}})
        s.ball(pos, 0.7, s.force, joint);
    s.box({0, 0, 1}, {0.7, 0.4, 0.6}, {}, s.color, s.bodyEffect);
    for (const double x : {-1., 1.}) s.box({x, 0, 0.7}, {1, 0.7, 0.95}, {}, s.color, s.bodyEffect);
    s.box({0, 0, -0.2}, {2.2, 0.7, 1}, {}, s.color, s.bodyEffect);
    s.limb(BODYPARTS::STOMACH, {0, 0, -1.2}, {1.4, 0.7, 1.1}, {});
    s.turntable->moveTo(0, 1.8, 0.1);
}

void showGrip(const Scene& s) {
    s.limb(BODYPARTS::R_HAND, {0, 0.15, 0.1}, {1, 1, 1}, {-45, 90, 0});
    s.limb(BODYPARTS::R_TRICEPS, {0, 0.5, -1.2}, {1.1, 0.4, 0.4}, {25, 90, 0});
    s.ball({0, 0.27, -0.65}, 0.45, s.force, scaled(s.forceEffect, 3.5, 0.9));
    s.ball({0, -0.55, 0.3}, 0.4, withAlpha(s.color, 0.5));
    s.turntable->moveTo(0, 0.85, 0.48);
    s.root->rotate(0, 0, 40);
}

void showHandTrail(const Scene& s) {
    const RenderEffect joint = scaled(s.forceEffect, 1.75, 1.8);
    s.limb(BODYPARTS::R_HAND, {0, -0.35, 0.55}, {0.5, 0.5, 0.5}, {-25, -90, 0});
    s.ball({0, -0.2, 0.2}, 0.25, s.force, joint);
    s.limb(BODYPARTS::R_TRICEPS, {0, 0.05, -0.35}, {1.1, 0.25, 0.25}, {-25, 90, 0});
    s.ball({0, 0.3, -0.95}, 0.3, s.force, joint);
    s.model("trails", 3.2, {0, -0.3, 0.6}, {80, 90, 0}, s.color);
    s.turntable->moveTo(0, 0.35, 0.15);
    s.root->rotate(0, 0, s.item.catid == StoreCategory::RightHandMotionTrail ? -130 : 50);
}

void showLegTrail(const Scene& s) {
    const RenderEffect joint = scaled(s.forceEffect, 1.75, 1.8);
    s.limb(BODYPARTS::L_FOOT, {0, -0.3, -0.9}, {0.5, 1.2, 0.15}, {0, 10, 0});
    s.ball({0, 0.05, -0.7}, 0.28, s.force, joint);
    s.limb(BODYPARTS::L_LEG, {0, 0.3, -0.05}, {0.3, 1, 0}, {-25, 0, 0}, {}, CAPSULE);
    s.ball({0, 0.6, 0.7}, 0.32, s.force, joint);
    s.model("trails", 3.2, {0, 0.4, -0.7}, {-90, 90, 0}, s.color);
    s.turntable->moveTo(0, 0.7, 0.05);
    s.root->rotate(0, 0, s.item.catid == StoreCategory::LeftLegMotionTrail ? -60 : 50);
}

void showHair(const Scene& s) {
    s.model("hair", 8, {}, {}, s.color, {}, s.ownHead({}, {0, 0, -40}));
    s.root->moveTo(0.18, -0.27, 0.08);
    s.turntable->moveTo(0, 0.35, 0);
}

void showPack(const Scene& s) {
    constexpr double scale = 1.3;
    constexpr Vector3Base standing{-90, 0, 0};
    auto box = s.model("box", scale, {0, 0, -0.1}, standing, {0.7, 0.7, 0.7, 1});
    s.model("logo", scale, {}, {}, {0.222, 0.137, 0.064, 1}, {}, box);
    s.model("glow", scale, {}, {}, s.color, {}, box);
    s.model("colourobjs", scale, {}, standing, s.color);
    s.model("colourobjs_joints", scale, {}, standing, {0.66, 0.66, 0.66, 1});
    s.turntable->moveTo(0, 0, -0.2);
    s.root->rotate(-15, 0, 0);
}

int effectOf(const StoreItem& item) {
    if (item.colorid == -1) return EFFECT_TYPE::CELSHADED;
    if (item.colorid == -2) return EFFECT_TYPE::DITHERING;
    if (item.colorid <= 0) return EFFECT_TYPE::NONE;
    const auto isNamed = [&](const char* word) { return item.itemname.find(word) != item.itemname.npos; };
    return isNamed(" Glow")      ? EFFECT_TYPE::FRESNEL
           : isNamed(" Ripples") ? EFFECT_TYPE::VORONOI
           : isNamed(" Shift")   ? EFFECT_TYPE::COLORSHIFT
                                 : EFFECT_TYPE::NONE;
}
// The player's effect with the item's one added.
RenderEffect withEffect(const RenderEffect& own, int added, int color, double ripples, double ownRipples,
                        double shift) {
    RenderEffect effect = own;
    effect.id |= added;
    effect.voronoiScale = own.voronoiScale / ownRipples;
    effect.voronoiFresnel = true;
    effect.shiftScale = shift;
    if (added == EFFECT_TYPE::FRESNEL) {
        effect.glowIntensity = 20;
        effect.glowColor = color;
    } else if (added == EFFECT_TYPE::DITHERING)
        effect.ditherPixelSize = 1;
    else if (added == EFFECT_TYPE::VORONOI) {
        effect.voronoiScale = ripples;
        effect.voronoiColor = color;
    } else if (added == EFFECT_TYPE::COLORSHIFT) {
        effect.shiftColor = color;
        effect.shiftPeriod = 1;
    }
    return effect;
}
void showEffect(const Scene& s) {
    const int added = effectOf(s.item), color = s.item.colorid;
    s.model("force", 2, {}, {10, 90, 40}, s.force, withEffect(s.forceEffect, added, color, 1, 7, 0.45));
    s.ownHead({}, {0, 0, -10})->effects = withEffect(s.headEffect, added, color, 1.25, 5.6, 0.5625);
}

// What a category's items are shown in; nothing for an icon.
void (*sceneFor(const StoreItem& item))(const Scene&) {
    using namespace StoreCategory;
    switch (item.catid) {
    case BloodColors:
        return showBlood;
    case RelaxColors:
    case ForceColors:
        return showJoint;
    case TorsoColors:
        return showTorso;
    case GhostColors:
        return showGhost;
    case DQRings:
        return showRing;
    case PrimaryGradients:
    case SecondaryGradients:
        return showArm;
    case RightHandMotionTrail:
    case LeftHandMotionTrail:
        return showHandTrail;
    case RightLegMotionTrail:
    case LeftLegMotionTrail:
        return showLegTrail;
    case GripColors:
        return showGrip;
    case ColorPacks:
        return item.colorid ? showPack : nullptr;
    case HairColor:
        return showHair;
    case StoreCategory::ItemEffects:
        return showEffect;
    default:
        return nullptr;
    }
}

// ---- The view

// The scene turns slowly, and with the pointer while it is dragged. The wheel brings models nearer.
void letTurn(const PreviewScene& scene, bool hasWheel) {
    const auto dragged = std::make_shared<double>(0);
    UIElement* holder = scene.holder.get();
    UIElement3D* turntable = scene.turntable.get();
    scene.holder->scrollEnabled = hasWheel;
    scene.holder->addMouseHandlers(
        [holder, turntable = scene.turntable, dragged](int button, double x, double y) {
            if (button == MOUSE_RIGHT) { // stays pressed after its release, and would turn it with the pointer
                holder->hoverState = BTN_HVR;
                return false;
            }
            if (button < MOUSE_WHEEL) {
                holder->pressedPos.x = x;
                *dragged = 0;
                return false;
            }
            if (holder->hoverState == BTN_NONE) return false;
            turntable->moveTo(0, -0.3 * y);
            return true;
        },
        {},
        [holder, dragged](double x, double) {
            if (holder->hoverState == BTN_DN) *dragged = holder->pressedPos.x - x;
        });
    scene.turntable->addCustomDisplay([holder, turntable, dragged] {
        if (holder->hoverState != BTN_DN) return turntable->rotate(0, 0, 0.2 * UIElement::frames);
        turntable->rotate(0, 0, *dragged);
        holder->pressedPos.x -= std::exchange(*dragged, 0);
    });
}

struct View {
    PreviewScene scene;
    ElementRef square, shade;
};
View openView(const ElementRef& holder) {
    const double side = holder->size.h;
    const Area square = centred(holder, side);
    View view;
    view.square = addPart(holder, square, {.viewport = true});
    view.shade = holder->addChild({.pos = {std::ceil(square.x), 1},
                                   .size = {side - 1, side - 2},
                                   .bgImage = "../textures/store/presets/previewbgshade.tga"});
    auto marker = UIElement3D::makeViewport(view.square, {.globalid = MV_MENU_MAIN_GLOBALID});
    view.scene = {holder, marker->addChild({.pos = {0, 0, 10}}), nullptr};
    view.scene.root = view.scene.turntable->addChild({});
    return view;
}

void showAgain(const ElementRef& holder, const StoreItem& item, const ModelUpdate& update, int level) {
    holder->kill(true);
    Store::showStoreAdvancedItemPreview(holder, item, update, level);
}

void showLevelArrows(const ElementRef& holder, const StoreItem& item, const ModelUpdate& update, int level) {
    const auto model = Store::Models.find(item.itemid);
    const int levels = model == Store::Models.end() ? 0 : int(model->second.levels.size());
    const auto [left, square, right] = inColumns(holder, {REST, holder->size.h, REST});
    const double width = std::min(left.w - 5, 32.);
    const auto addArrow = [&](const char* image, const Area& beside, int to) {
        if (to < 1 || to > levels) return;
        auto arrow = addPart(holder, centred(beside, width, 2 * width),
                             {.bgColor = MV_MENU_DEFAULT_DARKER_COLOR,
                              .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR,
                              .pressedColor = MV_MENU_DEFAULT_LIGHTER_COLOR,
                              .bgImage = image,
                              .interactive = true});
        arrow->addMouseUpHandler([holder, item, to, isForced = update.updateOverride] {
            showAgain(holder, item, {.updateOverride = isForced}, to);
        });
    };
    addArrow("../textures/menu/general/buttons/arrowright.tga", right, level + 1);
    addArrow("../textures/menu/general/buttons/arrowleft.tga", left, level - 1);
}

constexpr double downloadBarHeight = 30;
void showDownloadBar(const ElementRef& holder, const Area& place, const StoreItem& item, const ModelUpdate& update,
                     int level) {
    if (update.noReload) MVMenu::showStatusMessage(tr("STOREMODELNOTFOUND")); // it was on its way until now
    if (update.noReload || (!get_option("autoupdate") && !update.updateOverride)) {
        MVMenu::spawnButton(holder, place, tr("REPLAYSDOWNLOAD"), [holder, item, level] {
            if (level > 1) return showAgain(holder, item, {.updateOverride = true}, level);
            Store::showStoreItemInfo(item, {.updateOverride = true});
        });
        return;
    }
    const bool isSet = item.catid == StoreCategory::FullToris;
    addPart(holder, place, {.bgColor = MV_MENU_DEFAULT_DARKEST_COLOR})
        ->addChild({.shift = Point{10, 0}})
        ->addAdaptedText(isSet ? tr("STOREDOWNLOADINGSET") : tr("STOREDOWNLOADINGMODEL"));
}

// The 3D objects of a set, then the set itself. Its levels are those of the first object that has some.
std::vector<StoreItem> modelsOf(const StoreItem& item) {
    if (item.catid == StoreCategory::Objects3D) return {item};
    std::vector<StoreItem> models;
    for (const int id : item.contents) {
        const auto model = Store::Models.find(id);
        if (model != Store::Models.end() && model->second.upgradeable())
            Store::Models.emplace(item.itemid, StoreItemModel(model->second));
        StoreItem content = Store::getItemInfo(id);
        if (content.catid == StoreCategory::Objects3D) models.push_back(std::move(content));
    }
    if (!models.empty()) models.push_back(item);
    return models;
}
}

bool Store::showStoreAdvancedItemPreview(const ElementRef& viewElement, const StoreItem& item,
                                         const ModelUpdate& update, int level) {
    const View view = openView(viewElement);
    const bool hasModels = item.catid == StoreCategory::Objects3D || item.catid == StoreCategory::FullToris;
    letTurn(view.scene, hasModels);
    if (const auto showScene = sceneFor(item)) {
        showScene(Scene(view.scene, item));
        return true;
    }
    const std::vector<StoreItem> models = hasModels ? modelsOf(item) : std::vector<StoreItem>();
    if (!models.empty() && showObjPreview(models, view.scene, get_option("shaders") == 1 ? 1 : 0.99, level, update)) {
        showLevelArrows(viewElement, item, update, level);
        return true;
    }

    view.square->kill();
    view.shade->kill();
    const double icon = std::min({viewElement->size.w, viewElement->size.h, 64.});
    const auto [picture, bar] = inRows(viewElement, {icon, downloadBarHeight}, 5);
    Store::showItemIcon(viewElement, centred(picture, icon), item.itemid);
    if (!models.empty()) showDownloadBar(viewElement, bar, item, update, level);
    if (level > 1) // the panel stands already; the other levels can still be seen
        showLevelArrows(viewElement, item, update, level);
    else
        viewElement->size.h = icon + (models.empty() ? 0 : downloadBarHeight) + 10;
    return !models.empty();
}
