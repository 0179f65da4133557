/*
 * Runs a fight between two teams on a grid, with a small state machine for each fighter. OnStart
 * copies the teams and gives out places; then Update counts the frames of each living fighter,
 * calls the step of its state and runs its commands. ChangeState leads from one state to the next
 * through the steps in kSteps. Blows travel as events: UpdateAttacking sends them, OnAttack takes
 * the health and starts Damaging, and UpdateDamaging decides who falls. State, grid number, gauge
 * and target live on the fighter's blackboard.
 */
#include "game/combat/fighter_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/fight.h"
#include "game/ai/ops.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/combat/battle_system.h"
#include "game/combat/define.h"
#include "game/combat/monster_system.h"
#include "game/combat/skill_system.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_ids.h"
#include "game/view/fighter_marks.h"

namespace game {
namespace {

// Team 0 has its back to the south, team 1 to the north. Row numbers grow away from the enemy.
constexpr int BackOf(int team) { return team == 0 ? Direction::DOWN : Direction::UP; }
constexpr int StepBack(int team) { return team == 0 ? 1 : -1; }

// Needs an AI component; a fighter with no team id yet reads as team 0.
int TeamIdOf(const Entity& e) { return e.ai().bi.Get(BKI::BATTLE_TEAM_ID, 0); }

bool CanBeStruck(const Entity* e) {
    if (!IsAlive(e) || Param::GetValue(e, Param::HP) < 1) return false;
    switch (FighterSystem::StateOf(*e)) {
        case FighterSystem::Waiting:
        case FighterSystem::Charging:
        case FighterSystem::Attacking:
        case FighterSystem::Damaging:
            return true;
    }
    return false;
}

// Decides who stands in front. Skills of formation choose a row; guests and leaders stay back.
int PriorityOf(const Entity& e, const Entity* leader) {
    // The names index kPriorities, and so does the value of the skill, hence the range check.
    // Lower numbers stand nearer the enemy. The gaps leave room for the additions at the end: an
    // ordinary fighter gets 6, a monster 7 and one with an owner player 8, still ahead of a plain
    // visitor at 9.
    enum { kMostFront, kFront, kNormal, kAdventurer, kBack, kLeader };
    constexpr int kPriorities[] = {0, 3, 6, 9, 10, 13};
    int order = kNormal;
    if (&e == leader)
        order = kLeader;
    else if (e.hasVisitor())
        order = kAdventurer;
    else if (const SkillData* skill = FindSkill(e, SkillData::TYPE_BOSS_BATTLE_ORDER);
             skill && skill->value >= kMostFront && skill->value <= kLeader)
        order = skill->value;
    return kPriorities[order] + e.hasMonster() + 2 * e.hasOwnerPlayer();
}

void PlaySound(int se, const Entity& e) { AppData::PlaySe(se, e); }

void Throw(Entity& e, Vector3 to, int speed) {
    const PositionComponent& p = e.position();
    FireProjectile(e, {.start = {p.x, p.y, p.z}, .end = to, .speed = speed});
    e.world().CreateEffect({p.x, p.y + 10, p.z}, EffectIds::SMOKE);
    PlaySound(AppData::RESSOUND_SND_SE_MISS, e);
}

}  // namespace

// Indexed by the number of the state, so the rows must keep the order of the states; row 0 is
// None. Callers skip a null step. Charging enters with EnterWaiting, so the two states share one
// stance.
const FighterSystem::Steps FighterSystem::kSteps[] = {
    {nullptr, nullptr, nullptr},
    {&FighterSystem::EnterWaiting, &FighterSystem::UpdateWaiting, nullptr},
    {&FighterSystem::EnterMoving, &FighterSystem::UpdateMoving, &FighterSystem::ExitMoving},
    {&FighterSystem::EnterWaiting, &FighterSystem::UpdateCharging, nullptr},
    {&FighterSystem::EnterAttacking, &FighterSystem::UpdateAttacking,
     &FighterSystem::ExitAttacking},
    {&FighterSystem::EnterUsingSkill, &FighterSystem::UpdateUsingSkill,
     &FighterSystem::ExitUsingSkill},
    {&FighterSystem::EnterDamaging, &FighterSystem::UpdateDamaging, &FighterSystem::ExitDamaging},
    {&FighterSystem::EnterKnockingDown, &FighterSystem::UpdateKnockingDown, nullptr},
    {&FighterSystem::EnterLeaving, &FighterSystem::UpdateLeaving, nullptr},
};

void FighterSystem::Init(World& world) {
    world.AddEventHandler<&FighterSystem::OnProjectileImpact>(EventType::ProjectileImpact, this);
    world.AddEventHandler<&FighterSystem::OnAttack>(EventType::Attack, this);
    world.AddEventHandler<&FighterSystem::OnCure>(EventType::Cure, this);
}

int FighterSystem::StateOf(const Entity& e) {
    return e.hasAI() ? e.ai().bi.Get(BKI::BATTLE_STATE, None) : int(None);
}

Team& FighterSystem::TeamOf(const Entity& e) { return teams_[TeamIdOf(e)]; }
Team& FighterSystem::GetOpponentTeam(const Entity& e) { return teams_[1 - TeamIdOf(e)]; }
bool FighterSystem::CanAttackLongRangeNormally(const Entity& e) {
    return e.hasEquip() && e.equip().weapon()->shootingRange > 1;
}

// ---- The field

int FighterSystem::GetRowOffset() const {
    constexpr int kLeast = 3;
    // Team 1 builds its rows towards smaller y, so the front must lie deep enough for them. With
    // two full rows and one more fighter this gives 3, and the rows lie at y 3, 2 and 1. The list
    // is counted with its fallen fighters, so a death alone doesn't shift the field.
    return std::max(int(teams_[1].Member.Entities.size()) / COLUMN_NUM + 1, kLeast);
}

// With a row offset of 3, grid 0 of team 0 is at y 4 and its second row at y 5; team 1 starts at y
// 3 and goes on at y 2. The two front rows therefore touch.
Location FighterSystem::CellOf(int grid, int team) const {
    return {grid % COLUMN_NUM, GetRowOffset() + (team == 0) + StepBack(team) * (grid / COLUMN_NUM)};
}

// The inverse of CellOf: for team 1 and offset 3, y 2 gives (2 - 3) / -1 = 1, the second row. It
// holds for columns 0 to COLUMN_NUM - 1; an x outside them would give the number of a place in
// another row.
int FighterSystem::GridOf(const Entity& e) const {
    int team = TeamIdOf(e);
    const CellComponent& cell = e.cell();
    return cell.xi + COLUMN_NUM * ((cell.yi - GetRowOffset() - (team == 0)) / StepBack(team));
}

bool FighterSystem::IsMostFront(const Entity& e) {
    return e.ai().bi.Get(BKI::BATTLE_GRID, 0) / COLUMN_NUM == 0;
}

bool FighterSystem::ExistsOpponentIsInRange(const Entity& e,
                                            std::span<const Location> range) const {
    return std::ranges::any_of(teams_[1 - TeamIdOf(e)].Member.Entities, [&](const Entity* other) {
        return IsAlive(other) && !IsOut(*other) && Contains(range, At(*other));
    });
}

bool FighterSystem::IsEmpty(Location cell) const {
    return std::ranges::none_of(world_.system<CellCullingSystem>().GetCellEntities(cell.x, cell.y),
                                [](const Entity* e) {
                                    return IsAlive(e) && e->hasAI() &&
                                           e->ai().bi.ContainsKey(BKI::BATTLE_STATE) && !IsOut(*e);
                                });
}

// The end of the shortest column.
Location FighterSystem::GetQueueingCell(Entity& e) {
    int best = 0, least = INT_MAX;
    for (int column = 0; column < COLUMN_NUM; column++) {
        // Knocked down fighters have grid -1. With more than one column the remainder stays
        // negative, so they fill no column.
        auto standing = std::ranges::count_if(TeamOf(e).Member.Entities, [&](Entity* other) {
            return IsAlive(other) && Param::GetValue(other, Param::HP) > 0 &&
                   other->ai().bi.Get(BKI::BATTLE_GRID, -1) % COLUMN_NUM == column;
        });
        if (int(standing) < least) best = column, least = int(standing);
    }
    // One row past the first free one: a column with 2 fighters fills rows 0 and 1, and this gives
    // row 3. DecideNextState later brings the fighter up if the cell ahead is empty.
    return CellOf(best + COLUMN_NUM * (least + 1), TeamIdOf(e));
}

// EnterMoving builds its path from these values, so call this before changing to Moving. They are
// positions, not cell numbers.
void FighterSystem::SetAim(Entity& e, Location cell) {
    const MapComponent& map = world_.map();
    e.ai().bi.Set(BKI::BATTLE_NEXT_POSITION_X, cell.x * map.stepX);
    e.ai().bi.Set(BKI::BATTLE_NEXT_POSITION_Z, cell.y * map.stepZ);
}

// ---- Taking places

void FighterSystem::OnStart(const std::array<Team, 2>& teams) {
    // Has to come first: even the cells of team 0 depend on the size of team 1, through
    // GetRowOffset.
    teams_ = teams;
    Place(0);
    Place(1);
}

void FighterSystem::Place(int team) {
    const MapComponent& map = world_.map();
    TeamMember& member = teams_[team].Member;
    Entities order;
    std::ranges::copy_if(member.Entities, std::back_inserter(order), &IsAlive);
    // Two stable sorts, the less important key first: the second orders by priority and keeps the
    // order by defense among equals. So of two fighters with priority 6, the one with more defense
    // gets the lower grid number.
    std::ranges::stable_sort(order, std::greater{},
                             [](Entity* e) { return Param::GetValue(e, Param::Defense); });
    std::ranges::stable_sort(order, {}, [&](Entity* e) { return PriorityOf(*e, member.Leader); });
    for (int grid = 0; grid < int(order.size()); grid++) {
        Entity& e = *order[grid];
        Location cell = CellOf(grid, team);
        e.position().parent = nullptr;
        e.position().Set(cell.x * map.stepX, 0, cell.y * map.stepZ);
        e.speed() = {};
        e.direction().dir = Direction::Invert(BackOf(team));
        AIComponent& ai = e.ai();
        ai.bi.Set(BKI::BATTLE_FRAME, 0);
        ai.bi.Set(BKI::BATTLE_TEAM_ID, team);
        ai.bi.Set(BKI::BATTLE_GRID, grid);
        ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
        // Set without ChangeState, so that the exit step of a state left over from the last round
        // doesn't run on the new place.
        ai.bi.Set(BKI::BATTLE_STATE, Waiting);
        ai.RemoveAllCommands();
        e.RemoveInvisible();
        if (e.hasHuman()) {
            AISystem::ShowWornEquipment(e);
            AISystem::ChangeLayer(e, HumanComponent::IMG_SHOES, -2);
            AnimationSet::SetHumanImgs(e);
        }
        // The old key must be taken before the cell is overwritten, as the event reports where the
        // fighter came from.
        int old = map.GetCellKey(e.cell().xi, e.cell().yi);
        e.cell().xi = cell.x, e.cell().yi = cell.y;
        world_.Send(EventType::CellChange, &e, old);
    }
    // A separate loop, because DecideNextState compares a fighter with the others. On a retry, an
    // old grid number not yet replaced could make a place look crowded.
    for (Entity* e : order) ChangeState(DecideNextState(*e), *e);
}

void FighterSystem::OnEnd() {
    for (Team& team : teams_)
        for (Entity* e : team.Member.Entities)
            if (IsAlive(e) && !IsOut(*e)) ChangeState(None, *e);
}

void FighterSystem::OnRetry() {
    for (Entity* e : teams_[0].Member.Entities) {  // before they get up, or they look hurt
        if (!IsAlive(e)) continue;
        Param::Full(e, Param::HP);
        Param::Full(e, Param::MP);
    }
    Place(0);
    for (Entity* e : teams_[0].Member.Entities) {
        if (!IsAlive(e)) continue;
        // Place skips ExitMoving, so the double rate of a walk that was cut short would otherwise
        // stay.
        if (e->hasAnimation()) e->animation().rate = 1;
        e->RemoveProjectile();
        e->RemoveModifyAnimation();
    }
}

// ---- Turn by turn

void FighterSystem::Update(int) {
    const BattleSystem* battle = world_.findSystem<BattleSystem>();
    if (battle && battle->state() != BattleSystem::STATE_STARTING) shownFrames_++;
    if (battle && battle->IsBeforeFight()) return;
    // The wrap comes before the int can overflow: INT32_MAX - 1 is followed by 0.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    for (Team& team : teams_) {
        Entities members = team.Member.Entities;
        for (Entity* e : members) {
            if (!IsAlive(e)) continue;
            BlackboardInt& memory = e->ai().bi;
            int frame = memory.Get(BKI::BATTLE_FRAME, 0) + 1;
            memory.Set(BKI::BATTLE_FRAME, frame);
            if (auto update = kSteps[StateOf(*e)].update) (this->*update)(*e, frame);
            // Comes after the step, so a skill planned there can begin in the same frame. The step
            // may have ended the entity, hence the second test.
            if (IsAlive(e)) Ai::RunCommands(*e);
        }
    }
}

