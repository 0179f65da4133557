/*
 * Gives older code the number, text, math, system and thread names it expects, as thin wrappers
 * over the standard library and the base headers. Little of it keeps state: a number struct holds
 * its value, JThread a function and the handle of its last job, and JRandom its own engine. Text
 * positions are ints; a negative one becomes a huge size_t on its way to the standard library, and
 * a failed search comes back as −1.
 */
#pragma once

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <limits>
#include <random>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "base/clock.h"
#include "base/job.h"
#include "base/numbers.h"
#include "base/string_util.h"
#include "base/text.h"

// Names that the older code of the house knows, over the standard library. New code uses that, and
// base/text.h.
namespace morvo {

template <class T>
struct JNumber {
    static constexpr T MAX_VALUE = std::numeric_limits<T>::max();
    // lowest and not min, which for float and double is the smallest positive normal number.
    static constexpr T MIN_VALUE = std::numeric_limits<T>::lowest();

    T value_ = 0;
    operator T() const { return value_; }
    std::string ToString() const { return fmt::to_string(value_); }
};

// The digits of a negative number stand behind its sign, whatever the radix: always hexadecimal.
template <class T>
std::string ToSignedHex(T value) {
    // Negating as unsigned also works for the lowest value, whose positive counterpart does not
    // fit T: −255 gives "-ff", and the lowest int32_t gives "-80000000".
    auto digits = std::make_unsigned_t<T>(value);
    return value < 0 ? fmt::format("-{:x}", std::make_unsigned_t<T>(0 - digits))
                     : fmt::format("{:x}", digits);
}

struct JByte : JNumber<int8_t> {
    // morvo:: is needed here and in the other parsers; without it the member would call itself.
    static int8_t ParseByte(std::string_view s, int radix = 10) {
        return morvo::ParseByte(s, radix);
    }
};
struct JShort : JNumber<int16_t> {
    static int16_t ParseShort(std::string_view s, int radix = 10) {
        return morvo::ParseShort(s, radix);
    }
};
struct JInteger : JNumber<int32_t> {
    static int32_t ParseInt(std::string_view s, int radix = 10) {
        return morvo::ParseInt(s, radix);
    }
    static JInteger ValueOf(std::string_view s, int radix = 10) { return {{ParseInt(s, radix)}}; }
    // The ToString functions declared here hide the one without arguments in JNumber.
    static std::string ToString(int32_t i) { return fmt::to_string(i); }
    static std::string ToString(int32_t i, int) { return ToSignedHex(i); }
    // These three show the bits of the number: ToHexString(-1) is "ffffffff", while ToString(-1,
    // 16) is "-1".
    static std::string ToBinaryString(int32_t i) { return fmt::format("{:b}", uint32_t(i)); }
    static std::string ToHexString(int32_t i) { return fmt::format("{:x}", uint32_t(i)); }
    static std::string ToOctalString(int32_t i) { return fmt::format("{:o}", uint32_t(i)); }
};
struct JLong : JNumber<int64_t> {
    static int64_t ParseLong(std::string_view s, int radix = 10) {
        return morvo::ParseLong(s, radix);
    }
    static std::string ToString(int64_t l) { return fmt::to_string(l); }
    static std::string ToString(int64_t l, int) { return ToSignedHex(l); }
};
struct JFloat : JNumber<float> {
    static float ParseFloat(std::string_view s) { return morvo::ParseFloat(s); }
    static bool IsInfinite(float v) { return std::isinf(v); }
    static bool IsNaN(float v) { return std::isnan(v); }
};
struct JDouble : JNumber<double> {
    static double ParseDouble(std::string_view s) { return morvo::ParseDouble(s); }
    static bool IsInfinite(double v) { return std::isinf(v); }
    static bool IsNaN(double v) { return std::isnan(v); }
};
struct JBoolean {
    bool value_ = false;
    operator bool() const { return value_; }
    std::string ToString() const { return value_ ? "True" : "False"; }
};
struct JCharacter {  // letters of ASCII, digits of ASCII and full width
    static bool IsDigit(char32_t c) { return (c >= '0' && c <= '9') || (c >= U'０' && c <= U'９'); }
    static bool IsLowerCase(char32_t c) { return c >= 'a' && c <= 'z'; }
    static bool IsUpperCase(char32_t c) { return c >= 'A' && c <= 'Z'; }
    static char32_t ToLowerCase(char32_t c) { return IsUpperCase(c) ? c + 32 : c; }
    static char32_t ToUpperCase(char32_t c) { return IsLowerCase(c) ? c - 32 : c; }
};

struct JMath {
    static constexpr double E = 2.718281828459045, PI = 3.141592653589793;
    template <class T>
    static constexpr T Abs(T a) {
        // Types smaller than int become int when negated, so the result is cast back.
        return a < 0 ? T(-a) : a;
    }
    template <class T>
    static constexpr T Max(T a, T b) {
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

// Positions count bytes.
namespace StringEx {
inline int Length(std::string_view s) { return int(s.size()); }
inline int CharAt(std::string_view s, int index) {
    // at throws for an index outside of the text. The cast gives high bytes as 128 to 255, not as
    // negative numbers.
    return static_cast<unsigned char>(std::string(s).at(size_t(index)));
}
inline std::string SubstringJ(std::string_view s, int begin, int end) {
    // `end` is exclusive: "house" from 1 to 3 gives "ou". An end behind the text stops at its last
    // byte, but a begin behind it throws.
    return std::string(s.substr(size_t(begin), size_t(end - begin)));
}
inline std::string SubstringJ(std::string_view s, int begin) {
    return std::string(s.substr(size_t(begin)));
}
inline int IndexOf(std::string_view s, char c, int from = 0) {
    // npos becomes −1 as an int.
    return int(s.find(c, size_t(from)));
}
inline int LastIndexOf(std::string_view s, char c) { return int(s.rfind(c)); }
inline bool StartsWith(std::string_view s, std::string_view prefix, int offset) {
    // The offset is compared first, because substr throws if it is past the end. An empty prefix
    // matches at any offset.
    return prefix.empty() ||
           (size_t(offset) <= s.size() && s.substr(size_t(offset)).starts_with(prefix));
}
inline std::string ToLowerCase(std::string_view s) {
    std::string result(s);
    // In UTF-8, bytes from 0x80 on belong to longer characters, so they must stay as they are.
    for (char& c : result) c = char(c & 0x80 ? c : JCharacter::ToLowerCase(char32_t(c)));
    return result;
}
inline std::string ToUpperCase(std::string_view s) {
    std::string result(s);
    for (char& c : result) c = char(c & 0x80 ? c : JCharacter::ToUpperCase(char32_t(c)));
    return result;
}
inline bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return ToLowerCase(a) == ToLowerCase(b);
}
}  // namespace StringEx

namespace JSystem {
inline int64_t CurrentTimeMillis() { return Clock::WallMs(); }
inline void Exit(int status) { std::exit(status); }
inline void Gc() {}
// Overlapping ranges of one list are copied as if through another.
template <class From, class To>
void Arraycopy(const From& from, int fromAt, To& to, int toAt, int length) {
    auto begin = std::begin(from) + fromAt, end = begin + length;
    auto target = std::begin(to) + toAt;
    // Towards the back, the last item must be copied first, or items would be overwritten before
    // they are read: {1, 2, 3, 4} from 0 to 1 with length 3 gives {1, 1, 2, 3}, not {1, 1, 1, 1}.
    if (fromAt < toAt)
        std::copy_backward(begin, end, target + length);
    else
        std::copy(begin, end, target);
}
}  // namespace JSystem

// A job of base/job.h that can be started later.
class JThread {
  public:
    explicit JThread(std::function<void()> run) : run_(std::move(run)) {}
    // run_ is kept, so Start can be called again; Interrupt then reaches the job of the latest
    // Start.
    void Start() { job_ = morvo::Start(Job<void>{.fetch = run_}); }
    void Interrupt() { job_.Cancel(); }
    static void Sleep(int64_t ms) { Jobs::Sleep(int(ms)); }

