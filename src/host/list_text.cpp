/*
 * Writes lists of optional texts, nested up to three deep, as a single text, and splits text into
 * lists of these shapes. Present entries stand in quotes and missing ones leave nothing between
 * the separators, so an empty entry and a missing one stay different. Escape protects separators
 * inside an entry with a backslash, Split steps over them, and Unescape takes the backslashes off
 * at the end.
 */
#include "host/list_text.h"

namespace morvo::native::StringUtil {

static constexpr std::string_view special = ",&@\\";

// The entry a,b becomes "a\,b" with its quotes. Quotes inside an entry are not escaped, because
// Unescape removes just the first and the last character.
std::string Escape(const Entry& entry) {
    if (!entry) return "";
    std::string token = "\"";
    for (char c : *entry) {
        if (special.find(c) != special.npos) token += '\\';
        token += c;
    }
    return token + '"';
}

Entry Unescape(std::string_view token) {
    if (token.empty()) return std::nullopt;
    token.remove_prefix(1);
    if (!token.empty()) token.remove_suffix(1);
    std::string entry;
    for (size_t i = 0; i < token.size(); i++) {
        // In a token from Escape, the character found here is the backslash, and the one after it
        // is taken as it is. If nothing follows, the entry ends.
        if (special.find(token[i]) != special.npos && ++i == token.size()) break;
        entry += token[i];
    }
    return entry;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    // There is at least one piece, even for an empty text, and separators side by side give empty
    // pieces.
    std::vector<std::string> pieces(1);
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == separator) {
            pieces.emplace_back();
            continue;
        }
        pieces.back() += text[i];
        // The backslash stays in the piece, because the piece may be split again and Unescape
        // still needs it.
        if (text[i] == '\\' && i + 1 < text.size()) pieces.back() += text[++i];
    }
    return pieces;
}

template <class List, class Write>
static std::string Join(const List& list, char separator, Write write) {
    std::string text;
    for (const auto& item : list) {
        // Compares addresses, not values, so items equal to the first one still get their
        // separator.
        if (&item != &list.front()) text += separator;
        text += write(item);
    }
    return text;
}

std::string GetString(const std::vector<Entry>& list) { return Join(list, ',', Escape); }
std::string GetString(const std::vector<std::vector<Entry>>& list) {
    return Join(list, ',', [](const auto& inner) { return Join(inner, '&', Escape); });
}
std::string GetString(const std::vector<std::vector<std::vector<Entry>>>& list) {
    return Join(list, ',', [](const auto& middle) {
        return Join(middle, '&', [](const auto& inner) { return Join(inner, '@', Escape); });
    });
}

// An empty text gives a list with one missing entry, not an empty list.
std::vector<Entry> GetStrArray(std::string_view text) {
    std::vector<Entry> list;
    for (const std::string& token : Split(text, ',')) list.push_back(Unescape(token));
    return list;
}
std::vector<std::vector<Entry>> GetStrArray2(std::string_view text) {
    std::vector<std::vector<Entry>> list;
    for (const std::string& part : Split(text, '&')) list.push_back(GetStrArray(part));
    return list;
}
std::vector<std::vector<std::vector<Entry>>> GetStrArray3(std::string_view text) {
    std::vector<std::vector<std::vector<Entry>>> list;
    for (const std::string& part : Split(text, '@')) list.push_back(GetStrArray2(part));
    return list;
}

}  // namespace morvo::native::StringUtil
