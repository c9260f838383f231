#include "client/menu/defines.h"

constexpr PicturePath MV_MENU_GAME_LOGO = "../textures/menu/logos/morvanta_modern_small.tga",
                      MV_MENU_GAME_TITLE = "../textures/menu/logos/morvantagametitle_modern.tga",
                      MV_MENU_USERBAR_MAIN = "../textures/menu/general/topbarbgmain.tga",
                      MV_MENU_USERBAR_WIDE = "../textures/menu/general/topbarbgmainwide.tga",
                      MV_MENU_BLOODSPLATTER_LEFT = "../textures/menu/general/bloodsplatleft.tga",
                      MV_MENU_BLOODSPLATTER_RIGHT = "../textures/menu/general/bloodsplatright.tga",
                      MV_MENU_BOTTOM_SMUDGE_BIG = "../textures/menu/general/bottomsmudgebig.tga",
                      MV_MENU_BOTTOM_SMUDGE_MEDIUM1 = "../textures/menu/general/bottomsmudgemedium1.tga",
                      MV_MENU_BOTTOM_SMUDGE_MEDIUM2 = "../textures/menu/general/bottomsmudgemedium2.tga",
                      MV_MENU_QUIT_BUTTON = "../textures/menu/general/buttons/quit.tga",
                      MV_MENU_SETTINGS_BUTTON = "../textures/menu/general/buttons/settings.tga",
                      MV_MENU_FRIENDS_BUTTON = "../textures/menu/general/buttons/friends.tga",
                      MV_MENU_NOTIFICATIONS_BUTTON = "../textures/menu/general/buttons/notifications.tga",
                      MV_MENU_DISCORD_BUTTON = "../textures/menu/general/buttons/discord.tga",
                      MV_MENU_BOUNTY_BUTTON = "../textures/menu/general/buttons/bounty.tga",
                      MV_MENU_BUTTON_CROSSWHITE = "../textures/menu/general/buttons/crosswhite.tga";

constexpr int MENU_VERSION = 241029;
