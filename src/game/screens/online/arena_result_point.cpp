/*
 * Settles an arena result at once and then plays the change as an animation. OnInit notes the old
 * rank and points, books the new ones and saves; from then on OnUpdate moves just the shown values
 * towards what is already booked. The screen has two modes, chosen by the constructor: the
 * player's own match, or a summary of attacks by others when defences_ is set. The own match works
 * on the Versus slot of the arena system, which must stay filled until OnFinish clears it.
 */
#include <algorithm>
#include <cmath>

#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/pvp_battle_data.h"
#include "game/ecs/world.h"
#include "game/online/my_friend.h"
#include "game/program/save_recorder.h"
#include "game/progress/define.h"
#include "game/progress/event_scripts.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/debt.h"
#include "game/screens/online/arena_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/library_drawing.h"
#include "game/view/library_pictures.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;
using AppData::Saved;
using Slot = PvPBattleSystem::PvPCache;

// Shows how matches change the player's rank in the arena: after a match of the player, or after
// attacks by others.
class ArenaResultPoint final : public SubForm {
  public:
    struct Defences {
        int wins, losses;
    };
    explicit ArenaResultPoint(bool won)
        : SubForm({.type = TYPE_ARENA_RESULT_POINT,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          won_(won) {}
    // A summary counts as won whatever the numbers say, so the team stands and the change is drawn
    // in yellow.
    explicit ArenaResultPoint(Defences defences)
        : SubForm({.type = TYPE_ARENA_RESULT_POINT,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          won_(true),
          defences_(defences) {}

  private:
    enum Button { CLOSE, HISTORY };
    // Frames: the points start to move at kCounts, and the screen can be left after kDone.
    static constexpr int kCounts = 20, kDone = 40;

    PvPBattleSystem& arena() const { return world_->system<PvPBattleSystem>(); }
    // Reads the saved rank anew on each call, so after OnInit it gives the new rank, while
    // rankBefore_ keeps the old one.
    static int Rank() { return Saved(AppData::SAVEI_PVP_BATTLE_RANK_STAGE); }

    void OnInit() override {
        // Either town may be null; the team then stays empty and no fighters are drawn.
        const Entity* home = defences_ ? arena().TownOfLastTeam() : town();
        if (home) team_ = arena().GetPvPMember(home->id());
        // These copies must be taken before the points are booked below, because the saved values
        // are overwritten and the animation needs its starting point.
        rankBefore_ = shownRank_ = Rank();
        pointsBefore_ = shownPoints_ = Saved(AppData::SAVEI_PVP_BATTLE_RANK_POINT);
        isRevenge_ = !defences_ && won_ && arena().GetPvPCacheData(Slot::Versus).isRevengeAtk;
        if (defences_) {
            // Defences lost cost nothing here: 3 wins and 2 losses give three times the points of
            // one win.
            change_ = Define::PVP_BATTLE_DEFFENCE_WIN_POINT * defences_->wins;
            PvPBattleSystem::AddPvPBattlePoint(change_);
        } else {
            change_ = arena().SettleMatch(won_);
        }
        // The bonus belongs to the rank being left: going from rank 3 to 4 runs the script of rank
        // 3. A fall or an unchanged rank owes nothing.
        if (Rank() > rankBefore_)
            bonus_.Owe(
                [this] { AppData::ExecuteScript(Data::pvPBattleData.Get(rankBefore_).bonusItem); });
        SaveRecorder::SaveGameOrTell();
    }

    void OnUpdate() override {
        frame_++;
        // Once the rank has moved, the shown rank and points are frozen and frame2_ times the
        // message. frame_ still counts on above, since leaving the screen depends on it.
        if (rankMoves_ != 0) {
            frame2_++;
            return;
        }
        if (frame_ < kCounts) return;
        shownPoints_ =
            Graph::Easing(pointsBefore_, pointsBefore_ + change_, 10, frame_ - kCounts, 0);
        int rate = PvPBattleData::GetRate(shownRank_, shownPoints_);
        // The shown rank moves when the gauge is full in either direction and the saved rank
        // really differs from the old one. The second test keeps a full gauge from announcing a
        // new rank that was never booked.
        if (std::abs(rate) < 100 || Rank() == rankBefore_) return;
        rankMoves_ = rate > 0 ? 1 : -1;
        shownRank_ += rankMoves_;
        // The gauge restarts from empty in the new rank. The early return above then keeps this
        // from being overwritten by the easing and the step from being repeated.
        shownPoints_ = 0;
        if (rankMoves_ > 0) AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
    }

    void OnSelect() override {
        if (frame_ <= kDone) return;
        // The request has to be made before Pop: both IsNewFace and the new screen read the
        // opponent from the Versus slot, which OnFinish clears.
        SubFormRef request = !defences_ && IsNewFace() ? CreateArenaResultRequest() : nullptr;
        Pop();
        if (request) AppData::Push(request);
    }
    void OnButton(int button) override {
        // Page 1 of the history shows the defences, which are what this summary is about. Both
        // buttons close the screen.
        if (button == HISTORY) Push(CreateArenaHistory(1));
        Pop();
    }
    // Whether the opponent is new to the player and not a friend
    bool IsNewFace() const {
        int id = arena().GetPvPCacheData(Slot::Versus).friendId;
        if (id < 1 || MyFriend::GetInstance().IsFriend(id)) return false;
        // Counts attacks and defences against the same id. One entry still passes as new; a second
        // one makes the opponent an acquaintance, and no request is offered.
        int matches = 0;
        for (auto type : {PvPBattleSystem::MatchLog::Defence, PvPBattleSystem::MatchLog::Offence})
            matches +=
                int(std::ranges::count(arena().GetPvPLogData(type), id, &BattleLog::vsFriendid_));
        return matches <= 1;
    }
    void OnFinish() override {
        // A summary did not use the Versus slot, so the opponent prepared there is left alone.
        if (defences_) return;
        // The slot of the opponent's id goes first, because that id is read from Versus, which the
        // next line empties. Afterwards a new random opponent is prepared.
        arena().ClearPvPCacheData(arena().GetPvPCacheData(Slot::Versus).friendId);
        arena().ClearPvPCacheData(Slot::Versus);
        arena().ClearRandomPvPEntity();
        arena().SetNextRandomPvPData();
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, 236, 216);
        DrawArenaStage(g, false);
        DrawArenaLine(g, 8, 47, PlayerName(), shownRank_);
        DrawPoints(g);
        // Centres the team on x 118 with 24 pixels between members: three stand at 94, 118 and
        // 142. The size is cast before the subtraction, as an unsigned 0 - 1 would wrap around for
        // an empty team.
        int x = 118 - (int(team_.size()) - 1) * 12;
        for (const Entity* e : team_) {
            DrawFighter(g, *e, x, 160,
                        {.seb = won_ ? int(Pose::WAITS) : int(Pose::LIES),
                         .dir = 2,
                         .frame = loopCounter_});
            x += 24;
        }
        DrawRankChange(g);
        // The own match is left by a tap through OnSelect; the summary has buttons instead, which
        // appear when the animation is done.
        if (!defences_) {
            GameView::AddTouch(ID_DLGCMD);
        } else if (frame_ >= kDone) {
            DrawButton(g, "閉じる", 14, 182, CLOSE);
            DrawButton(g, "履歴", 124, 182, HISTORY);
        }
    }
    static std::string PlayerName() {
        std::string name = MyFriend::GetInstance().GetFriendName();
        return name.empty() ? Saved(AppData::SAVES_NAME) : name;
    }
    // The own match shows the player's totals, the summary just the attacks it reports: 3 wins and
    // 2 losses read as 5 matches, 3 wins, 2 losses.
    std::string Record() const {
        if (!defences_)
            return Language::LT("<0>勝<1>敗", AppData::GetPvPTotalWin(),
                                AppData::GetPvPTotalLose());
        auto [wins, losses] = *defences_;
        return Language::LT("挑まれた戦績 <0>戦<1>勝<2>敗", wins + losses, wins, losses);
    }
    void DrawPoints(Graphics& g) const {
        constexpr int kFull = 9, kBelow = 12;  // pictures of the set gauge
        DrawBox(g, 15, 76, 206, 52, {Rgb(255, 255, 255, 223), Rgb(48, 48, 48, 210)});
        g.DrawString(Record(), 118, 88, kMiddle, AppData::ColorWhite);
        g.DrawString(Language::LT("ﾊﾞﾄﾙPt"), 26, 108,
                     Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE, AppData::ColorWhite);
        GaugeSystem::DrawBothGauge(g, 93, 104, kFull, kBelow,
                                   PvPBattleData::GetRate(shownRank_, shownPoints_));
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(fmt::to_string(shownPoints_), 118, 108, Rgb(32, 32, 32), kMiddle);
        // The change counts up from 0 in the first 15 frames, before the points start to move at
        // frame 20, so the player sees the amount first. The format writes the sign for gains as
        // well.
        g.DrawString(fmt::format("{:+}", Graph::Easing(0, change_, 15, frame_, 0)), 210, 108,
                     Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE,
                     won_ ? AppData::ColorYellow : AppData::DEF_COLOR_RED);
        // Blinks: visible in the last 29 of every 60 frames.
        if (!isRevenge_ || loopCounter_ % 60 <= 30) return;
        g.PushFont(8);
        g.DrawString(Language::LT("ﾘﾍﾞﾝｼﾞ成功! ×2"), 118, 120, kMiddle, AppData::ColorLightBrown);
        g.PopFont();
    }
    void DrawRankChange(Graphics& g) const {
        if (rankMoves_ == 0) return;
        // The message drifts 8 pixels in 10 frames, upwards from 136 to 128 for a rise and
        // downwards from 124 to 132 for a fall.
        int lift = Graph::Easing(0, 8, 10, frame2_, 100);
        if (rankMoves_ > 0) {
            DrawFireWorks(g, frame2_, 121, 103);
            Lib::DrawFlowString(g, Language::LT("ランクアップ"), 118, 136 - lift, frame2_,
                                AppData::ColorWhite, AppData::DEF_COLOR_AQUA);
        } else {
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold(Language::LT("ランクダウン"), 118, 124 + lift, AppData::ColorOrange,
                             kMiddle);
        }
    }

    bool won_;
    std::optional<Defences> defences_;  // empty: it is about the player's own match
    Entities team_;
    int rankBefore_ = 1, pointsBefore_ = 0, change_ = 0;
    int shownRank_ = 1, shownPoints_ = 0;
    int rankMoves_ = 0, frame2_ = 0;  // the direction, and the frames since then
    bool isRevenge_ = false;
    Debt bonus_{*this};  // for a new rank
};

}  // namespace

// Any value other than 1 counts as a defeat.
SubFormRef CreateArenaResultPoint(int won) { return std::make_shared<ArenaResultPoint>(won == 1); }
SubFormRef CreateArenaResultPointSrever(int winCount, int loseCount) {
    return std::make_shared<ArenaResultPoint>(ArenaResultPoint::Defences{winCount, loseCount});
}

}  // namespace game
