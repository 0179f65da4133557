/*
 * Checks what a game gets from its host: touches, wheel and keys, panels, outgoing pages and
 * mails, toasts, display data and saved preferences. A Desk runs a lambda as the game's Update
 * while its script plays the user. Metrics and preferences are reached through static calls, so
 * the host has to exist before they are used.
 */
#include <doctest/doctest.h>

#include "base/display_metrics.h"
#include "host/player_prefs.h"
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

// The using line makes Clipboard callable from the tests, whatever its access is in ScriptedHost.
struct Desk : ScriptedHost {
    explicit Desk(const std::string& script, Options options = {})
        : ScriptedHost(options, ParseScript("", script)) {}
    using ScriptedHost::Clipboard;
    int Play(std::function<void()> update) {
        Game game(std::move(update));
        return Run(game);
    }
};

}  // namespace

TEST_CASE("fingers, wheel and keys of a script reach the game frame by frame") {
    // The state of a touch (began, moved, stays or ended) with its place in game pixels.
    const std::pair<const char*, const char*> cases[] = {
        {"tap 10 20", "b10,20 e10,20 "},
        {"press 5 6\nwait 2\nrelease", "b5,6 s5,6 s5,6 e5,6 "},
        {"drag 0 0 20 10 2", "b0,0 m10,5 m20,10 e20,10 "},
        {"pinch 50 9 20 40 1", "b40,9 b60,9 m30,9 m70,9 e30,9 e70,9 "},
        {"wheel 7 8 -3", "w7,8:-3 "},
        {"key Left 2", "left left "},
        {"press 5 6\nfocus off\nwait 1\nfocus on", "b5,6 "},  // released meanwhile, perhaps
    };
    for (auto [script, expected] : cases) {
        CAPTURE(script);
        Desk host(script);
        std::string seen;
        CHECK(host.Play([&] {
            // phase is an index into the letters, so their order has to follow the enum. In the
            // default window, 480 wide, a game pixel is two screen pixels, hence the halving.
            for (const Touch& touch : host.Touches())
                seen +=
                    fmt::format("{}{},{} ", "bmsec"[int(touch.phase)], touch.x / 2, touch.y / 2);
            if (Mouse mouse = host.GetMouse(); mouse.wheel != 0)
                seen += fmt::format("w{},{}:{} ", mouse.x / 2, mouse.y / 2, mouse.wheel);
            if (host.IsKeyHeld(Key::Left)) seen += "left ";
        }) == 0);
        CHECK(seen == expected);
    }
}

TEST_CASE("panels return the choice or the text of the player") {
    struct {
        const char* script;
        // Returns the result as text, which must not be empty: an empty answer means not asked
        // yet, and the panel would open again.
        std::function<std::string(Host&)> ask;
        const char* answer;
    } cases[] = {
        {"answer Pie",
         [](Host& h) {
             return std::to_string(h.Choose("", "", {"Cake", "Pie"}));
         },
         "1"},
        {"key Escape",
         [](Host& h) {
             return std::to_string(h.Choose("", "", {"Cake", "Pie"}));
         },
         "-1"},
        {"answer English",
         [](Host& h) {
             return h.PickLanguage({"日本語", "English"}).code.value_or("none");
         },
         "1"},
        {"type Brook\nanswer ok", [](Host& h) { return h.AskInput({.text = "Tarn"}).text; },
         "Brook"},
        {"type Brook\nanswer cancel",
         [](Host& h) { return std::to_string(h.AskInput({.text = "Tarn"}).confirmed); }, "0"},
        {"type Brook\nanswer cancel", [](Host& h) { return h.EditText("Tarn", 0, 0); }, "Tarn"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.script);
        Desk host(std::string("wait 1\n") + c.script);
        std::string answer;
        CHECK(host.Play([&] {
            if (answer.empty()) answer = c.ask(host);
        }) == 0);
        CHECK(answer == c.answer);
    }
}

