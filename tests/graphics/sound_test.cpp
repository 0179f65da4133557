/*
 * The sound player is tested with an output that makes no noise but records which clip and volume
 * each source has. Tests start with Init, which connects the player to their own output, then play
 * sounds and read the records. The music gets source 0 because it is played first, and a jingle
 * played after it gets source 1. Clips end and time passes only when a test says so.
 */
#include "graphics/sound.h"

#include <doctest/doctest.h>

#include "host/host.h"

using namespace morvo;

namespace {

class FakeOutput : public SoundOutput {
  public:
    // A path that starts with "no" acts as a missing file and gives clip 0. Other paths get new
    // numbers from 1 on, even if the same path is loaded twice.
    Clip Load(const std::string& path) override { return path.starts_with("no") ? 0 : ++last_; }
    void Free(Clip) override {}
    void Play(int source, Clip clip, bool, float volume) override {
        playing[source] = clip;
        volumes[source] = volume;
    }
    void Stop(int source) override { playing[source] = 0; }
    void SetVolume(int source, float volume) override { volumes[source] = volume; }
    void SetLoop(int, bool) override {}
    // A clip plays until it is stopped or replaced, or until a test sets its entry to 0 to let it
    // end.
    bool IsPlaying(int source) const override { return playing[source] != 0; }

    Clip playing[sources] = {};
    float volumes[sources] = {};

  private:
    Clip last_ = 0;
};

// The type decides which volume applies and that a jingle silences this sound. The endless loop is
// what marks it as lasting music.
Ref<SoundBase> LoadMusic(const std::string& path) {
    auto music = SoundBase::Load(path);
    music->SetSoundType(SoundPlayer::TYPE_BGM);
    music->SetLoop(SoundPlayer::LOOP_INFINITY);
    return music;
}

struct Watch final : Host {
    int64_t ElapsedMs() override { return now; }
    // The clock stands still until a test adds to it, so waiting times can be checked to the
    // millisecond.
    int64_t now = 50'000;
};

}  // namespace

TEST_CASE("with four sources a new effect replaces an old one, and the music continues") {
    FakeOutput output;
    SoundPlayer::Init(output);
    SoundPlayer& player = SoundPlayer::GetInstance();
    auto music = LoadMusic("sound/title.ogg");
    player.Play(music);
    std::vector<Ref<SoundBase>> effects;
    // The music holds one of the four sources, which leaves three for five effects.
    for (int i = 0; i < 5; i++) {
        effects.push_back(SoundBase::Load("sound/click"));
        player.Play(effects.back());
    }
    CHECK(music->GetState() == SoundBase::PLAYING);
    CHECK(effects[0]->GetState() == SoundBase::PAUSED);  // replaced by the fourth effect after it
    CHECK(effects[4]->GetState() == SoundBase::PLAYING);

    // With two sources the music keeps its own, and the effects have to share the other one. The
    // second effect therefore pushes out the first.
    player.SetPortMax(2);
    CHECK(music->GetState() == SoundBase::PLAYING);
    player.Play(effects[0]);
    player.Play(effects[1]);
    CHECK(effects[0]->GetState() == SoundBase::PAUSED);
    CHECK(effects[1]->GetState() == SoundBase::PLAYING);
    player.SetPortMax(SoundOutput::sources);

    auto missing = SoundBase::Load("no such file");
    player.Play(missing);
    CHECK(missing->GetState() == SoundBase::NO_DATA);

    // Muting the effects and disposing of one must not touch the volume of the music.
    player.SetMute(SoundPlayer::TYPE_SE, true);
    effects[0]->Dispose();
    player.SetVolume(SoundPlayer::TYPE_BGM, 255);
    CHECK(output.volumes[0] == 1.f);

    player.PlayJingle(effects[1]);
    CHECK(output.volumes[0] == 0.f);
    // The new setting is only remembered while the jingle lasts. It is heard afterwards as 51 /
    // 255 = 0.2.
    player.SetVolume(SoundPlayer::TYPE_BGM, 51);  // the player changes the settings
    CHECK(output.volumes[0] == 0.f);
    // Playing no jingle ends the current one at once, without the pause of a second.
    player.PlayJingle(nullptr);
    CHECK(output.volumes[0] == doctest::Approx(0.2));
    player.StopAll();
    CHECK(music->GetState() == SoundBase::PAUSED);
}

TEST_CASE("there is no sound after the output was closed") {
    auto output = std::make_unique<FakeOutput>();
    SoundPlayer::Init(*output);
    auto before = SoundBase::Load("sound/click");
    // The player has to let go of the output before the output is destroyed. The calls after that
    // must not reach it any more.
    SoundPlayer::Shutdown();
    output.reset();
    SoundPlayer::GetInstance().Play(before);
    before->Dispose();
    // The fake output would load this path, so the missing data comes from there being no output.
    CHECK(SoundBase::Load("sound/click")->GetState() == SoundBase::NO_DATA);
}

