/*
 * Keeps trees of 3D elements and draws the shown ones from lists kept by layer. make() and
 * makeViewport() link an element to its owner, and setup() then derives its turn and place and
 * enters it in its layer's list, which show(), hide() and kill() keep up to date. Moves and turns
 * change values relative to the parent, from which the absolute ones are derived again down the
 * tree. Drawing walks a layer and calls display(); for viewports the walk is repeated for each
 * window, with the shared light lowered by the windows above. Once destroyed, an element can't be
 * shown again.
 */
#include "client/ui/element3d.h"
#include "client/base/guard.h"
#include "client/base/helpers.h"
#include "client/ui/registry.h"
#include "client/ui/tween.h"
#include "engine/draw.h"
#include "engine/draw3d.h"
#include <algorithm>
#include <map>

namespace {

using Layers = std::map<int, LiveList<UIElement3D, 0>>;
Layers UIVisual3DManager, UIVisual3DManagerViewport; // shown ones by layer, in drawing order

// Stands in a list where a killed child was, so that the others keep their places.
const Element3DRef& gone3D() {
    // Built once, at first use. It must have no children: its close() would otherwise call
    // gone3D() again while this very static is being initialised.
    static const Element3DRef element = [] {
        auto root = UIElement3D::make({});
        root->kill();
        return root;
    }();
    return element;
}

Vector3Base sum(const Vector3Base& a, const Vector3Base& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }

double light = 1; // on what is drawn: less in viewports below a window, as on all that lies there

// The window that a viewport stands in; nothing for the screen below them all.
const UIElement* windowOf(const UIElement3D& marker) {
    const ElementRef holder = marker.viewport.lock();
    return holder && in_array(holder->window, UIWindows) ? holder->window : nullptr;
}

template <class F>
void walkLayer(Layers& layers, int globalid, F f) {
    // A lookup with find(), so that drawing a layer without elements doesn't add an empty list to
    // the map.
    if (const auto layer = layers.find(globalid); layer != layers.end()) layer->second.walk(f);
}
}

// The list is looked up anew by each call, so globalid and viewportElement have to stay the same
// while the element is shown; otherwise hide() would look for it in another list.
LiveList<UIElement3D, 0>& UIElement3D::layer() const {
    return (viewportElement ? UIVisual3DManagerViewport : UIVisual3DManager)[globalid];
}

Element3DRef UIElement3D::make(UIElement3DOptions o, const Element3DRef& parent) {
    const auto e = std::make_shared<UIElement3D>(Private());
    (parent ? e->shift : e->pos) = o.pos;
    if (parent) {
        e->parent = parent;
        e->globalid = parent->globalid;
        e->viewportElement = parent->viewportElement;
        e->destroyed = parent->destroyed || parent->emptying; // what is built on a killed element is born killed
        // Drops killed ones from the end only: [A, gone, B, gone] becomes [A, gone, B] before the
        // new child is added. A gap in the middle stays, since closing it would shift the places
        // after it.
        auto& siblings = parent->child;
        while (!siblings.empty() && siblings.back()->destroyed) siblings.pop_back();
        if (!e->destroyed) siblings.push_back(e);
    }
    // Comes after the linking above, because setup() reads the parent's turn and place and the
    // inherited layer.
    e->setup(o);
    return e;
}

Element3DRef UIElement3D::makeViewport(const ElementRef& holder, UIElement3DOptions o) {
    const auto e = std::make_shared<UIElement3D>(Private());
    e->pos = o.pos;
    // A weak reference, while the holder lists the viewport in its scene; kill() takes it out of
    // there again.
    e->viewport = holder;
    e->viewportElement = true;
    e->destroyed = holder->destroyed || holder->emptying;
    if (!e->destroyed) holder->scene.push_back(e);
    o.shapeType = VIEWPORT;
    e->setup(o);
    return e;
}

