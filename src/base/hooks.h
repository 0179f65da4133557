#pragma once

#include <string>
#include <string_view>

// Functions that this library needs from libraries above it. Those set them at the start.
namespace morvo::Hooks {

// Translates a text into the player's language.
inline std::string (*translate)(std::string_view text) = [](std::string_view text) {
    return std::string(text);
};
inline bool (*japanese)() = [] { return true; };
inline std::string (*model)() = [] { return std::string(); };  // of this machine
// A saved preference, or an empty text.
inline std::string (*preference)(const std::string& key) = [](const std::string&) {
    return std::string();
};

}  // namespace morvo::Hooks
