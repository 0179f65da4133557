// Statements in the texts of the tables, tested in the game.
#include "game/ai/character_factories.h"
#include "game/ai/choices.h"
#include "game/common/save_keys.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/debug/towns.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"

using namespace game;

// Compares what a building offers at each level with the next one. Any difference is enough, also
// a smaller number or a longer list of lessons.
TEST_CASE("every level that one can pay for brings something") {
    Realm realm;
    for (const MapChipData& chip : Data::mapChipData) {
        FacilityData& kind = chip.facilityData();
        bool callsVisitors = chip.category == MapChipData::CATEGORY_GATE ||
                             chip.category == MapChipData::CATEGORY_AIR_DEPOT;
        // The address is compared because chips without a facility share one null record. Town
        // halls and kinds that cannot gain levels are left out as well, since there is no level to
        // pay for or it brings something not measured here.
        if (&kind == &FacilityData::nullData() || chip.IsTownHall() || callsVisitors ||
            kind.Check(FacilityData::FLAG_NO_LVUP))
            continue;
        // Changes the level in the shared table, because some getters read it from the record
        // instead of taking it as an argument. The loop below leaves it at the highest level, so
        // it is set back to 1 afterwards.
        auto figures = [&](int level) {
            kind.level = level;
            std::vector<int> all{kind.GetProductCapacity(0), kind.GetWorkEffect(0),
                                 kind.GetUseCountLimit(0), int(kind.GetProductTimeMillis(0))};
            // Nothing else is ever damaged.
            if (chip.Check(MapChipData::FLAG_ATTACK_TARGET) ||
                kind.hpType() == FacilityData::HP_TYPE_STOCK)
                all.push_back(kind.GetMaxHp(0));
            if (kind.Check(FacilityData::FLAG_USE))
                for (const auto& lesson : kind.GetAvailableBonusParams(level, 0))
                    all.push_back(lesson.Value);
            return all;
        };
        CAPTURE(chip.name);
        // Stops one short of MAX_LEVEL, as each round also looks at level + 1.
        for (int level = 1; level < FacilityData::MAX_LEVEL; level++) {
            CAPTURE(level);
            CHECK(figures(level) != figures(level + 1));
        }
        kind.level = 1;
        CHECK(kind.GetBonusParamExp(Param::PocketMoney, 1, 0) == 0);  // nobody has any use for it
    }
    for (const EquipData& piece : Data::equipData) {
        if (piece.Check(EquipData::FLAG_EMPTY) || piece.type == EquipData::TYPE_TOOL) continue;
        CAPTURE(piece.name);
        // Adds up the parameters that belong to the category of the piece. One of them may stay
        // the same from level 1 to 2 as long as the sum grows.
        auto shown = [&](int level) {
            int total = 0;
            for (int id : EquipData::CategoryParamIds(piece.category))
                total += piece.GetParamValue(id, level);
            return total;
        };
        CHECK(shown(2) > shown(1));
    }
}

TEST_CASE("whatever closes after many uses can be opened again") {
    Realm realm;
    for (const MapChipData& chip : Data::mapChipData) {
        const FacilityData& kind = chip.facilityData();
        // Looks at what can be placed and then used up: kinds with a limit of uses, and enemy
        // generators even if their limit is 0. For these, -1 as the unlocking item would mean that
        // there is none.
        if (!chip.Check(MapChipData::FLAG_PLACABLE) ||
            (kind.GetUseCountLimit(0) == 0 &&
             chip.category != MapChipData::CATEGORY_ENEMY_GENERATOR))
            continue;
        CAPTURE(chip.name);
        CHECK(kind.useCountLimitUnlockItemId != -1);
    }
}

TEST_CASE("hurt people recover in a doctor's surgery") {
    // The round without a surgery is the control. The doctor then owns a cottage on the same plot,
    // so a patient who recovers there would show that something else heals.
    for (bool hasSurgery : {false, true}) {
        CAPTURE(hasSurgery);
        FirstTown realm;
        // The house and the job come from the tables by what they do, not by id. First has to find
        // one, as its result is used without a check.
        const HouseData& surgery = *Data::houseData.First(
            [](const HouseData& house) { return house.category == HouseData::CATEGORY_RECOVERY; });
        const JobData& doctor =
            *Data::jobData.First([&](const JobData& job) { return surgery.CheckJob(job); });
        const Rect hall = realm.town().town().townhall->mapChipRect().ToRect();
        // Creates the person near the town hall and makes them a resident of the town. The job
        // matters for the owner, whom the surgery has to accept through CheckJob.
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
        // Both rounds start at the same time, 10 * 3600 = 36000, so the hour makes no difference
        // between them.
        AppData::Saved(AppData::SAVEI_TIME) = 10 * 3600;
        // Stops as soon as the patient is at 100 percent. Without a surgery all 1500 steps pass,
        // which shows that there was enough time and still no recovery.
        for (int i = 0; i < 1500 && Param::GetRate(&patient, Param::HP) < 100; i++) realm.Live(1);
        // Comparing the two truth values checks both directions: healed with a surgery, not healed
        // without one.
        CHECK((Param::GetRate(&patient, Param::HP) == 100) == hasSurgery);
    }
}

TEST_CASE("the owner of a chest parlour has a bench for chests") {
    FirstTown realm;
    const HouseData& parlour = *Data::houseData.First(
        [](const HouseData& house) { return house.category == HouseData::CATEGORY_ANALYSIS; });
    const Rect hall = realm.town().town().townhall->mapChipRect().ToRect();
    const JobData& student =
        *Data::jobData.First([&](const JobData& job) { return parlour.CheckJob(job); });
    // The owner needs a job that the parlour accepts and has to live in the town before the house
    // is built in their name. The search below starts from the owner, so it depends on this link.
    Entity& owner = *realm.world.CreateHuman(
        {.job = student.id, .at = Location{hall.x + 4, hall.y + 4}, .town = &realm.town()});
    owner.AddResident({.town = &realm.town()});
    BuildHouse(realm.world,
               {.at = {hall.x - 6, hall.y - 1}, .plot = 116, .house = parlour.id, .owner = owner});
    CHECK(Ai::SearchTreasureAnalysisFacilityAtHomeOf(owner));
}
