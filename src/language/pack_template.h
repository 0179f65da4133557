#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace morvo {

// A list of all texts that a language pack can translate, with their numbers and their places in
// the game's files: "id,file,line-segment&line-segment,text". A line without an id continues the
// text with the next cell.
struct TemplateLine {
    std::optional<int> id;
    std::string file, text;
    std::vector<std::pair<int, int>> places;
};
std::vector<TemplateLine> ReadTemplate(std::string_view text);

}  // namespace morvo
