// Chests from the store. A specialist takes out one thing after the other.
#include "game/ai/treasure.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/common/save_keys.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/valuable_data.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/chip_replace_system.h"

using namespace game;

namespace {

using Human = HumanComponent;
// Ids from different tables: the first three are items, kWhisperer is a skill and kRarity a
// valuable.
enum { kRope = 80, kPie = 23, kWoodBundle = 105, kWhisperer = 43, kRarity = 1 };

// A town with a yard for chests, a store for items and a bench, and one resident beside them who
// has the skill kWhisperer in slot 0. The tests send this opener to work by a change of state and
// then step the world until the phase or the contents of a chest show how far the work is.
struct ChestLab : FirstTown {
    ChestLab() {
        yard = &Build("宝箱置き場");
        Build("アイテム倉庫");
        bench = &Build("宝箱解析所");
        Location at{bench->cell().xi, bench->cell().yi};
        opener = world.CreateHuman({.job = 1, .at = at, .town = &town()});
        opener->AddResident({.town = &town()});
        opener->skill().SetSkillAt(0, kWhisperer, *opener, true, false);
    }
    // Fills a new chest and drops it in the yard as a carrier would. What it returns is the last
    // chest in the world's list after the drop, so it counts on the new one being last there.
    Entity& Store(std::deque<TreasureResult> contents) {
        Entity& chest = world.CreateTreasure(Location{yard->cell().xi, yard->cell().yi}, 0);
        chest.treasure().resultQueue = std::move(contents);
        WarehouseSystem::DropMaterialToWarehouse(*yard, Param::Treasure, chest);
        return *world.GetSubSet(ComponentType::Treasure).ToList().back();
    }
    int Chests() { return world.GetSubSet(ComponentType::Treasure).count(); }
    // Counts pieces, not piles, and leaves out piles that cannot be gathered: two piles of 2 and 1
    // give 3. What lies in a store is asked from AppData::GetItemStock instead.
    int Lying(int item) {
        int sum = 0;
        for (const Entity& e : world.GetSubSet(ComponentType::Product))
            if (e.product().dataId == item && e.hasGatherable()) sum += e.stock().num;
        return sum;
    }

    Entity *yard, *bench, *opener;
};

}  // namespace

TEST_CASE("each thing in a chest comes out once, and things that nobody could carry are stored") {
    ChestLab lab;
    const ValuableData& rarity = Data::valuableData.Get(kRarity);
    int chests = lab.Chests();
    // Both counts belong to data that is reached through static names, so they need not start at
    // zero. The checks at the end compare with these values.
    int known = rarity.stock(), opened = AppData::Saved(AppData::SAVEI_TREASURE_ANALYSIS_COUNT);
    Entity& chest = lab.Store({{{DataTypes::Item, kRope}, 3},
                               {{DataTypes::Item, kPie}, 2},
                               {{DataTypes::Item, kWoodBundle}, 5},
                               {{DataTypes::Valuable, kRarity}, 1}});
    AISystem::ChangeState(*lab.opener, Human::STATE_TREASURE_ANALYSING, 0);
    REQUIRE(lab.opener->ai().state == Human::STATE_TREASURE_ANALYSING);
    CHECK(lab.bench->facility().IsAssigned(lab.opener));

    // The person is called away after half of the work. The rest waits for another day.
    auto left = [&] { return int(chest.treasure().resultQueue->size()); };
    // Stops as soon as two of the four entries are out, which are the rope and the pies. The wood
    // and the valuable are still in the chest then.
    for (int i = 0; i < 4000 && left() > 2; i++) lab.Run(1);
    REQUIRE(left() == 2);
    CHECK(AppData::GetItemStock(&lab.town(), Data::itemData.Get(kRope)) == 3);
    CHECK(lab.Lying(kPie) == 2);
    lab.opener->ai().RemoveAllCommands();
    AISystem::ChangeState(*lab.opener, Human::STATE_THINKING, 0);
    // Being called away has to undo everything the work had claimed: the bench is free, and the
    // chest is visible and can be reserved again. If one of these stayed, nobody could go on with
    // it.
    CHECK_FALSE(lab.bench->facility().IsAssigned(lab.opener));
    CHECK_FALSE(chest.hasInvisible());
    REQUIRE(chest.hasGatherable());
    CHECK(chest.gatherable().isFree());

    // The half-empty chest is put back in the yard directly, so the second part does not depend on
    // somebody carrying it there.
    WarehouseSystem::DropMaterialToWarehouse(*lab.yard, Param::Treasure, chest);
    AISystem::ChangeState(*lab.opener, Human::STATE_TREASURE_ANALYSING, 0);
    for (int i = 0; i < 4000 && lab.opener->ai().state == Human::STATE_TREASURE_ANALYSING; i++)
        lab.Run(1);
    CHECK(rarity.stock() == known + 1);
    // Still 3, so the second sitting did not hand out the rope again.
    CHECK(AppData::GetItemStock(&lab.town(), Data::itemData.Get(kRope)) == 3);
    CHECK(lab.Chests() == chests);
    // Two sittings at the same chest count as one analysis.
    CHECK(AppData::Saved(AppData::SAVEI_TREASURE_ANALYSIS_COUNT) == opened + 1);
}

