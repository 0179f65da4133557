/*
 * Puts the fences round plots and the hall, and the barriers, on their map chips as child
 * entities, and keeps the joints to their neighbours up to date. New chips arrive in batches in
 * OnPlaceMapChips, which OnEnabled ties to the world's event; it picks a method by chip type and
 * animates the result. The sides of a piece are a mask of 1 << dir bits in the frame of its
 * sprite. Later changes find that sprite with FenceOf among the children of the chip, so a piece
 * must be added there.
 */
#include "game/map/fence_place_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/wall_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"

namespace game {
namespace {

using Chip = MapChipData;
constexpr int kFence = 2, kBarrier = 9;  // sprites of the walls
constexpr int kHallFence = 25;           // its picture
constexpr int kPost = 4;                 // used instead of a direction where sides meet

Entity* FenceOf(const Entity& chip) {
    for (Entity* child : chip.cell().children)
        if (IsAlive(child) && child->hasSeb() && child->seb().res == AppData::RSRES_WALL)
            return child;
    return nullptr;
}

// The sides of a chip on which the type of the neighbour fits.
template <class Fits>
int SidesOf(const Entity& chip, Fits fits) {
    // A missing neighbour sets no bit. If the type fits in the directions 0 and 2, the result is 1
    // + 4 = 5.
    int sides = 0;
    for (int dir : Direction::DIRECTIONS) {
        const Entity* neighbor =
            MapSystem::GetNeighborMapChip(chip.world().map(), chip.cell().xi, chip.cell().yi, dir);
        if (IsAlive(neighbor) && neighbor->hasMapChip() && fits(neighbor->mapChip().GetData().type))
            sides |= 1 << dir;
    }
    return sides;
}
// A barrier reaches out to the next one and to a gate between them.
int BarriersAround(const Entity& chip) {
    return SidesOf(chip, [](int type) {
        return type == Chip::TYPE_BARRIER || type == Chip::TYPE_BARRIER_ENTRANCE;
    });
}

// Barriers beside bare ground no longer reach out to the one that stood there.
void LetGo(const Entity& ground) {
    for (int dir : Direction::DIRECTIONS) {
        const Entity* neighbor = MapSystem::GetNeighborMapChip(
            ground.world().map(), ground.cell().xi, ground.cell().yi, dir);
        if (!IsAlive(neighbor) || !neighbor->hasMapChip() ||
            neighbor->mapChip().GetData().type != Chip::TYPE_BARRIER)
            continue;
        // Seen from the neighbour, the ground lies in the opposite direction, so that is the bit
        // to clear. Its other sides stay as they are.
        if (Entity* barrier = FenceOf(*neighbor))
            barrier->seb().frame &= ~(1 << Direction::Invert(dir));
    }
}

NewChip LooksOn(const Entity& chip, int seb, int img) {
    return {.at = {chip.cell().xi, chip.cell().yi},
            .y = float(chip.mapChip().GetData().height),
            .res = AppData::RSRES_WALL,
            .seb = seb,
            .img = img};
}

}  // namespace

Entity* FencePlaceSystem::PlaceFences(Entity& chip, int sides, int img, bool adjustDepth) {
    if (!sides) return nullptr;
    // Only a mask with a single bit equals 1 << dir for some direction. UP alone finds UP, while
    // UP and LEFT together find nothing and take kPost. The full mask still goes into the frame
    // below.
    auto side = std::ranges::find(Direction::DIRECTIONS, sides, [](int dir) { return 1 << dir; });
    int dir = side == std::end(Direction::DIRECTIONS) ? kPost : *side;
    Entity& fence = PlaceFence(chip, dir, img, adjustDepth);
    fence.seb().frame = sides;
    return &fence;
}

Entity& FencePlaceSystem::PlaceFence(Entity& chip, int dir, int img, bool adjustDepth) {
    NewChip looks = LooksOn(chip, kFence, img);
    looks.dir = dir;
    Entity& fence = chip.world().CreateWall(looks, adjustDepth);
    // The chip must hold the piece as a child: FenceOf searches there, and DestroyChildren clears
    // it from there.
    CellSystem::AddChild(&chip, &fence);
    return fence;
}

Entity& FencePlaceSystem::PlaceBarrier(Entity& chip, int sides, int img) {
    NewChip looks = LooksOn(chip, kBarrier, img);
    looks.frame = sides;
    Entity& barrier = chip.world().CreateBarrier(looks);
    CellSystem::AddChild(&chip, &barrier);
    return barrier;
}

void FencePlaceSystem::ChangeFenceDir(const Entity& chip, int dir) {
    if (Entity* fence = FenceOf(chip)) fence->seb().SetLayer(dir);
}

// Replaces the whole mask, so sides must name all neighbours and not just a new one. Null if no
// barrier stands there, which AddModifyAnimation accepts.
Entity* FencePlaceSystem::ChangeBarrierFrame(const Entity& chip, int sides) {
    Entity* barrier = FenceOf(chip);
    if (barrier) barrier->seb().frame = sides;
    return barrier;
}

// Only adds the side towards the gate and counts the barriers where it was missing, so a second
// call for the same gate returns 0.
int FencePlaceSystem::ConnectToGate(const Entity& gate) {
    int changed = 0;
    for (int dir : Direction::DIRECTIONS) {
        const Entity* neighbor =
            MapSystem::GetNeighborMapChip(gate.world().map(), gate.cell().xi, gate.cell().yi, dir);
        if (!IsAlive(neighbor) || !neighbor->hasMapChip() ||
            neighbor->mapChip().GetData().type != Chip::TYPE_BARRIER)
            continue;
        Entity* barrier = FenceOf(*neighbor);
        int side = 1 << Direction::Invert(dir);
        if (barrier && !(barrier->seb().frame & side)) barrier->seb().frame |= side, changed++;
    }
    return changed;
}

void FencePlaceSystem::AddModifyAnimation(Entity* fence, int frame) {
    if (fence) PopUp(*fence, frame);
}

void FencePlaceSystem::AddModifyAnimations(const Entities& fences) {
    // Frames run 0, -1, -2 and so on, so each piece is one frame behind the one before it and a
    // row does not move all at once.
    for (int i = 0; Entity * fence : fences) AddModifyAnimation(fence, -i++);
}

void FencePlaceSystem::OnEnabled() {
    world_.AddEventHandler<&FencePlaceSystem::OnPlaceMapChip>(EventType::PlaceMapChip, this);
    world_.AddEventHandler<&FencePlaceSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
}

int FencePlaceSystem::GetFenceImgId(const Entity& land) {
    return Data::wallData.Get(land.land().houseData().fenceId).img;
}

void FencePlaceSystem::PlaceLandFence(Entity& boundary) {
    Location at{boundary.cell().xi, boundary.cell().yi};
    const Entity* land = LandSystem::GetLandHits(boundary.world(), at.x, at.y);
    if (!land) return;
    Rect plot = land->land().ToRect();
    // Each comparison gives 0 or 1, which is shifted to the bit of its side. In a plot of 4 x 3
    // cells at (10, 20), the cell (10, 20) gets UP and LEFT, (11, 20) only UP, and (11, 21)
    // nothing, so PlaceFences adds no fence there.
    int sides = (at.y == plot.y) << Direction::UP | (at.x == plot.Right() - 1) << Direction::RIGHT |
                (at.y == plot.Bottom() - 1) << Direction::DOWN |
                (at.x == plot.x) << Direction::LEFT;
    AddModifyAnimation(PlaceFences(boundary, sides, GetFenceImgId(*land), false));
}

// The fence stands at the outer edge only: not between paving stones, and not beside the hall.
void FencePlaceSystem::PlaceTownhallFence(Entity& boundary) {
    int sides = SidesOf(boundary, [](int type) {
        return type != Chip::TYPE_TOWNHALL_BOUNDARY && type != Chip::TYPE_BUILDING &&
               type != Chip::TYPE_CONSTRUCTION;
    });
    // Old children go first, because a boundary that is handled again would otherwise carry two
    // fences.
    CellSystem::DestroyChildren(&boundary);
    AddModifyAnimation(PlaceFences(boundary, sides, kHallFence, true));
}

void FencePlaceSystem::OnPlaceMapChips(const Entities& chips) {
    Entities neighbors;  // they connect to the new barrier or gate
    Entities barriers;
    for (Entity* chip : chips) {
        if (!IsAlive(chip) || !chip->hasMapChip()) continue;
        const Chip& data = chip->mapChip().GetData();
        if (data.type == Chip::TYPE_LAND_BOUNDARY) {
            PlaceLandFence(*chip);
        } else if (data.type == Chip::TYPE_TOWNHALL_BOUNDARY) {
            PlaceTownhallFence(*chip);
        } else if (data.type == Chip::TYPE_ENTRANCE || data.type == Chip::TYPE_BARRIER ||
                   data.type == Chip::TYPE_BARRIER_ENTRANCE) {
            for (int dir : Direction::DIRECTIONS) {
                Entity* neighbor = MapSystem::GetNeighborMapChip(world_.map(), chip->cell().xi,
                                                                 chip->cell().yi, dir);
                if (!IsAlive(neighbor) || !neighbor->hasMapChip()) continue;
                int type = neighbor->mapChip().GetData().type;
                // The first plot boundary beside an entrance gets the post, then the search ends.
                // Only its layer changes, not its mask of sides.
                if (data.type == Chip::TYPE_ENTRANCE && type == Chip::TYPE_LAND_BOUNDARY) {
                    ChangeFenceDir(*neighbor, kPost);
                    break;
                }
                // Neighbours from the same batch are left out, since they get their own barrier
                // with a fresh mask below. One that touches two new chips is listed twice and then
                // gets the same frame again.
                if (data.type != Chip::TYPE_ENTRANCE && type == Chip::TYPE_BARRIER &&
                    !Contains(chips, neighbor))
                    neighbors.push_back(neighbor);
            }
        }
        if (data.type == Chip::TYPE_TERRAIN) LetGo(*chip);
        if (data.type == Chip::TYPE_BARRIER)
            barriers.push_back(&PlaceBarrier(*chip, BarriersAround(*chip), data.wallData().img));
    }
    AddModifyAnimations(barriers);
    // These masks are worked out anew from the map, so they cover all new barriers and gates at
    // once.
    for (const Entity* neighbor : neighbors)
        AddModifyAnimation(ChangeBarrierFrame(*neighbor, BarriersAround(*neighbor)));
}

}  // namespace game
