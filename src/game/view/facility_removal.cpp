#include "game/common/app_data.h"
#include "game/common/number_text.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/world.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/entity_bars.h"
#include "game/view/info_system.h"

// Gates, fields and the like are removed from their info bar.
namespace game {
namespace {

bool Clear(World& world, Location cell, const MapChipData& chip, bool addStock) {
    return DestructSystem::CheckDestruct(world, cell.x, cell.y, &chip, false, false) &&
           DestructSystem::DestructChip(
               world,
               {.xi = cell.x, .yi = cell.y, .smoke = true, .playSe = true, .addStock = addStock});
}

// A gate has two halves; only the tapped one comes back.
bool RemoveGate(Entity& gate, const MapChipData& chip) {
    World& world = gate.world();
    Location at{gate.cell().xi, gate.cell().yi};
    int dir = MapSystem::GetEntranceDir(gate);
    for (int side : {(dir + 1) % 4, (dir + 3) % 4}) {
        const Location& step = Direction::OFFSETS[side];
        Location other{at.x + step.x, at.y + step.y};
        const Entity* half = MapSystem::GetMapChip(world, other.x, other.y, true);
        if (IsAlive(half) && half->hasMapChip() &&
            half->mapChip().GetData().category == MapChipData::CATEGORY_BARRIER_ENTRANCE &&
            Clear(world, other, chip, false))
            break;
    }
    return Clear(world, at, chip, true);
}

// What has grown together over several cells goes as one.
void RemoveMerged(Entity& facility, MapChipData& chip) {
    World& world = facility.world();
    MapChipRectComponent area = facility.mapChipRect();
    std::vector<Location> cells;
    for (int yi = area.yi; yi < area.yi + area.height; yi++)
        for (int xi = area.xi; xi < area.xi + area.width; xi++) {
            const Entity* part = MapSystem::GetMapChip(world, xi, yi, true);
            if (!IsAlive(part) || !part->hasMapChip() || !part->hasMapChipRect()) continue;
            const MapChipRectComponent& r = part->mapChipRect();
            if (part->mapChip().dataId == chip.id && r.xi == area.xi && r.yi == area.yi &&
                r.width == area.width && r.height == area.height)
                cells.push_back({xi, yi});
        }
    bool removed = false;
    for (Location cell : cells) removed |= Clear(world, cell, chip, false);
    if (removed) chip.AddStock(1);
}

}  // namespace

void InfoSystem::AskToRemove(const PopupBar& bar) {
    const auto* shown = dynamic_cast<const popupBar::FacilityInfoBar*>(&bar);
    if (!shown || !IsAlive(shown->entity)) return;
    std::string name = AppData::LT(shown->entity->mapChip().GetData().name);
    AppData::Push(MakeDialog(AppData::LT("<0>を撤去しますか?", name), "いいえ\tはい",
                             [this, id = bar.id, facility = shown->entity](int answer) {
                                 if (answer == 1 && IsAlive(facility)) Remove(id, *facility);
                             }));
}

void InfoSystem::Remove(int barId, Entity& facility) {
    MapChipData& chip = facility.mapChip().GetData();
    if (chip.category == MapChipData::CATEGORY_BARRIER_ENTRANCE) {
        if (RemoveGate(facility, chip)) RemovePopupBar(SearchPopupBar(barId));
    } else if (chip.Check(MapChipData::FLAG_AREA_MERGE) && facility.hasMapChipRect()) {
        RemoveMerged(facility, chip);
    }
}

}  // namespace game
