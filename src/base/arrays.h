#pragma once

#include <algorithm>
#include <numeric>

#include "base/array_util.h"
#include "base/list_util.h"

// Functions for lists under their older names. New code uses base/list.h and <algorithm>.
namespace morvo::Lib {

template <class T>
List<T> CreateArray(int length, const T& value) {
    return List<T>(length, value);
}
inline List<int> CreateIntArray(int length, int value) { return CreateArray(length, value); }
inline List<List<int>> CreateIntDoubleArray(int length1, int length2, int value) {
    return CreateArray(length1, CreateIntArray(length2, value));
}
inline List<List<List<int>>> CreateIntTripleArray(int length1, int length2, int length3,
                                                  int value) {
    return CreateArray(length1, CreateIntDoubleArray(length2, length3, value));
}
// Calls `make` for each cell, row by row.
template <class Make>
auto CreateDoubleArray(int length1, int length2, Make make) {
    List<List<decltype(make())>> rows(length1);
    for (auto& row : rows)
        for (int i = 0; i < length2; i++) row.push_back(make());
    return rows;
}
template <class T>
void ArrayChange(List<T>& items, int a, int b) {
    ArrayUtil::Change(items, a, b);
}

inline int MaxValueIn(const List<int>& values) {
    return values.empty() ? 0 : *std::ranges::max_element(values);
}
inline int Sum(const List<int>& values) { return std::accumulate(values.begin(), values.end(), 0); }
inline int SumIntDoubleArray(const List<List<int>>& rows) {
    int sum = 0;
    for (const List<int>& row : rows) sum += Sum(row);
    return sum;
}
template <class T>
int Search(const List<T>& items, const std::type_identity_t<T>& value) {
    return IndexOf(items, value);
}
template <class T>  // from start up to end; −1: all
int Count(const List<T>& items, const std::type_identity_t<T>& value, int start = 0, int end = -1) {
    int count = 0;
    for (int i = start; i < (end < 0 ? int(items.size()) : end); i++) count += items[i] == value;
    return count;
}
template <class T>
bool CheckLength(const List<T>& items, int index) {
    return index >= 0 && size_t(index) < items.size();
}
template <class T>
bool CheckLength(const List<List<T>>& rows, int row, int column) {
    return CheckLength(rows, row) && CheckLength(rows[row], column);
}

}  // namespace morvo::Lib
