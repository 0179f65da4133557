#include "game/economy/holdings.h"
#include "game/main/colors.h"
#include "game/main/sound.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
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

constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

// A town has risen: a present, and room for more people.
class RankUp final : public SubForm {
  public:
    RankUp(int bonusCoins, int residents)
        : SubForm(TYPE_RANK_UP), bonusCoins_(bonusCoins), residents_(residents) {}

  private:
    enum Frame { UNROLLS = 15, CAN_CLOSE = 25 };

    void OnInit() override { jingle_ = AppData::RESSOUND_SND_JINGLE_HAPPY; }
    void OnUpdate() override { frame_++; }
    void OnSelect() override {
        if (frame_ >= CAN_CLOSE) Pop();
    }
    void OnFinish() override { AppData::AddCoin(bonusCoins_); }

    void OnDraw(Graphics& g) override {
        constexpr int WHEEL = 12, RAYS = 13, FOLK = 14;  // in the set event
        SetOffsetPosCenter(g, 240, 200);
        ResourceManager& pictures = Sprites(AppData::RSRES_EVENT);
        DrawSprite(g, pictures, WHEEL, 120, 0, {.anchor = kMiddle});
        DrawSprite(g, pictures, RAYS, 120, 10, {.frame = 0, .scale = 50, .anchor = kMiddle});
        DrawSprite(g, pictures, FOLK, 120, 98, {.anchor = kMiddle});
        if (frame_ < UNROLLS) return;
        g.ClipRect(15, 49, 208, float(Graph::Easing(0, 100, 10, frame_ - UNROLLS, 0)), true);
        Write(g, "おめでとう！", 120, 60);
        DrawGain(g, 60, Sprites(), RESCOM_SEB_COIN_LARGE, Language::LT("<0> 入手", bonusCoins_));
        DrawGain(g, 124, Sprites(AppData::RSRES_GAME), RESGAME_SEB_ADD_RESIDENT_BUTTON,
                 Language::LT("<0>人追加", residents_));
        DrawChara(g, 34, 141, 43, loopCounter_, 28);
        DrawChara(g, 204, 141, 44, loopCounter_, 38);
        g.PopClip();
        GameView::AddTouch(ID_DLGCMD);
    }
    static void Write(Graphics& g, std::string_view text, int x, int y) {
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(text, x, y, AppData::ColorBlack, kMiddle);
    }
    static void DrawGain(Graphics& g, int x, ResourceManager& set, int seb, std::string_view text) {
        constexpr int PLATE = 276;
        Sprites().DrawSeb(g, float(x), 70, PLATE, 0);
        DrawSprite(g, set, seb, float(x + 32), 100, {.frame = 0, .anchor = kMiddle});
        Write(g, text, x + 32, 126);
    }

    int bonusCoins_, residents_;
};

}  // namespace

SubFormRef CreateRankUp(int bonusCoins, int residentExtraNum) {
    return std::make_shared<RankUp>(bonusCoins, residentExtraNum);
}

}  // namespace game
