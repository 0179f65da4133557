/*
 * Checks that components, entities, worlds and systems come back unchanged from their saved bytes,
 * and that incomplete or contradictory bytes cause exceptions. A Filler visits the fields of a
 * component through its Saved() method, so a field listed there is filled as well. Round trips are
 * judged by saving again and comparing the bytes, so components need no comparison of their own.
 * GAME_COMPONENTS expands a check for each component type, while fixed bytes and sums hold the
 * format itself in place.
 */
#include <doctest/doctest.h>

#include <random>

#include "base/errors.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/ecs/components/former_layouts.h"
#include "game/ecs/entity_util.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"
#include "game/program/systems.h"
#include "io/checksum.h"

using namespace game;

namespace {

// Sets every saved field to a random value that fits.
class Filler {
  public:
    explicit Filler(World& world) : world_(world) {}

    // The comma fold fills the fields from left to right, so the random numbers are always drawn
    // in the same order.
    template <class... Field>
    void operator()(Field&&... fields) {
        (Fill(fields), ...);
    }
    void Count(auto& list) { list.resize(3); }
    // Reports the version that the writer uses, so that a component offers the Filler its current
    // layout.
    static int version() { return SaveWriter::version(); }

  private:
    template <Number T>
    void Fill(T& value) {
        // Values from 1 to 100 fit even into a signed byte, and none is zero, so a field that is
        // forgotten when loading stands out.
        value = T(1 + random_() % 100);
    }
    void Fill(bool& value) { value = random_() % 2; }
    // The prefix takes several bytes in UTF-8, so a length counted in characters would not match.
    void Fill(std::string& value) { value = fmt::format("名{}", random_()); }
    void Fill(Entity*& value) { value = world_.GetEntity(random_() % 5); }  // one is missing
    template <Record T>
    void Fill(T& record) {
        // A record hands its own fields back to this object, so nested records are filled to any
        // depth.
        record.Saved(*this);
    }
    void Fill(Vector2D<int>& v) { (*this)(v.x, v.y); }
    void Fill(Vector3& v) { (*this)(v.x, v.y, v.z); }
    void Fill(Command& command) { command = {SCR_WAIT, int(random_() % 9), 0}; }
    void Fill(InvokingSkill& skill) { (*this)(skill.DataId, skill.RemainingUseCount); }
    void Fill(TreasureResult& r) { (*this)(r.Info.DataType, r.Info.DataId, r.Num); }
    void Fill(ParamSet& params) { params.Add(3, 4, 5).Add(10, -7, 8); }
    template <class T>
    void Fill(List<T>& list) {
        list.resize(3);
        for (T& item : list) Fill(item);
    }
    template <class T>
    void Fill(std::deque<T>& list) {
        list.resize(3);
        for (T& item : list) Fill(item);
    }
    template <class T>
    void Fill(std::optional<T>& list) {
        Fill(list.emplace());
    }
    template <class T>
    void Fill(OrderedSet<T>& set) {
        for (int i = 0; i < 4; i++) {
            T item;
            Fill(item);
            set.Add(item);
        }
    }
    template <class Narrow>
    void Fill(NarrowInt<Narrow> number) {
        // The number is cut to the narrow type in which it is saved. A wider one would not survive
        // the round trip.
        number.value = Narrow(random_());
    }
    template <class Narrow, class Values>
    void Fill(NarrowInts<Narrow, Values> numbers) {
        // Between 0 and 5 values, so an empty list can occur too.
        numbers.values.resize(random_() % 6);
        for (auto& value : numbers.values) value = Narrow(random_());
    }
    template <class T>
    void Fill(Optional<T> optional) {
        Fill(optional.record);
    }
    template <class T>
    void Fill(Optionals<T> optionals) {
        Fill(optionals.records);
    }
    template <class T>
    void Fill(Shared<T> shared) {
        // The object has to exist before its fields can be filled.
        shared.pointer = std::make_shared<typename T::element_type>();
        Fill(*shared.pointer);
    }

