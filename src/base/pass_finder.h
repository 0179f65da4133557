#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {

// Finds the cheapest way over a grid to the nearest of some goals. A step goes to one of the four
// neighbours. Of equal ways the straighter one wins.
class PassFinder {
  public:
    static constexpr int ONE_STEP_COST = 10;

    // Rows of the costs of entering each cell; negative ones are blocked.
    void Init(std::vector<std::vector<int>> map) { graph_ = std::move(map); }
    // From start to goal, both included; empty if there is no way. Prefers `priorityDir` for the
    // first step, unless it is -1.
    std::vector<Location> Search(Location start, std::span<const Location> goals, int priorityDir);
    std::vector<Location> Search(Location start, const Rect& goal, int priorityDir);
    std::vector<Location> Search(Location start, Location goal, int priorityDir);

  private:
    struct PassNode {
        int cost = INT32_MAX, hcost = INT32_MAX;  // so far; with the way that is left at least
        Location at;
        PassNode* from = nullptr;
        bool isQueued = false, isGoal = false;
    };
    void Expand(PassNode& node, std::span<const Location> goals, int priorityDir);

    std::vector<std::vector<int>> graph_;
    std::vector<PassNode> nodes_;   // row by row
    std::vector<PassNode*> queue_;  // the best one last
};

}  // namespace morvo
