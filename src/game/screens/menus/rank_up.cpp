/*
 * Celebrates a new rank with a picture that opens from its middle, confetti and two gains: coins
 * and room for residents. OnUpdate() counts frame_ and moves the confetti. OnDraw() works in two
 * stages, first the rays and then, from UNROLLS on, the title, plates and figures. The coins are
 * added by the function given to bonus_, while residents_ is merely shown here.
 */
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/economy/holdings.h"
#include "game/screens/debt.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

// A town has a new rank: shows a present, and the room for more residents.
class RankUp final : public SubForm {
  public:
    RankUp(int bonusCoins, int residents)
        : SubForm({.type = TYPE_RANK_UP, .right = SOFT_NONE, .window = WINDOW_NONE}),
          bonusCoins_(bonusCoins),
          residents_(residents) {}

  private:
    static constexpr int kWidth = 240, kHeight = 120;
    // The gains unroll for 10 frames from 15 on, so 25 is the moment when they are fully visible.
    // OnSelect() drops earlier presses, and a hasty one does not hide them.
    enum Frame { UNROLLS = 15, CAN_CLOSE = 25 };

    void OnInit() override {
        jingle_ = AppData::RESSOUND_SND_JINGLE_HAPPY;
        paper_.Start({0, 0, kWidth, kHeight});
    }
    void OnUpdate() override {
        frame_++;
        paper_.Update();
    }
    void OnSelect() override {
        if (frame_ >= CAN_CLOSE) Pop();
    }

    void OnDraw(Graphics& g) override {
        constexpr int RAYS = 13;
        SetOffsetPosCenter(g, kWidth, kHeight);
        int shown = Graph::Easing(0, kHeight, 10, frame_, -100);
        // The strip grows both ways from the middle: with shown at 60 it covers y 30 to 90 of the
        // 120.
        g.PushImageClip(0, (kHeight - shown) / 2, kWidth, shown);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, 0, 0, RAYS, 0);
        g.PopImageClip();
        paper_.Draw(g);
        // Leaves between two pairs of clip calls, so no clip stays open.
        if (frame_ < UNROLLS) return;
        Sprites().DrawSeb(g, 16, -20, RESCOM_SEB_TITLE_PLATE);
        Write(g, "おめでとう！", kWidth / 2, -3);
        // The title plate reaches above this clip and is therefore drawn before it. What follows
        // is uncovered from y 18 downwards.
        g.ClipRect(0, 18, kWidth, Graph::Easing(0, 96, 10, frame_ - UNROLLS, 0), true);
        // The plates at 52 and 124 have their middles at 84 and 156, each 36 pixels from the
        // middle of the form.
        DrawGain(g, 52, Sprites(), RESCOM_SEB_COIN_LARGE, Language::LT("<0> 入手", bonusCoins_));
        DrawGain(g, 124, Sprites(AppData::RSRES_GAME), RESGAME_SEB_ADD_RESIDENT_BUTTON,
                 Language::LT("<0>人追加", residents_));
        DrawChara(g, 26, 100, RESCOM2_SEB_CHARA_CHEER_R, loopCounter_, RESCOM2_IMG_WREN);
        DrawChara(g, kWidth - 26, 100, RESCOM2_SEB_CHARA_CHEER_L, loopCounter_,
                  RESCOM2_IMG_OLD_MAN);
        g.PopClip();
        GameView::AddTouch(ID_DLGCMD);
    }
    static void Write(Graphics& g, std::string_view text, int x, int y) {
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(text, x, y, AppData::ColorBlack, kMiddle);
    }
    static void DrawGain(Graphics& g, int x, ResourceManager& set, int seb, std::string_view text) {
        constexpr int PLATE = 276;
        Sprites().DrawSeb(g, x, 22, PLATE, 0);
        Rect box = GetSpriteRect(set, seb);  // to put its middle over the middle of the plate
        // The box may lie anywhere around the drawing point, so its middle is taken off. With
        // box.x -20 and width 50 that middle is at 5, and drawing at x + 27 brings it to x + 32.
        DrawSprite(g, set, seb, x + 32 - box.x - box.width / 2, 54 - box.y - box.height / 2,
                   {.frame = 0});
        Write(g, text, x + 32, 98);
    }

    int bonusCoins_, residents_;
    PaperStorm paper_;
    // The function reads bonusCoins_ through this, so the form must still exist when it runs.
    Debt bonus_{*this, [this] { AppData::AddCoin(bonusCoins_); }};
};

}  // namespace

SubFormRef CreateRankUp(int bonusCoins, int residentExtraNum) {
    return std::make_shared<RankUp>(bonusCoins, residentExtraNum);
}

}  // namespace game
