// Part of the kit: this game does not call it.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "game/game.h"

namespace game {
class Entity;

// A behaviour put together from small ones. A tree keeps nothing itself, so it can lead many
// characters: how far each has come stands on its own blackboard. The people of the island follow
// the tables of states.h instead.
//
//     auto guard = SelectorOf(Nodes(When("enemy", IsSet, Do(Fight)), Do(Stroll)));
//     Update(*guard, entity, blackboard);
namespace BehaviorTree {

enum class Status { Ready, Running, Success, Failure };
using Value = std::variant<std::monostate, bool, int, float, std::string, Status>;
using Blackboard = std::map<std::string, Value>;

class Node {
  public:
    Node() : key_(std::to_string(createdNodesNum_++)) {}
    virtual ~Node() = default;
    Node(const Node&) = delete;

    // What is done stays done until the tree begins anew.
    Status Update(Entity& e, Blackboard& board);
    virtual void Reset(Blackboard& board) const { board[key_] = Status::Ready; }
    Status StatusOf(const Blackboard& board) const;

  protected:
    virtual Status Run(Entity& e, Blackboard& board) = 0;
    const std::string key_;

  private:
    static inline int createdNodesNum_ = 0;
};
using NodeRef = std::unique_ptr<Node>;

// Runs a whole tree, which begins anew when it has come to an end.
Status Update(Node& root, Entity& e, Blackboard& board);

enum Query { IsSet, IsNotSet };
NodeRef Do(std::function<Status(Entity&)> execute);
NodeRef SetBlackboardValue(std::string key, Value value);
NodeRef When(std::function<bool(Entity&)> holds, NodeRef child);
NodeRef When(std::string key, Query query, NodeRef child);
NodeRef WhenEqual(std::string key, Value value, NodeRef child);
NodeRef ForceSuccess(NodeRef child);
NodeRef Loop(int times, NodeRef child);             // 0: for ever
NodeRef SelectorOf(std::vector<NodeRef> children);  // the first that does not fail
NodeRef SequenceOf(std::vector<NodeRef> children);  // all, until one fails

template <class... Each>
std::vector<NodeRef> Nodes(Each... nodes) {
    std::vector<NodeRef> list;
    (list.push_back(std::move(nodes)), ...);
    return list;
}

}  // namespace BehaviorTree
}  // namespace game
