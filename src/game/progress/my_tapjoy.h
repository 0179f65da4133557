#pragma once
#include "game/game.h"
#include "service/tapjoy.h"

namespace game {

// The game's offers and videos, and the way of what they bring into a realm.
class MyTapjoy final : public Tapjoy {
  public:
    enum ContentType { CONTENT_TYPE_OFFERWALL, CONTENT_TYPE_MOVIE };
    static constexpr const char *SDK_KEY = "",  // there is no provider
        *OFFEREALL_NAME = "GetFreeTicket", *MOVIEAD_NAME = "PlayAd", *FREEAD_NAME = "FreeAd";

    static MyTapjoy& GetInstance();

    // So much of what waits becomes diamonds, and the realm is saved with them.
    void GiveBalance(int num);
    // Another save counts now. What was given to a realm that has not been saved since waits again.
    void TakeBackUnsaved();

  private:
    MyTapjoy();
};

}  // namespace game
