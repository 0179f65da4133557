// How people carry out commands, and what they do without commands.
#include <doctest/doctest.h>

#include "expected_errors.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/commands.h"
#include "game/ai/ops.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/town.h"
#include "game/view/animation_set.h"

using namespace game;

TEST_CASE("a queue of commands, update by update") {
    Town town(".....\n.....\n.....");
    Entity& e = town.Settle({1, 1});
    AIComponent& ai = e.ai();
    // The rest of the queue after each update, and the phase at that time.
    struct Case {
        const char* what;
        std::vector<Command> queue;
        std::vector<std::pair<int, int>> left;
    };
    const Case cases[] = {
        {"all that takes no time happens at once, a wait of 3 ends in the third update",
         {{SCR_FLAG_ON, 8}, {SCR_CHANGE_ANIME, 3}, {SCR_WAIT, 3, 0}, {SCR_PHASE, 2}},
         {{2, 0}, {2, 0}, {0, 2}}},
        {"a place in a line ends the update",
         {{SCR_QUEUE, 1, 2, 3, 4}, {SCR_PHASE, 5}},
         {{1, 0}, {0, 5}}},
        {"nothing passes a command to remove", {{SCR_REMOVE}, {SCR_PHASE, 5}}, {{2, 0}, {2, 0}}},
        {"half a turn goes through the side that is seen",
         {{SCR_ROTATE, 2, 0}, {SCR_PHASE, 1}},
         {{2, 0}, {2, 0}, {0, 1}}},
        {"an experience of 0 takes 36 updates", {{SCR_EXP, 0, Param::HP, 0, 35}}, {{1, 0}, {1, 0}}},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        ai.scripts.assign(c.queue.begin(), c.queue.end());
        ai.phase = 0;
        e.direction().dir = 0;
        for (auto [count, phase] : c.left) {
            Ai::RunCommands(e);
            CHECK(int(ai.scripts.size()) == count);
            CHECK(ai.phase == phase);
        }
    }
}

TEST_CASE("a plan is built from calls") {
    Town town("...\n...");
    Entity& e = town.Settle({0, 0});
    AIComponent& ai = e.ai();
    ai.scripts = {{SCR_PHASE, 9}};
    Plan::First(e).Turn(1).Wait(4);
    Plan(e).Phase(3);
    CHECK(ai.scripts == std::deque<Command>{
                            {SCR_ROTATE, 1, 0}, {SCR_WAIT, 4, 0}, {SCR_PHASE, 9}, {SCR_PHASE, 3}});
    AISystem::ToNextState(e, 0);
    AISystem::ToNextState(e, 0);  // the state "thinking" is requested once
    CHECK(ai.scripts.size() == 5);
    ai.priorityState = HumanComponent::STATE_EXPLORE;
    AISystem::ToNextState(e, 0);
    CHECK(ai.scripts.back() == Command{SCR_STATE, HumanComponent::STATE_EXPLORE, 0});
}

