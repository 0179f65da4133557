#include "game/common/form_manager.h"
#include "game/program/save_recorder.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/tapjoy_form.h"
#include "game/screens/sub_form.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Opens the offers. The realm is saved before that, because an offer can open another app.
class OfferDoor final : public SubForm {
  public:
    OfferDoor() : SubForm({.type = TYPE_TAPJOY, .right = SOFT_NONE}) { blur_ = false; }

  private:
    void OnUpdate() override {
        if (std::exchange(hasOpened_, true)) return void(Pop());
        SaveRecorder::SaveGameOrTell();
        TapjoyForm::ShowOfferwall();
    }

    bool hasOpened_ = false;
};

// Offers a video that pays diamonds if it is watched to its end. The town screen gives them to the
// player later.
class VideoDoor final : public SubForm {
  public:
    VideoDoor() : SubForm({.type = TYPE_TAPJOY, .right = SOFT_NONE}) { blur_ = false; }

  private:
    void OnInit() override {
        Await(MakeDialog("動画を最後まで見ると<br>ダイヤがもらえるよ!", "動画を見る\t閉じる"),
              [this](const SubForm& question) {
                  if (question.GetResult() != 0) return void(Pop());
                  isWatching_ = true;
                  MyTapjoy::GetInstance().ShowMovie();
              });
    }
    void OnUpdate() override {
        if (!isWatching_) return;
        switch (MyTapjoy::GetInstance().GetOfferState()) {
            case Tapjoy::OfferState::None:
                SaveRecorder::SaveGameOrTell();
                Pop();
                return;
            case Tapjoy::OfferState::Failed:
                isWatching_ = false;
                return Notice("通信に失敗しました", [this] { Pop(); });
            default:
                return;
        }
    }
    void OnBack() override {}
    void OnDraw(Graphics& g) override {
        if (isWatching_) formMan_->DrawLoading(g, 128, Graphics::BLACK, "Loading");
    }

    bool isWatching_ = false;
};

}  // namespace

SubFormRef CreateTapjoy(int contentType) {
    if (contentType == MyTapjoy::CONTENT_TYPE_MOVIE) return std::make_shared<VideoDoor>();
    return std::make_shared<OfferDoor>();
}

}  // namespace game
