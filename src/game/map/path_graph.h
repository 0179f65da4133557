#pragma once
#include <cstdint>
#include <vector>

#include "base/coordinate.h"
#include "base/list.h"
#include "game/game.h"

namespace game {

// From each cell of a map the steps to its neighbours, one way only.
class NodeLinks {
  public:
    static constexpr int kItself = -1;  // in place of a direction

    NodeLinks() = default;
    NodeLinks(int width, int height)
        : width_(width), height_(height), steps_(size_t(width) * size_t(height)) {}

    int width() const { return width_; }
    int height() const { return height_; }
    bool Contains(Location cell) const {
        return cell.x >= 0 && cell.y >= 0 && cell.x < width_ && cell.y < height_;
    }
    int IndexOf(Location cell) const { return cell.x + cell.y * width_; }

    // Opens and closes the steps from a cell as canEnter(neighbour, direction) says. Whoever stands
    // on a cell that has been closed itself leaves it by the steps that it had.
    void ConnectNeighbors(Location cell, const auto& canEnter) {
        if (!canEnter(cell, kItself)) return;
        for (int dir : Direction::DIRECTIONS) {
            Location offset = Direction::OFFSETS[dir];
            Location neighbor = {cell.x + offset.x, cell.y + offset.y};
            if (Contains(neighbor)) Connect(IndexOf(cell), dir, canEnter(neighbor, dir));
        }
    }
    void RemoveAll(Location cell) { steps_[IndexOf(cell)] = 0; }

    // The directions from a cell in the order in which they were opened, which decides between
    // equally good routes:  for (int steps = Steps(cell); steps; steps >>= 3) Go(steps & 3);
    int Steps(int cell) const { return steps_[cell] & 0xfff; }
    bool Leads(int cell, int dir) const { return steps_[cell] >> (12 + dir) & 1; }

  private:
    void Connect(int cell, int dir, bool open);

    int width_ = 0, height_ = 0;
    std::vector<uint16_t> steps_;  // up to four times 4 + direction, above them a bit for each
};

// What it costs to enter a cell; the steps are the same for everybody.
struct NodeGraph {
    const NodeLinks& links;
    List<int> costs = List<int>(size_t(links.width()) * size_t(links.height()));
};

// Finds the way through a graph. It hurries towards the goal, so the way is good, not always the
// cheapest; how equal cells follow each other is part of the rules.
class Astar {
  public:
    static constexpr int HeuristicCoefficient = 4;

    // All cells from start to goal; none where no way leads there. They stay until the next search.
    // `through` looks no further than the start.
    const List<Location>& FindPath(const NodeGraph& graph, Location start, Location goal,
                                   bool through = false);

    // For the eyes of developers.
    bool visualize = false;
    int64_t waitMillis = 0;      // between two cells while they are shown
    List<Location> historyList;  // the cells of the last search in the order of their turn
    List<Location> lastPath;

  private:
    struct Node {
        uint32_t search = 0;  // the last one that came here
        int g = 0;            // cost of the best way known
        int place = 0;        // in the heap, or kClosed
        int from = 0;         // the direction of the last step
    };
    struct Open {
        int f, cell;
    };

    void Trace(const NodeLinks& links, Location at, Location start);
    void MoveUp(int place, Open open);
    int Pop();
    bool CanBeReached(const NodeLinks& links, int goal);

    std::vector<Node> nodes_;
    std::vector<Open> heap_;
    std::vector<int> flood_;
    uint32_t search_ = 0;
};

}  // namespace game
