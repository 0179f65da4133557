#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace morvo {

// Numbers all texts that a language pack can translate and says where they stand in the game's
// files: "id,file,line-segment&line-segment,text". Without an id the text goes on with the next
// cell.
struct TemplateLine {
    std::optional<int> id;
    std::string file, text;
    std::vector<std::pair<int, int>> places;
};
std::vector<TemplateLine> ReadTemplate(std::string_view text);

}  // namespace morvo