TEST_CASE("each function adds one command, before or after the queue") {
    Town town("...\n...");
    Entity& e = town.Settle({0, 0});
    constexpr bool kFirst = true, kLast = false, kAbort = true;
    const SkillData& blow = *Data::skillData.First([](const SkillData& s) { return s.count == 1; });
    const SkillData& blows =
        *Data::skillData.First([](const SkillData& s) { return s.count == 3; });
    const EquipData& piece = *Data::equipData.begin();
    const struct {
        std::function<void()> add;
        Command command;
        bool first = kLast;
    } kCases[] = {
        {[&] { AddCommandMove(e, 5, 6, 7, kFirst); }, {0, 5, 6, 7}, kFirst},
        {[&] { AddCommandMoveRoute(e, 5, 6, kLast); }, {2, 5, 6, 0, 0, 1}},
        {[&] { AddCommandMoveRoute(e, 5, 6, kFirst, kAbort); }, {2, 5, 6, 0, 0, 0}, kFirst},
        {[&] {
             AddCommandMoveRoute(e, Location{2, 3}, 24, 20, kLast);
         },
         {2, 48, 60, 0, 0, 1}},
        {[&] { AddCommandMoveRoute(e, {.x = 5.9f, .z = 6.1f}, kLast); }, {2, 5, 6, 0, 0, 1}},
        {[&] { AddCommandMoveAttackRoute(e, 5, 6, kLast, kAbort); }, {24, 5, 6, 0, 0, 0}},
        {[&] { AddCommandFly(e, 1, 2, 3, 4, 5, 6, kLast); }, {31, 1, 2, 3, 4, 5, 6, 5}},
        {[&] { AddCommandClimb(e, 12.8f); }, {25, 12}},
        {[&] { AddCommandRotate(e, 3, kFirst); }, {4, 3, 0}, kFirst},
        {[&] { AddCommandQueue(e, 1, 2, 3, 4); }, {10, 1, 2, 3, 4}},
        {[&] { AddCommandReturnQueue(e); }, {15}},
        {[&] { AddCommandState(e, 7, 2, kFirst); }, {5, 7, 2}, kFirst},
        {[&] { AddCommandPhase(e, 2, kLast); }, {23, 2}},
        {[&] { AddCommandFlagOn(e, 8); }, {11, 8}},
        {[&] { AddCommandFlagOff(e, 8); }, {12, 8}},
        {[&] { AddCommandSleep(e); }, {16}},
        {[&] { AddCommendWakeUp(e); }, {17}},
        {[&] { AddCommandWait(e, 5, true, kFirst); }, {7, 5, 1}, kFirst},
        {[&] { AddCommandRemove(e, kLast); }, {6}},
        {[&] { AddCommandAction(e); }, {8}},
        {[&] { AddCommandReturn(e, 3); }, {13, 3}},
        {[&] { AddCommandGather(e, true); }, {18, 0, 60, 0}},
        {[&] { AddCommandPickUp(e, 9); }, {20, 9}},
        {[&] { AddCommandDropOff(e, 9, kFirst); }, {21, 9}, kFirst},
        {[&] { AddCommandLift(e, kLast); }, {22, 0}},
        {[&] { AddCommandSkill(e, nullptr, blow, kLast); }, {29, -1, -1, blow.id, 0, 19, 0}},
        {[&] { AddCommandSkill(e, &e, blows, kLast); }, {29, 0, int(e.id()), blows.id, 0, 34, 0}},
        {[&] { AddCommandExp(e, Param::HP, 12, kLast); }, {26, 0, Param::HP, 12, 37}},
        {[&] { AddCommandEquipExp(e, piece, 12, kLast); }, {30, 0, piece.id, 12, 37}},
        {[&] { AddCommandFukidashi(e, BalloonFlags::LostWay); }, {9, 0, 1}},
        {[&] { AddCommandChangeAnime(e, 4); }, {19, 4}},
        {[&] { AddCommandPlayAnime(e, 4, kLast); }, {32, 4, 0, 0}},
        {[&] { AddCommandFadeIn(e, 9, kFirst); }, {27, 9}, kFirst},
        {[&] { AddCommandFadeOut(e, 9, kLast); }, {28, 9}},
    };
    auto& queue = e.ai().scripts;
    for (const auto& c : kCases) {
        CAPTURE(c.command.code());
        queue = {{SCR_PHASE, 99}};
        c.add();
        REQUIRE(queue.size() == 2);
        CHECK(queue[c.first ? 0 : 1] == c.command);
    }

    const Command a{SCR_PHASE, 1}, b{SCR_SLEEP}, c{SCR_LIFT, 0};
    queue = {a, b, a, c};
    RemoveCommandAt(e, 4);
    RemoveCommandAt(e, -1);
    CHECK(queue.size() == 4);
    CHECK(RemoveAllCommands(e, [](const Command& x) { return x.code() == SCR_PHASE; }) == 2);
    RemoveFirstCommand(e);
    CHECK(queue == std::deque<Command>{c});
}

TEST_CASE("things that can be made, and the kind of experience for each piece of equipment") {
    Town town("...\n...");
    for (const EquipData& piece : Data::equipData) {
        CAPTURE(piece.name);
        int kind = Ai::EquipDataToEquipExpType(piece);
        if (piece.category == EquipData::CATEGORY_WEAPON) CHECK(kind == 1);
        if (piece.category == EquipData::CATEGORY_ACCESSORY) CHECK(kind == 4);
        if (piece.type == EquipData::TYPE_SHIELD) CHECK(kind == 2);
        if (piece.type == EquipData::TYPE_HEAD) CHECK(kind == 3);
    }
    for (auto [type, isMade] : std::map<int, bool>{
             {0, true}, {17, true}, {18, true}, {24, true}, {25, false}, {47, false}, {48, true}})
        CHECK(Ai::IsCraftableDataType(type) == isMade);

    Entity& pile = town.Lay({2, 1}, (*Data::materialData.begin()).id, 3);
    auto [x, y] = At(pile);
    CHECK(Ai::SearchGatherable(town.world, x - 2, y - 2, 2) == &pile);  // a square, not a diamond
    CHECK_FALSE(Ai::SearchGatherable(town.world, x - 3, y, 2));
}