TEST_CASE("somebody who opens a chest follows the bench to its new place") {
    ChestLab lab;
    constexpr int kOpens = 4;
    for (int i = 0; i < 2; i++) lab.Store({{{DataTypes::Item, kRope}, 3}});
    const AIComponent& mind = lab.opener->ai();
    // Looks before it steps, so it returns at once if she is opening already, and gives up after
    // 4000 steps.
    auto untilOpening = [&] {
        for (int i = 0; i < 4000; i++) {
            if (mind.state == Human::STATE_TREASURE_ANALYSING && mind.phase == kOpens) return true;
            lab.Run(1);
        }
        return false;
    };
    AISystem::ChangeState(*lab.opener, Human::STATE_TREASURE_ANALYSING, 0);
    REQUIRE(untilOpening());
    auto& hand = lab.world.system<ChipReplaceSystem>();
    const Location before = At(*lab.bench);
    hand.SetSrcFacility(lab.bench);
    // More than 5 cells away, because somebody who stays at the old bench must not pass the check
    // for less than 4 at the end. Spots that PlaceChip refuses are passed over.
    for (Location spot : lab.world.system<TownSystem>().EnumerateLocationsOfTownTerritory())
        if (Distance(spot, before) > 5 && hand.PlaceChip(spot)) break;
    hand.SetSrcFacility(nullptr);
    REQUIRE(At(*lab.bench) != before);
    // If the move had left her in phase 4, this would return at once and the distance would give
    // her away.
    REQUIRE(untilOpening());
    CHECK(Distance(*lab.opener, *lab.bench) < 4);
}

TEST_CASE("if a fence stands behind the chest lab, chests are opened in the lab, not in the yard") {
    ChestLab lab;
    constexpr int kOpens = 4;
    Vector3 seat = FacilitySystem::GetUserPosition(*lab.bench);
    const MapComponent& map = lab.world.map();
    // The seat is a position in the world, where x and z span the ground. Divided by the size of a
    // cell they give the cell for the fence, which then stands just where the user of the bench
    // would be.
    REQUIRE(ChipPlaceSystem::PlaceChip(lab.world, {.xi = int(seat.x) / map.stepX,
                                                   .yi = int(seat.z) / map.stepZ,
                                                   .chip = &lab.Chip("丸太の防壁")}));
    lab.Store({{{DataTypes::Item, kRope}, 3}});
    const AIComponent& mind = lab.opener->ai();
    AISystem::ChangeState(*lab.opener, Human::STATE_TREASURE_ANALYSING, 0);
    for (int i = 0; i < 4000 && mind.phase != kOpens; i++) lab.Run(1);
    REQUIRE(mind.phase == kOpens);
    CHECK(Distance(*lab.opener, *lab.bench) < 4);
}

TEST_CASE("a town says why nobody opens its chests") {
    ChestLab lab;
    // There is no message without a chest, and none with a chest that somebody can open.
    CHECK(!WhyChestsWait(lab.town()));
    lab.Store({{{DataTypes::Item, kRope}, 3}});
    CHECK(!WhyChestsWait(lab.town()));
    // As a lookout the only opener is not available, though still a resident with the skill.
    lab.opener->human().FlagOn(Human::FLAG_LOOKOUT);
    CHECK(WhyChestsWait(lab.town()) == std::string("<0> 宝箱を開ける書生がいません"));
    // Now both the bench and the opener are missing, and the bench is named first. With the opener
    // back the message stays the same.
    lab.bench->Destroy();  // then somebody new would have to wait, too
    CHECK(WhyChestsWait(lab.town()) == std::string("<0> 宝箱解析所がありません"));
    lab.opener->human().FlagOff(Human::FLAG_LOOKOUT);
    CHECK(WhyChestsWait(lab.town()) == std::string("<0> 宝箱解析所がありません"));
}
