// A shop, from the flour until a customer carries a loaf home. Nobody gets a loaf without paying.
#include <algorithm>
#include <functional>
#include <set>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/craft.h"
#include "game/ai/shop.h"
#include "game/common/save_keys.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/towns.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/realm.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/land_place_system.h"
#include "game/town/land_system.h"

#include <doctest/doctest.h>

using namespace game;

namespace {

using Human = HumanComponent;

// A world with one shop, its cook and a neighbour, plus the steps the tests share. cook, neighbour
// and land are plain pointers into the world, so after a load they have to be looked up again
// before use.
struct Bakehouse : Realm {
    explicit Bakehouse(uint64_t seed = 1) : Realm(seed) {
        BuildTown(world, "bakehouse");
        for (Entity& e : world.GetSubSet(ComponentType::Resident)) {
            (e.human().jobId == kCook ? cook : neighbour) = &e;
            e.equip().SetEquipEmpty(EquipComponent::SLOT_WEAPON);  // so they buy nothing else
        }
        land = cook->resident().land;
    }
    Entity& Furniture(int category) {
        return Deref(LandSystem::SearchMapChip(land, MapChipData::TYPE_FURNITURE, category));
    }
    // Moves a piece of furniture as far away as possible in this house.
    void Carry(int category, const Entity& to) {
        Entity& thing = Furniture(category);
        // A copy of the cell, needed because At(thing) changes with the move. It serves both the
        // sorting and the last check.
        const Location before = At(thing);
        auto& hand = world.system<ChipReplaceSystem>();
        hand.SetSrcFacility(&thing);
        auto spots = CellUtil::GetRange(to.land().ToRect(), Direction::DOWN);
        // Sorts by distance from the old place, greatest first. The loop below then takes the
        // first spot that PlaceChip accepts.
        std::ranges::sort(spots, std::greater{},
                          [&](Location spot) { return Distance(spot, before); });
        for (Location spot : spots)
            if (hand.PlaceChip(spot)) break;
        // Lets go of the piece, so that the system does not still hold it when the test runs on.
        hand.SetSrcFacility(nullptr);
        REQUIRE(At(thing) != before);
    }
    void MoveHouse() {  // to the free land behind it
        Rect plot = land->land().ToRect();
        // Moves the house up by its own depth: a plot at y 30 with a height of 10 goes to y 20.
        LandPlaceSystem::MoveLand(*land, plot.x, plot.y - plot.height);
    }
    Entity& Shelf() { return Furniture(MapChipData::CATEGORY_STORE_SHELF); }
    int OnShelf() {
        // An empty shelf has no goods at all, which counts as 0.
        const Entity* goods = Ai::GoodsOn(Shelf());
        return goods ? goods->stock().num : 0;
    }
    // Adds this many loaves, as if they were baked.
    void Fill(int num) {
        // What lies on the shelf is destroyed first, so afterwards it holds exactly num loaves,
        // whatever was there before.
        CellSystem::DestroyChildren(&Shelf());
        const PositionComponent& p = Shelf().position();
        Entity& goods = world.CreateProduct({p.x, p.y, p.z}, DataTypes::Item, kBread, num);
        // Being a child of the shelf is what makes them goods: a loaf at the same position without
        // this parent would count in Astray.
        CellSystem::AddChild(&Shelf(), &goods);
    }
    // Each call creates another guard, at the place where the neighbour is, so keep the reference
    // if the same one is needed again.
    Entity& Guard() {
        return world.CreateHuman({.job = kGuard, .at = At(*neighbour), .town = Town()})
            ->AddResident({.town = Town()});
    }
    Entity* Town() { return cook->resident().town; }
    void SendShopping(Entity& e) {
        e.ai().RemoveAllCommands();
        // The shop is remembered before the state changes, so it is known from the first moment of
        // shopping.
        Remember(e, BKL::SHOP_ENTITY_ID, *land);
        AISystem::ChangeState(e, Human::STATE_SHOPPING, 0);
    }
    // Checks before each update and once more at the end, so a condition that already holds costs
    // no time and one that comes true in the last update still counts. done may be called twice
    // without an update in between, so it must bear being repeated.
    bool Until(int updates, const std::function<bool()>& done) {
        while (updates-- > 0 && !done()) Live(1);
        return done();
    }
    // All coins that were paid: on the floor, on their way to the box, or in it.
    int Coins() {
        // Starts with the town's deposit and adds the coins that still exist as things. A coin
        // without a stock counts as one.
        int sum = AppData::GetCoinDeposit(Town(), *ItemData::CopperCoinItem());
        for (const Entity& e : world.GetSubSet(ComponentType::Product))
            if (e.product().dataId == ItemData::CopperCoinItem()->id)
                sum += e.hasStock() ? e.stock().num : 1;
        return sum;
    }
    // Loaves that are not on the shelf.
    int Astray() {
        int sum = 0;
        for (const Entity& e : world.GetSubSet(ComponentType::Product))
            sum += e.product().dataId == kBread && e.cell().parent != &Shelf();
        return sum;
    }

