// The life of a house, from the plot to the death of its owner.
#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/choices.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/towns.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/first_town.h"
#include "game/fixture/plan.h"
#include "game/fixture/stage.h"
#include "game/map/area_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/path_finding_system.h"
#include "game/map/wall_place_system.h"
#include "game/program/patch_system.h"
#include "game/town/land_system.h"
#include "game/town/town_area.h"

using namespace game;

namespace {

// The base starts without a town, and the hall placed here founds the one that the tests use. Its
// corner is fixed at (135, 135), so FindRoom gives the same places in each run.
struct Settlement : FirstTown {
    Settlement() : FirstTown(0) {
        ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &Chip("タウンホール")});
    }
    LandPlaceSystem& places() { return world.system<LandPlaceSystem>(); }
    LandSystem& lands() { return world.system<LandSystem>(); }

    Entity& Settle() {
        Rect hall = town().town().townhall->mapChipRect().ToRect();
        // With the hall at (135, 135) the person appears at (138, 138). Everybody starts on this
        // same cell, so tests that care about the position have to move them.
        Entity& e =
            *world.CreateHuman({.job = 1, .at = Location{hall.x + 3, hall.y + 3}, .town = &town()});
        return e.AddResident({.town = &town()});
    }
    // The first corner where a plot fits; the small one has four cells on each side.
    Location FindRoom(int size = 4) {
        // The search goes row by row from the top. A place that is taken no longer fits, so a
        // second call after placing a plot gives another corner.
        for (int yi = 0; yi < 156; yi++)
            for (int xi = 0; xi < 156; xi++)
                if (places().CheckPlace(CellUtil::GetRange(xi, yi, size, size, Direction::DOWN)))
                    return {xi, yi};
        FAIL("no room for a plot");
        // FAIL already leaves the function. The throw tells the compiler that no return value is
        // missing.
        throw 0;
    }
    // The end of one construction can start another.
    void Finish() {
        // Each round completes what is ordered and then lets the world run, so that follow-up
        // orders exist before the next round starts.
        for (int i = 0; i < 3; i++) {
            world.system<ConstructionSystem>().CompleteAll();
            Run(21);
        }
    }
    // The door is only ordered here. Callers use Finish to complete it, or take the order back
    // before that.
    void PlaceEntrance(Location at, int dir = Direction::DOWN) {
        ChipPlaceSystem::PlaceChip(
            world,
            {.xi = at.x, .yi = at.y, .dir = dir, .chip = &Chip("玄関"), .constructStart = true});
    }
    // The member hides the free function of the same name, so the call needs the namespace.
    std::string Plan(const Entity& land) { return game::Plan(world, land.land().ToRect()); }
};

// The small house with its closed door D in the second column of the last row. Compared with the
// plan without a door, the c behind the door has become 8.
const std::string kHouse =
    "+^^+\n"
    "<93>\n"
    "<86>\n"
    "+D++\n";

}  // namespace

