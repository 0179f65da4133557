/*
 * Reads and writes small values in the preferences of the host, after putting a prefix for the
 * application in front of the key. The functions keep no state: each call asks the host again, and
 * a host without preferences is allowed. Then reads give the default, and writes, deletions and
 * saves do nothing. Changes stay in memory until Save or SaveIfPossible is called.
 */
#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>

#include "base/config.h"
#include "host/host.h"
#include "host/preferences.h"

// Small values that are stored when the program ends, in the preferences of the host. A missing
// value is read as its default.
namespace morvo::PlayerPrefs {

// Each application in this program has its own keys.
inline std::string GetKey(const std::string& key) {
    std::string root = Config::ROOT_FOLDER;
    // With the folder "a/b/", the key "x" becomes "a_b_x".
    std::ranges::replace(root, '/', '_');
    if (root.empty() && Config::MULTIPLE_PACKAGE) root = "root_";
    return root + key;
}

// A value that was stored with another type also gives the default, so HasKey can be true while
// this returns `otherwise`.
inline int GetInt(const std::string& key, int otherwise = 0) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetInt(GetKey(key), otherwise) : otherwise;
}
inline float GetFloat(const std::string& key, float otherwise = 0) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetFloat(GetKey(key), otherwise) : otherwise;
}
inline std::string GetString(const std::string& key, const std::string& otherwise = "") {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetString(GetKey(key), otherwise) : otherwise;
}
inline bool HasKey(const std::string& key) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences && preferences->HasKey(GetKey(key));
}
inline void SetInt(const std::string& key, int value) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SetInt(GetKey(key), value);
}
inline void SetFloat(const std::string& key, float value) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SetFloat(GetKey(key), value);
}
inline void SetString(const std::string& key, const std::string& value) {
    if (auto* preferences = Host::Get().GetPreferences())
        preferences->SetString(GetKey(key), value);
}
inline void DeleteKey(const std::string& key) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->DeleteKey(GetKey(key));
}
inline void DeleteAll() {
    // Clearing ignores the prefixes, so it would also remove the values of the other applications.
    if (Config::MULTIPLE_PACKAGE) throw std::logic_error("DeleteAll は使えません。");
    if (auto* preferences = Host::Get().GetPreferences()) preferences->DeleteAll();
}
inline void Save() {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->Save();
}
// Logs a failed write, while Save passes the exception on.
inline void SaveIfPossible() {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SaveIfPossible();
}

}  // namespace morvo::PlayerPrefs
