// Residents earn points for their town. When the points are full, a button above the town hall lets
// the player upgrade it. When that upgrade is finished, the town has the next rank.
#include "game/town/town_rank.h"

#include <algorithm>

#include "app/touch.h"
#include "game/common/app_data.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/around_effect_system.h"
#include "game/town/define.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/facility_boards.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The parameter's value is the rank itself, its exp the points gathered towards the next one.
// Callers get a reference, so what they set changes the town directly.
Parameter& RankOf(const Entity& town) { return town.parameter()[Param::Rank]; }

// Each screen goes on top of the others, so the player sees the last one first.
void Show(const SubFormRef& screen) { FormManager::GetInstance().Push(screen); }

// The player's achievements so far, for the summary at every fifth rank.
std::array<int, 9> Achievements(World& world, int rank) {
    // Adds 1 for a record that is found and passes the test, otherwise 0. The test is not run on
    // records that are not found yet.
    auto count = [](auto& table, auto fits) {
        int found = 0;
        for (const auto& record : table) found += record.isFound() && fits(record);
        return found;
    };
    int defeated = 0, stocks = 0, abilities = 0;
    for (const MonsterData& monster : Data::monsterData) defeated += monster.defeatCount();
    // Sums the stocks of all towns. The rank is left out because it is stored as a parameter like
    // the stocks but is no stock.
    for (Entity* town : world.system<TownSystem>().towns())
        for (const Parameter& stock : *town->parameter().paramSet)
            if (stock.id() != Param::Coin && stock.id() != Param::Energy &&
                stock.id() != Param::Rank)
                stocks += town->parameter().GetValue(stock.id());
    // An ability that has a maximum counts with that maximum, so a value that is low at the moment
    // does not shrink the sum.
    for (Entity& e : OstrelSystem::GetResidents(world, false))
        for (int id : JobData::PARAM_IDS)
            abilities += JobData::ParamHasMaxValue(id) ? Param::GetMaxValue(&e, id)
                                                       : Param::GetValue(&e, id);
    // The nine values are told apart only by their position, so a change of order here must be
    // matched by whoever reads the array.
    return {world.ostrelEntity()->ostrel().peaceRate,
            defeated,
            stocks,
            abilities,
            rank,
            OstrelSystem::CountResidnets(world, true),
            count(Data::equipData,
                  [](const EquipData& equip) { return equip.GetTotalParamValue(nullptr) > 0; }),
            count(Data::itemData,
                  [](const ItemData& item) {
                      return item.category == ItemData::CATEGORY_GLOBAL_ITEM ||
                             item.category == ItemData::CATEGORY_ITEM;
                  }),
            count(Data::mapChipData,
                  [](const MapChipData& chip) { return chip.Check(MapChipData::FLAG_PLACABLE); })};
}

// Needs the new rank, and is called only when it beats the saved best one. If both screens are
// due, the player sees the summary before the king's screen, because it is pushed later.
void CelebrateBestRank(World& world, int rank) {
    constexpr int kTallyEvery = 5;
    Entity* king = OstrelSystem::GetKing(world);
    // The king may be missing, so he is tested before his job is read. A king who already has the
    // highest rank gets no screen.
    if (rank % Define::TOWN_RANK_INTERVAL_OF_KING_RANK_UP == 0 && king &&
        king->human().job().rank != Define::kHighestKingRank)
        Show(CreateKingRankUp(king));
    if (rank % kTallyEvery == 0) Show(CreateHighscore(Achievements(world, rank)));
}

}  // namespace

// This limit rises with the effect of valuables, so it can change during play. It is separate from
// the maxValue stored in the rank parameter, which CanRankup tests.
int TownSystem::GetMaxTownRank() {
    return Define::DEFAULT_MAX_TOWN_RANK +
           ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_TOWN_RANK);
}

bool TownSystem::IsMaxTownRank(const Entity* town) {
    return IsAlive(town) && RankOf(*town).value() >= GetMaxTownRank();
}

// True when the points are full and the stored maximum is not reached. The limit from
// GetMaxTownRank is not part of this test; AnyTownCanRankup and GetHallButtons add it with
// IsMaxTownRank. A hall that is still being upgraded also gives false, which hides the upgrade
// button meanwhile.
bool TownSystem::CanRankup(const Entity* town) {
    if (!IsAlive(town) || !IsAlive(town->town().townhall) ||
        town->town().townhall->facility().isUpgrading())
        return false;
    const Parameter& rank = RankOf(*town);
    return rank.value() < rank.maxValue() && rank.exp() >= rank.maxExp();
}

bool TownSystem::AnyTownCanRankup() const {
    return std::ranges::any_of(
        towns(), [](const Entity* town) { return CanRankup(town) && !IsMaxTownRank(town); });
}