TEST_CASE("a house, from its plot to the death of its owner") {
    Settlement s;
    World& world = s.world;
    Entity& owner = s.Settle();
    const MapChipData& plot = s.Chip("小さい敷地");

    Location corner = s.FindRoom();
    // The plot is placed without a house and without an owner. Its 16 cells show r, and FLAG_GIVE
    // says that somebody can still receive it.
    Entity& land = s.places().Place(plot, corner.x, corner.y, false);
    LandComponent& state = land.land();
    CHECK(s.Plan(land) == "rrrr\nrrrr\nrrrr\nrrrr\n");
    CHECK(state.flag == LandComponent::FLAG_GIVE);
    // With 4 cells on each side, corner + 3 is the last cell of the plot and corner - 1 is the
    // first one outside.
    CHECK(s.lands().SearchLand(corner.x + 3, corner.y + 3) == &land);
    CHECK_FALSE(s.lands().SearchLand(corner.x - 1, corner.y));

    // The house is chosen first, then the owner moves in, and only then does the work start. The
    // same order is used wherever a test builds a house step by step.
    LandSystem::SetHouseId(&land, 0);
    LandPlaceSystem::AttachOwner(world, &land, &owner);
    LandPlaceSystem::StartLandConstruction(world, land);
    CHECK(s.Plan(land) == "xxxx\nxxxx\nxxxx\nxxxx\n");
    CHECK(state.flag == 0);
    CHECK(LandSystem::IsHouseowner(&owner));
    // All 16 cells show x, but they count as one construction.
    CHECK(world.system<ConstructionSystem>().GetConstructionCount() == 1);

    s.Finish();
    CHECK(s.Plan(land) ==
          "+^^+\n"
          "<93>\n"
          "<c6>\n"
          "+vv+\n");
    // The walls stand, but the house is not complete: it now waits for the player to choose the
    // place of the entrance.
    CHECK(state.flag == LandComponent::FLAG_PLACE_ENTRANCE);

    // There is room for furniture as soon as the house has its door.
    auto whyNo = [&](std::string_view thing) {
        return int(ChipPlaceSystem::WhyNot(world, corner.x + 2, corner.y + 2, 0, &s.Chip(thing)));
    };
    CHECK(whyNo("テーブル") == int(Refusal::NoDoorYet));

    // Second column, last row. The cell behind the door is therefore y - 1 and the one before it
    // is y + 1.
    Location door{corner.x + 1, corner.y + 3};
    s.PlaceEntrance(door);
    // Ordering the door is enough to clear the flag. FLAG_HOUSE_SETUP_FINISHED appears only after
    // the door has been built.
    CHECK(state.flag == 0);
    s.Finish();
    CHECK(whyNo("テーブル") == int(Refusal::None));
    // The missing door no longer hides the other reasons, so the size and the kind of the house
    // now decide.
    CHECK(whyNo("お客のベッド") == int(Refusal::HouseTooSmall));
    CHECK(whyNo("商品棚") == int(Refusal::NoShop));
    CHECK(s.Plan(land) == kHouse);
    CHECK(state.flag == LandComponent::FLAG_HOUSE_SETUP_FINISHED);
    // The test has placed no furniture. This bed came with the house and was given to the owner.
    REQUIRE(state.furnitures.size() == 1);
    Entity& bed = *state.furnitures[0];
    CHECK(bed.mapChip().GetData().category == MapChipData::CATEGORY_BED);
    CHECK(bed.facility().IsAssigned(&owner));

    // The door is open while a person stands in it or directly behind it.
    auto go = [&](Entity& who, Location to) {
        int from = world.map().GetCellKey(who.cell().xi, who.cell().yi);
        who.ChangeCell(to.x, to.y);
        world.Send(EventType::CellChange, &who, from);
        return PlanLetter(world, door.x, door.y);
    };
    Entity& guest = s.Settle();
    CHECK(go(owner, door) == 'O');
    CHECK(go(guest, door) == 'O');
    CHECK(go(owner, {door.x, door.y - 1}) == 'O');
    CHECK(go(guest, {door.x, door.y + 1}) == 'O');
    // The owner is now two cells inside and the guest stands outside before the door, which does
    // not keep it open.
    CHECK(go(owner, {door.x, door.y - 2}) == 'D');
    CHECK(go(guest, door) == 'O');
    // No CellChange is sent here, so the door must also close when the person in it ceases to
    // exist.
    guest.Destroy();
    CHECK(PlanLetter(world, door.x, door.y) == 'D');

    // Another floor creates a separate room, and a wall between two rooms can have a door.
    Location nook{corner.x + 2, corner.y + 2};
    auto whyNoDoor = [&] {
        return int(
            ChipPlaceSystem::WhyNot(world, nook.x, nook.y, Direction::UP, &s.Chip("木の扉")));
    };
    auto place = [&](std::string_view name) {
        ChipPlaceSystem::PlaceChip(world, {.xi = nook.x,
                                           .yi = nook.y,
                                           .dir = Direction::UP,
                                           .chip = &s.Chip(name),
                                           .constructStart = true});
    };
    CHECK(whyNoDoor() == int(Refusal::NoWall));
    const MapChipData& wooden = s.Chip("木の扉");  // … also where furniture stands
    CHECK(int(ChipPlaceSystem::WhyNot(world, At(bed).x, At(bed).y, Direction::DOWN, &wooden)) ==
          int(Refusal::NoWall));
    // The carpet makes a room of this single cell. In the plan 6 becomes f there, and the
    // neighbours above and to the left change from 3 to 7 and from 8 to a.
    place("赤いじゅうたん");
    CHECK(s.Plan(land) == "+^^+\n<97>\n<af>\n+D++\n");
    CHECK(whyNoDoor() == int(Refusal::None));
    place("木の扉");
    place("青いじゅうたん");  // the door stays in the new walls
    // A door in a wall is not a chip of its own to search for. The wall between the two cells
    // carries the seb of the door chip.
    const Entity* inner = WallPlaceSystem::WallBetween(
        *MapSystem::GetMapChip(world, nook.x, nook.y, false), Direction::UP);
    REQUIRE(inner);
    CHECK(inner->seb().id == s.Chip("木の扉").seb);
    std::string house = s.Plan(land);

    // It can be taken out, and put in again.
    DestructSystem::RemoveDoor(world, nook);
    // Only the door is gone. If the wall had been removed with it, the answer would be NoWall.
    CHECK(whyNoDoor() == int(Refusal::None));
    place("木の扉");
    CHECK(whyNoDoor() == int(Refusal::SameAlready));

    // All data is the same after saving and loading, and the house can be moved.
    int64_t id = land.id(), ownerId = owner.id();
    s.Load(s.Save());
    Entity& saved = *world.GetEntity(id);
    CHECK(s.Plan(saved) == house);
    CHECK(saved.land().furnitures.size() == 1);
    // The house still stands on its old place, so this is a different corner.
    Location to = s.FindRoom();
    LandPlaceSystem::MoveLand(saved, to.x, to.y);
    CHECK(s.Plan(saved) == house);
    // The old place has to be empty, without any wall, floor or plot left behind. A second round
    // of saving and loading then checks that the new place was stored completely.
    CHECK(Plan(world, {corner.x, corner.y, 4, 4}) == "....\n....\n....\n....\n");
    s.Load(s.Save());
    Entity& moved = *world.GetEntity(id);
    CHECK(s.Plan(moved) == house);
    REQUIRE(moved.land().furnitures.size() == 1);
    // The bed keeps its offset of (1, 1) from the corner of the plot.
    CHECK(moved.land().furnitures[0]->mapChipRect().ToRect() == Rect{to.x + 1, to.y + 1, 1, 1});

    // When the owner dies, the house is removed and the empty plot can get a new owner, even if the
    // town has lost the land.
    LoseLand(s.town(), *s.town().town().townhall);
    Entity& heir = *world.GetEntity(ownerId);
    world.Send(EventType::HumanDied, &heir);
    CHECK_FALSE(IsAlive(&moved));
    CHECK_FALSE(heir.resident().isLivingHouse());
    // The old land entity is gone, so the plot is searched by its position. It must have the same
    // size and the same flag as one that was just placed.
    const Entity* empty = s.lands().SearchLand(to.x, to.y);
    REQUIRE(empty);
    CHECK(s.Plan(*empty) == "rrrr\nrrrr\nrrrr\nrrrr\n");
    CHECK(empty->land().flag == LandComponent::FLAG_GIVE);
    s.Run(100);
}

