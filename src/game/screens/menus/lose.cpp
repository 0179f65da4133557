#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace game {
namespace {

// The town hall was destroyed. Shows what the realm loses.
class Lose final : public SubForm {
  public:
    explicit Lose(std::string_view townName)
        : SubForm({.type = TYPE_LOSE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          townName_(townName) {}

  private:
    void OnInit() override { jingle_ = AppData::RESSOUND_SND_JINGLE_SAD; }
    // Taps from the fight must not close the screen before the player has read it.
    void OnSelect() override {
        constexpr int kToRead = 20;
        if (loopCounter_ >= std::max(LastFrame(), kToRead)) Pop();
    }
    static int LastFrame() {
        return Deref(Sprites(AppData::RSRES_COM2).seb[RESCOM2_SEB_LOSE].get()).GetMaxFrame() - 1;
    }
    void OnDraw(Graphics& g) override {
        constexpr int kClosedEyes = 2 * 32 + 1, kHead = 5, kFace = 30;
        constexpr int kWidth = 208;
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        DrawScreenFilter(g, AppData::ColorBlack, alpha / 2);
        SetOffsetPosCenter(g, kWidth, 133);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        ResourceManager& pictures = Sprites(AppData::RSRES_COM2);
        pictures.DrawSeb(g, (kWidth - 240) / 2, 37, RESCOM2_SEB_LOSE,
                         std::min(loopCounter_, LastFrame()));
        Sprites().DrawSeb(g, 0, 0, RESCOM_SEB_TITLE_PLATE);
        Sprites().DrawSeb(g, 0, 103, RESCOM_SEB_TITLE_PLATE);
        g.DrawImage(pictures.GetImage(RESCOM2_IMG_WREN), 7, 0, kClosedEyes, kHead, kFace, kFace);
        g.DrawImage(pictures.GetImage(RESCOM2_IMG_TOWNSMAN), 173, 0, kClosedEyes, kHead, kFace,
                    kFace);
        g.DrawString(townName_, kWidth / 2, 15, kMiddle, AppData::ColorWhite);
        g.DrawString(Language::LT("蓄えていた資源が半減した…"), kWidth / 2, 118, kMiddle,
                     AppData::ColorWhite);
        g.PopRenderMode();
        DrawTapToGoOn(g, loopCounter_);
    }

    std::string townName_;
};

}  // namespace

SubFormRef CreateLose(std::string_view townName) { return std::make_shared<Lose>(townName); }

}  // namespace game