// Checks nothing itself: the town must have a hall, and its rank must be one that can still rise.
// Rankup makes sure of this with CanRankup.
void RaiseRank(Entity& town) {
    World& world = town.world();
    Parameter& points = RankOf(town);
    Entity& hall = *town.town().townhall;
    // Must be read before the rank changes, because the end of this function compares it with the
    // new area to see whether the town gains land.
    Rect before = TownSystem::GetTownAreaExpansionRect(hall);
    // Points beyond the full amount are lost: with 130 of 100 points the next rank starts at 0,
    // not at 30.
    points.SetExp(0);
    Param::AddValue(&town, Param::Rank, 1);
    // points refers to the parameter that was just raised, so this is already the new rank.
    int rank = points.value();
    // The entry of a rank holds the points needed to reach it. A town that has just become rank 4
    // therefore takes its new goal from entry 5. At the highest rank there is no next goal, and
    // the old one stays.
    if (rank < points.maxValue()) points.SetMaxExp(Data::rankData.Get(rank + 1).exp);

    const RankData& now = Data::rankData.Get(rank);
    hall.parameter()[Param::Stamina].SetMaxValue(now.staminaCapacity);
    hall.parameter()[Param::StaminaStock].SetMaxValue(now.staminaPumpCapacity);
    FacilityData& kind = hall.facility().GetData();
    // The level follows the rank only once the rank has reached it: with level 5, a town that gets
    // to rank 3 changes nothing, while one that gets to rank 5 levels it up.
    if (rank >= kind.level) kind.Levelup();
    FacilitySystem::UpdateAndRecoveryFacilityMaxHp(hall);
    FacilitySystem::FollowTownRank(town);
    world.system<AroundEffectSystem>().Refresh();
    if (TownSystem::GetTownAreaExpansionRect(hall) != before) GainLand(town, hall);
}

// Returns false and changes nothing if the town is not ready. Since CanRankup refuses a hall under
// upgrade, that state must have ended before this call.
bool TownSystem::Rankup(World& world, Entity* town) {
    if (!CanRankup(town)) return false;
    RaiseRank(*town);
    int rank = RankOf(*town).value();
    // The rank has already been raised, so rank - 1 is the entry the town has just left.
    const RankData &now = Data::rankData.Get(rank), &before = Data::rankData.Get(rank - 1);
    if (rank % Define::TOWN_AREA_EXPANSION_RANK_INTERVAL == 0)
        AppData::ExecEvent(EVENT_TOWN_AREA_EXPANDED);
    // best is a reference into the saved data, so assigning to it stores the record. The record is
    // shared by all towns: if one has reached rank 10, a second town that gets to rank 5 brings no
    // summary.
    if (int32_t& best = AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK); rank > best) {
        best = rank;
        CelebrateBestRank(world, rank);
    }
    // Pushed last, so the player sees it before the screens from CelebrateBestRank. The second
    // number is the gain in room: from 10 to 12 residents it is 2.
    Show(CreateRankUp(now.bonusCoin, now.maxResidents - before.maxResidents));
    return true;
}

// Moves the waiting points from expBuf to exp and tells the player when they become full.
void TownSystem::OnGetExp(Entity* e, int paramId) {
    if (!IsAlive(e) || !e->hasTown()) return;
    Parameter& points = e->parameter()[paramId];
    // Must be read before the points are added, so that the message comes only at the moment of
    // filling. From 95 of 100, a gain of 10 shows it; a further gain of 3 does not.
    bool wasFull = points.exp() >= points.maxExp();
    points.SetExp(points.exp() + points.expBuf());
    // Without this, the next event would add the same points again.
    points.SetExpBuf(0);
    if (points.exp() < points.maxExp()) return;
    // Only at the highest rank are the points cut to the full amount. Below it they may exceed the
    // goal until RaiseRank sets them to 0.
    if (points.value() >= points.maxValue()) points.SetExp(points.maxExp());
    if (!wasFull && IsAlive(e->town().townhall))
        InfoSystem::AddPopupAt(world_, Language::LT("<0> ﾗﾝｸﾎﾟｲﾝﾄ満ﾀﾝ!", e->town().name),
                               At(*e->town().townhall));
}

// Takes the points only if the check passes; on false nothing has been taken.
bool TownSystem::UsePoint(int type, int use) {
    if (!AppData::CheckPoint(type, use)) return false;
    AppData::SubPoint(type, use);
    return true;
}

// ---- The buttons above the town halls

