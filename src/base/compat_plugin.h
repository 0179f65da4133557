#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace morvo {

struct JLocale {
    std::string language, country;
    bool operator==(const JLocale&) const = default;
    const std::string& GetLanguage() const { return language; }
    const std::string& GetCountry() const { return country; }

    std::string ToString() const { return country.empty() ? language : language + "-" + country; }
    static JLocale Parse(std::string_view text);  // "en-US", "ja"
    static const JLocale& GetDefault();           // of this machine

    static const JLocale CANADA, CANADA_FRENCH, CHINA, CHINESE, ENGLISH, FRANCE, FRENCH, GERMAN,
        GERMANY, ITALIAN, ITALY, JAPAN, JAPANESE, KOREA, KOREAN, PRC, ROOT, SIMPLIFIED_CHINESE,
        TAIWAN, TRADITIONAL_CHINESE, UK, US;
};

// Language, country and time zone of the player. The operating system reports them at the start.
namespace CompatPlugin {

// Sets the values from the host, for instance "ja-JP" and "Asia/Tokyo". The C library then uses
// this zone for local times, too. Without a name it uses the zone of the machine.
void Init(std::string_view locale, const std::string& timeZone);

std::array<std::string, 2> GetDefaultLocale();  // language and country
const std::string& GetDefaultTimeZone();        // the name from the host
// The difference between local time and UTC in milliseconds. The first one is the same all year and
// is for the rules of the game. The second one includes daylight saving time, like the player's
// clocks at that moment.
int64_t GetUtcOffset();
int64_t GetLocalOffset(int64_t millis);
// The same for another zone, for instance "Asia/Tokyo", without daylight saving time. 0 for an
// unknown one.
int GetUtcOffset(const std::string& zone);
size_t CreateUtcOffsetTable();  // for the zones in our own table; returns their number

int64_t FreeMemory();  // bytes of this machine
int64_t TotalMemory();

}  // namespace CompatPlugin

}  // namespace morvo
