/*
 * Picks the advertisement unit for the language and passes banners and full-screen advertisements
 * to the host. A full-screen one is loaded first and then shown. If Show comes too early, a job
 * waits for the loading, and meanwhile DrawLoading draws a notice as long as the shared counter is
 * above zero.
 */
#include "app/adverts.h"

#include <stdexcept>

#include "app/application.h"
#include "base/clock.h"
#include "base/config.h"
#include "base/text.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace morvo {
namespace {

int awaited = 0;        // advertisements for the whole screen that are still loading
bool isHidden = false;  // … without a message for the player

}  // namespace

std::string_view ChooseAdUnit(std::string_view units) {
    if (units.find('@') == units.npos) return units;
    constexpr size_t kTag = 3;
    size_t at = units.find(Language::Japanese() ? "@ja" : "@en");
    if (at == units.npos) return "";
    // The unit is a view into the same text, so equal starts mean that no space follows the tag.
    // From "@ja 123 @en 456" the Japanese rest is " 123 @en 456", and the cut below leaves "123".
    std::string_view rest = units.substr(at + kTag), unit = Trim(rest);
    // Another tag that only starts with the same letters.
    if (rest.empty() || unit.data() == rest.data()) return "";
    return unit.substr(0, unit.find_first_of(" \t\r\n@"));
}

AdMobView::AdMobView()
    : advert_(Config::ADMOB_ENABLE
                  ? Host::Get().CreateBanner(Config::AD_SIZE,
                                             std::string(ChooseAdUnit(Config::AD_UNIT_ID)),
                                             Config::AD_LOCATION)
                  : 0) {}

AdMobView::~AdMobView() {
    if (Exists()) Host::Get().RemoveBanner(advert_);
}

bool InterstitialAd::Load() {
    if (!adUnitId_) throw std::invalid_argument("広告IDが未設定");
    advert_ = Host::Get().LoadFullScreenAdvert(*adUnitId_);
    return advert_ != 0;
}

InterstitialAd::State InterstitialAd::GetState() const {
    return advert_ ? State(Host::Get().FullScreenAdvertState(advert_)) : State::None;
}

void InterstitialAd::Show() {
    constexpr int kPause = 10, kPatience = 20'000;
    // Works on a copy, because the job goes on after Show has returned. The copy is made before
    // advert_ is cleared below, so it still has the advertisement.
    auto wait = [advert = *this] {
        for (int ms = 0; ms < kPatience && advert.GetState() == State::Load; ms += kPause)
            Jobs::Sleep(kPause);
    };
    bool isLoading = GetState() == State::Load;
    // The object gives up the advertisement, so a second Show without a new Load does nothing.
    Host::Advert advert = std::exchange(advert_, 0);
    if (!advert) return;
    if (!isLoading) return Host::Get().ShowFullScreenAdvert(advert);
    // Only the first of several waiting advertisements brings the notice back. A later one leaves
    // it hidden.
    if (awaited++ == 0) isHidden = false;
    auto show = [advert] {
        awaited--;
        Host::Get().ShowFullScreenAdvert(advert);
    };
    Start(Job<void>{.fetch = wait, .apply = show});
}

void InterstitialAd::DisableShowLoading() { isHidden = true; }

void InterstitialAd::DrawLoading(Graphics& g) {
    if (awaited == 0 || isHidden) return;
    float scale = g.GetScale(), ratio = IApplication::GetCurrentApp().GetScaleRatio();
    g.Scale(ratio);
    g.PushFont(10);
    std::string text = Language::LT("広告読み込み中");
    // Measured with all three dots, so the box stays still while the number of dots changes each
    // 200 ms.
    float w = g.StringWidthF(text + "..."), h = float(g.GetFont().GetHeight());
    // Scales are in percent: a target 960 wide at ratio 200 has 480 units, and the text is centred
    // in them.
    float x = (float(g.GetTargetWidth()) * 100 / ratio - w) / 2;
    float y = (float(g.GetTargetHeight()) * 100 / ratio - h) / 2;
    text.append(size_t(Clock::ElapsedMs() / 200 % 4), '.');
    g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    g.FillRect(x - 12, y - 2, w + 24, h + 4, Graphics::BLACK);
    g.PopRenderMode();
    g.SetColor(Graphics::WHITE);
    g.DrawRect2(x - 13, y - 3, w + 26, h + 6);
    g.DrawString(text, x, y);
    g.PopFont();
    g.Scale(scale);
}

}  // namespace morvo
