#include "host/desktop/offscreen_context.h"

#include <SDL.h>

#include <stdexcept>

#include "host/desktop/context_settings.h"

namespace morvo {

void OpenOffscreenContext() {
    static bool isOpen = false;
    if (isOpen) return;
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_Init(SDL_INIT_VIDEO)) throw std::runtime_error(SDL_GetError());
    SetContextAttributes();
    // All pictures are drawn into textures, so the size of this window does not matter.
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL);
    if (!window || !SDL_GL_CreateContext(window))
        throw std::runtime_error(std::string("no OpenGL ES 3 here: ") + SDL_GetError());
    isOpen = true;
}

}  // namespace morvo
