/*
 * Runs entities, subsets, events and systems of a World against expected results. Apart from the
 * check of the filter text, each case makes its own World, so ids and subsets start anew. The
 * usual path is that a case asks for a subset, connects a Listener to it, changes components of an
 * entity and then compares the members and the events told. Painter does the same for drawing,
 * with its letters going into a string that the whole process shares. One case compares the
 * subsets with a simple model over thousands of random steps.
 */
#include <doctest/doctest.h>

#include <fstream>
#include <random>

#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/filter_text.h"
#include "game/ecs/system_row.h"
#include "game/ecs/world.h"
#include "game/program/systems.h"
#include "graphics/graphics.h"

using namespace game;
using namespace game::ComponentType;

namespace {

// Painter appends its letter here, so the text is the order of drawing. It outlives a case, which
// therefore has to clear it before it draws.
std::string order;

// Stores the events that it gets.
struct Listener {
    // One text for each call, in the order of the calls. The cases compare the whole list, so a
    // surplus event fails as well as a lost one.
    std::vector<std::string> told;
    Entity* watched = nullptr;

    void Added(Entity*, int type, void*) { told.push_back(fmt::format("+{}", Names[type])); }
    void Removed(Entity*, int type, void*) { told.push_back(fmt::format("-{}", Names[type])); }
    // Both pointers are cast to PositionComponent whatever the type is. A subset with this handler
    // must therefore have no other component replaced while the handler listens.
    void Changed(Entity*, int type, void* former, void* component) {
        told.push_back(fmt::format("{} {} {}", Names[type],
                                   static_cast<PositionComponent*>(former)->x,
                                   static_cast<PositionComponent*>(component)->x));
    }
    // At this moment the entity must still be found by its id and still have its components. The
    // number of set bits shows how many there are.
    void Destroyed(const EntityDestroyedEventArgs& e) {
        CHECK(e.Entity->world().GetEntity(e.Entity->id()) == e.Entity);
        told.push_back(fmt::format("destroyed with {}", std::popcount(e.Entity->components())));
    }
    void Fail(Entity*, int, void*) { throw std::runtime_error("no"); }
};
using Told = std::vector<std::string>;

// Stores when it draws.
template <char name>
struct Painter : BaseSystem {
    using BaseSystem::BaseSystem;
    bool NeedsDrawDynamic() override { return true; }
    void DrawDynamic(Graphics&) override { order += name; }
    void Saved(auto&) {}
};

}  // namespace

TEST_CASE("components are added and removed, and the subsets change with them") {
    World world("test");
    Subset& subset = world.GetSubSet(Filter::And(Cell, Position).Nor(Invisible));
    // Equal filters share one subset. The order inside And counts, too: the next line gets another
    // subset although both filters match the same entities.
    CHECK(&subset == &world.GetSubSet(Filter::And(Cell, Position).Nor(Invisible)));
    CHECK(&subset != &world.GetSubSet(Filter::And(Position, Cell).Nor(Invisible)));
    // The text has the numbers of the types in the order given: Cell is 5, Position is 0 and
    // Invisible is 30.
    CHECK(subset.filter().ToString() == "And(5, 0).Nor(30)");

    Entity& entity = world.CreateEntity();
    entity.AddPosition({.x = 24}).AddCell({.xi = 1});
    // The entity joins only with its second component, as And needs both.
    CHECK(subset.entity() == &entity);
    CHECK(entity.position().x == 24);
    entity.AddPosition({.x = 48});  // there is already one
    CHECK(entity.position().x == 24);
    entity.AddInvisible();
    CHECK(subset.count() == 0);
    entity.RemoveInvisible();
    CHECK(subset.count() == 1);

    CHECK(entity.findHuman() == nullptr);
    CHECK_THROWS_WITH(entity.human(), "BaseEntity id : 0 has no Human");

    // A component that is added again has its default values.
    entity.AddAI({.state = 3, .nextState = 5});
    entity.RemoveAI().AddAI({.state = 1});
    CHECK(entity.ai().nextState == 0);

    // The second argument makes a draft. It gets both components that the filter asks for, yet the
    // count stays at 1 because a draft is no member.
    Entity& draft = world.CreateEntity(EntityType::Base, true);
    draft.AddPosition({}).AddCell({});
    CHECK(draft.isDraft());
    CHECK(subset.count() == 1);
    draft.Discard();
}

