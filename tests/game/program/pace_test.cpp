// On a slow machine the town may take two steps in a frame, on a fast machine it must not.
#include <doctest/doctest.h>

#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/fixture/options.h"
#include "game/program/main.h"
#include "host/scripted/scripted_host.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Measures how much of the town's day passes in one frame at most.
class Watch final : public ScriptedHost {
  public:
    using ScriptedHost::ScriptedHost;
    int most = 0;

  protected:
    void WaitForFrame(Program* program) override {
        int now = game::AppData::IsTopFormGame() ? game::AppData::GetTimeOfDay() : -1;
        if (now >= 0 && before_ >= 0) most = std::max(most, now - before_);
        before_ = now;
        ScriptedHost::WaitForFrame(program);
    }

  private:
    int before_ = -1;
};

}  // namespace

TEST_CASE("the town does not run faster after another screen was closed") {
    TemporaryFolder folder;
    Watch host(GameOptions(folder.Path(), {240, 320}),
               ParseScript("pace", "town hall\nopen menu\nwait 30\nkey Escape\nwait 60"));
    game::Main program;
    REQUIRE(host.Run(program) == 0);
    CHECK(host.most == game::AppData::FRAME_TIME);
}
