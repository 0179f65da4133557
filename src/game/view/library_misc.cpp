#include "game/view/library_misc.h"

#include <vector>

#include "app/adverts.h"
#include "app/canvas.h"
#include "base/string_util.h"
#include "game/main/app_data.h"
#include "graphics/resource_manager.h"
#include "host/morvo_plugin.h"

namespace game::Lib {

namespace {

// Where the stores have their pages; "<0>" is the package.
constexpr std::string_view GOOGLE_PLAY_PAGE = "", AMAZON_STORE_PAGE = "";
constexpr std::string_view JAPANESE_EDITION = "";
constexpr const char* ADVERT = "";

std::vector<ResourceManager*> lifeImages;

}  // namespace

void OpenGooglePlayBrowser(const std::string& package, const std::string& from,
                           const std::string& referrer) {
    if (GOOGLE_PLAY_PAGE.empty()) return;
    std::string name = from.substr(from.rfind('.') + 1);
    Canvas::OpenBrowser(StringUtil::Replace(GOOGLE_PLAY_PAGE, package) +
                        "&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad%26utm_content%3D" +
                        name + "_" + referrer + "%26utm_campaign%3Dbanner");
}

void OpenAmazonStoreBrowser(const std::string& package) {
    if (!AMAZON_STORE_PAGE.empty())
        Canvas::OpenBrowser(StringUtil::Replace(AMAZON_STORE_PAGE, package));
}

void ShowInterstitialAd() {
    if (JAPANESE_EDITION.empty() || MorvoPlugin::GetPackageName() != JAPANESE_EDITION ||
        AppData::IsJp())
        return;
    InterstitialAd(ADVERT).Show();
}

void AddLifeImage(ResourceManager& set) { lifeImages.push_back(&set); }

void AllUnuseImage() {
    for (ResourceManager* set : lifeImages) set->UnuseAllImages();
}

}  // namespace game::Lib
