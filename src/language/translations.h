#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace morvo {

// Finds translations by their Japanese text. Colour tags can be written in another way, and closing
// tags can be missing. If a text has several rows, the first one is used.
class Translations {
  public:
    using Rows = std::vector<std::vector<std::string>>;

    Translations() = default;
    // With `yen`, backslashes become yen signs.
    Translations(const Rows& rows, bool yen);

    const std::string* Find(std::string_view text) const;  // null: there is none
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
Translations MakeTextTable(const Translations::Rows& rows);  // for the current language
// Adds missing closing tags: </co>, </si>, </st>.
std::string AdjustMacroScope(std::string text);
}  // namespace Language

std::string Lower(std::string_view text);  // also removes spaces at both ends
void ReplaceAll(std::string& text, std::string_view from, std::string_view to);

}  // namespace morvo
