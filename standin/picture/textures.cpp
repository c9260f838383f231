#include "standin/picture/textures.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "standin/folder.h"
#include "standin/journal.h"
#include "standin/picture/gpu.h"
#include <algorithm>
#include <epoxy/gl.h>
#include <map>

using textures::Picture;

namespace {

std::vector<Picture> kept;
std::vector<int> unloaded;
Picture white{.image = {1, 1, {{255, 255, 255, 255}}}};

int keep(Picture picture) {
    const auto free = std::ranges::find_if(kept, [](const Picture& p) { return p.image.pixels.empty(); });
    const int place = int(free - kept.begin());
    if (free == kept.end()) kept.emplace_back();
    kept[size_t(place)] = std::move(picture);
    ++textures::changes;
    return place;
}
int newTexture(Picture picture) {
    const int place = keep(std::move(picture));
    const auto lowest = std::ranges::find(textures::pictures, -1);
    const int texture = int(lowest - textures::pictures.begin());
    if (lowest == textures::pictures.end()) textures::pictures.push_back(-1);
    textures::pictures[size_t(texture)] = place;
    return texture;
}

int findLoaded(const std::string& path) {
    const auto has = [&](int picture) { return picture >= 0 && kept[size_t(picture)].path == path; };
    const auto found = std::ranges::find_if(textures::pictures, has);
    return found == textures::pictures.end() ? -1 : int(found - textures::pictures.begin());
}

void dropFromGpu(Picture& picture) {
    if (picture.name) glDeleteTextures(1, &picture.name);
    picture.name = 0;
}

// Over the head, the trunk, hands and feet a gradient runs down; along the limbs it runs from left to right.
bool isLimb(int body) {
    using namespace BODYPARTS;
    return (body >= R_PECS && body <= L_TRICEPS) || (body >= R_THIGH && body <= R_LEG);
}

Image::Pixel pixelOf(const Color& color) {
    const auto byte = [](double channel) { return std::uint8_t(std::clamp(channel, 0., 1.) * 255 + 0.5); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}
}

Picture& textures::at(int picture) { return kept[size_t(picture)]; }

int textures::ofGame(std::string_view path) {
    struct File {
        folder::Watch watch;
        int picture = -1;
    };
    static std::map<std::string, File, std::less<>> files;
    const auto known = files.find(path);
    File& file = known != files.end() ? known->second : files[std::string(path)];
    if (!file.watch.hasChanged(path)) return file.picture;
    if (file.picture >= 0) unloaded.push_back(file.picture);
    file.picture = -1;
    const auto content = folder::read(path);
    auto image = content ? readTga(*content) : std::nullopt;
    if (image) file.picture = keep({.path = std::string(path), .image = std::move(*image)});
    if (content && !image) log_line("the picture " + std::string(path) + " is broken");
    return file.picture;
}

void textures::beginFrame() {
    for (const int picture : unloaded) {
        dropFromGpu(at(picture));
        at(picture) = {};
    }
    unloaded.clear();
}
void textures::unload() {
    dropFromGpu(white);
    std::ranges::for_each(kept, dropFromGpu);
}

unsigned gpu::load(const Image& image) {
    unsigned name = 0;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 image.pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    return name;
}
unsigned gpu::texture(int loaded) {
    Picture& picture = loaded < 0 ? white : kept[size_t(loaded)];
    if (!picture.name) picture.name = load(picture.image);
    glBindTexture(GL_TEXTURE_2D, picture.name);
    constexpr int modes[] = {GL_CLAMP_TO_EDGE, GL_CLAMP_TO_BORDER, GL_MIRRORED_REPEAT, GL_REPEAT};
    for (const unsigned side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, side, modes[picture.wrapMode]);
    return picture.name;
}

std::string journal::word(Texture texture) {
    const int picture = textures::pictureOf(texture.id);
    return picture < 0 ? "-1" : kept[size_t(picture)].path;
}

int load_texture(std::string_view path) {
    const auto file = std::filesystem::path("data/script/" + std::string(path)).lexically_normal().generic_string();
    journal::call("load_texture", file);
    if (const int loaded = findLoaded(file); loaded >= 0) return loaded;
    const auto content = folder::read(file);
    auto image = content ? readTga(*content) : std::nullopt;
    if (image) return newTexture({.path = file, .image = std::move(*image)});
    log_line("load_texture: " + file + (content ? " is no whole TGA picture" : " can't be read"));
    return -1;
}

void unload_texture(int texture) {
    journal::call("unload_texture", journal::Texture{texture});
    const int picture = textures::pictureOf(texture);
    if (picture < 0) return;
    unloaded.push_back(picture);
    textures::pictures[size_t(texture)] = -1;
}

std::optional<std::string> set_texture_wrapmode(int texture, int mode) {
    journal::call("set_texture_wrapmode", journal::Texture{texture}, mode);
    const int picture = textures::pictureOf(texture);
    if (picture < 0) return "there is no texture " + std::to_string(texture);
    if (mode < TEXTURE_WRAP::CLAMP_TO_EDGE || mode > TEXTURE_WRAP::REPEAT)
        return "there is no wrap mode " + std::to_string(mode);
    kept[size_t(picture)].wrapMode = mode;
    ++textures::changes;
    return {};
}

int generate_texture_gradient(const Color& from, const Color& to, int body) {
    journal::call("generate_texture_gradient", from, to, body);
    constexpr int steps = 256;
    Image image{isLimb(body) ? steps : 1, isLimb(body) ? 1 : steps, {}};
    for (int i = 0; i < steps; ++i) {
        const double t = i / (steps - 1.);
        const auto mix = [t](double a, double b) { return a + (b - a) * t; };
        image.pixels.push_back(pixelOf({mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)}));
    }
    return newTexture({.path = "gradient", .image = std::move(image)});
}
int generate_texture_gradient(int fromColor, int toColor, int body) {
    return generate_texture_gradient(get_color_rgba(fromColor), get_color_rgba(toColor), body);
}
