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
#include "game/program/save_recorder.h"

namespace game {

TEST_CASE("on a narrow screen the guide's sheep only moves if something is in its way") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& guide = world.system<TutorialSystem>();
    auto place = [&] {
        guide.Update(0);
        return Location{guide.hitujiXi(), guide.hitujiYi()};
    };
    Location first = place();
    ChipPlaceSystem::PlaceChip(
        world, {.xi = first.x, .yi = first.y, .chip = &ChipCalled("Torch"), .force = true});
    Location second = place();
    CHECK(second != first);
    DestructSystem::DestructChip(world, {.xi = first.x, .yi = first.y});
    CHECK(place() == second);
    Entity& sleeper = *world.CreateHuman({.job = 1, .at = second});
    CHECK(place() == second);
    sleeper.human().FlagOn(HumanComponent::FLAG_TENT);
    CHECK(place() != second);
}

TEST_CASE("a step of the guide goes on after a restart, even if its wood is spent") {
    constexpr int kWatchtower = 3;
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    Build(Worlds::Instance().Main, "Town hall");
    AppData::AddPoint(Param::Wood, 12);
    AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM) = 1;
    for (TutorialData& step : Data::tutorialData)
        if (step.id != kWatchtower) step.Done();
    auto isGuided = [] {
        auto& guide = Worlds::Instance().Main.system<TutorialSystem>();
        for (int i = 0; i < 10; i++) guide.Update(0);
        return guide.isTutorialRunning();
    };
    REQUIRE(isGuided());
    AppData::SubPoint(Param::Wood, AppData::GetPoint(Param::Wood));
    REQUIRE(SaveRecorder::SaveGame());
    stage.Leave();
    EnterRealm([] { AppData::LoadGame(); });
    CHECK(isGuided());
}

}  // namespace game
