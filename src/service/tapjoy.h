#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "host/offers.h"

namespace morvo {

// A wall of offers that pay in gems.
struct ITapjoy {
    virtual ~ITapjoy() = default;
    virtual void CallBalance() = 0;  // asks what the player has earned there
};

// Shows offers and videos of the host's provider. The gems that the player earns there are
// collected at once and kept in the preferences until a realm takes them.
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
    static constexpr const char* PREFS_KEY = "_Tapjoy";  // gems that no realm has taken yet

    Tapjoy(std::string key, Names names, bool log);
    ~Tapjoy() override;
    Tapjoy(const Tapjoy&) = delete;
    static Tapjoy* GetInstance() { return instance_; }  // the one made last

    void Start();   // connects
    void Update();  // handles events of the provider; once a frame
    void Quit() { isListening_ = false; }
    void OnApplicationQuit() { Quit(); }

    // Request something to show, which appears when it has loaded. False: there is no provider.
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
    std::optional<int64_t> requestedAt_;  // as long as the provider has not answered
    OfferState offerState_ = OfferState::None;
};

}  // namespace morvo
