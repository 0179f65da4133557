// Somebody with two duties does the more important one first.
#include "game/ai/duties.h"

#include "game/ai/ai_system.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/parish.h"

using namespace game;
using Human = HumanComponent;

namespace {

constexpr int kTower = MapChipData::CATEGORY_TOWER, kCarts = MapChipData::CATEGORY_CART_PARK,
              kMine = MapChipData::CATEGORY_MINE;

// Returns her state after this many updates, and whether she was in one of `states` in between.
bool HasBeen(Parish& p, std::initializer_list<int> states, int updates) {
    // An empty list matches no state, so such a call returns false and merely lets time pass. The
    // loop does not stop at the first match: the full number of updates runs, and a check of her
    // state afterwards sees it at the end of that span.
    bool was = false;
    for (int i = 0; i < updates; i++) {
        p.Live(1);
        was |= std::ranges::count(states, p.ann().ai().state) > 0;
    }
    return was;
}

// She is rested, and what she did before is over.
void Begin(Parish& p, int hour) {
    // The saved time is in seconds, so hour 8 becomes 28800.
    AppData::Saved(AppData::SAVEI_TIME) = hour * 3600;
    AISystem::WakeUpAndKeep(p.ann(), 5000);
}

}  // namespace

TEST_CASE("after research at the desk a person returns to the post") {
    Parish p;
    Begin(p, 8);
    p.Employ(p.Post(kTower));
    REQUIRE(HasBeen(p, {Human::STATE_LOOKOUT}, 400));
    p.BeginStudy();
    // The result is dropped on purpose. These 400 updates give her time to get from the tower to
    // the desk, so that the next 400 can demand that she is not on lookout at all.
    HasBeen(p, {}, 400);
    CHECK_FALSE(HasBeen(p, {Human::STATE_LOOKOUT}, 400));
    CHECK(p.ann().ai().state == Human::STATE_RESEARCHING);
    p.studies().CompleteResearch(p.studies().researches().front());
    CHECK(HasBeen(p, {Human::STATE_LOOKOUT}, 400));
}

TEST_CASE("a person with a post does not open her workshop in the morning") {
    Parish p;
    // -1 stands for no post. doctest runs the body again for each subcase with a fresh Parish, and
    // the empty "none" is needed to get a run in which this value stays.
    int post = -1;
    SUBCASE("none") {}
    SUBCASE("a tower") { post = kTower; }
    SUBCASE("a cart") { post = kCarts; }
    SUBCASE("a mine") { post = kMine; }
    // Seven hours of 3600 seconds, divided by the seconds of one update. The 150 updates below
    // pass first, so the watch ends that much after noon.
    constexpr int kUntilNoon = 7 * 3600 / AppData::FRAME_TIME;
    Begin(p, 5);
    if (post != -1) p.Employ(p.Post(post));
    HasBeen(p, {}, 150);  // until she has put down what she holds
    // Without a post the work must be seen, with one it must not. The run without a post also
    // proves that the morning is long enough for the workshop to open.
    CHECK(HasBeen(p, {Human::STATE_CRAFTING, Human::STATE_SUPPLY_MATERIAL}, kUntilNoon) ==
          (post == -1));
}

TEST_CASE("an explorer who begins a study stays at the desk until it is over") {
    Parish p;
    Begin(p, 8);
    Location hall = At(*p.town().town().townhall);
    DispatchAreaSelectSystem::SendOut(p.ann(), {hall.x, hall.y + 12});
    REQUIRE(HasBeen(p, {Human::STATE_EXPLORE}, 400));
    // The study begins while she is exploring, so it has to take her away from a duty she is
    // already doing.
    p.BeginStudy();
    HasBeen(p, {}, 400);
    REQUIRE(p.ann().ai().state == Human::STATE_RESEARCHING);
    CHECK(Ai::TaskOf(p.ann()) == Human::STATE_RESEARCHING);  // also after an interruption
    p.studies().CompleteResearch(p.studies().researches().front());
    CHECK(HasBeen(p, {Human::STATE_EXPLORE}, 400));
}

TEST_CASE("a party does not wait for hours for somebody who rests") {
    Parish p;
    constexpr int kHour = 3600 / AppData::FRAME_TIME;
    // The number of updates she may take to join. The bathing subcase raises it to two hours, the
    // other one keeps one hour.
    int within = kHour;
    Begin(p, 8);
    HasBeen(p, {}, 150);  // until she has put down what she holds
    SUBCASE("a lookout who sleeps by day") {
        p.Employ(p.Post(kTower));
        p.ann().human().awakeTimer = 0;
        // HasBeen runs all three hours even if she falls asleep at once, so the party gathers
        // after that and not at the first moment of sleep.
        REQUIRE(HasBeen(p, {Human::STATE_SLEEP}, 3 * kHour));
    }
    SUBCASE("somebody who bathes all afternoon") {
        for (int i = 0; i < 6; i++) p.Build("井戸");
        AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
        Halt(p.ann());
        p.ann().ai().priorityState = 0;
        // The state is forced, not waited for. The 20 updates and the REQUIRE below then show that
        // she keeps it, so the party really finds her busy.
        AISystem::ChangeState(p.ann(), Human::STATE_USE_OUTDOOR_FACILITY, 0);
        p.Live(20);
        REQUIRE(p.ann().ai().state == Human::STATE_USE_OUTDOOR_FACILITY);
        within = 2 * kHour;
    }
    DungeonConquest& party = *p.caves().conquests().front();
    p.Gather(party, [&] { p.caves().StartConquest(party); });
    CHECK(HasBeen(p, {Human::STATE_CONQUERING}, within));
}

