/*
 * Draws lottery prizes, credits them and then plays the animation that reveals them. OnInit does
 * all that affects the game, in the order draw, hand over, ask about unplaced goods, save; the
 * later methods present the finished prizes_. The animation is a chain of steps, with frame_
 * counting from 0 within each. OnUpdate moves from step to step, OnSelect shortens the way, and
 * the drawing methods derive each ball's state from step_ and frame_. Goods that could not be
 * stored are remembered in goodsWait_ and announced on closing.
 */
#include <algorithm>

#include "base/numbers.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/item_data.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/program/save_recorder.h"
#include "game/progress/gacha_system.h"
#include "game/progress/my_billing.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/gacha_parts.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/unplaced_goods.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_pictures.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/wide_katakana.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The values are passed to DrawSprite as picture numbers, so their order must follow that of the
// resource set.
enum Picture { SEA, PIER, SHIP, FLOATS, RESULT_WINDOW };  // of the set gacha

// The result of a lottery: a ship brings a glass ball for each prize, and they open one by one. The
// prizes belong to the player before the animation starts.
class Gacha final : public SubForm {
  public:
    Gacha(GachaType type, int count)
        : SubForm({.type = TYPE_GACHA, .right = SOFT_NONE, .window = WINDOW_NONE}),
          type_(type),
          count_(count) {}

  private:
    // The order matters: OnUpdate adds 1 to reach the next step and uses the first three as
    // indexes into kLengths, and the drawing compares steps with < and >=.
    enum Step {
        GACHA_STEP_SHIP_ARRIVAL,
        GACHA_STEP_DARK_CHANGE,
        GACHA_STEP_CAPSULE_LIST,
        GACHA_STEP_CAPSULE_OPEN,
        GACHA_STEP_RESULT,
    };
    static constexpr int CAPSULE_PERFORM_FRAME_LENGTH = 40;
    static constexpr int kOpens = 13;  // frames into its turn

    void OnInit() override {
        // OnFinish sets this resource manager to null, so the set is loaded again for the next
        // lottery.
        if (!AppData::GetResourceManager(AppData::RSRES_GACHA))
            AppData::LoadResource(AppData::RSRES_GACHA);
        prizes_ = GachaSystem::Lot(type_, count_);
        AppData::PlaySe(AppData::RESSOUND_SND_SE_WAVE);
        // This needs prizes_ to be filled, and it must run before AskWhere, because it is what
        // passes goods to unplaced_.
        HandOver();
        unplaced_.AskWhere();
        SaveRecorder::SaveGameOrTell();  // the player cannot quit and draw again
    }
    void OnFinish() override { AppData::SetRecourceManager(AppData::RSRES_GACHA, nullptr); }

    // Tries the destinations in turn for each prize. Goods accepted by unplaced_ are finished
    // here; other items go to the current town if they need one, or else to AddItem without a
    // town. Prizes that are not items must implement IStock, or the cast to a reference throws
    // std::bad_cast.
    void HandOver() {
        Entity* town = world_->system<TownSystem>().currentTown();
        for (const GachaPrize& prize : prizes_) {
            BaseData& record = RecordOf(prize);
            int num = GachaSystem::GetPrizeEarnNum(prize);
            if (record.isUnfound()) record.Find(true);
            auto* item = dynamic_cast<ItemData*>(&record);
            if (item && unplaced_.Take(*item, num)) continue;
            if (item && item->IsRequiredSelectTownWhenGet())
                goodsWait_ |= !MyBilling::GetInstance().Store(town, *item, num);
            else if (item)
                AppData::AddItem(nullptr, *item, num);
            else
                dynamic_cast<IStock&>(record).AddStock(num);
        }
    }

    // ---- The animation

    int TurnsLength() const { return CAPSULE_PERFORM_FRAME_LENGTH * int(prizes_.size()); }
    // With 40 frames for each ball, frame 85 belongs to ball 2 and is the fifth frame of its turn.
    int turn() const {  // index of the ball that opens now; −1: none
        return step_ == GACHA_STEP_CAPSULE_OPEN ? frame_ / CAPSULE_PERFORM_FRAME_LENGTH : -1;
    }
    // Accepts the −1 of turn() and indexes past the end, and answers false for them, so callers
    // can pass turn() directly.
    bool IsBest(int index) const {
        return index >= 0 && index < int(prizes_.size()) &&
               prizes_[index].Rank == GachaPrize::RANK_S;
    }
    void GoTo(Step step) { step_ = step, frame_ = 0; }

