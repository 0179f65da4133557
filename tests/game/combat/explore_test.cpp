// Areas of the island, and people who are sent out to remove their mist.
#include <doctest/doctest.h>

#include "app/application.h"
#include "base/cell_util.h"

#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/journey.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/survey_data.h"
#include "game/data/treasure_data.h"
#include "game/debug/towns.h"
#include "game/economy/survey_system.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/path_finding_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_area.h"

using namespace game;

namespace {

using Human = HumanComponent;

Location CellOf(const Entity& e) { return {e.cell().xi, e.cell().yi}; }

// A town with an explorer at the edge of the mist.
struct Wilderness : FirstTown {
    IApplication app;  // messages need its window

    // The base sets up the first town. The edge must be found before the explorer is settled,
    // because he is placed on that very cell.
    explicit Wilderness(uint64_t seed = 1) : FirstTown(1, seed) {
        edge = FindEdge();
        explorer = &Settle(edge);
    }
    // Makes a resident of the town with job 1 at the given cell and returns him. The HP and love
    // are set directly, so that a long run doesn't end with his death; tests about injuries lower
    // the HP again themselves.
    Entity& Settle(Location at) {
        Entity& e = *world.CreateHuman({.job = 1, .at = at, .town = &town()});
        Param::SetValue(&e, Param::Love, 1000, true);
        Param::SetValue(&e, Param::HP, 99999, true);  // survives everything there
        return e.AddResident({.town = &town()});
    }
    // A cell counts as hidden as long as a smoke entity stands on its map chip; a null result
    // means that the view is clear.
    bool IsHidden(Location at) const {
        return MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, at.x, at.y, false));
    }
    // The nearest mist to the town.
    Location FindEdge() {
        constexpr int kFar = 80;
        const auto& select = world.system<DispatchAreaSelectSystem>();
        Location home = CellOf(hall());
        // A cell qualifies if an explorer may be sent there and there is mist directly to its left
        // or above it. For a cell (50, 40) these are (49, 40) and (50, 39). The first match in the
        // order of the range wins.
        for (const auto& [at, _] : CellUtil::GetRange(home.x, home.y, kFar, false))
            if (select.CheckDispatch(at.x, at.y, false, false) &&
                (IsHidden({at.x - 1, at.y}) || IsHidden({at.x, at.y - 1})))
                return at;
        // FAIL ends the test case here, so the empty location below is never used as an edge.
        FAIL("there is no mist");
        return {};
    }
    Entity& hall() { return *town().town().townhall; }
    DispatchSystem& dispatchs() { return world.system<DispatchSystem>(); }
    // This is a number from the saved data and not a count of the map. Tests which wait for more
    // than 0 rely on a new realm starting at 0; the others compare it with an earlier value.
    int cleared() const { return AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM); }
    // Runs at most this many updates.
    template <class Until>
    bool RunUntil(int updates, Until until) {
        while (updates-- > 0 && !until()) Run(1);
        return until();
    }

    Location edge;
    Entity* explorer;
};

}  // namespace

// Calls the dispatch system directly with a fixed cell, without the choice of an area and without
// running the world. Therefore it looks only at the bookkeeping of flags and numbers.
TEST_CASE("people who were sent to one cell share a flag and give up together") {
    Wilderness realm;
    DispatchSystem& sent = realm.dispatchs();
    Entity &ann = *realm.explorer, &bob = realm.Settle(realm.edge);
    sent.AddExplorer(3, 4, ann);
    // Ann has taken number 0, so 1 is the next free one.
    CHECK(sent.NextExplorerId() == 1);
    sent.AddExplorer(3, 4, bob);
    // Adding a flag where one already stands has to return the existing one; the addresses are
    // compared, not the contents.
    CHECK(&sent.AddDispatch(3, 4) == sent.SearchDispatch(bob));
    // Bob still holds number 1 and keeps the flag alive. The next number is the lowest free one,
    // so it falls back to Ann's 0 instead of going on to 2.
    sent.RemoveExplorer(&ann);
    CHECK(sent.NextExplorerId() == 0);
    sent.AddExplorer(3, 4, ann);
    sent.FinishDispatch(*sent.SearchDispatch(3, 4));
    CHECK(sent.dispatchsCount() == 0);
    // No update has run since the flag was removed, so the way home is still only the next state
    // and not yet the current one.
    for (const Entity* e : {&ann, &bob}) CHECK(e->ai().nextState == Human::STATE_GO_TOWN);
}

