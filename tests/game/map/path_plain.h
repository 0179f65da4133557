/*
 * Provides a simple path search as a reference and a random test that holds the fast one against
 * it. CompareWithPlainSearch draws maps, applies each change to a NodeGraph and a PlainSearch
 * alike, and lets both search the same routes. Both sides must get the same changes in the same
 * order, because the order of the links decides between equal routes. An empty result means that
 * all routes agreed.
 */
#pragma once
#include <algorithm>
#include <cstdlib>
#include <random>

#include <fmt/format.h>

#include "base/priority_queue.h"
#include "game/map/path_graph.h"

namespace game {

// The rules of the search, implemented literally: an object for each cell with a list of the cells
// that can be entered from it, and a queue that compares its items one by one.
class PlainSearch {
  public:
    // Place, cost and neighbours last from one search to the next; the other fields belong to a
    // single search. The neighbours point into nodes_, so that vector must not grow once cells are
    // linked.
    struct Node {
        Location at;
        int cost = 0;
        std::vector<Node*> neighbors = {};
        int g = 0, h = 0, f = 0;
        bool opened = false, closed = false;
        Node* parent = nullptr;
    };

    PlainSearch(int width, int height) : width_(width), height_(height) {
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) nodes_.push_back({.at = {x, y}});
    }
    // All nodes are created before the first pointer to one is taken. The neighbours are copied in
    // the order of the graph, which keeps its choice between equal routes.
    explicit PlainSearch(const NodeGraph& graph)
        : PlainSearch(graph.links.width(), graph.links.height()) {
        for (Node& node : nodes_) {
            NodeGraph::Node cell = graph.GetNode(node.at.x, node.at.y);
            node.cost = cell.cost;
            for (const NodeGraph::Node& next : graph.GetNeighbors(cell))
                node.neighbors.push_back(&(*this)[next.at]);
        }
    }

    // Cells are stored row by row: with a width of 5, cell (2, 3) is at 2 + 3 * 5 = 17.
    Node& operator[](Location cell) { return nodes_[cell.x + cell.y * width_]; }

    // Renews only the links that lead out of the cell. After a change, the cells around it need a
    // call of their own. The direction -1 asks about the cell itself.
    void ConnectNeighbors(Location cell, const auto& canEnter) {
        // A closed cell keeps its old links, so somebody who stands there can still walk out.
        if (!canEnter(cell, -1)) return;
        std::vector<Node*>& neighbors = (*this)[cell].neighbors;
        for (int dir = 0; dir < 4; dir++) {
            Node* next = Find(cell, dir);
            if (!next) continue;
            auto known = std::ranges::find(neighbors, next);
            if (!canEnter(next->at, dir)) {
                if (known != neighbors.end()) neighbors.erase(known);
            } else if (known == neighbors.end()) {
                // A new link goes to the end, whatever its direction, so a neighbour that was
                // closed and opens again comes last.
                neighbors.push_back(next);
            }
        }
    }

    std::vector<Location> FindPath(Location start, Location goal) {
        for (Node& node : nodes_) {
            node.g = node.h = node.f = 0;
            node.opened = node.closed = false;
            node.parent = nullptr;
        }
        Node& first = (*this)[start];
        // This also applies if start and goal are the same cell: without links there is no route.
        if (first.neighbors.empty() || (*this)[goal].neighbors.empty()) return {};
        // The result is positive if x has the smaller f, so the lowest f leaves the queue first.
        PriorityQueue<Node*> open([](Node* x, Node* y) { return y->f - x->f; });
        open.Enqueue(&first);
        first.opened = true;
        while (!open.IsEmpty()) {
            Node& node = *open.Dequeue();
            node.closed = true;
            // The search ends when the goal leaves the queue, not when it is first seen, so its
            // parent can still change until then.
            if (node.at == goal) {
                std::vector<Location> path;
                for (Node* at = &node; at; at = at->parent) path.insert(path.begin(), at->at);
                return path;
            }
            for (Node* next : node.neighbors) {
                // A closed cell is never opened again, even if a cheaper way to it turns up later.
                if (next->closed) continue;
                int g = node.g + next->cost;
                // With equal costs the way found first stays.
                if (next->opened && g >= next->g) continue;
                next->g = g;
                // The estimate depends only on the cell and the goal, so it is kept during a
                // search. A cell of cost 2 that is three columns and one row away gets 2 + 4 * 4 =
                // 18. This weighs distance more than cost, so the route need not be the cheapest.
                if (!next->h)
                    next->h = next->cost +
                              4 * (std::abs(goal.x - next->at.x) + std::abs(goal.y - next->at.y));
                next->parent = &node;
                next->f = next->g + next->h;
                // The queue orders by f, so f must be set before either call.
                next->opened ? open.Update(next) : open.Enqueue(next);
                next->opened = true;
            }
        }
        return {};
    }