// The exit step still sees the old state and the enter step the new one. Since state and frame are
// stored before entering, an enter step may change the state again, as EnterUsingSkill does.
// Entering the state a fighter is already in restarts it: a second blow during Damaging sets the
// frame back to 0 and the reel begins anew.
void FighterSystem::ChangeState(int state, Entity& e) {
    if (auto exit = kSteps[StateOf(e)].exit) (this->*exit)(e);
    e.ai().bi.Set(BKI::BATTLE_STATE, state);
    e.ai().bi.Set(BKI::BATTLE_FRAME, 0);
    if (auto enter = kSteps[state].enter) (this->*enter)(e);
}

// Fighters on the move don't count. When two share a place, the first to decide starts Moving, and
// the second then finds the place its own.
bool FighterSystem::IsCrowded(Entity& e) {
    int grid = e.ai().bi.Get(BKI::BATTLE_GRID, -1);
    return std::ranges::any_of(TeamOf(e).Member.Entities, [&](const Entity* other) {
        return other != &e && IsAlive(other) && other->ai().bi.Get(BKI::BATTLE_GRID, -1) == grid &&
               !IsOut(*other) && StateOf(*other) != Moving;
    });
}

int FighterSystem::DecideNextState(Entity& e) {
    int state = StateOf(e);
    // A fighter who has just arrived plans no further walk here; it first settles as Waiting or
    // Charging and decides again from there.
    if (state != Moving && state < KnockingDown) {
        Location at = At(e);
        int back = StepBack(TeamIdOf(e));
        if (at.x < 0 || at.x >= COLUMN_NUM) return SetAim(e, GetQueueingCell(e)), Moving;
        if (IsCrowded(e)) return SetAim(e, {at.x, at.y + back}), Moving;
        // The front row stays, as the cell ahead belongs to the front of the enemy.
        if (!IsMostFront(e) && IsEmpty({at.x, at.y - back}))
            return SetAim(e, {at.x, at.y - back}), Moving;
    }
    // A fighter in the rows behind fills its gauge only if it has a long weapon or a usable skill.
    bool fights = IsMostFront(e) || CanAttackLongRangeNormally(e) ||
                  !SkillSystem::ChooseSkillCandidates(e).empty();
    return fights ? Charging : Waiting;
}