    enum { kCook = 7, kGuard = 13, kBread = 20 };
    Entity *cook = nullptr, *neighbour = nullptr, *land = nullptr;
};

void SetClock(int hour) { AppData::Saved(AppData::SAVEI_TIME) = hour * 3600; }

}  // namespace

TEST_CASE("a cook bakes with the town's material, and a neighbour buys a loaf and learns") {
    Bakehouse shop;
    Parameter& pantry = *LandSystem::GetMaterialPlaceParameter(shop.land);
    REQUIRE(shop.Until(400, [&] { return pantry.value() >= 4; }));
    // The material has arrived but nothing is baked yet, so the loaves that follow must come from
    // the cook's work.
    CHECK(shop.OnShelf() == 0);
    REQUIRE(shop.Until(4000, [&] { return shop.OnShelf() >= 2; }));
    CHECK(Deref(Ai::GoodsOn(shop.Shelf())->product().itemData()).IsCrafted());  // all may sell it

    SetClock(15);
    Entity& guard = shop.Guard();
    const EquipData& gloves = *guard.equip().weapon();
    // These are values from before the purchase. gloves is a reference, so reading it again later
    // gives the new ones.
    int had = shop.OnShelf(), exp = gloves.exp(), level = gloves.level(), coins = shop.Coins();
    int price = Ai::GoodsOn(shop.Shelf())->product().GetPrice(SellTarget::Customer);
    REQUIRE(price > 0);
    shop.SendShopping(guard);
    bool carried = false;
    REQUIRE(shop.Until(900, [&] {
        // He lifts the loaf for a part of the way only, so this is gathered at each check and not
        // asked at the end.
        carried |= guard.human().imgIds[Human::IMG_LIFT] > 0;
        return guard.ai().state != Human::STATE_SHOPPING;
    }));
    CHECK(carried);
    CHECK(shop.OnShelf() == had - 1);
    CHECK(shop.Coins() == coins + price);
    // Either rise is enough, so a gain that ends in a new level passes too.
    CHECK((gloves.exp() > exp || gloves.level() > level));
    CHECK(guard.resident().usedShopsOneday.Contains(shop.land));
}

TEST_CASE("a cook fetches what only the town hall holds, wherever its door is") {
    for (int dir : Direction::DIRECTIONS) {
        CAPTURE(dir);
        Bakehouse shop;
        Parameter& pantry = *LandSystem::GetMaterialPlaceParameter(shop.land);
        pantry.Store(0);
        shop.neighbour->Destroy();  // nobody else brings food
        shop.Town()->town().townhall->direction().dir = dir;
        for (Entity* store : shop.world.system<WarehouseSystem>().GetAllWarehouses())
            if (Parameter* food = Param::Get(store, pantry.id())) food->Store(0);
        // The town's own store is filled after the loop that empties the warehouses, so that the
        // loop cannot take this food away again.
        shop.Town()->parameter()[pantry.id()].Store(20);
        shop.cook->ai().RemoveAllCommands();
        AISystem::ChangeState(*shop.cook, Human::STATE_SUPPLY_MATERIAL, 0);
        CHECK(shop.Until(400, [&] { return pantry.value() >= 4; }));
    }
}