  private:
    Node* Find(Location cell, int dir) {
        // Up, right, down, left: this order decides which links are made first.
        constexpr Location kSteps[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
        Location next = {cell.x + kSteps[dir].x, cell.y + kSteps[dir].y};
        bool inside = next.x >= 0 && next.y >= 0 && next.x < width_ && next.y < height_;
        return inside ? &(*this)[next] : nullptr;
    }

    int width_, height_;
    std::vector<Node> nodes_;
};

// Searches routes on maps that change between the searches; returns the first route that differs.
inline std::string CompareWithPlainSearch(int searches, uint32_t seed) {
    std::mt19937 random(seed);
    auto draw = [&](int below) { return int(random() % uint32_t(below)); };
    constexpr int kSearchesOnMap = 50;
    // The number of searches is rounded up to whole maps: 120 would give three maps with 150
    // searches.
    for (int round = 0; round * kSearchesOnMap < searches; round++) {
        int width = 2 + draw(90), height = 2 + draw(90);
        int dearest = 1 + draw(9), closedPercent = draw(45);
        std::vector<bool> closed(size_t(width * height));
        NodeLinks links(width, height);
        NodeGraph graph{links};
        PlainSearch plain(width, height);
        Astar astar;

        auto canEnter = [&](Location cell, int) { return !closed[links.IndexOf(cell)]; };
        auto connect = [&](Location cell) {
            links.ConnectNeighbors(cell, canEnter);
            plain.ConnectNeighbors(cell, canEnter);
        };
        auto build = [&](Location cell) {
            // Draws the state and the cost once and gives both sides the same values. Costs run
            // from 0 to dearest.
            closed[links.IndexOf(cell)] = draw(100) < closedPercent;
            graph.costs[links.IndexOf(cell)] = plain[cell].cost = draw(dearest + 1);
        };
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) build({x, y});
        // Linking needs a second pass, because canEnter looks at neighbours that must have their
        // state by then.
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) connect({x, y});

        for (int search = 0; search < kSearchesOnMap; search++) {
            // Values in braces are evaluated from left to right, so a seed gives the same cells
            // with each compiler.
            Location start = {draw(width), draw(height)}, goal = {draw(width), draw(height)};
            if (astar.FindPath(graph, start, goal) != plain.FindPath(start, goal))
                return fmt::format("map {} of {} × {}, search {}: from {} {} to {} {}", round,
                                   width, height, search, start.x, start.y, goal.x, goal.y);
            Location changed = {draw(width), draw(height)};
            // Half of the changes drop the links of the cell first. In the other half a cell that
            // gets closed keeps its ways out, so both cases are compared.
            if (draw(2)) {
                links.RemoveAll(changed);
                plain[changed].neighbors.clear();
            }
            build(changed);
            // The neighbours hold the links into the changed cell. For cells whose links are still
            // right, connecting again changes nothing.
            for (int y = changed.y - 1; y <= changed.y + 1; y++)
                for (int x = changed.x - 1; x <= changed.x + 1; x++)
                    if (links.Contains({x, y})) connect({x, y});
        }
    }
    return {};
}

}  // namespace game
