// Part of the kit: this game does not call it.
#pragma once
#include <cstdint>
#include <vector>

#include "game/game.h"
#include "io/stream.h"

// The companion app with a chat and a ranking for players of all games of this developer. It only
// exists in Japan.
namespace game::MyDivo {

enum { TYPE_CHAT, TYPE_RANKING };

bool IsGlobal();  // whether other countries have it, too
bool IsEnabled();
std::vector<std::vector<int64_t>> GetScoreList();  // pairs of a ranking's number and a score
void Open(int type, int number);                   // opens its website if the app is missing
Bytes WriteSendData(int type, int number);

}  // namespace game::MyDivo
