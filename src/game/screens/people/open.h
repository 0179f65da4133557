#pragma once
#include <memory>
#include <vector>

#include "game/screens/screen_ref.h"

// Screens for residents.
namespace game {
class Conquest;
struct BattlePrize;
struct Dispatch;

enum ResidentListMode : int {
    RESIDENT_LIST_MODE_NORMAL,
    RESIDENT_LIST_MODE_LAND_GIVE,
    RESIDENT_LIST_MODE_RESIDENTS_SWAP,
    RESIDENT_LIST_MODE_EXPLORER_SELECT,
    RESIDENT_LIST_MODE_STAFF_SELECT,
    RESIDENT_LIST_MODE_CONQUEST_MEMBER_SELECT,
    RESIDENT_LIST_MODE_CONQUEST_MEMBER_FRIEND,
    RESIDENT_LIST_MODE_LODGER_SELECT,
    RESIDENT_LIST_MODE_PVP_SELECT,
    RESIDENT_LIST_MODE_INHERRIT_SELECT,
    RESIDENT_LIST_MODE_MASTER_CREATE,
    RESIDENT_LIST_MODE_RELOCATION_SELECT,
    RESIDENT_LIST_MODE_END,
};
struct ResidentListOptions {
    int mode = RESIDENT_LIST_MODE_NORMAL;         // the purpose of the list
    Entity *land = nullptr, *facility = nullptr;  // the target of the choice
    EntityList members = {};                      // those who were chosen before
    std::shared_ptr<Conquest> conquest = {};
    std::shared_ptr<Dispatch> dispatch = {};
    bool townSwitch = true;
};
SubFormRef CreateResidentList(ResidentListOptions options = {});
Entity* GetChosenResident(const SubForm& residentList);  // after it has closed; null: nobody
enum ResidentControl {
    RESIDENT_CTRL_NONE,
    RESIDENT_CTRL_ITEM_SELECT,        // gets an item
    RESIDENT_CTRL_FRIEND_DECIDE,      // becomes the character for friends
    RESIDENT_CTRL_FRIEND_CHECK,       // the character of a friend
    RESIDENT_CTRL_APPLAY,             // only to look at
    RESIDENT_CTRL_INHERIT,            // a master
    RESIDENT_CTRL_MASTER,             // … or a resident who becomes one
    RESIDENT_CTRL_RELOCATION,         // leaves the town for the agency
    RESIDENT_CTRL_RELOCATOR_DETAIL,   // … waits at the agency
    RESIDENT_CTRL_DECIDE_RELOCATION,  // … and moves into `town`
};
struct ResidentProfileOptions {
    int ctrl = RESIDENT_CTRL_NONE;
    int itemId = -1, amount = 0;  // the item for this resident
    Entity* town = nullptr;
};
SubFormRef CreateResidentProfile(Entity* resident, const ResidentProfileOptions& options = {});
SubFormRef CreateResidentMenu(Entity* resident);
SubFormRef CreateSkillSlot(Entity* resident, EntityList residents);
SubFormRef CreateSkillSelect(Entity* who, int slot);
SubFormRef CreateEquipment(Entity* resident, EntityList residents);
SubFormRef CreateResidentGrow(Entity* resident, EntityList residents, bool cacheTry);
SubFormRef CreateEquipGrow(int equipId);
SubFormRef CreatePotentialUp(Entity* entity, int dataId, int gender);
SubFormRef CreateExpGet(std::vector<Entity*> members, std::vector<BattlePrize> exps,
                        bool allowWounded);
SubFormRef CreateNewResident(Entity* human, Entity* town);
SubFormRef CreateNewResidentSelect(Entity* town);
SubFormRef CreateNewResidentFindingWaySelect(Entity* town);
enum ArrivalMode { EVENT_NEW_RESIDENT_MODE_NORMAL, EVENT_NEW_RESIDENT_MODE_RELOCATION };
SubFormRef CreateEventNewResident(Entity* resident, int mode);
SubFormRef CreateNewJobFind(int jobId, int extraRecruitChance);
SubFormRef CreateJobRecruitChanceList();
SubFormRef CreateEndOfLife(Entity* entity);
SubFormRef CreateRevival(Entity* daiResident, Entity* monk);
SubFormRef CreateInheritSelect();
SubFormRef CreateInheritProdction(Entity* master, Entity* pupil);
SubFormRef CreateRelocationSelect(int mode, Entity* town);
SubFormRef CreateHousePolicy(Entity* resident, Entity* land);

}  // namespace game
