#pragma once
#include "game/game.h"

namespace game {
class Entity;
struct SkillData;
namespace conquest {
struct GameObject;
}

enum class AttackType { Physics, Magic };

// The result of a blow. It is sent as an event, and a handler of that event reduces the health.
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

// The formulas of all fights: on the map, between two teams, and in dungeons.
namespace BattleHelper {

int CalcAttackIntervalFrame(int agility);
int CalcDamage(int attackerAttack, int receiverDefense);
int CalcHitRate(int attackerDexterity, int receiverAgility, int receiverLuck);  // percent
int CalcCriticalRate(int luck);                                                 // percent

// Changes only the magic and the boosts of both fighters. Their skills may cause further blows.
AttackResult<Entity> Attack(Entity& attacker, Entity* receiver, const SkillData* skill = nullptr);
// In a dungeon the blow reduces the health at once, and fighters have no skills.
AttackResult<conquest::GameObject> Attack(conquest::GameObject& attacker,
                                          conquest::GameObject& receiver);
CureResult<Entity> Cure(Entity& healer, Entity& receiver, const SkillData& skill);
void StrikeFacility(Entity& attacker, Entity& facility);  // damages it a little; it strikes back
bool IsGoodMatchAttribute(const Entity& attacker);        // stands on ground that suits its weapon

// Whether a skill, an arrow or a bomb that lands on the receiver's cell hurts it.
bool CanDamage(const Entity& attacker, Entity& receiver, const SkillData* skill);
void DamageEntitiesOnCell(int xi, int yi, Entity& attacker, const SkillData* skill);
void ProcessProjectileImpact(Entity& projectile, bool hurts = true);
void ProcessAttackEffect(const AttackResult<Entity>& result);  // shows the blow to the player

}  // namespace BattleHelper
}  // namespace game
