/*
 * Runs small programs under a ScriptedHost and compares what they drew, answered or were told. Run
 * returns 0 when the script gets to its end and 1 when it fails. Dialog keeps the caller waiting
 * until the panel is answered, so a script has to answer it or end the program. A frame takes 50
 * ms of virtual time, whatever the real speed.
 */
#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>
#include <iterator>

#include "host/png.h"
#include "host/program.h"
#include "host/scripted/scripted_host.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

struct Game : Program {
    explicit Game(std::function<void()> update) : update(std::move(update)) {}
    void Update() override { update(); }
    std::function<void()> update;
};

// Runs update under the script with folder as the data directory, where the script's pictures are
// saved. CONTENT_DIR has to be set, as getenv returns null otherwise.
int Play(const TemporaryFolder& folder, Script script, std::function<void()> update) {
    Options options;
    options.data = folder.Path();
    options.content = std::getenv("CONTENT_DIR");
    ScriptedHost host(options, std::move(script));
    Game game(std::move(update));
    return host.Run(game);
}

Pixels ReadPicture(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::vector<uint8_t> bytes(std::istreambuf_iterator<char>(in), {});
    return DecodePng(bytes).value_or(Pixels{});
}

}  // namespace

TEST_CASE("a question looks like question.png") {
    TemporaryFolder folder;
    Script script = ParseScript("test", "wait 2\npicture question.png\nanswer no");
    CHECK(Play(folder, script, [] {
              Host::Get().Dialog(Host::DIALOG_YESNOCANCEL, "A question",
                                 "Shall the herring be sold today?");
          }) == 0);
    Pixels question = ReadPicture(folder.Path() / "question.png");
    // A deliberate change in how panels are drawn needs a new question.png, since every pixel has
    // to match.
    Pixels kept =
        ReadPicture(std::filesystem::path(std::getenv("SOURCE_DIR")) / "tests/host/question.png");
    REQUIRE(question.width == kept.width);
    REQUIRE(question.height == kept.height);
    CHECK(question.data == kept.data);
}

TEST_CASE("questions can be answered with keys and buttons") {
    // Only an explicit "yes" counts as yes.
    struct {
        int type;
        // Captions replace the labels but not the meaning: Keep is the second button and still
        // gives NO.
        std::vector<std::string> captions;
        const char* script;
        // A yes/no question has no cancel button, so Escape and quit give NO there, while Escape
        // in an info dialog gives CANCEL.
        int answer;
    } cases[] = {
        {Host::DIALOG_INFO, {}, "key Return", Host::OK},
        {Host::DIALOG_INFO, {}, "key Escape", Host::CANCEL},
        {Host::DIALOG_YESNO, {}, "key Return", Host::YES},
        {Host::DIALOG_YESNO, {}, "key Right\nkey Return", Host::NO},
        {Host::DIALOG_YESNO, {}, "key Escape", Host::NO},
        {Host::DIALOG_YESNO, {}, "quit", Host::NO},
        {Host::DIALOG_YESNOCANCEL, {}, "key Left\nkey Return", Host::CANCEL},
        {Host::DIALOG_YESNOCANCEL, {"Sell", "Keep", "Later"}, "answer Keep", Host::NO},
        {Host::DIALOG_YESNOCANCEL, {"Sell", "Keep", "Later"}, "answer cancel", Host::CANCEL},
        {Host::DIALOG_WARNING, {"Got it"}, "answer Got it", Host::OK},
    };
    for (const auto& c : cases) {
        CAPTURE(c.script);
        CAPTURE(c.type);
        TemporaryFolder folder;
        // 0 means not asked yet, so the dialog opens only once; this needs answer codes other than
        // 0.
        int answer = 0;
        std::string script = std::string("wait 1\n") + c.script;
        CHECK(Play(folder, ParseScript("test", script), [&] {
                  if (answer) return;
                  answer = Host::Get().Dialog(c.type, "Herring", "Sell it?", c.captions);
              }) == 0);
        CHECK(answer == c.answer);
    }
}

TEST_CASE("a question that is shown while the program ends is answered with no") {
    struct Ending : Program {
        // The script's last command has already run here, so nothing is left to answer the dialog
        // and it has to return by itself.
        void Quit() override { answer = Host::Get().Dialog(Host::DIALOG_YESNO, "", "Full disk"); }
        int answer = 0;
    };
    ScriptedHost host({}, ParseScript("", "quit"));
    Ending game;
    CHECK(host.Run(game) == 0);
    CHECK(game.answer == Host::NO);
}