TEST_CASE("a cook puts more goods on a shelf after it was improved") {
    Bakehouse shop;
    shop.Town()->parameter()[Param::Rank].Store(20);
    const int room = Ai::RoomOn(shop.Shelf());
    // The shelf is full at its old size, so anything above room must have been added after the
    // improvement.
    shop.Fill(room);
    while (Ai::RoomOn(shop.Shelf()) == room) REQUIRE(FacilitySystem::LevelUp(shop.Shelf()));
    CHECK(shop.Until(4000, [&] { return shop.OnShelf() > room; }));
}

TEST_CASE("a cook who is called away starts again, and others can take the loaf") {
    Bakehouse shop;
    Entity& cook = *shop.cook;
    auto callAway = [&] {
        cook.ai().RemoveAllCommands();
        AISystem::ChangeState(cook, Human::STATE_WANDER, 0);
    };
    for (int i = 0; i < 2; i++) {
        callAway();
        AISystem::ChangeState(cook, Human::STATE_CRAFTING, 0);
        // She was told to craft but is fetching material at once, with no update in between. The
        // second round shows that the first interruption does not change this.
        CHECK(cook.ai().state == Human::STATE_SUPPLY_MATERIAL);
    }
    REQUIRE(shop.Until(4000, [&] {
        return cook.ai().state == Human::STATE_CRAFTING && cook.ai().phase == Ai::CraftPhase::kDone;
    }));
    // Taken before she is called away, as her subject need not be the loaf any more afterwards.
    Entity& loaf = Deref(cook.ai().subject);
    callAway();
    CHECK(loaf.hasGatherable());

    cook.human().FlagOn(Human::FLAG_HEIGHT_NO_EFFECT);  // on a ladder
    shop.world.Send(EventType::BillingCall, &shop.Guard(), &cook);
    // The call changes her state at once, and the flag for the ladder must go with it, or it would
    // stay on while she walks to the till.
    CHECK(cook.ai().state == Human::STATE_BILLING);
    CHECK_FALSE(cook.human().Check(Human::FLAG_HEIGHT_NO_EFFECT));
}

TEST_CASE("a cook who is on the way to the till at closing time does not go on there") {
    Bakehouse shop;
    Entity& cook = *shop.cook;
    AISystem::ChangeState(cook, Human::STATE_WANDER, 0);
    Location far = At(shop.Guard());
    // She is moved to where the guard stands, so that she still has a way to go when the shop
    // closes. Near the till the walk could be over too soon.
    cook.position().x = Spot(far).x, cook.position().z = Spot(far).z;
    shop.Run(1);
    shop.world.Send(EventType::BillingCall, &shop.Guard(), &cook);
    shop.Run(2);
    REQUIRE(cook.ai().state == Human::STATE_BILLING);
    REQUIRE(cook.ai().scripts.front().code() == SCR_MOVE);
    AppData::Saved(AppData::SAVEI_TIME) = 23 * 3600;
    shop.Run(1);
    CHECK(cook.ai().state != Human::STATE_BILLING);
    // Looks through all her commands and not just the first, so a move that waits further back is
    // found as well.
    CHECK_FALSE(std::ranges::any_of(cook.ai().scripts,
                                    [](const Command& c) { return c.code() == SCR_MOVE; }));
}

TEST_CASE("if a shelf is removed, others can take the loaf from the ground") {
    using namespace Ai::CraftPhase;
    // The shelf goes once while she works and once while she carries the loaf, as the loaf has to
    // end up free for others both times.
    for (int phase : {kWorks, kCarries}) {
        CAPTURE(phase);
        Bakehouse shop;
        const AIComponent& mind = shop.cook->ai();
        REQUIRE(shop.Until(
            4000, [&] { return mind.state == Human::STATE_CRAFTING && mind.phase == phase; }));
        Rect shelf = Footprint::Of(shop.Shelf());
        DestructSystem::DestructChip(shop.world, {.xi = shelf.x, .yi = shelf.y});
        const Entity* loaf = nullptr;
        REQUIRE(shop.Until(4000, [&] {
            // Keeps the last product it finds. While there is none, loaf stays null and the wait
            // goes on.
            for (const Entity& e : shop.world.GetSubSet(ComponentType::Product)) loaf = &e;
            return loaf && mind.state != Human::STATE_CRAFTING;
        }));
        CHECK(loaf->hasGatherable());
        CHECK_FALSE(loaf->hasInvisible());
    }
}

