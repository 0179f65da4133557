/*
 * Plays real sound files through a Mixer without a sound device and inspects the samples that Mix
 * writes. Load gives a clip, Play puts it on a numbered channel, and time passes only through Mix
 * or Skip. The tests cover the end and repetition of sounds, fades and resumed music. CONTENT_DIR
 * must be set, as the folder is made from it.
 */
#include "host/mixer.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <vector>

using namespace morvo;

TEST_CASE("a sound ends, and music is repeated, also with volume 0") {
    Mixer mixer;
    auto folder = std::filesystem::path(std::getenv("CONTENT_DIR")) / "sound";
    SoundOutput::Clip click = mixer.Load((folder / "click").string());
    REQUIRE(click);
    CHECK(!mixer.Load((folder / "no such sound").string()));
    mixer.Play(0, click, false, 1);
    mixer.Play(1, click, true, 0);
    // Each frame has two samples, left and right, so one second needs rate * 2 of them, while Mix
    // counts frames.
    std::vector<int16_t> heard(Mixer::rate * 2);
    mixer.Mix(heard.data(), Mixer::rate);
    int loudest = 0;
    for (int16_t sample : heard) loudest = std::max(loudest, std::abs(int(sample)));
    CHECK(loudest > 500);
    for (int i = 0; i < 5; i++) mixer.Mix(heard.data(), Mixer::rate);
    CHECK(!mixer.IsPlaying(0));
    CHECK(mixer.IsPlaying(1));
    // Mix overwrites the buffer, so silence here shows that the music still running on channel 1
    // has volume 0.
    CHECK(heard == std::vector<int16_t>(heard.size()));
    mixer.Free(click);
    CHECK(!mixer.IsPlaying(1));
}

TEST_CASE("a sound takes as long as usual when nobody hears it, and music goes on") {
    std::string folder = std::string(std::getenv("CONTENT_DIR")) + "/sound/";
    // Returns how many frames pass until the sound on channel 0 ends, in steps of a hundredth of a
    // second. The limit of ten seconds keeps a sound that never ends from blocking the test.
    auto framesOf = [&](auto pass) {
        constexpr int kStep = Mixer::rate / 100;
        Mixer mixer;
        SoundOutput::Clip click = mixer.Load(folder + "click");
        mixer.Play(0, click, false, 1);
        mixer.Play(1, click, true, 1);
        int frames = 0;
        for (; mixer.IsPlaying(0) && frames < 10 * Mixer::rate; frames += kStep) pass(mixer, kStep);
        CHECK(mixer.IsPlaying(1));
        return frames;
    };
    int16_t heard[Mixer::rate / 50];
    int usual = framesOf([&](Mixer& mixer, int frames) { mixer.Mix(heard, frames); });
    CHECK(usual > Mixer::rate / 100);
    // Skip must move the sounds on exactly as Mix does.
    CHECK(framesOf([](Mixer& mixer, int frames) { mixer.Skip(frames); }) == usual);
}

TEST_CASE("music does not click when it is replaced or stopped") {
    Mixer mixer;
    std::string folder = std::string(std::getenv("CONTENT_DIR")) + "/sound/";
    auto day = mixer.Load(folder + "day");
    REQUIRE(day != 0);
    mixer.Play(0, day, true, 1);
    int16_t sample[2] = {}, after[2];
    // Goes on frame by frame until the left sample is loud; cutting off the music there would be a
    // jump of at least 6000.
    for (int i = 0; i < Mixer::rate * 10 && std::abs(sample[0]) < 6000; i++) mixer.Mix(sample, 1);
    REQUIRE(std::abs(sample[0]) >= 6000);

    // doctest runs the whole test once for each SUBCASE, every time with a new mixer.
    SUBCASE("stopped") { mixer.Stop(0); }
    SUBCASE("replaced") { mixer.Play(0, mixer.Load(folder + "no such tune"), true, 1); }
    SUBCASE("removed from memory") { mixer.Free(day); }
    CHECK_FALSE(mixer.IsPlaying(0));
    mixer.Mix(after, 1);
    // The channel already counts as free, but its sound must fade: the next frame stays close to
    // the last one, and after a further fortieth of a second there is silence.
    CHECK(std::abs(after[0] - sample[0]) < 2000);
    for (int i = 0; i < Mixer::rate / 40; i++) mixer.Mix(after, 1);
    CHECK(after[0] == 0);
}

TEST_CASE("music continues at the place where it was stopped") {
    constexpr int kSecond = Mixer::rate, kSwell = kSecond / 10;
    std::string day = std::string(std::getenv("CONTENT_DIR")) + "/sound/day";
    std::vector<int16_t> whole(size_t(kSecond) * 4), resumed(size_t(kSecond) * 2);
    Mixer undisturbed, mixer;
    undisturbed.Play(0, undisturbed.Load(day), true, 1);
    undisturbed.Mix(whole.data(), 2 * kSecond);

    auto clip = mixer.Load(day);
    mixer.Play(0, clip, true, 1);
    mixer.Mix(resumed.data(), kSecond);
    mixer.Stop(0);
    // This second with the music stopped is overwritten below. It must not move the music on.
    mixer.Mix(resumed.data(), kSecond);
    mixer.Play(0, clip, true, 1);
    mixer.Mix(resumed.data(), kSecond);
    int farthest = 0;
    // Leaves out the first tenth of a second, in which the music may still swell. The rest is
    // compared with the second half of whole, because the first second was heard before the stop.
    for (size_t i = size_t(kSwell) * 2; i < resumed.size(); i++)
        farthest = std::max(farthest, std::abs(resumed[i] - whole[i + resumed.size()]));
    CHECK(farthest < 50);
}
