#pragma once
#include "client/ui/live_list.h"
#include "client/ui/look.h"
#include "client/ui/slot.h"
#include "engine/keyboard.h"
#include "engine/world.h"
#include <string_view>
#include <vector>

// Every screen is a tree of these. An element is a rectangle within its parent, shown on one of the layers:
//
//     auto box = view->addChild({.pos = {10, -50}, .size = {300, 40}, .bgColor = MV_MENU_DEFAULT_BG_COLOR,
//                                .hoverColor = MV_MENU_DEFAULT_DARKEST_COLOR, .interactive = true});
//     box->addAdaptedText(tr("BUTTONCONTINUE"));
//     box->addMouseUpHandler([box] { box->kill(); });
//
// It lives until it or one of its ancestors is killed. Its callbacks may kill it, rebuild its screen or replace
// themselves. A killed element can still be read, and takes nothing new.

class UIElement;
class UIElement3D;
using ElementRef = std::shared_ptr<UIElement>;

// Every field has its default: name what differs, in this order.
struct UIElementOptions {
    // Place. A negative position counts from the parent's right or bottom edge.
    std::optional<int> globalid = {}; // the layer: the parent's, or the hub's
    Point pos = {};
    Given<UIElementSize> size = {}; // the parent's
    Given<Point> shift = {};        // in place of both: the same distance on either side
    bool viewport = false;          // 3D elements are shown in it
    bool window = false;            // lies with all in it over what was there, and where it was touched last

    // Look.
    Tint bgColor = {1, 1, 1, 0};
    Given<Tint> hoverColor = {}, pressedColor = {}, inactiveColor = {};
    std::optional<Gradient> bgGradient = {};
    int bgGradientMode = BODYPARTS::HEAD; // the body part whose texture it is laid out for
    ImagePath bgImage = {};
    Tint imageColor = UICOLORWHITE;
    Given<Tint> imageHoverColor = {}, imagePressedColor = {}, imageInactiveColor = {};
    bool imagePatterned = false, imageAtlas = false; // repeated in cells, or one cell of a sheet
    Rect atlas = {};                                 // the cell; the element's size where it gives none
    bool disableUnload = false;
    int shapeType = SQUARE;
    TopBottom rounded = {};
    TopBottom innerShadow = {};
    std::optional<TopBottomTint> shadowColor = {};
    Given<Tint> uiColor = {}, uiShadowColor = {}; // of texts: the parent's
    std::optional<double> shadowOffset = {};

    // Behaviour.
    bool interactive = false;
    bool scrollEnabled = false;                      // receives the wheel
    bool clickThrough = false, hoverThrough = false; // what lies below it is pressed or hovered too
    int hoverSound = -1, upSound = -1, downSound = -1;
    bool keyboard = false, permanentListener = false; // the latter receives keys without focus
    bool toggle = false;                              // Tab reaches it

    // Text fields.
    bool textfield = false;
    Shared<std::string> textfieldstr = nullptr; // what is typed: `*field->textfieldstr`
    bool textfieldsingleline = false, textfieldkeepfocusonhide = false;
    int maxLength = 0; // in characters; 0 is no limit
    bool isNumeric = false, allowNegative = false, allowDecimal = false;
    Callback<std::string(std::string_view input)> customRegex = {}; // gives the part of an input that may be typed
    int inputType = KEYBOARD_INPUT::ASCII, returnKeyType = KEYBOARD_RETURN::DEFAULT;
    bool autoCompletion = true;
};

struct UITextOptions {
    double x = 0, y = 0; // moves the text, not the width that it is wrapped to
    std::optional<int> font = {};
    int align = CENTERMID;
    double scale = 1, angle = 0;
    double shadow = 0; // the outline's thickness
    Given<Tint> col1 = {}, col2 = {};
    std::optional<double> intensity = {}; // of the two big fonts
    bool nosmooth = false;                // between whole pixels too
    bool textfield = false;
};
struct AdaptedTextOptions {
    double x = 0, y = 0;
    std::optional<int> font = {};
    int align = CENTERMID;
    double maxscale = 1, minscale = 0.2;
    std::optional<double> intensity = {};
    double shadow = 0;
    Given<Tint> col1 = {}, col2 = {};
    bool textfield = false;
    bool override = false; // the text in place of the element's own look
};

