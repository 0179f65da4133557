/*
 * Checks that buildings and furniture keep their state, their people and their town when they are
 * moved or exchanged on the map. A move goes through ChipReplaceSystem: SetSrcFacility takes up
 * the entity, PlaceChip tries a cell and tells whether it worked, and SetSrcFacility(nullptr) ends
 * the move. An exchange is a single call of ReplaceSystem::ReplaceChip. The tests set up a
 * FirstTown, note the state, move something and compare, often after realm.Run has let the game go
 * on, because some effects show only when the systems run again.
 */
#include "game/map/replace_system.h"

#include "base/cell_util.h"
#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/ops.h"
#include "game/ai/plan.h"
#include "game/common/save_keys.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/parameter.h"
#include "game/debug/towns.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/upgrade_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/belongings.h"
#include "game/fixture/laboratory.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/town/land_system.h"

using namespace game;

namespace {

// Moves the building to the first other place where it fits, in any town or in this one; false:
// there is no such place.
bool Carry(World& world, Entity& e, const Entity* town = nullptr) {
    auto& hand = world.system<ChipReplaceSystem>();
    const auto& towns = world.system<TownSystem>();
    // Must be read before the move: it keeps the old place out of the search and is the measure of
    // success at the end.
    Location before = At(e);
    hand.SetSrcFacility(&e);
    // PlaceChip does the move itself, so it comes last in the condition, and the loop has to stop
    // at its first success. Otherwise the building would be carried on to the next spot.
    for (Location spot : towns.EnumerateLocationsOfTownTerritory())
        if (spot != before && (!town || towns.SearchTown(spot.x, spot.y) == town) &&
            hand.PlaceChip(spot))
            break;
    // The source is given up also if no place was found, so that it does not stay set for later
    // users of the system.
    hand.SetSrcFacility(nullptr);
    return At(e) != before;
}

}  // namespace

TEST_CASE("two buildings exchange their places") {
    FirstTown realm;
    Entity &stall = realm.Build("にしんの屋台"), &other = realm.Build("にしんの屋台");
    // Both places are copied first, since the exchange changes what At returns for either
    // building.
    Location here = At(stall), there = At(other);
    REQUIRE(realm.world.system<ReplaceSystem>().ReplaceChip(stall, other));
    CHECK(At(stall) == there);
    CHECK(At(other) == here);
    CHECK(MapSystem::GetMapChip(realm.world, here.x, here.y, true) == &other);
    // A building cannot be exchanged with itself, and the caller must be told so by false.
    CHECK_FALSE(realm.world.system<ReplaceSystem>().ReplaceChip(stall, stall));
}

TEST_CASE("two buildings that cannot exchange their places stay unchanged") {
    FirstTown realm;
    World& world = realm.world;
    const Rect hall = realm.town().town().townhall->mapChipRect().ToRect();
    const Location plot{hall.x - 6, hall.y - 1};
    Entity& owner = *world.CreateHuman({.job = 12, .at = plot, .town = &realm.town()});
    owner.AddResident({.town = &realm.town()});
    BuildHouse(world, {.at = plot, .plot = 116, .house = 15, .owner = owner});
    Entity &well = realm.Build("井戸"), *bed = nullptr;
    // Searches the 8 by 8 cells of the plot. A later match replaces an earlier one, so it does not
    // matter which piece is found, as long as it has the direction and the area that are used
    // below.
    for (Location at : CellUtil::GetRange(plot.x, plot.y, 8, 8, 0)) {
        Entity* e = MapSystem::GetMapChip(world, at.x, at.y, true);
        if (e->mapChip().GetData().type == MapChipData::TYPE_FURNITURE && e->hasDirection() &&
            e->hasMapChipRect())
            bed = e;
    }
    REQUIRE(bed);
    // Puts the place and the direction of both into one value. An exchange that is refused
    // halfway, with one of them already turned or shifted, would show up as a difference.
    auto look = [&] {
        return std::tuple(At(well), well.direction().dir, At(*bed), bed->direction().dir);
    };
    const auto before = look();
    // All four directions are compared with the same first state, so a trace left by one attempt
    // also fails the checks of the later ones.
    for (int dir = 0; dir < 4; dir++) {
        CAPTURE(dir);
        CHECK_FALSE(world.system<ReplaceSystem>().ReplaceChip(well, *bed, dir));
        CHECK(look() == before);
    }
}

