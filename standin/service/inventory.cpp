/*
 * Keeps the player's items as lines of tab-separated values and carries out what the client asks
 * to do with them. A change goes the same way each time: owned reads the lines, a helper alters
 * that copy, and saveItems writes the whole list and lets the fighter's customs follow. A copy
 * that isn't saved has no effect. The functions for reading, writing and finding lines serve the
 * effects and flames as well. Items are known by their inventory id, while a separate item id
 * leads to their entry in the store.
 */
#include "standin/service/inventory.h"
#include "client/base/helpers.h"
#include "client/tools/tools.h"
#include "standin/folder.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include "standin/service/server.h"
#include <array>

namespace {

std::string ownedFile() { return account::file(".inventory.txt"); }
std::vector<Line> owned() { return linesWith(inventory::file(), OWNED_VALUES, "INVITEM"); }

// Wearing belongs to each save, since the customs follow from the lines. A change written without
// it would leave the fighter with his old look.
void saveItems(const std::vector<Line>& items) {
    folder::write(ownedFile(), written(items));
    wear(items);
}

// ---- Actions

int nextId(const std::vector<Line>& items) {
    // The first id given is 101, and later ones are one above the highest in the list: 101 and 107
    // lead to 108.
    double last = 100;
    for (const Line& item : items) last = std::max(last, numberOr(item[INVENTID], 0));
    return int(last) + 1;
}
Line newItem(int inventid, std::string_view item) {
    // A line prepared for this item is preferred to one made from the store, and only its
    // inventory id is replaced.
    for (Line& line : linesWith(server::kept("service/newitems.txt").value_or(""), OWNED_VALUES, "INVITEM"))
        if (line[ITEMID] == item) {
            line[INVENTID] = num(inventid);
            return std::move(line);
        }
    const Line sold = soldAs(item);
    // Places 0 to 24 are filled, as owned skips shorter lines. The last one is emptied below, so
    // the written line ends in a tab.
    Line line(OWNED_VALUES + 1, "0");
    line[0] = "INVITEM";
    line[INVENTID] = num(inventid);
    line[ITEMID] = item;
    line[ACTIVATEABLE] = sold[INGAME];
    // Only something with contents in the store can be unpacked, and unpack checks this value
    // again.
    line[UNPACKABLE] = sold[CONTENTS].empty() || sold[CONTENTS] == "0" ? "0" : "1";
    line.back().clear();
    return line;
}

// Most kinds of things are worn one at a time, or one on each part of the body.
void activate(std::vector<Line>& items, const std::string& id) {
    constexpr std::array<std::string_view, 6> together{"50", "59", "71", "74", "75", "82"};
    Line* item = withId(items, id);
    if (!item) return;
    const std::string category = soldAs((*item)[ITEMID])[CATEGORY];
    // Takes off what has the same category and the same part, unless the category is one of those
    // worn together. The item itself may be switched off here too, so it is switched on after the
    // loop.
    for (Line& other : items)
        if (!in_array(category, together) && other[ACTIVE] == "1" && other[PART] == (*item)[PART] &&
            soldAs(other[ITEMID])[CATEGORY] == category)
            other[ACTIVE] = "0";
    (*item)[ACTIVE] = "1";
}
void setWorn(std::vector<Line>& items, const std::string& id, bool isWorn) {
    // The id may be that of a set: the items that name it as theirs are put on or taken off with
    // it. An id that no item has is passed over.
    std::vector<std::string> ids{id};
    for (const Line& item : items)
        if (item[SET] == id) ids.push_back(item[INVENTID]);
    for (const std::string& one : ids)
        if (isWorn)
            activate(items, one);
        else if (Line* item = withId(items, one))
            (*item)[ACTIVE] = "0";
}
void unpack(std::vector<Line>& items, const std::string& id) {
    const Line* pack = withId(items, id);
    if (!pack || (*pack)[UNPACKABLE] != "1") return;
    // Copied before the pack is erased, since pack points into the list.
    const Line sold = soldAs((*pack)[ITEMID]);
    std::erase_if(items, [&](const Line& item) { return item[INVENTID] == id; });
    // nextId is asked again for each piece, after the one before was added, so the pieces get
    // different ids.
    for (const std::string& item : explode(sold[CONTENTS], " "))
        if (!item.empty()) items.push_back(newItem(nextId(items), item));
}

// "12;15;2500;0": the items, the price and the level, or 0 for the next one.
std::string upgrade(std::vector<Line>& items, std::vector<std::string> values) {
    if (values.size() < 3) return "ERROR 0;Nothing to upgrade";
    // Price and level stand at the end and are read before the resize cuts them off, which leaves
    // only ids: 12 and 15 in the example.
    const std::string level = values.back();
    const double price = numberOr(values[values.size() - 2], 0);
    if (!account::pay(&PlayerMasterInfo::qc, int(price))) return "ERROR 0;You can't afford this upgrade";
    values.resize(values.size() - 2);
    // With a highest level of 3, "0" gives level 4 and raises the highest to 4, while "2" sets
    // level 2 and leaves the highest at 3.
    for (const std::string& id : values)
        if (Line* item = withId(items, id)) {
            (*item)[LEVEL] = level == "0" ? num(numberOr((*item)[MAX_LEVEL], 0) + 1) : level;
            if (numberOr((*item)[LEVEL], 0) > numberOr((*item)[MAX_LEVEL], 0)) (*item)[MAX_LEVEL] = (*item)[LEVEL];
        }
    return "SUCCESS 0;";
}

// "Dragon;15500;4 30 100 ...": the name, the price and the settings.
std::string forge(std::vector<Line>& items, const std::vector<std::string>& values) {
    // The last number of the reply tells the client what went wrong: 5 for a wrong count of
    // values, 2 for a failed payment. A success has 0 and the new id there.
    if (values.size() != 3) return "GATEWAY 0; 1 5";
    if (!account::pay(&PlayerMasterInfo::qc, wholeNumber(values[1], 1'000'000'000, -1))) return "GATEWAY 0; 1 2";
    Line flame = newItem(nextId(items), "936");
    flame[FLAME_NAME] = values[0];
    flame[FLAME_ID] = flame[INVENTID];
    flame[FLAME] = values[2];
    // The first number of the settings chooses the part of the body: "4 30 100" is looked up as 4.
    flame[PART] = lower(Flames::bodyPartName(wholeNumber(values[2].substr(0, values[2].find(' ')))));
    items.push_back(flame);
    return "GATEWAY 0; 0 " + flame[INVENTID];
}

std::string changeItems(int action, const std::string& data) {
    // The numbers come from the client's dialog, so their order must stay. A new action also has
    // to raise the limit in answer.
    enum {
        DEACTIVATE = 1,
        ACTIVATE,
        ADD_TO_SET,
        REMOVE_FROM_SET,
        UNPACK,
        UPGRADE,
        RESET_TEXTURE,
        FUSE,
        UPGRADE_EFFECT,
        PURGE
    };
    std::vector<Line> items = owned();
    const std::vector<std::string> values = explode(data, ";");
    std::string reply = "SUCCESS 0;";
    if (action == ACTIVATE || action == DEACTIVATE)
        for (const std::string& id : values) setWorn(items, id, action == ACTIVATE);
    else if (action == ADD_TO_SET || action == REMOVE_FROM_SET) {
        // "5 12;15" stores set 5 in the items 12 and 15. Both actions store what stands before the
        // blank, so the client names the set in either case.
        const size_t blank = data.find(' ');
        if (blank == data.npos) return "ERROR 0;Which set?";
        for (const std::string& id : explode(data.substr(blank + 1), ";"))
            if (Line* item = withId(items, id)) (*item)[SET] = data.substr(0, blank);
    } else if (action == UNPACK)
        unpack(items, data);
    else if (action == UPGRADE)
        reply = upgrade(items, values);
    else if (action == RESET_TEXTURE)
        textures::remove(data);
    else if (action == FLAME_DIALOG_FORGE)
        reply = forge(items, values);
    else if (action == FUSE)
        reply = effects::fuse(items, values);
    else if (action == UPGRADE_EFFECT)
        reply = effects::upgrade(items, data);
    else if (action == PURGE)
        if (Line* item = withId(items, data)) (*item)[EFFECTS] = "0";
    // Refused upgrades, fusions and forgings come here too, with the items as they were, and are
    // saved again unchanged.
    saveItems(items);
    return reply;
}
}

// Keeps lines that have more than last values, so callers may index up to last without a check.
// Lines that begin with # or lack the tag are left out.
std::vector<Line> linesWith(std::string_view text, size_t last, std::string_view tag) {
    std::vector<Line> lines;
    for (const std::string& line : explode(text, "\n"))
        if (Line cut = explode(line, "\t"); line.starts_with(tag) && !line.starts_with('#') && cut.size() > last)
            lines.push_back(std::move(cut));
    return lines;
}
std::string written(const std::vector<Line>& lines) {
    std::string text;
    for (const Line& line : lines) text += table::implode(line, "\t") + "\n";
    return text;
}
std::string dateToday() { return getTimeISO().substr(0, 10); }

Line soldAs(std::string_view item) {
    for (Line& line : linesWith(server::file("data/store.txt").value_or(""), SOLD_VALUES, "PRODUCT"))
        if (line[SOLD_ID] == item) return std::move(line);
    // An unknown item gets zeros in the places that are read here, so callers needn't check for
    // it: its category and contents are "0".
    return Line(SOLD_VALUES, "0");
}
// Gives nullptr if there is no such item. The pointer leads into the list, so it must not be used
// after a line was added or erased.
Line* withId(std::vector<Line>& items, std::string_view id) {
    const auto item = std::ranges::find_if(items, [id](const Line& line) { return line[INVENTID] == id; });
    return item == items.end() ? nullptr : &*item;
}

std::string inventory::file() {
    if (account::service.nick.empty()) return "";
    // The player's own file exists from his first save on, and from then on the starting set no
    // longer counts.
    if (const auto text = folder::read(ownedFile())) return *text;
    return server::kept("service/files/data/inventory.txt").value_or(""); // what a new account begins with
}

std::optional<std::string> inventory::texture(std::string_view file) {
    return file.ends_with(".tga") ? textures::of(std::string(file.substr(0, file.size() - 4))) : std::nullopt;
}

void inventory::dress() { wear(owned()); }

int inventory::add(int item) {
    std::vector<Line> items = owned();
    const int id = nextId(items);
    items.push_back(newItem(id, num(item)));
    saveItems(items);
    return id;
}

std::optional<Line> inventory::take(std::string_view id) {
    std::vector<Line> items = owned();
    const Line* item = withId(items, id);
    if (!item || (*item)[TRADEABLE] != "1" || (*item)[ACTIVE] == "1") return {};
    // A copy, because the item points into the list that the next line erases from.
    const Line taken = *item;
    std::erase(items, taken);
    saveItems(items);
    return taken;
}
void inventory::give(Line item) {
    std::vector<Line> items = owned();
    // The item needs a new id, as its old one may belong to something else in this list. Its set
    // is cleared too, because it named an id of the former owner's.
    item[INVENTID] = num(nextId(items));
    item[SET] = "0";
    items.push_back(std::move(item));
    saveItems(items);
}

std::optional<std::string> inventory::answer(const Call& call) {
    if (account::service.nick.empty()) return {};
    if (call.name == "open_dialog_box" && call.args.size() > 2) {
        const auto action = parseNumber(call.args[0]);
        // The last action in the enum of changeItems. Forging has a number of its own and is let
        // through beside the range.
        constexpr int last = 10;
        if (action && *action >= 1 && (*action <= last || *action == FLAME_DIALOG_FORGE))
            return changeItems(int(*action), call.args[2]);
    }
    if (call.name == "submit_texture_item_mode") {
        std::vector<Line> items = owned();
        Line* item = withId(items, call.args[0]);
        if (!item) return "ERROR 0;There is no such item";
        (*item)[LEVEL] = call.args[1];
        saveItems(items);
        return "GATEWAY 0; 0 0";
    }
    if (call.name == "upload_item_texture") {
        std::string reply = textures::take(call.args[0], call.args[1]);
        // An upload changes no line, so there is nothing to save, but the customs have to be made
        // again with the new picture.
        wear(owned());
        return reply;
    }
    if (call.name != "download_server_info") return {};
    const size_t idPlace = call.args[0].find("&invid=");
    if (idPlace == std::string::npos) return {};
    std::vector<Line> items = owned();
    // What follows "&invid=", 7 characters long, is taken up to the end as the id. For an id that
    // isn't owned, getitemid gives "0" and the effect details give no answer.
    const Line* item = withId(items, call.args[0].substr(idPlace + 7));
    if (call.args[0].starts_with("getitemid&")) return "ITEMID 0;" + (item ? (*item)[ITEMID] : "0");
    if (call.args[0].starts_with("effect_fuse_details&") && item) return effects::details(*item);
    return {};
}
