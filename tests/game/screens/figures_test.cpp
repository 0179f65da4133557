// Figures on screens, compared with what really happens.
#include <set>

#include "game/data/equip_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/fixture/lived_in.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"

using namespace game;

TEST_CASE("a corner for material shows how much really fits there") {
    LivedIn realm;
    std::set<int> seen;  // kinds
    for (Entity* corner :
         realm.world.GetSubSet(Filter::And(ComponentType::Facility, ComponentType::MapChip))
             .ToList()) {
        const MapChipData& chip = corner->mapChip().GetData();
        if (chip.category != MapChipData::CATEGORY_MATERIAL_PLACE || !seen.insert(chip.id).second)
            continue;
        CAPTURE(chip.name);
        int full = 0;
        for (int id = Param::Grass; id <= Param::MagicStone; id++)
            if (corner->parameter().Get(id)) {
                Param::Full(corner, id);
                full = Param::GetValue(corner, id);
            }
        realm.stage.Open(CreateFacilityInfo(corner));
        CHECK(realm.stage.Shows(fmt::format(" {0}/{0}", full)));
        realm.GoHome();
    }
    CHECK(seen.size() > 2);
}

TEST_CASE("goods in the shop of a town are new only until the player has seen them") {
    LivedIn realm;
    EquipData& hammer =
        *Data::equipData.First([](const EquipData& equip) { return equip.name == "Hammer"; });
    hammer.Find(true);
    REQUIRE(hammer.isNew());
    realm.stage.Open(CreateTownShop());
    realm.GoHome();
    CHECK(hammer.isNew());  // another tab was open
    realm.stage.Open(CreateTownShop());
    realm.stage.Tap("Gear");
    realm.GoHome();
    CHECK(!hammer.isNew());
}
