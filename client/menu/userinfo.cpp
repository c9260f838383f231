#include "client/base/helpers.h"
#include "client/menu/customsfile.h"
#include "client/menu/defines.h"
#include "client/menu/player.h"
#include "client/menu/texts.h"
#include "client/menu/webpage.h"
#include "client/menu/widgets.h"
#include "engine/network.h"
#include <algorithm>

// What the service tells of an account: a line for each fact, "QI 0;1000".

namespace {

struct Line {
    std::string_view text, value;
    bool is(std::string_view word) {
        if (!text.starts_with(word)) return false;
        value = text.substr(word.size());
        return true;
    }
};
using Row = std::optional<ServerUserinfoRow>;

std::string duration(std::string_view seconds) { return MVMenu::getTime(wholeNumber(seconds), 2); }
std::string withBelt(int qi) { return numberFormat(qi) + " (" + PlayerInfo::getBeltFromQi(qi).name + " Belt)"; }

// "SUBSCRIPTION 12;90000 Supporter": the seconds that are left, and its name.
Row subscriptionIn(std::string_view text) {
    const size_t idEnd = text.find_first_not_of("0123456789");
    if (idEnd == 0 || idEnd == text.npos || text[idEnd] != ';') return {};
    text.remove_prefix(idEnd + 1);
    if (text.starts_with(' ')) text.remove_prefix(1);
    const size_t secondsEnd = std::min(text.find_first_not_of("0123456789"), text.size());
    const std::string_view name = text.substr(secondsEnd);
    return {{std::string(name.substr(name.starts_with(' '))), duration(text.substr(0, secondsEnd))}};
}

Row factIn(Line line) {
    const auto row = [&line](const std::string& name, const std::string& unit = {}) {
        return Row({name, std::string(line.value) + (unit.empty() ? "" : " " + unit)});
    };
    if (line.is("USERNAME 0;")) return row(tr("ACCOUNTUSERNAME"));
    if (line.is("USERID 0;")) return row(tr("ACCOUNTUSERID"));
    if (line.is("QI 0;")) return {{tr("WORDQI"), withBelt(wholeNumber(line.value))}};
    if (line.is("TODAYGAMES 0;")) return row(tr("ACCOUNTGAMESPLAYEDTODAY"));
    if (line.is("TODAYWINS 0;")) return row(tr("ACCOUNTGAMESWONTODAY"));
    if (line.is("TODAYEARNINGS 0;")) return row(tr("ACCOUNTQCEARNINGSTODAY"), tr("WORDMORVACREDITS"));
    if (line.is("TODAYBPXP 0;") && PlayerInfoSources::hasBattlePass())
        return row(tr("ACCOUNTBPXPEARNINGSTODAY"), tr("BATTLEPASSEXPERIENCE"));
    if (line.is("QIRESET 0;")) return {{tr("ACCOUNTQIRESETS"), duration(line.value)}};
    if (line.is("SUBSCRIPTION ")) return subscriptionIn(line.value);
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
Row warningIn(Line line) {
    const std::string mail = FORUM + "profile.php?do=editpassword", name = FORUM + "profile.php?do=modifyusername";
    if (line.is("BANNED 0;")) return suspension(line.value);
    if (line.is("GREYLIST 0;"))
        return warning(tr("ACCOUNTGREYLISTED") + " (" + duration(line.value) + ")", tr("ACCOUNTGREYLISTEDINFO"),
                       WEBSITE + "discord.php", false);
    if (line.is("EMAILERR 0;")) return warning(tr("ACCOUNTNOEMAIL"), tr("ACCOUNTEMAILERRORINFO"), mail);
    if (line.is("EMAILERR 1;")) return warning(tr("ACCOUNTAWAITINGCONFIRMATION"), tr("ACCOUNTEMAILERRORINFO"), mail);
    if (line.is("NAMECHANGE 0;"))
        return warning(tr("ACCOUNTORIGINALNAMETAKEN"), tr("ACCOUNTORIGINALNAMETAKENINFO"), name);
    return {};
}

void read(ServerUserinfo& info) {
    bool isWarned = false;
    for (const std::string& text : explode(get_network_response(), "\n")) {
        if (Row row = factIn({text})) info.rows.push_back(std::move(*row));
        if (Row row = warningIn({text})) {
            info.rows.insert(info.rows.begin(), std::move(*row));
            isWarned = true;
        }
    }
    if (!isWarned || !info.isLocalUser) return;
    info.ready = true; // for the user bar, which shows it at once
    PlayerInfoSources::accountWarned();
}
}

std::shared_ptr<ServerUserinfo> PlayerInfo::getServerUserinfo(std::optional<std::string> username) {
    const auto info = std::make_shared<ServerUserinfo>();
    info->isLocalUser = !username;
    Request::queue([username] { get_player_userinfo(username.value_or("")); },
                   "playerInfoServerUserinfo" + (username ? "_" + *username : ""),
                   [](const PromiseRef& promise) { read(static_cast<ServerUserinfo&>(*promise)); }, {}, info);
    return info;
}
