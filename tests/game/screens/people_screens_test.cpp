// Screens for new residents, lodgers, masters and rewards.
#include <thread>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/combat/dispatch_system.h"
#include "game/common/save_keys.h"
#include "game/data/collection_data.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/debug/towns.h"
#include "game/economy/grant.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/economy/research_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/overlaps.h"
#include "game/fixture/stage.h"
#include "game/map/land_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/town/open.h"
#include "game/screens/use_item.h"
#include "game/town/inherit_system.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/promotion.h"
#include "game/town/relocation_system.h"

namespace game {

// Tries the cells of the map row by row and returns the first corner at which a plot of 4 by 4
// cells is allowed. Cell 157, for example, is x 1 and y 1. Buildings placed earlier change the
// result, so call it right before the plot is used.
static Location FindRoomForPlot(World& world) {
    for (int cell = 0; cell < 156 * 156; cell++) {
        Location at{cell % 156, cell / 156};
        if (world.system<LandPlaceSystem>().CheckPlace(
                CellUtil::GetRange(at.x, at.y, 4, 4, Direction::DOWN)))
            return at;
    }
    // This ends the test case; the return below only completes the function.
    FAIL("no room for a plot");
    return {};
}

TEST_CASE("a new resident costs one right, and an unused candidate is removed") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    // Makes the jobs known, so that the carpenter is on the list of choices.
    for (JobData& job : Data::jobData) job.Find(false);
    auto people = [&] { return world.GetSubSet(ComponentType::Human).ToList().size(); };
    // One person is there as soon as the hall stands, so the later counts start from one.
    REQUIRE(people() == 1);

    stage.Open(CreateNewResidentSelect(&town));
    stage.Tap("Carpenter");
    JobData* carpenter = nullptr;
    for (JobData& job : Data::jobData)
        if (job.name == "Carpenter") carpenter = &job;
    REQUIRE(carpenter);
    // Takes more rights than the job has. The number stops at zero, so the single right added
    // further down is enough to hire somebody.
    carpenter->SubRecruitChance(99);
    stage.Tap("Join us");
    CHECK(stage.top()->type_ != TYPE_NEW_RESIDENT);  // a message says that there is no right left
    AppData::PopAllSubForms();
    stage.Wait();

    carpenter->AddRecruitChance(1);
    stage.Open(CreateNewResidentSelect(&town));
    CHECK_FALSE(stage.Shows("Find jobs"));  // there are no ships yet
    AppData::SetStartFlag(AppData::GachaStart, true);
    // The screen is already open when the flag changes, and the button must appear without opening
    // it again.
    stage.Wait();
    stage.Tap("Find jobs");
    CHECK(stage.top()->type_ == TYPE_GACHA_COUNT_SELECT);
    stage.top()->Pop();
    stage.Wait();
    stage.Tap("Carpenter");
    stage.Press(KEY_SELECT);
    REQUIRE(stage.top()->type_ == TYPE_NEW_RESIDENT);
    // The candidate is on the screen but does not count as a person of the world until hired.
    CHECK(people() == 1);
    stage.Tap("Hire!");
    CHECK(people() == 1);  // as if by the second tap of a double tap
    // The pause that guards against a double tap is measured in real time, so the test really has
    // to sleep.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    stage.Tap("Hire!");
    CHECK(stage.Shows("Carpenter, has moved in!"));
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(stage.top() == nullptr);
    // The one right is used up, and the town has exactly one carpenter more.
    CHECK(carpenter->stock() == 0);
    CHECK(people() == 2);
    CHECK(TownSystem::CountWorkers(world, &town, *carpenter) == 1);
}

TEST_CASE("the widest name of a ruler stays in its place") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity* king = OstrelSystem::GetKing(world);
    PromoteKing(*king);  // a "Great ruler" leaves less room
    // The name is kept both in the person and in the saved data. Both get the widest text, so it
    // does not matter which one a screen reads.
    king->human().name = AppData::Saved(AppData::SAVES_NAME) = std::string(14, 'W');
    AppData::SetStartFlag(AppData::ArenaStart, true);
    for (const SubFormRef& screen :
         {CreateMenu(), CreateResidentProfile(king), CreateLandSetting(king, nullptr)}) {
        stage.Open(screen);
        // Reports the overlap and goes on, so one run shows the problems of all three screens.
        for (const Overlap& overlap : FindOverlaps()) FAIL_CHECK(overlap.what);
        // Other texts may be cut; this check is only about the name.
        for (const auto& drawn : Graphics::GetDrawnTexts())
            if (drawn.text.starts_with("WW")) CHECK_FALSE(drawn.isCut);
    }
}

