/*
 * Puts walls, doors, gates and railings on the edges of placed chips and closes the gaps when
 * chips are destroyed. OnPlaceMapChips chooses the method by the kind of chip. A wall is a child
 * of a chip and has a direction, so the edge between two cells can carry a wall from either side,
 * and the code often has to ask both: the near cell with dir, the far one with the inverted dir.
 * Carpets divide a house into rooms, but their walls hang on the floor below, so that the same
 * search finds them.
 */
#include "game/map/wall_place_system.h"

#include "base/deref.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/wall_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/trigger_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"

namespace game {
namespace {

using Chip = MapChipData;

// With building set, this gives what stands on the neighbouring cell, otherwise the floor below
// it. Callers need only test for null, since a chip without map chip data is left out too.
Entity* ChipBeside(const Entity& chip, int dir, bool building) {
    Location offset = Direction::OFFSETS[dir];
    Entity* neighbor = MapSystem::GetMapChip(chip.world(), chip.cell().xi + offset.x,
                                             chip.cell().yi + offset.y, building);
    return IsAlive(neighbor) && neighbor->hasMapChip() ? neighbor : nullptr;
}

// Two entrances side by side share one double door. Returns the picture for half of it, or for a
// single door.
int DoorFrame(const Entity& entrance, int type) {
    // An entrance looks to one side only, so the two halves get different pictures. Of two
    // entrances at x = 4 and 5 that face down, the left one sees its neighbour and gets 0, the
    // right one gets 1. A single door gets 1 as well.
    int side = entrance.hasDirection() && Direction::IsRightOrLeft(entrance.direction().dir)
                   ? Direction::UP
                   : Direction::RIGHT;
    const Entity* neighbor = ChipBeside(entrance, side, true);
    return neighbor && neighbor->mapChip().GetData().type == type ? 0 : 1;
}

// TriggerSystem counts the people on this place and opens the door of the entrance while there are
// any.
void OpenFrom(Entity& place, Entity& entrance) {
    place.AddTrigger({.dependencyEntity = &entrance});
}

const Entity* CarpetOn(const Entity& floor) {
    return floor.cell().SearchChildHasMapChipTypeOf(Chip::TYPE_FLOOR);
}

// Old saves may have several walls in one place.
void RemoveWallsBetween(Entity& floor, int dir, Entity& next) {
    // A call takes out one wall at most, so each side repeats until it has none left.
    while (WallPlaceSystem::DestroyWall(floor, dir)) {
    }
    while (WallPlaceSystem::DestroyWall(next, Direction::Invert(dir))) {
    }
}

}  // namespace

Entity* WallPlaceSystem::GetWall(const Entity& chip, int dir) {
    for (Entity* child : chip.cell().children)
        if (IsAlive(child) && child->hasSeb() && child->seb().res == AppData::RSRES_WALL &&
            child->hasDirection() && child->direction().dir == dir)
            return child;
    return nullptr;
}

// The right side of one cell is the left side of the next, so a wall on this edge may belong to
// either.
Entity* WallPlaceSystem::WallBetween(const Entity& chip, int dir) {
    if (Entity* wall = GetWall(chip, dir)) return wall;
    const Entity* next = ChipBeside(chip, dir, false);
    return next ? GetWall(*next, Direction::Invert(dir)) : nullptr;
}

// Of two walls on the same edge at most one can pass: if one faces up or left, the other faces
// down or right and fails the first test.
bool WallPlaceSystem::IsBehindLowWall(const Entity& wall) {
    int dir = wall.direction().dir;
    const Entity* chip = wall.cell().parent;
    if ((dir != Direction::UP && dir != Direction::LEFT) || !IsAlive(chip) || !chip->hasMapChip() ||
        chip->mapChip().GetData().category != Chip::CATEGORY_HOME_FLOOR)
        return false;
    const Entity* next = ChipBeside(wall, dir, false);  // the floor, also below furniture
    return next && GetWall(*next, Direction::Invert(dir));
}

// If both cells have a wall on the edge, both get the same answer. For two home floors side by
// side, the left one asks to the right and gets its own wall. The right one asks to the left,
// finds its own wall behind the other and gets that one too.
Entity* WallPlaceSystem::SeenWall(const Entity& chip, int dir) {
    Entity* near = GetWall(chip, dir);
    const Entity* next = ChipBeside(chip, dir, false);
    Entity* far = next ? GetWall(*next, Direction::Invert(dir)) : nullptr;
    return near && !(far && IsBehindLowWall(*near)) ? near : far;
}

// Tells beforehand whether this carpet would need a new wall on this side, without placing it. The
// tests for the neighbour, the entrance and the same carpet match those in PlaceRoomWalls, so
// change them together.
bool WallPlaceSystem::EndsRoom(const Entity& floor, int dir, const Chip& carpet) {
    const Entity *next = ChipBeside(floor, dir, false), *above = ChipBeside(floor, dir, true);
    if (!next || !above || IsEntrance(above->mapChip().GetData())) return false;
    const Entity* other = CarpetOn(*next);
    return !(other && other->mapChip().dataId == carpet.id) && !GetWall(floor, dir);
}

// The carpet decides the looks of a room, and the floor does so only where no carpet lies.
const WallData& WallPlaceSystem::WallsOf(const Entity& floor) {
    const Entity* carpet = CarpetOn(floor);
    return (carpet ? *carpet : floor).mapChip().GetData().wallData();
}

// Collects the walls that stand between this floor and neighbours with the same carpet, from both
// sides of each edge. The carried carpet is compared as an entity, not by its kind, so another
// carpet of the same kind still counts.
Entities WallPlaceSystem::WallsOfSameRoom(const Entity& floor, const Chip& carpet,
                                          const Entity* carried) {
    Entities walls;
    for (int dir : Direction::DIRECTIONS) {
        const Entity* next = ChipBeside(floor, dir, false);
        const Entity* other = next ? CarpetOn(*next) : nullptr;
        if (!other || other == carried || other->mapChip().dataId != carpet.id) continue;
        for (Entity* wall : {GetWall(floor, dir), GetWall(*next, Direction::Invert(dir))})
            if (wall) walls.push_back(wall);
    }
    return walls;
}

bool WallPlaceSystem::DestroyWall(Entity& chip, int dir) {
    return CellSystem::DestroyChild(&chip, GetWall(chip, dir));
}

Entity* WallPlaceSystem::PlaceWall(Entity& chip, int dir, const WallData& looks) {
    // Looks with -1 have no picture. Callers then get null, which PartRooms counts as no wall
    // placed.
    if (looks.img == -1 || looks.seb == -1) return nullptr;
    const CellComponent& cell = chip.cell();
    Entity& wall = chip.world().CreateWall({.at = {cell.xi, cell.yi},
                                            .y = float(chip.mapChip().GetData().height),
                                            .res = AppData::RSRES_WALL,
                                            .seb = looks.seb,
                                            .img = looks.img,
                                            .dir = dir},
                                           true);
    // A carpet is itself a child, so its wall goes to the floor below it. GetWall looks among the
    // children of the floor and would not find it on the carpet. Only the height still comes from
    // the carpet.
    CellSystem::AddChild(cell.parent ? cell.parent : &chip, &wall);
    PopUp(wall);
    return &wall;
}

// Opens the edges to neighbours of the same floor. A neighbour with a carpet is a room of its own,
// so there the edge is closed instead, if it has no wall from either side.
void WallPlaceSystem::JoinFloors(Entity& floor) {
    for (int dir : Direction::DIRECTIONS) {
        Entity* next = ChipBeside(floor, dir, false);
        if (!next || next->mapChip().dataId != floor.mapChip().dataId) continue;
        if (!CarpetOn(*next))
            RemoveWallsBetween(floor, dir, *next);
        else if (!WallBetween(floor, dir))  // it went on here until now
            PartRooms(floor, dir);
    }
}

bool WallPlaceSystem::PartRooms(Entity& floor, int dir) {
    Entity* next = ChipBeside(floor, dir, false);
    if (!next || next->mapChip().GetData().category != Chip::CATEGORY_HOME_FLOOR) return false;
    auto close = [](Entity& room, int side) {
        return !GetWall(room, side) && PlaceWall(room, side, WallsOf(room));
    };
    // Both sides are closed before the results are combined. Written as one expression with ||,
    // the second call would be left out as soon as the first had placed a wall.
    bool near = close(floor, dir), far = close(*next, Direction::Invert(dir));
    return near || far;
}

// Sides has one bit for each direction. A value of 5 has bits 0 and 2 set, so directions 0 and 2
// get a wall.
void WallPlaceSystem::PlaceWalls(Entity& chip, int sides, const WallData& looks) {
    for (int dir : Direction::DIRECTIONS)
        if (sides >> dir & 1) PlaceWall(chip, dir, looks);
}

Entity& WallPlaceSystem::PlaceEntranceDoor(Entity& entrance, int dir, int frame, int img) {
    const CellComponent& cell = entrance.cell();
    Entity& door =
        entrance.world().CreateEntranceDoor({.at = {cell.xi, cell.yi},
                                             .y = float(entrance.mapChip().GetData().height),
                                             .res = AppData::RSRES_WALL,
                                             .seb = DoorSprite(dir),
                                             .img = img,
                                             .frame = frame,
                                             .dir = dir});
    // The door must be a child of the entrance, because TriggerSystem searches there for the
    // picture to open.
    CellSystem::AddChild(&entrance, &door);
    PopUp(door);
    return door;
}

// The order of the tests matters: entrances, bridges and carpets have their own rules, and what
// remains is walled like a house. A chip of TYPE_BRIDGE that IsBridge does not accept gets
// nothing.
void WallPlaceSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* chip : chips) {
        if (!IsWallEnabled(chip)) continue;
        const Chip& data = chip->mapChip().GetData();
        if (data.type == Chip::TYPE_ENTRANCE)
            PlaceDoors(*chip);
        else if (data.type == Chip::TYPE_BARRIER_ENTRANCE)
            PlaceGate(*chip);
        else if (IsBridge(data))
            PlaceRailings(*chip);
        else if (data.category == Chip::CATEGORY_CARPET)
            PlaceRoomWalls(*chip);
        else if (data.type != Chip::TYPE_BRIDGE)
            PlaceHouseWalls(*chip);
    }
}

