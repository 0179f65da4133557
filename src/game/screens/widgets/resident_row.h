#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// A row of the resident list. The player turns all rows to another page.
struct ResidentRow {
    static constexpr int kWidth = 222, kHeight = 36;
    enum Page { NAME_JOB, LIFE_EQUIP, PARAMETER_1, PARAMETER_2, PARAMETER_3, SKILL, PAGES };
    // What the first page tells at its right end.
    enum Figure { AVERAGE_LEVEL, JOURNEYS, ENERGY, CANNOT_GO, INHERITED, LIVES_AT_WORK };

    int page = NAME_JOB;
    Figure figure = AVERAGE_LEVEL;
    int energy = 0;  // that it costs to take him along; 0 is not shown
    int frame = 0;
    bool chosen = false;    // one of the members
    bool away = false;      // exploring, in a list of explorers
    bool explores = false;  // … in any other
    bool veiled = false;    // cannot be chosen
};
void DrawResidentListBox(morvo::Graphics& g, int x, int y, Entity& resident,
                         const ResidentRow& row);

}  // namespace game
