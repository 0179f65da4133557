/*
 * Removes a facility in two steps: AskToRemove() puts the question, and Remove() runs only if the
 * player says yes. Remove() treats halves of a gate and things merged from several cells
 * differently, but both end in Clear(), which tests a cell before it destroys it. What goes back
 * into the stock is decided here, so that one thing on several cells is credited once. Positions
 * and data are read before anything is destroyed, because the entity may be gone afterwards.
 */
#include "base/cell_util.h"
#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/world.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/entity_bars.h"
#include "game/view/info_system.h"

// Removes gates, fields and similar things with the button of their info bar.
namespace game {
namespace {

// Returns whether the cell was really cleared. If the check fails, nothing is destroyed and no
// message appears.
bool Clear(World& world, Location cell, const MapChipData& chip, bool addStock) {
    return DestructSystem::CheckDestruct(world, cell.x, cell.y, &chip, false, false) &&
           DestructSystem::DestructChip(
               world,
               {.xi = cell.x, .yi = cell.y, .smoke = true, .playSe = true, .addStock = addStock});
}

// A gate has two halves. Only the tapped half goes back into the stock.
bool RemoveGate(Entity& gate, const MapChipData& chip) {
    World& world = gate.world();
    Location at{gate.cell().xi, gate.cell().yi};
    int dir = MapSystem::GetEntranceDir(gate);
    // The other half can stand on either side across the entrance's direction: direction 0 looks
    // at sides 1 and 3, direction 1 at sides 2 and 0. The loop ends with the first half it clears,
    // so a second gate on the far side remains.
    for (int side : {(dir + 1) % 4, (dir + 3) % 4}) {
        const Location& step = Direction::OFFSETS[side];
        Location other{at.x + step.x, at.y + step.y};
        const Entity* half = MapSystem::GetMapChip(world, other.x, other.y, true);
        if (IsAlive(half) && half->hasMapChip() &&
            half->mapChip().GetData().category == MapChipData::CATEGORY_BARRIER_ENTRANCE &&
            Clear(world, other, chip, false))
            break;
    }
    // Only the tapped half decides about success, even if no other half was found.
    return Clear(world, at, chip, true);
}

// A thing that was built over several cells is removed as a whole.
bool RemoveMerged(const Entity& facility, MapChipData& chip) {
    World& world = facility.world();
    Rect area = Footprint::Of(facility);
    std::vector<Location> cells = CellUtil::GetRange(area, Direction::DOWN);
    // Keeps the cells that hold the same chip with the same footprint, so an equal thing next to
    // it stays. This must be complete before the first cell is cleared, as it compares living
    // parts.
    std::erase_if(cells, [&](Location at) {
        const Entity* part = MapSystem::GetMapChip(world, at.x, at.y, true);
        return !IsAlive(part) || !part->hasMapChip() || part->mapChip().dataId != chip.id ||
               Footprint::Of(*part) != area;
    });
    bool removed = false;
    // `|=` still calls Clear() when a cell has already succeeded, which `||` would not.
    for (Location cell : cells) removed |= Clear(world, cell, chip, false);
    // The cells were cleared without stock, so the whole thing counts once.
    if (removed) chip.AddStock(1);
    return removed;
}

}  // namespace

void InfoSystem::AskToRemove(const PopupBar& bar) {
    const auto* shown = dynamic_cast<const popupBar::FacilityInfoBar*>(&bar);
    if (!shown || !IsAlive(shown->entity)) return;
    const Entity& thing = *shown->entity;
    std::string lost = DestructSystem::LostOn(
        thing.world(), CellUtil::GetRange(Footprint::Of(thing), Direction::DOWN));
    // The dialog is answered later. The bar is therefore remembered by its id, and the entity is
    // tested again before it is removed. Answer 1 is the second choice, yes.
    AppData::Push(MakeDialog(DestructSystem::QuestionFor(thing, lost), "いいえ\tはい",
                             [this, id = bar.id, facility = shown->entity](int answer) {
                                 if (answer == 1 && IsAlive(facility)) Remove(id, *facility);
                             }));
}

// The bar is closed, too. If the thing cannot be removed, the player is told why.
void InfoSystem::Remove(int barId, Entity& facility) {
    World& world = facility.world();
    MapChipData& chip = facility.mapChip().GetData();
    Location at{facility.cell().xi, facility.cell().yi};
    // Anything that is neither a gate half nor merged counts as not removed.
    bool removed = chip.category == MapChipData::CATEGORY_BARRIER_ENTRANCE
                       ? RemoveGate(facility, chip)
                       : chip.Check(MapChipData::FLAG_AREA_MERGE) && RemoveMerged(facility, chip);
    if (removed)
        RemovePopupBar(SearchPopupBar(barId));
    else
        DestructSystem::CheckDestruct(world, at.x, at.y, &chip, false, true);
}

}  // namespace game
