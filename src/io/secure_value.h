/*
 * Wrappers that keep numbers, texts and bytes in memory only in masked form. Each holds its hidden
 * data beside the mask; Set draws a new mask with DrawMask and stores the value XOR the mask, and
 * Get applies the mask again to return a plain copy. Everything else, such as comparisons,
 * arithmetic and text functions, goes through these two, apart from sizes and single bytes.
 * SecureNumber and SecureString also inherit the static list helpers of SecureArrays, which
 * receives the derived class as `Hidden`. Nothing here locks, so an object that several threads
 * change needs protection by its users.
 */
#pragma once

#include <bit>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "base/list.h"
#include "base/normalization.h"
#include "base/string_ex.h"

namespace morvo {

// A random mask. Its lowest byte is never 0. It does not use base/random.h, because the numbers of
// the game must stay the same.
uint32_t DrawMask();

// Functions for lists of hidden values. `Hidden::ToArray` converts them to lists of plain values
// and back, including lists of lists. A missing list stays missing.
template <class Hidden, class Plain>
struct SecureArrays {
    // The elements are default-constructed, so numbers start as 0 and texts as empty.
    static List<Hidden> Array(int length) { return List<Hidden>(size_t(length)); }
    static List<List<Hidden>> Array(int rows, int length) {
        return List<List<Hidden>>(size_t(rows), Array(length));
    }
    static void Arraycopy(const List<Hidden>& from, int fromAt, List<Hidden>& to, int toAt,
                          int length) {
        List<Hidden> items = from;  // a copy, because the ranges may overlap
        for (int i = 0; i < length; i++) to[size_t(toAt + i)] = items[size_t(fromAt + i)];
    }
    // Converts in the direction that the element type demands: the overloads of Turn map hidden to
    // plain and plain to hidden, and for an inner list Turn calls ToArray again. A list of lists
    // is thus handled level by level.
    template <class Item>
    static auto ToArray(const List<Item>& items) {
        // The element type is taken from what Turn returns, because it differs for each direction
        // and depth.
        List<decltype(Turn(std::declval<const Item&>()))> turned;
        for (const Item& item : items) turned.push_back(Turn(item));
        return turned;
    }
    template <class Item>
    static auto ToArray(const std::optional<Item>& items) {
        return Turn(items);
    }

  private:
    static Plain Turn(const Hidden& item) { return item.Get(); }
    static Hidden Turn(const Plain& item) { return Hidden(item); }
    template <class Item>
    static auto Turn(const List<Item>& items) {
        return ToArray(items);
    }
    template <class Item>
    static auto Turn(const std::optional<Item>& item) {
        // Tells a missing list from an empty one: nullopt stays nullopt, while an empty list
        // becomes an empty list.
        return item ? std::optional(Turn(*item)) : std::nullopt;
    }
};

// A number that is hidden from cheating tools. Such tools search the memory for the value on the
// screen. Each write hides the number with another mask.
template <class T>
class SecureNumber : public SecureArrays<SecureNumber<T>, T> {
  public:
    using Value = T;

    // Not explicit, so that a plain number can be assigned or passed directly. Every constructor
    // must call Set, because the members have no initial values.
    SecureNumber(T value = 0) { Set(value); }
    // Decodes and hides again instead of copying the members, so the copy draws its own mask.
    SecureNumber(const SecureNumber& other) { Set(other.Get()); }
    SecureNumber& operator=(const SecureNumber& other) { return Set(other.Get()); }

    // Copies the bits instead of converting the number, so a float keeps its exact pattern, even
    // for NaN. It must take the same bytes that Set has filled.
    T Get() const {
        uint64_t bits = value_ ^ mask_;
        T value;
        std::memcpy(&value, &bits, sizeof(T));
        return value;
    }
    // For example, 5 with the mask 0x30 is stored as 0x35 on a little-endian machine, and 0x35 XOR
    // 0x30 gives 5 again.
    SecureNumber& Set(T value) {
        mask_ = DrawMask();
        // Starts at 0 because a T shorter than 8 bytes fills only a part of it.
        uint64_t bits = 0;
        std::memcpy(&bits, &value, sizeof(T));
        value_ = bits ^ mask_;
        return *this;
    }
    // Lets the object be used like a plain number in expressions and comparisons.
    operator T() const { return Get(); }
    // Small types are added as int and then cut back to T: a SecureByte of 127 plus 1 becomes
    // −128. The read and the write are separate steps, so this is not atomic.
    SecureNumber& operator+=(T n) { return Set(T(Get() + n)); }
    SecureNumber& operator-=(T n) { return Set(T(Get() - n)); }
    SecureNumber& operator++() { return *this += 1; }
    SecureNumber& operator--() { return *this -= 1; }

