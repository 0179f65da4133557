// Statements in the texts of the tables, tested in the game.
#include "game/ai/character_factories.h"
#include "game/common/save_keys.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/debug/towns.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"

using namespace game;

TEST_CASE("hurt people recover in a doctor's surgery") {
    for (bool hasSurgery : {false, true}) {
        CAPTURE(hasSurgery);
        FirstTown realm;
        const HouseData& surgery = *Data::houseData.First(
            [](const HouseData& house) { return house.category == HouseData::CATEGORY_RECOVERY; });
        const JobData& doctor =
            *Data::jobData.First([&](const JobData& job) { return surgery.CheckJob(job); });
        const Rect hall = realm.town().town().townhall->mapChipRect().ToRect();
        auto invite = [&](int job) -> Entity& {
            Entity& person = *realm.world.CreateHuman(
                {.job = job, .at = Location{hall.x + 4, hall.y + 4}, .town = &realm.town()});
            return person.AddResident({.town = &realm.town()});
        };
        constexpr int kCottage = 0, kPlot = 116;
        BuildHouse(realm.world, {.at = {hall.x - 6, hall.y - 1},
                                 .plot = kPlot,
                                 .house = hasSurgery ? surgery.id : kCottage,
                                 .owner = invite(doctor.id)});
        Entity& patient = invite(doctor.id);
        Param::SetValue(&patient, Param::HP, Param::GetMaxValue(&patient, Param::HP) / 10);
        AppData::Saved(AppData::SAVEI_TIME) = 10 * 3600;
        for (int i = 0; i < 1500 && Param::GetRate(&patient, Param::HP) < 100; i++) realm.Live(1);
        CHECK((Param::GetRate(&patient, Param::HP) == 100) == hasSurgery);
    }
}
