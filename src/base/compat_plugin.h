#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace morvo {

struct JLocale {
    std::string language, country;
    bool operator==(const JLocale&) const = default;

    std::string ToString() const { return country.empty() ? language : language + "-" + country; }
    static JLocale Parse(std::string_view text);  // "en-US", "ja"
    static const JLocale& GetDefault();           // of this machine

    static const JLocale JAPAN, JAPANESE, US, ENGLISH;
};

// What the operating system says about where the player lives. Asked once, at start.
namespace CompatPlugin {

// The host's answers: "ja-JP", "Asia/Tokyo". From then on the C library's local time is of this
// zone as well; without a name it stays the machine's.
void Init(std::string_view locale, const std::string& timeZone);

const std::string& GetDefaultTimeZone();  // as the host named it
// Milliseconds east of Greenwich: all year the same, for the rules of the game, and as the clocks
// on the wall show it at a moment.
int64_t GetUtcOffset();
int64_t GetLocalOffset(int64_t millis);

}  // namespace CompatPlugin

}  // namespace morvo
