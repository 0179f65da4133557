#include "base/cell_util.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/town/open.h"

namespace game {

TEST_CASE("what is chosen in the palette leads into the edit mode of the town") {
    Stage stage;
    stage.Open(CreateBuild());
    CHECK(stage.Shows("What shall we build?"));

    // A tab turns the page and builds nothing.
    stage.Tap("Stores");
    CHECK(stage.Shows("Timber store"));
    CHECK(stage.top());

    // The first tap explains, the second one chooses.
    stage.Tap("Timber store");
    CHECK_FALSE(stage.Shows("What shall we build?"));
    REQUIRE(stage.top());
    stage.Tap("Hay store");
    stage.Tap("Hay store");
    CHECK_FALSE(stage.top());
    GameForm& town = *AppData::Get().frmGame_;
    CHECK(town.GetState() == GameForm::STATE_BUILD);

    // The camera flies to a find, and the palette does not wait for the next thing that is moved.
    for (int state : {GameForm::STATE_CAMERA_SCROLL, GameForm::STATE_MAIN, GameForm::STATE_REPLACE})
        town.ChangeState(state);
    CHECK_FALSE(FormManager::GetInstance().PopTmpStack());
}

// Between any two updates, when a save may be taken, the wood is either in the store or in the
// torch.
TEST_CASE("two touches on build in one frame build and cost once") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Rect hall = Build(world, "Town hall").mapChipRect().ToRect();
    stage.Wait();
    AppData::PopAllSubForms();
    stage.Wait();
    const MapChipData& torch = ChipCalled("Torch");
    Location place;
    for (Location at : CellUtil::GetRange(hall.x - 5, hall.y - 5, 12, 12, Direction::DOWN))
        if (ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &torch)) place = at;
    auto torches = [&] {
        return &MapSystem::GetMapChip(world, place.x, place.y, true)->mapChip().GetData() == &torch;
    };
    int wood = AppData::GetPoint(Param::Wood);
    int price = ChipPlaceSystem::GetCosts(1, torch)[0].Value;
    for (int touch = 0; touch < 2; touch++)
        ChipPlaceSystem::PayCost(1, torch, [&] {
            return ChipPlaceSystem::PlaceChip(world,
                                              {.xi = place.x, .yi = place.y, .chip = &torch});
        });
    for (int i = 0; i < 30; i++) {
        stage.Wait(1);
        CHECK(AppData::GetPoint(Param::Wood) == wood - price * torches());
    }
    CHECK(torches());
    CHECK_FALSE(stage.top());
}

}  // namespace game