TEST_CASE("work in a building continues after the building was moved") {
    FirstTown realm;
    World& world = realm.world;
    auto& researches = world.system<ResearchSystem>();

    Laboratory home(world);
    home.Begin(1);
    REQUIRE(Carry(world, home.lab));
    // The research must survive not just the move but also the next step of the game, in which the
    // systems meet the laboratory at its new place.
    realm.Run(1);
    CHECK(researches.IsRunningResearch(home.lab));

    // The student keeps the cell of the workplace as plain coordinates. They do not follow the
    // entity by themselves, so the move has to rewrite them.
    CHECK(Location{home.student.human().assignedXi, home.student.human().assignedYi} ==
          At(home.lab));

    // The finish time is kept in the FacilityData behind GetData(), not in the building's own
    // component. The second well shows that the end of the upgrade leaves no other building in the
    // upgrading state.
    Entity &well = realm.Build("井戸"), &other = realm.Build("井戸");
    world.system<UpgradeSystem>().StartUpgrade(well);
    REQUIRE(Carry(world, well));
    // One millisecond in the past, so the next step of the game can finish the upgrade without a
    // wait.
    well.facility().GetData().upgradeFinishTimeMillis = AppData::GetTimeMillis() - 1;
    realm.Run(1);
    CHECK_FALSE(well.facility().isUpgrading());
    CHECK_FALSE(other.facility().isUpgrading());

    Entity &hut = realm.Build("モンスター小屋"), &egg = world.CreateEgg(Location{0, 0}, 0, 0, 1);
    egg.RemoveGatherable();
    egg.egg().hatchTimeMillis = 1'000'000;
    // The egg lies in the hut as its child entity, so the move has to keep this link. The checks
    // follow without realm.Run, which means that the egg must still be there and growing directly
    // after the move.
    CellSystem::AddChild(&hut, &egg);
    REQUIRE(Carry(world, hut));
    CHECK(EggIn(hut) == &egg);
    CHECK(egg.egg().isGrowing());
}

TEST_CASE("a driver does not follow the carts to another town") {
    FirstTown realm(2);
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    Entity &home = realm.town(), &carts = realm.Build("荷車置き場");
    Entity& driver = *world.CreateHuman({.job = 1, .at = At(carts), .town = &home});
    driver.AddResident({.town = &home});
    TownSystem::AttachStaff(carts, &driver, 0);
    // First a move inside the home town, where the driver has to keep the job. It is the
    // counterpart to the move below: without it, a move that dismissed the staff every time would
    // pass.
    REQUIRE(Carry(world, carts, &home));
    CHECK(carts.facility().IsAssigned(&driver));
    // The comparison gives 1 if home is the first of the two towns and 0 if it is the second, so
    // the index picks the one that is not home.
    const Entity* other = towns.towns()[towns.towns()[0] == &home];
    REQUIRE(Carry(world, carts, other));
    CHECK(carts.facility().belongTown == other);
    // The job is recorded on both sides. The building must forget the driver, and the driver's
    // staffId must go back to -1, or one of them would still point to the other.
    CHECK(carts.facility().NotAnyStaff());
    CHECK(driver.human().staffId == -1);
}

TEST_CASE("people on the way to a building go to its new place") {
    FirstTown realm;
    Entity& well = realm.Build("井戸");
    Location hall = At(*realm.town().town().townhall);
    Entity& person = *realm.world.CreateHuman({.job = 1, .at = Location{hall.x, hall.y + 3}});
    Plan(person).Walk(At(well));
    // The person has to be on the way already, with a goal that was fixed before the well was
    // moved.
    realm.Run(20);
    REQUIRE(Carry(realm.world, well));
    // Goes on until the walk is done. The limit of 2000 steps lets the test fail, rather than
    // hang, if the person never arrives.
    for (int i = 0; i < 2000 && !person.ai().scripts.empty(); i++) realm.Run(1);
    CHECK(At(person) == At(well));
}

