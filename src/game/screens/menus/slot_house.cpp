/*
 * Runs a slot machine whose reel is a shuffled list of prizes, scrolled by position_. Play() takes
 * a turn from the saved stock, and OnUpdate() then speeds the reel up, keeps it turning and, after
 * OnSelect(), brakes it until Stop() picks the line at the mark. A further OnSelect() runs the
 * script of that line and goes back to Idle. frame_ counts within a step and times speeds, sounds
 * and speech.
 */
#include <algorithm>
#include <cstdlib>

#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/slot_data.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/program/save_recorder.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/ostrel_system.h"
#include "game/view/figures.h"
#include "game/view/fukidashi_system.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// A house with a slot machine that gives presents. The player gets another turn on every third day
// with the game.
class SlotHouse final : public SubForm {
  public:
    SlotHouse() : SubForm({.type = TYPE_SLOT_HOUSE, .offsetY = 13}) {}

  private:
    enum Button { PLAY, STOP };
    // The order matters: OnDraw() enables the stop button with step_ <= Step::Turning.
    enum class Step { Idle, Starting, Turning, Stopping, Stopped };
    static constexpr int kLine = 16, kLines = 80;  // pixels of the reel
    static constexpr int kFull = 11;               // pixels per update

    // A reference into the saved data, so stock()-- changes what the next save writes.
    static int& stock() { return AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT); }
    const SlotData& LineOf(int i) const { return *reel_[size_t(i) % reel_.size()]; }
    const SlotData& result() const { return LineOf(result_); }
    bool HasWon() const {
        return step_ == Step::Stopped && !result().Check(SlotData::FLAG_INIT_MISS);
    }

    void OnInit() override {
        AppData::SetStartFlag(AppData::SlotHouse, true);
        ResetSlot();
    }
    void ResetSlot() {
        reel_.clear();
        // Each slot goes in as often as its rate says, so rates 3 and 1 give three chances to one.
        // A negative rate counts as 0, because as size_t it would become a huge number.
        for (const SlotData& slot : Data::slotData)
            reel_.insert(reel_.end(), size_t(std::max(slot.rate, 0)), &slot);
        if (reel_.empty()) return void(Pop());
        Random::Shuffle(reel_);
        position_ = 0;
    }
    void Enter(Step step) {
        step_ = step, frame_ = 0;
        // The label for going back is set in Idle alone, the one step in which OnBack() closes the
        // form.
        SetSoftLabel(AppData::SOFT_NONE,
                     step == Step::Idle ? AppData::SOFT_MODORU : AppData::SOFT_NONE);
    }

    void OnBack() override {
        if (step_ == Step::Idle) Pop();
    }
    void OnButton(int button) override { button == PLAY ? Play() : OnSelect(); }
    void OnSelect() override {
        constexpr int kReadFor = 20;
        if (step_ == Step::Turning) {
            AppData::PlaySe(AppData::RESSOUND_SND_SE_DECIDE);
            Enter(Step::Stopping);
        } else if (step_ == Step::Stopped && frame_ > kReadFor) {
            Enter(Step::Idle);
            // Enter() leaves reel_ and result_ as they are, so result() is still the line that was
            // drawn. A miss runs its script as well.
            AppData::ExecuteScript(result().execScript);
        }
    }

    // The game is saved at once, so the player cannot quit and try again.
    void Play() {
        if (step_ != Step::Idle || stock() < 1) return;
        ResetSlot();
        Enter(Step::Starting);
        // Must come before the save, or the saved game would still hold this turn. The script of
        // the line runs later, in OnSelect().
        stock()--;
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
        SaveRecorder::SaveGameOrTell();
    }

    void OnUpdate() override {
        constexpr int kStart = 40, kStop = 80;
        if (step_ == Step::Idle) return;
        frame_++;
        if (step_ == Step::Starting || step_ == Step::Turning) {
            position_ += Graph::Easing(0, kFull, kStart, frame_, 0);
            // Sets step_ without Enter(), because that would put frame_ back to 0 and the speed
            // would climb from 0 again.
            if (step_ == Step::Starting && frame_ > kStart) step_ = Step::Turning;
        } else if (step_ == Step::Stopping) {
            int speed = Graph::Easing(kFull, 1, kStop, frame_, 0);
            // At speed 1 the reel creeps on until it stands on a whole line. From position_ 330 it
            // takes 6 more updates to reach 336, which is 21 * 16. A higher speed could jump over
            // that point.
            if (speed == 1 && position_ % kLine == 0)
                Stop();
            else
                position_ += speed;
        } else if (frame_ == 2) {
            AppData::PlaySe(HasWon() ? AppData::RESSOUND_SND_SE_KIRAN2
                                     : AppData::RESSOUND_SND_SE_MISS);
        }
    }
    // Takes the first line whose place is 74 to 104. The lines lie 16 pixels apart around the
    // whole reel and this range is 31 wide, so the search finds one.
    void Stop() {
        constexpr int kMark = 89, kNear = kLine - 1;
        result_ = 0;
        while (std::abs(PlaceOf(result_) - kMark) > kNear) result_++;
        Enter(Step::Stopped);
    }
    int PlaceOf(int line) const { return (position_ + 52 + kLine * line) % (kLine * kLines); }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "人里離れた民家");
        DrawSprite(g, Sprites(), RESCOM_SEB_SLOT_ROOM, 2, 48);
        g.PushFont(10);
        // The text shows at least 1 day, even if the count has reached the limit.
        int days = AppData::Saved(AppData::SAVEI_SLOT_LOGIN_DAY_COUNT);
        g.DrawString(step_ != Step::Idle
                         ? Language::LT("今リセットすると本日分がなくなります。")
                         : Language::LT("次のスロットまで あと<0>日ログイン",
                                        std::max(Define::SLOT_ADD_LOGIN_COUNT - days, 1)),
                     120, 32, Graphics::ANCHOR_CENTER, AppData::ColorBlack);
        g.PopFont();
        g.ClipRect(2, 48, 232, 118, true);
        DrawPeople(g);
        g.PopClip();
        DrawReel(g);
        if (step_ == Step::Idle)
            return DrawButton(g, "プレゼントをもらう", 60, 176, PLAY,
                              {.enabled = stock() > 0, .seb = RESCOM_SEB_BUTTON_LONG});
        DrawButton(g, "ストップ", 60, 176, STOP,
                   {.enabled = step_ <= Step::Turning, .seb = RESCOM_SEB_BUTTON_LONG});
        if (step_ == Step::Stopped) GameView::AddTouch(ID_DLGCMD);
    }

    void DrawPeople(Graphics& g) const {
        const Entity* king = OstrelSystem::GetKing(*world_);
        if (game::IsAlive(king))
            DrawHuman(
                g, *king, 168, 161,
                {.seb = HasWon() ? Pose::REJOICES : Pose::STANDS, .dir = 2, .frame = loopCounter_});
        int pose = HasWon() ? RESCOM2_SEB_CHARA_CHEER_R : RESCOM2_SEB_CHARA_TALK_R;
        DrawChara(g, 65, 161, pose, loopCounter_, RESCOM2_IMG_OLD_MAN);
        DrawChara(g, 41, 157, pose, loopCounter_, RESCOM2_IMG_TOWNSWOMAN);
        Say(g, 65, 129, Host(), AppData::ColorBlack);
        Say(g, 41, 125, Hostess(), AppData::ColorBlue);
    }
    static void Say(Graphics& g, int x, int y, std::string_view text, int color) {
        if (!text.empty()) FukidashiSystem::DrawFukidashi(g, x, y, Language::LT(text), color, 9);
    }
    // Gives the words for the present moment, and Say() draws no bubble for an empty text. After a
    // win he speaks while loopCounter_ % 60 is 31 to 59 and Hostess() from 0 to 29, so the two
    // take turns.
    std::string Host() const {
        constexpr int kPraise = 15;
        if (step_ == Step::Idle)
            return stock() > 0 ? Language::LT("あと<0>回", stock()) : "またきてね。";
        if (step_ == Step::Stopping && frame_ < kPraise) return "いい押しっぷりです!";
        if (step_ != Step::Stopped) return "";
        if (!HasWon()) return "次は期待してください";
        return loopCounter_ % 60 > 30 ? "お見事です!" : "";
    }
    std::string_view Hostess() const {
        if (step_ == Step::Starting && frame_ > 5) return "応援してます!";
        if (step_ == Step::Stopping && frame_ > 25) return "ﾄﾞｷﾄﾞｷ";
        return HasWon() && loopCounter_ % 60 <= 29 ? "すごいですね!" : "";
    }

    void DrawReel(Graphics& g) const {
        if (step_ == Step::Idle) return;  // a prize there would look as if it had been won
        DrawSprite(g, Sprites(), RESCOM_SEB_SLOT_REEL, 24, 52);
        bool rests = step_ == Step::Stopped;  // then only one line is seen
        g.ClipRect(24, rests ? 67 : 54, 190, rests ? 17 : 39, true);
        for (int i = 0; i < kLines; i++) {
            int place = PlaceOf(i);
            // Skips lines far from the opening. A title is drawn 16 above its place, so one at 84
            // has its text at 68, inside the opening of 67 to 84 used at rest.
            if (place < 52 || place > 132) continue;
            bool drawn = step_ == Step::Stopped && i == result_;
            g.SetColor(drawn ? AppData::ColorYellow : AppData::ColorWhite);
            g.DrawStringBold(LineOf(i).GetSlotTitle(), 120, place - 16, AppData::ColorBlack,
                             Graphics::ANCHOR_CENTER);
        }
        g.PopClip();
    }

    std::vector<const SlotData*> reel_;
    Step step_ = Step::Idle;
    int position_ = 0;  // in pixels
    int result_ = 0;    // the line that was drawn
};

}  // namespace

SubFormRef CreateSlotHouse() { return std::make_shared<SlotHouse>(); }

}  // namespace game
