/*
 * Changes houses and the map from the developer menu, each tool waiting for the decide key. Some
 * change the world directly, while others hand over to another form or to a state of the main game
 * form.
 */
#include "game/debug/house_rows.h"

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/debug/cell_markers.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/replace_system.h"
#include "game/program/game_form.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/view/button_ids.h"
#include "game/view/toast.h"

namespace game {

void EndOwnersLife(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // Returns after the first match, so only one of these forms is opened.
    for (Entity& resident : menu.world().GetSubSet(ComponentType::Resident))
        if (LandSystem::IsHouseowner(&resident)) {
            menu.Push(CreateEndOfLife(&resident));
            return;
        }
}

void OpenChapel(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    const HouseData* chapel = Data::houseData.First(
        [](const HouseData& house) { return house.category == HouseData::CATEGORY_CHURCH; });
    Entity* last = nullptr;
    // Each land with an owner overwrites the one before, so the last stays. Nothing changes if
    // there is none or if no house has the church category.
    for (Entity& land : menu.world().GetSubSet(ComponentType::Land))
        if (!land.land().isNonOwner()) last = &land;
    if (!last || !chapel) return;
    LandSystem::SetHouseId(last, chapel->id);
    menu.Message("ほこらができました。");
}

void ChangeLand(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // The remembered land may be gone by now, so it must be alive before the submenu opens.
    if (!IsAlive(menu.world().system<LandSystem>().GetLastSelectLand()))
        return Toast::Add("先に土地をタップしてください");
    menu.ReplaceBy(CreateSubMenu(
        {.x = 60, .y = 60, .ids = {SubMenuIds::LandMove, SubMenuIds::LandResidentSwap}}));
}

void SwapBuildings(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    menu.Pop();
    // The flag is set before the state changes, so it is already there when replacing starts.
    menu.Sys<ReplaceSystem>().isAsked = true;
    Deref(AppData::Get().frmGame_.get()).ChangeState(GameForm::STATE_REPLACE);
}

void SaveMap(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    menu.world().system<MapSystem>().SaveMapData();
    menu.Message("マップデータを保存しました。");
}

}  // namespace game