TEST_CASE("a house that nobody has built yet can be called off, and so can its door") {
    Settlement s;
    World& world = s.world;
    Entity& owner = s.Settle();
    const Location corner = s.FindRoom(), door{corner.x + 1, corner.y + 3};
    // The plot is looked up by its corner at each call, so the order can be repeated with whatever
    // plot is there after the first house was called off.
    auto order = [&] {
        Entity* land = s.lands().SearchLand(corner.x, corner.y);
        LandSystem::SetHouseId(land, 0);
        LandPlaceSystem::AttachOwner(world, land, &owner);
        LandPlaceSystem::StartLandConstruction(world, *land);
        return land;
    };
    // Plays the input of the player: cursor, key and one update. The key has to be pressed before
    // Update, which reads it, and the mode is switched off again so that later steps are not
    // affected.
    auto remove = [&](Location at) {
        auto& mode = world.system<DestructSystem>();
        mode.SetEnabled(true);
        MoveCursor(world, at);
        Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
        mode.Update(0);
        mode.SetEnabled(false);
    };
    const List<Cost>& price = Data::houseData.Get(0).Costs();
    // With an empty price the comparison of the points below would prove nothing.
    REQUIRE_FALSE(price.empty());
    auto points = [&] {
        std::vector<int> held;
        for (const Cost& cost : price) held.push_back(AppData::GetPoint(cost.PointType));
        return held;
    };

    s.places().Place(s.Chip("小さい敷地"), corner.x, corner.y, false);
    // The points are noted before the price is paid. Calling the house off has to bring them back
    // to exactly these values.
    const std::vector<int> held = points();
    for (const Cost& cost : price) REQUIRE(AppData::PayCost(cost));
    const Entity* ordered = order();
    // One finished piece makes the house partly built, and the REQUIRE below confirms it. Calling
    // off must also work in this state, not only when every cell shows x.
    ConstructionSystem::CompleteConstructionImmediately(  // the first piece of the fence
        *MapSystem::GetMapChip(world, corner.x, corner.y, true));
    s.Run(21);
    REQUIRE(s.Plan(*ordered) != "xxxx\nxxxx\nxxxx\nxxxx\n");
    // One touched cell is enough to call off the whole house, including the piece that is already
    // built.
    remove(corner);
    const Entity* empty = s.lands().SearchLand(corner.x, corner.y);
    REQUIRE(empty);
    CHECK(s.Plan(*empty) == "rrrr\nrrrr\nrrrr\nrrrr\n");
    CHECK(empty->land().flag == LandComponent::FLAG_GIVE);
    CHECK_FALSE(owner.resident().isLivingHouse());
    CHECK(world.system<ConstructionSystem>().GetConstructionCount() == 0);
    CHECK(points() == held);

    const Entity& land = *order();
    s.Finish();
    // The plan of the house without an entrance. After the ordered door is called off, the same
    // plan and the same flag have to return.
    const std::string closed = s.Plan(land);
    s.PlaceEntrance(door);
    remove(door);
    CHECK(s.Plan(land) == closed);
    CHECK(land.land().flag == LandComponent::FLAG_PLACE_ENTRANCE);
    const CellComponent& inside = MapSystem::GetMapChip(world, corner.x, corner.y, false)->cell();
    // As long as the entrance is missing, the cell belongs to a house site. The last check shows
    // that this ends with the finished door.
    CHECK(LandSystem::FindHouseSite(world, inside) == &land);
    s.PlaceEntrance(door);
    s.Finish();
    CHECK(s.Plan(land) == kHouse);
    CHECK(LandSystem::FindHouseSite(world, inside) == nullptr);
}

TEST_CASE("in a small house, nothing stands in the doorway or right before the bed") {
    constexpr int kInn = 7, kRulers = 1;
    // Each pair is the id of a house and the row of its door in the right wall.
    for (auto [house, doorRow] : {std::pair(kInn, 2), std::pair(kRulers, 1)}) {
        CAPTURE(house);
        Settlement s;
        Location corner = s.FindRoom();
        Entity& land = s.places().Place(s.Chip("小さい敷地"), corner.x, corner.y, false);
        LandSystem::SetHouseId(&land, house);
        LandPlaceSystem::AttachOwner(s.world, &land, &s.Settle());
        LandPlaceSystem::StartLandConstruction(s.world, land);
        s.Finish();
        s.PlaceEntrance({corner.x + 3, corner.y + doorRow}, Direction::RIGHT);
        s.Finish();
        CHECK(land.land().furnitures.size() == 2);
        // Both houses must leave cell (2, 2) free, for different reasons. With the door in row 2
        // it is the doorway. With the door in row 1 the doorway is (2, 1), and the cell is kept
        // free for the bed.
        CHECK(MapSystem::GetMapChip(s.world, corner.x + 2, corner.y + 2, true)
                  ->mapChip()
                  .GetData()
                  .type == MapChipData::TYPE_FLOOR);
    }
}

TEST_CASE("the owner of a house sleeps in the softest bed") {
    Settlement s;
    Entity& owner = s.Settle();
    Location corner = s.FindRoom(), nook{corner.x + 2, corner.y + 1};
    Entity& land = BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = owner});
    // The component of the first bed is kept, because its place in the list may change when more
    // furniture comes and goes.
    const FacilityComponent& straw = land.land().furnitures[0]->facility();
    REQUIRE(straw.IsAssigned(&owner));
    // Placing the better bed moves the owner at once, without a night in between. The straw bed
    // stays in the house, unassigned.
    ChipPlaceSystem::PlaceChip(s.world,
                               {.xi = nook.x, .yi = nook.y, .chip = &s.Chip("ふかふかベッド")});
    Entity& soft = *MapSystem::GetMapChip(s.world, nook.x, nook.y, true);
    CHECK(soft.facility().IsAssigned(&owner));
    CHECK(straw.NotAnyStaff());
    // One more straw bed would have no use next to the soft one, while the soft bed itself is in
    // use.
    CHECK(LandSystem::IsSpareBed(land.land(), s.Chip("わらのベッド"), nullptr));
    CHECK_FALSE(LandSystem::IsSpareBed(land.land(), s.Chip("ふかふかベッド"), &soft));
    DestructSystem::DestructChip(soft, false, false, false);
    // The owner falls back to the bed that is left instead of having none.
    CHECK(straw.IsAssigned(&owner));
}

