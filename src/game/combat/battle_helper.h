#pragma once
#include "game/game.h"

namespace game {
class Entity;
struct SkillData;
namespace conquest {
struct GameObject;
}

enum class AttackType { Physics, Magic };

// How a blow went. It is sent as an event, whose handlers take it off the health.
template <class T>
struct AttackResult {
    T* Attacker = nullptr;
    T* Receiver = nullptr;
    bool Hit = false, Critical = false;
    int Damage = 0;
    const SkillData* Skill = nullptr;
    bool Miss() const { return !Hit; }
};
template <class T>
struct CureResult {
    T* Healer = nullptr;
    T* Receiver = nullptr;
    const SkillData* Skill = nullptr;
    int Value = 0;
};

// The formulas of every fight: on the map, of two teams, in dungeons.
namespace BattleHelper {

int CalcAttackIntervalFrame(int agility);
int CalcDamage(int attackerAttack, int receiverDefense);
int CalcHitRate(int attackerDexterity, int receiverAgility, int receiverLuck);  // percent
int CalcCriticalRate(int luck);                                                 // percent

// Changes nothing but the magic and the boosts of both; their skills may answer with other blows.
AttackResult<Entity> Attack(Entity& attacker, Entity* receiver, const SkillData* skill = nullptr);
// In a dungeon: the health is gone at once, and nobody has skills.
AttackResult<conquest::GameObject> Attack(conquest::GameObject& attacker,
                                          conquest::GameObject& receiver);
CureResult<Entity> Cure(Entity& healer, Entity& receiver, const SkillData& skill);
void StrikeFacility(Entity& attacker, Entity& facility);  // loses a little, and strikes back
bool IsGoodMatchAttribute(const Entity& attacker);        // stands on the ground its weapon likes

// Whether a skill, an arrow or a bomb that comes down there hurts somebody.
bool CanDamage(const Entity& attacker, Entity& receiver, const SkillData* skill);
void DamageEntitiesOnCell(int xi, int yi, Entity& attacker, const SkillData* skill);
void ProcessProjectileImpact(Entity& projectile, bool hurts = true);
void ProcessAttackEffect(const AttackResult<Entity>& result);  // what the player sees of it

}  // namespace BattleHelper
}  // namespace game
