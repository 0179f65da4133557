#pragma once
#include <string>

#include "game/ecs/entity.h"
#include "game/map/destruct_system.h"
#include "game/view/base_cursor_system.h"

namespace game {
struct MapChipData;

// Edit mode that moves a facility, and all that belongs to it, to another place.
class ChipReplaceSystem final : public BaseCursorSystem {
  public:
    using BaseCursorSystem::BaseCursorSystem;

    // The caller then sets the town to STATE_REPLACE. Without a direction the building is not
    // turned.
    void SetSrcFacility(Entity* facility, int dir = -1);
    // Shops of the island can be moved as soon as their area is explored.
    static bool IsMovableShop(const Entity& building);
    Entity* SrcFacility() const { return facility_; }
    const MapChipData* mapChipData() const;

    bool PlaceChip();  // false: it was refused, and nothing has changed
    bool PlaceChip(morvo::Location first) { return end_ = first, PlaceChip(); }
    bool CheckPlace(int xi, int yi) const;

    void OnEnabled() override;
    void OnDisabled() override;
    bool NeedsUpdate(int frameCount) override { return enabled() && frameCount == 0; }
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;
    morvo::Rect GetDragRect() const override;
    int GetRise() const override;
    bool IsDrawn() const override;

  protected:
    bool CanConfirm() const override;
    bool IsSelected(const morvo::Vector2D<int>& point) const override;
    bool Confirms(const morvo::Vector2D<int>& point) const override {
        return IsSelected(point) && CanConfirm();
    }

  private:
    static bool CanMove(const Entity& building);
    std::string WhyItStays(const Entity* seen) const;  // empty: there is nothing to move
    void Carry();
    void PointAtFacility();
    Entities BehindGhost() const;
    // A study at home ends without its desk, and what was paid for it is lost. So the desk stays.
    bool EndsStudy() const;

    DestructSystem::Choice choice_;
    Entity* facility_ = nullptr;  // the one that is being moved
    // If the player chose this mode in the palette, the first tap selects the building.
    Entity* pointedAt_ = nullptr;
    std::string whyNot_;
    morvo::Location end_;  // the first cell of the new place
    int dir_ = 0, frame_ = 0;
    int before_ = 0;         // its direction at the old place
    bool isTurned_ = false;  // by the player, whose choice stays
    int carriedFor_ = 0;     // updates
};

}  // namespace game
