#include <algorithm>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/warehouse_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/footprint.h"
#include "game/town/town_system.h"
#include "ruler.h"

// What the ruler builds, and in which order.
namespace game {
namespace {

using Chip = MapChipData;

bool Offered(const Chip& chip) { return chip.isFound() && chip.Check(Chip::FLAG_PLACABLE); }

// In the current town, building sites included.
int Count(Ruler& ruler, const Chip& chip) {
    const auto& towns = ruler.world.system<TownSystem>();
    int count = 0;
    auto add = [&](const Entity& e, const Chip& data) {
        count += data.id == chip.id && towns.SearchTown(e.cell().xi, e.cell().yi) == ruler.town();
    };
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip() && e.hasCell() && !e.hasConstruction()) add(e, e.mapChip().GetData());
    for (const Entity& e : ruler.world.GetSubSet(ComponentType::Construction))
        if (e.construction().IsParent(e)) add(e, e.construction().GetData());
    return count;
}

bool IsBusy(Ruler& ruler) {
    return ruler.world.system<ConstructionSystem>().GetConstructionCount() >=
           ChipPlaceSystem::GetCurrentConstructMax();
}

bool Place(Ruler& ruler, const Chip& chip, int width = 1, int height = 1) {
    int cells = Footprint::IsLaid(chip) ? width * height : 1;
    if (!ChipPlaceSystem::CheckStock(cells, chip)) return false;
    std::vector<Cost> costs = ChipPlaceSystem::GetCosts(cells, chip);
    if (!ruler.Affords(costs)) {
        for (const Cost& cost : costs)
            if (!ruler.Affords({&cost, 1})) ruler.report.shortOf[Param::PicKeys[cost.PointType]]++;
        return false;
    }
    Location at;
    if (!ruler.FindPlace(chip, width, height, at)) {
        ruler.report.shortOf["room"]++;
        return false;
    }
    return ruler.Build(chip, at, width, height);
}

}  // namespace

bool Found(Ruler& ruler) {
    if (ruler.town()) return false;
    const Chip* hall = Chip::FirstDataCategoryOf(Chip::CATEGORY_TOWN_HALL);
    return hall && Offered(*hall) && Place(ruler, *hall);
}

bool Build(Ruler& ruler) {
    if (!ruler.town() || IsBusy(ruler)) return false;
    int rank = Param::GetValue(ruler.town(), Param::Rank);
    for (const Chip& chip : Data::mapChipData) {
        if (!Offered(chip) || chip.tab == Chip::TAB_4) continue;
        int wanted = 1, width = 1, height = 1;
        switch (chip.category) {
            case Chip::CATEGORY_WAREHOUSE:
                wanted = 1 + rank / 4, width = height = 2;
                break;
            case Chip::CATEGORY_FARM:
                wanted = 1 + rank / 8, width = height = 2;
                break;
            case Chip::CATEGORY_TOWER:
                wanted = 1 + rank / 3;
                break;
            case Chip::CATEGORY_TOWN_HALL:
            case Chip::CATEGORY_LAND:
            case Chip::CATEGORY_ROAD:
            case Chip::CATEGORY_BARRIER:
            case Chip::CATEGORY_BARRIER_ENTRANCE:
                continue;
            default:
                if (chip.type == Chip::TYPE_COMMAND) continue;
        }
        if (Count(ruler, chip) < wanted && Place(ruler, chip, width, height)) return true;
    }
    return false;
}

}  // namespace game
