#include "client/home/news.h"
#include "client/base/files.h"
#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/base/outside.h"
#include "client/data/datafile.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "client/data/webpage.h"
#include "client/events/events.h"
#include "client/menu/menu.h"
#include "client/progress/progress.h"
#include "client/store/store.h"
#include "client/tutorials/tutorials.h"
#include "engine/clock.h"
#include "engine/network.h"
#include "engine/platform.h"

namespace News {
namespace {

constexpr const char* marksFile = "../data/news.cfg"; // of all who play here
constexpr const char *promo = "../textures/menu/promo/",
                     *placeholder = "../textures/menu/promo/noevents-placeholder.tga",
                     *plainFallback = "../textures/menu/promo/morvanta.tga";

DataFile newsFile(
    "data/news.txt", [](std::string_view line) { return line.starts_with("NEWSID") || line.starts_with("EVENTID"); },
    refresh);
bool isRequested = false;          // and the server hasn't answered yet
std::vector<int> justRead;         // and not kept yet: the marks can't be written while news are being downloaded
std::vector<NewsItemRef> withheld; // from this player; what others have read of them stays read

int digitAt(std::string_view value) { return !value.empty() && isDigit(value[0]) ? value[0] - '0' : 0; }

void fetchPicture(const std::string& file, size_t position) {
    if (in_array(file, DownloadQueue)) return;
    DownloadQueue.push_back(file);
    const auto answered = [file] { std::erase(DownloadQueue, file); };
    Request::send({.call = [file] { download_server_file("get_event_image" + param("name", file), 0); },
                   .name = "newsDownload" + num(position),
                   .success = answered,
                   .failure = answered,
                   .aside = true});
}

void openBattlePass() {
    MV_LAST_MENU_SCREEN_OPEN = MenuSection::BATTLEPASS;
    MVMenu::clearNavSection();
    MVMenu::openMenu(MenuSection::BATTLEPASS);
    MVMenu::showNavigationBar();
}

void readItemLine(const WordLine& line, const NewsItemRef& item, size_t position) {
    if (line.number) return;
    const std::string value(line.value);
    const int number = wholeNumber(value);
    if (line.is("TITLE"))
        item->title = value;
    else if (line.is("SUBTITLE"))
        item->subtitle = value;
    else if (line.is("IMAGE") && isPathBelow(value)) {
        item->image = {promo + value, item->featured ? placeholder : plainFallback};
        if (!Files::Exists("../data/textures/menu/promo/" + value)) fetchPicture(value, position);
    } else if (line.is("FEATURED")) {
        item->featured = true;
        item->ratio = 0.66;
        item->image.fallback = placeholder;
    } else if (line.is("URL"))
        item->action = [value, auth = item->withUrlAuth] { openPage(value, *auth); };
    else if (line.is("URLNOAUTH"))
        *item->withUrlAuth = false;
    else if (line.is("STORE"))
        item->action = [number] { Store::showStoreSection({.itemid = number}); };
    else if (line.is("EVENT")) {
        item->isEvent = true;
        item->eventid = number;
        item->action = [number] { Events::showEventInfo(number); };
    } else if (line.is("MODCHAMPIONSHIP")) {
        item->isEvent = true;
        item->action = [event = item->eventid] { Events::loadModChampionship(MVMenu::CurrentSection, event); };
    } else if (line.is("BATTLEPASS")) {
        item->isBattlePass = true;
        item->action = openBattlePass;
    }
}

std::vector<NewsItemRef> readItems(const std::vector<std::string_view>& lines) {
    std::vector<NewsItemRef> items;
    for (const std::string_view text : lines) {
        if (text.starts_with("EVENTID")) break;
        if (text.starts_with("NEWSID")) {
            const auto item = std::make_shared<NewsItemData>();
            const int position = int(items.size()) + 1;
            item->id = digitsIn(text).value_or(position);
            item->isRead = *item->id < 10 && position < 10;
            item->ratio = 0.5;
            item->disableUnload = true;
            items.push_back(item);
        } else if (!items.empty())
            readItemLine(WordLine(text), items.back(), items.size());
    }
    return items;
}

void withhold(std::vector<NewsItemRef>& items, bool NewsItemData::*kind) {
    const auto others = std::ranges::stable_partition(items, [kind](const NewsItemRef& i) { return !((*i).*kind); });
    withheld.insert(withheld.end(), others.begin(), others.end());
    items.erase(others.begin(), others.end());
}

// What this player can't use gives way to the built-in items.
void suit(std::vector<NewsItemRef>& items) {
    const auto builtIn = getDefaultNews();
    withheld.clear();
    if (MV_MENU_PLAYER_INFO.username.empty()) {
        withhold(items, &NewsItemData::featured);
        items.push_back(builtIn[1]);
    }
    if (MV_MENU_PLAYER_INFO.data.qi < BattlePass::QiRequirement) {
        withhold(items, &NewsItemData::isBattlePass);
        if (std::ranges::all_of(items, [](const NewsItemRef& item) { return item->featured; }))
            items.push_back(builtIn[0]);
    }
}

void LoadConfig() {
    for (const std::string& text : Files::Open(marksFile).readAll()) {
        const WordLine line(text);
        if (!line.is("NEWSID") || !text.ends_with(";1")) continue;
        for (const auto* items : {&Cache, &withheld})
            for (const NewsItemRef& item : *items)
                if (item->id == line.number) item->isRead = true;
    }
}

void keepJustRead() {
    for (const NewsItemRef& item : Cache)
        if (item->id && in_array(*item->id, justRead)) item->isRead = true;
    UpdateConfig();
}

bool isUnread(const NewsItemRef& item) { return !item->isRead; }

void readDescription(const WordLine& line, int slot, const std::string& rest, std::map<int, NewsEventInfoBit>& data) {
    if (line.is("DESCDATA")) data[slot] = {.title = rest};
    const auto bit = data.find(slot);
    if (bit == data.end()) return;
    if (line.is("DESCDATATEXT")) bit->second.desc = rest;
    if (line.is("DESCDATAIMGTITLE") && isPathBelow(rest) && Files::Exists("../data/textures/menu/promo/events/" + rest))
        bit->second.imagetitle = std::string(promo) + "events/" + rest;
}

// As many as their number, which stands first, says; none if there are fewer.
std::vector<int> itemsIn(std::string_view text) {
    std::vector<int> items;
    const size_t count = size_t(digitAt(text));
    for (const std::string_view word : valuesOf(text.substr(std::min<size_t>(1, text.size()))))
        if (const auto item = parseWhole(word); item && items.size() < count) items.push_back(*item);
    return items.size() == count ? items : std::vector<int>();
}
void readPrize(const WordLine& line, int slot, const std::string& rest, std::map<int, NewsEventPrizeBit>& prizes) {
    if (line.is("PRIZEDATA")) prizes[slot] = {.info = rest};
    const auto prize = prizes.find(slot);
    if (prize == prizes.end()) return;
    if (line.is("PRIZEQC")) prize->second.qc = wholeNumber(rest);
    if (line.is("PRIZEST")) prize->second.st = wholeNumber(rest);
    if (line.is("PRIZEBPXP")) prize->second.bpxp = wholeNumber(rest);
    if (line.is("PRIZEITEMS")) prize->second.itemids = itemsIn(rest);
}

void readEventLine(const WordLine& line, NewsEventItemData& event) {
    if (line.number) return;
    const std::string value(line.value), rest = value.substr(std::min<size_t>(1, value.size()));
    if (line.is("NAME")) event.name = value;
    if (line.is("IMAGE") && isPathBelow(value)) event.image = std::string(promo) + "events/" + value;
    if (line.is("URL")) event.forumlink = value;
    if (line.is("PLAYNAME") && isPathName(value)) event.eventid = value;
    if (line.is("PLAYTEXT")) event.actionText = hasText(value) ? tr(value) : value;
    if (line.is("REQUIREMOD")) event.requireMod = true;
    if (line.is("OVERLAYTRANS")) event.overlaytransparency = numberOr(value, 0);
    if (line.is("ACCENTCOLOR")) event.accentColor = get_color_from_hex(value);
    if (line.is("UICOLOR")) event.uiColor = get_color_from_hex(value);
    if (line.is("BTNHVRCOL")) event.buttonHoverColor = get_color_from_hex(value);
    if (line.is("BTNDNCOL")) event.buttonPressedColor = get_color_from_hex(value);
    readDescription(line, digitAt(value), rest, event.data);
    readPrize(line, digitAt(value), rest, event.prizes);
}
}

void refresh() {
    const std::string source = is_steam() ? param("source", "steam") : is_mobile() ? param("source", "mobile") : "";
    const std::string request = "news" + source + param("ver", MORVANTA_VERSION) + param("build", BUILD_VERSION);
    const auto answered = [] {
        isRequested = false;
        Downloader::await("data/news.txt", [] { // what doesn't come leaves those that are there
            if (Cache.empty()) getNews(true);
        });
    };
    Cache.clear();
    isRequested = true;
    Request::send({.call =
                       [request] {
                           download_server_file(request, 0);
                           LastRefresh = clock_real();
                       },
                   .name = "mvMenuNewsDownloader",
                   .success = answered,
                   .failure = answered});
}

void load() {
    newsFile.load([] { getNews(true); });
    forgetWithPlayer([] { Cache.clear(); }); // others may see others
    MVMenu::isPictureAwaited = [](std::string_view file) {
        return std::ranges::any_of(DownloadQueue, [file](const std::string& asked) { return asked.ends_with(file); });
    };
}

bool getNews(bool reload) {
    if (!Cache.empty() && !reload) return true;
    const auto lines = newsFile.lines();
    if (lines.empty()) {
        if (isRequested || Downloader::isComing("data/news.txt")) return false;
        Cache = getDefaultNews();
        return true;
    }
    Cache = readItems(lines);
    suit(Cache);
    LoadConfig();
    if (!justRead.empty()) keepJustRead();
    HasUnreadNews = std::ranges::any_of(Cache, isUnread);
    MVMenu::reloadNavigationIfNeeded();
    Changed.tell();
    return true;
}

std::map<int, NewsEventItemData> getEvents() {
    std::map<int, NewsEventItemData> events;
    NewsEventItemData* event = nullptr;
    for (const std::string_view text : newsFile.lines()) {
        if (text.starts_with("EVENTID")) {
            event = &events[digitsIn(text).value_or(0)];
            *event = {.accentColor = MV_MENU_DEFAULT_BG_COLOR,
                      .uiColor = UICOLORWHITE,
                      .buttonHoverColor = MV_MENU_DEFAULT_DARKER_COLOR,
                      .buttonPressedColor = MV_MENU_DEFAULT_DARKEST_COLOR};
        } else if (event)
            readEventLine(WordLine(text), *event);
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
    for (const auto* items : {&Cache, &withheld})
        for (const NewsItemRef& item : *items)
            if (item->isRead && item->id) file.writeLine("NEWSID " + num(*item->id) + ";1");
    if (!file.close()) return;
    justRead.clear();
    const bool unread = std::ranges::any_of(Cache, isUnread);
    if (std::exchange(HasUnreadNews, unread) != unread) MVMenu::reloadNavigationIfNeeded();
}

void open(const NewsItemRef& item) {
    if (!std::exchange(item->isRead, true)) {
        if (item->id) justRead.push_back(*item->id);
        if (!Cache.empty() || getNews()) keepJustRead();
        if (const ElementRef caption = std::exchange(item->newCaption, nullptr)) caption->kill();
    }
    Callback<void()>(item->action)();
}
}