void FighterSystem::EnterWaiting(Entity& e) {
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
}
void FighterSystem::UpdateWaiting(Entity& e, int) {
    if (int next = DecideNextState(e); next != Waiting) ChangeState(next, e);
}

// Walks to the row first, then to the column.
void FighterSystem::EnterMoving(Entity& e) {
    AIComponent& ai = e.ai();
    int x = ai.bi.Get(BKI::BATTLE_NEXT_POSITION_X, 0),
        z = ai.bi.Get(BKI::BATTLE_NEXT_POSITION_Z, 0);
    ai.path.emplace({Vector2D<int>{int(e.position().x), z}, Vector2D<int>{x, z}});
    if (e.hasAnimation()) e.animation().rate = 2;
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
}
void FighterSystem::UpdateMoving(Entity& e, int) {
    constexpr float kSpeed = 4.46f;
    AIComponent& ai = e.ai();
    if (ai.path && !ai.path->empty()) {
        auto [x, z] = ai.path->front();
        if (!Move(e, x, z, kSpeed)) return;
        e.speed().vx = e.speed().vz = 0;
        const MapComponent& map = world_.map();
        int old = map.GetCellKey(e.cell().xi, e.cell().yi);
        e.cell().xi = x / map.stepX, e.cell().yi = z / map.stepZ;
        world_.Send(EventType::CellChange, &e, old);
        // GridOf reads the cell, so this must follow the change of the cell above. At the turn of
        // the path the fighter already counts in its new row.
        ai.bi.Set(BKI::BATTLE_GRID, GridOf(e));
        ai.path->pop_front();
        if (!ai.path->empty()) return;
    }
    e.direction().dir = Direction::Invert(BackOf(TeamIdOf(e)));
    ChangeState(DecideNextState(e), e);  // a shot or a wait begins at once
}
// Runs as well when a blow cuts the walk short. The number then comes from the last cell reached,
// and ExitDamaging puts the fighter back there.
void FighterSystem::ExitMoving(Entity& e) {
    e.speed().vx = e.speed().vz = 0;
    if (e.hasAnimation()) e.animation().rate = 1;
    e.ai().path.reset();
    e.ai().bi.Set(BKI::BATTLE_GRID, GridOf(e));
}

