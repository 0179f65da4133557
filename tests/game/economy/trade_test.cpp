// All shops: coins, stock and space before a trade; coins, stock and the message after it.
#include "game/economy/trade.h"

#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"

using namespace game;

TEST_CASE("a trade is paid and stored, or nothing changes and the player is told why") {
    FirstTown realm;
    Entity &copperBox = realm.Build("銅貨箱"), &yard = realm.Build("アイテム倉庫");
    Entity& town = realm.town();
    ItemData &copper = *ItemData::CopperCoinItem(), &gold = *ItemData::GoldCoinItem();
    // Works for both tables and returns the record itself, not a copy, so the cases change the
    // real stock. A name that is missing ends the test with an exception.
    auto called = [](auto& table, std::string_view name) -> auto& {
        for (auto& record : table)
            if (record.name == name) return record;
        throw std::out_of_range("there is nothing with this name");
    };
    ItemData &loaf = called(Data::itemData, "丸パン"),
             &tonic = called(Data::itemData, "もりもり栄養剤");
    EquipData &lid = called(Data::equipData, "鍋のふた"),
              &buckler = called(Data::equipData, "小さい盾");
    const int capacity = yard.parameter()[Param::Item].maxValue();

    // A row reads: has and asked for the price, stock and bought for the goods, then both amounts
    // after the trade. An empty says expects success; other texts must occur in the message.
    struct Case {
        const char* what;
        BaseData& price;
        int has, asked;
        BaseData& goods;
        int stock, bought;
        int hasAfter, stockAfter;
        const char* says;
    };
    // A pack needs room for one piece, not for all: with 3 places free, 5 loaves cost the full 9
    // coins and 3 are stored. If there is no room at all, nothing is paid.
    const Case cases[] = {
        {"a loaf", copper, 10, 4, loaf, 0, 1, 6, 1, ""},
        {"with the last coin", copper, 4, 4, loaf, 2, 3, 0, 5, ""},
        {"one coin short", copper, 3, 4, loaf, 0, 1, 3, 0, "<pic=coin_copper>"},
        {"a pack that fits in part", copper, 9, 9, loaf, capacity - 3, 5, 0, capacity, ""},
        {"no room at all", copper, 9, 4, loaf, capacity, 1, 9, capacity, "倉庫の空き"},
        {"no gold box", copper, 700, 625, gold, 0, 1, 700, 0, "金貨箱"},
        {"gear for gear", lid, 6, 4, buckler, 1, 1, 2, 2, ""},
        {"too few lids", lid, 3, 4, buckler, 1, 1, 3, 1, lid.name.c_str()},
        {"as many as one can hold", copper, 50, 5, buckler, 999, 1, 50, 999, "これ以上"},
        {"sold to the buyer", loaf, 6, 6, copper, 20, 1, 0, 21, ""},
        {"of the realm, not of a town", copper, 20, 20, tonic, 0, 1, 0, 1, ""},
        {"free of charge", copper, 0, 0, lid, 0, 1, 0, 1, ""},
    };
    auto set = [&](BaseData& what, int num) {
        // Coins go straight into their box, past the yard, so they take no room from the goods.
        // Gold is left alone, since this realm has no box for it.
        if (&what == &copper) return copperBox.parameter()[Param::CopperCoin].Store(num);
        if (&what == &gold) return;
        int held = AppData::GetHeld(&town, what);
        if (auto* item = dynamic_cast<ItemData*>(&what)) {
            AppData::SubItem(&town, *item, held);
            AppData::AddItem(&town, *item, num);
        } else {
            // Gear has no place in the yard; its stock is emptied and filled through IStock.
            dynamic_cast<IStock&>(what).SubStock(held);
            dynamic_cast<IStock&>(what).AddStock(num);
        }
    };
    // The realm is the same for all cases. Before each one the loaves are cleared out, so that
    // capacity - 3 loaves really leave three places.
    for (const Case& c : cases) {
        CAPTURE(c.what);
        set(loaf, 0);
        set(c.price, c.has);
        set(c.goods, c.stock);
        std::string says = AppData::Trade(&town, {&c.price, c.asked}, {&c.goods, c.bought});
        // An empty text is found in any message, so the first half is what tells success from
        // refusal.
        CHECK((says.empty() == !*c.says && says.find(c.says) != says.npos));
        CHECK(AppData::GetHeld(&town, c.price) == c.hasAfter);
        CHECK(AppData::GetHeld(&town, c.goods) == c.stockAfter);
    }
    // Without a town there is nobody to trade, which must give a message and not a crash.
    CHECK(AppData::Trade(nullptr, {&copper, 1}, {&loaf, 1}) != "");
}

TEST_CASE("the value of a gold coin") {
    Realm realm;
    CHECK(GetPriceToExchangeForGoldCoin(*ItemData::SilverCoinItem()) == 25);
    // 25 silver coins or 625 copper coins, which is 25 * 25. Gold itself has no such price and
    // gives -1.
    CHECK(GetPriceToExchangeForGoldCoin(*ItemData::CopperCoinItem()) == 625);
    CHECK(GetPriceToExchangeForGoldCoin(*ItemData::GoldCoinItem()) == -1);
}
