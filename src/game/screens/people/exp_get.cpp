/*
 * Hands out the prizes of a fight while cards of the party show the gain. The constructor sorts
 * the members and merges the prizes; then OnUpdate calls Share, which gives each prize in small
 * portions over 21 updates and moves shared_ on to the next. The abilities really grow during the
 * animation, so the gauges and levels on the cards are read straight from the entities. The player
 * can leave once IsDone holds, and rest_ has a callback that gives out what is left without any
 * show.
 */
#include <algorithm>
#include <utility>

#include "game/combat/battle_system.h"
#include "game/combat/exp_system.h"
#include "game/common/colors.h"
#include "game/common/sound.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/entity.h"
#include "game/program/game_save.h"
#include "game/screens/debt.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/effect_ids.h"
#include "game/view/effect_system.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {
namespace {

using AppData::Rgb;

constexpr int kCard = 54, kBadge = 60, kBadgeRoom = 10;  // above each card
// 10 + 54 = 64 pixels for each row.
constexpr int kRow = kBadgeRoom + kCard, kColumns = 3, kMostRows = 4;

// Shares the experience of a party, one ability after the other. Members who have fallen get none,
// unless the rules allow it.
class ExpGet final : public SubForm {
  public:
    // The rows are rounded up: 7 members give (7 + 2) / 3 = 3, and an empty party still gets one.
    // rows_ must be declared before list_, because members are initialized in the order of
    // declaration and the height of the list uses it.
    ExpGet(const std::vector<Entity*>& members, const std::vector<BattlePrize>& prizes,
           bool allowWounded)
        : SubForm({.type = TYPE_EXP_GET, .right = SOFT_NONE, .offsetY = 13}),
          rows_(std::clamp((int(members.size()) + kColumns - 1) / kColumns, 1, kMostRows)),
          list_(*this,
                {.cellW = kBadge, .cellH = kRow, .columns = kColumns, .height = rows_ * kRow}) {
        for (Entity* e : members) {
            // HP is read once, here. Healing or wounds that come later change neither the pose nor
            // who learns.
            bool stands = Param::GetValue(e, Param::HP) > 0;
            members_.push_back({.entity = e, .stands = stands, .learns = stands || allowWounded});
        }
        // Those who stand come first, and within both groups the order of the party stays.
        std::ranges::stable_partition(members_, &Member::stands);
        // Prizes for the same ability are added up, in the order in which each first appears: 5
        // for A, 3 for B and 2 for A become 7 for A and 3 for B. Each ability thus gets a single
        // run of the gauge.
        for (const BattlePrize& prize : prizes) {
            auto same = std::ranges::find(prizes_, prize.paramId, &BattlePrize::paramId);
            if (same == prizes_.end())
                prizes_.push_back(prize);
            else
                same->value += prize.value;
        }
    }

  private:
    static constexpr int kFlow = 20;

    // `frame` is the age of the badge and `level` the level it announces.
    struct LevelUp {
        int frame, paramId, level;
    };
    struct Member {
        Entity* entity;
        bool stands, learns;
        int coming = 0;                      // not yet received part of the experience
        std::vector<LevelUp> levelUps = {};  // those whose badges are visible
    };

    bool IsDone() const { return shared_ == prizes_.size(); }
    // Valid only while IsDone is false; afterwards the index is one past the end.
    const BattlePrize& prize() const { return prizes_[shared_]; }

