/*
 * Checks containers and list functions for what callers can rely on: order, the answer for a
 * missing item, and changes during a loop. Orders are gathered in a string and compared as a
 * whole. Searches take a member such as &Sheep::name to say what is compared, and work on lists of
 * objects and of pointers. Random keeps a shared state, which Seed sets back.
 */
#include <doctest/doctest.h>

#include <map>

#include "base/list_util.h"
#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "base/priority_queue.h"
#include "base/random.h"

using namespace morvo;

TEST_CASE("a priority queue always returns equal items in the same order") {
    using Item = std::pair<int, char>;
    // A positive result puts a in front, so the smallest number leaves first.
    PriorityQueue<Item> queue([](const Item& a, const Item& b) { return b.first - a.first; });
    for (Item item : {Item{2, 'a'}, {1, 'b'}, {1, 'c'}, {3, 'd'}, {1, 'e'}}) queue.Enqueue(item);
    std::string inner, order;
    // The loop reads the heap as it is stored. The e is added below a, which has a 2, and rises
    // past it: b, e, c, d, a.
    for (const Item& item : queue) inner += item.second;
    CHECK(inner == "becda");
    while (!queue.IsEmpty()) order += queue.Dequeue().second;
    // Equal items do not leave in the order they came. Once b is gone, a takes the top and sinks,
    // and of its equal children e and c the left one, e, moves up.
    CHECK(order == "becad");
    CHECK_THROWS_AS(queue.Dequeue(), std::logic_error);

    // The 3 is not an item; the queue starts empty.
    PriorityQueue<int> numbers(3);
    CHECK(numbers.ToString() == "{ }");
    for (int n : {1, 3, 2}) numbers.Enqueue(n);
    // By default the largest number leads. The rest stands in heap order, not sorted.
    CHECK(numbers.ToString() == "{ 3, 1, 2, }");
}

TEST_CASE("an ordered map keeps the order in which it was filled") {
    OrderedMap<std::string, int> map;
    // The right side is evaluated before the key is added, so z gets 0 and b gets 3.
    for (const char* key : {"z", "a", "m", "b"}) map[key] = int(map.size());
    map.Remove("a");
    // A new value leaves the key in its old place.
    map["z"] = 9;
    std::string order;
    for (const auto& [key, value] : map) order += key + std::to_string(value);
    CHECK(order == "z9m2b3");
    CHECK(map.Get("b") == 3);
    CHECK(map.Get("a", -1) == -1);
    CHECK_THROWS_AS(map.At("a"), std::out_of_range);
    auto copy = map;
    copy["z"] = 1;
    CHECK(map.At("z") == 9);
}

TEST_CASE("lists are searched by a field of their items") {
    struct Sheep {
        int id;
        std::string name;
    };
    List<Sheep> flock = {{2, "Ann"}, {0, "Bo"}, {1, "Cy"}, {-1, "Bo"}};
    CHECK(IndexOf(flock, "Bo", &Sheep::name) == 1);
    CHECK(IndexOf(flock, 7, &Sheep::id) == -1);
    CHECK(Contains(flock, "Cy", &Sheep::name));
    // 0, 1 and 2 are taken, and the -1 does not disturb the search.
    CHECK(SearchUnusedId(flock, &Sheep::id) == 3);

    // The result points into the list, so this changes the item itself. Such a pointer is good
    // only until the list moves its items.
    Search(flock, 2, &Sheep::id)->name = "Di";
    CHECK(flock[0].name == "Di");
    CHECK_FALSE(Search(flock, [](const Sheep& sheep) { return sheep.name.empty(); }));

    // For a list of pointers, Search returns the item and not a pointer to it.
    List<Sheep*> herd = {&flock[3]};
    CHECK(Search(herd, "Bo", &Sheep::name) == &flock[3]);
    CHECK_FALSE(AddIfNotContains(herd, &flock[3]));
    CHECK(AddIfNotContains(herd, &flock[0]));
}

TEST_CASE("items move within their list") {
    List<char> list = {'x', 'a', 'b'};
    MoveLast(list, 'x');
    CHECK(list == List<char>{'a', 'b', 'x'});
    // Forward means towards the start of the list.
    MoveForward(list, 'x');
    CHECK(list == List<char>{'a', 'x', 'b'});
    // These three calls leave the order as it was: 3 is past the last position, a is already first
    // and b already last.
    Move(list, 3, 'a');
    MoveForward(list, 'a');
    MoveBackward(list, 'b');
    CHECK(list == List<char>{'a', 'x', 'b'});
}

TEST_CASE("values of maps, with a default value") {
    std::map<std::string, int> prices = {{"pie", 3}};
    CHECK(GetValue(prices, "pie", 9) == 3);
    CHECK(GetValue(prices, "cake", 9) == 9);
    // Pop also removes the key, so the next call gets the default.
    CHECK(Pop(prices, "pie", 9) == 3);
    CHECK(Pop(prices, "pie", 9) == 9);
    // The default below is an int, but the result must keep the type of the values, or 1 << 40
    // would be cut.
    std::map<int, int64_t> distances = {{1, 1ll << 40}};
    CHECK(GetValue(distances, 1, 0) == 1ll << 40);
    CHECK(Pop(distances, 1, 0) == 1ll << 40);
    CHECK(IsAny(3, 1, 2, 3));
    CHECK_FALSE(IsAny(3, 1, 2));
}

TEST_CASE("an ordered set can be changed while it is read") {
    OrderedSet<int> set;
    for (int value : {5, 1, 3, 5}) set.Add(value);
    std::string order;
    for (int value : set) {
        order += std::to_string(value);
        // The 1 is removed before the loop gets there. It is added again behind 3, where the loop
        // still finds it.
        if (value == 5) CHECK(set.Remove(1));
        if (value == 3) CHECK(set.Add(1));
    }
    CHECK(order == "531");
    CHECK(set.size() == 3);
    CHECK_FALSE(set.Remove(7));
    CHECK_FALSE(set.Add(3));
}

TEST_CASE("the same seed gives the same random numbers, and they are within their limits") {
    auto draw = [] {
        // Seeding inside the function makes both calls start alike.
        Random::Seed(7);
        List<int> list = {1, 2, 3, 4, 5, 6, 7, 8};
        Random::Shuffle(list);
        for (int i = 0; i < 1000; i++) {
            int n = Random::Rand(3, 5);
            // Both limits are included. The extra parentheses are needed because doctest cannot
            // take a condition with && apart.
            REQUIRE((n >= 3 && n <= 5));
            list.push_back(n);
        }
        return list;
    };
    CHECK(draw() == draw());
    CHECK(Random::Rand(0) == 0);
    // The chance is in percent: 0 has to miss and 100 has to hit.
    CHECK_FALSE(Random::Hits(0));
    CHECK(Random::Hits(100));
    CHECK_THROWS_AS(Random::Pick(List<int>()), std::logic_error);
    CHECK(Random::PickOr(List<int>(), 4) == 4);
    // The default is an int, yet the picked float must not be cut to 0.
    CHECK(Random::PickOr(List<float>{0.5f}, 0) == 0.5f);
    CHECK(Random::Choose(0, 0, 0.5f) == 0.5f);
}