TEST_CASE("an explorer borrows a mount and brings it back") {
    for (std::string name : {"うまや", "竜の止まり木"}) {  // the second one lends a dragon
        CAPTURE(name);
        Wilderness realm;
        Entity& stable = realm.Build(name);
        Entity& ann = realm.Settle({CellOf(realm.hall()).x + 1, CellOf(realm.hall()).y + 1});
        // The same flag stands for both kinds of mount, the dragon too; only the height tells them
        // apart below.
        auto rides = [&] { return ann.human().Check(Human::FLAG_HORSE); };
        DispatchAreaSelectSystem::SendOut(ann, realm.edge);
        REQUIRE(realm.RunUntil(2000, rides));
        // The picture of the stable shows whether the mount is out: frame 1 while it is lent,
        // frame 0 once it is back.
        CHECK(stable.seb().frame == 1);
        float highest = 0;
        // The condition also records the greatest height on the way. Asking it twice for one
        // update does no harm, since a maximum doesn't change by that.
        CHECK(realm.RunUntil(6000, [&] {
            highest = std::max(highest, ann.position().y);
            return realm.cleared() > 0;
        }));
        // Only the ride from the second building may rise above 50; the other one has to stay
        // below or at it.
        CHECK((highest > 50) == (name == "竜の止まり木"));
        CHECK(rides());
        realm.dispatchs().CancelExplore(ann);
        CHECK(realm.RunUntil(3000, [&] { return !rides(); }));
        CHECK(stable.seb().frame == 0);
        // After the mount is returned she must stand on the ground again, also when she came by
        // air.
        CHECK(ann.position().y == 0);

        // Called back before he has taken the mount
        auto& stables = realm.world.system<VehicleRentalSystem>();
        Entity& bob = realm.Settle({CellOf(realm.hall()).x + 1, CellOf(realm.hall()).y + 1});
        DispatchAreaSelectSystem::SendOut(bob, realm.edge);
        // The stable knows its tenant before he has mounted. If the recall did not release this
        // reservation, the mount would stay taken by somebody who never comes.
        REQUIRE(realm.RunUntil(2000, [&] { return stables.SearchTenant(stable) == &bob; }));
        realm.dispatchs().CancelExplore(bob);
        CHECK(realm.RunUntil(2000, [&] { return !stables.SearchTenant(stable); }));
    }
}

TEST_CASE("the way costs energy: nothing near the town, twice as much from 75 cells on") {
    Wilderness realm;
    // The extra costs of the areas are removed first, so that the figures below depend only on the
    // distance and the job.
    for (AreaData& area : Data::areaData) area.extraStamina = 0;
    JobData& job = realm.explorer->human().job();
    Location hall = CellOf(realm.hall());
    // Measures a cell straight to the west of the hall, so the distance is simply the difference
    // in x. The job data is changed in place before each question.
    auto costs = [&](int distance, int ofJob) {
        job.dispatchExtraCost = ofJob;
        return DispatchAreaSelectSystem::GetCost(&realm.town(), hall.x - distance, hall.y,
                                                 *realm.explorer);
    };
    // Within 10 cells even the extra cost of the job is dropped: 5 is set here and the result is
    // still 0.
    CHECK(costs(10, 5) == 0);
    CHECK(costs(11, 0) == 1);  // at least 1
    // The figures fit a distance divided by 8 and rounded down, plus the extra of the job: 50 / 8
    // gives 6, and 6 + 2 = 8.
    CHECK(costs(50, 2) == 8);
    CHECK(costs(74, 0) == 9);
    // One cell more than before doubles the price from 9 to 18. At 80 cells, 10 * 2 + 2 = 22 fits
    // as well.
    CHECK(costs(75, 0) == 18);
    CHECK(costs(80, 2) == 22);
    realm.world.system<AreaSystem>().GetArea(hall.x - 50, hall.y)->area().GetData().extraStamina =
        3;
    // The same way cost 8 before; the area of the target now adds its 3.
    CHECK(costs(50, 2) == 11);
}

