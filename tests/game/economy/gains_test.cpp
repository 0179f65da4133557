// The exact results of actions.
#include "game/ai/treasure.h"
#include "game/common/save_keys.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/village.h"
#include "game/progress/mission_system.h"
#include "game/town/land_system.h"

using namespace game;

namespace {

// Accepts the mission of the day: a number of things of any kind.
MissionData& TakeOn(int type) {
    // Changes the first mission record in place, and callers may adjust the returned record
    // further. The fields are set before StartMission, so that the mission starts with them.
    MissionData& errand = *Data::missionData.begin();
    errand.condType = type;
    errand.condTarget = -1;
    // Equal limits leave no choice for the goal, and 1000 is far more than the tests bring, so the
    // mission stays open while they count.
    errand.condValueMin = errand.condValueMax = 1000;
    errand.StartMission();
    AppData::Saved(AppData::SAVEI_CHALLENGE_MISSION_ID) = errand.id;
    return errand;
}

}  // namespace

// With room for 5 and a load of 12, the store takes 5, the mission counts 5, and 7 remain in the
// load.
TEST_CASE("a mission counts what was stored, and the rest stays on the ground") {
    constexpr int kRoom = 5, kBrought = 12;
    struct Case {
        const char* store;
        int kind, errand;
    };
    // Materials and products are created and counted in different ways, so both are tried, each
    // with its own store and kind of mission.
    for (const Case& c : {Case{"木の倉", Param::Wood, MissionSystem::TYPE_MATERIAL_GET},
                          Case{"アイテム倉庫", Param::Item, MissionSystem::TYPE_ITEM_GET}}) {
        std::string where = c.store;
        CAPTURE(where);
        FirstTown realm;
        Entity& store = realm.Build(c.store);
        Parameter& stock = store.parameter()[c.kind];
        // Leaves exactly kRoom free, whatever the capacity of the store is.
        stock.Store(stock.maxValue() - kRoom);
        const MaterialData* wood = Data::materialData.First(
            [](const MaterialData& material) { return material.GetParamId() == Param::Wood; });
        const ItemData* item = Data::itemData.First(
            [](const ItemData& i) { return i.category == ItemData::CATEGORY_ITEM; });
        Entity& load =
            c.kind == Param::Wood
                ? realm.world.CreateMaterial(At(store), wood->id, kBrought)
                : realm.world.CreateProduct(At(store), DataTypes::Item, item->id, kBrought);
        const MissionData& errand = TakeOn(c.errand);
        realm.world.Send(EventType::Dropoff, &load);
        CHECK(stock.value() == stock.maxValue());
        CHECK(errand.nowValue() == kRoom);
        // The load may only disappear when all of it was stored. The next line reads from it, so
        // the test stops here if it is gone.
        REQUIRE(IsAlive(&load));
        CHECK(load.stock().num == kBrought - kRoom);
    }
}

TEST_CASE("a mission for herring does not count furniture with the same id") {
    FirstTown realm;
    Entity& store = realm.Build("アイテム倉庫");
    const ItemData* herring = Data::itemData.First(
        [](const ItemData& i) { return i.category == ItemData::CATEGORY_ITEM; });
    MissionData& errand = TakeOn(MissionSystem::TYPE_ITEM_GET);
    // Brings one thing and returns the running total of the mission, not the gain from this load.
    auto bring = [&](int type) {
        Entity& load = realm.world.CreateProduct(At(store), type, herring->id, 1);
        realm.world.Send(EventType::Dropoff, &load);
        return errand.nowValue();
    };
    // Replaces the -1 from TakeOn. The herring then raises the total to 1, and furniture with the
    // same number as its id leaves it at 1. Once any thing counts again, the same kind of
    // furniture raises it to 2.
    errand.condTarget = herring->id;
    CHECK(bring(DataTypes::Item) == 1);
    CHECK(bring(DataTypes::MapChip) == 1);
    errand.condTarget = -1;  // any thing
    CHECK(bring(DataTypes::MapChip) == 2);
}

TEST_CASE("a chest contains the number of things that it shows") {
    FirstTown realm;
    for (int type : {DataTypes::Item, DataTypes::Skill, DataTypes::Job, DataTypes::Equip,
                     DataTypes::MapChip, DataTypes::Valuable}) {
        CAPTURE(type);
        int tried = 0;
        // Up to three suitable records of each type are enough.
        for (int id = 1; id < Data::GetData(type)->size() && tried < 3; id++) {
            BaseData* record = Data::GetData(type)->Find(id);
            auto* stocked = dynamic_cast<IStock*>(record);
            auto* chip = dynamic_cast<MapChipData*>(record);
            auto* item = dynamic_cast<ItemData*>(record);
            // There must be room for all 4 pieces, or a full stock would hide a wrong number. The
            // casts give null for other types, so the conditions for chips and items apply only to
            // them.
            if (!stocked || stocked->stock() + 4 > stocked->maxStock() ||
                (chip && (!chip->Check(MapChipData::FLAG_PLACABLE) ||
                          chip->facilityData().infiniteStock())) ||
                (item && item->category != ItemData::CATEGORY_TICKET))
                continue;
            CAPTURE(id);
            int before = stocked->stock();
            // Each call hands out the entry at the front and removes it: the first adds 3, the
            // second adds 1.
            std::deque<TreasureResult> contents = {{{type, id}, 3}, {{type, id}, 1}};
            TreasureBoxResult(contents, nullptr, false);
            CHECK(stocked->stock() == before + 3);
            TreasureBoxResult(contents, nullptr, false);
            CHECK(stocked->stock() == before + 4);
            tried++;
        }
        // Without this a type whose records were all skipped would pass untested.
        CHECK(tried > 0);
    }
}

TEST_CASE("the contents of a removed house return to the stock, each piece once") {
    Village village;
    Entity* house = nullptr;
    // Takes the plot with the most furniture, to have several kinds to compare.
    for (Entity& land : village.world.GetSubSet(ComponentType::Land))
        if (!house || land.land().furnitures.size() > house->land().furnitures.size())
            house = &land;
    REQUIRE(house);
    // First holds how many pieces of each kind stand in the house, later the stock expected after
    // the removal.
    std::map<const MapChipData*, int> wanted;
    for (const Entity* piece : house->land().furnitures)
        if (IsAlive(piece) && piece->mapChip().GetData().Check(MapChipData::FLAG_PLACABLE))
            wanted[&piece->mapChip().GetData()]++;
    // An infinite stock does not show whether a piece came back.
    std::erase_if(wanted,
                  [](const auto& entry) { return entry.first->facilityData().infiniteStock(); });
    REQUIRE(wanted.size() > 1);
    // Has to be done before the removal, while the stock is still the old one. With 2 chairs in
    // the house and 3 in stock, 5 are expected. A piece returned twice would give more.
    for (auto& [chip, num] : wanted) num += chip->stock();
    REQUIRE(village.world.system<LandSystem>().DestroyLand(house));
    for (const auto& [chip, num] : wanted) {
        CAPTURE(chip->name);
        CHECK(chip->stock() == num);
    }
}
