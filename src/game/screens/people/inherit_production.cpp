/*
 * Plays the scene in which a pupil takes over abilities from a master. OnInit carries out the
 * inheritance and turns its results into lines of text; from then on Advance drives everything by
 * frame_, which counts from the start of the current step. Teaching lasts until all lines have
 * risen, then the result is shown, and a master who is no longer alive walks off in a third step.
 * Taps move from one step to the next, except during teaching, where holding the key speeds things
 * up.
 */
#include <algorithm>
#include <deque>

#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/balloon_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/tap_to_go_on.h"
#include "game/town/inherit_system.h"
#include "game/view/figures.h"
#include "game/view/fukidashi_system.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Shows the words of a person for a moment.
class Speech {
  public:
    // When there is no line for the situation, the time is set to 0. The speaker then counts as
    // silent, and this is what keeps Draw from using a null line_. New words replace those still
    // showing.
    void Say(BalloonFlags situation, int frames) {
        line_ = BalloonData::GetRandData(situation);
        frames_ = line_ ? frames : 0;
    }
    void Update() { frames_ = std::max(frames_ - 1, 0); }
    bool silent() const { return frames_ == 0; }
    void Draw(Graphics& g, int x, int y) const {
        constexpr int kFontSize = 9;
        if (!silent())
            FukidashiSystem::DrawFukidashi(g, x, y, Language::LT(line_->text), AppData::ColorBlue,
                                           kFontSize);
    }

  private:
    const BalloonData* line_ = nullptr;
    int frames_ = 0;
};

// A master teaches a pupil. The values have changed before the scene begins; it only shows them.
class InheritProduction final : public SubForm {
  public:
    // Job, gender and name are read now, while the master is there; the farewell needs them later.
    InheritProduction(Entity& master, Entity& pupil)
        : SubForm({.type = TYPE_INHERIT_PRODUCTION, .right = SOFT_NONE, .offsetY = 13}),
          master_(master),
          pupil_(pupil),
          job_(master.human().job()),
          gender_(master.human().gender),
          name_(master.human().name) {}

  private:
    enum Step { TEACHES, HAS_TAUGHT, LEAVES };
    static constexpr int kWarmUp = 40, kRise = 20;  // updates
    static constexpr int kPupilX = 76, kMasterX = 156, kGround = 140, kHeads = 74;

    struct Line {
        std::string text;
        bool isLevel;
        int frame = 0;
    };

    // Each result becomes one line: the levels if there are any, otherwise the experience. An
    // empty result is fine, and the teaching then simply takes its shortest time.
    void OnInit() override {
        for (auto [id, levels, exp] :
             world_->system<InheritSystem>().ExecuteInherit(master_, pupil_)) {
            std::string name = Language::LT(Param::Names[id]);
            lines_.push_back({levels > 0 ? Language::LT("<0> Lv <1>UP!", name, levels)
                                         : fmt::format("{} Exp +{}", name, exp),
                              levels > 0});
        }
        AppData::ReserveAutoSave();
    }

    // Hurrying repeats whole steps instead of adding 3 to frame_. Advance and Rise wait for exact
    // values such as frame_ == 20, which a larger stride could jump over.
    void OnUpdate() override {
        constexpr int kHurry = 3;
        bool hurries = step_ == TEACHES && canvas_->GetKeyState() & KEY_SELECT;
        for (int i = hurries ? kHurry : 1; i > 0; i--) Advance();
    }
    void OnSelect() override {
        // After each turn taps wait for more than 40 updates, so the text is fully unrolled and
        // the master has faded before anything can be skipped.
        if (step_ == TEACHES || frame_ <= kWarmUp) return;
        // A master who is still alive does not leave, and the scene ends after the result.
        if (step_ == HAS_TAUGHT && !game::IsAlive(&master_))
            Turn(LEAVES);
        else
            AppData::PopAllSubForms();
    }
    void Turn(Step step) {
        step_ = step;
        // All times within a step count from here, including the lock on taps in OnSelect.
        frame_ = 0;
    }

