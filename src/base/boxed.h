/*
 * Wraps plain numbers in small value types that convert to and from their number without a cast,
 * so they can stand in ordinary arithmetic. JNumber holds the value, and the derived types add
 * named getters, text forms and, for the numeric ones, parsing through the free functions of the
 * same name. Nothing is virtual, so the declared type of a wrapper decides which ToString runs.
 * JMath has no state, while each JRandom owns an engine that its calls advance.
 */
#pragma once

#include <cmath>
#include <cstdint>
#include <limits>
#include <random>
#include <string>
#include <string_view>
#include <type_traits>

#include <fmt/format.h>

#include "base/clock.h"
#include "base/numbers.h"
#include "base/text.h"

// Numbers, characters and mathematics with their older names. New code uses base/text.h and the
// standard library.
namespace morvo {

template <class T>
struct JNumber {
    static constexpr T MAX_VALUE = std::numeric_limits<T>::max();
    // lowest() and not min(), which for float and double would be the smallest positive number.
    static constexpr T MIN_VALUE = std::numeric_limits<T>::lowest();

    T value_;
    JNumber(T value = 0) : value_(value) {}
    operator T() const { return value_; }
    std::string ToString() const { return fmt::to_string(value_); }
    template <class Other>  // a JInteger never equals a JLong
    bool Equals(const Other& other) const {
        // Other must be this JNumber or derive from it. A plain number does not, so
        // JInteger(5).Equals(5) is false. The check happens at compile time because such a type
        // has no value_.
        if constexpr (std::is_base_of_v<JNumber, Other>)
            return value_ == other.value_;
        else
            return false;
    }
    // Uses only the value, so two numbers that are equal by Equals have the same hash.
    size_t GetHashCode() const { return std::hash<T>()(value_); }
};

// Always hexadecimal digits, for any radix. A negative number starts with a minus sign.
template <class T>
std::string ToSignedHex(T value) {
    // Negating the unsigned form also works for the smallest value, where a signed negation would
    // overflow. For -255 the digits are 0xffffff01, their negation is 0xff, and the text is "-ff".
    std::make_unsigned_t<T> digits = value;
    return value < 0 ? fmt::format("-{:x}", -digits) : fmt::format("{:x}", digits);
}

struct JByte : JNumber<int8_t> {
    using JNumber::JNumber;
    int8_t ByteValue() const { return value_; }
    static int8_t ParseByte(std::string_view s, int radix = 10) {
        // The namespace is needed here and in the other parsing functions: without it the name
        // would find this member, which would call itself.
        return morvo::ParseByte(s, radix);
    }
};
struct JShort : JNumber<int16_t> {
    using JNumber::JNumber;
    int16_t ShortValue() const { return value_; }
    static int16_t ParseShort(std::string_view s, int radix = 10) {
        return morvo::ParseShort(s, radix);
    }
};
struct JInteger : JNumber<int32_t> {
    using JNumber::JNumber;
    using JNumber::ToString;
    int32_t IntValue() const { return value_; }
    static int32_t ParseInt(std::string_view s, int radix = 10) {
        return morvo::ParseInt(s, radix);
    }
    static JInteger ValueOf(std::string_view s, int radix = 10) { return ParseInt(s, radix); }
    // These overloads would hide the inherited ToString() if the `using` above did not bring it
    // back.
    static std::string ToString(int32_t i) { return fmt::to_string(i); }
    static std::string ToString(int32_t i, int) { return ToSignedHex(i); }
    static std::string ToBinaryString(uint32_t i) { return fmt::format("{:b}", i); }
    // The parameter is unsigned, so a negative number shows its bits: -1 gives "ffffffff", while
    // ToString(-1, 16) gives "-1".
    static std::string ToHexString(uint32_t i) { return fmt::format("{:x}", i); }
    static std::string ToOctalString(uint32_t i) { return fmt::format("{:o}", i); }
};
struct JLong : JNumber<int64_t> {
    using JNumber::JNumber;
    using JNumber::ToString;
    int64_t LongValue() const { return value_; }
    static int64_t ParseLong(std::string_view s, int radix = 10) {
        return morvo::ParseLong(s, radix);
    }
    static std::string ToString(int64_t l) { return fmt::to_string(l); }
    static std::string ToString(int64_t l, int) { return ToSignedHex(l); }
};

template <class T>
struct JReal : JNumber<T> {
    static constexpr T NaN = std::numeric_limits<T>::quiet_NaN();
    static constexpr T POSITIVE_INFINITY = std::numeric_limits<T>::infinity();
    static constexpr T NEGATIVE_INFINITY = -POSITIVE_INFINITY;

