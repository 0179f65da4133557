/*
 * Helps travellers get a mount, list the cells they may explore and unlock special chests next to
 * them. Each step works at once on the entity passed in and keeps nothing between calls. What must
 * last is written to the components, such as the subject of the AI or the flag on a chest.
 */
#include "game/ai/journey.h"

#include "base/cell_util.h"
#include "base/random.h"
#include "game/ai/choices.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/data/area_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/info_system.h"

namespace game {

// A stable that the search already finds for this person comes first, so repeated calls need no
// new reservation. Otherwise a random one from the town is tried, and if that reservation fails
// the result is null without trying another.
Entity* Ai::ReserveToRentVehicle(Entity& e) {
    auto& stables = e.world().system<VehicleRentalSystem>();
    if (Entity* stable = stables.SearchRentalFacility(&e)) return stable;
    if (!e.hasResident()) return nullptr;
    Entities free = stables.SerachRentableFacilities(e.resident().town);
    Entity* stable = Random::PickOr<Entities, Entity*>(free, nullptr);
    return stable && stables.ReserveToRent(stable, &e) ? stable : nullptr;
}

bool Ai::ReserveToRentVehicleAndSetAISubject(Entity& e) {
    Entity* stable = ReserveToRentVehicle(e);
    // On failure the former subject stays as it was.
    if (stable) e.ai().subject = stable;
    return stable;
}

std::deque<Vector2D<int>> Ai::CellsToExplore(const Entity& e, Location around) {
    std::deque<Vector2D<int>> cells;
    int range = DispatchAreaSelectSystem::GetDispatchRange(e);
    for (auto [cell, _] : CellUtil::GetRange(around.x, around.y, range, true))
        if (DispatchAreaSelectSystem::IsExplorableChip(e.world(), cell.x, cell.y))
            cells.push_back({cell.x, cell.y});
    // The order is that of GetRange, since the filter only leaves cells out.
    return cells;
}

void Ai::SearchSpecialTreasure(Entity& e) {
    World& world = e.world();
    Location at = At(e);
    if (world.system<AreaSystem>().GetAreaState(at.x, at.y) != AreaData::STATE_EXPLORED) return;
    const auto& cells = world.system<CellCullingSystem>();
    for (Location side : Direction::OFFSETS)
        for (Entity* chest : cells.GetCellEntities(at.x + side.x, at.y + side.y)) {
            // isOpenable also marks chests that were already found, so none is announced twice.
            if (!IsAlive(chest) || !chest->hasTreasure() || chest->treasure().isOpenable ||
                !chest->treasure().GetData().isSpecial())
                continue;
            chest->treasure().isOpenable = true;
            chest->seb().frame = 1;
            Location place = At(*chest);
            // The callback may run after this function has returned, so it holds a copy of the
            // place and not the chest.
            world.system<CameraScrollSystem>().StartScrollCamera(place.x, place.y, [&world, place] {
                InfoSystem::AddPopupAt(world, "特別な宝箱を見つけました。", place);
            });
            return;
        }
}

}  // namespace game
