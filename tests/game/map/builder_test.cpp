// Builds, moves and removes things at random. A list of rectangles stores the expected buildings.
// After loading, paths, land and stores must be the same as before.
#include <random>

#include "base/cell_util.h"
#include "game/data/facility_data.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/derived.h"
#include "game/fixture/first_town.h"
#include "game/map/area_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/grow_system.h"
#include "game/town/town_rank.h"

using namespace game;

namespace {

// Plays on a real town and keeps a simple model of it next to it. Place, Remove and Move change
// both and compare the answer of the game with that of the model. Check then compares the land
// cell by cell.
struct Builder : FirstTown {
    struct Thing {
        const MapChipData* chip;
        Rect area;
    };
    static constexpr Rect kLand{126, 126, 24, 24};  // the town, and more land around it

    explicit Builder(unsigned seed) : FirstTown(0), random(seed) {
        // The hall comes first, so that the land recorded below already has it.
        ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &Chip("タウンホール")});
        for (Location at : CellUtil::GetRange(kLand, Direction::DOWN)) {
            free[at.x][at.y] = IsGround(at);
        }
        room = town().parameter().GetMaxValue(Param::Wood);
    }
    // Returns 0 to count - 1. The count must not be 0, so Remove and Move return early when the
    // list is empty.
    int Lot(int count) { return int(random() % unsigned(count)); }
    // Returns what is on top at a cell: the building, or the terrain where nothing stands.
    const MapChipData& ChipAt(Location at) {
        return MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().GetData();
    }
    // Water is excluded even where its type is terrain.
    bool IsGround(Location at) {
        const MapChipData& chip = ChipAt(at);
        return chip.category != MapChipData::CATEGORY_WATER &&
               (chip.type == MapChipData::TYPE_TERRAIN ||
                chip.type == MapChipData::TYPE_TERRAIN_BOUNDARY);
    }
    // Returns null where nothing was built. The pointer leads into the list, so it is valid only
    // until the list changes.
    const Thing* ThingAt(Location at) const {
        for (const Thing& thing : things)
            if (thing.area.Contains(at.x, at.y)) return &thing;
        return nullptr;
    }
    // The land of the hall reaches six cells around it.
    bool IsFree(const Rect& area) const {
        // Covers 129 to 142 in both directions. The hall is at 135, so this is six cells before
        // it, two for the hall and six after it.
        constexpr Rect kTown{129, 129, 14, 14};
        return std::ranges::all_of(CellUtil::GetRange(area, Direction::DOWN), [&](Location at) {
            return kTown.Contains(at.x, at.y) && free[at.x][at.y] && !ThingAt(at);
        });
    }

    void Place() {
        constexpr const char* kNames[] = {"土の道", "木の倉", "たいまつ", "噴水", "井戸", "銅貨箱"};
        const MapChipData& chip = Chip(kNames[Lot(6)]);
        // The corner is between 126 and 147 in both directions. Many places are thus outside the
        // town or occupied, which tests refusals as well.
        Rect area{kLand.x + Lot(22), kLand.y + Lot(22), chip.sizeWidth, chip.sizeHeight};
        CAPTURE(chip.name);
        CAPTURE(area.x);
        CAPTURE(area.y);
        bool placed =
            ChipPlaceSystem::PlaceChip(world, {.xi = area.x, .yi = area.y, .chip = &chip});
        const Thing* there = ThingAt({area.x, area.y});  // a path can be built on a path
        // Building a path on the same path succeeds although the cell is not free. It must not
        // enter the list twice, or removing it once would leave an entry without a path.
        bool again = chip.type == MapChipData::TYPE_ROAD && there && there->chip == &chip;
        // Stops the case at the first difference, as the model and the town would no longer match
        // in any later step.
        REQUIRE(placed == (again || IsFree(area)));
        if (placed && !again) things.push_back({&chip, area});
    }
    void Remove() {
        if (things.empty()) return;
        size_t i = size_t(Lot(int(things.size())));
        Rect area = things[i].area;
        // The whole area is handed over, since a thing can cover more than one cell.
        DestructSystem::DestructChip(
            world,
            {.xi = area.x, .yi = area.y, .range = CellUtil::GetRange(area, Direction::DOWN)});
        things.erase(things.begin() + ptrdiff_t(i));
    }
    void Move() {
        if (things.empty()) return;
        // A copy, because the entry is erased from the list below.
        Thing thing = things[size_t(Lot(int(things.size())))];
        // Things on the bottom layer are not moved here.
        if (thing.chip->layer == MapChipData::LAYER_BOTTOM) return;
        auto& carry = world.system<ChipReplaceSystem>();
        carry.SetSrcFacility(MapSystem::GetMapChip(world, thing.area.x, thing.area.y, true));
        Rect to{kLand.x + Lot(22), kLand.y + Lot(22), thing.area.width, thing.area.height};
        // Must come before IsFree. A thing of two by two cells at (130, 130) can move to (131,
        // 130), although it covers half of that place itself. Areas in the list do not overlap, so
        // this erases one entry only.
        std::erase_if(things, [&](const Thing& t) { return t.area == thing.area; });
        bool fits = IsFree(to);  // its own cells do not count as occupied
        REQUIRE(carry.PlaceChip(Location{to.x, to.y}) == fits);
        // If the place is refused, the thing goes back into the list with its old area, so Check
        // expects it where it was.
        if (fits) thing.area = to;
        things.push_back(thing);
        // Lets go of the building, so that the next move starts without one.
        carry.SetSrcFacility(nullptr);
    }
    void Check() {
        int stores = 0;
        for (const Thing& thing : things) stores += thing.chip->name == "木の倉";
        // Each store adds 20 to the limit for wood: with two of them it must be 40 above the value
        // at the start. A limit that is not lowered after a removal fails here.
        CHECK(town().parameter().GetMaxValue(Param::Wood) == room + 20 * stores);
        for (Location at : CellUtil::GetRange(kLand, Direction::DOWN)) {
            CAPTURE(at.x);
            CAPTURE(at.y);
            const Thing* thing = ThingAt(at);
            if (thing)
                CHECK(ChipAt(at).name == thing->chip->name);
            else
                CHECK(IsGround(at) == free[at.x][at.y]);
        }
    }

    // The seed decides all choices, so a failing run can be repeated.
    std::mt19937 random;
    std::vector<Thing> things;
    // The index is the cell of the map itself, not its offset in the land. Only cells of kLand are
    // filled in.
    bool free[160][160] = {};
    int room = 0;  // for wood, before anything was built
};

}  // namespace

