#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {

// Finds the cheapest path in a grid to the nearest of several goals. Steps go to the four
// neighbours. If two paths cost the same, the straighter one is chosen.
class PassFinder {
  public:
    static constexpr int ONE_STEP_COST = 10;

    // The costs of entering each cell, by rows. Negative cells are blocked.
    void Init(std::vector<std::vector<int>> map) { graph_ = std::move(map); }
    // The path from start to goal, including both. Empty: there is none. The first step goes in the
    // direction `priorityDir` if possible, unless it is −1.
    std::vector<Location> Search(Location start, std::span<const Location> goals, int priorityDir);
    std::vector<Location> Search(Location start, const Rect& goal, int priorityDir);
    std::vector<Location> Search(Location start, Location goal, int priorityDir);

  private:
    struct PassNode {
        int cost = INT32_MAX, hcost = INT32_MAX;  // so far, and with the shortest possible rest
        Location at;
        PassNode* from = nullptr;
        bool isQueued = false, isGoal = false;
    };
    void Expand(PassNode& node, std::span<const Location> goals, int priorityDir);

    std::vector<std::vector<int>> graph_;
    std::vector<PassNode> nodes_;   // row by row
    std::vector<PassNode*> queue_;  // best one last
};

}  // namespace morvo
