#pragma once

#include <string_view>

namespace morvo {

// Adjusts a text for languages other than Japanese: "size,x,y,anchor". Each field can be empty. x
// and y are a new position, or with + - * / at the start a change of the old one.
struct TextFormat {
    struct Rule {
        char op = 0;  // 0: none, '=', or one of + - * /
        float value = 0;
        float Apply(float basis) const;
    };

    int font = -1;
    Rule x, y;
    int anchor = -1;

    TextFormat() = default;
    explicit TextFormat(std::string_view text);
    static TextFormat Create(std::string_view text) { return TextFormat(text); }

    int GetAnchor(int given) const;
};

}  // namespace morvo