TEST_CASE("what happens in a piece of furniture goes on in another house") {
    FirstTown realm(2);
    World& world = realm.world;
    auto& towns = world.system<TownSystem>();
    auto& hand = world.system<ChipReplaceSystem>();
    // Both lists run parallel to towns.towns(): houses[0] and beds[0] belong to the first town,
    // houses[1] and beds[1] to the second.
    Entities houses, beds;
    for (Entity* town : towns.towns()) {
        const Location hall = At(*town->town().townhall), plot{hall.x - 6, hall.y - 1};
        Entity& owner = *world.CreateHuman({.job = 39, .at = plot, .town = town});
        owner.AddResident({.town = town});
        houses.push_back(
            &BuildHouse(world, {.at = plot, .plot = 116, .house = 12, .owner = owner}));
        beds.push_back(LandSystem::SearchMapChip(houses.back(), MapChipData::TYPE_FURNITURE,
                                                 MapChipData::CATEGORY_BED));
    }
    const Rect other = houses[1]->land().ToRect();
    // Moves a piece to the first cell of the second house that accepts it. There is no break, so
    // the flag is what keeps the later cells from moving the piece again. The step at the end lets
    // the systems see the new place before anything is checked.
    auto carry = [&](Entity& e) {
        hand.SetSrcFacility(&e);
        bool moved = false;
        for (Location spot : CellUtil::GetRange(other, Direction::DOWN))
            if (!moved) moved = hand.PlaceChip(spot);
        hand.SetSrcFacility(nullptr);
        REQUIRE(moved);
        realm.Run(1);
    };

    // The owner of the first house sleeps in this bed and loses it.
    FacilityData& kind = beds[0]->facility().GetData();
    // The upgrade starts before the move and ends after it, so it has to be finished for a bed
    // that now stands in another town.
    world.system<UpgradeSystem>().StartUpgrade(*beds[0]);
    carry(*beds[0]);
    kind.upgradeFinishTimeMillis = AppData::GetTimeMillis() - 1;
    realm.Run(1);
    CHECK(kind.level == 2);
    // Both beds are checked: the moved one must not be stuck in its upgrade, and the one that
    // stood in the second house must not have been drawn into it.
    for (const Entity* bed : beds) CHECK_FALSE(bed->facility().isUpgrading());

    // The carry below leads into the house of the second town, so the nest has to start in the
    // first one.
    towns.SetCurrentTown(towns.towns()[0]);
    Entity& nest = realm.Build("モンスターの寝床");
    Entity& monster = *world.CreateAllyMonster({.id = 0, .at = At(nest), .maxLevel = 30});
    nest.facility().AssignStaff(&monster);
    carry(nest);
    // The monster lives in the nest as its staff. It must neither vanish with the move nor lose
    // its post, although the nest changes the town.
    CHECK(IsAlive(&monster));
    CHECK(nest.facility().GetFirstStaff() == &monster);

    // Only a study at home would end with the desk. So the desk stays.
    Entity& desk = *LandSystem::SearchMapChip(houses[0], MapChipData::TYPE_FURNITURE,
                                              MapChipData::CATEGORY_STUDIO);
    auto& researches = world.system<ResearchSystem>();
    Research& study = researches.researches().front();
    // The owner of the house does the study at the desk, so the research is bound to this home.
    researches.AttachResearcher(study, *houses[0]->land().owner());
    REQUIRE(researches.StartResearch(study));
    hand.SetSrcFacility(&desk);
    // Every cell of the other house has to refuse the desk. One that accepted it would take the
    // place of work away from a running study.
    for (Location spot : CellUtil::GetRange(other, Direction::DOWN))
        CHECK_FALSE(hand.PlaceChip(spot));
    CHECK(researches.IsRunningResearch(desk));
}

