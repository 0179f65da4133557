/*
 * Offers small helpers for numbers, texts, XML elements, ranges, lists, maps, arrays and vectors,
 * grouped in namespaces. Many only forward to a shared function, so a change of behaviour belongs
 * there. The others build a new container from a const source, or change the container they get
 * and return a reference to it. The text helpers that take a format meet in one function, which
 * reads the format at run time.
 */
#pragma once

#include <deque>
#include <unordered_set>

#include <fmt/format.h>

#include "base/list_util.h"
#include "base/log.h"
#include "base/numbers.h"
#include "base/random.h"
#include "base/string_ex.h"
#include "base/string_util.h"
#include "base/text.h"
#include "base/vector.h"

// Short functions with their older names, in one class for each type of value. New code uses
// base/list_util.h, base/random.h and the standard library.
namespace morvo {

namespace IntExtension {

// Without values the fold over || is false, so IsAny(x) is false and IsNone(x) is true.
template <class... Values>
constexpr bool IsAny(int source, Values... values) {
    return ((source == values) || ...);
}
template <class... Values>
constexpr bool IsNone(int source, Values... values) {
    return !IsAny(source, values...);
}
constexpr int Clamp(int source, int min, int max) { return morvo::Clamp(source, min, max); }
constexpr int ClampMax(int source, int max) { return source > max ? max : source; }
constexpr int ClampMin(int source, int min) { return source < min ? min : source; }

}  // namespace IntExtension

namespace FloatExtension {

constexpr float Clamp(float source, float min, float max) { return morvo::Clamp(source, min, max); }
// A NaN passes through this function and ClampMin unchanged, because every comparison with it is
// false.
constexpr float ClampMax(float source, float max) { return source > max ? max : source; }
constexpr float ClampMin(float source, float min) { return source < min ? min : source; }

}  // namespace FloatExtension

namespace EnumExtension {

template <class Enum, class... Values>
constexpr bool IsAny(Enum source, Values... values) {
    return ((source == values) || ...);
}

}  // namespace EnumExtension

namespace StringExtension {

inline bool IsNullOrEmpty(std::string_view source) { return source.empty(); }
inline std::string Join(const List<std::string>& source, std::string_view separator) {
    return fmt::format("{}", fmt::join(source, separator));
}
// fmt::runtime turns off the check of the format at compile time. A bad format, or too few
// arguments, throws fmt::format_error when the call runs. A literal brace must be doubled.
template <class... Args>  // "{0}" and "{1}" are replaced by the arguments
std::string FormatWith(std::string_view source, const Args&... args) {
    return fmt::format(fmt::runtime(source), args...);
}
// The source is the argument here and not the format: FormatTo("7", "No. {0}") gives "No. 7".
inline std::string FormatTo(std::string_view source, std::string_view format) {
    return FormatWith(format, source);
}
inline int Parse(std::string_view source) { return ParseInt(source); }
inline int ToInt(std::string_view source) { return ParseInt(source); }
inline void Println(std::string_view source) { Log::Println(source); }

}  // namespace StringExtension

namespace StringBuilderExtension {

// The line is complete before it is appended, so a format error leaves `source` as it was.
template <class... Args>
std::string& AppendFormatLine(std::string& source, std::string_view format, const Args&... args) {
    return source += StringExtension::FormatWith(format, args...) + "\n";
}
// A negative level adds nothing. Without the max, its conversion to size_t would ask for an
// enormous number of tabs.
inline std::string& AppendIndent(std::string& source, int level) {
    return source.append(size_t(std::max(level, 0)), '\t');
}

}  // namespace StringBuilderExtension

// For any type of element with a function SetAttribute(name, text).
namespace XmlElementExtension {

// The value becomes text in fmt's default form; the overload with four parameters is for floats
// that need, say, a fixed number of decimals.
template <class Element, class T>
void SetAttribute(Element& source, const std::string& name, const T& value) {
    source.SetAttribute(name, fmt::format("{}", value));
}
template <class Element>  // a format of the library fmt, for instance "{:.2f}"
void SetAttribute(Element& source, const std::string& name, float value, std::string_view format) {
    source.SetAttribute(name, StringExtension::FormatWith(format, value));
}

}  // namespace XmlElementExtension

namespace IEnumerableExtension {

template <class Items>
using ItemOf = std::ranges::range_value_t<Items>;

template <class Items>
Vector<ItemOf<Items>> ToVector(const Items& source) {
    Vector<ItemOf<Items>> vector;
    for (const auto& item : source) vector.AddElement(item);
    return vector;
}
template <class Items>
std::deque<ItemOf<Items>> ToQueue(const Items& source) {
    return {std::begin(source), std::end(source)};
}
// Equal items collapse into one and the order is lost. The item type needs std::hash and ==.
template <class Items>
std::unordered_set<ItemOf<Items>> ToHashSet(const Items& source) {
    return {std::begin(source), std::end(source)};
}
// Works on a copy, so the source keeps its order.
template <class Items>
List<ItemOf<Items>> Shuffle(const Items& source) {
    List<ItemOf<Items>> shuffled(std::begin(source), std::end(source));
    Random::Shuffle(shuffled);
    return shuffled;
}
// Compares iterators, so it also accepts ranges without a member empty(), such as built-in arrays.
template <class Items>
bool IsEmpty(const Items& source) {
    return std::begin(source) == std::end(source);
}

}  // namespace IEnumerableExtension

namespace IListExtension {

template <class Items>
bool IsEmpty(const Items& source) {
    return source.empty();
}
template <class Items>
bool IsNotEmpty(const Items& source) {
    return !source.empty();
}
template <class Items>  // `items` can be a pointer to a list, too
bool IsNullOrEmpty(const Items* source) {
    return !source || source->empty();
}
// An empty list is treated as an error in the program. Callers that expect one use
// RandomOrDefault.
template <class Items>
decltype(auto) Random(Items& source) {
    if (source.empty()) throw std::logic_error("source length is 0.");
    return morvo::Random::Pick(source);
}
template <class Items>
auto RandomOrDefault(const Items& source, typename Items::value_type defaultValue) {
    return morvo::Random::PickOr(source, defaultValue);
}
using morvo::AddIfNotContains;
using morvo::IndexOf;
using morvo::Move;
using morvo::MoveBackward;
using morvo::MoveFirst;
using morvo::MoveForward;
using morvo::MoveLast;

}  // namespace IListExtension

namespace IDictionaryExtension {

using morvo::GetValue;
using morvo::Pop;
template <class Map, class Key>
auto GetValueOrDefault(const Map& source, const Key& key, typename Map::mapped_type defaultValue) {
    return morvo::GetValue(source, key, defaultValue);
}
template <class Map>
bool IsEmpty(const Map& source) {
    return source.empty();
}

}  // namespace IDictionaryExtension

namespace ArrayExtension {

inline bool EqualElements(const List<int>& source, const List<int>& dist) { return source == dist; }
template <class Items>
decltype(auto) Random(Items& array) {
    return morvo::Random::Pick(array);
}
// Sets every item to its default value and keeps the length. In a list of lists the item is a
// whole row, so each row would become empty; Alloc therefore goes through the rows and resets
// their cells.
template <class Items>
Items& Init(Items& source) {
    std::ranges::fill(source, std::ranges::range_value_t<Items>());
    return source;
}
// Creates new items in all places. `predicate` gets the index and the old item.
template <class Items, class Predicate>
Items& Alloc1(Items& source, Predicate predicate) {
    // Init runs once, before the first step, so `predicate` meets items that are already reset: 0
    // for numbers, null for pointers. Its return value is ignored; it has to store the new item
    // through the reference.
    for (int i = 0; auto& item : Init(source)) predicate(i++, item);
    return source;
}
// The rows must already have their lengths. With 2 rows of 3 items, `predicate` is called for (0,
// 0), (0, 1), (0, 2), (1, 0) and so on up to (1, 2).
template <class Rows, class Predicate>
Rows& Alloc(Rows& source, Predicate predicate) {
    for (int row = 0; auto& items : source) {
        Alloc1(items, [&](int column, auto& item) { predicate(row, column, item); });
        row++;
    }
    return source;
}

}  // namespace ArrayExtension

// For vectors (base/vector.h).
namespace IntExtensions {

using IntExtension::IsAny;

// Returns a copy of the first item that fits. If T() can itself be an item, the result does not
// tell whether one was found; IndexOf does.
template <class T, class Predicate>  // T() if none fits
T Search(const Vector<T>& source, Predicate predicate) {
    for (const T& item : source)
        if (predicate(item)) return item;
    return T();
}
template <class T, class Predicate>
Vector<T> Where(const Vector<T>& source, Predicate predicate) {
    Vector<T> fitting;
    for (const T& item : source)
        if (predicate(item)) fitting.AddElement(item);
    return fitting;
}
// std::invoke also allows a pointer to a member as the selector. The decay makes the result hold
// values even if the selector returns a reference.
template <class T, class Selector>
auto Select(const Vector<T>& source, Selector selector) {
    Vector<std::decay_t<std::invoke_result_t<Selector, T>>> results;
    for (const T& item : source) results.AddElement(std::invoke(selector, item));
    return results;
}
// The sum of an empty vector is 0. The total must fit into an int, since signed overflow is
// undefined.
inline int Sum(const Vector<int>& source) {
    int sum = 0;
    for (int number : source) sum += number;
    return sum;
}
template <class T, class Action>
void ForEach(const Vector<T>& source, Action action) {
    for (const T& item : source) action(item);
}
// Takes a condition and not a value; -1 means that no item fits.
template <class T, class Predicate>
int IndexOf(const Vector<T>& source, Predicate predicate) {
    auto found = std::ranges::find_if(source, predicate);
    return found == source.end() ? -1 : int(found - source.begin());
}
template <class T, class Predicate>
int Count(const Vector<T>& source, Predicate predicate) {
    return int(std::ranges::count_if(source, predicate));
}
// The test for an empty vector comes first, because there is no valid index to draw.
template <class T>
T Random(const Vector<T>& source) {
    return source.IsEmpty() ? T() : source.ElementAt(morvo::Random::Rand(source.Size()));
}
// Adds the items to v. Then shuffles as many items from the start of v as were added.
template <class T>
Vector<T> Shuffle(const Vector<T>& source, Vector<T> v = {}) {
    int n = source.Size();
    for (const T& item : source.ToArray()) v.AddElement(item);
    // Each step swaps the last place of the remaining range with a drawn one and then shortens the
    // range. With n = 4 the places 3, 2 and 1 are settled in turn; place 0 keeps what is left.
    for (; n > 1; n--) std::swap(v.begin()[morvo::Random::Rand(n)], v.begin()[n - 1]);
    return v;
}
// The items of `source` come first, then those of `dst`; duplicates stay.
template <class T>
Vector<T> Concat(const Vector<T>& source, const Vector<T>& dst) {
    Vector<T> both = IEnumerableExtension::ToVector(source);
    for (const T& item : dst) both.AddElement(item);
    return both;
}

}  // namespace IntExtensions

}  // namespace morvo
