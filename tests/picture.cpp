#include "standin/picture/picture.h"
#include "client/data/texts.h"
#include "engine/draw.h"
#include "engine/globals.h"
#include "engine/text.h"
#include "standin/picture/image.h"
#include "standin/window.h"
#include "tests/game.h"
#include <cmath>
#include <fstream>
#include <set>

extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, size_t),
                                                         void (*)(const volatile void*));

using namespace std::string_literals;

namespace {

using Rgb = std::array<int, 3>;
constexpr Rgb black{0, 0, 0}, white{255, 255, 255}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

// A TGA picture of one row for each of these colours, from the top.
std::string stripes(int width, const std::vector<Rgb>& rows) {
    std::string file(18, '\0');
    file[2] = 2;
    file[12] = char(width);
    file[13] = char(width >> 8);
    file[14] = char(rows.size());
    file[15] = char(rows.size() >> 8);
    file[16] = 24;
    file[17] = 0x20;
    for (const auto& [r, g, b] : rows)
        for (int x = 0; x < width; ++x) file += {char(b), char(g), char(r)};
    return file;
}

struct Picture : Game {
    struct Shot {
        int width = 0, height = 0;
        std::vector<unsigned char> pixels;
        Rgb at(int x, int y) const {
            const unsigned char* p = &pixels[size_t(y * width + x) * 3];
            return {p[0], p[1], p[2]};
        }
        // The columns that have something on them, from the first to behind the last.
        std::pair<int, int> inked(int top, int bottom) const {
            std::pair<int, int> found{width, 0};
            for (int y = top; y < bottom; ++y)
                for (int x = 0; x < width; ++x)
                    if (at(x, y) != black) found = {std::min(found.first, x), std::max(found.second, x + 1)};
            return found;
        }
    };

    // What these calls draw on black.
    template <class F>
    static Shot draw(F&& calls) {
        picture::begin();
        set_color(0, 0, 0, 1);
        draw_quad(0, 0, layoutWidth(), layoutHeight());
        set_color(1, 1, 1, 1);
        calls();
        const auto file = launch.home / "frame.ppm";
        EXPECT_TRUE(picture::save(file));
        std::ifstream in(file, std::ios::binary);
        std::string format;
        Shot shot;
        int most = 0;
        in >> format >> shot.width >> shot.height >> most;
        in.get();
        shot.pixels.resize(size_t(shot.width * shot.height) * 3);
        in.read(reinterpret_cast<char*>(shot.pixels.data()), std::streamsize(shot.pixels.size()));
        EXPECT_TRUE(in);
        return shot;
    }
};
}

TEST(Tga, readsWhatPaintersWrite) {
    // The same picture of two by two: red and green above blue and half transparent white.
    const auto header = [](int type, int bits, int flags, const std::string& map = "") {
        const char mapped = map.empty() ? 0 : 1;
        return std::string{0, mapped, char(type), 0, 0, char(map.size() / 3), 0,          char(mapped * 24), 0, 0, 0,
                           0, 2,      0,          2, 0, char(bits),           char(flags)} +
               map;
    };
    const std::string r = "\0\0\xFF\xFF"s, g = "\0\xFF\0\xFF"s, b = "\xFF\0\0\xFF"s, w = "\xFF\xFF\xFF\x80";
    const std::string map = "\0\0\xFF\0\xFF\0\xFF\0\0\xFF\xFF\xFF"s;
    const struct {
        const char* name;
        std::string file;
        int lastAlpha = 255;
    } cases[] = {
        {"from the top", header(2, 32, 0x28) + r + g + b + w, 0x80},
        {"from the bottom", header(2, 32, 8) + b + w + r + g, 0x80},
        {"from the right", header(2, 32, 0x38) + g + r + w + b, 0x80},
        {"24 bits", header(2, 24, 0x20) + r.substr(0, 3) + g.substr(0, 3) + b.substr(0, 3) + w.substr(0, 3)},
        {"16 bits", header(2, 16, 0x21) + "\0\xFC\xE0\x83\x1F\x80\xFF\x7F"s, 0},
        {"packed", header(10, 32, 0x28) + '\x02' + r + g + b + '\x80' + w, 0x80},
        {"mapped", header(1, 8, 0x20, map) + "\0\x01\x02\x03"s},
        {"mapped and packed", header(9, 8, 0x20, map) + "\x03\0\x01\x02\x03"s},
    };
    for (const auto& [name, file, lastAlpha] : cases) {
        const auto image = readTga(file);
        ASSERT_TRUE(image) << name;
        std::vector<Rgb> colors;
        for (const auto& p : image->pixels) colors.push_back({p.r, p.g, p.b});
        EXPECT_EQ(colors, (std::vector<Rgb>{red, green, blue, white})) << name;
        EXPECT_EQ(image->pixels[3].a, lastAlpha) << name;
        for (size_t size = 0; size < file.size(); ++size) EXPECT_FALSE(readTga(file.substr(0, size))) << name << size;
    }
    EXPECT_EQ(readTga(header(3, 8, 0x20) + "\0\x40\x80\xFF"s)->pixels[1].g, 0x40);
    EXPECT_FALSE(readTga(header(2, 32, 0).replace(12, 4, "\xFF\xFF\xFF\xFF") + r)) << "more than any file can hold";
}

