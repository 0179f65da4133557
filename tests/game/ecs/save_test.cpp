#include <doctest/doctest.h>

#include <random>

#include "base/errors.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/systems.h"
#include "game/ecs/world.h"

using namespace game;

namespace {

// Puts something into every saved field, as far as its width allows.
class Filler {
  public:
    explicit Filler(World& world) : world_(world) {}

    template <class... Field>
    void operator()(Field&&... fields) {
        (Fill(fields), ...);
    }
    void Count(auto& list) { list.resize(3); }
    void Expect(bool, const char*) {}
    static constexpr int version() { return AppData::LAST_SAVEDATA_VERSION; }

  private:
    template <Number T>
    void Fill(T& value) {
        value = T(1 + random_() % 100);
    }
    void Fill(bool& value) { value = random_() % 2; }
    void Fill(std::string& value) { value = fmt::format("名{}", random_()); }
    void Fill(Entity*& value) { value = world_.GetEntity(random_() % 5); }  // one is missing
    template <Record T>
    void Fill(T& record) {
        record.Saved(*this);
    }
    void Fill(Vector2D<int>& v) { (*this)(v.x, v.y); }
    void Fill(Vector3& v) { (*this)(v.x, v.y, v.z); }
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
        number.value = Narrow(random_());
    }
    template <class Narrow, class Values>
    void Fill(NarrowInts<Narrow, Values> numbers) {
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
        shared.pointer = std::make_shared<typename T::element_type>();
        Fill(*shared.pointer);
    }

    World& world_;
    std::mt19937 random_{11};
};

template <class T>
Bytes Saved(T record) {
    SaveWriter out;
    out(record);
    return out.bytes();
}

Bytes Save(World& world) {
    world.entityManager().UpdateSerializationEntities();
    OutputStream out;
    world.Serialize(out);
    return out.ToByteArray();
}

void Load(World& world, const Bytes& bytes) {
    world.Destroy();
    InputStream in(bytes);
    world.Deserialize(in);
    CHECK(in.Available() == 0);
}

// People and things that know each other, before and after them in the save.
void Populate(World& world) {
    Filler fill(world);
    for (int i = 0; i < 4; i++) world.CreateEntity();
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
    CHECK(Saved(ColorComponent{10, 20, 30, 200}) == Bytes{200, 10, 20, 30});
    CHECK(Saved(BattleComponent{}) == Bytes{1, 0, 0, 0, 0, 1, 0, 0, 0, 0});
    CHECK(Saved(ParameterComponent{}) == Bytes{0, 1, 0, 0, 0, 0});
    CHECK(Saved(PositionComponent{}).size() == 25);
    CHECK(Saved(PositionComponent{.parent = entity}).size() == 33);
    CHECK(Saved(EggComponent{}).size() == 24);
    CHECK(Saved(ModifyAnimationComponent{}).size() == 32);
    CHECK(Saved(CellComponent{-1, 2}) == Bytes{255, 255, 0, 2, 0, 1, 0, 0, 0, 0});

    entity->AddPosition({}).AddCell({});
    SaveWriter out;
    entity->SerializeComponents(out);
    const Bytes& bytes = out.bytes();
    CHECK(bytes.size() == 1 + 52 + 25 + 10);
    CHECK(bytes[0] == 52);
    CHECK(bytes[1] == 1);
    CHECK(bytes[1 + 1 + 25 + 4] == 1);
}

TEST_CASE("a world is saved, emptied, loaded and saved to the same bytes") {
    World world("test");
    Populate(world);
    Bytes first = Save(world);
    Load(world, first);
    CHECK(world.isLoaded());
    CHECK(Save(world) == first);
    CHECK(world.camera() == nullptr);  // is never saved
    CHECK(world.CreateEntity().id() == 4 + 52 + 1);

    // A second load in the same run, with old pointers around.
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
    CHECK(world.systemManager().Count() == 94);
    CHECK(Save(world) == first);
}

TEST_CASE("a damaged save ends in an error") {
    World world("test");
    Populate(world);
    Bytes bytes = Save(world);
    auto fails = [&](Bytes damaged) {
        world.Destroy();
        InputStream in(damaged);
        CHECK_THROWS_AS(world.Deserialize(in), MorvoException);
    };
    for (size_t length = 0; length < bytes.size(); length += 1 + length / 50)
        fails(Bytes(bytes.begin(), bytes.begin() + ptrdiff_t(length)));

    size_t row = 8 + 4;  // next id, number of entities
    Bytes damaged = bytes;
    damaged[row] = 9;
    fails(damaged);  // an unknown kind of entity
    damaged = bytes;
    damaged[row + 10 + 8] = damaged[row + 8];
    fails(damaged);  // two entities with one id

    // Whatever else a broken byte does, it does not end the program.
    std::mt19937 random(3);
    for (int i = 0; i < 300; i++) {
        damaged = bytes;
        damaged[random() % bytes.size()] ^= uint8_t(1 + random() % 255);
        world.Destroy();
        InputStream in(damaged);
        try {
            world.Deserialize(in);
        } catch (const std::exception&) {
        }
    }
}
