#pragma once
#include <string>

#include "base/list.h"
#include "game/game.h"

namespace game {

// Array cells of the tables. One that is absent from the table reads as an empty one.
using Ints = List<int>;
using Ints2 = List<Ints>;
using Ints3 = List<Ints2>;
using Texts = List<std::string>;

// One record of a table. The columns never change in play; each table adds the few values that do
// and that the game save carries.
class BaseData {
  public:
    enum { STATE_UNFOUND = 0, STATE_FOUND = 1 };

    int id = -1;
    int flag = 0;

    virtual ~BaseData() = default;

    int state() const { return state_; }
    bool isUnfound() const { return state_ == STATE_UNFOUND; }
    bool isFound() const { return state_ == STATE_FOUND; }
    bool isNew() const { return new_; }
    bool Check(int bits) const { return (flag & bits) != 0; }

    virtual void Find(bool isNew);
    virtual void ChangeState(int state) { state_ = state; }
    // Values of a new game. Runs for every record before a save is read over them, too.
    virtual void NewGame() {}

    // What the game save keeps. Each table adds its own values in a Saved() of its own.
    void Saved(auto& io) { io(state_, new_); }
    virtual void Deserialized() {}

    // The player has looked at the record: the next ClearNew takes its new mark away.
    void MarkSeen() { seen_ = true; }
    void ClearNew();
    // As if the table had just been loaded.
    void ResetFound() { state_ = STATE_UNFOUND, new_ = seen_ = false; }

  protected:
    int state_ = STATE_UNFOUND;
    bool new_ = false;
    bool seen_ = false;
};

}  // namespace game
