// Manual work in a small town. No material may get lost, whatever happens.
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/recover.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/survey_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/farming_system.h"
#include "game/economy/holdings.h"
#include "game/economy/item_use.h"
#include "game/economy/material_system.h"
#include "game/economy/survey_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/town.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/town/town_rank.h"

#include <doctest/doctest.h>

using namespace game;

namespace {

// Tests name a cell by column and row, counted from Town::kCorner: the H is at {4, 3}. On the map
// of the world that is kCorner.x + 4 and kCorner.y + 3.
constexpr char kOnlyHall[] =
    "............\n"
    "............\n"
    "............\n"
    "....H.......\n"
    "............\n"
    "............";

constexpr int kIron = Param::Iron, kFood = Param::Food;  // their materials have the same ids

// Where the pieces of one material are. Work moves them from one count to another, so all()
// changes only when some are produced or used up, and a test can compare it before and after.
struct Goods {
    int stored = 0, held = 0, lying = 0;  // in stores, in hands or on the ground
    int all() const { return stored + held + lying; }
};
// The held count is the parameter of the town itself, which the hall keeps. The lying count takes
// each pile of the material without asking whether somebody carries it, so a piece on its way is
// not missing from the sum.
Goods CountGoods(Town& town, int kind) {
    Goods goods{.held = town.town().parameter()[kind].value()};
    for (const Entity* store : town.world.system<WarehouseSystem>().GetAllWarehouses())
        if (store->mapChip().GetData().category == MapChipData::CATEGORY_WAREHOUSE &&
            store->hasParameter() && store->parameter().Get(kind))
            goods.stored += store->parameter()[kind].value();
    for (Entity& e : town.world.GetSubSet(ComponentType::Material))
        if (MaterialSystem::GetParamId(e) == kind) goods.lying += e.stock().num;
    return goods;
}

}  // namespace

TEST_CASE("a piece of iron is brought to a store, or waits for one") {
    // The town hall with its yard covers four by four cells.
    constexpr const char* kStore =
        "............\n"
        "............\n"
        "............\n"
        "....H......I\n"
        "............\n"
        "............";
    // The store is there and has room, but the fence around it leaves no way in.
    constexpr const char* kClosed =
        "............\n"
        "............\n"
        "..........###\n"
        "....H.....#I#\n"
        "..........###\n"
        "............";
    // One row of the table. The expected stored and held are gains over the count before the work,
    // while lying is the plain number left on the ground.
    struct Case {
        std::string what;
        const char* plan;
        int lumps, gatherers, room;  // space in the store
        int stored, held, lying;
        int hallLooks = Direction::UP;
    };
    const Case cases[] = {
        {"the gatherer brings it to the store", kStore, 1, 1, 15, 1, 0, 0},
        {"two want it, one gets it", kStore, 1, 2, 15, 1, 0, 0},
        {"a heap is carried piece by piece", kStore, 14, 2, 15, 14, 0, 0},
        {"what the store cannot take, the hall keeps", kStore, 3, 1, 2, 2, 1, 0},
        {"without a store the hall keeps it", kOnlyHall, 2, 1, 0, 0, 2, 0},
        {"… also a hall that was turned once", kOnlyHall, 2, 1, 0, 0, 2, 0, Direction::RIGHT},
        {"… or twice", kOnlyHall, 2, 1, 0, 0, 2, 0, Direction::DOWN},
        {"… or three times", kOnlyHall, 2, 1, 0, 0, 2, 0, Direction::LEFT},
        {"nobody gets into the store, and nothing is lost", kClosed, 2, 1, 15, 0, 0, 2},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        Town town(c.plan);
        // Plans without a store have no iron parameter at this cell, so the pointer is null and
        // nothing is filled. Otherwise the empty store is filled up to the wanted room: with a
        // maximum of 50 and a room of 2 it would get 48.
        if (Parameter* stock = Param::Get(&town.BuildingAt({11, 3}), kIron); stock && c.room)
            stock->Add(stock->maxValue() - c.room);
        town.town().town().townhall->direction().dir = c.hallLooks;
        // Counted after the store was filled and before the lumps are laid, so that the filling
        // does not look like the work of the gatherers.
        Goods before = CountGoods(town, kIron);
        for (int i = 0; i < c.gatherers; i++) town.Settle({i, 1});
        town.Lay({1, 0}, kIron, c.lumps);
        town.Run(1500);
        Goods after = CountGoods(town, kIron);
        CHECK(after.stored - before.stored == c.stored);
        CHECK(after.held - before.held == c.held);
        CHECK(after.lying == c.lying);
    }
}

TEST_CASE("a store is removed before the iron arrives") {
    Town town(
        "............\n"
        "............\n"
        "............\n"
        "....H......I\n"
        "............\n"
        "............\n"
        "I...........");
    town.Settle({4, 0});
    Entity& lump = town.Lay({5, 0}, kIron, 1);
    // A lump becomes invisible when somebody lifts it, and from then on its carrier is known.
    for (int i = 0; i < 400 && !lump.hasInvisible(); i++) town.Run(1);
    REQUIRE(lump.hasInvisible());
    town.Run(20);
    const Entity& ann = *lump.gatherable().carrier;
    const Command& step = ann.ai().scripts.front();  // she is on her way to one of them
    REQUIRE(step.code() == SCR_MOVE);
    // The command before the lift is the last leg of her way, and its w[1] and w[2] are a position
    // in the world. Divided by the size of a cell they tell which of the two stores she has
    // chosen. The walk at the front, required above, makes sure that a command stands before the
    // lift.
    const Command& last = *(std::ranges::find(ann.ai().scripts, SCR_LIFT, &Command::code) - 1);
    Location goal{last.w[1] / town.world.map().stepX, last.w[2] / town.world.map().stepZ};
    // Her own goal is removed, not just one of the stores, so the iron can arrive only if she or
    // somebody else turns to the other one.
    REQUIRE(DestructSystem::DestructChip(town.world, {.xi = goal.x, .yi = goal.y}));
    town.Run(900);
    CHECK(CountGoods(town, kIron).stored == 1);
}

TEST_CASE("somebody who loses his load has empty hands, and others can take the load") {
    Town town(
        "............\n"
        "....H......I\n"
        "............");
    town.Settle({4, 0});
    Entity& lump = town.Lay({5, 0}, kIron, 1);
    for (int i = 0; i < 400 && !lump.hasInvisible(); i++) town.Run(1);
    REQUIRE(lump.position().parent);
    Entity& ann = *lump.position().parent;
    // Moves the load away from her while she is still its parent, so that the two no longer belong
    // together when the command comes.
    lump.ChangeCell(0, 2);
    Command lift{SCR_LIFT, 0};
    // The command is called directly and has to fail. It must clear both sides, though: the load
    // loses parent, invisibility and reservation, and she loses her subject4. A load that kept one
    // of them would be lost for others.
    CHECK_FALSE(Ai::ScrLift(ann, lift));
    CHECK_FALSE(lump.position().parent);
    CHECK_FALSE(lump.hasInvisible());
    CHECK(lump.gatherable().isFree());
    CHECK_FALSE(ann.ai().subject4);
}