TEST_CASE("the question before a removal says when the shop would stop") {
    Bakehouse shop;
    auto warns = [&](int category) {
        // Only the end of the question is compared, so the words before it do not matter. The bed
        // is the counterexample that keeps the warning from being given for everything.
        return DestructSystem::QuestionFor(shop.Furniture(category), "")
            .ends_with("店が止まります");
    };
    CHECK(warns(MapChipData::CATEGORY_REGISTER));
    CHECK(warns(MapChipData::CATEGORY_STORE_SHELF));
    CHECK_FALSE(warns(MapChipData::CATEGORY_BED));
}

TEST_CASE("a cook does not go on baking where the oven stood") {
    using namespace Ai::CraftPhase;
    Bakehouse shop;
    const AIComponent& mind = shop.cook->ai();
    auto works = [&] { return mind.state == Human::STATE_CRAFTING && mind.phase == kWorks; };
    REQUIRE(shop.Until(4000, works));
    SUBCASE("the oven is moved") { shop.Carry(MapChipData::CATEGORY_STUDIO, *shop.land); }
    SUBCASE("the whole house is moved") { shop.MoveHouse(); }
    bool isRemoved = false;
    SUBCASE("the oven is removed") {
        Location oven = At(shop.Furniture(MapChipData::CATEGORY_STUDIO));
        isRemoved = DestructSystem::DestructChip(shop.world, {.xi = oven.x, .yi = oven.y});
    }
    shop.Run(1);
    // One update must be enough to stop her, for the oven is no longer where she stands.
    CHECK_FALSE(works());
    // With the oven removed she has nothing to bake with, so the wait below would fail. In the
    // other two cases she has to find it at its new place.
    if (isRemoved) return;
    REQUIRE(shop.Until(4000, works));
    CHECK(Distance(*shop.cook, shop.Furniture(MapChipData::CATEGORY_STUDIO)) <= 1);
}

TEST_CASE("material dropped on a larder is stored or stays on the ground, and none is lost") {
    Bakehouse shop;
    Parameter& pantry = *LandSystem::GetMaterialPlaceParameter(shop.land);
    // Leaves room for 3 where 4 are brought, so the first matching load fits in part.
    pantry.Store(pantry.maxValue() - 3);
    for (const MaterialData& material : Data::materialData) {
        if (material.GetParamId() > Param::MagicStone) continue;
        CAPTURE(material.id);
        constexpr int kBrought = 4;
        int before = pantry.value();
        Entity& load = shop.world.CreateMaterial(
            At(shop.Furniture(MapChipData::CATEGORY_MATERIAL_PLACE)), material.id, kBrought);
        shop.world.Send(EventType::Dropoff, &load);
        REQUIRE(IsAlive(&load));
        // What is left of the load plus what the larder gained must be 4. For a larder with room
        // for 3 that is 1 + 3, and for a material that it does not take, 4 + 0.
        CHECK(load.stock().num + pantry.value() - before == kBrought);
    }
    // Shows that something was stored; if every load had simply stayed on the ground, the sums
    // above would hold as well.
    CHECK(pantry.rate() == 100);
}