TEST_CASE("a component can be replaced without leaving any subset") {
    World world("test");
    Listener listener;
    Subset& walkers = world.GetSubSet(Filter::And(Position, Speed));
    walkers.OnEntityAdded<&Listener::Added>(&listener);
    walkers.OnEntityRemoved<&Listener::Removed>(&listener);
    walkers.OnEntityComponentChanged<&Listener::Changed>(&listener);
    Entity& entity = world.CreateEntity();
    entity.AddPosition({.x = 1}).AddSpeed({});
    // Reads the positions through Each, so a subset that still held the replaced component would
    // give 1 and not 5 after the change.
    auto sum = [&] {
        float x = 0;
        walkers.Each(
            [&](Entity&, PositionComponent& position, SpeedComponent&) { x += position.x; });
        return x;
    };
    CHECK(sum() == 1);
    entity.Change(PositionComponent{.x = 5});
    CHECK(sum() == 5);
    entity.Change(CellComponent{.xi = 3});  // there was none
    CHECK(entity.cell().xi == 3);
    // Position alone does not match, so the first event comes with Speed. Replacing Position gives
    // one event with the former and the new x, without a removal. Change on a type that the entity
    // lacks counts as an addition, and members report it even for Cell, which the filter does not
    // name.
    CHECK(listener.told == Told{"+Speed", "Position 1 5", "+Cell"});

    CHECK(entity.ContainsAll(Position, Cell));
    CHECK_FALSE(entity.ContainsAll(Position, Depth));
    CHECK(entity.ContainsAny(Depth, Cell));
    CHECK_FALSE(entity.ContainsAny(Depth));
    // With no types given, "all" is true and "any" is false.
    CHECK(entity.ContainsAll());
    CHECK_FALSE(entity.ContainsAny());
}

TEST_CASE("a map chip can only have some types of components") {
    World world("test");
    Entity& chip = world.CreateEntity(EntityType::MapChip);
    // Animation and Human are dropped without an error, and the chain goes on, so Depth after them
    // is still added.
    chip.AddMapChip({.dataId = 4}).AddAnimation({}).AddHuman({}).AddDepth({.extra = 7});
    CHECK(chip.Check(Entity::FLAG_NOT_SERIALIZE));
    CHECK(!chip.hasAnimation());
    CHECK(!chip.findHuman());
    CHECK(chip.depth().extra == 7);
    CHECK(chip.mapChip().SeekEmptyVisitingPointId(-1) == 0);
}

TEST_CASE("handlers get the events of a destruction in the right order") {
    World world("test");
    Listener listener;
    world.AddEventHandler<&Listener::Destroyed>(EventType::EntityDestroyed, &listener);
    Subset& subset = world.GetSubSet(Filter::Or(Position, Cell, Depth, MapChip));
    subset.OnEntityAdded<&Listener::Added>(&listener);
    subset.OnEntityRemoved<&Listener::Removed>(&listener);

    Entity& entity = world.CreateEntity();
    entity.AddCell({}).AddPosition({}).AddSpeed({});
    CHECK(listener.told == Told{"+Cell", "+Position", "+Speed"});

    // Position is removed first. The entity stays a member because of its cell, until that is
    // removed, too.
    listener.told.clear();
    entity.Destroy();
    // While the entity still matches, a subset calls its Added handlers for a removed component,
    // too. That is why Position and Speed appear with a plus. Cell is the last one that the filter
    // accepts, so only its removal gives a minus.
    CHECK(listener.told == Told{"destroyed with 3", "+Position", "+Speed", "-Cell"});
    CHECK(!IsAlive(&entity));
    CHECK(world.GetEntity(entity.id()) == nullptr);
    CHECK(entity.findPosition() == nullptr);
    // A second Destroy does nothing: the list keeps its four events.
    entity.Destroy();
    CHECK(listener.told.size() == 4);

    listener.told.clear();
    Entity& chip = world.CreateEntity(EntityType::MapChip);
    chip.AddPosition({}).AddDepth({}).AddMapChip({});
    // Drops the events of the three additions, so that the list holds the destruction only.
    listener.told.clear();
    chip.Destroy();
    // Here MapChip goes first and Position second. Depth is the last match, so its removal takes
    // the chip out of the subset.
    CHECK(listener.told == Told{"destroyed with 3", "+MapChip", "+Position", "-Depth"});
}

