#pragma once

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}

namespace game {
class Subset;
struct MapChipData;

// Facilities: their levels, their users, and what a touch on them does (facility_buttons.cpp,
// facility_actions.cpp).
class FacilitySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(Graphics& g) override;

    Subset& GetFacilityList() const { return *facilitiesSet_; }

    // All facilities of one kind share their level. A building does not show a higher level than
    // the rank of its town.
    static bool CanLevelUp(const Entity* facility);
    static bool LevelUp(Entity& facility);
    static void Raise(Entity& facility);  // … without checks, after the payment
    static bool CheckLvupItems(const Entity& facility);
    static bool UseLvupItems(Entity& facility);  // all or nothing
    static void UpdateAndRecoveryFacilityMaxHp(Entity& facility);
    static void FollowTownRank(const Entity& town);  // its other buildings have a higher level now

    void Touch(Entity* facility);  // as if the player had touched it
    // Where the name of the touched building and the arrow above it stand, in pixels of the screen
    const morvo::Rect& selectedArea() const { return selectedArea_; }

    // The position and the direction of somebody who uses the facility.
    static int GetUserDirection(const MapChipData& chip, int facilityDir);
    static int GetUserDirection(const Entity* facility);
    static Vector3 GetUserPosition(const Entity& facility, int dir = -1);

  private:
    void OnPlaceMapChips(const Entities& chips);
    void DrawSelectedFacilityButton(Graphics& g);
    void OnButtonTouch(const TouchEvent& e, Entity* entity);
    void OnCameraTouchClick(const Vector2D<int>& point);

    Subset* facilitiesSet_ = nullptr;
    Entity* selectFacility_ = nullptr;
    int selectButtonCounter_ = 0;
    morvo::Rect selectedArea_;  // empty: no such building
    int loopCounter_ = 0;
};

}  // namespace game
