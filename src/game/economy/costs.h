#pragma once
#include <span>

#include "game/data/traits.h"
#include "game/game.h"
#include "game/main/currency.h"
#include "game/progress/my_coin.h"

// What the player pays with. Points and coins of a town count as 0 where there is none.
namespace game {
class Entity;
}
namespace game::AppData {

int GetPoint(int type, Entity* town = nullptr);  // a Param; without a town the current one
bool CheckPoint(int type, int cost, Entity* town = nullptr);
int GetCoin();  // diamonds

bool CheckCost(const Cost& cost);
bool IsPaidInCoins(const Cost& cost);  // its price itself is diamonds
int GetHeld(const Cost& cost);         // of its currency
// The diamonds that stand for so many missing ones; never none.
int CalcCostSubstituteCoin(int missing, const Cost& cost);
void ExecNotEnoughEvent(int currency);  // somebody tells the player what is short

// Takes prices and can give back exactly what it took.
class Payment {
  public:
    bool Take(const Cost& cost);  // all of it, or nothing
    void GiveBack();

  private:
    MyCoin purse_ = MyCoin::GetInstance();
};

}  // namespace game::AppData