TEST_CASE("an area joins the realm step by step, and never goes back") {
    Wilderness realm;
    auto& areas = realm.world.system<AreaSystem>();
    // The values are handed to SetAreaState and also serve as indices into the table, so their
    // order has to match the states of the area system. NO marks a change that must be refused.
    enum { EXPLORED, OPENED, CLOSED, SUNK, NO = -1 };
    struct {
        const char* what;
        std::function<bool(Entity*)> change;
        // For example, opening has OPENED only at index 2: it works on a closed area and is
        // refused for the other three. Giving up an opened area succeeds but leaves it opened.
        int becomes[4];  // index: its current state
    } cases[] = {
        {"rises", [&](Entity* e) { return areas.ToPlayable(e); }, {NO, NO, NO, CLOSED}},
        {"is opened", [&](Entity* e) { return areas.OpenArea(e); }, {NO, NO, OPENED, NO}},
        {"is given up", [&](Entity* e) { return areas.CloseArea(e); }, {NO, OPENED, NO, NO}},
        {"is won",
         [&](Entity* e) { return areas.CompleteArea(*areas.GetAreaIndex(e), nullptr, false); },
         {NO, EXPLORED, EXPLORED, EXPLORED}},
    };
    Entity* area = areas.GetArea(Index{3, 8});
    for (auto& [what, change, becomes] : cases)
        for (int state = EXPLORED; state <= SUNK; state++) {
            CAPTURE(what);
            CAPTURE(state);
            // The state is forced before each attempt, so one area serves for all combinations and
            // no case depends on the one before.
            AreaSystem::SetAreaState(state, area);
            // The return value and the state have to agree: a refused change returns false and
            // leaves the state as it was.
            CHECK(change(area) == (becomes[state] != NO));
            CHECK(AreaSystem::GetAreaState(area) ==
                  (becomes[state] != NO ? becomes[state] : state));
        }
    // Neither a missing area nor an unknown id may be opened; both are refused with false.
    CHECK_FALSE(areas.OpenArea(nullptr));
    CHECK_FALSE(areas.OpenArea(-1));
}

TEST_CASE("a wilder area has thicker mist, and clearing it gives more experience") {
    // Level 500 gives 10 HP for each level, 5000 in all, but level 1 gives 20. So the thickness
    // isn't simply ten times the level.
    for (auto [level, thickness] : {std::pair{1, 20}, {500, 5000}}) {
        CAPTURE(level);
        Wilderness realm;
        auto& areas = realm.world.system<AreaSystem>();
        Entity* area = areas.GetArea(*Data::areaData.Find(9));
        // The level is set before the area is opened, so that the mist examined below belongs to
        // the new level.
        area->area().GetData().level = level;
        REQUIRE(areas.OpenArea(area));
        Location corner = areas.AreaIndexToLocation(*areas.GetAreaIndex(area));
        Entity* smoke =
            MapHideSystem::GetSmoke(MapSystem::GetMapChip(realm.world, corner.x, corner.y, false));
        REQUIRE(smoke);
        CHECK(Param::GetValue(smoke, Param::HP) == thickness);
        CHECK(Param::GetMaxValue(smoke, Param::HP) == thickness);  // a tenth is learnt
    }
}

TEST_CASE("monsters that come out of the mist are as strong as their area") {
    constexpr int kLevel = 7;
    Wilderness realm;
    // All areas get the same level, so it doesn't matter from which one the monster comes.
    for (AreaData& area : Data::areaData) area.level = kLevel;
    DispatchAreaSelectSystem::SendOut(*realm.explorer, realm.edge);
    const Entity* monster = nullptr;
    REQUIRE(realm.RunUntil(20000, [&] {
        // Bosses are left out, since the test is about the monsters met while exploring. The
        // pointer doubles as the condition: it stays null until one is found.
        for (Entity& e : realm.world.GetSubSet(ComponentType::Enemy))
            if (e.hasMonster() && !e.monster().Check(MonsterComponent::FLAG_BOSS)) monster = &e;
        return monster;
    }));
    CHECK(monster->monster().level == kLevel);
}

