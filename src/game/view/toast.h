#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "game/common/colors.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// A line of text that rises from a point of the screen and disappears after some seconds.
class Toast {
  public:
    static constexpr int32_t COLOR_RED = AppData::Rgb(255, 140, 120);
    static constexpr int32_t COLOR_BLUE = AppData::Rgb(30, 30, 255);
    static constexpr int32_t COLOR_AQUA = AppData::Rgb(30, 255, 255);

    static void Add(const std::string& message, int32_t color = COLOR_RED);  // centred
    static void Add(const std::string& message, int32_t color, int x, int y);
    static void Draw(Graphics& g);
    static void Clear() { messages_.clear(); }
    static void ClearOld();  // all that were not added just now
    // Takes all texts away. They rise when the result is called.
    static std::function<void()> Hold();

  private:
    struct Message {
        std::string text;
        int64_t time;
        int32_t color;
        int x, y;
    };
    static inline std::vector<Message> messages_;
};

}  // namespace game
