/*
 * Does at most one thing with goods per call: it mends a fighter, uses an item, or buys a meal, in
 * this order. Each step returns true only if the game accepted the action, and otherwise the next
 * one is tried. Who gets soup, and whose abilities decide about a meal, both follow from the
 * ranking in BestOf.
 */
#include <algorithm>

#include "game/combat/exp_system.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/item_use.h"
#include "game/economy/trade.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/world.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/shops/town_shop.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Uses the items in the box, and buys meals that give experience.
namespace game {
namespace {

// Returns fewer people if the town has fewer. Equally strong people keep the order of the town's
// list.
Entities BestOf(Ruler& ruler, size_t number) {
    Entities people = TownSystem::GetResidents(ruler.world, ruler.town());
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    people.resize(std::min(people.size(), number));
    return people;
}

bool IsLow(int type) {
    constexpr int kLow = 15;  // percent
    // With a maximum of 200, 29 is low and 30 is not. A type with a maximum of 0 is never low.
    return AppData::GetPoint(type) * 100 < AppData::GetMaxPoint(type) * kLow;
}

// Items with an effect on everybody. Items that give experience are used at once. The more of an
// item the ruler has, the earlier it is used.
bool IsOfUse(Ruler& ruler, const ItemData& item) {
    constexpr int kTired = 40;  // percent
    int held = AppData::GetItemStock(nullptr, item);
    auto manyLack = [&](int paramId) {
        Entities people = ruler.people();
        auto tired = std::ranges::count_if(
            people, [&](Entity* e) { return Param::GetRate(e, paramId) < kTired; });
        // With 20 people and one item, 11 must be tired, because 10 * 2 is not more than 20. With
        // four items, 5 are enough, as 5 * 5 = 25.
        return int(tired) * (1 + held) > int(people.size());
    };
    switch (item.bonusCategory) {
        case ItemData::BONUS_CATEGORY_EXP_PRESENT:
            return true;
        case ItemData::BONUS_CATEGORY_RECOVERY:
            return (item.bonusType == ItemData::BONUS_TYPE_RCV_HP_ALL && manyLack(Param::HP)) ||
                   (item.bonusType == ItemData::BONUS_TYPE_RCV_STAMINA_ALL &&
                    manyLack(Param::Energy));
        case ItemData::BONUS_CATEGORY_COMMAND:
            // Only worth it with less than a fifth of the stamina left.
            return item.bonusType == ItemData::BONUS_TYPE_CMD_RCV_ENERGY &&
                   AppData::GetStamina() * 5 < AppData::GetMaxStamina();
        case ItemData::BONUS_CATEGORY_FILL_POINT:
            // The item that fills everything waits until both grass and wood are low. The other
            // types count from 1 in the order of the Param ids, so 1 stands for Grass and 2 for
            // the id after it.
            return item.bonusType == ItemData::BONUS_TYPE_FILL_POINT_ALL
                       ? IsLow(Param::Grass) && IsLow(Param::Wood)
                       : IsLow(Param::Grass + item.bonusType - 1);
        default:
            return false;
    }
}

bool UseThings(Ruler& ruler) {
    for (ItemData& item : Data::itemData) {
        int held = AppData::GetItemStock(nullptr, item);
        if (item.category != ItemData::CATEGORY_GLOBAL_ITEM || held < 1 ||
            item.Check(ItemData::FLAG_UNUSEABLE) || !IsOfUse(ruler, item))
            continue;
        // Works like the item box (UseItem).
        bool many = item.bonusCategory == ItemData::BONUS_CATEGORY_EXP_PRESENT;
        // Presents of experience are used up in one go. Of other items one is used, so that the
        // need is judged afresh before the next. If the game refuses, the search goes on with the
        // next item.
        if (!AppData::ExecuteItem(ruler.world, item.id, many ? held : 1).Succeeded) continue;
        ruler.Log(fmt::format("uses {} {}", many ? held : 1, Language::LT(item.name)));
        return true;
    }
    return false;
}

// Gives soup and tea to the people who will fight next.
bool MendFighters(Ruler& ruler) {
    constexpr int kHurt = 50, kParty = 3;
    // The strongest person is served first, with the first suitable item in the data.
    for (Entity* e : BestOf(ruler, kParty))
        for (ItemData& item : Data::itemData) {
            bool soup = item.bonusType == ItemData::BONUS_TYPE_RCV_HP,
                 tea = item.bonusType == ItemData::BONUS_TYPE_RCV_STAMINA;
            // The last condition really uses the item, so it must stay behind all the others.
            // People without any HP are passed over.
            if (item.bonusCategory != ItemData::BONUS_CATEGORY_RECOVERY || !(soup || tea) ||
                Param::GetRate(e, soup ? Param::HP : Param::Energy) >= kHurt ||
                Param::GetRate(e, Param::HP) == 0 || AppData::GetItemStock(nullptr, item) < 1 ||
                !AppData::ExecuteItem(ruler.world, item.id, 1, e).Succeeded)
                continue;
            ruler.Log(fmt::format("mends {} with {}", e->human().name, Language::LT(item.name)));
            return true;
        }
    return false;
}

// Buys the meal that gives the best person of the town most experience for its price.
bool BuyFood(Ruler& ruler) {
    constexpr int kSome = 10, kKeep = 300, kAtOnce = 5;
    // Only what exceeds kKeep may be spent, so the town never drops below that sum through meals.
    int coins = AppData::GetHeld(ruler.town(), *ItemData::CopperCoinItem()) - kKeep;
    if (coins < 1 || !ruler.Seldom(40, kSome) || !IsThereTownShop(TOWN_SHOP_TAB_ITEM)) return false;
    ItemData* best = nullptr;
    auto worth = [](const ItemData& item) {
        auto abilities = Param::GetMatchsParams(item.bonusType);
        auto forFights = std::ranges::count_if(abilities, [](int id) { return id <= Param::Luck; });
        // A meal that raises two fighting abilities by at least 5 for 40 coins is worth 2 * 5 *
        // 100 / 40 = 25. Abilities after Luck add nothing, and a meal with a worth of 0 is never
        // chosen. The lower limit of 1 prevents a division by zero.
        return int(forFights) * item.bonusMinValue * 100 /
               std::max(item.GetPrice(SellTarget::User), 1);
    };
    Entities fighters = BestOf(ruler, 1);
    // A meal is left out as soon as one of its abilities is at the maximum for the best person,
    // even if the others could still grow.
    for (ItemData& item : Data::itemData)
        if (item.category == ItemData::CATEGORY_ITEM && item.IsCrafted() &&
            item.Check(ItemData::FLAG_COOKED_GOODS) &&
            item.bonusCategory == ItemData::BONUS_CATEGORY_EXP_GET &&
            item.GetPrice(SellTarget::User) <= coins && worth(item) > (best ? worth(*best) : 0) &&
            std::ranges::none_of(Param::GetMatchsParams(item.bonusType),
                                 [&](int id) { return ExpSystem::IsParamMax(*fighters[0], id); }))
            best = &item;
    if (!best) return false;
    // With 700 coins to spend and a price of 200, 3 are bought. At a price of 100 it would be 7,
    // but kAtOnce limits it to 5.
    int price = best->GetPrice(SellTarget::User), number = std::min(coins / price, kAtOnce);
    // Works like the shop (TownShop).
    if (!AppData::Trade(ruler.town(), {ItemData::CopperCoinItem(), price * number}, {best, number})
             .empty())
        return false;
    ruler.Log(fmt::format("buys {} {} for {}", number, Language::LT(best->name), price * number));
    return true;
}

}  // namespace

bool UseGoods(Ruler& ruler) {
    // The town is tested first, because BestOf and BuyFood work with it.
    return ruler.town() && (MendFighters(ruler) || UseThings(ruler) || BuyFood(ruler));
}

}  // namespace game
