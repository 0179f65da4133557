/*
 * Replaces formulas in translated cells with the text they stand for. ResolveFormulas goes through
 * the cells of one record and gets other records through `find`. A cell that is only a reference
 * makes the record share the other one's list; other formulas with a number are evaluated to a new
 * text in place.
 */
#include "language/pack_formulas.h"

#include <algorithm>
#include <optional>

#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {

namespace {

using Find = std::function<PackTexts(int)>;

// Without a limit, a few lines that each double the length could fill the memory.
constexpr size_t kLongest = 10000;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Finds the first "#" with a number after it
std::optional<int> FindNumber(std::string_view text) {
    for (size_t at = text.find('#'); at != text.npos; at = text.find('#', at + 1)) {
        size_t end = at + 1;
        while (end < text.size() && IsDigit(text[end])) end++;
        // A "#" without digits is passed over: "a # b #12" gives 12.
        if (end > at + 1) return ParseInt(text.substr(at + 1, end - at - 1));
    }
    return {};
}

std::string Mid(std::string_view arguments, const Find& find) {
    auto parts = StringUtil::Split(arguments, ",");
    if (parts.size() < 2) throw FormatException(fmt::format("MID({})", arguments));
    std::string source = parts[0];
    if (auto id = FindNumber(source))
        if (PackTexts found = find(*id); found && !found->empty()) source = found->front();
    std::u32string text = ToCodePoints(source);
    int size = int(text.size()), start = ParseInt(parts[1]);
    // Positions count from 1, negative ones from the end. In "abcdef", the start −3 gives index 3;
    // a length of 2, or of −1 to leave out the last letter, then gives "de".
    start = parts[1].starts_with('-') ? size + start : start - 1;
    int length = size - start;
    if (parts.size() > 2)
        length = parts[2].starts_with('-') ? length + ParseInt(parts[2]) : ParseInt(parts[2]);
    // Comparing with `size - start` avoids a sum that could overflow.
    if (start < 0 || length < 0 || start > size || length > size - start)
        throw FormatException(fmt::format("MID({}) of \"{}\"", arguments, source));
    return FromCodePoints(std::u32string_view(text).substr(size_t(start), size_t(length)));
}

bool IsMid(std::string_view text) {
    return text.size() > 2 && (text[0] | 32) == 'm' && (text[1] | 32) == 'i' &&
           (text[2] | 32) == 'd';
}

// Evaluates texts in apostrophes and calls of MID, connected by "&". Stops at anything else.
std::string Evaluate(std::string_view formula, const Find& find) {
    std::string value;
    while (true) {
        while (formula.starts_with(' ')) formula.remove_prefix(1);
        bool isText = formula.starts_with('&');
        if (!isText && !IsMid(formula)) return value;
        size_t begin = formula.find(isText ? '\'' : '(');
        // If nothing opens, `begin + 1` would wrap to 0 and search from the front, so npos is
        // passed on.
        size_t end = begin == formula.npos ? begin : formula.find(isText ? '\'' : ')', begin + 1);
        if (end == formula.npos) return value;
        std::string_view inside = formula.substr(begin + 1, end - begin - 1);
        value += isText ? std::string(inside) : Mid(inside, find);
        if (value.size() > kLongest) throw FormatException("a formula makes too long a text");
        formula.remove_prefix(end + 1);
    }
}

}  // namespace

void ResolveFormulas(PackTexts& texts, const Find& find) {
    for (size_t i = 0; texts && i < texts->size(); i++) {
        std::string& text = (*texts)[i];
        std::string_view trimmed = Trim(text);
        auto id = FindNumber(trimmed);
        if (!trimmed.starts_with('=') || !id) continue;
        std::string_view rest = Trim(trimmed.substr(1));
        if (rest[0] == '#' && std::all_of(rest.begin() + 1, rest.end(), IsDigit)) {
            // The reference replaces all cells, not just this one. `text` may belong to a list
            // that is gone now, so the loop has to end here.
            if (PackTexts found = find(*id)) texts = found;
            return;
        }
        // If #7 is "Settings", "=MID(#7,1,3)&'x'" becomes "Setx".
        text = text[0] == '=' ? Evaluate(trimmed.substr(1), find) : "";
    }
}

}  // namespace morvo
