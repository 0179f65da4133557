#pragma once
#include "game/combat/battle_helper.h"

// Parts of the formulas in battle_helper.h.
namespace game {

enum class CureType { Heal, Resurrection };

namespace BattleHelper {

int CalcMagicDamage(int attackerIntelligence, int receiverDefense);  // without random changes
int CalcHeal(int intelligence);
int CalcHit(int dexterity);
int CalcEvasion(int agility, int luck);
int AttackTypeToParamId(AttackType type);  // the ability that decides how strong such a blow is

}  // namespace BattleHelper
}  // namespace game
