#pragma once

#include <string>

#include "host/host.h"
#include "host/preferences.h"

// Small values that outlive the program, in the preferences of the host. Without any, reading
// returns the default.
namespace morvo::PlayerPrefs {

inline int GetInt(const std::string& key, int otherwise = 0) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetInt(key, otherwise) : otherwise;
}
inline float GetFloat(const std::string& key, float otherwise = 0) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetFloat(key, otherwise) : otherwise;
}
inline std::string GetString(const std::string& key, const std::string& otherwise = "") {
    auto* preferences = Host::Get().GetPreferences();
    return preferences ? preferences->GetString(key, otherwise) : otherwise;
}
inline bool HasKey(const std::string& key) {
    auto* preferences = Host::Get().GetPreferences();
    return preferences && preferences->HasKey(key);
}
inline void SetInt(const std::string& key, int value) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SetInt(key, value);
}
inline void SetFloat(const std::string& key, float value) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SetFloat(key, value);
}
inline void SetString(const std::string& key, const std::string& value) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->SetString(key, value);
}
inline void DeleteKey(const std::string& key) {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->DeleteKey(key);
}
inline void DeleteAll() {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->DeleteAll();
}
inline void Save() {
    if (auto* preferences = Host::Get().GetPreferences()) preferences->Save();
}

}  // namespace morvo::PlayerPrefs
