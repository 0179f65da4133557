// Wild animals come to the feed. A shepherd takes one home, and it gives its products.
#include "game/ai/ranch.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/states.h"
#include "game/common/save_keys.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/destruct_system.h"
#include "game/town/animal_system.h"

using namespace game;

namespace {

constexpr int kShepherd = 12;

struct Ranch : FirstTown {
    Ranch() { AppData::Saved(AppData::SAVEI_TIME) = 9 * 3600; }

    // Members are initialised in the order written here, after the base class that provides the
    // world and before the constructor's body. feed has to stay above shepherd, who is placed on
    // its cell.
    AnimalSystem& animals = world.system<AnimalSystem>();
    Entity& pasture = Build("牧場");
    Entity& feed = Build("動物のエサ");
    Entity& shepherd = world.CreateHuman({.job = kShepherd, .at = At(feed), .town = &town()})
                           ->AddResident({.town = &town()});

    // Without a cell this counts the animals of the whole world, with one just those that stand
    // exactly there. The type is tested because other monsters have the same component.
    int CountAnimals(std::optional<Location> at = {}) {
        int count = 0;
        for (Entity& e : world.GetSubSet(ComponentType::Monster))
            count += e.monster().data().type == MonsterData::TYPE_ANIMAL && (!at || At(e) == at);
        return count;
    }
    // Makes an animal at the feed, has the shepherd decide to capture it and runs until it is
    // kept, for 600 updates at most. The old commands are removed first, so that no earlier work
    // gets in the way. The REQUIRE after the loop tells success from running out of time.
    Entity& CatchOne() {
        Entity& animal = *animals.GenerateAnimal(At(feed), feed, false);
        shepherd.ai().RemoveAllCommands();
        REQUIRE(Ai::DecideCapturingAnimal(shepherd));
        for (int i = 0; i < 600 && !animals.IsKept(animal); i++) Run(1);
        REQUIRE(animals.IsKept(animal));
        return animal;
    }
};

}  // namespace

TEST_CASE("feed attracts three animals at once, and new ones when one has left") {
    Ranch ranch;
    AppData::Saved(AppData::SAVEI_TIME) = 13 * 3600;  // too late for the shepherd
    ranch.Run(1000);
    CHECK(ranch.CountAnimals() == 3);
    CHECK(ranch.CountAnimals(At(ranch.feed)) < 3);  // they walk about
    Entity* animal = ranch.animals.GetNearestAnimal(ranch.feed, false);
    REQUIRE(animal);
    // The same search with true finds nothing, although three animals are about.
    CHECK_FALSE(ranch.animals.GetNearestAnimal(ranch.feed, true));
    // The event goes out before Destroy, while the pointer still refers to a living entity.
    ranch.world.Send(EventType::MonsterDown, animal, nullptr);
    animal->Destroy();
    ranch.Run(101);
    CHECK(ranch.CountAnimals() == 3);
}

TEST_CASE("a caught animal lives on the pasture until all its products are used up") {
    Ranch ranch;
    ranch.feed.facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
    Entity& animal = ranch.CatchOne();
    CHECK(At(animal) == At(ranch.pasture));
    CHECK_FALSE(animal.hasInvisible());
    CHECK(Param::GetValue(&ranch.pasture, Param::Animal) == 1);
    CHECK_FALSE(DestructSystem::LostOn(ranch.world, {At(ranch.pasture)}).empty());

    // The last product comes soon.
    const MonsterData& data = animal.monster().data();
    // work2 counts the products given so far. With a maxDropCount of 3 it becomes 2, so the next
    // product is the last.
    animal.ai().work2 = data.maxDropCount - 1;
    // The value itself does not matter. It is kept in post so that the end of the test can show
    // that breeding leaves it as it was.
    int64_t post = ranch.shepherd.human().staffId = ranch.town().id();  // any post
    AISystem::ChangeState(ranch.shepherd, HumanComponent::STATE_BREEDING, 0);
    ranch.shepherd.ai().RemoveAllCommands();
    // No update has run since the change of state, so she must be assigned on entering it.
    CHECK(ranch.pasture.facility().IsAssigned(&ranch.shepherd));
    // A product takes dropTakeTimeSeconds times 20 updates, so 10 seconds make 200. The 300 on top
    // leave time for the rest.
    for (int i = 0; i < data.dropTakeTimeSeconds * 20 + 300 && IsAlive(&animal); i++) ranch.Run(1);
    CHECK_FALSE(IsAlive(&animal));
    CHECK(Param::GetValue(&ranch.pasture, Param::Animal) == 0);
    ranch.Run(5);
    CHECK_FALSE(ranch.pasture.facility().IsAssigned(&ranch.shepherd));
    CHECK(ranch.shepherd.human().staffId == post);
}

TEST_CASE("an animal that falls leaves its pasture to the next one") {
    Ranch ranch;
    Entity& animal = ranch.CatchOne();
    ranch.world.Send(EventType::MonsterDown, &animal, nullptr);
    animal.Destroy();
    // The count must be back to 0 at once, with no update in between. The second catch then shows
    // that the place can really be used again.
    CHECK(Param::GetValue(&ranch.pasture, Param::Animal) == 0);
    CHECK(At(ranch.CatchOne()) == At(ranch.pasture));
}

TEST_CASE("an animal that is carried while the game is saved belongs to no pasture yet") {
    Ranch ranch;
    Entity& animal = *ranch.animals.GenerateAnimal(At(ranch.feed), ranch.feed, false);
    Ai::CarryAnimal(ranch.shepherd, animal);
    // The animal is looked up by its id after loading, since references from before the load no
    // longer count.
    int64_t id = animal.id();
    ranch.Load(ranch.Save());
    const Entity* loaded = ranch.world.GetEntity(id);
    REQUIRE(IsAlive(loaded));
    CHECK_FALSE(ranch.world.system<AnimalSystem>().IsKept(*loaded));
}

