#pragma once
#include <string>
#include <string_view>
#include <vector>

// Downloads put files into the game's folder, beside the network task. Each file that arrives raises
// "downloader_complete" with its path and can be read by then. A file whose copy is current is never queued.

std::vector<std::string> get_downloads(); // a text for each queued file, which contains its path
void clear_download();                    // empties the queue; a running download goes on

void download_morvashop();                               // data/store.txt, data/store_obj.txt
void download_inventory(std::string_view name = {});     // data/inventory.txt; with a name data/uinvent.tmp
void download_clan();                                    // data/clans.txt, clanlevels.txt and clanachievements.txt
void download_clan_logo(int clan);                       // data/textures/clans/ID.tga
void download_quest(std::string_view name);              // data/quest.txt
void download_global_quests();                           // data/quests_global.dat
void download_head(std::string_view name);               // custom/NAME/head.tga and item.dat, the name in lower case
void download_mod(std::string_view name);                // data/mod/downloads/NAME.mvm
void download_replay(int replay, std::string_view name); // replay/downloads/NAME.rpl