// Doors face away from the floor behind them.
void WallPlaceSystem::PlaceDoors(Entity& entrance) {
    const Entity* land = LandSystem::GetLandHits(world_, entrance.cell());
    for (int dir : Direction::DIRECTIONS) {
        Entity* floor = ChipBeside(entrance, dir, false);
        if (!floor || floor->mapChip().GetData().category != Chip::CATEGORY_HOME_FLOOR) continue;
        // On a plot the house decides the picture of the door, elsewhere the entrance itself.
        int img = land ? land->land().houseData().img : entrance.mapChip().GetData().wallData().img;
        PlaceEntranceDoor(entrance, Direction::Invert(dir),
                          DoorFrame(entrance, Chip::TYPE_ENTRANCE), img);
        // Both cells hold the door open, so it does not close while somebody walks from the
        // doorway onto the floor.
        OpenFrom(entrance, entrance);
        OpenFrom(*floor, entrance);
    }
}

void WallPlaceSystem::PlaceGate(Entity& entrance) {
    // A site counts as what it will become, so the gate is right before its fence is finished.
    auto hasPost = [&](int dir) {  // or will have one, if it is not built yet
        const Entity* next = ChipBeside(entrance, dir, true);
        if (!next) return false;
        const ConstructionComponent* site = next->findConstruction();
        int type = (site ? site->GetData() : next->mapChip().GetData()).type;
        return type == Chip::TYPE_BARRIER || type == Chip::TYPE_BARRIER_ENTRANCE;
    };
    // The way can lead up or to the left, and the posts are expected across it. Both are tried, as
    // the fence may run in either direction.
    for (auto [dir, across] :
         {std::pair<int, int>(Direction::UP, Direction::LEFT), {Direction::LEFT, Direction::UP}}) {
        Entity* way = ChipBeside(entrance, dir, true);
        if (!way || hasPost(dir)) continue;
        // With a post below, but none above or to the left, the fence runs up and down and its
        // upper post is missing. A leaf for the way up would then be wrong, and the second round,
        // to the left, hangs it.
        if (!hasPost(across) && hasPost(Direction::Invert(dir))) continue;  // one post has burnt
        Entity& leaf = PlaceEntranceDoor(entrance, Direction::Invert(dir),
                                         DoorFrame(entrance, Chip::TYPE_BARRIER_ENTRANCE),
                                         entrance.mapChip().GetData().wallData().img);
        // A palisade stands in the middle of its cells, a garden fence at their edges.
        leaf.position().x += float(Direction::OFFSETS[dir].x * Spot::kStep / 2);
        // The rows of the map lie along z, so the y of the offset goes there.
        leaf.position().z += float(Direction::OFFSETS[dir].y * Spot::kStep / 2);
        OpenFrom(entrance, entrance);
        OpenFrom(*way, entrance);
    }
}

