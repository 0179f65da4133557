// Script lines of events that do not open a screen.
#include "game/progress/event_scripts.h"

#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/script.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/progress/delayed_events.h"
#include "game/progress/terms.h"

using namespace game;
using namespace game::AppData;

TEST_CASE("script lines change the realm, wait, and are chosen at random") {
    FirstTown realm;
    auto run = [](const Ints2& lines, const Ints* argi = nullptr) { ExecuteScript(lines, argi); };
    // Reads the flags and sets them to zero in one step, so each check sees only what was set
    // since the last one. The first call removes what the start of the realm left behind.
    auto flags = [] { return std::exchange(Saved(SAVEI_FLAG), 0); };
    flags();

    Entity& hall = *realm.town().town().townhall;
    // Starting from zero, a value of 50 fills half of the maximum, so the number is a percentage.
    hall.parameter()[Param::Stamina].Store(0);
    run({{Script::Stamina, 50}});
    CHECK(GetStamina() == GetMaxStamina() / 2);

    run({{Script::Variable, 3, 12}, {Script::Variable, 10, 1}});
    CHECK(VariableTagReplacementTable[3] == 12);
    StringTagReplacementTable[4] = "Ann";
    CHECK(Replace("<s4> <v3>, <point>,<0>", "x") == "Ann 12,  ,x");

    // The caller's 7 takes the place of the 1 in the line, so only bit 7 is set. The empty line is
    // passed over and the line after it still runs.
    Ints given{Script::OpenFlag, 7};
    run({{Script::OpenFlag, 1}, {}, {Script::EnableVisitor}}, &given);
    CHECK(flags() == 1 << 7);
    CHECK(CheckStartFlag(VisitorGeneration));

    // The lines after a pause are stored, with the arguments of the caller.
    run({{Script::OpenFlag, 1}, {Script::Delay, 3}, {Script::OpenFlag, 2}});
    // Only bit 1 is set, as the last line has not run yet. The stored entry continues at index 2,
    // just after the pause.
    CHECK(flags() == 1 << 1);
    REQUIRE(Get().delayEvents_.size() == 1);
    CHECK(Get().delayEvents_[0].line_ == 2);
    CHECK(Get().delayEvents_[0].wait_ == 3);
    Get().delayEvents_.clear();

    // Runs this number of the lines in between, each at most once; also if the end line is missing.
    for (bool ended : {true, false})
        for (auto [num, chosen] : {std::pair{2, 2}, {9, 3}, {0, 0}}) {
            // Asking for 9 of three lines gives all three. Each line sets its own bit, so a line
            // that ran twice would lower the count.
            Ints2 lines{{Script::RandomPickupBegin, num},
                        {Script::OpenFlag, 0},
                        {Script::OpenFlag, 1},
                        {Script::OpenFlag, 2}};
            if (ended) lines.push_back({Script::RandomPickupEnd});
            run(lines);
            CHECK(std::popcount(unsigned(flags())) == chosen);
            // A later script must run in full, even if the choice before it was never closed.
            run({{Script::OpenFlag, 4}});
            CHECK(flags() == 1 << 4);
        }
}

TEST_CASE("an event can start with the next update, and only once if it may happen only once") {
    constexpr int kOpening = 21, kNoGear = 0, kNobody = 9999;
    FirstTown realm;
    auto& waiting = Get().delayEvents_;
    waiting.clear();
    // The opening is stored once although it is asked for twice, kNoGear is stored both times, and
    // the unknown id adds nothing: 1 + 2 + 0 = 3.
    for (int id : {kOpening, kOpening, kNoGear, kNoGear, kNobody}) ExecDelayEvent(id);
    CHECK(waiting.size() == 3);
    CHECK(waiting[0].script_ == Data::eventData.Get(kOpening).execScript);
    // An empty script is not stored; the next one is, which makes four.
    ExecDelayEvent(Ints2());
    ExecDelayEvent(Ints2{{Script::OpenFlag, 1}});
    CHECK(waiting.size() == 4);
    waiting.clear();
}

TEST_CASE("events that are due happen one after the other until one opens a screen") {
    FirstTown realm;
    std::vector<Ints2> due{{{Script::OpenFlag, 1}}, {{Script::Talk, 1}}, {{Script::OpenFlag, 2}}};
    size_t next = 0;
    // Gives the three scripts to the first three events and takes the conditions from the others.
    for (EventData& event : Data::eventData) {
        event.termScript.clear();
        if (next == due.size()) continue;
        event.termScript = {{Script::Point, Param::Wood, 0, 1}};  // always true
        event.execScript = due[next++];
    }
    Saved(SAVEI_FLAG) = 0;
    CHECK(ExecEvent());
    // The first event ran and the talk opened a screen, so bit 2 of the third event must still be
    // missing.
    CHECK(Saved(SAVEI_FLAG) == 1 << 1);
    // The open screen is shared state and would stay for later cases.
    FormManager::GetInstance().Clear();
}

TEST_CASE("of the things that came with a letter, the first one that is built is the answer") {
    constexpr int kTwoFriends = 234, kPainterComes = 235, kAcrobatComes = 236, kSnowmanFirst = 315;
    constexpr const char *kSnowman = "画家の雪だるま", *kStall = "曲芸師の屋台";
    for (bool isSnowman : {true, false}) {
        CAPTURE(isSnowman);
        FirstTown realm;
        // This is a different snowman from the painter's, so it must not count as an answer.
        realm.Build("雪だるま");  // from the lottery
        Data::eventData.Get(kTwoFriends).AddExeCount(1);
        auto build = [&](const char* thing) {
            realm.Build(thing);
            // The event runs only while its condition holds, at the moment of building, which is
            // how the order of the two things is remembered.
            if (CheckTerm(kSnowmanFirst)) ExecEvent(kSnowmanFirst);
        };
        CHECK_FALSE(CheckTerm(kSnowmanFirst));
        build(isSnowman ? kSnowman : kStall);
        // The second thing is built too, but must not change the answer.
        build(isSnowman ? kStall : kSnowman);
        int comes = CheckTerm(kPainterComes)   ? kPainterComes
                    : CheckTerm(kAcrobatComes) ? kAcrobatComes
                                               : -1;
        CHECK(comes == (isSnowman ? kPainterComes : kAcrobatComes));
    }
}
