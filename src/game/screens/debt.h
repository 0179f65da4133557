#pragma once
#include <functional>

#include "game/game.h"

namespace game {
class SubForm;

// Something that a screen still has to give to the player. It is a member of that screen:
//
//     Debt prize_{*this, [this] { AppData::AddCoin(count_); }};
//
// The function runs once: in Give(), or when the screen closes for any reason. Until then the game
// is not saved, because such a save would know that the prize was won but would not contain it.
class Debt {
  public:
    explicit Debt(SubForm& screen, std::function<void()> give = {});
    ~Debt();
    Debt(const Debt&) = delete;

    void Owe(std::function<void()> give) { give_ = std::move(give); }
    void Give();
    void Drop() { give_ = {}; }  // it was given in another way

    static void GiveAll(const SubForm& screen);
    static bool IsAnyOpen();

  private:
    const SubForm& screen_;
    std::function<void()> give_;
};

}  // namespace game
