#include "client/base/text.h"
#include "engine/options.h"
#include "standin/journal.h"
#include "standin/settings/settings.h"
#include "standin/talk/words.h"
#include <algorithm>
#include <array>

namespace {
using namespace ShaderOptionId;

struct Setting {
    std::string_view name; // as shader files write it
    Color value;           // of default.inc
};
constexpr Setting defaults[] = {{"background_color", {0.91, 0.94, 0.97, 1}},
                                {"mirror_color", {1, 1, 1, 1}},
                                {"floor_color", {0.95, 0.95, 0.95, 1}},
                                {"sunshine_color", {1, 0.98, 0.94, 1}},
                                {"ambient_color", {0.53, 0.54, 0.565, 1}},
                                {"fog_distance", {30, 0, 0, 0}},
                                {"sharp_shadow", {0, 0, 0, 0}},
                                {"sky_on", {1, 0, 0, 0}},
                                {"ambient_light_dir", {0, 0, 1, 0}},
                                {"sun_light_dir", {0.50, 0.30, 0.80, 0}},
                                {"sunbeam_color", {1, 0.93, 0.80, 1}},
                                {"sun_color", {1, 0.96, 0.88, 1}},
                                {"sky_color", {0.50, 0.69, 0.90, 1}},
                                {"polar_light_color", {0.85, 0.90, 0.97, 1}},
                                {"polar_light_dir", {0, 0, 1, 0}},
                                {"sky_blend_power", {0.5, 0, 0, 0}},
                                {"custom_color_text", {0.05, 0.05, 0.05, 1}},
                                {"custom_color_text_bg", {0.98, 0.98, 0.96, 1}},
                                {"custom_color_text_sel", {0.67, 0.11, 0.11, 1}},
                                {"custom_color_text_disabled", {0.55, 0.55, 0.55, 1}},
                                {"custom_color_menu_text", {0.99, 0.98, 0.95, 1}},
                                {"custom_color_menu_text_bg", {0.61, 0.11, 0.11, 1}},
                                {"custom_color_menu_text_sel", {0.97, 0.89, 0.25, 1}},
                                {"custom_color_menu_text_disabled", {0.80, 0.62, 0.62, 1}},
                                {"custom_color_msg_notype", {0.13, 0.10, 0.19, 1}},
                                {"custom_color_msg_whisper", {0.48, 0.10, 0.52, 1}},
                                {"custom_color_msg_server", {0.32, 0.37, 0.43, 1}},
                                {"custom_color_msg_srvurl", {0.05, 0.35, 0.75, 1}},
                                {"custom_color_msg_ingame", {0.20, 0.38, 0.14, 1}},
                                {"custom_color_msg_gamurl", {0.03, 0.42, 0.58, 1}},
                                {"custom_color_msg_user", {0.16, 0.13, 0.10, 1}},
                                {"custom_color_msg_player", {0.45, 0.08, 0.08, 1}},
                                {"custom_color_msg_url", {0.12, 0.28, 0.80, 1}},
                                {"custom_color_msg_urlsel", {0.76, 0.18, 0.08, 1}}};
static_assert(std::size(defaults) == NUM_SHADER_OPTIONS);

using Values = std::array<Color, NUM_SHADER_OPTIONS>;

void read(Values& values, std::string_view line) {
    const std::string name = lower(takeWord(line));
    const auto setting = std::ranges::find(defaults, name, &Setting::name);
    const auto a = parseNumber(takeWord(line)), b = parseNumber(takeWord(line)), c = parseNumber(takeWord(line)),
               d = parseNumber(line);
    if (setting != std::end(defaults) && a && b && c && d) values[setting - defaults] = {*a, *b, *c, *d};
}

std::optional<Values> load(std::string_view name) {
    const auto lines = linesOfFile("data/shader/" + std::string(name));
    if (lines.empty() && name != "default.inc") return {};
    Values values;
    std::ranges::transform(defaults, values.begin(), &Setting::value);
    for (const std::string& line : lines) read(values, line);
    return values;
}

Values& current() {
    static Values values = load(settings().worldShader).value_or(*load("default.inc"));
    return values;
}
}

bool load_world_shader(std::string_view name) {
    const auto values = load(name);
    if (!values) return false;
    current() = *values;
    settings().worldShader = name;
    return true;
}

Color get_shader_option(int id) { return id >= 0 && id < NUM_SHADER_OPTIONS ? current()[id] : Color{0, 0, 0, 0}; }
bool set_shader_option(int id, const Color& value, bool rebuildSky, int skyResolution) {
    journal::call("set_shader_option", id, value, rebuildSky, skyResolution);
    if (id < 0 || id >= NUM_SHADER_OPTIONS) return false;
    current()[id] = value;
    return true;
}