TEST_CASE("nobody sleeps on in a bed that was moved or removed") {
    FirstTown realm;
    World& world = realm.world;
    // 23 * 3600 = 82800 seconds, which is 23:00, so that the owner stays in bed during the test.
    AppData::Saved(AppData::SAVEI_TIME) = 23 * 3600;
    const Location hall = At(*realm.town().town().townhall), plot{hall.x - 6, hall.y - 1};
    Entity& owner = *world.CreateHuman({.job = 12, .at = plot, .town = &realm.town()});
    owner.AddResident({.town = &realm.town()});
    Entity& house = BuildHouse(world, {.at = plot, .plot = 116, .house = 0, .owner = owner});
    Entity& bed =
        *LandSystem::SearchMapChip(&house, MapChipData::TYPE_FURNITURE, MapChipData::CATEGORY_BED);
    // Waits up to 1000 steps until the owner sleeps exactly where the bed is now. The state alone
    // would not do, because someone who slept on at the old place would also have it. The bed is
    // captured by reference, so after the move the same function asks about the new place.
    auto sleeps = [&] {
        for (int i = 0; i < 1000; i++) {
            if (owner.ai().state == HumanComponent::STATE_SLEEP && At(owner) == At(bed))
                return true;
            realm.Run(1);
        }
        return false;
    };
    AISystem::ChangeState(owner, HumanComponent::STATE_GO_HOME, 0);
    REQUIRE(sleeps());
    realm.Run(5);
    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&bed);
    auto room = CellUtil::GetRange(house.land().ToRect(), Direction::DOWN);
    // any_of stops at the first true, and PlaceChip returns true when it has moved the bed, so
    // there is one move at most. The owner's cell is left out because it is the place of the bed:
    // sleeps() has just made sure of that.
    REQUIRE(std::ranges::any_of(
        room, [&](Location spot) { return spot != At(owner) && hand.PlaceChip(spot); }));
    hand.SetSrcFacility(nullptr);
    CHECK(sleeps());
    realm.Run(5);
    // An index of 0 or more means that a picture of furniture is drawn with the owner. It is read
    // from the owner, so it can still be asked when the bed is gone.
    auto liesInBed = [&] { return owner.human().imgIds[HumanComponent::IMG_FURNITURE] >= 0; };
    CHECK(liesInBed());
    DestructSystem::DestructChip(world, {.xi = At(bed).x, .yi = At(bed).y});
    CHECK_FALSE(liesInBed());
}

TEST_CASE("a guard who sleeps on the watchtower follows it to another place") {
    FirstTown realm;
    // 12 * 3600 = 43200 seconds, which is noon. This guard sleeps by day, and the REQUIRE below
    // makes sure of it before the tower is moved.
    AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
    Entity& tower = realm.Build("見張り台");
    Entity& guard = *realm.world.CreateHuman({.job = 13, .at = At(tower), .town = &realm.town()});
    guard.AddResident({.town = &realm.town()});
    TownSystem::AttachStaff(tower, &guard, 0);
    realm.Run(100);
    REQUIRE(guard.ai().state == HumanComponent::STATE_SLEEP);
    REQUIRE(Carry(realm.world, tower));
    // Time enough for the guard to wake, walk and lie down again. So the test looks at where the
    // guard ends up, not at the moment of the move.
    realm.Run(800);
    CHECK(guard.ai().state == HumanComponent::STATE_SLEEP);
    CHECK(At(guard) == At(tower));
}

TEST_CASE("the contents of a building move with it") {
    FirstTown realm;
    World& world = realm.world;
    // Counts the buildings that really moved, since Carry may find no second place for a large
    // one.
    int tried = 0;
    for (const MapChipData& chip : Data::mapChipData) {
        if (chip.type != MapChipData::TYPE_BUILDING || !chip.Check(MapChipData::FLAG_PLACABLE) ||
            chip.IsTownHall())
            continue;
        CAPTURE(chip.name);
        Entity* building = nullptr;
        // Takes the first cell where this kind can stand. Once building is set, the remaining
        // cells are passed over without a check.
        for (Location at : world.system<TownSystem>().EnumerateLocationsOfTownTerritory())
            if (!building && ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &chip) &&
                ChipPlaceSystem::PlaceChip(
                    world, {.xi = at.x, .yi = at.y, .chip = &chip, .constructEnd = true}))
                building = MapSystem::GetMapChip(world, at.x, at.y, true);
        if (!building || !building->hasFacility() || !building->hasParameter()) continue;
        // The stores get an amount that is neither empty nor, from a maximum of 2 on, full: a
        // maximum of 5 gives (5 + 1) / 2 = 3. A move that emptied or refilled them would then be
        // seen. Stores without a maximum get 7.
        for (Parameter& held : *building->parameter().paramSet)
            held.Store(held.hasMaxValue() ? (held.maxValue() + 1) / 2 : 7);
        // Text is compared instead of the components, so a failed check shows which value has
        // changed.
        auto look = [&] {
            const FacilityComponent& facility = building->facility();
            return fmt::format("{} {} {}", building->parameter().ToString(), facility.flag,
                               IsAlive(facility.belongTown));
        };
        std::string before = look();
        Belongings owned = Belongings::Count();
        tried += Carry(world, *building);
        realm.Run(1);
        CHECK(look() == before);
        // Both directions are needed: Less finds what was lost in the move, and More finds what
        // was left behind or made twice.
        CHECK(Belongings::Less(owned, Belongings::Count()) == "");
        CHECK(Belongings::More(owned, Belongings::Count()) == "");
        // Frees the ground for the next kind. Otherwise the territory would fill up and later
        // buildings would find no place.
        DestructSystem::DestructChip(*building, false, false, false);
    }
    // Without this, the test would also pass if no building could be placed or carried at all.
    CHECK(tried > 20);
}

