#include "standin/journeys/values.h"
#include "client/community/community.h"
#include "engine/chat.h"
#include "engine/clock.h"
#include "engine/console.h"
#include "engine/globals.h"
#include "engine/options.h"
#include "standin/clock.h"
#include "standin/folder.h"
#include "standin/input.h"
#include "standin/launch.h"
#include "standin/service/account.h"
#include "standin/service/quests.h"
#include "standin/settings/settings.h"
#include "standin/window.h"
#include <algorithm>
#include <ctime>

using journey::Lasts;
using journey::listed;
using journey::Name;
using journey::Texts;
using journey::Value;

namespace {

void setWindow(const Name&, Words& words) {
    window.width = int(words.number());
    window.height = int(words.number());
    journal::unnoted([] { set_option("width", window.width); });
    journal::unnoted([] { set_option("height", window.height); });
    scale_interface();
}
void setMargins(const Name&, Words& words) {
    for (int* margin : {&window.safeLeft, &window.safeTop, &window.safeRight, &window.safeBottom})
        *margin = int(words.number());
}
void setDisplay(const Name&, Words& words) {
    window.maximumWidth = int(words.number());
    window.maximumHeight = int(words.number());
}

Texts platform(const Name&) { return {PLATFORM == "IPHONEOS" ? "ios" : lower(PLATFORM)}; }
void setPlatform(const Name&, Words& words) {
    const std::string platform = words.text();
    if (!choose_platform(platform)) throw JourneyError("there is no platform \"" + platform + '"');
}
void setVersion(const Name&, Words& words) {
    MORVANTA_VERSION = words.text();
    if (!words.empty()) BUILD_VERSION = words.text();
}
// Also one whose files are missing.
void setLanguage(const Name&, Words& words) { settings().language = words.text(); }

void setStep(const Name&, Words& words) {
    const double seconds = words.number();
    if (seconds <= 0) throw JourneyError("a frame takes time");
    clocks::step = seconds;
}

constexpr const char* dateForm = "%Y-%m-%d %H:%M:%S";
Texts date(const Name&) {
    const std::time_t now = clock_date();
    char text[32];
    std::strftime(text, sizeof text, dateForm, std::gmtime(&now));
    return {text};
}
void setDate(const Name&, Words& words) {
    const std::string text = words.text();
    std::tm date{};
    const char* end = strptime(text.c_str(), dateForm, &date);
    if (!end || *end) throw JourneyError("a date is written like \"2030-01-01 12:00:00\"");
    clocks::setDate(timegm(&date));
}

Texts option(const Name& name) { return listed(get_option(name.rest)); }
void setOption(const Name& name, Words& words) {
    if (!settings().options.contains(name.rest)) throw JourneyError("there is no option \"" + name.rest + '"');
    journal::unnoted([&] { set_option(name.rest, int(words.number())); });
}

// With it the game begins as a player finds it.
void setService(const Name&, Words& words) {
    launch.service = words.number() != 0;
    if (folder::lay()) throw JourneyError("can't lay what a player finds into the game's folder");
    settings() = read_settings();
    if (!launch.service) return;
    account::resume();
    quests::watch();
}

Texts accountField(const Name& name) {
    const auto value = account::get(name.rest);
    if (!value) throw JourneyError("an account has no \"" + name.rest + '"');
    return {*value};
}
void setAccount(const Name& name, Words& words) {
    const std::string value = words.text();
    if (launch.service && name.rest == "nick") return account::login(value);
    if (!account::set(name.rest, value)) throw JourneyError("an account's " + name.rest + " can't be \"" + value + '"');
    account::refresh();
}

Texts ignored(const Name& name) {
    for (const IgnoreListEntry& entry : get_ignore_list())
        if (entry.name == lower(name.rest)) return listed(entry.mode);
    return listed(0);
}
void setIgnored(const Name& name, Words& words) {
    const std::string player = lower(name.rest);
    const int mode = int(words.number());
    journal::unnoted([&] { remove_ignore_list(player); });
    if (mode) journal::unnoted([&] { add_ignore_list(player, mode); });
}

void ban(const Name& name, Words& words) {
    ChatIgnore::BanWord(name.rest, int(words.number()));
    ChatIgnore::PopulateLists();
}
}

const std::vector<Value> journey::settingValues = {
    {"window", Lasts::ALWAYS, [](const Name&) { return listed(window.width, window.height); }, setWindow},
    {"safe", Lasts::ALWAYS,
     [](const Name&) { return listed(window.safeLeft, window.safeTop, window.safeRight, window.safeBottom); },
     setMargins},
    {"display", Lasts::ALWAYS, [](const Name&) { return listed(window.maximumWidth, window.maximumHeight); },
     setDisplay},
    {"platform", Lasts::ALWAYS, platform, setPlatform},
    {"steam", Lasts::ALWAYS, [](const Name&) { return listed(launch.steam); },
     [](const Name&, Words& words) { launch.steam = words.number() != 0; }},
    {"service", Lasts::ALWAYS, [](const Name&) { return listed(launch.service); }, setService},
    {"version", Lasts::ALWAYS,
     [](const Name&) {
         return Texts{MORVANTA_VERSION, BUILD_VERSION};
     },
     setVersion},
    {"language", Lasts::UNTIL_SAVED, [](const Name&) { return Texts{get_language()}; }, setLanguage},
    {"step", Lasts::ALWAYS, [](const Name&) { return listed(*clocks::step); }, setStep},
    {"clock", Lasts::ALWAYS, [](const Name&) { return listed(clock_real()); },
     [](const Name&, Words& words) { clocks::setReal(words.number()); }},
    {"date", Lasts::ALWAYS, date, setDate},
    {"seed", Lasts::ALWAYS, nullptr, [](const Name&, Words& words) { clocks::seed(unsigned(words.number())); }},
    {"option.", Lasts::UNTIL_SAVED, option, setOption},
    {"me.", Lasts::ALWAYS, accountField, setAccount},
    {"ignored.", Lasts::IN_FOLDER, ignored, setIgnored},
    {"banned.", Lasts::ALWAYS, nullptr, ban},
    {"clipboard", Lasts::ALWAYS, [](const Name&) { return Texts{input::clipboard}; },
     [](const Name&, Words& words) { input::clipboard = words.text(); }},
    {"taken", Lasts::IN_GAME, [](const Name&) { return listed(input::taken); }, nullptr}};

namespace {

struct Named {
    const Value& value;
    Name name;
};
Named find(std::string name) {
    const bool isUke = name.starts_with("uke.");
    if (isUke || name.starts_with("tori.")) name.replace(0, name.find('.'), "fighter");
    for (const auto* values : {&journey::settingValues, &journey::fightValues})
        for (const Value& value : *values)
            if (value.name.ends_with('.') ? name.starts_with(value.name) : name == value.name)
                return {value, {name.substr(value.name.size()), isUke}};
    throw JourneyError("there is no value \"" + name + "\" yet");
}
}

Lasts journey::lasting(const std::string& name) { return find(name).value.lasts; }
void journey::set(Words& words) {
    const auto [value, name] = find(words.text());
    if (!value.write) throw JourneyError("it can't be set");
    value.write(name, words);
}
Texts journey::read(const std::string& name) {
    const auto [value, rest] = find(name);
    if (!value.read) throw JourneyError("it can't be read");
    return value.read(rest);
}
