#pragma once

#include <atomic>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "base/list_util.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {

// The progress of a long operation in percent.
struct Progress {
    std::atomic<int> Value = 0;
};

namespace Extensions {

inline double GetDecimals(double v) { return v - std::trunc(v); }
// "  3.14" for figures 3 and decimals 2. Digits are cut off, not rounded.
inline std::string ToString(double v, int figures, int decimals) {
    std::string text = fmt::format("{:>{}}", int64_t(v), figures);
    if (decimals <= 0) return text;
    return text +
           fmt::format(".{:0{}}", int64_t(GetDecimals(v) * std::pow(10, decimals)), decimals);
}

}  // namespace Extensions

namespace IdUtil {
using morvo::SearchUnusedId;
}

namespace KitUtil {

// For a garbage collector; this program has none.
inline int64_t GetZentHeapSize() { return 0; }
inline int64_t GetZentUsedSize() { return 0; }

// Whether the running version, for instance "2018.1.0b4", is the wanted one or newer. Only parts
// that both versions have are compared.
inline bool CheckKitVersion(std::string_view running, std::string_view wanted) {
    auto parts = [](std::string_view version) {
        version = Trim(version);
        size_t end = version.find_first_not_of("0123456789.");
        return StringUtil::SplitIntegers(version.substr(0, end), ".");
    };
    List<int> have = parts(running), want = parts(wanted);
    for (size_t i = 0; i < have.size() && i < want.size(); i++)
        if (have[i] != want[i]) return have[i] > want[i];
    return true;
}

}  // namespace KitUtil

}  // namespace morvo
