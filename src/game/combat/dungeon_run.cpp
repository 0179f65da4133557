/*
 * Carries each party through its cave as a state machine. Every update ages the effects, drops
 * monsters whose entity is gone and then runs the step for the current state, which moves on
 * through ChangeState. A fight goes from Battling to one of the attack states and back until
 * somebody falls, and a beaten monster leads back to Advancing, with or without GettingExp. The
 * steps share two queues: the first of memberQueue fights the first of dungeonObjectQueue, so both
 * need an entry while a fight state runs. An ordinary cave ends in Victory or Lose, while the
 * endless one passes through FadeShift to its next floor.
 */
#include <algorithm>
#include <climits>
#include <iterator>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/ai/fight.h"
#include "game/ai/plan.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/define.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/exp_system.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/dungeon_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/online/my_friend.h"
#include "game/progress/mission_system.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/view/animation_set.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "language/language.h"

// What happens to a party inside a dungeon, one function for each state.
namespace game {
namespace {

using C = DungeonConquest;
using conquest::EffectType;
using conquest::GameObject;

// The queue must not be empty. After the call the next object stands at index 0, and references
// into the queue taken before it no longer hold.
GameObject TakeFirst(List<GameObject>& queue) {
    GameObject first = std::move(queue[0]);
    queue.erase(queue.begin());
    return first;
}

void Appear(Entity& e) {
    e.RemoveModifyAnimation().AddModifyAnimation(
        {.type = ModifyAnimationComponent::Type::ShowAndFadeIn, .maxFrame = 10});
}

// The gauge rises by one for each Battling frame only, so the interval is the wait between two
// blows without the time that the swings take.
bool IsReady(const GameObject& fighter) {
    const conquest::BattlerComponent& battler = *fighter.battler;
    return battler.attackGauge >= BattleHelper::CalcAttackIntervalFrame(battler.agility);
}

// An ownerFriendId of -1 marks a member who belongs to no friend. Only those still in memberQueue
// are looked at, so a friend's character that fell on the way does not count.
bool HasFriend(const C& c) {
    return std::ranges::any_of(c.memberQueue, [](const GameObject& member) {
        return member.human && member.human->ownerFriendId != -1;
    });
}

// Names somebody who stands after a victory, or who lies there after a defeat. Others of the party
// can be well again by then, or on the way home.
void Tell(World& world, const C& c, std::string_view what, bool isLost) {
    Entities members = c.Members();
    Location cave = At(*c.dungeon());
    // False sorts before true, so those in the wanted condition come first and the nearest to the
    // cave wins among them. After a victory, a member with 0 HP at distance 1 gives (true, 1) and
    // one with 20 HP at distance 6 gives (false, 6), so the second is named.
    auto order = [&](const Entity* e) {
        return std::pair((Param::GetValue(e, Param::HP) < 1) != isLost, Distance(At(*e), cave));
    };
    auto who = std::ranges::min_element(members, {}, order);
    if (who == members.end()) return;
    const Entity* named = *who;
    if (Entities friends = c.Friends();  // the others fell, and a friend's champion came out
        !isLost && Param::GetValue(named, Param::HP) < 1 && !friends.empty())
        named = friends[0];
    InfoSystem::AddPopupAt(world, Language::LT(what, named->human().name), cave);
}

}  // namespace

void DungeonConquestSystem::Update(int) {
    using System = DungeonConquestSystem;
    // Indexed by c.state, so the order must follow the enum. The static_assert below compares only
    // the number of entries and would not notice two that were swapped.
    static constexpr void (System::*kSteps[])(DungeonConquest&) = {
        nullptr,  // no party
        nullptr,  // members are on their way
        &System::UpdateAdvancing,
        &System::UpdateEnemyAppearing,
        &System::UpdateBattling,
        &System::UpdateMemberAttacking,
        &System::UpdateEnemyAttacking,
        &System::UpdateMemberKnockedOut,
        &System::UpdateEnemyKnockedOut,
        &System::UpdateFormationToFront,
        &System::UpdateGettingTreasure,
        &System::UpdateLose,
        &System::UpdateVictory,
        &System::UpdateCompleted,
        &System::UpdateFadeShift,
        &System::UpdateGettingExp,
    };
    static_assert(std::size(kSteps) == C::StateNum);
    buttons_.Update();
    for (size_t i = 0; i < conquests_.size(); i++) {
        DungeonConquest& c = *conquests_[i];
        // The count goes up before the test, so an effect with maxFrame 30 that starts at frame 0
        // is removed in its 30th update.
        std::erase_if(c.effectList, [](GameObject& object) {
            return ++object.effect->frame >= object.effect->maxFrame;
        });
        // A monster that went to the farm, or whose house fell, is no longer in the cave, either.
        LoseFighters(c,
                     [](const GameObject& member) { return member.monster && !member.entity(); });
        auto step = kSteps[c.state];
        // This is tested before any step runs, because steps such as CompleteConquest use
        // c.dungeon() without asking. It also catches parties in the two states that have no step.
        if (!c.dungeon()) {
            Abandon(c);
        } else if (step) {
            // Raised before the step, so a state entered with frame 0 sees 1 in its first call.
            c.frame++;
            (this->*step)(c);
        }
    }
    // Steps only set isOver. Erasing inside the loop would shift the indices and leave the
    // reference c hanging.
    std::erase_if(conquests_, [](const auto& conquest) { return conquest->isOver; });
}

// ---- On the way

void DungeonConquestSystem::UpdateAdvancing(DungeonConquest& c) {
    // The distance and the x of all objects change together, so what is drawn stays in line with
    // the progress.
    c.travelDistance++;
    for (GameObject& object : c.dungeonObjectQueue) object.x--;
    int progress = c.progressRate();
    if (!c.dungeonObjectQueue.empty()) {
        const GameObject& next = c.dungeonObjectQueue[0];
        // Only the first object is compared, so the queue has to be in order of distance. Objects
        // are dealt with before the end of the way is tested, so nobody finishes with a monster or
        // chest still ahead.
        if (next.distanceRate() <= progress)
            c.ChangeState(next.monster ? C::EnemyAppearing : C::GettingTreasure);
    } else if (progress == 100) {
        // Stands before the choice of the next state, so in the endless dungeon a party with a
        // friend earns this point at the end of every floor.
        if (HasFriend(c)) MissionSystem::CheckAndAddPoint(MissionData::TYPE_FRIEND_CONQUEST, 1, -1);
        c.ChangeState(c.isEndlessDungeon() ? C::FadeShift : C::Victory);
    }
}

void DungeonConquestSystem::UpdateGettingTreasure(DungeonConquest& c) {
    constexpr int kLength = 51;
    if (c.frame < kLength) return;
    // UpdateAdvancing comes here only when the first object has no monster, so treasure is
    // expected to be set. Just the id is kept, and the chest itself is made by FireTreasure.
    c.gotTreasureDataIds.push_back(TakeFirst(c.dungeonObjectQueue).treasure->dataId);
    c.ChangeState(C::Advancing);
}

void DungeonConquestSystem::UpdateFadeShift(DungeonConquest& c) {
    constexpr int kDark = 20, kLength = 40;
    // The floor is exchanged once, at frame 20, while the state is still FadeShift. The party
    // walks on only after frame 40, so Advancing never sees a half changed floor.
    if (c.frame == kDark) ReStartEndlessDungeon(c);
    if (c.frame > kLength) c.ChangeState(C::Advancing);
}

// The deeper the floor, the stronger its monsters.
void DungeonConquestSystem::ReStartEndlessDungeon(DungeonConquest& c) {
    c.travelDistance = 0;
    // Counted up first, because both the level and the record below are taken from the new depth.
    c.travelDepth++;
    const DungeonData& floor = C::PickEndless();
    c.dataId = floor.id;
    // The level goes from minExtraLv towards maxExtraLv as travelDepth nears
    // ENDLESS_DUNGEON_LV_MAX_DEPTH.
    c.level = Graph::Easing(floor.minExtraLv, floor.maxExtraLv,
                            Define::ENDLESS_DUNGEON_LV_MAX_DEPTH, c.travelDepth, 0);
    Log::Info(fmt::format("[無限ダンジョン レベルアップ] {}", c.level));
    int32_t& best = AppData::Saved(AppData::SAVEI_BEST_ENDLESS_DUNGEON);
    best = std::max(best, c.travelDepth);
    c.dungeonObjectQueue.clear();
    c.effectList.clear();
    // Comes last, when the old objects are gone and the new dataId and level are set.
    c.PlaceDungeonObjects();
}

// ---- The fight: the first of the party against the nearest monster

void DungeonConquestSystem::UpdateEnemyAppearing(DungeonConquest& c) { c.ChangeState(C::Battling); }

void DungeonConquestSystem::UpdateBattling(DungeonConquest& c) {
    GameObject &fighter = c.memberQueue[0], &monster = c.dungeonObjectQueue[0];
    // Both gauges fill at the same time, and the member is asked first. If both need 40 frames,
    // the member strikes at the 40th and drops to 0, while the monster keeps its 40 and strikes in
    // the next Battling frame.
    fighter.battler->attackGauge++;
    monster.battler->attackGauge++;
    if (IsReady(fighter))
        c.ChangeState(C::MemberAttacking);
    else if (IsReady(monster))
        c.ChangeState(C::EnemyAttacking);
}

void DungeonConquestSystem::UpdateMemberAttacking(DungeonConquest& c) {
    GameObject &fighter = c.memberQueue[0], &monster = c.dungeonObjectQueue[0];
    // An exact match, so the blow falls once in a swing. The outcome is read only at kSwing, which
    // therefore must not come before kBlow.
    if (c.frame == Ai::kBlow) Attack(c, fighter, monster, true);
    if (c.frame < Ai::kSwing) return;
    fighter.battler->attackGauge = 0;
    if (monster.battler->isAlive()) return c.ChangeState(C::Battling);
    // The monster is still first in the queue here. UpdateEnemyKnockedOut takes it out later, so
    // its data can be read.
    MonsterSystem::OnMonsterDefeated(Data::monsterData.Get(monster.monster->dataId));
    c.ChangeState(C::EnemyKnockedOut);
}

void DungeonConquestSystem::UpdateEnemyAttacking(DungeonConquest& c) {
    GameObject &fighter = c.memberQueue[0], &monster = c.dungeonObjectQueue[0];
    if (c.frame == Ai::kBlow) Attack(c, monster, fighter, false);
    if (c.frame < Ai::kSwing) return;
    monster.battler->attackGauge = 0;
    // A fallen member also stays at the front until UpdateMemberKnockedOut removes him.
    c.ChangeState(fighter.battler->isAlive() ? C::Battling : C::MemberKnockedOut);
}

void DungeonConquestSystem::Attack(DungeonConquest& c, GameObject& attacker, GameObject& receiver,
                                   bool allysAttack) {
    constexpr int kStays = 30;
    enum { kMiss = 0, kCritical = 4 };
    // Read before the blow, since the battle score wants the health that the receiver had until
    // then.
    int health = receiver.battler->hp;
    auto blow = BattleHelper::Attack(attacker, receiver);
    int x = receiver.x, y = receiver.y;
    // The effects keep the place that the receiver has now, raised by the given number of pixels,
    // and do not follow him.
    auto show = [&](int above, const conquest::EffectComponent& effect) {
        c.effectList.push_back(GameObject::CreateEffect(x, y - above, effect));
    };
    // The value picks the frame in the sprite of words, and EffectManager::Draw also chooses the
    // movement by it.
    auto say = [&](int word) {
        show(15, {.effectType = EffectType::AttackStr,
                  .sebId = RESGAME_SEB_HIT_WORDS,
                  .maxFrame = kStays,
                  .value = word});
    };
    // A miss ends here: it shows one word and touches neither the score nor the HP of the
    // resident.
    if (blow.Miss()) return say(kMiss);
    c.effectList.push_back(GameObject::CreateEffect(
        x, y - 10, blow.Critical ? EffectIds::ATTACK_HIT_01 : EffectIds::ATTACK_HIT_02,
        blow.Critical ? 150 : 100));
    if (blow.Critical) say(kCritical);
    show(13, {.effectType = EffectType::DamageValue,
              .sebId = !attacker.human ? RESCOM_SEB_NUM_RED
                       : blow.Critical ? RESCOM_SEB_NUM_RED_L
                                       : RESCOM_SEB_NUM_M_02,
              .maxFrame = kStays,
              .value = blow.Damage,
              .layer = 0,
              .scale = blow.Critical ? 120 : 100});
    world_.system<BattleScoreSystem>().UpdateBattleScore(blow.Damage, health, allysAttack);
    // Lists and bars show what a resident has left. UpdateMemberKnockedOut takes the last point.
    if (Entity* e = receiver.human ? receiver.entity() : nullptr; e && !e->isDraft())
        Param::SetValue(e, Param::HP, std::max(receiver.battler->hp, 1));
}

// A member who has fallen flies out of the entrance and lies there, as after a fight on the map.
void DungeonConquestSystem::UpdateMemberKnockedOut(DungeonConquest& c) {
    constexpr int kFlies = 20;
    if (c.frame < kFlies) return;
    // Taken out before the next state is chosen, so the test at the end sees only those who can
    // still fight.
    GameObject fallen = TakeFirst(c.memberQueue);
    if (Entity* e = fallen.entity(); e && !e->isDraft()) {  // a friend's character just disappears
        Param::SetValue(e, Param::HP, 0);
        Param::SetValue(e, Param::MP, fallen.battler->mp);
        if (e->hasHuman()) {
            Conquest::CancelMemberConquest(*e);
            // ThrowOut starts the flight and returns the time that the plan waits, so the member
            // goes into STATE_DOWN only after landing.
            Plan(*e)
                .Animate(AnimationSet::BEHAVIOR_DOWN)
                .Wait(ThrowOut(*e))
                .State(HumanComponent::STATE_DOWN);
        } else {
            Plan(*e).State(MonsterComponent::STATE_RECOVERY);
        }
        Appear(*e);
    }
    c.ChangeState(c.memberQueue.empty() ? C::Lose : C::FormationToFront);
}

void DungeonConquestSystem::UpdateFormationToFront(DungeonConquest& c) {
    constexpr int kLength = 30, kStep = 33;
    int place = 0;
    for (GameObject& member : c.memberQueue) {
        // Each member moves 33 pixels forward, to where the one before him stood: the first from 2
        // to 35, the second from -31 to 2, the third from -64 to -31. The frame is capped at
        // kLength, so nobody runs past his place in the last call.
        member.x =
            int(Easing::CubicInOut(2 - place, 35 - place, kLength, std::min(c.frame, kLength)));
        place += kStep;
    }
    if (c.frame > kLength) c.ChangeState(C::Battling);
}

// ---- What the party gains from a beaten monster

void DungeonConquestSystem::UpdateEnemyKnockedOut(DungeonConquest& c) {
    constexpr int kLength = 21;
    if (c.frame < kLength) return;
    // Copied, because the object that TakeFirst returns is gone at the end of this line.
    conquest::MonsterComponent beaten = *TakeFirst(c.dungeonObjectQueue).monster;
    // Set first as the outcome for all the early returns below. Only a gain that is really paid
    // replaces it with GettingExp.
    c.ChangeState(C::Advancing);
    Entity* e = c.memberQueue[0].entity();
    if (!e || e->hasOwnerPlayer()) return;
    int paramId = beaten.data().RandomChoiceExpParamId(beaten.level);
    if (paramId == -1) return void(Log::Info("モンスター経験値ランダムチョイス失敗"));
    c.gainExpParamId = paramId;
    c.gainExp = ExpSystem::CalcGainExp(*e, beaten.data().GetExp(paramId, beaten.level));
    // A human's gain waits in the buffer, from which UpdateGettingExp takes it bit by bit. A
    // monster gets the whole amount at the end of that state.
    if (e->hasHuman()) e->parameter()[paramId].ChargeExpBuf(c.gainExp);
    c.ChangeState(C::GettingExp);
}

// The experience moves from the buffer into the ability, quickly at first.
void DungeonConquestSystem::UpdateGettingExp(DungeonConquest& c) {
    constexpr int kLength = 20;
    Entity* e = c.memberQueue[0].entity();
    if (!e) return c.ChangeState(C::Advancing);
    if (e->hasHuman()) {
        Parameter& ability = e->parameter()[c.gainExpParamId];
        int before = ability.expBuf();
        // What should still lie in the buffer, never more than there is. With a gain of 100, frame
        // 1 leaves 100 and frame 21 leaves 0. Had the buffer held 130, the older 30 would be
        // learned in frame 1.
        int left = std::min(Graph::Easing(c.gainExp, 0, kLength, c.frame - 1, 80), before);
        ability.SetExpBuf(left);
        if (ExpSystem::Learn(*e, c.gainExpParamId, before - left) > 0) {
            AppData::PlaySe(AppData::RESSOUND_SND_SE_LVUP);
            const HumanComponent& human = e->human();
            if (c.gainExpParamId == Param::Potential)
                AppData::Push(CreatePotentialUp(e, human.jobId, human.gender));
        }
    }
    // Frame 21 still does the work above, because the easing counts from frame - 1 and reaches 0
    // only then.
    if (c.frame <= kLength) return;
    if (e->hasMonster()) MonsterSystem::Learn(*e, c.gainExp);
    c.ChangeState(C::Advancing);
}

// ---- The end

// First the chests fly out, then the members come out one after another.
void DungeonConquestSystem::UpdateVictory(DungeonConquest& c) {
    constexpr int kEvery = 10;
    if (c.gotTreasureDataIds.empty() && c.memberQueue.empty()) {
        MissionSystem::CheckAndAddPoint(MissionData::TYPE_CONQUEST_DUNGEON, 1, -1);
        return c.ChangeState(C::Completed);
    }
    // One chest or member comes out every ten frames. Two chests and three members leave at frames
    // 10 to 50, and frame 51 finds both lists empty and goes on to Completed.
    if (c.frame % kEvery) return;
    if (c.gotTreasureDataIds.empty()) return Release(c, TakeFirst(c.memberQueue));
    // The id is erased only afterwards, since FireTreasure takes the length of the list as the
    // strength of the throw.
    FireTreasure(c, c.gotTreasureDataIds[0]);
    c.gotTreasureDataIds.erase(c.gotTreasureDataIds.begin());
}

void DungeonConquestSystem::Release(DungeonConquest& c, const GameObject& member) {
    // A friend's character has nothing to write back. Its owner gets a thank screen if he is still
    // a friend.
    if (member.human && member.human->ownerFriendId != -1) {
        int owner = member.human->ownerFriendId;
        if (MyFriend::GetInstance().IsFriend(owner))
            AppData::Push(CreateFriendThank(owner, c.town()));
        return;
    }
    Entity* e = member.entity();
    if (!e) return;
    // During the fight only the battler's values were exact, so they are copied back before the
    // member is sent home.
    Param::SetValue(e, Param::HP, member.battler->hp);
    Param::SetValue(e, Param::MP, member.battler->mp);
    if (e->hasHuman()) Conquest::SendBack(*e);
    Appear(*e);
}

void DungeonConquestSystem::FireTreasure(const DungeonConquest& c, int treasureDataId) {
    Entities members = c.Members();
    const Entity* exit = c.dungeon();
    // When the cave is gone, as in Abandon, the chests come from the place of the first member.
    // With neither, no chest is made.
    if (!exit && !members.empty()) exit = members[0];
    if (!exit) return;
    const PositionComponent& p = exit->position();
    Entity& chest = world_.CreateTreasure({p.x, p.y, p.z}, treasureDataId);
    // Dozens can lie there, far from every town, and a person carries one at a time.
    if (auto* loose = chest.findGatherable(); loose && c.isEndlessDungeon())
        loose->lifeFrame = INT_MAX;
    constexpr int kFarthest = 66;  // many need more room
    ThrowOut(chest, std::min(int(c.gotTreasureDataIds.size()), kFarthest));
}
void DungeonConquestSystem::FireAllTreasures(DungeonConquest& c) {
    const Entity* cave = c.dungeon();
    // The number is announced before the loop below empties the list.
    if (size_t chests = c.gotTreasureDataIds.size(); cave && c.isEndlessDungeon() && chests > 0)
        InfoSystem::AddPopupAt(world_, Language::LT("洞窟の前に宝箱が<0>個あります", chests),
                               At(*cave));
    for (List<int>& chests = c.gotTreasureDataIds; !chests.empty(); chests.pop_back())
        FireTreasure(c, chests.back());
}

void DungeonConquestSystem::UpdateCompleted(DungeonConquest& c) {
    // Update erases the conquest after its loop, so c can still be used below.
    c.isOver = true;
    if (!c.isEndlessDungeon()) CompleteConquest(c);
}

void DungeonConquestSystem::CompleteConquest(DungeonConquest& c) {
    AppData::Saved(AppData::SAVEI_DUNGEON_VICTORY_COUNT)++;
    // Told while the cave still stands, because Tell looks for its place through c.dungeon().
    Tell(world_, c, "<0>さん  洞窟撃破!", false);
    Rect cave = Footprint::Of(*c.dungeon());
    DestructSystem::DestructChip(world_, {.xi = cave.x,
                                          .yi = cave.y,
                                          .range = CellUtil::GetRange(cave, Direction::DOWN),
                                          .smoke = true,
                                          .playSe = true,
                                          .addStock = true});
}

// The state is still Lose in this call, and by that ResetConquest tells a defeat from other
// resets.
void DungeonConquestSystem::UpdateLose(DungeonConquest& c) { ResetConquest(c); }

// Treasures from the endless dungeon are kept, also after a defeat.
void DungeonConquestSystem::ResetConquest(DungeonConquest& c) {
    if (c.isEndlessDungeon()) {
        FireAllTreasures(c);
        c.isOver = true;
    } else if (c.state == C::Lose) {
        AppData::Saved(AppData::SAVEI_DUNGEON_LOSE_COUNT)++;
        // Tell asks c.Members(), so it has to run before the lists are cleared.
        Tell(world_, c, "<0>さん  洞窟で敗北…", true);
    }
    c.travelDistance = 0;
    c.travelDepth = 1;
    c.memberIds.clear();
    c.memberQueue.clear();
    c.dungeonObjectQueue.clear();
    c.effectList.clear();
    c.gotTreasureDataIds.clear();
    // None has no step, so an ordinary cave now rests with fresh objects until a new party comes.
    // An endless conquest, marked as over above, is erased instead.
    c.ChangeState(C::None);
    c.PlaceDungeonObjects();
}

// All members and all treasures come out.
void DungeonConquestSystem::Abandon(DungeonConquest& c) {
    CancelConquest(c);
    FireAllTreasures(c);
    // The queue is emptied before the first member is released, so nobody is both outside and
    // still in the party.
    for (const GameObject& member : std::exchange(c.memberQueue, {})) Release(c, member);
    c.isOver = true;
}

}  // namespace game
