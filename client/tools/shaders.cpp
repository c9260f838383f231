#include "client/base/helpers.h"
#include "client/tools/internal.h"

const std::vector<ShaderOption>& Atmospheres::SHADER_OPTIONS() {
    static const std::vector<ShaderOption> options = {
        {.name = "BACKGROUND_COLOR", .skyreload = true},
        {.name = "MIRROR_COLOR"},
        {.name = "FLOOR_COLOR", .names = {"R", "G", "B", "A"}},
        {.name = "SUNSHINE_COLOR"},
        {.name = "AMBIENT_COLOR"},
        {.name = "FOG_DISTANCE", .names = {"Distance"}, .minValue = -50, .maxValue = 50},
        {.name = "SHARP_SHADOW", .names = {"Enable"}, .boolean = true},
        {.name = "SKY_ON", .names = {"Enable"}, .boolean = true},
        {.name = "AMBIENT_LIGHT_DIR", .names = {"X", "Y", "Z"}},
        {.name = "SUN_LIGHT_DIR", .names = {"X", "Y", "Z"}, .skyreload = true},
        {.name = "SUNBEAM_COLOR", .skyreload = true},
        {.name = "SUN_COLOR", .skyreload = true},
        {.name = "SKY_COLOR", .skyreload = true},
        {.name = "POLAR_LIGHT_COLOR", .skyreload = true},
        {.name = "POLAR_LIGHT_DIR", .skyreload = true},
        {.name = "SKY_BLEND_POWER", .names = {"Power"}, .skyreload = true},
        {.name = "CUSTOM_COLOR_TEXT"},
        {.name = "CUSTOM_COLOR_TEXT_BG"},
        {.name = "CUSTOM_COLOR_TEXT_SEL"},
        {.name = "CUSTOM_COLOR_TEXT_DISABLED"},
        {.name = "CUSTOM_COLOR_MENU_TEXT"},
        {.name = "CUSTOM_COLOR_MENU_TEXT_BG"},
        {.name = "CUSTOM_COLOR_MENU_TEXT_SEL"},
        {.name = "CUSTOM_COLOR_MENU_TEXT_DISABLED"},
        {.name = "CUSTOM_COLOR_MSG_NOTYPE"},
        {.name = "CUSTOM_COLOR_MSG_WHISPER"},
        {.name = "CUSTOM_COLOR_MSG_SERVER"},
        {.name = "CUSTOM_COLOR_MSG_SRVURL"},
        {.name = "CUSTOM_COLOR_MSG_INGAME"},
        {.name = "CUSTOM_COLOR_MSG_GAMURL"},
        {.name = "CUSTOM_COLOR_MSG_USER"},
        {.name = "CUSTOM_COLOR_MSG_PLAYER"},
        {.name = "CUSTOM_COLOR_MSG_URL"},
        {.name = "CUSTOM_COLOR_MSG_URLSEL"},
    };
    return options;
}

std::string Atmospheres::shaderText() {
    std::string text;
    for (size_t id = 0; id < SHADER_OPTIONS().size(); ++id) {
        const Color value = get_shader_option(int(id));
        text += lower(SHADER_OPTIONS()[id].name);
        for (const double part : {value.r, value.g, value.b, value.a}) text += " " + num(part);
        text += "\n";
    }
    return text;
}
