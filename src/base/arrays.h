/*
 * Creates, copies, counts and checks lists, mostly by forwarding to ArrayUtil or the standard
 * algorithms. The creating functions build on CreateArray, which either copies a value or calls a
 * function for each place; nested lists come from passing an inner list as that value. The
 * CheckLength overloads answer whether an index may be read. The only state is the frame counter,
 * which moves on when Frame is called.
 */
#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <numeric>

#include "base/array_util.h"
#include "base/config.h"
#include "base/fast_vector.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/vector.h"

// Functions for lists with their older names. New code uses base/list.h and <algorithm>.
namespace morvo::Lib {

inline int frame_ = 0;
// Runs from 0 to INT32_MAX - 1 and then starts again at 0, so the addition cannot overflow.
inline void Frame() { frame_ = (frame_ + 1) % INT32_MAX; }  // call it in each frame
inline void Log(std::string_view text) {                    // for developers
    if (Config::DEBUG) morvo::Log::Info(text);
}

// Fills each place with the value, or with a result of the function.
template <class T>
auto CreateArray(int length, T value) {
    // Anything that can be called without arguments counts as a function and runs once per place,
    // in order. It is therefore not possible to fill a list with the callable itself.
    if constexpr (std::invocable<T&>) {
        List<std::invoke_result_t<T&>> items;
        for (int i = 0; i < length; i++) items.push_back(value());
        return items;
    } else {
        return List<T>(length, value);
    }
}
inline List<int> CreateIntArray(int length, int value) { return CreateArray(length, value); }
inline List<List<int>> CreateIntDoubleArray(int length1, int length2, int value) {
    // The inner list is copied into each row, so a later change in one row leaves the others
    // alone. Lengths 2 and 3 give 2 rows of 3 numbers.
    return CreateArray(length1, CreateIntArray(length2, value));
}
inline List<List<List<int>>> CreateIntTripleArray(int length1, int length2, int length3,
                                                  int value) {
    return CreateArray(length1, CreateIntDoubleArray(length2, length3, value));
}
inline List<List<List<int64_t>>> CreateLongTripleArray(int length1, int length2, int length3,
                                                       int64_t value) {
    return CreateArray(length1, CreateArray(length2, CreateArray(length3, value)));
}
template <class T>
List<Vector<T>> CreateVectorArray(int length) {
    List<Vector<T>> vectors;
    // Each place gets a Vector that is constructed on its own, not a copy of a common one.
    for (int i = 0; i < length; i++) vectors.emplace_back();
    return vectors;
}
// Calls `make` for each cell, row by row.
template <class Make>
auto CreateDoubleArray(int length1, int length2, Make make) {
    // std::ref makes all rows use the same `make`. A function that counts up from 0 fills 2 rows
    // of 3 with 0 1 2 and 3 4 5; with a copy for each row, both would hold 0 1 2.
    return CreateArray(length1, [&] { return CreateArray(length2, std::ref(make)); });
}
template <class T>
List<List<T>> CreateDoubleArray(int length1, int length2) {
    return CreateDoubleArray(length1, length2, [] { return T(); });
}
template <class T>
Vector<T> CloneVector(const Vector<T>& source) {
    Vector<T> copy;
    // The items are added one by one to a new Vector, so adding to the copy does not lengthen the
    // source.
    for (const T& item : source) copy.AddElement(item);
    return copy;
}
template <class T>
List<T> CopyArray(const List<T>& source) {
    return source;
}
inline List<int> ArrayCopy(const List<int>& source) { return source; }
template <class Items, class T>
void ArrayInit(Items& items, const T& value) {
    ArrayUtil::Init(items, value);
}
template <class Items, class T>
void InitArray(Items& items, const T& value) {
    ArrayUtil::Init(items, value);
}
template <class T>
void ArrayChange(List<T>& items, int a, int b) {
    ArrayUtil::Change(items, a, b);
}

inline int MaxValueIn(const List<int>& values) {
    // max_element of an empty list gives the end, which must not be read. A result of 0 can thus
    // mean an empty list; {-3, -1} gives -1.
    return values.empty() ? 0 : *std::ranges::max_element(values);
}
// The total is added up as an int, so it has to fit into one.
inline int Sum(const List<int>& values) { return std::accumulate(values.begin(), values.end(), 0); }
inline int SumIntDoubleArray(const List<List<int>>& rows) {
    int sum = 0;
    for (const List<int>& row : rows) sum += Sum(row);
    return sum;
}
constexpr int Min(int a, int b) { return a < b ? a : b; }
constexpr int Max(int a, int b) { return a > b ? a : b; }
inline bool CompareIntArrays(const List<int>& a, const List<int>& b) { return a == b; }
template <class T>
int Search(const List<T>& items, const std::type_identity_t<T>& value) {
    return IndexOf(items, value);
}
template <class T>  // from `start` up to `end`, which is not included; −1: all
int Count(const List<T>& items, const std::type_identity_t<T>& value, int start = 0, int end = -1) {
    int count = 0;
    // In {5, 7, 5} the value 5 is counted twice, but once from start 1. An `end` above the size is
    // not cut down here.
    for (int i = start; i < (end < 0 ? int(items.size()) : end); i++) count += items[i] == value;
    return count;
}
// Adds the cells that fit to a vector, row by row.
template <class T, class Predicate>
void Where(const List<List<T>>& rows, Vector<T> to, Predicate fits) {
    for (const List<T>& row : rows)
        for (const T& item : row)
            if (fits(item)) to.AddElement(item);
}
template <class T>
bool CheckLength(const List<T>& items, int index) {
    return index >= 0 && size_t(index) < items.size();
}
template <class T>
bool CheckLength(const Vector<T>& items, int index) {
    return index >= 0 && index < items.Size();
}
template <class T>
bool CheckLength(const FastVector<T>& items, int index) {
    return index >= 0 && index < items.Size();
}
template <class T>
bool CheckSize(const Vector<T>& items, int index) {
    // Despite its name this takes an index: a number equal to Size() gives false.
    return CheckLength(items, index);
}
template <class T>
bool CheckLength(const List<List<T>>& rows, int row, int column) {
    // The row is checked first, because rows[row] may only be read if it exists. The column is
    // compared with the length of that row, so rows may differ in length.
    return CheckLength(rows, row) && CheckLength(rows[row], column);
}

}  // namespace morvo::Lib
