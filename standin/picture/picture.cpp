#include "standin/picture/picture.h"
#include "standin/folder.h"
#include "standin/picture/canvas.h"
#include "standin/picture/gpu.h"
#include "standin/picture/image.h"
#include "standin/picture/scene.h"
#include "standin/picture/textures.h"
#include "standin/window.h"
#include <epoxy/gl.h>
#include <fstream>
#include <png.h>
#include <vector>

namespace {

std::vector<canvas::Mark> above; // where the levels above the lowest one begin
unsigned frame = 0, ink = 0;     // what is drawn to, and its pixels
int width = 0, height = 0;

void prepareFrame() {
    if (!frame) {
        glGenFramebuffers(1, &frame);
        glGenRenderbuffers(1, &ink);
        width = height = 0;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glViewport(0, 0, window.width, window.height);
    if (width == window.width && height == window.height) return;
    width = window.width;
    height = window.height;
    glBindRenderbuffer(GL_RENDERBUFFER, ink);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, ink);
}

void paintFrame() {
    prepareFrame();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    scene::renderWorld();
    canvas::Mark from;
    for (size_t level = 0; level <= above.size(); ++level) {
        const canvas::Mark to = level < above.size() ? above[level] : canvas::now();
        canvas::paint(from, to);
        scene::renderViewports(level);
        from = to;
    }
}

bool writePng(const std::filesystem::path& file, const std::vector<std::uint8_t>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = unsigned(width);
    image.height = unsigned(height);
    image.format = PNG_FORMAT_RGB;
    // The rows come from the bottom.
    return png_image_write_to_file(&image, file.c_str(), 0, pixels.data(), -3 * width, nullptr);
}
bool writePpm(const std::filesystem::path& file, const std::vector<std::uint8_t>& pixels) {
    std::ofstream out(file, std::ios::binary);
    out << "P6\n" << width << ' ' << height << "\n255\n";
    const auto line = size_t(3 * width);
    for (size_t y = size_t(height); y-- > 0;)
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

void picture::show() {
    if (!gpu::begin()) return;
    paintFrame();
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

bool picture::save(const std::filesystem::path& file) {
    if (!gpu::begin()) return false;
    paintFrame();
    std::vector<std::uint8_t> pixels(size_t(width) * size_t(height) * 3);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGB, GL_UNSIGNED_BYTE, pixels.data());
    const bool isSaved = file.extension() == ".ppm" ? writePpm(file, pixels) : writePng(file, pixels);
    if (!isSaved) log_line("can't write the picture " + file.string());
    return isSaved;
}

void picture::reload() {
    scene::unload();
    canvas::unload();
    textures::unload();
    if (!frame) return;
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &ink);
    frame = 0;
}
