/*
 * Translates texts through a table file that is read once, at the first call, and then kept.
 * ReadTranslate turns a text into the escaped form of the table's keys, looks it up, and restores
 * the line breaks and tabs of the translation. Without a match the text comes back as it was, also
 * when the file is missing.
 */
#include <unordered_map>

#include "base/string_util.h"
#include "base/text.h"
#include "io/storage.h"
#include "io/stream_util.h"

namespace morvo::StreamUtil {
namespace {

using StringUtil::Replace;
using Table = std::unordered_map<std::string, std::string>;

Table LoadTable() {
    Table table;
    auto file = Storage::Read(Storage::MEDIA_RESOURCE, "translate_table.txt");
    if (!file) return table;
    for (const std::string& line : StringUtil::ToLines(AsText(*file), true)) {
        List<std::string> cells = StringUtil::Split(line, "\t", false, false, false);
        // If a key occurs twice, the later line counts.
        if (cells.size() > 1) table[cells[0]] = cells[1];
    }
    return table;
}

// Long texts, numbers, addresses and receipts are not translated.
bool IsTranslated(std::string_view text) {
    constexpr int kLongest = 127;
    return text.find_first_not_of("0123456789") != std::string::npos &&
           CountCodePoints(text) <= kLongest && !text.starts_with("http://") &&
           !text.starts_with("https://") && !text.starts_with("GPA.");
}

}  // namespace

std::string ReadTranslate(std::string text) {
    static const Table table = LoadTable();
    if (!TranslateEnable || !IsTranslated(text)) return text;
    // "\r\n" goes first, or else its "\r" would stay in the key.
    std::string key = Replace(Replace(Replace(text, "\r\n", "\n"), "\n", "\\n"), "\t", "\\t");
    std::erase(key, '\b');
    auto found = table.find(key);
    if (found == table.end()) return text;
    return Replace(Replace(found->second, "\\n", "\n"), "\\t", "\t");
}

}  // namespace morvo::StreamUtil