    void OnSelect() override {
        // This leaves out the darkening and the listing of the balls. A tap during those two steps
        // has no effect, because turn() is −1 there.
        if (step_ == GACHA_STEP_SHIP_ARRIVAL) return GoTo(GACHA_STEP_CAPSULE_OPEN);
        // The wait keeps a tap meant for the last ball from closing the result at once. It also
        // covers the unrolling of the list in DrawResult, which takes 18 frames for ten prizes.
        if (step_ == GACHA_STEP_RESULT && frame_ > 24) {
            if (goodsWait_) MyBilling::TellThatGoodsWait();
            return void(Pop());
        }
        // A tap does not skip the balls with the best prizes.
        if (turn() < 0 || IsBest(turn()) || frame_ % CAPSULE_PERFORM_FRAME_LENGTH >= kOpens) return;
        // Frame 30 of the turn lies past the opening and past the flash, and the name is already
        // due. In turn 2 a tap at frame 85 leads to frame 110. The sound is played here because
        // OnUpdate no longer meets frame 13 of this turn.
        frame_ = turn() * CAPSULE_PERFORM_FRAME_LENGTH + 30;
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
    }
    void OnUpdate() override {
        // Lengths of the three steps before the balls open, indexed by step_. The opening has no
        // fixed length: it takes 40 frames for each prize, so 400 for ten.
        constexpr int kLengths[] = {40, 20, 30};
        frame_++;
        if (step_ < GACHA_STEP_CAPSULE_OPEN) {
            if (frame_ >= kLengths[step_]) GoTo(Step(step_ + 1));
        } else if (step_ == GACHA_STEP_CAPSULE_OPEN) {
            if (frame_ % CAPSULE_PERFORM_FRAME_LENGTH == kOpens)
                AppData::PlaySe(IsBest(turn()) ? AppData::RESSOUND_SND_SE_CAPSTONE_B_HP
                                               : AppData::RESSOUND_SND_SE_KIRAN2);
            if (frame_ < TurnsLength()) return;
            AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
            GoTo(GACHA_STEP_RESULT);
        }
    }

    void OnDraw(Graphics& g) override {
        const GameView& view = GameView::GetInstance();
        int width = view.GetGameWidth(), height = view.GetGameHeight();
        g.PushOrigin(0, 0, false);
        DrawHarbour(g, width, height);
        if (step_ >= GACHA_STEP_DARK_CHANGE) {
            int dark =
                step_ == GACHA_STEP_DARK_CHANGE ? Graph::Easing(0, 128, 20, frame_, 80) : 128;
            // The filter lies over the harbour but under the balls, which are drawn later. It
            // rises from 128 to 228 during the turn of a best prize; the other balls are toned
            // down separately in DrawFloat.
            DrawScreenFilter(g, Graphics::BLACK, dark + (IsBest(turn()) ? 100 : 0));
        }
        if (step_ >= GACHA_STEP_CAPSULE_LIST) {
            int shown = int(prizes_.size());
            // During this step the balls appear one after another, in the order in which they will
            // open.
            if (step_ == GACHA_STEP_CAPSULE_LIST) shown = Graph::Easing(0, shown, 20, frame_, 0);
            for (int i = 0; i < shown; i++) DrawFloat(g, i, PlaceOf(i, width, height));
        }
        // With no prizes turn() can still be 0, so the index is tested before DrawOpening uses it.
        if (turn() >= 0 && turn() < int(prizes_.size()))
            DrawOpening(g, PlaceOf(turn(), width, height));
        // The harbour and the balls use the whole screen, while DrawResult sets an origin of its
        // own, so the pushed one has to go first.
        g.PopOrigin();
        if (step_ == GACHA_STEP_RESULT) DrawResult(g);
        GameView::AddTouch(ID_DLGCMD);
    }

    void DrawHarbour(Graphics& g, int width, int height) const {
        ResourceManager& set = Sprites(AppData::RSRES_GACHA);
        int x = width / 2;
        // The ship starts 64 pixels beyond the right edge and reaches the middle after 30 of the
        // 40 frames. On a width of 240 it moves from 304 to 120. In later steps x is the middle
        // from the start, so a tap cannot leave it halfway.
        if (step_ == GACHA_STEP_SHIP_ARRIVAL)
            x = Graph::Easing(width + 64, width / 2, 30, std::min(frame_, 30), 80);
        // Switches between 0 and 1 every 12 counts. loopCounter_ is used because frame_ starts
        // again with each step.
        int swell = loopCounter_ / 12 % 2;
        DrawSprite(g, set, SEA, width / 2, height);
        DrawSprite(g, set, SHIP, x, height - 48 + swell, {.scale = 200});
        DrawSprite(g, set, PIER, width / 2, height);
    }