// The rows of a very long list, all of one length, are built when they come into view and killed when they leave it.
struct RowsOnDemand {
    size_t count = 0;
    double length = 0;                             // of each
    Callback<ElementRef(size_t place)> build = {}; // in the list holder, `place * length` from its start
};
// The rows of other lists exist from the start, all of one length and hidden; the scroll bar shows those in view.
// Whoever shares them may change them later, and calls listReload.
struct ScrollBarOptions {
    ElementRef listHolder = {}; // moves in the view, its parent
    Shared<std::vector<ElementRef>> listElements = {};
    ElementRef toReload = {};     // is drawn over the rows
    Shared<double> posShift = 0.; // where the bar stands; kept up to date
    double scrollSpeed = 1;       // rows for each step of the wheel
    int orientation = SCROLL_VERTICAL;
    RowsOnDemand onDemand = {}; // in place of `listElements`
};
struct ScrollList;

class UIElement final : public std::enable_shared_from_this<UIElement> {
public:
    inline static constexpr const char* ver = "5.71";
    inline static double animationDuration = 0.1, longPressDuration = 0.25; // seconds

    // As they were when this frame began. All animation is measured against `clock`; what moves by a step in each
    // frame moves by `frames` of them, as not every device draws sixty a second.
    inline static double clock = 0, frames = 1;
    inline static bool lightUIMode = false;
    inline static ::WorldState WorldState;

    static ElementRef make(UIElementOptions options, const ElementRef& parent = nullptr);
    ElementRef addChild(UIElementOptions options, bool copyShape = false); // copyShape: rounded like this one
    void kill(bool childOnly = false);
    void atEnd(Callback<void()> f); // runs when it is killed, as its killAction does; there may be several

    // What was hidden or deactivated with `lock` only comes back by force.
    bool show(bool force = false);
    void hide(bool lock = false);
    void reload(); // on top of its layer
    void setVisible(bool state, bool override = false);
    void activate(bool force = false);
    void deactivate(bool lock = false);
    void setActive(bool state, bool override = false);
    bool isDisplayed() const { return displayed; }
    bool isActive() const { return isactive; }

    // Runs at once, with `first`, and then in every frame in which the element is drawn, over its look or before it.
    // `overrideDefault` puts it in place of the look.
    void addCustomDisplay(Callback<void(bool first)> display, bool drawBefore = false);
    void addCustomDisplay(bool overrideDefault, Callback<void(bool first)> display, bool drawBefore = false);

    // Places. A move takes effect when the layer is next drawn, or with updatePos.
    void moveTo(std::optional<double> x, std::optional<double> y = {}, bool relative = false);
    void invalidatePosition();
    void updatePos();
    void updateChildPos();
    void derivePos(); // from where the parent was drawn
    Point getPos() const { return shift; }
    Point getLocalPos(std::optional<double> x = {}, std::optional<double> y = {}) const; // of the pointer by default

    // Look.
    void setRounded(TopBottom radius);
    std::optional<Tint> getButtonColor() const; // as it is now; nothing while pressed without a pressed colour
    Tint getImageColor() const;
    void updateImage(const ImagePath& image = {}, bool noreload = false); // no path: none; noreload: keeps the old one
    void updateImageGradient(const Color& from, const Color& to, int body = BODYPARTS::HEAD);

    // Texts. A fitted text stays, as large as it can be between its scales; uiText draws one once, in a custom display.
    void addAdaptedText(std::string_view text, const AdaptedTextOptions& options = {});
    void uiText(std::string_view text, const UITextOptions& options = {});
    bool uiTextFits(std::string_view text, const UITextOptions& options = {});

