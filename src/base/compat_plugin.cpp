#include "base/compat_plugin.h"

#include <cstdlib>
#include <ctime>

namespace morvo {
namespace {

JLocale locale = JLocale::US;
std::string timeZone = "UTC";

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
    setenv("TZ", timeZone.c_str(), 1);
    tzset();
}

const std::string& CompatPlugin::GetDefaultTimeZone() { return timeZone; }
int64_t CompatPlugin::GetUtcOffset() { return -int64_t(::timezone) * 1000; }

}  // namespace morvo
