// Part of the kit: this game does not call it.
#pragma once
#include <cstdint>
#include <vector>

#include "game/game.h"
#include "io/stream.h"

// The companion app, with a chat and a ranking for the players of all games of the house. Only
// Japan has it.
namespace game::MyDivo {

enum { TYPE_CHAT, TYPE_RANKING };

bool IsGlobal();  // whether other countries have it, too
bool IsEnabled();
std::vector<std::vector<int64_t>> GetScoreList();  // the number of a ranking, and the score
void Open(int type, int number);                   // its site, where the app is missing
Bytes WriteSendData(int type, int number);

}  // namespace game::MyDivo
