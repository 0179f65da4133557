/*
 * Declares functions that each build one screen and hand it back as a SubFormRef, so callers can
 * open screens without knowing their classes.
 */
#pragma once
#include <vector>

#include "game/screens/screen_ref.h"

// Screens for towns, buildings and production.
namespace game {
// A forward declaration is enough here, but whoever passes a vector of FinishedUpgrade or Goods
// has to include the full type.
struct FinishedUpgrade;
struct Goods;
struct ItemData;
struct Research;

SubFormRef CreateBuild();
SubFormRef CreateBuildingList();
SubFormRef CreateBuildComplete(int chipId);
SubFormRef CreateNewTownhall(Entity* town);
SubFormRef CreateAreaOpen();
SubFormRef CreateFacilityInfo(Entity* facility);
SubFormRef CreateFacilityLevelup(Entity* facility, bool unlock);
// Needs at least one entry; the screen divides by their number.
SubFormRef CreateFacilityLevelup(std::vector<FinishedUpgrade> finished);
SubFormRef CreateFacilityLvupConfirm(Entity* facility);
SubFormRef CreateBelongTownSelect(Entity* facility);
SubFormRef CreateStaffAssignForm(Entity* building);  // null: it has no staff
SubFormRef CreateLookoutSetting(Entity* facility);
SubFormRef CreateMinerSetting(Entity* facility);
SubFormRef CreateResearcherSetting(Entity* facility);
SubFormRef CreateCartSetting(Entity* cartPark);
SubFormRef CreateCartSettingTarget(Entity* fromTown);
SubFormRef CreateCartSettingRes();
SubFormRef CreateLandSetting(Entity* resident, Entity* land);
enum ResearchOrderMode { RESEARCH_ORDER_MODE_NORMAL, RESEARCH_ORDER_MODE_SKIP };  // running first
// Takes a ResearchOrderMode; a value other than SKIP sorts like NORMAL.
SubFormRef CreateResearchSelect(int orderMode);
// Has no subject, so the screen asks in general terms.
SubFormRef CreateResearcherSelect();
// Keeps a copy of the research, while CreateResearchFind keeps a reference to its subject data.
SubFormRef CreateResearchNotice(const Research& research);
SubFormRef CreateResearchFind(const Research& research);
SubFormRef CreateItemAddToTownSelect(const ItemData* itemData, int num);
SubFormRef CreateItemAddToTownSelect(std::vector<Goods> items);  // all into one town
enum CollectionListMode { COLLECTION_LIST_MODE_READONLY, COLLECTION_LIST_MODE_EXHIBITION_SELECT };
SubFormRef CreateCollectionList(int mode, Entity* shelf, Entity* land);

}  // namespace game
