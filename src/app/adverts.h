#pragma once

#include <string_view>

#include "host/morvo_plugin.h"

// Adverts of a provider that the host knows. Without one there is nothing to see, and the strip
// takes no room.
namespace morvo {

class Graphics;

// One unit for everybody, or one for each language: "@ja 123 @en 456".
std::string_view ChooseAdUnit(std::string_view units);

// The strip at the edge of the screen, as the settings want it.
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

// One over the whole screen, for a pause between two screens.
class InterstitialAd {
  public:
    enum State { None = -1, Load, Loaded, Showing, Closed };

    explicit InterstitialAd(std::string_view units);  // begins to load; throws without a unit
    State GetState() const { return State(Host::Get().FullScreenAdvertState(advert_)); }
    bool IsLoaded() const { return GetState() == Loaded || GetState() == Showing; }
    // As soon as it has loaded, but no later than in 20 seconds; the game goes on meanwhile.
    void Show() const;
    static void DrawLoading(Graphics& g);  // tells that one is awaited …
    static void DisableShowLoading();      // … unless nobody shall know

  private:
    Host::Advert advert_;
};

}  // namespace morvo
