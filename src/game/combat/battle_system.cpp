/*
 * Runs one battle between two teams in a world apart from the realm, and carries its outcome back.
 * Start places the teams, then Update moves through entrance, optional bonus banner, fight, ending
 * and, after a won conquest, the sharing of experience. Fighters stand for people and monsters of
 * the realm, which they reach through an id on their blackboard. Finish hands out chests, sends
 * the members home and leaves the battle; retreat and BreakOff lead to it by shorter ways. Blows
 * and cures arrive as events and are merely shown here.
 */
#include "game/combat/battle_system.h"

#include <algorithm>

#include "app/canvas.h"
#include "app/keypad.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/define.h"
#include "game/combat/fighter_system.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/currency.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/special_boss_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/economy/item_use.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/progress/mission_system.h"
#include "game/progress/my_billing.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/define.h"
#include "game/view/animation_set.h"
#include "game/view/battle_screen.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "graphics/graph.h"
#include "language/language.h"

namespace game {
namespace {

using Human = HumanComponent;
// The distance on both the x and the z axis from which the own team slides in, and the number of
// frames that this takes.
constexpr int kEntranceWay = 250, kEntranceFrames = 20;

World& Realm() { return Worlds::Instance().Main; }

// The person or monster of the realm that a fighter stands for; null: there is none.
Entity* OriginOf(const Entity& fighter) {
    // An origin that belongs to another player also counts as none, so ShareExp and BringHome pass
    // over it.
    Entity* origin = Realm().GetEntity(fighter.ai().bl.Get(BKL::BATTLE_ORIGIN_ENTITY_ID, -1));
    return IsAlive(origin) && !origin->hasOwnerPlayer() ? origin : nullptr;
}

// Many monsters never leave a chest.
bool LeavesChests(const Entity* e) {
    return IsAlive(e) && e->hasMonster() &&
           e->monster().data().dropDataType == MonsterData::DROP_DATA_TYPE_TREASURE;
}

void MoveTo(Entity& e, float x, float z) {
    const MapComponent& map = e.world().map();
    e.position().x = x, e.position().z = z;
    // The old key must be read before the cell changes, because the event hands it to its
    // handlers. The event is sent even if the fighter stays within its cell.
    int old = map.GetCellKey(e.cell().xi, e.cell().yi);
    e.cell().xi = int(x) / map.stepX, e.cell().yi = int(z) / map.stepZ;
    e.world().Send(EventType::CellChange, &e, old);
}

}  // namespace

// The touch value of the second soft key, which OnTouchEvent compares with the value that was
// clicked.
const int BattleSystem::RETREAT = VALUE_KEY | KEYID_SOFT2;

void BattleSystem::Init(World& world) {
    world.AddEventHandler<&BattleSystem::OnAttack>(EventType::Attack, this);
    world.AddEventHandler<&BattleSystem::OnCure>(EventType::Cure, this);
    world.AddEventHandler<&BattleSystem::OnTouchEvent>(EventType::TouchEvent, this);
}

Entities BattleSystem::GetAllMembers(std::span<const Team> teams) {
    Entities all;
    for (const Team& team : teams)
        all.insert(all.end(), team.Member.Entities.begin(), team.Member.Entities.end());
    return all;
}
// A team without members counts as annihilated too, as all_of is true for an empty list. A fighter
// who is leaving no longer holds the battle open.
bool BattleSystem::IsAnnihilated(const Team& team) {
    return std::ranges::all_of(team.Member.Entities, [](const Entity* e) {
        return !IsAlive(e) || FighterSystem::StateOf(*e) == FighterSystem::Leaving;
    });
}

int BattleSystem::GetTerrain() const {
    const AreaData* area = conquest_ ? conquest_->area() : nullptr;
    return area ? area->terrain : -1;
}

// Call it once for each object: items_ and places_ are added to and not cleared first. The teams
// must be set before the entrance, which works on the members of the own team.
void BattleSystem::Start(const TeamMember& own, const TeamMember& opponents,
                         std::shared_ptr<BossConquest> conquest, Kind kind,
                         std::function<void()> leave) {
    kind_ = kind;
    leave_ = std::move(leave);
    teams_[0] = {0, own}, teams_[1] = {1, opponents};
    conquest_ = std::move(conquest);
    AppData::Saved(AppData::SYSSAVEI_GAME_SPEED) = 0;
    world_.system<FighterSystem>().OnStart({teams_[0], teams_[1]});
    for (const ItemData& item : Data::itemData)
        if (item.Check(ItemData::FLAG_BOSS_BATTLE_USEABLE)) items_.push_back(item.id);
    if (kind == Kind::Boss) {  // the chance grows with each battle without a bonus
        int& extra = AppData::Saved(AppData::SAVEI_BOSS_BATTLE_BONUS_CHANCE_EXTRA_RATE);
        // If the base rate were 10 and the raise 5, the chance would go 10, 15, 20 until a battle
        // gets its bonus, and then return to 10. Other kinds of battle leave the saved rate alone.
        if (Random::Hits(extra + Define::BOSS_BATTLE_BONUS_CHANCE_RATE)) {
            bool chests = std::ranges::any_of(opponents.Entities, &LeavesChests);
            // Without a monster that leaves chests, the bonus is for experience; otherwise each
            // kind has an even chance.
            bonusChance_ = Random::Hits(50) || !chests ? BONUS_CHANCE_EXP : BONUS_CHANCE_TREASURE;
            extra = 0;
        } else {
            extra += Define::EXTRA_RAISING_RATE_WHEN_BOSS_BATTLE_NO_BONUS_CHANCE;
        }
    }
    for (Entity* e : Own().Member.Entities) {
        // Dead members get an empty place as well, so that index i in places_ and in the member
        // list means the same fighter. The place is noted before the fighter is moved away from
        // it.
        places_.push_back(IsAlive(e) ? Vector3{e->position().x, 0, e->position().z} : Vector3{});
        if (IsAlive(e))
            MoveTo(*e, places_.back().x - kEntranceWay, places_.back().z + kEntranceWay);
    }
    ChangeState(STATE_STARTING);
}

// The state and the frame are set before the step that begins the new state. Entering STATE_ENDING
// settles the result and entering STATE_GETTING_EXP shares the experience, so each of them should
// be entered once.
void BattleSystem::ChangeState(State state) {
    state_ = state;
    frame_ = 0;
    if (state == STATE_ENDING) BeginEnding();
    if (state == STATE_GETTING_EXP) ShareExp();
}

void BattleSystem::Update(int) {
    constexpr int kBanner = 60;
    // Counting comes first, so the first update of a state sees frame 1.
    frame_++;
    switch (state_) {
        case STATE_STARTING:
            return UpdateStarting();
        case STATE_BONUS_CHANCE:
            if (frame_ >= kBanner) ChangeState(STATE_BATTLING);
            return;
        case STATE_BATTLING:
            return UpdateBattling();
        case STATE_ENDING:
            return UpdateEnding();
        case STATE_GETTING_EXP:
            // The battle waits here while the experience screen is open. If there was no
            // experience to share, no such screen was opened and the next update finishes.
            if (!FormManager::GetInstance().GetSubForm(TYPE_EXP_GET)) Finish();
    }
}

void BattleSystem::UpdateStarting() {
    constexpr int kReady = 30;
    if (frame_ == 2) AppData::PlaySe(AppData::RESSOUND_SND_SE_BTL_RUNAWAY);
    for (size_t i = 0; i < places_.size() && frame_ <= kEntranceFrames; i++) {
        Entity* e = Own().Member.Entities[i];
        if (!IsAlive(e)) continue;
        // The offset shrinks from 250 to 0, so at frame 20 everybody stands exactly on the noted
        // place. Until frame 30 they wait there.
        float left = float(Graph::Easing(kEntranceWay, 0, kEntranceFrames, frame_, 100));
        MoveTo(*e, places_[i].x - left, places_[i].z + left);
    }
    if (frame_ >= kReady)
        ChangeState(bonusChance_ == BONUS_CHANCE_NONE ? STATE_BATTLING : STATE_BONUS_CHANCE);
}

// ---- Fighting, and paying for another try

void BattleSystem::UpdateBattling() {
    if (asksForRetry_) {  // the world is paused while the question is open
        asksForRetry_ = false;
        // The exchange clears the answer for the next question. Unless the second button was
        // chosen, the battle ends.
        if (!std::exchange(wantsRetry_, false)) return ChangeState(STATE_ENDING);
        // The coins are checked before they are taken, and too few of them lead back to the same
        // question without using up a try.
        if (!AppData::CheckCoin(Define::BOSS_BATTLE_RETRY_COSTS[retryCount_])) {
            AppData::ExecNotEnoughEvent(AppData::CURRENCY_COIN);  // it lies above the question
            return AskForRetry();
        }
        // The count rises after the price is read: the first retry costs entry 0, the second entry
        // 1. The question shows the same entry, so the price asked is the price paid.
        AppData::SubCoin(Define::BOSS_BATTLE_RETRY_COSTS[retryCount_++]);
        world_.system<FighterSystem>().OnRetry();
        return ChangeState(STATE_BATTLING);
    }
    // The own team is tested first. If both teams fall together, the battle is lost, and the
    // player may be asked for a retry.
    bool lost = IsAnnihilated(teams_[0]);
    if (!lost && !IsAnnihilated(teams_[1])) return;
    // A retry needs a conquest with an area. The limit also keeps retryCount_ from passing the
    // maximum when it is used as an index into the costs.
    bool mayRetry = conquest_ && conquest_->areaDataId != -1 &&
                    retryCount_ < Define::BOSS_BATTLE_MAX_RETRY_TIMES;
    lost&& mayRetry ? AskForRetry() : ChangeState(STATE_ENDING);
}

void BattleSystem::AskForRetry() {
    // The flag makes UpdateBattling read the answer at its next run instead of testing the teams
    // again. Button 1 is the second label, the one that goes on.
    asksForRetry_ = true;
    AppData::Push(MakeDialog(
        Language::LT("全員復活して途中から<br>再挑戦しますか<br><pic=money><0>",
                     Define::BOSS_BATTLE_RETRY_COSTS[retryCount_]),
        "あきらめる\t" +
            Language::LT("再開(あと<0>回)", Define::BOSS_BATTLE_MAX_RETRY_TIMES - retryCount_),
        [this](int button) { wantsRetry_ = button == 1; }));
}

// ---- The end

void BattleSystem::BeginEnding() {
    using namespace AppData;
    world_.system<FighterSystem>().OnEnd();
    // Just the own team decides: if anybody in it still stands, the result is a victory.
    bool lost = IsAnnihilated(teams_[0]);
    result_ = lost ? Result::Defeat : Result::Victory;
    StopBgm(RESSOUND_SND_BGM_BATTLE);
    PlaySe(lost ? RESSOUND_SND_JINGLE_SAD : RESSOUND_SND_JINGLE_FANFARE_MAE);
    // The conquest learns its outcome now, before the player taps through the ending. A won match
    // between players is reported at this point too, and not in Finish.
    if (conquest_ && conquest_->areaDataId != -1)
        conquest_->state = lost ? BossConquest::Lose : BossConquest::Victory;
    if (isPvP() && !lost) Realm().system<PvPBattleSystem>().WinMatch();
}

// The first tap skips to the end of the animation, the next one continues.
void BattleSystem::UpdateEnding() {
    constexpr int kShown = 80;
    if (!Canvas::GetInstance().CheckKeyPulse(KEY_SELECT)) return;
    // The early tap moves the frame that Draw passes on to 80. Once 80 frames have gone by, the
    // first tap continues at once. Without a tap the ending stays.
    if (frame_ < kShown) {
        frame_ = kShown;
        return;
    }
    if (conquest_ && result_ == Result::Victory)
        ChangeState(STATE_GETTING_EXP);
    else
        Finish();
}

void BattleSystem::ShareExp() {
    AppData::PlayBgm(AppData::RESSOUND_SND_JINGLE_FANFARE_USHIRO);
    std::vector<BattlePrize> exps;
    int sum = 0;
    for (const BattlePrize& prize : prizes_)
        if (prize.type == PrizeType::Exp) exps.push_back(prize), sum += prize.value;
    if (exps.empty()) return;  // the next update continues
    std::vector<Entity*> people;
    bool monsters = false;
    // Each monster gets the same part of the sum, at least 1. With a divisor of 10, a sum of 250
    // would give 25 and a sum of 4 would give 1.
    int share = std::max(sum / Define::MONSTER_GAIN_EXP_DIVIDE_VALUE, 1);
    for (Entity* e : Own().Member.Entities) {
        Entity* origin = IsAlive(e) ? OriginOf(*e) : nullptr;
        if (!origin) continue;
        // Health and magic go back to the origin first, since the test for monsters below reads
        // the origin's health: a fallen monster learns nothing. Visitors get no more than these
        // two values. Other people are collected for the experience screen, while monsters learn
        // here.
        Param::SetValue(origin, Param::HP, Param::GetValue(e, Param::HP));
        Param::SetValue(origin, Param::MP, Param::GetValue(e, Param::MP));
        if (origin->hasVisitor()) continue;
        if (!origin->hasMonster()) {
            people.push_back(origin);
        } else if (const MonsterComponent& monster = origin->monster();
                   Param::GetValue(origin, Param::HP) > 0 && monster.level < monster.maxLevel) {
            MonsterSystem::Learn(*origin, share);
            monsters = true;
        }
    }
    AppData::Push(CreateExpGet(people, exps, false));
    if (monsters)
        AppData::Push(CreateMessageBox(Language::LT("参加モンスターが経験値 <0> GET!", share)));
}

void BattleSystem::Finish() {
    // The end can be reached from Update, from the retreat dialog and from BreakOff. The exchange
    // lets just the first of them through, so prizes are not given twice.
    if (std::exchange(isFinished_, true)) return;
    bool won = result_ == Result::Victory;
    Entity* boss = conquest_ ? conquest_->boss() : nullptr;
    // Chests appear in the realm where the boss stands. A lost battle of Kind::Boss still yields
    // the chests gathered so far, while a guerrilla battle needs a victory. Retreat yields none
    // because it clears the prizes beforehand.
    if (kind_ != Kind::PvP && boss)
        for (const BattlePrize& prize : prizes_)
            if (prize.type == PrizeType::Treasure && (won || !isGuerrilla())) {
                const PositionComponent& p = boss->position();
                ThrowOut(Realm().CreateTreasure({p.x, p.y, p.z}, prize.dataId));
            }
    if (isGuerrilla() && won && conquest_)
        if (SpecialBossData* guest = Data::specialBossData.Find(conquest_->spBossDataId))
            guest->AddDefeatCount(1);
    if (kind_ == Kind::Boss && conquest_) {
        // The members are sent home before the event goes out, so its handlers find them already
        // on their way. Clearing the prizes must come after the loop above, which reads them.
        BringHome();
        ClearPrizes();
        Realm().Send(won ? EventType::BossConquestVictory : EventType::BossConquestDefeat,
                     conquest_.get());
    }
    // This object is still asked for its kind afterwards, so leave_ must not destroy it.
    leave_();
    if (isPvP()) AppData::Push(CreateArenaResultReward(won));
    // The boss goes last, as its position was needed for the chests.
    if (isGuerrilla() && boss) boss->Destroy();
}

// For a battle screen that closes early: the player leaves the game, or there was a fault. A battle
// that is already decided counts. Otherwise it is cancelled, and all come home as they were before.
void BattleSystem::BreakOff() {
    if (isFinished_) return;
    if (result_ == Result::None) {
        if (!conquest_) return;
        // No result means that neither the ending nor a retreat has begun. The conquest is
        // cancelled without Finish, so no prizes or experience are given. A guerrilla boss is
        // removed from the realm here, which Finish would otherwise do.
        Realm().system<BossConquestSystem>().CancelConquest(*conquest_);
        if (Entity* guest = isGuerrilla() ? conquest_->boss() : nullptr) guest->Destroy();
        std::string news = Language::LT("討伐は途中で終わりました。<br>みんな、帰るところです。");
        MyBilling::GetInstance().AddApplyTask({.gift_ = "\t" + news});  // Wren says it next time
        return;
    }
    // Experience is shared on entering the next state, so a victory cut off during the ending must
    // still pass through it. In STATE_GETTING_EXP this has already happened and is not repeated.
    if (state_ == STATE_ENDING && conquest_ && result_ == Result::Victory)
        ChangeState(STATE_GETTING_EXP);
    Finish();
}

// The members appear one after another. Those who have fallen are thrown out and lie down.
void BattleSystem::BringHome() {
    bool won = result_ == Result::Victory;
    const Entities& members = Own().Member.Entities;
    // The mission gains one point for the battle, however many members belong to other players.
    if (won && std::ranges::any_of(
                   members, [](const Entity* e) { return IsAlive(e) && e->hasOwnerPlayer(); }))
        MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_FRIEND_CONQUEST, 1, -1);
    if (won)
        for (int id : conquest_->friendIds)
            if (MyFriend::GetInstance().IsFriend(id))
                AppData::Push(CreateFriendThank(id, conquest_->town()));
    for (size_t i = 0; i < members.size(); i++) {
        Entity* e = IsAlive(members[i]) ? OriginOf(*members[i]) : nullptr;
        // Monsters, and members without an origin in the realm, need no way home.
        if (!e || !e->hasHuman()) continue;
        // This is the health of the person in the realm, not that of the fighter.
        bool stands = Param::GetValue(e, Param::HP) >= 1;
        if (e->hasResident()) {
            Conquest::CancelMemberConquest(*e);
            // Old commands are removed before the new plan is made, so that nothing from before
            // the battle runs ahead of it.
            e->ai().RemoveAllCommands();
            Plan plan(*e);
            // The wait grows with the index in the team: member 0 waits 0 and member 3 waits 30.
            // Members who are passed over leave a gap.
            plan.Wait(10 * int(i)).Add({SCR_FADE_IN, 10});
            // For the fallen, ThrowOut is called while the plan is being built, and the value it
            // returns becomes the wait before STATE_DOWN.
            if (stands)
                plan.State(Human::STATE_GATHER);
            else
                plan.Animate(AnimationSet::BEHAVIOR_DOWN)
                    .Wait(ThrowOut(*e))
                    .State(Human::STATE_DOWN);
        } else if (e->hasVisitor() && !stands) {
            // A fallen visitor gives up the bed: the person is unassigned from each living
            // facility among the furniture of the inn. A visitor who still stands needs nothing
            // here.
            Entity* inn = Recall(*e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID);
            if (inn && inn->hasLand())
                for (Entity* bed : inn->land().furnitures)
                    if (IsAlive(bed) && bed->hasFacility()) bed->facility().UnassignStaff(e);
            InfoSystem::AddPopup(Realm(),
                                 Language::LT("冒険者 <0>さん 力尽きました…", e->human().name));
        }
    }
}