TEST_F(Picture, texturesShareAnIdAndTakeTheLowestFreeOne) {
    for (const char* name : {"a", "b", "c"})
        folder::write("data/textures/" + std::string(name) + ".tga", stripes(4, {red}));
    folder::write("data/script/broken.tga", "TGA");
    const int a = load_texture("../textures/a.tga"), b = load_texture("../../data/textures/b.tga");
    EXPECT_EQ(a, 0);
    EXPECT_EQ(b, 1);
    EXPECT_EQ(load_texture("/../textures/a.tga"), a);
    for (const char* path : {"none.tga", "broken.tga", "../../../outside.tga", "../textures", ""})
        EXPECT_EQ(load_texture(path), -1) << path;
    unload_texture(a); // for all who have it
    unload_texture(a);
    unload_texture(-1);
    EXPECT_TRUE(set_texture_wrapmode(a, TEXTURE_WRAP::REPEAT));
    EXPECT_FALSE(set_texture_wrapmode(b, TEXTURE_WRAP::REPEAT));
    EXPECT_TRUE(set_texture_wrapmode(b, 4));
    EXPECT_EQ(load_texture("../textures/c.tga"), a);
    for (int id = 2; id < 300; ++id) ASSERT_EQ(generate_texture_gradient({}, {}), id);
}

TEST_F(Picture, whatWasDrawnStaysDrawn) {
    folder::write("data/script/red.tga", stripes(4, {red}));
    folder::write("data/script/green.tga", stripes(4, {green}));
    const Shot shot = draw([] {
        const int texture = load_texture("red.tga");
        draw_quad(0, 0, 10, 10, texture);
        unload_texture(texture);
        EXPECT_EQ(load_texture("green.tga"), texture);
        draw_quad(10, 0, 10, 10, texture);
    });
    EXPECT_EQ(shot.at(5, 5), red);
    EXPECT_EQ(shot.at(15, 5), green);
}

TEST_F(Picture, picturesAreTintedCutAndRepeated) {
    folder::write("data/script/rows.tga", stripes(64, std::vector<Rgb>(64, white)));
    std::vector<Rgb> colors(32, red);
    colors.insert(colors.end(), 32, blue);
    folder::write("data/script/two.tga", stripes(64, colors));
    const Shot shot = draw([] {
        const int rows = load_texture("rows.tga"), two = load_texture("two.tga");
        draw_quad(0, 0, 20, 20, rows);
        set_color(0, 0, 0, 1);
        draw_quad(20, 0, 20, 20, rows);
        draw_quad(40, 0, 20, 20, rows, Draw2DQuadMode::NORMAL, {0, 1, 0, 1});
        draw_quad(60, 0, 20, 20, two, Draw2DQuadMode::ATLAS, {}, {64, 32, 0, 32});
        draw_quad(80, 0, 20, 20, two, Draw2DQuadMode::PATTERNED, {}, {10, 10});
        draw_quad(100, 0, 20, 20, 99, Draw2DQuadMode::NORMAL, {});
    });
    EXPECT_EQ(shot.at(10, 10), white);
    EXPECT_EQ(shot.at(30, 10), black);
    EXPECT_EQ(shot.at(50, 10), green);
    for (const int y : {0, 10, 19}) EXPECT_EQ(shot.at(70, y), blue) << "nothing of what lies beside the part";
    EXPECT_EQ(shot.at(90, 2), red);
    EXPECT_EQ(shot.at(90, 7), blue);
    EXPECT_EQ(shot.at(90, 12), red);
    EXPECT_EQ(shot.at(110, 10), black) << "no such texture";
}

TEST_F(Picture, holdsMoreThanOneSheet) {
    const Rgb colors[] = {red, green, blue, white, {255, 255, 0}, {0, 255, 255}};
    for (size_t i = 0; i < std::size(colors); ++i)
        folder::write("data/script/" + std::to_string(i) + ".tga", stripes(1200, std::vector<Rgb>(1200, colors[i])));
    for (int frame = 0; frame < 2; ++frame) {
        const Shot shot = draw([] {
            for (int i = 0; i < 6; ++i) draw_quad(i * 20, 0, 20, 20, load_texture(std::to_string(i) + ".tga"));
            draw_text("still here", 0, 100, FONTS::LMEDIUM);
        });
        for (int i = 0; i < 6; ++i) EXPECT_EQ(shot.at(i * 20 + 10, 10), colors[i]) << i;
        EXPECT_GT(shot.inked(100, 124).second, 80);
    }
}

