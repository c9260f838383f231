/*
 * Turns the words after a file's path into the pattern of its content, where an empty optional
 * stands for no file at all. A journey may write the pattern itself or ask for a sample. The
 * sample is the file in the game's folder if there is one, else the small one below whose ending
 * fits the path. The expectation "has" compares the outcome with the real file.
 */
#include "client/base/text.h"
#include "standin/folder.h"
#include "standin/journeys/play.h"
#include <algorithm>

using namespace std::string_literals;

namespace {

// Two samples below share this line, so a change to it changes both.
const std::string inventory = "INVITEM\t1\t11\t0\t0\t1\t0\t0\t0\t0\t1\t0\t0\t0\t0\t0\t0\t0\t0\t0\t0\t0\t0\t0\t\n";
// One red pixel.
const std::string png =
    "\211PNG\015\012\032\012\000\000\000\015IHDR\000\000\000\001\000\000\000\001\010\002\000\000\000"
    "\220wS\336\000\000\000\014IDATx\332c\370\317\300\000\000\003\001\001\000\367\003AC\000\000\000"
    "\000IEND\256B`\202"s;

// Small valid files, by their ending.
const std::pair<std::string_view, std::string> samples[] = {
    {"data/store.txt", "PRODUCT\t22\tForce Colors\t11\tNeptune Force\t0\t500\t0\t500\t0\t0\t0\t0\t0\t0\t1\t11\t0\t0\t"
                       "The color of your joints.\t\t\n"},
    {"data/store_obj.txt", "OBJ\t41\t0\t33\t255\t0\t0\t1\t0\tCrown\t\n"},
    {"data/inventory.txt", inventory},
    {"data/uinvent.tmp", inventory},
    {"data/news.txt", "NEWSID 0;1\nTITLE 0;News\nSUBTITLE 0;There is some\nIMAGE 0;news.tga\n"},
    {"data/clans.txt", "CLAN\t1\tFirst Clan\tone\t1\t1\t1\t100\t1\t0\t0\t1\tann\tann\t\t\t\t\n"},
    {"data/clanlevels.txt", "LEVEL\t1\t0\t10\t0\t\n"},
    {"data/clanachievements.txt", "ACHIEVEMENT\t1\tFounded\tThe clan is there\t\n"},
    {"data/quest.txt", "1\t1\t0\t10\t0\t0\t\t0\t0\t0\t100\t0\t\t0\t0\t0\t\t\n"},
    {"data/quests_global.dat", "1\t1\tTen fights\t10\t0\t0\t0\t1\t0\t100\t\t\n"},
    {"system/loginrewards.txt", "REWARD\t1\t0\t50\t0\t\nREWARD\t2\t0\t0\t2528\t\nREWARD\t3\t0\t0\t11\t\n"},
    {"/item.dat", "CLAN 0;0\n"},
    {".png", png},
    // two by two pixels: red, green, blue, white
    {".tga", "\0\0\2\0\0\0\0\0\0\0\0\0\2\0\2\0\x18\0"
             "\0\0\xff\0\xff\0\xff\0\0\xff\xff\xff"s},
    {".obj", "v 0 0 0\nv 1 0 0\nv 0 0 1\nvt 0 0\nvt 1 0\nvt 0 1\nvn 0 -1 0\nf 1/1/1 2/2/1 3/3/1\n"},
    {".mvm", "matchframes 500\nturnframes 10\n"},
    {".rpl", "FIGHTNAME 0; sample\nBOUT 0; Tori\nBOUT 1; Uke\nAUTHOR 0; Tori\nNEWGAME 0;classic.mvm\n"
             "FRAME 0; 0\nJOINT 0; 4 1 7 2\nFRAME 10; 0\nJOINT 0; 4 2\nGRIP 0; 1 0\n"}};
}

std::optional<std::string> journey::content(Words& words, std::string_view path) {
    if (words.take("none")) return {};
    if (!words.take("sample")) return words.pattern();
    const std::string name = lower(path);
    if (const auto shipped = folder::contentOf(launch.game / name)) return escaped(*shipped); // it begins without some
    // The first ending that fits wins, so a longer ending has to stand before a shorter one that
    // it ends with. With its slash, "/item.dat" fits custom/tori/item.dat but not
    // custom/myitem.dat.
    const auto sample = std::ranges::find_if(samples, [&](const auto& s) { return name.ends_with(s.first); });
    if (sample == std::end(samples)) throw JourneyError("there is no sample yet of a file like \"" + name + '"');
    // The outcome is read as a pattern, so a sample is escaped like the shipped file above. A
    // pattern from the journey goes out as it came.
    return escaped(sample->second);
}
