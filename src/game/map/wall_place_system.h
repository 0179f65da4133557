#pragma once
#include "game/map/base_wall_system.h"

namespace game {
struct WallData;

// Puts up walls, railings and doors around new chips, and closes the gaps that removed ones leave.
class WallPlaceSystem final : public BaseWallSystem {
  public:
    using BaseWallSystem::BaseWallSystem;

    static Entity* GetWall(const Entity& chip, int dir);  // the one that faces there, or null
    static bool CheckChildHasWall(const Entity& chip, int dir) { return GetWall(chip, dir); }
    static bool DestroyWall(Entity& chip, int dir);
    static Entity* PlaceWall(Entity& chip, int dir, const WallData& looks);
    // Once no carpet parts it any more, a floor is one with the same floor beside it.
    static void JoinFloors(Entity& floor);
    static void PlaceWalls(Entity& chip, int sides, const WallData& looks);  // a bit for each
    static Entity& PlaceEntranceDoor(Entity& entrance, int dir, int frame, int img);

    void OnPlaceMapChips(const Entities& chips) override;
    void OnDestructMapChips(const Entities& chips, bool byAttack) override;

  private:
    void PlaceDoors(Entity& entrance);
    void PlaceGate(Entity& entrance);
    void PlaceRailings(Entity& bridge);
    void PlaceHouseWalls(Entity& chip);
};

}  // namespace game