TEST_CASE("a building that is moved to another town belongs only to that town") {
    FirstTown realm(2);
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    Entity& well = realm.Build("井戸");
    // Counts the buildings of the well's kind in each town, in the order of towns().
    auto count = [&] {
        std::vector<int> wells;
        for (const Entity* town : towns.towns())
            wells.push_back(towns.CountFacilities(town, well.mapChip().dataId));
        return wells;
    };
    std::vector<int> before = count();
    const Entity* from = well.facility().belongTown;
    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&well);
    for (Location spot : towns.EnumerateLocationsOfTownTerritory())
        if (towns.SearchTown(spot.x, spot.y) != from && hand.PlaceChip(spot)) break;
    hand.SetSrcFacility(nullptr);
    CHECK(well.facility().belongTown == towns.SearchTown(At(well).x, At(well).y));
    // With one well in the first town the counts are {1, 0}, and after the move they must be {0,
    // 1}. A well that still counted in its old town would give {1, 1}.
    std::ranges::reverse(before);
    CHECK(count() == before);
}

TEST_CASE("a watchtower can be moved by one cell although its own land is there") {
    FirstTown realm;
    World& world = realm.world;
    Entity& tower = realm.Build("見張り台");
    const Location at = At(tower);
    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&tower);
    // Tries the neighbouring cells until one accepts the tower. Its old and new areas may overlap,
    // so its own land must not count as an obstacle.
    bool moved = std::ranges::any_of(Direction::OFFSETS, [&](const Location& step) {
        return hand.PlaceChip({at.x + step.x, at.y + step.y});
    });
    hand.SetSrcFacility(nullptr);
    CHECK(moved);
    const Entities& land = realm.town().town().territoryChips;
    // The tower stands in the list of the town's land. The move has to take out the old entry when
    // it adds the new one, so that exactly one remains.
    CHECK(std::ranges::count(land, &tower) == 1);
}

TEST_CASE("a spring with a roof can be moved to free ground, but not onto another spring") {
    FirstTown realm;
    World& world = realm.world;
    Entity &spring = realm.Build("いやしの泉"), &other = realm.Build("いやしの泉");
    const Location at = At(spring), next = At(other);
    // The spring is built plain and then changed in place, so the reference to it is used on for
    // the one with a roof.
    REQUIRE(ChipPlaceSystem::EvolveChip(world, at.x, at.y, realm.Chip("屋根つきの泉")));
    auto& hand = world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&spring);
    // PlaceChip could take the other spring for one that may be built over. It has to refuse, and
    // the other spring must survive the attempt.
    CHECK_FALSE(hand.PlaceChip(next));
    CHECK(IsAlive(&other));
    CHECK(Carry(world, spring));
}

TEST_CASE("turf appears where a building exchanged its place with empty ground") {
    FirstTown realm;
    World& world = realm.world;
    Entity& stall = realm.Build("にしんの屋台");
    const Rect before = stall.mapChipRect().ToRect();
    auto& system = world.system<ReplaceSystem>();
    bool replaced = false;
    for (Location spot : world.system<TownSystem>().EnumerateLocationsOfTownTerritory()) {
        const Entity* there = MapSystem::GetMapChip(world, spot.x, spot.y, true);
        // With true, GetMapChip gives what stands on the cell, and with false the ground. If both
        // are the same entity, nothing stands there.
        bool bare = there == MapSystem::GetMapChip(world, spot.x, spot.y, false);
        // The assignment inside the condition is meant: the first successful exchange sets
        // replaced and ends the loop.
        if (bare && (replaced = system.ReplaceChip({before.x, before.y}, spot))) break;
    }
    REQUIRE(replaced);
    for (Location at : CellUtil::GetRange(before, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, true);
        // The new place may overlap the old one, so cells that the stall still covers are left
        // out. The others must show one of the kinds of ground in DataCache.
        if (ground != &stall)
            CHECK(Contains(DataCache::groundData(), &ground->mapChip().GetData()));
    }
}

