#include <algorithm>

#include "base/coordinate.h"
#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/gacha_prize.h"
#include "game/data/job_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/screens/debt.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/town/promotion.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The ruler gets the next rank: he spins faster and faster in a growing light. When the light
// fades, his new figure appears.
class KingRankUp final : public SubForm {
  public:
    explicit KingRankUp(Entity& king)
        : SubForm({.type = TYPE_KING_RANK_UP,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_FULL}),
          king_(king) {}

  private:
    static constexpr int kWidth = 208, kFront = 2, kLight = 20, kSpins = 60, kCanClose = 30;

    void OnInit() override {
        text_.SetAnchor(kMiddle);
        text_.SetColor(AppData::ColorBrown);
        text_.SetLineSpace(12);
        text_.SetSize(kWidth, 100);
        text_.SetText(Language::LT("おや…? 王様の様子が…"));
        paper_.Start();
    }
    void OnUpdate() override {
        frame_++;
        text_.Frame();
        if (promoted_) return paper_.Update();
        if (++sinceTurn_ >= Graph::Easing(10, 1, 20, frame_, 0)) {
            sinceTurn_ = 0;
            dir_ = (dir_ + 1) % Direction::END;
        }
        if (text_.IsEnd() && frame_ > kSpins) promotion_.Give();
    }
    void Promote() {
        promoted_ = true;
        if (!game::IsAlive(&king_)) return;
        PromoteKing(king_);
        const HumanComponent& human = king_.human();
        text_.SetText(
            human.name + "<br>" +
            Language::LT("<0>ランクになった!", GachaPrize::RANK_ALPHABETS[human.job().rank]));
        text_.Reset();
        frame_ = 0;
        dir_ = kFront;
        AppData::PlaySe(AppData::RESSOUND_SND_SE_CAPSTONE_B_HP);
    }
    bool Waits() const { return promoted_ && text_.IsEnd() && frame_ > kCanClose; }
    void OnSelect() override {
        if (Waits()) Pop();
    }

    void OnDraw(Graphics& g) override {
        constexpr int kBelowTitle = 54;
        const GameView& view = GameView::GetInstance();
        int middle = view.GetGameWidth() / 2, height = view.GetGameHeight();
        int left = middle - kWidth / 2;
        g.PushOrigin(0, 0, false);
        DrawCurtain(g);
        DrawHuman(g, king_, middle, height / 2 + 20,
                  {.dir = dir_, .frame = loopCounter_, .scale = 300});
        DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, middle,
                   std::max(height / 2 - 120, kBelowTitle),
                   {.frame = king_.human().job().rank, .anchor = Graphics::ANCHOR_CENTER});
        DrawScreenFilter(g, AppData::ColorWhite,
                         promoted_ ? Graph::Easing(255, 0, 30, frame_, -100)
                                   : Graph::Easing(0, 255, 15, frame_ - kLight, 100));
        paper_.Draw(g);
        Sprites().DrawSeb(g, left, 17, RESCOM_SEB_TITLE_PLATE);
        g.DrawString("王様ランクアップ!", middle, 34, kMiddle, AppData::ColorWhite);
        Sprites().DrawSeb(g, left, height - 110, RESCOM_SEB_TEXT_PANEL);
        text_.Draw(g, left, height - 110);
        if (Waits()) DrawTapToGoOn(g, loopCounter_);
        g.PopOrigin();
    }

    Entity& king_;
    bool promoted_ = false;
    int dir_ = kFront, sinceTurn_ = 0;
    TextLayout text_{true, true};
    PaperStorm paper_;
    Debt promotion_{*this, [this] { Promote(); }};
};

}  // namespace

SubFormRef CreateKingRankUp(Entity* king) { return std::make_shared<KingRankUp>(Deref(king)); }

}  // namespace game
