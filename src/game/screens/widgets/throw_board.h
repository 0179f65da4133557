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

// Board for giving things to a person or monster. The things are in a grid. While a finger holds
// one of them, the number in the hand grows. A swipe up throws them, and then the gains are added,
// one after the other. The keys up and down mark a thing, and Return throws it. Things that have
// left the store are not lost if the screen closes early: they are a debt of the screen.
class ThrowBoard final : public Widget {
  public:
    struct Throw {
        BaseData* thing = nullptr;  // an item, equipment, or a job (an invitation)
        int count = 0;
        Point from{};  // screen position where the finger let go
    };
    struct Gain {
        int paramId = -1, amount = 0;
    };
    // Interface to the person or monster that gets the things. The screen implements it.
    class Eater {
      public:
        virtual bool Likes(const BaseData&) const { return true; }  // can use it at all
        virtual int64_t Needs(const BaseData& thing) const = 0;     // pieces until nothing helps
        // False: the thing is not thrown. A screen that asks the player first calls Let() later.
        virtual bool Takes(const Throw& thrown) = 0;
        virtual List<Gain> Digest(const BaseData& thing, int count) = 0;
        virtual bool Learn(const Gain& gain, int part) = 0;  // true: a new level
        virtual void Celebrate(const Gain&) {}               // … shown to the player

        virtual void DrawThing(morvo::Graphics& g, const BaseData& thing, int x, int y) = 0;
        // Draws marks on the cell of a thing. Its caption begins at `floor`.
        virtual void DrawMarks(morvo::Graphics& g, const BaseData& thing, int floor) = 0;
        virtual std::string Caption(const BaseData& thing, int frame) const;   // its name
        virtual bool MayMoveUp(const BaseData&) const { return false; }        // for a long name
        virtual std::string_view Praise(const BaseData&) const { return ""; }  // shown if held

      protected:
        ~Eater() = default;
    };
    struct Target {
        Point at;              // in the window
        int flow = 10;         // updates that one gain takes
        bool lingers = false;  // the last gain is visible twice as long
    };
    ThrowBoard(SubForm& screen, Eater& eater, const Target& target);

    static constexpr int kSteps[] = {1, 3, 5, 10};  // pieces that are added each time
    int step() const { return step_; }
    void SetStep(int step) { step_ = step; }

    void Show(std::vector<BaseData*> things, Entity* town);  // the items belong to this town
    void Let(const Throw& thrown);                           // throws them
    void Finish();

    struct Inflow {
        Gain gain;
        int rest = gain.amount, frame = 0;
    };
    bool busy() const;  // until the last spark has disappeared
    const BaseData* held() const { return held_ ? held_->thing : nullptr; }
    bool flies() const { return !flights_.empty(); }
    bool hits() const { return !hits_.empty(); }
    const Inflow* inflow() const { return gains_.empty() ? nullptr : &gains_.front(); }
    std::optional<int> levelFrame() const;  // since the last level

    void Draw(morvo::Graphics& g, std::string_view hint);
    void DrawSteps(morvo::Graphics& g, int x, int y);
    // The place for a lock: things cannot be thrown from there. A tap on it calls OnButton(kLock).
    void DrawLock(morvo::Graphics& g);
    static constexpr int kLock = 1000;
    static constexpr int kButtonsY = 213;  // below the grid; the lock is in the first of 3 places
    void DrawSparks(morvo::Graphics& g) const;  // around the target

    void Update() override;
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    enum Button { PREVIOUS, NEXT, FIRST_STEP };
    struct Held {
        BaseData* thing;
        Point from, at;  // of the finger: at the start, and now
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
    int AtMost(BaseData& thing, int count) const;  // as many as there are and as are useful
    void Gather();
    void ThrowByKey();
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
    std::vector<int> hits_, levelUps_;  // frames of the flashes
    Debt thrown_;
};

}  // namespace game
