#include "base/string_ex.h"

#include <iconv.h>

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "base/boxed.h"
#include "base/text.h"

namespace morvo {

namespace {

std::string Convert(std::string_view text, char32_t (*convert)(char32_t)) {
    std::u32string all = ToCodePoints(text);
    std::ranges::transform(all, all.begin(), convert);
    return FromCodePoints(all);
}

}  // namespace

int StringEx::Length(std::string_view s) { return CountCodePoints(s); }
char32_t StringEx::CharAt(std::string_view s, int index) { return ToCodePoints(s).at(index); }

std::string StringEx::SubstringJ(std::string_view s, int begin, int end) {
    std::u32string all = ToCodePoints(s);
    if (begin < 0 || end < begin || size_t(end) > all.size())
        throw std::out_of_range(fmt::format("{} to {} of {} characters", begin, end, all.size()));
    return FromCodePoints(all.substr(begin, end - begin));
}
std::string StringEx::SubstringJ(std::string_view s, int begin) {
    return SubstringJ(s, begin, Length(s));
}

int StringEx::IndexOf(std::string_view s, char32_t c, int from) {
    return int(ToCodePoints(s).find(c, from));
}
int StringEx::LastIndexOf(std::string_view s, char32_t c, int from) {
    return int(ToCodePoints(s).rfind(c, from));
}
bool StringEx::StartsWith(std::string_view s, std::string_view prefix, int offset) {
    std::u32string all = ToCodePoints(s);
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

std::vector<uint8_t> StringEx::GetBytes(std::string_view s, const std::string& encoding) {
    std::string text(s);
    // Without a mark of the byte order in front
    std::string name = ToLowerCase(encoding) == "utf-16" ? "UTF-16LE" : encoding;
    iconv_t converter = iconv_open((name + "//TRANSLIT").c_str(), "UTF-8");
    if (converter == iconv_t(-1))
        throw std::invalid_argument(fmt::format("'{}' is no encoding", encoding));
    constexpr size_t kLongest = 8;  // bytes for one character, with what switches the set
    std::vector<uint8_t> bytes(kLongest * (text.size() + 1));
    char *in = text.data(), *out = reinterpret_cast<char*>(bytes.data());
    size_t left = text.size(), room = bytes.size();
    bool converted = iconv(converter, &in, &left, &out, &room) != size_t(-1);
    iconv(converter, nullptr, nullptr, &out, &room);  // back to the first set
    iconv_close(converter);
    if (!converted)
        throw std::invalid_argument(fmt::format("'{}' cannot be written in {}", s, encoding));
    bytes.resize(bytes.size() - room);
    return bytes;
}

std::string StringExtension::SeparateUpperCase(std::string_view text) {
    std::u32string result;
    for (char32_t c : ToCodePoints(text)) {
        if (!result.empty() && JCharacter::IsUpperCase(c)) result += ' ';
        result += c;
    }
    return FromCodePoints(result);
}
std::string StringExtension::HeadToLowerCase(std::string_view text) {
    std::u32string all = ToCodePoints(text);
    if (!all.empty()) all[0] = JCharacter::ToLowerCase(all[0]);
    return FromCodePoints(all);
}

}  // namespace morvo
