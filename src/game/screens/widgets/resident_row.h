#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// A row of the resident list. It has several pages; the player changes the page of all rows
// together.
struct ResidentRow {
    static constexpr int kWidth = 222, kHeight = 36;
    enum Page { NAME_JOB, LIFE_EQUIP, PARAMETER_1, PARAMETER_2, PARAMETER_3, SKILL, PAGES };
    // The value at the right end of the first page.
    enum Figure { AVERAGE_LEVEL, JOURNEYS, ENERGY, CANNOT_GO, INHERITED, LIVES_AT_WORK };

    int page = NAME_JOB;
    Figure figure = AVERAGE_LEVEL;
    int energy = 0;  // price for taking this person along; 0: not shown
    int frame = 0;
    bool chosen = false;    // is a member of the party
    bool away = false;      // is exploring, in a list of explorers
    bool explores = false;  // … in any other list
    bool veiled = false;    // cannot be chosen
};
void DrawResidentListBox(morvo::Graphics& g, int x, int y, Entity& resident,
                         const ResidentRow& row);

}  // namespace game
