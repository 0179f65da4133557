#pragma once
#include <string>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

// Single scripts and files of the service that need no player. Those that connect run on a worker.
namespace game::AppData {

// Empty values are left out.
std::string CgiRegistURL(std::string_view cm, std::string_view r);
morvo::Bytes CgiRegist(std::string_view cm, std::string_view r);
std::string CgiRegistScoreURL(std::string_view m, std::string_view s, std::string_view r);
std::string CgiRankingURL(std::string_view m, std::string_view r, std::string_view p);

// Sets the game's clock by that of a server, "https://…"; one that cannot be read changes nothing.
void FetchServerTime(std::string_view server);
// A file of the game's data, without its ending.
std::vector<morvo::Bytes> PhpDlFile(std::string_view folder, std::string_view file);

}  // namespace game::AppData