void UIElement3D::setup(UIElement3DOptions& o) {
    // Without a layer of its own in the options, a child keeps the one it got from its parent, and
    // a root the default.
    globalid = o.globalid.value_or(globalid);
    size = o.size;
    playerAttach = o.playerAttach;
    attachBodypart = o.attachBodypart;
    attachJoint = o.attachJoint;
    ownRotation = EulerRotation{o.rot.x, o.rot.y, o.rot.z, o.eulerConvention}.toMatrix();
    // Needs ownRotation from the line above. A child's place comes from its shift and the parent's
    // matrix, so it can follow at once.
    deriveRotation();
    if (parent) derivePos();

    disableUnload = o.disableUnload;
    // A shape that is given wins. With 0, a model's name makes it CUSTOMOBJ, and no name makes it
    // CUBE.
    shapeType = o.shapeType ? o.shapeType : o.objModel.empty() ? CUBE : CUSTOMOBJ;
    if (!o.objModel.empty()) updateObj(o.objModel);
    bgColor = o.bgGradient ? Tint(UICOLORWHITE) : std::move(o.bgColor);
    if (o.bgGradient)
        updateImageGradient(o.bgGradient->from, o.bgGradient->to, o.bgGradientMode);
    else if (!o.bgImage.path.empty())
        updateImage(o.bgImage);
    if (bgImage >= 0) set_texture_wrapmode(bgImage, TEXTURE_WRAP::REPEAT); // shapes run beyond its edges
    animateColor = *bgColor;
    hoverColor = std::move(o.hoverColor);
    pressedColor = std::move(o.pressedColor);
    effects = o.effects;
    ignoreDepth = o.ignoreDepth;
    if (destroyed) return close();
    // shared_from_this() works only once a shared_ptr owns the element, which is why this isn't
    // done in the constructor.
    layer().add(shared_from_this());
    displayed = true;
}

void UIElement3D::kill(bool childOnly) {
    // Held to the end, as the lists that let go of the element below may have had the last
    // reference.
    const Element3DRef self = shared_from_this();
    // While this is set, new children are born killed, and dying ones don't replace themselves in
    // the list. The old value is put back after a childOnly call, which may run inside a full
    // kill.
    const bool wasEmptying = std::exchange(emptying, true);
    // A killAction may change this list, so the size is read again each time and a copy of the
    // reference keeps the child alive during its kill().
    for (size_t i = 0; i < child.size(); ++i) Element3DRef(child[i])->kill();
    if (childOnly) {
        child.clear();
        emptying = wasEmptying;
        return;
    }
    if (std::exchange(dying, true)) return; // its killAction may kill what it stands in, and so itself
    guarded([&] { killAction(); });
    // Has to precede setting destroyed, after which hide() returns at once and the element would
    // stay in its layer.
    hide(true);
    updateImage();
    updateObj();
    destroyed = true;
    if (parent && !parent->emptying) std::ranges::replace(parent->child, self, gone3D());
    if (const auto holder = viewport.lock()) std::erase(holder->scene, self);
    close();
}
// Ends the circles that callbacks make when they hold what holds them.
void UIElement3D::close() {
    killAction.close();
    customEnterFrameFunc.close();
    customDisplay.close();
    customDisplayBefore.close();
    for (auto& e : child) e = gone3D(); // they hold their parent
}

bool UIElement3D::show(bool force) {
    // After hide(true) a plain show() changes nothing; only show(true) lifts the lock. Children
    // are shown without force below, so one that was locked by itself stays hidden.
    if (destroyed || (noreload && !force)) return displayed;
    noreload = false;
    layer().add(shared_from_this());
    for (size_t i = 0; i < child.size(); ++i) Element3DRef(child[i])->show();
    return displayed = true;
}
void UIElement3D::hide(bool lock) {
    if (destroyed) return;
    for (size_t i = 0; i < child.size(); ++i) Element3DRef(child[i])->hide();
    // Set before the check of displayed, so that an element already hidden can still be locked.
    // The children aren't locked, and come back with their parent.
    noreload |= lock;
    if (!displayed) return;
    layer().remove(*this);
    displayed = false;
}
void UIElement3D::reload() {
    hide();
    show();
}

void UIElement3D::addCustomDisplay(bool overrideDefault, Callback<void(bool)> display, bool drawBefore) {
    if (destroyed) return;
    // One flag serves both callbacks, so the latest call decides whether the shape itself is
    // drawn.
    customDisplayOnly = overrideDefault;
    (drawBefore ? customDisplayBefore : customDisplay) = display;
    // Run once right away with true; display() passes false from then on. This is the parameter,
    // not the method of that name.
    display(true);
}
void UIElement3D::addCustomDisplay(Callback<void(bool)> display, bool drawBefore) {
    addCustomDisplay(false, std::move(display), drawBefore);
}

