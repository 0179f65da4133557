/*
 * Brings experience into the parameters of characters and turns it into levels. Award fills a
 * buffer and sends GetExp; OnGetExp then lists the entity under that parameter, and Update moves a
 * few points at a time through TakeIn until the buffer is empty. Learn skips the buffer and adds
 * the whole sum at once. Both ways end in LevelUp, which takes off the cost of the level and, for
 * humans, raises the value and sets the next cost. Init has to run before Award, or the buffer is
 * not emptied here.
 */
#include "game/combat/exp_system.h"

#include <algorithm>

#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/town/define.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"

namespace game {
namespace {

void ShowLevelUp(Entity& e, int paramId) {
    const PositionComponent& p = e.position();
    e.world().CreateEffect({.at = {p.x, p.y, p.z},
                            .type = EffectComponent::TYPE_LEVEL_UP,
                            .value1 = paramId,
                            .res = AppData::RSRES_GAME,
                            .seb = RESGAME_SEB_LEVEL_UP,
                            .anim = true,
                            .parent = &e});
}

// True: nothing is left in the buffer.
bool TakeIn(Entity& e, int paramId) {
    constexpr int kMost = 5;
    Parameter& parameter = e.parameter()[paramId];
    int points = std::clamp(parameter.expBuf(), 0, kMost);
    parameter.SetExpBuf(std::max(parameter.expBuf(), 0) - points);
    // Going point by point keeps the rest for the next level: at 98 of 100, the second of 5 points
    // brings the level and 3 count towards the next, unless that was the last.
    for (int i = 0; i < points; i++) {
        parameter.SetExp(parameter.exp() + 1);
        if (parameter.exp() < parameter.maxExp()) continue;
        ExpSystem::LevelUp(e, paramId);
        ShowLevelUp(e, paramId);
    }
    return parameter.expBuf() < 1;
}

}  // namespace

void ExpSystem::Init(World& world) {
    world.AddEventHandler<&ExpSystem::OnGetExp>(EventType::GetExp, this);
}

void ExpSystem::OnGetExp(Entity* entity, int paramId) {
    // An entity awarded twice is listed twice and so takes in up to 10 points in one update. Once
    // the buffer is empty, both entries go.
    if (!entity->hasTown()) expEntities_[paramId].push_back(entity);
}

void ExpSystem::Update(int) {
    for (auto& [paramId, entities] : expEntities_)
        std::erase_if(entities, [&](Entity* e) { return !IsAlive(e) || TakeIn(*e, paramId); });
}

int ExpSystem::CalcGainExp(const Entity& e, int exp) {
    if (!e.hasSkill() || !e.skill().HasSkillTypeOf(SkillData::TYPE_EXP_UP)) return exp;
    // Bonuses build on each other and each step drops the fraction: two skills of 10 turn 15 into
    // 16, then 17.
    for (const SkillData* skill : e.skill().SearchSkillsTypesOf({SkillData::TYPE_EXP_UP}))
        exp = int(int64_t{exp} * (skill->value + 100) / 100);
    return exp;
}

void ExpSystem::Award(Entity& e, int paramId, int exp) {
    constexpr int kGaugeExp = 4;
    Parameter& parameter = e.parameter()[paramId];
    parameter.ChargeExpBuf(exp);
    int from = parameter.exp(), most = parameter.maxExp();
    e.world().Send(EventType::GetExp, &e, paramId);
    // The length follows the pace of TakeIn, 5 points in a call: 50 points give 10 + 20 = 30
    // frames. Change both together.
    e.world().CreateGauge(e, {.type = kGaugeExp,
                              .from = from,
                              .to = from + exp,
                              .most = most,
                              .img = RESGAUGE_IMG_EXP,
                              .maxFrame = exp / 5 + 20,
                              .flag = 3,
                              .option = paramId,
                              .option2 = exp});
}

int ExpSystem::GetMaxPotentialUpCount() {
    return Define::DEFAULT_POTENTIAL_VALUE +
           ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_POTENTIAL_UP);
}

