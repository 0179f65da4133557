// Ships, their guests and the coins of the guests.
#include "base/cell_util.h"
#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/shop.h"
#include "game/common/clock.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/debug/towns.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/town/coin_system.h"
#include "game/town/land_system.h"
#include "game/town/visitor_system.h"
#include "game/view/info_system.h"

using namespace game;
using Human = HumanComponent;

namespace {

// A town with a harbour and a coin box for copper.
struct Harbour : FirstTown {
    // Removes the fighters, opens the harbour and finds the coin box, then lets the town live
    // until hour 10, so that tests start at the same time of day. If there are several boxes, the
    // last one found is used.
    explicit Harbour(const char* plan = "village") : FirstTown(0, 5) {
        world.DisableSystem<InfoSystem>();  // its bars need a screen
        BuildTown(world, plan);
        for (Entity& e : world.GetSubSet(ComponentType::Resident))  // fighters buy things, too
            if (e.hasHuman() && e.human().job().category == JobData::CATEGORY_FIGHTER && !Reigns(e))
                e.Destroy();
        port = OpenHarbour(world);
        for (Entity& e : world.GetSubSet(ComponentType::Facility))
            if (e.hasMapChip() && e.mapChip().GetData().category == MapChipData::CATEGORY_COIN_BOX)
                box = &e;
        REQUIRE(box);
        Until(10);
    }
    // A resident without a home does not reign. The ruler is spared by the constructor even with a
    // fighter's job.
    static bool Reigns(const Entity& e) {
        const Entity* home = e.resident().land;
        return home && home->land().houseData().category == HouseData::CATEGORY_KING_HOUSE;
    }
    VisitorSystem& visitors() { return world.system<VisitorSystem>(); }
    int Copper() { return CoinSystem::GetDeposit(*box); }
    void Until(int hour) {
        while (AppData::GetHour() != hour) Live(1);
    }
    // Returns the first match. FAIL already ends the test by an exception; the throw after it only
    // satisfies the compiler, since no value is returned there.
    Entity& HouseCalled(std::string_view name) {
        for (Entity& land : world.GetSubSet(ComponentType::Land))
            if (land.land().houseData().name == name) return land;
        FAIL("nobody built a ", name);
        throw 0;
    }
    // Gives the first chip of the category and stops the test if the house has none.
    static Entity& In(const Entity& house, int category) {
        Entities found = LandSystem::GetMapChips(house, {category});
        REQUIRE(!found.empty());
        return *found[0];
    }
    // A guest who has come by ship, stands in the door of the house and has visited all others.
    Entity& Welcome(const Entity& house, int job, int flag = 0) {
        // The list of seen entrances includes the door of this house too. The state is changed
        // last, when the guest already has its visitor data and remembers its port.
        const Entity& door = In(house, MapChipData::CATEGORY_ENTRANCE);
        Entity& e = *world.CreateHuman({.job = job, .at = At(door)});
        Entities seen;
        for (Entity& chip : world.GetSubSet(ComponentType::MapChip))
            if (chip.mapChip().GetData().category == MapChipData::CATEGORY_ENTRANCE)
                seen.push_back(&chip);
        e.AddVisitor({.flag = flag, .signboardRoute = seen});
        Remember(e, BKL::PORT_ENTITY_ID, *port);
        AISystem::ChangeState(e, Human::STATE_VISIT_TOWN, 2);
        return e;
    }

    // Plain pointers, set by the constructor. Loading a save does not update them, so a test that
    // loads must look the entity up again by its id.
    Entity* port = nullptr;
    Entity* box = nullptr;
};

constexpr int kTourist = 33, kWanderingBlade = 48;

}  // namespace

TEST_CASE("an airship dock is one port, and no port remains of its building site") {
    Harbour harbour;
    size_t before = harbour.visitors().ports().size();
    harbour.Build("飛行船の駅");
    // Finishes the building at once; the frames after it give the list of ports time to swap the
    // site for the dock.
    harbour.world.system<ConstructionSystem>().CompleteAll();
    harbour.Run(25);
    const Entities& ports = harbour.visitors().ports();
    CHECK(ports.size() == before + 1);
    for (const Entity* port : ports) CHECK(IsAlive(port));
}

