/*
 * Repairs the text first, so that utf8proc sees only valid UTF-8, then lets it write the chosen
 * form into a buffer that it allocates, and copies that buffer into the returned string.
 */
#include "base/normalization.h"

#include <cstdlib>
#include <memory>
#include <new>

#include <utf8proc.h>

#include "base/text.h"

namespace morvo {

std::string Normalize(std::string_view text, NormalizationForm form) {
    bool joins = form == NormalizationForm::C || form == NormalizationForm::KC;
    bool similar = form == NormalizationForm::KC || form == NormalizationForm::KD;
    int options = UTF8PROC_STABLE | (joins ? UTF8PROC_COMPOSE : UTF8PROC_DECOMPOSE) |
                  (similar ? UTF8PROC_COMPAT : 0);
    std::string valid = FromCodePoints(ToCodePoints(text));  // invalid bytes count as U+FFFD
    uint8_t* bytes = nullptr;
    auto length = utf8proc_map(AsBytes(valid).data(), utf8proc_ssize_t(valid.size()), &bytes,
                               utf8proc_option_t(options));
    if (length < 0) throw std::bad_alloc();  // for valid text there is no other error
    // utf8proc allocates the result with malloc, so free must release it, even if building the
    // string throws.
    std::unique_ptr<uint8_t, decltype(&std::free)> owner(bytes, std::free);
    return {reinterpret_cast<const char*>(bytes), size_t(length)};
}

}  // namespace morvo
