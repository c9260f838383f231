#pragma once
#include "client/menu/defines.h"
#include "client/menu/lists.h"
#include "client/ui/toolkit.h"

// The parts that every screen is put together from. They work in the menu and over the game, on the layer of the
// element that they are built in, and go with it. Their callbacks may kill them, close their screen or open the next
// one.

// A place in an element. What is left out is up to the widget.
struct WidgetRect {
    double x = 0, y = 0;
    std::optional<double> w = {}, h = {};
};

// A text in a place of its own, and a heading in the big font.
namespace MVMenu {
ElementRef spawnLabel(const ElementRef& parent, const Rect& rect, std::string_view text,
                      const AdaptedTextOptions& options = {});
ElementRef spawnTitle(const ElementRef& parent, const Rect& rect, std::string_view text, double maxscale = 0.55,
                      int align = CENTERMID);
}

// Of several rows or buttons the one that was chosen last stands out. Copies share it.
class Marked {
    struct State {
        ElementRef element = {};
        Color before = {};
    };
    std::shared_ptr<State> state = std::make_shared<State>();

public:
    void mark(const ElementRef& element, const Color& color = MV_MENU_DEFAULT_DARKER_COLOR) const;
    const ElementRef& element() const { return state->element; }
};

// A dropdown fills its holder and takes its colours.
struct DropdownElement {
    std::string text = {};
    Callback<void()> action = {}; // when it becomes the choice
    bool hidden = false;          // isn't listed, but may be what is shown at first
    bool selected = false;        // the first choice
    bool locked = false;
    ElementRef element = {}; // its row, once it is listed
};
struct DropdownSettings {
    int fontid = FONTS::LMEDIUM;
    double scale = 1;
    std::optional<int> alignment = {}; // at the left in the box, centred in the list
    bool uppercase = true;
};
struct DropdownOptions {
    double elementHeight = 30;
    std::optional<double> maxHeight = {};
    std::optional<int> selectedItem = {}; // its place, from 0, hidden ones counted; -1: nothing is chosen yet
    DropdownSettings textSettings = {}, listTextSettings = {};
    bool keepFocus = false;         // clicks elsewhere leave the list open, and reach what they are meant for
    bool noOverlaying = false;      // opens below its box
    bool forceDisplayAbove = false; // opens above it
};
struct UIDropdown {
    ElementRef layer;                            // the open list; hidden while it is closed
    ElementRef selectedElement;                  // the closed box: deactivate it to disable the dropdown
    std::vector<DropdownElement> displayOptions; // what is listed
    virtual ~UIDropdown() = default;
    virtual void open() = 0;
    virtual void selectItem(int item) = 0; // from 0, of displayOptions; runs its action unless it is the choice already
    virtual void step(int by) = 0;         // to the next or the previous one; stays at the ends
    virtual int selectedId() const = 0;    // from 0, of displayOptions; 0 also for what isn't listed
    virtual void kill() = 0;               // the holder stays
};
using DropdownRef = std::shared_ptr<UIDropdown>;
namespace MVMenu {
DropdownRef spawnDropdown(const ElementRef& holder, std::vector<DropdownElement> elements,
                          const DropdownOptions& options = {});
}

struct SliderSettings {
    double minValue = 0, maxValue = 1;
    std::string minValueDisp = {}, maxValueDisp = {}; // the texts at its ends, if not the values
    int decimal = 0;                                  // places that the bubble shows
    bool isBoolean = false;                           // rests at either end
    bool darkerMode = false;
    std::string displayName = {};
    std::optional<double> textWidth = {}, sliderRadius = {}; // the room of each end's text; the knob's diameter
    bool showLabelOnHover = false, vertical = false;
    ElementRef boundParent = {}; // whose top the bubble doesn't cross
};
struct SliderCallbacks {
    Callback<void(double value)> sliderFunc = {};             // for each new value while it is dragged, unrounded
    Callback<void()> onMouseDown = {}, onMouseUp = {};        // a drag begins and ends
    Callback<std::string(double value)> sliderLabelFunc = {}; // the bubble's text
};
struct UISlider {
    ElementRef knob, label, background; // the label is the value's bubble, the background the groove
    SliderSettings settings;
    std::string labelText;         // what the bubble says until the value changes
    std::optional<double> lastVal; // that was dragged to or set
    virtual ~UISlider() = default;
    virtual void setValue(double value, bool updateLabel = false) = 0; // doesn't run sliderFunc
};
using SliderRef = std::shared_ptr<UISlider>;
struct UIToggle {
    ElementRef button;
    bool value = false;
    virtual ~UIToggle() = default;
    virtual void setValue(bool value) = 0; // doesn't run updateFunc
};
using ToggleRef = std::shared_ptr<UIToggle>;
namespace MVMenu {
// Without a value it starts at the minimum, without a size it fills its parent.
SliderRef spawnSlider2(const ElementRef& parent, const WidgetRect& rect, std::optional<double> value,
                       SliderSettings settings = {}, SliderCallbacks callbacks = {});
// A check box, a square by default. Tab reaches it.
ToggleRef spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool value,
                       Callback<void(bool value)> updateFunc);
}

