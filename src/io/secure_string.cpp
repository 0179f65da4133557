// SecureString as a text: each operation shows it for a moment.
#include <algorithm>
#include <stdexcept>

#include "base/string_ex.h"
#include "base/string_util.h"
#include "base/text.h"
#include "io/secure_value.h"

namespace morvo {
namespace {

void Check(const std::u32string& text, int begin, int length) {
    if (begin < 0 || length < 0 || size_t(begin) + size_t(length) > text.size())
        throw std::out_of_range("the range lies outside of the text");
}

}  // namespace

int SecureString::Length() const { return CountCodePoints(Get()); }
char32_t SecureString::CharAt(int index) const { return StringEx::CharAt(Get(), index); }
std::u32string SecureString::ToCharArray() const { return ToCodePoints(Get()); }
std::vector<uint8_t> SecureString::GetBytes(const std::string& encoding) const {
    return StringEx::GetBytes(Get(), encoding);
}
int32_t SecureString::GetHashCode() const { return int32_t(std::hash<std::string>()(Get())); }

bool SecureString::EqualsIgnoreCase(std::string_view other) const {
    return StringEx::EqualsIgnoreCase(Get(), other);
}
bool SecureString::StartsWith(std::string_view prefix, int offset) const {
    return StringEx::StartsWith(Get(), prefix, offset);
}
bool SecureString::RegionMatches(bool ignoreCase, int offset, std::string_view other,
                                 int otherOffset, int length) const {
    std::string own = Substring(offset, length).Get();
    std::string theirs = SecureString(other).Substring(otherOffset, length).Get();
    return ignoreCase ? StringEx::EqualsIgnoreCase(own, theirs) : own == theirs;
}
int SecureString::IndexOf(char32_t character, int from) const {
    return StringEx::IndexOf(Get(), character, from);
}
int SecureString::IndexOf(std::string_view part, int from) const {
    size_t found = ToCharArray().find(ToCodePoints(part), size_t(std::max(from, 0)));
    return found == std::u32string::npos ? -1 : int(found);
}
int SecureString::LastIndexOf(char32_t character, int from) const {
    return StringEx::LastIndexOf(Get(), character, from);
}
int SecureString::LastIndexOf(std::string_view part, int from) const {
    return from < 0 ? -1 : int(ToCharArray().rfind(ToCodePoints(part), size_t(from)));
}

int SecureString::IndexOfAny(std::u32string_view characters, int from) const {
    return int(ToCharArray().find_first_of(characters, size_t(std::max(from, 0))));
}
int SecureString::LastIndexOfAny(std::u32string_view characters) const {
    return int(ToCharArray().find_last_of(characters));
}
void SecureString::GetChars(int begin, int end, std::u32string& into, int at) const {
    std::u32string part = Substring(begin, end - begin).ToCharArray();
    Check(into, at, int(part.size()));
    into.replace(size_t(at), part.size(), part);
}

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
SecureString SecureString::PadLeft(int length, char32_t padding) const {
    std::u32string blanks(size_t(std::max(length - Length(), 0)), padding);
    return FromCodePoints(blanks) + Get();
}
SecureString SecureString::PadRight(int length, char32_t padding) const {
    std::u32string blanks(size_t(std::max(length - Length(), 0)), padding);
    return Get() + FromCodePoints(blanks);
}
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
SecureString SecureString::TrimStart(std::u32string_view characters) const {
    std::u32string text = ToCharArray();
    return FromCodePoints(text.erase(0, text.find_first_not_of(characters)));
}
SecureString SecureString::TrimEnd(std::u32string_view characters) const {
    std::u32string text = ToCharArray();
    return FromCodePoints(text.erase(text.find_last_not_of(characters) + 1));
}
List<SecureString> SecureString::Split(std::string_view separator) const {
    return ToArray(StringUtil::Split(Get(), separator, false, false, false));
}

}  // namespace morvo
