#pragma once

#include "game/data/item_data.h"
#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for everything that towns store.
void FillPoints(DebugForm& menu, const Keys& keys);
void FillStamina(DebugForm& menu, const Keys& keys);
void AddTickets(DebugForm& menu, const Keys& keys);
void WearFacilities(DebugForm& menu, const Keys& keys);

// One on each free cell of all towns …
void ScatterTreasures(DebugForm& menu, const Keys& keys);
void ScatterItems(DebugForm& menu, const Keys& keys);
void ScatterCoins(DebugForm& menu, const Keys& keys);
void ScatterEggs(DebugForm& menu, const Keys& keys);
void ScatterMaterial(DebugForm& menu, int materialId);
// … or one in front of each town hall.
void DropTreasure(DebugForm& menu, int treasureId);
void FindSubject(DebugForm& menu, int researchId);
void DropEgg(DebugForm& menu, int eggId);

// Items that are stored in towns, by their index among these.
int CountTownItems();
ItemData* TownItem(int index);  // null: there is none
void GetTownItem(DebugForm& menu, int index);
void FillLarders(DebugForm& menu, const Keys& keys);  // food of every kind, in all towns

int CoinsInTown(DebugForm& menu, ItemData::CoinType type);
void ChangeCoins(DebugForm& menu, ItemData::CoinType type, const Keys& keys);

}  // namespace game