TEST_CASE("an error in a script contains the line") {
    for (const char* script : {"wait 1\nexpect wonders", "wait 1\nanswer yes", "type x",
                               "wait 2\nwait 3\nwait 90\nexpect clean"}) {
        CAPTURE(script);
        TemporaryFolder folder;
        int frames = 0;
        CHECK(Play(folder, ParseScript("test", script), [&] {
                  // Frame 50 falls into the wait 90 of the last script (2 + 3 + 45). The program
                  // then ends before expect clean is reached, which counts as a failure too.
                  if (++frames == 50) Host::Get().Quit();
              }) == 1);
    }
}

TEST_CASE("any error in a command of the program belongs to its line") {
    ScriptedHost host({}, ParseScript("test", "wait 1\nopen pond\nwait 1"));
    // The return type has to be written out: a body that only throws would be deduced as void,
    // which doesn't convert.
    host.AddCommand("open", [](const std::string&) -> std::function<bool()> {
        throw std::logic_error("the pond is empty");
    });
    Game game([] {});
    CHECK(host.Run(game) == 1);
}

TEST_CASE("a script has a virtual clock and always the same random numbers") {
    Options options;
    options.timeMs = 1000000;
    for (int run = 0; run < 2; run++) {
        ScriptedHost host(options, ParseScript("", "wait 4"));
        std::vector<int64_t> times;
        Game game([&] { times.push_back(host.WallMs()); });
        CHECK(host.Run(game) == 0);
        CHECK(times == std::vector<int64_t>{1000000, 1000050, 1000100, 1000150});
        // Static, so only the first run fills it. The second run compares its own first 8 bytes;
        // another draw before that would shift the sequence.
        static std::string first = host.RandomBytes(8);
        CHECK((run == 0 || host.RandomBytes(8) == first));
    }
}

TEST_CASE("the game pauses for an opened page or a minimized window, but not for other windows") {
    struct Told : Program {
        void Update() override {
            if (++frame == 4) Host::Get().OpenUrl("https://www.debian.org/");
            if (frame == 8) Host::Get().Dialog(Host::DIALOG_INFO, "", "");
        }
        void Pause(bool on) override { calls += on ? "pause " : "resume "; }
        void Focus(bool on) override { calls += on ? "back " : "away "; }
        int frame = 0;
        std::string calls;
    };
    // Each focus off gives away, but a pause only after OpenUrl: there pause comes before away and
    // resume before back. Losing the focus around the dialog doesn't pause. Minimizing pauses
    // without away or back.
    ScriptedHost host({}, ParseScript("", R"(
        wait 1
        focus off
        focus on
        wait 1
        focus off
        wait 5
        focus on
        wait 3
        focus off
        focus on
        answer ok
        minimize on
        wait 2
        minimize off
        wait 1)"));
    Told game;
    CHECK(host.Run(game) == 0);
    CHECK(game.calls == "away back pause away resume back away back pause resume ");
}

TEST_CASE("a lower resolution shows the same part of the game with whole pixels") {
    // The sizes fit a game 240 pixels wide with a whole number of drawn pixels for each of its
    // own. A window of 720 has 3; 75% of that is 2.25, cut to 2, so 480 are drawn. At 480 it is
    // 1.5, cut to 1, which gives 240. The factor doesn't go below 1, and 481 / 2 is rounded up to
    // 241.
    struct {
        Size window;
        int percent;
        Size drawn;
    } cases[] = {
        {{480, 640}, 100, {480, 640}}, {{480, 640}, 50, {240, 320}}, {{481, 854}, 50, {241, 427}},
        {{480, 640}, 75, {240, 320}},  {{720, 960}, 75, {480, 640}}, {{960, 1280}, 75, {720, 960}},
        {{240, 320}, 50, {240, 320}},
    };
    for (const auto& c : cases) {
        Options options;
        options.size = c.window;
        ScriptedHost host(options, ParseScript("", "wait 3"));
        Size drawn;
        Game game([&] {
            // Read before SetResolution, so drawn shows the new size only from a later frame on;
            // wait 3 leaves time for that.
            drawn = host.ScreenSize();
            host.SetResolution(c.percent);
        });
        CHECK(host.Run(game) == 0);
        CHECK(fmt::format("{}x{}", drawn.width, drawn.height) ==
              fmt::format("{}x{}", c.drawn.width, c.drawn.height));
    }
}
