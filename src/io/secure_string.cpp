// Text functions of SecureString. Each of them decodes the text for a short moment.
#include <algorithm>
#include <stdexcept>

#include "base/text.h"
#include "io/secure_value.h"

namespace morvo {
namespace {

// Throws unless the range lies within the text. An empty range right behind the last character is
// accepted, which is how Insert can append. Negative values are refused first, because they would
// wrap around when converted to size_t.
void Check(const std::u32string& text, int begin, int length) {
    if (begin < 0 || length < 0 || size_t(begin) + size_t(length) > text.size())
        throw std::out_of_range("the range lies outside of the text");
}

// Calls `find` for a part of the text
int FindFrom(const std::u32string& text, int from, int count, auto find) {
    // `from` is clamped to the text and a negative `count` becomes 0, so neither throws. `find`
    // sees just this window, so a match must lie completely inside it. In "abcabc" with from 2 and
    // count 3 the window is "cab"; "ab" is found there at 1 and reported as 3.
    size_t begin = std::min(size_t(std::max(from, 0)), text.size());
    size_t found = find(std::u32string_view(text).substr(begin, size_t(std::max(count, 0))));
    return found == std::u32string::npos ? -1 : int(begin + found);
}
// Turns a backward search into a window for FindFrom. `from` is the last position a match may
// touch: in "abcabc" with from 4 and count 3 the window covers positions 2 to 4, and "ab" is found
// at 3. A negative `from` or `count` gives −1.
int FindBefore(const std::u32string& text, int from, int count, auto find) {
    // 64 bits are needed because `from` is INT32_MAX by default, and adding 1 would overflow an
    // int.
    int64_t end = std::min(int64_t(from) + 1, int64_t(text.size()));
    int64_t begin = std::max(end - count, int64_t(0));
    return end < begin || from < 0 ? -1 : FindFrom(text, int(begin), int(end - begin), find);
}
// Both the text and the part searched for must pass through here with the same flag, otherwise
// their cases would not match.
std::u32string Letters(std::string_view text, bool ignoreCase) {
    return ToCodePoints(ignoreCase ? StringEx::ToLowerCase(text) : std::string(text));
}

}  // namespace

SecureString::SecureString(std::u32string_view characters)
    : SecureString(FromCodePoints(characters)) {}

// The characters have to be counted in the decoded text, so this takes time in proportion to its
// length, unlike Size.
int SecureString::Length() const { return CountCodePoints(Get()); }
char32_t SecureString::CharAt(int index) const { return StringEx::CharAt(Get(), index); }
std::u32string SecureString::ToCharArray() const { return ToCodePoints(Get()); }
std::vector<uint8_t> SecureString::GetBytes(const std::string& encoding) const {
    return StringEx::GetBytes(Get(), encoding);
}
// std::hash promises equal results only within one run of the program, so this value must not be
// stored or sent.
int32_t SecureString::GetHashCode() const { return int32_t(std::hash<std::string>()(Get())); }

bool SecureString::EqualsIgnoreCase(std::string_view other) const {
    return StringEx::EqualsIgnoreCase(Get(), other);
}
bool SecureString::StartsWith(std::string_view prefix, int offset, bool ignoreCase) const {
    return ignoreCase
               ? StringEx::StartsWith(ToLowerCase().Get(), StringEx::ToLowerCase(prefix), offset)
               : StringEx::StartsWith(Get(), prefix, offset);
}
// Cuts both regions out and compares them. A region that lies outside of its text throws in
// Substring instead of giving false.
bool SecureString::RegionMatches(bool ignoreCase, int offset, std::string_view other,
                                 int otherOffset, int length) const {
    std::string own = Substring(offset, length).Get();
    std::string theirs = SecureString(other).Substring(otherOffset, length).Get();
    return ignoreCase ? StringEx::EqualsIgnoreCase(own, theirs) : own == theirs;
}
bool SecureString::EndsWith(std::string_view suffix, bool ignoreCase) const {
    return Letters(Get(), ignoreCase).ends_with(Letters(suffix, ignoreCase));
}

// The one character is passed as a view of length 1, which stays valid until the search returns.
int SecureString::IndexOf(char32_t character, int from, int count) const {
    return IndexOfAny({&character, 1}, from, count);
}
int SecureString::IndexOf(std::string_view part, int from, int count, bool ignoreCase) const {
    return FindFrom(Letters(Get(), ignoreCase), from, count,
                    [&](auto text) { return text.find(Letters(part, ignoreCase)); });
}
int SecureString::IndexOfAny(std::u32string_view characters, int from, int count) const {
    return FindFrom(ToCharArray(), from, count,
                    [&](auto text) { return text.find_first_of(characters); });
}
int SecureString::LastIndexOf(char32_t character, int from, int count) const {
    return LastIndexOfAny({&character, 1}, from, count);
}
int SecureString::LastIndexOf(std::string_view part, int from, int count, bool ignoreCase) const {
    return FindBefore(Letters(Get(), ignoreCase), from, count,
                      [&](auto text) { return text.rfind(Letters(part, ignoreCase)); });
}
int SecureString::LastIndexOfAny(std::u32string_view characters, int from, int count) const {
    return FindBefore(ToCharArray(), from, count,
                      [&](auto text) { return text.find_last_of(characters); });
}

// `end` is exclusive. Both ranges are checked before `into` is touched, so it is unchanged if this
// throws, and its length stays the same in any case.
void SecureString::GetChars(int begin, int end, std::u32string& into, int at) const {
    std::u32string part = Substring(begin, end - begin).ToCharArray();
    Check(into, at, int(part.size()));
    into.replace(size_t(at), part.size(), part);
}

// A `begin` behind the end gives a negative length, which Check refuses.
SecureString SecureString::Substring(int begin) const { return Substring(begin, Length() - begin); }
SecureString SecureString::Substring(int begin, int length) const {
    std::u32string text = ToCharArray();
    Check(text, begin, length);
    return FromCodePoints(std::u32string_view(text).substr(size_t(begin), size_t(length)));
}
SecureString SecureString::Insert(int at, std::string_view added) const {
    std::u32string text = ToCharArray();
    Check(text, at, 0);
    return FromCodePoints(text.insert(size_t(at), ToCodePoints(added)));
}
SecureString SecureString::Remove(int begin, int length) const {
    std::u32string text = ToCharArray();
    Check(text, begin, length);
    return FromCodePoints(text.erase(size_t(begin), size_t(length)));
}
// `length` is the total width, not the number of added characters: "7" with length 3 and padding
// '0' becomes "007". A text that is already long enough stays as it is.
SecureString SecureString::PadLeft(int length, char32_t padding) const {
    std::u32string blanks(size_t(std::max(length - Length(), 0)), padding);
    return FromCodePoints(blanks) + Get();
}
SecureString SecureString::PadRight(int length, char32_t padding) const {
    std::u32string blanks(size_t(std::max(length - Length(), 0)), padding);
    return Get() + FromCodePoints(blanks);
}
// Goes on behind the inserted text, so `to` may contain `from`: replacing "a" by "aa" in "aba"
// gives "aabaa". An empty `from` would be found at every place without end, so it leaves the text
// unchanged.
SecureString SecureString::Replace(std::string_view from, std::string_view to) const {
    std::string text = Get();
    for (size_t at = 0; !from.empty() && (at = text.find(from, at)) != std::string::npos;
         at += to.size())
        text.replace(at, from.size(), to);
    return text;
}
SecureString SecureString::ToLowerCase() const { return StringEx::ToLowerCase(Get()); }
SecureString SecureString::ToUpperCase() const { return StringEx::ToUpperCase(Get()); }
SecureString SecureString::Trim() const { return morvo::Trim(Get()); }
SecureString SecureString::Trim(std::u32string_view characters) const {
    return TrimStart(characters).TrimEnd(characters);
}
SecureString SecureString::TrimStart(std::u32string_view characters) const {
    std::u32string text = ToCharArray();
    // If all characters are to be trimmed, the search returns npos, and erasing npos characters
    // empties the text.
    return FromCodePoints(text.erase(0, text.find_first_not_of(characters)));
}
SecureString SecureString::TrimEnd(std::u32string_view characters) const {
    std::u32string text = ToCharArray();
    // Here npos + 1 wraps around to 0, so a text of nothing but trimmed characters becomes empty,
    // too.
    return FromCodePoints(text.erase(text.find_last_not_of(characters) + 1));
}

List<SecureString> SecureString::Split(std::string_view separator, int count,
                                       bool skipEmpty) const {
    return Split(List<std::string>{std::string(separator)}, count, skipEmpty);
}
// Scans the bytes once and cuts at each separator until only the last part is left to fill.
// "a,b,,c" with count 3 gives "a", "b" and ",c"; with `skipEmpty` the last part is "c". An empty
// separator never matches, and a count of 0 gives no parts.
List<SecureString> SecureString::Split(const List<std::string>& separators, int count,
                                       bool skipEmpty) const {
    std::string text = Get();
    // The first match in the order of the list wins, so a longer separator must come before one
    // that is its beginning.
    auto separatorAt = [&](size_t place) {  // its length
        for (const std::string& one : separators)
            if (text.compare(place, one.size(), one) == 0 && !one.empty()) return one.size();
        return size_t(0);
    };
    List<SecureString> parts;
    size_t begin = 0;
    // Stops one part early, because the rest of the text is added after the loop.
    for (size_t end = 0; end < text.size() && int(parts.size()) < count - 1;) {
        size_t length = separatorAt(end);
        // Two separators in a row leave end equal to begin, which is an empty part.
        if (length > 0 && (end > begin || !skipEmpty))
            parts.push_back(text.substr(begin, end - begin));
        end += std::max(length, size_t(1));
        if (length > 0) begin = end;
    }
    while (skipEmpty && !parts.empty() && separatorAt(begin) > 0) begin += separatorAt(begin);
    // `begin` equals the size if the text is empty or ends with a separator. This then adds an
    // empty last part, unless empty ones are skipped.
    if (count > 0 && (begin < text.size() || !skipEmpty)) parts.push_back(text.substr(begin));
    return parts;
}

SecureString SecureString::ValueOf(const std::vector<uint8_t>& utf8) {
    return FromCodePoints(ToCodePoints(std::string(utf8.begin(), utf8.end())));
}

}  // namespace morvo
