/*
 * Plays the opening of a chest: each prize rises out of it, and a valuable or a job can follow
 * with a scene of its own before the next prize comes. `shown_` picks the prize and `show_` the
 * scene, while three counters time them: `frame_` the rise, `frame2_` the second scene and
 * `closing_` its end. Taps in OnSelect and the counting in OnUpdate both lead to Next, which
 * resets the state and moves on or closes the form. OnDraw picks the picture from that same state.
 */
#include "game/ai/treasure.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/treasure_info.h"
#include "game/data/valuable_data.h"
#include "game/program/save_recorder.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/prizes.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/unplaced_goods.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Things come out of a chest one by one. They belong to the player before the animation starts.
class TreasureBoxOpen final : public SubForm {
  public:
    TreasureBoxOpen(std::string_view title, std::queue<TreasureResult> results)
        : SubForm({.type = TYPE_TREASURE_BOX_OPEN, .right = SOFT_NONE, .window = WINDOW_NONE}),
          title_(title) {
        // Taken from the front, so the prizes are shown in the order of the queue.
        for (; !results.empty(); results.pop()) prizes_.push_back(results.front());
    }

  private:
    enum Show { PRIZE, VALUABLE, JOB };
    // kRisen is compared with `frame_`, kShown with `frame2_` and kClosing with `closing_`. The
    // box in DrawText is also complete at frame 40, so change the two together.
    static constexpr int kRisen = 40, kShown = 30, kClosing = 10;

    // Must not be called for an empty chest, which is why OnSelect and OnDraw test `prizes_`
    // first.
    const TreasureResult& prize() const { return prizes_[shown_]; }

    void OnInit() override {
        // One unfound job is enough to set the flag. Without it a job prize gets no scene of its
        // own, and the tap leads straight to the next prize.
        for (const TreasureResult& prize : prizes_)
            if (prize.Info.DataType == DataTypes::Job)
                newJob_ |= Data::jobData.Get(prize.Info.DataId).isUnfound();
        unplaced_.Open(prizes_);
        unplaced_.AskWhere();
        tellAboutGoods_ = Toast::Hold();
        SaveRecorder::SaveGameOrTell();
    }

