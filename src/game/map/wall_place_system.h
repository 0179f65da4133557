#pragma once
#include "game/map/base_wall_system.h"

namespace game {
struct MapChipData;
struct WallData;

// Places walls, railings and doors around new chips, and walls in the gaps that removed chips
// leave.
class WallPlaceSystem final : public BaseWallSystem {
  public:
    using BaseWallSystem::BaseWallSystem;

    static Entity* GetWall(const Entity& chip, int dir);  // the wall on that side, or null
    // … which can belong to the neighbour on that side
    static Entity* WallBetween(const Entity& chip, int dir);
    // If two rooms of a house meet there, both have a wall. The high one of the nearer room would
    // hide the other room, so it is not drawn.
    static bool IsBehindLowWall(const Entity& wall);
    static Entity* SeenWall(const Entity& chip, int dir);  // the other one, or the only one
    static bool CheckChildHasWall(const Entity& chip, int dir) { return GetWall(chip, dir); }
    // Whether such a carpet has a wall there: where it ends, and the house has none.
    static bool EndsRoom(const Entity& floor, int dir, const MapChipData& carpet);
    static const WallData& WallsOf(const Entity& floor);  // of the carpet on it, if it has one
    // The walls towards the same carpet beside it. They go when such a carpet comes there, except
    // towards the place from which it is `carried`.
    static Entities WallsOfSameRoom(const Entity& floor, const MapChipData& carpet,
                                    const Entity* carried = nullptr);
    static bool DestroyWall(Entity& chip, int dir);
    static Entity* PlaceWall(Entity& chip, int dir, const WallData& looks);
    // Two rooms of a house that meet there get the walls that they lack. False: they lack none.
    static bool PartRooms(Entity& floor, int dir);
    // After a carpet has gone: removes the walls between its floor and the same floor beside it. A
    // carpet beside it keeps its wall.
    static void JoinFloors(Entity& floor);
    static void PlaceWalls(Entity& chip, int sides, const WallData& looks);  // bits of directions
    static void PlaceGate(Entity& entrance);  // its doors; `entrance` interrupts a palisade
    static Entity& PlaceEntranceDoor(Entity& entrance, int dir, int frame, int img);
    static int DoorSprite(int dir) { return 4 + dir; }  // of a door that faces this way

    void OnPlaceMapChips(const Entities& chips) override;
    void OnDestructMapChips(const Entities& chips, bool byAttack) override;

  private:
    void PlaceDoors(Entity& entrance);
    static void CloseHouse(const Entity& entrance);
    void PlaceRailings(Entity& bridge);
    void PlaceHouseWalls(Entity& chip);
    void PlaceRoomWalls(Entity& carpet);
};

}  // namespace game