TEST_CASE("somebody who takes a part of a pile leaves the rest for others") {
    Town town("....");
    Entity &ann = town.Settle({0, 0}), &heap = town.Lay({0, 0}, kIron, 5);
    // She holds the reservation for the whole heap here, so the check at the end shows that taking
    // a part gives it back.
    heap.gatherable().Reserve(&ann);
    ann.ai().subject4 = &heap;
    // The part she takes becomes a pile of its own, to which subject4 points from now on: of 5
    // pieces 2 go with her and 3 stay in the heap.
    AISystem::PickUp(ann, 2);
    CHECK(ann.ai().subject4->stock().num == 2);
    CHECK(heap.stock().num == 3);
    CHECK(heap.gatherable().isFree());
}

TEST_CASE("a thing that a neighbour has picked up stays in his hands") {
    Town town(
        "............\n"
        "....H......I\n"
        "............");
    Entity &ann = town.Settle({4, 0}), &bob = town.Settle({5, 0}),
           &lump = town.Lay({5, 0}, kIron, 1);
    // Both still point to the same lump when bob takes it, so her pointer is out of date.
    ann.ai().subject4 = bob.ai().subject4 = &lump;  // she has just put it down
    AISystem::PickUp(bob, 1);
    for (int state : {HumanComponent::STATE_GATHER, HumanComponent::STATE_RAIDING}) {
        // Set directly, so that no work for entering the state is done and the test is about
        // leaving it alone.
        ann.ai().state = state;
        ann.ai().subject4 = &lump;
        // Leaving the state clears her pointer, but it may drop the lump only if she is the one
        // who carries it. Otherwise bob would lose it from his hands.
        AISystem::ChangeState(ann, HumanComponent::STATE_THINKING, 0);
        CHECK(lump.position().parent == &bob);
        CHECK(lump.hasInvisible());
        CHECK_FALSE(ann.ai().subject4);
    }
}

TEST_CASE("somebody who clears waste land and loses his load goes on with the work") {
    Town town("....\n....");
    Entity& ann = town.Settle({1, 1});
    constexpr int kLifts = 5;
    ann.ai().state = HumanComponent::STATE_WASTELAND_RESTORING;
    // She is put into the phase for lifting without a command in her queue, and nothing here gives
    // her a load. Waiting for one would keep her in this state, so the check below asks that she
    // has left it after five steps.
    ann.ai().phase = kLifts;
    ann.ai().RemoveAllCommands();
    town.Run(5);
    CHECK(ann.ai().state != HumanComponent::STATE_WASTELAND_RESTORING);
}

TEST_CASE("worse waste land needs more blows before it is green") {
    Town town("....\n....");
    const MapChipData& waste = ChipCalled("荒地");
    Location at{Town::kCorner.x + 1, Town::kCorner.y + 1};
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = at.x,
                                                    .yi = at.y,
                                                    .chip = &waste,
                                                    .range = {at},
                                                    .constructEnd = true,
                                                    .force = true}));
    Entity &chip = town.BuildingAt({1, 1}), &ann = town.Settle({1, 1});
    // Finds the row for one stage of this kind of waste land. The pointer is used without a check,
    // so a frame that the table does not have must not be asked for.
    auto stage = [&](int frame) {
        return Data::terrainData.First([&](const TerrainData& t) {
            return t.type == waste.terrainData().type && t.frame == frame;
        });
    };
    constexpr int kWorst = 3, kStrikes = 6;
    // Picture and parameters are both set to the worst stage, because the blows are counted
    // against the parameters.
    chip.image().texIds = {stage(kWorst)->img};
    Ai::UpdateWastelandParam(chip, *stage(kWorst));
    Param::SetValue(&ann, Param::Dexterity, 10, true);  // 8 to 12 with each blow
    // The numbers are what each stage needs, from the worst to the mildest. The same cell goes
    // through all four rounds, so their order matters.
    for (int needed : {50, 40, 30, 25}) {
        CAPTURE(needed);
        // Up to the start of the fourth round the cell must still be waste land; it is something
        // else only after the last one.
        REQUIRE(chip.mapChip().dataId == waste.id);
        ann.ai().state = HumanComponent::STATE_WASTELAND_RESTORING;
        ann.ai().phase = kStrikes;
        int blows = 0;
        // The update has already moved work1 on when the blow is counted, so Hits is asked about
        // the value before. The loop ends when the update leaves the phase for striking.
        for (ann.ai().work1 = 0; ann.ai().phase == kStrikes; blows += Ai::Hits(ann.ai().work1 - 1))
            Ai::UpdateWastelandRestoring(ann);
        // The bounds come from the strongest and the weakest blow. A stage of 50 takes at least 5
        // blows, as 4 * 12 is 48, and at most 7, as 6 * 8 is 48. A stage of 25 takes 3 or 4.
        CHECK(blows * 12 >= needed);
        CHECK((blows - 1) * 8 < needed);
    }
    CHECK(chip.mapChip().dataId != waste.id);
}

TEST_CASE("a field is sown, ripens, is harvested and wears out") {
    Town town(
        "............\n"
        "FF..........\n"
        "FF..........\n"
        "....H.......\n"
        "............\n"
        "............");
    Entity& field = town.BuildingAt({0, 1});
    CHECK_FALSE(field.hasGatherable());
    town.Run(900);
    REQUIRE(field.hasGatherable());
    // The frame of the ripe field is kept to recognise a worn-out one later, which shows a higher
    // frame.
    int ripe = field.seb().frame, before = CountGoods(town, kFood).all();
    // Writes to the shared table through a reference, so it must happen before the harvest.
    for (TerrainData& stage : Data::terrainData)  // otherwise it may also give straw
        if (size_t(kFood) < stage.materialPoints.size()) stage.materialPoints[Param::Grass] = 0;

    Entity& ann = town.Settle({8, 0});
    FarmingSystem::AttachWorker(field, ann);
    CHECK(ann.ai().state == HumanComponent::STATE_FARMING);
    town.Run(30);  // the way is long, and the field must still be reserved for her
    // A second worker is sent while the first is still on her way. The reservation must not pass
    // to him.
    FarmingSystem::AttachWorker(field, town.Settle({9, 0}));
    CHECK(field.gatherable().carrier == &ann);
    FarmingSystem::DetachWorker(field, ann);  // others can take it
    CHECK(field.gatherable().isFree());
    FarmingSystem::AttachWorker(field, ann);
    for (int i = 0; i < 1500 && field.hasGatherable(); i++) town.Run(1);
    // Frame 0 means that the field starts again from the beginning after a normal harvest.
    CHECK(field.seb().frame == 0);
    CHECK(CountGoods(town, kFood).all() > before);

    // The last harvest before the field is used up.
    Parameter& uses = *Param::Get(&field, Param::UseCount);
    // Leaves exactly one use: with a maximum of 10 and 3 already used it adds 6, which makes 9.
    uses.Add(uses.maxValue() - uses.value() - 1);
    town.Run(1000);
    REQUIRE(field.hasGatherable());
    ann.ai().RemoveAllCommands();
    FarmingSystem::AttachWorker(field, ann);
    for (int i = 0; i < 1500 && field.hasGatherable(); i++) town.Run(1);
    // The last harvest locks the field instead of sowing it again. Its frame goes beyond the ripe
    // one, and in 1000 more steps, longer than the first crop took, nothing grows.
    CHECK(field.facility().isUseCountLocked());
    CHECK(field.seb().frame > ripe);
    town.Run(1000);
    CHECK_FALSE(field.hasGatherable());
}

