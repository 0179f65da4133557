// Part of the kit: this game does not call it.
#pragma once
#include <memory>
#include <stdexcept>
#include <vector>

#include "game/game.h"

// States as objects, for code that needs only a few. The people of the island use the tables of
// states.h instead.
namespace game {

struct IState {
    virtual ~IState() = default;
    virtual void Enter() {}
    virtual void Update() {}
    virtual void Exit() {}
};
using StateRef = std::shared_ptr<IState>;

// A stack of states; only the top one is updated. Push and Pop do not call Enter and Exit.
class FiniteStateMachine {
  public:
    explicit FiniteStateMachine(StateRef first = nullptr) {
        if (first) stack_.push_back(std::move(first));
    }

    void Update() {
        if (StateRef top = IsEmpty() ? nullptr : Peek()) top->Update();
    }
    void Push(StateRef state) { stack_.push_back(std::move(state)); }
    StateRef Pop() {
        StateRef top = Peek();
        stack_.pop_back();
        return top;
    }
    const StateRef& Peek() const {
        if (IsEmpty()) throw std::logic_error("スタックが空です。");
        return stack_.back();
    }
    bool IsEmpty() const { return stack_.empty(); }
    void ChangeState(StateRef state) {
        if (!IsEmpty()) {
            Peek()->Exit();
            Pop();
        }
        Push(state);
        state->Enter();
    }

  private:
    std::vector<StateRef> stack_;
};

class StateFactoryBase {
  public:
    virtual ~StateFactoryBase() = default;
    virtual StateRef Create(int state) = 0;
};

// One state at a time, made from its number.
template <class T>
class StateMachine {
  public:
    StateMachine(T& owner, StateFactoryBase& factory) : owner_(owner), factory_(factory) {}

    void Update() {
        if (StateRef state = currentState_) state->Update();  // it may change the state
    }
    void ChangeState(int state) {
        if (currentState_) currentState_->Exit();
        currentState_ = factory_.Create(state);
        currentState_->Enter();
    }
    T& owner() const { return owner_; }

  private:
    T& owner_;
    StateFactoryBase& factory_;
    StateRef currentState_;
};

}  // namespace game
