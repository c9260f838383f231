#include "client/base/helpers.h"
#include "client/base/lines.h"
#include "client/data/player.h"
#include "client/data/texts.h"
#include "client/data/webpage.h"
#include "client/ui/palette.h"
#include "engine/network.h"
#include <algorithm>

// What the service tells of an account: a line for each fact, "QI 0;1000".

namespace {

using Row = std::optional<ServerUserinfoRow>;

std::string duration(std::string_view seconds) { return MVMenu::getTime(wholeNumber(seconds), 2); }
std::string withBelt(int qi) { return numberFormat(qi) + " (" + PlayerInfo::getBeltFromQi(qi).title() + ")"; }

// "90000 Supporter": the seconds that are left of a subscription, and its name.
Row subscription(std::string_view text) {
    if (text.starts_with(' ')) text.remove_prefix(1);
    const size_t secondsEnd = std::min(text.find_first_not_of("0123456789"), text.size());
    const std::string_view name = text.substr(secondsEnd);
    return {{std::string(name.substr(name.starts_with(' '))), duration(text.substr(0, secondsEnd))}};
}

Row factIn(const WordLine& line) {
    const auto row = [&line](const std::string& name, const std::string& unit = {}) {
        return Row({name, std::string(line.value) + (unit.empty() ? "" : " " + unit)});
    };
    if (line.is("SUBSCRIPTION") && !line.value.empty()) return subscription(line.value);
    if (line.number) return {};
    if (line.is("USERNAME")) return row(tr("ACCOUNTUSERNAME"));
    if (line.is("USERID")) return row(tr("ACCOUNTUSERID"));
    if (line.is("QI")) return {{tr("WORDQI"), withBelt(wholeNumber(line.value))}};
    if (line.is("TODAYGAMES")) return row(tr("ACCOUNTGAMESPLAYEDTODAY"));
    if (line.is("TODAYWINS")) return row(tr("ACCOUNTGAMESWONTODAY"));
    if (line.is("TODAYEARNINGS")) return row(tr("ACCOUNTQCEARNINGSTODAY"), tr("WORDMORVACREDITS"));
    if (line.is("TODAYBPXP") && PlayerInfoSources::hasBattlePass())
        return row(tr("ACCOUNTBPXPEARNINGSTODAY"), tr("BATTLEPASSEXPERIENCE"));
    if (line.is("QIRESET")) return {{tr("ACCOUNTQIRESETS"), duration(line.value)}};
    return {};
}

ServerUserinfoRow warning(std::string value, const std::string& hint, const std::string& page, bool login = true) {
    return {.name = tr("ACCOUNTSTATUS"),
            .value = std::move(value),
            .hint = hint,
            .customColor = MV_MENU_DEFAULT_YELLOW,
            .customHoverColor = MV_MENU_DEFAULT_ORANGE,
            .customUiColor = MV_MENU_DEFAULT_DARKEST_COLOR,
            .action = [page, login] { openPage(page, login); }};
}
// "12 Spamming": a number, and the reason.
ServerUserinfoRow suspension(std::string_view text) {
    const size_t numberEnd = text.find_first_not_of("0123456789");
    if (numberEnd != 0 && numberEnd != text.npos && text[numberEnd] == ' ') text.remove_prefix(numberEnd + 1);
    auto row = warning(tr("ACCOUNTSUSPENDED") + " (" + std::string(text) + ")", tr("ACCOUNTSUSPENDEDINFO"),
                       FORUM + "forumdisplay.php?f=594");
    row.customColor = UICOLORRED;
    row.customHoverColor = MV_MENU_DEFAULT_LIGHTER_COLOR;
    row.customUiColor.reset();
    return row;
}
Row warningIn(const WordLine& line) {
    const std::string mail = FORUM + "profile.php?do=editpassword", name = FORUM + "profile.php?do=modifyusername";
    if (line.is("BANNED", 0)) return suspension(line.value);
    if (line.is("GREYLIST", 0))
        return warning(tr("ACCOUNTGREYLISTED") + " (" + duration(line.value) + ")", tr("ACCOUNTGREYLISTEDINFO"),
                       WEBSITE + "discord.php", false);
    if (line.is("EMAILERR", 0)) return warning(tr("ACCOUNTNOEMAIL"), tr("ACCOUNTEMAILERRORINFO"), mail);
    if (line.is("EMAILERR", 1)) return warning(tr("ACCOUNTAWAITINGCONFIRMATION"), tr("ACCOUNTEMAILERRORINFO"), mail);
    if (line.is("NAMECHANGE", 0))
        return warning(tr("ACCOUNTORIGINALNAMETAKEN"), tr("ACCOUNTORIGINALNAMETAKENINFO"), name);
    return {};
}

void read(ServerUserinfo& info, const std::string& reply) {
    info.reply = reply;
    const auto isWarning = [](std::string_view text) { return warningIn(WordLine(text)).has_value(); };
    if (!info.isLocalUser || std::ranges::none_of(linesOf(reply), isWarning)) return;
    info.ready = true; // for the user bar, which shows it at once
    PlayerInfoSources::accountWarned();
}
}

std::vector<ServerUserinfoRow> ServerUserinfo::rows() const {
    std::vector<ServerUserinfoRow> rows;
    for (const std::string_view text : linesOf(reply)) {
        const WordLine line(text);
        if (Row row = factIn(line)) rows.push_back(std::move(*row));
        if (Row row = warningIn(line)) rows.insert(rows.begin(), std::move(*row));
    }
    return rows;
}

std::shared_ptr<ServerUserinfo> PlayerInfo::getServerUserinfo(std::optional<std::string> username) {
    const auto info = std::make_shared<ServerUserinfo>();
    info->isLocalUser = !username;
    Request::send({.call = [username] { get_player_userinfo(username.value_or("")); },
                   .name = "playerInfoServerUserinfo" + (username ? "_" + *username : ""),
                   .ofPlayer = info->isLocalUser,
                   .success = [info](const std::string& reply) { read(*info, reply); },
                   .refused = [info](const std::string& why) { info->reply = why; },
                   .failure = [] {}, // whoever shows it sees that it failed
                   .promise = info});
    return info;
}