    World& world_;
    // The fixed seed gives the same values in each run. The sums in kSums depend on it.
    std::mt19937 random_{11};
};

template <class T>
Bytes Saved(T record) {
    SaveWriter out;
    out(record);
    return out.bytes();
}

Bytes Save(World& world) {
    // The list of entities to be saved is brought up to date before the world is written.
    world.entityManager().UpdateSerializationEntities();
    OutputStream out;
    world.Serialize(out);
    return out.ToByteArray();
}

void Load(World& world, const Bytes& bytes) {
    world.Destroy();
    InputStream in(bytes);
    world.Deserialize(in);
    // Bytes left over would mean that less was read than was written, even if nothing had failed.
    CHECK(in.Available() == 0);
}

// Entities that refer to each other, forwards and backwards in the save.
void Populate(World& world) {
    Filler fill(world);
    for (int i = 0; i < 4; i++) world.CreateEntity();
    // Adds each component twice: to one of the first four entities and to a new one. The count
    // grows by one each time, so 4, 5, 6 and 7 entities select the ids 0, 1, 2 and 3, and then it
    // starts again.
    auto add = [&]<class T>(T, Entity& (Entity::*attach)(T)) {
        T component;
        component.Saved(fill);
        (world.GetEntity(int(world.entityManager().entitiesCount()) % 4)->*attach)(component);
        (world.CreateEntity().*attach)(std::move(component));
    };
#define X(type, accessor, has, name) add(type##Component(), &Entity::Add##name);
    GAME_COMPONENTS(X)
#undef X
    world.CreateCamera();
}

}  // namespace

TEST_CASE("every component reads what it has written") {
    World world("test");
    for (int i = 0; i < 4; i++) world.CreateEntity();
    Filler fill(world);
    auto check = [&]<class T>(const char* name, T filled) {
        CAPTURE(name);
        filled.Saved(fill);
        Bytes bytes = Saved(filled);
        T loaded;
        SaveReader in(bytes, world);
        in(loaded);
        CHECK(in.position() == bytes.size());
        CHECK(Saved(loaded) == bytes);
        // Tries each shorter length, from nothing at all to one byte too few. A component without
        // saved data has no such length and skips the loop.
        for (size_t length = 0; length < bytes.size(); length++) {
            SaveReader cut({bytes.data(), length}, world);
            CHECK_THROWS_AS(cut(loaded), EOFException);
        }
    };
#define X(type, ...) check(#type, type##Component());
    GAME_COMPONENTS(X)
#undef X
}

TEST_CASE("the saved layout") {
    World world("test");
    Entity* entity = &world.CreateEntity();
    CHECK(Saved(EquipComponent{{3, 0, 12, 40, 7}}) == Bytes{5, 0, 3, 0, 0, 0, 12, 0, 40, 0, 7});
    // The fourth value, 200, is written first, before the other three.
    CHECK(Saved(ColorComponent{10, 20, 30, 200}) == Bytes{200, 10, 20, 30});
    CHECK(Saved(BattleComponent{}) == Bytes{1, 0, 0, 0, 0, 1, 0, 0, 0, 0});
    CHECK(Saved(ParameterComponent{}) == Bytes{0, 1, 0, 0, 0, 0});
    CHECK(Saved(PositionComponent{}).size() == 25);
    // A reference to a parent adds eight bytes, and without a parent they are left out.
    CHECK(Saved(PositionComponent{.parent = entity}).size() == 33);
    CHECK(Saved(EggComponent{}).size() == 24);
    CHECK(Saved(ModifyAnimationComponent{}).size() == 32);
    // The -1 is saved in two bytes as 255, 255.
    CHECK(Saved(CellComponent{-1, 2}) == Bytes{255, 255, 0, 2, 0, 1, 0, 0, 0, 0});

    entity->AddPosition({}).AddCell({});
    SaveWriter out;
    entity->SerializeComponents(out);
    const Bytes& bytes = out.bytes();
    // One byte holds the number of component types, then each of the 52 types has a flag byte, and
    // the present components add 25 and 10 bytes.
    CHECK(bytes.size() == 1 + 52 + 25 + 10);
    CHECK(bytes[0] == 52);
    CHECK(bytes[1] == 1);
    // The data of a component directly follows its flag. After the count, the flag of Position and
    // its 25 bytes come the flags of Speed, Seb, Camera and Depth, so index 31 is the flag of
    // Cell.
    CHECK(bytes[1 + 1 + 25 + 4] == 1);
}