// A bed needs a free place in the house.
TEST_CASE("a house has a limited number of lodgers") {
    for (int house : {0, 1}) {  // a cottage has room for a lodger, the ruler's house has none
        Stage stage;
        World& world = Worlds::Instance().Main;
        for (int hall = 0; hall < 2; hall++) Build(world, "Town hall");
        Entity& town = *world.system<TownSystem>().currentTown();
        // Names are set because the list is operated by tapping them.
        auto settle = [&](const char* name) -> Entity& {
            Entity& e = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
            e.human().name = name;
            return e.AddResident({.town = &town});
        };
        Entity &owner = settle("Ada"), &guest = settle("Ida");
        // Searched anew in each round, because the stage and its world are new as well.
        Location corner = FindRoomForPlot(world);
        Entity& land =
            BuildHouse(world, {.at = corner, .plot = 115, .house = house, .owner = owner});
        const MapChipData& chip = ChipCalled("Lodger's bed");
        // The bed goes to a cell inside the plot: two to the right of the corner and one further
        // in y.
        Location nook{corner.x + 2, corner.y + 1};
        ChipPlaceSystem::PlaceChip(world, {.xi = nook.x, .yi = nook.y, .chip = &chip});
        // The list needs the entity of the bed, which exists only after the chip was placed.
        Entity& bed = *MapSystem::GetMapChip(world, nook.x, nook.y, true);
        stage.Open(CreateResidentList(
            {.mode = RESIDENT_LIST_MODE_LODGER_SELECT, .land = &land, .facility = &bed}));
        stage.Tap("Ida");
        bool hasRoom = house == 0;
        // The guest and the bed must agree. If only one of them changed, a person would live in a
        // house without a bed, or a bed would be taken by nobody.
        CHECK(guest.resident().isLivingHouse() == hasRoom);
        CHECK(bed.facility().AnyStaff() == hasRoom);
    }
}

TEST_CASE("a move to another town needs a confirmation if the person's house is removed") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    for (int hall = 0; hall < 2; hall++) Build(world, "Town hall");
    Entity& town = *world.system<TownSystem>().currentTown();
    // The person without a house comes first and leaves at once, so the second round begins with
    // nobody left over from it.
    for (bool owns : {false, true}) {
        CAPTURE(owns);
        Entity& mover = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
        mover.AddResident({.town = &town});
        if (owns)
            BuildHouse(world,
                       {.at = FindRoomForPlot(world), .plot = 115, .house = 0, .owner = mover});
        stage.Open(CreateResidentProfile(&mover, {.ctrl = RESIDENT_CTRL_RELOCATION}));
        stage.Tap("Confirm");
        CHECK(stage.Shows("The house is pulled down.") == owns);
        // A house owner must still be there while the question is open. Without a house the tap on
        // Confirm is already the move.
        CHECK(IsAlive(&mover) == owns);
        if (owns) stage.Tap("Yes");
        // The entity is gone after the move in both rounds, so it must not be used any more.
        CHECK_FALSE(IsAlive(&mover));
    }
}

TEST_CASE("a town calls somebody who has left another one") {
    constexpr int kForTown = 1;
    Stage stage;
    World& world = Worlds::Instance().Main;
    for (int hall = 0; hall < 2; hall++) Build(world, "Town hall");
    const Entities& towns = world.system<TownSystem>().towns();
    Entity& mover = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = towns[0]});
    mover.AddResident({.town = towns[0]});
    mover.human().name = "Ida";
    // From here on the person belongs to no town and waits to be called.
    world.system<RelocationSystem>().SendAway(mover);
    stage.Open(CreateRelocationSelect(kForTown, towns[1]));
    stage.Tap("Ida");
    stage.Tap("Ida");  // the first touch only chooses the place
    stage.Tap("Confirm");
    // The person is looked up again through the new town and recognised by name, because the old
    // entity does not survive a move.
    Entities people = TownSystem::GetResidents(world, towns[1]);
    REQUIRE(people.size() == 1);
    CHECK(people[0]->human().name == "Ida");
}

