/*
 * Menu commands that change areas through AreaSystem in a fixed order: the group becomes playable,
 * then the area is opened, then it is completed. ExploreAllAreas also reports a victory over each
 * boss it finds a conquest for. The chosen group is kept in the menu, where AreaGroup shows it and
 * RaiseAreaGroup changes it.
 */
#include "game/debug/area_rows.h"

#include <algorithm>

#include "game/combat/boss_conquest_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/number_text.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/debug/debug_form.h"
#include "game/ecs/event_type.h"
#include "game/map/area_system.h"
#include "game/view/toast.h"

namespace game {
namespace {

// Includes areas that are still under the sea.
void OpenEverything(AreaSystem& areas) {
    for (const AreaData& area : Data::areaData) {
        areas.ToPlayable(area.group);
        areas.OpenArea(area.id);
    }
}

}  // namespace

void OpenAllAreas(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    OpenEverything(menu.Sys<AreaSystem>());
    menu.Message("全エリアを開放しました。");
}

void ExploreArea(DebugForm& menu, int area) {
    auto& areas = menu.Sys<AreaSystem>();
    areas.ToPlayable(Data::areaData.Get(area).group);
    areas.OpenArea(area);
    areas.CompleteArea(area, true);
    menu.Pop();
}

void ExploreAllAreas(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    auto& areas = menu.Sys<AreaSystem>();
    OpenEverything(areas);
    menu.Sys<LazyEntityCreationSystem>().Update(0);  // creates the bosses now and not afterwards
    for (const AreaData& area : Data::areaData) {
        // Areas in another state, such as explored ones, are left alone.
        if (areas.GetAreaState(area) != AreaData::STATE_OPENED) continue;
        // The victory is sent while the area is still open, before it is completed.
        if (BossConquest* conquest = menu.Sys<BossConquestSystem>().SearchConquest(area))
            menu.world().Send(EventType::BossConquestVictory, conquest);
        areas.CompleteArea(area.id, false);
    }
    Toast::Add("全エリア探索済みにしました。");
    menu.Pop();
}

std::string AreaGroup(DebugForm& menu) {
    return fmt::format("← {} →", AppData::LT("ｸﾞﾙｰﾌﾟ <0>", menu.choice.areaGroup));
}

void RaiseAreaGroup(DebugForm& menu, const Keys& keys) {
    // Groups count from 0, so a highest group of 4 gives 5 choices. Starting at 1 leaves one
    // choice even if the table is empty.
    int groups = 1;
    for (const AreaData& area : Data::areaData) groups = std::max(groups, area.group + 1);
    menu.choice.areaGroup = Cycle(menu.choice.areaGroup, groups, keys);
    if (keys.decide) menu.Sys<AreaSystem>().ToPlayable(menu.choice.areaGroup);
}

}  // namespace game
