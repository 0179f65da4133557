// Part of the kit: this game does not call it.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <typeinfo>
#include <variant>
#include <vector>

#include "game/game.h"

namespace game {
class Entity;

// A behaviour made of small ones. The tree itself stores no progress: that is on the blackboard of
// each character, so one tree can lead many. The people of the island use the tables of states.h
// instead.
//
//     auto guard = SelectorOf(Nodes(When("enemy", IsSet, Do(Fight)), Do(Stroll)));
//     Update(*guard, entity, blackboard);
namespace BehaviorTree {

enum class Status { Ready, Running, Success, Failure };
using Value = std::variant<std::monostate, bool, int, float, std::string, Status>;
using Blackboard = std::map<std::string, Value>;

// The value, if there is one of this type.
template <class T>
T GetOrDefault(const Blackboard& board, const std::string& key, T other) {
    auto found = board.find(key);
    const T* value = found == board.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : other;
}

inline int GetIntOrDefault(const Blackboard& board, const std::string& key, int other) {
    return GetOrDefault(board, key, other);
}
inline bool GetBoolOrDefault(const Blackboard& board, const std::string& key, bool other) {
    return GetOrDefault(board, key, other);
}

// Names a value on a blackboard and says of which type it is.
enum class BlackboardKeyType { Int, Float, Bool, String };
const std::type_info& ToType(BlackboardKeyType type);
struct BlackboardKey {
    std::string Key;
    BlackboardKeyType KeyType = BlackboardKeyType::Int;
    std::string Comment;
    bool operator==(const BlackboardKey& other) const { return Key == other.Key; }
};

enum class NodeType { Action, Decorator, Selector, Sequence };

class Node;
using NodeRef = std::unique_ptr<Node>;

class Node {
  public:
    // Null children are left out.
    Node(NodeType type, std::string name, std::vector<NodeRef> children = {});
    virtual ~Node() = default;
    Node(const Node&) = delete;

    std::string name, comment;
    NodeType GetNodeType() const { return type_; }
    virtual std::string GetPropertiesText() const { return {}; }

    // A finished node keeps its result until the tree starts again.
    Status Update(Entity& e, Blackboard& board);
    void Reset(Blackboard& board) const;
    Status StatusOf(const Blackboard& board) const;
    void SetStatus(Blackboard& board, Status status) const;

    // An action has no children, a decorator has one.
    size_t capacity() const;
    bool CanHaveChildren() const { return type_ != NodeType::Action; }
    bool AddChild(NodeRef child);  // false: there is no room
    void RemoveChild(const Node& child);
    void RemoveAllChildren() { children_.clear(); }
    const std::vector<NodeRef>& children() const { return children_; }

  protected:
    virtual Status Run(Entity& e, Blackboard& board) = 0;
    const std::string key_;

  private:
    static inline int createdNodesNum_ = 0;
    NodeType type_;
    std::vector<NodeRef> children_;
};

// Runs a whole tree, which starts again after its end.
Status Update(Node& root, Entity& e, Blackboard& board);

enum Query { IsSet, IsNotSet };
using Step = std::function<Status(Entity&)>;
NodeRef Do(Step execute, Step onStart = {});  // `execute` does not run if `onStart` fails
NodeRef SetBlackboardValue(std::string key, Value value);
NodeRef When(std::function<bool(Entity&)> holds, NodeRef child);
NodeRef When(std::string key, Query query, NodeRef child);
NodeRef WhenEqual(std::string key, Value value, NodeRef child);
NodeRef WhenNotEqual(std::string key, Value value, NodeRef child);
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

// Trees that many share, by name.
class Manager {
  public:
    static Manager& GetInstance();
    bool Add(std::string name, NodeRef root);  // false: there is one of this name
    Node* Get(const std::string& name) const;  // null: there is none

  private:
    std::map<std::string, NodeRef> trees_;
};

// Their full names, for code that is not only about trees
using BehaviorNode = Node;
using BehaviorNodeStatus = Status;
using NodeTypes = NodeType;

}  // namespace BehaviorTree

using BehaviorTreeManager = BehaviorTree::Manager;

}  // namespace game

template <>
struct std::hash<game::BehaviorTree::BlackboardKey> {
    size_t operator()(const game::BehaviorTree::BlackboardKey& key) const {
        return std::hash<std::string>()(key.Key);
    }
};
