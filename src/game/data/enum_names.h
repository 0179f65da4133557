#pragma once
#include <array>
#include <span>
#include <string_view>
#include <utility>

#include "game/game.h"

// The names of an enum's values. With them tables use the same words as the code.
namespace game {

struct NamedValue {
    std::string_view name;  // without the common prefix of the enum's names
    int value;
};

namespace enum_names {

// The name as the compiler writes it. Empty if the enum has no name for this number.
template <class E, E value>
constexpr std::string_view Spelling() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    if (text[0] == '(') return {};
    return text.substr(text.rfind(':') + 1);
}

// "TYPE_" of TYPE_HOUSE and TYPE_STORE.
template <size_t count>
constexpr size_t SharedPrefix(const std::array<NamedValue, count>& values) {
    std::string_view shared;
    int names = 0;
    for (const NamedValue& value : values) {
        if (value.name.empty()) continue;
        if (names++ == 0) shared = value.name;
        size_t same = 0;
        while (same < shared.size() && same < value.name.size() && shared[same] == value.name[same])
            same++;
        shared = shared.substr(0, same);
    }
    return (names > 1 ? shared.rfind('_') : shared.find('_')) + 1;
}

template <class E, bool bits, size_t first, size_t... i>
constexpr auto Collect(std::index_sequence<i...>) {
    std::array<NamedValue, sizeof...(i)> values{
        {{Spelling<E, E(bits ? int64_t(1) << (first + i) : int64_t(i))>(),
          bits ? int(1u << i % 32) : int(i)}...}};
    size_t prefix = SharedPrefix(values);
    for (NamedValue& value : values)
        if (!value.name.empty()) value.name.remove_prefix(prefix);
    return values;
}

template <class E, bool bits, size_t count, size_t first = 0>
inline constexpr auto kAll = Collect<E, bits, first>(std::make_index_sequence<count>());

}  // namespace enum_names

// Index: value, starting with 0. Numbers without a name are empty.
template <class E, size_t count = 128>
constexpr std::span<const NamedValue> ValueNames() {
    return enum_names::kAll<E, false, count>;
}
// Index: bit, starting with the given one.
template <class E, size_t first = 0>
constexpr std::span<const NamedValue> BitNames() {
    return enum_names::kAll<E, true, 31, first>;
}

}  // namespace game
