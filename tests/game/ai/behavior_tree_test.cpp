#include "game/ai/behavior_tree.h"

#include <doctest/doctest.h>

#include "game/ecs/world.h"

using namespace game;
using namespace game::BehaviorTree;

TEST_CASE("a tree with every kind of node, update by update") {
    std::string done;
    auto act = [&](char name, int updates, Status end = Status::Success) {
        return Do([&done, name, updates, end, frame = 0](Entity&) mutable {
            done += name;
            if (++frame < updates) return Status::Running;
            frame = 0;
            return end;
        });
    };
    NodeRef guard = SelectorOf(
        Nodes(When("enemy", IsSet,
                   SequenceOf(Nodes(act('f', 2), ForceSuccess(act('x', 1, Status::Failure)),
                                    SetBlackboardValue("enemy", false)))),
              WhenEqual("hour", 22, act('s', 1)), When([](Entity&) { return false; }, act('-', 1)),
              Loop(2, act('w', 1))));
    World world("none");
    Entity& e = world.CreateEntity();
    Blackboard board;
    const struct {
        const char* key;
        Value value;
        const char* does;
        Status status;
    } kUpdates[] = {
        {"", {}, "w", Status::Running},        {"", {}, "w", Status::Success},
        {"enemy", true, "f", Status::Running}, {"", {}, "fx", Status::Success},
        {"hour", 22, "s", Status::Success},    {"hour", 7, "w", Status::Running},
    };
    for (const auto& [key, value, does, status] : kUpdates) {
        CAPTURE(std::string(does));
        if (*key) board[key] = value;
        done.clear();
        CHECK(Update(*guard, e, board) == status);
        CHECK(done == does);
    }
    world.Destroy();
}
