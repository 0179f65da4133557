#pragma once

#include <string>
#include <string_view>

#include "base/list.h"

namespace morvo::StringUtil {

// The pieces between separators, trimmed. An empty text has none.
List<std::string> Split(std::string_view text, std::string_view separator, bool skipEmpty = false);
// With `escape`, a separator after a backslash does not separate, and \t, \n and \\ in the pieces
// become what they stand for.
List<std::string> Split(std::string_view text, std::string_view separator, bool trim,
                        bool skipEmpty, bool escape);
List<int> SplitIntegers(std::string_view text, std::string_view separator);
std::string Escape(std::string_view text);  // replaces \t, \n and \\ by what they stand for

// Goes on until `from` is gone, unless `to` contains it: replacing "ab" by "b" in "aab" gives "b".
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
// Puts the arguments in the places of <0>, <1> … A placeholder within an argument stays as it is.
std::string Replace(std::string_view text, const List<std::string>& args);
// The same with arguments in one text, with tabs between them; they are translated.
std::string Replace(std::string_view text, std::string_view args);

std::string Join(std::string_view separator, const List<std::string>& pieces);
// Pads the text to a number of bytes.
std::string FormatString(std::string_view text, int length, char32_t padding = ' ',
                         bool left = false);

std::string ToWideString(std::string_view text);  // ASCII as full-width characters

List<std::string> ToLines(std::string_view text, bool skipEmpty = false);

// Bytes of unknown origin as UTF-8: what is not valid UTF-8 is read as Shift_JIS.
std::string GetString(std::string_view bytes);
// "UTF-8" or "Shift_JIS".
std::string_view GetCode(std::string_view bytes);

}  // namespace morvo::StringUtil