TEST_CASE("a room keeps its low walls when furniture stands in it") {
    Settlement s;
    Location corner = s.FindRoom(), room{corner.x + 2, corner.y + 1};
    BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = s.Settle()});
    auto hidden = [&] {  // high walls that are not drawn, because they would hide the room
        int count = 0;
        // All 16 cells are asked in all four directions. Only two results of the same count are
        // compared, so it does not matter if a wall is met from both sides.
        for (Location at : CellUtil::GetRange(corner.x, corner.y, 4, 4, Direction::DOWN))
            for (int dir : Direction::DIRECTIONS)
                if (const Entity* wall = WallPlaceSystem::GetWall(
                        *MapSystem::GetMapChip(s.world, at.x, at.y, false), dir))
                    count += WallPlaceSystem::IsBehindLowWall(*wall);
        return count;
    };
    auto place = [&](std::string_view thing) {
        REQUIRE(ChipPlaceSystem::PlaceChip(
            s.world, {.xi = room.x, .yi = room.y, .chip = &s.Chip(thing), .constructStart = true}));
    };
    place("赤いじゅうたん");
    int low = hidden();
    // If no wall was hidden before, two equal zeros would pass without testing anything.
    REQUIRE(low > 0);
    // The table goes on the carpet cell itself, and the walls around it must not be computed again
    // as if the room were gone.
    place("テーブル");
    CHECK(hidden() == low);
}

TEST_CASE("a room keeps its low wall when another one is made before it") {
    Settlement s;
    // Both cells are in the right column of the room: far is (2, 1) and near is (2, 2). The wall
    // between them is the upper one of near and the lower one of far.
    Location corner = s.FindRoom(), far{corner.x + 2, corner.y + 1}, near{far.x, far.y + 1};
    BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = s.Settle()});
    // The return type is written out, because a plain lambda would return the entity by value.
    auto floor = [&](Location at) -> Entity& {
        return *MapSystem::GetMapChip(s.world, at.x, at.y, false);
    };
    auto isOpen = [&] {
        const Entity* high = WallPlaceSystem::GetWall(floor(near), Direction::UP);
        // Without a high wall there is nothing to ask about, and the pointer must not be
        // dereferenced.
        REQUIRE(high);
        return WallPlaceSystem::IsBehindLowWall(*high);
    };
    auto place = [&](Location at, std::string_view thing) {
        REQUIRE(ChipPlaceSystem::PlaceChip(
            s.world, {.xi = at.x, .yi = at.y, .chip = &s.Chip(thing), .constructStart = true}));
    };
    // The three carpets come in a telling order: near alone, then the room behind it, then near
    // once more. The wall has to keep its low partner in each case.
    place(near, "青いじゅうたん");  // the bare floor behind it is a room, too
    CHECK(isOpen());
    place(far, "赤いじゅうたん");
    CHECK(isOpen());
    place(near, "緑のじゅうたん");
    CHECK(isOpen());

    // Older realms have rooms without a low wall, and doors in the high ones.
    auto repair = [&] {
        // Takes away the low wall and runs the patches, as when such a realm is loaded. Calling it
        // twice covers a plain high wall first and one with a door second.
        WallPlaceSystem::DestroyWall(floor(far), Direction::DOWN);
        s.world.system<PatchSystem>().Init(s.world);
    };
    repair();
    CHECK(isOpen());
    const Entity& high = *WallPlaceSystem::GetWall(floor(near), Direction::UP);
    // A wall becomes a door by taking the seb of the door chip, so this puts a door in the high
    // wall without placing one.
    high.seb().id = s.Chip("木の扉").seb;
    repair();
    // The patch does not simply add a low wall this time. The high one is gone, and the door has
    // gone over to the low one.
    CHECK_FALSE(WallPlaceSystem::GetWall(floor(near), Direction::UP));
    const Entity* low = WallPlaceSystem::GetWall(floor(far), Direction::DOWN);
    REQUIRE(low);
    CHECK(low->seb().id == s.Chip("木の扉").seb);
}