TEST_CASE("clearing ground in a town does not damage the things beside it") {
    constexpr int kTallGrass = 20, kSoil = 55;
    Town town(
        "......\n"
        "......\n"
        "......");
    // Looks the cell up at each call, so it gives the chip that is there now, also after the
    // ground has been changed. The map is indexed by row first and column second.
    auto ground = [&](int x) -> Entity& {
        return *town.world.map().mapChips[Town::kCorner.y + 1][Town::kCorner.x + x];
    };
    // In the middle row the tall grass stands between two cells of soil, and the right one gets a
    // signboard below.
    for (auto [x, chip] : {std::pair(1, kSoil), {2, kTallGrass}, {3, kSoil}})
        MapSystem::ChangeMapChip(town.world.map(), At(ground(x)).x, At(ground(x)).y, chip, true);
    Location at = At(ground(3));
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world, {.xi = at.x,
                     .yi = at.y,
                     .chip = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_SIGNBOARD),
                     .range = {at},
                     .constructEnd = true}));
    Entity* sign = MapSystem::GetMapChip(town.world, at.x, at.y, true);

    Entity& ann = town.Settle({2, 1});
    ann.ai().RemoveAllCommands();
    Plan(ann).Gather(true);
    for (int i = 0; i < 3000 && ground(2).mapChip().dataId == kTallGrass; i++) town.Run(1);
    // Clearing column 2 reaches its neighbours: the soil in column 1 changes as well. The
    // signboard in column 3 is on such a neighbour and has to survive.
    CHECK(ground(2).mapChip().dataId != kTallGrass);
    CHECK(ground(1).mapChip().dataId != kSoil);
    CHECK(IsAlive(sign));
}

TEST_CASE("somebody whose field is removed does something else") {
    Town town(
        "............\n"
        "F...........\n"
        "............\n"
        "....H.......\n"
        "............\n"
        "............");
    Entity &field = town.BuildingAt({0, 1}), &ann = town.Settle({8, 0});
    town.Run(900);
    FarmingSystem::AttachWorker(field, ann);
    town.Run(10);
    Location at = At(field);
    REQUIRE(DestructSystem::DestructChip(town.world, {.xi = at.x, .yi = at.y}));
    // Checked before another step runs, so the removal itself must release her and must not leave
    // it to her next decision.
    CHECK(ann.ai().state != HumanComponent::STATE_FARMING);
    CHECK_FALSE(ann.human().Check(HumanComponent::FLAG_FARMING));
    // No check follows, but she has to live on without the field, and a remaining use of it would
    // have time to show.
    town.Run(200);
}

TEST_CASE("miners bring out what the mine produces, until the mine rests") {
    Town town(
        "M...........\n"
        "............\n"
        "............\n"
        "....H.......\n"
        "............\n"
        "............\n"
        "I.I.I.I.I...");
    Entity &mine = town.BuildingAt({0, 0}), &ann = town.Settle({4, 1});
    // The deposit at the start and all iron in the town are the two sides of the balance that is
    // checked after each step.
    int most = Param::GetValue(&mine, Param::Deposit), before = CountGoods(town, kIron).all();
    REQUIRE(most > 0);
    TownSystem::AttachStaff(mine, &ann, 0);
    bool hidden = false;
    for (int i = 0; i < 12000 && !mine.facility().isRecovering(); i++) {
        town.Run(1);
        hidden |= ann.hasInvisible();
        int dug = most - Param::GetValue(&mine, Param::Deposit);
        // What the deposit has lost must be found as iron somewhere, in each step and not just at
        // the end. If it falls from 20 to 17, the town has to own 3 pieces more.
        if (CountGoods(town, kIron).all() != before + dug) {
            FAIL_CHECK("iron came or went");
            // FAIL_CHECK lets the test go on, so without the break a single loss would be reported
            // again in each of the following steps.
            break;
        }
    }
    // A miner at work inside the mine is invisible. Without this check the balance would also hold
    // if nobody had ever gone in.
    CHECK(hidden);
    REQUIRE(mine.facility().isRecovering());
    // Time to come out: while the mine rests, nobody may stay hidden in it or in the state for
    // mining.
    town.Run(600);
    CHECK_FALSE(ann.hasInvisible());
    CHECK(ann.ai().state != HumanComponent::STATE_MINING);

    // After the rest she goes back in. The rank of the town has risen, so the mine produces more.
    FacilityData& kind = mine.facility().GetData();
    // The same minimum and maximum leave nothing to chance, so the new deposit must be exactly
    // twice the old one.
    kind.minProductCapacity = kind.maxProductCapacity = 2 * most;
    // One millisecond lies in the past already, so the rest is over in the next steps.
    mine.facility().recoveryFinishTimeMillis = 1;
    town.Run(2);
    CHECK(Param::GetValue(&mine, Param::Deposit) == 2 * most);
    CHECK(ann.ai().priorityState == HumanComponent::STATE_MINING);
}

TEST_CASE("a miner without a home looks for a place to sleep") {
    Town town(
        "M...........\n"
        "............\n"
        "............\n"
        "....H.......");
    Entity &mine = town.BuildingAt({0, 0}), &ann = town.Settle({4, 0});
    TownSystem::AttachStaff(mine, &ann, 0);
    // Waits until she is inside the mine, so that the evening finds her at work and not on the
    // way.
    for (int i = 0; i < 600 && !ann.hasInvisible(); i++) town.Run(1);
    REQUIRE(ann.hasInvisible());
    AppData::Saved(AppData::SAVEI_TIME) = 21 * 3600;
    for (int i = 0; i < 1200 && ann.ai().state != HumanComponent::STATE_SLEEP; i++) town.Run(1);
    CHECK(ann.ai().state == HumanComponent::STATE_SLEEP);
    // She sleeps, but mining stays the state with priority, so the night does not cost her the
    // post.
    CHECK(ann.ai().priorityState == HumanComponent::STATE_MINING);
}