TEST_CASE("the music returns a second after a jingle, with the same volume") {
    Watch watch;
    FakeOutput output;
    SoundPlayer::Init(output);
    SoundPlayer& player = SoundPlayer::GetInstance();
    auto music = LoadMusic("sound/title"), jingle = SoundBase::Load("sound/won");
    player.SetVolume(SoundPlayer::TYPE_BGM, 51);
    player.Play(music);
    // The second round shows that the volume is still known after the music has been silenced and
    // brought back once.
    for (int again = 0; again < 2; again++) {
        player.PlayJingle(jingle);
        int64_t ended = watch.now + 3000, back = 0;
        // Steps of 50 ms hit the end of the jingle exactly. The limit stops the loop if the music
        // never returns; back is then 0 and the check fails.
        for (; !back && watch.now < ended + 9000; watch.now += 50) {
            if (watch.now == ended) output.playing[1] = 0;
            player.UpdateJingle();
            if (output.volumes[0] > 0) back = watch.now;
        }
        CHECK(back == ended + 1000);
        CHECK(output.volumes[0] == doctest::Approx(0.2));
    }
    player.StopAll();
}

TEST_CASE("volumes of the player and of the program, and silence during a jingle") {
    Watch watch;
    FakeOutput output;
    SoundPlayer::Init(output);
    SoundPlayer& player = SoundPlayer::GetInstance();
    player.SetVolume(SoundPlayer::TYPE_BGM, 255);
    player.SetVolume(SoundPlayer::TYPE_SE, 127);
    CHECK(player.GetVolume(SoundPlayer::TYPE_BGM) == 255);
    CHECK(player.GetPortMax() == SoundOutput::sources);
    auto music = LoadMusic("a"), jingle = SoundBase::Load("b");
    CHECK(music->GetSoundType() == SoundPlayer::TYPE_BGM);
    CHECK(music->GetLoop() == SoundPlayer::LOOP_INFINITY);
    player.Play(music);
    CHECK(player.GetPlayingList() == std::vector{music});
    CHECK(output.volumes[0] == 1.f);
    player.SetMasterVolume(SoundPlayer::TYPE_BGM, 0);
    CHECK(output.volumes[0] == 0.f);
    // Master volumes are ratios, so a value above 1 is cut to 1.
    player.SetMasterVolume(SoundPlayer::TYPE_BGM, 5);  // counts as 1
    CHECK(output.volumes[0] == 1.f);
    player.SetMute(SoundPlayer::TYPE_BGM, true);
    CHECK(player.IsMute(SoundPlayer::TYPE_BGM));
    CHECK(output.volumes[0] == 0.f);
    player.SetMute(SoundPlayer::TYPE_BGM, false);
    // The output is changed behind the player's back, and the player must send its own value
    // again.
    output.volumes[0] = 0.5f;
    player.ReflectVolumeAndMute();
    CHECK(output.volumes[0] == 1.f);

    // The music returns a second after the jingle has ended.
    player.PlayJingle(jingle);
    player.UpdateJingle();
    CHECK(output.volumes[0] == 0.f);
    CHECK(output.volumes[1] == doctest::Approx(127 / 255.));
    output.playing[1] = 0;
    // This update notices that the jingle has ended, and the second is counted from here.
    player.UpdateJingle();
    watch.now += 999;
    player.UpdateJingle();
    CHECK(output.volumes[0] == 0.f);
    watch.now += 1;
    player.UpdateJingle();
    CHECK(output.volumes[0] == 1.f);
    player.Stop(music);
    CHECK(player.GetPlayingList().empty());
}

TEST_CASE("the music is also silent during a sound that other code plays") {
    Watch watch;
    FakeOutput output;
    SoundPlayer::Init(output);
    SoundPlayer& player = SoundPlayer::GetInstance();
    auto music = LoadMusic("sound/title"), voice = SoundBase::Load("sound/won");
    player.SetVolume(SoundPlayer::TYPE_BGM, 51);
    player.Play(music);
    // The player does not start this sound. It keeps the music silent for four updates, and the
    // fifth brings it back, although only 200 ms have passed.
    player.SetJingle(voice, 4);
    CHECK(player.GetJingle() == voice);
    CHECK(voice->GetState() != SoundBase::PLAYING);
    CHECK(output.volumes[0] == 0.f);
    for (int update = 0; update < 4; update++, watch.now += 50) {
        player.UpdateJingle();
        CHECK(output.volumes[0] == 0.f);
    }
    player.UpdateJingle();
    CHECK(output.volumes[0] == doctest::Approx(0.2));
    player.StopAll();
}
