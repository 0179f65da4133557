// Part of the kit: this game does not call it.
#pragma once
#include <algorithm>

#include "base/list.h"
#include "game/game.h"

namespace game {

// A value with a maximum. Added amounts are shown over several frames. When it is full, the owner
// calls `Flush`; then it starts again with a higher maximum.
class Gauge {
  public:
    Gauge(int valueMax, int valueMaxAddValue)
        : valueMax_(valueMax), valueMaxAddValue_(valueMaxAddValue) {}

    void AddValue(int value);
    bool Update();  // true: everything that was added is shown
    void Flush();
    int GetValueNumInBuffer() const { return int(valueBuffer_.size()); }
    int TotalBufferValue() const;
    int GetCurrentAddValue() const { return valueBuffer_.empty() ? 0 : valueBuffer_[0].now; }
    int GetValueMax() const { return valueMax_; }
    int GetRate() const;
    bool IsFull() const { return value_ >= valueMax_; }
    bool WillFull() const { return value_ + TotalBufferValue() >= valueMax_; }
    void SubFullCount();

    void Saved(auto& io) {
        io(value_, valueMax_, valueMaxAddValue_, fullCount_);
        int count = int(valueBuffer_.size());
        io(count);
        for (size_t i = 0; i < size_t(std::max(count, 0)); i++) {
            if (i == valueBuffer_.size()) valueBuffer_.push_back({});
            int numbers = 3;
            Addition& addition = valueBuffer_[i];
            io(numbers, addition.value, addition.now, addition.frame);
        }
        valueBuffer_.resize(size_t(std::max(count, 0)));
    }

  private:
    struct Addition {
        int value, now, frame;  // `now` is not shown yet
    };
    int value_ = 0, valueMax_, valueMaxAddValue_, fullCount_ = 0;
    List<Addition> valueBuffer_;
};

}  // namespace game
