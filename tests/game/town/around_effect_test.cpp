// Effects of buildings on their neighbours.
#include "base/cell_util.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/fixture/first_town.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/town/town_rank.h"

using namespace game;
using Around = FacilityData::AroundEffect;

namespace {

constexpr int kAny = -1;

// The buildings stand in one row and are finished at once, so the difference of their offsets is
// their distance in cells.
struct Yard : FirstTown {
    Entity& Put(std::string_view name, int x) {
        ChipPlaceSystem::PlaceChip(
            world, {.xi = 120 + x, .yi = 130, .chip = &Chip(name), .constructEnd = true});
        return *MapSystem::GetMapChip(world, 120 + x, 130, true);
    }
    // The event is sent while the building still exists, so that its effects can be taken back
    // before the entity is destroyed.
    void Remove(Entity& e) {
        world.Send(EventType::DestructMapChips, {&e}, false);
        e.Destroy();
    }
    // The upper 16 bits of value1 hold the category of the effect. A category with an empty name
    // is not counted.
    int Notices() {  // that say something
        int count = 0;
        for (Entity& e : world.GetSubSet(ComponentType::Effect))
            count += e.effect().type == EffectComponent::TYPE_AROUND_EFFECT &&
                     *Around::GetCategoryName(e.effect().value1 >> 16);
        return count;
    }
};

// The bonus for the hit points of a building that its neighbours give.
int Walls(const Entity& e) {
    return e.facility().GetAroundEffectValue(Around::CategoryHpMax, kAny);
}

}  // namespace

TEST_CASE("buildings help neighbours within three cells, until they are removed") {
    Yard yard;
    // The first tower is exactly three cells from the well and just within reach. The second is
    // four cells away and gets nothing.
    Entity &well = yard.Put("井戸", 0), &tower = yard.Put("見張り台", 3),
           &far = yard.Put("見張り台", 4);
    int one = well.facility().GetData().GetAroundEffectValue(0, well.facility().limitLevel());
    REQUIRE(one > 0);
    CHECK(Walls(tower) == one);
    CHECK(Walls(far) == 0);
    CHECK(Walls(well) == 0);

    // A new building between two helpers gets one notice with the sum.
    yard.Run(1);
    int before = yard.Notices();
    // The new well at 6 reaches two buildings, the tower three cells away and the one at 4 two
    // cells away, and the number of notices rises by two.
    Entity& second = yard.Put("井戸", 6);
    CHECK(Walls(tower) == 2 * one);
    yard.Run(1);
    CHECK(yard.Notices() == before + 2);

    // A new level counts for all buildings of the same kind at once.
    FacilityData& kind = well.facility().GetData();
    kind.level = 60;
    // The rank of a town holds back the level that counts. Without a town, level 60 has its full
    // effect, which is what the 0 in the next call asks for.
    well.facility().belongTown = second.facility().belongTown = nullptr;
    int more = kind.GetAroundEffectValue(0, 0);
    REQUIRE(more > one);
    // Only one well is named in the event, but the tower must get the higher value from both.
    yard.world.Send(EventType::LeveledFacilityUp, {&well});
    CHECK(Walls(tower) == 2 * more);

    yard.Remove(second);
    CHECK(Walls(tower) == more);
    // Loading replaces the buildings, so the old references are no longer used. The sum over all
    // buildings equals the bonus of one tower, because the other is out of reach of the remaining
    // well.
    yard.Load(yard.Save());
    int sum = 0;
    for (Entity& e : yard.world.GetSubSet(ComponentType::Facility)) sum += Walls(e);
    CHECK(sum == more);
}

