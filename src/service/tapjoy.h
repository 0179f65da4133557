#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "host/offers.h"

namespace morvo {

// A list of offers that reward the player with gems.
struct ITapjoy {
    virtual ~ITapjoy() = default;
    virtual void CallBalance() = 0;  // requests the player's balance
};

// Shows offers and videos of the host's provider. Gems that the player earns there are collected
// immediately and stored in the preferences until a realm gets them.
class Tapjoy : public ITapjoy {
  public:
    enum class OfferState {
        None,  // the player has closed it, or nothing was requested
        Start,
        Failed,  // there is nothing to see
        Disp,
    };
    struct Names {  // of the placements; empty: not used
        std::string offerwall, movie = {}, freeMovie = {};
    };
    static constexpr const char* PREFS_KEY = "_Tapjoy";  // gems that no realm has got yet

    Tapjoy(std::string key, Names names, bool log);
    ~Tapjoy() override;
    Tapjoy(const Tapjoy&) = delete;
    static Tapjoy* GetInstance() { return instance_; }  // the newest one

    void Start();   // connects
    void Update();  // handles the provider's events; once per frame
    void Quit() { isListening_ = false; }
    void OnApplicationQuit() { Quit(); }

    // Request contents, which appear after loading. False: there is no provider.
    bool ShowOffers() { return Request("ShowOffers", names_.offerwall); }
    bool ShowMovie() { return Request("ShowMovie", names_.movie); }
    bool ShowFreeMovie() { return Request("ShowFreeMovie", names_.freeMovie); }
    OfferState GetOfferState() const { return offerState_; }

    void CallBalance() override;
    int GetBalance() const;
    void AddBalance(int add);
    void SubBalance(int sub);

  private:
    bool Request(std::string_view what, const std::string& placement);
    void Hear(const Offers::Event& event);
    void TakeBack(int balance);
    void Credit();
    void EndTakingBack();
    void Print(std::string_view text) const;

    static inline Tapjoy* instance_ = nullptr;

    const std::string key_;
    const Names names_;
    const bool log_, isMovieOnly_;
    bool isListening_ = false;
    bool isTakingBack_ = false, isAskedAgain_ = false;
    std::optional<int64_t> requestedAt_;  // set until the provider has answered
    OfferState offerState_ = OfferState::None;
};

}  // namespace morvo
