#pragma once
#include <optional>
#include <vector>

#include "base/coordinate.h"
#include "game/game.h"

namespace game {
class TownSystem;
class World;
struct MapChipData;
enum class Refusal;

// The room that the current town has for new things.
class TownRoom {
  public:
    explicit TownRoom(World& world);

    std::vector<Location> PlacesFor(const MapChipData& chip) const;
    // Whether some place in the town refuses it for this reason
    bool IsRefusedFor(Refusal why, const MapChipData& chip) const;
    // If there is none: what the player can do.
    enum class Help { FartherFromOthers, ClearGrass, BuildTower, None };
    Help WhatHelps(const MapChipData& chip) const;
    // Where the chip would fit without the tall grass, as near to the hall as possible: its middle
    std::optional<Location> PlaceInGrass(const MapChipData& chip) const;
    // Whether the chip would fit if a watchtower at this place gave its land to the town.
    bool TowerMakesRoom(const MapChipData& chip, Location tower) const;

  private:
    bool IsInTown(Location at) const;
    bool IsNobodys(Location at) const;
    bool CanBeFree(const MapChipData& chip, Location at) const;

    World& world_;
    const TownSystem& towns_;
};

}  // namespace game