TEST_CASE("whatever goes wrong in a shop, nobody pays for nothing and nothing is left over") {
    using namespace Ai::ShopPhase;
    // One thing that goes wrong, the moment for it and the number of loaves that are paid for all
    // the same. An entry without that number expects no sale.
    struct Mishap {
        std::string what;
        int phase;  // of the customer at that time
        std::function<void(Bakehouse&, Entity&)> happens;
        int sold = 0;
    };
    const Mishap mishaps[] = {
        {"the shelf is empty when he comes", 3,
         [](Bakehouse& s, Entity&) { CellSystem::DestroyChildren(&s.Shelf()); }},
        {"somebody else was quicker", 3,
         [](Bakehouse& s, Entity&) { Ai::GoodsOn(s.Shelf())->stock().num = 1; }},
        {"his loaf is gone", kQueueing,
         [](Bakehouse&, Entity& e) { Recall(e, BKL::PRODUCT_ENTITY_ID)->Destroy(); }},
        {"the counter is gone", kQueueing,
         [](Bakehouse& s, Entity&) { s.Furniture(MapChipData::CATEGORY_REGISTER).Destroy(); }},
        {"the counter is moved", kWaiting,
         [](Bakehouse& s, Entity&) { s.Carry(MapChipData::CATEGORY_REGISTER, *s.land); }, 1},
        {"the counter goes to another house", kQueueing,
         [](Bakehouse& s, Entity&) {
             // Furniture looks in the cook's house, so after this the shop has no counter, though
             // the counter still exists.
             s.Carry(MapChipData::CATEGORY_REGISTER, *s.neighbour->resident().land);
         }},
        {"the house is moved", kQueueing, [](Bakehouse& s, Entity&) { s.MoveHouse(); }, 1},
        {"the cook lies wounded until the shop closes", kQueueing,
         [](Bakehouse& s, Entity&) {
             // She can neither serve nor recover in time: her commands are gone, she has no health
             // left, and the clock jumps to 19.
             s.cook->ai().RemoveAllCommands();
             Param::SetValue(s.cook, Param::HP, 0);
             AISystem::ChangeState(*s.cook, Human::STATE_DOWN, 0);
             SetClock(19);
         }},
        {"the cook is called away while he serves", kLaidDown,
         [](Bakehouse& s, Entity&) {
             // The loaf is already laid down at this point, and the sale must still go through,
             // hence the 1 below.
             s.cook->ai().RemoveAllCommands();
             AISystem::ChangeState(*s.cook, Human::STATE_WANDER, 0);
         },
         1},
        {"the shop has lost its owner", kWaiting,
         [](Bakehouse& s, Entity&) { LandPlaceSystem::DetachOwner(s.land); }},
        {"the customer is called to a conquest", kQueueing,
         [](Bakehouse&, Entity& e) { e.human().FlagOn(Human::FLAG_CONQUEST); }},
    };
    for (const Mishap& mishap : mishaps) {
        CAPTURE(mishap.what);
        Bakehouse shop;
        shop.Fill(4);
        SetClock(15);
        Entity& guard = shop.Guard();
        shop.SendShopping(guard);
        // Waits for exactly this phase, so the mishap strikes between two updates with the
        // customer in a known position.
        REQUIRE(shop.Until(900, [&] { return guard.ai().phase == mishap.phase; }));
        mishap.happens(shop, guard);
        REQUIRE(shop.Until(900, [&] { return guard.ai().state != Human::STATE_SHOPPING; }));
        // Two more updates let things that are already on their way out disappear before they are
        // counted.
        shop.Live(2);
        int price = Data::itemData.Get(Bakehouse::kBread).prices[0];
        // With one loaf sold the coins must equal one price, with none they must be 0. Too many
        // coins fail as well as too few.
        CHECK(shop.Coins() == mishap.sold * price);
        CHECK(shop.Astray() == 0);
        CHECK_FALSE(guard.hasQueue());
        // A negative image means that he holds nothing in his hands.
        CHECK(guard.human().imgIds[Human::IMG_LIFT] < 0);
    }
}