void BattleSystem::AddGuerrillaPrize() {
    const SpecialBossData* guest =
        conquest_ ? Data::specialBossData.Find(conquest_->spBossDataId) : nullptr;
    if (!guest) return;
    // One chest is drawn at random from the group of this boss. An empty group adds no prize.
    List<int> chests;
    for (const TreasureData& chest : Data::treasureData)
        if (chest.group == guest->rewardGroupId) chests.push_back(chest.id);
    if (!chests.empty()) AddPrize({PrizeType::Treasure, Random::Pick(chests), Param::Treasure, 0});
}

// ---- What the player sees and does

void BattleSystem::Draw(Graphics& g) {
    DrawBattleScreen(g, *this, frame_, teams_[0], teams_[1], items_);
}

// The list holds the blows of one event. Showing them changes no health here.
void BattleSystem::OnAttack(const List<AttackResult<Entity>>& blows) {
    for (const AttackResult<Entity>& blow : blows) BattleHelper::ProcessAttackEffect(blow);
}

void BattleSystem::OnCure(const List<CureResult<Entity>>& cures) {
    for (const CureResult<Entity>& cure : cures) {
        // The receiver may have died before the event is handled, and then there is no place to
        // show the number.
        if (!IsAlive(cure.Receiver)) continue;
        const PositionComponent& p = cure.Receiver->position();
        world_.CreateEffect({.at = {p.x, p.y + 20, p.z},
                             .type = EffectComponent::TYPE_DAMAGE_NUM,
                             .value1 = cure.Value,
                             .res = AppData::RSRES_COM,
                             .seb = RESCOM_SEB_NUM_M_02_GREEN,
                             .maxFrame = 30});
    }
}

