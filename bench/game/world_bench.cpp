/*
 * Times the store of entities by itself: creating a map full of chips, moving ten thousand
 * entities by a step, and writing and reading a whole world. Creating and moving have plain
 * counterparts that use structs in a vector, and the difference shows what the entities cost. The
 * two benchmarks for saving share Grow, which fills their world before the timing begins.
 */
#include <benchmark/benchmark.h>

#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"

using namespace game;

namespace {

// Cells on each side of the map, which makes 160 * 160 = 25,600 chips.
constexpr int kSide = 160;

// The filters of the game's systems for map chips and people.
void AskAsSystemsDo(World& world) {
    using namespace ComponentType;
    const ComponentFilter filters[] = {
        Filter::And(MapChip, Seb, Image, Cell).Nor(Facility),
        Filter::And(Cell, Position),
        Filter::And(Cell, Position, Speed),
        Filter::And(Position, Speed),
        Filter::And(MapChip, Facility, Gatherable),
        Filter::And(Gatherable).Nor(MapChip),
        Filter::And(Gatherable, MapChip),
        Filter::And(Seb, Animation),
        Filter::And(ComponentType::Direction, Speed, Seb, Image),
        Filter::And(Cell, Seb, Construction, MapChipRect),
        Filter::And(Gauge, Image, Seb, Position, Cell),
        Filter::And(Button, Position, Seb),
        Filter::And(Trigger, Cell),
        Filter::And(Effect).Nor(Depth),
        Filter::And(Monster, Enemy),
        Filter::And(Human, Visitor),
    };
    // The results are dropped. The point is that the world has been asked for these subsets before
    // the chips are created.
    for (const ComponentFilter& filter : filters) world.GetSubSet(filter);
    for (int type = 0; type < Counts; type++) world.GetSubSet(type);
}

// Puts one chip on each cell, with 24 units to a cell: the chip of cell {3, 2} stands at x = 72, z
// = 48. Step divides by the same 24.
void MakeChips(World& world) {
    for (int yi = 0; yi < kSide; yi++)
        for (int xi = 0; xi < kSide; xi++)
            world.CreateEntity(EntityType::MapChip)
                .AddPosition({.x = float(xi * 24), .z = float(yi * 24)})
                .AddCell({.xi = xi, .yi = yi})
                .AddSeb({.res = 9, .id = 1, .layers = {0}})
                .AddImage({.texIds = {xi % 7}})
                .AddDepth({.extra = -1})
                .AddMapChip({.dataId = 4});
}

void CreateChips(benchmark::State& state) {
    World world("bench");
    for (auto _ : state) {
        // Asked again in each iteration, because the world was destroyed at the end of the last
        // one. This is part of the measured time.
        AskAsSystemsDo(world);
        MakeChips(world);
        state.PauseTiming();
        if (world.GetSubSet(ComponentType::Cell).count() != kSide * kSide)
            state.SkipWithError("chips are missing");
        // Emptied outside the timing. Otherwise the chips would pile up and the count above would
        // be 51,200 in the second iteration.
        world.Destroy();
        world.LateUpdate();
        state.ResumeTiming();
    }
}
BENCHMARK(CreateChips)->Unit(benchmark::kMillisecond);

// The same components that MakeChips adds, side by side. The chips below are filled in by
// position, so the order of the members must stay as it is there.
struct PlainChip {
    PositionComponent position;
    CellComponent cell;
    SebComponent seb;
    ImageComponent image;
    DepthComponent depth;
    MapChipComponent mapChip;
};

void CreateChipsPlain(benchmark::State& state) {
    for (auto _ : state) {
        // Created in each iteration and without reserving room, so the time includes the growth of
        // the vector and its release.
        std::vector<PlainChip> chips;
        for (int yi = 0; yi < kSide; yi++)
            for (int xi = 0; xi < kSide; xi++)
                chips.push_back({{.x = float(xi * 24), .z = float(yi * 24)},
                                 {.xi = xi, .yi = yi},
                                 {.res = 9, .id = 1, .layers = {0}},
                                 {.texIds = {xi % 7}},
                                 {.extra = -1},
                                 {.dataId = 4}});
        benchmark::DoNotOptimize(chips.data());
    }
}
BENCHMARK(CreateChipsPlain)->Unit(benchmark::kMillisecond);

constexpr int kPeople = 10000;

// One step: every entity moves, and its cell is updated.
void Step(PositionComponent& position, const SpeedComponent& speed, CellComponent& cell) {
    position.x += speed.vx;
    position.y += speed.vy;
    position.z += speed.vz;
    // The cell follows from the position just changed: x = 50 is column 2. The rows of the map run
    // along z, so yi comes from z and not from y.
    cell.xi = int(position.x) / 24;
    cell.yi = int(position.z) / 24;
}
// Spreads the entities without chance, so both variants start alike: number 3500 begins at x =
// 500, z = 1500.
PositionComponent StartOf(int i) { return {.x = float(i % 3000), .z = float(i % 2000)}; }
// Gives speeds from -2 to 2 along x and from -1 to 1 along z. Some entities stand still, such as
// number 7.
SpeedComponent SpeedOf(int i) { return {.vx = float(i % 5 - 2), .vz = float(i % 3 - 1)}; }

void WalkEntities(benchmark::State& state) {
    World world("bench");
    for (int i = 0; i < kPeople; i++)
        world.CreateEntity().AddPosition(StartOf(i)).AddCell({}).AddSpeed(SpeedOf(i));
    // Fetched once before the loop, so that only the walk through the subset is timed and not the
    // search for it.
    Subset& people = world.GetSubSet(
        Filter::And(ComponentType::Position, ComponentType::Speed, ComponentType::Cell));
    for (auto _ : state)
        people.Each([](Entity&, PositionComponent& position, SpeedComponent& speed,
                       CellComponent& cell) { Step(position, speed, cell); });
}
BENCHMARK(WalkEntities)->Unit(benchmark::kMicrosecond);

void WalkEntitiesPlain(benchmark::State& state) {
    struct Person {
        PositionComponent position;
        SpeedComponent speed;
        CellComponent cell;
    };
    std::vector<Person> people;
    for (int i = 0; i < kPeople; i++) people.push_back({StartOf(i), SpeedOf(i), {}});
    for (auto _ : state) {
        for (Person& person : people) Step(person.position, person.speed, person.cell);
        // Makes the compiler treat the moved people as used, so it cannot leave out the work.
        benchmark::DoNotOptimize(people.data());
    }
}
BENCHMARK(WalkEntitiesPlain)->Unit(benchmark::kMicrosecond);

// The only record that the map chips of this benchmark use.
void MakeGroundRecord() {
    List<std::unique_ptr<BaseData>> records;
    records.push_back(std::make_unique<MapChipData>());
    // Must be the number that MakeChips gives as dataId, or the chips would refer to a record that
    // is not there.
    records.back()->id = 4;
    Data::mapChipData.Set(std::move(records));
}

// A large realm: 3,000 people and monsters, and 8,000 map chips that the player has changed.
void Grow(World& world) {
    MakeGroundRecord();
    MakeChips(world);
    // Takes the flag that keeps an entity out of the save from every third id, which is about
    // 8,500 of the 25,600 chips.
    for (Entity& chip : world.GetSubSet(ComponentType::MapChip))
        if (chip.id() % 3 == 0) chip.Off(Entity::FLAG_NOT_SERIALIZE);
    // The lists, names and scripts are filled so that saving also has to deal with data of varying
    // length.
    for (int i = 0; i < 3000; i++)
        world.CreateEntity()
            .AddPosition(StartOf(i))
            .AddCell({})
            .AddDepth({.extra = 20})
            .AddImage({.texIds = List<int>(14), .resIds = List<int>(14)})
            .AddSeb({.res = 11, .id = 9})
            .AddSpeed(SpeedOf(i))
            .AddAnimation({})
            .AddDirection({})
            .AddHuman({.imgIds = List<int>(17), .name = "山田たろう"})
            .AddAI({.scripts = std::deque<Command>(4, {0, 0, 0, 0, 0, 0}),
                    .bi = {{BKI::BIRTHPLACE_XI, 5}}})
            .AddEquip({})
            .AddResident({});
}

void SnapshotWorld(benchmark::State& state) {
    World world("bench");
    Grow(world);
    size_t size = 0;
    for (auto _ : state) {
        // Run before Serialize so that the entities to be saved are up to date. It is timed, as
        // part of the price of a snapshot.
        world.entityManager().UpdateSerializationEntities();
        // A new stream each time, so that the size is that of one snapshot and not of all
        // together.
        OutputStream out;
        world.Serialize(out);
        size = out.Size();
    }
    state.counters["bytes"] = double(size);
}
BENCHMARK(SnapshotWorld)->Unit(benchmark::kMillisecond);

void LoadWorld(benchmark::State& state) {
    World world("bench");
    Grow(world);
    // One save is made before the loop, and each iteration reads these same bytes.
    world.entityManager().UpdateSerializationEntities();
    OutputStream out;
    world.Serialize(out);
    for (auto _ : state) {
        state.PauseTiming();
        // The world is emptied untimed, so that loading does not meet the entities of the
        // iteration before.
        world.Destroy();
        world.LateUpdate();
        state.ResumeTiming();
        // Getting the bytes out of the stream is within the timing, together with the reading
        // itself.
        InputStream in(out.ToByteArray());
        world.Deserialize(in);
    }
}
BENCHMARK(LoadWorld)->Unit(benchmark::kMillisecond);

}  // namespace
