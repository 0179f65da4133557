#pragma once

#include <array>
#include <string>

#include "app/canvas.h"
#include "app/surface_base.h"
#include "game/game.h"

namespace morvo {
class JarInflater;
}
namespace game {

// The soft keys with the labels of the top form, and small keys for developers. A tap works like
// the same key on a keyboard.
class GamePad final : public SurfaceBase {
  public:
    enum Mode {
        MODE_FULL,    // a high empty strip below the view
        MODE_PLAIN,   // a strip below the view, with up to four keys
        MODE_OVERLAP  // two keys in the lower corners of the view
    };
    static constexpr int SIZE_FULL = 160, SIZE_PLAIN = 65, SIZE_PLAIN_MIN = 40;  // of the strips

    static GamePad& GetInstance();
    static void Load(const JarInflater& archive);

    void Draw(Graphics& g) override;
    void OnTouchEvent(const TouchEvent& event) override;

    // Divides a width into equal columns. Returns the left, right and middle of one of them.
    static std::array<float, 3> GetDivisionArea(float left, float right, float padding, int index,
                                                int max);

    Mode GetMode() const { return mode_; }
    void SetMode(Mode mode) { mode_ = mode; }
    int GetOptionPage() const { return optionPage_; }  // page of the developers' keys
    void SetOptionPage(int page) { optionPage_ = page; }

    bool visibleTouchRange_ = false;  // developers: shows touch areas
    bool hide_ = false;               // … hides all that is only for developers

  private:
    GamePad() = default;
    void DrawKey(Graphics& g, float x, float y, int id, int key, const std::string& label);
    void DrawStrips(Graphics& g) const;
    void DrawSoftKeys(Graphics& g, float width, float height);
    void DrawPlainKeys(Graphics& g, float width, float top);
    void DrawDeveloperKeys(Graphics& g);
    bool IsPlainTown() const;
    void TakePicture() const;
    void OnDeveloperKey(int id);

    Mode mode_ = MODE_OVERLAP;
    int optionPage_ = 0;
    int64_t webTouchBegin_ = 0;
};

}  // namespace game