TEST_CASE("a miner keeps the post even if the bench where he rested is removed") {
    Town town(
        "M...........\n"
        "............\n"
        "............\n"
        "....H......I\n"
        "............\n"
        "............");
    Entity &mine = town.BuildingAt({0, 0}), &ann = town.Settle({4, 1});
    Entity& bench = town.BuildingAt({11, 3});
    TownSystem::AttachStaff(mine, &ann, 0);
    // Only the list of the bench is filled, while her own staffId still names the mine. So the two
    // sides disagree on purpose.
    bench.facility().staffs = {&ann};
    // The bench has to empty its list, but it may take the post from those alone whose staffId
    // names this building.
    TownSystem::DetachAllStaffs(bench);
    CHECK_FALSE(bench.facility().AnyStaff());
    CHECK(ann.human().staffId == mine.id());
    CHECK(ann.ai().priorityState == HumanComponent::STATE_MINING);
}

TEST_CASE("somebody with a new post leaves the old one") {
    Town town(
        "M...C.......\n"
        "............\n"
        "............\n"
        "....H.......\n"
        "............\n"
        "............");
    Entity &mine = town.BuildingAt({0, 0}), &cart = town.BuildingAt({4, 0});
    Entity& ann = town.Settle({4, 2});
    TownSystem::AttachStaff(cart, &ann, 0);
    // The second call must do the leaving as well: the cart forgets her at once, before the town
    // runs, so that nobody has two posts.
    TownSystem::AttachStaff(mine, &ann, 0);
    CHECK_FALSE(cart.facility().AnyStaff());
    town.Run(400);
    CHECK(ann.human().staffId == mine.id());
    // The place 0 given to AttachStaff is the index at which the mine lists her, still after 400
    // steps.
    CHECK(mine.facility().IndexOf(&ann) == 0);
    CHECK(ann.ai().priorityState == HumanComponent::STATE_MINING);
}

TEST_CASE("a miner who is needed elsewhere is not called back to the mine") {
    using Human = HumanComponent;
    constexpr int kAway = 3;  // a party that has left is not visible
    // One reason to be away: begin puts her into the situation, and state is what she must still
    // be doing after 30 steps.
    struct Case {
        std::string what;
        void (*begin)(Town&, Entity& ann);
        int state;
    };
    const Case cases[] = {
        {"exploring",
         [](Town&, Entity& ann) {
             DispatchAreaSelectSystem::SendOut(ann, {Town::kCorner.x + 11, Town::kCorner.y});
             AISystem::ChangeState(ann, Human::STATE_EXPLORE, 0);
         },
         Human::STATE_EXPLORE},
        {"surveying",
         [](Town& town, Entity& ann) {
             town.world.system<SurveySystem>().StartSurvey({&Data::surveyData.Get(1)}, ann,
                                                           {Town::kCorner.x + 11, Town::kCorner.y});
             AISystem::ChangeState(ann, Human::STATE_SURVEYING, 0);
         },
         Human::STATE_SURVEYING},
        {"with a party",
         [](Town&, Entity& ann) {
             ann.human().FlagOn(Human::FLAG_CONQUEST);
             // Set directly together with the phase, so she counts as being on the way without a
             // real party.
             ann.ai().state = ann.ai().priorityState = Human::STATE_CONQUERING;
             ann.ai().phase = kAway;
         },
         Human::STATE_CONQUERING},
        {"running to somebody who was beaten",
         [](Town& town, Entity& ann) {
             Entity& bob = town.Settle({11, 5});
             Param::SetValue(&bob, Param::HP, 0);
             AISystem::ChangeState(bob, Human::STATE_DOWN, 0);
             town.Run(2);
             // Puts her into a state from which the search for wounded people can start; the
             // search has to find bob, who has been down for two steps by then.
             AISystem::ChangeState(ann, Human::STATE_WANDER, 0);
             REQUIRE(AISystem::SearchAndRescue(ann));
         },
         Human::STATE_RESCUE},
        {"beaten herself",
         [](Town&, Entity& ann) {
             Param::SetValue(&ann, Param::HP, 0);
             AISystem::ChangeState(ann, Human::STATE_DOWN, 0);
             // Takes the priority for mining away by hand, so if it is there again at the end, the
             // mine has called her.
             ann.ai().priorityState = 0;
         },
         Human::STATE_DOWN},
    };
    for (const Case& c : cases)
        for (bool refills : {false, true}) {
            CAPTURE(c.what);
            CAPTURE(refills);
            Town town(
                "M...........\n"
                "............\n"
                "............\n"
                "....H.......\n"
                "............\n"
                "............");
            Entity &mine = town.BuildingAt({0, 0}), &ann = town.Settle({4, 1});
            TownSystem::AttachStaff(mine, &ann, 0);
            town.Run(10);
            // Drops the way to the mine that she began in the ten steps before, so that it does
            // not mix with the new task.
            ann.ai().RemoveAllCommands();
            c.begin(town, ann);
            // A mine whose rest ends calls its staff back. Here the end of the rest is due at
            // once, so the call falls into the 30 steps; the other round goes without it.
            if (refills) {
                mine.facility().FlagOn(FacilityComponent::FLAG_RECOVERING);
                mine.facility().recoveryFinishTimeMillis = 1;
            }
            town.Run(30);
            CHECK(ann.ai().state == c.state);
            // She keeps her place in the mine but must not be waiting for it, as the call would
            // otherwise tear her out of the other task.
            CHECK_FALSE(ann.ai().Awaits(Human::STATE_MINING));
            CHECK(mine.facility().IsAssigned(&ann));
        }
}

TEST_CASE("soup gets somebody up who lies on the ground") {
    Town town("......\n......");
    Entity& ann = town.Settle({1, 1});
    Param::SetValue(&ann, Param::HP, 0);
    // The event puts her down as a lost fight would; a health of zero alone is set without telling
    // anybody.
    town.world.Send(EventType::HumanDown, &ann, nullptr);
    town.Run(20);
    REQUIRE(ann.ai().state == HumanComponent::STATE_DOWN);
    // The recovery only changes the parameter. Getting up is left to her own update, for which she
    // has two steps.
    CHECK(AppData::RecoveryResidentParameter(&ann, Param::HP, 80));
    town.Run(2);
    CHECK(ann.ai().state != HumanComponent::STATE_DOWN);
}

