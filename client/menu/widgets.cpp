// Stands in for the widgets that are being built.
#include "client/menu/widgets.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace MVMenu {
[[gnu::weak]] ScrollableList prepareScrollableList(const ElementRef& viewElement,
                                                   const ScrollableListOptions& options) {
    return {};
}
[[gnu::weak]] ElementRef scrollRows(const ScrollableList& list, std::vector<ElementRef> rows,
                                    ScrollBarOptions options) {
    return {};
}
[[gnu::weak]] ElementRef spawnScrollBar(const ElementRef& holderElement, size_t numElements, double elementSize,
                                        int orientation, const Tint& trackColor) {
    return {};
}
[[gnu::weak]] std::vector<int> generatePaginationData(int totalPages, int maxPages, int currentPage) { return {}; }
[[gnu::weak]] DropdownRef spawnDropdown(const ElementRef& holderElement, std::vector<DropdownElement> listElements,
                                        const DropdownOptions& options) {
    return {};
}
[[gnu::weak]] SliderRef spawnSlider2(const ElementRef& parent, const WidgetRect& rect, std::optional<double> value,
                                     SliderSettings settings, SliderCallbacks callbacks) {
    return {};
}
[[gnu::weak]] ToggleRef spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool toggleValue,
                                     Callback<void(bool value)> updateFunc) {
    return {};
}
[[gnu::weak]] ElementRef spawnTextField2(const ElementRef& viewElement, const WidgetRect& rect,
                                         Shared<std::string> textFieldString, std::string_view defaultString,
                                         const TextFieldInputSettings& inputSettings) {
    return {};
}
[[gnu::weak]] std::optional<SearchBar> spawnSearchBar(const std::string& searchString, const std::string& hint) {
    return {};
}
[[gnu::weak]] ElementRef spawnButton(const ElementRef& parent, const Rect& rect, std::string_view text,
                                     Callback<void()> action, const ButtonColors& colors) {
    return {};
}
[[gnu::weak]] ElementRef spawnCloseButton(const ElementRef& viewElement, const Rect& rect,
                                          Callback<void(int, double, double)> close) {
    return {};
}
[[gnu::weak]] ElementRef spawnWindowOverlay(WindowOverlayOptions options) { return {}; }
[[gnu::weak]] ElementRef showConfirmationWindow(std::string_view message, Callback<void()> confirmAction,
                                                const ConfirmationOptions& options) {
    return {};
}
[[gnu::weak]] ElementRef showConfirmationWindowInput(std::string_view title, std::string_view inputInfo,
                                                     Callback<void(const std::string& text)> confirmAction,
                                                     const ConfirmationInputOptions& options) {
    return {};
}
[[gnu::weak]] MoveableWindow spawnMoveableWindow(Shared<WindowRect> place, int globalid) { return {}; }
[[gnu::weak]] void showStatusMessage(std::string_view message, double time) {}
[[gnu::weak]] std::string getTime(double seconds, int cut) { return {}; }
[[gnu::weak]] UILoadingMark displayLoadingMark(const ElementRef& element, std::string_view message, double size) {
    return {};
}
[[gnu::weak]] void displayLoadingMarkSmall(const ElementRef& viewElement, std::string_view message, int fontid,
                                           double loadScale, double fontScale) {}
[[gnu::weak]] ElementRef displayPopup(const ElementRef& element, std::string_view message,
                                      const PopupOptions& options) {
    return {};
}
[[gnu::weak]] ElementRef displayHelpPopup(const ElementRef& element, std::string_view message,
                                          const PopupOptions& options) {
    return {};
}
[[gnu::weak]] void showLoginError(const ElementRef& viewElement, std::string_view action) {}
[[gnu::weak]] void showTextWithImage(const ElementRef& viewElement, std::string_view text, int fontid, double imgScale,
                                     const ImagePath& image, const MenuTextImageOptions& options) {}
[[gnu::weak]] void showTextExternal(const ElementRef& viewElement, std::string_view text, bool useUiColor) {}
[[gnu::weak]] void addOuterRounding(const ElementRef& e, const Tint& color, std::vector<double> rounding) {}
[[gnu::weak]] ElementRef addBottomBloodSmudge(const ElementRef& parentElement, int num, double scale) { return {}; }
[[gnu::weak]] HomeButton showHomeButton(const ElementRef& viewElement, const MenuSectionButton& buttonData,
                                        const TileOptions& options) {
    return {};
}
[[gnu::weak]] UIElementSize getImageDimensions(double width, double height, double ratio) { return {}; }
[[gnu::weak]] void showSection(const std::vector<MenuSectionButton>& buttonsData, std::optional<double> shift,
                               std::string_view lockedMessage) {}
}
