// Parties against bosses, with interruptions.
#include <doctest/doctest.h>

#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/conquest.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/form_manager.h"
#include "game/data/area_data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/area_system.h"
#include "game/map/map_hide_system.h"

using namespace game;

namespace {

using Human = HumanComponent;

// A boss who was found, and two people on their way to him.
struct Party : FirstTown {
    // Tries the areas that have a boss until one of them opens, then works off the queue of new
    // entities by hand, before boss() asks for the first conquest. The members are entered before
    // the conquest starts, and the 20 updates let them set out without arriving.
    Party() {
        for (const AreaData& area : Data::areaData)
            if (area.boss != -1 && world.system<AreaSystem>().OpenArea(area.id)) break;
        world.system<LazyEntityCreationSystem>().Update(0);
        boss().state = BossConquest::Found;
        for (int i = 0; i < 2; i++) {
            Entity& e =
                *world.CreateHuman({.job = 1, .at = At(*town().town().townhall), .town = &town()});
            e.AddResident({.town = &town()});
            ids.push_back(e.id());
        }
        boss().memberIds = ids;
        system().StartConquest(boss());
        Run(20);
    }
    // The form manager is shared by all tests, so screens that were opened here would still be
    // there in the next one.
    ~Party() { FormManager::GetInstance().Clear(); }
    BossConquestSystem& system() { return world.system<BossConquestSystem>(); }
    // Looks up the conquest at each call. After a load or the end of a conquest an older reference
    // must not be used.
    BossConquest& boss() { return *system().conquests().at(0); }
    // Somebody is free if nothing of the conquest is left on him: he is visible, carries no mark
    // and has another state. The person must still exist.
    bool IsFree(int64_t id) {
        Entity& e = *world.GetEntity(id);
        return !e.hasInvisible() && !e.human().Check(Human::FLAG_CONQUEST) &&
               e.ai().state != Human::STATE_CONQUERING;
    }

    List<int64_t> ids;
};

}  // namespace

TEST_CASE("somebody who is late goes home, and the others fight without him") {
    Party realm;
    AIComponent& first = realm.world.GetEntity(realm.ids[0])->ai();
    first.state = Human::STATE_CONQUERING, first.phase = 2;  // he is waiting there
    realm.boss().LeaveLatecomers();
    // Only the first one was made to wait at the boss, so the second counts as late and is dropped
    // at once. The updates that follow give him time to lose his marks.
    CHECK(realm.boss().memberIds == List<int64_t>{realm.ids[0]});
    realm.Run(5);
    CHECK(realm.IsFree(realm.ids[1]));
}

TEST_CASE("if a realm is left during a fight, everybody is at home later, exactly once") {
    Party realm;
    // Counted before the first load, so that somebody who is lost or created twice shows up as a
    // different number.
    int people = realm.world.GetSubSet(ComponentType::Human).count();
    for (int64_t id : realm.ids) realm.world.GetEntity(id)->AddInvisible();
    // Each round continues with the realm that the last one loaded. That is why the people are
    // looked up by id and not kept as pointers.
    for (int state : {BossConquest::Battling, BossConquest::Victory, BossConquest::Lose}) {
        CAPTURE(state);
        realm.boss().state = state;
        realm.Load(realm.Save());
        realm.Run(60);
        CHECK(realm.boss().state == BossConquest::Found);
        CHECK(realm.world.GetSubSet(ComponentType::Human).count() == people);
        for (int64_t id : realm.ids) CHECK(realm.IsFree(id));
    }
}

TEST_CASE("a party does not wait for a dead member; after the last death the boss is free") {
    Party realm;
    // The list of members shrinks during the call itself, without an update. The state stays at
    // WaitingForMember as long as one member is left, and only the last removal sets it back to
    // Found.
    AISystem::RemoveResident(*realm.world.GetEntity(realm.ids[0]), {});
    CHECK(realm.boss().memberIds == List<int64_t>{realm.ids[1]});
    CHECK(realm.boss().state == BossConquest::WaitingForMember);
    AISystem::RemoveResident(*realm.world.GetEntity(realm.ids[1]), {});
    CHECK(realm.boss().state == BossConquest::Found);
}

