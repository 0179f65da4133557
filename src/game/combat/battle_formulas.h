#pragma once
#include "game/combat/battle_helper.h"

// What the formulas of battle_helper.h are made of.
namespace game {

enum class CureType { Heal, Resurrection };

namespace BattleHelper {

int CalcMagicDamage(int attackerIntelligence, int receiverDefense);  // without any luck
int CalcHeal(int intelligence);
int CalcHit(int dexterity);
int CalcEvasion(int agility, int luck);
int AttackTypeToParamId(AttackType type);  // what a blow of this sort is strong by

}  // namespace BattleHelper
}  // namespace game
