#pragma once
#include <vector>

#include "game/data/traits.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/game.h"

// Prices. The current town pays them. Diamonds can replace what it does not have (the screen
// PayCost).
namespace game::AppData {

bool CheckCost(const Cost& cost);
bool CheckCost(const std::vector<Cost>& costs);  // each one on its own
bool PayCost(const Cost& cost);        // at once; false: the player is told what is missing
bool IsPaidInCoins(const Cost& cost);  // the price itself is in diamonds
int GetHeld(const Cost& cost);         // the amount that the player has of its currency
int PointTypeOf(const Cost& cost);     // the Param for its currency
// The diamonds that replace this many missing units; at least 1. −1: diamonds cannot replace them.
int CalcCostSubstituteCoin(int missing, const Cost& cost);
void ExecNotEnoughEvent(int currency);  // tells the player what is missing

// Takes a price, and can give back exactly what it took, to the same stores.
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
