/*
 * Looks after things that people can gather: it ends reservations that are no longer needed, lets
 * loose goods vanish after a time, and answers what can be found in a cell. Init sorts them into
 * three separate subsets: movable goods, plants, and map chips. Update checks the goods each time
 * and the other two less often, while a new month checks the map chips once more. The static
 * queries keep no state of their own and read the entities directly.
 */
#include "game/economy/material_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/view/cell_culling_system.h"

namespace game {
namespace {

// The resource set of the picture decides, not a component for plants. LastsForEver,
// SearchMaterial and IsNature depend on this test.
bool Grows(const Entity& e) { return e.hasSeb() && e.seb().res == AppData::RSRES_NATURE; }

// Whether the person still needs a thing that he has reserved. Things are carried away; fields and
// trees are worked on the spot.
bool Wants(const Entity& person, const Entity& thing) {
    const AIComponent* ai = person.findAI();
    const HumanComponent* human = person.findHuman();
    // One line for two cases: without an AI the pointer is null and gives false; with `thing` as
    // its subject it gives true.
    if (!ai || ai->subject4 == &thing) return ai;
    if (!human || !thing.hasCell()) return false;
    // A farmer is matched by the id of the field, a gatherer by the cell that he is heading for.
    // Any other state gives up the reservation.
    if (ai->state == HumanComponent::STATE_FARMING)
        return ai->bl.Get(BKL::FARMING_FACILITY_ENTITY_ID, -1) == thing.id();
    return ai->state == HumanComponent::STATE_GATHER &&
           At(thing) == Location{human->targetXi_, human->targetYi_};
}

// Ends a reservation if the person now does something else.
void Release(Entity& thing) {
    GatherableComponent& gatherable = thing.gatherable();
    // Without a carrier nothing is cancelled. A dead carrier is tested first, so Wants sees only
    // living people.
    if (gatherable.carrier && (!IsAlive(gatherable.carrier) || !Wants(*gatherable.carrier, thing)))
        gatherable.Cancel(nullptr);
}

// A busy thing only has its reservation checked. One that is not busy but still hangs on a living
// parent is detached once that parent's AI has no subject; otherwise it would keep following him.
void UpdateCarrier(Entity& thing, const GatherableComponent& gatherable) {
    if (gatherable.isBusy()) return Release(thing);
    PositionComponent* position = thing.findPosition();
    if (!position || !IsAlive(position->parent)) return;
    const AIComponent* ai = position->parent->findAI();
    if (ai && !ai->subject4) position->parent = nullptr;  // it was put down
}

bool LastsForEver(const Entity& e) {
    const TreasureComponent* chest = e.findTreasure();
    return Grows(e) ||
           (chest && Data::treasureData.Get(chest->dataId).Check(TreasureData::FLAG_NON_LOST));
}

}  // namespace

void MaterialSystem::Init(World& world) {
    using namespace ComponentType;
    // The filters exclude each other, so no thing is handled twice in an update. Speed separates
    // goods from plants.
    goods_ = &world.GetSubSet(Filter::And(Gatherable, Speed).Nor(MapChip));
    plants_ = &world.GetSubSet(Filter::And(Gatherable).Nor(MapChip, Speed));
    grounds_ = &world.GetSubSet(Filter::And(Gatherable, MapChip));
    loopCounter_ = 0;
    const MapComponent& map = world.map();
    for (Entity& e : *goods_) {  // moves things outside of the map back into it
        CellComponent& cell = e.cell();
        if (map.Contains(cell.xi, cell.yi)) continue;
        // The key of the old cell must be taken before the coordinates change, because CellChange
        // reports it to the listeners.
        int oldKey = map.GetCellKey(cell.xi, cell.yi);
        // With a width of 50, xi 53 becomes 49 and x becomes 49 * stepX. An axis that was inside
        // keeps its exact position.
        if (int xi = std::clamp(cell.xi, 0, map.width - 1); xi != cell.xi)
            cell.xi = xi, e.position().x = float(xi * map.stepX);
        if (int yi = std::clamp(cell.yi, 0, map.height - 1); yi != cell.yi)
            cell.yi = yi, e.position().z = float(yi * map.stepZ);
        world.Send(EventType::CellChange, &e, oldKey);
    }
    world.AddEventHandler<&MaterialSystem::OnChangeMonth>(EventType::ChangeMonth, this);
}

void MaterialSystem::Update(int) {
    constexpr int kSeldom = 20;  // there are many plants, so check them less often
    // Starts again at 0 before the counter can overflow.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (loopCounter_ % kSeldom == 0)
        for (Subset* growing : {plants_, grounds_})
            growing->Each([](Entity& thing, GatherableComponent& gatherable) {
                if (gatherable.isBusy()) Release(thing);
            });

    // Expired things are only noted during the walk. Removing their component at once would change
    // the subset that Each is going through.
    Entities gone;
    goods_->Each([&](Entity& thing, GatherableComponent& gatherable) {
        UpdateCarrier(thing, gatherable);
        // The order matters: the lifetime falls only while the thing is free and can be lost, so
        // it stands still during a reservation. A lifeFrame of 1 falls to 0 and ends in this
        // update.
        if (gatherable.isFree() && !LastsForEver(thing) && --gatherable.lifeFrame < 1)
            gone.push_back(&thing);
    });
    for (Entity* thing : gone)
        thing->RemoveGatherable().RemoveModifyAnimation().AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::Blink, .maxFrame = 20, .destroy = true});
}

