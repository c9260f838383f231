// Draws an SVG file's pictures: every <svg id="PATH.tga"> in it becomes the file FOLDER/PATH.tga, of its own width and
// height in pixels. What stands beside them in the file is for whoever opens it in an editor.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <librsvg/rsvg.h>
#include <string>
#include <string_view>
#include <vector>

namespace fs = std::filesystem;

namespace {

struct Picture {
    std::string path;
    double x, y, width, height; // on the sheet
};
struct Sheet {
    std::vector<Picture> pictures;
    std::vector<std::string> included; // other drawings whose shapes it uses
    double width = 0, height = 0;
};

[[noreturn]] void fail(const std::string& file, const std::string& reason) {
    std::fprintf(stderr, "%s: %s\n", file.c_str(), reason.c_str());
    std::exit(1);
}

void takeElement(GMarkupParseContext*, const char* element, const char** names, const char** values, void* data,
                 GError**) {
    Sheet& sheet = *static_cast<Sheet*>(data);
    const auto text = [&](std::string_view wanted) -> std::string {
        for (int i = 0; names[i]; ++i)
            if (names[i] == wanted) return values[i];
        return {};
    };
    const auto number = [&](std::string_view wanted) { return std::atof(text(wanted).c_str()); };
    if (element == std::string_view("xi:include")) sheet.included.push_back(text("href"));
    if (element != std::string_view("svg")) return;
    if (!sheet.width) {
        sheet.width = number("width");
        sheet.height = number("height");
    }
    if (text("id").ends_with(".tga"))
        sheet.pictures.push_back({text("id"), number("x"), number("y"), number("width"), number("height")});
}

Sheet readSheet(const std::string& file) {
    char* content = nullptr;
    size_t length = 0;
    GError* error = nullptr;
    Sheet sheet;
    constexpr GMarkupParser parser{.start_element = takeElement};
    GMarkupParseContext* context = g_markup_parse_context_new(&parser, GMarkupParseFlags(0), &sheet, nullptr);
    if (!g_file_get_contents(file.c_str(), &content, &length, &error) ||
        !g_markup_parse_context_parse(context, content, gssize(length), &error))
        fail(file, error->message);
    g_markup_parse_context_free(context);
    g_free(content);
    return sheet;
}

struct Color {
    float r = 0, g = 0, b = 0, a = 0; // multiplied by the alpha
};
struct Pixels {
    int width, height;
    std::vector<Color> colors = std::vector<Color>(size_t(width) * size_t(height));
    Color& at(int x, int y) { return colors[size_t(y) * size_t(width) + size_t(x)]; }
};

// Gives clear pixels the colour of what is near them: or a picture that is shown larger or smaller has dark seams.
void spreadColors(Pixels& pixels) {
    if (pixels.colors.size() == 1) return;
    Pixels half{(pixels.width + 1) / 2, (pixels.height + 1) / 2};
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            const Color& from = pixels.at(x, y);
            Color& to = half.at(x / 2, y / 2);
            to = {to.r + from.r, to.g + from.g, to.b + from.b, to.a + from.a};
        }
    spreadColors(half);
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x)
            if (!pixels.at(x, y).a) pixels.at(x, y) = half.at(x / 2, y / 2);
}

void writeTga(const fs::path& file, cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    const unsigned char* data = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    const auto drawn = [&](int x, int y) {
        return reinterpret_cast<const std::uint32_t*>(data + size_t(y) * size_t(stride))[x];
    };
    Pixels pixels{width, height};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const std::uint32_t color = drawn(x, y);
            pixels.at(x, y) = {float(color >> 16 & 255), float(color >> 8 & 255), float(color & 255),
                               float(color >> 24)};
        }
    spreadColors(pixels);

    const auto low = [](int value) { return char(value & 255); };
    const auto high = [](int value) { return char(value >> 8); };
    constexpr char trueColor = 2, bits = 32, alphaBits = 8;
    std::string content{0, 0, trueColor, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    content += {low(width), high(width), low(height), high(height), bits, alphaBits};
    for (int y = height - 1; y >= 0; --y)
        for (int x = 0; x < width; ++x) {
            const Color& color = pixels.at(x, y);
            const auto channel = [&](float value) {
                return char(color.a > 0 ? std::min(std::lround(value * 255 / color.a), 255L) : 255);
            };
            content += {channel(color.b), channel(color.g), channel(color.r), char(drawn(x, y) >> 24)};
        }
    fs::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << content;
}

void draw(RsvgHandle* drawing, const std::string& source, const Sheet& sheet, const Picture& picture,
          const fs::path& folder) {
    if (picture.width < 1 || picture.height < 1) fail(source, picture.path + " has no width and height");
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(picture.width), int(picture.height));
    cairo_t* canvas = cairo_create(surface);
    cairo_translate(canvas, -picture.x, -picture.y);
    const RsvgRectangle whole{0, 0, sheet.width, sheet.height};
    GError* error = nullptr;
    if (!rsvg_handle_render_layer(drawing, canvas, ("#" + picture.path).c_str(), &whole, &error))
        fail(source, picture.path + ": " + error->message);
    cairo_destroy(canvas);
    cairo_surface_flush(surface);
    writeTga(folder / picture.path, surface);
    cairo_surface_destroy(surface);
}
}

int main(int count, char** words) {
    if (count != 4) fail("draw", "FILE.svg FOLDER DEPENDENCIES");
    const std::string source = words[1], folder = words[2], dependencies = words[3];
    const Sheet sheet = readSheet(source);
    GError* error = nullptr;
    GFile* file = g_file_new_for_path(source.c_str());
    RsvgHandle* drawing = rsvg_handle_new_from_gfile_sync(file, RSVG_HANDLE_FLAGS_NONE, nullptr, &error);
    if (!drawing) fail(source, error->message);
    for (const Picture& picture : sheet.pictures) draw(drawing, source, sheet, picture, folder);
    g_object_unref(drawing);
    g_object_unref(file);

    std::ofstream list(dependencies);
    list << fs::path(dependencies).replace_extension(".drawn").string() << ":";
    for (const std::string& other : sheet.included) list << " " << (fs::path(source).parent_path() / other).string();
    list << "\n";
}
