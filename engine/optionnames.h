#pragma once
#include <string_view>

// The names of all options. Only who keeps them reads this, so that a new one builds little anew.
namespace GameOption {
// clang-format off
inline constexpr std::string_view all[] = {
    "altimeter", "speedometer", "damagemeter", "scoringmeter", "hud", "gui", "score", "timer", "chat", "spectator",
    "debug", "name", "emote", "shout", "button", "text", "hint", "feedback", "message", "info", "replayspeed", "cursor",
    "p4", "p3", "uke", "tori", "blood", "sound", "mousebuttons", "backgroundclick", "rumble", "music", "smartcam",
    "width", "height", "antialiasing", "benchmark", "fullscreen", "autosave", "rememberrules", "autoupdate", "bruise",
    "motionblur", "bloodstains", "exhibition", "reflection", "smoothcam", "framerate", "avatar", "fluid", "softshadow",
    "ambientocclusion", "bumpmapping", "bodytextures", "depthoffield", "anaglyphic", "shaders", "noreload", "equipment",
    "money", "turnalert", "beginner", "animatedhead", "floortexture", "fixedframerate", "particles", "trails",
    "keyframes", "ghostcache", "replaycache", "sysreplaycache", "bloodstainremove", "chatcache", "filesort",
    "raytracing", "hair", "obj", "grip", "flag", "dl", "hairquality", "language", "languagesteam", "worldshader",
    "effects", "ghostenvobj", "realtimeghost", "newshopitem", "matchmakerx", "matchmakery", "matchmakerhidden",
    "chatfocus", "clanuipopup", "gleeinit", "blur", "newmenu", "memsize", "matchmakechat", "discordjoin", "comicfx",
    "highdpi", "keyboardlayout", "focuscam", "personal", "tooltip", "movememory", "soundvolume", "musicvolume",
    "voicevolume", "chattoggle", "voicetoggle", "chatcensor", "objshadow", "showbroadcast", "uilight", "menudebug",
    "jointflash", "grnewgame", "replayhudtoggle", "borderless", "dpiscale", "playertext", "dpiawareness", "itemeffects",
    "usagestats", "jointobjopacity", "systemcursor", "invertedcam", "camerafocus", "mipmaplevels", "tooltipmode",
    "camerasensitivityh", "camerasensitivityy", "ghostobj", "scrollcontrols", "keyframesavemode",
    "effectsvariablespeed", "aidifficulty"};
// clang-format on
}