// Only edges to water get a railing. The ends on land and the edges to other parts of the bridge
// stay open, because there the neighbour is not water.
void WallPlaceSystem::PlaceRailings(Entity& bridge) {
    int sides = 0;
    for (int dir : Direction::DIRECTIONS) {
        const Entity* neighbor = ChipBeside(bridge, dir, true);
        if (neighbor && neighbor->mapChip().GetData().category == Chip::CATEGORY_WATER)
            sides |= 1 << dir;
    }
    PlaceWalls(bridge, sides, bridge.mapChip().GetData().wallData());
}

// A wall stands on every side where the neighbour is not the same floor. Between two kinds of floor
// both have a wall.
void WallPlaceSystem::PlaceHouseWalls(Entity& chip) {
    const Chip& data = chip.mapChip().GetData();
    for (int dir : Direction::DIRECTIONS) {
        Entity* neighbor = ChipBeside(chip, dir, true);
        // At the edge of the map there is no neighbour and hence no wall.
        if (!neighbor) continue;
        const Chip& other = neighbor->mapChip().GetData();
        bool walled = other.Check(Chip::FLAG_WALL_PLACE);
        // The same floor goes on here, so the edge stays open. The flag is needed too: a chip that
        // takes no walls gets one beside it even if it has the same id.
        if (other.id == data.id && walled) continue;
        PlaceWall(chip, dir, data.wallData());
        bool ahead = dir == Direction::RIGHT || dir == Direction::DOWN;
        if (walled && ahead && !IsEntrance(other) && !GetWall(*neighbor, Direction::Invert(dir)))
            PlaceWall(*neighbor, Direction::Invert(dir), other.wallData());
    }
}

