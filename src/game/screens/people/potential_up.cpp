/*
 * Plays the awakening as a timeline counted by frame_, which climbs to kEnd and stops there. The
 * figure grows while white builds up, then the flash and first texts appear, and last the new
 * level limit. Holding the select key speeds this up, and a selection closes the screen only at
 * the end. The repeating poses and the flash follow loopCounter_ instead, so they keep moving
 * after the timeline has stopped.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/entity.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/town/define.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// A person awakens: the figure jumps up in a flash. The maximum levels are higher now.
class PotentialUp final : public SubForm {
  public:
    // The level is read here, so it must already be raised when the screen is made. Level 1 stands
    // for no awakening, so level 4 gives 3 times. The person is not kept, but the job is held by
    // reference.
    PotentialUp(const Entity& who, const JobData& job, int gender)
        : SubForm({.type = TYPE_POTENTIAL_UP, .right = SOFT_NONE, .window = WINDOW_NONE}),
          job_(job),
          gender_(gender),
          times_(who.parameter()[Param::Potential].level() - 1) {}

  private:
    // The figure lands at 15, the limit text starts after 25, when the first texts have had their
    // 10 frames, and the screen can close at 40.
    static constexpr int kLanded = 15, kLimit = 25, kEnd = 40;

    void OnInit() override {
        paper_.Start();
        jingle_ = AppData::RESSOUND_SND_JINGLE_HAPPY;
    }
    void OnUpdate() override {
        constexpr int kHurry = 4;
        // With the key held, one update makes 4 steps, so 40 frames pass in 10 updates. The
        // confetti shares the loop and speeds up too, and it goes on after frame_ has reached
        // kEnd.
        for (int i = canvas_->GetKeyState() & KEY_SELECT ? kHurry : 1; i > 0; i--) {
            paper_.Update();
            frame_ = std::min(frame_ + 1, kEnd);
        }
    }
    void OnSelect() override {
        if (frame_ >= kEnd) Pop();
    }

    // Moves something up over some frames and fades it in.
    template <class DrawIt>
    void Rise(Graphics& g, int since, DrawIt draw) const {
        // With a start of 15, the first frame drawn is 16.
        if (frame_ <= since) return;
        int alpha = Graph::Easing(0, 255, 10, frame_ - since, -50);
        // The two weights add up to 255, so the drawing replaces the background gradually without
        // making the sum brighter.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        // One caller adds this offset and the other subtracts it, so the texts above and below the
        // figure both move 8 toward it.
        draw(Graph::Easing(0, 8, 10, frame_ - since, 100));
        g.PopRenderMode();
    }
    void OnDraw(Graphics& g) override {
        const GameView& view = GameView::GetInstance();
        int middle = view.GetGameWidth() / 2, top = view.GetGameHeight() / 2 - 120;
        g.PushOrigin(0, 0, false);
        DrawCurtain(g);
        if (frame_ > kLanded) DrawFlash(g, middle, top + 110, loopCounter_, 250);
        DrawFigure(g, middle, top + 126);
        g.SetColor(AppData::ColorWhite);
        Rise(g, kLanded, [&](int y) {
            g.PushFont(20);
            g.DrawStringBold(Language::LT("覚醒!!"), middle, top + 27 + y, Graphics::BLACK,
                             kMiddle);
            g.PopFont();
            g.DrawStringBold(Language::LT("<0>回目", times_), middle, top + 45 + y, Graphics::BLACK,
                             kMiddle);
        });
        Rise(g, kLimit, [&](int y) {
            g.DrawStringBold(Language::LT("レベルの上限 <0>UP!", Define::POTENTIAL_UP_LEVEL_LIMIT),
                             middle, top + 185 - y, Graphics::BLACK, kMiddle);
        });
        // The white grows over 6 frames, from 9 to 15, and is gone at 16, exactly when the flash
        // and the first texts begin.
        if (frame_ <= kLanded)
            DrawScreenFilter(g, AppData::ColorWhite, Graph::Easing(0, 255, 6, frame_ - 9, -100));
        DrawChara(g, middle - 92, view.GetGameHeight(), RESCOM2_SEB_CHARA_JUMP, loopCounter_,
                  RESCOM2_IMG_TOWNSWOMAN, 200);
        DrawChara(g, middle + 90, view.GetGameHeight(), RESCOM2_SEB_CHARA_JUMP, loopCounter_,
                  RESCOM2_IMG_WREN, 200);
        paper_.Draw(g);
        // The touch is registered as a key press while the timeline runs and as a command once
        // OnSelect would accept it.
        GameView::AddTouch(frame_ < kEnd ? ID_KEYPRESS : ID_DLGCMD);
        g.PopOrigin();
    }
    // At first the figure is a little larger than in the end.
    void DrawFigure(Graphics& g, int x, int y) const {
        constexpr float kOvershoot = 1.70158f;
        // u runs from -1 to 0 and stays at 0 after landing. The scale starts at 10, passes its
        // goal and settles at 200. At frame 9, for example, u is -0.4 and the scale is 218.
        float u = float(std::min(frame_, kLanded)) / kLanded - 1;
        int scale = int((u * u * ((kOvershoot + 1) * u + kOvershoot) + 1) * 190) + 10;
        int alpha = Graph::Easing(0, 255, kLanded, frame_, 0);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        // Until it lands the figure holds frame 0 of the waiting pose, and afterwards it cheers in
        // step with loopCounter_.
        bool landed = frame_ >= kLanded;
        DrawHuman(g, job_, gender_, x, y,
                  {.seb = landed ? Pose::CHEERS : Pose::WAITS,
                   .frame = landed ? loopCounter_ : 0,
                   .scale = scale});
        g.PopRenderMode();
    }

    const JobData& job_;
    int gender_, times_;
    PaperStorm paper_;
};

}  // namespace

SubFormRef CreatePotentialUp(Entity* entity, int dataId, int gender) {
    return std::make_shared<PotentialUp>(Deref(entity), Data::jobData.Get(dataId), gender);
}

}  // namespace game
