#pragma once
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

    std::vector<Location> PlacesFor(const MapChipData& chip) const;  // its first cells

    // ---- If there are none, these tell what the player can do.
    // Whether some place in the town refuses the chip for this reason
    bool IsRefusedFor(Refusal why, const MapChipData& chip) const;
    bool FitsWithoutGrass(const MapChipData& chip) const;  // if the player removes the tall grass
    bool TowerMakesRoom(const MapChipData& chip) const;    // if a watchtower gives its land

  private:
    bool IsInTown(Location at) const;
    bool IsNobodys(Location at) const;
    bool IsFree(const MapChipData& chip, Location at) const;
    bool CanBeFree(const MapChipData& chip, Location at) const;
    bool MakesRoom(Location tower, const MapChipData& chip) const;

    World& world_;
    const TownSystem& towns_;
};

}  // namespace game
