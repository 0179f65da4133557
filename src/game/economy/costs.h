#pragma once
#include <vector>

#include "game/data/traits.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/game.h"

// Prices. The current town pays; what it lacks, diamonds can make up for (the screen PayCost).
namespace game::AppData {

bool CheckCost(const Cost& cost);
bool CheckCost(const std::vector<Cost>& costs);  // each by itself
bool PayCost(const Cost& cost);                  // at once; false: somebody says what is short
bool IsPaidInCoins(const Cost& cost);            // its price itself is diamonds
int GetHeld(const Cost& cost);                   // of its currency
int PointTypeOf(const Cost& cost);               // the Param that stands for its currency
// The diamonds that stand for so many missing ones; never none. −1: nothing stands for these.
int CalcCostSubstituteCoin(int missing, const Cost& cost);
void ExecNotEnoughEvent(int currency);  // somebody tells the player what is short

// Takes prices and can give back exactly what it took, to where it was.
class Payment {
  public:
    bool Take(const Cost& cost);  // all of it, or nothing
    void GiveBack();

  private:
    struct Taken {
        Entity* from;
        int paramId, value;
    };
    std::vector<Taken> taken_;
    MyCoin purse_ = MyCoin::GetInstance();
};

}  // namespace game::AppData
