/*
 * Keeps typed values in a map and stores them as lines of text. The constructor reads the file
 * once; after that, reads and changes use only the map, and Save writes all of it again. mutex_
 * protects the map, and saving_ puts the saves in a row. Where both are needed, saving_ is locked
 * first.
 */
#include "host/preferences.h"

#include <charconv>
#include <fstream>

#include "base/log.h"
#include "base/safe_file.h"
#include "base/string_util.h"
#include "base/text.h"

namespace morvo {

// There is one line for each value: type, key and value, separated by tabs. In texts, line feeds,
// tabs and backslashes are written as \n, \t and \\. StringUtil::Escape reads them.
static std::string Escape(std::string text) {
    // Backslashes must come first. Otherwise the backslash of a new \n or \t would be doubled as
    // well.
    for (auto [plain, written] : {std::pair("\\", "\\\\"), {"\n", "\\n"}, {"\t", "\\t"}})
        text = StringUtil::Replace(text, plain, written);
    return text;
}

Preferences::Preferences(std::filesystem::path file) : file_(std::move(file)) {
    // If the file does not exist, the loop ends at once and there are no values.
    std::ifstream in(file_);
    for (std::string line; std::getline(in, line);) {
        size_t first = line.find('\t'), second = line.find('\t', first + 1);
        // The type is one character, so the first tab is at index 1. Lines with another form are
        // skipped.
        if (first != 1 || second == line.npos) continue;
        // In "i", tab, "volume", tab, "80" the second tab is at 8, so the key is the 6 characters
        // from 2. If a key occurs twice, the later line counts.
        std::string key = StringUtil::Escape(line.substr(2, second - 2)),
                    text = line.substr(second + 1);
        int32_t number = 0;
        if (line[0] == 's') values_[key] = StringUtil::Escape(text);
        if (line[0] != 'i' && line[0] != 'f') continue;
        // Text that is not a number, or does not fit into 32 bits, drops the line.
        if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc())
            continue;
        if (line[0] == 'i')
            values_[key] = number;
        else
            values_[key] = std::bit_cast<float>(number);
    }
}

template <class T>
static T Get(const auto& values, const std::string& key, const T& otherwise) {
    auto found = values.find(key);
    // get_if returns null if the value has another type, which then counts as missing.
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
}

int32_t Preferences::GetInt(const std::string& key, int32_t otherwise) const {
    std::lock_guard lock(mutex_);
    return Get(values_, key, otherwise);
}
float Preferences::GetFloat(const std::string& key, float otherwise) const {
    std::lock_guard lock(mutex_);
    return Get(values_, key, otherwise);
}
std::string Preferences::GetString(const std::string& key, const std::string& otherwise) const {
    std::lock_guard lock(mutex_);
    return Get(values_, key, otherwise);
}
void Preferences::SetInt(const std::string& key, int32_t value) {
    std::lock_guard lock(mutex_);
    values_[key] = value;
}
void Preferences::SetFloat(const std::string& key, float value) {
    std::lock_guard lock(mutex_);
    values_[key] = value;
}
void Preferences::SetString(const std::string& key, std::string value) {
    std::lock_guard lock(mutex_);
    values_[key] = std::move(value);
}
bool Preferences::HasKey(const std::string& key) const {
    std::lock_guard lock(mutex_);
    return values_.contains(key);
}
void Preferences::DeleteKey(const std::string& key) {
    std::lock_guard lock(mutex_);
    values_.erase(key);
}
void Preferences::DeleteAll() {
    std::lock_guard lock(mutex_);
    values_.clear();
}

// Locks mutex_ only while the text is created, so that other threads do not wait for the disk.
void Preferences::Save() {
    // Held until the file is written, so that an older text cannot replace a newer one.
    std::lock_guard turn(saving_);
    std::string text = Text();
    WriteFileSafely(file_, AsBytes(text));
}
void Preferences::SaveIfPossible() try { Save(); } catch (const std::exception& error) {
    Log::Info("preferences", error);
}
std::string Preferences::Text() const {
    std::lock_guard lock(mutex_);
    std::string text;
    // The map is sorted by key, so equal values give an equal file.
    for (const auto& [key, value] : values_) {
        if (auto* number = std::get_if<int32_t>(&value))
            text += fmt::format("i\t{}\t{}\n", Escape(key), *number);
        else if (auto* fraction = std::get_if<float>(&value))
            text += fmt::format("f\t{}\t{}\n", Escape(key), std::bit_cast<int32_t>(*fraction));
        else
            text += fmt::format("s\t{}\t{}\n", Escape(key), Escape(std::get<std::string>(value)));
    }
    return text;
}

}  // namespace morvo
