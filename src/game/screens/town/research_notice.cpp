// Messages about research: a result, or a new subject.
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/research.h"
#include "game/data/research_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/entity.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/status.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/matrix.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The notice board of the laboratory slides in from the right.
class ResearchNotice final : public SubForm {
  public:
    // Copies the research, so the notice keeps the state of this moment even if the original goes
    // on.
    explicit ResearchNotice(const Research& research)
        : SubForm({.type = TYPE_RESEARCH_NOTICE, .right = SOFT_NONE, .window = WINDOW_NONE}),
          research_(research) {}

  private:
    static constexpr int kSlide = 10, kWidth = 214, kHeight = 96;

    void OnInit() override { AppData::PlaySe(AppData::RESSOUND_SND_SE_DECIDE); }
    // Stops at kSlide, which the other methods take as the sign that the board has arrived.
    void OnUpdate() override { frame_ = std::min(frame_ + 1, kSlide); }
    // A tap during the slide completes it, the next one closes the notice. Both branches are cast
    // to void because ?: needs a common type.
    void OnSelect() override { frame_ < kSlide ? void(frame_ = kSlide) : void(Pop()); }

    void OnDraw(Graphics& g) override {
        int width = GameView::GetInstance().GetGameWidth();
        int left = SetOffsetPosCenter(g, kWidth, kHeight)[0];
        // The origin is already at the final place, so just the distance to it is added: it
        // shrinks from width - left, with the board beyond the right edge, to 0. In a game 240
        // wide, a left of 13 gives 227 at the start.
        g.PushOrigin(Graph::Easing(width, left, kSlide, frame_, 80) - left, 0, true);
        Sprites(AppData::RSRES_GAME).DrawSeb(g, 0, 0, RESGAME_SEB_RESEARCH_NOTICE);
        TextLayout::Draw(g, Language::LT("研究室からのお知らせ"), 8, 2, 198, 22,
                         AppData::ColorBlack, 2, kMiddle);
        DrawResearchIcon(g, 32, 46, *research_.data(), kMiddle);
        g.PushFont(10);
        g.DrawString(research_.data()->name, kWidth / 2, 77, kMiddle, AppData::ColorBlack);
        // A researcher who no longer exists is left out; the board then shows the subject alone.
        if (const Entity* scholar = research_.researcher(); game::IsAlive(scholar))
            DrawScholar(g, *scholar);
        g.PopFont();
        g.PopOrigin();
        DrawTapToGoOn(g, loopCounter_);
    }
    void DrawScholar(Graphics& g, const Entity& scholar) const {
        if (frame_ == kSlide)  // high hats stand before it
            DrawFukidashiMini(g, "お、できた!", kWidth / 2, 43 + Bob(loopCounter_));
        DrawHuman(g, scholar, kWidth / 2, 68, {.dir = 2, .frame = loopCounter_});
        std::string who = Language::LT("<0>さん", scholar.human().name);
        if (const Entity* town = research_.town()) who = town->town().name + "  " + who;
        g.DrawString(who, kWidth / 2, 88, kMiddle, AppData::ColorBrown);
    }

    const Research research_;
};

// A panel flies in, turning, and shows the new subject.
class ResearchFind final : public SubForm {
  public:
    // Keeps a reference to the subject data, not to the research. research.data() must not be
    // null, and the data has to outlive the screen.
    explicit ResearchFind(const Research& research)
        : SubForm({.type = TYPE_RESEARCH_FIND, .right = SOFT_NONE, .window = WINDOW_NONE}),
          subject_(*research.data()) {}

  private:
    // The panel spins for 32 updates; the 30 after it are the time in which a copy of the panel
    // grows and fades in DrawSubject.
    static constexpr int kSpins = 32, kReveals = kSpins + 30, kWidth = 220, kHeight = 100;

    void OnInit() override { SetFrameRate(30, -1, false); }
    void OnUpdate() override { frame_++; }
    // Taps jump from one stage to the next: to the end of the spin at 32, to the end of the reveal
    // at 62, then out.
    void OnSelect() override {
        if (frame_ >= kReveals)
            Pop();
        else
            frame_ = frame_ < kSpins ? kSpins : kReveals;
    }

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, kWidth, kHeight);
        int since = frame_ - kSpins;
        float grown = Graph::Easing(0.f, 1.f, float(kSpins), float(frame_), -100.f);
        // The glow rises to 255 with the spin and drops to 0 within the next 10 updates, so the
        // spin ends at the brightest moment.
        int glow = since < 0 ? Graph::Easing(0, 255, kSpins, frame_, -100)
                             : Graph::Easing(255, 0, 10, since, 80);
        // 45 degrees per update make a full turn in 8. After 32 updates that is 1440 degrees, four
        // whole turns, so the fixed 0 follows without a jump. kSpins has to stay a multiple of 8
        // for this.
        float angle = since < 0 ? float(frame_ * 45 % 360) : 0;
        Matrix turned = Matrix::Rotate(angle, 0, 0).PostScale(grown, grown, 0, 0);
        DrawPanel(g, turned);
        g.PushRenderMode(Graphics::OP_ADD, glow, 255);
        DrawPanel(g, turned);
        g.PopRenderMode();
        if (since > 0) DrawSubject(g, since);
        DrawTapToGoOn(g, loopCounter_);
    }
    // Moves the local origin to the middle of the panel, so that turning and scaling happen around
    // its centre and not its corner.
    static void DrawPanel(Graphics& g, const Matrix& matrix) {  // centred
        g.PushMatrix(matrix);
        g.BeginLocalCoordination(kWidth / 2, kHeight / 2);
        DrawSprite(g, Sprites(), RESCOM_SEB_RESEARCH_PANEL, -kWidth / 2, -kHeight / 2);
        g.EndLocalCoordination();
        g.PopMatrix();
    }
    void DrawSubject(Graphics& g, int since) const {
        DrawResearchIcon(g, 26, 43, subject_, kMiddle);
        // A fading copy of the panel grows to one and a half times its size over 30 updates; at
        // glow 0 it is no longer drawn.
        if (int glow = Graph::Easing(255, 0, 30, since, 100); glow > 0) {
            float grown = Graph::Easing(1.f, 1.5f, 30.f, float(since), 100.f);
            g.PushRenderMode(Graphics::OP_ADD, glow, 255 - glow);
            DrawPanel(g, Matrix::Scale(grown, grown, 0, 0));
            g.PopRenderMode();
        }
        g.DrawString("新しい研究を発見!", kWidth / 2, 5, Graphics::ANCHOR_CENTER,
                     AppData::ColorBrown);
        auto write = [&](std::string_view text, int x, int y, int anchor) {
            g.DrawString(text, x, y, anchor | Graphics::ANCHOR_MIDDLE, AppData::ColorBlack);
        };
        write(subject_.name, 54, 43, Graphics::ANCHOR_LEFT);
        write(Language::LT("Lv.<0>", subject_.level()), 211, 43, Graphics::ANCHOR_RIGHT);
        TextLayout::Draw(g, subject_.findTermText, 6, 64, kWidth - 12, kMiddle, AppData::ColorBlack,
                         1, kMiddle);
    }

    const ResearchData& subject_;
};

}  // namespace

SubFormRef CreateResearchNotice(const Research& research) {
    return std::make_shared<ResearchNotice>(research);
}
SubFormRef CreateResearchFind(const Research& research) {
    return std::make_shared<ResearchFind>(research);
}

}  // namespace game