TEST_CASE("the question before a goodbye names a piece that is lost with the house") {
    constexpr int kFishHouse = 16;
    Stage stage;
    World& world = Worlds::Instance().Main;
    for (int hall = 0; hall < 2; hall++) Build(world, "Town hall");
    Entity& town = *world.system<TownSystem>().currentTown();
    Entity& keeper = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
    keeper.AddResident({.town = &town});
    Entity& house = BuildHouse(
        world, {.at = FindRoomForPlot(world), .plot = 115, .house = kFishHouse, .owner = keeper});
    // The house itself brings the glass case. If this kind of house had none, at(0) would throw
    // and the test would stop here.
    Entity& glass = *LandSystem::GetMapChips(house, {MapChipData::CATEGORY_EXHIBITION_SHELF}).at(0);
    const CollectionData& fish = *Data::collectionData.begin();
    // The piece becomes a child of the glass case. That link is how the case can show it and how
    // the goodbye can tell that it goes with the house.
    CellSystem::AddChild(&glass,
                         &world.CreateProduct(At(glass), DataTypes::Collection, fish.id, 1));
    stage.Open(CreateFacilityInfo(&glass));
    // Shows first that the piece is really on display, so that the question below has something to
    // name.
    CHECK(stage.Shows("On show"));
    CHECK(stage.Shows(fish.name));
    AppData::PopAllSubForms();
    stage.Open(CreateResidentMenu(&keeper));
    stage.Tap("Say goodbye");
    CHECK(stage.Shows("House and " + fish.name + " are lost, too."));
}

TEST_CASE("people who leave take the study with them for which the town has paid") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    auto& researches = world.system<ResearchSystem>();
    Entity& scholar = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
    scholar.AddResident({.town = &town});
    // The goodbye mentions a study only if there is one, so the scholar is tied to the first
    // research.
    researches.AttachResearcher(researches.researches()[0], scholar);
    stage.Open(CreateResidentMenu(&scholar));
    stage.Tap("Say goodbye");
    CHECK(stage.Shows("The study is lost, too."));
}

TEST_CASE("an explorer who is called home disappears from the list of the place") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    auto& dispatchs = world.system<DispatchSystem>();
    for (const char* name : {"Ida", "Tom"}) {
        Entity& e = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
        e.AddResident({.town = &town});
        e.human().name = name;
        // Marks the person as travelling, to match the entry that the dispatch system gets in the
        // next step.
        e.human().FlagOn(HumanComponent::FLAG_DISPATCH);
        // Both go to the same place and therefore share one dispatch.
        dispatchs.AddExplorer(5, 6, e);
    }
    // The screen gets a copy of the dispatch. After Ida is called home it has to follow the
    // system's data, or it would go on showing both.
    stage.Open(CreateResidentList(
        {.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT,
         .dispatch = std::make_shared<Dispatch>(*dispatchs.SearchDispatch(5, 6))}));
    CHECK(stage.Shows("2 exploring here"));
    stage.Tap("Ida");
    stage.Tap("Come home");
    // The number and the names are checked, since either could stay behind alone.
    CHECK(stage.Shows("1 exploring here"));
    CHECK(stage.Shows("Tom"));
    CHECK_FALSE(stage.Shows("Ida"));
}

TEST_CASE("the list of explorers sends on those of its town who wait outside") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    for (int hall = 0; hall < 2; hall++) Build(world, "Town hall");
    auto& towns = world.system<TownSystem>();
    auto& dispatchs = world.system<DispatchSystem>();
    // One explorer from each town waits, at x 5 and x 80, so the places are different and the two
    // cannot be mixed up.
    for (int town : {0, 1}) {
        Entity* home = towns.towns()[town];
        Entity& e = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = home});
        e.AddResident({.town = home});
        // The second flag means that the explorer has stopped and waits for an order.
        e.human().FlagOn(HumanComponent::FLAG_DISPATCH | HumanComponent::FLAG_EXPLORE_SUSPENDED);
        dispatchs.AddExplorer(5 + 75 * town, 6, e);
    }
    // Filled up, so that a lack of stamina cannot be the reason why somebody stays.
    AppData::AddStamina(AppData::GetMaxStamina());
    // The list works for the current town, which is the second one here.
    towns.SetCurrentTown(1);
    // No dispatch is given, so the list is not bound to a single place.
    stage.Open(CreateResidentList({.mode = RESIDENT_LIST_MODE_EXPLORER_SELECT}));
    stage.Tap("All go on");
    CHECK(stage.Shows("Everybody from " + towns.towns()[1]->town().name));
    stage.Tap("Go on");
    stage.Wait();
    // The explorer of the other town must still wait; an order for one town does not reach the
    // other.
    CHECK(dispatchs.SearchSuspendedExplorers(towns.towns()[0]).size() == 1);
    CHECK(dispatchs.SearchSuspendedExplorers(towns.towns()[1]).empty());
    // Nobody of this town waits any longer, so the button has to disappear.
    CHECK_FALSE(stage.Shows("All go on"));
}

