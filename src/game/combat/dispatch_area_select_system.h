#pragma once
#include "game/ecs/entity.h"
#include "game/view/base_cursor_system.h"

namespace game {

// Edit mode: chooses where an explorer goes. Going costs energy.
class DispatchAreaSelectSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // Enters the mode. Explorers who are already out can only be sent to another place.
    void SetExplorer(Entity& explorer, bool isChangeLocation);

    void OnEnabled() override;
    void OnDisabled() override;
    void Update(int frameCount) override;
    bool NeedsDraw() override { return enabled() && explorer_; }
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override { return enabled() && explorer_; }
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;

    // Gives the order. From the next update on this person is an explorer.
    static void SendOut(Entity& explorer, morvo::Location to);

    // Whether the explorer may be sent to the chosen cell, or survey it.
    bool CheckDispatch(int xi, int yi, bool isSurvey, bool showToast) const;
    static bool IsExplorableChip(World& world, int xi, int yi);
    static int GetDispatchRange(const Entity& explorer);  // cells around the goal; 1: only the goal
    static int GetCost(const Entity* town, int destXi, int destYi, const Entity& explorer);

  private:
    bool Confirms(const morvo::Vector2D<int>& point) const override;
    bool CheckDispatch(bool isSurvey, bool showToast) const;
    int GetCost() const;
    bool Send(Entity& explorer, morvo::Location at);
    void DrawExplorableCells(morvo::Graphics& g, bool dispatchable) const;
    void DrawExplainBox(morvo::Graphics& g, int x, int y) const;

    Entity* explorer_ = nullptr;
    bool isSurveyor_ = false;  // can also be sent on a survey, as soon as there is no other work
    int frame_ = 0;
};

}  // namespace game
