/*
 * Runs systems that throw on purpose and checks that the rest of the world goes on and what is
 * reported. The throwing systems and a counting one are joined in kBroken and added to a realm,
 * whose save is then compared with that of a realm without them. Another test destroys entities
 * from inside the event for their own cell change and looks for remains in the culling lists. The
 * last test uses the same rows, without updating the world, to follow the events for systems
 * switched on and off.
 */
#include "game/common/faults.h"

#include <doctest/doctest.h>

#include "expected_errors.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/system_row.h"
#include "game/fixture/realm.h"
#include "game/view/cell_culling_system.h"

using namespace game;

namespace {

[[noreturn]] void Fail() { throw std::runtime_error("broken"); }

// Causes two faults in each update, and one more for each GrowNature event.
class FailsAlways final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void Init(World& world) override {
        world.AddEventHandler<&FailsAlways::OnGrow>(EventType::GrowNature, this);
    }
    void Update(int) override { Fail(); }
    void LateUpdate() override { Fail(); }
    void OnGrow(Entity*) { Fail(); }
};

class FailsOnce final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void Update(int) override {
        // The counter is raised before the exception leaves the method, so the second update
        // already passes.
        if (updates_++ == 0) Fail();
    }

  private:
    int updates_ = 0;
};

// Counts the updates and events that still arrive although the systems before it in kBroken throw.
class Witness final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void Init(World& world) override {
        world.AddEventHandler<&Witness::OnGrow>(EventType::GrowNature, this);
    }
    void Update(int) override { updates++; }
    void OnGrow(Entity*) { trees++; }

    int updates = 0, trees = 0;
};

// When one entity enters another cell, this destroys all moving entities.
class Disaster final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    void Init(World& world) override {
        world.AddEventHandler<&Disaster::OnCellChange>(EventType::CellChange, this);
    }
    void OnCellChange(Entity*, int) {
        // The entity that has changed its cell has a speed too, so it is destroyed while its own
        // event is still being handled.
        world_.DestroyEntities(world_.GetSubSet(ComponentType::Speed).ToList());
    }
};

constexpr SystemRow kBroken[] = {On<FailsAlways>, On<FailsOnce>, On<Witness>};

}  // namespace

TEST_CASE("the game continues if a system and a handler fail in every update") {
    constexpr int kUpdates = 4000;
    Bytes sound;
    {
        Realm realm;
        realm.Run(kUpdates);
        // Both realms run the same number of updates, so their saves can be compared byte by byte.
        sound = realm.Save();
    }
    Realm realm;
    SystemManager& systems = realm.world.systemManager();
    systems.AddSystems(realm.world, kBroken);
    // The realm already exists when these systems are added, so they are initialised here.
    // Counting back from the end reaches just the three new ones.
    for (int i = 1; i <= std::ssize(kBroken); i++)
        systems.GetSystem(systems.Count() - i)->Init(realm.world);

    ExpectedErrors errors;
    int before = Faults::Count();
    realm.Run(60);
    CHECK(!systems.TakeStandstill());
    // Sixty updates with faults are not yet a standstill, but the 61st makes it one.
    realm.Run(1);
    CHECK(systems.TakeStandstill());
    realm.Run(kUpdates - 61);
    CHECK(!systems.TakeStandstill());  // reported only once

    const Witness& witness = realm.world.system<Witness>();
    CHECK(witness.updates == kUpdates);
    CHECK(witness.trees > 5);
    // FailsAlways throws in Update() and LateUpdate(), which gives 2 * 4000, and once per event
    // that Witness has counted too. The last 1 is FailsOnce.
    CHECK(Faults::Count() - before == 2 * kUpdates + witness.trees + 1);
    CHECK(errors.Count() == 4);  // once for each place
    CHECK(realm.Save() == sound);
}

TEST_CASE("an entity that is destroyed while it changes its cell is removed completely") {
    constexpr SystemRow kRows[] = {On<Disaster>, On<CellSystem>, On<CellCullingSystem>};
    World world("test");
    world.CreateMap({.width = 8,
                     .height = 8,
                     .sizeW = 48,
                     .sizeH = 24,
                     .stepX = 24,
                     .stepZ = 24,
                     .areaWidth = 1,
                     .areaHeight = 1});
    world.systemManager().AddSystems(world, kRows);
    world.Init();
    Entities walkers(3);
    for (Entity*& walker : walkers) {
        walker = &world.CreateEntity();
        walker->AddCell({}).AddPosition({}).AddSpeed({});
    }
    const auto& culling = world.system<CellCullingSystem>();
    CHECK(culling.GetCellEntities(0, 0) == walkers);
    // A cell is 24 wide, so x = 24 is the start of cell 1. Both the old and the new cell are
    // checked for remains below.
    for (Entity* walker : walkers) walker->position().x = 24;
    world.Update(0);
    CHECK(world.entityManager().entitiesCount() == 1);  // the map
    CHECK(culling.GetCellEntities(0, 0).empty());
    CHECK(culling.GetCellEntities(1, 0).empty());
}

TEST_CASE("a listener gets an event for every system that is switched on or off") {
    struct Listener {
        std::string told;
        void On(BaseSystem* system) { told += "+" + SystemManager::GetSystemName(*system); }
        void Off(BaseSystem* system) { told += "-" + SystemManager::GetSystemName(*system); }
    } listener;
    World world("test");
    SystemManager& systems = world.systemManager();
    systems.AddSystems(world, kBroken);
    systems.OnSystemEnabled.Add<&Listener::On>(&listener);
    systems.OnSystemDisabled.Add<&Listener::Off>(&listener);
    systems.DisableSystem<Witness, Disaster, FailsOnce>();  // there is no Disaster
    CHECK_FALSE(world.system<Witness>().enabled());
    world.DisableSystem<Witness>();
    world.EnableSystem<Witness>();
    // Systems are told in the order of the template arguments, and the absent Disaster is skipped.
    // Disabling Witness a second time is told again.
    CHECK(listener.told == "-Witness-FailsOnce-Witness+Witness");
    listener.told.clear();
    systems.RemoveAllSystems();
    // Removal tells of FailsOnce as well, although it was already switched off.
    CHECK(listener.told == "-FailsAlways-FailsOnce-Witness");
}