void UIElement3D::moveTo(std::optional<double> x, std::optional<double> y, std::optional<double> z, bool absolute) {
    if (playerAttach) return;
    // A child moves within its parent, and its pos is derived from that. With x at 10, a move by 5
    // gives 15, or 5 if absolute; an axis without a value stays.
    Vector3Base& place = parent ? shift : pos;
    if (x) place.x = absolute ? *x : place.x + *x;
    if (y) place.y = absolute ? *y : place.y + *y;
    if (z) place.z = absolute ? *z : place.z + *z;
    if (parent) derivePos();
    updateChildPositions();
}
// With an unturned parent at (0, 0, 10), a shift of (0, 0, 2) gives (0, 0, 12). The parent's pos
// and rotMatrix must be up to date first.
void UIElement3D::derivePos() { pos = sum(parent->pos, Utils3D::MatrixMultiply(shift, parent->rotMatrix)); }
void UIElement3D::updateChildPositions() {
    for (const auto& e : child) {
        if (e->destroyed) continue;
        e->derivePos();
        e->updateChildPositions();
    }
}

void UIElement3D::rotate(double x, double y, double z) {
    if (x || y || z) rotate(EulerRotation{x, y, z});
}
void UIElement3D::rotate(const EulerRotation& rotation) {
    // The vector is the left factor in these products, so the right matrix acts last: the new turn
    // follows the earlier ones, and deriveRotation() puts the parent's after both.
    ownRotation = Utils3D::MatrixMultiply(ownRotation, rotation.toMatrix());
    turned();
}
void UIElement3D::resetRotation() {
    ownRotation = Utils3D::MatrixIdentity();
    turned();
}
void UIElement3D::turned() {
    // Turns the whole subtree before anything in it is placed, because each place depends on the
    // turn of the parent.
    deriveRotation();
    updateChildPositions();
}
void UIElement3D::deriveRotation() {
    rotMatrix = parent ? Utils3D::MatrixMultiply(ownRotation, parent->rotMatrix) : ownRotation;
    rotMatrixMV = Utils3D::MatrixToMatrixMV(rotMatrix);
    rotXYZ = Utils3D::GetEulerFromMatrix(rotMatrix);
    for (const auto& e : child)
        if (!e->destroyed) e->deriveRotation();
}

void UIElement3D::syncPlayerRotation(bool updateChildPosition) {
    if (!isSynchronised()) return;
    ownRotation = Utils3D::MatrixMVToMatrix(get_body_info(*playerAttach, *attachBodypart).rot);
    deriveRotation();
    if (updateChildPosition) updateChildPositions();
}
void UIElement3D::syncPlayerPosition() {
    if (!isSynchronised()) return;
    pos = get_body_info(*playerAttach, *attachBodypart).pos;
    updateChildPositions();
}
void UIElement3D::syncPlayer() {
    // Leaves the children's places to the next call, which derives them once from both the new
    // turn and the new place.
    syncPlayerRotation(false);
    syncPlayerPosition();
}

void UIElement3D::drawShape() const {
    Vector3Base at = pos;
    MatrixMV turn = shapeType == SPHERE && bgImage < 0 ? MatrixMV() : rotMatrixMV; // on a plain one no turn shows
    double radius = size.x;
    // A body part takes precedence over a joint. A model skips both cases: it is drawn from pos
    // and rotMatrixMV, which syncPlayer() sets.
    if (playerAttach && attachBodypart && shapeType != CUSTOMOBJ) {
        const BodyInfo body = get_body_info(*playerAttach, *attachBodypart);
        // Here pos is an offset along the scene's axes, and a capsule ignores it. With the body at
        // (1, 0, 5) and pos (0, 0, 1), a cube goes to (1, 0, 6).
        at = shapeType == CAPSULE ? body.pos : sum(body.pos, pos);
        turn = body.rot;
    } else if (playerAttach && attachJoint && shapeType != CUSTOMOBJ) {
        at = get_joint_pos2(*playerAttach, *attachJoint);
        // For a joint, size.x is a factor: 1.5 on a joint of radius 2 draws a sphere of radius 3.
        if (shapeType == SPHERE) radius *= get_joint_radius(*playerAttach, *attachJoint);
    }
    switch (shapeType) {
    case CUBE:
        draw_box_m(at, size, turn, bgImage, ignoreDepth);
        break;
    case SPHERE:
        draw_sphere_m(at, radius, turn, bgImage, ignoreDepth);
        break;
    case CAPSULE:
        draw_capsule_m(at, size.y, size.x, turn, bgImage, ignoreDepth);
        break;
    case CUSTOMOBJ:
        if (objModel >= 0) draw_obj_m(objModel, pos, size, rotMatrixMV, ignoreDepth);
    }
}

