/*
 * Rows of the developer menu that change or show the state of towns and their ruler. Most wait for
 * the decide key and then act once; the rank row instead reacts to left and right, and a separate
 * function supplies its label. They work on the live entities of the world, mostly on the current
 * town, and answer with a toast, a message or another screen.
 */
#include "game/debug/town_rows.h"

#include <algorithm>

#include "base/deref.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/debug_form.h"
#include "game/debug/rows.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/peace_rate.h"
#include "game/screens/sub_form.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"
#include "game/view/toast.h"
#include "script/script_manager.h"

namespace game {

std::string TownRank(DebugForm& menu) {
    Entity* town = menu.Sys<TownSystem>().currentTown();
    return IsAlive(town) ? fmt::format("← {} →", Param::GetValue(town, Param::Rank)) : "ﾀｳﾝﾎｰﾙなし";
}

// Has no early return for other keys: without left or right the rank stays, but the territory and
// the best rank are still refreshed. Right wins if both are held, and left stops at rank 1.
void ChangeTownRank(DebugForm& menu, const Keys& keys) {
    auto& towns = menu.Sys<TownSystem>();
    Entity* town = towns.currentTown();
    if (!IsAlive(town)) return;
    if (keys.right)
        Param::AddValue(town, Param::Rank, 1);
    else if (keys.left && Param::GetValue(town, Param::Rank) > 1)
        Param::SubValue(town, Param::Rank, 1);
    towns.OnTerritoryChanged();
    // The saved best only grows. Going from 5 down to 4 leaves it at 5.
    int32_t& best = AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK);
    best = std::max(best, Param::GetValue(town, Param::Rank));
}

// … and the items for the upgrade of the town hall
void FillRankPoints(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    for (Entity* town : menu.Sys<TownSystem>().towns()) {
        if (const Entity* hall = town->town().townhall; IsAlive(hall)) {
            const FacilityComponent& facility = hall->facility();
            for (auto [item, num] : facility.GetData().EnumerateLevelupItems(facility.limitLevel()))
                AppData::AddItem(town, Data::itemData.Get(item), num);
        }
        Parameter& rank = town->parameter()[Param::Rank];
        rank.ChargeExpBuf(rank.maxExp());
        menu.world().Send(EventType::GetExp, town, Param::Rank);
    }
    Toast::Add("街ﾗﾝｸ経験値が満タンになりました。");
}

void BringPeace(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    int& peace = Deref(menu.world().ostrelEntity()).ostrel().peaceRate;
    // The exchange stores the full rate and hands back the old one, so the screen gets just the
    // difference: with a full rate of 100, an old rate of 30 gives 70.
    int raise = kPeaceEverywhere - std::exchange(peace, kPeaceEverywhere);
    menu.Push(CreatePeaceRate(raise));
}

void DescribeTown(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    const Entity* town = menu.Sys<TownSystem>().currentTown();
    if (!IsAlive(town)) return Toast::Add("ﾀｳﾝﾎｰﾙなし");
    const LuaScript::Value args[] = {town->town().name,
                                     int64_t(menu.Sys<TownSystem>().residents().size())};
    auto text = ScriptManager::Instance().CreateScript("town.lua").Load().Call("describe", args);
    // The script must return a string, because std::get throws for another type. Without a result
    // no message appears.
    if (text) menu.Message(std::get<std::string>(*text));
}

void PromoteRuler(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    if (Entity* king = OstrelSystem::GetKing(menu.world()))
        menu.Push(CreateKingRankUp(king));
    else
        Toast::Add("国王がいません");
}

}  // namespace game