  private:
    std::function<void()> run_;
    JobHandle job_;
};

// A generator of its own; the game draws from base/random.h.
class JRandom {
  public:
    explicit JRandom(int64_t seed = Clock::WallMs()) { SetSeed(seed); }
    // Just the low 32 bits count, so seeds that differ by a multiple of 2^32 give the same
    // numbers.
    void SetSeed(int64_t seed) { engine_.seed(uint32_t(seed)); }
    // The shift leaves 31 bits, and the remainder turns the highest value into 0, so results go
    // from 0 to 0x7FFFFFFE.
    int NextInt() { return int((engine_() >> 1) % 0x7FFFFFFF); }  // 0 or more
    int NextInt(int n) { return Mod(NextInt(), n); }
    int64_t NextLong() { return NextInt(); }

  private:
    std::mt19937 engine_;
};

// How far a long operation has come, in percent.
struct Progress {
    // Atomic, so that one thread can read it while another sets it.
    std::atomic<int> Value = 0;
};

namespace Extensions {
// trunc cuts towards zero, so the sign stays: −2.75 gives −0.75.
inline double GetDecimals(double v) { return v - std::trunc(v); }
// "  3.14" for figures 3 and decimals 2; cut, not rounded.
inline std::string ToString(double v, int figures, int decimals) {
    std::string text = fmt::format("{:>{}}", int64_t(v), figures);
    if (decimals <= 0) return text;
    // For 2.0625 and 3 decimals, 0.0625 * 1000 is 62.5, cut to 62. The padding then adds the zero
    // in front: ".062".
    auto part = int64_t(GetDecimals(v) * std::pow(10, decimals));
    return text + fmt::format(".{:0{}}", part, decimals);
}
}  // namespace Extensions

namespace StringExtension {
inline std::string SeparateUpperCase(std::string_view text) {  // "TownHall" as "Town Hall"
    std::string result;
    for (char c : text) {
        // The first letter gets no space. Capitals in a row are split too: "ABC" becomes "A B C".
        if (!result.empty() && JCharacter::IsUpperCase(char32_t(c))) result += ' ';
        result += c;
    }
    return result;
}
inline std::string HeadToLowerCase(std::string text) {
    if (!text.empty()) text[0] = StringEx::ToLowerCase(text.substr(0, 1))[0];
    return text;
}
}  // namespace StringExtension

namespace KitUtil {
// Whether a version, "2018.1.0b4", has reached another; parts that one of them lacks count as
// equal.
inline bool CheckKitVersion(std::string_view running, std::string_view wanted) {
    auto parts = [](std::string_view version) {
        // Cuts at the first character that is neither digit nor dot: "2018.1.0b4" counts as 2018,
        // 1 and 0.
        version = Trim(version);
        return StringUtil::SplitIntegers(
            version.substr(0, version.find_first_not_of("0123456789.")), ".");
    };
    List<int> have = parts(running), want = parts(wanted);
    // The first different part decides, as a number: 2018.10 has reached 2018.9. 2018.1 also
    // passes for 2018.1.3, because their shared parts are equal.
    for (size_t i = 0; i < have.size() && i < want.size(); i++)
        if (have[i] != want[i]) return have[i] > want[i];
    return true;
}
}  // namespace KitUtil

}  // namespace morvo