TEST_CASE("destroyed pictures use no memory, and their pointers can still be asked") {
    constexpr int kPage = 4096, kMany = 300'000;
    World world("test");
    Entity& kept = world.CreatePicture();
    kept.AddPosition({}).Destroy();
    // Creates and destroys pictures, with a LateUpdate after each hundred, then returns the
    // resident memory in pages. That is the second number in /proc/self/statm, which exists on
    // Linux only.
    auto pass = [&](int num) {
        for (int i = 1; i <= num; i++) {
            world.CreatePicture().AddPosition({}).Destroy();
            if (i % 100 == 0) world.LateUpdate();
        }
        long size = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> size >> resident;
        return resident;
    };
    // A first pass of 30,000 pictures lets the memory reach its usual size, so that the second
    // pass measures growth only.
    long before = pass(kMany / 10);
    // The growth must stay below a third of what 300,000 entities would take. If an Entity had 100
    // bytes, the limit would be 10,000,000 bytes, or about 2,441 pages.
    CHECK((pass(kMany) - before) * kPage < kMany * long(sizeof(Entity)) / 3);
    // This picture was destroyed before 330,000 others came and went. Its address must still be
    // readable and must not show one of the later pictures.
    CHECK(!IsAlive(&kept));
    CHECK(kept.id() == -1);
    CHECK(kept.findPosition() == nullptr);
    CHECK_THROWS_WITH(kept.position(), "BaseEntity id : -1 has no Position: it was destroyed");
}

TEST_CASE("an entity is destroyed even if a handler throws") {
    World world("test");
    Listener listener;
    // A type alone and And with that type are the same filter. The third subset is asked for
    // through Or, to see whether the removal gets there although a handler of the first one
    // throws.
    Subset& first = world.GetSubSet(Position);
    Subset& second = world.GetSubSet(Filter::And(Position));
    Subset& third = world.GetSubSet(Filter::Or(Position));
    CHECK(&first == &second);
    Entity& entity = world.CreateEntity();
    entity.AddPosition({}).AddSpeed({});
    first.OnEntityRemoved<&Listener::Fail>(&listener);
    // The exception reaches the caller, but the entity must be gone from the subsets and from the
    // manager by then.
    CHECK_THROWS_WITH(entity.Destroy(), "no");
    CHECK(entity.isDestroyed());
    CHECK(entity.components() == 0);
    CHECK(third.count() == 0);
    CHECK(world.entityManager().entitiesCount() == 0);
}

TEST_CASE("entities can be added and removed during a loop over their subset") {
    World world("test");
    Subset& subset = world.GetSubSet(Position);
    for (int i = 0; i < 4; i++) world.CreateEntity().AddPosition({.x = float(i)});
    std::vector<float> met;
    for (Entity& entity : subset) {
        float x = entity.position().x;
        met.push_back(x);
        if (x == 0) {
            // Ids count from 0 in a new world, so entity 2 is the one with x = 2. It has not been
            // met yet and must be skipped.
            world.GetEntity(2)->Destroy();
            world.CreateEntity().AddPosition({.x = 9});
        }
        if (x == 1) entity.Destroy();
    }
    // At 0, entity 2 goes and the one with 9 joins at the end. At 1, the current entity goes, and
    // the loop still finds 3 next and then 9.
    CHECK(met == std::vector<float>{0, 1, 3, 9});
}

