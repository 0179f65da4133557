/*
 * Does the upkeep that a person needs in whatever state: TakeCareOf counts down the waking timer,
 * sends people to bed, looks for somebody to rescue, a place to recover or a fight, and lets
 * skills restore parameters. The slower jobs hang on ai.loopCounter, so they fall into the same
 * update whenever their intervals coincide. A sweat drop is an entity of its own; FLAG_SWEAT and
 * the id in the blackboard change together, so that the drop can be found again. RemoveTheLost
 * clears away people and drops that belong to nobody.
 */
#include "game/ai/resident.h"

#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/recover.h"
#include "game/combat/define.h"
#include "game/common/time_units.h"
#include "game/data/data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

namespace game {
namespace {

constexpr int kSweat = EffectIds::SebId(EffectIds::SWEAT);

// Some skills restore a little now and then while the person walks.
void Recover(Entity& e) {
    const SpeedComponent& speed = e.speed();
    // Standing still, dashing or having no HP left stops the recovery. Somebody with
    // FLAG_DASH_ALWAYS can still recover, since only FLAG_DASH is asked here.
    if ((speed.vx == 0 && speed.vz == 0) || !e.hasSkill() || Param::GetValue(&e, Param::HP) < 1 ||
        e.human().Check(HumanComponent::FLAG_DASH))
        return;
    for (int id : e.skill().dataIds) {
        const SkillData* skill = Data::skillData.Find(id);
        if (!skill) continue;
        int param = skill->type == SkillData::TYPE_HP_AUTO_RECOVERY       ? Param::HP
                    : skill->type == SkillData::TYPE_MP_AUTO_RECOVERY     ? Param::MP
                    : skill->type == SkillData::TYPE_ENERGY_AUTO_RECOVERY ? Param::Energy
                                                                          : -1;
        // The value is read again for each skill, so a second skill of the same type adds nothing
        // once the first has filled the parameter.
        if (param == -1 || Param::GetValue(&e, param) >= Param::GetMaxValue(&e, param)) continue;
        Ai::GiveBack(e, param, skill->value);
    }
}

void UpdateSweat(Entity& e) {
    constexpr int kBrow = 23;
    HumanComponent& human = e.human();
    bool sweats = Ai::IsTired(e) && !e.hasInvisible();  // no drops above a cave or a tent
    // The flag tells whether a drop exists. Without this return, each call for a tired person
    // would create another drop and overwrite the id of the one before.
    if (sweats == human.Check(HumanComponent::FLAG_SWEAT)) return;
    BlackboardLong& memory = e.ai().bl;
    if (!sweats) {
        human.FlagOff(HumanComponent::FLAG_SWEAT);
        e.world().DestroyEntity(memory.Pop(BKL::SWEAT_ENTITY_ID, -1));
        return;
    }
    human.FlagOn(HumanComponent::FLAG_SWEAT);
    const PositionComponent& p = e.position();
    Entity& sweat = e.world().CreateEffect({.at = {p.x, p.y, p.z},
                                            .seb = kSweat,
                                            .img = EffectIds::SWEAT,
                                            .depth = true,
                                            .loop = true,
                                            .anim = true,
                                            .parent = &e});
    // The drop hangs on the person's position, 23 above it, so nothing here has to move it along.
    sweat.position().parent = &e;
    sweat.position().offsetY = kBrow;
    memory.Set(BKL::SWEAT_ENTITY_ID, sweat.id());
}

}  // namespace

// Unlike LandOf, this hands back the stored pointer without asking IsAlive, so a caller has to
// ask.
Entity* Ai::TownOf(const Entity& e) { return e.hasResident() ? e.resident().town : nullptr; }

Entity* Ai::LandOf(const Entity& e) {
    Entity* land = e.hasResident() ? e.resident().land : nullptr;
    return IsAlive(land) ? land : nullptr;
}

// Somebody without parameters, or without an energy entry, counts as tired too.
bool Ai::IsTired(const Entity& e) {
    const ParameterComponent* parameters = e.findParameter();
    const Parameter* energy = parameters ? parameters->Get(Param::Energy) : nullptr;
    return !energy || energy->value() < 1;
}

void Ai::TakeCareOf(Entity& e) {
    constexpr int kRecovers = Lib::SecToFrame(Define::SKILL_AUTO_RECOVERY_INTERVAL_SECONDS);
    constexpr int kSweats = 5;  // in updates: a delay this short is not visible
    HumanComponent& human = e.human();
    AIComponent& ai = e.ai();
    if (human.awakeTimer > 0) human.awakeTimer--;
    bool looksRound = ai.loopCounter % 20 == 0;
    // Random::Hits stands last, so chance decides only after the other conditions hold, at one
    // update in 20.
    if (looksRound && AISystem::IsSleepTime() && IsFree(e, kToBed) && !human.IsDontSleep() &&
        Random::Hits(30))
        AISystem::Sleep(e);
    if (ai.state != HumanComponent::STATE_DOWN) e.position().parent = nullptr;  // is not carried
    if (ai.state != HumanComponent::STATE_SHOPPING && e.hasQueue()) e.RemoveQueue();
    // The order is the priority: recovery is looked for only if there is nobody to rescue, and a
    // fight only if both searches returned false.
    if (looksRound && !AISystem::SearchAndRescue(e) && !AISystem::SearchAndRecovery(e))
        AISystem::SearchAndBattle(e);
    // Worked out anew with each call, so that gaining or losing the skill soon changes the result
    // of GetMoveSpeed, which reads this flag.
    if (HasSkill(e, SkillData::TYPE_DASH))
        human.FlagOn(HumanComponent::FLAG_DASH_ALWAYS);
    else
        human.FlagOff(HumanComponent::FLAG_DASH_ALWAYS);
    if (ai.loopCounter % kRecovers == 0) Recover(e);
    if (ai.loopCounter % kSweats == 0) UpdateSweat(e);
}

// Both lists are complete before anything is destroyed, so the loops do not walk through subsets
// that are changing.
void Ai::RemoveTheLost(World& world) {
    Entities people, sweat;
    for (Entity& e : world.GetSubSet(ComponentType::Human))
        if (!e.hasResident() && !e.hasVisitor() && !e.hasOwnerPlayer() &&
            !e.human().Check(HumanComponent::FLAG_POW | HumanComponent::FLAG_MASTER))
            people.push_back(&e);
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Effect, ComponentType::Seb)))
        if (e.seb().id == kSweat && !IsAlive(e.effect().parent)) sweat.push_back(&e);
    if (!people.empty()) Log::Println(fmt::format("無効な人を{}人削除", people.size()));
    if (!sweat.empty()) Log::Println(fmt::format("無効な汗を{}個削除", sweat.size()));
    world.DestroyEntities(people);
    world.DestroyEntities(sweat);
}

}  // namespace game
