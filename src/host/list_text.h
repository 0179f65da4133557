#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Lists of texts written as one text, as other programs hand them over. A missing entry is written
// as nothing, an empty one as "".
namespace morvo::native::StringUtil {

using Entry = std::optional<std::string>;

std::string Escape(const Entry& entry);
Entry Unescape(std::string_view token);
std::vector<std::string> Split(std::string_view text, char separator);

// One, two and three levels. They are written with , & @ from the outside in, and read the other
// way round: that is how both sides have always done it.
std::string GetString(const std::vector<Entry>& list);
std::string GetString(const std::vector<std::vector<Entry>>& list);
std::string GetString(const std::vector<std::vector<std::vector<Entry>>>& list);
std::vector<Entry> GetStrArray(std::string_view text);
std::vector<std::vector<Entry>> GetStrArray2(std::string_view text);
std::vector<std::vector<std::vector<Entry>>> GetStrArray3(std::string_view text);

}  // namespace morvo::native::StringUtil
