/*
 * Keeps a list for each town of what can be gathered on its land and finds the nearest entry for a
 * worker. Init builds the table from the buildings of the towns, and from then on the event
 * handlers correct it cell by cell. Most handlers first ask TownsAt whose land the cell is,
 * because a change can concern several towns. A cell should supply one entry, its plant or else
 * its open ground, so a handler that adds the one has to take out the other.
 */
#include "game/map/town_nature_system.h"

#include <algorithm>

#include "base/cell_util.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"

namespace game {
namespace {

// The tree of a cell, else its ground chip.
Entity* NatureOf(World& world, Location at) {
    // With true, a building hides its ground here. OnPlaceMapChips asks with false to get the
    // ground below it.
    Entity* chip = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!IsAlive(chip)) return nullptr;
    Entity* nature = MaterialSystem::GetNature(*chip);
    return nature ? nature : chip;
}

// All towns whose land includes the cell. Neighbouring towns can share it.
Entities TownsAt(World& world, const CellComponent& cell) {
    Entities towns;
    // The land is worked out anew from the buildings at each call. A town comes in once, however
    // many of its buildings reach the cell.
    for (Entity& town : world.GetSubSet(ComponentType::Town))
        if (std::ranges::any_of(town.town().territoryChips, [&](const Entity* chip) {
                return IsAlive(chip) &&
                       TownSystem::GetTownAreaExpansionRect(*chip).Contains(cell.xi, cell.yi);
            }))
            towns.push_back(&town);
    return towns;
}

}  // namespace

void TownNatureSystem::Init(World& world) {
    // The table holds plain pointers to entities, so nothing from an earlier start may stay in it.
    townNatureTable_.clear();
    for (const Entity& town : world.GetSubSet(ComponentType::Town)) AddNaturesOf(town);
    world.AddEventHandler<&TownNatureSystem::OnAddTownArea>(EventType::AddTownArea, this);
    world.AddEventHandler<&TownNatureSystem::OnRemoveTownArea>(EventType::RemoveTownArea, this);
    world.AddEventHandler<&TownNatureSystem::OnChangeMapChip>(EventType::ChangeMapChip, this);
    world.AddEventHandler<&TownNatureSystem::OnChangeMapChips>(EventType::ChangeMapChips, this);
    world.AddEventHandler<&TownNatureSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&TownNatureSystem::OnDestructedMapChips>(EventType::DestructedMapChips,
                                                                   this);
    world.AddEventHandler<&TownNatureSystem::OnGrowNature>(EventType::GrowNature, this);
    world.AddEventHandler<&TownNatureSystem::OnToTerritory>(EventType::ToTerritory, this);
    world.AddEventHandler<&TownNatureSystem::OnEntityDestroyed>(EventType::EntityDestroyed, this);
}

// The set and the list hold the same entities: the set refuses duplicates quickly, the list keeps
// the order. The position is stored on adding and does not follow an entity that moves later.
void TownNatureSystem::Natures::Add(Entity& entity) {
    if (known.insert(&entity).second) list.push_back({&entity, At(entity)});
}

// The pointer is only compared and not followed, so an entity that is no longer alive can still be
// taken out. The search in the list cannot fail, because whatever is in the set is in the list
// too.
bool TownNatureSystem::Natures::Remove(const Entity* entity) {
    if (!known.erase(entity)) return false;
    list.erase(std::ranges::find(list, entity, &Nature::entity));
    return true;
}

const TownNatureSystem::Natures& TownNatureSystem::NaturesOf(const Entity* town) const {
    // Gives callers something to refer to when the town is gone or has no entry yet. Looking up a
    // town here does not create one.
    static const Natures none;
    auto natures = IsAlive(town) ? townNatureTable_.find(town->town().id) : townNatureTable_.end();
    return natures == townNatureTable_.end() ? none : natures->second;
}

Entity* TownNatureSystem::FindNearest(const Entity* town, Location to, int reach) const {
    Entity* nearest = nullptr;
    // Each find lowers the reach to one less than its own distance, so a later entry must be
    // strictly nearer. With a reach of 10 and distances 7, 7 and 4, the first 7 is taken, the
    // second fails against 6 and the 4 wins. Dead entries do not shorten the reach.
    for (const auto& [nature, at] : NaturesOf(town).list)
        if (int way = Distance(at, to); way <= reach && IsAlive(nature)) {
            nearest = nature;
            reach = way - 1;
        }
    return nearest;
}

// Ground with a plant on it is refused, since the plant stands for the cell. NatureOf can return
// null, so IsAlive has to come before the other tests.
bool TownNatureSystem::CanAddNature(const Entity* e) {
    return IsAlive(e) && (MaterialSystem::IsNature(e) ||
                          (MaterialSystem::Gives(e) && !MaterialSystem::HasNatureChild(*e)));
}

// The result tells whether the entity may be in the list. It is also true if the entity was there
// already, and OnChangeMapChips relies on that.
bool TownNatureSystem::AddNature(int townId, Entity* e) {
    return CanAddNature(e) && (townNatureTable_[townId].Add(*e), true);
}

