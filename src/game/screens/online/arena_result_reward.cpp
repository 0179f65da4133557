/*
 * Shows whether a match was won and, for the winner, opens the chests one after another. OnInit
 * corrects the saved counts and hands over the prizes; the rest is animation, driven by frame_,
 * which restarts for each chest, and shown_, the index of the chest being opened. OnSelect is the
 * one place that moves on, and after the last chest it asks where unplaced goods should go and
 * closes. The screen with the points follows through points_.
 */
#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/world.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/debt.h"
#include "game/screens/online/arena_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/prizes.h"
#include "game/screens/widgets/unplaced_goods.h"
#include "game/town/town_system.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The result of a match. The winner opens chests. Their contents belong to the player before the
// animation starts.
class ArenaResultReward final : public SubForm {
  public:
    explicit ArenaResultReward(bool won)
        : SubForm({.type = TYPE_ARENA_RESULT_REWARD,
                   .right = SOFT_NONE,
                   .offsetY = 13,
                   .window = WINDOW_NONE}),
          won_(won) {}

  private:
    // A winner's tap before kOpen skips to the open chest and counts again from kShown; a loser's
    // tap counts from kLost.
    static constexpr int kOpen = 40, kShown = 51, kLost = 41;

    PvPBattleSystem& arena() const { return world_->system<PvPBattleSystem>(); }

    void OnInit() override {
        if (town()) team_ = arena().GetPvPMember(town()->id());
        int chest = arena().GetPvPCacheData(PvPBattleSystem::PvPCache::Versus).rewardId;
        chest_ = Data::treasureData.Get(chest).img;
        const std::deque<TreasureResult>& prize = arena().Prize();
        // Copied before the test for a defeat, because the loser sees the same chests, closed.
        prizes_.assign(prize.begin(), prize.end());
        if (!won_) return;
        // A match is booked as lost from its start, so a win takes that back: 10 wins and 4 losses
        // become 10 and 5 at the start, and 11 and 4 here.
        AppData::Saved(AppData::SAVEI_PVP_ATK_WIN_COUNT)++;
        AppData::Saved(AppData::SAVEI_PVP_ATK_LOSE_COUNT)--;  // added when it began
        unplaced_.Open(prizes_);
    }
    void OnUpdate() override {
        frame_++;
        // Frame 24 is the moment before the lid opens in DrawChests. The test is for this exact
        // frame, so a tap that jumps past it also skips the sound.
        if (won_ && !prizes_.empty() && frame_ == 24) AppData::PlaySe(AppData::RESSOUND_SND_SE01);
    }
    void OnSelect() override {
        // After the jump to frame 40, taps are ignored until frame 51, so that a quick double tap
        // cannot pass over a prize unseen.
        if (won_ && frame_ < kOpen) {
            frame_ = kOpen;
        } else if (frame_ < (won_ ? kShown : kLost)) {
            // Written as shown_ + 1 and not as size() - 1, which would wrap around for an empty
            // prize list. With no prizes the first accepted tap ends the screen.
            return;
        } else if (won_ && shown_ + 1 < prizes_.size()) {
            shown_++;
            frame_ = 0;
        } else {
            unplaced_.AskWhere();
            Pop();
        }
    }

    void OnDraw(Graphics& g) override {
        SetOffsetPosCenter(g, 236, 216);
        DrawArenaStage(g, !won_);
        DrawTitle(g);
        int x = 207;
        // At most three members fit, placed from right to left at 207, 187 and 167.
        for (size_t i = 0; i < std::min<size_t>(team_.size(), 3); i++, x -= 20)
            DrawFighter(g, *team_[i], x, 151,
                        {.seb = won_ ? int(Pose::WAITS) : int(Pose::LIES),
                         .dir = 2,
                         .frame = loopCounter_});
        // Waiting chests can stand left of the stage, at negative positions, and must not show
        // outside its frame.
        g.PushClip(3, 43, 234, 130);
        won_ ? DrawChests(g) : DrawClosedChests(g);
        g.PopClip();
        GameView::AddTouch(ID_DLGCMD);
    }
    // The title comes down over the band, or the band unrolls
    void DrawTitle(Graphics& g) const {
        DrawArenaBand(g);
        bool rolls = shown_ == 0;
        // The text stays in place and the clip moves or grows. For a win it slides from 30 pixels
        // below into position within 20 frames, for a defeat it grows from 0 to 30 in 40 frames.
        // From the second chest on the title stands still.
        int top = won_ && rolls ? Graph::Easing(30, 0, 20, frame_, 100) : 0;
        int height = won_ || !rolls ? 30 : Graph::Easing(0, 30, 40, frame_, 0);
        g.PushClip(14, 45 + top, 208, height);
        g.DrawString(Language::LT(won_ ? "勝利をおさめました" : "負けてしまいました…"), 118, 60,
                     kMiddle, AppData::ColorBrown);
        g.PopClip();
    }