void MaterialSystem::OnChangeMonth(int, int) {
    for (Entity& ground : *grounds_)
        if (ground.gatherable().isBusy()) Release(ground);
}

// Returns the first match in the cell. Ground and plants are passed over, and `carried` limits the
// search to things that have the Invisible component.
Entity* MaterialSystem::SearchMaterial(World& world, int xi, int yi, int paramId, bool carried) {
    for (Entity* e : world.system<CellCullingSystem>().GetCellEntities(xi, yi))
        if (IsAlive(e) && e->hasGatherable() && !e->hasMapChip() && GetParamId(*e) == paramId &&
            !Grows(*e) && (!carried || e->hasInvisible()))
            return e;
    return nullptr;
}

bool MaterialSystem::CanGather(World& world, int xi, int yi) {
    // A cell without a map chip needs no test here, since Gives answers false for null.
    return CanGather(MapSystem::GetMapChip(world, xi, yi, false));
}

bool MaterialSystem::CanGather(const Entity* ground) {
    return Gives(ground) && ground->gatherable().isFree();
}

// Tells whether the ground is a source at all, even if somebody has reserved it; CanGather also
// demands that it is free. Fields are left out, and the cell must lie in the territory.
bool MaterialSystem::Gives(const Entity* ground) {
    if (!ground || !ground->hasGatherable() || !ground->hasMapChip()) return false;
    const MapChipData& chip = ground->mapChip().GetData();
    const CellComponent& cell = ground->cell();
    return chip.type != MapChipData::TYPE_FARMING && chip.Check(MapChipData::FLAG_WANDER_TARGET) &&
           ground->world().system<TerritorySystem>().IsTerritory(cell.xi, cell.yi);
}

Entity* MaterialSystem::GetNature(const Entity& chip) {
    const Entities& children = chip.cell().children;
    return Search(children, &IsNature);
}

bool MaterialSystem::IsNature(const Entity* e) {
    return IsAlive(e) && e->hasGatherable() && Grows(*e);
}

// The order decides when an entity has several of these components: treasure comes before product,
// egg and material. −1 means that it has none of them.
int MaterialSystem::GetParamId(const Entity& e) {
    if (e.hasTreasure()) return Param::Treasure;
    if (e.hasProduct()) return Param::Item;
    if (e.hasEgg()) return Param::Egg;
    return e.hasMaterial() ? e.material().GetData().type : -1;
}

}  // namespace game