    using JNumber<T>::JNumber;
    using JNumber<T>::ToString;
    static std::string ToString(T value) { return fmt::to_string(value); }
    static bool IsInfinite(T value) { return std::isinf(value); }
    static bool IsNaN(T value) { return std::isnan(value); }
    // `this->` is required because the base class depends on T, and the compiler does not look
    // there for a bare name.
    bool IsInfinite() const { return IsInfinite(this->value_); }
    bool IsNaN() const { return IsNaN(this->value_); }
};
struct JFloat : JReal<float> {
    using JReal::JReal;
    float FloatValue() const { return value_; }
    static float ParseFloat(std::string_view s) { return morvo::ParseFloat(s); }
    static JFloat ValueOf(std::string_view s) { return ParseFloat(s); }
};
struct JDouble : JReal<double> {
    using JReal::JReal;
    double DoubleValue() const { return value_; }
    static double ParseDouble(std::string_view s) { return morvo::ParseDouble(s); }
    static JDouble ValueOf(std::string_view s) { return ParseDouble(s); }
};

struct JBoolean : JNumber<bool> {
    using JNumber::JNumber;
    bool BooleanValue() const { return value_; }
    // Replaces the inherited version, which would write "true" and "false" in lower case.
    std::string ToString() const { return value_ ? "True" : "False"; }
};

// Knows the letters and digits of all writing systems. The language of the machine does not matter.
struct JCharacter : JNumber<char16_t> {
    using JNumber::JNumber;
    char16_t CharValue() const { return value_; }
    // The value is a single 16-bit unit, so characters above U+FFFF do not fit into it. The static
    // functions take a char32_t and accept them.
    std::string ToString() const { return FromCodePoints(std::u32string(1, value_)); }
    static bool IsDigit(char32_t c);
    static bool IsLowerCase(char32_t c);
    static bool IsUpperCase(char32_t c);
    static char32_t ToLowerCase(char32_t c);
    static char32_t ToUpperCase(char32_t c);
};

struct JMath {
    static constexpr double E = 2.718281828459045, PI = 3.141592653589793;
    template <class T>
    static constexpr T Abs(T a) {
        // The smallest integer of a type has no positive counterpart, so it must not be passed.
        return a < 0 ? -a : a;
    }
    template <class T>
    static constexpr T Max(T a, T b) {
        // A comparison with NaN is false, so b is returned if either number is NaN: the order of
        // the arguments matters then.
        return a > b ? a : b;
    }
    template <class T>
    static constexpr T Min(T a, T b) {
        return a < b ? a : b;
    }
    static double Ceil(double a) { return std::ceil(a); }
    static double Floor(double a) { return std::floor(a); }
    static double Sin(double a) { return std::sin(a); }
    static double Cos(double a) { return std::cos(a); }
    static double Tan(double a) { return std::tan(a); }
    static double Sqrt(double a) { return std::sqrt(a); }
    static constexpr double ToDegrees(double radians) { return radians * 180 / PI; }
    static constexpr double ToRadians(double degrees) { return degrees * PI / 180; }
};

// A random generator with its own seed. The rules of the game use base/random.h.
class JRandom {
  public:
    explicit JRandom(int64_t seed = Clock::WallMs()) { SetSeed(seed); }
    // Only the lower 32 bits count: the seeds 1 and 4294967297 give the same sequence.
    void SetSeed(int64_t seed) { engine_.seed(uint32_t(seed)); }
    // The engine gives 32 bits, and the remainder brings them into 0 to 2147483646, which fits an
    // int. INT32_MAX itself never comes out.
    int NextInt() { return int(engine_() % INT32_MAX); }  // 0 or more
    int NextInt(int n) { return Mod(NextInt(), n); }
    // Has the same range as NextInt and uses up one number of the same sequence.
    int64_t NextLong() { return NextInt(); }

  private:
    std::mt19937 engine_;
};

}  // namespace morvo
