#pragma once
#include <functional>
#include <initializer_list>

#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
template <class T>
struct Vector2D;
}  // namespace morvo

namespace game {
class Parameter;
class Subset;
struct CellComponent;
struct ChangeMapChipEventArgs;
struct HouseData;
struct MapChipData;

// Plots of land, their houses and the people who live there. A plot goes through these states:
// vacant; given to an owner, a building site; built, but the player still has to place the
// entrance; furnished and lived in (house_life.cpp). Questions about a plot that is null or
// gone return null, false or nothing.
class LandSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnPause() override { HideInfoButton(); }
    void DrawDynamic(morvo::Graphics& g) override;  // the boards over plots that need a decision

    // ---- Plots, oldest first
    int landsCount() const;
    Entity* SearchLand(int xi, int yi) const;  // the plot of a cell, or null
    Entity* SearchLand(int id) const;
    Entities SearchLandsHit(const morvo::Rect& cells) const;
    // These find only houses that are built and furnished.
    Entities SearchLands(const Entity* town, std::initializer_list<int> houseCategories) const;
    Entities SearchLandsTypeOf(const Entity* town, int houseType) const;
    bool IsThereLandOfCategory(const Entity* town, int houseCategory) const;
    int CountHouseOf(const HouseData& data) const;
    static Entity* FindTown(const Entity& land);

    static Entity* GetLandHits(World& world, int xi, int yi);
    static Entity* GetLandHits(World& world, const CellComponent& cell);
    static bool IsInLand(const CellComponent& cell, const Entity& land);
    static bool IsLandInView(World& world, const Entity& land);
    static Entities GetLandsInView(World& world);

    // ---- One plot and its house
    static bool IsHouseowner(const Entity* resident);
    // False: the house is a shop with a counter and the plot is of the smallest size.
    static bool HasRoomFor(const Entity* land, const HouseData& house);
    static void SetHouseId(Entity* land, int houseDataId);
    static Entity* SearchMapChip(const Entity* land, int type, int category);
    static Entities GetMapChips(const Entity& land, std::initializer_list<int> categories);
    // The store for material inside the house. Null if there is none, or if it is locked.
    static Entity* GetMaterialPlace(const Entity* land);
    static Parameter* GetMaterialPlaceParameter(const Entity* land);  // what it holds
    // Whether the house has room for one more piece of this kind of furniture.
    static bool CheckFurniturePlacementNum(const Entity* land,
                                           morvo::List<int> HouseData::*maxPlacementNums,
                                           const std::function<bool(const Entity&)>& isOfKind);

    // Nobody would sleep in it, since the owner has a bed that is as soft. `carried`: the bed
    // itself, if it is only moved.
    static bool IsSpareBed(const LandComponent& plot, const MapChipData& bed,
                           const Entity* carried);

    static void SetupHouse(Entity& land);                  // places its furniture
    static void LoseBed(const Entity& bed, Entity& e);     // it is carried away while `e` uses it
    static void ChangeToEntranceBuildState(Entity& land);  // lets the player place the entrance
    bool DestroyLand(Entity* land);                        // and everything that stands on it
    void VacateLand(Entity* land);                         // … but the plot can be given again
    // The plot of a house that was ordered and has no door yet. Null: there is none.
    static Entity* FindHouseSite(World& world, const CellComponent& cell);
    void CallOffHouse(Entity& land);  // gives back its price to the current town
    Entity* GetLastSelectLand() const { return lastSelectLand_; }
    bool OffersMenu() const { return IsAlive(infoButton_); }  // of a plot that was just touched
    void DestroyLastSelectedLand();

  private:
    void OnCameraTouch(const morvo::Vector2D<int>& point);
    void OnCameraDrag(const morvo::Vector2D<int>& point);
    void EnterLand(const morvo::Vector2D<int>& point);
    void OfferMenu();
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);
    void OnPlaceMapChips(const Entities& chips);
    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnHumanDied(Entity* human);
    void OnChangeMonth(int oldMonth, int newMonth);

    void OnPlaceLandChip(const Entity& chip);
    void OnPlaceEntranceChip(const Entity& chip);
    void HideInfoButton();

    Subset* subset_ = nullptr;
    Entity* currentLand_ = nullptr;     // the plot under the finger
    Entity* lastSelectLand_ = nullptr;  // the plot that was touched last
    Entity* infoButton_ = nullptr;
};

}  // namespace game