    // Returns −1, 0 or 1. NaN is equal to itself and comes before all numbers.
    int CompareTo(T other) const {
        // Both comparisons below are false if a NaN is involved, so the last step decides: NaN
        // against 1 gives 0 − 1 = −1, 1 against NaN gives 1, and two NaNs give 0.
        T own = Get();
        if (own < other) return -1;
        if (own > other) return 1;
        if constexpr (std::is_floating_point_v<T>)
            return int(std::isnan(other)) - int(std::isnan(own));
        return 0;
    }
    // Therefore NaN equals NaN here, while the operator == compares the plain numbers, where it
    // does not.
    bool Equals(T other) const { return CompareTo(other) == 0; }
    // Hashes the plain value, because the hidden bits differ between equal numbers. For 8 bytes
    // the upper half is combined with the lower one by XOR: 0x100000002 gives 1 XOR 2 = 3.
    int32_t GetHashCode() const {
        if constexpr (sizeof(T) < 4)
            return int32_t(Get());
        else if constexpr (sizeof(T) == 4)
            return std::bit_cast<int32_t>(Get());
        else
            return int32_t(std::bit_cast<uint64_t>(Get()) ^ std::bit_cast<uint64_t>(Get()) >> 32);
    }
    // The plus sign promotes small types to int, so a SecureChar that holds 'A' is printed as 65.
    std::string ToString() const { return fmt::format("{}", +Get()); }

  private:
    // Neither is meaningful without the other; write both together, as Set does.
    uint64_t mask_, value_;
};
using SecureByte = SecureNumber<int8_t>;
using SecureShort = SecureNumber<int16_t>;
using SecureInt = SecureNumber<int32_t>;
using SecureLong = SecureNumber<int64_t>;
using SecureChar = SecureNumber<char16_t>;

// The same for texts. If a text can be missing, use std::optional<SecureString>. Positions count
// characters.
class SecureString : public SecureArrays<SecureString, std::string> {
  public:
    // The mask of 0 does no harm here, since there are no bytes to hide yet.
    SecureString() = default;
    SecureString(std::string_view text) { Set(text); }
    SecureString(const std::string& text) : SecureString(std::string_view(text)) {}
    // The pointer must not be null, because its length is determined by reading up to the final
    // zero.
    SecureString(const char* text) : SecureString(std::string_view(text)) {}
    explicit SecureString(std::u32string_view characters);

    std::string Get() const;
    void Set(std::string_view text);
    operator std::string() const { return Get(); }
    // Compares the plain texts, since equal texts usually have different masks and thus different
    // hidden bytes.
    bool operator==(const SecureString& other) const { return Get() == other.Get(); }
    bool operator==(const std::convertible_to<std::string_view> auto& other) const {
        return Get() == other;
    }

    // The mask does not change the number of bytes, so nothing has to be decoded. A character
    // beyond ASCII takes several bytes in UTF-8: "é" has the size 2 but the length 1.
    size_t Size() const { return hidden_.size(); }  // in bytes
    bool IsEmpty() const { return hidden_.empty(); }

