#pragma once
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

// A picture in memory: rows from the top, and of each pixel red, green, blue and alpha.
struct Image {
    struct Pixel {
        std::uint8_t r = 0, g = 0, b = 0, a = 0;
    };
    int width = 0, height = 0;
    std::vector<Pixel> pixels;
};

// Nothing for what isn't a whole TGA file. Grey, mapped and true colours, 8 to 32 bits, packed or not.
std::optional<Image> readTga(std::string_view file);