TEST_CASE("a field is complete also on a cell from which a building was moved away") {
    FirstTown realm;
    World& world = realm.world;
    const Rect was = realm.Build("にしんの屋台").mapChipRect().ToRect();
    auto cells = CellUtil::GetRange(was, Direction::DOWN);
    auto chipAt = [&](Location at) { return MapSystem::GetMapChip(world, at.x, at.y, true); };
    // Clears the whole area of the first stall, so that the steps below start from ground without
    // a building.
    DestructSystem::DestructChip(world, {.xi = was.x, .yi = was.y, .range = cells});
    auto build = [&](const char* name, Location at) {
        REQUIRE(ChipPlaceSystem::PlaceChip(
            world, {.xi = at.x,
                    .yi = at.y,
                    .chip = &realm.Chip(name),
                    .range = CellUtil::GetRange(at.x, at.y, 2, 2, Direction::DOWN),
                    .constructStart = true,
                    .force = true}));
        // Completes the building at once. The steps after it give the systems time to settle
        // before the next action.
        world.system<ConstructionSystem>().CompleteAll();
        realm.Run(60);
    };
    build("にしんの屋台", {was.x, was.y});
    REQUIRE(Carry(world, *chipAt({was.x, was.y})));
    // The field begins one cell before the old place in both directions. If the stall stood at
    // {10, 10}, the field covers 9 to 10 each way, so its last cell is the one the stall has left.
    const Rect field{was.x - 1, was.y - 1, 2, 2};
    build("麦畑", {field.x, field.y});
    for (Location at : CellUtil::GetRange(field, Direction::DOWN)) {
        CHECK(chipAt(at)->mapChip().GetData().name == "麦畑");
        // Every cell has to lead to the same 2 by 2 field. A cell that kept its own ground would
        // show another name or another area.
        CHECK(chipAt(at)->mapChipRect().ToRect() == field);
    }
}

TEST_CASE("the soil below a building stays when the bushes beside it are removed") {
    struct Case {
        const char* name;
        bool carried;  // a new building brings its own ground
    };
    for (auto [name, carried] : {Case{"井戸", true}, {"看板", true}, {"洞窟", false}}) {
        CAPTURE(name);
        FirstTown realm(0);
        World& world = realm.world;
        ChipPlaceSystem::PlaceChip(world,
                                   {.xi = 135, .yi = 135, .chip = &realm.Chip("タウンホール")});
        // The two cells are direct neighbours, so clearing the bush could also touch the soil
        // under the building.
        const Location bush{139, 138}, soil{138, 138};
        auto lay = [&](Location at, const char* chip) {
            ChipPlaceSystem::PlaceChip(
                world, {.xi = at.x, .yi = at.y, .chip = &realm.Chip(chip), .constructEnd = true});
        };
        lay(soil, "やわらかい土");
        lay(bush, "茂み");
        if (carried) {
            auto& hand = world.system<ChipReplaceSystem>();
            hand.SetSrcFacility(&realm.Build(name));
            REQUIRE(hand.PlaceChip(soil));
            hand.SetSrcFacility(nullptr);
        } else {
            // The cave is placed from {137, 137}, and its area has to reach the soil at {138,
            // 138}, where stands() looks for it.
            ChipPlaceSystem::PlaceChip(
                world, {.xi = 137, .yi = 137, .chip = &realm.Chip(name), .force = true});
        }
        // Asks the ground of the cell for its children, not the map for the top entity. If the
        // soil were replaced, the building would no longer be found among them.
        auto stands = [&] {
            const Entities& there =
                MapSystem::GetMapChip(world, soil.x, soil.y, false)->cell().children;
            return std::ranges::any_of(there, [&](const Entity* e) {
                return IsAlive(e) && e->hasMapChip() && e->mapChip().GetData().name == name;
            });
        };
        REQUIRE(stands());
        Entity& bob = *world.CreateHuman({.job = 1, .at = bush, .town = &realm.town()});
        bob.AddResident({.town = &realm.town()});
        Plan(bob).Gather(true);
        // Runs the commands of this one person directly, so nothing else in the realm can change
        // the ground meanwhile. The limit ends the loop if the work is never done.
        for (int i = 0; i < 2000 && !bob.ai().scripts.empty(); i++) Ai::RunCommands(bob);
        CHECK(stands());
    }
}
