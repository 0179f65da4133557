/*
 * Stores the possible steps of each cell in a few bits and searches paths over them with A*.
 * FindPath takes the cheapest open cell from a binary heap, opens or improves its neighbours, and
 * at the goal lets Trace walk back to the start. Heap and nodes refer to each other: a node knows
 * its place in the heap, so MoveUp and Pop must update it with each move. The nodes are kept
 * between searches and told apart by a search number.
 */
#include "game/map/path_graph.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>
#include <utility>

namespace game {
namespace {

constexpr int kClosed = -1;
constexpr int kBarred = 1000;   // nobody enters a cell that costs so much
constexpr int kPatience = 500;  // after this many cells we check whether there is a way at all

}  // namespace

// Packs the directions as a list of 3-bit entries, each 4 + direction, with a flag per direction
// from bit 12 on. The added 4 keeps direction 0 from looking like the end of the list. Directions
// 2 and 0 give 6 | 4 << 3 = 38, read back as 2, then 0, then the end.
void NodeLinks::Connect(int cell, int dir, bool open) {
    if (Leads(cell, dir) == open) return;
    int steps = 0, count = 0;
    auto add = [&](int step) { steps |= (4 + step) << (3 * count++) | 1 << (12 + step); };
    for (int old = Steps(cell); old; old >>= 3)
        if ((old & 3) != dir) add(old & 3);
    if (open) add(dir);
    steps_[cell] = uint16_t(steps);
}

List<NodeGraph::Node> NodeGraph::GetNeighbors(const Node& node) const {
    List<Node> neighbors;
    for (int steps = links.Steps(links.IndexOf(node.at)); steps; steps >>= 3) {
        Location offset = Direction::OFFSETS[steps & 3];
        neighbors.push_back(GetNode(node.at.x + offset.x, node.at.y + offset.y));
    }
    return neighbors;
}

const List<Location>& Astar::FindPath(const NodeGraph& graph, Location start, Location goal,
                                      bool through) {
    historyList.clear();
    lastPath.clear();
    const NodeLinks& links = graph.links;
    if (!links.Contains(start) || !links.Contains(goal)) return lastPath;
    int first = links.IndexOf(start), last = links.IndexOf(goal);
    if (!links.Steps(first) || !links.Steps(last)) return lastPath;

    nodes_.resize(graph.costs.size());
    // Makes all old marks invalid without clearing the nodes. It goes up by two because
    // CanBeReached marks its cells with the odd one out, search_ + 1.
    search_ += 2;
    nodes_[first] = {.search = search_};
    heap_.assign(1, {0, first});
    for (int expanded = 0; !heap_.empty(); expanded++) {
        if (visualize && waitMillis > 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(waitMillis));
        int cell = Pop();
        Location at = {cell % links.width(), cell / links.width()};
        if (cell == last) {
            Trace(links, at, start);
            break;
        }
        if (visualize) historyList.push_back(at);
        if (through) continue;
        // Asked once, at the 501st cell taken from the heap, so that a goal behind walls does not
        // cost a search of the whole region.
        if (expanded == kPatience && !CanBeReached(graph, last)) break;
        for (int steps = links.Steps(cell); steps; steps >>= 3) {
            int dir = steps & 3;
            Location next = {at.x + Direction::OFFSETS[dir].x, at.y + Direction::OFFSETS[dir].y};
            int neighbor = links.IndexOf(next), cost = graph.costs[neighbor];
            if (cost >= kBarred) continue;
            Node& node = nodes_[neighbor];
            int g = nodes_[cell].g + cost;
            bool opened = node.search == search_;
            if (opened && (node.place == kClosed || g >= node.g)) continue;
            if (!opened) {
                // The new slot at the end is empty until MoveUp fills it below.
                node.place = int(heap_.size());
                heap_.emplace_back();
            }
            node = {search_, g, node.place, dir};
            int distance = std::abs(goal.x - next.x) + std::abs(goal.y - next.y);
            // Moving up is enough for an improved cell too: its distance and cost are unchanged,
            // so a smaller g can only lower its value.
            MoveUp(node.place, {g + cost + HeuristicCoefficient * distance, neighbor});
        }
    }
    return lastPath;
}

// Goes back along the steps of the search.
void Astar::Trace(const NodeLinks& links, Location at, Location start) {
    lastPath.push_back(at);
    // Ends because the start is closed first and its node is not written again in this search.
    while (at != start) {
        Location step = Direction::OFFSETS[nodes_[links.IndexOf(at)].from];
        at = {at.x - step.x, at.y - step.y};
        lastPath.push_back(at);
    }
    std::ranges::reverse(lastPath);
}

void Astar::MoveUp(int place, Open open) {
    for (int parent; place > 0 && heap_[parent = (place - 1) / 2].f > open.f; place = parent) {
        heap_[place] = heap_[parent];
        nodes_[heap_[place].cell].place = place;
    }
    heap_[place] = open;
    nodes_[open.cell].place = place;
}

// If two children are equal, the left one moves up, as in PriorityQueue.
int Astar::Pop() {
    int cell = heap_.front().cell;
    nodes_[cell].place = kClosed;
    // The last entry fills the gap at the root and sinks until no child is smaller.
    Open moved = heap_.back();
    heap_.pop_back();
    int count = int(heap_.size()), place = 0;
    if (!count) return cell;
    for (int child; (child = 2 * place + 1) < count; place = child) {
        if (child + 1 < count && heap_[child + 1].f < heap_[child].f) child++;
        if (heap_[child].f >= moved.f) break;
        heap_[place] = heap_[child];
        nodes_[heap_[place].cell].place = place;
    }
    heap_[place] = moved;
    nodes_[moved.cell].place = place;
    return cell;
}

// Follows the steps backwards from the goal until they reach the cells of the search or end.
bool Astar::CanBeReached(const NodeGraph& graph, int goal) {
    const NodeLinks& links = graph.links;
    if (nodes_[goal].search == search_) return true;
    uint32_t seen = nodes_[goal].search = search_ + 1;
    flood_.assign(1, goal);
    // Uses an index because the list grows during the loop.
    for (size_t i = 0; i < flood_.size(); i++) {
        // A barred cell cannot be entered, so the steps into it do not matter. This holds for the
        // goal as well.
        if (graph.costs[flood_[i]] >= kBarred) continue;
        for (int dir : Direction::DIRECTIONS) {
            Location step = Direction::OFFSETS[dir];
            // At the side of the map this can land in the neighbouring row: with width 10, cell 20
            // minus a step of x = 1 is 19. Leads drops it, as long as no link points off the map.
            int from = flood_[i] - step.x - step.y * links.width();
            if (from < 0 || from >= int(nodes_.size()) || !links.Leads(from, dir)) continue;
            if (nodes_[from].search == search_) return true;
            // Marks the cell and adds it once. If the search goes on, it still counts as unopened
            // there.
            if (std::exchange(nodes_[from].search, seen) != seen) flood_.push_back(from);
        }
    }
    return false;
}

}  // namespace game
