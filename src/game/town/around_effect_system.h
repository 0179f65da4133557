#pragma once
#include "game/data/facility_data.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct BelongToTownEventArgs;
struct LeveledFacilityUpEventArgs;

// Effects of facilities on others within three cells: better lessons, deeper rest, thicker walls.
// Each facility stores the sums of the effects that it receives (FacilityComponent). This system
// updates them after every change of the town. The effects of a building of several cells start at
// the cell of its entity.
class AroundEffectSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using AroundEffect = FacilityData::AroundEffect;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;  // shows new effects above the facilities
    void Refresh();  // call it after a change of levels or of a town's rank, which limits them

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