TEST_CASE("a ship arrives, guests leave it one by one, and it departs") {
    Harbour harbour;
    // Fetches the list at each call and returns it by reference, so changes reach the real ship
    // and the lambda still works after a load.
    auto ships = [&]() -> auto& { return harbour.visitors().ships(); };
    auto visitors = [&] { return harbour.world.GetSubSet(ComponentType::Visitor).count(); };
    harbour.visitors().CallShip(*harbour.port);
    harbour.Run(20);
    CHECK(ships()[0].State == Ship::STATE_ARRIVAL);
    harbour.Run(1);
    CHECK(ships()[0].State == Ship::STATE_STAY);
    CHECK(visitors() == 0);
    harbour.Run(1);
    CHECK(visitors() == 1);
    // The remaining time may be up to five seconds short, because some of the stay has already
    // passed.
    int seconds = harbour.port->facility().GetData().GetWorkTimeSeconds(12);
    CHECK(ships()[0].RemainingStayTimeMillis() / 1000 >= seconds - 5);
    // 319 frames and one more make 320, the interval that the next test expects of a port at level
    // 1.
    harbour.Run(319);
    CHECK(visitors() == 1);
    harbour.Run(1);
    CHECK(visitors() == 2);

    int guests = 2;
    SUBCASE("after the stay that was paid for, also if the town stood still in the meantime") {
        int64_t id = harbour.port->id();
        // By the clock the stay is over now, yet the ship must remain until its frames are used up
        // too. At 20 frames a second, a stay of 60 seconds and a Frame of 340 would give 1200 -
        // 340 - 1 = 859 more frames, one short of the end.
        ships()[0].DepartureTimeMillis = AppData::GetTimeMillis();
        harbour.Run(20 * seconds - ships()[0].Frame - 1);
        CHECK(ships()[0].State == Ship::STATE_STAY);
        CHECK(visitors() > guests);
        guests = visitors();
        // The ship must survive saving during its stay. Its port is compared by id, as pointers do
        // not outlast a load.
        harbour.Load(harbour.Save());
        REQUIRE(ships().size() == 1);
        CHECK(ships()[0].PortId == id);
    }
    SUBCASE("when its port is removed") {
        // The event goes out first, while its receivers can still read the port.
        harbour.world.Send(EventType::DestructMapChips, {harbour.port}, false);
        harbour.port->Destroy();
    }
    // doctest runs the whole case again for each subcase, and both end here: the ship is still
    // listed after 21 frames, gone after 22, and lets nobody else out.
    harbour.Run(21);
    CHECK(ships().size() == 1);
    harbour.Run(1);
    CHECK(ships().empty());
    CHECK(visitors() == guests);
}

TEST_CASE("a port with a higher level brings more guests") {
    Harbour harbour;
    harbour.port->facility().belongTown = nullptr;  // because the rank of a town limits the level
    struct Case {
        int level, frames;
    };
    // The interval falls in steps and not with each level: 2 and 10 both give 300, 99 and 100 both
    // give 100.
    for (auto [level, frames] : {Case{1, 320}, Case{2, 300}, Case{10, 300}, Case{50, 200},
                                 Case{99, 100}, Case{100, 100}}) {
        CAPTURE(level);
        harbour.port->facility().GetData().level = level;
        CHECK(VisitorSystem::GetVisitorAppearIntervalFrame(*harbour.port) == frames);
    }
}

