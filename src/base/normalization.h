#pragma once

#include <string>
#include <string_view>

namespace morvo {

// The four forms in which Unicode writes the same text. In C, "é" is one character, in D it is "e"
// and an accent. KC and KD also replace characters that only look different: "①" becomes "1", and
// "ｱ" becomes "ア".
enum class NormalizationForm { C, D, KC, KD };
std::string Normalize(std::string_view text, NormalizationForm form = NormalizationForm::C);

}  // namespace morvo
