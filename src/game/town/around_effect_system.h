#pragma once
#include "game/data/facility_data.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct BelongToTownEventArgs;
struct LeveledFacilityUpEventArgs;

// What facilities do for others within three cells: better lessons, deeper rest, thicker walls.
// Each keeps the sums of what it receives (FacilityComponent); here they follow every change of the
// town. A building of several cells gives from the cell that it stands on.
class AroundEffectSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using AroundEffect = FacilityData::AroundEffect;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;  // shows the news above the facilities
    void Refresh();  // whoever changes levels, or the rank of a town, which limits them

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnLeveledFacilityUp(const LeveledFacilityUpEventArgs&) { Refresh(); }
    void OnBelongToTown(const BelongToTownEventArgs&) { Refresh(); }

    void Give(const Entity& from, bool shows);
    void Receive(Entity& to, bool shows);
    void Add(const List<AroundEffect>& effects, Entity& to, bool shows);
    void Announce(Entity& facility, const AroundEffect& effect);

    struct News {
        Entity* facility;
        int depth;
        List<AroundEffect> effects;  // one of each kind
    };
    List<News> news_;
};

}  // namespace game