TEST_CASE("somebody who falls in the stable lies beside it") {
    Town town(kOnlyHall);
    const Location at{Town::kCorner.x + 1, Town::kCorner.y + 2};
    // The stable covers two by two cells, and she is settled on its first cell, so she is inside
    // it when she falls.
    const std::vector<Location> range = CellUtil::GetRange(at.x, at.y, 2, 2, Direction::DOWN);
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = at.x,
                                                    .yi = at.y,
                                                    .chip = &ChipCalled("うまや"),
                                                    .range = range,
                                                    .constructEnd = true}));
    Entity& ann = town.Settle({1, 2});
    Param::SetValue(&ann, Param::HP, 0);
    town.world.Send(EventType::HumanDown, &ann, nullptr);
    town.Run(2);
    REQUIRE(Ai::LiesWounded(ann));
    // None of the four cells will do, not just the one where she stood.
    CHECK_FALSE(std::ranges::count(range, At(ann)));
}

TEST_CASE("somebody who falls drops the load in any state") {
    using Human = HumanComponent;
    for (int state : {Human::STATE_WANDER, Human::STATE_GATHER, Human::STATE_EXPLORE,
                      Human::STATE_SCOUTING, Human::STATE_RESEARCHING}) {
        CAPTURE(state);
        Town town("......\n......");
        Entity &ann = town.Settle({1, 1}), &load = town.Lay({1, 1}, kIron, 4);
        // The state is set directly and without its usual commands, because dropping the load must
        // not depend on what the state has prepared.
        ann.ai().state = state;
        ann.ai().subject4 = &load;
        // She takes the whole pile, so the load stays the same entity and can be checked below.
        AISystem::PickUp(ann, 4);
        Param::SetValue(&ann, Param::HP, 0);
        town.world.Send(EventType::HumanDown, &ann, nullptr);
        town.Run(2);
        REQUIRE(ann.ai().state == Human::STATE_DOWN);
        CHECK_FALSE(load.position().parent);
        CHECK_FALSE(load.hasInvisible());
        // Visible again is not enough: with a reservation left over, nobody else would fetch the
        // load.
        CHECK(load.gatherable().isFree());
        CHECK(load.stock().num == 4);
    }
}

TEST_CASE("a builder repairs damaged buildings") {
    Town town(
        "............\n"
        "I...........\n"
        "............\n"
        "....H.......\n"
        "............\n"
        "............");
    Entity& store = town.BuildingAt({0, 1});
    // Builders are found by their group, so the test does not depend on the id of a job.
    const JobData* builder = Data::jobData.First([](const JobData& job) { return job.group == 3; });
    REQUIRE(builder);
    town.Settle({8, 0}, builder->id);
    Param::SubValue(&store, Param::HP, 30);
    town.Run(1500);
    CHECK(Param::GetRate(&store, Param::HP) == 100);
}

TEST_CASE("a builder repairs a fence from beside it") {
    FirstTown realm;
    Location hall = At(*realm.town().town().townhall);
    const JobData* job = Data::jobData.First([](const JobData& data) { return data.group == 3; });
    Entity& builder = *realm.world.CreateHuman(
        {.job = job->id, .at = Location{hall.x, hall.y + 3}, .town = &realm.town()});
    builder.AddResident({.town = &realm.town()});
    Entity& fence = realm.Build("丸太の防壁");
    Param::SubValue(&fence, Param::HP, 50);
    // She is given this very fence as her task, so the test does not wait until she finds it by
    // herself.
    Remember(builder, BKL::REPAIRING_FACILITY_ENTITY_ID, fence);
    AISystem::ChangeState(builder, HumanComponent::STATE_REPAIRING, 0);
    for (int i = 0; i < 2000 && builder.ai().phase != 2; i++) realm.Run(1);
    REQUIRE(builder.ai().phase == 2);
    // Exactly 1: at 0 she would be standing on the fence itself.
    CHECK(Distance(builder, fence) == 1);
}

TEST_CASE("somebody who starts to recover again has only one gauge") {
    Town town("....\n....");
    Entity& e = town.Settle({1, 1});
    // The second call comes while the first gauge is still there, and must not add another to it.
    for (int i = 0; i < 2; i++) Ai::ShowRecovery(e, Param::HP);
    CHECK(town.world.GetSubSet(ComponentType::Gauge).count() == 1);
}

TEST_CASE("a builder goes on after the damaged building has gone") {
    Town town(
        "......\n"
        "I.....\n"
        "......\n"
        "...H..\n"
        "......\n"
        "......");
    Entity& store = town.BuildingAt({0, 1});
    Param::SubValue(&store, Param::HP, 50);
    Entity& builder = town.Settle({0, 3});
    Remember(builder, BKL::REPAIRING_FACILITY_ENTITY_ID, store);
    AISystem::ChangeState(builder, HumanComponent::STATE_REPAIRING, 0);
    // Stops at the phase in which she has reached the store, so that it vanishes during the work.
    for (int i = 0; i < 400 && builder.ai().phase != 2; i++) town.Run(1);
    REQUIRE(builder.ai().phase == 2);
    // The test case runs anew from the top for each subcase, so both ways of losing the store
    // begin with the same town and the same damage.
    SUBCASE("it burns down") { town.world.Send(EventType::ChipDown, &store, nullptr); }
    SUBCASE("the player removes it") {
        DestructSystem::DestructChip(town.world, {.xi = At(store).x, .yi = At(store).y});
    }
    town.Run(40);
    CHECK(builder.ai().state != HumanComponent::STATE_REPAIRING);
}

TEST_CASE("a heap of wood is fetched although a palisade was built on it") {
    Town town(
        "......\n"
        "W.....\n"
        "......\n"
        "...H..\n"
        "......\n"
        "......");
    AppData::Saved(AppData::SAVEI_TIME) = 9 * 3600;
    town.Settle({0, 4});
    // Five pieces of the material with id 2, which the store marked W is there to take.
    const Entity& heap = town.Lay({1, 5}, 2, 5);
    Location at{Town::kCorner.x + 1, Town::kCorner.y + 5};
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = at.x,
                                                    .yi = at.y,
                                                    .chip = &ChipCalled("丸太の防壁"),
                                                    .range = {at, {at.x + 1, at.y}},
                                                    .constructEnd = true}));
    town.Run(2000);
    // The entity disappears once the last piece has been carried away, so this asks for the whole
    // heap.
    CHECK_FALSE(IsAlive(&heap));
}

