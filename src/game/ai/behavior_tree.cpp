/*
 * Runs behavior trees whose nodes keep their progress on a blackboard instead of in themselves, so
 * one tree can serve many characters with a board each. Node::Update returns a stored final result
 * at once and otherwise calls Run, which asks the children in the same way. This lets a tree
 * resume where it was still running. The free function Update starts from the root and resets the
 * tree once it has a final result. Trees are built from the functions near the end and kept by
 * name in Manager.
 */
#include "game/ai/behavior_tree.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>

#include <fmt/format.h>

namespace game::BehaviorTree {
namespace {

bool IsDone(Status status) { return status == Status::Success || status == Status::Failure; }

struct Action final : Node {
    Action(std::string name, std::function<Status(Entity&, Blackboard&)> execute, Step onStart = {})
        : Node(NodeType::Action, std::move(name)),
          execute(std::move(execute)),
          onStart(std::move(onStart)) {}
    Status Run(Entity& e, Blackboard& board) override {
        // `onStart` runs once per round, before the first `execute`. Its Failure ends the action
        // without `execute`; its other results are ignored. Once Running is stored, it is not
        // called again until a reset.
        if (onStart && StatusOf(board) == Status::Ready && onStart(e) == Status::Failure)
            return Status::Failure;
        return execute(e, board);
    }
    std::function<Status(Entity&, Blackboard&)> execute;
    Step onStart;
};

// Runs its children in order until one ends with another result. Goes on where it stopped.
struct Series final : Node {
    Series(NodeType type, std::string name, std::vector<NodeRef> children, Status goesOn)
        : Node(type, std::move(name), std::move(children)), goesOn(goesOn) {}
    Status Run(Entity& e, Blackboard& board) override {
        // Starting from the first child each time is enough to resume, because finished children
        // return their stored status without running. Running also differs from `goesOn`, so it
        // stops the loop. Without children the result is `goesOn`: an empty sequence succeeds and
        // an empty selector fails.
        for (const NodeRef& child : children())
            if (Status status = child->Update(e, board); status != goesOn) return status;
        return goesOn;
    }
    std::string GetPropertiesText() const override { return name; }
    Status goesOn;
};

using Condition = std::function<bool(Entity&, const Blackboard&)>;
struct Decorator : Node {
    Decorator(std::string name, std::string properties, Condition holds, NodeRef child)
        : Node(NodeType::Decorator, std::move(name), Nodes(std::move(child))),
          properties(std::move(properties)),
          holds(std::move(holds)) {}
    Status Run(Entity& e, Blackboard& board) override {
        // The condition is checked only on the way in. While the child is running, it may stop
        // holding without breaking the child off.
        if (StatusOf(board) != Status::Running && !holds(e, board)) return Status::Failure;
        return children().empty() ? Status::Success : children()[0]->Update(e, board);
    }
    std::string GetPropertiesText() const override { return properties; }
    std::string properties;
    Condition holds;
};

// Without a child there is no value to check.
struct BlackboardDecorator final : Decorator {
    using Decorator::Decorator;
    Status Run(Entity& e, Blackboard& board) override {
        return children().empty() ? Status::Success : Decorator::Run(e, board);
    }
};

struct ForceSuccessDecorator final : Node {
    explicit ForceSuccessDecorator(NodeRef child)
        : Node(NodeType::Decorator, "Force Success", Nodes(std::move(child))) {}
    Status Run(Entity& e, Blackboard& board) override {
        if (children().empty()) return Status::Success;
        Status status = children()[0]->Update(e, board);
        if (status != Status::Failure) return status;
        // The stored status of the child is changed too, so that it agrees with the result given
        // to the parent. Running passes through unchanged.
        children()[0]->SetStatus(board, Status::Success);
        return Status::Success;
    }
};

struct LoopDecorator final : Node {
    LoopDecorator(int times, NodeRef child)
        : Node(NodeType::Decorator, "Loop", Nodes(std::move(child))), times(times) {}
    // With `times` 2, the first update sets the count to 0 and runs the child. If the child
    // finishes at once, the second raises the count to 1 and resets it, the third runs it again,
    // and the fourth reaches 2 and returns the child's last status. With 0 or less the count is
    // not raised and the loop does not end by itself.
    Status Run(Entity& e, Blackboard& board) override {
        if (children().empty()) return Status::Success;
        Node& child = *children()[0];
        // The node's own key is part of the name, so nested loops do not share a count.
        Value& count = board[key_ + "_loopsCount"];
        if (StatusOf(board) == Status::Ready) {
            count = 0;
        } else if (Status status = child.StatusOf(board); IsDone(status)) {
            // An update passes between two rounds, and one before the end is known.
            if (int* rounds = std::get_if<int>(&count); !rounds)
                count = 1;  // another node has removed the count from the blackboard
            else if (times > 0 && ++*rounds >= times)
                return status;
            child.Reset(board);
            return Status::Running;
        }
        child.Update(e, board);
        return Status::Running;
    }
    std::string GetPropertiesText() const override {
        return times > 0 ? fmt::format("Loop: {} loops", times) : "Loop: ∞";
    }
    int times;
};

// No value and the value "no" both count as not set.
bool IsThere(const Blackboard& board, const std::string& key) {
    auto found = board.find(key);
    return found != board.end() && found->second != Value() && found->second != Value(false);
}

NodeRef Compare(std::string key, Value value, bool equal, NodeRef child) {
    return std::make_unique<BlackboardDecorator>(
        "Blackboard Value", "",
        [key, value, equal](Entity&, const Blackboard& board) {
            auto found = board.find(key);
            // A missing key fails both for equal and for not equal. The type counts as well: an
            // int 1 is not equal to a float 1.0.
            return found != board.end() && (found->second == value) == equal;
        },
        std::move(child));
}

}  // namespace

const std::type_info& ToType(BlackboardKeyType type) {
    switch (type) {
        case BlackboardKeyType::Int:
            return typeid(int);
        case BlackboardKeyType::Float:
            return typeid(float);
        case BlackboardKeyType::Bool:
            return typeid(bool);
        case BlackboardKeyType::String:
            return typeid(std::string);
    }
    throw std::invalid_argument("no type of a blackboard's key");
}

Node::Node(NodeType type, std::string name, std::vector<NodeRef> children)
    : name(std::move(name)),
      key_(std::to_string(createdNodesNum_++)),
      type_(type),
      children_(std::move(children)) {
    // The building functions may pass null for "no child". Removing it here lets the other methods
    // use children without a check.
    std::erase(children_, nullptr);
}

size_t Node::capacity() const {
    // Checked by AddChild only; the constructor takes its list as it is.
    return type_ == NodeType::Action ? 0 : type_ == NodeType::Decorator ? 1 : INT32_MAX;
}

bool Node::AddChild(NodeRef child) {
    if (!child || children_.size() >= capacity()) return false;
    children_.push_back(std::move(child));
    return true;
}
void Node::RemoveChild(const Node& child) {
    std::erase_if(children_, [&](const NodeRef& node) { return node.get() == &child; });
}

// The whole branch has to be reset, since a child left with a final status would be skipped in the
// next round.
void Node::Reset(Blackboard& board) const {
    board[key_] = Status::Ready;
    for (const NodeRef& child : children_) child->Reset(board);
}

Status Node::StatusOf(const Blackboard& board) const {
    // A missing entry means Ready, so a new blackboard needs no preparation.
    return GetOrDefault(board, key_, Status::Ready);
}

void Node::SetStatus(Blackboard& board, Status status) const { board[key_] = status; }

Status Node::Update(Entity& e, Blackboard& board) {
    Status status = StatusOf(board);
    if (IsDone(status)) return status;
    status = Run(e, board);
    // A decorator without a child checks its condition again each time.
    bool isBare = type_ == NodeType::Decorator && children_.empty();
    // The Success of a bare decorator is not stored, so in a sequence with a running action behind
    // it the condition is tested at every update. Its Failure is stored like that of other nodes.
    if (!isBare || status != Status::Success) SetStatus(board, status);
    return status;
}

Status Update(Node& root, Entity& e, Blackboard& board) {
    Status status = root.Update(e, board);
    // Without the reset, the next call would return the old result and run nothing. While the tree
    // is running, the statuses stay.
    if (IsDone(status)) root.Reset(board);
    return status;
}

NodeRef Do(Step execute, Step onStart) {
    return std::make_unique<Action>(
        "Action", [execute](Entity& e, Blackboard&) { return execute(e); }, std::move(onStart));
}
NodeRef SetBlackboardValue(std::string key, Value value) {
    return std::make_unique<Action>("Set Blackboard Value",
                                    [key, value](Entity&, Blackboard& board) {
                                        board[key] = value;
                                        return Status::Success;
                                    });
}
NodeRef When(std::function<bool(Entity&)> holds, NodeRef child) {
    return std::make_unique<Decorator>(
        "Decorator", "", [holds](Entity& e, const Blackboard&) { return holds && holds(e); },
        std::move(child));
}
NodeRef When(std::string key, Query query, NodeRef child) {
    return std::make_unique<BlackboardDecorator>(
        "Blackboard Based Condition",
        fmt::format("Blackboard: {} is {}", key.empty() ? "---" : key,
                    query == IsSet ? "Set" : "NotSet"),
        [key, query](Entity&, const Blackboard& board) {
            // Both queries use one test: for IsSet the value has to be there, for the other it
            // must not be.
            return IsThere(board, key) == (query == IsSet);
        },
        std::move(child));
}
NodeRef WhenEqual(std::string key, Value value, NodeRef child) {
    return Compare(std::move(key), std::move(value), true, std::move(child));
}
NodeRef WhenNotEqual(std::string key, Value value, NodeRef child) {
    return Compare(std::move(key), std::move(value), false, std::move(child));
}
NodeRef ForceSuccess(NodeRef child) {
    return std::make_unique<ForceSuccessDecorator>(std::move(child));
}
NodeRef Loop(int times, NodeRef child) {
    return std::make_unique<LoopDecorator>(times, std::move(child));
}
NodeRef SelectorOf(std::vector<NodeRef> children) {
    // Failure lets the selector try its next child, so the first child that succeeds or is running
    // decides.
    return std::make_unique<Series>(NodeType::Selector, "Selector", std::move(children),
                                    Status::Failure);
}
NodeRef SequenceOf(std::vector<NodeRef> children) {
    // Success leads on to the next child, so the first that fails or is running decides.
    return std::make_unique<Series>(NodeType::Sequence, "Sequence", std::move(children),
                                    Status::Success);
}

Manager& Manager::GetInstance() {
    static Manager manager;
    return manager;
}
bool Manager::Add(std::string name, NodeRef root) {
    // The first tree with a name stays. A second one is dropped and the result is false.
    return trees_.try_emplace(std::move(name), std::move(root)).second;
}
Node* Manager::Get(const std::string& name) const {
    auto found = trees_.find(name);
    // The manager keeps ownership of the tree. An unknown name gives null.
    return found == trees_.end() ? nullptr : found->second.get();
}

}  // namespace game::BehaviorTree