    // The position of the picture of a ball: one in the middle, or rows of 3, 2, 3 and 2.
    Pos PlaceOf(int index, int width, int height) const {
        constexpr Pos CAPSULE_POSITIONS[] = {{0, 0},    {74, 0},   {151, 0},  {35, 57},
                                             {109, 57}, {0, 112},  {74, 112}, {151, 112},
                                             {35, 169}, {109, 169}};
        // From the eleventh ball on the places repeat: ball 13 lies on ball 3.
        Pos place = prizes_.size() == 1 ? Pos{74, 70} : CAPSULE_POSITIONS[index % 10];
        // The layout is centred for a width of 240, and max keeps low screens from pushing it up
        // by more than 8. On 240 by 320, ball 3 at {35, 57} comes to {51, 102}.
        return {place.x + 16 + (width - 240) / 2, place.y + std::max(height - 275, -8)};
    }
    // Negative until the ball has its turn, then growing past 40 while later balls open. At frame
    // 85, balls 0 to 3 have the times 85, 45, 5 and −35. The result step gives 40 for all of them,
    // so they count as open.
    int TimeOf(int index) const {  // frames of its turn; it stays open
        return step_ == GACHA_STEP_RESULT        ? CAPSULE_PERFORM_FRAME_LENGTH
               : step_ < GACHA_STEP_CAPSULE_OPEN ? -1
                                                 : frame_ - CAPSULE_PERFORM_FRAME_LENGTH * index;
    }

