/*
 * Checks what reaches the disk and comes back from it, first through Preferences, then through the
 * keyed bytes and stored pictures of a ScriptedHost. Both tests work in a temporary folder.
 */
#include <doctest/doctest.h>

#include <fstream>

#include "host/preferences.h"
#include "host/scripted/scripted_host.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("saved preferences are the same after loading") {
    TemporaryFolder folder;
    // Holds a real line break as well as a backslash followed by n; the two must still differ
    // after loading.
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
    // A second object knows only what is in the file, so number is -5, its value at the time of
    // Save, and not 7.
    Preferences preferences(folder.Path() / "p");
    CHECK(preferences.GetInt("number") == -5);
    CHECK(preferences.GetFloat("fraction") == 0.1f);
    CHECK(preferences.GetString(odd) == odd);
    CHECK(!preferences.HasKey("gone"));
    // A number that is asked for as text counts as missing, which gives the default.
    CHECK(preferences.GetString("number", "other kind") == "other kind");
}

TEST_CASE("the host can read and write files") {
    TemporaryFolder folder;
    Options options;
    options.data = folder.Path();
    ScriptedHost host(options, {});
    const std::vector<uint8_t> bytes{0, 1, 255};
    host.PutBytes("a/b c", bytes);
    host.PutBytes("../x", bytes);
    std::ofstream(folder.Path() / "bytes/saving.k6162").close();  // left after a power failure
    CHECK(host.GetBytes("a/b c") == bytes);
    // The order does not follow the order of storing, and the unfinished file adds no key.
    CHECK(host.ByteKeys() == std::vector<std::string>{"../x", "a/b c"});
    host.RemoveBytes("a/b c");
    CHECK(!host.HasBytes("a/b c"));
    CHECK(!host.GetBytes("a/b c"));

    auto path = host.StorePicture("x.png", bytes, true);
    REQUIRE(path);
    CHECK(host.ReadFile(*path) == bytes);
    host.ClearCaptures();
    CHECK(!host.FileExists(*path));
    // A picture name must be a plain, visible file name; otherwise nothing is stored.
    for (const char* name : {"../x.png", "", "a/b.png", ".hidden"})
        CHECK(!host.StorePicture(name, bytes, false));
}