TEST_CASE("a carter brings goods that the other town does not need") {
    FirstTown realm(2);
    World& world = realm.world;
    auto& towns = world.system<TownSystem>();
    Entity *home = towns.towns()[0], *other = towns.towns()[1];
    towns.SetCurrentTown(home);
    Entity& park = realm.Build("荷車置き場");
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(30);
    Location at = At(park);
    // The park is looked up by its cell after the construction is complete, and the reference from
    // Build is not used any more.
    Entity& cart = *MapSystem::GetMapChip(world, at.x, at.y, true);
    REQUIRE(cart.mapChip().GetData().category == MapChipData::CATEGORY_CART_PARK);
    Entity& ann = *world.CreateHuman({.job = 4, .at = at, .level = 1, .isAlly = false});
    ann.AddResident({.town = home});
    Remember(ann, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID, *other);
    ann.ai().bi.Set(BKI::TRANSPORT_CARGO_PARAM_ID, kIron);
    AppData::AddPoint(kIron, 25, other);
    int theirs = AppData::GetPoint(kIron, other), ours = AppData::GetPoint(kIron, home);
    REQUIRE(theirs > 0);

    TownSystem::AttachStaff(cart, &ann, 0);
    constexpr int kAtPlace = 4;
    // She begins with the phase for loading although she is still at home. As she is not in the
    // other town, she must not get a load, and the other town must not lose anything.
    AISystem::ChangeState(ann, HumanComponent::STATE_TRANSPORT, kAtPlace);  // she found no way
    realm.Run(1);
    CHECK_FALSE(ann.ai().subject4);
    CHECK(AppData::GetPoint(kIron, other) == theirs);

    for (int i = 0; i < 6000 && AppData::GetPoint(kIron, home) == ours; i++) realm.Run(1);
    int brought = AppData::GetPoint(kIron, home) - ours;
    CHECK(brought > 0);
    // Not equal but at most, because more may be on its way. If 10 have arrived, the other town
    // has lost 10 or more.
    CHECK(AppData::GetPoint(kIron, other) <= theirs - brought);

    // Full stores at home: the other town keeps its iron.
    AppData::AddPoint(kIron, 1000, home);
    // Lets a trip that has already begun come to an end. After it the stores are filled again and
    // the stock of the other town is read anew.
    realm.Run(1500);
    AppData::AddPoint(kIron, 1000, home);
    AppData::AddPoint(kIron, 1000, other);
    theirs = AppData::GetPoint(kIron, other);
    for (int i = 0; i < 300; i++) {  // nor does she drive there
        // Looks at her place every 10 steps for 3000 steps in all, since the stock alone would not
        // show an empty trip.
        realm.Run(10);
        REQUIRE(towns.SearchTown(At(ann).x, At(ann).y) != other);
    }
    CHECK(AppData::GetPoint(kIron, other) == theirs);

    // Room for two: she brings two. What lies loose at home would be stored first.
    for (Entity* pile : world.GetSubSet(ComponentType::Material).ToList()) pile->Destroy();
    AppData::SubPoint(kIron, 2);
    realm.Run(3000);
    // Exactly 2: a full cart would have to bring the rest back, and an empty one would leave the
    // room unused.
    CHECK(AppData::GetPoint(kIron, other) == theirs - 2);

    // The town hall is full, but a store is not.
    realm.Build("鉄の倉");
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(3000);
    // Compared with the stock after the last trip, so she must have fetched more now that the
    // store offers room.
    CHECK(AppData::GetPoint(kIron, other) < theirs - 2);

    // Nor does she fetch goods, because her town has no yard for them.
    towns.SetCurrentTown(other);
    realm.Build("アイテム倉庫");
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(30);
    REQUIRE(AppData::AddItem(other, Data::itemData.Get(20), 3) == 0);
    // From here on she carries items instead of iron, limited to those with the flag for food.
    // Item 20 is checked for it below, as the test would otherwise pass without saying anything.
    ann.ai().bi.Set(BKI::TRANSPORT_CARGO_PARAM_ID, Param::Item);
    ann.ai().bi.Set(BKI::TRANSPORT_CARGO_OPTION, ItemData::FLAG_TRANSPORT_FOOD);
    REQUIRE(Data::itemData.Get(20).Check(ItemData::FLAG_TRANSPORT_FOOD));
    realm.Run(3000);
    CHECK(world.system<WarehouseSystem>().TotalStockInWarehouse(other, Param::Item) == 3);

    // Once it has one, she does.
    towns.SetCurrentTown(home);
    realm.Build("アイテム倉庫");
    world.system<ConstructionSystem>().CompleteAll();
    realm.Run(3000);
    // All three have arrived, so a trip takes what there is even if it is little.
    CHECK(AppData::GetItemStock(home, Data::itemData.Get(20)) == 3);

    // The other town has gone, and with it her post.
    other->Destroy();
    realm.Run(3000);
    // A post without a destination ends on both sides: the park no longer lists her, and no state
    // keeps priority.
    CHECK_FALSE(cart.facility().IsAssigned(&ann));
    CHECK(ann.ai().priorityState == 0);
}

TEST_CASE("a carter goes on after a fight, and stores the cargo if nobody else does") {
    FirstTown realm(2);
    auto& towns = realm.world.system<TownSystem>();
    // The towns have swapped their parts here compared with the test above: the second one is
    // home.
    Entity *other = towns.towns()[0], *home = towns.towns()[1];
    towns.SetCurrentTown(home);
    Location at = At(realm.Build("荷車置き場"));
    realm.world.system<ConstructionSystem>().CompleteAll();
    realm.Run(30);
    Entity& ann = *realm.world.CreateHuman({.job = 4, .at = at, .level = 1, .isAlly = false});
    ann.AddResident({.town = home});
    Remember(ann, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID, *other);
    ann.ai().bi.Set(BKI::TRANSPORT_CARGO_PARAM_ID, Param::Wood);
    TownSystem::AttachStaff(*MapSystem::GetMapChip(realm.world, at.x, at.y, true), &ann, 0);
    AppData::AddPoint(Param::Wood, 1000, other);

    // Monsters on the way cost time, but not the cargo.
    auto isLoaded = [&] { return IsAlive(ann.ai().subject4) && ann.ai().subject4->hasInvisible(); };
    for (int i = 0; i < 3000 && !isLoaded(); i++) realm.Run(1);
    REQUIRE(isLoaded());
    Entity& cargo = *ann.ai().subject4;
    // A few steps away from the place of loading, so that the fight begins on the way.
    realm.Run(20);
    AISystem::ChangeState(ann, HumanComponent::STATE_BATTLE, 0);
    // The cargo must not be at the park yet, or the loop below would end without proving that she
    // drove on.
    CHECK(At(cargo) != at);
    for (int i = 0; i < 1500 && At(cargo) != at; i++) realm.Run(1);
    CHECK(At(cargo) == at);

    int wood = AppData::GetPoint(Param::Wood, home);
    // The cargo lies at the park now. Whether she or a neighbour stores it does not matter, as
    // long as the wood at home grows.
    realm.Run(3000);
    CHECK(AppData::GetPoint(Param::Wood, home) > wood);

    // A driver without any energy sleeps a little before the next trip, also by day.
    constexpr int kUnloaded = 8;
    AppData::Saved(AppData::SAVEI_TIME) = 9 * 3600;
    for (int energy : {100, 0}) {
        // The phase after unloading belongs to the park, so she has to be there before she is put
        // into it.
        for (int i = 0; i < 3000 && At(ann) != at; i++) realm.Run(1);
        Halt(ann);
        Param::SetValue(&ann, Param::Energy, energy);
        AISystem::ChangeState(ann, HumanComponent::STATE_TRANSPORT, kUnloaded);
        realm.Run(2);
        // Works in both directions: without energy she must sleep, and with full energy she must
        // not.
        CHECK((ann.ai().state == HumanComponent::STATE_SLEEP) == (energy == 0));
    }

    // When the other town has grown over the park, its people would take the cargo back.
    while (towns.SearchTown(at.x, at.y) == home) RaiseRank(*other);
    // Empties the store at home, so that there is room for the wood and with it a reason for
    // another trip.
    home->parameter()[Param::Wood].Store(0);
    AppData::AddPoint(Param::Wood, 1000, other);
    for (int i = 0; i < 3000 && !isLoaded(); i++) realm.Run(1);
    REQUIRE(isLoaded());
    Entity& next = *ann.ai().subject4;
    for (int i = 0; i < 1500 && ann.ai().phase != kUnloaded; i++) realm.Run(1);
    // Even after arriving she keeps the same cargo, as it would lie on the ground of the other
    // town if she put it down.
    CHECK(ann.ai().subject4 == &next);
}

