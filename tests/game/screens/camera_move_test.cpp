/*
 * Runs the whole game program under a scripted host and checks where the camera ends up when it is
 * sent to a place or follows a resident. A script sets the pace with waits and keys, and its
 * expect lines call handlers that either act on the game or compare its state. Handlers are
 * registered before Run, because Run plays the script to its end. They share local variables of
 * the test by reference, so one handler can record what a later one compares.
 */
#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/common/app_data.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/fixture/options.h"
#include "game/fixture/robot.h"
#include "game/program/game_form.h"
#include "game/program/main.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/projection.h"

using namespace morvo;

namespace {

// A scripted host that hands out its own BlindGpu. The pointer refers to a member, so it is valid
// only as long as the host.
class BlindHost final : public ScriptedHost {
  public:
    using ScriptedHost::ScriptedHost;
    Gpu* GetGpu() override { return &gpu_; }

  private:
    BlindGpu gpu_;
};

// The move is still under way 19 waits after the departure and has ended after 3 more. The count
// of 1 also shows that the callback ran just once.
constexpr const char* kScript = R"(
wait 140
key Return
wait 12
key Return
wait 60
expect screen 0
expect departure -
wait 19
expect arrival 0
wait 3
expect arrival 1
expect screen 0
expect clean
)";

}  // namespace

TEST_CASE("the view moves to a place, then the screens below continue") {
    BlindHost host(GameOptions(), ParseScript("camera", kScript));
    game::Main program;
    int arrivals = 0;
    // The handler starts the move as a side effect. An empty string means that the expectation is
    // met; any other text is a failure.
    host.AddExpectation("departure", [&](const std::string&) {
        game::AppData::Push(game::CreateCameraMove(100, 3000, [&] { arrivals++; }));
        return "";
    });
    host.AddExpectation("arrival", [&](const std::string& wanted) {
        return wanted == std::to_string(arrivals) ? "" : "not so";
    });
    CHECK(host.Run(program) == 0);
    const game::GameForm& town = *game::AppData::Get().frmGame_;
    // The camera holds the upper left corner of the view, so half the size is added to get the
    // middle.
    CHECK(town.camX_ + town.GetGameWidth() / 2 == 100);
    CHECK(town.camY_ + town.GetGameHeight() / 2 == 3000);
}

// The resize comes 5 waits after the start, in the middle of a move that takes about 20. The final
// check uses the new size, so the target must be centred in the resized window.
TEST_CASE("the view also arrives if the window changes its size on the way") {
    BlindHost host(GameOptions(), ParseScript("resized", R"(
town
expect departure -
wait 5
resize 900x500
wait 30
expect clean
)"));
    game::Main program;
    host.AddExpectation("departure", [](const std::string&) {
        game::AppData::Push(game::CreateCameraMove(100, 3000));
        return "";
    });
    CHECK(host.Run(program) == 0);
    const game::GameForm& town = *game::AppData::Get().frmGame_;
    CHECK(town.camX_ + town.GetGameWidth() / 2 == 100);
    CHECK(town.camY_ + town.GetGameHeight() / 2 == 3000);
}

TEST_CASE("the view follows a resident until the camera moves to something else") {
    BlindHost host(GameOptions(), ParseScript("follow", R"(
town
expect follow -
wait 2
expect place between
wait 6
expect place there
expect flight -
wait 20
expect place there
expect done -
wait 80
expect place sight
expect follow -
wait 10
expect place there
key Down 5
wait 5
expect place below
expect clean
)"));
    game::Main program;
    // Written by "follow" and read by "place", so a script must follow somebody before it asks for
    // a place.
    int from = 0, to = 0;
    constexpr morvo::Location kSight{120, 120};
    auto middle = [] {
        const game::GameForm& town = *game::AppData::Get().frmGame_;
        return town.camY_ + town.GetGameHeight() / 2;
    };
    host.AddExpectation("follow", [&](const std::string&) {
        game::World& world = game::Worlds::Instance().Main;
        game::Entity* resident = world.CreateHuman({.at = morvo::Location{60, 60}});
        from = middle();
        // The view aims 30 pixels above the resident's position. The start is recorded before
        // StartCatch, while the view has not moved yet.
        to = game::AppData::ToScreenPos(resident, false).y - 30;
        world.system<game::CursorRenderSystem>().StartCatch(*resident);
        return "";
    });
    host.AddExpectation("flight", [&](const std::string&) {
        game::World& world = game::Worlds::Instance().Main;
        // The edit state comes first, then the scroll. The script expects the view to stay with
        // the resident for 20 waits and to reach the sight only after "done" has ended that state.
        game::AppData::Get().frmGame_->ChangeState(game::GameForm::STATE_DESTRUCT);
        world.system<game::CameraScrollSystem>().StartScrollCamera(kSight.x, kSight.y);
        return "";
    });
    host.AddExpectation("done", [&](const std::string&) {  // the edit mode ends
        game::AppData::Get().frmGame_->ChangeState(game::GameForm::STATE_MAIN);
        return "";
    });
    host.AddExpectation("place", [&](const std::string& wanted) {
        const game::MapComponent& map = game::Worlds::Instance().Main.map();
        int now = middle();
        int sight = Coordinate::CellLocationToIsometric(kSight.x, kSight.y, map.stepX, map.stepZ).y;
        // Any other word, such as "between", asks for a point strictly between start and target.
        // Min and max allow both directions: from 500 to 300, the values 301 to 499 hold.
        bool holds = wanted == "there"   ? now == to
                     : wanted == "sight" ? now == sight
                     : wanted == "below" ? now > to
                                         : now > std::min(from, to) && now < std::max(from, to);
        return holds ? "" : "not so";
    });
    CHECK(host.Run(program) == 0);
}
