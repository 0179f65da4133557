#include <doctest/doctest.h>

#include "game/fixture/stage.h"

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
    CHECK(AppData::Get().frmGame_->GetState() == GameForm::STATE_BUILD);
}

}  // namespace game
