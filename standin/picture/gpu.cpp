#include "standin/picture/gpu.h"
#include "client/base/text.h"
#include "standin/folder.h"
#include "standin/picture/picture.h"
#include <SDL.h>
#include <algorithm>
#include <epoxy/gl.h>
#include <stdexcept>

namespace {

SDL_Window* hidden = nullptr; // stands in for a window where there is none
SDL_GLContext context = nullptr;

bool startVideo() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

SDL_Window* drawingWindow() {
    if (gpu::screen) return gpu::screen;
    if (!hidden && startVideo()) hidden = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    return hidden;
}

unsigned compiled(unsigned kind, const char* source) {
    const unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    int works = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &works);
    if (works) return shader;
    char text[4096] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    glDeleteShader(shader);
    throw std::runtime_error(std::string("shader: ") + text);
}
}

bool gpu::begin() {
    SDL_Window* drawn = drawingWindow();
    if (context) return SDL_GL_MakeCurrent(drawn, context) == 0;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    if (drawn) context = SDL_GL_CreateContext(drawn);
    if (!context) log_line(std::string("can't draw: ") + SDL_GetError());
    return context;
}

bool gpu::isSoftware() {
    constexpr std::string_view drivers[] = {"llvmpipe", "softpipe", "swiftshader", "software", "basic render"};
    const auto* driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string name = lower(driver ? driver : "");
    return std::ranges::any_of(drivers, [&](std::string_view part) { return name.find(part) != name.npos; });
}

void gpu::end() {
    if (context) picture::reload();
    if (context) SDL_GL_DeleteContext(context);
    context = nullptr;
    if (hidden) SDL_DestroyWindow(hidden);
    hidden = nullptr;
}

unsigned gpu::program(const char* vertexShader, const char* fragmentShader) {
    const unsigned parts[] = {compiled(GL_VERTEX_SHADER, vertexShader), compiled(GL_FRAGMENT_SHADER, fragmentShader)};
    const unsigned program = glCreateProgram();
    for (const unsigned part : parts) glAttachShader(program, part);
    glLinkProgram(program);
    for (const unsigned part : parts) glDeleteShader(part);
    int works = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &works);
    if (works) return program;
    char text[4096] = "";
    glGetProgramInfoLog(program, sizeof text, nullptr, text);
    glDeleteProgram(program);
    throw std::runtime_error(std::string("shader: ") + text);
}
