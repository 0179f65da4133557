#include "host/morvo_plugin.h"

#include <doctest/doctest.h>

#include "base/compat_plugin.h"
#include "host/list_text.h"

using namespace morvo;
using Text = std::optional<std::string>;

namespace {

// Answers as a phone would, and writes down what it was asked.
struct Phone : Host {
    std::string OsRelease() override { return release; }
    int64_t WallMs() override { return 1706745599000; }  // 31 January 2024, 23:59:59 UTC
    Text Referrer() override { return referrer; }
    Text StorePicture(const std::string& name, std::span<const uint8_t>, bool) override {
        return name;
    }
    void CancelNotes(bool, bool) override { calls += "cancel "; }
    void RequestPermission(const std::string&) override { calls += "request "; }
    void Notify(int64_t time, const std::string&, const std::string&) override {
        calls += std::to_string(time) + " ";
    }
    std::vector<std::string> ByteKeys() override { return {"0000", "0001", "lineup/x"}; }

    std::string release, calls;
    Text referrer;
};

}  // namespace

TEST_CASE("what MorvoPlugin adds to the host") {
    Phone phone;
    CompatPlugin::Init("en-US", "UTC");
    const std::pair<const char*, const char*> releases[] = {
        {"9", "9"}, {"8.1.0", "8.1.0"}, {"4.4W", "4.4"}, {"7.1.2-beta", "7.1.2"}, {"P", "7.0"}};
    for (auto [release, number] : releases) {
        phone.release = release;
        CHECK(MorvoPlugin::GetReleaseNumber() == number);
    }

    CHECK(MorvoPlugin::SaveToSd("png", {}) == "20240131-235959.png");
    CHECK(MorvoPlugin::SaveToSd("shot_{date}.png", {}) == "shot_20240131-235959.png");
    CHECK(MorvoPlugin::SaveToSd("shot.png", {}) == "shot.png");
    CHECK(MorvoPlugin::GetPreferenceKeys() == std::vector<std::string>{"0000", "0001"});

    MorvoPlugin::CancelNotifications(false, false);
    MorvoPlugin::RequestPermission("");
    MorvoPlugin::SendNotification(60000, "", "");
    CHECK(phone.calls == "1706745659000 ");

    CHECK(MorvoPlugin::GetInstallReferrer("a") == std::nullopt);
    phone.referrer = "utm_source=abc& utm_medium = xyz";
    CHECK(MorvoPlugin::GetInstallReferrer("utm_source") == "abc");
    CHECK(MorvoPlugin::GetInstallReferrer("utm_medium") == " xyz");
    CHECK(MorvoPlugin::GetInstallReferrer("other") == std::nullopt);
    CHECK(MorvoPlugin::GetInstallReferrer() == phone.referrer);
}

TEST_CASE("a host that can do nothing returns defaults") {
    Host host;
    CHECK(host.Dialog(Host::DIALOG_YESNO, "", "") == Host::NO);
    CHECK(host.Dialog(Host::DIALOG_INFO, "", "") == Host::CANCEL);
    CHECK(MorvoPlugin::IsFepPanelFinish());
    CHECK(!MorvoPlugin::GetFepPanelResult().confirmed);
    CHECK(MorvoPlugin::LaunchBonusFlow("", 0) == std::vector<Text>{"-2", "", std::nullopt});
    CHECK(AdMobPlugin::GetInterstitialAdState(AdMobPlugin::LoadInterstitialAd("x")) == -1);
}

TEST_CASE("a text is drawn into a picture") {
    auto picture = MorvoPlugin::MakeFontTexture("|", 0x80FF0040, 12);
    REQUIRE(picture);
    int painted = 0;
    for (uint32_t pixel : picture->data) {
        if (pixel) CHECK(pixel == 0x804000FF);
        painted += pixel != 0;
    }
    CHECK(painted >= 8);
    CHECK(!MorvoPlugin::MakeFontTexture("", 0, 12));
}

TEST_CASE("lists are written into one text and read") {
    namespace Lists = native::StringUtil;
    using List = std::vector<Text>;
    CHECK(Lists::Escape(std::nullopt) == "");
    CHECK(Lists::Escape("") == "\"\"");
    CHECK(Lists::Escape("a,b&c") == R"("a\,b\&c")");
    CHECK(Lists::GetStrArray(R"("x",,"y\,z")") == List{"x", std::nullopt, "y,z"});
    CHECK(Lists::GetStrArray("") == List{std::nullopt});
    CHECK(Lists::GetStrArray2(R"("a","b"&"c")") == std::vector<List>{{"a", "b"}, {"c"}});
    CHECK(Lists::GetString(std::vector<List>{{"a", "b"}, {"c"}}) == R"("a"&"b","c")");
    const List odd{"\\", "@\"", std::nullopt, ""};
    CHECK(Lists::GetStrArray(Lists::GetString(odd)) == odd);
}