    void Advance() {
        frame_++;
        masterSays_.Update();
        pupilSays_.Update();
        // Rise comes before Teach, so the call that removes the last line can also end the
        // teaching.
        if (frame_ > kWarmUp && !lines_.empty()) Rise();
        if (step_ == TEACHES) Teach();
    }
    // One line at a time: it lives for 20 updates, with its sound halfway, and then makes room for
    // the next. Three lines starting at frame 41 are through at frame 100.
    void Rise() {
        constexpr int kHeard = 10;
        Line& line = lines_.front();
        if (line.frame == kHeard)
            AppData::PlaySe(line.isLevel ? AppData::RESSOUND_SND_SE_LVUP
                                         : AppData::RESSOUND_SND_SE_KIRAN1);
        if (++line.frame >= kRise) lines_.pop_front();
    }
    void Teach() {
        using enum BalloonFlags;
        // The 19 updates have run out by frame 20, just when the pupil begins, so the two
        // greetings do not overlap.
        if (frame_ == 1) masterSays_.Say(InheritTeachStart, 19);
        if (frame_ == 20) pupilSays_.Say(InheritLearnStart, 19);
        if (frame_ > kWarmUp && frame_ % 10 == 0) {
            Chat(masterSays_, InheritTeach);
            Chat(pupilSays_, InheritLearn);
        }
        // Both conditions matter: with no line or a single one the step ends at frame 61, with
        // three at frame 100.
        if (frame_ <= 60 || !lines_.empty()) return;
        Turn(HAS_TAUGHT);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        masterSays_.Say(InheritTeachEnd, 40);
        pupilSays_.Say(InheritLearnEnd, 40);
    }
    // Someone still speaking is not interrupted. The random part keeps the two from talking in a
    // fixed rhythm.
    static void Chat(Speech& speech, BalloonFlags situation) {
        if (speech.silent() && Random::Rand(2)) speech.Say(situation, 15 + Random::Rand(10));
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "継承中");
        DrawScene(g);
        DrawBox(g, 3, 148, 230, 66, {Rgb(0xD1, 0x98, 0x5C), Rgb(0xFC, 0xF4, 0xC8)});
        if (step_ == TEACHES)
            g.DrawString(Language::LT("能力伝承中") + std::string(size_t(frame_ / 20 % 4), '.'), 83,
                         174, kTopLeft, AppData::ColorBlack);
        else
            DrawResult(g);
        // Waiting lines have frame 0 and stay hidden, so nothing appears during the warm-up.
        if (!lines_.empty() && lines_.front().frame > 0) DrawLine(g, lines_.front());
        if (step_ == TEACHES)
            GameView::AddTouch(ID_KEYPRESS);
        else
            DrawTapToGoOn(g, loopCounter_);
    }
    void DrawResult(Graphics& g) {
        std::string text =
            step_ == HAS_TAUGHT
                ? Language::LT("能力を受け継いで<br>パラメータが上昇した!")
                : Language::LT("師匠<0>さんは<br>全ての役割を果たし<br>静かに去っていった", name_);
        // Unrolls the text from the top: at frame 20 the height is 66 * 20 / 40 = 33, half of the
        // box, and from frame 40 on it stays at 66.
        g.ClipRect(3, 148, 230, std::min(66, 66 * frame_ / kWarmUp), true);
        TextLayout::Draw(g, text, 3, 148, 230, 66, AppData::ColorBlack, 4, kMiddle);
        g.PopClip();
    }

    void DrawScene(Graphics& g) {
        constexpr int x = 2, y = 29, w = 232, h = 118, kSits = 44, kRight = 1;
        constexpr int kLine = 14;  // or one balloon would cover the other
        // Cuts off the master at the edge of the room when he walks out to the right.
        g.ClipRect(x, y, w, h, true);
        DrawSprite(g, Sprites(), RESCOM_SEB_MASTERS_ROOM, x, y);
        DrawHuman(g, pupil_, kPupilX, kGround,
                  {.seb = kSits, .dir = kRight, .frame = loopCounter_, .scale = 200});
        DrawMaster(g);
        pupilSays_.Draw(g, kPupilX, kHeads);
        masterSays_.Draw(g, kMasterX, kHeads - kLine);
        g.PopClip();
    }
    // Draws from the stored job and gender instead of the entity, which may no longer be alive.
    // When leaving, the figure moves 2 pixels per update and fades over 40, by which time it is at
    // 156 + 80 = 236, beyond the right edge of the room at 234.
    void DrawMaster(Graphics& g) {
        constexpr int kTeaches[] = {40, 196, 160, 36}, kLeft = 2, kRight = 1;
        bool leaves = step_ == LEAVES;
        bool shows = step_ == TEACHES && frame_ > kWarmUp;
        int alpha = leaves ? Graph::Easing(255, 0, kWarmUp, frame_, 0) : 255;
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawHuman(g, job_, gender_, kMasterX + (leaves ? 2 * frame_ : 0), kGround - 4,
                  {.seb = shows    ? kTeaches[frame_ / 20 % 4]
                          : leaves ? int(Pose::WALKS)
                                   : int(Pose::WAITS),
                   .dir = leaves ? kRight : kLeft,
                   .frame = loopCounter_,
                   .scale = 200});
        g.PopRenderMode();
    }
    // The line fades in during its first 5 updates and rises 8 pixels over its whole life of 20.
    void DrawLine(Graphics& g, const Line& line) {
        int alpha = Graph::Easing(0, 255, 5, line.frame, 0);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        g.PushFont(10);
        g.SetColor(AppData::ColorWhite);
        Lib::DrawStringBoldLite(g, line.text, winW_ / 2,
                                204 - Graph::Easing(0, 8, kRise, line.frame, 100),
                                line.isLevel ? AppData::ColorBlue : AppData::ColorBrown, kMiddle);
        g.PopFont();
        g.PopRenderMode();
    }

    Entity &master_, &pupil_;
    const JobData& job_;  // a copy, because the master may be gone
    const int gender_;
    const std::string name_;
    Step step_ = TEACHES;
    // The front is the line on display. Teaching cannot end before this is empty.
    std::deque<Line> lines_;  // gains of the pupil
    Speech masterSays_, pupilSays_;
};

}  // namespace

// Both must point to entities. The scene keeps references and does not own them.
SubFormRef CreateInheritProdction(Entity* master, Entity* pupil) {
    return std::make_shared<InheritProduction>(Deref(master), Deref(pupil));
}

}  // namespace game
