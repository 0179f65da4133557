#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Writes lists of texts into one text and reads them, in the form that other programs use. A
// missing entry is written as nothing, an empty one as "".
namespace morvo::native::StringUtil {

using Entry = std::optional<std::string>;

std::string Escape(const Entry& entry);
Entry Unescape(std::string_view token);
std::vector<std::string> Split(std::string_view text, char separator);

// Lists of one, two and three levels. GetString separates the outer lists with , and the inner ones
// with & and @; GetStrArray2 and 3 expect it the other way round. Other programs rely on both.
std::string GetString(const std::vector<Entry>& list);
std::string GetString(const std::vector<std::vector<Entry>>& list);
std::string GetString(const std::vector<std::vector<std::vector<Entry>>>& list);
std::vector<Entry> GetStrArray(std::string_view text);
std::vector<std::vector<Entry>> GetStrArray2(std::string_view text);
std::vector<std::vector<std::vector<Entry>>> GetStrArray3(std::string_view text);

}  // namespace morvo::native::StringUtil
