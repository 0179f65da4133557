#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/game.h"

namespace game {
class SubForm;

// Something that a screen still has to give to the player. It is a member of that screen:
//
//     Debt prize_{*this, [this] { AppData::AddCoin(count_); }};
//
// The function runs once: in Give(), or when the screen closes for any reason. Until then the game
// is not saved, because such a save would know that the prize was won but would not contain it.
// A debt with `gifts` does not delay the save. The save contains these gifts instead, and they
// arrive by post (progress/my_billing.h) if the program ends before the debt was given.
class Debt {
  public:
    using Gifts = std::vector<std::string>;

    explicit Debt(SubForm& screen, std::function<void()> give = {},
                  std::function<Gifts()> gifts = {});
    ~Debt();
    Debt(const Debt&) = delete;

    void Owe(std::function<void()> give) { give_ = std::move(give); }
    void Give();
    void Drop() { give_ = {}; }  // it was given in another way

    static void GiveAll(const SubForm& screen);
    static bool DelaysSave();
    static Gifts GiftsToSave();

  private:
    static std::vector<const Debt*> Open();

    const SubForm& screen_;
    std::function<void()> give_;
    const std::function<Gifts()> gifts_;
};

}  // namespace game
