/*
 * Hatches an egg and plays the animation of its birth. The constructor takes what the drawing
 * needs from the egg; OnInit then hatches it, removes it from its room and saves, all before the
 * first step. From there on frame_ drives the scene: Step counts it and sets shaking and sounds,
 * while OnDraw derives light, rays, flash and name from the same number. The monster appears at
 * BORN, when the white filter is at its strongest.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/egg_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/entity.h"
#include "game/program/save_recorder.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/paper_storm.h"
#include "game/town/egg_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_pictures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

// An egg shakes and breaks, and a new monster comes out. The monster exists before the animation
// begins, so the player can close it early without losing anything.
class MonsterBorn final : public SubForm {
  public:
    // Data, rank and room are read here because OnInit destroys the egg. A negative monster id is
    // raised to 0, so the lookup uses entry 0.
    explicit MonsterBorn(Entity& egg)
        : SubForm({.type = TYPE_MONSTER_BORN, .right = SOFT_NONE, .offsetY = 13}),
          egg_(egg.egg().data()),
          monster_(Data::monsterData.Get(std::max(egg.egg().monsterDataId, 0))),
          rank_(egg.egg().rank),
          room_(egg.cell().parent),
          unborn_(&egg) {}

  private:
    // Updates since the beginning
    enum : int { FLASHES = 80, WHITE = 100, BORN = 115, FANFARE = 130, NAMED = 150, ENDS = 180 };

    void OnInit() override {
        winType_ = AppData::WINDOW_NONE;  // hides everything else
        paper_.Start();
        // Clears the member at once, so no pointer to the egg remains after it is destroyed below.
        Entity* egg = std::exchange(unborn_, nullptr);
        // If hatching fails, the form closes, and the egg is neither removed nor saved over. The
        // comma expression lets the void method return in the same statement.
        if (!egg || !EggSystem::Hatch(*egg, false)) return Pop(), void();
        CellSystem::DestroyChild(room_, egg);
        SaveRecorder::SaveGameOrTell();  // the monster exists, even if saving fails
    }
    void OnUpdate() override {
        constexpr int kHurry = 4;
        // While the select key is held, the scene runs four times as fast. It does so by repeating
        // Step instead of adding 4 to frame_, so the sounds tied to one exact number are not
        // skipped.
        for (int i = canvas_->CheckKeyState(KEY_SELECT) ? kHurry : 1; i > 0; i--) Step();
    }
    void Step() {
        constexpr int kKnocks = 56, kLastKnock = 88, kBursts = 95;
        frame_++;
        // Reset in each step, so the egg stands still before the shaking and after the birth.
        shake_ = {};
        if (frame_ >= BORN) {
            paper_.Update();
            if (frame_ == FANFARE) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
            return;
        }
        // Grows by 1 every 10 updates: 0 up to frame 19, 1 from 20, and 4 from 50 on.
        int strength = std::clamp((frame_ - 10) / 10, 0, 4);
        // The test also prevents a remainder by 0. At frame 53 strength is 4, which gives x = 1 -
        // 2 = -1 and y = 2 / 2 = 1. At strength 1 both results are 0, so the movement becomes
        // visible at frame 30.
        if (strength) shake_ = {frame_ % strength - strength / 2, frame_ / 2 % strength / 2};
        // Knocks at 56, 64, 72, 80 and 88.
        if (frame_ >= kKnocks && frame_ <= kLastKnock && (frame_ - kKnocks) % 8 == 0)
            AppData::PlaySe(AppData::RESSOUND_SND_SE_TEKKYO);
        if (frame_ == kBursts) AppData::PlaySe(AppData::RESSOUND_SND_SE_CAPSTONE_B_HP);
    }
    // Closes the form at any point of the scene, as the result is already settled in OnInit.
    void OnSelect() override { Pop(); }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        const GameView& view = GameView::GetInstance();
        int middle = view.GetGameWidth() / 2, top = view.GetGameHeight() / 2 - 130;
        g.PushOrigin(0, 0, false);
        bool born = frame_ >= BORN;
        int light = born ? 255 : Graph::Easing(255, 64, 15, frame_, -100);
        g.PushRenderMode(Graphics::OP_REPL, light, 255 - light);
        DrawCurtain(g);
        g.PopRenderMode();

        Pos egg{middle + shake_.x, top + 110 + shake_.y};
        // Before the birth this is the lower of two drawings of the egg. After it, the egg stays
        // with its other frame, and the monster is drawn over it.
        DrawEggMaterial(g, egg.x, egg.y, egg_, {.frame = born, .grass = true, .scale = 200});
        if (born) {
            DrawMonsterEx(g, monster_, middle, top + 100, {.frame = frame_, .scale = 100},
                          {.s = 200, .xl = 50});
        } else {
            DrawRays(g, middle, top + 100);
            // Drawn again without grass, so the rays come from behind the egg but lie over the
            // grass.
            DrawEggMaterial(g, egg.x, egg.y, egg_, {.scale = 200});
            if (frame_ >= FLASHES)
                DrawFlash(g, middle, top + 100, frame_,
                          Graph::Easing(10, 200, 30, frame_ - 90, -50),
                          Graph::Easing(0, 255, 20, frame_ - 90, -50));
        }
        // The white rises for 15 updates, which is BORN minus WHITE, and then fades for 30. The
        // change from egg to monster is hidden beneath it.
        if (frame_ >= WHITE)
            DrawScreenFilter(g, AppData::ColorWhite,
                             born ? Graph::Easing(255, 0, 30, frame_ - BORN, -100)
                                  : Graph::Easing(0, 255, 15, frame_ - WHITE, 100));
        if (frame_ > NAMED) DrawName(g, middle - 104, view.GetGameHeight() - 106);
        paper_.Draw(g);
        GameView::AddTouch(frame_ < ENDS ? ID_KEYPRESS : ID_DLGCMD);
        g.PopOrigin();
    }
    void DrawRays(Graphics& g, int x, int y) const {
        const GameView& view = GameView::GetInstance();
        // The width stays 3 up to frame 74, then becomes 4 at 75, 5 at 90 and 6 from 105 on.
        int width = std::clamp((frame_ - 15) / 15, 3, 6);
        // The first ray appears at frame 53 and another every 8 updates, up to five at 85.
        for (int i = 0; i < std::clamp((frame_ - 45) / 8, 0, 5); i++) {
            // A fixed step separates the rays, and loopCounter_ turns them all together.
            float angle = float(1719 * i + loopCounter_);
            g.DrawLine(x, y, float(x) + float(view.GetGameWidth()) * FastMath::Sin(angle),
                       float(y) + float(view.GetGameHeight()) * FastMath::Cos(angle), width,
                       AppData::Rgb(0xFF, 0xFF, 0xC0));
        }
    }
    void DrawName(Graphics& g, int x, int y) const {
        constexpr int kWidth = 208, kHeight = 100, kRare = 5;
        // The panel opens downwards by 5 pixels per update: 5 at frame 151, and the full 100 at
        // 170.
        g.ClipRect(x, y, kWidth, std::clamp(5 * (frame_ - NAMED), 0, kHeight), true);
        DrawSprite(g, Sprites(), RESCOM_SEB_TEXT_PANEL, x, y);
        TextLayout::Draw(g, AppData::LT("誕生!<br><0>", monster_.name), x, y, kWidth, kHeight,
                         AppData::ColorBrown, 6, kMiddle);
        g.PopClip();
        // Stars and fireworks wait until the panel is fully open. For rank 5 and above the
        // fireworks start with frame 1 at 171.
        if (frame_ <= NAMED + 20) return;
        DrawMonsterStarRank(g, x + 94, y + 8, rank_);
        if (rank_ >= kRare) DrawFireWorks(g, frame_ - NAMED - 20, x + 104, y + 19);
    }

    const EggData& egg_;
    const MonsterData& monster_;
    int rank_;
    // room_ is the parent of the egg's cell and is needed to remove the egg. unborn_ is set just
    // until OnInit.
    Entity *room_, *unborn_;
    Pos shake_;
    PaperStorm paper_;
};

}  // namespace

SubFormRef CreateMonsterBorn(Entity* egg) { return std::make_shared<MonsterBorn>(Deref(egg)); }

}  // namespace game
