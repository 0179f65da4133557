#pragma once
#include <string_view>
#include <utility>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/view/cell_marks.h"

// What ChipPlaceSystem shows while the player places things. Other edit modes draw ghosts, too.
namespace game {
struct MapChipData;

// The half-transparent chip, for one block.
void DrawGhost(morvo::Graphics& g, World& world, const MapChipData& chip, const morvo::Rect& block,
               int dir);
// … and the walls of the room that a carpet on these cells makes
void DrawCarpetWalls(morvo::Graphics& g, World& world, const MapChipData& carpet,
                     const std::vector<morvo::Rect>& blocks, const Entity* carried = nullptr);

// The ghost on the ground, with the marks under it.
struct PlaceGround {
    const MapChipData& chip;
    int dir = 0, frame = 0;
    Location cell;                           // the place of the chip
    morvo::Rect newLand;                     // for the town
    const std::vector<morvo::Rect>& blocks;  // that would be built
    std::vector<std::pair<Location, CellMark>> marks;
    bool isWalledIn = false;  // nobody could reach an entrance there
    Entities goals;           // lines of balls lead there
};
void DrawPlaceGround(morvo::Graphics& g, World& world, const PlaceGround& ground);
// A blinking mark on a signpost or an entrance, which shows whether guests can go on from there.
void DrawWaypoint(morvo::Graphics& g, const Entity& place, bool reaches, int frame);

// The panels around the ghost: price, buttons, stock.
struct PlacePanels {
    const MapChipData& chip;
    Pos at;                     // see PlacePanelPoint
    Location cell;              // the place of the chip
    std::string_view question;  // takes the place of the price
    int cells = 1;              // that have to be paid
    int taken = 0;              // pieces from the stock
    bool canConfirm = false, canTurn = false;
};
void DrawPlacePanels(morvo::Graphics& g, World& world, const PlacePanels& panels);
// On the screen, at the lower edge of the ghost. `plot`: where the entrance has to be, or null
Pos PlacePanelPoint(World& world, const MapChipData& chip, morvo::Rect area, const Entity* plot);

}  // namespace game
