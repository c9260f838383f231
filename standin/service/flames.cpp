#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "standin/launch.h"
#include "standin/service/items.h"
#include "standin/service/server.h"
#include <fstream>
#include <iterator>

// Flames on the server, which players find by a name or an id.

namespace {

enum { ID, NAME, FORGER, OWNER, DATE, PRICE, SETTINGS, VALUES };

std::vector<Line> all() {
    std::ifstream in(launch.game / "service/flames.txt");
    std::vector<Line> flames;
    for (const std::string& line : explode(std::string(std::istreambuf_iterator<char>(in), {}), "\n"))
        if (Line flame = explode(line, "\t"); flame.size() == VALUES && flame[ID][0] != '#')
            flames.push_back(std::move(flame));
    return flames;
}

std::string find(const std::string& query) {
    std::string reply;
    for (const auto& [section, value] :
         {std::pair("SEARCHNAMES;", int(NAME)), {"SEARCHFORGER;", int(FORGER)}, {"SEARCHOWNER;", int(OWNER)}}) {
        reply += section + std::string("\n");
        for (const Line& flame : all()) {
            const std::string of = lower(flame[size_t(value)]);
            if (value == NAME ? of.find(query) != of.npos : of == query)
                reply += flame[ID] + "\t" + flame[NAME] + "\t" + flame[FORGER] + "\t" + flame[OWNER] + "\t\n";
        }
    }
    return reply;
}

std::string describe(const std::string& id) {
    for (const Line& flame : all())
        if (flame[ID] == id)
            return "FLAME;" + flame[SETTINGS] + "\nFLAMENAME;" + flame[NAME] + "\nFLAMEFORGED;" + flame[FORGER] + " " +
                   flame[PRICE] + "\nFLAMEDATE;" + flame[DATE] + "\nFLAMEOWNER;" + flame[OWNER] + "\n";
    return "ERROR;There is no flame with this ID.";
}
}

std::optional<std::string> flames::answer(std::string_view request) {
    constexpr std::string_view search = "flame_search&search=", fetch = "flame_fetch_settings&flameid=";
    if (request.starts_with(search)) return find(lower(decoded(request.substr(search.size()))));
    if (request.starts_with(fetch)) return describe(decoded(request.substr(fetch.size())));
    return {};
}
