/*
 * Compares the game's route search with an A* search by Boost on the same map. Island builds the
 * realm and draws 5,000 random trips, and Measure goes through them, hands each to the search it
 * was given and keeps the longest single time beside the library's mean. The Boost variant first
 * copies the game's links and costs into a graph of its own, outside the timed loop.
 */
#include <benchmark/benchmark.h>

#include <boost/graph/astar_search.hpp>
#include <boost/graph/compressed_sparse_row_graph.hpp>
#include <chrono>

#include "game/fixture/first_town.h"
#include "game/map/path_finding_system.h"

using namespace game;

namespace {

struct Trip {
    Location from, to;
};

// Routes between random places of the island, with five towns in between. Every place has at least
// one neighbour that can be reached.
struct Island {
    FirstTown realm{5};
    // The order of these members matters: paths comes from realm and graph from paths, and members
    // are initialised in the order of their declaration.
    PathFindingSystem& paths = realm.world.system<PathFindingSystem>();
    const NodeGraph& graph = paths.GetNodeGraph();
    List<Trip> trips;

    Island() {
        const NodeLinks& links = graph.links;
        auto anywhere = [&] {
            for (;;) {
                Location cell{Random::Rand(links.width()), Random::Rand(links.height())};
                if (links.Steps(links.IndexOf(cell))) return cell;
            }
        };
        for (int i = 0; i < 5000; i++) {
            Location from = anywhere();
            trips.push_back({from, anywhere()});
        }
    }
};

void Measure(benchmark::State& state, const Island& island, auto travel) {
    using Clock = std::chrono::steady_clock;
    double longest = 0;
    size_t next = 0;
    for (auto _ : state) {
        // After the last trip the first one follows again, so the library is free to choose the
        // number of iterations.
        const Trip& trip = island.trips[next++ % island.trips.size()];
        auto begin = Clock::now();
        travel(trip);
        longest = std::max(longest,
                           std::chrono::duration<double, std::micro>(Clock::now() - begin).count());
    }
    state.counters["longest us"] = longest;
}

void FindRoute(benchmark::State& state) {
    Island island;
    Measure(state, island, [&](const Trip& trip) {
        benchmark::DoNotOptimize(island.paths.FindPath(trip.from, trip.to).size());
    });
}
BENCHMARK(FindRoute)->Unit(benchmark::kMicrosecond);

// The same map and the same estimate of the remaining distance, but searched by Boost. Among routes
// of equal length it can choose others, so only the times can be compared.
void FindRoutePlain(benchmark::State& state) {
    struct Cost {
        int cost;
    };
    using Graph = boost::compressed_sparse_row_graph<boost::directedS, boost::no_property, Cost>;
    // Boost would search on until its queue is empty, so the visitor throws this as soon as the
    // goal is taken from the queue. The catch below treats it as the normal end.
    struct Arrived {};
    struct Visitor : boost::default_astar_visitor {
        size_t goal;
        explicit Visitor(size_t goal) : goal(goal) {}
        void examine_vertex(size_t cell, const Graph&) const {
            if (cell == goal) throw Arrived();
        }
    };
    Island island;
    const NodeLinks& links = island.graph.links;
    std::vector<std::pair<size_t, size_t>> edges;
    std::vector<Cost> costs;
    for (int cell = 0; cell < links.width() * links.height(); cell++)
        for (int steps = links.Steps(cell); steps; steps >>= 3) {
            Location step = Direction::OFFSETS[steps & 3];
            // In a map 100 cells wide, the step {0, 1} leads from cell 205 to cell 305.
            int to = cell + step.x + step.y * links.width();
            edges.push_back({cell, to});
            // An edge costs what the cell it enters costs. Both lists grow together, because Boost
            // matches them by position.
            costs.push_back({island.graph.costs[to]});
        }
    size_t cells = size_t(links.width() * links.height());
    // The constructor relies on edges sorted by their source, which holds because the loop above
    // visits the cells in ascending order.
    Graph graph(boost::edges_are_sorted, edges.begin(), edges.end(), costs.begin(), cells);
    std::vector<size_t> before(cells);
    Measure(state, island, [&](const Trip& trip) {
        // Turns the cell number back into a place, then takes the steps along both axes: from {3,
        // 4} to {10, 2} these are 7 + 2 = 9, times the game's coefficient.
        auto left = [&](size_t cell) {
            Location at{int(cell) % links.width(), int(cell) / links.width()};
            return Astar::HeuristicCoefficient *
                   (std::abs(at.x - trip.to.x) + std::abs(at.y - trip.to.y));
        };
        try {
            boost::astar_search(graph, size_t(links.IndexOf(trip.from)), left,
                                boost::visitor(Visitor(size_t(links.IndexOf(trip.to))))
                                    .predecessor_map(before.data())
                                    .weight_map(boost::get(&Cost::cost, graph)));
        } catch (const Arrived&) {
        }
    });
}
BENCHMARK(FindRoutePlain)->Unit(benchmark::kMicrosecond);

}  // namespace