TEST_CASE("the time for a site depends on the builder's skill") {
    struct Case {
        int skill, strokes;  // the site needs 80
    };
    // The strokes are the steps seen in the working phase. Without a skill it is one more than the
    // 80 the site needs; 41 means two points for each step, again with one more; skill 52 finishes
    // the site without any.
    for (auto [skill, strokes] : {Case{-1, 81}, Case{33, 41}, Case{52, 0}}) {
        CAPTURE(skill);
        Town town(kOnlyHall);
        const MapChipData& store = ChipCalled("鉄の倉");
        REQUIRE(store.facilityData().constructionTime == 80);
        Location at{Town::kCorner.x, Town::kCorner.y + 1};
        REQUIRE(ChipPlaceSystem::PlaceChip(
            town.world,
            {.xi = at.x, .yi = at.y, .chip = &store, .range = {at}, .constructStart = true}));
        town.Settle({2, 1});
        // Makes the skill work each time, so that the number of strokes does not depend on chance.
        // The flag is set in the shared table of skills.
        if (skill != -1) Data::skillData.Get(skill).flag |= SkillData::FLAG_FORCE_INVOCATION;
        for (Entity& e : town.world.GetSubSet(ComponentType::Resident)) {
            // Filled up so that a lack of MP cannot hold the skill back.
            Param::Full(&e, Param::MP);
            if (skill != -1) REQUIRE(e.skill().SetSkillAt(0, skill, e, true, false).Can);
        }
        constexpr int kWorking = 3;
        int worked = 0;
        for (int i = 0; i < 600 && town.BuildingAt({0, 1}).hasConstruction(); i++) {
            for (const Entity& e : town.world.GetSubSet(ComponentType::Resident))
                worked +=
                    e.ai().state == HumanComponent::STATE_CONSTRUCT && e.ai().phase == kWorking;
            town.Run(1);
        }
        CHECK(worked == strokes);
        CHECK(town.BuildingAt({0, 1}).mapChip().dataId == store.id);
    }
}

// A stable, or the site for one
static Rect PlaceStable(Town& town, bool isSite) {
    // Covers the cells {1, 2} to {2, 3}. Exactly one of constructStart and constructEnd is set
    // below, so the same area is either a site or a finished stable.
    const Rect area{Town::kCorner.x + 1, Town::kCorner.y + 2, 2, 2};
    REQUIRE(
        ChipPlaceSystem::PlaceChip(town.world, {.xi = area.x,
                                                .yi = area.y,
                                                .chip = &ChipCalled("うまや"),
                                                .range = CellUtil::GetRange(area, Direction::DOWN),
                                                .constructStart = isSite,
                                                .constructEnd = !isSite}));
    return area;
}

TEST_CASE("a building never stands with its builder on the roof") {
    Town town(kOnlyHall);
    const Rect stable = PlaceStable(town, true);
    town.Settle({0, 0});
    // A site has another type than the finished building, so this turns true with the completion.
    auto stands = [&] {
        return town.BuildingAt({1, 2}).mapChip().GetData().type == MapChipData::TYPE_BUILDING;
    };
    // Stops in the very step in which the stable is complete, before a builder on it could walk
    // away unnoticed.
    for (int i = 0; i < 5000 && !stands(); i++) town.Run(1);
    REQUIRE(stands());
    for (const Entity& e : town.world.GetSubSet(ComponentType::Resident))
        CHECK_FALSE(stable.Contains(At(e).x, At(e).y));
}

TEST_CASE("beaten people can build again after a night, even without a place to recover") {
    Town town(kOnlyHall);
    const MapChipData& store = ChipCalled("鉄の倉");
    Location at{Town::kCorner.x, Town::kCorner.y + 1};
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world,
        {.xi = at.x, .yi = at.y, .chip = &store, .range = {at}, .constructStart = true}));
    town.Settle({2, 1});
    for (Entity& e : town.world.GetSubSet(ComponentType::Resident)) {
        // Everybody is beaten, so nobody is left who could build for the others.
        Param::SetValue(&e, Param::HP, 0);
        AISystem::ChangeState(e, HumanComponent::STATE_SLEEP, 0);
    }
    // Five steps of sleep stand for the night. They must raise the health enough to count as able
    // to work again.
    town.Run(5);
    for (Entity& e : town.world.GetSubSet(ComponentType::Resident))
        AISystem::ChangeState(e, HumanComponent::STATE_WANDER, 0);
    for (int i = 0; i < 600 && town.BuildingAt({0, 1}).hasConstruction(); i++) town.Run(1);
    CHECK(town.BuildingAt({0, 1}).mapChip().dataId == store.id);
}

TEST_CASE("a night gives energy, and HP or MP to people who have enough energy") {
    int low = Param::Energy, other = Param::MP;
    // The first subcase keeps low energy as it is, the second exchanges it with MP, and the third
    // takes HP. The plan has no building at all, so nothing else can help.
    SUBCASE("") {}
    SUBCASE("MP") { std::swap(low, other); }
    SUBCASE("HP in a town without a spring") { low = Param::HP; }
    Town town("...\n...");
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    Entity& ann = town.Settle({1, 1});
    Param::SetValue(&ann, low, 1);
    // The state must choose anew what to restore when it begins; taking over this value would fill
    // the wrong parameter.
    ann.ai().work1 = other;  // an old value that happens to be there
    ann.human().FlagOn(HumanComponent::FLAG_SLEEPY);
    AISystem::ChangeState(ann, HumanComponent::STATE_SLEEP, 0);
    town.Run(100);
    // It starts at 1 and has to gain at least 5 within the 100 steps.
    CHECK(Param::GetValue(&ann, low) > 5);
    CHECK_FALSE(ann.human().Check(HumanComponent::FLAG_SLEEPY));  // otherwise she would never build
}