TEST_F(Picture, shapesLieWhereTheyWereAskedFor) {
    const Shot shot = draw([] {
        set_color(1, 0, 0, 1);
        draw_quad(10, 10, 100, 50);
        set_color(1, 1, 1, 1);
        draw_disk(200, 100, 0, 40, 50, 1, -180, 90, 0); // the top left quarter
        draw_disk(300, 100, 0, 40, 50, 1, 0, 90, 0);    // the bottom right one
        draw_disk(400, 100, 20, 40, 0, 1, 90, -180, 0); // the lower half of a ring
        draw_disk(500, 100, 0, 40, 3, 1, 270, 360, 0);  // an arrow to the left
        draw_line(10, 200, 110, 200, 2);
        draw_triangle({200, 200, 0}, {260, 200, 0}, {200, 260, 0});
    });
    const struct {
        int x, y;
        Rgb color;
    } points[] = {{10, 10, red},     {109, 59, red},    {9, 10, black},    {110, 59, black},  {199, 99, white},
                  {165, 95, white},  {200, 99, black},  {199, 100, black}, {170, 65, black},  {300, 100, white},
                  {325, 125, white}, {299, 100, black}, {400, 130, white}, {400, 110, black}, {400, 70, black},
                  {463, 100, white}, {517, 100, white}, {523, 100, black}, {470, 75, black},  {10, 199, white},
                  {109, 200, white}, {60, 198, black},  {60, 201, black},  {205, 205, white}, {250, 250, black},
                  {517, 70, white}};
    for (const auto& [x, y, color] : points) EXPECT_EQ(shot.at(x, y), color) << x << ", " << y;
}

// The pieces of a rounded box meet without a seam and without lying over each other, wherever it stands.
TEST_F(Picture, roundedBoxesHaveNoSeams) {
    choose_platform("android");
    for (const int scale : {10, 13, 15}) {
        window.scale = scale;
        for (const double x : {20., 20.25, 20.5, 31.7}) {
            const double y = x + 3.1, w = 60.3, h = 40.6;
            const ElementRef box = UIElement::make(
                {.pos = {x, y}, .size = {w, h}, .bgColor = {1, 1, 1, 0.5}, .shapeType = ROUNDED, .rounded = 9.4});
            const Shot shot = draw([] { UIElement::drawVisuals(MV_MENU_HUB_GLOBALID); });
            box->kill();
            const double unit = scale / 10.;
            int wrong = 0;
            for (int py = int((y + 4) * unit); py < int((y + h - 4) * unit); ++py)
                for (int px = int((x + 4) * unit); px < int((x + w - 4) * unit); ++px)
                    wrong += std::abs(shot.at(px, py)[0] - 128) > 1;
            EXPECT_EQ(wrong, 0) << "at " << x << ", scale " << scale;
        }
    }
}

TEST_F(Picture, textsAreAsWideAsTheySay) {
    for (const int font : {0, 1, 2, 3, 4, 5, 6, 9, 11, 14}) {
        const std::string text = "Have a fight";
        const double width = get_string_length(text, font);
        EXPECT_GT(width, 30) << font;
        EXPECT_EQ(get_string_length("^04Have %121a ^16fight\n", font), width) << font;
        for (const double scale : {0.5, 1., 1.3}) {
            const auto [left, right] =
                draw([&] { draw_text_angle_scale(text, 100, 50, 0, scale, font); }).inked(0, window.height);
            EXPECT_NEAR(left, 100, 5 + width * 0.01) << font;
            EXPECT_NEAR(right, 100 + width * scale, 5 + width * 0.01) << font << " at " << scale;
        }
    }
    EXPECT_NEAR(draw([] { draw_right_text("end", 10, 50, 4); }).inked(0, window.height).second, window.width - 10, 2);
}

TEST_F(Picture, textsChangeTheirColour) {
    const Shot shot = draw([] {
        draw_text("^02██^10██^00██^999██", 0, 0, 4);
        draw_text("\xE4\xBD", 0, 100, 4); // cut short
        draw_text("\xFF^0", 0, 130, 4);
        draw_text("no such font", 0, 160, 99);
        draw_text("^02██", 0, 190, generate_font(4, 1, 3));
    });
    const auto near = [](const Rgb& seen, const Color& wanted) {
        return std::abs(seen[0] - wanted.r * 255) + std::abs(seen[1] - wanted.g * 255) < 3;
    };
    const double width = get_string_length("██", 4);
    EXPECT_TRUE(near(shot.at(int(0.2 * width), 12), get_color_rgba(2)));
    EXPECT_TRUE(near(shot.at(int(1.2 * width), 12), get_color_rgba(10)));
    EXPECT_EQ(shot.at(int(2.2 * width), 12), white);
    EXPECT_GT(shot.inked(100, 124).second, 0);
    EXPECT_GT(shot.inked(130, 154).second, 0);
    EXPECT_EQ(shot.inked(160, 190).second, 0);
    EXPECT_EQ(shot.at(5, 202), white) << "an outline has one colour";
}