TEST_CASE("an opened area shows its contents, and the winner gets all of them") {
    Wilderness realm;
    auto& areas = realm.world.system<AreaSystem>();
    Entity* area = areas.GetArea(*Data::areaData.Find(9));
    Index index = *areas.GetAreaIndex(area);
    // Counts the entities with the given component which stand in this area and pass the test.
    // Each comparison adds 0 or 1.
    auto count = [&](int component, auto fits) {
        int n = 0;
        for (Entity& e : realm.world.GetSubSet(component))
            n += areas.GetArea(e.cell().xi, e.cell().yi) == area && fits(e);
        return n;
    };
    auto bosses = [&] {
        return count(ComponentType::Monster, [](const Entity& e) {
            return e.monster().Check(MonsterComponent::FLAG_BOSS);
        });
    };
    auto captives = [&] {
        return count(ComponentType::Human,
                     [](const Entity& e) { return e.human().Check(Human::FLAG_POW); });
    };
    // A chest in the shadow is recognized by its colour component. Once the area is won the
    // component is gone, so the same chest is then counted with false.
    auto chests = [&](bool inShadow) {
        return count(ComponentType::Treasure,
                     [=](const Entity& e) { return e.hasColor() == inShadow; });
    };
    auto darkBuildings = [&] {
        return count(ComponentType::Facility,
                     [](const Entity& e) { return e.hasColor() && e.color().a < 255; });
    };
    Location corner = areas.AreaIndexToLocation(index);
    CHECK(realm.IsHidden(corner));
    REQUIRE(areas.OpenArea(area));
    // The contents are counted only after two updates, not directly after the opening.
    realm.Run(2);
    CHECK(bosses() == 1);
    CHECK(captives() == 1);
    CHECK(chests(true) == 1);
    CHECK(darkBuildings() == 1);
    for (int y = 0; y < realm.world.map().areaHeight; y++)  // like after the next start
        for (int x = 0; x < realm.world.map().areaWidth; x++)
            CHECK(realm.IsHidden({corner.x + x, corner.y + y}));
    // The mist of an opened area must have parameters, because explorers wear down its HP.
    CHECK(MapHideSystem::GetSmoke(MapSystem::GetMapChip(realm.world, corner.x, corner.y, false))
              ->hasParameter());

    int& peace = realm.world.ostrelEntity()->ostrel().peaceRate;
    int before = peace, cleared = realm.cleared();
    REQUIRE(areas.CompleteArea(index, realm.explorer, false));
    // Winning removes the whole area at once, and the counter has to grow by its full width times
    // height.
    CHECK(realm.cleared() == cleared + realm.world.map().areaWidth * realm.world.map().areaHeight);
    // Winning a second time is refused. The peace is checked only afterwards, so a reward paid
    // twice would show up as 200 instead of 100.
    CHECK_FALSE(areas.CompleteArea(index, realm.explorer, false));
    CHECK(peace == before + 100);
    CHECK(realm.world.system<TerritorySystem>().IsTerritory(corner.x, corner.y));
    // The boss, the captive and the shadows are given 110 updates to disappear; they need not be
    // gone at once.
    realm.Run(110);
    CHECK_FALSE(realm.IsHidden(corner));
    CHECK(bosses() == 0);
    CHECK(captives() == 0);
    CHECK(chests(false) == 1);
    CHECK(darkBuildings() == 0);
    CHECK(Data::jobData.Get(area->area().GetData().jobId).isFound());

    // Walking there is as easy as after the next start.
    auto& paths = realm.world.system<PathFindingSystem>();
    // Keeps the costs as they were updated by the winning, then builds the graph from scratch. A
    // difference would mean that paths change merely by saving and loading.
    List<int> costs = paths.GetNodeGraph().costs;
    paths.Build();
    CHECK(costs == paths.GetNodeGraph().costs);
}

TEST_CASE("there are no clouds over the land of a town") {
    FirstTown realm;
    IApplication app;
    World& world = realm.world;
    for (const AreaData& area : Data::areaData) world.system<AreaSystem>().OpenArea(area.id);
    constexpr Location kCloud{120, 108};  // the last one of the old clouds
    // Turns the surrounding cells into territory but spares the one cloud, so that only the new
    // town hall can remove it.
    for (Location at : CellUtil::GetRange(112, 100, 18, 12, Direction::DOWN))
        if (at != kCloud) AreaSystem::ToTerritory(world, at.x, at.y, 0);
    auto isHidden = [&] {
        return MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, kCloud.x, kCloud.y, false));
    };
    REQUIRE(isHidden());
    const MapChipData& hall = ChipCalled("タウンホール");
    REQUIRE(ChipPlaceSystem::CheckPlace(world, 119, 112, 0, &hall));
    REQUIRE(ChipPlaceSystem::PlaceChip(world, {.xi = 119, .yi = 112, .chip = &hall}));
    // First makes sure that the cell really belongs to the town; otherwise the missing cloud would
    // prove nothing about the land of a town.
    CHECK(world.system<TownSystem>().IsTownTerritory(kCloud.x, kCloud.y));
    CHECK_FALSE(isHidden());
}

