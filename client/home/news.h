#pragma once
#include "client/menu/widgets.h"
#include "client/ui/listen.h"
#include <deque>
#include <map>

// The news that the server sends, and the events that they tell of.

struct NewsItemData : MenuSectionButton {
    std::optional<int> id; // the built-in ones have none
    bool isRead = false, featured = false, isEvent = false, isBattlePass = false;
    std::optional<int> eventid;
    Shared<bool> withUrlAuth = true; // opens its page with the player's login
    ElementRef newCaption;           // while it is unread and shown
};
using NewsItemRef = std::shared_ptr<NewsItemData>;

struct NewsEventInfoBit {
    std::string title, imagetitle, desc; // the picture stands in the title's place
};
struct NewsEventPrizeBit {
    std::string info;
    int qc = 0, st = 0, bpxp = 0;
    std::vector<int> itemids;
};
struct NewsEventItemData {
    std::string name, image, forumlink;
    std::string eventid; // its script, by which it is played
    std::string actionText;
    bool requireMod = false;
    double overlaytransparency = 0;
    Color accentColor, uiColor, buttonHoverColor, buttonPressedColor;
    std::map<int, NewsEventInfoBit> data;
    std::map<int, NewsEventPrizeBit> prizes;
};

namespace News {
inline constexpr const char* ver = "5.70";

inline std::vector<NewsItemRef> Cache;
// Pictures that were asked for. Once the server has answered, the engine lists those that come.
inline std::deque<std::string> DownloadQueue;
inline bool HasUnreadNews = false;
inline Change Changed;                // others have come
inline double LastRefresh = -1000000; // by clock_real

void load();
void refresh();                    // asks the server
bool getNews(bool reload = false); // fills the cache; false while there is no file yet, but one may come
std::map<int, NewsEventItemData> getEvents();
std::vector<NewsItemRef> getDefaultNews();
void UpdateConfig();                // keeps what was read
void open(const NewsItemRef& item); // where it leads, as a click on it does: it has been read then
}
