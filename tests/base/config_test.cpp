/*
 * Checks how settings reach Config from a list of values, a file and hooks, and how file names and
 * addresses follow from them. Config and Hooks are global, so the tests end by resetting values
 * that could disturb others.
 */
#include "base/config.h"

#include <doctest/doctest.h>

#include <fstream>

#include "base/hooks.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("the game's settings replace those of the kit, except the platform") {
    // The type 3 given here is not taken over.
    Config::Create({{"APPLI_TYPE", 3}, {"APPLI_NAME", "Tarn"}, {"SHOW_FPS", true}, {"SHARE", 1}});
    CHECK(Config::APPLI_TYPE == Config::APPLITYPE_ANDROID);
    CHECK(Config::APPLI_NAME == "Tarn");
    CHECK(Config::SHOW_FPS);
    Config::Create({{"APPLI_NAME", "Ostrel_ja"}, {"SHOW_FPS", false}}, false);
    CHECK(Config::APPLI_NAME == "Ostrel_ja");
    CHECK(Config::SHOW_FPS);  // it is for developers, and this game runs inside another one
    Config::SHOW_FPS = false;
}

TEST_CASE("the configuration of a developer's machine sets language and keys") {
    TemporaryFolder folder;
    // The stream is a temporary, so the file is closed and complete before Create reads it. The
    // key stands twice, first with a text that is no number, then with extra spaces around key and
    // value.
    std::ofstream(folder.Path() / "config.inf") << "Keypad Mode = one, two\n  Keypad Mode =  1 \n";
    Config::CONFIG_FOLDER = folder.Path();
    // The answer "en" becomes language 1 below, and other keys get an empty answer. The old hook
    // is kept to be put back at the end.
    auto preference = std::exchange(Hooks::preference, [](const std::string& key) {
        return std::string(key == "BUILD_EMULATION" ? "en" : "");
    });
    // KIT_EDITOR makes this a developer's machine. The folder and the hook have to be set before
    // this call.
    Config::Create({{"KIT_EDITOR", true}});
    CHECK(Config::LANGUAGE == 1);
    CHECK(Config::KeypadMode == Config::KEYPAD_PS4);
    // A key must match as a whole, not just by its beginning.
    CHECK_FALSE(Config::GetConfigValue("Keypad"));
    Hooks::preference = preference;
    Config::CONFIG_FOLDER = "";
    Config::Create({{"KIT_EDITOR", false}, {"LANGUAGE", 0}, {"KeypadMode", 0}});
}

TEST_CASE("file names and addresses depend on platform, store and language") {
    // Type 0 keeps the names. The others replace each ending in the text, even two in a row.
    struct {
        int type;
        const char* file;
    } files[] = {{0, "a.gif.gif b.mld"},
                 {1, "a.png.png b.spf"},
                 {2, "a.png.png b.ogg"},
                 {3, "a.png.png b.ogg"}};
    for (auto [type, file] : files) {
        Config::APPLI_TYPE = type;
        CHECK(Config::ConvertExtension("a.gif.gif b.mld") == file);
    }
    Config::PORTAL_SITE = "https://x";
    // The store adds a folder for type 2 but not for type 3. Without Japanese, "en" follows after
    // it.
    struct {
        int type, store;
        bool japanese;
        const char* site;
    } sites[] = {{2, 0, true, "https://x/android/?pid=25&from=on50"},
                 {2, 1, false, "https://x/android/amazon/en/?pid=25&from=on50"},
                 {2, 2, true, "https://x/android/au/?pid=25&from=on50"},
                 {3, 1, false, "https://x/iphone/en/?pid=25&from=on50"}};
    for (auto [type, store, japanese, site] : sites) {
        Config::APPLI_TYPE = type;
        Config::BUILD_TYPE = store;
        // The plus signs turn both lambdas into function pointers; without them the two branches
        // have no common type.
        Hooks::japanese = japanese ? +[] { return true; } : +[] { return false; };
        // Builds the addresses from the values above, so it has to come after them.
        Config::Init();
        CHECK(Config::URL_SITE == site);
    }
    CHECK(Config::URL_SP == "https://x/gm25/save.php?&pid=25");
    Config::APPLI_TYPE = 2, Config::BUILD_TYPE = 0, Config::PORTAL_SITE = "";
    Hooks::japanese = [] { return true; };
}
