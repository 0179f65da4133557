#pragma once
#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// The cursor on the map, and the selection of residents. The first tap marks a resident; after a
// second tap the camera follows this resident.
class CursorRenderSystem final : public BaseSystem {
  public:
    static constexpr int CURSOR_HIDE_WAIT = 40;  // frames until it disappears
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    void HideCursor();
    Entity* GetHuman(int x, int y) const;  // the person at this point of the picture
    void StartCatch(Entity& human);        // makes the camera follow
    // Closes all screens and does the same. The bar below tells about the person.
    static void Follow(Entity& resident);
    void StopCatch();
    Entity* GetCaught() const { return catchHuman_; }
    Entity* GetTouched() const { return focus_; }  // whom the finger touched when it came down

  private:
    void UpdateHideWait() const;
    void OnCameraTouchDown(const Vector2D<int>& point);
    void OnCameraTouchClick(const Vector2D<int>& point);
    void AnswerTap(const Pos& point);

    Location tapped_;  // the highlighted cell
    int litFor_ = 0;   // updates until the highlight ends
    Pos lastCursorPos_;
    Entity* focus_ = nullptr;
    Entity* catchHuman_ = nullptr;
    bool trackingFocus_ = false;
};

}  // namespace game
