#pragma once
#include "game/ecs/components/equip_component.h"
#include "game/ecs/entity.h"

// Equipment of people, and skills of people and monsters.
namespace game {
struct ResultOfSetSkill;

// In the order of the screens
inline constexpr int EQUIP_SLOTS[] = {EquipComponent::SLOT_HEAD, EquipComponent::SLOT_WEAPON,
                                      EquipComponent::SLOT_SHIELD, EquipComponent::SLOT_BODY,
                                      EquipComponent::SLOT_ACCESSORY};
inline constexpr const char* EQUIP_SLOT_NAMES[] = {"あたま", "武器", "盾", "防具", "ｱｸｾｻﾘ"};

enum class Fit { Well, Badly, Impossible, ForWomen };
Fit FitOf(Entity& human, const EquipData& piece);
bool FitsSlot(const EquipData& piece, int slot);

// The pieces in stock that fit a slot, without the piece that the person wears there.
List<EquipData*> GetEnableEquipList(Entity& human, int slot);
void ChangeEquipment(Entity& human, int slot, int equipId);
bool ChooseEquipment(Entity& human);  // the best for each slot; true: something changed
bool ChooseSkills(Entity& human);     // the same for learned skills, one of each type
// For people and monsters. The old skill goes back into stock.
ResultOfSetSkill ChangeSkill(Entity& e, int index, int skillId);

// The experience that a smith gets from this many pieces. Pieces of the same attribute give 50 %
// more.
int CalcEquipExp(const EquipData& baseEquip, const EquipData& equip, int amount);

}  // namespace game