    // The pointer. A click is a release over the element that was pressed.
    void addMouseHandlers(Callback<bool(int button, double x, double y)> down,
                          Callback<void(int button, double x, double y)> up = {},
                          Callback<void(double x, double y)> hover = {},
                          Callback<void(int button, double x, double y)> rightUp = {},
                          Callback<void(int button, double x, double y)> upOutside = {});
    void addMouseDownHandler(Callback<bool(int button, double x, double y)> f) { btnDown = std::move(f); }
    void addMouseUpHandler(Callback<void(int button, double x, double y)> f) { btnUp = std::move(f); }
    void addMouseMoveHandler(Callback<void(double x, double y)> f) { btnHover = std::move(f); }
    void addMouseUpRightHandler(Callback<void(int button, double x, double y)> f) { btnRightUp = std::move(f); }
    void addMouseUpOutsideHandler(Callback<void(int button, double x, double y)> f) { btnUpOutside = std::move(f); }

    // Makes the element the scroll bar of a list.
    void makeScrollBar(ScrollBarOptions list);
    void makeHorizontalScrollBar(ScrollBarOptions list);
    void listReload(); // shows the rows that are in view now, after they or the bar's length have changed

    // Keys and text fields.
    void addKeyboardHandlers(Callback<void(int key)> down, Callback<void(int key)> up = {});
    void addInputCallback(Callback<void()> f) { textInputCustom = std::move(f); } // after every change of the text
    void addEnterAction(Callback<void(const std::string& text)> f) { enteraction = std::move(f); }
    void removeEnterAction() { enteraction = nullptr; }
    void addTabAction(Callback<void(const ElementRef& target, bool previous)> f) { tabaction = std::move(f); }
    void removeTabAction() { tabaction = nullptr; }
    void addTabSwitch(const ElementRef& next, std::vector<double> btnDownArg = {});
    void addTabSwitchPrev(const ElementRef& previous, std::vector<double> btnDownArg = {});
    void removeTabSwitch() { tabswitchaction = nullptr; }
    void removeTabSwitchPrev() { tabswitchprevaction = nullptr; }
    void addOnLoseTabFocus(Callback<void()> f) { onLoseFocus = std::move(f); }
    void removeOnLoseTabFocus() { onLoseFocus = nullptr; }
    void addOnReceiveTabFocus(Callback<void()> f) { onReceiveFocus = std::move(f); }
    void removeOnReceiveTabFocus() { onReceiveFocus = nullptr; }
    void clearTextfield();
    void enableMenuKeyboard();
    void disableMenuKeyboard();
    void textfieldUpdate(std::string_view input, int consumeSymbols = 0, int consumeSymbolsAfter = 0);
    bool textfieldKeyDown(int key); // whether the text changed
    void textfieldKeyUp(int key);

    // Layers and input, once a frame or event. The handlers return 1 when an element took it.
    static void drawVisuals(int globalid);
    static bool isDrawnBefore(const UIElement& a, const UIElement& b); // of the same layer
    static bool liesBelow(const UIElement& a, const UIElement& b);     // of any
    static int handleMouseDn(int button, double x, double y);
    static void handleMouseUp(int button, double x, double y);
    static void handleMouseHover(double x, double y);
    static int handleKeyDown(int key);
    static int handleKeyUp(int key);
    static int handleInput(std::string_view text);

    // What follows may be read at any time, and changed where nothing above does it.
    ElementRef parent;
    std::vector<ElementRef> child;                   // a killed one leaves a destroyed element in its place
    std::vector<std::shared_ptr<UIElement3D>> scene; // of a viewport
    int globalid = MV_MENU_HUB_GLOBALID;
    bool displayed = false, destroyed = false, viewport = false;
    UIElement* window = this; // what it belongs to: a window or a root
    Slot<void()> killAction, onShow;
    // What it stands for, where it may be built anew while it is pressed: a row's player, or what its button does. The
    // press goes on in what stands for the same.
    std::string about;

    Point pos, shift; // in the window, and within the parent
    UIElementSize size;

    Tint bgColor, animateColor;
    std::optional<Tint> hoverColor, pressedColor, inactiveColor;
    int bgImage = -1;
    bool bgImageDefault = false; // the fallback is shown
    bool disableUnload = false;
    int drawMode = 0;
    Rect atlas;
    Tint imageColor = UICOLORWHITE, imageAnimateColor;
    std::optional<Tint> imageHoverColor, imagePressedColor, imageInactiveColor;
    int shapeType = SQUARE, diskSlices = 0;
    double rounded = 0; // the larger radius
    TopBottom roundedInternal, innerShadow;
    TopBottomTint shadowColor = Color{};

