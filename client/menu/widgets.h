#pragma once
#include "client/ui/toolkit.h"
#include <functional>
#include <limits>

// The parts that every screen is put together from. They work in the menu and, where a layer can be named, in game.

// ---- Lists

struct ScrollableList {
    ElementRef toReload, firstBar, secondBar, listingView, listingHolder, scrollBackground;
};
struct ScrollableListOptions {
    double firstBarSize = 50;
    std::optional<double> secondBarSize = {}; // the first one's
    double scrollSize = 20;
    std::optional<Tint> accentColor = {};
    int orientation = SCROLL_VERTICAL;
};

// ---- Dropdowns

struct DropdownElement {
    std::string text = {};
    Callback<void()> action = {}; // when it becomes the choice
    bool hidden = false;          // isn't listed, but may be what is shown at first
    bool selected = false;
    bool locked = false;
};
struct DropdownSettings {
    std::optional<int> fontid = {};
    double scale = 1;
    std::optional<int> alignment = {};
    bool uppercase = true;
};
struct DropdownOptions {
    double elementHeight = 30;
    std::optional<double> maxHeight = {};
    std::optional<int> selectedItem = {}; // its place, from 0, hidden ones counted
    DropdownSettings textSettings = {}, listTextSettings = {};
    bool keepFocus = false;         // clicks elsewhere leave the list open
    bool noOverlaying = false;      // opens below its box
    bool forceDisplayAbove = false; // opens above it
};
struct UIDropdown : std::enable_shared_from_this<UIDropdown> {
    ElementRef layer;           // the open list; hidden while it is closed
    ElementRef selectedElement; // the closed box
    std::vector<DropdownElement> displayOptions;
    virtual ~UIDropdown() = default;
    virtual void selectItem(int item) = 0; // from 0, of displayOptions
    virtual int selectedId() const = 0;    // from 1; 1 for a choice that isn't listed
    virtual void open() = 0;
};
using DropdownRef = std::shared_ptr<UIDropdown>;

// ---- Sliders and toggles

struct SliderSettings {
    double minValue = 0, maxValue = 1;
    std::string minValueDisp = {}, maxValueDisp = {}; // the range's ends
    int decimal = 0;
    bool isBoolean = false, darkerMode = false;
    std::string displayName = {};
    std::optional<double> textWidth = {}, sliderRadius = {};
    bool showLabelOnHover = false, vertical = false;
    ElementRef boundParent = {}; // what the value's bubble must not rise above
};
struct UISlider {
    ElementRef knob, label, background;
    SliderSettings settings;
    std::optional<double> lastVal;
    std::function<void(double value, bool updateLabel)> setValue;
};
struct SliderCallbacks {
    Callback<void(double value, double offset, const std::shared_ptr<UISlider>& slider)> sliderFunc = {};
    Callback<void()> onMouseDown = {}, onMouseUp = {};
    Callback<std::string(double value)> sliderLabelFunc = {};
};
using SliderRef = std::shared_ptr<UISlider>;

struct UIToggle {
    ElementRef button;
    std::function<void(bool value)> setValue;
};

// ---- Text fields

struct TextFieldInputSettings {
    std::optional<int> fontId = {}, textAlign = {};
    double textScale = 1;
    std::optional<Tint> textColor = {};
    bool isNumeric = false, allowDecimal = false, allowNegative = true, allowMultiline = false;
    Callback<std::string(std::string_view input)> customRegex = {};
    int maxLength = 0; // in characters; 0 is no limit
    bool darkerMode = false, noCursor = false, keepFocusOnHide = false, showDefaultDuringInput = false;
    int inputType = KEYBOARD_INPUT::ASCII, returnKeyType = KEYBOARD_RETURN::DEFAULT;
    bool autoCompletion = true;
};

// A place in an element. What is left out is its own size.
struct WidgetRect {
    double x = 0, y = 0;
    std::optional<double> w = {}, h = {};
};

// ---- Tiles

struct MenuSectionButton {
    std::string title = {}, subtitle = {};
    ImagePath image = {};  // with a fallback it may still be on its way
    double ratio = 1;      // height over width
    ImagePath image2 = {}; // where the first one leaves no room for the text
    double ratio2 = 1;
    double size = 1;                  // in a grid: a part of its width
    std::optional<double> vsize = {}; // and of its height
    Callback<void()> action = {};
    bool quit = false; // closes the menu first
    bool locked = false;
    std::string lockedMessage = {};
    bool disableUnload = false;
};

// ---- Messages

struct MVMenuStatusMessage {
    ElementRef view, messageView;
    double startTime = 0, endTime = 0; // by the toolkit's clock; it fades after the end
};
struct UILoadingMark {
    ElementRef view, textView;
    void kill() const { view->kill(); }
};

