#include "host/mixer.h"

#include <doctest/doctest.h>

#include <cstdlib>

using namespace morvo;

TEST_CASE("a tune that gives way to another does not click") {
    Mixer mixer;
    std::string folder = std::string(std::getenv("CONTENT_DIR")) + "/sound/";
    auto day = mixer.Load(folder + "day");
    REQUIRE(day != 0);
    mixer.Play(0, day, true, 1);
    int16_t sample[2] = {}, after[2];
    for (int i = 0; i < Mixer::rate * 10 && std::abs(sample[0]) < 6000; i++) mixer.Mix(sample, 1);
    REQUIRE(std::abs(sample[0]) >= 6000);

    SUBCASE("stopped") { mixer.Stop(0); }
    SUBCASE("replaced") { mixer.Play(0, mixer.Load(folder + "no such tune"), true, 1); }
    SUBCASE("forgotten") { mixer.Free(day); }
    CHECK_FALSE(mixer.IsPlaying(0));
    mixer.Mix(after, 1);
    CHECK(std::abs(after[0] - sample[0]) < 2000);
    for (int i = 0; i < Mixer::rate / 40; i++) mixer.Mix(after, 1);
    CHECK(after[0] == 0);
}
