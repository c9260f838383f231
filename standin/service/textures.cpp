#include "client/base/outside.h"
#include "standin/folder.h"
#include "standin/picture/image.h"
#include "standin/service/account.h"
#include "standin/service/items.h"
#include <SDL.h>
#include <cstring>
#include <png.h>

namespace {

constexpr int longestSide = 2048;

std::string uploadOf(const std::string& id) { return account::file("/" + id + ".tga"); }

std::optional<Image> readPng(const std::string& file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size())) return {};
    png.format = PNG_FORMAT_RGBA;
    if (png.width > longestSide || png.height > longestSide) {
        png_image_free(&png);
        return Image{int(png.width), int(png.height), {}};
    }
    Image image{int(png.width), int(png.height), std::vector<Image::Pixel>(size_t(png.width) * png.height)};
    if (!png_image_finish_read(&png, nullptr, image.pixels.data(), 0, nullptr)) return {};
    return image;
}
std::optional<Image> readBmp(const std::string& file) {
    SDL_Surface* read = SDL_LoadBMP_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
    SDL_Surface* rgba = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(read);
    if (!rgba) return {};
    Image image{rgba->w, rgba->h, std::vector<Image::Pixel>(size_t(rgba->w) * size_t(rgba->h))};
    for (int y = 0; y < image.height; ++y)
        std::memcpy(&image.pixels[size_t(y) * size_t(image.width)], static_cast<char*>(rgba->pixels) + y * rgba->pitch,
                    size_t(image.width) * sizeof(Image::Pixel));
    SDL_FreeSurface(rgba);
    return image;
}

Image scaled(const Image& image, int width, int height) {
    Image result{width, height, std::vector<Image::Pixel>(size_t(width) * size_t(height))};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            result.pixels[size_t(y * width + x)] =
                image.pixels[size_t(y * image.height / height * image.width + x * image.width / width)];
    return result;
}

std::string asTga(const Image& image) {
    const auto low = [](int value) { return char(value & 255); };
    std::string file(18, '\0');
    file[2] = 2; // true colour
    file[12] = low(image.width);
    file[13] = low(image.width >> 8);
    file[14] = low(image.height);
    file[15] = low(image.height >> 8);
    file[16] = 32;
    file[17] = 0x28; // from the top, with alpha
    for (const Image::Pixel& pixel : image.pixels)
        for (const std::uint8_t channel : {pixel.b, pixel.g, pixel.r, pixel.a}) file += char(channel);
    return file;
}
}

std::string textures::take(const std::string& id, const std::string& file, int width, int height) {
    const std::string content = folder::contentOf(folder::picked(file).value_or("")).value_or("");
    auto image = readPng(content);
    if (!image) image = readBmp(content);
    if (!image) image = readTga(content);
    if (!image) return "GATEWAY 0; This server takes PNG, BMP and TGA pictures. 1";
    if (image->width > longestSide || image->height > longestSide)
        return "GATEWAY 0; Pictures can't be larger than " + num(longestSide) + " pixels. 1";
    if (width) image = scaled(*image, width, height);
    return folder::write(uploadOf(id), asTga(*image)) ? "GATEWAY 0; Uploaded with success. 0" : "GATEWAY 0; 0 1";
}
std::optional<std::string> textures::of(const std::string& id) {
    return isPathName(id) ? folder::read(uploadOf(id)) : std::nullopt;
}
void textures::remove(const std::string& id) {
    if (!isPathName(id)) return;
    folder::remove(uploadOf(id));
    folder::remove("data/textures/store/inventory/" + id + ".tga");
}