// Thousands of random changes, compared with a search through all entities each time.
TEST_CASE("subsets contain the same entities as a search through all of them") {
    World world("test");
    // The seed is fixed, so a failure comes back at the same step.
    std::mt19937 random(7);
    auto pick = [&](int n) { return int(random() % unsigned(n)); };
    const int types[] = {Position, Cell, Depth, Invisible, MapChip, Human};
    // Toggles a component: removes it if it is there, otherwise adds it with default values.
    auto change = [&](Entity& entity, int type) {
        if (entity.Contains(type)) return void(entity.Remove(type));
        if (type == Position) entity.AddPosition({});
        if (type == Cell) entity.AddCell({});
        if (type == Depth) entity.AddDepth({});
        if (type == Invisible) entity.AddInvisible();
        if (type == MapChip) entity.AddMapChip({});
        if (type == Human) entity.AddHuman({});
    };

    const ComponentFilter filters[] = {
        Filter::And(Position), Filter::And(Position, Cell).Nor(Invisible), Filter::Or(Cell, Depth),
        Filter::And(MapChip).Or(Depth, Invisible), Filter::And(Human).Nor(Cell)};
    std::vector<Subset*> subsets;
    // The expected members of each subset, in the order in which they joined.
    std::vector<std::vector<Entity*>> model(std::size(filters));
    std::vector<Entity*> alive;
    for (int step = 0; step < 20000; step++) {
        // One subset is added at each of the steps 0, 400, 800, 1200 and 1600. The later ones have
        // to take in entities that already exist.
        if (step % 400 == 0 && subsets.size() < std::size(filters))  // some are created later
            subsets.push_back(&world.GetSubSet(filters[subsets.size()]));
        // About one step in twenty creates an entity and one in twenty destroys one. The others
        // toggle a component. Below five entities, a step creates one in any case.
        int what = pick(20);
        if (what == 0 || alive.size() < 5)
            alive.push_back(&world.CreateEntity(pick(2)));
        else if (what == 1)
            alive[pick(int(alive.size()))]->Destroy(), std::erase_if(alive, IsNullOrDestroyed);
        else
            change(*alive[pick(int(alive.size()))], types[pick(6)]);
        if (what == 2) world.LateUpdate();

        for (size_t i = 0; i < subsets.size(); i++) {
            // A destroyed entity has no components, so no filter matches it and it leaves the
            // model here, in the same step. Its pointer is still read once for that.
            std::erase_if(model[i],
                          [&](Entity* e) { return !filters[i].Matches(e->components()); });
            for (Entity* e : alive)
                if (filters[i].Matches(e->components()) &&
                    std::ranges::find(model[i], e) == model[i].end())
                    model[i].push_back(e);
            Entities members = subsets[i]->ToList();
            CAPTURE(step);
            CAPTURE(i);
            // Compares the order as well. An entity that leaves and comes back has to be at the
            // end, as in the model.
            REQUIRE(std::ranges::equal(members, model[i]));
            REQUIRE(subsets[i]->count() == int(model[i].size()));
        }
    }
}

TEST_CASE("a world of any name can have the systems of another") {
    World named("Airship"), other("none");
    Systems::CreateSystems(named);
    Systems::CreateSystems(other);
    // CreateSystems goes by the name of the world, and "none" gets nothing. CreateAirShipSystems
    // does not look at the name.
    CHECK(other.systemManager().Count() == 0);
    Systems::CreateAirShipSystems(other);
    CHECK(other.systemManager().Count() == named.systemManager().Count());
    // Without this number, two empty worlds would pass the comparison above.
    CHECK(other.systemManager().Count() == 2);
}

TEST_CASE("a system that is added later draws below those on top") {
    static constexpr SystemRow kRows[] = {PausableOnTop<Painter<'a'>>, On<Painter<'b'>>,
                                          On<Painter<'c'>>};
    World world("test");
    for (const SystemRow& row : kRows) AddSystem(world, row);
    Graphics g;
    order.clear();
    world.systemManager().DynamicDraw(g);
    // Painter a was added first but is on top, so it draws last. Painters b and c keep the order
    // in which they were added.
    CHECK(order == "bca");
}

TEST_CASE("a filter returns the names of its components") {
    // The filter's own ToString gives the numbers of the types, while this function gives their
    // names.
    CHECK(game::ToString(Filter::And(Cell, Position).Nor(Invisible)) ==
          "And(Cell, Position).Nor(Invisible)");
}
