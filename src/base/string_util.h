#pragma once

#include <string>
#include <string_view>

#include "base/list.h"

namespace morvo::StringUtil {

// The parts between the separators, without spaces at their ends. An empty text has no parts.
List<std::string> Split(std::string_view text, std::string_view separator, bool skipEmpty = false);
// With `escape`, a separator after a backslash does not separate. In the parts \t, \n and \\ are
// replaced by the characters that they mean.
List<std::string> Split(std::string_view text, std::string_view separator, bool trim,
                        bool skipEmpty, bool escape);
List<int> SplitIntegers(std::string_view text, std::string_view separator);
std::string Escape(std::string_view text);  // replaces \t, \n and \\ by their characters

// Repeats until `from` does not occur any more: replacing "ab" by "b" in "aab" gives "b". If `to`
// contains `from`, it replaces only once.
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
// Replaces <0>, <1> … by the arguments. A placeholder inside an argument is not replaced.
std::string Replace(std::string_view text, const List<std::string>& args);
// The same with all arguments in one text, separated by tabs. They are translated.
std::string Replace(std::string_view text, std::string_view args);

std::string Join(std::string_view separator, const List<std::string>& pieces);
// Appends the pieces to the text. If it is not empty, a separator stands before the first one.
void Join(std::string& text, std::string_view separator, const List<std::string>& pieces);
// Fills the text up to a number of bytes.
std::string FormatString(std::string_view text, int length, char32_t padding = ' ',
                         bool left = false);

std::string ToWideString(std::string_view text);  // changes ASCII to full-width characters

List<std::string> ToLines(std::string_view text, bool skipEmpty = false);

// Converts bytes of unknown encoding to UTF-8. If they are not valid UTF-8, they are read as
// Shift_JIS.
std::string GetString(std::string_view bytes);
// "UTF-8" or "Shift_JIS".
std::string_view GetCode(std::string_view bytes);

}  // namespace morvo::StringUtil
