#include "engine/globals.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include "standin/service/network.h"
#include "standin/service/server.h"
#include <algorithm>
#include <array>

// What the fighter wears, as the file of his customs tells it.

namespace {

struct Kind {
    std::string_view category, before;
    int effectSlot = -1;
};
constexpr Kind kinds[] = {{"22", "FORCOL 0;0 ", 0},
                          {"2", "RELCOL 0;0 ", 1},
                          {"20", "GRADCOL1 0;0 ", 2},
                          {"21", "GRADCOL2 0;0 "},
                          {"5", "BODCOL 0;0 0 1 "}};

// By BODYPARTS, as the customs' pictures are called. An item names its part in words: "left hand".
constexpr std::array<std::string_view, 21> parts{"head",     "breast",    "chest",  "stomach",  "groin",     "r_pec",
                                                 "r_biceps", "r_triceps", "l_pec",  "l_biceps", "l_triceps", "r_hand",
                                                 "l_hand",   "r_butt",    "l_butt", "r_thigh",  "l_thigh",   "l_leg",
                                                 "r_leg",    "r_foot",    "l_foot"};
std::string pictureOf(const std::string& part) {
    const size_t blank = part.find(' ');
    return blank == part.npos ? part : part.substr(0, 1) + "_" + part.substr(blank + 1);
}
}

void wear(const std::vector<Line>& items) {
    constexpr std::string_view bodyTextures = "54";
    const std::string customs = "custom/" + lower(account::service.nick) + "/";
    std::vector<std::string> files;
    std::string lines, worn = "TEXBODY 0;";
    std::array<bool, parts.size()> isTextured = {};
    for (const Line& item : items) {
        if (item[ACTIVE] != "1") continue;
        const Line sold = soldAs(item[ITEMID]);
        for (const Kind& kind : kinds) {
            if (sold[CATEGORY] != kind.category) continue;
            lines += std::string(kind.before) + sold[COLOR] + "\n";
            if (kind.effectSlot >= 0) lines += effects::lineFor(kind.effectSlot, item);
        }
        const auto part = std::ranges::find(parts, pictureOf(item[PART]));
        const auto picture = sold[CATEGORY] == bodyTextures
                                 ? server::file("data/textures/store/inventory/" + item[INVENTID] + ".tga")
                                 : std::nullopt;
        if (!picture || part == parts.end()) continue;
        isTextured[size_t(part - parts.begin())] = true;
        files.push_back(customs + std::string(*part) + ".tga");
        network::serve(files.back(), picture);
    }
    for (const bool one : isTextured) worn += one ? " 0" : " 1";
    files.push_back(customs + "item.dat"); // the last one: by then the pictures are there
    network::serve(files.back(), lines + worn + "\n");
    network::download(files);
}
