#include "game/view/library_misc.h"

#include <vector>

#include "app/adverts.h"
#include "app/canvas.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "graphics/resource_manager.h"
#include "host/morvo_plugin.h"

namespace game::Lib {

namespace {

// Where the stores have their pages; "<0>" is the package.
constexpr std::string_view kGooglePlayPage = "", kAmazonStorePage = "";
constexpr std::string_view kJapaneseEdition = "";
constexpr const char* kAdvert = "";

std::vector<ResourceManager*> lifeImages;

}  // namespace

void OpenGooglePlayBrowser(const std::string& package, const std::string& from,
                           const std::string& referrer) {
    if (kGooglePlayPage.empty()) return;
    std::string name = from.substr(from.rfind('.') + 1);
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
        InterstitialAd(kAdvert).Show();
    } catch (const std::exception& error) {
        Log::Info("advert", error);
    }
}

void AddLifeImage(ResourceManager& set) { lifeImages.push_back(&set); }

void AllUnuseImage() {
    for (ResourceManager* set : lifeImages) set->UnuseAllImages();
}

}  // namespace game::Lib