struct TextFieldInputSettings {
    int fontId = FONTS::LMEDIUM, textAlign = LEFTMID;
    double textScale = 1;
    std::optional<Tint> textColor = {}; // that of the texts around it
    bool isNumeric = false, allowDecimal = false, allowNegative = true, allowMultiline = false;
    Callback<std::string(std::string_view input)> customRegex = {}; // gives the part of an input that may be typed
    int maxLength = 0;                                              // in characters; 0 is no limit
    bool darkerMode = false, noCursor = false, keepFocusOnHide = false;
    bool showDefaultDuringInput = false; // for fields that a key press fills
    int inputType = KEYBOARD_INPUT::ASCII, returnKeyType = KEYBOARD_RETURN::DEFAULT;
    bool autoCompletion = true;
};
struct SearchBar {
    ElementRef field, holder;
};
namespace MVMenu {
// Gives the field itself, for addInputCallback, addEnterAction and addTabSwitch; `*field->textfieldstr` is its text.
// `field->btnDown(1, 0, 0)` puts the cursor into it.
ElementRef spawnTextField2(const ElementRef& parent, const WidgetRect& rect = {}, Shared<std::string> text = {},
                           std::string_view hint = {}, const TextFieldInputSettings& settings = {});
// For the bottom of a screen, over the current section. Nothing without one.
std::optional<SearchBar> spawnSearchBar(const std::string& text, const std::string& hint);
// Something else in its place, with the given look and behaviour.
ElementRef spawnBottomPanel(UIElementOptions look, double height = 0.8); // in heights of the buttons
inline ElementRef BottomPanel;                                           // the last of both
}

// Buttons.
struct ButtonImages {
    ImagePath normal;
    std::optional<ImagePath> hover = {}, pressed = {}; // the normal one
};
namespace MVMenu {
ElementRef spawnButton(const ElementRef& parent, const Rect& rect, std::string_view text, Callback<void()> action,
                       const ButtonColors& colors = MV_MENU_BUTTON);
// For another picture in each state. One picture in several colours is an element's own look.
ElementRef createImageButtons(const ElementRef& parent, const Rect& rect, const ButtonImages& images,
                              const ButtonColors& colors = MV_MENU_BUTTON_CLEAR, double round = 0);
ElementRef spawnCloseButton(const ElementRef& parent, const Rect& rect, Callback<void(int, double, double)> close);
}

// Windows. They stand on an overlay, which is dark and takes every click; killing it closes them.
struct WindowOverlayOptions {
    bool withMouseHandler = false;    // a click beside the window closes it
    std::optional<int> globalid = {}; // the open menu's, or else the hub's
    Callback<void()> killAction = {}; // when it is closed, whoever does it; the element's own one is taken
};
struct ConfirmationOptions {
    Callback<void()> cancelAction = {}, thirdAction = {};
    std::string thirdButtonText = {};
    std::optional<int> globalid = {};
};
struct ConfirmationInputOptions {
    Callback<void(const std::string& text)> cancelAction = {};
    std::string subtitle = {};
    std::optional<int> globalid = {};
};
struct MenuWindow {
    ElementRef overlay, window, view; // build into the view, under the title
    // For a window whose list has a bar that takes the title.
    void addTitle(const ElementRef& bar, std::string_view title) const;
};
struct WindowRect {
    std::optional<double> x, y, w, h;
};
struct MoveableWindow {
    ElementRef window, view, grip; // build into the view
};
namespace MVMenu {
ElementRef spawnWindowOverlay(WindowOverlayOptions options = {});

// Questions. Both give the overlay; their buttons close it before they run an action.
ElementRef showConfirmationWindow(std::string_view message, Callback<void()> confirmAction,
                                  const ConfirmationOptions& options = {});
ElementRef showConfirmationWindowInput(std::string_view title, std::string_view hint,
                                       Callback<void(const std::string& text)> confirmAction,
                                       const ConfirmationInputOptions& options = {});

// A window in the middle. Its button, killing its overlay and, unless told otherwise, a click beside it close it.
MenuWindow spawnWindow(const UIElementSize& size, std::string_view title = {}, bool closesOnClickBeside = true);

// A tool's window over the game, which the player moves about. Whoever keeps its place opens it there again.
MoveableWindow spawnMoveableWindow(Shared<WindowRect> place = {}, int globalid = MV_MENU_HUB_GLOBALID);
}

