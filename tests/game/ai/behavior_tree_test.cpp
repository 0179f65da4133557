#include "game/ai/behavior_tree.h"

#include <doctest/doctest.h>

#include <unordered_set>

#include "game/ai/state_machine.h"
#include "game/ecs/world.h"

using namespace game;
using namespace game::BehaviorTree;

TEST_CASE("keys of a blackboard are equal if their names are") {
    using Type = BlackboardKeyType;
    std::unordered_set<BlackboardKey> keys{{"hour", Type::Int, "of the day"},
                                           {"hour", Type::Float}};
    CHECK(keys.size() == 1);
    CHECK(keys.contains({"hour"}));
    CHECK_FALSE(keys.contains({}));
    const std::type_info* types[] = {&typeid(int), &typeid(float), &typeid(bool),
                                     &typeid(std::string)};
    for (int i = 0; i < 4; i++) CHECK(ToType(Type(i)) == *types[i]);
}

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
        {"", {}, "w", Status::Running},        {"", {}, "", Status::Running},
        {"", {}, "w", Status::Running},        {"", {}, "", Status::Success},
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

TEST_CASE("trees return their structure, and can be changed") {
    auto nothing = [] { return Do([](Entity&) { return Status::Success; }); };
    const struct {
        NodeRef node;
        NodeType type;
        const char* text;
        size_t capacity;
    } kNodes[] = {
        {nothing(), NodeType::Action, "", 0},
        {When("enemy", IsSet, nothing()), NodeType::Decorator, "Blackboard: enemy is Set", 1},
        {When("", IsNotSet, nothing()), NodeType::Decorator, "Blackboard: --- is NotSet", 1},
        {Loop(3, nothing()), NodeType::Decorator, "Loop: 3 loops", 1},
        {Loop(0, nothing()), NodeType::Decorator, "Loop: ∞", 1},
        {SelectorOf({}), NodeType::Selector, "Selector", 2147483647},
        {SequenceOf({}), NodeType::Sequence, "Sequence", 2147483647},
    };
    for (const auto& [node, type, text, capacity] : kNodes) {
        CAPTURE(std::string(text));
        CHECK(node->GetNodeType() == type);
        CHECK(node->GetPropertiesText() == text);
        CHECK(node->capacity() == capacity);
        bool hasRoom = node->children().size() < capacity;
        CHECK(node->AddChild(nothing()) == hasRoom);
        if (!node->children().empty()) node->RemoveChild(*node->children()[0]);
        CHECK(node->children().empty());
    }

    World world("none");
    Entity& e = world.CreateEntity();
    Blackboard board;
    int begun = 0;
    NodeRef refuses = Do([&](Entity&) { return begun++, Status::Success; },
                         [](Entity&) { return Status::Failure; });
    CHECK(Update(*refuses, e, board) == Status::Failure);
    CHECK(begun == 0);
    // A node without a child ignores the blackboard, but still checks its own condition each time.
    bool holds = true;
    NodeRef bare = When([&](Entity&) { return holds; }, nullptr);
    CHECK(bare->Update(e, board) == Status::Success);
    holds = false;
    CHECK(bare->Update(e, board) == Status::Failure);
    CHECK(When(nullptr, nothing())->Update(e, board) == Status::Failure);
    CHECK(When("nothing", IsSet, nullptr)->Update(e, board) == Status::Success);
    NodeRef once = Loop(1, nothing());
    CHECK(once->Update(e, board) == Status::Running);
    std::erase_if(board, [](const auto& entry) { return entry.first.ends_with("_loopsCount"); });
    CHECK(once->Update(e, board) == Status::Running);
    board = {{"hour", 7}, {"open", true}};
    CHECK(GetIntOrDefault(board, "hour", 1) == 7);
    CHECK(GetIntOrDefault(board, "open", 1) == 1);  // of another type
    CHECK(GetBoolOrDefault(board, "shut", true));
    BehaviorTreeManager& trees = BehaviorTreeManager::GetInstance();
    CHECK(trees.Add("guard", std::move(refuses)));
    CHECK_FALSE(trees.Add("guard", nothing()));
    CHECK(trees.Get("guard")->GetNodeType() == NodeType::Action);
    CHECK_FALSE(trees.Get("nobody"));
    world.Destroy();
}

TEST_CASE("a state ends before the next one begins") {
    std::string done;
    struct Letter final : IState {
        Letter(std::string& done, char name) : done(done), name(name) {}
        void Enter() override { (done += '+') += name; }
        void Update() override { done += name; }
        void Exit() override { (done += '-') += name; }
        std::string& done;
        char name;
    };
    auto letter = [&](char name) { return std::make_shared<Letter>(done, name); };

    FiniteStateMachine stack;
    stack.Update();
    CHECK_THROWS_WITH(stack.Pop(), "スタックが空です。");
    stack.Push(letter('a'));
    stack.ChangeState(letter('b'));
    stack.Push(letter('c'));
    stack.Update();
    stack.Pop();
    stack.Update();
    CHECK(done == "-a+bcb");

    struct Letters final : StateFactoryBase {
        explicit Letters(std::string& done) : done(done) {}
        StateRef Create(int state) override { return std::make_shared<Letter>(done, char(state)); }
        std::string& done;
    } letters(done);
    done.clear();
    StateMachine<Letters> machine(letters, letters);
    machine.Update();
    machine.ChangeState('x');
    machine.Update();
    machine.ChangeState('y');
    CHECK(done == "+xx-x+y");
}
