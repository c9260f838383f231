#include "client/base/text.h"
#include "client/data/texts.h"
#include <cmath>

namespace {

constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

// The last word is for five and more in Russian, and for eleven and more in Arabic.
struct Unit {
    double length, least;
    std::string_view one, many, higher;
};
constexpr Unit units[] = {
    {365 * DAY, 365 * DAY, "REWARDSTIMEYEAR"_key, "REWARDSTIMEYEARS"_key, "REWARDSTIMEYEARSRUS"_key},
    {30 * DAY, 3 * 30.4 * DAY, "", "REWARDSTIMEMONTHS"_key, "REWARDSTIMEMONTHSRUS"_key}, // one or two are told in weeks
    {7 * DAY, 7 * DAY, "REWARDSTIMEWEEK"_key, "REWARDSTIMEWEEKS"_key, "REWARDSTIMEWEEKSRUS"_key},
    {DAY, DAY, "REWARDSTIMEDAY"_key, "REWARDSTIMEDAYS"_key, "REWARDSTIMEDAYSRUS"_key},
    {HOUR, HOUR, "REWARDSTIMEHOUR"_key, "REWARDSTIMEHOURS"_key, "REWARDSTIMEHOURSRUS"_key},
    {MINUTE, MINUTE, "REWARDSTIMEMINUTE"_key, "REWARDSTIMEMINUTES"_key, "REWARDSTIMEMINUTESRUS"_key},
};

const std::string& unitWord(const Unit& unit, double count) {
    if (count == 1) return tr(unit.one);
    const std::string& language = MVMenu::textLanguage();
    const bool isHigher = (count >= 5 && language == "russian") || (count >= 11 && language == "arabic");
    return tr(isHigher ? unit.higher : unit.many);
}
}

std::string MVMenu::getTime(double seconds, int cut) {
    double left = std::ceil(seconds);
    std::string text;
    int groups = 0;
    const auto add = [&](double count, const std::string& word) {
        if (groups++) text += " ";
        text += num(count) + " " + word;
    };
    for (const Unit& unit : units) {
        if (left < unit.least || (cut > 0 && groups == cut)) continue;
        const double count = std::floor(left / unit.length);
        add(count, unitWord(unit, count));
        left -= count * unit.length;
    }
    if (groups == 0 && left > 0) add(left, tr("REWARDSTIMESECONDS"));
    return text;
}
