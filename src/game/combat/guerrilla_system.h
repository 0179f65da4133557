#pragma once
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
struct GuerrillaData;
struct MapChipData;
struct SpecialBossData;

// A cave that stands on the island only during certain hours of the real clock.
class GuerrillaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // For developers: opens Tolliver's cellar at any hour, and lets all guests come to all caves.
    static inline bool isAlwaysOpen = false, openMorvoRoom = false;
    // The energy that a party of this size pays to fight the guest; 0: the building has no guests.
    int GetStaminaCost(const MapChipData& cave, const SpecialBossData& guest, int members) const;
    static GuerrillaData* SearchGuerrillaData();  // of this hour; null: the cave is closed
    Entity* tolliverDungeon() const { return tolliverDungeon_; }
    void UpdateTolliverDungeon();
    bool PlaceTolliverDungeon(const GuerrillaData& data);  // false: there is no room yet
    Entity* PlaceTolliverDungeonDebug();  // at any hour; the one that stands already, if any
    void DestroyTolliverDungeon(Entity& dungeon);
    // Places with free cells all around.
    std::vector<morvo::Location> SearchTolliverDungeonPlaceableLocations(
        const GuerrillaData& data) const;

  private:
    Entity* SearchTolliverDungeon() const;
    void OnChangeMonth(int, int) { UpdateTolliverDungeon(); }

    int loopCounter_ = 0;
    int pause_ = 0;  // seconds until it searches for a place again
    Entity* tolliverDungeon_ = nullptr;
};

}  // namespace game