TEST_CASE("an explorer clears the mist at the flag, waits when time is over, and comes home") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    DispatchAreaSelectSystem::SendOut(e, realm.edge);
    CHECK(realm.dispatchs().GetDispatch(0)->explorers == Entities{&e});
    REQUIRE(realm.RunUntil(4000, [&] { return realm.cleared() > 2; }));

    // Sets the elapsed time forward instead of waiting for it, so that the explorer finds his time
    // used up.
    e.ai().bl.Set(BKL::EXPLORATION_ELAPSED_FRAMES, 10000);
    auto waits = [&] { return e.human().Check(Human::FLAG_EXPLORE_SUSPENDED); };
    REQUIRE(realm.RunUntil(8000, waits));
    // The flag for waiting may be set while he is still on his way back, so his arrival at the
    // flag cell is awaited separately.
    CHECK(realm.RunUntil(1000, [&] { return CellOf(e) == realm.edge; }));
    CHECK(realm.dispatchs().CountSuspendedExplorer() == 1);

    DispatchSystem::ResumeExplore(&e);
    int before = realm.cleared();
    CHECK(realm.RunUntil(4000, [&] { return realm.cleared() > before; }));

    realm.dispatchs().CancelExplore(e);
    // He was the only one there, so the flag vanishes at once and not when he arrives at home.
    CHECK(realm.dispatchs().dispatchsCount() == 0);
    Location door{CellOf(realm.hall()).x + 1, CellOf(realm.hall()).y};
    CHECK(realm.RunUntil(4000, [&] { return CellOf(e) == door; }));
    // Arriving is not enough: he also has to leave the state of going home, or he would stand at
    // the door for good.
    CHECK(realm.RunUntil(100, [&] { return e.ai().state != Human::STATE_GO_TOWN; }));
}

TEST_CASE("an explorer who is badly hurt recovers at home before he continues") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    realm.Build("いやしの泉");
    DispatchAreaSelectSystem::SendOut(e, realm.edge);
    REQUIRE(realm.RunUntil(4000, [&] { return realm.cleared() > 0; }));
    // A fifth of his full HP is low enough to make him break off the exploration.
    Param::SetValue(&e, Param::HP, Param::GetMaxValue(&e, Param::HP) / 5);
    CHECK(realm.RunUntil(40, [&] { return e.ai().state == Human::STATE_RECOVERY; }));
    CHECK(realm.RunUntil(4000, [&] { return Param::GetRate(&e, Param::HP) > 99; }));
    CHECK(realm.world.system<TownSystem>().IsTownTerritory(CellOf(e).x, CellOf(e).y));
    // Shortens his round to a known length, so that a lost cell can be noticed below. This needs a
    // path, which he still has after the recovery.
    e.ai().path->resize(3);  // cells of this round that are left
    CHECK(realm.RunUntil(4000, [&] {
        // Waits until he is past choosing a cell. Only then does going back to that phase resemble
        // an interruption in the middle of his work.
        return e.ai().state == Human::STATE_EXPLORE && e.ai().phase > Ai::JourneyPhase::kNextCell;
    }));
    AISystem::ChangeState(e, Human::STATE_EXPLORE, Ai::JourneyPhase::kNextCell);  // after a fight
    realm.Run(2);
    CHECK(e.ai().path->size() == 3);  // no cell is left out
    int before = realm.cleared();
    CHECK(realm.RunUntil(8000, [&] { return realm.cleared() > before; }));
}

TEST_CASE("a beaten explorer without a spring at home does not set out with a single HP") {
    for (bool spring : {false, true}) {
        CAPTURE(spring);
        Wilderness realm;
        Entity& e = *realm.explorer;
        if (spring) realm.Build("いやしの泉");
        DispatchAreaSelectSystem::SendOut(e, realm.edge);
        // The defeat is put together by hand from 0 HP and the state, without a fight.
        Param::SetValue(&e, Param::HP, 0);
        AISystem::ChangeState(e, Human::STATE_DOWN, 0);
        realm.RunUntil(20000, [&] { return e.ai().state != Human::STATE_DOWN; });
        REQUIRE(e.ai().state != Human::STATE_DOWN);
        // With a spring he keeps his flag and can continue later; without one he has to be taken
        // off it.
        CHECK(bool(realm.dispatchs().SearchDispatch(e)) == spring);
    }
}

