// Screens for research and fast-forward.
#include "base/coordinate.h"
#include "base/deref.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/house_data.h"
#include "game/data/param.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/laboratory.h"
#include "game/fixture/stage.h"
#include "game/progress/event_scripts.h"
#include "game/progress/high_speed_mode_system.h"
#include "game/screens/open.h"
#include "game/screens/town/open.h"
#include "game/town/land_system.h"
#include "game/view/button_ids.h"

using namespace game;

namespace {

// A student in the laboratory of a town. Tests set the time with `now`.
struct Studies {
    Stage stage;
    // Members are built in the order of their declaration: the stage first, then the world with
    // its town, then the laboratory, which needs that world. Keep this order when adding members.
    World& world = Found();
    Laboratory home{world, "Laboratory"};

    static World& Found() {
        TakeClock();
        Build(Worlds::Instance().Main, "Town hall");
        return Worlds::Instance().Main;
    }
};

}  // namespace

TEST_CASE_FIXTURE(Studies, "research is prepared, paid, started and finished on its screen") {
    Research& crops = home.Study(1);
    auto has = [&](int type, int amount) {
        AppData::SubPoint(type, AppData::GetPoint(type));
        AppData::AddPoint(type, amount);
    };

    home.student.human().FlagOn(HumanComponent::FLAG_CONQUEST);  // the person is away with a party
    stage.Open(CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL));
    stage.Tap("Crop rotation");
    CHECK(stage.Shows("Off to a fight"));
    stage.Leave();
    home.student.human().FlagOff(HumanComponent::FLAG_CONQUEST);

    auto& towns = world.system<TownSystem>();
    Build(world, "Town hall");
    // Makes another town the current one, so the check below proves that choosing the student
    // switches back to the student's own town.
    towns.SetCurrentTown(1);
    stage.Open(CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL));
    stage.Tap("Crop rotation");
    CHECK(stage.Shows(home.student.resident().town->town().name));
    stage.Tap("Ida");
    CHECK(crops.state == Research::PreparingPoints);
    CHECK(towns.currentTown() == home.student.resident().town);  // it pays
    struct Press {
        int grass;  // grass of the town
        const char* shown;
        int paid, left;
    };
    // The stock goes in up to the need of 20: 12 are paid at once, an empty stock adds nothing,
    // and of 15 just the missing 8 are taken, which leaves 7.
    for (const Press& press :
         {Press{12, "0/20", 12, 0}, Press{0, "12/20", 12, 0}, Press{15, "12/20", 20, 7}}) {
        has(Param::Grass, press.grass);
        stage.Wait(1);
        stage.Tap(press.shown);
        CHECK((*crops.points)[0] == press.paid);
        CHECK(AppData::GetPoint(Param::Grass) == press.left);
    }
    CHECK(crops.state == Research::PreparingPoints);
    has(Param::Food, 30);
    stage.Tap("0/30");
    CHECK(crops.state == Research::Startable);
    stage.Wait(1);
    // Kept from before the start, because the duration shown here is compared below with the time
    // that really runs.
    std::string shown = stage.Texts();
    stage.Tap("Crop rotation");  // a fast second tap does not begin it
    CHECK(crops.state == Research::Startable);
    now += 2000;
    stage.Wait(1);
    stage.Tap("Crop rotation");
    CHECK(crops.state == Research::Running);
    // The test has not moved the clock since the start, so this is the full duration. 125 seconds
    // would be looked for as " 2:05 ".
    int64_t seconds = crops.remainingTimeSeconds();
    CHECK(shown.find(fmt::format(" {}:{:02} ", seconds / 60, seconds % 60)) != shown.npos);
    CHECK(home.student.ai().priorityState == HumanComponent::STATE_RESEARCHING);

    now = crops.finishTimeMs;
    stage.Wait();
    CHECK(crops.researchCount == 1);
    CHECK(stage.Shows("It works!"));
    for (int i = 0; i < 8; i++) {  // closes the messages
        stage.Press(KEY_SELECT);
        stage.Wait(50);
    }
    CHECK(ChipCalled("Cabbage patch").isFound());
    CHECK(ChipCalled("Carrot patch").isFound());
    CHECK_FALSE(stage.Shows("Crop rotation"));  // finished research is not offered again
}

