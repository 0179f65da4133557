/*
 * Checks that the functions of MorvoPlugin and AdMobPlugin pass their arguments to the current
 * Host and turn its answers into what the game expects. The tests do not hand over their host:
 * making one is enough for the plugin functions to reach it. Hosts that record calls collect them
 * in one string, which shows order and omissions at once. Config is shared by all tests, so a test
 * that changes it must set it back. The last tests need no special host and cover default answers,
 * text pictures and the text form of lists.
 */
#include "host/morvo_plugin.h"

#include <doctest/doctest.h>

#include "base/compat_plugin.h"
#include "host/list_text.h"

using namespace morvo;
using Text = std::optional<std::string>;

namespace {

// Answers like a phone and records the calls.
struct Phone : Host {
    std::string OsRelease() override { return release; }
    int64_t WallMs() override { return 1706745599000; }  // 31 January 2024, 23:59:59 UTC
    Text Referrer() override { return referrer; }
    // Returning the name lets the test see which file name SaveToSd has made up.
    Text StorePicture(const std::string& name, std::span<const uint8_t>, bool) override {
        return name;
    }
    void CancelNotes(bool, bool) override { calls += "cancel "; }
    void RequestPermission(const std::string&) override { calls += "request "; }
    void Notify(int64_t time, const std::string&, const std::string&) override {
        calls += std::to_string(time) + " ";
    }
    // The last key belongs to the folder lineup/ and is listed only while that is the root folder.
    std::vector<std::string> ByteKeys() override { return {"0000", "0001", "lineup/x"}; }
    void PutBytes(const std::string& key, std::span<const uint8_t>) override { calls += key; }
    void SetFullscreen(bool on) override { calls += on ? "full " : "window "; }
    bool OpenUrl(const std::string& url) override { return calls += url + " ", true; }
    bool StartApp(const std::string& id, const std::string&) override { return id == "here"; }
    bool AsksAgain(const std::string&) override { return true; }
    bool HasPermission(const std::string&) override { return false; }
    int Choose(const std::string&, const std::string&,
               const std::vector<std::string>& names) override {
        // Picks the last name, so the choice differs from the first index, 0.
        return int(names.size()) - 1;
    }
    int Dialog(int, const std::string&, const std::string& text,
               const std::vector<std::string>& captions) override {
        calls += text + std::to_string(captions.size()) + " ";
        return YES;
    }
    InputResult AskInput(const InputRequest& request) override {
        // Joins the texts of the request, so that a lost or exchanged one shows in the result.
        return {true, request.text + request.yes + request.no};
    }
    Size ScreenSize() override { return {480, 800}; }
    bool HasAdverts() override { return true; }
    float Density() override { return 1.5f; }
    int BannerHeight() override { return 90; }

    std::string release, calls;
    Text referrer;
};

}  // namespace

TEST_CASE("the functions that MorvoPlugin adds to the host") {
    Phone phone;
    // The file names below contain the time of day, so the time zone has to be fixed first.
    CompatPlugin::Init("en-US", "UTC");
    // Only the leading digits and dots count. A release without any, such as P, gives 7.0.
    const std::pair<const char*, const char*> releases[] = {
        {"9", "9"}, {"8.1.0", "8.1.0"}, {"4.4W", "4.4"}, {"7.1.2-beta", "7.1.2"}, {"P", "7.0"}};
    for (auto [release, number] : releases) {
        phone.release = release;
        CHECK(MorvoPlugin::GetReleaseNumber() == number);
    }

    // A bare ending gets the date as its name, {date} is filled in, and another name stays as it
    // is.
    CHECK(MorvoPlugin::SaveToSd("png", {}) == "20240131-235959.png");
    CHECK(MorvoPlugin::SaveToSd("shot_{date}.png", {}) == "shot_20240131-235959.png");
    CHECK(MorvoPlugin::SaveToSd("shot.png", {}) == "shot.png");
    CHECK(MorvoPlugin::GetPreferenceKeys() == std::vector<std::string>{"0000", "0001"});

    MorvoPlugin::CancelNotifications(false, false);
    MorvoPlugin::RequestPermission("");
    MorvoPlugin::SendNotification(60000, "", "");
    // The time is WallMs plus the delay of 60000 ms. Neither "cancel" nor "request" appears: with
    // both switches false nothing is cancelled, and an empty permission is not requested.
    CHECK(phone.calls == "1706745659000 ");

    CHECK(MorvoPlugin::GetInstallReferrer("a") == std::nullopt);
    phone.referrer = "utm_source=abc& utm_medium = xyz";
    CHECK(MorvoPlugin::GetInstallReferrer("utm_source") == "abc");
    // Blanks around a key are ignored, but those in a value are kept.
    CHECK(MorvoPlugin::GetInstallReferrer("utm_medium") == " xyz");
    CHECK(MorvoPlugin::GetInstallReferrer("other") == std::nullopt);
    CHECK(MorvoPlugin::GetInstallReferrer() == phone.referrer);
}