TEST_CASE("a carpet that is moved takes the door in its wall along, or its price comes back") {
    Settlement s;
    Location corner = s.FindRoom(), from{corner.x + 2, corner.y + 2};
    BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = s.Settle()});
    // All things go to the same cell with the direction UP, so the door lands in the upper wall of
    // the carpet.
    auto place = [&](std::string_view thing) {
        REQUIRE(ChipPlaceSystem::PlaceChip(s.world, {.xi = from.x,
                                                     .yi = from.y,
                                                     .dir = Direction::UP,
                                                     .chip = &s.Chip(thing),
                                                     .constructStart = true}));
    };
    auto doors = [&](Location at) {
        const Entity* floor = MapSystem::GetMapChip(s.world, at.x, at.y, false);
        return ChipPlaceSystem::DoorsOf(*floor).size();
    };
    place("赤いじゅうたん");
    place("木の扉");
    REQUIRE(doors(from) == 1);
    auto refusal = [&](int dir) {
        return ChipPlaceSystem::WhyNot(s.world, from.x, from.y, dir, &s.Chip("木の扉"));
    };
    CHECK(refusal(Direction::UP) == Refusal::SameAlready);
    // The upper wall has its door already, but the left wall can still take one. The carpet can
    // therefore have doors on several sides.
    CHECK(refusal(Direction::LEFT) == Refusal::None);
    auto& hand = s.world.system<ChipReplaceSystem>();
    // The carpet is picked up once and stays the source for all moves below, also the one into the
    // other house.
    hand.SetSrcFacility(MapSystem::GetMapChip(s.world, from.x, from.y, false)
                            ->cell()
                            .SearchChildHasMapChipTypeOf(MapChipData::TYPE_FLOOR));
    // From (2, 2) the carpet goes to (2, 1) and then to (1, 2). At both places the upper wall may
    // be unsuitable, so only the number of doors is checked, not their side.
    for (Location to : {Location{from.x, from.y - 1}, Location{from.x - 1, from.y}}) {
        REQUIRE(hand.PlaceChip(to));
        CHECK(doors(to) == 1);
    }

    // In this corner of another house every wall has furniture behind it.
    Location other = s.FindRoom(), nook{other.x + 2, other.y + 2};
    BuildHouse(s.world, {.at = other, .plot = 115, .house = 0, .owner = s.Settle()});
    // The tables stand to the left of the nook and above it. Its other two sides are outer walls,
    // so no side is left for the door.
    for (Location at : {Location{nook.x - 1, nook.y}, Location{nook.x, nook.y - 1}})
        ChipPlaceSystem::PlaceChip(s.world, {.xi = at.x, .yi = at.y, .chip = &s.Chip("テーブル")});
    // Read after the tables are placed, because their price would otherwise mix with the refund.
    int wood = AppData::GetPoint(Param::Wood, &s.town());
    REQUIRE(hand.PlaceChip(nook));
    CHECK(doors(nook) == 0);
    // The door was made of wood, so its price shows up as more wood in the town.
    CHECK(AppData::GetPoint(Param::Wood, &s.town()) > wood);
}

TEST_CASE("a carpet that is moved onto another one replaces it") {
    Settlement s;
    // The carpets lie one above the other in the plan: from is (2, 2) and to is (2, 1), and the
    // upper wall of from is the wall between them.
    Location corner = s.FindRoom(), from{corner.x + 2, corner.y + 2}, to{from.x, from.y - 1};
    BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = s.Settle()});
    auto place = [&](Location at, std::string_view thing) {
        REQUIRE(ChipPlaceSystem::PlaceChip(s.world, {.xi = at.x,
                                                     .yi = at.y,
                                                     .dir = Direction::UP,
                                                     .chip = &s.Chip(thing),
                                                     .constructStart = true}));
    };
    auto carpet = [&](Location at) {
        return MapSystem::GetMapChip(s.world, at.x, at.y, false)
            ->cell()
            .SearchChildHasMapChipTypeOf(MapChipData::TYPE_FLOOR);
    };
    place(from, "赤いじゅうたん");
    place(to, "青いじゅうたん");
    place(from, "木の扉");  // between them
    Entity& red = *carpet(from);
    auto& hand = s.world.system<ChipReplaceSystem>();
    hand.SetSrcFacility(&red);
    // The carpet that is being moved is passed along, so that the question is answered as if it
    // had already left its old place.
    CHECK(ChipPlaceSystem::WallsInTheWay(s.world, s.Chip("赤いじゅうたん"), {{to.x, to.y, 1, 1}},
                                         &red)
              .empty());  // also in the preview, the wall between both places stays
    REQUIRE(hand.PlaceChip(to));
    // The red carpet is still the same entity after the move. The blue one is gone, and the old
    // place has no carpet.
    CHECK(carpet(to) == &red);
    CHECK_FALSE(carpet(from));
    // The door between both places survives, although the carpet it was made for now lies on its
    // other side.
    CHECK(ChipPlaceSystem::DoorsOf(*MapSystem::GetMapChip(s.world, to.x, to.y, false)).size() == 1);
    DestructSystem::DestructChip(s.world, {.xi = to.x, .yi = to.y, .carpets = true});
    CHECK_FALSE(carpet(to));  // nothing lay below it
}

TEST_CASE("an owner without a bed sleeps between the furniture, not in the lodger's bed") {
    Settlement s;
    Entity& owner = s.Settle();
    Location corner = s.FindRoom();
    Entity& land = BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = owner});
    // The coordinates are offsets from the corner of the house, so the inner cells are 1 and 2 in
    // both directions.
    auto place = [&](int x, int y, std::string_view thing) {
        ChipPlaceSystem::PlaceChip(
            s.world, {.xi = corner.x + x, .yi = corner.y + y, .chip = &s.Chip(thing)});
    };
    place(2, 1, "下宿のベッド");
    place(1, 2, "テーブル");
    // The first piece of furniture is the bed that came with the house. Without it, (1, 1) and (2,
    // 2) are the only inner cells that are still free.
    DestructSystem::DestructChip(*land.land().furnitures[0], false, false, false);
    // One night could end on a free cell by chance, so the test repeats it.
    for (int night = 0; night < 8; night++) {
        // The time is counted in seconds: 23 * 3600 = 82800 is eleven in the evening.
        AppData::Saved(AppData::SAVEI_TIME) = 23 * 3600;
        AISystem::ChangeState(owner, HumanComponent::STATE_GO_HOME, 0);
        for (int i = 0; i < 1000 && owner.ai().state != HumanComponent::STATE_SLEEP; i++) s.Run(1);
        REQUIRE(owner.ai().state == HumanComponent::STATE_SLEEP);
        Location at = At(owner);
        // The owner may lie on no cell with furniture, which excludes the bed of the lodger as
        // well as the table.
        CHECK_FALSE(MapSystem::GetMapChip(s.world, at.x, at.y, true)->hasFacility());
    }
    // A new bed is used in the same night, also if it is put where the tent stands.
    Location tent = At(owner);
    // The helper expects offsets, so the corner is subtracted and the bed lands exactly where the
    // owner lies.
    place(tent.x - corner.x, tent.y - corner.y, "わらのベッド");
    // The place is the same before and after, so only the tent flag tells the bed from the tent.
    auto sleepsInBed = [&] {
        return owner.ai().state == HumanComponent::STATE_SLEEP && At(owner) == tent &&
               !owner.human().Check(HumanComponent::FLAG_TENT);
    };
    for (int i = 0; i < 200 && !sleepsInBed(); i++) s.Run(1);
    CHECK(sleepsInBed());
}

