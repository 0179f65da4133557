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

// Language, country and time zone of the player, as the operating system tells them at start.
namespace CompatPlugin {

// Takes the host's answers, such as "ja-JP" and "Asia/Tokyo". The local time of the C library then
// uses this zone, too; without a name it keeps that of the machine.
void Init(std::string_view locale, const std::string& timeZone);

std::array<std::string, 2> GetDefaultLocale();  // language and country
const std::string& GetDefaultTimeZone();        // as the host named it
// Milliseconds by which local time is ahead of UTC. The first is the same all year, for the rules
// of the game; the second has summer time, as the player's clocks show it at that moment.
int64_t GetUtcOffset();
int64_t GetLocalOffset(int64_t millis);
// The same for another zone, such as "Asia/Tokyo", without its summer time; 0 for an unknown one.
int GetUtcOffset(const std::string& zone);
size_t CreateUtcOffsetTable();  // of the zones that we know by ourselves; returns their number

int64_t FreeMemory();  // bytes of this machine
int64_t TotalMemory();

}  // namespace CompatPlugin

}  // namespace morvo