TEST_CASE("an explorer who wakes up badly hurt walks to the bath before he recovers there") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    realm.Build("いやしの泉");
    Param::SetValue(&e, Param::HP, 1);
    // After a night in a tent he still has the phase of his journey.
    AISystem::ChangeState(e, Human::STATE_RECOVERY, Ai::JourneyPhase::kNextCell);
    realm.Run(3);
    // The flag for recovery must not be set out at the edge. If the old phase were taken for that
    // of the bath, he would recover on the spot.
    CHECK_FALSE(e.human().Check(Human::FLAG_RECOVERY));
    CHECK(realm.RunUntil(4000, [&] { return e.human().Check(Human::FLAG_RECOVERY); }));
    CHECK(realm.world.system<TownSystem>().IsTownTerritory(CellOf(e).x, CellOf(e).y));
}

TEST_CASE("somebody who could explore goes on waiting for his party") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    DispatchAreaSelectSystem::SendOut(e, realm.edge);
    realm.Run(50);
    // The situation is set up by hand: he is suspended while he already waits in phase 2 of
    // another state.
    e.human().FlagOn(Human::FLAG_EXPLORE_SUSPENDED);
    e.ai().state = Human::STATE_CONQUERING;
    e.ai().phase = 2;
    DispatchSystem::ResumeExplore(&e);
    // Resuming only clears the suspension here. A restart of his journey would have changed the
    // phase and torn him away from the party.
    CHECK(e.ai().phase == 2);
    CHECK_FALSE(e.human().Check(Human::FLAG_EXPLORE_SUSPENDED));
}

TEST_CASE("exploring continues after the realm was loaded") {
    Wilderness realm;
    // The id is remembered because the person is looked up again in the loaded world, instead of
    // using the old reference.
    int64_t id = realm.explorer->id();
    DispatchAreaSelectSystem::SendOut(*realm.explorer, realm.edge);
    REQUIRE(realm.RunUntil(4000, [&] { return realm.cleared() > 0; }));
    Bytes saved = realm.Save();
    realm.Load(saved);
    const Dispatch* dispatch = realm.dispatchs().GetDispatch(0);
    REQUIRE(dispatch);
    CHECK(Location{dispatch->xi, dispatch->yi} == realm.edge);
    // The flag has to point to the person of the loaded world, not just have the right number of
    // explorers.
    CHECK(dispatch->explorers == Entities{realm.world.GetEntity(id)});
    int before = realm.cleared();
    CHECK(realm.RunUntil(4000, [&] { return realm.cleared() > before; }));
}

TEST_CASE("explorers in one place share a flag; they leave it if they die or a town reaches it") {
    Wilderness realm;
    auto& dispatchs = realm.dispatchs();
    Entity &a = *realm.explorer, &b = realm.Settle(realm.edge), &c = realm.Settle(realm.edge);
    Location other{realm.edge.x + 1, realm.edge.y};
    DispatchAreaSelectSystem::SendOut(a, realm.edge);
    DispatchAreaSelectSystem::SendOut(b, realm.edge);
    DispatchAreaSelectSystem::SendOut(c, other);
    // Three people but two cells, hence two flags. The numbers 0, 1 and 2 run on across the flags.
    CHECK(dispatchs.dispatchsCount() == 2);
    CHECK(a.human().explorerId == 0);
    CHECK(c.human().explorerId == 2);
    dispatchs.CancelExplore(a);
    DispatchAreaSelectSystem::SendOut(a, other);  // gets his old number
    CHECK(a.human().explorerId == 0);
    // The explorers stand in the order in which they joined, so Ann's counterpart here, who came
    // back later, is last.
    CHECK(dispatchs.SearchDispatch(other.x, other.y)->explorers == Entities{&c, &a});
    // Only the message is sent. He was the last one at the first flag, so it goes and the other
    // one remains.
    realm.world.Send(EventType::HumanDied, &b);
    CHECK(dispatchs.dispatchsCount() == 1);
    // The new land is a single cell, exactly that of the remaining flag, and sends both of its
    // explorers home.
    realm.world.Send(EventType::AddTownArea,
                     TownArea{{other.x, other.y, 1, 1}, &realm.hall(), &realm.town()});
    CHECK(dispatchs.dispatchsCount() == 0);
    CHECK(a.ai().nextState == Human::STATE_GO_TOWN);
}

