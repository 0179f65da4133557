// People and equipment get everything that was thrown to them.
#include "game/ai/character_factories.h"
#include "game/combat/exp_system.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/town/define.h"
#include "game/town/town_system.h"

namespace game {
namespace {

// Returns the record in the table itself, not a copy, so changes to it last beyond the test that
// made them.
template <class T>
T& Called(Table<T>& table, std::string_view name) {
    for (T& record : table)
        if (record.name == name) return record;
    FAIL("nothing is called ", name);
    throw 0;
}

// A stage with a town and a store, ready for food to be thrown. The stage is the base class, so it
// exists before the world is fetched and the buildings are placed.
class Kitchen : public Stage {
  public:
    Kitchen() {
        for (const char* building : {"Town hall", "Goods yard"}) Build(world, building);
    }

    Entity& Settle(int job = 1) {
        Entity& e = *world.CreateHuman({.job = job, .at = Location{150, 150}, .level = 1});
        return e.AddResident({.town = &town()});
    }
    Entity& town() { return *world.system<TownSystem>().currentTown(); }
    // The screen gets a list that holds this person alone.
    void Feed(Entity& e) {
        Open(CreateResidentGrow(&e, std::make_shared<std::vector<Entity*>>(1, &e), false));
    }
    // Drags the thing upwards by 60. The number of updates says how long the finger stays, and a
    // longer stay throws more than one.
    void Throw(std::string_view what, int updates = 1) { Drag(what, 10, -60, updates); }