TEST_CASE("the product of an animal is added to things of that kind in its cell") {
    Ranch ranch;
    ranch.feed.facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
    Entity& animal = ranch.CatchOne();
    const MonsterData& data = animal.monster().data();
    // No pile, a small pile and one just below kMost. In the last case the product may not fit on
    // the pile, which is why the sum below runs over all piles in the cell.
    for (int carried : {0, 5, StockComponent::kMost - 1}) {
        CAPTURE(carried);
        // Clears what the last round left, so that the sum holds nothing but this round's pile and
        // product. ToList gives a separate list, so the set is not walked while its members are
        // destroyed.
        ranch.world.DestroyEntities(ranch.world.GetSubSet(ComponentType::Material).ToList());
        if (carried)
            ranch.world.CreateMaterial(At(animal), data.dropDataId, carried).AddInvisible();
        AISystem::ChangeState(ranch.shepherd, HumanComponent::STATE_BREEDING, 0);
        ranch.shepherd.ai().RemoveAllCommands();
        // One update short of a product: for 10 seconds this is 199 of 200.
        animal.ai().work1 = data.dropTakeTimeSeconds * 20 - 1;
        int given = animal.ai().work2;
        // Stops at the first change of work2, so that a second product cannot spoil the sum.
        for (int i = 0; i < 300 && animal.ai().work2 == given; i++) ranch.Run(1);
        CHECK(animal.ai().work2 == given + 1);
        int sum = 0;
        for (const Entity& pile : ranch.world.GetSubSet(ComponentType::Material))
            if (At(pile) == At(animal)) sum += pile.stock().num;
        CHECK(sum == carried + data.dropNum);
    }
}

TEST_CASE("an animal disappears if its shepherd forgets it or its pasture is removed") {
    Ranch ranch;
    ranch.feed.facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
    Entity& dropped = *ranch.animals.GenerateAnimal(At(ranch.feed), ranch.feed, false);
    Ai::CarryAnimal(ranch.shepherd, dropped);
    ranch.Run(2);
    CHECK(IsAlive(&dropped));
    // The shepherd's memory is what ties the carried animal to somebody. It lived through two
    // updates before this, so its end must come from the forgetting.
    ranch.shepherd.ai().bl.Remove(BKL::ANIMAL_ENTITY_ID);
    ranch.Run(3);
    CHECK_FALSE(IsAlive(&dropped));

    Entity& kept = ranch.CatchOne();
    ranch.world.Send(EventType::DestructMapChips, {&ranch.pasture}, false);
    ranch.Run(2);
    CHECK_FALSE(IsAlive(&kept));

    Entity& orphan = *ranch.animals.GenerateAnimal(At(ranch.feed), ranch.feed, false);
    Ai::CarryAnimal(ranch.shepherd, orphan);
    // This case has to come last, as the fixture's shepherd is gone afterwards and CatchOne needs
    // one.
    ranch.shepherd.Destroy();
    ranch.Run(3);
    CHECK_FALSE(IsAlive(&orphan));
}

TEST_CASE("an animal that hatched in a hut is not wild after loading") {
    constexpr int kHare = 102;
    Ranch ranch;
    ranch.world.CreateAllyMonster({.id = kHare, .at = At(ranch.feed)});
    ranch.Load(ranch.Save());
    // The town hall is no more than the place from which the search starts.
    const Entity& anywhere = *ranch.town().town().townhall;
    CHECK_FALSE(ranch.world.system<AnimalSystem>().GetNearestAnimal(anywhere, false));
}

TEST_CASE("a hurt monster gets well in its hut, wherever the mouth is") {
    for (int dir : Direction::DIRECTIONS) {
        CAPTURE(dir);
        FirstTown realm;
        Entity& hut = realm.Build("モンスター小屋");
        hut.direction().dir = dir;
        Entity& ram = *realm.world.CreateAllyMonster({.id = 0, .at = At(hut)});
        ram.ai().bl.Set(BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID, hut.id());
        // The link is made on both sides: the ram remembers the id of the hut, and the hut has the
        // ram on its staff.
        hut.facility().AssignStaff(&ram);
        Param::SetValue(&ram, Param::HP, 1);
        realm.Run(6000);
        CHECK(Param::GetRate(&ram, Param::HP) > 99);
    }
}

TEST_CASE("an animal in a glass case is not caught again after loading") {
    constexpr int kFrog = 107;
    FirstTown realm;
    Location at = At(realm.Build("牧場"));
    // The case is forced onto the cell where the pasture was just built, so that the animal in it
    // stands at a pasture's place. The REQUIRE below makes sure that the case, and not the
    // pasture, is what is found there.
    ChipPlaceSystem::PlaceChip(realm.world, {.xi = at.x,
                                             .yi = at.y,
                                             .chip = &realm.Chip("ガラスケース"),
                                             .force = true,
                                             .skipConstruction = true});
    Entity& glass = *MapSystem::GetMapChip(realm.world, at.x, at.y, true);
    REQUIRE(glass.mapChip().GetData().category == MapChipData::CATEGORY_EXHIBITION_SHELF);
    CellSystem::AddChild(&glass, realm.world.CreateAnimal({.id = kFrog, .at = at}, nullptr));
    realm.Load(realm.Save());
    const Entity& anywhere = *realm.town().town().townhall;
    CHECK_FALSE(realm.world.system<AnimalSystem>().GetNearestAnimal(anywhere, true));
}
