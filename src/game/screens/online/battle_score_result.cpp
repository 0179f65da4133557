/*
 * Presents the player's place in yesterday's ranking as a short animation and hands out a chest
 * for it. OnInit asks the service for the result, and until it arrives OnUpdate and OnDraw do
 * nothing. Then frame_ drives the steps: the score counts up, the place falls to its real value
 * and the chest changes with it. OnSelect is accepted in the last step, records the place, gives
 * the prize and closes the form. The saved day of receipt keeps the form from paying out twice on
 * one day.
 */
#include <algorithm>

#include "base/random.h"
#include "game/ai/treasure.h"
#include "game/combat/battle_score_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/gacha_prize.h"
#include "game/data/treasure_data.h"
#include "game/ecs/world.h"
#include "game/online/game_network.h"
#include "game/progress/event_scripts.h"
#include "game/screens/online/battle_score_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_pictures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Saved;

// The player's place in yesterday's ranking, and a chest as the prize.
class BattleScoreResult final : public SubForm {
  public:
    BattleScoreResult()
        : SubForm({.type = TYPE_BATTLE_SCORE_RESULT, .right = SOFT_NONE, .window = WINDOW_NONE}) {}

  private:
    // The steps are compared by order and index STEP_FRAME, which holds the last frame of each
    // step before DONE. COUNTS begins once frame_ passes 10, FALLS after 60 and DONE after 140.
    enum Step { WAITS, COUNTS, FALLS, DONE };
    static constexpr int STEP_FRAME[] = {10, 60, 140};

    BattleScoreSystem& scores() const { return world_->system<BattleScoreSystem>(); }

    void OnInit() override {
        // The prize of this day was already taken, so the form closes without a request.
        if (Saved(AppData::SAVEI_BATTLE_SCORE_RECIEVE_DAY) == AppData::GetDayNumber())
            return void(Pop());
        // Kept from the start, so the request and the later booking mean the same day even if
        // midnight passes in between.
        yesterday_ = AppData::GetDayNumber() - 1;
        Online(*this, GameNetwork::RecvBattleScoreRanking(yesterday_),
               [this](std::optional<std::optional<GameNetwork::BattleScoreRank>> answer) {
                   // The outer optional is empty if no answer came, the inner one if the player
                   // has no place. Both become an empty result_ here, which is why the flag below
                   // goes back to the answer itself.
                   result_ = answer.value_or(std::nullopt);
                   if (result_) return void(AppData::ExecEvent(EVENT_BATTLE_SCORE_RESULT));
                   scores().IsBattleScoreChecked = answer.has_value();  // empty: no answer arrived
                   Pop();
               });
    }
    void OnUpdate() override {
        if (!result_) return;
        frame_++;
        // Counted down before it can be set below, so a new pulse is drawn once with its full
        // value of 8.
        if (pulse_ > 0) pulse_--;
        if (step_ < DONE && frame_ > STEP_FRAME[step_]) {
            step_ = Step(step_ + 1);
            if (step_ == DONE) AppData::PlaySe(AppData::RESSOUND_SND_SE01);
        }
        // Uses the place being shown and not the final one, so the chest improves while the number
        // falls.
        int rank = BattleScoreSystem::GetTreasureRank(Place(), result_->entrants);
        // The exchange runs from FALLS on, as the left side is tested first. It stores the new
        // rank, and a pulse starts just when the rank differs from the last one.
        if (step_ >= FALLS && std::exchange(prizeRank_, rank) != rank) pulse_ = 8;
    }
    // The number that is shown: it falls from a high place to the real one.
    int Place() const {
        // The fall begins at 150 or at the number of entrants, whichever is larger, so it stays
        // visible in a small ranking: with 40 entrants and place 12 it runs from 150 to 12. It
        // takes 80 frames from frame 60 on, which matches the end of FALLS at 140.
        return int(Easing::CubicInOut(std::max(result_->entrants, 150), result_->place, 80,
                                      std::max(frame_ - 60, 0)));
    }