TEST_CASE("when a lodger's bed is removed, only a person who lives there moves out") {
    Settlement s;
    Entity &owner = s.Settle(), &lodger = s.Settle();
    Location corner = s.FindRoom(), nook{corner.x + 2, corner.y + 1};
    Entity& land = BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = owner});
    ChipPlaceSystem::PlaceChip(s.world,
                               {.xi = nook.x, .yi = nook.y, .chip = &s.Chip("下宿のベッド")});
    Entity& bed = *MapSystem::GetMapChip(s.world, nook.x, nook.y, true);
    // The owner has another bed, so the new one starts without anybody.
    REQUIRE(bed.facility().NotAnyStaff());
    // Doctest runs the whole test once for each subcase, so both start with a fresh house and an
    // empty bed.
    SUBCASE("a lodger who lives there") {
        bed.facility().AssignStaff(&lodger);
        // The assigned bed and the membership in the house are separate facts, and a lodger needs
        // both.
        LandPlaceSystem::AddLodger(&land, &lodger);
        REQUIRE(lodger.resident().isLivingHouse());
    }
    SUBCASE("the owner, who only sits on the bed") {
        // The target has to be remembered before the state changes, as the state takes the
        // furniture from memory. Then the bed has the owner as its staff, just like a lodger.
        Remember(owner, BKL::USE_FURNITURE_ENTITY_ID, bed);
        AISystem::ChangeState(owner, HumanComponent::STATE_USE_FURNITURE, 0);
        REQUIRE(bed.facility().IsAssigned(&owner));
    }
    DestructSystem::DestructChip(bed, false, false, false);
    CHECK_FALSE(lodger.resident().isLivingHouse());
    // The owner was assigned to the removed bed in the second case and must not be treated as a
    // lodger who moves out.
    CHECK(LandSystem::IsHouseowner(&owner));
}

TEST_CASE("a new workshop starts at once, or after its owner comes back from a party") {
    using Human = HumanComponent;
    for (bool away : {true, false}) {
        CAPTURE(away);
        Settlement s;
        const HouseData* workshop = Data::houseData.First(
            [](const HouseData& house) { return house.Check(HouseData::FLAG_CRAFTABLE); });
        Entity& smith = s.Settle();
        AIComponent& ai = smith.ai();
        // The party is set up by hand: flag, both states and phase. The smith is thus away when
        // the house is built.
        if (away) {
            smith.human().FlagOn(Human::FLAG_CONQUEST);
            ai.priorityState = ai.state = Human::STATE_CONQUERING;
            ai.phase = 4;  // in the cave
        }
        // The task that must have priority: an owner who is away keeps the conquest, and one at
        // home starts to craft.
        int task = away ? Human::STATE_CONQUERING : Human::STATE_CRAFTING;
        BuildHouse(s.world,
                   {.at = s.FindRoom(), .plot = 115, .house = workshop->id, .owner = smith});
        REQUIRE(LandSystem::IsHouseowner(&smith));
        CHECK(ai.priorityState == task);
        // Both sides are true or both are false, so the smith is still in the conquest exactly if
        // he was away.
        CHECK((ai.state == Human::STATE_CONQUERING) == away);

        // The work can also start while the owner sleeps.
        ai.priorityState = away ? Human::STATE_CONQUERING : 0;
        AppData::Saved(AppData::SAVEI_TIME) = 8 * 3600;
        AISystem::ChangeState(smith, Human::STATE_SLEEP, 0);
        // Going home counts as night, too, or the loop could stop before the smith has slept.
        auto isNight = [&] {
            return ai.state == Human::STATE_SLEEP || ai.state == Human::STATE_GO_HOME;
        };
        for (int i = 0; i < 2000 && isNight(); i++) s.Run(1);
        CHECK(ai.priorityState == task);
    }
}

TEST_CASE("making equipment needs a known recipe, intelligence and the right house") {
    Settlement s;
    Entity& smith = s.Settle();
    // The forge is chosen by what it makes, equipment of the weapon type, so its id may change in
    // the data.
    const HouseData* forge = Data::houseData.First([](const HouseData& house) {
        return house.craftCategory == HouseData::CRAFT_CATEGORY_EQUIP &&
               house.craftType == HouseData::CRAFT_TYPE_WEAPON;
    });
    const Entity& land =
        BuildHouse(s.world, {.at = s.FindRoom(), .plot = 115, .house = forge->id, .owner = smith});
    const Entity* studio =
        LandSystem::SearchMapChip(&land, MapChipData::TYPE_FURNITURE, MapChipData::CATEGORY_STUDIO);
    REQUIRE(studio);
    auto easiest = [](int category) {
        return Data::equipData.First([&](const EquipData& piece) {
            // At least 1 intelligence is demanded of the piece, so that the value one below it,
            // used at the end, is not negative.
            return piece.category == category && piece.IsCraftable() &&
                   piece.CraftTermStudioLevel() <= 1 && piece.CraftTermIntelligence() > 0;
        });
    };
    EquipData &sword = *easiest(EquipData::CATEGORY_WEAPON),
              &armour = *easiest(EquipData::CATEGORY_ARMOR);
    auto can = [&](const BaseData& piece, bool allowsUnfound, int type = DataTypes::Equip) {
        // By default the piece is taken as equipment. One check passes another type on purpose.
        return Ai::CanCraft(piece, type, smith, *studio, allowsUnfound);
    };
    // Exactly the needed intelligence, so the limit itself has to be enough.
    Param::SetValue(&smith, Param::Intelligence, sword.CraftTermIntelligence(), true);
    // The recipe is unknown now. It can be made only if unknown recipes are allowed, and after
    // Find without that permission, too.
    sword.ResetFound();
    CHECK(can(sword, true));
    CHECK_FALSE(can(sword, false));
    sword.Find(false);
    CHECK(can(sword, false));
    CHECK_FALSE(can(sword, false, DataTypes::House));
    // Here unknown recipes are allowed, and the armour still fails, because the forge makes
    // weapons only.
    CHECK_FALSE(can(armour, true));
    // One point less is too little, even with the permission for unknown recipes.
    Param::SetValue(&smith, Param::Intelligence, sword.CraftTermIntelligence() - 1, true);
    CHECK_FALSE(can(sword, true));
}