TEST_CASE("eight customers at once wait in a queue, and each pays for one loaf") {
    constexpr int kCustomers = 8, kPlaces = 5;
    Bakehouse shop;
    shop.Fill(20);
    SetClock(15);
    Entities customers;
    for (int i = 0; i < kCustomers; i++) shop.SendShopping(*customers.emplace_back(&shop.Guard()));
    int longest = 0;
    CHECK(shop.Until(1000, [&] {
        std::set<int> places;
        int inLine = 0, standing = 0;
        for (const Entity* e : customers) {
            // An index of -1 means that he has no place in the queue yet, so he must not count as
            // one of those in line.
            if (!e->hasQueue() || e->queue().queueIndex_ == -1) continue;
            inLine++;
            // Those with a place are not all standing at it yet, so this number can be lower than
            // inLine.
            standing += e->queue().queueing_;
            places.insert(e->queue().queueIndex_);
        }
        // The set drops duplicates: places 0, 1, 1 give a size of 2 for 3 people in line. As this
        // is part of the condition, it is tested between all updates and not just at the end.
        if (int(places.size()) != inLine) FAIL("two stand in one place");
        longest = std::max(longest, standing);
        return std::ranges::none_of(
            customers, [](const Entity* e) { return e->ai().state == Human::STATE_SHOPPING; });
    }));
    // Proves that a queue really formed; customers served one by one would pass the other checks
    // too.
    CHECK(longest > 2);
    CHECK(longest <= kPlaces);
    CHECK(shop.OnShelf() == 20 - kCustomers);
    CHECK(shop.Coins() == kCustomers * Data::itemData.Get(Bakehouse::kBread).prices[0]);
    CHECK(shop.Astray() == 0);
}

TEST_CASE("customers follow the counter to another place in the shop") {
    Bakehouse shop;
    shop.Fill(20);
    SetClock(15);
    Entity& guard = shop.Guard();
    shop.SendShopping(guard);
    shop.cook->ai().RemoveAllCommands();
    Param::SetValue(shop.cook, Param::HP, 0);
    // With the cook down the guard stays in the waiting phase, so the counter can be moved while
    // he stands there.
    AISystem::ChangeState(*shop.cook, Human::STATE_DOWN, 0);  // nobody serves him
    REQUIRE(shop.Until(900, [&] { return guard.ai().phase == Ai::ShopPhase::kWaiting; }));
    const int near = Distance(guard, shop.Furniture(MapChipData::CATEGORY_REGISTER));
    shop.Carry(MapChipData::CATEGORY_REGISTER, *shop.land);
    // Makes sure that the move took the counter out of his reach, otherwise the check below would
    // hold without a step of his.
    REQUIRE(Distance(guard, shop.Furniture(MapChipData::CATEGORY_REGISTER)) > near);
    CHECK(shop.Until(100, [&] {
        return Distance(guard, shop.Furniture(MapChipData::CATEGORY_REGISTER)) <= near;
    }));
}

TEST_CASE("a queue continues after loading") {
    constexpr int kCustomers = 5;
    Bakehouse shop;
    shop.Fill(20);
    SetClock(15);
    // Ids and not pointers, because each load in the loop below replaces the entities.
    std::vector<int64_t> customers;
    for (int i = 0; i < kCustomers; i++) {
        Entity& e = shop.Guard();
        shop.SendShopping(e);
        customers.push_back(e.id());
    }
    int64_t cook = shop.cook->id();
    auto isShopping = [&](int64_t id) {
        return shop.world.GetEntity(id)->ai().state == Human::STATE_SHOPPING;
    };
    for (int saves = 0; std::ranges::any_of(customers, isShopping); saves++) {
        // Ends the test if somebody shops forever: 100 rounds of 31 updates are the most it
        // allows.
        REQUIRE(saves < 100);
        shop.Live(31);
        shop.Load(shop.Save());
        // The helpers use these two pointers, so they are renewed after each load. neighbour is
        // not, so Guard must not be called from here on.
        shop.cook = shop.world.GetEntity(cook);
        shop.land = shop.cook->resident().land;
    }
    // The totals must come out as if nothing had been saved: 15 loaves left and five prices paid,
    // with none lost or doubled by a load.
    CHECK(shop.OnShelf() == 20 - kCustomers);
    CHECK(shop.Coins() == kCustomers * Data::itemData.Get(Bakehouse::kBread).prices[0]);
    CHECK(shop.Astray() == 0);
}