void BattleSystem::OnTouchEvent(const TouchEvent& event) {
    int value = ButtonSystem::GetClicked(event);
    // The number of the button is the index of the item in items_, the same list that Draw gives
    // to the screen.
    if (TouchValueTypeOf(value) == VALUE_UI_BUTTON) return UseItem(size_t(TouchNumberOf(value)));
    if (value != RETREAT || !CanRetreat()) return;
    AppData::Push(MakeDialog("戦闘を取りやめて撤退します<br>※宝箱は獲得できません", "いいえ\tはい",
                             [this](int button) {
                                 if (button != 1) return;
                                 // The prizes must go before Finish, which would throw out the
                                 // chests of an ordinary boss battle even without a victory.
                                 // GiveUp then counts as not won, so Finish sends the defeat event
                                 // for such a battle.
                                 ClearPrizes();
                                 result_ = Result::GiveUp;
                                 Finish();
                             }));
}

void BattleSystem::UseItem(size_t button) {
    if (button >= items_.size()) return;
    Entities targets;
    // Fighters who are out are not healed by items; bringing them back is left to the paid retry.
    for (Entity* e : Own().Member.Entities)
        if (IsAlive(e) && !FighterSystem::IsOut(*e)) targets.push_back(e);
    if (targets.empty()) return;  // everybody who could drink it has fallen
    const ItemData& item = Data::itemData.Get(items_[button]);
    // Two refusals are told apart: the item is lacking, or it would do nothing for anybody now.
    // The sparkle appears on each target after a success.
    if (!AppData::CheckItem(nullptr, item, 1))
        return Toast::Add(Language::LT("<0>が足りません", Language::LT(item.name)),
                          Toast::COLOR_AQUA);
    if (!AppData::ExecuteItem(world_, item.id, 1, nullptr, targets).Succeeded)
        return Toast::Add(Language::LT("今はだれにも必要ありません"), Toast::COLOR_AQUA);
    for (Entity* e : targets) {
        const PositionComponent& p = e->position();
        world_.CreateEffect({p.x, p.y + 15, p.z}, EffectIds::KIRAKIRA);
    }
}

}  // namespace game
