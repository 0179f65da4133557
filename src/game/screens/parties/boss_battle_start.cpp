/*
 * Plays the introduction of a boss battle along a fixed timeline. OnInit prepares the boss's words
 * and stops the music, OnUpdate advances frame_ and closes the screen at the end, and OnDraw
 * derives the stage to show from frame_. White covers the screen first, then the boss stands there
 * and speaks in a balloon, and at last it grows while it fades.
 */
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/monster_data.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/library_misc.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/matrix.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The screen turns white. The boss says something and moves towards the viewer.
class BossBattleStart final : public SubForm {
  public:
    explicit BossBattleStart(const MonsterData& boss)
        : SubForm({.type = TYPE_BOSS_BATTLE_START,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          boss_(boss) {}

  private:
    // Values of frame_. The balloon shows from 15 to 74. The 15 steps of the fade in DrawBoss
    // match kEnd - kFallsSilent, so these numbers must change together.
    static constexpr int kWhite = 10, kSpeaks = 15, kFallsSilent = 75, kEnd = 90;

    void OnInit() override {
        comment_.SetSize(186, 40);
        comment_.SetLineSpace(6);
        comment_.SetAnchor(kMiddle);
        comment_.SetColor(AppData::ColorBlack);
        comment_.SetSpeed(2500);
        comment_.SetText(Language::LT(boss_.bossComment));
        AppData::StopAllBGM();
    }
    void OnUpdate() override {
        // The test is for equality, so the sound starts once and not on each later frame.
        if (++frame_ == kWhite) AppData::PlaySe(AppData::RESSOUND_SND_JINGLE_BATTLEINTRO);
        // The text starts to advance at frame 26, 11 frames after the balloon began to open.
        if (frame_ > 25) comment_.Frame();
        // Frame 90 still belongs to the scene; the screen closes at 91.
        if (frame_ <= kEnd) return;
        Lib::ShowInterstitialAd();
        Pop();
    }

    void OnDraw(Graphics& g) override {
        int white = Graph::Easing(0, 255, kWhite, frame_, 100);
        DrawScreenFilter(g, AppData::ColorWhite, white);
        // Until the white is complete only the filter is drawn, so the boss never shows over the
        // screen behind.
        if (white < 255) return;
        SetOffsetPosCenter(g, 240, 0);
        bool giant = boss_.size == MonsterData::SIZE_XL;
        int feet = giant ? 75 : 30;
        DrawBoss(g, feet, giant);
        if (frame_ >= kSpeaks && frame_ < kFallsSilent) DrawComment(g, feet - (giant ? 180 : 90));
    }
    void DrawBoss(Graphics& g, int feet, bool giant) {
        constexpr int kBody = 1;  // without its shadow
        int half = MonsterData::IMAGE_HEIGHTS[boss_.size] / 2;
        int alpha = Graph::Easing(255, 0, 15, frame_ - kFallsSilent, 0);
        // Easing works in whole percent, so 100 to 300 becomes a scale of 1.0 to 3.0.
        float scale = float(Graph::Easing(100, 300, 15, frame_ - kFallsSilent, 0)) / 100;
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        g.PushMatrix(Matrix::Rotate(0, 0, 0).PostScale(scale, scale, 0, 0));
        // The origin lies half an image above the feet and the monster is drawn `half` below it.
        // The boss thus grows around the middle of its image, not from its feet.
        g.BeginLocalCoordination(120, feet - half);
        DrawMonster(g, boss_, 0, half,
                    {.seb = giant ? MonsterPose::GIANT : 0,
                     .dir = 2,
                     .frame = loopCounter_,
                     .layer = kBody});
        g.EndLocalCoordination();
        g.PopMatrix();
        g.PopRenderMode();
    }
    void DrawComment(Graphics& g, int y) {
        constexpr int kBalloon = 290;
        y += SwingUpDown(frame_ - 20);
        DrawSprite(g, Sprites(), kBalloon, 120, y,
                   {.scale = PopOut(frame_ - kSpeaks), .anchor = kMiddle});
        comment_.Draw(g, 27, y - 20);
    }

    static int PopOut(int frame) {  // scale in percent: too large, too small, then 100
        // Each stage starts at the value where the one before ended and subtracts its own first
        // frame, so the size does not jump.
        if (frame <= 4) return Graph::Easing(30, 110, 5, frame, 80);
        if (frame <= 6) return Graph::Easing(110, 95, 2, frame - 5, 80);
        if (frame <= 8) return Graph::Easing(95, 106, 2, frame - 7, 80);
        return Graph::Easing(106, 100, 7, frame - 9, 0);
    }
    // One swing there and back. Frames 0 to 5 run forward, 6 to 11 run back as 11 - frame, so
    // frame 8 gives the same as frame 3. Negative frames count as 0.
    static int SwingUpDown(int frame) {
        if (frame > 11) return 0;
        return int(Easing::CubicInOut(0, 3, 5, frame <= 5 ? std::max(frame, 0) : 11 - frame));
    }

    // Only a reference, so the monster data must outlive this screen.
    const MonsterData& boss_;
    TextLayout comment_{true, true};
};

}  // namespace

SubFormRef CreateBossBattleStart(const MonsterData& boss) {
    return std::make_shared<BossBattleStart>(boss);
}

}  // namespace game
