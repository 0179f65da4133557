#pragma once
#include <string>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// Somebody in a list of few: portrait, name and job, a note, and what a tap does.
struct PersonRow {
    static constexpr int kWidth = 208, kHeight = 42;

    const Entity* person = nullptr;  // null: a free place
    std::string note = {};           // in the upper right corner
    std::string_view button = {};    // the face of a small button; the list takes the tap
    int frame = 0;                   // moves the figure
};
void DrawPersonRow(morvo::Graphics& g, int x, int y, const PersonRow& row);

}  // namespace game
