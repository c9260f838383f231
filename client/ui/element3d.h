#pragma once
#include "client/ui/element.h"
#include "client/ui/maths3d.h"

// Things of the 3D scene: in the fighting world, or in a viewport, a rectangle of the screen with a scene of its own:
//
//     auto holder = panel->addChild({.size = {200, 200}, .viewport = true});
//     auto scene = UIElement3D::makeViewport(holder, {.globalid = MV_MENU_MAIN_GLOBALID});
//     auto head = scene->addChild({.pos = {0, 0, 10}, .size = {1, 1, 1}, .shapeType = SPHERE,
//                                  .bgColor = UICOLORWHITE});
//
// A child's place and turn are relative to its parent's. A viewport goes with its holder.

using Element3DRef = std::shared_ptr<UIElement3D>;

enum UIElement3DShape { CUBE = 1, SPHERE, CAPSULE, CUSTOMOBJ, VIEWPORT };

// Colours are ids of the palette.
struct RenderEffect {
    int id = 0; // a sum of EFFECT_TYPE bits
    int glowColor = 0;
    double glowIntensity = 0, ditherPixelSize = 0;
    int voronoiColor = 0;
    double voronoiScale = 0;
    bool voronoiFresnel = true;
    int shiftColor = 0;
    double shiftScale = 0, shiftPeriod = 1;
};

struct UIElement3DOptions {
    // Place.
    std::optional<int> globalid = {};
    Vector3Base pos = {};
    Vector3Base size = {}; // a box's sides; a sphere's radius in x; a capsule's radius in x and length in y; a scale
    Vector3Base rot = {};  // degrees
    std::string_view eulerConvention = EULER_XYZ;
    std::optional<int> playerAttach = {}, attachBodypart = {}, attachJoint = {}; // follows a fighter

    // Look.
    int shapeType = 0;         // CUBE, or CUSTOMOBJ with a model
    std::string objModel = {}; // without ".obj"
    Tint bgColor = {1, 1, 1, 0};
    Given<Tint> hoverColor = {}, pressedColor = {};
    std::optional<Gradient> bgGradient = {};
    int bgGradientMode = BODYPARTS::HEAD;
    ImagePath bgImage = {};
    bool disableUnload = false;
    std::optional<RenderEffect> effects = {};
    bool ignoreDepth = false;
};

class UIElement3D final : public std::enable_shared_from_this<UIElement3D> {
public:
    inline static constexpr const char* ver = "5.72";

    static Element3DRef make(UIElement3DOptions options, const Element3DRef& parent = nullptr);
    static Element3DRef makeViewport(const ElementRef& holder, UIElement3DOptions options = {});
    Element3DRef addChild(UIElement3DOptions options) { return make(std::move(options), shared_from_this()); }
    void kill(bool childOnly = false);

    bool show(bool force = false);
    void hide(bool lock = false);
    void reload();
    void setVisible(bool state, bool override = false) { state ? void(show(override)) : hide(override); }
    bool isDisplayed() const { return displayed; }

    // As for UIElement.
    void addCustomDisplay(Callback<void(bool first)> display, bool drawBefore = false);
    void addCustomDisplay(bool overrideDefault, Callback<void(bool first)> display, bool drawBefore = false);
    void addOnEnterFrame(Callback<void()> f) { customEnterFrameFunc = std::move(f); } // in each simulated frame

    // Moves are relative unless told otherwise. What is attached to a fighter doesn't move by itself.
    void moveTo(std::optional<double> x, std::optional<double> y = {}, std::optional<double> z = {},
                bool absolute = false);
    void rotate(double x = 0, double y = 0, double z = 0); // about the parent's axes
    void rotate(const EulerRotation& rotation);
    void resetRotation();
    // A root takes the place, the turn or both of the body part that it is attached to.
    void syncPlayerRotation(bool updateChildPosition = true);
    void syncPlayerPosition();
    void syncPlayer();

    void updateImage(const ImagePath& image = {}, bool noreload = false);
    void updateImageGradient(const Color& from, const Color& to, int body = BODYPARTS::HEAD);
    bool updateObj(const std::string& model = {}, bool noreload = false); // whether it has it; without a path: none

    // A layer's elements in the world, in viewports, and their callbacks in a simulated frame.
    static void drawVisuals(int globalid);
    static void drawViewport(int globalid);
    static void drawEnterFrame(int globalid);

    // What follows may be read at any time, and changed where nothing above does it.
    Element3DRef parent;
    std::vector<Element3DRef> child;
    std::weak_ptr<UIElement> viewport; // of a viewport: its holder
    int globalid = MV_MENU_HUB_GLOBALID;
    bool viewportElement = false, displayed = false, destroyed = false;
    Slot<void()> killAction, customEnterFrameFunc;

    Vector3Base pos, shift, size; // in the scene, and relative to the parent
    Matrix3 rotMatrix = Utils3D::MatrixIdentity();
    MatrixMV rotMatrixMV;
    EulerRotation rotXYZ;
    std::optional<int> playerAttach, attachBodypart, attachJoint;

    int shapeType = CUBE;
    Tint bgColor, animateColor;
    std::optional<Tint> hoverColor, pressedColor;
    int hoverState = BTN_NONE; // set by whoever marks the element
    double hoverClock = 0;
    int bgImage = -1, objModel = -1;
    bool bgImageDefault = false, disableUnload = false, ignoreDepth = false;
    std::optional<RenderEffect> effects;
    bool effectNoUnload = false; // the effect stays on for what is drawn next

private:
    struct Private {};
    template <class, int>
    friend class LiveList;

    size_t place[1] = {size_t(-1)};
    bool noreload = false, customDisplayOnly = false;
    bool emptying = false, dying = false; // its children are being killed; it is itself
    Slot<void(bool first)> customDisplay, customDisplayBefore;
    Matrix3 ownRotation = Utils3D::MatrixIdentity();

    LiveList<UIElement3D, 0>& layer() const;
    void setup(UIElement3DOptions& options);
    void turned();
    void deriveRotation();
    void derivePos();
    void updateChildPositions();
    bool isSynchronised() const { return !parent && playerAttach && attachBodypart; }
    void close();
    void display();
    void drawShape() const;
    const Color& currentColor();
    void releaseModel();

public:
    explicit UIElement3D(Private) {}
};
