/*
 * Runs a battle on a field with three rows, where allies and enemies walk towards each other along
 * z and shoot. Init creates the two bosses and links the handlers; Update charges the jobs,
 * removes those who pass an end, brings in new fighters, fires shots and then looks for hits. A
 * hit goes as a Collide event to OnCollide, from there as TakeDamage to OnTakeDamage, and the shot
 * ends in OnProjectileImpact. TakeAway only marks an entity as garbage, so code that runs later in
 * the same update may still meet it.
 */
#include "game/combat/expedition_battle_system.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/random.h"
#include "game/ai/character_factories.h"
#include "game/combat/battle_helper.h"
#include "game/combat/projectile_physics_system.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/figures.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"

namespace game {
namespace {

constexpr float kRow = 10;  // the distance of the three rows
// Both are values of z. Allies start near the high end and walk down, enemies the other way; a
// fighter beyond either end is taken away in Update.
constexpr float kEnemyEnd = 24, kOurEnd = 480;
constexpr int kArrow = 1, kEnemySpell = 5, kOurSpell = 15;  // skills
constexpr int kReach = 24;                                  // shots within this distance hit

Vector3 PlaceOf(const Entity& e, float above = 0) {
    const PositionComponent& p = e.position();
    return {p.x, p.y + above, p.z};
}
Spot SpotOf(const Entity& e, float above) { return PlaceOf(e, above); }
// Only the presence of the ally component decides the side, so two entities without it are
// friends.
bool AreEnemies(const Entity& a, const Entity& b) { return a.hasAlly() != b.hasAlly(); }
void TakeAway(Entity& e) { e.AddGarbage({1}); }

}  // namespace

void ExpeditionBattleSystem::Init(World& world) {
    using namespace ComponentType;
    constexpr int kGiant = 119;  // a monster
    fighters_ = &world.GetSubSet(AI);
    shots_ = &world.GetSubSet(Filter::And(Attack, Projectile));
    for (const JobData& job : Data::jobData) jobs_.push_back({&job});
    const MonsterData* giant = Data::monsterData.Find(kGiant);
    // Without that monster, the first in the data takes its place. At z = 30 the boss stands
    // inside the field, so the check of the ends in Update does not remove it.
    bosses_[0] = world.CreateEnemyMonster({.id = giant ? kGiant : (*Data::monsterData.begin()).id,
                                           .at = Vector3{kRow, 0, kEnemyEnd + 6},
                                           .dir = 1,
                                           .maxLevel = Define::MAX_MONSTER_LEVEL},
                                          nullptr, {});
    bosses_[1] = CreateHuman(1, jobs_.front().Data->id, Random::Rand(2), true);
    // CreateHuman makes a walking fighter at z = 438. The boss has to be moved to 462, stopped and
    // given a waiting pose, or it would set off like the others.
    bosses_[1]->position().z = kOurEnd - 18;
    bosses_[1]->speed() = {};
    AnimationSet::ChangeAnimation(*bosses_[1], AnimationSet::BEHAVIOR_EQUIP_WAIT, false);

    using System = ExpeditionBattleSystem;
    world.AddEventHandler<&System::OnCollide>(EventType::Collide, this);
    world.AddEventHandler<&System::OnTakeDamage>(EventType::TakeDamage, this);
    world.AddEventHandler<&System::OnProjectileImpact>(EventType::ProjectileImpact, this);
}

void ExpeditionBattleSystem::Update(int) {
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // A higher rank charges more slowly: rank 2 gains 5 and is full after 20 updates, while rank 7
    // gains nothing.
    for (Job& job : jobs_) job.Gauge = std::clamp(job.Gauge + 7 - job.Data->rank, 0, 100);
    for (Entity* e : fighters_->ToList()) {
        float z = e->position().z;
        if ((z < kEnemyEnd || z > kOurEnd) && !e->hasGarbage()) {
            TakeAway(*e);
            world_.CreateEffect(SpotOf(*e, 10), EffectIds::FIREWORK_00);
        }
        if (Random::Hits(10)) Shoot(*e, PlaceOf(*e, 10), kArrow, 5);
    }
    if (Random::Hits(20)) {
        bool ours = Random::Hits(50);
        const JobData& job = *Random::Pick(jobs_).Data;
        if (Entity* e = CreateHuman(Random::Rand(3), job.id, Random::Rand(2), ours))
            world_.CreateEffect(SpotOf(*e, 26), EffectIds::LEVEL_UP);
    }
    // This shot starts from a fixed point high above the field, and Shoot picks the enemy nearest
    // to that point, not to the boss.
    if (Random::Hits(50)) Shoot(*bosses_[1], {0, 300, 300}, kOurSpell, 50);
    if (Random::Hits(50)) Shoot(*bosses_[0], PlaceOf(*bosses_[0], 10), kEnemySpell, 50);
    FindCollisions();
}

Entity* ExpeditionBattleSystem::CreateHuman(int row, int jobId, int gender, bool isAlly) {
    constexpr float kPace = 2;
    Entity* e = world_.CreateHuman({.job = jobId,
                                    .at = Vector3{float(row) * kRow, 0, isAlly ? 438.f : 54.f},
                                    .gender = gender,
                                    .isAlly = isAlly});
    if (!e) return nullptr;
    e->direction().dir = isAlly ? 2 : 1;
    AnimationSet::ChangeAnimation(*e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
    e->speed().vz = isAlly ? -kPace : kPace;
    return e;
}

void ExpeditionBattleSystem::OnPushJobButton(int index) {
    // The cast turns a negative index into a huge one, so one comparison covers both ends.
    if (size_t(index) >= jobs_.size() || !jobs_[index].IsReady()) return;
    jobs_[index].Num--;
    if (Entity* e = CreateHuman(Random::Rand(3), jobs_[index].Data->id, Random::Rand(2), true))
        world_.CreateEffect(SpotOf(*e, 26), EffectIds::LEVEL_UP);
}

// ---- Shots

void ExpeditionBattleSystem::Shoot(Entity& shooter, Vector3 from, int skill, float speed) {
    // Distance counts from the start of the shot. On a tie the first one found stays; with no
    // enemy on the field or an unknown skill, nothing is fired.
    const Entity* goal = nullptr;
    for (const Entity& e : *fighters_)
        if (AreEnemies(shooter, e) && (!goal || Vector3::Distance(from, PlaceOf(e)) <
                                                    Vector3::Distance(from, PlaceOf(*goal))))
            goal = &e;
    const SkillData* kind = Data::skillData.Find(skill);
    if (!goal || !kind) return;
    Entity& shot = world_.CreateProjectile(from, *kind);
    ProjectilePhysicsSystem::Fire(shot, PlaceOf(*goal), speed, &shooter);
}

void ExpeditionBattleSystem::FindCollisions() {
    for (Entity* shot : shots_->ToList())
        for (Entity& e : *fighters_) {
            // OnCollide marks a shot that has hit, and this check then ends its search. So the
            // shot strikes the first fighter in the list within reach, which need not be the
            // nearest.
            if (!IsAlive(shot) || shot->hasGarbage()) break;
            if (Vector3::Distance(PlaceOf(*shot), PlaceOf(e)) <= kReach)
                world_.Send(EventType::Collide, {shot, &e});
        }
}

// A shot does not hit the shooter, but it can hit friends.
void ExpeditionBattleSystem::OnCollide(const CollideEventArgs& args) {
    Entity &shot = *args.Entity1, &struck = *args.Entity2;
    Entity* shooter = shot.hasProjectile() ? shot.projectile().parent : nullptr;
    if (shooter == &struck) return;
    // A friend, or a target whose shooter is no longer alive, takes no damage, but the shot is
    // used up all the same.
    if (IsAlive(shooter) && AreEnemies(*shooter, struck)) {
        auto blow = BattleHelper::Attack(*shooter, &struck);
        world_.Send(EventType::TakeDamage, {&shot, &struck, blow.Damage});
        if (IsAlive(&struck))
            AnimationSet::ChangeAnimation(struck, AnimationSet::BEHAVIOR_DAMAGE, true);
    }
    OnProjectileImpact(&shot);
}

// Reached from OnCollide and from the ProjectileImpact event, so a shot ends the same way in both
// cases.
void ExpeditionBattleSystem::OnProjectileImpact(Entity* projectile) {
    BattleHelper::ProcessProjectileImpact(*projectile, false);
    TakeAway(*projectile);
}

void ExpeditionBattleSystem::OnTakeDamage(const TakeDamageEventArgs& args) {
    Entity* e = args.Receiver;
    if (!IsAlive(e)) return;
    world_.CreateEffect(SpotOf(*e, 10), EffectIds::ATTACK_HIT_02);
    // The number grows only with damage above 200: 300 gives a scale of 150, while 80 stays at
    // 100.
    world_.CreateEffect({.at = SpotOf(*e, 40),
                         .type = EffectComponent::TYPE_DAMAGE_NUM,
                         .value1 = args.Damage,
                         .res = AppData::RSRES_COM,
                         .seb = RESCOM_SEB_NUM_SHORT,
                         .maxFrame = 30,
                         .scale = std::max(args.Damage / 2, 100)});
    // Bosses show the hit but lose no HP here. The last test keeps a fighter that is already at 0,
    // but not yet removed, from exploding a second time.
    if (e == bosses_[0] || e == bosses_[1] || Param::GetValue(e, Param::HP) < 1) return;
    Param::SubValue(e, Param::HP, args.Damage);
    if (Param::GetValue(e, Param::HP) > 0) return;
    world_.CreateEffect(SpotOf(*e, 10), EffectIds::EXPLOSION).depth().extra = 100;
    TakeAway(*e);
}

// ---- Picture

void ExpeditionBattleSystem::DrawJobListElement(Graphics& g, int index, int x, int y) const {
    const Job& job = jobs_[index];
    DrawBox(g, x, y, 38, 38, {AppData::DEF_COLOR_BROWN, AppData::DEF_COLOR_LIGHT_BEIGE});
    // The box is drawn before this and keeps its look; all that follows uses the mode until the
    // pop, which must have the same condition to keep the two in balance.
    if (!job.IsReady()) g.PushRenderMode(Graphics::OP_REPL, 128, 255);
    DrawHuman(g, *job.Data, 0, x + 19, y + 33, {.dir = 2, .frame = loopCounter_});
    DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, x + 1, y + 1,
               {.frame = job.Data->rank, .scale = 50});
    // The anchor is at the right, so a longer number grows to the left, away from the edge of the
    // box.
    DrawNumImage(g, fmt::format("x{}", job.Num), RESCOM_SEB_NUM_S_01, x + 36, y + 2,
                 {.anchor = Graphics::ANCHOR_RIGHT});
    Gauge::Draw(g, x + 3, y + 33, 32, 3, AppData::ColorGreen, AppData::ColorGray, job.Gauge);
    if (!job.IsReady()) g.PopRenderMode();
}

}  // namespace game
