#include "game/ai/behavior_tree.h"

namespace game::BehaviorTree {
namespace {

bool IsDone(Status status) { return status == Status::Success || status == Status::Failure; }

struct Action final : Node {
    explicit Action(std::function<Status(Entity&, Blackboard&)> execute)
        : execute(std::move(execute)) {}
    Status Run(Entity& e, Blackboard& board) override { return execute(e, board); }
    std::function<Status(Entity&, Blackboard&)> execute;
};

struct Composite : Node {
    explicit Composite(std::vector<NodeRef> children) : children(std::move(children)) {}
    void Reset(Blackboard& board) const override {
        Node::Reset(board);
        for (const NodeRef& child : children) child->Reset(board);
    }
    std::vector<NodeRef> children;
};

// One after the other until one ends otherwise than the rest; goes on where it stopped.
struct Series final : Composite {
    Series(std::vector<NodeRef> children, Status goesOn)
        : Composite(std::move(children)), goesOn(goesOn) {}
    Status Run(Entity& e, Blackboard& board) override {
        for (const NodeRef& child : children)
            if (Status status = child->Update(e, board); status != goesOn) return status;
        return goesOn;
    }
    Status goesOn;
};

struct Decorator final : Composite {
    Decorator(std::function<bool(Entity&, const Blackboard&)> holds, NodeRef child)
        : Composite(Nodes(std::move(child))), holds(std::move(holds)) {}
    Status Run(Entity& e, Blackboard& board) override {
        if (StatusOf(board) != Status::Running && !holds(e, board)) return Status::Failure;
        return children[0]->Update(e, board);
    }
    std::function<bool(Entity&, const Blackboard&)> holds;
};

struct ForceSuccessDecorator final : Composite {
    using Composite::Composite;
    Status Run(Entity& e, Blackboard& board) override {
        Status status = children[0]->Update(e, board);
        return status == Status::Failure ? Status::Success : status;
    }
};

struct LoopDecorator final : Composite {
    LoopDecorator(int times, NodeRef child) : Composite(Nodes(std::move(child))), times(times) {}
    Status Run(Entity& e, Blackboard& board) override {
        Value& count = board[key_ + "_loopsCount"];
        if (StatusOf(board) == Status::Ready) count = 0;
        Status status = children[0]->Update(e, board);
        if (!IsDone(status)) return Status::Running;
        if (times > 0 && ++std::get<int>(count) >= times) return status;
        children[0]->Reset(board);
        return Status::Running;
    }
    int times;
};

// Nothing and "no" count as not set.
bool IsThere(const Blackboard& board, const std::string& key) {
    auto found = board.find(key);
    return found != board.end() && found->second != Value() && found->second != Value(false);
}

}  // namespace

Status Node::StatusOf(const Blackboard& board) const {
    auto found = board.find(key_);
    return found == board.end() ? Status::Ready : std::get<Status>(found->second);
}

Status Node::Update(Entity& e, Blackboard& board) {
    Status status = StatusOf(board);
    if (IsDone(status)) return status;
    status = Run(e, board);
    board[key_] = status;
    return status;
}

Status Update(Node& root, Entity& e, Blackboard& board) {
    Status status = root.Update(e, board);
    if (IsDone(status)) root.Reset(board);
    return status;
}

NodeRef Do(std::function<Status(Entity&)> execute) {
    return std::make_unique<Action>([execute](Entity& e, Blackboard&) { return execute(e); });
}
NodeRef SetBlackboardValue(std::string key, Value value) {
    return std::make_unique<Action>([key, value](Entity&, Blackboard& board) {
        board[key] = value;
        return Status::Success;
    });
}
NodeRef When(std::function<bool(Entity&)> holds, NodeRef child) {
    return std::make_unique<Decorator>([holds](Entity& e, const Blackboard&) { return holds(e); },
                                       std::move(child));
}
NodeRef When(std::string key, Query query, NodeRef child) {
    return std::make_unique<Decorator>(
        [key, query](Entity&, const Blackboard& board) {
            return IsThere(board, key) == (query == IsSet);
        },
        std::move(child));
}
NodeRef WhenEqual(std::string key, Value value, NodeRef child) {
    return std::make_unique<Decorator>(
        [key, value](Entity&, const Blackboard& board) {
            auto found = board.find(key);
            return found != board.end() && found->second == value;
        },
        std::move(child));
}
NodeRef ForceSuccess(NodeRef child) {
    return std::make_unique<ForceSuccessDecorator>(Nodes(std::move(child)));
}
NodeRef Loop(int times, NodeRef child) {
    return std::make_unique<LoopDecorator>(times, std::move(child));
}
NodeRef SelectorOf(std::vector<NodeRef> children) {
    return std::make_unique<Series>(std::move(children), Status::Failure);
}
NodeRef SequenceOf(std::vector<NodeRef> children) {
    return std::make_unique<Series>(std::move(children), Status::Success);
}

}  // namespace game::BehaviorTree
