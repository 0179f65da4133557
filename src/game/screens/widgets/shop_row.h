#pragma once
#include <string>
#include <vector>

#include "game/game.h"
#include "game/screens/screen_ref.h"

namespace game {

// A row of a shop: the goods, how many the player has, and the price. Missing amounts are red.
struct ShopRow {
    static constexpr int kWidth = 208, kHeight = 50;

    struct Price {
        DrawContent drawIcon;  // centred in a small box
        int amount;
        bool enough;
    };
    DrawContent drawGoods;  // centred in its cell
    std::string name;
    std::string note = {};  // below the name
    int owned = -1;         // −1: not shown
    std::vector<Price> prices = {};
    bool veiled = false;  // sold out, or not on sale now
    int width = kWidth;
};
void DrawShopRow(morvo::Graphics& g, int x, int y, const ShopRow& row);

}  // namespace game
