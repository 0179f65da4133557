#pragma once

#include <string>

#include "app/canvas.h"
#include "app/surface_base.h"
#include "game/game.h"

namespace morvo {
class JarInflater;
}
namespace game {

// The soft keys in the lower corners, with the labels that the form on top asked for, and the small
// keys of developers. A tap is the same as that key of a keyboard.
class GamePad final : public SurfaceBase {
  public:
    static GamePad& GetInstance();
    static void Load(const JarInflater& archive);

    void Draw(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& event) override;

    bool visibleTouchRange_ = false;  // developers: show where one can touch
    bool hide_ = false;               // … hide all that only they see

  private:
    GamePad() = default;
    void DrawKey(Graphics& g, float x, float y, int id, int key, const std::string& label);
    void DrawSoftKeys(Graphics& g, float width, float height);
    void DrawDeveloperKeys(Graphics& g);
    bool IsPlainTown() const;
    void TakePicture() const;

    int64_t webTouchBegin_ = 0;
};

}  // namespace game
