// Stands in for what isn't built yet; a real definition replaces it. Goes away when nothing is left.
#include "client/home/build.h"
#include "client/home/home.h"
#include "client/home/news.h"
#include "client/menu/customsfile.h"
#include "client/menu/defines.h"
#include "client/menu/downloader.h"
#include "client/menu/flags.h"
#include "client/menu/menu.h"
#include "client/menu/player.h"
#include "client/menu/request.h"
#include "client/menu/texts.h"
#include "client/menu/webpage.h"
#include "client/menu/widgets.h"
#include "engine/chat.h"

#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace MVMenu {
[[gnu::weak]] void buildUserBar() {}
[[gnu::weak]] void buildBottomBar(bool leftOnly) {}
}
namespace MVMenu {
[[gnu::weak]] void loadHome() {}
[[gnu::weak]] void RefreshData() {}
[[gnu::weak]] void refreshIfOutdated() {}
[[gnu::weak]] MVHeadAvatarViewport showPlayerHeadAvatar(const ElementRef& viewElement, PlayerInfo player, bool extraSize) { return {}; }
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
namespace News {
[[gnu::weak]] void load() {}
[[gnu::weak]] bool getNews(bool reload) { return {}; }
[[gnu::weak]] std::map<int, NewsEventItemData> getEvents() { return {}; }
[[gnu::weak]] std::vector<NewsItemRef> getDefaultNews() { return {}; }
[[gnu::weak]] void UpdateConfig() {}
[[gnu::weak]] void markRead(NewsItemData& item) {}
}
[[gnu::weak]] std::vector<std::string> customsLines(std::string_view player) { return {}; }
[[gnu::weak]] std::vector<std::string_view> valuesOf(std::string_view text) { return {}; }
[[gnu::weak]] int wholeNumber(std::string_view text, int most, int otherwise) { return {}; }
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
[[gnu::weak]] bool openSection(int section) { return {}; }
[[gnu::weak]] bool openSideScreen(int screen) { return {}; }
[[gnu::weak]] void toggleSideScreen(int screen) {}
[[gnu::weak]] void leaveSideScreen() {}
[[gnu::weak]] void showGameLogo() {}
[[gnu::weak]] void toggleHidden() {}
[[gnu::weak]] void showNavigationBar() {}
[[gnu::weak]] void showNavigationBar(std::vector<MenuNavButton> buttonsData, const NavigationOptions& options) {}
[[gnu::weak]] void reloadNavigationIfNeeded() {}
}
namespace Request {
[[gnu::weak]] PromiseRef queue(Callback<void()> netcall, std::string name, RequestCallback success, RequestCallback error, PromiseRef promise) { return {}; }
[[gnu::weak]] PromiseRef make(std::string name, RequestCallback success, RequestCallback error, PromiseRef promise) { return {}; }
[[gnu::weak]] void finalize(std::string_view name) {}
[[gnu::weak]] bool cancelCurrentRequest() { return {}; }
}
namespace DialogAnswer {
[[gnu::weak]] PromiseRef request(DialogRequest question) { return {}; }
[[gnu::weak]] void ask(int action, std::string_view message, std::string_view data, Callback<void()> confirmed, Callback<void()> cancelled) {}
}
namespace MVMenu {
[[gnu::weak]] bool GetTranslation(std::string_view language) { return {}; }
[[gnu::weak]] const std::string& textLanguage() { static std::remove_cvref_t<const std::string&> none; return none; }
}
[[gnu::weak]] const std::string& tr(std::string_view key) { static std::remove_cvref_t<const std::string&> none; return none; }
[[gnu::weak]] bool hasText(std::string_view key) { return {}; }
[[gnu::weak]] void openPage(std::string_view address, bool login) {}
namespace MVMenu {
[[gnu::weak]] ScrollableList prepareScrollableList(const ElementRef& viewElement, const ScrollableListOptions& options) { return {}; }
[[gnu::weak]] ElementRef scrollRows(const ScrollableList& list, std::vector<ElementRef> rows, ScrollBarOptions options) { return {}; }
[[gnu::weak]] ElementRef spawnScrollBar(const ElementRef& holderElement, size_t numElements, double elementSize, int orientation, const Tint& trackColor) { return {}; }
[[gnu::weak]] std::vector<int> generatePaginationData(int totalPages, int maxPages, int currentPage) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] DropdownRef spawnDropdown(const ElementRef& holderElement, std::vector<DropdownElement> listElements, const DropdownOptions& options) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] SliderRef spawnSlider2(const ElementRef& parent, const WidgetRect& rect, std::optional<double> value, SliderSettings settings, SliderCallbacks callbacks) { return {}; }
[[gnu::weak]] ToggleRef spawnToggle2(const ElementRef& parent, const WidgetRect& rect, bool toggleValue, Callback<void(bool value)> updateFunc) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] ElementRef spawnTextField2(const ElementRef& viewElement, const WidgetRect& rect, Shared<std::string> textFieldString, std::string_view defaultString, const TextFieldInputSettings& inputSettings) { return {}; }
[[gnu::weak]] std::optional<SearchBar> spawnSearchBar(const std::string& searchString, const std::string& hint) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] ElementRef spawnButton(const ElementRef& parent, const Rect& rect, std::string_view text, Callback<void()> action, const ButtonColors& colors) { return {}; }
[[gnu::weak]] ElementRef spawnCloseButton(const ElementRef& viewElement, const Rect& rect, Callback<void(int, double, double)> close) { return {}; }
[[gnu::weak]] ElementRef spawnWindowOverlay(WindowOverlayOptions options) { return {}; }
[[gnu::weak]] ElementRef showConfirmationWindow(std::string_view message, Callback<void()> confirmAction, const ConfirmationOptions& options) { return {}; }
[[gnu::weak]] ElementRef showConfirmationWindowInput(std::string_view title, std::string_view inputInfo, Callback<void(const std::string& text)> confirmAction, const ConfirmationInputOptions& options) { return {}; }
[[gnu::weak]] MoveableWindow spawnMoveableWindow(Shared<WindowRect> place, int globalid) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] void showStatusMessage(std::string_view message, double time) {}
[[gnu::weak]] std::string getTime(double seconds, int cut) { return {}; }
[[gnu::weak]] UILoadingMark displayLoadingMark(const ElementRef& element, std::string_view message, double size) { return {}; }
[[gnu::weak]] void displayLoadingMarkSmall(const ElementRef& viewElement, std::string_view message, int fontid, double loadScale, double fontScale) {}
[[gnu::weak]] ElementRef displayPopup(const ElementRef& element, std::string_view message, const PopupOptions& options) { return {}; }
[[gnu::weak]] ElementRef displayHelpPopup(const ElementRef& element, std::string_view message, const PopupOptions& options) { return {}; }
[[gnu::weak]] void showLoginError(const ElementRef& viewElement, std::string_view action) {}
[[gnu::weak]] void showTextWithImage(const ElementRef& viewElement, std::string_view text, int fontid, double imgScale, const ImagePath& image, const MenuTextImageOptions& options) {}
[[gnu::weak]] void showTextExternal(const ElementRef& viewElement, std::string_view text, bool useUiColor) {}
[[gnu::weak]] void addOuterRounding(const ElementRef& e, const Tint& color, std::vector<double> rounding) {}
[[gnu::weak]] ElementRef addBottomBloodSmudge(const ElementRef& parentElement, int num, double scale) { return {}; }
}
namespace MVMenu {
[[gnu::weak]] HomeButton showHomeButton(const ElementRef& viewElement, const MenuSectionButton& buttonData, const TileOptions& options) { return {}; }
[[gnu::weak]] UIElementSize getImageDimensions(double width, double height, double ratio) { return {}; }
[[gnu::weak]] void showSection(const std::vector<MenuSectionButton>& buttonsData, std::optional<double> shift, std::string_view lockedMessage) {}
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
WEAK std::shared_ptr<ServerUserinfo> PlayerInfo::getServerUserinfo(std::optional<std::string>) { return std::make_shared<ServerUserinfo>(); }
