// The town can be drawn several times between two updates.
#include <doctest/doctest.h>

#include <set>

#include "base/safe_file.h"
#include "game/common/app_data.h"
#include "game/fixture/options.h"
#include "game/program/game_form.h"
#include "game/program/main.h"
#include "host/scripted/scripted_host.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

// Draws this number of pictures between two updates, and counts the different ones.
class Painter final : public ScriptedHost {
  public:
    Painter(const Options& options, const char* script, int pictures)
        : ScriptedHost(options, ParseScript("glide", script)), pictures_(pictures) {}

    float StepPart() override { return part_; }
    size_t mostSeen = 0;

  protected:
    void WaitForFrame(Program* program) override {
        std::set<std::vector<uint8_t>> seen{Picture()};
        for (int i = 2; program && i <= pictures_; i++) {
            part_ = float(i) / float(pictures_);
            program->Repaint();
            seen.insert(Picture());
        }
        mostSeen = std::max(mostSeen, seen.size());
        part_ = 1 / float(pictures_);
        ScriptedHost::WaitForFrame(program);
    }

  private:
    std::vector<uint8_t> Picture() {
        SavePicture(options_.data / "now.png");
        return ReadWholeFile(options_.data / "now.png").value();
    }

    int pictures_;
    float part_ = 1;
};

// Takes a photo of the town after some time and compares the next pictures. The system bars of a
// phone are visible, so the photo has to wait until they are hidden.
class Photographer final : public ScriptedHost {
  public:
    using ScriptedHost::ScriptedHost;
    std::set<std::vector<uint8_t>> seen;
    bool IsFullscreen() override { return false; }

  protected:
    void WaitForFrame(Program* program) override {
        constexpr int kPhoto = 30, kFrom = kPhoto + 3, kTo = kPhoto + 8;
        frames_ += game::AppData::IsTopFormGame();
        if (frames_ == kPhoto) game::AppData::Get().frmGame_->CaptureMode(true, {});
        if (frames_ >= kFrom && frames_ <= kTo) {
            SavePicture(options_.data / "now.png");
            seen.insert(ReadWholeFile(options_.data / "now.png").value());
        }
        ScriptedHost::WaitForFrame(program);
    }

  private:
    int frames_ = 0;
};

}  // namespace

TEST_CASE("three pictures between two updates show movement and do not change the realm") {
    // The player moves the view quickly, then saves.
    const char* script =
        "town\n"
        "drag 200 200 100 150 4\n"
        "wait 20\n"
        "open save\n"
        "wait 20";
    std::vector<uint8_t> saves[2];
    size_t pictures[2];
    for (int smooth : {0, 1}) {
        TemporaryFolder folder;
        Painter host(GameOptions(folder.Path(), {240, 320}), script, smooth ? 3 : 1);
        game::Main program;
        REQUIRE(host.Run(program) == 0);
        saves[smooth] = ReadWholeFile(folder.Path() / "rs/0001").value();
        pictures[smooth] = host.mostSeen;
    }
    CHECK(saves[0] == saves[1]);
    CHECK(pictures[0] == 1);
    CHECK(pictures[1] == 3);
}

TEST_CASE("nothing in the town moves while a photo is taken") {
    TemporaryFolder folder;
    Photographer host(GameOptions(folder.Path(), {240, 320}),
                      ParseScript("photo", "town village\nwait 50"));
    game::Main program;
    REQUIRE(host.Run(program) == 0);
    CHECK(host.seen.size() == 1);
}
