#pragma once
#include <string>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

// Single scripts and files of the service that work without a player. Call those that connect on a
// worker thread.
namespace game::AppData {

// Empty values are left out of the address.
std::string CgiRegistURL(std::string_view cm, std::string_view r);
morvo::Bytes CgiRegist(std::string_view cm, std::string_view r);
std::string CgiRegistScoreURL(std::string_view m, std::string_view s, std::string_view r);
std::string CgiRankingURL(std::string_view m, std::string_view r, std::string_view p);

// Sets the clock of the game to that of a server, "https://…". If the answer cannot be read,
// nothing changes.
void FetchServerTime(std::string_view server);
// A data file of the game, without its file extension.
std::vector<morvo::Bytes> PhpDlFile(std::string_view folder, std::string_view file);

}  // namespace game::AppData
