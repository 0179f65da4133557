#pragma once

#include <string>
#include <string_view>

#include "base/list.h"

namespace morvo::StringUtil {

// The pieces between separators, trimmed. An empty text has none.
List<std::string> Split(std::string_view text, std::string_view separator, bool skipEmpty = false);
// With `escape`, a backslash keeps the separator behind it, and \t, \n, \\ stand for themselves.
List<std::string> Split(std::string_view text, std::string_view separator, bool trim,
                        bool skipEmpty, bool escape);
List<int> SplitIntegers(std::string_view text, std::string_view separator);
std::string Escape(std::string_view text);  // what \t, \n and \\ stand for

// Until none is left: replacing "ab" by "b" in "aab" gives "b".
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
// Fills <0>, <1> …, in one pass: what is filled in is not searched again.
std::string Replace(std::string_view text, const List<std::string>& args);
std::string Replace(std::string_view text, std::string_view args);  // translated, tabs between them

std::string Join(std::string_view separator, const List<std::string>& pieces);
// Padded to a number of bytes.
std::string FormatString(std::string_view text, int length, char32_t padding = ' ',
                         bool left = false);

std::string ToWideString(std::string_view text);  // ASCII as full-width characters

List<std::string> ToLines(std::string_view text, bool skipEmpty = false);

// Bytes of unknown origin as UTF-8: what is not valid UTF-8 is read as Shift_JIS.
std::string GetString(std::string_view bytes);
// "UTF-8" or "Shift_JIS".
std::string_view GetCode(std::string_view bytes);

}  // namespace morvo::StringUtil