TEST_CASE("after random building, moving and removing, all derived data is correct") {
    for (unsigned seed : {1u, 2u}) {
        Builder builder(seed);
        for (int round = 0; round < 4; round++) {
            CAPTURE(round);
            for (int i = 0; i < 60; i++) {
                int lot = builder.Lot(10);
                // Of ten numbers, 0 to 5 build, 6 and 7 remove, and 8 and 9 move.
                lot < 6 ? builder.Place() : lot < 8 ? builder.Remove() : builder.Move();
            }
            builder.Run(3);
            builder.Check();
            // This data has grown step by step during play. After loading it is made from the save
            // alone, and both must agree.
            auto played = Derived(builder.world);
            builder.Load(builder.Save());
            for (auto& [name, values] : Derived(builder.world)) {
                CAPTURE(name);
                CHECK(values == played[name]);
            }
            // Loading must also leave the buildings and the stores as the model has them. The next
            // round goes on in the loaded town.
            builder.Check();
        }
    }
}

TEST_CASE("a port is built in the water, and the water is back after its removal") {
    FirstTown realm;
    World& world = realm.world;
    const MapChipData &harbour = realm.Chip("港"), &shallows = realm.Chip("浅瀬");
    Location hall = At(*realm.town().town().townhall);
    // The port covers the four cells in the middle of the pond, with one cell of water around
    // them. With a hall at (135, 135), the pond starts at (128, 133) and the port at (129, 134).
    Rect pond{hall.x - 7, hall.y - 2, 4, 4}, place{pond.x + 1, pond.y + 1, 2, 2};
    auto cells = CellUtil::GetRange(place, Direction::DOWN);
    auto isWater = [&](Location at, bool building) {
        return MapSystem::GetMapChip(world, at.x, at.y, building)->mapChip().GetData().category ==
               MapChipData::CATEGORY_WATER;
    };
    auto build = [&] {
        return ChipPlaceSystem::PlaceChip(world, {.xi = place.x,
                                                  .yi = place.y,
                                                  .chip = &harbour,
                                                  .range = cells,
                                                  .constructStart = true});
    };
    // There is no pond yet, so both the question and the attempt must be refused.
    CHECK(ChipPlaceSystem::WhyNot(world, place.x, place.y, 0, &harbour) == Refusal::NoWater);
    CHECK_FALSE(build());
    for (Location at : CellUtil::GetRange(pond, Direction::DOWN)) {
        Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        // Has to be read before the change, as the event carries the old and the new id.
        int old = ground->mapChip().dataId;
        MapSystem::ChangeMapChip(world.map(), at.x, at.y, shallows.id, true);
        // Changing the chip and telling the others are separate steps here. The event lets its
        // handlers take in the new water.
        world.Send(EventType::ChangeMapChip, {ground, old, shallows.id});
    }
    REQUIRE(build());
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(60);
    for (Location at : cells) {
        // The port is on top and the water is still under it. Both have to be there before saving,
        // so that the comparison after loading covers both.
        CHECK(MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().dataId == harbour.id);
        CHECK(isWater(at, false));
    }
    auto played = Derived(world);
    realm.Load(realm.Save());
    for (auto& [name, values] : Derived(world)) {
        CAPTURE(name);
        CHECK(values == played[name]);
    }
    DestructSystem::DestructChip(world, {.xi = place.x, .yi = place.y, .range = cells});
    // Asks for what is on top this time: nothing of the port may be left above the water.
    for (Location at : cells) CHECK(isWater(at, true));
}

