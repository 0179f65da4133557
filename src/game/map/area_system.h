#pragma once
#include <optional>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
struct AreaData;

// The island is divided into areas. Each is closed and hidden, opened, or a part of the realm.
class AreaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // An index is column and row of an area, a location a cell.
    int areaRowsNum() const;
    int areaColsNum() const;
    int areasNum() const { return areaRowsNum() * areaColsNum(); }
    Index AreaIndexOfContains(int xi, int yi) const;
    Location AreaIndexToLocation(Index index) const;  // its first cell
    bool IsOutOfAreaRange(Index index) const;

    Entity* GetArea(Index index) const;  // null where there is none
    Entity* GetArea(int xi, int yi) const { return GetArea(AreaIndexOfContains(xi, yi)); }
    Entity* GetArea(const AreaData& data) const;
    std::optional<Index> GetAreaIndex(const Entity* area) const;

    // One of AreaData::STATE_…; what does not exist is closed.
    static int GetAreaState(const Entity* area);
    int GetAreaState(int xi, int yi) const { return GetAreaState(GetArea(xi, yi)); }
    int GetAreaState(const AreaData& data) const { return GetAreaState(GetArea(data)); }
    static void SetAreaState(int state, Entity* area);
    void SetAreaState(int xi, int yi, int state) { SetAreaState(state, GetArea(xi, yi)); }
    void SetAreaState(Index index, int state) { SetAreaState(state, GetArea(index)); }
    int CountAreaStateOf(int state) const;
    int CountExploredArea() const;  // without those the realm began with

    bool CompleteArea(Index, Entity* /*winner*/, bool /*showEvent*/) { return false; }

    // Of 10000.
    int CalcPeaceRate() const;
    int GetPeaceRaiseRatePerArea() const;

    // The smoke over an opened area can be cleared: the higher the area's level, the longer it
    // takes.
    void AddParameterToHideSmoke(Entity& hideSmoke) const;
};

}  // namespace game
