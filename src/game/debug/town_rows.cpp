#include "game/debug/town_rows.h"

#include <algorithm>

#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"
#include "game/view/toast.h"

namespace game {

std::string TownRank(DebugForm& menu) {
    Entity* town = menu.Sys<TownSystem>().currentTown();
    return IsAlive(town) ? fmt::format("← {} →", Param::GetValue(town, Param::Rank)) : "ﾀｳﾝﾎｰﾙなし";
}

void ChangeTownRank(DebugForm& menu, const Keys& keys) {
    auto& towns = menu.Sys<TownSystem>();
    Entity* town = towns.currentTown();
    if (!IsAlive(town)) return;
    if (keys.right)
        Param::AddValue(town, Param::Rank, 1);
    else if (keys.left)
        Param::SubValue(town, Param::Rank, 1);
    towns.OnTerritoryChanged();
    int32_t& best = AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK);
    best = std::max(best, Param::GetValue(town, Param::Rank));
}

void FillRankPoints(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (Entity* town : menu.Sys<TownSystem>().towns()) {
        Parameter& rank = town->parameter()[Param::Rank];
        rank.ChargeExpBuf(rank.maxExp());
        menu.world().Send(EventType::GetExp, town, Param::Rank);
    }
    Toast::Add("街ﾗﾝｸ経験値が満タンになりました。");
}

void PromoteRuler(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    if (Entity* king = OstrelSystem::GetKing(menu.world()))
        menu.Push(CreateKingRankUp(king));
    else
        Toast::Add("国王がいません");
}

}  // namespace game
