#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "game/data/base_data.h"

namespace game {
class MyFormBase;
}

// The actions of scripted events: a person talks, the player gets something, a menu opens, the
// camera moves. Most lines open a screen on top of the current one. The functions return the screen
// that was opened last.
namespace game::AppData {

using FormRef = std::shared_ptr<MyFormBase>;

enum StartFlag {
    DungeonGeneration = 1 << 0,
    RankPointGet = 1 << 1,
    VisitorGeneration = 1 << 2,
    ResidentAdd = 1 << 3,
    HighSpeed = 1 << 4,
    BuildSkip = 1 << 5,
    GachaStart = 1 << 6,
    OstrelStart = 1 << 7,
    TownShopOpen = 1 << 8,
    DailyRankingStart = 1 << 9,
    TropyStart = 1 << 10,
    ArenaStart = 1 << 11,
    Campaign = 1 << 12,
    MonsterFarm = 1 << 13,
    SlotHouse = 1 << 14,
};
enum { FLAG_EXPL_CUSTOMER_FOLLOW = 1, FLAG_FIRST_WAREHOUSE_COMPLETE = 2 };

bool CheckStartFlag(int flag);
void SetStartFlag(int flag, bool value);
bool CheckSaveFlag(int flag);
void SetSaveFlag(int flag, bool value);

// `argi` replaces the operands of all lines with the same code. charaIndex replaces the speaker,
// unless it is −1.
FormRef ExecEvent(int id, const Ints* argi = nullptr, std::string_view arg = "",
                  int charaIndex = -1);
FormRef ExecEvent();  // runs events that are due, until one opens a screen
bool IsFirstExecEvent(int id);
void ForgetPickedLines();  // for a script that ended between the RandomPickup lines
FormRef ExecuteScript(const Ints2& script, const Ints* argi = nullptr, int line = 0,
                      std::string_view arg = "", int charaIndex = -1);
FormRef ExecuteScript(const Ints& line, std::string_view arg = "", int charaIndex = -1);

// The texts for the tags <v0> to <v9> and <s0> to <s9>. Scripts set them; they are not saved.
extern std::array<int, 10> VariableTagReplacementTable;
extern std::array<std::string, 10> StringTagReplacementTable;
// Replaces the tags for the player's name and for these values in a text.
std::string Replace(std::string_view text, std::string_view args);

}  // namespace game::AppData
