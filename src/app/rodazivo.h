#pragma once

#include <cstdint>

#include "base/ref.h"

namespace morvo {

class Graphics;
class ResourceManager;

// A few pictures that are needed before those of the game have loaded.
struct Rodazivo {
    enum Sprites { CONNECTING = 1, CONNECTING_ANIM, BALLOON = 3, SCREEN_CURSOR = 10, WINDOW = 14 };

    static inline Ref<ResourceManager> resource;  // null until the game has loaded it

    // A turning sign while something is loading. Without pictures nothing is drawn.
    static void DrawConnectingAnim(Graphics& g, float x, float y, int64_t elapsedMs);
    static void DrawCursor(Graphics& g, float x, float y, int frame);  // moves in a circle
    // A window with a board for its title, and a bar in it.
    enum Bar { PLAIN = 1, CHOSEN, IN_USE };
    static void DrawWindow(Graphics& g, float x, float y, int width, int height);
    static void DrawBar(Graphics& g, float x, float y, int width, Bar bar);
    // Links to pages of the service about data protection and about money. The second one is only
    // drawn in countries whose law requires it. Styles: 0 wide, 1 narrow.
    static void DrawPrivacyPolicy(Graphics& g, int x, int y, int anchor, int touchId = 3);
    static void DrawCurrencyPolicy(Graphics& g, int x, int y, int style, int anchor,
                                   int touchId = 3);
};

}  // namespace morvo
