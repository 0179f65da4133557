// The offsets of named time zones.
#include <algorithm>
#include <charconv>
#include <fstream>
#include <optional>
#include <unordered_map>

#include "base/compat_plugin.h"

namespace morvo {
namespace {

constexpr int kMinute = 60 * 1000;

// Zones by their minutes ahead of UTC, for machines that do not know them. The values are from
// early 2015, without daylight saving time, and include the short names used by phones.
constexpr struct {
    int minutes;
    std::string_view names;
} kZones[] = {
#include "base/utc_offset_table.inc"
};

std::unordered_map<std::string_view, int> table;  // milliseconds

// Removes a name and its time from the start of a rule like "CET-1CEST,M3.5.0,M10.5.0/3". Returns
// the minutes ahead of UTC, if the rule has any.
std::optional<int> TakeOffset(std::string_view& rule) {
    auto isNumber = [](char c) { return std::isdigit(uint8_t(c)) || c == '-' || c == '+'; };
    size_t end = rule.starts_with('<') ? rule.find('>') + 1 : 0;
    while (end < rule.size() && rule[end] != ',' && !isNumber(rule[end])) end++;
    rule.remove_prefix(end);
    bool isBehind = !rule.starts_with('-');
    if (rule.starts_with('-') || rule.starts_with('+')) rule.remove_prefix(1);
    int parts[2] = {};
    for (int& part : parts) {
        auto [last, error] = std::from_chars(rule.data(), rule.data() + rule.size(), part);
        if (error != std::errc()) return std::nullopt;
        rule.remove_prefix(last - rule.data());
        if (!rule.starts_with(':')) break;
        rule.remove_prefix(1);
    }
    int minutes = parts[0] * 60 + parts[1];
    return isBehind ? -minutes : minutes;
}

// Reads the last line of the machine's file for the zone. It contains the current rule.
std::optional<int> AskMachine(const std::string& zone) {
    auto isPlain = [](char c) {
        return std::isalnum(uint8_t(c)) || c == '_' || c == '+' || c == '-';
    };
    if (!std::ranges::all_of(zone, [&](char c) { return isPlain(c) || c == '/'; })) return {};
    std::ifstream file("/usr/share/zoneinfo/" + zone, std::ios::binary);
    std::string line, last;
    while (std::getline(file, line)) last = line;
    std::string_view rule = last;
    std::optional<int> standard = TakeOffset(rule);
    if (!standard || rule.empty() || rule[0] == ',') return standard;
    // Officially Ireland has its standard time in summer, and one hour less in winter.
    return std::min(*standard, TakeOffset(rule).value_or(*standard + 60));
}

}  // namespace

size_t CompatPlugin::CreateUtcOffsetTable() {
    for (auto [minutes, names] : kZones) {
        while (!names.empty()) {
            size_t end = std::min(names.find(' '), names.size());
            table[names.substr(0, end)] = minutes * kMinute;
            names.remove_prefix(std::min(end + 1, names.size()));
        }
    }
    return table.size();
}

int CompatPlugin::GetUtcOffset(const std::string& zone) {
    if (std::optional<int> minutes = AskMachine(zone)) return *minutes * kMinute;
    if (table.empty()) CreateUtcOffsetTable();
    auto found = table.find(zone);
    return found == table.end() ? 0 : found->second;
}

}  // namespace morvo
