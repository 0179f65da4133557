/*
 * Checks the containers and the helpers for sorting, searching and copying lists. Most cases make
 * a small container, change it and compare its contents with a fixed list; others compare
 * addresses or capacities, to see whether storage is shared, kept or reused. That difference
 * matters to callers: copies of a Vector are the same vector, and some ways to empty a container
 * leave its old elements in place.
 */
#include "base/vector.h"

#include <doctest/doctest.h>

#include "base/array_pool.h"
#include "base/arrays.h"
#include "base/cache_array.h"
#include "base/darray.h"
#include "base/fast_vector.h"

using namespace morvo;

namespace {

// Puts the elements, which must be chars, into a string, so that a whole container can be compared
// at once.
template <class Items>
std::string Text(Items items) {
    return {items.begin(), items.end()};
}

}  // namespace

TEST_CASE("copies of a vector share its elements") {
    Vector<char> vector = {'a', 'b', 'a'}, same = vector, alike = {'a', 'b', 'a'};
    same.InsertElementAt('c', 3);
    CHECK(Text(vector) == "abac");
    CHECK(vector == same);
    // Vectors are equal if they share their storage; equal elements are not enough.
    CHECK_FALSE(vector == alike);
    CHECK(vector.IndexOf('a', 1) == 2);
    CHECK(vector.LastIndexOf('a', 1) == 0);
    CHECK(Vector<char>().LastIndexOf('a', 0) == -1);
    CHECK(vector.RemoveElement('a'));
    CHECK_FALSE(vector.RemoveElement('x'));
    CHECK(Text(same) == "bac");
    CHECK_THROWS_AS(vector.RemoveElementAt(3), std::out_of_range);
    // An element can be inserted at the end, which is index 3 now, but not beyond it.
    CHECK_THROWS_AS(vector.InsertElementAt('x', 4), std::out_of_range);
    std::string part = "12";
    // The target is shorter than the vector, and only as much as fits is copied.
    vector.CopyInto(part);
    CHECK(part == "ba");
}

TEST_CASE("a fast vector grows by its step, and finds the same object or an equal one") {
    FastVector<int> numbers(5, 10);
    for (int i = 0; i < 6; i++) numbers.AddElement(i);
    // The sixth element does not fit into the first 5 places, so 10 more are added.
    CHECK(numbers.Capacity() == 15);
    numbers.RemoveElementAt(0);
    numbers.RemoveAllElementsKeep();
    CHECK(numbers.IsEmpty());
    CHECK_THROWS_AS(numbers.ElementAt(0), std::out_of_range);
    // The elements were only hidden. After 0 was removed, the places start with 1 and 2, so size 2
    // shows these again.
    numbers.SetSize(2);
    CHECK(numbers.LastElement() == 2);
    numbers.RemoveAllElementsKeep();
    numbers.RemoveAllElements();
    CHECK(numbers.Capacity() == 0);

    // Each call makes a new object, so two texts can be equal without being the same.
    auto text = [](const char* s) { return std::make_shared<std::string>(s); };
    FastVector<std::shared_ptr<std::string>> texts;
    auto first = text("a"), second = text("a");
    texts.AddElement(nullptr);
    texts.AddElement(first);
    texts.AddElement(second);
    // IndexOf compares the texts, passes over the null pointer and finds the first equal one.
    // IndexOfFast compares the pointers.
    CHECK(texts.IndexOf(second) == 1);
    CHECK(texts.IndexOfFast(second) == 2);
    CHECK_FALSE(texts.RemoveElementFast(text("a")));
    CHECK(texts.RemoveElement(text("a")));
    CHECK(texts.LastElement() == second);
    texts.Remove(0);
    CHECK(texts.FirstElement() == second);
}

TEST_CASE("a cache array reuses the places of removed items") {
    CacheArray<char> array;
    for (char c : {'a', 'b', 'c'}) array.AddElement(c);
    char* places = &array[0];
    array.RemoveElement('a');
    CHECK(Text(array) == "bc");
    array.AddElement('d');
    CHECK(Text(array) == "bcd");
    CHECK(array.ToVector().LastElement() == 'd');
    // The remaining items moved forward into the first places, and the added one needed no new
    // storage.
    CHECK(&array[0] == places);
    array.Reset();
    CHECK_THROWS_WITH(array.ElementAt(0), "array out ");
    for (char c : {'\0', 'a', 'b'}) array.AddElement(c);  // the first one is not an empty place
    array.RemoveElement('b');
    CHECK(array[1] == 'a');

    List<int> rented = Pools::RentIntArrayWith(4, 5, 6);
    int* storage = rented.data();
    Pools::Return(std::move(rented));
    // The returned storage is handed out again. With true as the second argument it is filled with
    // zeros, otherwise 4, 5 and 6 could still be in it.
    rented = Pools::RentIntArray(3, true);
    CHECK(rented.data() == storage);
    CHECK(rented == List<int>{0, 0, 0});
    // Two arrays were rented and one was returned. The count is shared, so an array that another
    // test keeps would change it.
    CHECK(Pools::rentalIntArraysCount == 1);
}

