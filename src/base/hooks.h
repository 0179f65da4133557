#pragma once

#include <string>
#include <string_view>

// What this library needs from those above it; they fill it in at start.
namespace morvo::Hooks {

// Into the player's language.
inline std::string (*translate)(std::string_view text) = [](std::string_view text) {
    return std::string(text);
};
inline bool (*japanese)() = [] { return true; };
inline std::string (*model)() = [] { return std::string(); };  // of this machine

}  // namespace morvo::Hooks