TEST_F(Picture, outlinedFontsAreMadeOnce) {
    const int font = generate_font(4, 1, 3);
    EXPECT_GE(font, 20);
    EXPECT_EQ(generate_font(4, 1, 3), font);
    EXPECT_NE(generate_font(4, 1, 4), font);
    for (const int source : {-1, 20, 999}) EXPECT_EQ(generate_font(source, 1, 3), -1);
    EXPECT_EQ(generate_font(4, 0, 3), -1);
}

TEST_F(Picture, linesWithLettersFromTheRightAreReadyToDraw) {
    struct {
        const char *text, *seen, *seenInHebrew;
    } const cases[] = {{"שלום", "םולש", "םולש"},
                       {"שלום (12)!", "!(12) םולש", "!(12) םולש"},
                       {"2. שלום", "2. םולש", "םולש .2"},
                       {"שלום\\nעולם\nx", "םולש\\nםלוע\nx", "םולש\\nםלוע\nx"},
                       {"^04שלום ^07עולם", "^07םלוע^04 םולש", "^07םלוע^04 םולש"},
                       {"לוי beats דוד", "יול beats דוד", "דוד beats יול"},
                       {"לוי (12) has ^04לוי99^07 1,200 - 3", "יול (12) has ^0499יול^07 1,200 - 3",
                        "^073 - 1,200 ^0499יול^00 has (12) יול"},
                       {"\u2068<דוד>\u2069 \u2068היי 5!\u2069", "<דוד> !5 ייה", "<דוד> !5 ייה"},
                       {"\u2068<Dan דוד>\u2069 \u2068היי Eve", "<Dan דוד> ייה Eve", "<דוד Dan> Eve ייה"},
                       {"לא", "אל", "אל"},
                       {"لا", "ﻻ", "ﻻ"},
                       {"بيت", "ﺖﻴﺑ", "ﺖﻴﺑ"},
                       {"Rank 5 ^04!", "Rank 5 ^04!", "Rank 5 ^04!"},
                       {"", "", ""}};
    for (const auto& [text, seen, seenInHebrew] : cases) {
        EXPECT_EQ(localize_rtl(text), seen);
        loadTexts("hebrew");
        EXPECT_EQ(localize_rtl(text), seenInHebrew);
        loadTexts("english");
    }
    for (const char* torn : {"\xD7", "ש\xD7", "\xD7^0", "\\"}) EXPECT_FALSE(localize_rtl(torn).empty());
}

TEST_F(Picture, thePaletteHasNoTwoAlike) {
    std::set<std::array<long, 3>> colors;
    for (int id = 0; id < COLORS::NUM_COLORS; ++id) {
        const ColorInfo info = get_color_info(id);
        EXPECT_FALSE(info.name.empty() || info.game_name.empty());
        EXPECT_EQ(get_color_rgba(id), (Color{info.r, info.g, info.b, 1}));
        EXPECT_TRUE(
            colors.insert({std::lround(info.r * 255), std::lround(info.g * 255), std::lround(info.b * 255)}).second)
            << info.name;
    }
    EXPECT_EQ(get_color_info(COLORS::GREEN).game_name, "Spring");
    EXPECT_EQ(get_color_info(COLORS::LIGHT_ORANGE).game_name, "Light Orange");
    for (const int id : {-1, 147}) EXPECT_THROW(get_color_info(id), ScriptError);
}

TEST_F(Picture, aFrameLikeTheLastOneAllocatesNothing) {
    journal::on = false;
    static size_t allocations = 0;
    const int texture = generate_texture_gradient({}, {}), outlined = generate_font(4, 1, 3);
    const auto frame = [&] {
        picture::begin();
        for (int i = 0; i < 3000; ++i) {
            set_color(1, 1, 1, 1);
            draw_quad(i, 0, 10, 10);
            draw_quad(i, 0, 10, 10, texture, Draw2DQuadMode::PATTERNED, {}, {4, 4});
            draw_disk(i, 0, 0, 10, 20, 1, 0, 90, 0);
            draw_text_angle_scale("a label that no short string holds", i, get_string_length("Zoë", 4), 0, 1, outlined);
        }
    };
    frame();
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++allocations; },
                                              [](const volatile void*) {});
    frame();
    EXPECT_EQ(allocations, 0u);
}
