#pragma once
#include <cstdint>
#include <vector>

#include "base/coordinate.h"
#include "base/list.h"
#include "game/game.h"

namespace game {

// The possible steps from each cell of a map to its neighbours. A step may be possible in one
// direction only.
class NodeLinks {
  public:
    static constexpr int kItself = -1;  // used instead of a direction

    NodeLinks() = default;
    NodeLinks(int width, int height)
        : width_(width), height_(height), steps_(size_t(width) * size_t(height)) {}

    int width() const { return width_; }
    int height() const { return height_; }
    bool Contains(Location cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < width_ && cell.y < height_;
    }
    int IndexOf(Location cell) const { return cell.x + cell.y * width_; }

    // Opens and closes the steps from a cell; canEnter(neighbour, direction) decides. If the cell
    // itself is closed now, its old steps stay, so that people on it can leave.
    void ConnectNeighbors(Location cell, const auto& canEnter) {
        if (!canEnter(cell, kItself)) return;
        for (int dir : Direction::DIRECTIONS) {
            Location offset = Direction::OFFSETS[dir];
            Location neighbor = {cell.x + offset.x, cell.y + offset.y};
            if (Contains(neighbor)) Connect(IndexOf(cell), dir, canEnter(neighbor, dir));
        }
    }
    void RemoveAll(Location cell) { steps_[IndexOf(cell)] = 0; }

    // The directions from a cell, in the order in which they were opened. That order decides
    // between equally good routes.  for (int steps = Steps(cell); steps; steps >>= 3) Go(steps &
    // 3);
    int Steps(int cell) const { return steps_[cell] & 0xfff; }
    bool Leads(int cell, int dir) const { return steps_[cell] >> (12 + dir) & 1; }

  private:
    void Connect(int cell, int dir, bool open);

    int width_ = 0, height_ = 0;
    std::vector<uint16_t> steps_;  // up to four times 4 + direction, and above them a bit for each
};

// The cost to enter each cell; with 1000 it is closed. Graphs can share their steps.
struct NodeGraph {
    struct Node {
        Location at;
        int cost = 0;
    };

    const NodeLinks& links;
    List<int> costs = List<int>(size_t(links.width()) * size_t(links.height()));

    Node GetNode(int xi, int yi) const { return {{xi, yi}, costs[links.IndexOf({xi, yi})]}; }
    List<Node> GetNeighbors(const Node& node) const;  // cells that can be entered from there
};

// Finds a path through a graph. It prefers cells near the goal, so the path is good but not always
// the cheapest. The order of equal cells is a part of the game's rules.
class Astar {
  public:
    static constexpr int HeuristicCoefficient = 4;

    // All cells from start to goal; empty if there is no way. The list is valid until the next
    // search. With `through` the search ends after the start.
    const List<Location>& FindPath(const NodeGraph& graph, Location start, Location goal,
                                   bool through = false);

    // Shows the search to developers.
    bool visualize = false;
    int64_t waitMillis = 0;      // pause after each cell that is shown
    List<Location> historyList;  // the cells of the last search, in order
    List<Location> lastPath;

  private:
    struct Node {
        uint32_t search = 0;  // the last search that reached this cell
        int g = 0;            // cost of the best path so far
        int place = 0;        // position in the heap, or kClosed
        int from = 0;         // the direction of the last step
    };
    struct Open {
        int f, cell;
    };

    void Trace(const NodeLinks& links, Location at, Location start);
    void MoveUp(int place, Open open);
    int Pop();
    bool CanBeReached(const NodeGraph& graph, int goal);

    std::vector<Node> nodes_;
    std::vector<Open> heap_;
    std::vector<int> flood_;
    uint32_t search_ = 0;
};

}  // namespace game
