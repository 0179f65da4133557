// One day of the realm as the player sees and hears it: sounds, view, calendar and saves.
#include <doctest/doctest.h>

#include "blind_gpu.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/fixture/first_town.h"
#include "game/fixture/options.h"
#include "game/program/game_form.h"
#include "game/program/main.h"
#include "host/scripted/scripted_host.h"
#include "host/sound_output.h"
#include "temporary_folder.h"

using namespace morvo;
using namespace game::AppData;

namespace {

// Records the sounds of the game.
struct Ear : SoundOutput {
    // A clip's number is the place of its name plus one. So 0 is free to mean that a source plays
    // nothing.
    Clip Load(const std::string& path) override {
        names.push_back(path.substr(path.rfind('/') + 1));
        return Clip(names.size());
    }
    void Free(Clip) override {}
    // Whatever plays in a loop last is taken for the music. Other sounds are noted by name, but
    // only if they are loud enough to be heard.
    void Play(int source, Clip clip, bool loop, float volume) override {
        playing[source] = clip;
        if (loop)
            music = source, loudness = volume;
        else if (volume > 0)
            effects += names[clip - 1] + " ";
    }
    void Stop(int source) override { playing[source] = 0; }
    void SetVolume(int source, float volume) override {
        if (source == music) loudness = volume;
    }
    void SetLoop(int, bool) override {}
    // This output has no sense of time and cannot tell when an effect has ended, so it reports
    // effects as finished at once.
    bool IsPlaying(int source) const override { return source == music && playing[source]; }
    // Music that was turned down to 0 counts as silence although its clip goes on.
    std::string Music() const {
        return loudness > 0 && playing[music] ? names[playing[music] - 1] : "silence";
    }

    std::vector<std::string> names;
    std::string effects;  // since the last question
    Clip playing[sources] = {};
    int music = 0;
    float loudness = 0;
};

// The scripted player with a graphics device of its own and with the recording sound output. The
// ear is public because the expectations read it.
class Player final : public ScriptedHost {
  public:
    using ScriptedHost::ScriptedHost;
    Gpu* GetGpu() override { return &blind_; }
    SoundOutput* GetSound() override { return &ear; }
    Ear ear;

  private:
    BlindGpu blind_;
};

struct Look {
    int x = 0, y = 0, scale = 0;  // centre of the view
};
// Uses the centre because the corner given by the camera also moves when the view is zoomed about
// its middle.
Look Now() {
    const game::GameForm& town = *Get().frmGame_;
    return {town.camX_ + town.GetGameWidth() / 2, town.camY_ + town.GetGameHeight() / 2,
            town.GetScale()};
}

}  // namespace

