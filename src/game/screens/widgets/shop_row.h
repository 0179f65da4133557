#pragma once
#include <string>
#include <vector>

#include "game/game.h"
#include "game/screens/screen_ref.h"

namespace game {

// A row of a shop: what it is, how many the player has, and its price, in red where something is
// short.
struct ShopRow {
    static constexpr int kWidth = 208, kHeight = 50;

    struct Price {
        DrawContent drawIcon;  // in the middle of a small place
        int amount;
        bool enough;
    };
    DrawContent drawGoods;  // in the middle of its cell
    std::string name;
    std::string note = {};  // under the name
    int owned = -1;         // −1: not shown
    std::vector<Price> prices = {};
    bool veiled = false;  // sold out, or not for sale now
    int width = kWidth;
};
void DrawShopRow(morvo::Graphics& g, int x, int y, const ShopRow& row);

}  // namespace game
