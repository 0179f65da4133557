#pragma once
#include <functional>
#include <memory>
#include <span>

#include "base/coordinate.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/system.h"
#include "game/map/cell_cache.h"

namespace game {
struct ChangeMapChipEventArgs;
struct Map;
struct MapChipData;

// The ground of the realm. Each cell has one ground chip. Buildings and plants are children of it.
// Unchanged cells are created again at every start; only the others are saved.
class MapSystem final : public BaseSystem {
  public:
    explicit MapSystem(World& world);
    ~MapSystem() override;

    void OnEnabled() override;
    void Init(World& world) override;
    void OnBeforeSerialize() override;

    // The chip of a cell, or null beyond the edge of the map. With `building` it is the building
    // there, if there is one.
    static Entity* GetMapChip(const MapComponent& map, int xi, int yi, bool building);
    static Entity* GetMapChip(World& world, int xi, int yi, bool building);
    static Entity* GetMapChipBuild(const MapComponent& map, int xi, int yi);
    // The record of that chip, or null. This is fast enough for every step of every walker.
    const MapChipData* RecordAt(Location at);
    int WalkingRateAt(Location at);  // percent of the normal speed
    static Entity* GetNeighborMapChip(const MapComponent& map, int xi, int yi, int dir);
    static bool CheckLocationInRange(const MapComponent& map, int xi, int yi, int width,
                                     int height);
    static Location GetRandomLocation(const MapComponent& map, int xi, int yi, int width,
                                      int height);
    static Location GetRandomLocation(const MapComponent& map, int xi, int yi, int radius) {
        return GetRandomLocation(map, xi - radius, yi - radius, radius * 2, radius * 2);
    }
    static Entity* SearchMapChip(World& world, int xi, int yi, int width, int height, int type,
                                 int category);

    struct Search {
        std::span<const int> categories;
        std::span<const Entity* const> excludeLocations = {};
        std::span<const Entity* const> excludeLands = {};
        bool includesConstruction = false;  // a site counts as its building
    };
    // Visits cells one by one until `visit` returns false.
    static void VisitMapChipsOfCategories(World& world, int xi, int yi, int width, int height,
                                          const Search& search,
                                          const std::function<bool(Entity&)>& visit);
    static Entities GetMapChipsOfCategoriesInRect(World& world, int xi, int yi, int width,
                                                  int height, const Search& search);
    static Entities GetMapChipsOfCategoriesInRadius(World& world, int xi, int yi, int radius,
                                                    const Search& search);
    static Entity* GetMapChipOfCategoriesInRadiusRandomly(World& world, int xi, int yi, int radius,
                                                          const Search& search);

    static int GetHeight(const Entity* mapChip);  // of all things that lie on it
    static int GetEntranceDir(const Entity& building);
    static int GetEntranceDir(int sebLayer);
    static int GetDirSebLayer(int dir) { return GetEntranceDir(dir); }

    static ModifyState GetModifyState(World& world, int xi, int yi);
    void SetModifyState(int xi, int yi, ModifyState state);

    static Entity& TakeFacilityAway(Entity& ground);  // returns the ground without the facility
    // Turns a ground chip into another one. The caller has to send `ChangeMapChip`.
    static bool ChangeMapChip(MapComponent& map, int xi, int yi, int dataId, bool destroyChildren);
    static void SetMapChip(MapComponent& map, int xi, int yi, Entity* chip);
    static void DestroyChildren(World& world, int xi, int yi);

    // The island (island.cpp).
    static Map ReadIsland();  // the original; throws if its file is damaged
    enum class MapChipCreationFlags { Default, AreaToPlayable };
    void CreateMapChips(World& world, int xi, int yi, int width, int height,
                        MapChipCreationFlags flag);
    // Places the ports, each with a gate for guests, and land that leads to them from the west.
    // Returns the number of new ports; a port is left out where the player has built something.
    static int PlacePorts(World& world);
    struct DefaultChip {
        int dataId = -1, texId = -1;
    };
    DefaultChip GetDefaultMapChipData(int xi, int yi) const;
    bool RestoreWastelandToInitTerrain(Entity& wasteland);
    // For developers: writes the original island as a map file, and a table of the data that saves
    // have for each cell.
    void SaveMapData() const;
    void OutputAndOpenMapModifiedMarks(const std::string& fileName) const;

    // Marks a cell for saving if it is no longer plain ground.
    void UpdateMapChipModifyState(Entity* chip);
    void UpdateAroundWaterDarkness(Entity& chip);  // shallow water beside new land (water.cpp)
    // The water in the place of land that has not come yet, and around the map: the nearer the
    // land, the paler
    static const MapChipData& SeaAt(const MapComponent& map, int xi, int yi);
    void UpdateAroundWaterEdge(Entity& chip);
    void AddWaterEdge(Entity& water);
    void RemoveWaterEdge(Entity& water);
    int GetWaterEdgeIndex(int xi, int yi) const;  // a bit for each side and corner with land

  private:
    void CreateAreas(World& world);
    void LoadMapData();
    void AddWaterEdgeChip(Entity& water, int layer);
    void UpdateSea(const morvo::Rect& land);  // the water around it

    void OnPlaceMapChip(Entity* chip) { UpdateMapChipModifyState(chip); }
    void OnMapChips(const Entities& chips);
    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnDestructedMapChips(const List<Vector2D<int>>& range);

    std::unique_ptr<Map> mapData_;
    MapComponent* map_ = nullptr;
    CellCache<const MapChipData*> records_;
};

}  // namespace game
