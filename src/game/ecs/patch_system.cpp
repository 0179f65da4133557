/*
 * Repairs a world at its start and keeps its stored times usable when the clock goes back. Init()
 * runs the table of repairs from top to bottom; they change the world directly, and their counts
 * serve only the log. FollowClock() shifts the stored times if the saved date lies ahead of the
 * clock. It shares ForEachTime() with FixBrokenTime(), so a time added there is covered by both.
 */
#include "game/ecs/patch_system.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/config.h"
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/survey_data.h"
#include "game/economy/research_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/faults.h"
#include "game/main/resource_sets.h"
#include "game/main/save_keys.h"
#include "game/map/map_system.h"
#include "game/progress/high_speed_mode_system.h"
#include "game/screens/open.h"
#include "game/screens/sub_form.h"
#include "game/town/define.h"
#include "game/town/visitor_system.h"

namespace game {
namespace {

// Every moment of the real clock that a realm remembers: when a wait ends, and when something was
// last done. Whoever keeps another one names it here.
template <class End, class Last>
void ForEachTime(World& world, End end, Last last) {
    for (Entity& entity : world.GetSubSet(ComponentType::Facility)) {
        end(entity.facility().recoveryFinishTimeMillis);
        end(entity.facility().upgradeFinishTimeMillis);
    }
    for (FacilityData& facility : Data::facilityData) end(facility.upgradeFinishTimeMillis);
    for (SurveyData& survey : Data::surveyData) end(survey.cooldownFinishTimeMillis);
    for (Research& research : world.system<ResearchSystem>().researches()) {
        end(research.finishTimeMs);
        end(research.rebirthFinishTimeMs);
    }
    // This has to give a reference, as both users of the list write the new time through it.
    end(world.system<HighSpeedModeSystem>().chargingFinishTimeMillis());
    for (Entity& entity : world.GetSubSet(ComponentType::Egg)) end(entity.egg().hatchTimeMillis);
    for (Ship& ship : world.system<VisitorSystem>().ships()) end(ship.DepartureTimeMillis);
    for (Entity& entity : world.GetSubSet(ComponentType::Mining)) {
        last(entity.mining().lastUpdateTimeMillis);
        last(entity.mining().lastCollectTimeMillis);
    }
}

// ---- The repairs; each answers how much it has mended.

int FixBrokenTime(World& world) {
    constexpr int64_t kYear = 365 * 86'400'000LL, kSoon = 10'000;
    int64_t now = AppData::GetTimeMillis();
    int mended = 0;
    auto set = [&](int64_t& time, int64_t value) { time = value, mended++; };
    ForEachTime(
        world,
        [&](int64_t& end) {
            // A wait that ends a year or more from now counts as broken and ends in 10 seconds
            // instead. One that ends in 364 days is left as it is.
            if (end >= now + kYear) set(end, now + kSoon);
        },
        [&](int64_t& last) {
            // Something cannot have been done in the future, so such a time starts again from 0.
            if (last > now) set(last, 0);
        });
    return mended;
}

int FixTownTerritoryChips(World& world) {
    int mended = 0;
    for (Entity& town : world.GetSubSet(ComponentType::Town))
        mended += int(std::erase_if(town.town().territoryChips, &IsNullOrDestroyed));
    return mended;
}

// A rank of the ruler for every so many of his best town, from the first of them on.
int FixKingRank(World& world) {
    constexpr int kHighest = 6;
    Entity* king = nullptr;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human)))
        if (!king && e.human().job().isKing()) king = &e;
    if (!king) return 0;
    int steps =
        AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) / Define::TOWN_RANK_INTERVAL_OF_KING_RANK_UP;
    // With 2 steps the king should have rank 4; if he has rank 1, three rank-ups are pushed. Below
    // one step nothing is due. A king above his due rank gives a negative number, so the loop does
    // not run and the answer is 0.
    int missing = steps < 1 ? 0 : std::min(steps + 2, kHighest) - king->human().job().rank;
    for (int i = 0; i < missing; i++) AppData::Push(CreateKingRankUp(king));
    return std::max(missing, 0);
}