TEST_CASE("the game continues while the player writes a text") {
    Desk host("wait 1\ntype Brook\nwait 2\nanswer ok\nwait 1");
    int frames = 0, open = 0;
    Host::InputResult result;
    CHECK(host.Play([&] {
        if (frames++ == 0) host.OpenInput({.title = "Name", .text = "Tarn"});
        // Counts the frames that run while the panel is open; with a call that waits for the
        // answer, they would not add up.
        open += !host.InputDone();
        // Once a confirmed result is taken, TakeInput isn't called again.
        if (host.InputDone() && !result.confirmed) result = host.TakeInput();
    }) == 0);
    CHECK(open > 3);
    CHECK(result.text == "Brook");
}

TEST_CASE("pages, mails and shared texts are encoded for other programs") {
    Desk host(
        "wait 1\nexpect opened mailto:?subject=A%20%26%20B&body=one%0D%0Atwo\n"
        "expect opened mailto:?subject=A%20%26%20B&body=one%0D%0Atwo");
    CHECK(host.Play([&] {
        // <br> becomes the line end %0D%0A, and the & of the subject %26, as a plain one would
        // begin the next field of the address.
        CHECK(host.OpenMail("A & B", "one<br>two"));
        CHECK_FALSE(host.OpenUrl("file:///etc/passwd"));
        CHECK_FALSE(host.OpenUrl("market://details?id=x"));  // there is no web page for the shop
        // The clipboard gets title and address joined by a tab; the empty third part adds nothing.
        host.Share("My town", "https://x/y", "");
    }) == 0);
    CHECK(host.Clipboard() == "My town\thttps://x/y");

    Options options;
    // Quotes keep "a b" together and the empty argument visible.
    options.all = {"--lang", "en", "a b", ""};
    CHECK(Desk("", options).LaunchText() == "--lang en \"a b\" \"\"");
    CHECK(Desk("").LaunchText() == std::nullopt);
}

TEST_CASE("a toast is shown over the game for two seconds") {
    TemporaryFolder folder;
    Options options;
    options.data = folder.Path();
    // 45 frames of 50 ms are 2250 ms, just over the two seconds of the toast.
    Desk host("wait 1\npicture with.png\nwait 45\npicture without.png", options);
    bool told = false;
    CHECK(host.Play([&] {
        // Only the first frame asks for the toast; otherwise each frame would show it anew.
        if (!std::exchange(told, true)) host.Toast("Saved");
    }) == 0);
    auto with = host.ReadFile(folder.Path() / "with.png");
    auto without = host.ReadFile(folder.Path() / "without.png");
    REQUIRE(with);
    REQUIRE(without);
    CHECK(*with != *without);
    auto paints = [](const Pixels& picture) {
        // This game draws nothing, so a pixel other than opaque black comes from the toast.
        return std::ranges::any_of(picture.data, [](uint32_t p) { return p != 0xFF000000; });
    };
    CHECK(paints(DecodePng(*with).value()));
    CHECK_FALSE(paints(DecodePng(*without).value()));
}

TEST_CASE("the display data changes with the size of the window") {
    Desk host("resize 720x960\nwait 2");
    CHECK(DisplayMetrics::WidthPixels == 480);
    CHECK(host.Play([] {}) == 0);
    CHECK(DisplayMetrics::HeightPixels == 960);
    CHECK(DisplayMetrics::DensityDPI == 160);
}

TEST_CASE("saved preferences can be used by their old names") {
    {
        // A plain Host stores nothing, so the default 7 comes back. The scope destroys it before
        // the Desk is made.
        Host nothing;
        PlayerPrefs::SetInt("a", 5);
        CHECK(PlayerPrefs::GetInt("a", 7) == 7);
    }
    TemporaryFolder folder;
    Options options;
    options.data = folder.Path();
    Desk host("", options);
    PlayerPrefs::SetInt("a", 5);
    PlayerPrefs::SetFloat("b", 0.5f);
    PlayerPrefs::SetString("c", "x");
    CHECK(PlayerPrefs::GetInt("a") == 5);
    CHECK(PlayerPrefs::GetFloat("b") == 0.5f);
    PlayerPrefs::DeleteKey("a");
    CHECK_FALSE(PlayerPrefs::HasKey("a"));
    PlayerPrefs::Save();
    // Saved values are dropped too, so the default is returned again.
    PlayerPrefs::DeleteAll();
    CHECK(PlayerPrefs::GetString("c", "none") == "none");
}
