/*
 * Queues added amounts and lets Update move them into the gauge's value a little per call, oldest
 * entry first.
 */
#include "game/data/gauge.h"

#include "graphics/graph.h"

namespace game {
namespace {

constexpr int kStartFrame = 10, kFlowFrames = 20, kShowFrames = 50;

}  // namespace

void Gauge::AddValue(int value) {
    if (value != 0) valueBuffer_.push_back({value, value, 0});
}

bool Gauge::Update() {
    if (valueBuffer_.empty()) return true;
    Addition& oldest = valueBuffer_[0];
    int left = Graph::Easing(oldest.value, 0, kFlowFrames, oldest.frame - kStartFrame, 80);
    // If now falls from 10 to 7 in this call, value_ grows by 3, up to the maximum.
    value_ = std::min(value_ + oldest.now - left, valueMax_);
    oldest.now = left;
    if (++oldest.frame > kShowFrames) valueBuffer_.erase(valueBuffer_.begin());
    return valueBuffer_.empty();
}

void Gauge::Flush() {
    if (!IsFull()) return;
    // Subtract the old maximum before raising it, or a full gauge would drop below zero.
    value_ -= valueMax_;
    fullCount_++;
    valueMax_ += valueMaxAddValue_;
}

int Gauge::TotalBufferValue() const {
    int total = 0;
    for (const Addition& addition : valueBuffer_) total += addition.now;
    return total;
}

// The full case comes first, so a gauge at 0 of 0 gives 100 without a division.
int Gauge::GetRate() const { return IsFull() ? 100 : std::clamp(value_ * 100 / valueMax_, 0, 100); }

void Gauge::SubFullCount() { fullCount_ = std::max(fullCount_ - 1, 0); }

}  // namespace game
