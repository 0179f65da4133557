// A master who has left the town teaches others. A resident who moves to another town arrives
// there.
#include "game/ai/character_factories.h"
#include "game/combat/exp_system.h"
#include "game/common/save_keys.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/online/game_friend.h"
#include "game/town/inherit_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/relocation_system.h"

namespace game {
namespace {

class School : public FirstTown {
  public:
    // The resident starts at level 1 in the school's town, and callers get the entity that
    // AddResident returns.
    Entity& Settle(int job) {
        Entity& e = *world.CreateHuman({.job = job, .at = Location{150, 150}, .level = 1});
        return e.AddResident({.town = &town()});
    }
    // Retiring destroys the resident's entity, so the new master is fetched from the end of the
    // list. This holds only while there is room for another master.
    Entity& Retire(Entity& e) {
        masters().Retire(e);
        return *masters().masterHumans().back();
    }
    InheritSystem& masters() { return world.system<InheritSystem>(); }
    int residents() { return TownSystem::CountResidents(world, &town()); }
};

}  // namespace

// The master's knowledge is passed on by percentage: if known is 1000, the pupil with job 1 gains
// 1000 and the pupils with job 2 gain 700 each.
TEST_CASE("a master teaches three pupils, and pupils with the same job learn more") {
    School school;
    Entity& e = school.Settle(1);
    ExpSystem::Learn(e, Param::Attack, 1000);
    // Read before Retire, which destroys e.
    int64_t known = ExpSystem::LearntOf(e, Param::Attack);
    Entity& master = school.Retire(e);
    CHECK(IsNullOrDestroyed(&e));
    CHECK(Param::GetValue(&master, Param::Life) == -1);
    int left = 3;
    for (int job : {1, 2, 2}) {
        Entity& pupil = school.Settle(job);
        // A reference, so attack.level() below gives the level after the lesson, while the copy in
        // level keeps the one before it.
        const Parameter& attack = pupil.parameter()[Param::Attack];
        int64_t before = ExpSystem::LearntOf(pupil, Param::Attack);
        int level = attack.level();
        auto lessons = school.masters().ExecuteInherit(master, pupil);
        CHECK(ExpSystem::LearntOf(pupil, Param::Attack) ==
              before + known * (job == 1 ? 100 : 70) / 100);
        auto lesson = std::ranges::find(lessons, Param::Attack, &InheritSystem::Lesson::paramId);
        REQUIRE(lesson != lessons.end());
        CHECK(lesson->levels == attack.level() - level);
        CHECK(lesson->levels > 0);
        CHECK(Param::GetValue(&pupil, Param::InhertNum) == 1);
        // left falls to 2, 1 and 0, so the master stays in the list for two lessons and is taken
        // out by the third.
        CHECK(int(school.masters().masterHumans().size()) == (--left > 0 ? 1 : 0));
    }
    CHECK(master.isDestroyed());
}

TEST_CASE("a realm can have eight masters") {
    School school;
    for (int i = 0; i < 8; i++) school.Retire(school.Settle(1));
    Entity& ninth = school.Settle(1);
    // Called directly because school.Retire would return the eighth master here. The ninth is
    // refused and stays a resident.
    school.masters().Retire(ninth);
    CHECK(school.masters().masterHumans().size() == 8);
    CHECK(ninth.hasResident());
}

TEST_CASE("masters and residents on the way to another town are saved completely") {
    School school;
    Entity& waits = school.Settle(3);
    waits.human().name = "Ida";
    Entity& tower = school.Build("見張り台");
    // The post at the tower must be given up by the move, which the checks of staffId and
    // FLAG_LOOKOUT confirm at the end.
    TownSystem::AttachStaff(tower, &waits, 0);
    REQUIRE(waits.human().staffId == tower.id());
    waits.ai().priorityState = 0;  // she does another task at the moment
    // Counted with Ida but before the two future masters settle. They stop counting once they
    // retire, so only Ida's departure lowers the number.
    int people = school.residents();
    school.Retire(school.Settle(1)).human().name = "Old Tom";
    school.Retire(school.Settle(2)).human().name = "Old Ann";
    // MoveIn creates a new entity, so this saved id has to be carried over to it for FindHelper to
    // find her.
    AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) = waits.id();
    school.world.system<RelocationSystem>().SendAway(waits);
    CHECK(school.residents() == people - 1);

    // After loading, masters and travellers are taken from the systems' lists again, not from the
    // references made before.
    Bytes saved = school.Save();
    school.Load(saved);
    const Entities& masters = school.masters().masterHumans();
    REQUIRE(masters.size() == 2);
    CHECK(masters[0]->human().name == "Old Tom");
    CHECK(masters[1]->human().name == "Old Ann");
    // The full count of three lessons, as neither master has taught yet.
    CHECK(masters[1]->ai().bi[BKI::INHERIT_COUNT] == 3);
    CHECK(masters[1]->isDraft());

    auto& removals = school.world.system<RelocationSystem>();
    REQUIRE(removals.relocatorsCount() == 1);
    Entity& draft = *removals.relocators()[0];
    // The draft is used up: MoveIn destroys it, clears it from the list and returns the resident
    // who takes its place.
    Entity& resident = removals.MoveIn(draft, school.town());
    CHECK(draft.isDestroyed());
    CHECK(removals.relocatorsCount() == 0);
    CHECK(resident.human().name == "Ida");
    CHECK(resident.resident().town == &school.town());
    CHECK(FindHelper(school.world) == &resident);  // still the player's champion
    CHECK(resident.human().staffId == -1);
    CHECK_FALSE(resident.human().Check(HumanComponent::FLAG_LOOKOUT));
    CHECK(school.residents() == people);
    school.Live(50);
}

TEST_CASE("a friend's ruler who stays here is not the ruler of this realm") {
    School school;
    Entity& king = *OstrelSystem::GetKing(school.world);
    // This guest has the same job as the king but belongs to a friend, so a search by job alone
    // could return the wrong one.
    school.Settle(king.human().jobId).AddOwnerPlayer({.friendId = "7", .stayLife = 100});
    auto& removals = school.world.system<RelocationSystem>();
    removals.SendAway(king);
    Entity& draft = *removals.relocators()[0];
    // The king keeps the title while away as a draft, and it passes to the new entity on arrival.
    CHECK(OstrelSystem::GetKing(school.world) == &draft);
    Entity& resident = removals.MoveIn(draft, school.town());
    CHECK(OstrelSystem::GetKing(school.world) == &resident);
}

}  // namespace game
