#include "base/compat_plugin.h"

#include <cstdlib>
#include <ctime>

#include "base/clock.h"

namespace morvo {
namespace {

JLocale locale = JLocale::US;
std::string timeZone = "UTC";
int64_t utcOffset = 0;

// The smallest offset of the year, since some countries call their summer time the standard one.
int64_t FindStandardOffset() {
    constexpr int64_t kWeek = 7 * 86400 * 1000ll;
    int64_t now = Clock::WallMs(), smallest = CompatPlugin::GetLocalOffset(now);
    for (int week = 1; week < 52; week++)
        smallest = std::min(smallest, CompatPlugin::GetLocalOffset(now + week * kWeek));
    return smallest;
}

}  // namespace

const JLocale JLocale::JAPAN = {"ja", "JP"};
const JLocale JLocale::JAPANESE = {"ja", ""};
const JLocale JLocale::US = {"en", "US"};
const JLocale JLocale::ENGLISH = {"en", ""};

JLocale JLocale::Parse(std::string_view text) {
    size_t dash = std::min(text.find('-'), text.size());
    std::string_view country = text.substr(std::min(dash + 1, text.size()));
    return {std::string(text.substr(0, dash)), std::string(country.substr(0, country.find('-')))};
}

const JLocale& JLocale::GetDefault() { return locale; }

void CompatPlugin::Init(std::string_view newLocale, const std::string& newTimeZone) {
    locale = JLocale::Parse(newLocale);
    timeZone = newTimeZone;
    if (!timeZone.empty()) setenv("TZ", timeZone.c_str(), 1);
    tzset();
    utcOffset = FindStandardOffset();
}

const std::string& CompatPlugin::GetDefaultTimeZone() { return timeZone; }
int64_t CompatPlugin::GetUtcOffset() { return utcOffset; }
int64_t CompatPlugin::GetLocalOffset(int64_t millis) {
    time_t seconds = time_t(millis / 1000);
    tm local{};
    localtime_r(&seconds, &local);
    return int64_t(local.tm_gmtoff) * 1000;
}

}  // namespace morvo
