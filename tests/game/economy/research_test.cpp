// Research from its discovery to its result, and changes of the clock during waits.
#include "game/economy/research_system.h"

#include "app/application.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/common/save_keys.h"
#include "game/data/delay_event.h"
#include "game/data/research_data.h"
#include "game/data/survey_data.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/laboratory.h"
#include "game/program/patch_system.h"
#include "game/program/realm.h"
#include "game/progress/high_speed_mode_system.h"

using namespace game;

namespace {

// Ids of research subjects. The second can be found once the first has been completed and the best
// town rank is 4, which the test of discovery checks.
constexpr int kCropRotation = 1, kSweetThings = 10;

}  // namespace

TEST_CASE("costs and time move with the level") {
    struct Case {
        Ints min, max;
        int level, cost, type, seconds;
    };
    ResearchData data;
    data.maxLevel = 10, data.minTimeSeconds = 600, data.maxTimeSeconds = 60;
    // Cost and time move in equal steps from the first level to the tenth. At level 4 three of
    // nine steps are done: 50 + 450 * 3 / 9 = 200 and 600 - 540 * 3 / 9 = 420. In the last case
    // the lowest cost is 0 and the highest is not, and the type is still 2.
    for (const Case& c : {Case{{0, 50, 0, 20, 10}, {0, 500, 0, 200, 100}, 1, 50, 2, 600},
                          Case{{0, 50, 0, 20, 10}, {0, 500, 0, 200, 100}, 4, 200, 2, 420},
                          Case{{0, 50, 0, 20, 10}, {0, 500, 0, 200, 100}, 10, 500, 2, 60},
                          Case{{0, 0}, {0, 30}, 1, 0, 2, 600}}) {
        CAPTURE(c.level);
        data.minCosts = c.min, data.maxCosts = c.max, data.minLevel = c.level;
        // NewGame starts the subject at minLevel, so setting minLevel is how a case chooses its
        // level.
        data.NewGame();
        CHECK(data.GetFirstCostType() == c.type);
        CHECK(data.GetCost(0) == c.cost);
        CHECK(data.GetTimeSeconds() == c.seconds);
    }
}

TEST_CASE("research ends if the researcher or the laboratory is taken away") {
    FirstTown realm;
    // From here on the game's time is the variable now, which the tests move themselves.
    TakeClock();
    Laboratory home(realm.world);
    auto& researches = realm.world.system<ResearchSystem>();
    Research& crops = home.Begin(kCropRotation);
    int64_t end = crops.finishTimeMs;
    CHECK(end < AppData::GetTimeMillis() + crops.data()->GetTimeMillis());  // he has the skill
    // A study that is running cannot be started again, and the attempt must not move its end.
    CHECK_FALSE(researches.StartResearch(crops));
    CHECK(crops.finishTimeMs == end);
    CHECK(researches.IsRunningResearch(home.lab));

    // The test body runs anew for each subcase, so each way to lose the researcher or the
    // laboratory meets a fresh study.
    SUBCASE("the researcher is called away") { TownSystem::DetachStaff(home.lab, 0); }
    SUBCASE("the building is removed") {
        realm.world.Send(EventType::DestructMapChips, {&home.lab}, true);
    }
    SUBCASE("the researcher leaves the realm") { AISystem::RemoveResident(home.student, {}); }
    // No event tells the research system about this one. It has to notice the missing researcher
    // by itself in the next frame.
    SUBCASE("the researcher is destroyed without an event") { home.student.Destroy(); }
    realm.Run(1);
    CHECK(crops.state == Research::None);
    // A study that was broken off does not count as completed.
    CHECK(crops.researchCount == 0);
    CHECK_FALSE(researches.SearchFacilityResearch(home.lab));
}

TEST_CASE("research goes on if the desk is removed where the researcher sits after work") {
    FirstTown realm;
    TakeClock();
    Laboratory home(realm.world);
    home.Begin(kCropRotation);
    Entity& desk = realm.Build("研究所");
    desk.facility().AssignStaff(&home.student);
    // The student now stands on the staff list of a second building too. Detaching him there must
    // leave staffId and LAB_ENTITY_ID pointing to the first laboratory, or his running study would
    // lose him.
    TownSystem::DetachStaff(desk, &home.student);
    realm.Run(1);
    CHECK(home.student.human().staffId == home.lab.id());
    CHECK(home.student.ai().bl.Get(BKL::LAB_ENTITY_ID, -1) == home.lab.id());
    CHECK(realm.world.system<ResearchSystem>().IsRunningResearch(home.lab));
}

