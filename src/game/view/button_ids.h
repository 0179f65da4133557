#pragma once

#include <span>

#include "game/game.h"

namespace game {

// Numbers of the buttons above buildings, people and land.
namespace ButtonIds {
enum : int {
    LandInfo = 1,
    Assign,
    AddResident,
    PlusStamina = 5,
    Gacha,
    CollectStamina,
    RankTownUp,
    SpeedUp,
    CallShip,
    BelongTown,
    Unlock,
    Lvup,
    UseCountUnlock,
    BuildSkip,
    RestartExploration,
    Unassigned,
    Conquest,
    Boss,
    FriendCall,
    Research,
    Treasure,
    SpFacility,
    RankingBoard,
    AssignLodger,
    FacilityHint,
    Campaign,
    StartConquestNow,
    CancelConquest,
    RandomArena,
    SetMonsterEgg,
    GrowMonsterEgg,
    HatchingMonsterEgg,
    AdventurerBed,
    Replace,
    Shortcut,
    Survey,
    AssignShelf,
};
static_assert(AssignShelf == 38);
}  // namespace ButtonIds

// No screen of this game has these buttons
namespace Button {
enum : int { MISSION_SUSPEND, STATION_PROFITS_DETAIL, FLOOR_BUTTON_SCALE, VIP, FRONT_CUT };
}

// Rows of the small menu in the town.
namespace SubMenuIds {
enum : int {
    LandMove,
    LandResidentSwap,
    LandDestroy,
    ResidentList,
    GrobalItem,
    ItemBox,
    Equipment,
    Skill,
    AddEntrance,
    BuildingList,
    End,
};
inline constexpr const char* Names[End] = {"土地の移動",   "住民入替え", "土地の撤去", "住民リスト",
                                           "全体用ｱｲﾃﾑ",   "アイテム",   "装備",       "技",
                                           "玄関を増やす", "建築物一覧"};
inline constexpr int LandInfoMenuList[] = {LandDestroy, AddEntrance};
inline constexpr int ListMenuList[] = {ResidentList, GrobalItem, ItemBox,
                                       Equipment,    Skill,      BuildingList};
}  // namespace SubMenuIds

}  // namespace game