// Each call builds another town hall, so a test calls this once and keeps the person.
static Entity& SettleSomebody(World& world) {
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    Entity& person = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
    person.AddResident({.town = &town});
    return person;
}

TEST_CASE("a person is a master before the message says so, even if the player leaves then") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    stage.Open(CreateResidentProfile(&SettleSomebody(world), {.ctrl = RESIDENT_CTRL_MASTER}));
    stage.Tap("Retire");
    stage.Tap("Yes");
    // The message has to be open at this point, or leaving would test nothing.
    REQUIRE(stage.Shows("Done!"));
    stage.Leave();
    // The change was made before the message, so leaving in the middle of it loses nothing.
    CHECK(world.system<InheritSystem>().masterHumans().size() == 1);
}

TEST_CASE("a touch on the skills of somebody does not use an item") {
    Stage stage;
    stage.Open(CreateResidentProfile(
        &SettleSomebody(Worlds::Instance().Main),
        {.ctrl = RESIDENT_CTRL_ITEM_SELECT, .itemId = (*Data::itemData.begin()).id, .amount = 1}));
    // The free place belongs to the skills in the profile. Tapping it must not count as choosing
    // this person for the item.
    stage.Tap("Free place");
    // The button is still offered, so the item is not used yet.
    CHECK(stage.Shows("Use it"));
}

TEST_CASE("the window after using something says what it did") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& ida = SettleSomebody(world);
    ida.human().name = "Ida";
    // The tea gives 90 percent of the maximum. The product is formed before the division, because
    // with whole numbers 90 / 100 would be 0.
    int vim = Param::GetMaxValue(&ida, Param::Energy) * 90 / 100;
    const struct {
        const char* item;
        Entity* whom;
        // The tea text uses one number twice: the energy starts at zero, so the gain and the new
        // value are equal.
        std::string says;
    } cases[] = {{"Flask of tea", &ida, fmt::format("Ida: Vim +{0}, now {0}", vim)},
                 {"Big kettle", nullptr, "More HP for 1 person"},
                 {"Brass band", nullptr, "Everybody marches"}};
    for (const auto& c : cases) {
        CAPTURE(c.item);
        ItemData& item =
            Deref(Data::itemData.First([&](const ItemData& i) { return i.name == c.item; }));
        item.AddStock(1);
        // Set back for each row, because an item can only report a gain if there is something to
        // fill. HP 1 leaves the person alive but in need of the kettle.
        Param::SetValue(&ida, Param::Energy, 0);
        Param::SetValue(&ida, Param::HP, 1);
        // The person is null for the items that work without choosing somebody.
        UseItem(world, item.id, 1, c.whom);
        stage.Wait(60);
        CHECK(stage.Shows(c.says));
        stage.Leave();
    }
}

TEST_CASE("a reward is given once, however its screen closes") {
    Stage stage;
    auto coins = [] { return MyCoin::GetInstance().GetCoin(); };
    int before = coins();
    // The same gain is used for both screens, so each of them has to add five coins.
    const Gain gain{.kind = GetEventType::Coin, .num = 5, .message = 2};

    stage.Open(CreateGetEvent(gain));
    stage.Press(KEY_SELECT);  // too early
    // The first key press must neither pay nor close the screen.
    CHECK(coins() == before);
    stage.Wait(45);
    stage.Press(KEY_SELECT);
    stage.Wait();
    // Exactly five: paying on the key press and again on closing would give ten.
    CHECK(coins() == before + 5);
    CHECK(stage.top() == nullptr);

    stage.Open(CreateGetEvent(gain));
    // Closes the screen without any key press, and the coins must come all the same.
    AppData::PopAllSubForms();
    stage.Wait();
    // Ten in total are the five from the first screen and the five from this one.
    CHECK(coins() == before + 10);
}

}  // namespace game
