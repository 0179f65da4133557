#pragma once
#include <string_view>

#include "app/touch.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// Buttons of any width, and those of one look. DrawButton2 (window.h) is what most screens use.
// A kind of 0 registers no touch.
void DrawButtonBase(morvo::Graphics& g, int x, int y, int w);
// A pictograph in the text stands before the words, both in the middle.
void DrawButton(morvo::Graphics& g, std::string_view text, int x, int y, int w, int kind, int value,
                const morvo::TouchOption& option = {});
void DrawCoinButton(morvo::Graphics& g, std::string_view text, int coins, int x, int y, int kind,
                    int value);
void DrawCancelButton(morvo::Graphics& g, int x, int y, int keyId);
// A sprite of any set with a text on it, known to its form by number.
void DrawButtonEx(morvo::Graphics& g, int button, std::string_view text, int x, int y, int resId,
                  int sebId, const morvo::TouchOption& option = {});

}  // namespace game
