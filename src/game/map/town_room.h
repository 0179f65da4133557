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

    // ---- If there are none, these tell what the player can do.
    // Whether some place in the town refuses the chip for this reason
    bool IsRefusedFor(Refusal why, const MapChipData& chip) const;
    // Where it would fit without the tall grass, as near to the hall as possible: its middle
    std::optional<Location> PlaceInGrass(const MapChipData& chip) const;
    // Whether it would fit if a watchtower gave its land to the town, at this place …
    bool TowerMakesRoom(const MapChipData& chip, Location tower) const;
    bool TowerMakesRoom(const MapChipData& chip) const;  // … or anywhere

  private:
    bool IsInTown(Location at) const;
    bool IsNobodys(Location at) const;
    bool CanBeFree(const MapChipData& chip, Location at) const;

    World& world_;
    const TownSystem& towns_;
};

}  // namespace game