TEST_CASE("a guest buys something, and the town gets the price once") {
    Harbour harbour;
    World& world = harbour.world;
    Entity& shop = harbour.HouseCalled("パン屋");
    Entity& shelf = harbour.In(shop, MapChipData::CATEGORY_STORE_SHELF);
    // Walks a copy of the children, since the shelf's own list loses an entry with each call.
    // Afterwards the bread is the only thing to buy there.
    for (Entity* old : Entities(shelf.cell().children)) CellSystem::DestroyChild(&shelf, old);
    const ItemData* bread = nullptr;
    // Takes the first food that costs at least 3, so a single coin in the box cannot pass for the
    // price.
    for (const ItemData& item : Data::itemData)
        if (!bread && item.type == ItemData::TYPE_FOOD && item.GetPrice(SellTarget::Customer) > 2)
            bread = &item;
    REQUIRE(bread);
    Entity& goods = world.CreateProduct(At(shelf), DataTypes::Item, bread->id, 1);
    CellSystem::AddChild(&shelf, &goods);
    int before = harbour.Copper(), price = bread->GetPrice(SellTarget::Customer);
    Entity& guest = harbour.Welcome(shop, kTourist);

    // Lives until the condition holds, for at most 2000 steps, and returns whether it was met. A
    // guest who gets stuck therefore fails the REQUIRE and does not hang the test.
    auto run = [&](auto until) {
        for (int i = 0; i < 2000 && !until(); i++) harbour.Live(1);
        return until();
    };
    auto phase = [&] { return guest.ai().phase; };
    SUBCASE("without a disturbance") {
        REQUIRE(run([&] { return harbour.Copper() > before; }));
        // Time for a second payment to show up; the exact comparison below would catch it.
        harbour.Live(100);
        CHECK(harbour.Copper() == before + price);
        CHECK(goods.position().parent == &guest);
        harbour.Until(23);
        CHECK_FALSE(IsAlive(&guest));
        CHECK_FALSE(IsAlive(&goods));
    }
    SUBCASE("the realm is loaded while the coins lie on the floor") {
        REQUIRE(run([&] { return phase() == 11; }));
        // The box pointer is stale after the load, so its id is kept. The guest and the goods are
        // not touched again for the same reason.
        int64_t id = harbour.box->id();
        harbour.Load(harbour.Save());
        harbour.box = world.GetEntity(id);
        REQUIRE(run([&] { return harbour.Copper() > before; }));  // maybe through a store
        CHECK(harbour.Copper() == before + price);
    }
    SUBCASE("the counter goes to another house") {
        constexpr int kInLine = 5, kPaid = 11;
        REQUIRE(run([&] { return phase() == kInLine; }));
        const Entity& other = harbour.HouseCalled("よろず屋");
        auto& hand = world.system<ChipReplaceSystem>();
        hand.SetSrcFacility(&harbour.In(shop, MapChipData::CATEGORY_REGISTER));
        bool moved = false;
        // Tries the cells of the other house in turn and puts the counter on the first one that
        // accepts it.
        for (Location spot : CellUtil::GetRange(other.land().ToRect(), Direction::DOWN))
            if (!moved) moved = hand.PlaceChip(spot);
        hand.SetSrcFacility(nullptr);
        REQUIRE(moved);
        harbour.Live(200);
        // The guest must have left the phases from 5 to 11 without paying. The inner parentheses
        // are needed because doctest cannot take apart a bare || expression.
        CHECK((phase() < kInLine || phase() > kPaid));
        CHECK(harbour.Copper() == before);
    }
    SUBCASE("the owner moves out while the goods lie on the counter") {
        // The purchase has to go through even without an owner: the guest ends up holding the
        // goods.
        REQUIRE(run([&] { return phase() == Ai::ShopPhase::kLaidDown; }));
        LandPlaceSystem::DetachOwner(&shop);
        harbour.Live(100);
        CHECK(goods.position().parent == &guest);
    }
    SUBCASE("the shop is removed before the payment") {
        // Phase 5 is the waiting in line, so no coins have been handed over. The guest must still
        // find the way out by hour 23.
        REQUIRE(run([&] { return phase() == 5; }));
        world.system<LandSystem>().DestroyLand(&shop);
        harbour.Until(23);
        CHECK(harbour.Copper() == before);
        CHECK_FALSE(IsAlive(&guest));
    }
}

TEST_CASE("a guest misses the goods of an empty shop, but not in a home") {
    Harbour harbour;
    for (bool isShop : {true, false}) {
        const Entity& house = harbour.HouseCalled(isShop ? "パン屋" : "小さな家");
        // Only the shop is emptied; the home is left as it was built.
        if (isShop)
            CellSystem::DestroyChildren(&harbour.In(house, MapChipData::CATEGORY_STORE_SHELF));
        const Entity& guest = harbour.Welcome(house, kTourist);
        bool complains = false;
        // Looks after each of the five frames, so a bubble that shows up only briefly is noticed
        // too.
        for (int i = 0; i < 5; i++) {
            harbour.Run(1);
            for (const Entity& said : harbour.world.GetSubSet(ComponentType::Fukidashi))
                complains |= said.fukidashi().parent == &guest;
        }
        CHECK(complains == isShop);
    }
}

// This needs a plan with a ruler's house. The guest buys nothing, so the deposit must rise by
// exactly one.
TEST_CASE("a guest who visits the ruler leaves a coin") {
    Harbour harbour("academy");
    int before = harbour.Copper();
    harbour.Welcome(harbour.HouseCalled("王の屋敷"), kTourist);
    harbour.Live(2000);
    CHECK(harbour.Copper() == before + 1);
}