    World& world = Worlds::Instance().Main;
};

}  // namespace

TEST_CASE("all food that was thrown is eaten, however the screen closes") {
    Kitchen kitchen;
    ItemData& bread = Called(Data::itemData, "Round loaf");
    ItemData& biscuit = Called(Data::itemData, "Sea biscuit");
    // The screen closes while the food flies, while its experience is added, and after that.
    for (int patience : {1, 14, 20 * 20}) {
        CAPTURE(patience);
        // A new person for each round, so that the level reached before doesn't limit what can be
        // eaten.
        Entity& e = kitchen.Settle();
        AppData::AddItem(&kitchen.town(), bread, 5);
        AppData::AddItem(&kitchen.town(), biscuit, 1);
        int64_t hp = ExpSystem::LearntOf(e, Param::HP), love = ExpSystem::LearntOf(e, Param::Love);
        kitchen.Feed(e);
        kitchen.Press(KEY_DOWN);
        kitchen.Press(KEY_SELECT);        // the first thing: the biscuit
        kitchen.Throw("Round loaf", 12);  // one at first, more after a while
        for (int quick = 0; quick < 2; quick++) kitchen.Throw("Round loaf");
        // The store is empty as soon as the food is thrown, long before it has been eaten. That is
        // why closing the screen early must not lose any of it.
        for (ItemData* food : {&bread, &biscuit})
            CHECK(AppData::GetItemStock(&kitchen.town(), *food) == 0);
        kitchen.Wait(patience);
        AppData::PopAllSubForms();
        kitchen.Wait(1);
        // Five loaves and one biscuit count for health, while only the biscuit adds to love.
        CHECK(ExpSystem::LearntOf(e, Param::HP) ==
              hp + 5 * bread.bonusMinValue + biscuit.bonusMinValue);
        CHECK(ExpSystem::LearntOf(e, Param::Love) == love + biscuit.bonusMinValue);
    }
}

TEST_CASE("locked food and food without effect stay in the store") {
    Kitchen kitchen;
    Entity& e = kitchen.Settle();
    ItemData& bread = Called(Data::itemData, "Round loaf");
    AppData::AddItem(&kitchen.town(), bread, 2);
    auto stock = [&] { return AppData::GetItemStock(&kitchen.town(), bread); };
    kitchen.Feed(e);
    // The lock sits on the shared record and is taken off again right after the check.
    bread.isThrowingLocked = true;
    kitchen.Throw("Round loaf");
    CHECK(stock() == 2);
    bread.isThrowingLocked = false;
    Parameter& hp = e.parameter()[Param::HP];
    // With the maximum at the present level no experience can be gained, so the loaf is refused
    // and the person says so.
    hp.SetMaxLevel(hp.level());
    kitchen.Throw("Round loaf");
    CHECK(stock() == 2);
    CHECK(kitchen.Shows("Full up!"));
    kitchen.Drag("Round loaf", 0, -8);  // not high enough
    hp.SetMaxLevel(99);
    kitchen.Throw("Round loaf");
    CHECK(stock() == 1);

    kitchen.Wait(100);  // until it has been eaten
    // One loaf was left, so there are 20 now.
    AppData::AddItem(&kitchen.town(), bread, 19);
    hp.SetMaxLevel(hp.level() + 1);
    // Rounded up, because the last loaf may be needed only in part: 95 points missing at 10 for a
    // loaf give (95 + 9) / 10 = 10 loaves.
    int useful = (hp.maxExp() - hp.exp() + bread.bonusMinValue - 1) / bread.bonusMinValue;
    // Keeps the number well below the stock, so that the throwing stops because the person is full
    // and not because the store is empty.
    REQUIRE(useful < 15);
    kitchen.Throw("Round loaf", 60);
    CHECK(stock() == 20 - useful);
}

TEST_CASE("recruitment rights of the same job awaken a person, and this is shown") {
    Kitchen kitchen;
    Entity& e = kitchen.Settle();
    JobData& job = e.human().job();
    job.Find(true);
    job.AddStock(100);
    int limit = e.parameter()[Param::Attack].maxLevel(), rights = job.stock();
    kitchen.Feed(e);
    kitchen.Throw(job.name, 40);
    kitchen.Wait(20);
    // Turns the stock from before into the number of rights that were used.
    rights -= job.stock();
    REQUIRE(rights * Define::POTENTIAL_EXP_VALUE[job.rank] >= 100);
    CHECK(kitchen.top()->type_ == TYPE_POTENTIAL_UP);
    AppData::PopAllSubForms();
    kitchen.Wait();
    // An awakening takes 100 points, and a remainder doesn't count: 250 points would give 2. Each
    // one raises the level by 1 and the maximum of attack by 30.
    int awakenings = rights * Define::POTENTIAL_EXP_VALUE[job.rank] / 100;
    CHECK(e.parameter()[Param::Potential].level() == 1 + awakenings);
    CHECK(e.parameter()[Param::Attack].maxLevel() == limit + 30 * awakenings);
}

TEST_CASE("equipment improves with other equipment, and asks before it uses a rare one") {
    Kitchen kitchen;
    EquipData& base = Called(Data::equipData, "Hammer");
    // Takes the first sword of rank 5 or higher, whatever its name, as the rare thing.
    EquipData &axe = Called(Data::equipData, "Axe"), &precious = [&]() -> EquipData & {
        for (EquipData& equip : Data::equipData)
            if (equip.rank >= 5 && equip.type == EquipData::TYPE_SWORD) return equip;
        throw 0;
    }();
    for (EquipData* equip : {&base, &axe, &precious}) equip->Find(true), equip->AddStock(50);
    kitchen.Open(CreateEquipGrow(base.id));
    kitchen.Throw("Hammer");  // equipment cannot use its own kind
    CHECK(base.stock() == 50);
    kitchen.Throw(precious.name);
    // Nothing is taken while the question is open, nor after "No"; only "Yes" uses it up.
    CHECK(precious.stock() == 50);
    kitchen.Tap("No");
    CHECK(precious.stock() == 50);
    kitchen.Throw(precious.name);
    kitchen.Tap("Yes");
    CHECK(precious.stock() < 50);
    kitchen.Throw("Axe", 40);
    AppData::PopAllSubForms();
    kitchen.Wait();
    // The hammer has reached its maximum and is locked there, with no experience left over.
    CHECK(base.IsGrowLock());
    CHECK(base.exp() == 0);

    kitchen.Open(CreateEquipGrow(base.id));
    // Both are read before the lock is opened, because the price and the limit belong to the
    // present stage.
    int limit = base.maxLevel(), cost = base.GetOpenEquipCost();
    kitchen.Tap(base.equipDataForUnlock()->name);
    int keys = base.equipDataForUnlock()->stock();
    kitchen.Tap("Yes");
    // Opening the lock costs pieces of another kind of equipment and raises the maximum level.
    CHECK(base.equipDataForUnlock()->stock() == keys - cost);
    CHECK(base.maxLevel() > limit);
}

}  // namespace game
