#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace morvo {

// Another game of the house.
struct GameAppli {
    int Pid = 0;           // its number at the service
    std::string Language;  // "ja", "en"; empty: everybody's
    std::string Name;
    std::string AndPkg;
    int AndPrice = 0, AndDate = -1;  // −1: not released there
    std::string IOSPkg, IOSId;
    int IOSPrice = 0, IOSDate = -1;
};

// All of them. A list comes with the game, a later one from the service; the newer counts.
struct AppList {
    int date = 0;  // 0: there is none yet
    std::vector<GameAppli> applis = {};

    // Whole or not at all. Behind the date stands a text: a line with the number of each column,
    // then one for each game.
    static AppList Read(std::span<const uint8_t> data);
    void Load();                               // the newer of those on this device
    void Take(std::span<const uint8_t> data);  // what the service has sent; it is kept
};

}  // namespace morvo