namespace {

constexpr int kWidth = 38, kHeight = 38;

// Packs the button into the upper 16 bits and the town id into the lower ones, so ids must fit
// into 0 to 65535. Button 3 of town 2 gives 196610, which OnButtonTouch splits again.
int ValueOf(int button, const Entity& town) { return button << 16 | town.town().id; }

struct HallButton {
    int button, seb, frame = 0;
    bool dark = false;
};
void DrawHallButton(Graphics& g, const Entity& town, const HallButton& button, Pos at) {
    // The position is the middle of the button's bottom edge, so the tested rectangle starts 19 to
    // the left and 38 above it.
    if (!AppData::IsInOffscreen(at.x - kWidth / 2, at.y - kHeight, kWidth, kHeight)) return;
    DrawTouchButton(g, Sprites(AppData::RSRES_GAME), button.seb, at.x, at.y,
                    {.kind = ID_BUTTON,
                     .value = ValueOf(button.button, town),
                     .sprite = {.frame = button.frame},
                     .touch = TouchOption::Create().Margin(0, 0, 5, 5),
                     .dark = button.dark,
                     .inWorld = true});
}

}  // namespace

bool TownSystem::NeedsDrawDynamic() { return enabled() && !world_.systemManager().isPause; }

TownSystem::HallButtons TownSystem::GetHallButtons(const Entity& town) const {
    // Before this start flag is set, neither form of the resident button appears. Afterwards a
    // town with room shows the invitation all the time, a full one only while buttonHideFrame_ is
    // running.
    bool invites = AppData::CheckStartFlag(AppData::ResidentAdd),
         isFull = IsResidentsFull(world_, &town);
    return {.rise = CanRankup(&town) && !IsMaxTownRank(&town),
            .invite = invites && !isFull,
            .isFull = invites && isFull && buttonHideFrame_ >= 0};
}

void TownSystem::DrawDynamic(Graphics& g) {
    for (const Entity* town : towns()) {
        const Entity* hall = town->town().townhall;
        if (!IsAlive(hall)) continue;
        HallButtons buttons = GetHallButtons(*town);
        Pos at = RoofOf(*hall);
        // Moves the buttons by one pixel every 10 frames: frames 0 to 9 add 0, frames 10 to 19 add
        // 1, then it repeats.
        at.y += frame_ / 10 % 2;
        // Two buttons each move half a step away from the middle of the roof; a single one stays
        // in the middle.
        int aside = buttons.count() > 1 ? kButtonStep / 2 : 0;
        if (buttons.rise)
            DrawHallButton(g, *town,
                           {.button = ButtonIds::RankTownUp,
                            .seb = RESGAME_SEB_RANKUP_BUTTON,
                            .dark = !FacilitySystem::CheckLvupItems(*hall)},
                           {at.x - aside, at.y});
        // The two cases exclude each other, so one button serves both. For a full town it uses
        // frame 1 and stands a whole step to the right.
        if (buttons.invite || buttons.isFull)
            DrawHallButton(g, *town,
                           {.button = ButtonIds::AddResident,
                            .seb = RESGAME_SEB_ADD_RESIDENT_BUTTON,
                            .frame = buttons.isFull},
                           {at.x + (buttons.isFull ? kButtonStep : aside), at.y});
    }
}

void TownSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    // Reverses ValueOf: 196610 gives button 3 here and town 2 below.
    int value = ButtonSystem::GetClicked(e), button = value >> 16;
    if (button != ButtonIds::AddResident && button != ButtonIds::RankTownUp) return;
    Entity* town = SearchTown(value & 0xFFFF);
    if (!town) return;
    if (button == ButtonIds::RankTownUp) {
        SetCurrentTown(town);
        // Only asks for confirmation; the rank does not change here.
        AppData::Push(CreateFacilityLvupConfirm(town->town().townhall));
    } else if (AppData::CheckStartFlag(AppData::ResidentAdd)) {
        SetCurrentTown(town);
        AskForResident(*town);
        world_.Send(EventType::TownhallTouch, town);
    }
}

// If no job can be hired, the dialog offers to draw a new job in the trade.
void TownSystem::AskForResident(Entity& town) {
    if (IsResidentsFull(world_, &town)) return;  // a draw or a relocation would add one too many
    bool anybody = false;
    // One suitable job is enough: a resident's job, not a king's, that is found and still has
    // chances to recruit.
    for (const JobData& job : Data::jobData)
        anybody |= !job.isKing() && job.type == JobData::TYPE_RESIDENT && job.isFound() &&
                   job.recruitChancesNum() > 0;
    // Until the trade is open there is nothing to offer, so the list of residents appears even if
    // nobody can be hired.
    if (anybody || !AppData::CheckStartFlag(AppData::GachaStart))
        return void(AppData::Push(CreateNewResidentSelect(&town)));
    // The answers follow the order of the labels: 0 is the list, 1 the trade, and any other answer
    // does nothing. The town is captured by reference and used after this function has returned,
    // so it must outlive the dialog.
    AppData::Push(
        MakeDialog("あたらしい住民を追加するには<br>貿易で<co=20f0f0>職業を入手</co>しましょう。",
                   "リスト\t貿易", [&town](int answer) {
                       if (answer == 1) AppData::Push(CreateGachaCountSelect(GachaType::Job));
                       if (answer == 0) AppData::Push(CreateNewResidentSelect(&town));
                   }));
}

}  // namespace game