namespace MVMenu {
ScrollableList prepareScrollableList(const ElementRef& viewElement, const ScrollableListOptions& options = {});
// The thumb for rows that stand in the list's holder; hide them, then call makeScrollBar on it.
ElementRef spawnScrollBar(const ElementRef& holderElement, size_t numElements, double elementSize,
                          int orientation = SCROLL_VERTICAL);
std::vector<int> generatePaginationData(int totalPages, int maxPages, int currentPage);

DropdownRef spawnDropdown(const ElementRef& holderElement, std::vector<DropdownElement> listElements,
                          const DropdownOptions& options = {});
SliderRef spawnSlider2(const ElementRef& parent, const WidgetRect& rect, std::optional<double> value,
                       SliderSettings settings, SliderCallbacks callbacks);
std::shared_ptr<UIToggle> spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool toggleValue,
                                       Callback<void(bool value)> updateFunc);
// Gives the field itself: `*field->textfieldstr` is its text.
ElementRef spawnTextField2(const ElementRef& viewElement, const WidgetRect& rect = {},
                           Shared<std::string> textFieldString = {}, const std::string& defaultString = {},
                           const TextFieldInputSettings& inputSettings = {});

// Over the whole window, dark, taking every click; killing it closes what stands on it.
ElementRef spawnWindowOverlay(bool withMouseHandler = false, std::optional<int> globalid = {});
struct ConfirmationOptions {
    Callback<void()> cancelAction = {}, thirdAction = {};
    std::string thirdButtonText = {};
    std::optional<int> globalid = {};
};
ElementRef showConfirmationWindow(const std::string& message, Callback<void()> confirmAction,
                                  ConfirmationOptions options = {});
struct ConfirmationInputOptions {
    Callback<void(const std::string& text)> cancelAction = {};
    std::string subtitle = {};
    std::optional<int> globalid = {};
};
ElementRef showConfirmationWindowInput(const std::string& title, const std::string& inputInfo,
                                       Callback<void(const std::string& text)> confirmAction,
                                       ConfirmationInputOptions options = {});

inline std::shared_ptr<MVMenuStatusMessage> StatusMessage; // the last one
void showStatusMessage(const std::string& message, double time = 5);
std::string getTime(double seconds, int cut = 0); // "2 days 3 hours"; cut keeps the first groups

UILoadingMark displayLoadingMark(const ElementRef& element, const std::string& message = {}, double size = 20);
void displayLoadingMarkSmall(const ElementRef& viewElement, const std::string& message, std::optional<int> fontid = {},
                             double loadScale = 26, double fontScale = 1);

// Explains an element when the pointer rests on it, or on phones when it is tapped. Nothing on phones.
struct PopupOptions {
    bool forceManualPosCheck = false; // for elements that take no clicks
    std::optional<double> maxHeight = {};
};
inline std::vector<std::weak_ptr<UIElement>> Popups; // that live
ElementRef displayPopup(const ElementRef& element, const std::string& message, const PopupOptions& options = {});
ElementRef displayHelpPopup(const ElementRef& element, const std::string& message, const PopupOptions& options = {});
void showLoginError(const ElementRef& viewElement, const std::string& action); // in place of what needs an account

struct MenuTextImageOptions {
    bool useUiColor = false, textLeft = false;
    double maxTextScale = 1;
    std::optional<Tint> imageColor = {};
};
void showTextWithImage(const ElementRef& viewElement, const std::string& text, int fontid, double imgScale,
                       const ImagePath& image, const MenuTextImageOptions& options = {});
void showTextExternal(const ElementRef& viewElement, const std::string& text, bool useUiColor = false);

// An inline record keeps where the player left the window.
struct WindowRect {
    std::optional<double> x, y, w, h;
};
struct MoveableWindow {
    ElementRef window, view, grip;
};
MoveableWindow spawnMoveableWindow(const std::shared_ptr<WindowRect>& rect, int globalid = MV_MENU_HUB_GLOBALID);
struct SearchBar {
    ElementRef field, holder;
};
std::optional<SearchBar> spawnSearchBar(const std::string& searchString, const std::string& hint);
ElementRef spawnCloseButton(const ElementRef& viewElement, const Rect& rect, Callback<void(int, double, double)> close);

// Decoration.
void addOuterRounding(const ElementRef& e, std::optional<Tint> color = {}, std::vector<double> rounding = {5});
ElementRef addBottomBloodSmudge(const ElementRef& parentElement, int num = 1, double scale = 64);

// Tiles: one, and a section full of them.
struct TileOptions {
    std::optional<int> smudge = {};
    std::vector<ElementRef> extraElements = {}; // take the tile's colour while it is pressed
    std::string lockedMessage = {};
};
struct HomeButton {
    ElementRef button, image, imageBoundary; // the text's band, the picture, what is seen of it
};
HomeButton showHomeButton(const ElementRef& viewElement, const MenuSectionButton& buttonData,
                          const TileOptions& options = {});
UIElementSize getImageDimensions(double width, double height, double ratio);
void showSection(const std::vector<MenuSectionButton>& buttonsData, std::optional<double> shift = {},
                 const std::string& lockedMessage = {});

// A player's head, turning or not, in a square element.
struct MVHeadAvatarViewport {
    ElementRef view;
    Element3DRef objectViewport, rootHolder;
    std::vector<Element3DRef> avatarObjects; // head, neck, and their models
};
}
