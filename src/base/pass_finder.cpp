/*
 * Runs an A* search over the grid. Search resets one node per cell, marks the goals and takes the
 * node with the lowest estimated total from the end of a sorted queue. Expand offers each open
 * neighbour a path through that node and puts it into the queue again if the path is no worse. The
 * finished way is read backwards through the `from` pointers. These point into nodes_, which must
 * not change its size during a search.
 */
#include "base/pass_finder.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace morvo {

std::vector<Location> PassFinder::Search(Location start, const Rect& goal, int priorityDir) {
    std::vector<Location> goals;
    for (int y = goal.y; y < goal.Bottom(); y++)
        for (int x = goal.x; x < goal.Right(); x++) goals.push_back({x, y});
    return Search(start, goals, priorityDir);
}

std::vector<Location> PassFinder::Search(Location start, Location goal, int priorityDir) {
    return Search(start, std::span(&goal, 1), priorityDir);
}

std::vector<Location> PassFinder::Search(Location start, std::span<const Location> goals,
                                         int priorityDir) {
    if (graph_.empty()) throw std::logic_error("グラフが設定されていません");
    int width = int(graph_[0].size()), height = int(graph_.size());
    nodes_.assign(size_t(width) * size_t(height), {});
    for (int i = 0; i < width * height; i++) nodes_[i].at = {i % width, i / width};
    auto node = [&](Location at) -> PassNode& {
        if (at.x < 0 || at.x >= width || at.y < 0 || at.y >= height)
            throw std::out_of_range("a way from or to a cell outside the grid");
        return nodes_[size_t(at.y) * size_t(width) + size_t(at.x)];
    };
    for (Location goal : goals) node(goal).isGoal = true;
    // This comes after the check of the goals but before the start is looked up, so without goals
    // a start outside the grid does not throw.
    if (goals.empty()) return {};

    PassNode* best = nullptr;
    node(start).cost = node(start).hcost = 0;
    queue_ = {&node(start)};
    while (!queue_.empty()) {
        PassNode& next = *queue_.back();
        queue_.pop_back();
        next.isQueued = false;
        if (next.isGoal && (!best || next.cost < best->cost)) best = &next;
        // The search does not end at the first goal; nodes with a lower estimate are still
        // expanded. At a goal nothing is left to walk, so its hcost equals its cost. If the start
        // is a goal, the way is just that cell.
        if (!best || next.hcost < best->hcost) Expand(next, goals, priorityDir);
    }
    std::vector<Location> way;
    // The chain ends at the start: its hcost is 0, so no other path replaces it and its `from`
    // stays null.
    for (; best; best = best->from) way.push_back(best->at);
    std::reverse(way.begin(), way.end());
    return way;
}

void PassFinder::Expand(PassNode& node, std::span<const Location> goals, int priorityDir) {
    int width = int(graph_[0].size()), height = int(graph_.size());
    for (int direction : Direction::DIRECTIONS) {
        Location step = Direction::OFFSETS[direction];
        Location at{node.at.x + step.x, node.at.y + step.y};
        if (at.x < 0 || at.x >= width || at.y < 0 || at.y >= height) continue;
        int ground = graph_[at.y][at.x];
        if (ground < 0) continue;

        // A change of direction counts 1. The first step has no previous one and is compared with
        // priorityDir instead: 0 for the same direction, 1 for sideways, 2 for backwards.
        int turn = 0;
        if (node.from)
            turn = step != Location{node.at.x - node.from->at.x, node.at.y - node.from->at.y};
        else if (priorityDir >= 0 && direction != priorityDir)
            turn = direction == Direction::Invert(priorityDir) ? 2 : 1;
        // Entering a cell of cost 1 adds 10 * (10 * 1 + 0) = 100 straight ahead and 110 after a
        // turn.
        int cost = node.cost + ONE_STEP_COST * (ONE_STEP_COST * ground + turn), left = INT32_MAX;
        for (Location goal : goals)
            left = std::min(left, std::abs(at.x - goal.x) + std::abs(at.y - goal.y));
        int hcost = cost + ONE_STEP_COST * left;

        PassNode& neighbour = nodes_[size_t(at.y) * size_t(width) + size_t(at.x)];
        if (hcost > neighbour.hcost) continue;
        // Of equal nodes the oldest one comes first, but a node that was found again comes before
        // them.
        bool again = neighbour.isQueued;
        if (again) std::erase(queue_, &neighbour);
        neighbour.from = &node;
        neighbour.cost = cost;
        neighbour.hcost = hcost;
        neighbour.isQueued = true;
        auto place = std::ranges::find_if(queue_, [&](const PassNode* other) {
            return again ? other->hcost < hcost : other->hcost <= hcost;
        });
        // With hcosts 30, 20, 10 in the queue, a new 20 goes to index 1 and is taken after the old
        // 20. One that was found again goes to index 2 and is taken before it.
        queue_.insert(place, &neighbour);
    }
}

}  // namespace morvo