TEST_CASE("somebody who is on the way to a tree finishes that before joining a party") {
    Parish p;
    Begin(p, 8);
    HasBeen(p, {}, 150);  // until she has put down what she holds
    // She enters the gather state first and then gets her steps by hand, so that she walks to a
    // cell the test knows.
    AISystem::ChangeState(p.ann(), Human::STATE_GATHER, 0);
    Halt(p.ann());
    Location hall = At(*p.town().town().townhall), tree{hall.x, hall.y + 12};
    Plan(p.ann()).Walk(tree).Wait(10);
    p.Live(2);
    REQUIRE(p.ann().ai().state == Human::STATE_GATHER);
    DungeonConquest& party = *p.caves().conquests().front();
    p.Gather(party, [&] { p.caves().StartConquest(party); });
    while (At(p.ann()) != tree && p.ann().ai().state == Human::STATE_GATHER) p.Live(1);
    // The loop ends at the tree or when she leaves the gather state, and this check tells which of
    // the two came first.
    CHECK(At(p.ann()) == tree);
    constexpr int kHour = 3600 / AppData::FRAME_TIME;
    CHECK(HasBeen(p, {Human::STATE_CONQUERING}, 3 * kHour));
}

TEST_CASE("after a party an explorer goes on from there, and does not walk home first") {
    Parish p;
    Begin(p, 8);
    // Starts at the town hall and goes down row by row until no town is found, which gives a cell
    // outside whatever the size of the town.
    Location wild = At(*p.town().town().townhall);
    while (p.world.system<TownSystem>().SearchTown(wild.x, wild.y)) wild.y++;
    DispatchAreaSelectSystem::SendOut(p.ann(), wild);
    REQUIRE(HasBeen(p, {Human::STATE_EXPLORE}, 400));
    DungeonConquest& party = *p.caves().conquests().front();
    p.Gather(party, [&] { p.caves().StartConquest(party); });
    REQUIRE(HasBeen(p, {Human::STATE_CONQUERING}, 40));
    Halt(p.ann());
    Spot at = wild;
    // She is put outside the town by hand before the party ends. From there a walk home would show
    // up as one of the three states checked below.
    p.ann().position().Set(at.x, 0, at.z);
    p.Live(1);
    p.caves().CancelConquest(party);
    CHECK_FALSE(HasBeen(p, {Human::STATE_GATHER, Human::STATE_WANDER, Human::STATE_GO_TOWN}, 100));
    CHECK(p.ann().ai().state == Human::STATE_EXPLORE);
}

TEST_CASE("a study that begins while a party waits for the scholar does not call her away") {
    Parish p;
    Begin(p, 23);
    Halt(p.ann());
    AISystem::ChangeState(p.ann(), Human::STATE_SLEEP, 0);
    p.Live(30);
    Research& study = p.studies().researches().front();
    // She is attached now, but the study starts after the party has been gathered. This order
    // makes the party the earlier duty.
    p.studies().AttachResearcher(study, p.ann());
    DungeonConquest& party = *p.caves().conquests().front();
    p.Gather(party, [&] { p.caves().StartConquest(party); });
    REQUIRE(p.studies().StartResearch(study));
    CHECK_FALSE(HasBeen(p, {Human::STATE_RESEARCHING}, 1000));
    CHECK(p.ann().ai().state == Human::STATE_CONQUERING);
    p.caves().CancelConquest(party);
    // The study was put off, not dropped: once the party is cancelled she takes it up without a
    // new order.
    CHECK(HasBeen(p, {Human::STATE_RESEARCHING}, 600));
}

TEST_CASE("somebody who carries material home and gets a tower then climbs it once") {
    Parish p;
    Begin(p, 20);
    p.ann().ai().priorityState = Human::STATE_CRAFTING;
    AISystem::ChangeState(p.ann(), Human::STATE_SUPPLY_MATERIAL, 0);
    p.Employ(p.Post(kTower));
    int climbs = 0;
    bool wasUp = false;
    for (int i = 0; i < 1000; i++) {
        p.Live(1);
        bool isUp = p.ann().position().y > 20;
        // Counts changes from low to high, not updates spent up there. Heights of 0, 25, 25, 0, 25
        // would give 2.
        climbs += isUp && !wasUp;
        wasUp = isUp;
    }
    CHECK(climbs == 1);
}
