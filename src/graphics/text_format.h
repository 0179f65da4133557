#pragma once

#include <optional>
#include <string_view>

namespace morvo {

// Adjusts size, place and alignment of one text for languages other than Japanese.
struct TextFormat {
    int font = -1;
    int anchor = -1;

    static TextFormat Create(std::string_view text);
};

}  // namespace morvo
