#pragma once
#include "game/game.h"
#include "service/tapjoy.h"

namespace game {

// The offers and videos of the game. This class moves their rewards into a realm.
class MyTapjoy final : public Tapjoy {
  public:
    enum ContentType { CONTENT_TYPE_OFFERWALL, CONTENT_TYPE_MOVIE };
    static constexpr const char *SDK_KEY = "",  // there is no provider
        *OFFEREALL_NAME = "GetFreeTicket", *MOVIEAD_NAME = "PlayAd", *FREEAD_NAME = "FreeAd";

    static MyTapjoy& GetInstance();

    // Changes this many of the waiting rewards into diamonds, and saves the realm.
    void GiveBalance(int num);
    // Call it after another save was loaded. Rewards that are missing in that save go back to the
    // waiting ones.
    void TakeBackUnsaved();

  private:
    MyTapjoy();
};

}  // namespace game
