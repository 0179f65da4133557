/*
 * Declares the factories for the monster and egg screens, so that a caller gets a SubFormRef to
 * push and need not know the class behind it; entities go in as pointers, and the list for the
 * farm is shared with the caller.
 */
#pragma once

#include "game/screens/screen_ref.h"

// Screens for monsters and eggs.
namespace game {

SubFormRef CreateMonsterFarmList(int mode, Entity* entity1, EntityList entities);
SubFormRef CreateSelectForm(int mode, Entity* entity1, Entity* entity2);
SubFormRef CreateSelectMonsterFarm(Entity* monster, Entity* room);
SubFormRef CreateSelectMonsterRecover(Entity* monster);
SubFormRef CreateSelectMonsterShop();
SubFormRef CreateSelectEggRoom(Entity* room);
SubFormRef CreateMonsterList();
SubFormRef CreateMonsterShop();
SubFormRef CreateEggHatching(Entity* egg);
SubFormRef CreateEggList(Entity* setPlace);
SubFormRef CreateMonsterExpectation(Entity* egg);
SubFormRef CreateMonsterBorn(Entity* egg);
SubFormRef CreateAllyMonsterProfile(Entity* monster);
SubFormRef CreateAllyMonsterGrow(Entity* monster);
SubFormRef CreateMonsterGrow(Entity* baseMonster);

}  // namespace game
