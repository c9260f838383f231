#include "standin/picture/picture.h"
#include "engine/options.h"
#include "standin/folder.h"
#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/image.h"
#include "standin/picture/models.h"
#include "standin/picture/render.h"
#include "standin/picture/textures.h"
#include "standin/window.h"
#include <algorithm>
#include <array>
#include <epoxy/gl.h>
#include <fstream>
#include <png.h>
#include <vector>

namespace {

std::vector<canvas::Mark> above; // where the levels above the lowest one begin

// Somewhere to paint, as large as the window.
struct Page {
    unsigned name = 0, ink = 0;
    int width = 0, height = 0;

    void prepare() {
        if (!name) {
            glGenFramebuffers(1, &name);
            glGenRenderbuffers(1, &ink);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, name);
        if (width == window.width && height == window.height) return;
        width = window.width;
        height = window.height;
        glBindRenderbuffer(GL_RENDERBUFFER, ink);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, ink);
    }
    void copyTo(unsigned other) const {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, name);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    void unload() {
        glDeleteFramebuffers(1, &name);
        glDeleteRenderbuffers(1, &ink);
        *this = {};
    }
};

// What matters to every step.
struct Ground {
    int width = 0, height = 0, scale = 0, antialiasing = 0;
    bool isBlurred = false, isHurried = false;
    long textures = 0, models = 0;
    std::array<Color, ShaderOptionId::NUM_SHADER_OPTIONS> colors; // among them some of the palette's
    bool operator==(const Ground&) const = default;
};
// A frame is painted in steps: the world, and then for each level what is drawn in 2D and the viewports over it. Those
// before the first one that differs from the last frame's aren't painted again, which is most of what a frame costs.
struct Step {
    std::string flat;
    scene::Content scene;
    bool operator==(const Step&) const = default;
};
struct Frame {
    Ground ground;
    std::vector<Step> steps;
};
Frame painted;
Page page;
bool isInWindow = false; // what was painted

// What lay on the page before a step. One keeps the world, the other what is under the step that changes in each frame.
struct Kept {
    Page page;
    size_t steps = 0; // were painted by then; 0: nothing is kept

    void keep(const Page& painted, size_t count) {
        page.prepare();
        painted.copyTo(page.name);
        steps = count;
    }
};
Kept world, under;

Ground groundNow() {
    Ground ground = {window.width,       window.height,      window.scale,      get_option("antialiasing"),
                     picture::isBlurred, picture::isHurried, textures::changes, models::changes};
    for (size_t i = 0; i < ground.colors.size(); ++i) ground.colors[i] = get_shader_option(int(i));
    return ground;
}
canvas::Mark begins(size_t level) {
    return level == 0 ? canvas::Mark{} : level <= above.size() ? above[level - 1] : canvas::now();
}

Frame frameNow() {
    Frame frame = {groundNow(), {{{}, scene::world()}}};
    for (size_t level = 0; level <= above.size(); ++level) {
        frame.steps.push_back({canvas::content(begins(level), begins(level + 1)), {}});
        frame.steps.push_back({{}, scene::viewports(level)});
    }
    return frame;
}

void paintStep(size_t i, const Step& step) {
    if (i == 0) return scene::paintWorld(step.scene);
    const size_t level = (i - 1) / 2;
    if (i % 2) return canvas::paint(begins(level), begins(level + 1));
    scene::paintViewports(step.scene);
}

// What the player has waited for since the start: the interface alone, as the world takes longer to get ready.
void sketch() {
    const Color sky = get_shader_option(ShaderOptionId::BACKGROUND_COLOR);
    page.prepare();
    glViewport(0, 0, page.width, page.height);
    glClearColor(float(sky.r), float(sky.g), float(sky.b), 1);
    glClear(GL_COLOR_BUFFER_BIT);
    for (size_t level = 0; level <= above.size(); ++level) canvas::paint(begins(level), begins(level + 1));
    painted = {};
}

// False when that is there already.
bool paint() {
    Frame frame = frameNow();
    const bool isSameGround = page.name && frame.ground == painted.ground;
    const size_t same =
        isSameGround ? size_t(std::ranges::mismatch(frame.steps, painted.steps).in1 - frame.steps.begin()) : 0;
    if (same == frame.steps.size() && same == painted.steps.size()) return false;

    page.prepare();
    glViewport(0, 0, page.width, page.height);
    for (Kept* kept : {&world, &under})
        if (kept->steps > same) kept->steps = 0;
    const Kept& highest = under.steps ? under : world;
    if (highest.steps) highest.page.copyTo(page.name);
    for (size_t i = highest.steps, first = i; i < frame.steps.size(); ++i) {
        if (i == 1 && same > 0 && !world.steps) world.keep(page, i);
        if (i == same && i > std::max<size_t>(first, 1)) under.keep(page, i); // it will most likely change again
        glBindFramebuffer(GL_FRAMEBUFFER, page.name);
        paintStep(i, frame.steps[i]);
    }
    painted = std::move(frame);
    isInWindow = false;
    return true;
}

bool writePng(const std::filesystem::path& file, const std::vector<std::uint8_t>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = unsigned(page.width);
    image.height = unsigned(page.height);
    image.format = PNG_FORMAT_RGB;
    // The rows come from the bottom.
    return png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), -3 * page.width, nullptr);
}
bool writePpm(const std::filesystem::path& file, const std::vector<std::uint8_t>& pixels) {
    std::ofstream out(file, std::ios::binary);
    out << "P6\n" << page.width << ' ' << page.height << "\n255\n";
    const auto line = size_t(3 * page.width);
    for (size_t y = size_t(page.height); y-- > 0;)
        out.write(reinterpret_cast<const char*>(&pixels[y * line]), std::streamsize(line));
    return bool(out.flush());
}
}

void picture::begin() {
    canvas::drawn.clear();
    canvas::texts.clear();
    canvas::letters.clear();
    above.clear();
    textures::beginFrame();
}
void picture::beginLevel() { above.push_back(canvas::now()); }
size_t picture::levels() { return above.size(); }

bool picture::show() {
    if (!gpu::begin()) return false;
    static const bool isSlow = gpu::isSoftware();
    isHurried = isSlow;
    if (!page.name)
        sketch();
    else if (!paint() && isInWindow && !isLost)
        return false;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, page.width, page.height); // by which Mesa notices that the window has another size now
    page.copyTo(0);
    isInWindow = true;
    isLost = false;
    return true;
}

bool picture::save(const std::filesystem::path& file) {
    if (!gpu::begin()) return false;
    isHurried = false;
    paint();
    std::vector<std::uint8_t> pixels(size_t(page.width) * size_t(page.height) * 3);
    glBindFramebuffer(GL_FRAMEBUFFER, page.name);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, page.width, page.height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    const bool isSaved = (file.extension() == ".ppm" ? writePpm : writePng)(file, pixels);
    if (!isSaved) log_line("can't write the picture " + file.string());
    return isSaved;
}

bool picture::keep(std::string_view path) {
    const auto file = folder::find(path);
    std::error_code failed;
    if (file) std::filesystem::create_directories(file->parent_path(), failed);
    const bool isKept = file && save(*file);
    if (file && !isKept) std::filesystem::remove(*file, failed);
    return folder::tell(isKept, path);
}

void picture::reload() {
    scene::unload();
    canvas::unload();
    textures::unload();
    if (page.name) page.unload();
    for (Kept* kept : {&world, &under}) {
        if (kept->page.name) kept->page.unload();
        kept->steps = 0;
    }
}
