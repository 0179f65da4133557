/*
 * Spends tickets, diamonds, copper coins and surplus equipment. Trade tries its steps in a fixed
 * order and stops at the first that succeeds. The buying functions after it, for materials,
 * tickets and rights to hire, can also be called on their own. Some purchases go through the
 * screens and are then judged by a change in stock, while others call AppData::Trade directly,
 * where an empty answer means success. Several steps first switch to the town with the most
 * copper, and that switch stays in force afterwards.
 */
#include <algorithm>

#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/exchange_data.h"
#include "game/data/gacha_data.h"
#include "game/data/gacha_prize.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_shop_data.h"
#include "game/data/script.h"
#include "game/data/valuable_data.h"
#include "game/economy/costs.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/progress/gacha_system.h"
#include "game/progress/terms.h"
#include "game/screens/people/resident_choice.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/shops/town_shop.h"
#include "game/screens/sub_form.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Uses tickets, diamonds and coins.
namespace game {
namespace {

// The mask that allows one more member against bosses. The ruler saves for it when bosses get
// strong.
const ValuableData* SternMask(Ruler& ruler) {
    constexpr int kHard = 16;  // areas
    const ValuableData* mask = Data::valuableData.First([](const ValuableData& valuable) {
        return valuable.bonusType == ValuableData::VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX;
    });
    // The result is null unless the mask exists, is not owned, is on sale and enough areas are
    // explored. A result that is not null holds back other spending of diamonds: Draw, BuyRarity
    // and BuyRight all ask for it.
    bool wanted = mask && mask->stock() < 1 && AppData::CheckTerm(mask->saleTerm, true) &&
                  ruler.world.system<AreaSystem>().CountExploredArea() >= kHard;
    return wanted ? mask : nullptr;
}

// Draws with tickets at once. Diamonds are only used for new residents, if there is a bed and no
// applicant.
bool Draw(Ruler& ruler) {
    if (!AppData::CheckStartFlag(AppData::GachaStart)) return false;
    const Entity* town = ruler.town();
    // True if there is a right to hire somebody with an ordinary resident's job. The king does not
    // count.
    bool anybody = Data::jobData.First([](const JobData& job) {
        return !job.isKing() && job.type == JobData::TYPE_RESIDENT && job.isFound() &&
               job.stock() > 0;
    });
    for (GachaType type : {GachaType::Job, GachaType::Equip, GachaType::MapChip, GachaType::Item}) {
        if (!GachaSystem::CanLot(type)) continue;
        bool ticket = AppData::CheckGachaTicket(int(type), 1);
        int price = GachaSystem::GetCoinCost(type, GachaSystem::One);
        // The reserve must remain after the payment. With 120 diamonds, a price of 50 and a
        // reserve of 60 the draw is allowed, as 70 are left, but not with a reserve of 80.
        bool needed = type == GachaType::Job && !anybody && !SternMask(ruler) &&
                      TownSystem::IsResidentsEmpty(ruler.world, town) &&
                      AppData::GetCoin() - price >= ruler.temper.diamonds;
        // A ticket is enough for any lottery. Without one, only the lottery for jobs can go on.
        if (!ticket && !needed) continue;
        ruler.Open(CreateGachaCountSelect(type));
        ruler.Pick(0);
        ruler.Pick(0);
        ruler.CloseAll();
        ruler.Log(fmt::format("draws from lottery {} for {}", int(type),
                              ticket ? "a ticket" : fmt::format("{} diamonds", price)));
        return true;
    }
    return false;
}

// Rare things improve the whole realm for ever.
bool BuyRarity(Ruler& ruler) {
    constexpr int kSome = 30, kOften = 3, kMany = 500;
    // With more than 500 diamonds the shop is visited more often.
    if (!ruler.House(MapChipData::CATEGORY_VALUABLESHOP) ||
        !ruler.Seldom(10, AppData::GetCoin() > kMany ? kOften : kSome))
        return false;
    for (ValuableData& valuable : Data::valuableData) {
        // While the ruler saves for the mask, every other thing is passed over. The mask itself
        // must still meet the conditions below.
        if (const ValuableData* mask = SternMask(ruler); mask && mask != &valuable) continue;
        if (!valuable.EnableSale() || !AppData::CheckTerm(valuable.saleTerm, true) ||
            !AppData::CheckTerm(valuable.buyTerm, true) ||
            AppData::GetCoin() - valuable.GetCoinPrice() < ruler.temper.diamonds)
            continue;
        int before = valuable.stock();
        ruler.Open(CreateValuableConfirm(valuable.id));
        // The second button is pressed only if the first has not changed the stock, so nothing is
        // bought twice.
        for (int button : {0, 1})
            if (valuable.stock() == before) ruler.Press(button);
        // Further questions are confirmed, at most three, and only while a dialog is on top. The
        // limit keeps a dialog that does not close from holding the ruler here.
        for (int i = 0; i < 3 && ruler.top() && ruler.top()->type_ == TYPE_DIALOG; i++)
            ruler.Press(1);
        ruler.CloseAll();
        ruler.Log(fmt::format("{} {}", valuable.stock() > before ? "buys" : "cannot buy",
                              Language::LT(valuable.name)));
        // After a failure the loop tries the next thing.
        if (valuable.stock() > before) return true;
    }
    return false;
}

// Equipment belongs to the whole realm, so the town with most copper pays for it.
void GoWhereTheMoneyIs(Ruler& ruler) {
    auto& towns = ruler.world.system<TownSystem>();
    // At least one town must exist, because the result is used without a check. If two towns have
    // the same amount, the first is taken.
    towns.SetCurrentTown(*std::ranges::max_element(towns.towns(), {}, [](const Entity* town) {
        return AppData::GetHeld(town, *ItemData::CopperCoinItem());
    }));
}

// Buys better equipment for the best people, if a shop makes it.
bool BuyGear(Ruler& ruler) {
    constexpr int kSome = 10, kBest = 5;
    if (!ruler.Seldom(14, kSome) || !IsThereTownShop(TOWN_SHOP_TAB_EQUIP)) return false;
    GoWhereTheMoneyIs(ruler);
    Entities people = ruler.people();
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    // The coins are read after the switch, since they must be those of the town that pays.
    int coins = AppData::GetHeld(ruler.town(), *ItemData::CopperCoinItem());
    if (ruler.talks) {
        int crafted = 0, stock = 0;
        for (const EquipData& piece : Data::equipData)
            crafted += piece.IsCrafted() && piece.IsCraftable(),
                stock += std::max(piece.stock(), 0);
        ruler.Log(fmt::format("looks for gear: {} kinds in the shops, {} pieces at home, {} copper",
                              crafted, stock, coins));
    }
    // The outer loop is over the people, so the best person is looked at in all slots before the
    // second one gets anything.
    for (size_t i = 0; i < std::min<size_t>(people.size(), kBest); i++)
        for (int slot : EQUIP_SLOTS) {
            Entity& who = *people[i];
            auto value = [&](const EquipData* piece) {
                // An empty slot counts as 0, so any piece with a positive value is better than
                // nothing. The same holds for the search before a first candidate is found.
                return piece ? piece->GetEvaluation(&who) : 0;
            };
            EquipData* best = nullptr;
            // A candidate must be made in a shop, fit slot and person, be payable, and beat both
            // the piece worn now and the best one so far.
            for (EquipData& piece : Data::equipData)
                if (piece.IsCrafted() && piece.IsCraftable() && FitsSlot(piece, slot) &&
                    FitOf(who, piece) <= Fit::Badly && piece.GetPrice(SellTarget::User) <= coins &&
                    value(&piece) > value(who.equip().GetEquipData(slot)) &&
                    value(&piece) > value(best))
                    best = &piece;
            // If the best piece is already in stock, nothing is bought for this slot, not even the
            // second best.
            if (!best || best->stock() > 0) continue;
            // Works like the shop (TownShop).
            if (!AppData::Trade(ruler.town(),
                                {ItemData::CopperCoinItem(), best->GetPrice(SellTarget::User)},
                                {best, 1})
                     .empty())
                continue;
            // This comes after the trade, because the new piece must be in stock before the person
            // can choose it.
            ChooseEquipment(who);
            ruler.Log(fmt::format("buys {} for {}", Language::LT(best->name), who.human().name));
            return true;
        }
    return false;
}

// Exchanges several simple pieces for a better one.
bool ExchangeGear(Ruler& ruler) {
    constexpr int kSome = 20;
    if (!ruler.House(MapChipData::CATEGORY_EQUIP_EXCHANGE) || !ruler.Seldom(18, kSome))
        return false;
    // The trade stands last in the condition because it really exchanges the pieces; everything
    // before it only asks. No town is named, since equipment is given for equipment and both
    // belong to the realm.
    for (ExchangeData& recipe : Data::exchangeData) {
        EquipData &given = Data::equipData.Get(recipe.srcEquipId),
                  &received = Data::equipData.Get(recipe.dstEquipId);
        // Works like the exchange (EquipExchange).
        if (!recipe.isFound() || !given.isFound() || given.stock() < recipe.requiredNum() ||
            !AppData::Trade(nullptr, {&given, recipe.requiredNum()}, {&received, 1}).empty())
            continue;
        // The exchange is counted only after it has gone through.
        recipe.AddExchangedCount(1);
        ruler.Log("gets by exchange " + Language::LT(received.name));
        return true;
    }
    return false;
}

// The experience that one piece gives in the smithy (EquipGrow).
int ExpOf(const EquipData& piece, const EquipData& base) {
    // The division drops fractions. With a bonus of 10, a value of 50 and a rate of 100, a piece
    // gives 10 + 50 * 100 * 60 / 10000 = 40.
    int each = piece.mixBonusExp + piece.GetEvaluation(nullptr) * base.expRate * 60 / 10000;
    // The same attribute adds half as much again, so 40 become 60.
    return piece.attribute == base.attribute ? each * 150 / 100 : each;
}

// Improves the equipment of the best people with simple pieces.
bool Forge(Ruler& ruler) {
    constexpr int kSome = 20, kBest = 4, kPlain = 2;
    if (!ruler.House(MapChipData::CATEGORY_BLACKSMITH) || !ruler.Seldom(17, kSome)) return false;
    Entities people = ruler.people();
    std::ranges::stable_sort(people, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    // The list is cut after the sort, so only the four best people are served.
    people.resize(std::min<size_t>(people.size(), kBest));
    for (const Entity* e : people)
        for (EquipData* base : e->equip().EnumerateEquip()) {
            if (base->Check(EquipData::FLAG_EMPTY) || base->IsMaxLevel()) continue;
            // A locked piece takes no experience until it is opened with pieces of a certain kind.
            // If these are too few, the next piece is looked at. The lock stays open even if
            // nothing to forge is found below, so the cost is not lost.
            if (base->IsGrowLock()) {
                EquipData* key = base->equipDataForUnlock();
                if (!key || key->stock() < base->GetOpenEquipCost()) continue;
                key->SubStock(base->GetOpenEquipCost());
                base->OpenLock();
            }
            for (EquipData& piece : Data::equipData) {
                int number = piece.stock();
                // The rank may not be above 2 nor above that of the base: a base of rank 1 takes
                // only rank 1 or lower, and a base of rank 5 takes up to 2. Tools and the base
                // itself are never used up.
                if (number < 1 || piece.Check(EquipData::FLAG_EMPTY) || &piece == base ||
                    piece.type == EquipData::TYPE_TOOL || piece.rank > std::min(base->rank, kPlain))
                    continue;
                // The whole stock of one kind is used at once. Three pieces worth 40 each give
                // 120.
                piece.SubStock(number);
                base->AddExpAndLevelup(number * ExpOf(piece, *base));
                ruler.Log(fmt::format("forges {} {} into {}, Lv {}", number,
                                      Language::LT(piece.name), Language::LT(base->name),
                                      base->level()));
                return true;
            }
        }
    return false;
}

// Sells equipment that is not needed. One coin costs several pieces.
bool SellSurplus(Ruler& ruler) {
    constexpr int kSome = 30, kKeep = 3;
    if (!ruler.House(MapChipData::CATEGORY_BUYER_SHOP) || !ruler.Seldom(15, kSome)) return false;
    int coins = 0;
    ItemData& copper = *ItemData::CopperCoinItem();
    for (EquipData& piece : Data::equipData) {
        // At a rate of 5 the stock must be at least 8, so that 3 pieces are left after the sale. A
        // stock of 13 gives two coins and ends at 3.
        int rate = piece.copperCoinExchangeRateNum;
        // A rate below 1 must be left out, because the loop below would then give coins without
        // lowering the stock and might not end.
        if (!piece.isFound() || !piece.canExchange() || rate < 1) continue;
        // Works like the shop (BuyerShop).
        while (piece.stock() >= rate + kKeep &&
               AppData::Trade(ruler.town(), {&piece, rate}, {&copper, 1}).empty())
            coins++;
    }
    if (coins > 0) ruler.Log(fmt::format("sells old gear for {} coins", coins));
    return coins > 0;
}

}  // namespace

// Buys items for buildings, and tickets, with coins of the town.
bool BuyFromMerchant(Ruler& ruler, const std::set<int>& items) {
    if (!ruler.House(MapChipData::CATEGORY_MATRIAL_SHOP)) return false;
    int row = 0;
    for (MaterialShopData& offer : Data::materialShopData) {
        // Offers that are sold out or not yet on sale have no row in the list, so they are skipped
        // without being counted.
        if (offer.IsBuyLimit() || !AppData::CheckTerm(offer.saleTerm, true)) continue;
        const ItemData& item = Data::itemData.Get(offer.saleItemId);
        // The first offer that is wanted, has room in the store and can be paid is taken. Other
        // offers still count as rows.
        if (items.contains(item.id) && AppData::GetRoom(ruler.town(), item) > 0 &&
            AppData::GetHeld(ruler.town(), *ItemData::CopperCoinItem()) >=
                offer.GetPrice(ItemData::Copper)) {
            int before = AppData::GetHeld(ruler.town(), item);
            ruler.Open(CreateMaterialShopList());
            ruler.Pick(row);
            ruler.Pick(row);
            ruler.CloseAll();
            // The screens give no answer, so the amount before and after decides. Only one offer
            // is tried in a call, even if it fails.
            bool bought = AppData::GetHeld(ruler.town(), item) > before;
            ruler.Log((bought ? "buys " : "cannot buy ") + Language::LT(item.name));
            return bought;
        }
        row++;
    }
    return false;
}
// Buys tickets with spare coins.
bool BuyTicket(Ruler& ruler) {
    constexpr int kSome = 15, kOften = 3, kKeep = 250, kMany = 600, kAtOnce = 4;
    // The switch comes first, so that the amount tested below belongs to the town that will pay.
    GoWhereTheMoneyIs(ruler);
    int coins = AppData::GetHeld(ruler.town(), *ItemData::CopperCoinItem());
    if (coins <= kKeep || !ruler.Seldom(16, coins > kMany ? kOften : kSome)) return false;
    int bought = 0;
    // The number grows with the money at the start: 300 coins allow one ticket, 1300 allow three,
    // and from 1800 on it is four. The amount is not read again in the loop, but BuyFromMerchant
    // checks the price each time.
    while (bought < std::min(1 + coins / kMany, kAtOnce) &&
           BuyFromMerchant(ruler, {DataCache::jobTicket()->id, DataCache::chipTicket()->id}))
        bought++;
    return bought > 0;
}
// Items from the town's own shops cost less.
bool BuyGoods(Ruler& ruler, const std::set<int>& items) {
    constexpr int kAtOnce = 6;
    int coins = AppData::GetHeld(ruler.town(), *ItemData::CopperCoinItem());
    for (int id : items) {
        ItemData& item = Data::itemData.Get(id);
        // If the store is full, the town may use things up first. When that works, it counts as
        // the action of this call, and the purchase has to wait.
        if (AppData::GetRoom(ruler.town(), item) < 1 && Feed(ruler, ruler.town())) return true;
        int price = item.GetPrice(SellTarget::User);
        // The smallest of three limits decides. With 50 coins, a price of 12 and room for 3 it is
        // min(6, 4, 3) = 3. A price of 0 is treated as 1, so there is no division by zero.
        int number =
            std::min({kAtOnce, coins / std::max(price, 1), AppData::GetRoom(ruler.town(), item)});
        // Works like the shop (TownShop).
        if (!IsThereTownShop(TOWN_SHOP_TAB_ITEM) || !item.IsCrafted() || number < 1 ||
            !AppData::Trade(ruler.town(), {ItemData::CopperCoinItem(), price * number},
                            {&item, number})
                 .empty())
            continue;
        ruler.Log(fmt::format("buys {} {} at home", number, Language::LT(item.name)));
        return true;
    }
    // The merchant is asked only if none of the items could be bought at home.
    return BuyFromMerchant(ruler, items);
}
bool BuyMaterial(Ruler& ruler) { return BuyGoods(ruler, ruler.missing); }

// Buys a right to hire somebody with a simple job, for diamonds. Sold-out jobs can be restocked for
// copper.
bool BuyRightTo(Ruler& ruler, const std::function<bool(const JobData&)>& isMeant) {
    if (!ruler.House(MapChipData::CATEGORY_JOB)) return false;
    std::vector<const JobData*> offers;  // in the order of the list
    // The filter must agree with the shop's list, because the position found here is used as the
    // row to pick.
    for (const JobData& job : Data::jobData)
        if (job.saleCount > 0 && job.jobRank() == GachaPrize::RANK_D &&
            AppData::CheckTerm(job.saleCond, false))
            offers.push_back(&job);
    // False sorts before true, so jobs that are sold out move to the end. The stable sort keeps
    // the order within both groups.
    std::ranges::stable_sort(offers, {}, &JobData::IsBuyLimit);
    auto offer = std::ranges::find_if(offers, [&](const JobData* job) { return isMeant(*job); });
    if (offer == offers.end()) return false;
    // Restocking costs copper, so the richest town should pay. The switch happens only once an
    // offer has been found.
    GoWhereTheMoneyIs(ruler);
    const JobData& job = **offer;
    int before = job.stock(), left = job.RestBuyCount(), diamonds = AppData::GetCoin();
    ruler.Open(CreateJobShopList());
    // The same row is picked twice.
    for (int i = 0; i < 2; i++) ruler.Pick(int(offer - offers.begin()));
    constexpr int kYes = 1;
    if (ruler.top() && ruler.top()->type_ == TYPE_DIALOG) ruler.Press(kYes);
    ruler.CloseAll();
    // Either a new right or a restocked job counts as success. The second leaves the stock
    // unchanged and shows only in the larger number that can still be bought.
    if (job.stock() <= before && job.RestBuyCount() <= left) return false;
    // The price is taken from the difference, so restocking for copper is logged with 0 diamonds.
    ruler.Log(fmt::format("buys a right to hire a {} for {} diamonds", Language::LT(job.name),
                          diamonds - AppData::GetCoin()));
    return true;
}
bool BuyRight(Ruler& ruler) {
    constexpr int kSome = 10;
    // Nothing is bought while the ruler saves for the mask. A job ticket from the merchant costs
    // coins and is tried first. Diamonds are used only if that fails, and then any job will do.
    return !SternMask(ruler) && ruler.Seldom(13, kSome) &&
           (BuyFromMerchant(ruler, {DataCache::jobTicket()->id}) ||
            BuyRightTo(ruler, [](const JobData&) { return true; }));
}

bool Trade(Ruler& ruler) {
    // The order matters beyond priority. BuyTicket switches to the town with the most copper even
    // if it buys nothing, so the steps after it work with that town, and SellSurplus puts its
    // coins there. The test for a town comes first because that switch needs one.
    return ruler.town() && (Draw(ruler) || BuyRarity(ruler) || BuyTicket(ruler) || BuyGear(ruler) ||
                            ExchangeGear(ruler) || Forge(ruler) || SellSurplus(ruler));
}

}  // namespace game
