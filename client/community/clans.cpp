#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/community/internal.h"
#include "client/data/datafile.h"
#include "client/data/downloader.h"
#include "client/data/player.h"
#include "engine/clock.h"
#include "engine/downloads.h"

// What the server's three files tell of the clans, and what follows from it.

namespace {

constexpr double leastPause = 10; // seconds between two downloads

void refresh() { Clans::Download(); }
// Each has lines of its own, which begin with a word.
struct ClanFile {
    std::string_view word;
    DataFile file;
    ClanFile(const char* path, std::string_view word)
        : word(word),
          file(
              path, [word](std::string_view line) { return line.starts_with(word); }, refresh) {}

    template <class Record, class F>
    void read(std::map<int, Record>& records, F fromLine) {
        const auto lines = file.lines();
        if (!file) return;
        records.clear();
        for (const std::string_view line : lines)
            if (auto record = line.starts_with(word) ? fromLine(line) : std::nullopt)
                records.insert_or_assign(record->id, std::move(*record));
        Clans::DataChanged.tell();
    }
};
ClanFile clans("data/clans.txt", "CLAN"), levels("data/clanlevels.txt", "LEVEL"),
    achievements("data/clanachievements.txt", "ACHIEVEMENT");

std::optional<ClanLevel> levelFromLine(std::string_view text) {
    LineReader line(text);
    ClanLevel level;
    line.skip() >> level.id;
    if (!line.ok) return {};
    line >> level.min_xp >> level.max_members >> level.official_only;
    return level;
}
std::optional<ClanAchievement> achievementFromLine(std::string_view text) {
    LineReader line(text);
    ClanAchievement achievement;
    line.skip() >> achievement.id >> achievement.name >> achievement.description;
    return line.ok ? std::optional(achievement) : std::nullopt;
}

void readClans() { clans.read(Clans::Data, Clan::FromDataLine); }
void readLevels() { levels.read(Clans::Levels, levelFromLine); }
void readAchievements() { achievements.read(Clans::Achievements, achievementFromLine); }

std::vector<std::string> namesIn(std::string_view text) {
    const auto names = valuesOf(text);
    return {names.begin(), names.end()};
}

// "#ff8000", or nine digits for glowing colours.
bool isColor(std::string_view hex) {
    if (hex.starts_with('#')) hex.remove_prefix(1);
    return (hex.size() == 6 || hex.size() == 9) &&
           hex.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
}

std::optional<PlayerInfoSources::ClanMember> clanOf(int id, const std::string& player) {
    const Clan* clan = nullptr;
    if (const auto found = Clans::Data.find(id); found != Clans::Data.end())
        clan = &found->second;
    else if (!id)
        for (const auto& [other, data] : Clans::Data)
            if (in_array(player, data.members)) clan = &data;
    if (!clan) return {};
    return PlayerInfoSources::ClanMember{clan->name, in_array(player, clan->leaders)};
}
}

std::optional<Clan> Clan::FromDataLine(std::string_view text) {
    LineReader line(text);
    Clan clan;
    std::string color;
    line.skip() >> clan.id;
    if (!line.ok) return {};
    // What the others lack counts as 0.
    const auto number = [&] { return parseWhole(line.next()).value_or(0); };
    line >> clan.name >> clan.tag >> clan.is_official;
    for (int* field : {&clan.rank, &clan.level, &clan.xp, &clan.members_total, &clan.join_mode, &clan.top_achievement,
                       &clan.is_active})
        *field = number();
    clan.members = namesIn(line.next());
    clan.leaders = namesIn(line.next());
    line >> color;
    if (!line.ok || (!color.empty() && !isColor(color))) return {};
    line >> clan.leaderscustom >> clan.memberscustom;

    clan.members.insert(clan.members.end(), clan.leaders.begin(), clan.leaders.end());
    if (!color.empty()) {
        clan.bgColor = get_color_from_hex(color);
        clan.colorNegative = get_color_contrast_ratio(*clan.bgColor) > 0.66;
    }
    return clan;
}

void Clans::load() {
    clans.file.load(readClans);
    levels.file.load(readLevels);
    achievements.file.load(readAchievements);
    readClans();
    readLevels();
    readAchievements();
    PlayerInfoSources::clanOf = clanOf;
    MVMenu::Sections[MenuSection::CLANS] = {[] { showMain(); }};
}

bool Clans::Download() {
    static std::optional<double> last;
    const double now = clock_real();
    if ((last && now - *last < leastPause) || Downloader::isComing("data/clan")) return false;
    last = now;
    download_clan();
    return true;
}

bool Clans::isReady() { return !Data.empty() && !Levels.empty() && !Achievements.empty(); }

int Clans::highestLevel() {
    int level = 0;
    while (Levels.contains(level + 1)) ++level;
    return level;
}
bool Clans::isBeginnerClan(int clanid) { return clanid == 2193 || clanid == 2194; }

// A clan may grow into its next level.
bool Clans::hasRoom(const Clan& clan) {
    if (isBeginnerClan(clan.id)) return true;
    const auto next = Levels.find(std::min(clan.level + 1, highestLevel()));
    return next != Levels.end() && clan.members_total < next->second.max_members;
}

const Clan* Clans::findClan(std::string_view tag) {
    const auto found = std::ranges::find_if(Data, [&](const auto& clan) { return clan.second.tag == tag; });
    return found == Data.end() ? nullptr : &found->second;
}

std::vector<Clan> Clans::populateClanList(const ClanListFilters& filters) {
    std::vector<Clan> found;
    for (const auto& [id, clan] : Data)
        if (clan.is_active == CLAN_ACTIVITY_ACTIVE && clan.join_mode >= filters.join_mode &&
            (clan.is_official || !filters.is_official))
            found.push_back(clan);
    const auto by = [&](auto field) { return table::qsort(found, {{field, filters.desc}}); };
    if (filters.sortby == "name") return by(&Clan::name);
    if (filters.sortby == "tag") return by(&Clan::tag);
    if (filters.sortby == "id") return by(&Clan::id);
    if (filters.sortby == "is_official") return by(&Clan::is_official);
    if (filters.sortby == "join_mode") return by(&Clan::join_mode);
    return by(&Clan::rank);
}

void Clans::awaitClans(const ElementRef& view, std::string_view message, Callback<bool()> isThere,
                       Callback<void()> show) {
    Download();
    MVMenu::awaitData(MVMenu::spawnPanel(view), {std::string(message), std::move(isThere), std::move(show), refresh});
}
