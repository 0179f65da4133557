#pragma once
#include "game/ecs/components/equip_component.h"
#include "game/ecs/entity.h"

// What people wear, and what they could.
namespace game {
struct ResultOfSetSkill;

// In the order in which screens show them
inline constexpr int EQUIP_SLOTS[] = {EquipComponent::SLOT_HEAD, EquipComponent::SLOT_WEAPON,
                                      EquipComponent::SLOT_SHIELD, EquipComponent::SLOT_BODY,
                                      EquipComponent::SLOT_ACCESSORY};
inline constexpr const char* EQUIP_SLOT_NAMES[] = {"あたま", "武器", "盾", "防具", "ｱｸｾｻﾘ"};

enum class Fit { Well, Badly, Impossible, ForWomen };
Fit FitOf(Entity& human, const EquipData& piece);
bool FitsSlot(const EquipData& piece, int slot);

// What is in stock for a slot, apart from what he wears there.
List<EquipData*> GetEnableEquipList(Entity& human, int slot);
void ChangeEquipment(Entity& human, int slot, int equipId);
bool ChooseEquipment(Entity& human);  // the best for each slot; whether anything was better
bool ChooseSkills(Entity& human);     // the same for what he has learned, one of each type
// People and monsters. What they knew goes back into stock.
ResultOfSetSkill ChangeSkill(Entity& e, int index, int skillId);

// What a smith gets out of so many pieces. Those of the same attribute are worth half as much
// again.
int CalcEquipExp(const EquipData& baseEquip, const EquipData& equip, int amount);

}  // namespace game
