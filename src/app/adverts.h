#pragma once

#include <string_view>

#include "host/morvo_plugin.h"

// Adverts from the provider of the host. Without a provider nothing is shown, and the strip takes
// no room.
namespace morvo {

class Graphics;

// Chooses the advert unit for the present language from "@ja 123 @en 456". A text without "@" is
// the unit for all languages.
std::string_view ChooseAdUnit(std::string_view units);

// The advert strip at the edge of the screen; config.h says where and how large.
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

// An advert over the whole screen, for a pause between two screens.
class InterstitialAd {
  public:
    enum State { None = -1, Load, Loaded, Showing, Closed };

    explicit InterstitialAd(std::string_view units);  // begins to load; throws without a unit
    State GetState() const { return State(Host::Get().FullScreenAdvertState(advert_)); }
    bool IsLoaded() const { return GetState() == Loaded || GetState() == Showing; }
    // Shows it when it has loaded, or after 20 seconds. Returns at once; the game goes on
    // meanwhile.
    void Show() const;
    static void DrawLoading(Graphics& g);  // tells the player that one is loading …
    static void DisableShowLoading();      // … until this is called

  private:
    Host::Advert advert_;
};

}  // namespace morvo
