#include "client/data/webpage.h"
#include "client/base/files.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "engine/purchases.h"
#include <algorithm>

namespace {

struct Address {
    std::string scheme, host;
};
// As browsers read "https://user@host:443/path". What has no scheme has no host.
Address parse(std::string_view text) {
    const size_t schemeEnd = text.find("://");
    if (schemeEnd == text.npos) return {};
    std::string_view host = text.substr(schemeEnd + 3);
    host = host.substr(0, host.find_first_of("/\\?#"));
    host = host.substr(host.rfind('@') + 1); // none: from its start
    return {lower(text.substr(0, schemeEnd)), lower(host.substr(0, host.find(':')))};
}
bool hasControls(std::string_view text) {
    return std::ranges::any_of(text, [](char c) { return c >= 0 && c < ' '; });
}
}

void openPage(std::string_view address, bool login) {
    const auto [scheme, host] = parse(address);
    if ((scheme != "http" && scheme != "https") || host.empty() || hasControls(address))
        return Files::LogError("Not a web address: " + commandText(address));
    open_url(replaced(std::string(address), " ", "%20"),
             login && scheme == "https" && (host == parse(WEBSITE).host || host == parse(FORUM).host));
}

bool isOwnPage(std::string_view address) {
    const std::string host = parse(address).host, own = parse(WEBSITE).host;
    return host == own || host.ends_with("." + own);
}
