/*
 * Works on UTF-8 texts with positions that count characters, not bytes. For this the functions
 * turn a text into code points, work on those and turn the result back. GetBytes writes other
 * encodings through iconv. JString::New reads them, with UTF-8 and Shift_JIS handled by the
 * project's own functions and the rest by iconv. Positions in encoded input count bytes.
 */
#include "base/string_ex.h"

#include <iconv.h>

#include <algorithm>
#include <cerrno>
#include <stdexcept>

#include <fmt/format.h>

#include "base/boxed.h"
#include "base/shift_jis.h"
#include "base/text.h"

namespace morvo {

namespace {

// Replaces each code point by exactly one other, so the number of characters stays the same.
std::string Convert(std::string_view text, char32_t (*convert)(char32_t)) {
    std::u32string all = ToCodePoints(text);
    std::ranges::transform(all, all.begin(), convert);
    return FromCodePoints(all);
}

}  // namespace

int StringEx::Length(std::string_view s) { return CountCodePoints(s); }
// Decodes the whole text at each call, so a loop over a long text should use ToCodePoints once. A
// negative index becomes a huge one, and at throws for it.
char32_t StringEx::CharAt(std::string_view s, int index) { return ToCodePoints(s).at(index); }

std::string StringEx::SubstringJ(std::string_view s, int begin, int end) {
    std::u32string all = ToCodePoints(s);
    // The character at end is not included: 1 to 3 of "abcde" is "bc". Equal positions give an
    // empty text.
    if (begin < 0 || end < begin || size_t(end) > all.size())
        throw std::out_of_range(fmt::format("{} to {} of {} characters", begin, end, all.size()));
    return FromCodePoints(all.substr(begin, end - begin));
}
std::string StringEx::SubstringJ(std::string_view s, int begin) {
    return SubstringJ(s, begin, Length(s));
}

int StringEx::IndexOf(std::string_view s, char32_t c, int from) {
    // If nothing is found, npos becomes -1 in the conversion to int.
    return int(ToCodePoints(s).find(c, from));
}
int StringEx::LastIndexOf(std::string_view s, char32_t c, int from) {
    // The search goes backwards from this position. A negative one would turn into a huge unsigned
    // number and search the whole text, so it is handled before.
    return from < 0 ? -1 : int(ToCodePoints(s).rfind(c, from));
}
bool StringEx::StartsWith(std::string_view s, std::string_view prefix, int offset) {
    std::u32string all = ToCodePoints(s);
    // An offset outside the text fits an empty prefix and no other. The check also keeps substr
    // from throwing.
    if (offset < 0 || size_t(offset) > all.size()) return prefix.empty();
    return std::u32string_view(all).substr(offset).starts_with(ToCodePoints(prefix));
}

std::string StringEx::ToLowerCase(std::string_view s) {
    return Convert(s, JCharacter::ToLowerCase);
}
std::string StringEx::ToUpperCase(std::string_view s) {
    return Convert(s, JCharacter::ToUpperCase);
}
bool StringEx::EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return ToLowerCase(a) == ToLowerCase(b);
}

// The converter's name for an encoding. UTF-16 is written without a byte order mark.
static std::string NameOf(const std::string& encoding) {
    // Names are compared in lower case, but an encoding without a special rule is passed on as it
    // was written.
    std::string name = StringEx::ToLowerCase(encoding);
    return name == "utf-16" ? "UTF-16LE" : name == "jis" ? "ISO-2022-JP" : encoding;
}

std::vector<uint8_t> StringEx::GetBytes(std::string_view s, const std::string& encoding) {
    std::string text(s);
    // //TRANSLIT lets iconv use similar characters where the encoding lacks one. If iconv still
    // fails, the exception below follows.
    iconv_t converter = iconv_open((NameOf(encoding) + "//TRANSLIT").c_str(), "UTF-8");
    if (converter == iconv_t(-1))
        throw std::invalid_argument(fmt::format("'{}' is no encoding", encoding));
    constexpr size_t kLongest = 8;  // for one character and codes that change the set
    // A character has at least one byte in UTF-8, so this is enough for a single call of iconv.
    // The 1 leaves room for the final codes even if the text is empty: "ab" gets 24 bytes.
    std::vector<uint8_t> bytes(kLongest * (text.size() + 1));
    char *in = text.data(), *out = reinterpret_cast<char*>(bytes.data());
    size_t left = text.size(), room = bytes.size();
    bool converted = iconv(converter, &in, &left, &out, &room) != size_t(-1);
    // ISO-2022-JP, for instance, needs codes at the end that switch back to ASCII. They count as
    // output, so this comes before the size is computed.
    iconv(converter, nullptr, nullptr, &out, &room);  // returns to the first character set
    // Closed before the exception, which would otherwise leak the converter.
    iconv_close(converter);
    if (!converted)
        throw std::invalid_argument(fmt::format("'{}' cannot be written in {}", s, encoding));
    // room is what iconv left unused.
    bytes.resize(bytes.size() - room);
    return bytes;
}