TEST_CASE("the nearest thing is found; if two are equally near, the first one") {
    Town town("......\n......\n......");
    Entities people = {&town.Settle({5, 0}), &town.Settle({2, 1}), &town.Settle({0, 1})};
    Location here = At(town.Settle({1, 1}));
    CHECK(Nearest(people, here, 9) == people[1]);
    CHECK(Nearest(people, here, 9, [&](Entity& e) { return &e != people[1]; }) == people[2]);
    CHECK_FALSE(Nearest(people, here, 0));
}

TEST_CASE("if the step of one character fails, this one begins anew and the others go on") {
    Town town("....\n....");
    Entity &broken = town.Settle({0, 0}), &other = town.Settle({3, 1});
    ExpectedErrors errors;
    broken.RemovePosition();
    Plan(broken).Walk({1, 1});
    town.Run(50);
    CHECK(errors.Count() >= 1);
    CHECK(other.ai().loopCounter == 50);
    CHECK(broken.ai().loopCounter == 50);
}

TEST_CASE("beginning anew frees what was reserved, and a wild monster walks around again") {
    Town town("....\n....");
    ExpectedErrors errors;
    Entity &site = town.BuildingAt({2, 1}), &builder = town.Settle({0, 0});
    site.AddConstruction({.workerId = builder.id()});
    builder.ai().state = HumanComponent::STATE_CONSTRUCT;
    builder.ai().subject = &site;
    Entity& beast =
        *town.world.CreateEnemyMonster({.id = 0, .at = Town::kCorner, .maxLevel = 9}, nullptr, {});
    builder.RemovePosition();
    beast.ai().scripts = {{SCR_FLAG_ON, 1}};  // only people have this
    town.Run(3);
    CHECK(errors.Count() >= 1);
    CHECK(site.construction().workerId == -1);
    CHECK(beast.ai().state == MonsterComponent::STATE_PATROL);
}

TEST_CASE("somebody who is called off a ladder stands on the ground again") {
    Town town("....\n....");
    Entity& e = town.Settle({1, 1});
    town.Run(1);
    float ground = e.position().y;
    Halt(e);
    Plan(e).Flag(HumanComponent::FLAG_HEIGHT_NO_EFFECT).Climb(100);
    town.Run(10);
    REQUIRE(e.position().y > ground);
    SUBCASE("by a command") { Halt(e); }
    SUBCASE("by a blow") { town.world.Send(EventType::HumanDown, &e, nullptr); }
    town.Run(5);
    CHECK(e.position().y == ground);
}

TEST_CASE("how fast people are") {
    Town town("....\n....");
    Entity& e = town.Settle({1, 1});
    float walk = GetMoveSpeed(e);
    CHECK(walk == doctest::Approx(2.23f));
    Param::SetValue(&e, Param::Energy, 0);
    CHECK(GetMoveSpeed(e) == doctest::Approx(walk / 2));
    town.Run(5);
    CHECK(e.human().Check(HumanComponent::FLAG_SWEAT));
    CHECK(Recall(e, BKL::SWEAT_ENTITY_ID));
    e.AddInvisible();  // in a cave
    town.Run(5);
    CHECK_FALSE(Recall(e, BKL::SWEAT_ENTITY_ID));
    e.RemoveInvisible();
    e.human().FlagOn(HumanComponent::FLAG_DASH);
    CHECK(GetMoveSpeed(e) == doctest::Approx(walk * 2));
    Param::SetValue(&e, Param::Energy, 5);
    town.Run(5);
    CHECK_FALSE(Recall(e, BKL::SWEAT_ENTITY_ID));
    GetOn(e, -1);
    CHECK(GetMoveSpeed(e) == doctest::Approx(walk * 5));
}
