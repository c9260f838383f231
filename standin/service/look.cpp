/*
 * Dresses the player: from the items he has put on it builds the text of his customs file and
 * collects the pictures and models that go beside it. wear goes through the items once. The
 * store's record of an item decides by its category which lines it adds, while the owned item
 * gives what is personal, such as effects, flame or body part. Each file found is handed to the
 * network under its path in the customs folder, and a single download at the end asks for them
 * all.
 */
#include "client/base/helpers.h"
#include "client/base/text.h"
#include "engine/globals.h"
#include "standin/fight/appearance.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include "standin/service/network.h"
#include "standin/service/server.h"
#include <algorithm>
#include <array>

// What the fighter wears, as the file of his customs tells it.

namespace {

// One store category that only sets a colour: the sold colour is put after `before`. An effectSlot
// of -1 means that no effects line follows.
struct Kind {
    std::string_view category, before;
    int effectSlot = -1;
};
constexpr Kind kinds[] = {{"22", "FORCOL 0;0 ", 0}, {"2", "RELCOL 0;0 ", 1},  {"20", "GRADCOL1 0;0 ", 2},
                          {"21", "GRADCOL2 0;0 "},  {"5", "BODCOL 0;0 0 1 "}, {"1", "BLOODCOL 0; "},
                          {"11", "GHOSTCOL 0; "},   {"12", "DQCOL 0; "},      {"73", "HAIRCOL 0; "},
                          {"28", "TRAIL0 0; "},     {"27", "TRAIL1 0; "},     {"30", "TRAIL2 0; "},
                          {"29", "TRAIL3 0; "}};

// By BODYPARTS, as the customs' pictures are called. An item names its part in words: "left hand".
constexpr std::array<std::string_view, 21> parts{"head",     "breast",    "chest",  "stomach",  "groin",     "r_pec",
                                                 "r_biceps", "r_triceps", "l_pec",  "l_biceps", "l_triceps", "r_hand",
                                                 "l_hand",   "r_butt",    "l_butt", "r_thigh",  "l_thigh",   "l_leg",
                                                 "r_leg",    "r_foot",    "l_foot"};
// "left hand" becomes "l_hand", and "head" stays as it is. A name that isn't in parts finds no
// place, and wear leaves its picture out.
std::string pictureOf(const std::string& part) {
    const size_t blank = part.find(' ');
    return blank == part.npos ? part : part.substr(0, 1) + "_" + part.substr(blank + 1);
}

// The line of a worn model, as the store's file describes it at the item's level. Its files go among the customs.
std::string wearModel(const Line& item, const std::string& customs, std::vector<std::string>& files) {
    enum { MODEL = 1, PLACE, TINT, ALPHA, DYNAMIC, PARTLESS, OF_LEVEL, TEXTURED };
    // Level 0 counts as level 1, so such an item also fits the rows that are written for level 1.
    const std::string level = item[LEVEL] == "0" ? "1" : item[LEVEL];
    for (const Line& model : linesWith(server::file("data/store_obj.txt").value_or(""), TEXTURED)) {
        if (model[MODEL] != item[ITEMID]) continue;
        // A row of level 0 fits an item of whatever level. The first row that fits is the one
        // used.
        if (model[OF_LEVEL] != "0" && model[OF_LEVEL] != level) continue;
        const int place = int(numberOr(model[PLACE], -1));
        // A place out of range ends the search: there is no line, and no file is touched.
        if (place < 0 || place >= Look::firstOnFloor) return "";

        const std::string source = "data/models/store/" + item[ITEMID], target = customs + looks::modelName(place);
        // Only rows above level 1 have the level in the name of their source: level 3 reads
        // "_3.obj". The target is called ".obj" at each level, so a new level replaces the old
        // model.
        const std::string ending = numberOr(model[OF_LEVEL], 0) > 1 ? "_" + level + ".obj" : ".obj";
        // Texture and shape are looked up separately, as a model may lack one of them. What the
        // store lacks is removed from the customs, or the new model would be shown with a file of
        // the former one.
        for (const auto& [from, to] :
             {std::pair(source + "_obj.tga", target + "_obj.tga"), {source + ending, target + ".obj"}})
            if (auto content = server::file(from)) {
                files.push_back(to);
                network::serve(to, std::move(content));
            } else
                folder::remove(to); // of what he wore there before
        // Places from firstJoint on are counted anew from 0: firstJoint + 3 gives OBJJOINT3.
        const bool onJoint = place >= Look::firstJoint;
        const std::string tag = onJoint ? "OBJJOINT" + num(place - Look::firstJoint) : "OBJ" + num(place);
        return tag + " 0; 1 " + model[TINT] + " " + model[ALPHA] + " " + (model[TEXTURED] == "1" ? "1 " : "0 ") +
               model[DYNAMIC] + " " + model[PARTLESS] + " 0\n";
    }
    return "";
}

// Without a row for the player's clan there is no line at all, rather than an empty one.
std::string clanLine() {
    enum { ID = 1, TAG = 3 };
    const std::string id = num(account::service.clanid);
    for (const Line& clan : linesWith(server::file("data/clans.txt").value_or(""), TAG))
        if (clan[ID] == id) return "CLAN 0;" + id + " " + clan[TAG] + "\n";
    return "";
}
}

// With nothing put on, item.dat is still written, so taking off the last item also takes effect.
void wear(const std::vector<Line>& items) {
    constexpr std::string_view bodyTextures = "54", hairStyles = "72", models = "78";
    const std::string customs = "custom/" + lower(account::service.nick) + "/";
    std::vector<std::string> files;
    std::string lines, worn = "TEXBODY 0;";
    std::array<bool, parts.size()> isTextured = {};
    int flames = 0;
    for (const Line& item : items) {
        if (item[ACTIVE] != "1") continue;
        const Line sold = soldAs(item[ITEMID]);
        // Flames are numbered in the order of the items: the first is FLAME0, the second FLAME1.
        if (sold[CATEGORY] == "50") lines += "FLAME" + num(flames++) + " 0; " + item[FLAME] + "\n";
        for (const Kind& kind : kinds) {
            if (sold[CATEGORY] != kind.category) continue;
            lines += std::string(kind.before) + sold[COLOR] + "\n";
            if (kind.effectSlot >= 0) lines += effects::lineFor(kind.effectSlot, item);
        }
        if (sold[CATEGORY] == hairStyles)
            for (const std::string& strand :
                 explode(server::answer({"download_server_info", {"get_hair&itemid=" + item[ITEMID]}}).text, "\n"))
                lines += "HAIR 0; " + strand + "\n";
        if (sold[CATEGORY] == models) lines += wearModel(item, customs, files);
        const auto part = std::ranges::find(parts, pictureOf(item[PART]));
        // The picture goes by the owned item's own number, not by the store's, so two items of one
        // kind can have different pictures.
        const auto picture = sold[CATEGORY] == bodyTextures
                                 ? server::file("data/textures/store/inventory/" + item[INVENTID] + ".tga")
                                 : std::nullopt;
        if (!picture || part == parts.end()) continue;
        isTextured[size_t(part - parts.begin())] = true;
        files.push_back(customs + std::string(*part) + ".tga");
        network::serve(files.back(), picture);
    }
    // The flags are turned round: 0 stands for a part with a picture, 1 for one without. With only
    // the head textured the line reads "TEXBODY 0; 0 1 1" and so on, in the order of parts.
    for (const bool one : isTextured) worn += one ? " 0" : " 1";
    lines += clanLine();
    files.push_back(customs + "item.dat"); // the last one: by then the pictures are there
    network::serve(files.back(), lines + worn + "\n");
    network::download(files);
}
