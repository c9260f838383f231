#include "standin/picture/image.h"
#include <algorithm>

namespace {

using Pixel = Image::Pixel;

// Reads on from where it stopped; past the end it gives zeros and remembers that.
struct Bytes {
    std::string_view left;
    bool torn = false;

    unsigned byte() {
        if (left.empty()) {
            torn = true;
            return 0;
        }
        const auto value = static_cast<unsigned char>(left.front());
        left.remove_prefix(1);
        return value;
    }
    unsigned word() {
        const unsigned low = byte();
        return low | byte() << 8;
    }
    void skip(size_t bytes) {
        torn |= bytes > left.size();
        left.remove_prefix(std::min(bytes, left.size()));
    }
};

struct Header {
    unsigned idLength, isMapped, type, mapFirst, mapLength, mapBits, x, y, width, height, bits, flags;
    explicit Header(Bytes& in)
        : idLength(in.byte()),
          isMapped(in.byte()),
          type(in.byte()),
          mapFirst(in.word()),
          mapLength(in.word()),
          mapBits(in.byte()),
          x(in.word()),
          y(in.word()),
          width(in.word()),
          height(in.word()),
          bits(in.byte()),
          flags(in.byte()) {}

    enum { MAPPED = 1, TRUE_COLOR = 2, GREY = 3, PACKED = 8 };
    unsigned kind() const { return type & ~PACKED; }
    bool isKnown() const {
        if (kind() == MAPPED) return isMapped == 1 && bits == 8 && isColor(mapBits);
        return kind() == GREY ? bits == 8 : kind() == TRUE_COLOR && isColor(bits);
    }
    static bool isColor(unsigned bits) { return bits == 15 || bits == 16 || bits == 24 || bits == 32; }
    bool isFromRight() const { return flags & 0x10; }
    bool isFromTop() const { return flags & 0x20; }
};

Pixel readColor(Bytes& in, unsigned bits, bool hasAlpha) {
    if (bits <= 16) {
        const unsigned value = in.word();
        const auto channel = [&](int shift) {
            const unsigned five = value >> shift & 31;
            return static_cast<std::uint8_t>(five << 3 | five >> 2);
        };
        return {channel(10), channel(5), channel(0), static_cast<std::uint8_t>(hasAlpha && value < 0x8000 ? 0 : 255)};
    }
    const auto b = static_cast<std::uint8_t>(in.byte()), g = static_cast<std::uint8_t>(in.byte()),
               r = static_cast<std::uint8_t>(in.byte());
    return {r, g, b, static_cast<std::uint8_t>(bits == 32 ? in.byte() : 255)};
}
}

std::optional<Image> readTga(std::string_view file) {
    Bytes in{file};
    const Header header(in);
    const size_t count = size_t(header.width) * header.height;
    // What a packed file can hold at most, and a graphics card: so a few broken bytes can't ask for gigabytes.
    const bool isTooBig = count > file.size() * 128 || std::max(header.width, header.height) > 4096;
    if (in.torn || !header.isKnown() || !count || isTooBig) return {};
    in.skip(header.idLength);

    std::vector<Pixel> map(header.isMapped ? header.mapLength : 0);
    for (Pixel& color : map) color = readColor(in, header.mapBits, false);
    const auto readPixel = [&]() -> Pixel {
        if (header.kind() == Header::TRUE_COLOR) return readColor(in, header.bits, header.flags & 15);
        const unsigned value = in.byte();
        if (header.kind() == Header::MAPPED)
            return value - header.mapFirst < map.size() ? map[value - header.mapFirst] : Pixel{};
        const auto grey = static_cast<std::uint8_t>(value);
        return {grey, grey, grey, 255};
    };

    Image image{int(header.width), int(header.height), std::vector<Pixel>(count)};
    const auto begin = image.pixels.begin(), end = image.pixels.end();
    const size_t bytes = header.bits / 8;
    if (header.type == Header::TRUE_COLOR && bytes > 2 && in.left.size() >= count * bytes) { // as most are
        const char* from = in.left.data();
        for (Pixel& pixel : image.pixels) {
            pixel = {std::uint8_t(from[2]), std::uint8_t(from[1]), std::uint8_t(from[0]),
                     bytes > 3 ? std::uint8_t(from[3]) : std::uint8_t(255)};
            from += bytes;
        }
    } else
        for (auto next = begin; next != end && !in.torn;) {
            const unsigned packet = header.type & Header::PACKED ? in.byte() : 0;
            const auto last = next + std::min<std::ptrdiff_t>((packet & 127) + 1, end - next);
            const Pixel first = *next++ = readPixel();
            for (; next != last; ++next) *next = packet & 128 ? first : readPixel();
        }
    const auto row = [&](unsigned y) { return begin + std::ptrdiff_t(size_t(y) * header.width); };
    if (header.isFromRight())
        for (unsigned y = 0; y < header.height; ++y) std::reverse(row(y), row(y + 1));
    if (!header.isFromTop())
        for (unsigned y = 0; y < header.height / 2; ++y)
            std::swap_ranges(row(y), row(y + 1), row(header.height - 1 - y));
    if (in.torn) return {};
    return image;
}
