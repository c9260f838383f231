// Stands in for what isn't built yet; a real definition replaces it. Goes away when nothing is left.
#include "client/home/home.h"
#include "client/menu/defines.h"
#include "client/menu/downloader.h"
#include "client/menu/flags.h"
#include "client/menu/menu.h"
#include "client/menu/player.h"
#include "client/menu/request.h"
#include "client/menu/texts.h"
#include "client/menu/widgets.h"
#include "engine/chat.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace MVMenu {
[[gnu::weak]] void loadHome() {}
[[gnu::weak]] void RefreshData() {}
[[gnu::weak]] void refreshIfOutdated() {}
[[gnu::weak]] MVHeadAvatarViewport showPlayerHeadAvatar(const ElementRef& viewElement, PlayerInfo player,
                                                        bool extraSize) {
    return {};
}
[[gnu::weak]] void showHome() {}
[[gnu::weak]] void showPlaySection() {}
[[gnu::weak]] void showPracticeSection() {}
[[gnu::weak]] void showToolsSection() {}
[[gnu::weak]] void showHotkeys() {}
[[gnu::weak]] void showStoreMain() {}
[[gnu::weak]] void showClans(const std::string& clantag) {}
[[gnu::weak]] void showMarket() {}
[[gnu::weak]] void showReplays() {}
[[gnu::weak]] void showNotifications() {}
[[gnu::weak]] void showScripts() {}
[[gnu::weak]] void showSettings() {}
[[gnu::weak]] void showFriendsList() {}
[[gnu::weak]] void showBounties() {}
[[gnu::weak]] void showRanking() {}
[[gnu::weak]] void showBattlepass() {}
}
namespace Downloader {
[[gnu::weak]] void load() {}
[[gnu::weak]] size_t queue(Callback<void()> download) { return {}; }
[[gnu::weak]] std::string SafeCall(Callback<void()> f) { return {}; }
}
namespace FlagManager {
[[gnu::weak]] AtlasData GetFlagInfoByCode(std::string_view code) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] void load() {}
[[gnu::weak]] bool Init(int version) { return {}; }
[[gnu::weak]] void Quit() {}
[[gnu::weak]] void showMain(bool noload) {}
[[gnu::weak]] void CreateCurrentSectionView() {}
[[gnu::weak]] void clearNavSection() {}
[[gnu::weak]] void openMenu(int screenId) {}
[[gnu::weak]] void leaveSideScreen() {}
[[gnu::weak]] void showGameLogo() {}
[[gnu::weak]] void toggleHidden() {}
[[gnu::weak]] void showNavigationBar() {}
[[gnu::weak]] void showNavigationBar(std::vector<MenuNavButton> buttonsData, const NavigationOptions& options) {}
[[gnu::weak]] void reloadNavigationIfNeeded() {}
}
namespace Request {
[[gnu::weak]] PromiseRef queue(Callback<void()> netcall, std::string name, RequestCallback success,
                               RequestCallback error, PromiseRef promise) {
    return {};
}
[[gnu::weak]] PromiseRef make(std::string name, RequestCallback success, RequestCallback error, PromiseRef promise) {
    return {};
}
[[gnu::weak]] void finalize(const std::string& name) {}
[[gnu::weak]] bool cancelCurrentRequest() { return {}; }
}
namespace DialogAnswer {
[[gnu::weak]] PromiseRef request(int action, std::string message, std::string data, std::string name,
                                 RequestCallback success, RequestCallback error, Callback<void()> cancelled) {
    return {};
}
[[gnu::weak]] void ask(int action, const std::string& message, const std::string& data,
                       Callback<void(bool confirmed)> answered) {}
}
namespace MVMenu {
[[gnu::weak]] bool GetTranslation(std::string_view language) { return {}; }
[[gnu::weak]] const std::string& textLanguage() {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
}
[[gnu::weak]] const std::string& tr(std::string_view key) {
    static std::remove_cvref_t<const std::string&> none;
    return none;
}
[[gnu::weak]] bool hasText(std::string_view key) { return {}; }
namespace MVMenu {
[[gnu::weak]] ScrollableList prepareScrollableList(const ElementRef& viewElement,
                                                   const ScrollableListOptions& options) {
    return {};
}
[[gnu::weak]] ElementRef spawnScrollBar(const ElementRef& holderElement, size_t numElements, double elementSize,
                                        int orientation) {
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
[[gnu::weak]] std::shared_ptr<UIToggle> spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool toggleValue,
                                                     Callback<void(bool value)> updateFunc) {
    return {};
}
[[gnu::weak]] ElementRef spawnTextField2(const ElementRef& viewElement, const WidgetRect& rect,
                                         Shared<std::string> textFieldString, const std::string& defaultString,
                                         const TextFieldInputSettings& inputSettings) {
    return {};
}
[[gnu::weak]] ElementRef spawnWindowOverlay(bool withMouseHandler, std::optional<int> globalid) { return {}; }
[[gnu::weak]] ElementRef showConfirmationWindow(const std::string& message, Callback<void()> confirmAction,
                                                ConfirmationOptions options) {
    return {};
}
[[gnu::weak]] ElementRef showConfirmationWindowInput(const std::string& title, const std::string& inputInfo,
                                                     Callback<void(const std::string& text)> confirmAction,
                                                     ConfirmationInputOptions options) {
    return {};
}
[[gnu::weak]] void showStatusMessage(const std::string& message, double time) {}
[[gnu::weak]] std::string getTime(double seconds, int cut) { return {}; }
[[gnu::weak]] UILoadingMark displayLoadingMark(const ElementRef& element, const std::string& message, double size) {
    return {};
}
[[gnu::weak]] void displayLoadingMarkSmall(const ElementRef& viewElement, const std::string& message,
                                           std::optional<int> fontid, double loadScale, double fontScale) {}
[[gnu::weak]] ElementRef displayPopup(const ElementRef& element, const std::string& message,
                                      const PopupOptions& options) {
    return {};
}
[[gnu::weak]] ElementRef displayHelpPopup(const ElementRef& element, const std::string& message,
                                          const PopupOptions& options) {
    return {};
}
[[gnu::weak]] void showLoginError(const ElementRef& viewElement, const std::string& action) {}
[[gnu::weak]] void showTextWithImage(const ElementRef& viewElement, const std::string& text, int fontid,
                                     double imgScale, const ImagePath& image, const MenuTextImageOptions& options) {}
[[gnu::weak]] void showTextExternal(const ElementRef& viewElement, const std::string& text, bool useUiColor) {}
[[gnu::weak]] MoveableWindow spawnMoveableWindow(const std::shared_ptr<WindowRect>& rect, int globalid) { return {}; }
[[gnu::weak]] std::optional<SearchBar> spawnSearchBar(const std::string& searchString, const std::string& hint) {
    return {};
}
[[gnu::weak]] ElementRef spawnCloseButton(const ElementRef& viewElement, const Rect& rect,
                                          Callback<void(int, double, double)> close) {
    return {};
}
[[gnu::weak]] void addOuterRounding(const ElementRef& e, std::optional<Tint> color, std::vector<double> rounding) {}
[[gnu::weak]] ElementRef addBottomBloodSmudge(const ElementRef& parentElement, int num, double scale) { return {}; }
[[gnu::weak]] HomeButton showHomeButton(const ElementRef& viewElement, const MenuSectionButton& buttonData,
                                        const TileOptions& options) {
    return {};
}
[[gnu::weak]] UIElementSize getImageDimensions(double width, double height, double ratio) { return {}; }
[[gnu::weak]] void showSection(const std::vector<MenuSectionButton>& buttonsData, std::optional<double> shift,
                               const std::string& lockedMessage) {}
}
[[gnu::weak]] void set_discord_rpc(std::string_view, std::string_view) {}
#define WEAK [[gnu::weak]]
WEAK PlayerInfo PlayerInfo::Get(int) { return {}; }
WEAK PlayerInfo PlayerInfo::Get(std::string_view, int) { return {}; }
WEAK const PlayerInfoData& PlayerInfo::getUserData() { return data; }
WEAK const PlayerInfoClan& PlayerInfo::getClan() { return clan; }
WEAK const PlayerInfoRanking& PlayerInfo::getRanking() { return ranking; }
WEAK const PlayerInfoCustoms& PlayerInfo::getItems(int) { return items; }
WEAK PlayerInfoBelt PlayerInfo::getBeltFromQi(double) { return {}; }
WEAK void PlayerInfo::getRankTier(PlayerInfoRanking&) {}
WEAK LoginRewards PlayerInfo::getLoginRewards() { return {}; }
WEAK std::shared_ptr<ServerUserinfo> PlayerInfo::getServerUserinfo(std::optional<std::string>) {
    return std::make_shared<ServerUserinfo>();
}
