#pragma once
#include <string>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// A person in a short list: portrait, name, job, a note, and a button.
struct PersonRow {
    static constexpr int kWidth = 208, kHeight = 42;

    const Entity* person = nullptr;  // null: a free place
    std::string note = {};           // in the upper right corner
    std::string_view button = {};    // text of a small button; the list handles the tap
    int frame = 0;                   // animation of the figure
};
void DrawPersonRow(morvo::Graphics& g, int x, int y, const PersonRow& row);

}  // namespace game
