#include "standin/service/server.h"
#include "client/base/outside.h"
#include "client/base/text.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/battlepass.h"
#include "standin/service/bounties.h"
#include "standin/service/championship.h"
#include "standin/service/entries.h"
#include "standin/service/inbox.h"
#include "standin/service/inventory.h"
#include "standin/service/items.h"
#include "standin/service/market.h"
#include "standin/service/quests.h"
#include "standin/service/uploads.h"
#include <algorithm>
#include <charconv>

namespace fs = std::filesystem;

namespace {

// A request text is made of parts with "&" between them: "bountystats&username=ann".
struct Part {
    std::string name;
    std::optional<std::string> value;
};
using Parts = std::vector<Part>;

Parts partsOf(std::string_view request) {
    Parts parts;
    for (size_t from = 0; from <= request.size();) {
        const size_t end = std::min(request.find('&', from), request.size());
        const std::string_view part = request.substr(from, end - from);
        const size_t equals = part.find('=');
        parts.push_back({std::string(part.substr(0, equals)), {}});
        if (equals != part.npos) parts.back().value = decoded(part.substr(equals + 1));
        from = end + 1;
    }
    return parts;
}
// Any other call has its arguments for parts.
Parts partsOf(const Call& call) {
    if (call.name.starts_with("download_server_") || call.name == "download_market_info") return partsOf(call.args[0]);
    Parts parts;
    for (const std::string& arg : call.args) parts.push_back({arg, {}});
    return parts;
}
std::string valueOf(const Parts& parts, std::string_view name) {
    const auto part = std::ranges::find(parts, name, &Part::name);
    return part == parts.end() ? "" : part->value.value_or("");
}

// The reply's file is found by the request: first by all of its parts, with their values and without, then by all but
// the last, and so on down to the call's own.
std::optional<std::string> replyTo(const Call& call) {
    const fs::path replies = launch.game / "service/replies";
    std::vector<std::string> names;
    for (Parts parts = partsOf(call); !parts.empty(); parts.pop_back()) {
        std::string whole, bare;
        for (const Part& part : parts) {
            whole += (whole.empty() ? "" : "&") + part.name + (part.value ? "=" + *part.value : "");
            bare += (bare.empty() ? "" : "&") + part.name;
        }
        for (const std::string& name : {whole, bare})
            if (isPathName(name)) names.push_back(call.name + "/" + name);
    }
    names.push_back(call.name);
    for (const std::string& name : names)
        if (auto text = folder::contentOf(replies / (name + ".txt"))) {
            if (text->ends_with('\n')) text->pop_back();
            return text;
        }
    return {};
}

// Requests that bring one file, which one of their values names.
struct Named {
    std::string_view action, value, before, after;
};
constexpr Named named[] = {{"get_icon", "itemid", "data/textures/store/items/", ".tga"},
                           {"customtexture", "invid", "data/textures/store/inventory/", ".tga"},
                           {"get_event_image", "name", "data/textures/menu/promo/", ""},
                           {"get_event_replay", "name", "replay/system/events/", ".rpl"}};

std::vector<std::string> fileNamed(std::string_view before, const std::string& name, std::string_view after) {
    if (!isPathBelow(name)) return {};
    return {std::string(before) + name + std::string(after)};
}

// An item's id, perhaps with "_" and a level.
std::vector<std::string> modelFiles(const std::string& item) {
    if (!isPathName(item)) return {};
    const std::string models = "data/models/store/";
    return {models + item + ".obj", models + item.substr(0, item.find('_')) + "_obj.tga"};
}

// Tutorials have numbers, events have names.
std::vector<std::string> stepFiles(const std::string& id, const std::string& language) {
    if (!isPathName(id)) return {};
    const bool isTutorial = parseNumber(id).has_value();
    const std::string steps = (isTutorial ? "data/tutorials/tutorial" : "data/script/events/") + id;
    std::vector<std::string> files = {steps + ".dat", steps + "_english.txt"};
    if (isPathName(language) && language != "english") files.push_back(steps + "_" + language + ".txt");
    if (!isTutorial) files.push_back("data/mod/system/events/" + id + ".mvm");
    return files;
}

// The owner of the featured shop, from the reply's entry "USER 0;ann".
std::string featuredOwner(std::string_view reply) {
    const size_t semicolon = reply.find(';', reply.find("USER"));
    if (semicolon == reply.npos) return "";
    reply.remove_prefix(semicolon + 1);
    return std::string(reply.substr(0, reply.find('\t')));
}
}

