#pragma once
#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// The cursor on the map, and the resident it picks up: tapped once a resident is marked, tapped
// again the camera follows.
class CursorRenderSystem final : public BaseSystem {
  public:
    static constexpr int CURSOR_HIDE_WAIT = 40;  // pictures for which it stays
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    void HideCursor();
    Entity* GetHuman(int x, int y) const;  // whose body covers that point of the picture
    void StartCatch(Entity& human);        // follows
    void StopCatch();
    Entity* GetCaught() const { return catchHuman_; }

  private:
    void UpdateHideWait() const;
    void OnCameraTouchDown(const Vector2D<int>& point);
    void OnCameraTouchClick(const Vector2D<int>& point);
    void AnswerTap(const Pos& point);

    Location tapped_;  // the cell that lights up
    int litFor_ = 0;   // updates that it still does
    Pos lastCursorPos_;
    Entity* focus_ = nullptr;
    Entity* catchHuman_ = nullptr;
    bool trackingFocus_ = false;
};

}  // namespace game
