/*
 * Declares the pairs of Japanese and English texts in the program, with counts because the arrays'
 * sizes are not visible here.
 */
#pragma once

#include <cstddef>
#include <iterator>

namespace morvo {

struct BuiltinText {
    const char* japanese;
    const char* english;
};

extern const BuiltinText builtinTexts[];
extern const size_t builtinTextCount;
extern const BuiltinText builtinSoftLabels[];
extern const size_t builtinSoftLabelCount;

}  // namespace morvo
