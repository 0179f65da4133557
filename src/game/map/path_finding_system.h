#pragma once
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"
#include "game/map/path_graph.h"

namespace game {
struct ChangeMapChipEventArgs;

// Where one can walk and what it costs. Follows all that is built, removed or opened.
class PathFindingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Build();  // both graphs from the map as it is

    const NodeGraph& GetNodeGraph() const { return graph_; }
    const NodeGraph& GetAttackNodeGraph() const { return attackGraph_; }  // breaks through
    // All cells from start to goal; none where no way leads there. They stay until the next search.
    const List<Location>& FindPath(const NodeGraph& graph, Location start, Location goal,
                                   bool abort = false) {
        return astar.FindPath(graph, start, goal, abort);
    }
    const List<Location>& FindPath(Location start, Location goal, bool abort = false) {
        return FindPath(graph_, start, goal, abort);
    }

    void UpdateNodeCost(int xi, int yi, int width, int height);  // after a change without an event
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
        const Entity* chip = nullptr;  // what is built there, else the ground
    };
    Ground Look(Location cell) const;
    bool CanEnter(Location cell, const Ground& to, const Ground& from) const;
    Rect SetNodeCost(Location cell, const Entity* chip);  // in all cells that it covers
    void UpdateNodeCost(Location cell);

    NodeLinks links_;
    NodeGraph graph_{links_}, attackGraph_{links_};
};

}  // namespace game