TEST_CASE("the requests that MorvoPlugin sends to the host") {
    Phone phone;
    // The captions arrive as one text and are split at the comma, hence the 2 after "Sell?" in the
    // recorded calls.
    CHECK(MorvoPlugin::ShowDialog(Host::DIALOG_YESNO, "", "Sell?", "Yes,No") == Host::YES);
    CHECK(MorvoPlugin::ShowFepPanel("", "Tarn", 0, "A", "B", 9).text == "TarnAB");
    MorvoPlugin::StartLanguagePanel({"ja", "en"}, 0, "", 0);
    CHECK(MorvoPlugin::IsLanguagePanelFinish());
    // The host chose the second of two languages, and the code is its index as text.
    CHECK(MorvoPlugin::GetLanguagePanelResult().code == "1");
    CHECK(MorvoPlugin::LaunchApplication("here", "", true));
    CHECK_FALSE(MorvoPlugin::LaunchApplication("gone", "", false));
    CHECK_FALSE(MorvoPlugin::LaunchApplication("gone", "", true));
    MorvoPlugin::Fullscreen(true);
    Config::FULLSCREEN = true;  // the game must stay in full screen
    MorvoPlugin::Fullscreen(false);
    Config::FULLSCREEN = false;
    // Only one of the two attempts to start the missing app opens its store page. The word
    // "window" is absent because leaving full screen is not passed on while Config::FULLSCREEN is
    // set.
    CHECK(phone.calls == "Sell?2 market://details?id=gone full ");

    // An empty name means that no permission is needed, so the answer is yes although this host
    // refuses everything.
    CHECK(MorvoPlugin::HasPermission(""));
    CHECK_FALSE(MorvoPlugin::HasPermission("storage"));
    CHECK_FALSE(MorvoPlugin::CheckPermissionConfirmAfter(""));
    CHECK(MorvoPlugin::CheckPermissionConfirmAfter("storage"));

    // The advertisement uses a part of the height.
    CHECK(AdMobPlugin::GetAdHeight(AdSize::BANNER) == 75);
    CHECK(AdMobPlugin::GetAdHeight(AdSize::SMART_BANNER) == 90);
    // The ratio is a percentage, and the smaller of both directions counts. The width allows 480 /
    // 240 = 200, but the height only (800 - 75) / 725 = 100. In the next line the height would
    // allow 226, so the width decides.
    CHECK(MorvoPlugin::GetScaleRatio(240, 725) == 100);
    CHECK(MorvoPlugin::GetScaleRatio(240, 320) == 200);

    phone.calls.clear();
    Config::ROOT_FOLDER = "lineup/";
    // The root folder is put in front of the key when storing and taken off again when listing.
    MorvoPlugin::PutPreference("x", {});
    CHECK(phone.calls == "lineup/x");
    CHECK(MorvoPlugin::GetPreferenceKeys() == std::vector<std::string>{"x"});
    Config::ROOT_FOLDER = "";
}

