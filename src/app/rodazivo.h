#pragma once

#include <cstdint>

#include "base/ref.h"

namespace morvo {

class Graphics;
class ResourceManager;

// A few pictures that can be needed before those of the game have loaded.
struct Rodazivo {
    enum Sprites { CONNECTING_ANIM = 2, BALLOON = 3, SCREEN_CURSOR = 10, WINDOW = 14 };

    static inline Ref<ResourceManager> resource;  // null until the game has loaded it

    // Turns while something is awaited. Without pictures there is nothing to see.
    static void DrawConnectingAnim(Graphics& g, float x, float y, int64_t elapsedMs);
    static void DrawCursor(Graphics& g, float x, float y, int frame);  // goes round and round
    // A sheet with a board above it, for the title; and a bar on it.
    enum Bar { PLAIN = 1, CHOSEN, IN_USE };
    static void DrawWindow(Graphics& g, float x, float y, int width, int height);
    static void DrawBar(Graphics& g, float x, float y, int width, Bar bar);
    // Links to what the service says about data and about money; the second stands only where the
    // law asks for it. Styles: 0 wide, 1 narrow.
    static void DrawPrivacyPolicy(Graphics& g, int x, int y, int anchor, int touchId = 3);
    static void DrawCurrencyPolicy(Graphics& g, int x, int y, int style, int anchor,
                                   int touchId = 3);
};

}  // namespace morvo