void ExpSystem::ResidentGrowLevelLimit(Entity& e) {
    for (int id : JobData::PARAM_IDS) {
        Parameter& ability = e.parameter()[id];
        ability.AddMaxLevel(Define::POTENTIAL_UP_LEVEL_LIMIT);
        // IsParamMax compares this limit with ==, so it must stop exactly at the highest level.
        ability.SetMaxLevel(std::min(ability.maxLevel(), JobData::PARAMETER_MAX_LEVEL));
    }
}

bool ExpSystem::IsParamMax(const Entity& e, int paramId) {
    constexpr int kHighest = JobData::PARAMETER_MAX_LEVEL;
    const Parameter& ability = e.parameter()[paramId];
    if (paramId != Param::Potential)
        return ability.levelRate() >= 100 || ability.level() >= kHighest;
    // With a count of 5, Potential is full at level 6, or earlier once all abilities have the
    // highest limit.
    return ability.level() > GetMaxPotentialUpCount() ||
           std::ranges::all_of(JobData::PARAM_IDS,
                               [&](int id) { return e.parameter()[id].maxLevel() == kHighest; });
}

int64_t ExpSystem::LearntOf(const Entity& e, int paramId) {
    const Parameter& ability = e.parameter()[paramId];
    int before = e.human().job().GetParamNeedExpTotal(paramId, 1, ability.level() - 1);
    return int64_t(before) + ability.exp();
}

int64_t ExpSystem::LeftToLearn(const Entity& e, int paramId) {
    if (IsParamMax(e, paramId)) return 0;
    const Parameter& ability = e.parameter()[paramId];
    // LevelUp sets no new cost for Potential, so one cost times the levels left is enough: count
    // 5, level 4 and 30 of 100 points leave 2 × 100 - 30 = 170.
    int64_t whole = paramId == Param::Potential
                        ? int64_t(GetMaxPotentialUpCount() + 1 - ability.level()) * ability.maxExp()
                        : e.human().job().GetParamNeedExpTotal(paramId, ability.level(),
                                                               ability.maxLevel() - 1);
    return std::max<int64_t>(whole - ability.exp(), 0);
}

int ExpSystem::Learn(Entity& e, int paramId, int exp) {
    if (IsParamMax(e, paramId)) return 0;
    Parameter& ability = e.parameter()[paramId];
    ability.SetExp(ability.exp() + exp);
    int levels = 0;
    // Both conditions are read anew, since LevelUp can change the cost and ResidentGrowLevelLimit
    // can make Potential full.
    for (; ability.exp() >= ability.maxExp() && !IsParamMax(e, paramId); levels++) {
        LevelUp(e, paramId);
        if (paramId == Param::Potential) ResidentGrowLevelLimit(e);
    }
    // LevelUp clears the leftover only at a levelRate of 100; Potential can be full without that.
    if (levels > 0 && IsParamMax(e, paramId)) ability.SetExp(0);
    return levels;
}

void ExpSystem::LevelUp(Entity& entity, int paramId) {
    Parameter& parameter = entity.parameter()[paramId];
    // This needs the old cost, before SetMaxExp below replaces it.
    parameter.SetExp(std::max(parameter.exp() - parameter.maxExp(), 0));
    int gained = parameter.AddLevel(1);
    if (paramId != Param::Potential && entity.hasHuman()) {
        JobData& job = entity.human().job();
        int raise = gained * job.GetParamRaiseValue(paramId);
        // A parameter that has a maximum gets the raise there; one without gets it in the value
        // itself.
        if (parameter.maxValue() != 0)
            parameter.AddMaxValue(raise);
        else
            Param::AddValue(&entity, paramId, raise);
        parameter.SetMaxExp(job.GetParamNeedExp(paramId, parameter.level()));
        job.UpdateParamHighestLevel(paramId, parameter.level());
    }
    if (parameter.levelRate() >= 100) parameter.SetExp(0);
}

}  // namespace game