TEST_CASE("completed research counts once, raises its subject by one level, and then rests") {
    FirstTown realm;
    IApplication app;  // the result is shown in its window
    TakeClock();
    Laboratory home(realm.world);
    auto& researches = realm.world.system<ResearchSystem>();
    int studied = 0;
    for (const ResearchData& data : Data::researchData) {
        // Subjects with a single level cannot rise and are skipped before they are counted. Of the
        // others the first three are studied; the counter runs on, but the rest are passed over.
        if (data.maxLevel < 2 || ++studied > 3) continue;
        CAPTURE(data.id);
        int level = data.level();
        Research& study = home.Begin(data.id);
        // One millisecond before the end nothing may count yet; the next step reaches the end
        // exactly.
        now = study.finishTimeMs - 1;
        realm.Run(1);
        CHECK(study.researchCount == 0);
        now++;
        realm.Run(3);
        CHECK(study.researchCount == 1);
        CHECK(data.level() == level + 1);
        CHECK_FALSE(researches.IsRunningResearch(home.lab));
        // A subject without a rest goes straight back to None. Adding its rest of 0 below then
        // changes nothing, so the same steps fit both kinds.
        CHECK((study.state == Research::Rebirth) == (data.rebirthTimeSeconds > 0));
        now += data.rebirthTimeMs();
        realm.Run(1);
        CHECK(study.state == Research::None);
    }
    // Fails if the table has no subject with two levels, since the loop would then have checked
    // nothing.
    CHECK(studied > 0);
}

TEST_CASE("a finished study frees its researcher and laboratory, also while its news waits") {
    FirstTown realm;
    IApplication app;
    TakeClock();
    Laboratory home(realm.world);
    Research& crops = home.Begin(kCropRotation);
    auto& scenes = AppData::Get().delayEvents_;
    scenes.push_back({});  // news must not interrupt it
    now = crops.finishTimeMs;
    realm.Run(1);
    // The end has come, but the count waits for the news, which is held up by the entry in
    // delayEvents_. Researcher and laboratory must be free already.
    CHECK(crops.researchCount == 0);
    CHECK(home.student.ai().priorityState == 0);
    CHECK(Ai::IsFree(home.student, Ai::kToStudy));
    // The laboratory disappears between the end of the study and its news. The result must still
    // be counted when the queue is empty again.
    realm.world.Send(EventType::DestructMapChips, {&home.lab}, true);
    scenes.clear();
    realm.Run(1);
    CHECK(crops.researchCount == 1);
}

TEST_CASE("a scholar stays at the next study while the news of the last one waits") {
    FirstTown realm;
    IApplication app;
    TakeClock();
    Laboratory home(realm.world);
    auto& scenes = AppData::Get().delayEvents_;
    scenes.push_back({});  // news must not interrupt it
    now = home.Begin(kCropRotation).finishTimeMs;
    realm.Run(1);
    // The second study begins while the first still waits for its news, so the end of the first
    // must not pull the scholar away from the second.
    home.Begin(kSweetThings);
    int atWork = 0;
    for (int i = 0; i < 100; i++) {
        realm.Run(1);
        atWork += home.student.ai().state == HumanComponent::STATE_RESEARCHING;
    }
    // Leaves some frames for the way to the laboratory, but a scholar who is sent off again and
    // again would fall below half.
    CHECK(atWork > 50);
    // The queue belongs to AppData and not to this realm, so the entry put in above is taken out
    // again.
    scenes.clear();
}

TEST_CASE("a scholar reaches a turned laboratory also if there is a fence behind it") {
    FirstTown realm;
    TakeClock();
    Laboratory home(realm.world);
    home.lab.direction().dir = Direction::UP;
    Location lab = At(home.lab);
    const MapChipData& fence = realm.Chip("丸太の防壁");
    // Both cells lie two rows above the laboratory's own cell. The student has to find a way in
    // that does not lead through them.
    for (Location behind : {Location{lab.x - 1, lab.y - 2}, Location{lab.x, lab.y - 2}})
        ChipPlaceSystem::PlaceChip(realm.world,
                                   {.xi = behind.x, .yi = behind.y, .chip = &fence, .force = true});
    home.Begin(kCropRotation);
    realm.Run(600);
    Location at = At(home.student);
    // Looks up what stands on the student's cell: after 600 frames he must be inside the
    // laboratory, not just near it.
    CHECK(MapSystem::GetMapChip(realm.world, at.x, at.y, true) == &home.lab);
}

