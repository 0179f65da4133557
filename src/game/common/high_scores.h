#pragma once
#include <cstdint>

namespace morvo {
struct Property;
}

// High scores of this installation (besides the score in system_save.h) and of each saved realm.
namespace game::AppData {

int64_t GetNetHighScore();
void SetNetHighScore(int64_t score);
int64_t GetMoneyHighScore();
void SetMoneyHighScore(int64_t score);
int64_t GettMoneyNetHighScore();
void SettMoneyNetHighScore(int64_t score);

morvo::Property& GetSysGame(int slot);
int GetMapHighscore(int slot);
void UpdateMapHighscore(int slot, int score);
int GetMapRank(int slot);  // 0: none

}  // namespace game::AppData