    void OnSelect() override {
        if (step_ != DONE) return;
        // The place goes into the records whether or not there is a chest for it.
        scores().UpdateBattleScoreRanking(yesterday_, result_->place);
        // Without a matching chest the day is not marked as received, but the result still counts
        // as checked.
        if (const TreasureData* chest = ChoosePrize()) {
            // Not the current day, because midnight may have passed.
            Saved(AppData::SAVEI_BATTLE_SCORE_RECIEVE_DAY) = yesterday_ + 1;
            std::deque<TreasureResult> contents = DrawContents(*chest);
            Push(CreateTreasureBoxOpen("順位ボーナス", std::queue<TreasureResult>(contents)));
        }
        scores().IsBattleScoreChecked = true;
        Pop();
    }
    const TreasureData* ChoosePrize() const {  // a different prize for each day of the week
        // Taken from the real place, not from the animated one.
        int rank = BattleScoreSystem::GetTreasureRank(result_->place, result_->entrants);
        std::vector<const TreasureData*> chests;
        // The stored week counts from one lower than the day of the week, so a chest with week 3
        // matches day 4. If several chests match, one is picked at random. The pointers refer to
        // the entries in Data::treasureData, not to copies.
        for (const TreasureData& chest : Data::treasureData)
            if (chest.Check(TreasureData::FLAG_SCORE_RANKING) && chest.rank == rank &&
                chest.week + 1 == AppData::GetRealDayOfWeek())
                chests.push_back(&chest);
        return chests.empty() ? nullptr : Random::Pick(chests);
    }

    void OnDraw(Graphics& g) override {
        if (!result_) return;
        DrawWindow(g, "");
        ResourceManager& scenes = Sprites(AppData::RSRES_EVENT);
        g.DrawImage(scenes.GetImage(RESEVENT_IMG_SKY), 4, 31, 0, 80, 232, 180);
        g.DrawImage(scenes.GetImage(RESEVENT_IMG_HARBOUR), 4, 50, 0, 30, 232, 160);
        // Counts up over 40 frames after WAITS: 2000 points show as 1000 at frame 30. The clamp
        // holds the full score afterwards.
        int64_t score =
            step_ == WAITS
                ? 0
                : int64_t(double(result_->points) * std::clamp(frame_ - STEP_FRAME[0], 0, 40) / 40);
        DrawScoreTower(g, {.x = 126,
                           .y = 64,
                           .label = "昨日のポイント",
                           .score = score,
                           .cheers = step_ == DONE,
                           .frame = loopCounter_});
        if (step_ >= FALLS) DrawPrize(g);
        g.DrawImage(scenes.GetImage(RESEVENT_IMG_BANNER), -2, -28);
        g.PushFont(20);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(step_ >= FALLS ? Language::LT("<0>位", Place()) : "----", 118, 20,
                         AppData::Rgb(32, 32, 32), kMiddle);
        g.PopFont();
        if (step_ == DONE) {
            // Starts the fireworks' own frame count at the moment DONE is reached.
            DrawFireWorks(g, frame_ - STEP_FRAME[2], 120, 20);
            g.PushFont(10);
            g.SetColor(AppData::ColorWhite);
            g.DrawStringBold(Language::LT("<0>人中", result_->entrants), 224, 48,
                             AppData::Rgb(32, 32, 32), Graphics::ANCHOR_RIGHT);
            g.PopFont();
        }
        GameView::AddTouch(ID_DLGCMD);
    }
    // prizeRank_ selects the letter, the chest picture and the frame of the rank sprite, so it
    // must be valid for all three. Rank 2 takes picture 102.
    void DrawPrize(Graphics& g) const {
        constexpr int kPanel = 254, kChests = 100;
        g.DrawImage(Sprites().GetImage(kPanel), 8, 85);
        g.DrawString(Language::LT("<0>ランク報酬", GachaPrize::RANK_ALPHABETS[prizeRank_]), 56, 98,
                     kMiddle, AppData::ColorBrown);
        DrawSprite(g, Sprites(AppData::RSRES_MATERIAL), RESMATERIAL_SEB_MATERIAL_00, 56, 188,
                   {.frame = 0, .picture = kChests + prizeRank_, .scale = 200});
        // While pulse_ falls from 8 to 0 the last argument rises from 0 to 8, so the letter swells
        // and shrinks back once.
        DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, 56, 124,
                   {.frame = prizeRank_,
                    .scale = 100 + Easing::Parabola(15, 8, 8 - pulse_),
                    .anchor = kMiddle});
    }

    int yesterday_ = 0;
    // Empty until a place has arrived.
    std::optional<GameNetwork::BattleScoreRank> result_;
    Step step_ = WAITS;
    // The rank last shown, and the frames left of its pulse.
    int prizeRank_ = 0, pulse_ = 0;
};

}  // namespace

SubFormRef CreateBattleScoreRankingResult() { return std::make_shared<BattleScoreResult>(); }

}  // namespace game