TEST_CASE("the values that MorvoPlugin returns unchanged") {
    // Nearly every answer has a value of its own, so a function that asks the host for the wrong
    // thing is noticed.
    struct Answers : Host {
        int SdkLevel() override { return 1; }
        int EngineVersion() override { return 2; }
        bool IsTablet() override { return true; }
        bool Depth24() override { return false; }
        int64_t UserNumber() override { return 3; }
        std::string Model() override { return "model"; }
        std::string PackageName() override { return "package"; }
        bool IsFullscreen() override { return false; }
        int StatusBarHeight() override { return -4; }
        int StatusBarPosition() override { return 5; }
        int SystemBarHeight() override { return 6; }
        Size AppSize() override { return {7, 8}; }
        Size ScreenSize() override { return {9, 10}; }
        int64_t Clock() override { return 11; }
        // Succeeds only if both arguments arrive unchanged and in this order.
        bool SetClock(int64_t ms, int precision) override { return ms == 12 && precision == 13; }
        Battery GetBattery() override { return {2, 14}; }
        bool AppInstalled(const std::string& id) override { return id == "there"; }
        Text InstalledApps() override { return "apps"; }
        Text LaunchText() override { return "launch"; }
        Text PushId() override { return "push"; }
        bool PlayServices() override { return true; }
        bool CloseClubApp() override { return true; }
        int AdvertIdState() override { return 15; }
        std::string AdvertId() override { return "advert"; }
        std::vector<std::string> TakeNotes() override { return {"note"}; }
        std::string EditText(const std::string& text, int display, int mode) override {
            return text + std::to_string(display) + std::to_string(mode);
        }
    } host;
    // The host has no part in this value; the plugin keeps it and returns it below.
    MorvoPlugin::SetNotificationFilter(16);
    using namespace MorvoPlugin;
    // Width and height are packed into one number: 7 * 10 + 8 is 78, and 9 * 10 + 10 is 100.
    const std::pair<int64_t, int64_t> numbers[] = {
        {GetSDK(), 1},
        {GetKitVarsion(), 2},
        {IsTablet(), 1},
        {SupportsDepth24(), 0},
        {GetSerialNumberForUser(), 3},
        {IsOwner(), 0},
        {IsFullscreen(), 0},
        {GetStatusBarHeight(), 0},  // −4 means that there is none
        {GetStatusBarPosition(), 5},
        {GetSystemBarHeight(), 6},
        {GetAppWidth() * 10 + GetAppHeight(), 78},
        {GetWidth() * 10 + GetHeight(), 100},
        {GetClockTime(), 11},
        {SetClockTime(12, 13), 1},
        {GetBatteryInfo().level, 14},
        {IsInstalledApplication("there"), 1},
        {IsInstalledApplication("else"), 0},
        {CheckPlayServices(), 1},
        {CloseMorvoClub(), 1},
        {CheckAdvertisingId(), 15},
        {GetNotificationFilter(), 16},
    };
    for (int i = 0; auto [value, expected] : numbers) {
        CAPTURE(i++);
        CHECK(value == expected);
    }
    // The optional texts fall back to an empty one, so a missing answer fails the comparison and
    // does not throw.
    const std::pair<std::string, const char*> texts[] = {
        {GetModel(), "model"},
        {GetPackageName(), "package"},
        {InstalledApplicationList().value_or(""), "apps"},
        {GetLaunchArguments().value_or(""), "launch"},
        {GetGCMRegistrationId().value_or(""), "push"},
        {GetAdvertisingId(), "advert"},
        {GetNotificationData().at(0), "note"},
        {ImeOnBlock("text", 1, 2), "text12"},
    };
    for (const auto& [value, expected] : texts) CHECK(value == expected);
}