// A long weapon may hit any row within its range. Without one, or with nobody in reach, the front
// rows fight each other and a fighter farther back gets null.
Entity* FighterSystem::ChooseOpponent(Entity& e) {
    Entities& others = GetOpponentTeam(e).Member.Entities;
    Location at = At(e);
    if (CanAttackLongRangeNormally(e))
        if (Entity* near = Nearest(others, at, e.equip().weapon()->shootingRange,
                                   [](Entity& other) { return CanBeStruck(&other); }))
            return near;
    if (!IsMostFront(e)) return nullptr;
    return Nearest(others, at, INT_MAX,
                   [](Entity& other) { return CanBeStruck(&other) && IsMostFront(other); });
}

void FighterSystem::UpdateCharging(Entity& e, int) {
    AIComponent& ai = e.ai();
    int gauge = ai.bi.Get(BKI::BATTLE_ATTACK_GAUGE, 0);
    int interval = BattleHelper::CalcAttackIntervalFrame(Param::GetValue(&e, Param::Agility));
    // Grows by one per call and stops one past the interval. With an interval of 120 an empty
    // gauge reaches 121 on the 121st call and the fighter may act; it stays there until a blow or
    // a skill sets it to 0.
    if (gauge <= interval) ai.bi.Set(BKI::BATTLE_ATTACK_GAUGE, ++gauge);
    if (gauge <= interval) return;
    SkillTarget skill =
        SkillSystem::ChooseSkillByInvocationLevel(SkillSystem::ChooseSkillCandidates(e));
    if (!skill.IsNull()) {
        // Plan and skill id come before ChangeState: EnterUsingSkill looks up the id at once, and
        // UpdateUsingSkill ends the state as soon as it finds no skill command.
        Plan(e).Skill(skill.Target, *skill.Info.Data());
        ai.bi.Set(BKI::BATTLE_SKILL_ID, skill.Info.DataId);
        return ChangeState(UsingSkill, e);
    }
    if (const Entity* opponent = ChooseOpponent(e)) {
        // Looked up again at the blow, when the target may be gone; UpdateAttacking handles a
        // null.
        Remember(e, BKL::BATTLE_TARGET_ENTITY_ID, *opponent);
        return ChangeState(Attacking, e);
    }
    ai.bl.Set(BKL::BATTLE_TARGET_ENTITY_ID, -1);  // the gauge stays full until there is a target
    // Here a charging fighter can leave its cell, so that takes a full gauge and no target.
    if (int next = DecideNextState(e); next != Charging) ChangeState(next, e);
}

