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
struct BelongToTownEventArgs;
struct JobData;
struct MapChipData;
struct TownArea;

// Towns: their land, rank, buildings, staff and wounded. The land of a town comes from its town
// hall and from buildings that extend it (town_territory.cpp). Questions about a town that is null
// or gone return null, 0 or false.
class TownSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;
    void Init(World& world) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    // ---- All towns, the oldest first, and the current one, which the player looks at
    const Entities& towns() const;
    int townsCount() const { return int(towns().size()); }
    Entity* currentTown() const { return currentTown_; }  // prices and stores refer to it
    int GetCurrentTonwIndex() const;                      // −1: there is none
    void SetCurrentTown(Entity* town);
    void SetCurrentTown(int index);
    int SelectNextTown() { return TurnTown(1); }
    int SelectPrevTown() { return TurnTown(-1); }
    void TurnTo(Entity* town);
    void TurnBack();  // to the town before these; the header shows the town in the view again
    Entity* SelectCurrentTown(Vector2D<int> cursorPos);
    void SelectTownNear(Vector2D<int> middle);  // of the view, also if no town is exactly there

    // ---- The owner of a cell. If several towns claim it, it belongs to the oldest. But town halls
    // keep the ground under and around them.
    Entity* SearchTown(int xi, int yi) const;
    Entity* SearchTownNear(morvo::Location cell) const;  // the owner, or else the nearest town
    Entities SearchTowns(int xi, int yi) const;
    Entity* SearchTown(int townId) const;
    Entity* SearchTown(const Entity* townhall) const;
    Entity* SearchNearestTown(int xi, int yi, bool limitsOfDistance) const;
    bool IsTownTerritory(int xi, int yi) const { return SearchTown(xi, yi); }
    bool IsOutOfTownTerritory(int xi, int yi) const { return !SearchTown(xi, yi); }
    static bool IsTownTerritory(const Entity* town, int xi, int yi);

    // Whether the cell belongs to a town because of a building other than a town hall. On request
    // this includes buildings whose site is not finished.
    bool ContainsExpansionChip(int xi, int yi, bool containsConstruction = false) const;
    bool ContainsExpansionChip(const Entity* town, int xi, int yi, bool containsConstruction) const;
    bool IsConstructingExpansionChipArea(int xi, int yi) const;
    Entities GetConstructingExpansionChips(const Entity* town) const;

    // The land that a town hall or an extending building brings, or will bring once its site is
    // finished.
    static Rect GetTownAreaExpansionRect(const Entity& chip);
    static int GetTownAreaExpansionRadius(const Entity& chip);
    std::vector<Rect> EnumerateTownArea(const Entity* town) const;  // double where areas overlap
    std::vector<Rect> EnumerateAllTownsArea() const;
    std::vector<Location> EnumerateLocationsOfTownTerritory() const;     // once for each rectangle
    std::vector<Location> EnumerateLocationsOutOfTownTerritory() const;  // of the realm
    // Call this after a building that brings land has moved, or a town hall has a new rank.
    void OnTerritoryChanged() { land_.clear(); }

    // ---- Buildings (town_buildings.cpp)
    void AddBuilding(int townId, Entity* building) { buildings_[townId].push_back(building); }
    bool RemoveBuilding(int townId, const Entity* building);  // false: it was not there
    const Entities* GetBuildings(int townId) const;           // null: the town has never had any
    Entities SearchBuildingsCategoryOf(const Entity* town, int category);
    int CountFacilities(const Entity* town, int mapChipDataId) const;  // −1: of any kind
    void RemoveInvalidBuildings();
    // Adds the contents of a store to the totals of the realm or of its town. False: they are
    // already counted, or the store has no owner.
    static bool AddWarehouseToOstrelOrTownParam(Entity& warehouse, Entity* town);
    static bool AddWarehouseToOstrelParam(Entity& warehouse);
    static bool AddWarehouseToTownParam(Entity& warehouse, Entity* town);
    static void FillWater(World& world, int xi, int yi, int w, int h);
    bool ShowNewStores();  // the first of each kind, at a quiet moment; false: there was none

    // ---- Rank (town_rank.cpp): residents earn points; once full, the player raises the town hall
    static bool CanRankup(const Entity* town);
    static bool IsMaxTownRank(const Entity* town);
    static int GetMaxTownRank();
    static bool Rankup(World& world, Entity* town);  // false: nothing has changed
    bool AnyTownCanRankup() const;
    bool UsePoint(int type, int use);  // false: there is not enough

    // ---- Residents (residents.cpp). Guests of other players are not counted, unless the caller
    // asks for them.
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

    // The buttons above a town hall, side by side (town_rank.cpp). In a full town, the one for new
    // residents is only shown for a moment, right of the others, which do not move then.
    struct HallButtons {
        bool rise, invite, isFull;
        int count() const { return rise + invite; }
    };
    HallButtons GetHallButtons(const Entity& town) const;

    // ---- Staff. People with a new post start to work; people who lose it walk around.
    static void AttachStaff(Entity& facility, Entity* human, int index);
    static void DetachStaff(Entity& facility, int index);
    static void DetachStaff(Entity& facility, const Entity* human);
    static void DetachAllStaffs(Entity& facility);
    // On a task for the realm, or in danger: the post must not call such a person back.
    static bool IsNeededElsewhere(const Entity& human);
    // What somebody without a post uses, or is on the way to. It may be gone. Null: nothing
    static Entity* GetUsed(const Entity& human);
    static void CallStaff(Entity& facility);  // the building has moved, so its staff follow it
    static int GetStaffIndex(const Entity& facility, const Entity* human);
    static Entity* SearchStaff(World& world, const Entity* facility);

    // ---- Wounded residents, for those who rescue them
    void AddWounded(Entity* resident);
    bool ContainsWounded(const Entity* resident) const;
    void RemoveWounded(const Entity* resident);
    Entities& GetWoundeds(int townId) { return woundeds_[townId]; }
    int woundedsCount() const;
    void VerifyAndFixWoundeds();
    // Over a wounded person of the current town whose rescuer is already on the way.
    static void DrawRescueMark(const Entity& person);

    static Entity* SearchEmptyPasture(const Entity* town);  // a random one with room for an animal

    void Saved(auto& io) { io(createdTownsNum_, townInView_, woundeds_, buildings_); }
    void OnBeforeSerialize() override { townInView_ = townBeforeTurning(); }
    void OnDeserialized() override { currentTown_ = townInView_; }

  private:
    // The owner of a cell: its number in the list of towns, counted from 1. Also whether a building
    // other than a town hall brought the cell.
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
    void OnWarehouseCompleted(const Entity& warehouse);
    void OnAddTownArea(const TownArea& area);
    void OnBelongToTown(const BelongToTownEventArgs& args);
    void OnTownAttack(Entity* town);
    void Claim(Entity& building, const MapChipData& data);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    Entities TownsOf(Entity& building) const;
    void Leave(Entity& town, Entity& building);
    void Dismiss(Entity& facility);
    static void SendUsersAway(const Entity& facility);  // it is about to be removed
    void Found(Entity& hall, Rect land);

    void OnGetExp(Entity* e, int paramId);
    void OnButtonTouch(const TouchEvent& e, Entity* entity);
    void AskForResident(Entity& town);

    Entity* townBeforeTurning() const { return IsAlive(turnedFrom_) ? turnedFrom_ : currentTown_; }
    void FindWounded();
    void RepairStaff(Entity& building);

    int createdTownsNum_ = 0;
    Entity* currentTown_ = nullptr;
    Entity* townInView_ = nullptr;       // while the realm is saved or loaded
    Entity* turnedFrom_ = nullptr;       // the current town before screens have turned to others
    std::map<int, Entities> woundeds_;   // by id of the town
    std::map<int, Entities> buildings_;  // by id of the town
    int frame_ = 0;
    int buttonHideFrame_ = -1;   // frames since the player touched the hall of a full town
    bool hasNewStores_ = false;  // that may be the first of their kind

    // Rebuilt on demand
    mutable Entities towns_;
    mutable std::vector<Owner> land_;  // index: cell; empty after a change
};

}  // namespace game
