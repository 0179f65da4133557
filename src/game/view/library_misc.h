#pragma once

#include <algorithm>
#include <string>
#include <utility>

#include "base/random.h"
#include "game/game.h"
#include "game/view/windows.h"

namespace morvo {
class ResourceManager;
}

// Chance by weight, orders, and ways out of the game.
namespace game::Lib {

using game::GetRatio;

// `per` of `total`.
inline bool Lottery(int total, int per) {
    return per > 0 && morvo::Random::Rand(total * 100) < per * 100;
}
inline bool Lottery(int percent) { return Lottery(100, percent); }

// One of the rows, the more likely the larger its weight is; null if none has any.
template <class Rows>
auto* GetLottayArray(Rows& rows, int weightKey) {
    int sum = 0;
    for (const auto& row : rows) sum += row[weightKey];
    for (auto& row : rows) {
        int weight = row[weightKey];
        if (Lottery(sum, weight)) return &row;
        sum -= weight;
    }
    return static_cast<decltype(&*std::begin(rows))>(nullptr);
}

// By the number that the judge gives each: the largest first, or with upsort false the smallest.
template <class Items, class Judge>
Items& Sort(bool upsort, Items& items, Judge judge) {
    std::ranges::stable_sort(items, [&](const auto& a, const auto& b) {
        return upsort ? judge(a) > judge(b) : judge(a) < judge(b);
    });
    return items;
}

// Pages of other games. Without a store nothing happens.
void OpenGooglePlayBrowser(const std::string& package, const std::string& from,
                           const std::string& referrer);
void OpenAmazonStoreBrowser(const std::string& package);
void ShowInterstitialAd();

void AddLifeImage(ResourceManager& set);  // whose pictures AllUnuseImage lets go of
void AllUnuseImage();

}  // namespace game::Lib