TEST_CASE("an adventurer lives at the inn for ten months") {
    Harbour harbour;
    Entity& inn = harbour.HouseCalled("宿屋");
    const MapChipData& kind = harbour.Chip("宿のベッド");
    // Puts the thing on the first bare floor cell of the inn and returns whether that worked, or
    // false if no floor is left. Each call uses up one cell.
    auto furnish = [&](const MapChipData& thing) {
        for (const Location& at : CellUtil::GetRange(inn.land().ToRect(), 0)) {
            const Entity* there = MapSystem::GetMapChip(harbour.world, at.x, at.y, true);
            if (there->mapChip().GetData().type == MapChipData::TYPE_FLOOR)
                return ChipPlaceSystem::PlaceChip(
                    harbour.world, {.xi = at.x, .yi = at.y, .chip = &thing, .force = true});
        }
        return false;
    };
    REQUIRE(furnish(kind));
    // Gives the inn time to list the new bed among its furniture, which is searched next.
    harbour.Live(2);
    const FacilityComponent* bed = nullptr;
    for (const Entity* thing : inn.land().furnitures)
        if (thing->mapChip().dataId == kind.id && !bed) bed = &thing->facility();
    REQUIRE(bed);
    Entity& guest = harbour.Welcome(inn, kWanderingBlade, VisitorComponent::FLAG_ADVENTURER);
    const PositionComponent& p = guest.position();
    Entity& souvenir = harbour.world.CreateProduct({p.x, p.y, p.z}, DataTypes::Item, 20, 1);
    // The guest arrives carrying a souvenir that is also its current subject. One step later it
    // must be gone and the bed assigned.
    Ai::TakeAlong(guest, souvenir);
    guest.ai().subject2 = &souvenir;
    harbour.Live(1);
    REQUIRE(guest.ai().state == Human::STATE_WANDER);
    CHECK_FALSE(IsAlive(&souvenir));  // the souvenir is removed because nobody else would do it
    CHECK(bed->IsAssigned(&guest));
    CHECK(harbour.visitors().SearchStayingAdventurersInInn(&inn) == Entities{&guest});
    // Low health makes the effect of the night visible: it must be above 80 percent by noon.
    Param::SetValue(&guest, Param::HP, 5);
    harbour.Until(0);
    CHECK(guest.ai().state == Human::STATE_SLEEP);
    harbour.Until(12);
    CHECK(guest.ai().state == Human::STATE_WANDER);
    CHECK(Param::GetRate(&guest, Param::HP) > 80);

    int copper = harbour.Copper();
    SUBCASE("the adventurer pays before leaving") {
        // Sends the ten month changes directly, from 0 to 1 up to 9 to 10, without living through
        // the months.
        for (int month = 0; month < 10; month++)
            harbour.world.Send(EventType::ChangeMonth, month, month + 1);
        // The time is up, but the guest still sleeps this night in the inn; the coin comes at some
        // point in the steps that follow.
        harbour.Until(0);
        CHECK(guest.ai().state == Human::STATE_SLEEP);
        for (int i = 0; i < 4000 && harbour.Copper() == copper; i++) harbour.Live(1);
        CHECK(harbour.Copper() == copper + 1);
        CHECK((!IsAlive(&guest) || !bed->IsAssigned(&guest)));  // residents also sit on it
    }
    SUBCASE("the bed is removed") {
        // A second bed is set up before the first is removed, so the guest leaves although another
        // one stands in the inn.
        REQUIRE(furnish(kind));
        harbour.Live(2);
        // Both beds have the same dataId, so the old one is recognised by the address of its
        // facility component.
        Entity* old = Search(inn.land().furnitures, [&](const Entity* thing) {
            return thing->hasFacility() && &thing->facility() == bed;
        });
        DestructSystem::DestructChip(*old, false, false, false);
        for (int i = 0; i < 4000 && guest.ai().state != Human::STATE_RETURN_EXIT; i++)
            harbour.Live(1);
    }
    SUBCASE("the adventurer is defeated") {
        AISystem::ChangeState(guest, Human::STATE_DOWN, 0);
        harbour.Live(1);
    }
    SUBCASE("the inn is removed") {
        harbour.world.system<LandSystem>().DestroyLand(&inn);
        harbour.Until(22);
    }
    // Shared end of the four subcases: whatever ended the stay, the guest is gone or on the way to
    // the exit.
    CHECK((!IsAlive(&guest) || guest.ai().state == Human::STATE_RETURN_EXIT));
}