TEST_CASE("a darray doubles its capacity, and its index also reaches unused places") {
    Darray<int> array;
    std::string room;
    for (int i = 0; i < 5; i++) {
        array.Add(i * 2);
        room += std::to_string(array.Capacity());
    }
    CHECK(room == "12448");
    // Place 7 is the last one of the capacity. Writing to it does not add an element, so Count
    // stays at 5 and IndexOf does not find the 9.
    array[7] = 9;
    CHECK(array.Count() == 5);
    CHECK_THROWS_AS(array[8], std::out_of_range);
    CHECK(array.IndexOf(4) == 2);
    CHECK(array.IndexOf(9) == -1);
    List<int> copy(5);
    // The index is the start in both lists: elements 3 and 4 go to places 3 and 4.
    array.CopyTo(copy, 3);
    CHECK(copy == List<int>{0, 0, 0, 6, 8});
    CHECK_THROWS_AS(array.CopyTo(copy, 6), std::out_of_range);
    array.Insert(1, 7);
    // This removes the value 4. Taken as an index, it would remove the 6.
    CHECK(array.Remove(4));
    CHECK(List<int>(array.begin(), array.end()) == List<int>{0, 7, 2, 6, 8});
    // An enumerator starts before the first element, so three steps forward and one back lead to
    // index 1.
    auto at = array.GetEnumerator();
    CHECK_THROWS_AS(at.Current(), std::out_of_range);
    for (int i = 0; i < 3; i++) CHECK(at.MoveNext());
    at.MovePrev();
    CHECK(at.Current() == 7);
    array.Clear();
    CHECK(array.Count() == 0);
    CHECK(array.Capacity() == 8);
}

TEST_CASE("sorting one list can sort others with it") {
    List<std::string> names = {"Cy", "Ann", "Di", "Bo", "Al"};
    List<int> ages = {3, 1, 4, 2, 1};
    auto younger = [](int a, int b) { return a - b; };
    // Sorts from index 1 to the end, which -1 stands for, so the first person stays in place. The
    // last function replaces the exchange of two elements and therefore has to change ages as well
    // as names.
    ArrayUtil::Sort(ages, 1, -1, younger, [&](int a, int b) {
        ArrayUtil::Change(ages, a, b);
        ArrayUtil::Change(names, a, b);
    });
    CHECK(ages == List<int>{3, 1, 1, 2, 4});
    CHECK(names == List<std::string>{"Cy", "Ann", "Al", "Bo", "Di"});
    ArrayUtil::QuickSort(names);
    CHECK(names[0] == "Al");
    List<int> none;
    CHECK_THROWS_AS(ArrayUtil::Sort(none), std::logic_error);
    CHECK_THROWS_AS(ArrayUtil::Sort(ages, 4, 2, younger), std::out_of_range);
    CHECK(ArrayUtil::Search(ages, 1, 2, -1, std::equal_to()) == 2);
    CHECK(ArrayUtil::Expand(ages, 2) == List<int>{3, 1});
    CHECK(ArrayUtil::Insert(ages, 5, 9).back() == 9);
    CHECK(ArrayUtil::MakeArray<int>(2, 3) == List<List<int>>{{0, 0, 0}, {0, 0, 0}});

    auto rows = Lib::CreateIntDoubleArray(2, 3, 7);
    CHECK(Lib::SumIntDoubleArray(rows) == 42);
    CHECK(Lib::CheckLength(rows, 1, 2));
    CHECK_FALSE(Lib::CheckLength(rows, 1, -1));
    CHECK(Lib::MaxValueIn({-5, -2}) == -2);
    // Counts the value 1 from index 2 on, so the first one is left out.
    CHECK(Lib::Count(List<int>{1, 2, 1, 1}, 1, 2) == 2);
    CHECK(Lib::CreateLongTripleArray(1, 1, 2, 5)[0][0] == List<int64_t>{5, 5});
    auto vectors = Lib::CreateVectorArray<int>(2);
    Lib::Where(List<List<int>>{{1, 5}, {7}}, vectors[1], [](int n) { return n > 4; });
    // The two vectors must not share their elements, as copies of one vector would.
    CHECK(vectors[0].IsEmpty());
    CHECK(vectors[1].ToArray() == List<int>{5, 7});
    CHECK_FALSE(Lib::CloneVector(vectors[1]) == vectors[1]);
    ArrayUtil::Change(vectors[1], 0, 1);
    CHECK(vectors[1].ToArray() == List<int>{7, 5});
    CHECK(Lib::CheckSize(vectors[1], 1));
    // Room for three elements is not an element, so index 0 does not exist.
    CHECK_FALSE(Lib::CheckLength(FastVector<int>(3), 0));
    CHECK(Lib::CompareIntArrays(Lib::CopyArray(List<int>{1}), Lib::ArrayCopy({1})));
    CHECK(ArrayUtil::Search(ages, 4, younger) == 4);
}