int FixTownsParameter(World& world) {
    int mended = 0;
    for (Entity& town : world.GetSubSet(Filter::And(ComponentType::Town, ComponentType::Parameter)))
        mended += int(std::erase_if(town.parameter().extras, [](const Entity* e) {
            return !IsAlive(e) || !e->hasParameter();
        }));
    return mended;
}

int RestoreResidentsOutOfMapRange(World& world) {
    const MapComponent& map = world.map();
    int mended = 0;
    for (Entity& entity : world.GetSubSet(ComponentType::Resident)) {
        CellComponent* cell = entity.findCell();
        if (!cell || map.Contains(cell->xi, cell->yi)) continue;
        // Must be taken before the clamp, because the event below passes on the key of the cell he
        // came from.
        int oldKey = map.GetCellKey(cell->xi, cell->yi);
        // On a map 40 cells wide, a column of 45 becomes 39 and one of -3 becomes 0. The position
        // is then set from the new cell, so that the two agree.
        cell->xi = std::clamp(cell->xi, 0, map.width - 1);
        cell->yi = std::clamp(cell->yi, 0, map.height - 1);
        entity.position().x = float(cell->xi * map.stepX);
        entity.position().z = float(cell->yi * map.stepZ);
        world.Send(EventType::CellChange, &entity, oldKey);
        mended++;
    }
    return mended;
}

// Links both sides: the land lists the person, and the person names the land.
void Lodge(Entity& land, Entity& lodger) {
    land.land().residents.push_back(&lodger);
    lodger.resident().land = &land;
}

int FixLandResidentList(World& world) {
    int mended = 0;
    for (Entity& entity : world.GetSubSet(ComponentType::Land)) {
        Entities& residents = entity.land().residents;
        // The lines below need a first place, both for residents[0] and for begin() + 1.
        if (residents.empty()) continue;
        Entity*& owner = residents[0];  // his place stays when he has gone
        if (owner && !IsAlive(owner)) owner = nullptr, mended++;
        // Only the places after the first are closed up. If the owner's place were erased too, the
        // next lodger would move into it and count as the owner.
        auto lodgers = std::remove_if(residents.begin() + 1, residents.end(),
                                      [](const Entity* lodger) { return !IsAlive(lodger); });
        mended += int(residents.end() - lodgers);
        residents.erase(lodgers, residents.end());
    }
    // Who has a guest bed lives there, unless he has a house of his own.
    for (Entity& land : world.GetSubSet(ComponentType::Land))
        for (Entity* e : Entities(land.land().furnitures)) {
            if (!IsAlive(e) || !e->hasMapChip() || !e->hasFacility() ||
                e->mapChip().GetData().category != MapChipData::CATEGORY_BED ||
                !e->facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
                continue;
            Entity* sleeper = e->facility().GetFirstStaff();
            // Who already lives here is skipped, so he is not listed a second time.
            if (!sleeper || !sleeper->hasResident() || land.land().IsLiving(sleeper)) continue;
            // With a house of his own he only loses the bed; otherwise he becomes a resident of
            // this land.
            if (sleeper->resident().isLivingHouse())
                e->facility().UnassignStaff(sleeper);
            else
                Lodge(land, *sleeper);
            mended++;
        }
    return mended;
}

// Who lives in a house that has no owner and suits his trade owns it.
int FixLandOwnerSetting(World& world) {
    int mended = 0;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human))) {
        if (!e.resident().isLivingHouse()) continue;
        LandComponent& land = e.resident().land->land();
        const HouseData& house = land.houseData();
        // His own record names this land. If the land already lists him, there is nothing to mend.
        // A jobGroup of -1 suits each trade.
        if (land.owner() || land.IsLiving(&e) ||
            (house.jobGroup != -1 && house.jobGroup != e.human().job().group))
            continue;
        // Makes sure that the owner's place exists and keeps the lodgers: a size of 0 becomes 1, a
        // size of 3 stays 3.
        land.residents.resize(std::max<size_t>(land.residents.size(), 1));
        land.residents[0] = &e;
        for (Entity* bed : land.furnitures)
            if (IsAlive(bed) && bed->mapChip().dataId == house.bedId && bed->hasFacility() &&
                bed->facility().NotAnyStaff()) {
                // He gets the first free bed of the kind that belongs to this house, and the
                // search ends there.
                bed->facility().AssignStaff(&e);
                break;
            }
        mended++;
    }
    return mended;
}