TEST_CASE_FIXTURE(Studies, "a tap on a laboratory that is done tells the result at once") {
    Research& study = home.Begin(1);
    const MapComponent& map = world.map();
    const Location at = At(home.lab);
    auto tap = [&] {
        world.Send(EventType::CameraTouchClick,
                   Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ));
    };
    // Gives the system one update before the count is read, so that each check sees what the clock
    // or a tap has led to.
    auto counted = [&] {
        world.system<ResearchSystem>().Update(0);
        return study.researchCount;
    };
    tap();
    CHECK(counted() == 0);
    // The early tap is not remembered: when the time is over, the count stays at 0 until the
    // laboratory is tapped again.
    now = study.finishTimeMs;
    CHECK(counted() == 0);  // the town is busy
    tap();
    CHECK(counted() == 1);
}

TEST_CASE_FIXTURE(Studies,
                  "while others study, the screen names a scholar for an empty laboratory") {
    home.Begin(1);
    Entity& idle = world.CreateHuman({.job = 39, .at = Location{150, 150}, .town = &home.town})
                       ->AddResident({.town = &home.town});
    idle.human().name = "Odd";
    home.Study(2).data()->Find(false);
    auto shows = [&](std::string_view text) {
        stage.Open(CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL));
        stage.Tap(home.Study(2).data()->name);
        return stage.Shows(text);
    };
    CHECK(shows("no laboratory to spare"));
    // The new laboratory is the one difference between the two checks, so it alone turns the
    // refusal into a line about Odd, who is free while the fixture's student is busy.
    Build(world, "Laboratory");
    CHECK(shows("Odd needs"));
}

TEST_CASE_FIXTURE(Studies, "the description of research fits above the list of people") {
    stage.Open(CreateResearchSelect(RESEARCH_ORDER_MODE_NORMAL));
    // Takes the longest text among the subjects that are visible now, as it needs the most room.
    // If none is visible, the pointer stays null and REQUIRE ends the test before it is used.
    const ResearchData* longest = nullptr;  // on the first page
    for (const ResearchData& study : Data::researchData)
        if (stage.Shows(study.name) && (!longest || study.explain.size() > longest->explain.size()))
            longest = &study;
    REQUIRE(longest);
    stage.Tap(longest->name);
    CHECK_FALSE(stage.Drawn(longest->explain.substr(0, 8)).isCut);
}

TEST_CASE("an event can add a research subject, which is shown once") {
    constexpr int kPillows = 69;
    Stage stage;
    // Runs the same script twice in one game. The second time the subject is already known, so its
    // message must not appear.
    for (bool isNew : {true, false}) {
        AppData::ExecuteScript(Ints{Script::FindResearch, kPillows});
        stage.Wait(70);
        CHECK(stage.Shows("How high a pillow") == isNew);
        stage.Leave();
    }
}

TEST_CASE("fast-forward works until its gauge is empty, and the gauge fills by the real clock") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    TakeClock();
    AppData::SetStartFlag(AppData::HighSpeed, true);
    auto& fast = world.system<HighSpeedModeSystem>();
    auto speed = [] { return AppData::Saved(AppData::SYSSAVEI_GAME_SPEED); };
    auto hold = [&](int frames) {
        fast.OnButtonDown();
        for (int i = 0; i < frames; i++) fast.Update(0);
    };
    hold(1000);
    CHECK(speed() == AppData::GAME_SPEED_HIGH_SPEED);
    CHECK(fast.rate() == 50);
    // Ends the high speed although no release was reported. The gauge keeps what is left, so the
    // next hold goes on from 50.
    fast.LateUpdate();  // another screen got the release of the button
    CHECK(speed() == AppData::GAME_SPEED_NORMAL);
    CHECK(fast.rate() == 50);
    hold(981);
    CHECK(speed() == AppData::GAME_SPEED_NORMAL);
    CHECK(fast.state() == HighSpeedModeSystem::STATE_CHARGING);
    CHECK(fast.GetRecoveryCost() == 33);

    // The refill follows the clock, since Update gets 0 as its time. The two holds lasted 1000 +
    // 981 = 1981 frames, and the two steps of the clock add up to 1981 seconds, after which the
    // gauge is full again.
    now += 1'000'000;
    fast.Update(0);
    CHECK(fast.rate() == 50);
    // A press during the refill brings up the offer to fill the gauge.
    hold(1);
    stage.Wait();
    CHECK(stage.Shows("Fill it up again"));
    now += 981'000;
    fast.Update(0);
    CHECK(fast.state() == HighSpeedModeSystem::STATE_IDLING);
    CHECK(fast.rate() == 100);
}

