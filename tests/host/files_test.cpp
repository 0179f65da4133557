#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>

#include "host/mixer.h"
#include "host/pixel_font.h"
#include "host/preferences.h"
#include "host/scripted/scripted_host.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("preferences come back as they were") {
    TemporaryFolder folder;
    std::string odd = "a\tb\nc\\n \"ä\"";
    {
        Preferences preferences(folder.Path() / "p");
        preferences.SetInt("number", -5);
        preferences.SetFloat("fraction", 0.1f);
        preferences.SetString(odd, odd);
        preferences.SetString("gone", "x");
        preferences.DeleteKey("gone");
        preferences.Save();
        preferences.SetInt("number", 7);  // never saved
        CHECK(std::filesystem::status(folder.Path() / "p").permissions() ==
              std::filesystem::perms(0600));
    }
    Preferences preferences(folder.Path() / "p");
    CHECK(preferences.GetInt("number") == -5);
    CHECK(preferences.GetFloat("fraction") == 0.1f);
    CHECK(preferences.GetString(odd) == odd);
    CHECK(!preferences.HasKey("gone"));
    CHECK(preferences.GetString("number", "other kind") == "other kind");
}

TEST_CASE("files of the host") {
    TemporaryFolder folder;
    Options options;
    options.data = folder.Path();
    ScriptedHost host(options, {});
    const std::vector<uint8_t> bytes{0, 1, 255};
    host.PutBytes("a/b c", bytes);
    host.PutBytes("../x", bytes);
    std::ofstream(folder.Path() / "bytes/saving.k6162").close();  // power was cut
    CHECK(host.GetBytes("a/b c") == bytes);
    CHECK(host.ByteKeys() == std::vector<std::string>{"../x", "a/b c"});
    host.RemoveBytes("a/b c");
    CHECK(!host.HasBytes("a/b c"));
    CHECK(!host.GetBytes("a/b c"));

    auto path = host.StorePicture("x.png", bytes, true);
    REQUIRE(path);
    CHECK(host.ReadFile(*path) == bytes);
    host.ClearCaptures();
    CHECK(!host.FileExists(*path));
    for (const char* name : {"../x.png", "", "a/b.png", ".hidden"})
        CHECK(!host.StorePicture(name, bytes, false));
}

TEST_CASE("a sound ends, a tune goes on, a silent one too") {
    Mixer mixer;
    auto folder = std::filesystem::path(std::getenv("CONTENT_DIR")) / "sound";
    SoundOutput::Clip click = mixer.Load((folder / "click").string());
    REQUIRE(click);
    CHECK(!mixer.Load((folder / "no such sound").string()));
    mixer.Play(0, click, false, 1);
    mixer.Play(1, click, true, 0);
    std::vector<int16_t> heard(Mixer::rate * 2);
    mixer.Mix(heard.data(), Mixer::rate);
    int loudest = 0;
    for (int16_t sample : heard) loudest = std::max(loudest, std::abs(int(sample)));
    CHECK(loudest > 500);
    for (int i = 0; i < 5; i++) mixer.Mix(heard.data(), Mixer::rate);
    CHECK(!mixer.IsPlaying(0));
    CHECK(mixer.IsPlaying(1));
    CHECK(heard == std::vector<int16_t>(heard.size()));
    mixer.Free(click);
    CHECK(!mixer.IsPlaying(1));
}

TEST_CASE("letters") {
    const PixelFont& font = PixelFont::Get(12, false);
    CHECK(font.Find(U'i').advance < font.Find(U'W').advance);
    CHECK(font.Find(U'漢').advance == 12);
    for (char32_t character : U"ｱあ漢～①Ⅷ♥é€")
        if (character) CHECK(font.Has(character));
    CHECK(!font.Has(U'한'));
    CHECK(font.Find(U'한').width == 10);  // a box
    CHECK(PixelFont::Get(11, true).Size() == 10);
    CHECK(PixelFont::Get(6, false).Has(U'漢'));
}