// Continues after each invalid part.
static std::string Decode(std::string_view bytes, const std::string& encoding) {
    iconv_t converter = iconv_open("UTF-8", encoding.c_str());
    if (converter == iconv_t(-1))
        throw std::invalid_argument(fmt::format("'{}' is no encoding", encoding));
    std::string from(bytes), text;
    char* in = from.data();
    size_t left = from.size();
    while (left > 0) {
        char buffer[256], *out = buffer;
        size_t room = sizeof(buffer);
        // A full buffer gives E2BIG, which is no wrong input: the next round goes on with an empty
        // buffer. errno is looked at just after a failure.
        bool isWrong = iconv(converter, &in, &left, &out, &room) == size_t(-1) && errno != E2BIG;
        text.append(buffer, out - buffer);
        if (!isWrong) continue;
        AppendCodePoint(text, 0xFFFD);
        // Skips one byte, so the loop moves on even if iconv took nothing. Each skipped byte
        // leaves one U+FFFD in the text.
        in++, left--;
    }
    iconv_close(converter);
    return text;
}

std::string JString::New(std::string_view bytes, const std::string& encoding) {
    std::string name = StringEx::ToLowerCase(encoding);
    if (name == "utf-8") return FromCodePoints(ToCodePoints(bytes));
    if (name == "shift_jis") return DecodeShiftJis(bytes);
    return Decode(bytes, NameOf(encoding));
}
std::string JString::New(std::string_view bytes, int offset, int length,
                         const std::string& encoding) {
    // The signs are checked first, and the sum is made in size_t, so two large ints cannot
    // overflow it.
    if (offset < 0 || length < 0 || size_t(offset) + size_t(length) > bytes.size())
        throw std::out_of_range(
            fmt::format("{} bytes from {} of {}", length, offset, bytes.size()));
    return New(bytes.substr(offset, length), encoding);
}
std::string JString::GetSJIS(std::string_view bytes, int offset, int length) {
    return New(bytes, offset, length, "Shift_JIS");
}
char32_t JString::GetUnicode(int sjis) {
    std::string bytes;
    // A code above FF is a pair with the lead in the upper byte: 82A0 becomes the bytes 82 and A0.
    // Smaller codes stay a single byte, and their lead is 0.
    if (sjis > 0xFF) bytes += char(sjis >> 8);
    bytes += char(sjis);
    int lead = sjis >> 8;
    // Texts never use codes from EB on, because no pair starts with them there. F0 to F9 are
    // unused.
    std::string text = lead < 0xEB                    ? DecodeShiftJis(bytes)
                       : lead >= 0xF0 && lead <= 0xF9 ? std::string()
                                                      : Decode(bytes, "CP932");
    std::u32string characters = ToCodePoints(text);
    // An unused code gives no character, and an unknown one gives NUL or U+FFFD. The result is 0
    // in these cases, and also if there is more than one character.
    return characters.size() == 1 && characters[0] != 0xFFFD ? characters[0] : 0;
}
std::string JString::ValueOf(char32_t character) { return ValueOf(std::u32string(1, character)); }
std::string JString::ValueOf(const std::u32string& characters) {
    return FromCodePoints(characters);
}
std::string JString::ValueOf(const std::u32string& characters, int offset, int count) {
    // SubstringJ wants an end instead of a count and throws if the part is not inside: offset 1
    // and count 2 of "abcd" is 1 to 3, "bc".
    return StringEx::SubstringJ(ValueOf(characters), offset, offset + count);
}

std::string StringExtension::SeparateUpperCase(std::string_view text) {
    std::u32string result;
    for (char32_t c : ToCodePoints(text)) {
        // No space before the first character: "MaxSpeed" gives "Max Speed". Capitals in a row are
        // separated, too: "ABTest" gives "A B Test".
        if (!result.empty() && JCharacter::IsUpperCase(c)) result += ' ';
        result += c;
    }
    return FromCodePoints(result);
}
std::string StringExtension::HeadToLowerCase(std::string_view text) {
    std::u32string all = ToCodePoints(text);
    // An empty text has no first character and is returned empty.
    if (!all.empty()) all[0] = JCharacter::ToLowerCase(all[0]);
    return FromCodePoints(all);
}

}  // namespace morvo