void FighterSystem::EnterAttacking(Entity& e) {
    const EquipData* weapon = e.hasEquip() ? e.equip().weapon() : DataCache::emptyWeapon();
    AnimationSet::ChangeAnimation(e, weapon->motion, false);
}
void FighterSystem::UpdateAttacking(Entity& e, int frame) {
    if (frame > Ai::kSwing) return ChangeState(DecideNextState(e), e);
    // Looked up on a single frame of the swing, so one swing strikes once. If the target is gone,
    // the gauge isn't spent.
    Entity* target = frame == Ai::kBlow ? Recall(e, BKL::BATTLE_TARGET_ENTITY_ID) : nullptr;
    if (!target) return;
    const EquipData* weapon = e.hasEquip() ? e.equip().weapon() : nullptr;
    bool shoots = weapon && weapon->Check(EquipData::FLAG_PROJECTILE);
    // Spent at the blow and not on leaving the state, so a fighter struck before this frame can
    // attack again without a new charge.
    e.ai().bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
    PlaySound(e.hasMonster() ? AppData::RESSOUND_SND_SE_BTL_ATTACK_ENEMY
              : shoots       ? AppData::RESSOUND_SND_SE_BTL_ARROW
                             : AppData::RESSOUND_SND_SE_BTL_SLASH,
              e);
    // Close blows land at once. Past this line weapon is not null, because shoots needs one.
    if (!shoots) return world_.Send(EventType::Attack, {BattleHelper::Attack(e, target)});
    const SkillData* shot = weapon->type == EquipData::TYPE_BOW   ? DataCache::bowNormalAttack()
                            : weapon->type == EquipData::TYPE_GUN ? DataCache::gunNormalAttack()
                                                                  : nullptr;
    const PositionComponent& p = target->position();
    if (shot) SkillSystem::FireProjectile(e, {p.x, p.y, p.z}, *shot);
}
void FighterSystem::ExitAttacking(Entity& e) { EnterWaiting(e); }