TEST_CASE("commands to the device arrive in the right order") {
    struct Machine : Host {
        void OpenSettings() override { calls += "settings "; }
        void StartAdvertId() override { calls += "id "; }
        void NoteBackground(bool on) override { calls += on ? "away " : "here "; }
        void ClearCaptures() override { calls += "captures "; }
        void RemoveBytes(const std::string& key) override { calls += "without " + key + " "; }
        std::optional<std::vector<uint8_t>> GetBytes(const std::string& key) override {
            // The number of bytes equals the length of the key, so the size 3 shows that "key"
            // arrived whole.
            return std::vector<uint8_t>(key.size());
        }
        Advert CreateBanner(int size, const std::string& unit, int location) override {
            calls += fmt::format("strip {} {} {} ", size, unit, location);
            // The plugin has to hand this number back in each later call for the banner.
            return 7;
        }
        void StartBanner(Advert advert) override { calls += fmt::format("start {} ", advert); }
        bool IsBannerLoaded(Advert advert) override { return advert == 7; }
        void RemoveBanner(Advert advert) override { calls += fmt::format("remove {} ", advert); }
        std::string calls;
    } machine;
    MorvoPlugin::LaunchSetting();
    MorvoPlugin::StartAdvertisingId();
    MorvoPlugin::SetNotificationBackground(true);
    MorvoPlugin::DeleteTmpCaptureDirectory();
    MorvoPlugin::RemovePreference("key");
    CHECK(MorvoPlugin::GetPreference("key")->size() == 3);
    auto strip = AdMobPlugin::CreateAdMobView(AdSize::BANNER, "unit", 1);
    AdMobPlugin::Start(strip);
    CHECK(AdMobPlugin::IsLoad(strip));
    AdMobPlugin::RemoveAdMobView(strip);
    // One comparison covers the order, the arguments and that no recorded call came twice.
    CHECK(machine.calls ==
          "settings id away captures without key strip 0 unit 1 start 7 remove 7 ");
}

TEST_CASE("a host without any functions returns default values") {
    // The base class answers without a device. Its answers must be harmless: a question is
    // declined, a notice is cancelled, and a panel counts as finished but not confirmed, so the
    // game does not wait for it.
    Host host;
    CHECK(host.Dialog(Host::DIALOG_YESNO, "", "") == Host::NO);
    CHECK(host.Dialog(Host::DIALOG_INFO, "", "") == Host::CANCEL);
    CHECK(MorvoPlugin::IsFepPanelFinish());
    CHECK(!MorvoPlugin::GetFepPanelResult().confirmed);
    CHECK(MorvoPlugin::LaunchBonusFlow("", 0) == std::vector<Text>{"-2", "", std::nullopt});
    // No advertisement can be loaded here, and the state for that is -1.
    CHECK(AdMobPlugin::GetInterstitialAdState(AdMobPlugin::LoadInterstitialAd("x")) == -1);
}

TEST_CASE("a text is drawn into a picture") {
    auto picture = MorvoPlugin::MakeFontTexture("|", 0x80FF0040, 12);
    REQUIRE(picture);
    int painted = 0;
    for (uint32_t pixel : picture->data) {
        // The colour is given as alpha, red, green, blue, but a pixel has red in its lowest byte:
        // 80 FF 00 40 becomes 80 40 00 FF. Edges are not smoothed, so a pixel has exactly this
        // value or 0.
        if (pixel) CHECK(pixel == 0x804000FF);
        painted += pixel != 0;
    }
    CHECK(painted >= 8);
    // An empty text gives no picture at all.
    CHECK(!MorvoPlugin::MakeFontTexture("", 0, 12));
}

TEST_CASE("lists are written as one text and read again") {
    namespace Lists = native::StringUtil;
    using List = std::vector<Text>;
    CHECK(Lists::Escape(std::nullopt) == "");
    // A missing text is written as nothing and an empty one as two quotes, so that reading can
    // tell them apart.
    CHECK(Lists::Escape("") == "\"\"");
    CHECK(Lists::Escape("a,b&c") == R"("a\,b\&c")");
    CHECK(Lists::GetStrArray(R"("x",,"y\,z")") == List{"x", std::nullopt, "y,z"});
    // Even an empty text holds one entry, a missing one; the result is not an empty list.
    CHECK(Lists::GetStrArray("") == List{std::nullopt});
    CHECK(Lists::GetStrArray2(R"("a","b"&"c")") == std::vector<List>{{"a", "b"}, {"c"}});
    // Here & stands inside a list and the comma between lists, the reverse of what GetStrArray2
    // reads. Reading this text with it would give {"a"} and {"b", "c"}.
    CHECK(Lists::GetString(std::vector<List>{{"a", "b"}, {"c"}}) == R"("a"&"b","c")");
    // A backslash, a quote, a missing and an empty text are the entries most easily lost on the
    // way out and back.
    const List odd{"\\", "@\"", std::nullopt, ""};
    CHECK(Lists::GetStrArray(Lists::GetString(odd)) == odd);
}
