// The experience that a party gets after a fight.
#include "game/ai/character_factories.h"
#include "game/combat/battle_system.h"
#include "game/combat/exp_system.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/fixture/stage.h"
#include "game/program/game_save.h"
#include "game/screens/people/open.h"

namespace game {
namespace {

constexpr auto LearntOf = ExpSystem::LearntOf;

// Every call makes a new person, so no experience is carried over from an earlier round.
Entity& Newcomer() {
    return *Worlds::Instance().Main.CreateHuman({.job = 1, .at = Location{80, 80}, .level = 1});
}

}  // namespace

TEST_CASE("a party gets all its experience, however the screen closes; the defeated get none") {
    Stage stage;
    // Two prizes are for the same ability and must be added up: 100 + 50 = 150 for attack, next to
    // 7 for defense.
    const std::vector<BattlePrize> prizes = {
        {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 100},
        {.type = PrizeType::Exp, .paramId = Param::Defense, .value = 7},
        {.type = PrizeType::Exp, .paramId = Param::Attack, .value = 50}};
    // Four rounds: the screen is read to its end or closed early, and the defeated are left out or
    // included.
    for (bool patient : {true, false})
        for (bool allowWounded : {true, false}) {
            CAPTURE(patient);
            CAPTURE(allowWounded);
            Entity& fallen = Newcomer();
            Entity& fighter = Newcomer();
            // No health left is what makes this person defeated. It is set before the screen opens
            // with the party.
            Param::SetValue(&fallen, Param::HP, 0);
            int64_t attack = LearntOf(fighter, Param::Attack),
                    defense = LearntOf(fighter, Param::Defense);
            int64_t attackOfFallen = LearntOf(fallen, Param::Attack);
            stage.Open(CreateExpGet({&fallen, &fighter}, prizes, allowWounded));
            stage.Press(KEY_SELECT);
            CHECK(stage.top() != nullptr);  // there are more pages
            if (patient) {
                stage.Wait(2 * 21);
                // Cleared just before the last key, so that the reservation found afterwards comes
                // from closing the screen.
                AppData::ResetAutoSaveReservation();
                stage.Press(KEY_SELECT);
                CHECK(AppData::IsReservedAutoSave());
            } else {
                // Closes the screen while pages are left; the experience not yet shown has to
                // arrive all the same.
                AppData::PopAllSubForms();
            }
            stage.Wait();
            CHECK(stage.top() == nullptr);
            CHECK(LearntOf(fighter, Param::Attack) == attack + 150);
            CHECK(LearntOf(fighter, Param::Defense) == defense + 7);
            // A defeated member gets the same 150 as the fighter if the wounded are allowed, and
            // otherwise nothing.
            CHECK(LearntOf(fallen, Param::Attack) == attackOfFallen + (allowWounded ? 150 : 0));
        }
}

TEST_CASE("an awakening raises the maximum of every ability, a few times") {
    Stage stage;
    Entity& e = Newcomer();
    const Parameter& potential = e.parameter()[Param::Potential];
    int limit = e.parameter()[Param::Attack].maxLevel();
    // Learn returns the number of levels gained: one point below the limit gives 0, and the
    // missing point gives 1.
    CHECK(ExpSystem::Learn(e, Param::Potential, potential.maxExp() - 1) == 0);
    CHECK(ExpSystem::Learn(e, Param::Potential, 1) == 1);
    CHECK(e.parameter()[Param::Attack].maxLevel() == limit + 30);
    // Enough for far more than four levels, but with the first one the maximum of five awakenings
    // is reached. The rest is dropped, so no experience remains.
    CHECK(ExpSystem::Learn(e, Param::Potential, 100 * potential.maxExp()) == 4);
    CHECK(potential.exp() == 0);
    CHECK(ExpSystem::IsParamMax(e, Param::Potential));
    CHECK(e.parameter()[Param::Attack].maxLevel() == limit + 5 * 30);
}

}  // namespace game
