// Draws an SVG file's pictures: every <svg id="PATH.tga"> in it becomes the file FOLDER/PATH.tga, of its own width and
// height in pixels. What stands beside them in the file is for whoever opens it in an editor.
#include "poses.h"
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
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
    if (element != std::string_view("svg")) return;
    if (!sheet.width) {
        sheet.width = number("width");
        sheet.height = number("height");
    }
    if (text("id").ends_with(".tga"))
        sheet.pictures.push_back({text("id"), number("x"), number("y"), number("width"), number("height")});
}

// The drawing's text, with every file in its place that the drawing includes.
std::string readDrawing(const fs::path& file, std::vector<fs::path>& read) {
    std::ifstream in(file);
    if (!in) fail(file, "can't be read");
    read.push_back(file);
    std::string text{std::istreambuf_iterator(in), {}};
    if (file.extension() == ".txt") return drawPoses(text);

    constexpr std::string_view begin = "<xi:include href=\"", end = "\"/>";
    for (size_t at = 0; (at = text.find(begin, at)) != text.npos;) {
        const size_t name = at + begin.size(), nameEnd = text.find(end, name);
        if (nameEnd == text.npos) fail(file, "an include has no end");
        const std::string included = readDrawing(file.parent_path() / text.substr(name, nameEnd - name), read);
        text.replace(at, nameEnd + end.size() - at, included);
        at += included.size();
    }
    return text;
}

Sheet readSheet(const std::string& file, const std::string& drawing) {
    Sheet sheet;
    GError* error = nullptr;
    constexpr GMarkupParser parser{.start_element = takeElement};
    GMarkupParseContext* context = g_markup_parse_context_new(&parser, GMarkupParseFlags(0), &sheet, nullptr);
    if (!g_markup_parse_context_parse(context, drawing.data(), gssize(drawing.size()), &error))
        fail(file, error->message);
    g_markup_parse_context_free(context);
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
    std::vector<fs::path> read;
    const std::string text = readDrawing(source, read);
    const Sheet sheet = readSheet(source, text);
    GError* error = nullptr;
    RsvgHandle* drawing = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error);
    if (!drawing) fail(source, error->message);
    for (const Picture& picture : sheet.pictures) draw(drawing, source, sheet, picture, folder);
    g_object_unref(drawing);

    std::ofstream list(dependencies);
    list << fs::path(dependencies).replace_extension(".drawn").string() << ":";
    for (const fs::path& file : read) list << " " << file.string();
    list << "\n";
}
