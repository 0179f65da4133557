#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace morvo {

// Finds translations by their Japanese text, also if its colour tags are written in another way or
// not closed. If a text has several rows, the first counts.
class Translations {
  public:
    using Rows = std::vector<std::vector<std::string>>;

    Translations() = default;
    // With `yen`, backslashes become yen signs.
    Translations(const Rows& rows, bool yen);

    const std::string* Find(std::string_view text) const;  // null: no such row
    bool IsEmpty() const { return texts_.empty(); }

  private:
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const {
            return std::hash<std::string_view>()(text);
        }
    };
    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> texts_;
};

namespace Language {
Translations MakeTextTable(const Translations::Rows& rows);  // for the language in use
// Appends the closing tags that a text lacks: </co>, </si>, </st>.
std::string AdjustMacroScope(std::string text);
}  // namespace Language

std::string Lower(std::string_view text);  // also trims
void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

}  // namespace morvo
