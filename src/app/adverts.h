#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "host/morvo_plugin.h"

// Advertisements from the provider of the host. Without a provider nothing is shown, and the strip
// has no height.
namespace morvo {

class Graphics;

// Chooses the advertisement unit for the current language from a text like "@ja 123 @en 456". A
// text without "@" is the unit for all languages.
std::string_view ChooseAdUnit(std::string_view units);

// The strip for advertisements at the edge of the screen. config.h defines its place and size.
class AdMobView {
  public:
    AdMobView();
    ~AdMobView();
    AdMobView(const AdMobView&) = delete;

    bool Exists() const { return advert_ != 0; }
    void Start() { Host::Get().StartBanner(advert_); }
    bool IsStart() const { return Host::Get().IsBannerStarted(advert_); }
    bool IsLoad() const { return Host::Get().IsBannerLoaded(advert_); }
    static int GetAdHeight() { return AdMobPlugin::GetAdHeight(Config::AD_SIZE); }

  private:
    Host::Advert advert_;
};

// An advertisement on the whole screen, for a pause between two screens.
class InterstitialAd {
  public:
    enum class State { None = -1, Load, Loaded, Show, Close };

    void SetAdUnitId(std::string_view units) { adUnitId_ = ChooseAdUnit(units); }
    bool Load();  // false: there is none. Throws without a unit.
    State GetState() const;
    bool IsLoaded() const { return GetState() == State::Loaded || GetState() == State::Show; }
    // Shows it when it has loaded, or after 20 seconds. Returns immediately, and the game
    // continues.
    void Show();
    void Dispose() { advert_ = 0; }
    static void DrawLoading(Graphics& g);  // tells the player that one is loading …
    static void DisableShowLoading();      // … until this is called

  private:
    std::optional<std::string> adUnitId_;
    Host::Advert advert_ = 0;
};

}  // namespace morvo
