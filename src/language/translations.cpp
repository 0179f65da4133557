/*
 * Builds a map from source texts to translations that accepts several spellings of the same text.
 * The constructor brings colour tags into one form, removes a place tag at the start, adds missing
 * closing tags and stores a row under up to three keys. Find compares exactly, so a text is found
 * only if it has one of these forms.
 */
#include "language/translations.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <optional>

#include <fmt/format.h>

#include "base/text.h"

namespace morvo {

namespace {

// "RRGGBB" or "r, g, b"
std::optional<std::array<int, 3>> ReadColor(std::string_view text) {
    // "ff8000" and "255, 128, 0" both give 255, 128 and 0. Apart from spaces around it, a part
    // must be a number to its end, or there is no colour.
    std::array<int, 3> color{};
    auto number = [](std::string_view part, int base, int& value) {
        while (part.starts_with(' ')) part.remove_prefix(1);
        while (part.ends_with(' ')) part.remove_suffix(1);
        auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), value, base);
        return error == std::errc() && end == part.data() + part.size();
    };
    size_t first = text.find(','), second = text.find(',', first + 1);
    if (first == text.npos) {
        for (size_t i = 0; i < 3; i++)
            if (text.size() != 6 || !number(text.substr(2 * i, 2), 16, color[i])) return {};
        return color;
    }
    if (second == text.npos || !number(text.substr(0, first), 10, color[0]) ||
        !number(text.substr(first + 1, second - first - 1), 10, color[1]) ||
        !number(text.substr(second + 1), 10, color[2]))
        return {};
    return color;
}

// Writes all colour tags in the same format.
std::string WithColors(const std::string& text, bool decimal) {
    constexpr std::string_view kTag = "<co=";
    std::string result;
    size_t at = 0;
    while (true) {
        size_t start = text.find(kTag, at), end = text.find('>', start);
        if (start == text.npos || end == text.npos) return result + text.substr(at);
        start += kTag.size();
        // This copies up to and including "<co=". The search goes on at the '>', so the next round
        // copies that too. A colour that cannot be read stays as it was.
        result += text.substr(at, start - at);
        if (auto c = ReadColor(std::string_view(text).substr(start, end - start)))
            result += decimal ? fmt::format("{},{},{}", (*c)[0], (*c)[1], (*c)[2])
                              : fmt::format("{:02x}{:02x}{:02x}", (*c)[0], (*c)[1], (*c)[2]);
        else
            result += text.substr(start, end - start);
        at = end;
    }
}

void DropPlace(std::string& text) {
    // Without a '>' find gives npos, npos + 1 is 0, and nothing is erased.
    if (text.starts_with("<po=")) text.erase(0, text.find('>') + 1);
}

}  // namespace

std::string Lower(std::string_view text) { return ToLower(std::string(Trim(text))); }

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    // Going on behind the inserted text lets `to` contain `from`, as when quotes are doubled.
    // `from` must not be empty, or the loop would not end.
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}

std::string Language::AdjustMacroScope(std::string text) {
    std::vector<std::string> open;
    for (size_t at = 0; (at = text.find('<', at)) != text.npos; at++) {
        std::string_view rest = std::string_view(text).substr(at);
        for (std::string_view name : {"co", "si", "st"}) {
            std::string closing = fmt::format("</{}>", name);
            if (rest.starts_with(fmt::format("<{}=", name))) open.push_back(closing);
            if (!rest.starts_with(closing)) continue;
            // A closing tag cancels the latest open one of its kind, even if others were opened
            // after it. One without a partner is ignored.
            auto last = std::find(open.rbegin(), open.rend(), closing);
            if (last != open.rend()) open.erase(std::next(last).base());
        }
    }
    for (const std::string& tag : open) text += tag;
    return text;
}

Translations::Translations(const Rows& rows, bool yen) {
    for (const auto& row : rows) {
        if (row.size() < 2) continue;
        std::string key = WithColors(row[0], false), text = row[1];
        DropPlace(key);
        DropPlace(text);
        text = Language::AdjustMacroScope(text);
        if (yen) {
            ReplaceAll(key, "\\", "¥");
            ReplaceAll(text, "\\", "¥");
        }
        // A key with "<co=ff8000>" is also stored with "<co=255,128,0>" and its closing tag.
        std::string closed = WithColors(Language::AdjustMacroScope(key), true), waves = closed;
        ReplaceAll(waves, "～", "〜");
        texts_.emplace(key, text);
        texts_.emplace(closed, text);
        texts_.emplace(waves, text);
    }
}

const std::string* Translations::Find(std::string_view text) const {
    auto found = texts_.find(text);
    return found == texts_.end() ? nullptr : &found->second;
}

}  // namespace morvo