std::string server::valueIn(std::string_view request, std::string_view name) { return valueOf(partsOf(request), name); }

std::vector<std::string> server::announced(const Call& call, std::string_view reply) {
    if (call.name != "download_server_file") return {};
    const Parts parts = partsOf(call);
    const std::string& action = parts[0].name;
    if (call.args[1] == "1") return modelFiles(action);
    if (action == "news") return {"data/news.txt"};
    if (action.starts_with("tutorial_")) return stepFiles(action.substr(9), valueOf(parts, "language"));
    if (action == "marketplace") {
        const std::string owner = lower(valueOf(parts, "user"));
        return fileNamed("data/textures/store/market/", owner.empty() ? featuredOwner(reply) : owner, ".tga");
    }
    for (const Named& kind : named)
        if (kind.action == action) return fileNamed(kind.before, valueOf(parts, kind.value), kind.after);
    return {};
}

std::optional<std::string> server::file(std::string_view path) {
    if (path == "data/inventory.txt") return inventory::file();
    if (path == "data/quest.txt") return quests::file();
    if (path == "data/quests_global.dat") return quests::globalFile();
    constexpr std::string_view textures = "data/textures/store/inventory/";
    if (path.starts_with(textures))
        if (auto uploaded = inventory::texture(path.substr(textures.size()))) return uploaded;
    constexpr std::string_view shops = "data/textures/store/market/";
    std::string shop; // whose picture has two names
    if (path.starts_with(shops)) {
        if (auto uploaded = market::picture(path.substr(shops.size()))) return uploaded;
        path = shop = lower(path);
    }
    if (auto text = folder::contentOf(launch.game / "service/files" / path)) return text;
    return folder::contentOf(fs::path(MORVANTA_PICTURES) / "service/files" / path); // drawn by the build
}

std::optional<std::string> server::kept(std::string_view path) {
    if (auto changed = folder::read(path)) return changed;
    return folder::find(path) ? folder::contentOf(launch.game / path) : std::nullopt;
}

network::Answer server::answer(const Call& call) {
    if (const auto text = account::answer(call)) return {*text};
    if (const auto text = inventory::answer(call)) return {*text};
    if (const auto text = battlepass::answer(call)) return {*text};
    if (const auto text = bounties::answer(call)) return {*text};
    if (const auto text = market::answer(call)) return {*text};
    if (const auto text = quests::answer(call)) return {*text};
    if (const auto text = championship::answer(call)) return {*text};
    if (const auto text = inbox::answer(call)) return {*text};
    if (const auto text = uploads::answer(call)) return {*text};
    if (const auto text = entries::answer(call)) return {*text};
    if (const auto text = replyTo(call)) return {*text};
    if (const auto text = flames::answer(call.args.empty() ? "" : call.args[0])) return {*text};
    const auto unanswered = [&] {
        std::string text = "no reply to " + call.name;
        for (const std::string& arg : call.args) text += " " + arg;
        log_line(text);
    };
    if (call.name != "download_server_file") return unanswered(), network::Answer{};
    const bool any =
        std::ranges::any_of(announced(call, ""), [](const std::string& path) { return file(path).has_value(); });
    if (!any) unanswered();
    return {any ? "SUCCESS 0;" : "ERROR 0;There is no such file"};
}
