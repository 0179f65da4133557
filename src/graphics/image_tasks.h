#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "graphics/balloon.h"
#include "graphics/font.h"
#include "graphics/quad_list.h"
#include "graphics/rectangle.h"

namespace morvo {

// Texts and balloons that were drawn into a picture. They are stored separately and drawn together
// with the picture, so that they stay sharp when it is enlarged. Their memory is reused in the next
// frame.
class ImageTasks {
  public:
    static constexpr float kFar = 1e6f;
    struct Text {
        std::string text, whole;  // see TextState
        bool wholeBegins = false;
        float x = 0, y = 0;
        float left = -kFar, right = kFar;  // of the part that nothing covers
        int anchor = 0;
        int32_t color = 0, edgeColor = 0;
        bool edge = false, hangs = true;
        Font font;
    };
    struct BalloonTask {
        Balloon balloon;
        float x = 0, y = 0;
    };

    Text& AddText() {
        if (texts_.size() == textCount_) texts_.emplace_back();
        return texts_[textCount_++];
    }
    void AddBalloon(const Balloon& balloon, float x, float y) {
        balloons_.push_back({balloon, x, y});
    }
    void AddTouch(std::function<void(float, float)> regist) {
        touches_.push_back(std::move(regist));
    }
    // Hides the parts of words that a new drawing covers.
    void CoverTexts(const RectangleF& area);
    void MaskBalloons(int x, int y, int width, int height) {
        for (BalloonTask& task : balloons_) task.balloon.AddMask(x, y, width, height);
    }
    void Move(const DrawBuffer::Placement& to) {  // changes positions, not sizes
        auto move = [&](auto& task) {
            task.x = task.x * to.scaleX + to.x;
            task.y = task.y * to.scaleY + to.y;
        };
        std::for_each_n(texts_.begin(), textCount_, [&](Text& text) {
            move(text);
            text.left = text.left * to.scaleX + to.x;
            text.right = text.right * to.scaleX + to.x;
        });
        std::for_each(balloons_.begin(), balloons_.end(), move);
    }
    void Clear() { textCount_ = 0, balloons_.clear(), touches_.clear(); }

    std::span<const Text> Texts() const { return {texts_.data(), textCount_}; }
    std::span<const BalloonTask> Balloons() const { return balloons_; }
    std::span<const std::function<void(float, float)>> Touches() const { return touches_; }

  private:
    std::vector<Text> texts_;
    size_t textCount_ = 0;
    std::vector<BalloonTask> balloons_;
    std::vector<std::function<void(float, float)>> touches_;
};

}  // namespace morvo