    // ---- Text functions (secure_string.cpp)
    std::string ToString() const { return Get(); }
    int Length() const;
    char32_t CharAt(int index) const;  // throws if the index is out of range
    std::u32string ToCharArray() const;
    std::u32string ToCharArray(int begin, int length) const {
        return Substring(begin, length).ToCharArray();
    }
    std::vector<uint8_t> GetBytes(const std::string& encoding = "UTF-8") const;
    int32_t GetHashCode() const;
    bool Equals(std::string_view other) const { return Get() == other; }
    bool EqualsIgnoreCase(std::string_view other) const;
    // Only the sign of the result matters; it is not limited to −1 and 1. The order is that of the
    // bytes.
    int CompareTo(std::string_view other) const { return Get().compare(other); }
    // An empty part is contained in every text.
    bool Contains(std::string_view part) const { return Get().find(part) != std::string::npos; }
    bool StartsWith(std::string_view prefix, int offset = 0, bool ignoreCase = false) const;
    bool EndsWith(std::string_view suffix, bool ignoreCase = false) const;
    bool RegionMatches(bool ignoreCase, int offset, std::string_view other, int otherOffset,
                       int length) const;
    // Returns −1 if there is none. Searches `count` characters, forwards or backwards from `from`.
    int IndexOf(char32_t character, int from = 0, int count = INT32_MAX) const;
    int IndexOf(std::string_view part, int from = 0, int count = INT32_MAX,
                bool ignoreCase = false) const;
    int IndexOfAny(std::u32string_view characters, int from = 0, int count = INT32_MAX) const;
    // `from` is where the search starts going back; the default INT32_MAX is cut to the last
    // character.
    int LastIndexOf(char32_t character, int from = INT32_MAX, int count = INT32_MAX) const;
    int LastIndexOf(std::string_view part, int from = INT32_MAX, int count = INT32_MAX,
                    bool ignoreCase = false) const;
    int LastIndexOfAny(std::u32string_view characters, int from = INT32_MAX,
                       int count = INT32_MAX) const;
    // Copies characters into an existing text, which must be long enough.
    void GetChars(int begin, int end, std::u32string& into, int at) const;
    void CopyTo(int begin, std::u32string& into, int at, int count) const {
        GetChars(begin, begin + count, into, at);
    }
    SecureString Substring(int begin) const;
    SecureString Substring(int begin, int length) const;
    SecureString SubstringJ(int begin) const { return Substring(begin); }
    // The second argument is an exclusive end, not a length: for "abcdef", SubstringJ(1, 3) is
    // "bc", but Substring(1, 3) is "bcd".
    SecureString SubstringJ(int begin, int end) const { return Substring(begin, end - begin); }
    SecureString Insert(int at, std::string_view text) const;
    // Keeps the first `begin` characters and drops the rest.
    SecureString Remove(int begin) const { return Substring(0, begin); }
    SecureString Remove(int begin, int length) const;
    SecureString PadLeft(int length, char32_t padding = ' ') const;
    SecureString PadRight(int length, char32_t padding = ' ') const;
    SecureString Concat(std::string_view text) const { return Get().append(text); }
    SecureString Replace(std::string_view from, std::string_view to) const;
    SecureString ToLowerCase() const;
    SecureString ToUpperCase() const;
    SecureString ToLower() const { return ToLowerCase(); }
    SecureString ToUpper() const { return ToUpperCase(); }
    SecureString ToLowerInvariant() const { return ToLowerCase(); }
    SecureString ToUpperInvariant() const { return ToUpperCase(); }
    SecureString Normalize(NormalizationForm form = NormalizationForm::C) const {
        return morvo::Normalize(Get(), form);
    }
    bool IsNormalized(NormalizationForm form = NormalizationForm::C) const {
        return Get() == morvo::Normalize(Get(), form);
    }
    SecureString Trim() const;
    SecureString Trim(std::u32string_view characters) const;
    SecureString TrimStart(std::u32string_view characters = U" ") const;
    SecureString TrimEnd(std::u32string_view characters = U" ") const;
    // Copies the hidden bytes along with their mask, without decoding them.
    SecureString Clone() const { return *this; }
    // At most `count` parts; the last one contains the rest. With several separators, each of them
    // ends a part.
    List<SecureString> Split(std::string_view separator, int count = INT32_MAX,
                             bool skipEmpty = false) const;
    List<SecureString> Split(const List<std::string>& separators, int count = INT32_MAX,
                             bool skipEmpty = false) const;
    // A byte vector goes to the overload for UTF-8 below instead, because a function that is no
    // template is preferred for an equal match.
    template <class T>
    static SecureString ValueOf(const T& value) {
        return JString::ValueOf(value);
    }
    static SecureString ValueOf(const std::u32string& characters, int offset, int count) {
        return JString::ValueOf(characters, offset, count);
    }
    static SecureString ValueOf(const std::vector<uint8_t>& utf8);

  private:
    // Hidden with mask_, byte by byte. Changing one without the other would garble the text.
    std::string hidden_;
    char mask_ = 0;
};
SecureString operator+(const SecureString& a, const std::convertible_to<std::string_view> auto& b) {
    return a.Concat(b);
}
// Needed beside the template above, because a SecureString converts to std::string but not
// directly to a string_view.
inline SecureString operator+(const SecureString& a, const SecureString& b) {
    return a.Concat(b.Get());
}

// The same for bytes.
class SecureByteArray {
  public:
    SecureByteArray() = default;
    SecureByteArray(std::span<const uint8_t> bytes) { Set(bytes); }
    // Lets a vector be passed where a SecureByteArray is expected; through a span it would take
    // two conversions, which C++ does not do implicitly.
    SecureByteArray(const std::vector<uint8_t>& bytes) { Set(bytes); }

    SecureByteArray& Set(std::span<const uint8_t> bytes);
    std::vector<uint8_t> Get() const;
    std::vector<uint8_t> ToArray() const { return Get(); }
    // Decodes just this byte. An index behind the end throws std::out_of_range.
    uint8_t operator[](size_t index) const { return uint8_t(hidden_.at(index) ^ mask_); }
    size_t Size() const { return hidden_.size(); }
    bool operator==(const SecureByteArray& other) const { return Get() == other.Get(); }
    static void Arraycopy(const SecureByteArray& from, int fromAt, SecureByteArray& to, int toAt,
                          int length);

  private:
    std::vector<uint8_t> hidden_;
    uint8_t mask_ = 0;
};

using XByte = SecureByte;
using XShort = SecureShort;
using XInt = SecureInt;
using XLong = SecureLong;
using XFloat = SecureNumber<float>;
using XDouble = SecureNumber<double>;
using XString = SecureString;

}  // namespace morvo
