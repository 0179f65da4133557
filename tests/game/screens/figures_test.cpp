// Figures on screens, compared with what really happens.
#include <set>

#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/town_component.h"
#include "game/fixture/lived_in.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"

using namespace game;

TEST_CASE("a corner for material shows how much really fits there") {
    LivedIn realm;
    // Corners of the same kind would show the same figure, so each kind is opened once.
    std::set<int> seen;  // kinds
    for (Entity* corner :
         realm.world.GetSubSet(Filter::And(ComponentType::Facility, ComponentType::MapChip))
             .ToList()) {
        const MapChipData& chip = corner->mapChip().GetData();
        // The category is tested first, so only corners for material enter the set.
        if (chip.category != MapChipData::CATEGORY_MATERIAL_PLACE || !seen.insert(chip.id).second)
            continue;
        CAPTURE(chip.name);
        int full = 0;
        for (int id = Param::Grass; id <= Param::MagicStone; id++)
            if (corner->parameter().Get(id)) {
                // Filled by the game's own rule and then read back, which gives the real limit to
                // compare with.
                Param::Full(corner, id);
                full = Param::GetValue(corner, id);
            }
        realm.stage.Open(CreateFacilityInfo(corner));
        // The space in front keeps "150/50" from passing for "50/50".
        CHECK(realm.stage.Shows(fmt::format(" {0}/{0}", full)));
        realm.GoHome();
    }
    // Guards against a loop that found nothing to check.
    CHECK(seen.size() > 2);
}

TEST_CASE("the reach of a town hall is shown as it has grown with its town") {
    LivedIn realm;
    auto& towns = realm.world.system<TownSystem>();
    Entity& hall = *realm.town().town().townhall;
    const Rect area = hall.mapChipRect().ToRect();
    // A cell is ours if the search by position finds this town.
    auto isOurs = [&](int x, int y) { return towns.SearchTown(x, y) == &realm.town(); };
    int reach = 0;  // in the direction where no other building of the town adds land
    // Walks outwards from all four sides at once and stops when one side leaves the town, so the
    // shortest direction counts. Right() and Bottom() lie just behind the building, hence the - 1.
    for (int next = 1;
         isOurs(area.x - next, area.y) && isOurs(area.x, area.y - next) &&
         isOurs(area.Right() - 1 + next, area.y) && isOurs(area.x, area.Bottom() - 1 + next);
         next++)
        reach++;
    realm.stage.Open(CreateFacilityInfo(&hall));
    std::string texts = realm.stage.Texts();
    CAPTURE(texts);
    // The bar after the number keeps a reach of 1 from matching 12.
    CHECK(texts.find(fmt::format("Reach, in cells | {} |", reach)) != texts.npos);
}
