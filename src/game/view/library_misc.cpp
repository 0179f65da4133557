/*
 * Connects the game with things outside its screens: store pages, an advert, and the game's
 * server. It also unloads the images of registered resource sets on request. SetHost must run
 * before ConnectPHP, which appends its path to the stored host. AddLifeImage registers the sets
 * that AllUnuseImage later goes through.
 */
#include "game/view/library_misc.h"

#include <vector>

#include "app/adverts.h"
#include "app/canvas.h"
#include "base/config.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "graphics/resource_manager.h"
#include "host/morvo_plugin.h"
#include "io/secure_value.h"
#include "service/http.h"

namespace game::Lib {

namespace {

// Addresses of pages in the stores. "<0>" is the package.
constexpr std::string_view kGooglePlayPage = "", kAmazonStorePage = "";
constexpr std::string_view kJapaneseEdition = "";
constexpr const char* kAdvert = "";

// Weak, so that the list does not keep a set alive. Sets that are gone are skipped.
std::vector<std::weak_ptr<ResourceManager>> lifeImages;
SecureString host;

}  // namespace

void OpenGooglePlayBrowser(const std::string& package, const std::string& from,
                           const std::string& referrer) {
    if (kGooglePlayPage.empty()) return;
    // The part after the last dot. Without a dot, npos + 1 wraps to 0 and the whole name is used.
    std::string name = from.substr(from.rfind('.') + 1);
    // The = and & inside the referrer are encoded, so the store receives them as one parameter.
    Canvas::OpenBrowser(StringUtil::Replace(kGooglePlayPage, package) +
                        "&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad%26utm_content%3D" +
                        name + "_" + referrer + "%26utm_campaign%3Dbanner");
}

void OpenAmazonStoreBrowser(const std::string& package) {
    if (!kAmazonStorePage.empty())
        Canvas::OpenBrowser(StringUtil::Replace(kAmazonStorePage, package));
}

void ShowInterstitialAd() {
    if (kJapaneseEdition.empty() || MorvoPlugin::GetPackageName() != kJapaneseEdition ||
        AppData::IsJp())
        return;
    try {
        InterstitialAd advert;
        advert.SetAdUnitId(kAdvert);
        if (advert.Load()) advert.Show();
    } catch (const std::exception& error) {
        Log::Info("advert", error);
    }
}

void SetHost(std::string_view newHost) {
    // The scheme is added here, so the new host must come without one. The final slash is added if
    // needed, because ConnectPHP does not put one after the host.
    bool isHere = newHost.starts_with("localhost") || newHost.starts_with("127.0.0.1");
    host = fmt::format("{}://{}{}", isHere ? "http" : "https", newHost,
                       newHost.ends_with('/') ? "" : "/");
}
std::vector<uint8_t> ConnectPHP(std::string_view cgi) {
    constexpr const char* kPlatforms[] = {"docomo", "softbank", "android", ""};
    std::string url = fmt::format("{}{}/gm{}/cgi/{}", host.Get(), kPlatforms[Config::APPLI_TYPE],
                                  Config::PID, cgi);
    // Throws if the answer has no first element.
    return Http::Connect({.url = url, .check = false}).at(0);
}

void AddLifeImage(const Ref<ResourceManager>& set) { lifeImages.push_back(set); }

void AllUnuseImage() {
    for (const auto& known : lifeImages)
        if (auto set = known.lock()) set->UnuseAllImages();
}

}  // namespace game::Lib
