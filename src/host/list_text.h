#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Converts lists of texts into one text and back, in a format that other programs use. A missing
// entry is written as nothing, an empty one as "".
namespace morvo::native::StringUtil {

using Entry = std::optional<std::string>;

std::string Escape(const Entry& entry);
Entry Unescape(std::string_view token);
std::vector<std::string> Split(std::string_view text, char separator);

// For lists with one, two and three levels. GetString writes "," between the outer lists, and "&"
// and "@" between the inner ones. GetStrArray2 and 3 expect the opposite. Other programs depend on
// both.
std::string GetString(const std::vector<Entry>& list);
std::string GetString(const std::vector<std::vector<Entry>>& list);
std::string GetString(const std::vector<std::vector<std::vector<Entry>>>& list);
std::vector<Entry> GetStrArray(std::string_view text);
std::vector<std::vector<Entry>> GetStrArray2(std::string_view text);
std::vector<std::vector<std::vector<Entry>>> GetStrArray3(std::string_view text);

}  // namespace morvo::native::StringUtil