TEST_CASE("a building can turn into another one, and all lists are updated") {
    FirstTown realm;
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    Entity& spring = realm.Build("いやしの泉");
    const MapChipData &open = realm.Chip("いやしの泉"), &roofed = realm.Chip("屋根つきの泉");
    auto [x, y] = Location{spring.cell().xi, spring.cell().yi};
    // Only the column varies: one cell to the left there is no spring that could turn into the
    // roofed one.
    auto why = [&](int xi) { return ChipPlaceSystem::WhyNot(world, xi, y, 0, &roofed); };
    CHECK(why(x - 1) == Refusal::CannotEvolve);
    CHECK(why(x) == Refusal::None);
    // The flag belongs to the kind of building and not to this one spring. It has to be reset
    // below, or the change would go on being refused.
    open.facilityData().isUpgrading = true;
    CHECK(why(x) == Refusal::IsImproved);
    CHECK_FALSE(ChipPlaceSystem::EvolveChip(world, x, y, roofed));
    open.facilityData().isUpgrading = false;

    REQUIRE(ChipPlaceSystem::EvolveChip(world, x, y, roofed));
    // It is still the same entity, so pointers to the spring stay valid while its values change.
    CHECK(MapSystem::GetMapChip(world, x, y, true) == &spring);
    CHECK(spring.facility().GetRecoveryRate(Param::HP) == 16);
    CHECK(spring.facility().belongTown == &realm.town());
    // The count has to move from the old kind to the new one. A list that only adds would still
    // have 1 here.
    CHECK(towns.CountFacilities(&realm.town(), open.id) == 0);
    CHECK(towns.CountFacilities(&realm.town(), roofed.id) == 1);
    auto played = Derived(world);
    realm.Load(realm.Save());
    for (auto& [name, values] : Derived(world)) {
        CAPTURE(name);
        CHECK(values == played[name]);
    }
}

TEST_CASE("path finding includes the land that the tide has uncovered") {
    FirstTown realm;
    constexpr int kTidal = 9;
    // Opens the area during play, so the paths have to be extended at once. After loading they are
    // found with the area already open.
    realm.world.system<AreaSystem>().ToPlayable(kTidal);
    auto played = Derived(realm.world);
    realm.Load(realm.Save());
    for (auto& [name, values] : Derived(realm.world)) {
        CAPTURE(name);
        CHECK(values == played[name]);
    }
}

// Returns a copy, so that a caller can destroy plants while it loops over them.
static Entities Natures(FirstTown& realm) {
    const auto& all = realm.world.system<TownNatureSystem>().EnumerateNaturesInTown(&realm.town());
    return {all.begin(), all.end()};
}

TEST_CASE("a town knows all plants on its land, also after the land has changed") {
    FirstTown realm;
    Entity& tower = realm.Build("見張り台");
    // The case runs once for each innermost branch, with a new town each time. The comparison at
    // the end thus follows each of the changes.
    SUBCASE("a watchtower near the hall is removed") {
        DestructSystem::DestructChip(tower, false, false, false);
    }
    SUBCASE("the land of the hall grows") {
        while (Param::GetValue(&realm.town(), Param::Rank) < 20) RaiseRank(realm.town());
    }
    SUBCASE("trees grow on ground that also gives material") {
        auto& grow = realm.world.system<GrowSystem>();
        // The bushes are the ground from which the trees grow in the next line.
        for (int i = 0; i < 20; i++) realm.Build("茂み");
        grow.GrowUp({});
        SUBCASE("the trees are felled") {
            // The bushes are map chips and stay. Only what has grown on them is destroyed.
            for (Entity* e : Natures(realm))
                if (!e->hasMapChip()) e->Destroy();
        }
        SUBCASE("somebody is working on the ground") {
            // The tower merely stands for somebody who works there. Each plant must accept the
            // reservation, which then has to survive saving.
            for (Entity* e : Natures(realm)) CHECK(e->gatherable().Reserve(&tower));
        }
    }
    auto played = Derived(realm.world);
    realm.Load(realm.Save());
    for (auto& [name, values] : Derived(realm.world)) {
        CAPTURE(name);
        CHECK(values == played[name]);
    }
}

TEST_CASE("plants on land that two towns share are known to both") {
    FirstTown realm(2);
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    // Raises both towns until their land is large enough to overlap.
    for (Entity* town : towns.towns())
        while (Param::GetValue(town, Param::Rank) < 40) RaiseRank(*town);
    int shared = 0;
    for (Location at : CellUtil::GetRange(0, 0, 160, 160, Direction::DOWN))
        if (towns.SearchTowns(at.x, at.y).size() == 2 &&
            MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().GetData().category ==
                MapChipData::CATEGORY_GROUND)
            shared += ChipPlaceSystem::PlaceChip(
                world, {.xi = at.x, .yi = at.y, .chip = &realm.Chip("茂み")});
    // Makes sure that there is enough shared land with bushes, as the comparison below would say
    // nothing without it.
    REQUIRE(shared > 20);
    world.system<GrowSystem>().GrowUp({});
    auto played = Derived(world);
    realm.Load(realm.Save());
    for (auto& [name, values] : Derived(world)) {
        CAPTURE(name);
        CHECK(values == played[name]);
    }
}
