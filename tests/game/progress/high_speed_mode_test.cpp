/*
 * Drives the fast-forward system frame by frame with a clock that only the test moves. Holding the
 * button uses up the gauge by calls of Update, while charging depends on the time in now. The
 * steps build on each other: half use, emptying, charging across a save and load, and at last a
 * pause that releases the button.
 */
#include "game/progress/high_speed_mode_system.h"

#include "base/clock.h"
#include "game/common/save_keys.h"
#include "game/fixture/first_town.h"
#include "game/progress/event_scripts.h"

using namespace game;
using namespace game::AppData;

namespace {

// Milliseconds, returned by both sources of the clock.
int64_t now;
bool Hurries() { return Saved(SYSSAVEI_GAME_SPEED) == GAME_SPEED_HIGH_SPEED; }

}  // namespace

TEST_CASE("fast-forward works until the gauge is empty, and the gauge fills by the real clock") {
    using H = HighSpeedModeSystem;
    now = 1'600'000'000'000;
    Clock::SetSource({[] { return now; }, [] { return now; }});
    FirstTown realm;
    SetStartFlag(HighSpeed, true);
    auto hold = [&](int frames) {
        for (int i = 0; i < frames; i++) realm.world.system<H>().Update(0);
    };
    realm.world.system<H>().OnButtonDown();
    hold(1000);
    CHECK(Hurries());
    CHECK(realm.world.system<H>().rate() == 50);
    realm.world.system<H>().OnButtonUp();
    CHECK_FALSE(Hurries());
    now += 3'600'000;  // the gauge fills only after it was empty
    hold(1);
    CHECK(realm.world.system<H>().rate() == 50);

    // Together with the 1000 frames before, the gauge lasts for 1981 updates.
    realm.world.system<H>().OnButtonDown();
    hold(980);
    CHECK(Hurries());
    hold(1);
    CHECK_FALSE(Hurries());
    CHECK(realm.world.system<H>().state() == H::STATE_CHARGING);
    CHECK(realm.world.system<H>().GetRecoveryCost() == 33);

    now += 600'000;
    realm.Load(realm.Save());
    auto& loaded = realm.world.system<H>();
    // 600'000 ms have passed, so the whole charge takes 1'981'000 ms, or 1000 ms for each of the
    // 1981 updates. Loading must not start it anew.
    CHECK(loaded.remainingChargingTimeMillis() == 1'381'000);
    // Stops one millisecond before the end, to test the exact limit.
    now += 1'380'999;
    hold(1);
    CHECK(loaded.state() == H::STATE_CHARGING);
    now++;
    hold(1);
    CHECK(loaded.state() == H::STATE_IDLING);
    CHECK(loaded.rate() == 100);

    loaded.OnButtonDown();
    // The button is still held here. The pause has to end the fast-forward, and going on must not
    // bring it back.
    realm.world.systemManager().PauseSystems(true);  // the camera moves to something new
    CHECK_FALSE(Hurries());
    realm.world.systemManager().PauseSystems(false);
    CHECK_FALSE(Hurries());
}
