#pragma once
#include <span>

#include "game/game.h"

namespace game {
class Entity;
class Parameter;

// The ids of all values that are counted or have levels. Also the parameters of an entity,
// including bonuses from its equipment, building or neighbours. If an entity does not have a
// parameter, that is not an error.
namespace Param {

enum Id : int {
    Coin,
    Grass,
    Wood,
    Food,
    Iron,
    MagicStone,
    Stamina,
    Treasure,
    Item,
    Egg,
    HP,
    MP,
    Energy,
    Attack,
    Defense,
    Agility,
    Luck,
    PocketMoney,
    Intelligence,
    Dexterity,
    Gathering,
    Movement,
    Love,
    Rank,
    Capacity,
    Life,
    Vitality,
    StaminaStock,
    Animal,
    Deposit,
    UseCount,
    Param3,
    Param4,
    Param5,
    ParamAll,
    Potential,
    GoldCoin,
    SilverCoin,
    CopperCoin,
    InhertNum,
    Offensive,
    Defensive,
    Average,
    Special,
    End,
};
inline constexpr const char* Names[End] = {
    "ダイヤ", "草",       "木",       "食糧", "鉄",     "魔石",   "エナジー",
    "宝箱",   "アイテム", "卵",       "HP",   "MP",     "元気",   "攻撃",
    "防御",   "早さ",     "運",       "所持", "頭脳",   "器用",   "採集",
    "移動",   "ﾊｰﾄ",      "ランク",   "容量", "寿命",   "生命力", "エナジー貯蔵量",
    "動物",   "埋蔵量",   "利用回数", "",     "",       "",       "",
    "覚醒",   "金貨",     "銀貨",     "銅貨", "継承数", "攻撃的", "守備的",
    "平均的", "特殊"};
// Names of icons for "<pic=...>" in texts.
inline constexpr const char* PicKeys[End] = {"money",
                                             "grass",
                                             "wood",
                                             "food",
                                             "iron",
                                             "magic",
                                             "stamina",
                                             "treasure",
                                             "item",
                                             "egg",
                                             "hp",
                                             "mp",
                                             "energy",
                                             "attack",
                                             "defense",
                                             "agility",
                                             "luck",
                                             "pocket_money",
                                             "intelligence",
                                             "dexterity",
                                             "gathering",
                                             "movement",
                                             "love",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "",
                                             "coin_gold",
                                             "coin_silver",
                                             "coin_copper",
                                             "",
                                             "",
                                             "",
                                             "",
                                             ""};
inline constexpr int PARAM_IDS_FOR_HUMAN_AVERAGE_LEVEL[] = {
    HP,   MP,           Energy,    Attack,    Defense,  Agility,
    Luck, Intelligence, Dexterity, Gathering, Movement, Love};

// An item or a bonus can name a group of parameters by one id. This returns the members.
std::span<const int> GetMatchsParams(int paramId);

int GetValue(const Entity* e, int paramId, int defaultValue = 0);
int GetMaxValue(const Entity* e, int paramId, int defaultValue = 0);
int GetRate(const Entity* e, int paramId);  // in percent; at least 1 if the value is not 0
void SetValue(Entity* e, int paramId, int value, bool force = false);
int AddValue(Entity* e, int paramId, int value);  // returns what did not fit
int SubValue(Entity* e, int paramId, int value);  // returns the missing part
void Full(Entity* e, int paramId);
Parameter* Get(Entity* e, int paramId);
const Parameter* Get(const Entity* e, int paramId);
int AverageHumanParamLevels(const Entity* e);

}  // namespace Param
}  // namespace game
