#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <utility>

namespace morvo {

// A random mask whose lowest byte is never 0. It does not come from base/random.h, whose numbers
// must stay the same.
uint32_t DrawMask();

// A number that no cheating tool finds by searching the memory for what the screen shows: each
// write hides it behind another mask.
template <class T>
class SecureNumber {
  public:
    using Value = T;

    SecureNumber(T value = 0) { Set(value); }
    SecureNumber(const SecureNumber& other) { Set(other.Get()); }
    SecureNumber& operator=(const SecureNumber& other) { return Set(other.Get()); }

    T Get() const {
        uint64_t bits = value_ ^ mask_;
        T value;
        std::memcpy(&value, &bits, sizeof(T));
        return value;
    }
    SecureNumber& Set(T value) {
        mask_ = DrawMask();
        uint64_t bits = 0;
        std::memcpy(&bits, &value, sizeof(T));
        value_ = bits ^ mask_;
        return *this;
    }
    operator T() const { return Get(); }
    SecureNumber& operator+=(T n) { return Set(T(Get() + n)); }
    SecureNumber& operator-=(T n) { return Set(T(Get() - n)); }
    SecureNumber& operator++() { return *this += 1; }
    SecureNumber& operator--() { return *this -= 1; }

  private:
    uint64_t mask_, value_;
};
using SecureByte = SecureNumber<int8_t>;
using SecureShort = SecureNumber<int16_t>;
using SecureInt = SecureNumber<int32_t>;
using SecureLong = SecureNumber<int64_t>;
using SecureChar = SecureNumber<char16_t>;

// The same for texts and bytes. One that can be missing is a std::optional<SecureString>.
class SecureString {
  public:
    SecureString() = default;
    SecureString(std::string_view text) { Set(text); }
    SecureString(const std::string& text) : SecureString(std::string_view(text)) {}
    SecureString(const char* text) : SecureString(std::string_view(text)) {}

    std::string Get() const;
    void Set(std::string_view text);
    operator std::string() const { return Get(); }
    bool operator==(const SecureString& other) const { return Get() == other.Get(); }
    bool operator==(std::string_view other) const { return Get() == other; }

    size_t Size() const { return hidden_.size(); }
    bool IsEmpty() const { return hidden_.empty(); }

  private:
    std::string hidden_;
    char mask_ = 0;
};
using SecureByteArray = SecureString;

using ExByte = SecureByte;
using ExInt = SecureInt;
using ExLong = SecureLong;
using XByte = SecureByte;
using XShort = SecureShort;
using XInt = SecureInt;
using XLong = SecureLong;
using XFloat = SecureNumber<float>;
using XDouble = SecureNumber<double>;
using XString = SecureString;

}  // namespace morvo
