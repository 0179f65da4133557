#pragma once
#include <map>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}

namespace game {
class Subset;
struct BelongToTownEventArgs;
struct JobData;
struct MapChipData;
struct TownArea;

// Towns: their territory, rank, buildings, staff and wounded. A town's land is what its town hall
// and the buildings that widen it bring along (town_territory.cpp). Questions about a town that is
// null or gone answer null, 0 or false.
class TownSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;
    void Init(World& world) override;
    void Update(int frameCount) override;
    void LateUpdate() override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    // ---- All towns, the oldest first, and the one that the player looks at
    const Entities& towns() const;
    int townsCount() const { return int(towns().size()); }
    Entity* currentTown() const { return currentTown_; }  // whom prices and stores concern
    int GetCurrentTonwIndex() const;                      // −1: there is none
    void SetCurrentTown(Entity* town);
    void SetCurrentTown(int index);
    int SelectNextTown() { return TurnTown(1); }
    int SelectPrevTown() { return TurnTown(-1); }
    Entity* SelectCurrentTown(Vector2D<int> cursorPos);

    // ---- Whose land a cell is; of several towns the oldest
    Entity* SearchTown(int xi, int yi) const;
    Entities SearchTowns(int xi, int yi) const;
    Entity* SearchTown(int townId) const;
    Entity* SearchTown(const Entity* townhall) const;
    Entity* SearchNearestTown(int xi, int yi, bool limitsOfDistance) const;
    bool IsTownTerritory(int xi, int yi) const { return SearchTown(xi, yi); }
    bool IsOutOfTownTerritory(int xi, int yi) const { return !SearchTown(xi, yi); }
    static bool IsTownTerritory(const Entity* town, int xi, int yi);

    // Whether another building than a town hall has brought that cell, or will, once it is built.
    bool ContainsExpansionChip(int xi, int yi, bool containsConstruction = false) const;
    bool ContainsExpansionChip(const Entity* town, int xi, int yi, bool containsConstruction) const;
    bool IsConstructingExpansionChipArea(int xi, int yi) const;
    Entities GetConstructingExpansionChips(const Entity* town) const;

    // What a town hall or a building that widens the town brings with it, or its site will.
    static Rect GetTownAreaExpansionRect(const Entity& chip);
    static int GetTownAreaExpansionRadius(const Entity& chip);
    std::vector<Rect> EnumerateTownArea(const Entity* town) const;  // within the map
    std::vector<Rect> EnumerateAllTownsArea() const;
    std::vector<Location> EnumerateLocationsOfTownTerritory() const;     // once for each rectangle
    std::vector<Location> EnumerateLocationsOutOfTownTerritory() const;  // of the realm
    // Whoever moves a building that brings land, or raises a town hall, says so.
    void OnTerritoryChanged() { land_.clear(); }

    // ---- Buildings (town_buildings.cpp)
    void AddBuilding(int townId, Entity* building) { buildings_[townId].push_back(building); }
    bool RemoveBuilding(int townId, const Entity* building);  // false: it was not there
    const Entities* GetBuildings(int townId) const;           // null: the town has never had any
    Entities SearchBuildingsCategoryOf(const Entity* town, int category);
    int CountFacilities(const Entity* town, int mapChipDataId) const;  // −1: of any kind
    void RemoveInvalidBuildings();
    // What a store holds counts for the realm, or for its town. False: it counts already, or for
    // nobody.
    static bool AddWarehouseToOstrelOrTownParam(Entity& warehouse, Entity* town);
    static bool AddWarehouseToOstrelParam(Entity& warehouse);
    static bool AddWarehouseToTownParam(Entity& warehouse, Entity* town);
    static void FillWater(World& world, int xi, int yi, int w, int h);

    // ---- Rank (town_rank.cpp): residents earn points; once full, the player raises the town hall
    static bool CanRankup(const Entity* town);
    static bool IsMaxTownRank(const Entity* town);
    static int GetMaxTownRank();
    static bool Rankup(World& world, Entity* town);  // false: nothing has changed
    bool AnyTownCanRankup() const;
    bool UsePoint(int type, int use);  // false: there is not enough

