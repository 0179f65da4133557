#pragma once
#include <optional>

#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {

// Edit mode: chooses where an explorer goes. Going costs energy.
class DispatchAreaSelectSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // Enters the mode. Whoever is out already can only be sent elsewhere.
    void Choose(Entity& explorer, bool isChangeLocation);

    void OnEnabled() override;
    void OnDisabled() override;
    void Update(int frameCount) override;
    bool NeedsDraw() override { return enabled() && explorer_; }
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override { return enabled() && explorer_; }
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;

    // The order itself: from his next update on he is an explorer.
    static void SendOut(Entity& explorer, morvo::Location to);

    // Whether somebody may be sent to a cell, or survey it.
    bool CheckDispatch(int xi, int yi, bool isSurvey, bool showToast) const;
    // Where somebody of this town could clear it, however far that is.
    std::optional<morvo::Location> FindNearestMist(const Entity& town) const;
    static bool IsExplorableChip(World& world, int xi, int yi);
    static int GetDispatchRange(const Entity& explorer);  // in cells around the goal; 1 is the goal
    static int GetCost(const Entity* town, int destXi, int destYi, const Entity& explorer);

  private:
    void LookAtNearestMist();
    bool CheckDispatch(bool isSurvey, bool showToast) const;
    int GetCost() const;
    bool Send(Entity& explorer, morvo::Location at);
    void DrawExplorableCells(morvo::Graphics& g, bool dispatchable) const;
    void DrawExplainBox(morvo::Graphics& g, int x, int y) const;

    Entity* explorer_ = nullptr;
    bool canSurvey_ = false, isChangeLocation_ = false;
    int frame_ = 0;
};

}  // namespace game
