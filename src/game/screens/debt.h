#pragma once
#include <functional>

#include "game/game.h"

namespace game {
class SubForm;

// What a screen still owes the player, as a member of that screen:
//
//     Debt prize_{*this, [this] { AppData::AddCoin(count_); }};
//
// It is given once: with Give(), or when the screen closes, however that happens. No save is
// written before, as it would know that the prize was won, but not have it.
class Debt {
  public:
    explicit Debt(SubForm& screen, std::function<void()> give = {});
    ~Debt();
    Debt(const Debt&) = delete;

    void Owe(std::function<void()> give) { give_ = std::move(give); }
    void Give();
    void Drop() { give_ = {}; }  // it was given otherwise

    static void GiveAll(const SubForm& screen);
    static bool IsAnyOpen();

  private:
    const SubForm& screen_;
    std::function<void()> give_;
};

}  // namespace game