    void OnSelect() override {
        if (prizes_.empty()) return Pop(), void();
        if (show_ != PRIZE) {
            // The scene has to stand for more than 30 frames before a tap can end it. Further taps
            // while it closes do not restart the count.
            if (closing_ < 0 && frame2_ > kShown) closing_ = 0;
        } else if (frame_ <= kRisen) {
            // The first tap only completes the rise. A tap at frame 12 jumps to 40, so the sound
            // of frame 20 is left out, and the next step needs another tap after frame 40.
            frame_ = kRisen;
        } else if (int type = prize().Info.DataType; type == DataTypes::Job && newJob_) {
            show_ = JOB, frame2_ = 0;
        } else if (type == DataTypes::Valuable) {
            show_ = VALUABLE, frame2_ = 0;
        } else {
            Next();
        }
    }
    void OnFinish() override { TellAboutGoods(); }
    // Why some of the prizes have to wait is told once the player has seen them.
    void TellAboutGoods() {
        // The function is emptied before the call, so it runs once although both OnUpdate and
        // OnFinish come here. OnFinish covers a form that closes early and an empty chest, for
        // which the test in OnUpdate does not hold.
        if (auto tell = std::exchange(tellAboutGoods_, {})) tell();
    }
    void OnUpdate() override {
        // Nothing moves until the counter passes 5, the moment at which DrawRising switches the
        // picture of the first chest.
        if (loopCounter_ > 5) frame_++, frame2_++;
        if (shown_ + 1 == prizes_.size() && frame_ > kRisen) TellAboutGoods();
        // -1 means that nothing is closing. After a tap sets 0, the tenth update calls Next.
        if (closing_ >= 0 && ++closing_ >= kClosing) return Next();
        if (frame_ == 20) AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
    }
    void Next() {
        closing_ = -1;
        show_ = PRIZE;
        frame_ = 0;
        // On the last prize the index stays in range, so prize() still works if the form is drawn
        // again.
        if (shown_ + 1 < prizes_.size()) return void(shown_++);
        Pop();
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, 240, 240);
        if (prizes_.empty()) {
            DrawText(g, "宝箱はからっぽでした", "");
        } else if (show_ == JOB) {
            DrawFindingJob(g, Data::jobData.Get(prize().Info.DataId), 0, 88, frame2_);
        } else if (show_ == VALUABLE) {
            DrawValuableFound(g, Data::valuableData.Get(prize().Info.DataId));
        } else {
            DrawRising(g);
        }
        GameView::AddTouch(ID_DLGCMD);
    }

    void DrawRising(Graphics& g) const {
        DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_TREASURE_BOX, 120, 136,
                   {.frame = shown_ > 0 || loopCounter_ > 5,
                    .scale = 200,
                    .anchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM});
        // Hides what lies below y 120, so the prize seems to come out of the chest, whose foot is
        // at 136.
        g.ClipRect(40, 0, 150, 120, true);
        int rise = Graph::Easing(0, 20, 30, frame_, 100);
        int alpha = Graph::Easing(0, 255, 10, frame_, -100);
        if (alpha == 255) DrawFlash(g, 120, 92 - rise, loopCounter_);
        // The two weights add up to 255: the prize gains what the background loses. The flash
        // above waits for the full 255.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        DrawPrize(g, 120, 92 - rise, prize().Info);
        DrawNumImage(g, Language::LT("x<0>", prize().Num), RESCOM_SEB_NUM_M_02, 138, 104 - rise);
        g.PopRenderMode();
        g.PopClip();
        DrawTitle(g);
        bool job = prize().Info.DataType == DataTypes::Job;
        DrawText(g, shown_ == 0 ? "宝箱の中身は…" : "さらに宝箱の中に…",
                 Language::LT(job ? "<0>の権利が<1>回入っていた!" : "<0>が<1>個入っていた!",
                              GetTresureName(prize().Info), prize().Num));
        if (frame_ >= kRisen)
            DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, 214, 206 + loopCounter_ / 8 % 2);
    }
    // The plate is drawn twice for a long name: the second one continues the first to the right.
    void DrawTitle(Graphics& g) const {
        constexpr int kPlate = 245, kWidth = 96, kBorder = 4, kMostWider = 60;
        std::string title = Language::LT(title_);
        g.PushFont(10);
        // For a title 110 wide, `wider` is 110 - 88 = 22 and `left` is 61. The second plate starts
        // at 83 but is clipped to 153..179, so that only its right end is added. The font has to
        // be set before the width is measured.
        int wider = std::clamp(g.StringWidth(title) - (kWidth - 2 * kBorder), 0, kMostWider);
        int left = 120 - (kWidth + wider) / 2;
        Sprites().DrawSeb(g, left, 21, kPlate, 0);
        if (wider > 0) {
            g.ClipRect(left + kWidth - kBorder, 0, wider + kBorder, 60, true);
            Sprites().DrawSeb(g, left + wider, 21, kPlate, 0);
            g.PopClip();
        }
        DrawWalkingText(g, title, {left + kBorder, 29, kWidth + wider - 2 * kBorder, loopCounter_});
        g.PopFont();
    }
    void DrawText(Graphics& g, std::string_view head, std::string_view text) const {
        DrawBox(g, 8, 138, 224, 80,
                {Rgb(121, 73, 29), Rgb(187, 119, 35), Rgb(234, 173, 25), Rgb(255, 203, 78)});
        // Unrolls the text downwards by two pixels a frame.
        g.ClipRect(8, 138, 224, std::min(2 * frame_, 80), true);
        g.DrawString(head, 120, 152, kMiddle, AppData::ColorBlack);
        TextLayout::Draw(g, text, 12, 168, 216, 40, AppData::ColorBlack, 2, kMiddle);
        g.PopClip();
    }

    void DrawValuableFound(Graphics& g, const ValuableData& valuable) const {
        bool closes = closing_ >= 0;
        // Opening is timed by `frame2_` and closing by `closing_`, with the same curves reversed.
        // They take 5 frames, so the panel is gone before kClosing is reached.
        int t = closes ? closing_ : frame2_;
        int alpha = closes ? Graph::Easing(255, 0, 5, t, 100) : Graph::Easing(0, 255, 5, t, 100);
        int lower = closes ? Graph::Easing(0, 15, 5, t, 100) : Graph::Easing(15, 0, 5, t, 100);
        g.PushOrigin(0, 40 + lower, true);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        Sprites(AppData::RSRES_EVENT).DrawSeb(g, 0, 0, RESEVENT_SEB_VALUABLE_GET, 0);
        if (!closes && t > 15) DrawFlash(g, 120, 32, t, 100, 128);
        DrawValuable(g, 120, 32, valuable, kMiddle,
                     Easing::BackOut(0, 100, 10, std::clamp(frame2_ - 5, 0, 10)));
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("GET", 120, 8, AppData::ColorBlack, kMiddle);
        g.DrawString(valuable.name, 120, 58, kMiddle, AppData::ColorBrown);
        TextLayout::Draw(g, Language::LT(valuable.explain), 7, 66, 226, kMiddle,
                         AppData::ColorBrown, 2, kMiddle);
        bool cheer = frame2_ > 20;
        DrawChara(g, 46, 116, cheer ? RESCOM2_SEB_CHARA_CHEER_R : RESCOM2_SEB_CHARA_TALK_R,
                  loopCounter_, RESCOM2_IMG_WREN);
        DrawChara(g, 199, 116, cheer ? RESCOM2_SEB_CHARA_CHEER_L : RESCOM2_SEB_CHARA_TALK_L,
                  loopCounter_, RESCOM2_IMG_TOWNSWOMAN);
        constexpr int kLast = 124, kHeight = 26;  // below the panel
        // The sentence is uncovered from the top and complete at frame 13.
        g.ClipRect(0, kLast, 240, std::min(2 * frame2_, kHeight), true);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("王国がさらに発展しそうですね", 120, kLast + kHeight / 2,
                         AppData::ColorBlack, kMiddle);
        g.PopClip();
        g.PopRenderMode();
        g.PopOrigin();
    }

    std::string title_;
    std::vector<TreasureResult> prizes_;
    size_t shown_ = 0;
    Show show_ = PRIZE;
    int frame2_ = 0, closing_ = -1;
    bool newJob_ = false;
    // Gets this form as its owner, and asks from OnInit where the goods should go.
    UnplacedGoods unplaced_{*this};
    std::function<void()> tellAboutGoods_;
};

}  // namespace

SubFormRef CreateTreasureBoxOpen(std::string_view title, std::queue<TreasureResult> results) {
    return std::make_shared<TreasureBoxOpen>(title, std::move(results));
}

}  // namespace game
