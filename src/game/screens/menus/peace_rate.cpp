/*
 * Slides a small panel in from the top, counts the peace rate up to its new value and slides the
 * panel out to the left. OnUpdate() is a chain of steps joined by Go(), and OnDraw() places panel,
 * text and king from step_, frame_ and the two x positions. The king steps are taken when rate_
 * has reached kPeaceEverywhere, and then the world domination screen is pushed at the end.
 * PeaceText() also serves the realm information window.
 */
#include "game/screens/menus/peace_rate.h"

#include "game/common/colors.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/world.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/view/figures.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// Shows which part of the island is at peace after another area was won. After the last area the
// ruler walks across the screen.
class PeaceRate final : public SubForm {
  public:
    explicit PeaceRate(int raise)
        : SubForm({.type = TYPE_PEACE_RATE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          raise_(raise) {}

  private:
    enum Step { FADE_IN, WAIT, KING_ENTER, KING_WALK, KING_EXIT, FADE_OUT };

    void OnInit() override {
        // The drawing treats this rate as already raised. Without an ostrel entity it stays 0 and
        // the king steps are left out.
        if (const Entity* realm = world_->ostrelEntity()) rate_ = realm->ostrel().peaceRate;
    }
    void OnUpdate() override {
        switch (step_) {
            case FADE_IN:
                if (++frame_ >= 36) Go(WAIT);
                return;
            case WAIT:
                if (++frame_ >= 46) Go(rate_ >= kPeaceEverywhere ? KING_ENTER : FADE_OUT);
                return;
            case KING_ENTER:
                if (++kingX_ >= 46) Go(KING_WALK);
                return;
            case KING_WALK:
                // The king keeps his walking pose at x 46 while both texts move left, one pixel
                // per update.
                if (--textX_ <= -90) Go(KING_EXIT);
                return;
            case KING_EXIT:
                if (++kingX_ >= 108) Go(FADE_OUT);
                return;
            case FADE_OUT:
                // The 20 frames match the slide in OnDraw(), so the panel has finished moving when
                // the form closes.
                if (++frame_ <= 20) return;
                if (rate_ >= kPeaceEverywhere) Push(CreateWorldDomination());
                Pop();
        }
    }
    void Go(Step step) { step_ = step, frame_ = 0; }

    void OnDraw(Graphics& g) override {
        constexpr int kPanel = 191;
        int x = step_ == FADE_OUT ? Graph::Easing(1, -98, 20, frame_, -80) : 1;
        int y = step_ == FADE_IN ? Graph::Easing(-60, 24, 35, frame_, 80) : 24;
        g.PushOrigin(0, 0, false);
        Sprites().DrawSeb(g, x, y, kPanel);
        g.PushFont(10);
        g.DrawString("世界の平和度", x + 48, y + 13, kMiddle, AppData::ColorWhite);
        // Cuts king and texts off at the panel. His x runs from -30 to 108, and both ends lie
        // outside the visible 3 to 96.
        g.ClipRect(x + 3, y + 29, 93, 29, true);
        const Entity* king = OstrelSystem::GetKing(*world_);
        if (king && step_ >= KING_ENTER && step_ <= KING_EXIT)
            DrawHuman(g, *king, x + kingX_, y + 57, {.seb = Pose::WALKS, .frame = loopCounter_});
        // With rate_ 5000 and raise_ 250 the figure climbs from 47.50% to 50.00%. FADE_IN ends
        // before the 30 frames are over, but the next step shows rate_ itself, so the final figure
        // is exact.
        int shown =
            step_ == FADE_IN ? Graph::Easing(rate_ - raise_, rate_, 30, frame_ - 10, 100) : rate_;
        g.DrawString("+" + PeaceText(raise_), x + 57 + textX_, y + 47, Graphics::ANCHOR_LEFT,
                     AppData::ColorWhite);
        g.PushFont(16);
        g.DrawString(PeaceText(shown), x + 48 + textX_, y + 39, kMiddle, AppData::ColorWhite);
        g.PopFont();
        g.PopClip();
        g.PopFont();
        g.PopOrigin();
    }

    int raise_, rate_ = 0;  // in units of 1/10000
    Step step_ = FADE_IN;
    int kingX_ = -30, textX_ = 0;
};

}  // namespace

std::string PeaceText(int rate) { return fmt::format("{:.2f}%", float(rate) / 100); }

SubFormRef CreatePeaceRate(int raiseRate) { return std::make_shared<PeaceRate>(raiseRate); }

}  // namespace game
