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

// The island is divided into areas. Each is closed and hidden, opened, or a part of the realm.
// Explorers open one by reaching it and clear its mist cell by cell; whoever beats its boss wins
// the rest. What the player sees and touches of them is in area_boards.cpp.
class AreaSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // An index is column and row of an area, a location a cell.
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

    // One of AreaData::STATE_…; what does not exist is closed.
    static int GetAreaState(const Entity* area);
    int GetAreaState(int xi, int yi) const { return GetAreaState(GetArea(xi, yi)); }
    int GetAreaState(const AreaData& data) const { return GetAreaState(GetArea(data)); }
    static void SetAreaState(int state, Entity* area);
    void SetAreaState(int xi, int yi, int state) { SetAreaState(state, GetArea(xi, yi)); }
    void SetAreaState(Index index, int state) { SetAreaState(state, GetArea(index)); }
    int CountAreaStateOf(int state) const;
    int CountExploredArea() const;  // without those the realm began with

    // Of 10000.
    int CalcPeaceRate() const;
    int GetPeaceRaiseRatePerArea() const;

    // ---- From one state to the next. Each answers false, and changes nothing, where the area does
    // not exist or is in another state.
    bool ToPlayable(int areaGroup);  // rises from the sea; always true
    bool ToPlayable(Entity* area);
    bool OpenArea(Entity* area);  // shows what is in it
    bool OpenArea(int xi, int yi) { return OpenArea(GetArea(xi, yi)); }
    bool OpenArea(int dataId);
    bool CloseArea(Entity* area);  // the mist comes back, and what was cleared is lost
    bool CloseArea(int dataId);
    // All of it belongs to the realm now; `winner` may be null.
    bool CompleteArea(Index index, Entity* winner, bool showEvent);
    bool CompleteArea(int dataId, bool showEvent);

    // One cell. Its smoke folds away, from an `animFrame` below 0 on a little later.
    static bool ToTerritory(World& world, int xi, int yi, int animFrame);
    static void LeaveShadow(Entity& building);  // which lay under the mist
    // What a cleared cell is worth flies to the hall of the resident's town.
    static void LaunchTownExpStar(World& world, Location cell, int exp, Entity& resident);

    // The smoke over an opened area can be cleared: the higher the area's level, the longer it
    // takes.
    void AddParameterToHideSmoke(Entity& hideSmoke) const;

  private:
    void Fill(Index index, const AreaData& data);
    void HandOver(Location at, const AreaData& data);
    void DrawTreasureButtons(morvo::Graphics& g);
    void OnCameraTouchClick(const morvo::Vector2D<int>& point);
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
    void OpenTreasure(Entity& chest);

    Entity* touchedHide_ = nullptr;  // its level shows for a moment
    int frame_ = -1;                 // since it was touched
    int loopCounter_ = 0;
};

}  // namespace game