TEST_CASE("if an area is won without a fight, nobody waits for its boss any more") {
    Party realm;
    REQUIRE(realm.world.system<AreaSystem>().CompleteArea(realm.boss().areaDataId, false));
    realm.Run(60);
    // The conquest itself is gone here, so boss() must not be called any more.
    CHECK(realm.system().conquests().empty());
    for (int64_t id : realm.ids) CHECK(realm.IsFree(id));
}

TEST_CASE("a party that has arrived fights, also if the realm was closed on the way to the boss") {
    Party realm;
    for (int64_t id : realm.ids) {
        AIComponent& ai = realm.world.GetEntity(id)->ai();
        // Without this the walk to the boss would still be among his commands, although the state
        // says that he is there.
        ai.RemoveAllCommands();
        ai.state = Human::STATE_CONQUERING, ai.phase = 2;
    }
    realm.Load(realm.Save());
    realm.Run(1);
    CHECK(realm.boss().state == BossConquest::Battling);
}

TEST_CASE("a battle that is started while the camera moves there takes place only once") {
    Party realm;
    realm.system().StartBossBattle(realm.boss());
    const auto& forms = FormManager::GetInstance().EnumerateForms();
    size_t screens = forms.size();
    REQUIRE(screens > 0);
    // The first call has opened a screen. The second one finds the same battle and must not add
    // another.
    realm.system().StartBossBattle(realm.boss());
    CHECK(forms.size() == screens);
}

TEST_CASE("a party is saved with its ids, also those of unknown people") {
    Party realm;
    Entity *first = realm.world.GetEntity(realm.ids[0]),
           *last = realm.world.GetEntity(realm.ids[1]);
    // No person has the id 1 << 30. EnumerateMembers keeps a null in its place, so positions match
    // those of memberIds and callers have to check for null, while Members leaves the gap out.
    realm.boss().memberIds = {first->id(), 1 << 30, last->id()};
    CHECK(realm.boss().EnumerateMembers() == Entities{first, nullptr, last});
    CHECK(realm.boss().Members() == Entities{first, last});
}

TEST_CASE("in an area that was closed again, the boss and all chests have to be found again") {
    Party realm;
    const Entity& boss = *realm.boss().boss();
    auto& areas = realm.world.system<AreaSystem>();
    Index area = areas.AreaIndexOfContains(At(boss).x, At(boss).y);
    for (int y = At(boss).y - 2; y <= At(boss).y + 2; y++)
        for (int x = At(boss).x - 2; x <= At(boss).x + 2; x++)
            AreaSystem::ToTerritory(realm.world, x, y, 0);
    int loose = Data::treasureData.First([](const TreasureData& d) { return !d.isSpecial(); })->id;
    for (int i = 0; i < 5; i++) ThrowOut(realm.world.CreateTreasure(At(boss), loose));  // prizes
    // The conquest ends first, which leaves the boss found. The 60 updates let the chests land
    // before the area is closed.
    realm.system().CancelConquest(realm.boss());
    REQUIRE(realm.system().IsFound(boss));
    realm.Run(60);
    REQUIRE(areas.CloseArea(realm.boss().areaDataId));
    CHECK_FALSE(realm.system().IsFound(boss));
    // Only chests in the area of the boss count. The second pair of parentheses is needed because
    // doctest cannot take an expression with || apart.
    for (const Entity& chest : realm.world.GetSubSet(ComponentType::Treasure))
        if (areas.AreaIndexOfContains(At(chest).x, At(chest).y) == area)
            CHECK((chest.hasColor() || MapHideSystem::Covers(chest)));
}