TEST_CASE("two people exchange their houses and beds, and a lodger moves out") {
    Settlement s;
    Entity &ann = s.Settle(), &bob = s.Settle(), &cid = s.Settle();
    auto build = [&](Entity& owner) {
        return &BuildHouse(s.world, {.at = s.FindRoom(), .plot = 115, .house = 0, .owner = owner});
    };
    Entity *first = build(ann), *second = build(bob);
    // The first person assigned to the first piece of furniture, which is the bed of the house.
    auto sleeper = [](const Entity* land) {
        return land->land().furnitures.at(0)->facility().GetFirstStaff();
    };
    REQUIRE(sleeper(first) == &ann);
    // Bob gets the house of Ann. He has one of his own, so she gets that in return, and the beds
    // change with the houses.
    LandPlaceSystem::SwapResidents(s.world, first, &bob);
    CHECK(sleeper(first) == &bob);
    CHECK(sleeper(second) == &ann);
    CHECK(LandSystem::IsHouseowner(&ann));

    // The lodger is entered on both sides by hand, in the list of the house and in the link back
    // to it. One without the other would be an inconsistent state.
    second->land().residents.push_back(&cid);
    cid.resident().land = second;
    // This time the newcomer owns nothing to give in return, so Bob is left without a house, and
    // the place as a lodger in the second house ends.
    LandPlaceSystem::SwapResidents(s.world, first, &cid);
    CHECK(sleeper(first) == &cid);
    CHECK_FALSE(second->land().IsLiving(&cid));
    CHECK_FALSE(bob.resident().isLivingHouse());
}

TEST_CASE("the construction of a house continues after its plot was moved") {
    Settlement s;
    Location corner = s.FindRoom();
    Entity& land = s.places().Place(s.Chip("小さい敷地"), corner.x, corner.y, false);
    LandSystem::SetHouseId(&land, 0);
    LandPlaceSystem::AttachOwner(s.world, &land, &s.Settle());
    LandPlaceSystem::StartLandConstruction(s.world, land);
    auto findBuilder = [&]() -> const Entity* {  // who is at work
        for (const Entity& e : s.world.GetSubSet(ComponentType::Human))
            if (e.ai().state == HumanComponent::STATE_CONSTRUCT && e.ai().phase == 3) return &e;
        return nullptr;
    };
    // Somebody has to be at work before the plot moves, otherwise the check after the move would
    // hold from the start.
    for (int i = 0; i < 1000 && !findBuilder(); i++) s.Run(1);
    REQUIRE(findBuilder());
    Location there = s.FindRoom();
    LandPlaceSystem::MoveLand(land, there.x, there.y);
    // One step is enough for the builder to stop. The work must not go on at the old place, nor
    // from a distance at the new one.
    s.Run(1);
    CHECK_FALSE(findBuilder());  // first they have to go there
    s.Finish();
    // The orders have moved with the plot, so completing them leads to the same state as without a
    // move.
    CHECK(land.land().flag == LandComponent::FLAG_PLACE_ENTRANCE);
    CHECK(s.world.system<ConstructionSystem>().GetConstructionCount() == 0);
}

TEST_CASE("people can leave and enter a house while the middle of its floor is not built") {
    Settlement s;
    // The plot of size M has 5 by 5 cells, which leaves 3 by 3 inside and therefore one cell in
    // the middle.
    const MapChipData& plot = Deref(LandPlaceSystem::GetPlotChip(LandComponent::SIZE_M));
    Location corner = s.FindRoom(plot.sizeWidth);
    Entity& land = s.places().Place(plot, corner.x, corner.y, false);
    LandSystem::SetHouseId(&land, 0);
    LandPlaceSystem::AttachOwner(s.world, &land, &s.Settle());
    LandPlaceSystem::StartLandConstruction(s.world, land);
    Location middle{corner.x + 2, corner.y + 2}, inside{corner.x + 1, corner.y + 1};
    // The loop runs over a copy, because completing a site takes its construction out of the set.
    // Only the middle stays unfinished.
    for (Entity* site : s.world.GetSubSet(ComponentType::Construction).ToList())
        if (At(*site) != middle) ConstructionSystem::CompleteConstructionImmediately(*site);
    s.Run(21);
    REQUIRE(s.Plan(land) ==
            "+^^^+\n"
            "<953>\n"
            "<axa>\n"
            "<c56>\n"
            "+vvv+\n");
    const Location hall = At(*s.town().town().townhall);
    auto& paths = s.world.system<PathFindingSystem>();
    // No entrance was placed, so people have to pass the place where it is still missing. The
    // second path is the one a builder needs to reach the last cell.
    CHECK_FALSE(paths.FindPath(inside, hall).empty());
    CHECK_FALSE(paths.FindPath(hall, middle).empty());
}

TEST_CASE("no plot can be placed in an area whose boss still rules") {
    Settlement s;
    // The plot fits here until the state of the area changes, so the refusal below has no other
    // reason.
    Location room = s.FindRoom();
    AreaSystem::SetAreaState(AreaData::STATE_OPENED,
                             s.world.system<AreaSystem>().GetArea(room.x, room.y));
    CHECK_FALSE(s.places().CheckPlace(room.x, room.y));
}