// The current version can always read its own saves, so only this test notices a change of the
// format. If it fails, add a name to save_version.h and write the new sum here.
TEST_CASE("the saved format of a component changes only with the version") {
    // The table is indexed by ComponentType, so its rows must stay in the order of the types.
    constexpr uint32_t kSums[ComponentType::Counts] = {
        0x76f24108,  // Position
        0x834e9d09,  // Speed
        0x9010e7d1,  // Seb
        0xc15eb94d,  // Camera
        0xace99985,  // Depth
        0x6ddcfbb3,  // Cell
        0xb7b73dd4,  // Color
        0xbaaa5a37,  // Image
        0x00000000,  // Visible
        0x4a994a79,  // Equip
        0x39a0302b,  // Stock
        0xace99985,  // MapChip
        0xf3e367a7,  // Animation
        0x3933c789,  // Map
        0x76d32be0,  // Direction
        0x00000000,  // SyncAnimation
        0xec3f2fe0,  // Land
        0xe2b3c59a,  // Resident
        0x3874d206,  // Human
        0x08210db6,  // ModifyAnimation
        0x798cfd23,  // Monster
        0xc8f939d2,  // Button
        0x2c970eb5,  // MapChipRect
        0x80477d96,  // Town
        0x3ea83b88,  // Construction
        0x77aad2e8,  // Queue
        0xd73bfc49,  // Fukidashi
        0xb170c937,  // Gauge
        0xa6e1a279,  // AI
        0xace99985,  // Material
        0x00000000,  // Invisible
        0xf3e367a7,  // Product
        0x24443629,  // Garbage
        0xaf4322c4,  // Parameter
        0xb40b3348,  // Block
        0xa91d4e54,  // Area
        0xc74ebe9c,  // Enemy
        0x6fcc5c16,  // Battle
        0x3be06870,  // Effect
        0x55f0ac7d,  // Projectile
        0x24443629,  // Ostrel
        0x7dea3b5e,  // Visitor
        0x43079fd3,  // Mining
        0x14f2add9,  // Facility
        0x0de0cffd,  // Treasure
        0xa2e3473e,  // Trigger
        0x24443629,  // Attack
        0x794b5200,  // Gatherable
        0x880c875b,  // OwnerPlayer
        0x00000000,  // Ally
        0xbfa97f6e,  // Egg
        0x0a26c1a4,  // Skill
    };
    World world("test");
    for (int i = 0; i < 4; i++) world.CreateEntity();
    std::string changed;
    auto check = [&]<class T>(int type, const char* name, T component) {
        // A new Filler for each component starts the random numbers afresh, so a change in one
        // component leaves the sums of the others alone.
        Filler fill(world);
        component.Saved(fill);
        auto sum = uint32_t(CRC64::GetValue(Saved(component)));
        // Changes are collected as finished table rows instead of stopping at the first, so one
        // run gives the lines to copy.
        if (sum != kSums[type]) changed += fmt::format("0x{:08x},  // {}\n", sum, name);
    };
#define X(type, ...) check(ComponentType::type, #type, type##Component());
    GAME_COMPONENTS(X)
#undef X
    CHECK(changed == "");
}

TEST_CASE("a world is saved, emptied, loaded and saved to the same bytes") {
    World world("test");
    Populate(world);
    Bytes first = Save(world);
    Load(world, first);
    CHECK(world.isLoaded());
    CHECK(Save(world) == first);
    CHECK(world.camera() == nullptr);  // is never saved
    // Ids start at 0. Four entities, one for each of the 52 component types and the camera have
    // used 0 to 56, so the next is 57. The loaded world goes on from there, although the camera
    // itself is missing.
    CHECK(world.CreateEntity().id() == 4 + 52 + 1);

    // A second load in the same run, while old pointers exist.
    Entity* old = world.GetEntity(0);
    Load(world, first);
    CHECK(!IsAlive(old));
    CHECK(Save(world) == first);
}

TEST_CASE("all systems of the realm read what they have written") {
    World world("Main");
    Systems::CreateSystems(world);
    Bytes first = Save(world);
    Load(world, first);
    CHECK(Save(world) == first);

    // If data is missing, the error names the system that has noticed it.
    first.pop_back();
    CHECK_THROWS_WITH(Load(world, first), doctest::Contains("System: request["));
}

