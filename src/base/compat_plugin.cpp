/*
 * Holds the player's language, country and time zone in variables of this file, and answers
 * questions about time offsets and memory through the C library. Init replaces the starting values
 * (en, US, UTC, offset 0) and works out the year-round offset once. GetLocalOffset instead asks
 * the C library on each call, so its answer follows daylight saving time.
 */
#include "base/compat_plugin.h"

#include <unistd.h>

#include <cstdlib>
#include <ctime>

#include "base/clock.h"

namespace morvo {
namespace {

JLocale locale = {"en", "US"};
std::string timeZone = "UTC";
int64_t utcOffset = 0;

// The smallest offset of the year, because in some countries summer time is officially the standard
// time.
int64_t FindStandardOffset() {
    constexpr int64_t kWeek = 7 * 86400 * 1000ll;
    int64_t now = Clock::WallMs(), smallest = CompatPlugin::GetLocalOffset(now);
    // Samples now and the next 51 weeks. A zone with 3600000 in winter and 7200000 in summer
    // yields 3600000.
    for (int week = 1; week < 52; week++)
        smallest = std::min(smallest, CompatPlugin::GetLocalOffset(now + week * kWeek));
    return smallest;
}

}  // namespace

const JLocale JLocale::CANADA = {"en", "CA"};
const JLocale JLocale::CANADA_FRENCH = {"fr", "CA"};
const JLocale JLocale::CHINA = {"zh", "CN"};
const JLocale JLocale::CHINESE = {"zh", ""};
const JLocale JLocale::ENGLISH = {"en", ""};
const JLocale JLocale::FRANCE = {"fr", "FR"};
const JLocale JLocale::FRENCH = {"fr", ""};
const JLocale JLocale::GERMAN = {"de", ""};
const JLocale JLocale::GERMANY = {"de", "DE"};
const JLocale JLocale::ITALIAN = {"it", ""};
const JLocale JLocale::ITALY = {"it", "IT"};
const JLocale JLocale::JAPAN = {"ja", "JP"};
const JLocale JLocale::JAPANESE = {"ja", ""};
const JLocale JLocale::KOREA = {"ko", "KR"};
const JLocale JLocale::KOREAN = {"ko", ""};
const JLocale JLocale::PRC = {"zh", "CN"};
const JLocale JLocale::ROOT = {"", ""};
const JLocale JLocale::SIMPLIFIED_CHINESE = {"zh", "CN"};
const JLocale JLocale::TAIWAN = {"zh", "TW"};
const JLocale JLocale::TRADITIONAL_CHINESE = {"zh", "TW"};
const JLocale JLocale::UK = {"en", "GB"};
const JLocale JLocale::US = {"en", "US"};

JLocale JLocale::Parse(std::string_view text) {
    // Without a dash, both positions are clamped to the end: "ja" gives language "ja" and an empty
    // country. "en-US" splits at 2, and a second dash would end the country.
    size_t dash = std::min(text.find('-'), text.size());
    std::string_view country = text.substr(std::min(dash + 1, text.size()));
    return {std::string(text.substr(0, dash)), std::string(country.substr(0, country.find('-')))};
}

const JLocale& JLocale::GetDefault() { return locale; }

void CompatPlugin::Init(std::string_view newLocale, const std::string& newTimeZone) {
    locale = JLocale::Parse(newLocale);
    timeZone = newTimeZone;
    // TZ must be set before tzset reads it, and the offset search after that needs the new zone.
    // An empty name leaves TZ untouched.
    if (!timeZone.empty()) setenv("TZ", timeZone.c_str(), 1);
    tzset();
    utcOffset = FindStandardOffset();
}

const std::string& CompatPlugin::GetDefaultTimeZone() { return timeZone; }
std::array<std::string, 2> CompatPlugin::GetDefaultLocale() {
    return {locale.language, locale.country};
}
int64_t CompatPlugin::GetUtcOffset() { return utcOffset; }
int64_t CompatPlugin::GetLocalOffset(int64_t millis) {
    time_t seconds = time_t(millis / 1000);
    tm local{};
    localtime_r(&seconds, &local);
    // tm_gmtoff counts seconds east of UTC, so 32400 becomes 32400000.
    return int64_t(local.tm_gmtoff) * 1000;
}

int64_t CompatPlugin::FreeMemory() {
    // The cast makes the product 64 bits wide even where long has 32.
    return int64_t(sysconf(_SC_AVPHYS_PAGES)) * sysconf(_SC_PAGESIZE);
}
int64_t CompatPlugin::TotalMemory() {
    return int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE);
}

}  // namespace morvo
