#include "game/progress/tutorial_system.h"

#include "game/ai/character_factories.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"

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

}  // namespace game
