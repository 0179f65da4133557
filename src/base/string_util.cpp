/*
 * Cuts, joins, fills and converts UTF-8 texts. The short Split, SplitIntegers, ToLines and the
 * Replace for tab-separated arguments all end in the five-argument Split, which trims and handles
 * escaped separators. That Replace then translates the pieces and passes them to the overload that
 * fills the placeholders. GetString and GetCode apply the same UTF-8 test, so the encoding named
 * by one is the one the other reads with.
 */
#include "base/string_util.h"

#include <fmt/format.h>

#include "base/hooks.h"
#include "base/shift_jis.h"
#include "base/text.h"

namespace morvo::StringUtil {

List<std::string> Split(std::string_view text, std::string_view separator, bool skipEmpty) {
    return Split(text, separator, true, skipEmpty, false);
}

List<std::string> Split(std::string_view text, std::string_view separator, bool trim,
                        bool skipEmpty, bool escape) {
    List<std::string> pieces;
    if (text.empty()) return pieces;
    if (separator.empty()) throw std::logic_error("a text is split at an empty separator");
    // Outlives a loop pass, because a part with escaped separators arrives in several stretches:
    // with escape and ",", the text "a\,b,c" first adds "a," and then finishes "a,b"; "c" follows.
    std::string piece;
    auto finish = [&](std::string_view end) {
        piece += end;
        // Before trimming, so a tab or line break written as \t or \n at the end of a part is
        // trimmed away too.
        if (escape) piece = Escape(piece);
        if (trim) piece = std::string(Trim(piece));
        if (!piece.empty() || !skipEmpty) pieces.push_back(std::move(piece));
        piece.clear();
    };
    for (size_t from = 0;;) {
        size_t at = text.find(separator, from);
        if (at == std::string_view::npos) {
            finish(text.substr(from));
            return pieces;
        }
        // An odd count means that the last backslash belongs to the separator. In an even one the
        // backslashes pair up among themselves: "a\\,b" is split, and Escape turns its first part
        // into "a\".
        size_t backslashes = 0;
        while (escape && at - backslashes > from && text[at - backslashes - 1] == '\\')
            backslashes++;
        if (backslashes % 2 == 1) {  // no separator; removes the backslash
            piece += text.substr(from, at - from - 1);
            piece += separator;
        } else {
            finish(text.substr(from, at - from));
        }
        from = at + separator.size();
    }
}

List<int> SplitIntegers(std::string_view text, std::string_view separator) {
    List<int> numbers;
    for (const std::string& piece : Split(text, separator, true))
        numbers.push_back(ParseInt(piece));
    return numbers;
}

// A backslash before any other character disappears together with it, and so does one at the end:
// "a\qb" gives "ab".
std::string Escape(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] != '\\') {
            result += text[i];
        } else if (++i < text.size()) {
            if (text[i] == 't') result += '\t';
            if (text[i] == 'n') result += '\n';
            if (text[i] == '\\') result += '\\';
        }
    }
    return result;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result(text);
    if (from.empty()) return result;
    // If the new text contains the old one, replacing again would never end.
    bool cascade = to.find(from) == std::string_view::npos;
    for (size_t at = 0; (at = result.find(from, at)) != std::string::npos;) {
        result.replace(at, from.size(), to);
        if (!cascade)
            at += to.size();
        else  // a new occurrence can start up to this much earlier
            at -= std::min(at, from.size() - 1);
    }
    return result;
}

std::string Replace(std::string_view text, std::string_view args) {
    if (args.empty()) return std::string(text);
    // Empty parts stay, since the position of a part is its placeholder number: in "a", tab, tab,
    // "b" the text for <2> is "b".
    List<std::string> pieces = Split(args, "\t", false, false, false);
    for (std::string& piece : pieces) piece = Hooks::translate(piece);
    return Replace(text, pieces);
}

std::string Replace(std::string_view text, const List<std::string>& args) {
    std::string result;
    while (!text.empty()) {
        size_t digits = 0;
        if (text[0] == '<')
            while (digits + 1 < text.size() && text[digits + 1] >= '0' && text[digits + 1] <= '9')
                digits++;
        // One to three digits without a leading zero: <0> and <12> count, <01> does not. ParseInt
        // therefore cannot overflow. A number without an argument stays in the text as it is.
        bool placeholder = digits > 0 && digits < 4 && digits + 1 < text.size() &&
                           text[digits + 1] == '>' && (digits == 1 || text[1] != '0');
        size_t index = placeholder ? size_t(ParseInt(text.substr(1, digits))) : args.size();
        if (index < args.size()) {
            result += args[index];
            text.remove_prefix(digits + 2);
        } else {
            result += text[0];
            text.remove_prefix(1);
        }
    }
    return result;
}

std::string Join(std::string_view separator, const List<std::string>& pieces) {
    std::string result;
    Join(result, separator, pieces);
    return result;
}

void Join(std::string& text, std::string_view separator, const List<std::string>& pieces) {
    for (const std::string& piece : pieces) {
        // Tests the text, not the position: with ",", the pieces "" and "a" give "a" in an empty
        // text, but "a" and "" give "a,".
        if (!text.empty()) text += separator;
        text += piece;
    }
}

// A padding character goes in whole: filling "5" to 3 bytes with U+3000 gives 4 bytes. Longer
// texts are not cut.
std::string FormatString(std::string_view text, int length, char32_t padding, bool left) {
    std::string pad, character;
    AppendCodePoint(character, padding);
    while (int(text.size() + pad.size()) < length) pad += character;
    return left ? std::string(text) + pad : pad + std::string(text);
}

std::string ToWideString(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        char32_t character = NextCodePoint(text);
        // The full-width forms lie at a fixed distance: "A", 0x41, becomes 0xFF21. The space is
        // outside the range and stays.
        AppendCodePoint(result,
                        character > ' ' && character < 0x7F ? character + 0xFEE0 : character);
    }
    return result;
}

List<std::string> ToLines(std::string_view text, bool skipEmpty) {
    return Split(text, "\n", false, skipEmpty, false);
}

std::string GetString(std::string_view bytes) {
    return IsUtf8(bytes) ? std::string(bytes) : DecodeShiftJis(bytes);
}

std::string_view GetCode(std::string_view bytes) { return IsUtf8(bytes) ? "UTF-8" : "Shift_JIS"; }

}  // namespace morvo::StringUtil