    void DrawChest(Graphics& g, int x, int y, bool open) const {
        // The flag serves as the frame number: 0 is the closed chest, 1 the open one.
        DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_MATERIAL_00, x, y,
                   {.frame = open, .picture = chest_});
    }
    void DrawClosedChests(Graphics& g) const {
        for (int i = 0; i < std::min(int(prizes_.size()), 3); i++)
            DrawChest(g, 64 - 25 * i, 154, false);
    }
    // The first chest hops forward and opens, and the others move up.
    void DrawChests(Graphics& g) const {
        constexpr int kGround = 154, kOpens = 24, kRises = 26;
        // Each waiting chest moves up one place of 25 pixels. With three prizes the last goes from
        // -10 to 15 and starts the next round there, now as i = 1, so no jump is seen. The casts
        // keep the start at -1 for an empty list, and the loop is skipped.
        for (int i = int(prizes_.size()) - int(shown_) - 1; i > 0; i--)
            DrawChest(g, 40 - 25 * i + Graph::Easing(0, 25, 20, frame_, 0), kGround, false);
        int x = 52 + Graph::Easing(0, 60, 20, frame_, 0);
        DrawChest(g, x, AppData::GravityMoving(kGround, kGround, 0, frame_, -4.9f, 9.8f),
                  frame_ > kOpens);
        // One chest has been drawn and opened even without prizes; the return must come before
        // prizes_ is indexed below.
        if (prizes_.empty()) return DrawNews(g, Language::LT("宝箱はからっぽでした"));
        const TreasureResult& prize = prizes_[shown_];
        // The prize appears once the lid is open and rises 25 pixels in 10 frames, from y 140 to
        // 115.
        if (frame_ >= kRises) {
            int rise = Graph::Easing(0, 25, 10, frame_ - kRises, 0);
            DrawFlash(g, x, kGround - 14 - rise, loopCounter_, 50);
            DrawPrize(g, x, kGround - 14 - rise, prize.Info);
            if (prize.Num > 1)
                DrawNumImage(g, Language::LT("x<0>", prize.Num), RESCOM_SEB_NUM_M_02, x + 18,
                             kGround - 2 - rise);
        }
        DrawNews(g, Language::LT("<0>を手に入れた!", GetTresureName(prize.Info)));
    }
    void DrawNews(Graphics& g, const std::string& text) const {
        if (frame_ < 25) return;
        // The strip opens from its centre by 12 pixels a frame: 0 at frame 25, 60 at frame 30 and
        // the full 196 from frame 42, just after the point to which a tap skips.
        int width = std::clamp(12 * frame_ - 300, 0, 196);
        g.PushClip(118 - width / 2, 76, width, 24);
        DrawBox(g, 20, 76, 196, 24, {Rgb(213, 150, 64), Rgb(255, 236, 166)});
        g.DrawString(text, 118, 88, kMiddle, AppData::ColorBlack);
        g.PopClip();
    }

    bool won_;
    Entities team_;
    int chest_ = 0;  // picture of the chest
    List<TreasureResult> prizes_;
    size_t shown_ = 0;
    UnplacedGoods unplaced_{*this};
    // The points are shown below the question where the goods should go.
    Debt points_{*this, [this] { Push(CreateArenaResultPoint(won_)); }};
};

}  // namespace

SubFormRef CreateArenaResultReward(bool won) { return std::make_shared<ArenaResultReward>(won); }

}  // namespace game
