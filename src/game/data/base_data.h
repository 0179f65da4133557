#pragma once
#include <string>

#include "base/list.h"
#include "game/game.h"

namespace game {

// Array cells of the tables. A cell that is missing in the table is read as an empty array.
using Ints = List<int>;
using Ints2 = List<Ints>;
using Ints3 = List<Ints2>;
using Texts = List<std::string>;

// A record of a table. Its columns never change during the game. Each table adds the few values
// that do change; these are in the game save.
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
    // Sets the values of a new game. Also runs for every record before a save is loaded.
    virtual void NewGame() {}

    // The values in the game save. Each table adds its own in its function Saved().
    void Saved(auto& io) { io(state_, new_); }
    virtual void Deserialized() {}

    // Call it when the player has looked at the record. The next ClearNew removes its mark "new".
    void MarkSeen() { seen_ = true; }
    void ClearNew();
    // Resets these values as if the table had just been loaded.
    void ResetFound() { state_ = STATE_UNFOUND, new_ = seen_ = false; }

  protected:
    int state_ = STATE_UNFOUND;
    bool new_ = false;
    bool seen_ = false;
};

}  // namespace game
