#include "service/tapjoy.h"

#include <algorithm>
#include <limits>

#include <fmt/format.h>

#include "base/clock.h"
#include "base/log.h"
#include "host/host.h"
#include "host/player_prefs.h"

namespace morvo {
namespace {

// Gems that are being collected from the provider.
constexpr const char* kSpending = "_Tapjoy spending";

// The longest wait for an answer in ms. The player has to wait and cannot leave the screen.
constexpr int kPatience = 30'000;

Offers& Provider() { return Host::Get().GetOffers(); }

}  // namespace

Tapjoy::Tapjoy(std::string key, Names names, bool log)
    : key_(std::move(key)),
      names_(std::move(names)),
      log_(log),
      isMovieOnly_(names_.offerwall.empty() && !names_.movie.empty()) {
    instance_ = this;
}
Tapjoy::~Tapjoy() {
    if (instance_ == this) instance_ = nullptr;
}

void Tapjoy::Print(std::string_view text) const {
    if (log_) Log::Info(fmt::format("[Tapjoy] {}", text));
}

void Tapjoy::Start() {
    isListening_ = true;
    Provider().Connect(key_);
}

void Tapjoy::Update() {
    if (!isListening_) return;
    for (const Offers::Event& event : Provider().TakeEvents()) try {
            Hear(event);
        } catch (const std::exception& error) {  // the disk is full; nothing was collected
            isTakingBack_ = false;
            Log::Info("offers", error);
        }
    if (requestedAt_ && Clock::ElapsedMs() - *requestedAt_ > kPatience) {
        Print("no answer");
        requestedAt_.reset();
        offerState_ = OfferState::Failed;
    }
}

bool Tapjoy::Request(std::string_view what, const std::string& placement) {
    bool isThere = Provider().Connected() && !placement.empty();
    Print(fmt::format("{} {}: {}", what, placement, isThere));
    offerState_ = isThere ? OfferState::Start : OfferState::Failed;
    if (isThere) requestedAt_ = Clock::ElapsedMs(), Provider().Request(placement);
    return isThere;
}

void Tapjoy::Hear(const Offers::Event& event) {
    using enum Offers::Event::Type;
    Print(fmt::format("event {} {} {}", int(event.type), event.placement, event.balance));
    switch (event.type) {
        case CONNECTED:
            isTakingBack_ = false;
            return CallBalance();
        case READY:
            if (!std::exchange(requestedAt_, std::nullopt)) return;  // nobody waits for it any more
            if (event.placement != names_.freeMovie) offerState_ = OfferState::Disp;
            return Provider().Show(event.placement);
        case EMPTY:
            requestedAt_.reset();
            offerState_ = OfferState::Failed;
            return;
        case FAILED:
            if (event.placement.empty()) return EndTakingBack();
            requestedAt_.reset();
            offerState_ = OfferState::Failed;
            return;
        case DISMISSED:
            offerState_ = OfferState::None;
            if (!isMovieOnly_) CallBalance();
            return;
        case BALANCE:
            return TakeBack(event.balance);
        case SPENT:
            Credit();
            return EndTakingBack();
    }
}

// ---- The player's balance

void Tapjoy::CallBalance() {
    if (!Provider().Connected()) return;  // it will happen after connecting
    if (std::exchange(isTakingBack_, true))
        isAskedAgain_ = true;
    else
        Provider().Balance();
}

// Collects the gems: they are spent at the provider, and the player gets them when the provider
// confirms it. The amount is stored in the preferences. If the game ends before the answer, the
// next balance shows whether they were spent.
void Tapjoy::TakeBack(int balance) {
    balance = std::max(balance, 0);
    if (balance < PlayerPrefs::GetInt(kSpending)) Credit();
    if (balance == 0) return EndTakingBack();
    PlayerPrefs::SetInt(kSpending, balance);
    PlayerPrefs::Save();
    Provider().Spend(balance);
}

void Tapjoy::Credit() {
    int spent = PlayerPrefs::GetInt(kSpending);
    PlayerPrefs::DeleteKey(kSpending);
    AddBalance(spent);  // saves this and the deleted key
}

void Tapjoy::EndTakingBack() {
    isTakingBack_ = false;
    if (std::exchange(isAskedAgain_, false)) CallBalance();
}

int Tapjoy::GetBalance() const { return PlayerPrefs::GetInt(PREFS_KEY); }

void Tapjoy::AddBalance(int add) {
    int64_t sum = int64_t(GetBalance()) + add;
    int balance = int(std::clamp<int64_t>(sum, 0, std::numeric_limits<int>::max()));
    Print(fmt::format("balance {}", balance));
    PlayerPrefs::SetInt(PREFS_KEY, balance);
    PlayerPrefs::Save();
}
void Tapjoy::SubBalance(int sub) { AddBalance(-sub); }

}  // namespace morvo
