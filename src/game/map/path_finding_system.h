#pragma once
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/map/path_graph.h"

namespace game {
struct ChangeMapChipEventArgs;

// The cells on which people can walk, and the cost of each. Every change of buildings and areas
// updates them.
class PathFindingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Build();  // creates both graphs from the map

    const NodeGraph& GetNodeGraph() const { return graph_; }
    const NodeGraph& GetAttackNodeGraph() const { return attackGraph_; }  // through obstacles
    // All cells from start to goal; empty if there is no way. The list is valid until the next
    // search.
    const List<Location>& FindPath(const NodeGraph& graph, Location start, Location goal,
                                   bool abort = false) {
        return astar.FindPath(graph, start, goal, abort);
    }
    const List<Location>& FindPath(Location start, Location goal, bool abort = false) {
        return FindPath(graph_, start, goal, abort);
    }

    void UpdateNodeCost(int xi, int yi, int width, int height);  // for changes without an event
    void UpdateNodeCostAround(const Entity* chip);

    Astar astar;

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnDestructedMapChips(const List<Location>& cells);
    void OnToTerritory(Entity* ground) { UpdateNodeCostAround(ground); }
    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnChangeMapChips(const List<ChangeMapChipEventArgs>& changes);

    struct Ground {
        bool isOpen = false;           // one may walk there
        int category = -1;             // −1: there is none
        const Entity* chip = nullptr;  // the building there, else the ground
    };
    Ground Look(Location cell) const;
    bool CanEnter(Location cell, const Ground& to, const Ground& from) const;
    Rect SetNodeCost(Location cell, const Entity* chip);  // returns the area that the chip covers
    void UpdateNodeCost(Location cell);

    NodeLinks links_;
    NodeGraph graph_{links_}, attackGraph_{links_};
};

}  // namespace game
