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

    // For developers: Tolliver's cellar at any hour, and every guest in any cave.
    static inline bool isAlwaysOpen = false, openMorvoRoom = false;
    // In energy, for so many who challenge a guest; 0: nobody waits in such a building.
    int GetStaminaCost(const MapChipData& cave, const SpecialBossData& guest, int members) const;
    static GuerrillaData* SearchGuerrillaData();  // of this hour; null: it is closed
    Entity* tolliverDungeon() const { return tolliverDungeon_; }
    void UpdateTolliverDungeon();
    bool PlaceTolliverDungeon(const GuerrillaData& data);  // false: there is no room yet
    void DestroyTolliverDungeon(Entity& dungeon);
    // With a free ring around it.
    std::vector<morvo::Location> SearchTolliverDungeonPlaceableLocations(
        const GuerrillaData& data) const;

  private:
    Entity* SearchTolliverDungeon() const;
    void OnChangeMonth(int, int) { UpdateTolliverDungeon(); }

    int loopCounter_ = 0;
    int pause_ = 0;  // seconds until it looks for a place again
    Entity* tolliverDungeon_ = nullptr;
};

}  // namespace game