    void DrawFloat(Graphics& g, int index, Pos at) const {
        const GachaPrize& prize = prizes_[index];
        int time = TimeOf(index);
        bool open = time >= kOpens, waits = IsBest(turn()) && turn() != index;
        // `at` is a copy, so the shaking moves neither the other balls nor the lights of
        // DrawOpening.
        if (turn() == index && IsBest(index) && !open) {  // the ball shakes
            constexpr float kDegree = 3.14159265f / 180;
            at.x += int(2 * std::cos(float(100 * time) * kDegree));
            at.y += int(1.5f * std::sin(float(60 * time) * kDegree));
        }
        if (waits) g.PushRenderMode(Graphics::OP_REPL, 96, 96);
        // The frames come in pairs, closed and open, for each rank above D; D and anything below
        // it share the first pair. Two ranks above D gives frame 4 closed and 5 open.
        DrawSprite(g, Sprites(AppData::RSRES_GACHA), FLOATS, at.x, at.y,
                   {.frame = int(open) + 2 * std::max(prize.Rank - GachaPrize::RANK_D, 0)});
        if (waits) g.PopRenderMode();
        if (!open) return;
        int x = at.x + 32, rise = Graph::Easing(0, -10, 10, std::min(time - kOpens, 10), 80);
        DrawGachaPrize(g, prize, x, at.y + 62 + rise, loopCounter_);
        // The next ball runs 40 frames behind, so this name disappears at time 60, just when the
        // next one appears at its time 20.
        constexpr int kNamed = 20;
        if (time < kNamed) return;
        // Until the next ball has a name: long ones would cover each other.
        if (time < CAPSULE_PERFORM_FRAME_LENGTH + kNamed && step_ != GACHA_STEP_RESULT) {
            g.PushFont(8);
            g.SetColor(AppData::ColorWhite);
            // Half the width plus a margin of 2 limits the centre of the text. A name 60 pixels
            // wide has a half of 32 and stays between 32 and 208 on a width of 240.
            int half = g.StringWidth(prize.GetName()) / 2 + 2;
            g.DrawStringBold(prize.GetName(), Clamp(x, half, GetGameWidth() - half), at.y + 64,
                             AppData::ColorBlack, Graphics::ANCHOR_CENTER);
            g.PopFont();
        }
        DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, x + 22, at.y + 16,
                   {.frame = prize.Rank, .scale = 50, .anchor = kMiddle});
    }

    void DrawOpening(Graphics& g, Pos at) const {
        int time = TimeOf(turn()), x = at.x + 32, y = at.y + 40;
        if (!IsBest(turn())) {
            int left = time - kOpens;
            // The flash grows until the ball opens and then shrinks to 0 within 10 frames. After a
            // tap the time is already 30, so nothing of it is drawn.
            int scale = left <= 0 ? int(Easing::BackOut(0.0f, 150.0f, float(kOpens), float(time)))
                                  : Graph::Easing(150, 0, 10, std::min(left, 10), 80);
            if (scale > 0) DrawFlash(g, x, y, loopCounter_, scale, std::min(scale, 128));
            return;
        }
        // Two lights circle around the ball. Then a pillar of light rises and the screen turns
        // white.
        int radius = Graph::Easing(45, 0, kOpens, std::min(time, kOpens), -100);
        // The two lights stand opposite each other and turn by 18 degrees a frame, while the
        // radius shrinks from 45 to 0 at the moment of opening.
        for (int side : {0, 180}) {
            float angle = float(18 * time + side) * 3.14159265f / 180;
            if (time < kOpens)
                DrawFlash(g, x + int(float(radius) * std::cos(angle)),
                          y + int(float(radius) * std::sin(angle)), loopCounter_,
                          Graph::Easing(150, 25, kOpens, time, -100),
                          Graph::Easing(255, 0, kOpens, time, 0));
        }
        // The pillar keeps its foot and grows upwards, reaching a width of 48 and a height of 116
        // in its last frame.
        if (time >= 8 && time <= 16) {
            int width = Graph::Easing(0, 48, 8, time - 8, 0), foot = at.y + 58;
            int height = Graph::Easing(0, 116, 8, time - 8, 100);
            g.PushRenderMode(Graphics::OP_ADD, 160, 255);
            g.FillRect(x - width / 2, foot - height, width, height, AppData::Rgb(0xFF, 0xF2, 0xA8));
            g.PopRenderMode();
        }
        constexpr int kWhite = 200;
        // Leaving out frame 12 makes the white flicker. The ball changes to its open picture at
        // frame 13, under the white, which then fades from 200 to 0 over ten frames.
        if (time == 10 || time == 11 || time == 13 || time == 14)
            DrawScreenFilter(g, Graphics::WHITE, kWhite);
        else if (time >= 15 && time < 25)
            DrawScreenFilter(g, Graphics::WHITE, Graph::Easing(kWhite, 0, 10, time - 15, -100));
    }

    void DrawResult(Graphics& g) const {
        constexpr int GACHA_RESULT_WINDOW_WIDTH = 186, GACHA_RESULT_WINDOW_HEIGHT = 222;
        constexpr int kRow = 16, kNameWidth = 122;
        SetOffsetPosCenter(g, GACHA_RESULT_WINDOW_WIDTH, GACHA_RESULT_WINDOW_HEIGHT);
        DrawSprite(g, Sprites(AppData::RSRES_GACHA), RESULT_WINDOW, 0, 0);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("結果", 93, 12, AppData::ColorBlack, kMiddle);
        // The list unrolls by this many pixels a frame: one row of 16 takes 16 frames, ten rows of
        // 160 take 18. Ten rows end at 184, just above the text at 189.
        int speed = prizes_.size() == 1 ? 1 : 9;
        g.ClipRect(0, 24, GACHA_RESULT_WINDOW_WIDTH,
                   std::min(frame_ * speed, kRow * int(prizes_.size())), true);
        for (int i = 0; i < int(prizes_.size()); i++) {
            int y = 26 + kRow * i;
            g.SetColor(AppData::ColorWhite);
            std::string rank = Language::LT("<0>ﾗﾝｸ", GachaPrize::RANK_ALPHABETS[prizes_[i].Rank]);
            g.DrawStringBold(WidenKatakana(rank), 14, y, AppData::ColorBlack);
            std::string name = prizes_[i].GetName();
            g.SetColor(AppData::ColorBlack);
            auto smaller = LF("", g, name, kNameWidth);
            g.DrawString(smaller ? &*smaller : nullptr, name, 58, y);
        }
        g.PopClip();
        g.PushFont(10);
        TextLayout::Draw(g, WhatNow(), 5, 189, 176, 24, AppData::ColorBlack, 4, kMiddle);
        g.PopFont();
    }
    // The friend lottery has a sentence of its own, the other types share one with their name
    // filled in, and Job adds a second line about where to recruit.
    std::string WhatNow() const {
        if (type_ == GachaType::Friend) return Language::LT("フレンドのおかげですね");
        std::string text =
            Language::LT("<0>を紹介してもらいました", GachaPrize::GetTypeName(type_));
        if (type_ == GachaType::Job) text += "<br>" + Language::LT("タウンホールで募集できます");
        return text;
    }

    GachaType type_;
    int count_;
    // Filled once in OnInit. The order decides the turns, the places on the screen and the rows of
    // the result.
    std::vector<GachaPrize> prizes_;
    UnplacedGoods unplaced_{*this};
    bool goodsWait_ = false;  // no town had room for some prizes
    Step step_ = GACHA_STEP_SHIP_ARRIVAL;
};

}  // namespace

SubFormRef CreateGacha(GachaType type, int count) { return std::make_shared<Gacha>(type, count); }
SubFormRef CreateGachaResult() {
    return std::make_shared<SubForm>(ScreenTraits{.type = TYPE_GACHA_RESULT});
}

}  // namespace game