    // ---- Residents (residents.cpp). Guests of other players count nowhere, unless asked for.
    static Entities GetResidents(World& world, const Entity* town, bool inFriend = false);
    Entities residents() const { return GetResidents(world_, currentTown_); }
    int residentsCount() const { return CountResidents(world_, currentTown_); }
    static int CountResidents(World& world, const Entity* town);
    static int GetMaxResidents(const Entity* town);
    static bool IsResidentsEmpty(World& world, const Entity* town) {  // there is room
        return CountResidents(world, town) < GetMaxResidents(town);
    }
    static bool IsResidentsFull(World& world, const Entity* town) {
        return !IsResidentsEmpty(world, town);
    }
    static int CountWorkers(World& world, const Entity* town, const JobData& job);
    static void AttachResident(World& world, Entity& town, Entity& resident);  // before its hall
    static void DetachResident(Entity& resident);

    // What the player may do at a town hall stands above it, side by side.
    struct HallButtons {
        bool rise, invite;
        int count() const { return rise + invite; }
    };
    HallButtons GetHallButtons(const Entity& town) const;

    // ---- Staff. Who gets a post begins to work, who loses it goes strolling.
    static void AttachStaff(Entity& facility, Entity* human, int index);
    static void DetachStaff(Entity& facility, int index);
    static void DetachStaff(Entity& facility, const Entity* human);
    static void DetachAllStaffs(Entity& facility);
    // Away for the realm, or with a life at stake: no post calls him then.
    static bool IsNeededElsewhere(const Entity& human);
    static void CallStaff(Entity& facility);  // it has been carried elsewhere: they walk after it
    static int GetStaffIndex(const Entity& facility, const Entity* human);
    static Entity* SearchStaff(World& world, const Entity* facility);

    // ---- Wounded residents, for those who rescue them
    void AddWounded(Entity* resident);
    bool ContainsWounded(const Entity* resident) const;
    void RemoveWounded(const Entity* resident);
    Entities& GetWoundeds(int townId) { return woundeds_[townId]; }
    int woundedsCount() const;
    void VerifyAndFixWoundeds();

    static Entity* SearchEmptyPasture(const Entity* town);  // one with room, by lot

    void Saved(auto& io) { io(createdTownsNum_, currentTown_, woundeds_, buildings_); }

  private:
    // Whose a cell is, as a number in the list of towns from 1 on, and whether another building
    // than a town hall has brought it.
    struct Owner {
        uint16_t town : 15 = 0;
        uint16_t isExpansion : 1 = 0;
    };
    Owner OwnerOf(int xi, int yi) const;

    int TurnTown(int step);
    void OnTouchCamera(const Vector2D<int>& point);
    void OnDropoff(Entity* thing);  // deliveries.cpp
    void OnProjectileImpact(Entity* thing);
    void OnTownChosen(Entity* town) { SetCurrentTown(town); }
    void OnReplaceMapChips(const Entities&) { OnTerritoryChanged(); }

    void OnPlaceMapChips(const Entities& chips);
    void OnWarehouseCompleted(Entity& warehouse);
    void OnAddTownArea(const TownArea& area);
    void OnBelongToTown(const BelongToTownEventArgs& args);
    void OnTownAttack(Entity* town);
    void Claim(Entity& building, const MapChipData& data);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    Entities TownsOf(Entity& building) const;
    void Leave(Entity& town, Entity& building);
    void Dismiss(Entity& facility);
    void Found(Entity& hall, Rect land);

    void OnGetExp(Entity* e, int paramId);
    void OnButtonTouch(const TouchEvent& e, Entity* entity);
    void AskForResident(Entity& town);

    void FindWounded();
    void RepairStaff(Entity& building);

    int createdTownsNum_ = 0;
    Entity* currentTown_ = nullptr;
    std::map<int, Entities> woundeds_;   // by id of the town
    std::map<int, Entities> buildings_;  // by id of the town
    int frame_ = 0;
    int buttonHideFrame_ = -1;  // since a full town was touched

    // Rebuilt when they are asked for
    mutable Entities towns_;
    mutable std::vector<Owner> land_;  // by cell; empty: has changed
};

}  // namespace game
