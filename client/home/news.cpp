#include "client/home/news.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "client/home/internal.h"
#include "client/menu/downloader.h"
#include "client/menu/menu.h"
#include "client/menu/player.h"
#include "client/menu/webpage.h"
#include "client/store/store.h"
#include "engine/clock.h"
#include "engine/downloads.h"
#include "engine/hooks.h"
#include "engine/network.h"
#include "engine/platform.h"

namespace News {
namespace {

constexpr const char *newsFile = "../data/news.txt", *marksFile = "../data/news.cfg";
constexpr const char *promo = "../textures/menu/promo/",
                     *placeholder = "../textures/menu/promo/noevents-placeholder.tga",
                     *plainFallback = "../textures/menu/promo/morvanta.tga";

bool isRequested = false;  // and the server hasn't answered yet
std::vector<int> justRead; // and not kept yet: the marks can't be written while news are being downloaded

// All digits of a line, read as one number.
std::optional<int> digitsOf(std::string_view line) {
    std::string digits;
    for (const char c : line)
        if (c >= '0' && c <= '9' && digits.size() < 9) digits += c;
    return digits.empty() ? std::nullopt : std::optional(std::stoi(digits));
}
int digitAt(std::string_view value) {
    return !value.empty() && value[0] >= '0' && value[0] <= '9' ? value[0] - '0' : 0;
}

// "KEY 0;value"
struct Line {
    std::string_view key, value;
    explicit Line(std::string_view line) {
        const size_t end = line.find(" 0;");
        key = line.substr(0, end);
        if (end != line.npos) value = line.substr(end + 3);
    }
};

void fetchPicture(const std::string& file, size_t position) {
    if (in_array(file, DownloadQueue)) return;
    DownloadQueue.push_back(file);
    const auto answered = [file] { std::erase(DownloadQueue, file); };
    Request::queue([file] { download_server_file("get_event_image" + param("name", file), 0); },
                   "newsDownload" + num(position), answered, answered);
}

void openBattlePass() {
    if (!MVMenu::Sections.contains(MenuSection::BATTLEPASS)) return;
    MV_LAST_MENU_SCREEN_OPEN = MenuSection::BATTLEPASS;
    MVMenu::clearNavSection();
    MVMenu::openMenu(MenuSection::BATTLEPASS);
    MVMenu::showNavigationBar();
}

void readItemLine(const Line& line, const NewsItemRef& item, size_t position) {
    const std::string value(line.value);
    const int number = int(numberOr(value, 0));
    if (line.key == "TITLE")
        item->title = value;
    else if (line.key == "SUBTITLE")
        item->subtitle = value;
    else if (line.key == "IMAGE" && isPathBelow(value)) {
        item->image = {promo + value, item->featured ? placeholder : plainFallback};
        if (!Files::Exists("../data/textures/menu/promo/" + value)) fetchPicture(value, position);
    } else if (line.key == "FEATURED") {
        item->featured = true;
        item->ratio = 0.66;
        item->image.fallback = placeholder;
    } else if (line.key == "URL")
        item->action = [value, i = item.get()] { openPage(value, i->withUrlAuth); };
    else if (line.key == "URLNOAUTH")
        item->withUrlAuth = false;
    else if (line.key == "STORE")
        item->action = [number] { Store::showStoreSection({.itemid = number}); };
    else if (line.key == "EVENT") {
        item->isEvent = true;
        item->eventid = number;
        item->action = [number] { openEvent(number); };
    } else if (line.key == "MODCHAMPIONSHIP") {
        item->isEvent = true;
        item->action = [event = item->eventid] { openModChampionship(event); };
    } else if (line.key == "BATTLEPASS") {
        item->isBattlePass = true;
        item->action = openBattlePass;
    }
}

std::vector<NewsItemRef> readItems(const std::vector<std::string>& lines) {
    std::vector<NewsItemRef> items;
    for (const std::string& text : lines) {
        if (text.starts_with("EVENTID")) break;
        if (text.starts_with("NEWSID")) {
            const auto item = std::make_shared<NewsItemData>();
            const int position = int(items.size()) + 1;
            item->id = digitsOf(text).value_or(position);
            item->isRead = *item->id < 10 && position < 10;
            item->ratio = 0.5;
            item->disableUnload = true;
            items.push_back(item);
        } else if (!items.empty())
            readItemLine(Line(text), items.back(), items.size());
    }
    return items;
}

// What this player can't use gives way to the built-in items.
void suit(std::vector<NewsItemRef>& items) {
    const auto builtIn = getDefaultNews();
    if (MV_MENU_PLAYER_INFO.username.empty()) {
        std::erase_if(items, [](const NewsItemRef& item) { return item->featured; });
        items.push_back(builtIn[1]);
    }
    if (MV_MENU_PLAYER_INFO.data.qi < BattlePassQi) {
        std::erase_if(items, [](const NewsItemRef& item) { return item->isBattlePass; });
        if (std::ranges::all_of(items, [](const NewsItemRef& item) { return item->featured; }))
            items.push_back(builtIn[0]);
    }
}

void LoadConfig() {
    for (const std::string& line : Files::Open(marksFile).readAll()) {
        const size_t end = line.find(';');
        if (!line.starts_with("NEWSID ") || end == line.npos || !line.ends_with(";1")) continue;
        const auto id = parseNumber(std::string_view(line).substr(7, end - 7));
        for (const NewsItemRef& item : Cache)
            if (id && item->id == *id) item->isRead = true;
    }
}

void keepJustRead() {
    for (const NewsItemRef& item : Cache)
        if (item->id && in_array(*item->id, justRead)) item->isRead = true;
    UpdateConfig();
}

// A file that arrives is read by then. One that doesn't, or isn't needed, leaves the one that is there.
void readCurrentNews() {
    const auto isNews = [](const std::string& file) { return file.ends_with("data/news.txt"); };
    if (std::ranges::any_of(get_downloads(), isNews)) return void(Downloader::SafeCall(readCurrentNews));
    if (Cache.empty()) getNews(true);
}

bool isUnread(const NewsItemRef& item) { return !item->isRead; }

void readEventLine(const Line& line, NewsEventItemData& event) {
    const std::string value(line.value);
    const int slot = digitAt(value);
    const std::string rest = value.empty() ? "" : value.substr(1);
    const int number = int(numberOr(rest, 0));
    const std::string pictures = std::string(promo) + "events/";

    if (line.key == "NAME") event.name = value;
    if (line.key == "IMAGE" && isPathBelow(value)) event.image = pictures + value;
    if (line.key == "URL") event.forumlink = value;
    if (line.key == "PLAYNAME" && isPathName(value)) event.eventid = value;
    if (line.key == "PLAYTEXT") event.actionText = hasText(value) ? tr(value) : value;
    if (line.key == "REQUIREMOD") event.requireMod = true;
    if (line.key == "OVERLAYTRANS") event.overlaytransparency = numberOr(value, 0);
    if (line.key == "ACCENTCOLOR") event.accentColor = get_color_from_hex(value);
    if (line.key == "UICOLOR") event.uiColor = get_color_from_hex(value);
    if (line.key == "BTNHVRCOL") event.buttonHoverColor = get_color_from_hex(value);
    if (line.key == "BTNDNCOL") event.buttonPressedColor = get_color_from_hex(value);

    if (line.key == "DESCDATA") event.data[slot] = {.title = rest};
    if (const auto bit = event.data.find(slot); bit != event.data.end()) {
        if (line.key == "DESCDATATEXT") bit->second.desc = rest;
        if (line.key == "DESCDATAIMGTITLE" && isPathBelow(rest) &&
            Files::Exists("../data/textures/menu/promo/events/" + rest))
            bit->second.imagetitle = pictures + rest;
    }
    if (line.key == "PRIZEDATA") event.prizes[slot] = {.info = rest};
    if (const auto prize = event.prizes.find(slot); prize != event.prizes.end()) {
        if (line.key == "PRIZEQC") prize->second.qc = number;
        if (line.key == "PRIZEST") prize->second.st = number;
        if (line.key == "PRIZEBPXP") prize->second.bpxp = number;
        if (line.key == "PRIZEITEMS" && !rest.empty()) {
            std::vector<int> items;
            for (const std::string& word : explode(std::string_view(rest).substr(1), " "))
                if (const auto item = parseNumber(word)) items.push_back(int(*item));
            const size_t count = size_t(digitAt(rest));
            items.resize(items.size() < count ? 0 : count);
            prize->second.itemids = std::move(items);
        }
    }
}
}

void refresh() {
    const std::string source = is_steam() ? param("source", "steam") : is_mobile() ? param("source", "mobile") : "";
    const std::string request = "news" + source + param("ver", MORVANTA_VERSION) + param("build", BUILD_VERSION);
    Cache.clear();
    isRequested = true;
    Request::queue(
        [request] {
            download_server_file(request, 0);
            LastRefresh = clock_real();
        },
        "mvMenuNewsDownloader",
        [] {
            isRequested = false;
            Downloader::SafeCall(readCurrentNews); // the engine lists downloads after this
        },
        [] { isRequested = false; });
}

void load() {
    add_hook("downloader_complete", HookName, [](const std::string& path) {
        if (path.ends_with("data/news.txt")) Downloader::SafeCall([] { getNews(true); });
    });
    MVMenu::isPictureAwaited = [](std::string_view file) {
        return std::ranges::any_of(DownloadQueue, [file](const std::string& asked) { return asked.ends_with(file); });
    };
}

bool getNews(bool reload) {
    if (!Cache.empty() && !reload) return true;
    File file = Files::Open(newsFile);
    if (!file) {
        if (isRequested || file.isDownloading()) return false;
        Cache = getDefaultNews();
        return true;
    }
    Cache = readItems(file.readAll());
    suit(Cache);
    LoadConfig();
    if (!justRead.empty()) keepJustRead();
    HasUnreadNews = std::ranges::any_of(Cache, isUnread);
    MVMenu::reloadNavigationIfNeeded();
    return true;
}

std::map<int, NewsEventItemData> getEvents() {
    std::map<int, NewsEventItemData> events;
    NewsEventItemData* event = nullptr;
    for (const std::string& text : Files::Open(newsFile).readAll()) {
        if (text.starts_with("EVENTID")) {
            event = &events[digitsOf(text).value_or(0)];
            *event = {.accentColor = MV_MENU_DEFAULT_BG_COLOR,
                      .uiColor = UICOLORWHITE,
                      .buttonHoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                      .buttonPressedColor = MV_MENU_DEFAULT_DARKEST_COLOR};
        } else if (event)
            readEventLine(Line(text), *event);
    }
    return events;
}

std::vector<NewsItemRef> getDefaultNews() {
    const auto item = [](std::string title, std::string subtitle, const char* picture, double ratio, const char* page) {
        const auto news = std::make_shared<NewsItemData>();
        news->title = std::move(title);
        news->subtitle = std::move(subtitle);
        news->image = picture;
        news->ratio = ratio;
        news->disableUnload = news->isRead = true;
        news->action = [page] { openPage(FORUM + page); };
        return news;
    };
    const auto events = item("Morvanta Events", "Go online to participate in Morvanta events", placeholder, 0.66,
                             "forumdisplay.php?f=37");
    events->featured = true;
    return {item("Welcome to Morvanta " + MORVANTA_VERSION + "!", "", plainFallback, 0.5, "forumdisplay.php?f=35"),
            events};
}

void UpdateConfig() {
    File file = Files::Open(marksFile, FILES_MODE_WRITE);
    if (!file) return;
    for (const NewsItemRef& item : Cache)
        if (item->isRead && item->id) file.writeLine("NEWSID " + num(*item->id) + ";1");
    if (!file.close()) return;
    justRead.clear();
    const bool unread = std::ranges::any_of(Cache, isUnread);
    if (std::exchange(HasUnreadNews, unread) != unread) MVMenu::reloadNavigationIfNeeded();
}

void markRead(NewsItemData& item) {
    if (std::exchange(item.isRead, true)) return;
    if (item.id) justRead.push_back(*item.id);
    if (!Cache.empty() || getNews()) keepJustRead();
    if (const ElementRef caption = std::exchange(item.newCaption, nullptr)) caption->kill();
}
}
