#pragma once

struct Image;
struct SDL_Window;

// The GL context, and what both halves of a frame draw with. Everything on the GPU is made when it is first needed and
// can be made again, so that nothing else cares whether there is a display.
namespace gpu {
// The open window, as SDL made it with SDL_WINDOW_OPENGL. Whoever closes it calls end first.
inline SDL_Window* screen = nullptr;

// Makes a context current: the window's, or one without a display (SDL's "offscreen" driver). False when there is none.
bool begin();
bool isSoftware(); // the processor paints, as there is no graphics card
void end();        // gives up the context and all that it holds

unsigned program(const char* vertexShader, const char* fragmentShader); // throws with the compiler's text
unsigned load(const Image& image); // as a new texture, bound, which the caller deletes
unsigned texture(int picture);     // binds one of textures::at, or a white one for -1
}