void UIElement3D::display() {
    if (shapeType == VIEWPORT) {
        if (const auto holder = viewport.lock()) {
            holder->derivePos(); // it isn't drawn itself, and what moves its window may have run since
            // Holds for the elements that follow in the layer, so a viewport has to come before
            // its scene in the list.
            set_viewport(holder->pos.x, holder->pos.y, holder->size.w, holder->size.h);
        }
        return;
    }
    if (effects)
        set_draw_effect({.id = effects->id,
                         .glowColor = effects->glowColor,
                         .glowIntensity = effects->glowIntensity * light * light, // the eye sees its root
                         .ditherPixelSize = effects->ditherPixelSize,
                         .rippleScale = effects->voronoiScale,
                         .rippleEdgeGlow = effects->voronoiFresnel,
                         .rippleColor = effects->voronoiColor,
                         .shiftColor = effects->shiftColor,
                         .shiftScale = effects->shiftScale,
                         .shiftPeriod = effects->shiftPeriod});
    if (customDisplayBefore) customDisplayBefore(false);
    // Checked after the first callback, which may have killed the element. With an alpha of 0 the
    // shape is left out, even if a hover colour is set, but the callbacks still run.
    if (!destroyed && !customDisplayOnly && bgColor->a > 0) {
        const Color& color = currentColor();
        set_color(color.r * light, color.g * light, color.b * light, color.a);
        try {
            drawShape();
        } catch (const ScriptError&) { // the fighter that it is attached to has left
        }
    }
    if (customDisplay) customDisplay(false);
    if (effects && !effectNoUnload) set_draw_effect();
}

const Color& UIElement3D::currentColor() {
    // With clock at 10.1, hoverClock at 10 and a duration of 0.2, the ratio is 0.5, half way to
    // the hover colour.
    const double ratio = UIElement::lightUIMode ? 1 : (UIElement::clock - hoverClock) / UIElement::animationDuration;
    *animateColor = *bgColor;
    if (hoverState != BTN_NONE && hoverColor) UITween::fade(*animateColor, *bgColor, **hoverColor, ratio);
    // Pressed without a colour for it falls through to bgColor, not to the hover colour.
    if (hoverState == BTN_DN && pressedColor) return **pressedColor;
    return hoverState == BTN_HVR ? *animateColor : *bgColor;
}

void UIElement3D::drawVisuals(int globalid) {
    walkLayer(UIVisual3DManager, globalid, [](UIElement3D& e) { e.display(); });
}
void UIElement3D::drawViewport(int globalid) {
    const bool isInMenu = globalid == MV_MENU_MAIN_GLOBALID;
    static std::vector<const UIElement*> windows; // from the lowest; kept, so that a frame allocates nothing
    windows.assign(1, nullptr);                   // the screen
    std::ranges::sort(UIWindows, [](auto* a, auto* b) { return UIElement::isDrawnBefore(*a, *b); });
    // The main menu's layer is matched only with windows of that layer, and other layers only with
    // the rest. A viewport in a window left out here matches no pass and isn't drawn.
    for (const UIElement* window : UIWindows)
        if (window->displayed && (window->globalid == MV_MENU_MAIN_GLOBALID) == isInMenu) windows.push_back(window);
    for (size_t i = 0; i < windows.size(); ++i) {
        const UIElement* window = windows[i];
        if (window && window->globalid != globalid) continue; // it lies over the whole layer
        if (window) begin_level();
        light = 1;
        // The shades multiply: windows above with shades of 0.5 and 0.2 leave 0.5 * 0.8 = 0.4 of
        // the light.
        for (size_t above = i + 1; above < windows.size(); ++above) light *= 1 - shadeOf(*windows[above]);
        // Each viewport in the list switches this for what follows it, up to the next one.
        // Elements before the first viewport count as the screen's.
        bool isHere = !window;
        walkLayer(UIVisual3DManagerViewport, globalid, [&](UIElement3D& e) {
            if (e.shapeType == VIEWPORT) isHere = windowOf(e) == window;
            if (isHere) e.display();
        });
    }
    // drawVisuals() uses the same variable, and would otherwise draw the world as dark as the last
    // window.
    light = 1;
}
void UIElement3D::drawEnterFrame(int globalid) {
    // Hidden elements aren't in the list, so their callbacks rest until they are shown again.
    walkLayer(UIVisual3DManager, globalid, [](UIElement3D& e) { e.customEnterFrameFunc(); });
}
