#pragma once
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "base/list.h"
#include "base/point.h"
#include "game/screens/debt.h"
#include "game/screens/widgets/widget.h"
#include "game/view/scroll_list.h"

namespace game {
class BaseData;
class Entity;

// Feeding: things lie in a grid. A finger held on one gathers more and more of it, a swipe up
// throws them at a person or monster, and what they bring flows in, one gain after the other. What
// has left the store is not lost when the screen closes early: the screen owes it.
class ThrowBoard final : public Widget {
  public:
    struct Throw {
        BaseData* thing = nullptr;  // an item, equipment, or a job: the right to recruit
        int count = 0;
        Point from{};  // in the view, where it left the finger
    };
    struct Gain {
        int paramId = -1, amount = 0;
    };
    // Whom things are thrown at. His screen answers for him.
    class Eater {
      public:
        virtual bool Likes(const BaseData&) const { return true; }  // it can be taken up at all
        // False: it stays where it is. A screen that asks first calls Let() later.
        virtual bool Takes(const Throw& thrown) = 0;
        virtual List<Gain> Digest(const BaseData& thing, int count) = 0;
        virtual bool Learn(const Gain& gain, int part) = 0;  // whether that brought a level
        virtual void Celebrate(const Gain&) {}               // … while the player sees it

        virtual void DrawThing(morvo::Graphics& g, const BaseData& thing, int x, int y) = 0;
        // On its cell, whose caption begins at `floor`
        virtual void DrawMarks(morvo::Graphics& g, const BaseData& thing, int floor) = 0;
        virtual std::string Caption(const BaseData& thing, int frame) const;   // its name
        virtual bool MayMoveUp(const BaseData&) const { return false; }        // for a long name
        virtual std::string_view Praise(const BaseData&) const { return ""; }  // in the hand

      protected:
        ~Eater() = default;
    };
    struct Target {
        Point at;              // in the window
        int flow = 10;         // updates in which a gain flows in
        bool lingers = false;  // the last one can be read for as long again
    };
    ThrowBoard(SubForm& screen, Eater& eater, const Target& target);

    static constexpr int kSteps[] = {1, 3, 5, 10};  // so many with every moment
    int step() const { return step_; }
    void SetStep(int step) { step_ = step; }

    void Show(std::vector<BaseData*> things, Entity* town);  // whose store the items lie in
    void Let(const Throw& thrown);                           // fly
    void Finish();

    struct Inflow {
        Gain gain;
        int rest = gain.amount, frame = 0;
    };
    bool busy() const;  // until the last spark has gone out
    const BaseData* held() const { return held_ ? held_->thing : nullptr; }
    bool flies() const { return !flights_.empty(); }
    bool hits() const { return !hits_.empty(); }
    const Inflow* inflow() const { return gains_.empty() ? nullptr : &gains_.front(); }
    std::optional<int> levelFrame() const;  // since the last level

    void Draw(morvo::Graphics& g, std::string_view hint);
    void DrawSteps(morvo::Graphics& g, int x, int y);
    // What is dropped here is never thrown. A tap on it is the screen's OnButton(kLock).
    void DrawLock(morvo::Graphics& g);
    static constexpr int kLock = 1000;
    static constexpr int kButtonsY = 213;  // below the grid, with the lock in the first of 3 places
    void DrawSparks(morvo::Graphics& g) const;  // around him

    void Update() override;
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    enum Button { PREVIOUS, NEXT, FIRST_STEP };
    struct Held {
        BaseData* thing;
        Point from, at;  // where the finger went down, and where it is
        int count = 0, updates = 0;
        bool lifted = false, released = false;
    };
    struct Flight {
        Throw thrown;
        int frame = 0;
    };

    bool CanHold(BaseData& thing) const;
    void OnButton(int button);
    void Follow(const morvo::TouchEvent& e);
    void Gather();
    void Release(const Held& held);
    void ToggleLock(BaseData& thing, const morvo::TouchComponent& lock);
    void Land(const Throw& thrown);
    void Await(const Gain& gain);
    void FlowIn();
    void DrawElement(morvo::Graphics& g, BaseData& thing, int x, int y);
    void DrawHeap(morvo::Graphics& g, const BaseData& thing, int count, Point at);
    void DrawFlight(morvo::Graphics& g, const Flight& flight);
    void DrawHeld(morvo::Graphics& g);

    Eater& eater_;
    const Target target_;
    ScrollList list_;
    std::vector<BaseData*> things_;
    Entity* town_ = nullptr;
    int step_ = 0, frame_ = 0;
    std::optional<Held> held_;
    std::vector<Flight> flights_;
    std::deque<Inflow> gains_;
    std::vector<int> hits_, levelUps_;  // the frames of what flashes
    Debt thrown_;
};

}  // namespace game
