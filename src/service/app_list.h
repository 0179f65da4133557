#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace morvo {

// Another game of ours.
struct GameAppli {
    int Pid = 0;           // its number in the service
    std::string Language;  // "ja", "en"; empty: all languages
    std::string Name;
    std::string AndPkg;
    int AndPrice = 0, AndDate = -1;  // −1: not released there
    std::string IOSPkg, IOSId;
    int IOSPrice = 0, IOSDate = -1;
};

// The list of our other games. One is included in the game, and the service can send a newer one.
// The newest is used.
struct AppList {
    int date = 0;  // 0: not loaded yet
    std::vector<GameAppli> applis = {};

    // Throws if any part of the list is damaged. The data contains the date and a text: a line with
    // the numbers of the columns, and a line for each game.
    static AppList Read(std::span<const uint8_t> data);
    void Load();                               // the newest one on this device
    void Take(std::span<const uint8_t> data);  // uses and stores a list from the service
    // The page of a game in the store of Config::URL_APP_STORE, in the player's language if
    // possible. Empty: it is not in that store.
    std::string StorePage(std::string_view package) const;
};

}  // namespace morvo