// The cave is built in the normal way beside a well and opens while the world runs. It must not
// keep a bonus that it would lack after loading.
TEST_CASE("a cave that opens beside a building gets no more than after loading") {
    Yard yard;
    yard.Put("井戸", 0);
    const MapChipData& cave = *DataCache::tolliverDungeon();
    ChipPlaceSystem::PlaceChip(
        yard.world,
        {.xi = 122,
         .yi = 130,
         .chip = &cave,
         .range = CellUtil::GetRange(122, 130, cave.sizeWidth, cave.sizeHeight, Direction::DOWN),
         .constructStart = true,
         .force = true});
    yard.Run(60);
    int caves = 0;
    for (const Entity& e : yard.world.GetSubSet(ComponentType::Facility)) {
        if (!e.mapChip().GetData().IsTolliverDungeon()) continue;
        // The count makes sure that a cave was really found; without one, the loop would check
        // nothing.
        caves++;
        CHECK(Walls(e) == 0);
    }
    CHECK(caves == 1);
}

TEST_CASE("the rank of a town limits the effects of its buildings, and they rise with it") {
    Yard yard;
    Entity &well = yard.Put("井戸", 0), &tower = yard.Put("見張り台", 3);
    int before = Walls(tower);
    // The level is raised in the shared data, but the rank still limits it. Each new rank lifts
    // this limit, and the tower must follow without an event from the test.
    well.facility().GetData().level = 60;
    for (int i = 0; i < 10; i++) RaiseRank(yard.town());
    int now = Walls(tower);
    CHECK(now > before);
    // The expected value comes from the data, with the level held to the limit of the present
    // rank.
    CHECK(now == well.facility().GetData().GetAroundEffectValue(0, well.facility().limitLevel()));
    yard.Remove(well);
    CHECK(Walls(tower) == 0);
}

TEST_CASE("a building that is moved away no longer helps its old neighbours") {
    Yard yard;
    yard.Build("井戸");
    auto& hand = yard.world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&yard.Build("たいまつ"));
    // The sum covers all buildings, so it does not matter which one gives the bonus and which one
    // receives it.
    auto sum = [&] {
        int sum = 0;
        for (Entity& e : yard.world.GetSubSet(ComponentType::Facility)) sum += Walls(e);
        return sum;
    };
    int one = sum();
    REQUIRE(one > 0);
    bool left = false;
    // Each spot of the territory is tried, and an unsuitable one may be refused. A bonus that
    // stayed at the old place while a new one began would raise the sum above one. At least one
    // spot must be too far away, so that the sum falls to zero.
    for (Location spot : yard.world.system<TownSystem>().EnumerateLocationsOfTownTerritory()) {
        hand.PlaceChip(spot);
        CHECK(sum() <= one);
        left |= sum() == 0;
    }
    CHECK(left);
}

TEST_CASE("a fire near a part of a field protects the whole field") {
    Yard yard;
    const MapChipData& field = yard.Chip("やなぎ畑");
    constexpr Location kField{120, 130};
    auto cells = CellUtil::GetRange(kField.x, kField.y, 2, 2, Direction::DOWN);
    ChipPlaceSystem::PlaceChip(yard.world, {.xi = kField.x,
                                            .yi = kField.y,
                                            .chip = &field,
                                            .range = cells,
                                            .constructStart = true,
                                            .force = true});
    yard.world.system<ConstructionSystem>().CompleteAll();
    yard.Run(60);
    // The buildings are looked up on the map at each call, so the function also works after
    // loading. The result goes from 0 to 4, one for each cell of the field.
    auto stronger = [&] {
        int count = 0;
        for (Location at : cells)
            count += MapSystem::GetMapChip(yard.world, at.x, at.y, true)
                         ->facility()
                         .GetAroundEffectValue(Around::CategoryHpMax, kAny) > 0;
        return count;
    };
    CHECK(stronger() == 0);
    Entity& well = yard.Put("井戸", 4);  // three cells from the nearer half
    // The farther half is four cells away and would get nothing by itself. It shares the bonus of
    // the nearer half.
    CHECK(stronger() == 4);
    yard.Run(1);
    // The four cells count as one field, so there is one notice and not four.
    CHECK(yard.Notices() == 1);
    // The values are worked out again after a new level, and the farther half must not lose its
    // share.
    yard.world.Send(EventType::LeveledFacilityUp, {&well});
    CHECK(stronger() == 4);
    yard.Load(yard.Save());
    CHECK(stronger() == 4);
}