TEST_CASE("a damaged save causes an error") {
    World world("test");
    Populate(world);
    Bytes bytes = Save(world);
    auto fails = [&](Bytes damaged) {
        world.Destroy();
        InputStream in(damaged);
        CHECK_THROWS_AS(world.Deserialize(in), MorvoException);
    };
    // Each length is tried up to 50, and then the steps grow by about two percent, which keeps the
    // number of loads small for a long save.
    for (size_t length = 0; length < bytes.size(); length += 1 + length / 50)
        fails(Bytes(bytes.begin(), bytes.begin() + ptrdiff_t(length)));

    size_t row = 8 + 4;  // next id, number of entities
    Bytes damaged = bytes;
    damaged[row] = 9;
    fails(damaged);  // an unknown kind of entity
    damaged = bytes;
    // The rows are ten bytes long, and the byte at offset 8 tells the first two ids apart. Copying
    // it gives the second entity the id of the first.
    damaged[row + 10 + 8] = damaged[row + 8];
    fails(damaged);  // two entities with the same id

    // Any other damaged byte must not end the program.
    std::mt19937 random(3);
    for (int i = 0; i < 300; i++) {
        damaged = bytes;
        // The XOR value lies between 1 and 255 and is never 0, so the chosen byte really changes.
        damaged[random() % bytes.size()] ^= uint8_t(1 + random() % 255);
        world.Destroy();
        InputStream in(damaged);
        // The load may succeed or throw, as some changes still give a readable save. Each round
        // begins with Destroy(), which removes what a broken load has left.
        try {
            world.Deserialize(in);
        } catch (const std::exception&) {
        }
    }
}

TEST_CASE("entities and components can be saved one by one") {
    World world("none");
    Entity *a = &world.CreateEntity(), *b = &world.CreateEntity();
    SaveWriter out;
    EntityUtil::SerializeEntityRef(out, b);
    EntityUtil::SerializeEntityRef(out, nullptr);
    EntityUtil::SerializeEntityList(out, {a, b, a});
    EntityUtil::SerializeEntityRefArray(out, {});
    EntityUtil::SerializeEntityQueue(out, {b, a});
    OrderedSet<Entity*> set;
    // The entities are added against the order of their ids, to show that the set keeps the order
    // of insertion.
    set.Add(b), set.Add(a);
    EntityUtil::SerializeEntityHashSet(out, set);
    EntityUtil::SerializeEntityRefDoubleArray(out, {{a}, {}, {b, nullptr}});
    CellComponent cell{.xi = 7, .yi = -3};
    EntityUtil::SerializeComponent(out, ComponentType::Cell, &cell);

    // The calls below must follow the order of the calls that wrote the data, because each one
    // starts where the previous one has stopped.
    SaveReader in(out.bytes(), world);
    CHECK(EntityUtil::DeserializeEntityRef(in) == b);
    CHECK(EntityUtil::DeserializeEntityRef(in) == nullptr);
    CHECK(EntityUtil::DeserializeEntityList(in) == Entities{a, b, a});
    CHECK(EntityUtil::DeserializeEntityRefArray(in).empty());
    CHECK(EntityUtil::DeserializeEntityQueue(in) == std::deque<Entity*>{b, a});
    CHECK(std::ranges::equal(EntityUtil::DeserializeEntityHashSet(in), Entities{b, a}));
    CHECK(EntityUtil::DeserializeEntityRefDoubleArray(in) == List<Entities>{{a}, {}, {b, nullptr}});
    auto [type, component] = EntityUtil::DeserializeComponent(in);
    CHECK(type == ComponentType::Cell);
    CHECK(std::static_pointer_cast<CellComponent>(component)->yi == -3);
    CHECK(in.position() == out.bytes().size());

    for (int id = 0; id < ComponentType::Counts; id++) CHECK(ComponentFactory::Create(id));
    // Counts is one past the last valid type, so nothing is created for it.
    CHECK_FALSE(ComponentFactory::Create(ComponentType::Counts));
    world.Destroy();
}
