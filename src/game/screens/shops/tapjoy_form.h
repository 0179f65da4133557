#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "base/ref.h"
#include "game/common/my_form_base.h"

namespace morvo {
class ResourceManager;
}
namespace game {
class LoadingBanner;

// Screens for offers: the diamonds that they have given, a wait until the player has closed the
// offers, and news about offers that give more for some time.
class TapjoyForm final : public MyFormBase {
  public:
    static constexpr int FORMID_TAPJOY = 907;
    enum Type {
        TYPE_GET_TAP_JOY,
        TYPE_OFFERWALL,
        TYPE_MOVIEAD,
        TYPE_FREEMOVIE,
        TYPE_CURRENCYSALE,
    };

    explicit TapjoyForm(Type type, std::string text = "");
    ~TapjoyForm() override;

    bool Init() override;
    bool Update() override;
    void Draw(morvo::Graphics& g) override;
    bool CheckMainWindow() const override { return false; }
    bool ProcessBackKey() override;
    std::string TypeName() const override { return "TapjoyForm"; }

    // These open the form if it is not open already.
    static void ShowOfferwall();
    static void ShowMovieAd() { Open(TYPE_MOVIEAD); }
    static void ShowFreeMovie() { Open(TYPE_FREEMOVIE); }
    static void ShowCurrencySale(std::string_view value);  // "currencysale_TEXT"
    static bool AcquireBalance();                          // true: there are diamonds to give
    static bool AlreadyTapjoyForm(Type type);

  private:
    static bool Open(Type type, std::string text = "");
    bool IsReport() const { return type_ == TYPE_GET_TAP_JOY || type_ == TYPE_CURRENCYSALE; }
    bool WaitForContent();
    bool UpdateReport();
    void DrawReport(morvo::Graphics& g) const;

    const Type type_;
    const std::string text_;  // text about the sale
    int balance_ = 0;         // diamonds to give
    int frame_ = 0;
    bool hasAsked_ = false;                  // an offer was requested
    Ref<morvo::ResourceManager> pictures_;   // for reports
    std::unique_ptr<LoadingBanner> banner_;  // visible while it waits
};

}  // namespace game