    // DrawMember takes the frame of the cards from the battle images, so they must be loaded even
    // when no fight has done it.
    void OnInit() override {
        if (!AppData::GetResourceManager(AppData::RSRES_BATTLE))
            AppData::LoadResource(AppData::RSRES_BATTLE);
        list_.Show(int(members_.size()));
        jingle_ = AppData::RESSOUND_SND_SE_KIRAN1;
    }
    void OnUpdate() override {
        int shown = Sprites(AppData::RSRES_GAME).seb[RESGAME_SEB_LEVEL_UP]->GetMaxFrame();
        // The badges age before Share adds new ones, so a new badge is first drawn at frame 0.
        // Without the removal a member would go on cheering and the old badges would pile up.
        for (Member& member : members_) {
            for (LevelUp& up : member.levelUps) up.frame++;
            std::erase_if(member.levelUps, [&](const LevelUp& up) { return up.frame >= shown; });
        }
        if (!IsDone()) Share(Graph::Easing(prize().value, 0, kFlow, frame_, 80), true);
    }
    // `rest` is the part that comes later.
    void Share(int rest, bool celebrates) {
        for (Member& member : members_) {
            if (!member.learns || !game::IsAlive(member.entity)) continue;
            // The gain is worked out for each member once per prize, so `coming` can start above
            // or below the plain prize. The first portion evens this out: with a gain of 120 and a
            // rest of 100, 20 are learned at once. The portions always add up to the gain when the
            // last rest is 0.
            if (frame_ == 0) member.coming = ExpSystem::CalcGainExp(*member.entity, prize().value);
            int levels = ExpSystem::Learn(*member.entity, prize().paramId,
                                          std::exchange(member.coming, rest) - rest);
            if (levels > 0 && celebrates) Celebrate(member, levels);
        }
        // Runs for frame_ 0 to 20, then starts the next prize at 0, which is what makes the gains
        // be worked out again.
        if (frame_++ < kFlow) return;
        frame_ = 0;
        shared_++;
    }
    void Celebrate(Member& member, int levels) {
        int paramId = prize().paramId;
        // Learn has already raised the level, so the badges count back from it. Level 7 after two
        // steps gives badges for 6 and then 7.
        int level = member.entity->parameter()[paramId].level();
        while (levels-- > 0) member.levelUps.push_back({0, paramId, level - levels});
        AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
        if (paramId != Param::Potential) return;
        // A rise of Potential also opens a screen of its own, on top of this one.
        const HumanComponent& human = member.entity->human();
        Push(CreatePotentialUp(member.entity, human.job().id, human.gender));
    }
    // Taps are ignored while experience still flows. OnBack takes the same way, so leaving early
    // is not possible with either key.
    void OnSelect() override {
        if (!IsDone()) return;
        AppData::ReserveAutoSave();  // it also waits until the end of the fight
        Pop();
    }
    void OnBack() override { OnSelect(); }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        constexpr int kWidth = 216, kHead = 20, kFoot = 7;
        const GameView& view = GameView::GetInstance();
        int height = kHead + rows_ * kRow + kFoot;
        int x = (view.GetGameWidth() - kWidth) / 2, y = (view.GetGameHeight() - height) / 2;
        g.PushOrigin(0, 0, false);
        DrawBox(g, x, y, kWidth, height, {Rgb(75, 40, 10), Rgb(201, 141, 89), Rgb(169, 114, 65)});
        g.PushFont(10);
        g.DrawString("経験値を獲得しました", x + kWidth / 2, y + 12, kMiddle, AppData::ColorWhite);
        g.PopFont();
        // A tap anywhere continues. A list that can be scrolled needs its own touches.
        bool scrolls = list_.GetCount() > rows_ * kColumns;
        // Scrolling starts with the 13th member, since 4 rows of 3 hold 12 cards.
        if (scrolls) GameView::AddTouch(ID_DLGCMD);
        list_.Draw(g, x + 17, y + kHead, [&](int index, int cellX, int cellY) {
            // While experience flows the cards take no touches, even in a long list.
            list_.addTouchEnabled = scrolls && IsDone();
            // The card is 54 wide in a cell of 60, so it moves in by 3 pixels; the badges use the
            // room on the sides and above.
            DrawMember(g, members_[index], cellX + (kBadge - kCard) / 2, cellY + kBadgeRoom);
        });
        if (!scrolls) GameView::AddTouch(ID_DLGCMD);
        if (IsDone())
            DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, x + kWidth - 20,
                       y + height - 14 + loopCounter_ / 8 % 2);
        g.PopOrigin();
    }
    // A member who is gone leaves an empty cell, so the others keep their places. Those who learn
    // nothing get a half transparent card and lie down.
    void DrawMember(Graphics& g, const Member& member, int x, int y) const {
        constexpr int kFrame = 14;
        if (!game::IsAlive(member.entity)) return;
        if (!member.learns) g.PushRenderMode(Graphics::OP_ADD, 128, 127);
        g.DrawImage(Sprites(AppData::RSRES_BATTLE).GetImage(kFrame), x, y);
        if (!member.learns) g.PopRenderMode();
        const auto& ups = member.levelUps;
        for (const LevelUp& up : ups)
            DrawEffectSeb(g, up.frame, x + 27, y + 46, EffectIds::SebId(EffectIds::LEVEL_UP_LARGE),
                          EffectIds::LEVEL_UP_LARGE);
        // With a badge, the pose runs on the age of the newest one, so the cheering starts afresh
        // at each level up.
        DrawHuman(g, *member.entity, x + 27, y + 51,
                  {.seb = !member.learns             ? Pose::LIES
                          : !ups.empty() || IsDone() ? Pose::CHEERS
                                                     : Pose::WAITS,
                   .frame = ups.empty() ? loopCounter_ : ups.back().frame});
        // DrawGain reads prize(), so it must not be called after the last prize.
        if (member.learns && !IsDone()) DrawGain(g, member, x, y);
        for (const LevelUp& up : ups)  // above the face
            EffectSystem::DrawLevelUpEffect(g, x - 3, y - 19, up.frame, up.paramId, up.level);
    }
    void DrawGain(Graphics& g, const Member& member, int x, int y) const {
        DrawParameterIcon(g, x + 12, y + 2, prize().paramId);
        DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_EXP_MINI, x + 28, y + 3);
        GaugeSystem::DrawGauge(g, x + 2, y + 16, RESGAUGE_IMG_EXP,
                               member.entity->parameter()[prize().paramId].expRate());
        // `coming` counts down as Share hands out the portions, and the number disappears at 0.
        if (member.coming > 0)
            DrawNumImage(g, "+" + std::to_string(member.coming), RESCOM_SEB_NUM_BLUE, x + 27,
                         y + 15, {.anchor = Graphics::ANCHOR_CENTER});
    }

    int rows_;
    ScreenList list_;
    std::vector<Member> members_;
    std::vector<BattlePrize> prizes_;  // one for each ability
    size_t shared_ = 0;
    // Declared last, so it is destroyed before the lists its callback works on. Share(0, false)
    // gives the whole remainder in one call; the further calls add 0 until frame_ has run through
    // and shared_ moves on.
    Debt rest_{*this, [this] {
                   while (!IsDone()) Share(0, false);
               }};
};

}  // namespace

SubFormRef CreateExpGet(std::vector<Entity*> members, std::vector<BattlePrize> exps,
                        bool allowWounded) {
    return std::make_shared<ExpGet>(members, exps, allowWounded);
}

}  // namespace game