    std::optional<Tint> uiColor, uiShadowColor;
    std::optional<double> shadowOffset;
    std::string str;                  // the text that was laid out last
    std::vector<std::string> dispstr; // its lines
    double textScale = 1;
    int textFont = 0;
    std::optional<int> shadowFontid;

    bool interactive = false, isactive = false, scrollEnabled = false, clickThrough = false, hoverThrough = false;
    int hoverState = BTN_NONE;
    bool pressedRight = false; // by the right button: it stays pressed until the left one is released
    double hoverClock = 0;
    int hoverSound = -1, upSound = -1, downSound = -1;
    Point pressedPos;
    Slot<bool(int button, double x, double y)> btnDown; // for a wheel step: whether it was the element's
    Slot<void(int button, double x, double y)> btnUp, btnRightUp, btnUpOutside;
    Slot<void(double x, double y)> btnHover;

    bool keyboard = false; // has the focus
    bool permanentListener = false, textfield = false, textfieldsingleline = false, textfieldkeepfocusonhide = false;
    bool toggle = false, autoCompletion = true;
    int inputType = KEYBOARD_INPUT::ASCII, returnKeyType = KEYBOARD_RETURN::DEFAULT;
    int menuKeyboardId = 0;
    Shared<std::string> textfieldstr = nullptr;
    int textfieldindex = 0; // the cursor, in characters
    bool isEdited = false;  // what is typed isn't what stood there at first
    int maxLength = 0;
    Slot<void(int key)> keyDown, keyUp, keyDownCustom, keyUpCustom;
    Slot<void(std::string_view text)> textInput;
    Slot<void()> textInputCustom, onLoseFocus, onReceiveFocus, tabswitchaction, tabswitchprevaction;
    Slot<void(const std::string& text)> enteraction;
    Slot<void(const ElementRef& target, bool previous)> tabaction;
    std::weak_ptr<UIElement> nextInput, prevInput;

    std::shared_ptr<ScrollList> list;   // of a scroll bar
    ElementRef holder;                  // of a scroll bar: its track
    std::weak_ptr<UIElement> scrollBar; // of what a scroll bar moves
    bool scrollableListTouchScrollActive = false;

private:
    struct Private {}; // so that only make() constructs
    template <class, int>
    friend class LiveList;
    friend UIElement3D;
    friend ScrollList;

    size_t place[4] = {size_t(-1), size_t(-1), size_t(-1), size_t(-1)}; // in the registry's lists
    size_t placeInParent = 0;
    bool noreload = false, noreloadInteractive = false; // locked
    bool customDisplayOnly = false;
    bool emptying = false, dying = false; // its children are being killed; it is itself
    Slot<void(bool first)> customDisplay, customDisplayBefore;
    std::vector<Callback<void()>> endings;
    // An element's place is derived again when it has moved since, or its parent has another one now.
    bool moved = true;
    long placed = 0, placedIn = 0, visited = 0, drawn = 0;
    long level = 0;        // of a window or root: the higher ones lie over the lower ones
    bool isWindow = false; // and rises when it is touched
    bool renewed = false;  // something was built in it since its list last looked
    struct DrawnLine {
        double length; // at scale 1
        std::string seen, cut = {};
    };
    std::vector<DrawnLine> drawnLines; // those of `dispstr`
    int measuredFont = -1;             // in this font

    bool isDrawn() const { return !viewport && !(parent && parent->viewport); }
    void becomeTextfield(UIElementOptions& options);
    void enter(bool takesKeys);
    void leaveParent();
    void close();
    void rise();
    void updateBelow();
    void refreshPos(long visit);

    void display();
    void animate();
    void drawLook() const;
    void drawInnerShadow() const;
    void drawBody() const;
    const Tint& currentColor() const;
    const Tint& currentImageColor() const;
    void layOut(std::string_view text, const UITextOptions& options);
    size_t firstLineInView(const std::vector<std::string>& lines, double height, bool textfield) const;
    void drawLine(const std::string& line, double x, double y, int font, const UITextOptions& options) const;

public:
    explicit UIElement(Private) {}
};