bool TownNatureSystem::RemoveNature(int townId, Entity* e) {
    auto natures = townNatureTable_.find(townId);
    return natures != townNatureTable_.end() && natures->second.Remove(e);
}

void TownNatureSystem::AddNaturesInRect(int townId, const Rect& cells) {
    for (Location at : CellUtil::GetRange(cells, Direction::DOWN))
        AddNature(townId, NatureOf(world_, at));
}

void TownNatureSystem::RemoveNaturesInRect(int townId, const Rect& cells) {
    for (Location at : CellUtil::GetRange(cells, Direction::DOWN))
        RemoveNature(townId, NatureOf(world_, at));
}

void TownNatureSystem::AddNaturesOf(const Entity& town) {
    for (const Entity* chip : town.town().territoryChips)
        if (IsAlive(chip))
            AddNaturesInRect(town.town().id, TownSystem::GetTownAreaExpansionRect(*chip));
}

void TownNatureSystem::OnAddTownArea(const TownArea& area) {
    AddNaturesInRect(area.town->town().id, area.rect);
}
// The removal must come first, or it would take out the land that is added again. AddNaturesOf
// reads territoryChips, so the lost building must have left them by now, or its land comes back.
// Entries added again move to the end of the list.
void TownNatureSystem::OnRemoveTownArea(const TownArea& area) {
    RemoveNaturesInRect(area.town->town().id, area.rect);
    AddNaturesOf(*area.town);  // its other buildings may still bring this land
}

void TownNatureSystem::OnChangeMapChip(const ChangeMapChipEventArgs& change) {
    OnChangeMapChips({change});
}

void TownNatureSystem::OnChangeMapChips(const List<ChangeMapChipEventArgs>& changes) {
    for (const ChangeMapChipEventArgs& change : changes) {
        if (!IsAlive(change.chip) || !change.chip->hasCell()) continue;
        // An item can also restore the wasteland under a building.
        bool isOpen = NatureOf(world_, At(*change.chip)) == change.chip;
        // Ground that is covered, or that gives nothing after the change, leaves the list. Thus
        // one pass serves both directions: ground that now gives a material comes in, and ground
        // that has lost it goes.
        for (const Entity* town : TownsAt(world_, change.chip->cell())) {
            int id = town->town().id;
            if (!isOpen || !AddNature(id, change.chip)) RemoveNature(id, change.chip);
        }
    }
}

// Nobody can gather on the ground under a building. After the building has gone, the ground gives
// its material again.
void TownNatureSystem::OnPlaceMapChips(const Entities& chips) {
    for (const Entity* chip : chips) {
        if (!IsAlive(chip) || !chip->hasMapChipRect()) continue;
        for (Location at : CellUtil::GetRange(chip->mapChipRect().ToRect(), Direction::DOWN)) {
            Entity* ground = MapSystem::GetMapChip(world_, at.x, at.y, false);
            // If NatureOf finds the ground itself, nothing covers it and it stays. Under a
            // building it finds the building instead.
            if (!IsAlive(ground) || NatureOf(world_, at) == ground) continue;
            for (const Entity* town : TownsAt(world_, ground->cell()))
                RemoveNature(town->town().id, ground);
        }
    }
}
// NatureOf must see the open cell again, so the building has to be off the map when this runs.
void TownNatureSystem::OnDestructedMapChips(const List<Location>& cells) {
    for (Location at : cells)
        if (Entity* nature = NatureOf(world_, at))
            for (const Entity* town : TownsAt(world_, nature->cell()))
                AddNature(town->town().id, nature);
}

// Nobody can gather under the mist. A town can reach into an area that opens later.
void TownNatureSystem::OnToTerritory(Entity* ground) {
    // A tree may stand on the opened ground. NatureOf then gives the tree, so that the cell still
    // has one entry.
    Location at{ground->cell().xi, ground->cell().yi};
    for (const Entity* town : TownsAt(world_, ground->cell()))
        AddNature(town->town().id, NatureOf(world_, at));
}

// The plant replaces its ground in the list. Otherwise two people would come for one tree.
void TownNatureSystem::OnGrowNature(Entity* nature) {
    const CellComponent& cell = nature->cell();
    for (const Entity* town : TownsAt(world_, cell)) {
        // The parent of a plant is the ground below it. For a town that did not list this ground,
        // the removal does nothing.
        RemoveNature(town->town().id, cell.parent);
        AddNature(town->town().id, nature);
    }
}

// After a tree was felled, its ground may still give a material. At this moment the tree is still
// on it.
void TownNatureSystem::OnEntityDestroyed(const EntityDestroyedEventArgs& args) {
    if (!MaterialSystem::IsNature(args.Entity) || !args.Entity->hasCell()) return;
    const CellComponent& cell = args.Entity->cell();
    Entity* ground = MapSystem::GetMapChip(world_, cell.xi, cell.yi, true);
    for (const Entity* town : TownsAt(world_, cell)) {
        RemoveNature(town->town().id, args.Entity);
        // This goes past AddNature on purpose: the felled tree is still a child of the ground, so
        // CanAddNature would refuse it.
        if (MaterialSystem::Gives(ground)) townNatureTable_[town->town().id].Add(*ground);
    }
}

}  // namespace game
