/*
 * Tests where the guide puts its sheep and balloon, and whether a step survives a restart. Each
 * test enters a new game, builds the town hall and calls Update on the tutorial system by hand.
 * The first one puts obstacles on the map and reads the position of the sheep after each. The
 * second compares the area of the balloon with a building on the screen. The third saves, leaves
 * and loads the game in the middle of a step.
 */
#include "game/progress/tutorial_system.h"

#include "game/ai/character_factories.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/tutorial_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/program/save_recorder.h"
#include "game/view/projection.h"

namespace game {

TEST_CASE("on a narrow screen the guide's sheep only moves if something is in its way") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& guide = world.system<TutorialSystem>();
    // One update is enough for the sheep to react, so the position that is read belongs to the
    // present map.
    auto place = [&] {
        guide.Update(0);
        return Location{guide.hitujiXi(), guide.hitujiYi()};
    };
    Location first = place();
    ChipPlaceSystem::PlaceChip(
        world, {.xi = first.x, .yi = first.y, .chip = &ChipCalled("Torch"), .force = true});
    Location second = place();
    CHECK(second != first);
    // The first place is free again, but the sheep stays where it is. It moves to get away from
    // something, not to return.
    DestructSystem::DestructChip(world, {.xi = first.x, .yi = first.y});
    CHECK(place() == second);
    // A person on the tile does not count as an obstacle until the tent flag is set.
    Entity& sleeper = *world.CreateHuman({.job = 1, .at = second});
    CHECK(place() == second);
    sleeper.human().FlagOn(HumanComponent::FLAG_TENT);
    Location third = place();
    CHECK(third != second);
    ChipPlaceSystem::PlaceChip(  // a room, which the balloon would hide
        world, {.xi = third.x - 2,
                .yi = third.y - 2,
                .chip = &ChipCalled("Kitchen floor"),
                .force = true});
    CHECK(place() != third);
}

TEST_CASE("the balloon does not cover the building to which the view has flown") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& guide = world.system<TutorialSystem>();
    // Gives the tutorial some updates to start, since there is no balloon without a running step.
    for (int i = 0; i < 10; i++) guide.Update(0);
    REQUIRE(guide.isTutorialRunning());
    // Two tiles back on both axes is a place that the balloon covers at first.
    Location behind{guide.hitujiXi() - 2, guide.hitujiYi() - 2};
    ChipPlaceSystem::PlaceChip(
        world, {.xi = behind.x, .yi = behind.y, .chip = &ChipCalled("Watchtower"), .force = true});
    const Entity* tower = MapSystem::GetMapChip(world, behind.x, behind.y, true);
    GameForm& town = *AppData::Get().frmGame_;
    town.LookAt(behind);
    // Closes forms until none comes up any more, as waiting can open new ones. Only then is the
    // plain view of the town measured.
    auto isCovered = [&] {
        do {
            AppData::PopAllSubForms();
            stage.Wait(3);
        } while (stage.top());
        auto balloon = guide.BalloonArea();
        Pos foot = AppData::ToScreenPos(tower, true);
        int zoom = town.GetScale();
        // Tests a point 20 pixels above the foot of the tower, scaled by the zoom in percent. At a
        // zoom of 200, a foot at (100, 120) gives the point (200, 200). Without a balloon nothing
        // is covered.
        return balloon && balloon->Contains(foot.x * zoom / 100, (foot.y - 20) * zoom / 100);
    };
    // Shows that the balloon is in the way at first; otherwise the check after KeepOff would prove
    // nothing.
    CHECK(isCovered());
    guide.KeepOff(tower);
    CHECK_FALSE(isCovered());
}

TEST_CASE("a step of the guide goes on after a restart, even if its wood is spent") {
    constexpr int kWatchtower = 3;
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    Build(Worlds::Instance().Main, "Town hall");
    AppData::AddPoint(Param::Wood, 12);
    AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM) = 1;
    // Leaves the watchtower as the only open step, so it must be the one that is running below.
    for (TutorialData& step : Data::tutorialData)
        if (step.id != kWatchtower) step.Done();
    auto isGuided = [] {
        auto& guide = Worlds::Instance().Main.system<TutorialSystem>();
        for (int i = 0; i < 10; i++) guide.Update(0);
        return guide.isTutorialRunning();
    };
    REQUIRE(isGuided());
    // Spends the wood after the step has begun. The step has to continue from the save, not from
    // the wood that is left.
    AppData::SubPoint(Param::Wood, AppData::GetPoint(Param::Wood));
    REQUIRE(SaveRecorder::SaveGame());
    stage.Leave();
    EnterRealm([] { AppData::LoadGame(); });
    CHECK(isGuided());
}

}  // namespace game