int RemoveNeedlessZZZ(World& world) {
    constexpr int kSleepMark = 83;
    Entities needless;
    for (Entity* entity : world.entityManager().ToList())
        if (const SebComponent* seb = entity->findSeb();
            seb && seb->res == AppData::RSRES_GAME && seb->id == kSleepMark && entity->hasSpeed() &&
            entity->hasPosition() && !IsAlive(entity->position().parent))
            needless.push_back(entity);
    // Destroyed only after the search, so that no entity goes away while the list is being walked.
    for (Entity* entity : needless) entity->Destroy();
    return int(needless.size());
}

int FixTooManyScriptsResidents(World& world) {
    constexpr size_t kMost = 500;
    Entities overloaded;
    for (Entity& entity : world.GetSubSet(ComponentType::Resident))
        if (auto* ai = entity.findAI(); ai && ai->scripts.size() > kMost)
            overloaded.push_back(&entity);
    for (Entity* entity : overloaded) {
        // All scripts go, not just those above 500. Height and speed are reset as well, since a
        // dropped script can no longer finish a movement it began. Then he wanders from a fresh
        // state.
        entity->ai().scripts.clear();
        entity->position().y = 0;
        entity->speed() = {};
        AISystem::ChangeState(*entity, HumanComponent::STATE_WANDER, 0);
    }
    return int(overloaded.size());
}

// In this order.
constexpr struct {
    const char* name;
    int (*mend)(World&);
} kRepairs[] = {
    {"領域が広がるチップのリストから無効なチップを削除", FixTownTerritoryChips},
    {"国王のランクを修正", FixKingRank},
    {"追加パラメータエンティティのリストから無効なエンティティを削除", FixTownsParameter},
    {"壊れた時刻を修正", FixBrokenTime},
    {"マップの範囲外へ出てしまった人を復旧", RestoreResidentsOutOfMapRange},
    {"土地から無効な住民を削除", FixLandResidentList},
    {"不要な ZZZ を削除", RemoveNeedlessZZZ},
    {"土地の所有者を再設定", FixLandOwnerSetting},
    {"溜まり過ぎたスクリプトを削除", FixTooManyScriptsResidents},
    {"港を設置", MapSystem::PlacePorts},  // the first realms had none
};

}  // namespace

void PatchSystem::Init(World& world) {
    // The try block is inside the loop, so a repair that throws is reported and the next ones
    // still run. What it changed before the error stays changed.
    for (const auto& repair : kRepairs) try {
            int mended = repair.mend(world);
            if (mended > 0 && Config::DEBUG) Log::Info(fmt::format("{} ({})", repair.name, mended));
        } catch (const std::exception& error) {  // the realm begins all the same
            Faults::Report(repair.name, error);
        }
}

void PatchSystem::FollowClock() {
    int64_t now = AppData::GetTimeMillis();
    int64_t& saved = AppData::Saved(AppData::SAVEL_SAVEDATA_DATE);
    // If the saved date is 10:00 and the clock shows 9:00, back is one hour. An egg due at 10:30
    // is then due at 9:30, still half an hour away.
    int64_t back = saved - now;
    if (now == -1 || back <= 0) return;
    auto move = [=](int64_t& time) {
        // A time that would fall to 0 or below becomes 1, or a wait that is over would look like
        // no wait at all.
        if (time > 0) time = std::max<int64_t>(time - back, 1);  // 0 is none
    };
    ForEachTime(world_, move, move);
    // Comes last, as back was measured from the old date. With the new one, the next call finds no
    // difference and does not shift the times again.
    saved = now;
}

}  // namespace game
