#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "base/config.h"
#include "base/fast_vector.h"
#include "base/random.h"
#include "base/ref.h"
#include "base/vector.h"
#include "game/game.h"
#include "game/view/windows.h"

namespace morvo {
class ResourceManager;
}

namespace game::AppData {
inline bool IsAmazon() { return morvo::Config::BUILD_TYPE == morvo::Config::BUILDTYPE_AMAZON; }
}  // namespace game::AppData

// Random choices by weight, sorting, and links to pages outside the game.
namespace game::Lib {

using game::GetRatio;

inline int Random() { return morvo::Random::Rand(); }
inline int Random(int n) { return morvo::Random::Rand(n); }
inline int Random(int min, int max) { return morvo::Random::Rand(min, max); }
inline int Random(const List<int>& range) { return Random(range[0], range[1]); }
using morvo::Random::Hits;
template <class Hit, class Miss>
auto Choose(bool yes, Hit hit, Miss miss) {
    return yes ? hit : miss;
}
using morvo::Random::Choose;  // in percent
// A chance of `per` out of `total`.
inline bool Lottery(int total, int per) {
    return per > 0 && morvo::Random::Rand(total * 100) < per * 100;
}
inline bool Lottery(int percent) { return Lottery(100, percent); }

// A random item; a larger weight makes it more likely. Null if no item has a weight.
template <class Items, class Weight>
auto* GetLottayArray(Items& items, Weight weight) {
    int64_t sum = 0;
    for (auto& item : items) sum += std::invoke(weight, item);
    int64_t lot = morvo::Random::Rand(int(std::min<int64_t>(sum, INT32_MAX)));
    for (auto& item : items)
        if ((lot -= std::invoke(weight, item)) < 0) return &item;
    return static_cast<decltype(&*std::begin(items))>(nullptr);
}

// A random item. For a vector (base/vector.h) that is empty: null or 0.
template <class Items>
decltype(auto) RandomElement(Items& items) {
    return morvo::Random::Pick(items);
}
template <class T>
T RandomElement(const Vector<T>& items) {
    return items.IsEmpty() ? T() : items.ElementAt(morvo::Random::Rand(items.Size()));
}
// Adds the items to v. Then shuffles as many items from the start of v as were added.
template <class T>
FastVector<T> Shuffle(const Vector<T>& source, FastVector<T> v = FastVector<T>()) {
    for (const T& item : source) v.AddElement(item);
    for (int i = source.Size(); i > 1; i--) std::swap(v.ElementAt(Random(i)), v.ElementAt(i - 1));
    return v;
}

// Sorts by the number that `judge` returns: the largest first, or with upsort false the smallest
// first.
template <class Items, class Judge>
Items& Sort(bool upsort, Items& items, Judge judge) {
    std::ranges::stable_sort(items, [&](const auto& a, const auto& b) {
        return upsort ? judge(a) > judge(b) : judge(a) < judge(b);
    });
    return items;
}

// Pages of other games in a store. They do nothing if the device has no store.
void OpenGooglePlayBrowser(const std::string& package, const std::string& from,
                           const std::string& referrer);
void OpenAmazonStoreBrowser(const std::string& package);
void ShowInterstitialAd();

// Calls a script on this server, in the folder of the platform. ConnectPHP waits for the answer, so
// it must run on a worker thread. Other servers are only allowed with an encrypted connection.
void SetHost(std::string_view host);
std::vector<uint8_t> ConnectPHP(std::string_view cgi);

inline void Gc() {}  // memory is released automatically
// Adds a set. While it exists, AllUnuseImage releases its pictures.
void AddLifeImage(const Ref<ResourceManager>& set);
void AllUnuseImage();

}  // namespace game::Lib