TEST_CASE("one day of the realm: sounds, view, calendar and saves") {
    // The script drives the game from top to bottom. Its expectations about music, effects, view,
    // date and saves are the functions added below, which must be there before Run. The word after
    // the name is passed to them.
    Player host(GameOptions(), ParseScript("day", R"(
        expect music title
        tap "Start"
        expect effect click
        town
        expect music day

        # The land stays under the finger, also where it goes straight.
        drag 100 200 60 170 10
        expect moved right down
        wait 40
        expect moved -
        drag 100 200 50 200 10
        expect moved right
        wait 40
        expect moved -
        pinch 120 160 200 60 10
        expect zoomed out

        # Night, and the first morning of the next year
        until 19:55
        expect music day
        until 20:00
        expect music night
        expect date 0 0
        expect december
        until 0:00
        expect date 1 0
        until 5:59
        expect saves 0
        until 6:10
        expect saves 1
        expect effect bird
        until 6:59
        expect music day
        expect clean)"));
    Look before;
    int saves = 0;
    // An empty answer means that the expectation holds. Any other text tells what was found
    // instead.
    auto is = [](const std::string& wanted, const std::string& found) {
        return wanted == found ? "" : "it is " + found;
    };
    host.AddExpectation(
        "music", [&](const std::string& name) { return is(name, host.ear.Music()); }, Host::SOON);
    host.AddExpectation("effect", [&](const std::string& name) {
        // The list is emptied by reading it, so a sound heard before an earlier question cannot
        // satisfy a later one.
        std::string heard = std::exchange(host.ear.effects, "");
        return heard.find(name) == heard.npos ? "only these are heard: " + heard : "";
    });
    host.AddExpectation("moved", [&](const std::string& wanted) {
        // The reference moves on even for "-", so that line of the script sets a new starting
        // point without judging the movement.
        Look now = Now(), old = std::exchange(before, now);
        if (wanted == "-") return std::string();
        std::string way;
        // The view moves against the finger: from 100 200 to 60 170 the finger goes left and up,
        // the view right and down. Small sideways shifts up to 20 are ignored, but a straight drag
        // must not shift the view vertically at all.
        if (std::abs(now.x - old.x) > 20) way += now.x > old.x ? "right" : "left";
        if (std::abs(now.y - old.y) > 0) way += now.y > old.y ? " down" : " up";
        return is(wanted, way);
    });
    host.AddExpectation("zoomed", [&](const std::string&) {
        Look now = Now();
        // The view before is the one from the last question about movement. Rounding may shift the
        // centre a little during the zoom, less than 8 in both directions together.
        bool same = std::abs(now.x - before.x) + std::abs(now.y - before.y) < 8;
        return now.scale < before.scale && same
                   ? ""
                   : fmt::format("from {} {} to {} {}, scale {}", before.x, before.y, now.x, now.y,
                                 now.scale);
    });
    host.AddExpectation("date", [&](const std::string& wanted) {
        return is(wanted, fmt::format("{} {}", GetYear(), GetMonth()));
    });
    host.AddExpectation("december", [&](const std::string&) {  // otherwise it comes now
        // This expectation acts instead of checking: month 11 lets the coming midnight begin year
        // 1. It also notes the number of saves, so that the script counts from this evening.
        Saved(SAVEI_MONTH) = 11;
        saves = Get().saveLine_;
        return "";
    });
    host.AddExpectation("saves", [&](const std::string& wanted) {
        return is(wanted, std::to_string(Get().saveLine_ - saves));
    });
    game::Main program;
    CHECK(host.Run(program) == 0);
}

TEST_CASE("the game starts with the volume of the last run") {
    // Both runs use this folder, so the second one finds the settings of the first.
    TemporaryFolder folder;
    const char* scripts[] = {R"(
        town
        open config
        key Up 2
        expect shows "Music"
        key Left 3
        close
        expect end)",
                             "tap \"Start\"\nexpect form 1\nwait 5"};
    for (const char* script : scripts) {
        CAPTURE(script);
        Player host(GameOptions(folder.Path()), ParseScript("start", script));
        game::Main program;
        REQUIRE(host.Run(program) == 0);
        CHECK(host.ear.Music() == "day");
        // The first run reaches 0.4 by three steps to the left. The second one does not open the
        // settings and must read the value from the folder.
        CHECK(host.ear.loudness == doctest::Approx(0.4));
    }
}

TEST_CASE("when two people have a wish, only the one whose wish comes true first moves in") {
    constexpr int kTwoLetters = 178, kGardener = 179, kHunter = 180, kOtherLetter = 165;
    Player host(GameOptions(), ParseScript("letters", R"(
        town hall
        expect beehives and a scarecrow
        wait 20
        expect shows "The Hunter"
        key Return 40
        wait 100
        key Return 40
        wait 100
        key Return 40
        wait 100
        key Return 40
        wait 100
        expect hunter alone)"));
    auto hasRun = [](int event) { return game::Data::eventData.Get(event).isExecuted(); };
    // Like the month above, this is an action that the script starts by expecting it, and the rest
    // of the line is ignored.
    host.AddExpectation("beehives", [&](const std::string&) {  // the player builds both at once
        game::World& world = game::Worlds::Instance().Main;
        game::Build(world, "Beehives");
        game::Build(world, "Scarecrow");
        // Only the count is raised, and the event itself is not played here.
        game::Data::eventData.Get(kTwoLetters).AddExeCount(1);
        return "";
    });
    host.AddExpectation("hunter", [&](const std::string&) {
        int letters = game::Data::itemData.Get(kOtherLetter).stock();
        // All three must hold: the hunter's event has run, the gardener's has not, and one other
        // letter is in stock. A failure lists them as gardener, hunter, letters.
        return hasRun(kHunter) && !hasRun(kGardener) && letters == 1
                   ? ""
                   : fmt::format("{} {} {}", hasRun(kGardener), hasRun(kHunter), letters);
    });
    game::Main program;
    CHECK(host.Run(program) == 0);
}