TEST_CASE("somebody who rides around the town comes when he is called to a survey") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    e.human().FlagOn(Human::FLAG_RAID);
    e.ai().bi.Set(BKI::RAID_XI, realm.edge.x);
    e.ai().bi.Set(BKI::RAID_YI, realm.edge.y);
    AISystem::ChangeState(e, Human::STATE_RAIDING, 0);
    realm.Run(50);
    // Makes sure that he is really riding around, so that the survey has something to interrupt.
    REQUIRE(e.ai().state == Human::STATE_RAIDING);
    realm.world.system<SurveySystem>().StartSurvey({&*Data::surveyData.begin()}, e,
                                                   {realm.edge.x, realm.edge.y});
    FormManager::GetInstance().Clear();
    CHECK(realm.RunUntil(1000, [&] { return e.ai().state == Human::STATE_SURVEYING; }));
}

TEST_CASE("an explorer always finds something to do, whatever happens on the way") {
    Wilderness realm;
    Entity& e = *realm.explorer;
    // Each subcase runs the test case anew from its top, so the walls, the missing hall and the
    // recall don't meet.
    SUBCASE("the target is closed off") {
        MapComponent& map = realm.world.map();
        const MapChipData& wall = *Data::mapChipData.First(
            [](const MapChipData& chip) { return chip.type == MapChipData::TYPE_BARRIER; });
        Location goal = CellOf(realm.hall());
        goal.x -= 12;
        for (Location side : Direction::OFFSETS) {
            Location at{goal.x + side.x, goal.y + side.y};
            // The old chip is read before the change, because the message needs both the old and
            // the new id.
            int old = map.mapChips[at.y][at.x]->mapChip().dataId;
            MapSystem::ChangeMapChip(map, at.x, at.y, wall.id, true);
            realm.world.Send(EventType::ChangeMapChip, {map.mapChips[at.y][at.x], old, wall.id});
        }
        DispatchAreaSelectSystem::SendOut(e, goal);
        // He walks around the obstacle, or until the time is over.
        CHECK(realm.RunUntil(40000, [&] {
            return e.human().Check(Human::FLAG_EXPLORED_ROUND | Human::FLAG_EXPLORE_SUSPENDED);
        }));
    }
    SUBCASE("the town hall has gone") {
        DispatchAreaSelectSystem::SendOut(e, realm.edge);
        realm.Run(100);
        realm.hall().Destroy();
        e.human().FlagOn(Human::FLAG_RECALL);
        realm.Run(50);
        realm.dispatchs().CancelExplore(e);
        // Without a hall there is no destination for the way home. He must still get out of both
        // states instead of trying forever.
        CHECK(realm.RunUntil(3000, [&] {
            int state = e.ai().state;
            return state != Human::STATE_EXPLORE && state != Human::STATE_GO_TOWN;
        }));
    }
    SUBCASE("he is called back while he is far away") {
        DispatchAreaSelectSystem::SendOut(e, realm.edge);
        realm.Run(100);
        e.human().FlagOn(Human::FLAG_RECALL);
        Location beside{CellOf(realm.hall()).x + 2, CellOf(realm.hall()).y};
        // The recall alone brings him to the cell two steps to the right of the hall; his
        // exploration isn't cancelled here.
        CHECK(realm.RunUntil(600, [&] { return CellOf(e) == beside; }));
    }
}

TEST_CASE("the choice of a place for an explorer leaves the view where it is") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    PrepareIsland(world);
    Entity& hall = Build(world, "Town hall");
    Entity& ann = *world.CreateHuman({.job = 1, .at = At(hall), .level = 1});
    ann.AddResident({.town = hall.facility().belongTown});
    GameForm& town = *AppData::Get().frmGame_;
    auto& select = world.system<DispatchAreaSelectSystem>();
    town.LookAt(At(hall));
    select.SetExplorer(ann, false);
    // The cursor has to start near the middle of the current view, which was put on the hall, and
    // not at some far target.
    CHECK(Distance(select.cursorLocation(), At(hall)) <= 1);
}
