/*
 * Translates with Language first and searches TRANSLATE_TABLE only if the text came back unchanged
 * and the language is not Japanese.
 */
#include "service/morvo_text.h"

#include "base/string_util.h"

namespace morvo::MorvoText {

// Converts both kinds of line breaks into one.
static std::string Plain(std::string_view text) { return StringUtil::Replace(text, "\n", "<br>"); }

std::string LT(std::string_view text) {
    std::string translated = Language::TranslateText(text);
    if (translated != text || Language::Japanese()) return translated;
    // Entries match even if their line breaks are written differently.
    for (const auto& [japanese, other] : TRANSLATE_TABLE)
        if (Plain(japanese) == Plain(text)) return Plain(other);
    return translated;
}
std::string LT(std::string_view text, std::string_view arg) { return Language::LT(LT(text), arg); }

}  // namespace morvo::MorvoText