TEST_CASE("somebody who did not get to bed because of a monster can build on the next day") {
    Town town("............\n............");
    Entity& ann = town.Settle({4, 1});
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    AISystem::Sleep(ann);
    // Already the wish to sleep makes her unavailable for building, before she has a bed.
    CHECK_FALSE(Ai::IsFree(ann, Ai::kToBuild));
    Halt(ann);  // the fight begins
    // The fight ends here without the sleep having begun, so nothing that waking up would clear
    // has been cleared.
    AISystem::ChangeState(ann, HumanComponent::STATE_WANDER, 0);
    AppData::Saved(AppData::SAVEI_TIME) = 8 * 3600;
    CHECK(Ai::IsFree(ann, Ai::kToBuild));
}

TEST_CASE("people without a house never camp on the roof of the town hall") {
    Town town(kOnlyHall);
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    // She starts on the hall itself, so the first place at hand is the forbidden one.
    Entity& ann = town.Settle({4, 3});
    AISystem::ChangeState(ann, HumanComponent::STATE_SLEEP, 0);
    // In phase 0 she is still looking for a place, so only a later phase counts as sleeping.
    auto sleeps = [&] { return ann.ai().state == HumanComponent::STATE_SLEEP && ann.ai().phase; };
    for (int i = 0; i < 3000 && !sleeps(); i++) town.Run(1);
    REQUIRE(sleeps());
    CHECK(&town.BuildingAt(Town::PlaceOf(ann)) != town.town().town().townhall);

    // She moves her tent if something is built there.
    const Location tent = At(ann);
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = tent.x,
                                                    .yi = tent.y,
                                                    .chip = &ChipCalled("井戸"),
                                                    .range = {tent},
                                                    .constructStart = true}));
    // Time to notice the site. Without it the loop below could end at once, as she would still be
    // asleep in the old place.
    town.Run(40);
    for (int i = 0; i < 3000 && !sleeps(); i++) town.Run(1);
    CHECK(sleeps());
    CHECK(At(ann) != tent);

    // If she has found no place by the morning, she begins the day.
    AppData::Saved(AppData::SAVEI_TIME) = 8 * 3600;
    Entity& bob = town.Settle({4, 3});
    AISystem::ChangeState(bob, HumanComponent::STATE_SLEEP, 0);
    town.Run(2);
    // No sleep may be waiting as her next state, or she would go to bed in the morning after all.
    CHECK(bob.ai().nextState == 0);
}

TEST_CASE(
    "explorers camp neither on the town hall nor in a stable nor on a chest they have found") {
    Town town(kOnlyHall);
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    PlaceStable(town, false);
    // Takes the first special chest from the table and relies on there being one.
    int special =
        Data::treasureData.First([](const TreasureData& chest) { return chest.isSpecial(); })->id;
    const Entity& chest =
        town.world.CreateTreasure(Location{Town::kCorner.x + 1, Town::kCorner.y}, special);
    // Each start is on one of the three forbidden places: the hall, the chest and the stable,
    // which covers {1, 2} to {2, 3}.
    for (Location at : {Location{4, 3}, {1, 0}, {2, 3}}) {
        Entity& ann = town.Settle(at);
        ann.ai().priorityState = HumanComponent::STATE_EXPLORE;
        AISystem::Sleep(ann);
        // The flag for the tent is asked instead of the state, because it is set once she has
        // really camped.
        auto sleeps = [&] { return ann.human().Check(HumanComponent::FLAG_TENT); };
        for (int i = 0; i < 3000 && !sleeps(); i++) town.Run(1);
        REQUIRE(sleeps());
        CHECK(town.BuildingAt(Town::PlaceOf(ann)).mapChip().GetData().type !=
              MapChipData::TYPE_BUILDING);
        CHECK(At(ann) != At(chest));
        // The night must not end the expedition, so exploring keeps its priority.
        CHECK(ann.ai().priorityState == HumanComponent::STATE_EXPLORE);
    }
}

TEST_CASE("people leave what their town has no room for") {
    // Both ways of starting to gather must give the same answer, so the table takes them as
    // function pointers.
    for (auto begins : {&Ai::SearchAndGather, &Ai::DecideGathering})
        for (bool full : {false, true}) {
            CAPTURE(full);
            Town town(kOnlyHall);
            town.Lay({1, 0}, kIron, 1);
            // Far more than a town can hold, but only half of the largest int, which leaves room
            // for adding what is there already.
            if (full) town.town().parameter()[kIron].Add(INT_MAX / 2);
            CHECK(begins(town.Settle({0, 0})) == !full);
        }
}

TEST_CASE("a load outside the town is left alone while a stronger monster is beside it") {
    Town town(
        "............\n"
        "............\n"
        "............\n"
        "............\n"
        "....H.......\n"
        "............");
    Entity& e = town.Settle({0, 0});
    // 30 cells to the left of her, well beyond the edge of the plan.
    Location outside{At(e).x - 30, At(e).y};
    town.world.CreateMaterial(outside, kIron, 3);
    Entity& monster =
        *town.world.CreateEnemyMonster({.id = 0, .at = outside, .maxLevel = 99}, nullptr, {});
    // The same monster changes its level, so load and distance stay equal. The strong one comes
    // first, because after a yes she may already be at work on the load.
    for (int level : {40, 1}) {
        CAPTURE(level);
        monster.monster().level = level;
        CHECK(Ai::DecideGathering(e) == (level == 1));
    }
}

TEST_CASE("people look after things only inside their own town") {
    Town town(
        "............\n"
        "............\n"
        "............\n"
        "............\n"
        "....H.......\n"
        "............");
    const TownComponent& home = town.town().town();
    Entity& e = town.Settle({0, 0});
    // One cell inside the left edge and halfway down, so that a radius around her would reach
    // beyond the town.
    e.ChangeCell(home.xi + 1, home.yi + home.height / 2);
    auto near = Ai::GetTownRectInRadius(e);
    REQUIRE(near);
    // The area is cut off exactly at the left edge of the town, and it may not reach beyond the
    // top or the bottom either.
    CHECK(near->x == home.xi);
    CHECK(near->y >= home.yi);
    CHECK(near->Bottom() <= home.yi + home.height);
    // Without a town there is no area to cut, and the result is empty instead of a rectangle
    // somewhere on the map.
    e.resident().town = nullptr;
    CHECK_FALSE(Ai::GetTownRectInRadius(e));
}
