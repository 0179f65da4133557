/*
 * Registers a few classes under text names and then calls methods and reads or writes fields and
 * properties through these names. Instance members are looked up from an object, static ones from
 * a full class name. The last test does the same from a worker through PluginBase, which needs
 * Jobs::Update to run on the test's thread.
 */
#include "base/reflection_util.h"

#include <doctest/doctest.h>

#include "base/plugin_base.h"

using namespace morvo;

namespace {

struct House {
    // A virtual member is what lets typeid find the real class behind a House reference.
    virtual ~House() = default;
    int rooms = 2;
};
struct Tower : House {
    enum class Side { North, South };

    void SetHeight(int height) { height_ = height; }
    int Height() const { return height_; }
    int Climb(int steps) { return height_ += steps; }
    std::string Climb(const std::string& who) { return who + " climbs"; }
    static int Count(int a, int b) { return a + b; }
    static inline int built = 7;

  private:
    int height_ = 10;
};

// Each test calls this so that it can run alone; registering the same class again therefore has to
// work.
void AddTypes() {
    ReflectionUtil::Add<House>("town.House").Field("rooms", &House::rooms);
    // Climb has two overloads, so its signature is spelled out to select which address is taken.
    // Count has only one and needs no help.
    ReflectionUtil::Add<Tower>("town.Tower")
        .BasedOn<House>()
        .Method<int, int>("Climb", &Tower::Climb)
        .Method<std::string, const std::string&>("Climb", &Tower::Climb)
        .Method("Count", &Tower::Count)
        .Field("built", &Tower::built)
        .Property("Height", &Tower::Height, &Tower::SetHeight);
    // The nested type is registered with "+", yet the tests also find it with a dot.
    ReflectionUtil::AddEnum<Tower::Side>("town.Tower+Side");
}

}  // namespace

TEST_CASE("members are found by their names") {
    AddTypes();
    Tower tower;
    House& house = tower;  // the class of the object counts, not that of the reference
    // The type of the argument selects the overload: 10 + 5 = 15.
    CHECK(ReflectionUtil::Invoke<int>(house, "Climb", 5) == 15);
    // A signature in the name selects it explicitly, and the literal "Ann" is accepted for a
    // string.
    CHECK(ReflectionUtil::Invoke<std::string>(house, "Climb(string)", "Ann") == "Ann climbs");
    CHECK(ReflectionUtil::Invoke<int>("town.Tower", "Count", 2, 3) == 5);
    ReflectionUtil::SetValue(house, "Height", 3);  // there is no such field, but a property
    CHECK(ReflectionUtil::GetValue<int>(house, "Height") == 3);
    ReflectionUtil::SetValue("town.Tower", "built", 8);
    CHECK(Tower::built == 8);
    CHECK(ReflectionUtil::GetType("town.Tower.Side").FullName == "town.Tower+Side");
    CHECK(ReflectionUtil::GetEnum<Tower::Side>("town.Tower.Side", 1) == Tower::Side::South);

    // House itself is not among the types based on it.
    auto based = AssemblyUtil::FindTypesBasedOn<House>();
    REQUIRE(based.size() == 1);
    CHECK(based[0]->FullName == "town.Tower");
}

TEST_CASE("an error contains the name that was not found") {
    AddTypes();
    Tower tower;
    // The message names the first part that is unknown: "sea" if nothing is registered there, the
    // class if "town" is known. 1.5 fits neither Climb, as it is not shortened to an int.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { ReflectionUtil::GetType("sea.Ship"); }, "DLLが見つかりません:sea"},
        {[] { ReflectionUtil::GetType("town.Gate"); }, "クラスが見つかりません:town.Gate"},
        {[&] { ReflectionUtil::Invoke(tower, "Fall", 1); },
         "メソッド名が見つかりません:town.Tower.Fall"},
        {[&] { ReflectionUtil::Invoke(tower, "Climb", 1.5); },
         "メソッド名が見つかりません:town.Tower.Climb"},
        {[&] { ReflectionUtil::GetValue<int>(tower, "age"); },
         "プロパティ名が見つかりません:town.Tower.age"},
        {[] { ReflectionUtil::GetField("town.House", "age"); },
         "フィールド名が見つかりません:town.House.age"},
        {[] { ReflectionUtil::Invoke("town.Tower", "Climb", 1); },
         "a member of an object needs the object"},
    };
    for (const auto& [use, message] : cases) CHECK_THROWS_WITH(use(), message);
    // Without a dot there is nothing before the class name, and the error has another type.
    CHECK_THROWS_AS(ReflectionUtil::GetType("Tower"), std::out_of_range);
}

TEST_CASE("a worker uses members on the UI thread") {
    AddTypes();
    Jobs::Init();
    // Static, so the fetch lambda can use it without a capture.
    static Tower tower;
    int height = 0;
    std::string error;
    JobHandle job = Start(Job<int>{
        .fetch =
            [] {
                // Carried out on the UI thread, so fetch only gets on while the loop below calls
                // Jobs::Update.
                PluginBase::Call<int>(tower, "Climb", 5);
                return PluginBase::Get<int>(tower, "Height");
            },
        .apply = [&](int result) { height = result; },
    });
    // The error travels from the lookup to the worker and from there to fail.
    JobHandle failing = Start(Job<int>{
        .fetch = [] { return PluginBase::GetStatic<int>("town.Tower", "age"); },
        .fail = [&](const std::exception& e) { error = e.what(); },
    });
    while (!job.IsDone() || !failing.IsDone()) Jobs::Update();
    CHECK(height == 15);
    CHECK(error == "プロパティ名が見つかりません:town.Tower.age");
    // Already on the UI thread, so it has to run at once: nobody would call Update while it
    // waited.
    CHECK(PluginBase::CallStatic<int>("town.Tower", "Count", 1, 1) == 2);
    Jobs::Finish();
}
