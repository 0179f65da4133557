/*
 * Keeps goods together with the debt that stores them. Take() adds to both; afterwards AskWhere()
 * hands the goods to a selection screen, PassTo() moves them to another holder, or the debt runs
 * Store().
 */
#include "game/screens/widgets/unplaced_goods.h"

#include <deque>
#include <utility>

#include "game/ai/treasure.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/treasure_info.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_save.h"
#include "game/progress/my_billing.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"

namespace game {

bool UnplacedGoods::Take(ItemData& item, int num) {
    // On false nothing has changed, and the caller must give the item itself.
    if (!AppData::IsTownToChoose(Worlds::Instance().Main, item)) return false;
    if (item.isUnfound()) item.Find(true);
    goods_.push_back({&item, num});
    owed_.Owe([this] { Store(); });
    return true;
}

void UnplacedGoods::Open(const std::vector<TreasureResult>& chest) {
    std::deque<TreasureResult> rest;
    for (const TreasureResult& prize : chest)
        if (prize.Info.DataType != DataTypes::Item ||
            !Take(Data::itemData.Get(prize.Info.DataId), prize.Num))
            rest.push_back(prize);
    while (!rest.empty()) TreasureBoxResult(rest, nullptr, false);
}

void UnplacedGoods::AskWhere() {
    if (!goods_.empty()) show_.Push(CreateItemAddToTownSelect(std::exchange(goods_, {})));
    owed_.Drop();  // now they are a debt of that screen
}

void UnplacedGoods::PassTo(UnplacedGoods& next) {
    owed_.Drop();
    if (goods_.empty()) return;
    // These goods go before those already there: A, B passed to C gives A, B, C. `next` must
    // outlive the new debt, which refers to it.
    next.goods_.insert(next.goods_.begin(), goods_.begin(), goods_.end());
    goods_.clear();
    next.owed_.Owe([&next] { next.Store(); });
}

void UnplacedGoods::Store() {
    // The town that is current now counts, not the one at the time of Take().
    Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    for (const Goods& goods : std::exchange(goods_, {}))
        MyBilling::GetInstance().Store(town, Data::itemData.Get(goods.what->id), goods.num);
    AppData::ReserveAutoSave();
}

}  // namespace game
