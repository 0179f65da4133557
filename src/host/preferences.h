#pragma once

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <variant>

namespace morvo {

// Small values that are stored in a file when the program ends. Can be used on any thread.
class Preferences {
  public:
    explicit Preferences(std::filesystem::path file);

    int32_t GetInt(const std::string& key, int32_t otherwise = 0) const;
    float GetFloat(const std::string& key, float otherwise = 0) const;
    std::string GetString(const std::string& key, const std::string& otherwise = "") const;
    void SetInt(const std::string& key, int32_t value);
    void SetFloat(const std::string& key, float value);
    void SetString(const std::string& key, std::string value);
    bool HasKey(const std::string& key) const;
    void DeleteKey(const std::string& key);
    void DeleteAll();
    void Save();            // throws if the file cannot be written
    void SaveIfPossible();  // otherwise the next save writes the values

  private:
    using Value = std::variant<int32_t, float, std::string>;

    std::string Text() const;  // the contents of the file

    std::filesystem::path file_;
    std::map<std::string, Value> values_;
    mutable std::mutex mutex_;
    std::mutex saving_;
};

}  // namespace morvo
