#pragma once

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// A message that slides in from the left, waits and slides out again.
class SlideBar {
  public:
    enum State { STATE_SLIDE_IN, STATE_WAIT, STATE_SLIDE_OUT };
    static constexpr int DURATION_INFINITE = -1, SLIDE_IN_LENGTH = 8, SLIDE_OUT_LENGTH = 8;

    explicit SlideBar(int id) : id(id) {}
    virtual ~SlideBar() = default;

    virtual int Width() const = 0;
    virtual int Height() const = 0;
    virtual int Duration() const = 0;  // updates for which it stays
    virtual void Draw(Graphics& g) = 0;
    virtual bool Equals(const SlideBar& other) const = 0;  // both have the same contents

    bool Update();  // true: it has left the screen
    // The steps of Update
    void SlideIn();
    bool SlideOut();  // true: it has left the screen
    void ChangeState(State state) { state_ = state, stateFrame_ = 0; }

    const int id;
    int x = 0, y = 0;  // the list of bars sets y
    int frame = 0;

  private:
    State state_ = STATE_SLIDE_IN;
    int stateFrame_ = 0;
};

// "Tarn is under attack!" A tap moves the camera there.
class AttackNoticeBar final : public SlideBar {
  public:
    AttackNoticeBar(int id, Entity& town) : SlideBar(id), town(town) {}

    int Width() const override { return 120; }
    int Height() const override { return 30; }
    int Duration() const override { return 100; }
    void Draw(Graphics& g) override;
    bool Equals(const SlideBar& other) const override;

    Entity& town;
};

}  // namespace game
