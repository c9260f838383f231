#include "standin/picture/sheet.h"
#include <algorithm>
#include <epoxy/gl.h>

using sheet::Place;
using Pixel = Image::Pixel;

namespace {

// Pictures are drawn smaller than they are, so they get halved copies. These must not mix with their neighbours': a
// picture's place begins at a multiple of the last copy's pixel, and its edge is repeated up to the next one.
constexpr int halvings = 3, grain = 1 << halvings;

unsigned name = 0;
int layers = 3; // what the whole menu takes

struct Shelf {
    bool isForLetters; // which stand closer than a grain
    int layer, y, height, used;
};
std::vector<Shelf> shelves;

int rounded(int length) { return (length + grain - 1) / grain * grain; }

Shelf* findShelf(bool isForLetters, int width, int height) {
    const auto fits = [&](const Shelf& s) {
        return s.isForLetters == isForLetters && s.height >= height && s.height <= height + height / 2 &&
               s.used + width <= sheet::side;
    };
    if (const auto found = std::ranges::find_if(shelves, fits); found != shelves.end()) return &*found;
    int layer = 0, y = 0;
    if (!shelves.empty()) {
        layer = shelves.back().layer;
        y = shelves.back().y + shelves.back().height;
    }
    if (y + height > sheet::side) {
        ++layer;
        y = 0;
    }
    return layer < layers ? &shelves.emplace_back(isForLetters, layer, y, height, 0) : nullptr;
}

bool reserve(bool isForLetters, int width, int height, Place& place) {
    Shelf* shelf = findShelf(isForLetters, width, rounded(height));
    if (!shelf) return false;
    place = {shelf->layer, shelf->used, shelf->y, width, height, sheet::life};
    shelf->used += width;
    return true;
}

void send(const Image& image, const Place& place, int halving) {
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, halving, place.x >> halving, place.y >> halving, place.layer, image.width,
                    image.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
}

Image halved(const Image& image) {
    Image half{image.width / 2, image.height / 2, {}};
    half.pixels.reserve(image.pixels.size() / 4);
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            const Pixel* a = &image.pixels[size_t(2 * y) * size_t(image.width) + size_t(2 * x)];
            const Pixel* b = a + image.width;
            const auto mean = [&](std::uint8_t Pixel::*c) {
                return std::uint8_t((a->*c + a[1].*c + b->*c + b[1].*c + 2) / 4);
            };
            half.pixels.push_back({mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)});
        }
    return half;
}

// With colours that hold their alpha already: only such colours mix well.
Image weighed(const Image& image) {
    Image ready = image;
    for (Pixel& p : ready.pixels)
        for (std::uint8_t* channel : {&p.r, &p.g, &p.b}) *channel = std::uint8_t((*channel * p.a + 127) / 255);
    return ready;
}

Image padded(const Image& image) {
    Image ready{rounded(image.width), rounded(image.height), {}};
    ready.pixels.reserve(size_t(ready.width) * size_t(ready.height));
    for (int y = 0; y < ready.height; ++y) {
        const Pixel* row = &image.pixels[size_t(std::min(y, image.height - 1)) * size_t(image.width)];
        ready.pixels.insert(ready.pixels.end(), row, row + image.width);
        ready.pixels.insert(ready.pixels.end(), size_t(ready.width - image.width), row[image.width - 1]);
    }
    return ready;
}
}

bool sheet::putPicture(const Image& image, Place& place) {
    Image ready = weighed(image);
    while (std::max(ready.width, ready.height) > side) ready = halved(padded(ready));
    if (!reserve(false, rounded(ready.width), ready.height, place)) return false;
    place.width = ready.width;
    ready = padded(ready);
    send(ready, place, 0);
    for (int halving = 1; halving <= halvings; ++halving) send(ready = halved(ready), place, halving);
    return true;
}

bool sheet::putLetter(const Image& image, Place& place) {
    if (!reserve(true, image.width, image.height, place)) return false;
    send(image, place, 0);
    return true;
}

void sheet::begin() {
    if (!name) renew(false);
    glBindTexture(GL_TEXTURE_2D_ARRAY, name);
}

void sheet::renew(bool grow) {
    if (grow) ++layers;
    if (grow) unload();
    if (!name) {
        glGenTextures(1, &name);
        glBindTexture(GL_TEXTURE_2D_ARRAY, name);
        // First of all, so that the driver makes room for the halved copies at once.
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, halvings);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
        for (int halving = 0; halving <= halvings; ++halving)
            glTexImage3D(GL_TEXTURE_2D_ARRAY, halving, GL_RGBA8, side >> halving, side >> halving, layers, 0, GL_RGBA,
                         GL_UNSIGNED_BYTE, nullptr);
    }
    ++life;
    shelves.clear();
    Place white;
    putPicture({1, 1, {{255, 255, 255, 255}}}, white);
}

void sheet::unload() {
    if (name) glDeleteTextures(1, &name);
    name = 0;
}