void FighterSystem::EnterUsingSkill(Entity& e) {
    const SkillData* skill = Data::skillData.Find(e.ai().bi.Get(BKI::BATTLE_SKILL_ID, -1));
    // The inner ChangeState still runs ExitUsingSkill, which empties the gauge.
    if (!skill) return ChangeState(DecideNextState(e), e);
    AnimationSet::ChangeAnimation(e, skill->motion, false);
}
void FighterSystem::UpdateUsingSkill(Entity& e, int) {
    const AIComponent& ai = e.ai();
    if (std::ranges::any_of(ai.scripts, [](const Command& c) { return c.code() == SCR_SKILL; }))
        return;
    ChangeState(DecideNextState(e), e);
}
void FighterSystem::ExitUsingSkill(Entity& e) {
    // This also runs when a blow cuts the skill short, so the charge is lost then too.
    e.ai().bi.Set(BKI::BATTLE_ATTACK_GAUGE, 0);
    e.ai().bi.Set(BKI::BATTLE_SKILL_ID, -1);
    e.ai().bl.Set(BKL::BATTLE_TARGET_ENTITY_ID, -1);
    EnterWaiting(e);
}

// ---- Blows and their results

void FighterSystem::OnAttack(const List<AttackResult<Entity>>& blows) {
    for (const AttackResult<Entity>& blow : blows) {
        if (blow.Miss() || !IsAlive(blow.Receiver) || IsOut(*blow.Receiver)) continue;
        Param::SubValue(blow.Receiver, Param::HP, blow.Damage);
        // Even without health left the fighter reels first; the fall is decided in UpdateDamaging.
        ChangeState(Damaging, *blow.Receiver);
    }
}

void FighterSystem::OnCure(const List<CureResult<Entity>>& cures) {
    for (const CureResult<Entity>& cure : cures) {
        if (!IsAlive(cure.Receiver)) continue;
        Param::AddValue(cure.Receiver, Param::HP, cure.Value);
        if (cure.Skill->type != SkillData::TYPE_RESURRECTION) continue;
        // A revived fighter walks to the end of a column and moves up from there; an ordinary cure
        // leaves the state as it is.
        SetAim(*cure.Receiver, GetQueueingCell(*cure.Receiver));
        ChangeState(Moving, *cure.Receiver);
    }
}

void FighterSystem::OnProjectileImpact(Entity* shot) {
    if (shot->hasAttack()) BattleHelper::ProcessProjectileImpact(*shot);
}

void FighterSystem::EnterDamaging(Entity& e) {
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_DAMAGE, false);
}
void FighterSystem::UpdateDamaging(Entity& e, int frame) {
    constexpr int kReels = 7;
    if (frame < kReels) return;
    // Reached on frame 7, when the health decides: a human lies down for a while, others leave the
    // field right away.
    if (Param::GetValue(&e, Param::HP) >= 1) return ChangeState(DecideNextState(e), e);
    ChangeState(e.hasHuman() ? KnockingDown : Leaving, e);
}
// A blow can catch a fighter between two cells, so this puts it back on its own. ChangeState calls
// it before EnterKnockingDown clears the grid number it needs.
void FighterSystem::ExitDamaging(Entity& e) {
    const MapComponent& map = world_.map();
    Location cell = CellOf(e.ai().bi.Get(BKI::BATTLE_GRID, 0), TeamIdOf(e));
    e.position().x = float(cell.x * map.stepX), e.position().z = float(cell.y * map.stepZ);
}

