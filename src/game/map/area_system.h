#pragma once
#include <optional>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;
struct AreaData;

// The island is divided into areas. An area is closed and hidden, opened, or a part of the realm.
// Explorers open an area when they reach it, and clear its mist cell by cell. If somebody beats the
// boss of the area, all the rest of it joins the realm.
class AreaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // An index is the column and row of an area, a location is a cell.
    int areaRowsNum() const;
    int areaColsNum() const;
    int areasNum() const { return areaRowsNum() * areaColsNum(); }
    Index AreaIndexOfContains(int xi, int yi) const;
    Location AreaIndexToLocation(Index index) const;  // its first cell
    Location GetCenter(Index index) const;
    bool IsOutOfAreaRange(Index index) const;

    Entity* GetArea(Index index) const;  // null where there is none
    Entity* GetArea(int xi, int yi) const { return GetArea(AreaIndexOfContains(xi, yi)); }
    Entity* GetArea(const AreaData& data) const;
    std::optional<Index> GetAreaIndex(const Entity* area) const;

    // One of AreaData::STATE_…; an area that does not exist counts as closed.
    static int GetAreaState(const Entity* area);
    int GetAreaState(int xi, int yi) const { return GetAreaState(GetArea(xi, yi)); }
    int GetAreaState(const AreaData& data) const { return GetAreaState(GetArea(data)); }
    static void SetAreaState(int state, Entity* area);
    void SetAreaState(int xi, int yi, int state) { SetAreaState(state, GetArea(xi, yi)); }
    void SetAreaState(Index index, int state) { SetAreaState(state, GetArea(index)); }
    int CountAreaStateOf(int state) const;
    int CountExploredArea() const;  // without the areas that belong to every new realm

    // In units of 1/10000.
    int CalcPeaceRate() const;
    int GetPeaceRaiseRatePerArea() const;

    // ---- Changes of state. Each function returns false and changes nothing if the area does not
    // exist or is in another state.
    bool ToPlayable(int areaGroup);  // these areas rise from the sea; always true
    bool ToPlayable(Entity* area);
    bool OpenArea(Entity* area);  // shows its contents
    bool OpenArea(int xi, int yi) { return OpenArea(GetArea(xi, yi)); }
    bool OpenArea(int dataId);
    bool CloseArea(Entity* area);  // the mist comes back over cleared cells, too
    bool CloseArea(int dataId);
    // The whole area belongs to the realm now. `winner` may be null.
    bool CompleteArea(Index index, Entity* winner, bool showEvent);
    bool CompleteArea(int dataId, bool showEvent);

    // For one cell. Its smoke folds away. A negative `animFrame` delays that by this many frames.
    static bool ToTerritory(World& world, int xi, int yi, int animFrame);
    static void LeaveShadow(Entity& building);  // that it had under the mist
    // Sends the points for a cleared cell to the hall of the resident's town, as a flying star.
    static void LaunchTownExpStar(World& world, Location cell, int exp, Entity& resident);

    // Sets how long it takes to clear the smoke over an opened area: longer for areas of a higher
    // level.
    void AddParameterToHideSmoke(Entity& hideSmoke) const;

    static bool CanOpen(const Entity& chest);  // by a touch (area_chests.cpp)

  private:
    void Fill(Index index, const AreaData& data);
    void HandOver(Location at, const AreaData& data);
    void OnCameraTouchClick(const morvo::Vector2D<int>& point);
    // area_chests.cpp
    bool AnswerAtChest(const morvo::Vector2D<int>& point);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OpenTreasure(Entity& chest);

    Entity* touchedHide_ = nullptr;  // the touched smoke; it shows its level for a moment
    int frame_ = -1;                 // frames since the touch
    int loopCounter_ = 0;
};

}  // namespace game
