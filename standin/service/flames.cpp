/*
 * Answers two requests about forged flames, a search and a fetch by id, from a text file that is
 * read anew each time. The start of the request decides which it is, and the rest, once decoded,
 * is the query or the id. Other requests get no answer, so that the caller can try elsewhere.
 */
#include "client/base/helpers.h"
#include "client/base/outside.h"
#include "standin/service/items.h"
#include "standin/service/server.h"

// Flames on the server, which players find by a name or an id.

namespace {

struct Forged {
    std::string id, name, forger, owner, date, price, settings;
};

std::vector<Forged> forgedFlames() {
    std::vector<Forged> flames;
    // A line needs values up to place 6, so shorter ones are skipped.
    for (const Line& line : linesWith(server::kept("service/flames.txt").value_or(""), 6))
        flames.push_back({line[0], line[1], line[2], line[3], line[4], line[5], line[6]});
    return flames;
}

std::string findFlames(const std::string& query) {
    std::string reply;
    for (const auto& [section, value] : {std::pair("SEARCHNAMES;", &Forged::name),
                                         {"SEARCHFORGER;", &Forged::forger},
                                         {"SEARCHOWNER;", &Forged::owner}}) {
        // Each section's heading is sent even if no flame follows.
        reply += section + std::string("\n");
        for (const Forged& flame : forgedFlames()) {
            // A name matches by a part of it, forger and owner only as a whole. The query comes in
            // lower case from answer, so the value has to be lowered too.
            const std::string of = lower(flame.*value);
            if (value == &Forged::name ? of.find(query) != of.npos : of == query)
                reply += flame.id + "\t" + flame.name + "\t" + flame.forger + "\t" + flame.owner + "\t\n";
        }
    }
    return reply;
}

std::string describeFlame(const std::string& id) {
    for (const Forged& flame : forgedFlames())
        if (flame.id == id)
            return "FLAME;" + flame.settings + "\nFLAMENAME;" + flame.name + "\nFLAMEFORGED;" + flame.forger + " " +
                   flame.price + "\nFLAMEDATE;" + flame.date + "\nFLAMEOWNER;" + flame.owner + "\n";
    return "ERROR;There is no flame with this ID.";
}
}

std::optional<std::string> flames::answer(std::string_view request) {
    constexpr std::string_view search = "flame_search&search=", fetch = "flame_fetch_settings&flameid=";
    if (request.starts_with(search)) return findFlames(lower(decoded(request.substr(search.size()))));
    if (request.starts_with(fetch)) return describeFlame(decoded(request.substr(fetch.size())));
    return {};
}