// This must work however the player leaves the screens that show the result.
TEST_CASE("the results of research can be built") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& researches = world.system<ResearchSystem>();
    int brought = 0;
    for (Research& research : researches.researches()) {
        CAPTURE(research.data()->name);
        // Read before the completion, which raises the level by one up to the maximum: 1 of 3
        // becomes 2, 3 of 3 stays 3.
        int level = research.data()->level(), most = research.data()->maxLevel;
        research.state = Research::Running;
        researches.CompleteResearch(research);
        CHECK(research.data()->level() == std::min(level + 1, most));
        stage.Wait(1);
        // Drops the result screens without a key press, so what the research brings must not
        // depend on one.
        AppData::PopAllSubForms();
        stage.Wait(1);
        // The first number of a line is the command, and for these two commands the second is the
        // id of what it brings. Lines with other commands are passed over.
        for (const Ints& line : research.data()->effectScript) {
            if (line[0] == Script::Building) {
                CHECK(Data::mapChipData.Get(line[1]).isFound());
                brought++;
            } else if (line[0] == Script::House) {
                CHECK(Data::houseData.Get(line[1]).isFound());
                brought++;
            }
        }
    }
    // Without this, scripts that bring no buildings at all would pass unnoticed.
    CHECK(brought > 40);
}

TEST_CASE_FIXTURE(Studies, "removing a plot needs a confirmation while its owner does research") {
    home.Begin(1);
    HouseData* house = Data::houseData.First(
        [](const HouseData& data) { return data.category == HouseData::CATEGORY_RESEARCH; });
    Entity& land = world.CreateEntity().AddLand(
        {.houseId = Deref(house).id, .xi = 20, .yi = 20, .width = 3, .height = 3});
    land.land().SetOwner(&home.student);
    const MapComponent& map = world.map();
    world.Send(EventType::CameraTouchClick,
               Coordinate::CellLocationToIsometric(21, 21, map.stepX, map.stepZ));
    // The menu below has to act on this plot, so the test stops here if the tap has not selected
    // it.
    REQUIRE(world.system<LandSystem>().GetLastSelectLand() == &land);

    // Reports whether the question came up and closes it unanswered, so the plot is still there
    // for the second call.
    auto asks = [&] {
        stage.Open(CreateSubMenu({.ids = {SubMenuIds::LandDestroy}}));
        stage.Tap("Remove land");
        bool question = stage.Shows("Give up this plot?");
        AppData::PopAllSubForms();
        stage.Wait();
        return question;
    };
    CHECK(asks());  // the owner does research in the laboratory
    // Without this entry the owner no longer counts as busy in the laboratory, and the question is
    // left out.
    home.student.ai().bl.Remove(BKL::LAB_ENTITY_ID);
    CHECK_FALSE(asks());
}

TEST_CASE_FIXTURE(Studies, "research stops only after the player has confirmed it") {
    const Research& study = home.Begin(1);
    stage.Open(CreateStaffAssignForm(&home.lab));
    // The checks at the top of the second round prove that No has changed nothing.
    for (const char* answer : {"No", "Yes"}) {
        CHECK(study.state == Research::Running);
        CHECK(home.lab.facility().AnyStaff());
        stage.Tap("Stand down");
        stage.Tap(answer);
    }
    CHECK(study.state == Research::None);
    CHECK(home.lab.facility().NotAnyStaff());
}
