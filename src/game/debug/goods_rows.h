#pragma once

#include "game/data/item_data.h"
#include "game/game.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for everything that towns hold.
void FillPoints(DebugForm& menu, const Keys& keys);
void FillStamina(DebugForm& menu, const Keys& keys);
void AddTickets(DebugForm& menu, const Keys& keys);
void WearFacilities(DebugForm& menu, const Keys& keys);

// One for each free cell of every town …
void ScatterTreasures(DebugForm& menu, const Keys& keys);
void ScatterItems(DebugForm& menu, const Keys& keys);
void ScatterCoins(DebugForm& menu, const Keys& keys);
void ScatterEggs(DebugForm& menu, const Keys& keys);
void ScatterMaterial(DebugForm& menu, int materialId);
// … or one before every town hall.
void DropTreasure(DebugForm& menu, int treasureId);
void FindSubject(DebugForm& menu, int researchId);
void DropEgg(DebugForm& menu, int eggId);

// Things that lie in towns, by their place among themselves.
int CountTownItems();
ItemData* TownItem(int index);  // null: there is none
void GetTownItem(DebugForm& menu, int index);
void FillLarders(DebugForm& menu, const Keys& keys);  // food of every kind, in all towns

int CoinsInTown(DebugForm& menu, ItemData::CoinType type);
void ChangeCoins(DebugForm& menu, ItemData::CoinType type, const Keys& keys);

}  // namespace game