void WallPlaceSystem::PlaceRoomWalls(Entity& carpet) {
    // A carpet must lie on a floor, as that floor will carry the walls.
    Entity& floor = Deref(carpet.cell().parent);
    for (int dir : Direction::DIRECTIONS) {
        // The floor tells which carpet lies next door, but only the chip above it shows whether an
        // entrance stands there.
        Entity *next = ChipBeside(carpet, dir, false), *above = ChipBeside(carpet, dir, true);
        if (!next || !above) continue;
        const Entity* other = CarpetOn(*next);
        // Next to the same carpet the room goes on, so old walls go. Elsewhere PartRooms, called
        // inside the condition, closes both sides if the neighbour is a home floor. If it placed
        // nothing and this side is still open, as beside ground outdoors, the carpet places its
        // own wall. An entrance keeps its edge free for the door.
        if (other && other->mapChip().dataId == carpet.mapChip().dataId)
            RemoveWallsBetween(floor, dir, *next);
        else if (!IsEntrance(above->mapChip().GetData()) && !PartRooms(floor, dir) &&
                 !GetWall(floor, dir))
            PlaceWall(carpet, dir, carpet.mapChip().GetData().wallData());
    }
}

// Without its front door, the house has a wall there again.
void WallPlaceSystem::CloseHouse(const Entity& entrance) {
    // The wall belongs to the floor and faces the lost door: for a floor above the entrance it
    // stands on the lower side. A floor that already has a wall there keeps it.
    for (int dir : Direction::DIRECTIONS) {
        Entity* floor = ChipBeside(entrance, dir, false);
        int back = Direction::Invert(dir);
        if (floor && floor->mapChip().GetData().category == Chip::CATEGORY_HOME_FLOOR &&
            !GetWall(*floor, back))
            PlaceWall(*floor, back, floor->mapChip().GetData().wallData());
    }
}

void WallPlaceSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips) {
        // The entrance has to be handled before the tests below, which may skip it. It must still
        // be alive here, because CloseHouse finds the floor from its cell.
        if (IsAlive(chip) && chip->hasMapChip() &&
            chip->mapChip().GetData().type == Chip::TYPE_ENTRANCE)
            CloseHouse(*chip);
        if (!IsWallEnabled(chip) || !chip->hasFacility()) continue;
        // A destroyed chip leaves its neighbours open on the side where they joined it, so each
        // gets a wall towards the gap. Fences and gates are left out, and a side that already has
        // a wall gets no second one.
        for (int dir : Direction::DIRECTIONS) {
            Entity* neighbor = ChipBeside(*chip, dir, true);
            if (!IsWallEnabled(neighbor) || !neighbor->hasFacility()) continue;
            const Chip& other = neighbor->mapChip().GetData();
            int back = Direction::Invert(dir);
            if (other.type != Chip::TYPE_BARRIER && other.type != Chip::TYPE_BARRIER_ENTRANCE &&
                !GetWall(*neighbor, back))
                PlaceWall(*neighbor, back, other.wallData());
        }
    }
}

}  // namespace game