// Fighters who have fallen fly to the side of the field and lie there for a while.
void FighterSystem::EnterKnockingDown(Entity& e) {
    const MapComponent& map = world_.map();
    int team = TeamIdOf(e);
    // Those who lie there take up one row each beside the field. With offset 3, the first of team
    // 0 lands at y 4, and the next, while that one still lies, at y 5.
    auto fallen = std::ranges::count_if(teams_[team].Member.Entities, [&](const Entity* other) {
        return other != &e && IsAlive(other) && StateOf(*other) == KnockingDown;
    });
    e.ai().bi.Set(BKI::BATTLE_GRID, -1);
    // Update keeps running commands in this state, so an unfinished skill would go on.
    e.ai().RemoveAllCommands();
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_SIT, false);
    Throw(e,
          {float(-2 * map.stepX), 0,
           float((GetRowOffset() + (team == 0) + StepBack(team) * int(fallen)) * map.stepZ)},
          5);
}
void FighterSystem::UpdateKnockingDown(Entity& e, int frame) {
    constexpr int kTurns = 20, kLies = 101;
    if (frame <= kTurns)
        e.direction().dir = (e.direction().dir + 1) % 4;
    else if (frame == kTurns + 1)
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_DOWN, false);
    if (frame >= kLies) ChangeState(Leaving, e);
}

void FighterSystem::EnterLeaving(Entity& e) {
    constexpr int kFarAway = 100;
    const MapComponent& map = world_.map();
    // Aims far behind the team's own rows: grid 4 becomes 104, and a fighter who was knocked down
    // goes from -1 to 99.
    int grid = e.ai().bi.Get(BKI::BATTLE_GRID, 0) + kFarAway;
    e.ai().bi.Set(BKI::BATTLE_GRID, grid);
    e.ai().RemoveAllCommands();
    Location cell = CellOf(grid, TeamIdOf(e));
    Throw(e, {float(cell.x * map.stepX), 0, float(cell.y * map.stepZ)}, 10);
    // Called on entering, so a defeat is paid once and not on each frame.
    LeavePrizes(e);
}
void FighterSystem::UpdateLeaving(Entity& e, int) {
    e.direction().dir = (e.direction().dir + 2) % 4;
}

void FighterSystem::LeavePrizes(Entity& e) {
    BattleSystem* battle = world_.findSystem<BattleSystem>();
    if (!battle || TeamIdOf(e) != 1 || battle->isPvP() || !e.hasMonster()) return;
    const MonsterComponent& monster = e.monster();
    MonsterData& data = monster.data();
    // Stands before the guerrilla check, so those defeats are reported as well.
    MonsterSystem::OnMonsterDefeated(data);
    if (battle->isGuerrilla()) {
        if (&e == teams_[1].Member.Leader) battle->AddGuerrillaPrize();
        return;
    }
    int bonus = battle->bonusChance();
    int paramId = data.RandomChoiceExpParamId(monster.level);
    if (paramId != -1) {
        int exp = data.GetExp(paramId, monster.level);
        battle->AddPrize(
            {PrizeType::Exp, 0, paramId, bonus == BattleSystem::BONUS_CHANCE_EXP ? 2 * exp : exp});
    }
    bool chests = bonus == BattleSystem::BONUS_CHANCE_TREASURE;
    // The bonus changes rate and number, not the kind: a monster whose drop isn't a treasure gives
    // no chest even then.
    int rate = chests ? Define::BOSS_BATTLE_BONUS_CHANCE_TREASURE_DROP_RATE : data.dropRate;
    if (data.dropDataType != MonsterData::DROP_DATA_TYPE_TREASURE || !Random::Hits(rate)) return;
    int num = chests ? Random::Rand(1, 3) : 1;
    for (int i = 0; i < num; i++)
        battle->AddPrize({PrizeType::Treasure, data.dropDataId, Param::Treasure, 0});
}

// ---- What the player sees

void FighterSystem::LateUpdate() {
    const BattleSystem* battle = world_.findSystem<BattleSystem>();
    if (!battle || !battle->IsBeforeFight()) InsertFighterAuras(*this, loopCounter_);
}

void FighterSystem::DrawDynamic(Graphics& g) {
    constexpr int kAtFirst = 39;
    // The marks shown at first end once the count passes 39. STARTING doesn't use it up, since
    // Update doesn't count in that state.
    DrawFighterMarks(g, *this, loopCounter_, shownFrames_ <= kAtFirst);
}

void FighterSystem::DrawGauges(Graphics& g, int x, int y, Entity& e) {
    DrawFighterGauges(g, x, y,
                      {.health = Param::GetRate(&e, Param::HP),
                       .magic = Param::GetRate(&e, Param::MP),
                       .agility = Param::GetValue(&e, Param::Agility),
                       .gauge = e.hasAI() ? e.ai().bi.Get(BKI::BATTLE_ATTACK_GAUGE, 0) : 0});
}

}  // namespace game