// The message at the window's bottom. It fades after its end, by the toolkit's clock; callers may move that.
struct MVMenuStatusMessage {
    ElementRef view, messageView;
    double startTime = 0, endTime = 0;
};
struct UILoadingMark {
    ElementRef view, textView; // the latter with a message
    void kill() const { view->kill(); }
    operator const ElementRef&() const { return view; }
};
// Data that a screen can't be shown without.
struct AwaitedData {
    std::string message = {};
    Callback<bool()> isThere = {};  // is asked in each frame
    Callback<void()> show = {};     // then; the wait's element has gone by then
    Callback<void()> askAgain = {}; // offered to the player when it takes long
};
enum PopupSide { POPUP_OVER, POPUP_ABOVE, POPUP_BELOW, POPUP_LEFT, POPUP_RIGHT };
struct PopupOptions {
    int side = POPUP_OVER;            // where it stands; it always stays in the window
    bool forceManualPosCheck = false; // for elements that take no clicks
    std::optional<double> maxHeight = {};
};
struct MenuTextImageOptions {
    bool useUiColor = false, textLeft = false; // otherwise the picture is white, and at the right
    double maxTextScale = 1;
    std::optional<Tint> imageColor = {};
};
namespace MVMenu {
void showStatusMessage(std::string_view message, double time = 5);
inline std::shared_ptr<MVMenuStatusMessage> StatusMessage; // the last one

// Something is on its way: in the middle of an element, and in a line of text.
UILoadingMark displayLoadingMark(const ElementRef& view, std::string_view message = {}, double size = 20);
void displayLoadingMarkSmall(const ElementRef& view, std::string_view message, int fontid = FONTS::MEDIUM,
                             double loadScale = 26, double fontScale = 1);

// A loading mark that fills an element until its data are there. When they don't come, it says so and offers to try
// again.
ElementRef awaitData(const ElementRef& view, AwaitedData data);

// Explains an element when the pointer rests on it, the second one with a question mark in it. On phones a tap shows
// the text, unless the element has a click of its own, and nothing is returned.
ElementRef displayPopup(const ElementRef& element, std::string_view message, const PopupOptions& options = {});
ElementRef displayHelpPopup(const ElementRef& element, std::string_view message, const PopupOptions& options = {});
// A round element for it. Its popup is given.
ElementRef spawnHelpMark(const ElementRef& parent, const Rect& square, std::string_view message,
                         const PopupOptions& options = {.side = POPUP_RIGHT},
                         const ButtonColors& colors = MV_MENU_BUTTON);
inline std::vector<std::weak_ptr<UIElement>> Popups; // that live
inline Callback<void()> RaiseDropdown;               // the open one, over the bars of the list around it

void showLoginError(const ElementRef& view, std::string_view action); // in place of what needs an account
void showTextWithImage(const ElementRef& view, std::string_view text, int fontid, double imgScale,
                       const ImagePath& image, const MenuTextImageOptions& options = {});
void showTextExternal(const ElementRef& view, std::string_view text, bool useUiColor = false);
UIElementSize getTextSize(const UIElement& label); // of a fitted text, as it is drawn

// Corners in the colour of what lies behind, so that a picture looks rounded: from the top left to the bottom right,
// those left out like the first.
void addOuterRounding(const ElementRef& element, const Tint& color = MV_MENU_DEFAULT_BG_COLOR,
                      std::vector<double> rounding = {5});
// What a screen stands on: fills a section, but for a little room at its sides.
ElementRef spawnPanel(const ElementRef& section);
// Along the bottom of a panel, in its colour. Neighbours take odd and even numbers.
ElementRef addBottomBloodSmudge(const ElementRef& panel, int num = 1, double scale = 64);
}

// Tiles: a picture with a heading and a description.
struct MenuSectionButton {
    std::string title = {}, subtitle = {};
    ImagePath image = {};  // with a fallback it may still be on its way
    double ratio = 1;      // height over width
    ImagePath image2 = {}; // where the first one leaves no room for the text
    double ratio2 = 0;
    double size = 1;                  // in a section: a part of its width
    std::optional<double> vsize = {}; // and of its height
    Callback<void()> action = {};
    bool quit = false;   // closes the menu first
    bool locked = false; // only with a message
    std::string lockedMessage = {};
    bool disableUnload = false;
};
struct TileOptions {
    std::optional<int> smudge = {};
    std::string lockedMessage = {}; // in place of the tile's own
};
struct HomeButton {
    ElementRef button, image, imageBoundary; // the text's band, the picture, what is seen of it
    Tint color;                              // of the tile in each state, for what is put on it
};
namespace MVMenu {
// A tile in the menu's colours, and what any interactive element shows as one.
ElementRef spawnTile(const ElementRef& parent, const Rect& rect);
HomeButton showHomeButton(const ElementRef& tile, const MenuSectionButton& data, const TileOptions& options = {});
// Whether a picture was asked for and the server hasn't answered yet. The news knows.
inline Callback<bool(std::string_view file)> isPictureAwaited;
UIElementSize getImageDimensions(double width, double height, double ratio); // as large as fits, with a margin of 10
// Fills the current section, column by column.
void showSection(const std::vector<MenuSectionButton>& tiles, std::optional<double> shift = {},
                 std::string_view lockedMessage = {});
}
