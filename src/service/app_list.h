#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace morvo {

// Another game of ours.
struct GameAppli {
    int Pid = 0;           // its number at the service
    std::string Language;  // "ja", "en"; empty: for all languages
    std::string Name;
    std::string AndPkg;
    int AndPrice = 0, AndDate = -1;  // −1: not released there
    std::string IOSPkg, IOSId;
    int IOSPrice = 0, IOSDate = -1;
};

// The list of our other games. One comes with the game, a later one from the service; the newer is
// used.
struct AppList {
    int date = 0;  // 0: there is none yet
    std::vector<GameAppli> applis = {};

    // Throws if any part of the list is damaged. The data is the date and a text: a line with the
    // numbers of the columns, then a line for each game.
    static AppList Read(std::span<const uint8_t> data);
    void Load();                               // the newer of those on this device
    void Take(std::span<const uint8_t> data);  // uses and keeps a list that the service has sent
    // The page in the store of Config::URL_APP_STORE for the game with this package name, in the
    // player's language if there is one; empty: it is not there.
    std::string StorePage(std::string_view package) const;
};

}  // namespace morvo