TEST_CASE("furniture belongs to the town to which the house is moved") {
    FirstTown realm(0);
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    // Two halls make two towns, in this order in the list: from at (140, 140) and to at (121,
    // 121).
    for (Location at : {Location{140, 140}, {121, 121}})
        ChipPlaceSystem::PlaceChip(world,
                                   {.xi = at.x, .yi = at.y, .chip = &realm.Chip("タウンホール")});
    auto room = [&](const Entity* town) {
        // Only the first cell of the plot is compared with the town. CheckPlace then decides
        // whether all 16 cells are free.
        for (Location at : towns.EnumerateLocationsOfTownTerritory())
            if (towns.SearchTown(at.x, at.y) == town &&
                world.system<LandPlaceSystem>().CheckPlace(
                    CellUtil::GetRange(at.x, at.y, 4, 4, Direction::DOWN)))
                return at;
        FAIL("no room for a plot");
        throw 0;
    };
    Entity *from = towns.towns()[0], *to = towns.towns()[1];
    Entity& bob = *world.CreateHuman({.job = 1, .at = At(*from->town().townhall), .town = from});
    bob.AddResident({.town = from});
    Entity& land = BuildHouse(
        world, {.at = room(from), .plot = realm.Chip("小さい敷地").id, .house = 0, .owner = bob});
    // The new place is searched after the house stands, and it begins in the land of the other
    // town.
    Location there = room(to);
    LandPlaceSystem::MoveLand(land, there.x, there.y);
    const Entities& furniture = land.land().furnitures;
    REQUIRE(furniture.size() == 1);
    const FacilityComponent& bed = furniture[0]->facility();
    // The bed changes its town but not its user, so Bob still sleeps in it although he came from
    // the first town.
    CHECK(bed.belongTown == to);
    CHECK(bed.IsAssigned(&bob));
}

TEST_CASE("after the death of a lodger the bed is free, and the house stays") {
    Settlement s;
    Entity &owner = s.Settle(), &lodger = s.Settle();
    Location corner = s.FindRoom(), nook{corner.x + 2, corner.y + 1};
    Entity& land = BuildHouse(s.world, {.at = corner, .plot = 115, .house = 0, .owner = owner});
    ChipPlaceSystem::PlaceChip(s.world,
                               {.xi = nook.x, .yi = nook.y, .chip = &s.Chip("下宿のベッド")});
    // The same component is checked again after the death, so the bed has to stay the same object.
    FacilityComponent& bed = MapSystem::GetMapChip(s.world, nook.x, nook.y, true)->facility();
    bed.AssignStaff(&lodger);
    LandPlaceSystem::AddLodger(&land, &lodger);
    Entity& third = s.Settle();
    LandPlaceSystem::AddLodger(&land, &third);
    // AddLodger does not report the refusal here. It shows in the resident, who still has no
    // house.
    CHECK_FALSE(third.resident().isLivingHouse());  // there is only room for one

    // Nobody could use another bed, but the player may place it, and is told so.
    const Location free{nook.x, nook.y + 1};
    const MapChipData& another = s.Chip("下宿のベッド");
    // Being allowed and being useful are separate answers: CheckPlace accepts the bed, while
    // ExplainHouse returns a text for the player.
    CHECK(ChipPlaceSystem::CheckPlace(s.world, free.x, free.y, 0, &another));
    CHECK_FALSE(ChipPlaceSystem::ExplainHouse(s.world, free, another).empty());
    s.world.Send(EventType::HumanDied, &lodger);
    CHECK(bed.NotAnyStaff());
    CHECK_FALSE(lodger.resident().isLivingHouse());
    // The death of a lodger must not set off what the death of an owner does, which removes the
    // house.
    CHECK(LandSystem::IsHouseowner(&owner));
}

TEST_CASE("a new plot uses one of the stock, and the last one can be placed, too") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &ChipCalled("Town hall")});
    auto& mode = world.system<LandPlaceSystem>();
    MapChipData& chip = *LandPlaceSystem::GetPlotChip(LandComponent::SIZE_S);
    // Only this one bit is cleared. With an infinite stock the number would not show whether a
    // plot was used.
    chip.facilityData().flag &= ~FacilityData::FLAG_INFINITE_STOCK;
    chip.AddStock(2);
    const Cost price = ChipPlaceSystem::GetCosts(1, chip)[0];
    // The stock goes from 2 to 1 and then to 0, while the number of lands goes from 1 to 2, which
    // is 2 - left.
    for (int left : {1, 0}) {
        // The range has its own variable, because find_if returns an iterator into it that is used
        // below.
        auto corners = CellUtil::GetRange(0, 0, 156, 156, Direction::DOWN);
        auto corner = std::ranges::find_if(corners, [&](Location at) {
            return mode.CheckPlace(CellUtil::GetRange(at.x, at.y, 4, 4, Direction::DOWN));
        });
        REQUIRE(corner != corners.end());
        // The cursor marks the middle of the plot, two cells from the corner that was found.
        MoveCursor(world, {corner->x + 2, corner->y + 2});
        mode.SetMapChipData(chip);
        mode.SetLandSize(chip.sizeWidth, chip.sizeHeight);
        mode.SetEnabled(true);
        // Read anew in each round, so each plot has to cost its price exactly once, the last one
        // included.
        int held = AppData::GetHeld(price);
        Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
        mode.Update(0);
        stage.Wait();
        mode.SetEnabled(false);
        CHECK(chip.facilityData().stock() == left);
        CHECK(world.system<LandSystem>().landsCount() == 2 - left);
        CHECK(AppData::GetHeld(price) == held - price.Value);
    }
}