TEST_CASE("a subject is found when its requirements are known") {
    FirstTown realm;
    auto& researches = realm.world.system<ResearchSystem>();
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 4;
    researches.CheckAndFindResearches();
    CHECK(Data::researchData.Get(kSweetThings).isUnfound());
    // Rank 4 alone was not enough. Now the other requirement is met and the rank is taken back to
    // 3, so that each one is seen to be missing once before both hold.
    researches.researches()[kCropRotation].researchCount = 1;
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 3;
    researches.CheckAndFindResearches();
    CHECK(Data::researchData.Get(kSweetThings).isUnfound());
    AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) = 4;
    researches.CheckAndFindResearches();
    CHECK(Data::researchData.Get(kSweetThings).isFound());
}

// All waits in real time: the remaining time after the game was closed.
TEST_CASE("waits continue while the game is closed, and survive a wrong clock") {
    constexpr int64_t kMinute = 60'000, kDay = 24 * 60 * kMinute, kWait = 30 * kMinute;
    FirstTown realm;
    TakeClock();
    World& world = realm.world;
    Laboratory home(world);
    struct Wait {
        const char* name;
        // Returns a reference, so the same function sets the end and reads it. It looks the place
        // up at each call, because the world is destroyed and read again in between and an old
        // reference would point to nothing.
        int64_t& (*end)(World&);
    };
    constexpr Wait kWaits[] = {
        {"a study",
         [](World& w) -> int64_t& {
             return w.system<ResearchSystem>().researches()[kCropRotation].finishTimeMs;
         }},
        {"a subject's rest",
         [](World& w) -> int64_t& {
             return w.system<ResearchSystem>().researches()[kSweetThings].rebirthFinishTimeMs;
         }},
        {"fast-forward",
         [](World& w) -> int64_t& {
             return w.system<HighSpeedModeSystem>().chargingFinishTimeMillis();
         }},
        {"a town's rank",
         [](World& w) -> int64_t& {
             return w.system<TownSystem>()
                 .currentTown()
                 ->town()
                 .townhall->facility()
                 .upgradeFinishTimeMillis;
         }},
        {"a survey",
         [](World& w) -> int64_t& {
             return w.system<SurveySystem>().runningSurveys()[0].FinishTimeMillis;
         }},
        {"a survey's rest",
         [](World&) -> int64_t& { return Data::surveyData.Get(0).cooldownFinishTimeMillis; }},
    };
    // The entry for surveys reads runningSurveys()[0], so there has to be one before the first end
    // is set.
    world.system<SurveySystem>().runningSurveys().push_back({});
    struct Closed {
        int64_t clock, left;  // change of the clock in the meantime
    };
    // A wait of 30 minutes: after 10 minutes 20 are left, after a year none. If the clock went
    // back by 30 days, the full 30 minutes remain, not 30 days more.
    for (const Closed& closed : {Closed{10 * kMinute, kWait - 10 * kMinute},
                                 Closed{-30 * kDay, kWait}, Closed{365 * kDay, 0}}) {
        CAPTURE(closed.clock);
        for (const Wait& wait : kWaits) wait.end(world) = now + kWait;
        // The save carries this date, so the gap between saving and loading is exactly
        // closed.clock.
        AppData::Saved(AppData::SAVEL_SAVEDATA_DATE) = now;
        Bytes saved = realm.Save();
        now += closed.clock;
        world.Destroy();
        ReadRealm(world, saved);
        // Has to follow the loading, since it corrects the ends that were just read.
        world.system<PatchSystem>().FollowClock();
        for (const Wait& wait : kWaits) {
            CAPTURE(wait.name);
            // An end in the past counts as nothing left, however long ago it was.
            CHECK(std::max<int64_t>(wait.end(world) - now, 0) == closed.left);
        }
        // The world was destroyed and filled from the save, so it is set up again before the next
        // change of the clock.
        world.Init();
    }
}
