#include "client/menu/webpage.h"
#include "client/base/files.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "engine/purchases.h"
#include <algorithm>

namespace {

// What stands between "://" and the path, as browsers read it.
std::string_view authorityOf(std::string_view address) {
    address.remove_prefix(address.find("://") + 3);
    return address.substr(0, address.find_first_of("/\\?#"));
}
std::string hostOf(std::string_view address) {
    std::string_view host = authorityOf(address);
    host = host.substr(host.rfind('@') + 1); // none: from its start
    return lower(host.substr(0, host.find(':')));
}

bool isWebAddress(std::string_view address) {
    const std::string scheme = lower(address.substr(0, address.find("://")));
    const bool isClean = std::none_of(address.begin(), address.end(), [](char c) { return c >= 0 && c < ' '; });
    return isClean && (scheme == "http" || scheme == "https") && !hostOf(address).empty();
}
bool isOurs(std::string_view address) {
    const std::string host = hostOf(address);
    return host == hostOf(WEBSITE) || host == hostOf(FORUM);
}
}

void openPage(std::string_view address, bool login) {
    if (!isWebAddress(address)) return Files::LogError("Not a web address: " + commandText(address));
    open_url(address, login && isOurs(address));
}
