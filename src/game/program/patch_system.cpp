/*
 * Repairs the state of a realm at its start and moves its stored times when the clock has gone
 * back. Init runs the functions of kRepairs in the order of the table; each searches the world or
 * the data tables, changes in place what breaks its rule, and returns a number for the debug log.
 * An exception in one repair is reported and the next one still runs. The order matters where one
 * repair builds on another, as with the residents of houses and their owners. FollowClock works
 * apart from this table and shares just the list of stored times, ForEachTime, with FixBrokenTime.
 */
#include "game/program/patch_system.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/cell_util.h"
#include "base/config.h"
#include "base/log.h"
#include "base/string_util.h"
#include "game/ai/ai_system.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/faults.h"
#include "game/common/resource_sets.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/survey_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/my_coin.h"
#include "game/economy/research_system.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/mining_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/components/trigger_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/fence_place_system.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/program/save_recorder.h"
#include "game/progress/event_scripts.h"
#include "game/progress/high_speed_mode_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/sub_form.h"
#include "game/town/define.h"
#include "game/town/ostrel_system.h"
#include "game/town/promotion.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "language/language.h"

namespace game {
namespace {

// All points in real time that a realm stores: when something will end, and when something was last
// done. New ones must be added here.
template <class End, class Last>
void ForEachTime(World& world, End end, Last last) {
    // Both callbacks receive a reference to the stored value, so what they assign goes straight
    // into the realm. FixBrokenTime passes two different callbacks, FollowClock the same one
    // twice.
    for (Entity& entity : world.GetSubSet(ComponentType::Facility)) {
        end(entity.facility().recoveryFinishTimeMillis);
        end(entity.facility().upgradeFinishTimeMillis);
    }
    for (FacilityData& facility : Data::facilityData) end(facility.upgradeFinishTimeMillis);
    for (SurveyData& survey : Data::surveyData) end(survey.cooldownFinishTimeMillis);
    for (Survey& survey : world.system<SurveySystem>().runningSurveys())
        end(survey.FinishTimeMillis);
    for (Research& research : world.system<ResearchSystem>().researches()) {
        end(research.finishTimeMs);
        end(research.rebirthFinishTimeMs);
    }
    end(world.system<HighSpeedModeSystem>().chargingFinishTimeMillis());
    for (Entity& entity : world.GetSubSet(ComponentType::Egg)) end(entity.egg().hatchTimeMillis);
    for (Ship& ship : world.system<VisitorSystem>().ships()) end(ship.DepartureTimeMillis);
    for (Entity& entity : world.GetSubSet(ComponentType::Mining)) {
        last(entity.mining().lastUpdateTimeMillis);
        last(entity.mining().lastCollectTimeMillis);
    }
    last(AppData::Saved(AppData::SAVEL_GUERRILLA_SHARED_LAST_TIME_MILLIS));
}

// ---- The repairs. Each returns the number of changes.

int FixBrokenTime(World& world) {
    // A year is 31,536,000,000 ms, which does not fit into 32 bits; the LL suffix makes the
    // product 64 bits wide.
    constexpr int64_t kYear = 365 * 86'400'000LL, kSoon = 10'000;
    int64_t now = AppData::GetTimeMillis();
    int mended = 0;
    auto set = [&](int64_t& time, int64_t value) { time = value, mended++; };
    ForEachTime(
        world,
        [&](int64_t& end) {
            // An end that is a year or more away is taken as broken. It is moved to 10 seconds
            // from now, so that the waiting ends soon in the usual way. Ends that are nearer, past
            // or 0 stay as they are.
            if (end >= now + kYear) set(end, now + kSoon);
        },
        [&](int64_t& last) {
            // Something that was last done cannot lie in the future. The value 0 puts it far into
            // the past.
            if (last > now) set(last, 0);
        });
    // The corrected times are saved at once, before the later repairs of the table run.
    if (mended > 0) SaveRecorder::SaveGameOrTell();
    return mended;
}

int FixTownTerritoryChips(World& world) {
    int mended = 0;
    // The list holds plain pointers, which do not notice when their entity is destroyed. The
    // number of erased entries is the result.
    for (Entity& town : world.GetSubSet(ComponentType::Town))
        mended += int(std::erase_if(town.town().territoryChips, &IsNullOrDestroyed));
    return mended;
}

// The ruler gets the next rank of the job each time the best town has risen by this many ranks.
int FixKingRank(World& world) {
    Entity* king = OstrelSystem::GetKing(world);
    if (!king) return 0;
    // The division drops the remainder: with an interval of n ranks, a best rank of 2n - 1 gives
    // one step and 2n gives two.
    int steps =
        AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK) / Define::TOWN_RANK_INTERVAL_OF_KING_RANK_UP;
    int due = std::min(DataCache::kingData()->rank + steps, Define::kHighestKingRank);
    int missing = due - king->human().job().rank;
    // Each missing rank gets a rank-up of its own. If rank 4 is due and the ruler has 2, two are
    // pushed and the result is 2. A ruler above the due rank gives a negative number: the loop
    // does nothing, and the result is 0.
    for (int i = 0; i < missing; i++) AppData::Push(CreateKingRankUp(king));
    return std::max(missing, 0);
}

int FixTownsParameter(World& world) {
    int mended = 0;
    // An extra entity must be alive and have parameters. IsAlive is asked first, because
    // hasParameter may not be called on a null pointer.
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
        // The old key has to be taken before the cell is clamped, because CellChange tells its
        // receivers which cell the person has left.
        int oldKey = map.GetCellKey(cell->xi, cell->yi);
        // With a width of 40, a person at xi 43 comes to 39, the last column. The position is then
        // computed anew from the cell, so that both agree when the event is sent. The height y is
        // not touched.
        cell->xi = std::clamp(cell->xi, 0, map.width - 1);
        cell->yi = std::clamp(cell->yi, 0, map.height - 1);
        entity.position().x = float(cell->xi * map.stepX);
        entity.position().z = float(cell->yi * map.stepZ);
        world.Send(EventType::CellChange, &entity, oldKey);
        mended++;
    }
    return mended;
}

// Writes both sides of the link, the list of the land and the pointer of the resident. They have
// to agree, since other code goes from either side to the other.
void Lodge(Entity& land, Entity& lodger) {
    land.land().residents.push_back(&lodger);
    lodger.resident().land = &land;
}

int FixLandResidentList(World& world) {
    int mended = 0;
    for (Entity& entity : world.GetSubSet(ComponentType::Land)) {
        Entities& residents = entity.land().residents;
        // The lines below use the first element and begin() + 1, so the list must have at least
        // one entry.
        if (residents.empty()) continue;
        Entity*& owner = residents[0];  // it stays the owner's place, even if it is empty
        // A dead owner is replaced by null and not erased, otherwise the first lodger would move
        // to index 0 and become the owner. For example, a list of dead A, living B and dead C
        // becomes null and B, and two changes are counted.
        if (owner && !IsAlive(owner)) owner = nullptr, mended++;
        auto lodgers = std::remove_if(residents.begin() + 1, residents.end(),
                                      [](const Entity* lodger) { return !IsAlive(lodger); });
        mended += int(residents.end() - lodgers);
        residents.erase(lodgers, residents.end());
    }
    // A person with a guest bed lives in that house, except people who have a house of their own.
    for (Entity& land : world.GetSubSet(ComponentType::Land))
        for (Entity* e : Entities(land.land().furnitures)) {
            if (!IsAlive(e) || !e->hasMapChip() || !e->hasFacility() ||
                e->mapChip().GetData().category != MapChipData::CATEGORY_BED ||
                !e->facility().GetData().Check(FacilityData::FLAG_LODGER_ASSIGNABLE))
                continue;
            Entity* sleeper = e->facility().GetFirstStaff();
            if (!sleeper || !sleeper->hasResident() || land.land().IsLiving(sleeper)) continue;
            // Here the person has the bed but is not among the residents of this house. Someone
            // with another house loses the bed, and someone without a house is added to the
            // residents.
            if (sleeper->resident().isLivingHouse())
                e->facility().UnassignStaff(sleeper);
            else
                Lodge(land, *sleeper);
            mended++;
        }
    return mended;
}

// If a house without an owner fits the job of a person who lives there, this person becomes the
// owner.
int FixLandOwnerSetting(World& world) {
    int mended = 0;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human))) {
        // The pointer to the land is followed in the next line, so people without a house must be
        // left out first.
        if (!e.resident().isLivingHouse()) continue;
        LandComponent& land = e.resident().land->land();
        const HouseData& house = land.houseData();
        // The person's pointer leads to this land, but the list of the land does not know the
        // person. A house with job group -1 takes a person of whatever job.
        if (land.owner() || land.IsLiving(&e) ||
            (house.jobGroup != -1 && house.jobGroup != e.human().job().group))
            continue;
        // The list can be empty, and index 0 is the owner's place. This adds a place if there is
        // none and leaves a longer list unchanged.
        land.residents.resize(std::max<size_t>(land.residents.size(), 1));
        land.residents[0] = &e;
        // The new owner gets the first free bed of the kind that belongs to the house; the break
        // prevents a second one. If none is free, the person is the owner all the same.
        for (Entity* bed : land.furnitures)
            if (IsAlive(bed) && bed->mapChip().dataId == house.bedId && bed->hasFacility() &&
                bed->facility().NotAnyStaff()) {
                bed->facility().AssignStaff(&e);
                break;
            }
        mended++;
    }
    return mended;
}

// Destroys the entities for which the test is true. They are collected first and destroyed
// afterwards, so the set does not change under the loop, and the test sees each entity before the
// first one is gone.
int DestroyAll(World& world, const ComponentFilter& filter, auto isNeedless) {
    Entities needless;
    for (Entity& entity : world.GetSubSet(filter))
        if (isNeedless(entity)) needless.push_back(&entity);
    for (Entity* entity : needless) entity->Destroy();
    return int(needless.size());
}

int RemoveNeedlessZZZ(World& world) {
    // The snoring sign is recognized by its resource together with its id. It hangs on the sleeper
    // as its parent, so without a living parent it has no purpose.
    return DestroyAll(
        world, Filter::And(ComponentType::Position, ComponentType::Speed, ComponentType::Seb),
        [](const Entity& e) {
            return e.seb().res == AppData::RSRES_GAME && e.seb().id == RESGAME_SEB_SNORE &&
                   !IsAlive(e.position().parent);
        });
}

int FixTooManyScriptsResidents(World& world) {
    // Exactly 500 scripts are still accepted; with 501 the whole list is dropped, not just the
    // surplus.
    constexpr size_t kMost = 500;
    Entities overloaded;
    for (Entity& entity : world.GetSubSet(ComponentType::Resident))
        if (auto* ai = entity.findAI(); ai && ai->scripts.size() > kMost)
            overloaded.push_back(&entity);
    // The changes come after the search, so that the set of residents is not altered while it is
    // being read.
    for (Entity* entity : overloaded) {
        entity->ai().scripts.clear();
        // A script that is cut off can leave the person above the ground or in motion. Height and
        // speed are therefore reset before the person starts to wander.
        entity->position().y = 0;
        entity->speed() = {};
        AISystem::ChangeState(*entity, HumanComponent::STATE_WANDER, 0);
    }
    return int(overloaded.size());
}

// A special building of an explored area that is not on the map any more can be built again.
int CompensateSecretFacilities(World& world) {
    // The flags are indexed by chip id, so the ids of the table must be smaller than its size.
    std::vector<bool> stands(size_t(Data::mapChipData.size()));
    for (const Entity& e : world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChip()) stands[e.mapChip().dataId] = true;
    // A building that is still under construction counts as standing. Otherwise the player would
    // get a second one.
    for (const Entity& e : world.GetSubSet(ComponentType::Construction))
        stands[e.construction().mapChipDataId] = true;
    int mended = 0;
    for (const AreaData& area : Data::areaData) {
        MapChipData* chip = Data::mapChipData.Find(area.secretChipId);
        // Besides a standing building, one in stock or an infinite stock also rules out a
        // replacement. Areas that are not explored yet have not given their building.
        if (!chip || stands[chip->id] || chip->facilityData().stock() > 0 ||
            chip->facilityData().infiniteStock() ||
            world.system<AreaSystem>().GetAreaState(area) != AreaData::STATE_EXPLORED)
            continue;
        // The chip must be found as well as in stock to appear among the things to build. The new
        // stock also keeps another area with the same chip from adding one more.
        chip->Find(true);
        chip->facilityData().AddStock(1);
        mended++;
    }
    return mended;
}

int LightUpBuildings(World& world) {  // they still had the shadow from under the mist
    int mended = 0;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Facility, ComponentType::Color))) {
        // An alpha of 255 means that the building has no shadow. Buildings in areas that are not
        // explored keep theirs.
        if (e.color().a == 255 || !e.hasCell() ||
            world.system<AreaSystem>().GetAreaState(e.cell().xi, e.cell().yi) !=
                AreaData::STATE_EXPLORED)
            continue;
        AreaSystem::LeaveShadow(e);
        mended++;
    }
    return mended;
}

int DestroyRecoveryGauges(World& world) {
    return DestroyAll(world, Filter::And(ComponentType::Gauge), [](const Entity& e) {
        // The parent keeps the id of its gauge under RECOVERY_GAUGE_ENTITY_ID. If a living parent
        // no longer has this key, nothing leads to the gauge any more. Gauges without a living
        // parent, or whose parent has no AI, are not handled here.
        const GaugeComponent& gauge = e.gauge();
        return gauge.gaugeType == GaugeComponent::TYPE_RECOVERY && IsAlive(gauge.parent) &&
               gauge.parent->hasAI() &&
               !gauge.parent->ai().bl.ContainsKey(BKL::RECOVERY_GAUGE_ENTITY_ID);
    });
}

int RemoveNeedlessEffects(World& world) {  // effects of monsters that no longer exist
    using namespace ComponentType;
    return DestroyAll(world, Filter::And(Effect, Position, Seb), [](const Entity& e) {
        // The aura picture tells these effects from others without a parent, which stay. Image is
        // not part of the filter, so hasImage has to be asked before the pictures are read.
        return e.effect().type == EffectComponent::TYPE_NORMAL && !IsAlive(e.position().parent) &&
               e.hasImage() && std::ranges::count(e.image().texIds, EffectIds::MONSTER_AURA);
    });
}

// Removes goods without a place: they are not on a cell, nobody carries them, and nobody has just
// made them or chosen them in a shop. This leaves out coins that fly into a box, and things that
// are already disappearing.
int RemoveNeedlessProducts(World& world) {
    using namespace ComponentType;
    // Products that somebody still refers to: the two subjects of an AI and the product it
    // remembers. Later they are only compared by address, so an entry that is already destroyed
    // does no harm.
    Entities used;
    for (Entity& e : world.GetSubSet(AI))
        for (Entity* product : {e.ai().subject, e.ai().subject2, Recall(e, BKL::PRODUCT_ENTITY_ID)})
            if (product) used.push_back(product);
    return DestroyAll(
        world, Filter::And(Stock, Product).Nor(Gatherable, Projectile, ModifyAnimation),
        [&](Entity& e) {
            // One living parent is enough to keep the product, whether it hangs on a position or
            // on a cell. A missing component counts like a missing parent.
            return !(e.hasPosition() && IsAlive(e.position().parent)) &&
                   !(e.hasCell() && IsAlive(e.cell().parent)) && !std::ranges::count(used, &e);
        });
}

// In older versions, springs looked like wells, and some furniture like other furniture.
int RenewPictures(World& world) {
    using namespace ComponentType;
    int mended = 0;
    for (Entity& e : world.GetSubSet(Filter::And(MapChip, Facility, Seb, Image))) {
        const MapChipData& data = e.mapChip().GetData();
        bool isSpring = data.facilityData().Check(FacilityData::FLAG_FULL_RECOVERY_FACILITY);
        // The animation id alone decides whether the look is out of date. Buildings that are
        // neither springs nor furniture are left alone, even if their id differs.
        if ((!isSpring && data.type != MapChipData::TYPE_FURNITURE) || e.seb().id == data.seb)
            continue;
        e.seb().id = data.seb;
        // The picture is replaced together with the animation, so that the two match. The list
        // then has this one picture.
        e.image().texIds = {data.img};
        mended++;
    }
    return mended;
}

int StrengthenMonsters(World& world) {  // fights raised their level, but not their abilities
    int mended = 0;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Monster, ComponentType::Ally))) {
        const MonsterComponent& monster = e.monster();
        // The attack stands for the other abilities. If the table gives 30 for the monster's level
        // and the monster has 12, it is brought up; with 30 or more it stays as it is.
        int attack = monster.data().GetParameter(Param::Attack, monster.level);
        if (e.parameter()[Param::Attack].value() >= attack) continue;
        MonsterSystem::LevelUpMonster(e);
        mended++;
    }
    return mended;
}

int ToOpenableSpecialTreasuresInTown(World& world) {
    int mended = 0;
    for (Entity& e : world.GetSubSet(ComponentType::Treasure)) {
        TreasureComponent& chest = e.treasure();
        // The place is copied, because the popup is shown from a callback that can run after this
        // loop. The world is captured by reference and must still exist then.
        Location at{e.cell().xi, e.cell().yi};
        // Ordinary chests and chests outside the territory of a town are skipped, as are those
        // that can already be opened, so a chest is announced once.
        if (chest.isOpenable || !chest.GetData().isSpecial() ||
            !world.system<TownSystem>().IsTownTerritory(at.x, at.y))
            continue;
        chest.isOpenable = true;
        e.seb().frame = 1;
        if (AppData::Get().frmGame_)  // the town is visible
            world.system<CameraScrollSystem>().StartScrollCamera(at.x, at.y, [&world, at] {
                InfoSystem::AddPopupAt(world, "特別な宝箱を見つけました。", at);
            });
        mended++;
    }
    return mended;
}

// The maximum levels of the ruler's abilities depend on the potential.
int FixKingParamMaxLevels(World& world) {
    constexpr int kPerPotential = Define::POTENTIAL_UP_LEVEL_LIMIT;
    Entity* king = OstrelSystem::GetKing(world);
    if (!IsAlive(king)) return 0;
    int potential = king->parameter()[Param::Potential].level(), mended = 0;
    for (int id : JobData::PARAM_IDS) {
        Parameter& stat = king->parameter()[id];
        // A potential of 1 adds nothing to the maximum of the job, and a potential of 3 adds 2 *
        // kPerPotential. PARAMETER_MAX_LEVEL is the upper limit for the sum.
        int most =
            std::min(king->human().job().GetParamMaxLevel(id) + kPerPotential * (potential - 1),
                     JobData::PARAMETER_MAX_LEVEL);
        // Maximum levels are raised and never lowered. With a potential of 1 there is nothing to
        // add, so the ability is left alone.
        if (potential > 1 && stat.maxLevel() < most) stat.SetMaxLevel(most), mended++;
    }
    return mended;
}

// Removes posts of people who are not in the staff list of the building. A laboratory at home has
// no such list.
int FixStaffAssign(World& world) {
    int mended = 0;
    for (Entity& e : OstrelSystem::GetResidents(world, true)) {
        if (!e.hasHuman()) continue;
        // A post is valid if the building is alive and lists this person itself. What the person
        // remembers is not enough.
        auto isStaff = [&](const Entity* post) {
            return IsAlive(post) && post->hasFacility() && post->facility().IsAssigned(&e);
        };
        // This is a reference, so assigning -1, which stands for no post, removes the post from
        // the person.
        int64_t& post = e.human().staffId;
        if (post != -1 && !isStaff(world.GetEntity(post))) post = -1, mended++;
        if (!e.hasAI() || !e.ai().bl.ContainsKey(BKL::LAB_ENTITY_ID)) continue;
        const Entity* lab = Recall(e, BKL::LAB_ENTITY_ID);
        // For a laboratory at home, being in the furniture list of the person's house takes the
        // place of the staff list. If neither holds, the person forgets the laboratory.
        bool isAtHome = IsAlive(lab) && e.resident().isLivingHouse() &&
                        std::ranges::count(e.resident().land->land().furnitures, lab);
        if (!isAtHome && !isStaff(lab)) e.ai().bl.Remove(BKL::LAB_ENTITY_ID), mended++;
    }
    return mended;
}

// Some jobs were removed from the game. Players who have bought them get their diamonds back, and
// residents with these jobs get another one.
int CompensateUnreleasedJobPurchaseCost(World& world) {
    constexpr int kWorkers = 1, kFighters = 13, kRank = 2;
    if (!AppData::IsFirstExecEvent(EVENT_UNRELEASED_JOB_COMPENSATION)) return 0;
    auto isGone = [](const JobData& job) {
        return job.type == JobData::TYPE_RESIDENT && job.isUnreleased();
    };
    int total = 0;
    // Jobs in stock are paid by number, and each resident with such a job adds its price once
    // more. With a price of 30, two in stock and one resident, the total is 90.
    for (const JobData& job : Data::jobData)
        if (isGone(job)) total += JobData::CalcJobPurchaseCost(job.rank, false) * job.stock();
    // The people are collected first, because ChangeJob may alter the set that the loop reads. The
    // ruler is left out by the filter.
    Entities people;
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human)
                                         .Nor(ComponentType::OwnerPlayer)))
        if (isGone(e.human().job())) {
            total += JobData::CalcJobPurchaseCost(e.human().job().rank, false);
            people.push_back(&e);
        }
    // Without anything to pay, the event is not marked as done, so the search is repeated the next
    // time.
    if (total < 1) return 0;
    // The mark is set before the payment. If a later step throws, Init carries on with the next
    // repair, and the diamonds are not paid a second time.
    AppData::ExecEvent(EVENT_UNRELEASED_JOB_COMPENSATION);
    MyCoin::GetInstance().AddCoin(total, MyCoin::LOGTYPE_GAME);
    for (Entity* e : people) {
        // Fighters get a job from group 13 and the others one from group 1, each of rank 2. If the
        // table has no such job, the person keeps the old one but the diamonds are paid all the
        // same.
        bool fights = e->human().job().category == JobData::CATEGORY_FIGHTER;
        const JobData* job = Data::jobData.First([&](const JobData& other) {
            return other.group == (fights ? kFighters : kWorkers) && other.rank == kRank;
        });
        if (job) ChangeJob(*e, *job);
    }
    for (JobData& job : Data::jobData)
        if (job.isUnreleased()) job.ResetFound();
    // The result is the number of diamonds, not of changes, and this is the number that the debug
    // log shows.
    return total;
}

// Furniture of houses that was removed and put away did not come into the list of things to build.
int FindFurnitureInStock(World&) {
    int mended = 0;
    // A chip that is in stock but cannot be placed stays unfound, since it does not belong in the
    // list of things to build.
    for (MapChipData& chip : Data::mapChipData)
        if (chip.isUnfound() && chip.Check(MapChipData::FLAG_PLACABLE) && chip.stock() > 0)
            chip.Find(true), mended++;
    return mended;
}

std::string InThisLanguage(const std::string& name) {
    constexpr std::string_view kDot = "\u30fb";  // between the two names of a person
    if (!Language::IsForeign(name)) return name;
    // The cut is made behind the dot, so the dot goes with the first part. In "アン・リー" it is at
    // byte 6 and takes 3 bytes in UTF-8, so the second part starts at 9. Without a dot the first
    // part is empty and the whole name is the second part.
    size_t end = name.find(kDot), first = end == name.npos ? 0 : end + kDot.size();
    std::string translated = Language::TranslateText(name.substr(0, first), false) +
                             Language::TranslateText(name.substr(first), false);
    // If a part could not be translated, the whole name stays as it was, so that no name is a
    // mixture of two languages.
    return Language::IsForeign(translated) ? name : translated;
}

// A realm that was started in Japanese can be continued in English. This translates the names of
// its people and towns. Names that the player has chosen are not in the tables, so they stay.
int TranslateNames(World& world) {
    constexpr const char* kTown = "<0>つ目の街";
    int mended = 0;
    auto rename = [&](std::string& name, const std::string& now) {
        // The new name is always assigned, but it counts as a change only if it differs from the
        // old one.
        if (std::exchange(name, now) != now) mended++;
    };
    std::string& ruler = AppData::Saved(AppData::SAVES_NAME);
    rename(ruler, InThisLanguage(ruler));
    for (Entity& e :
         world.GetSubSet(Filter::And(ComponentType::Human).Nor(ComponentType::OwnerPlayer)))
        rename(e.human().name, InThisLanguage(e.human().name));
    for (Entity& e : world.GetSubSet(ComponentType::Town)) {
        std::string number = std::to_string(e.town().id);
        // Town names are compared with the standard name for their number. The town with id 3 is
        // translated if it is still called "3つ目の街"; a name that the player has given does not
        // match and stays.
        if (e.town().name == StringUtil::Replace(kTown, List<std::string>{number}))
            rename(e.town().name, Language::LT(kTown, number));
    }
    return mended;
}

// In older versions, a carpet behind a door put a wall into the doorway.
int OpenDoorways(World& world) {
    int mended = 0;
    for (Entity& floor :
         world.GetSubSet(Filter::And(ComponentType::Trigger, ComponentType::Cell))) {
        // The trigger of the floor cell points to its entrance. If this entrance is gone or has no
        // cell, there is no doorway to open.
        const Entity* entrance = floor.trigger().dependencyEntity;
        if (!IsAlive(entrance) || !entrance->hasCell()) continue;
        // Looks for the side on which the entrance is the direct neighbour. With the floor at (5,
        // 4) and the entrance at (5, 5), this is the direction with the offset (0, 1).
        for (int dir : Direction::DIRECTIONS)
            if (Location at = At(floor), step = Direction::OFFSETS[dir];
                Location{at.x + step.x, at.y + step.y} == At(*entrance))
                while (WallPlaceSystem::DestroyWall(floor, dir)) mended++;
    }
    return mended;
}

// In older versions, a gate in a palisade had no doors and could not be seen.
int HangGates(World& world) {
    int mended = 0;
    for (Entity& gate : world.GetSubSet(ComponentType::MapChip)) {
        // A gate with a wall on at least one side already has its doors, so it does not get them
        // twice when the realm is loaded again.
        if (gate.mapChip().GetData().type != MapChipData::TYPE_BARRIER_ENTRANCE ||
            std::ranges::any_of(Direction::DIRECTIONS,
                                [&](int dir) { return WallPlaceSystem::GetWall(gate, dir); }))
            continue;
        WallPlaceSystem::PlaceGate(gate);
        mended++;
    }
    return mended;
}

// … and the palisade beside it left a gap.
int CloseGapsAtGates(World& world) {
    int mended = 0;
    // This covers the gates that already had doors as well as those that HangGates has just
    // completed.
    for (const Entity& gate : world.GetSubSet(ComponentType::MapChip))
        if (gate.mapChip().GetData().type == MapChipData::TYPE_BARRIER_ENTRANCE)
            mended += FencePlaceSystem::ConnectToGate(gate);
    return mended;
}

// In older versions, a new room took the low wall in front of the room behind it. Then its own high
// wall hid the inside of that room.
int LowerWallsBetweenRooms(World& world) {
    int mended = 0;
    for (Entity& floor : world.GetSubSet(ComponentType::MapChip)) {
        if (floor.mapChip().GetData().category != MapChipData::CATEGORY_HOME_FLOOR) continue;
        // Two neighbouring floors share one edge. Looking just to the right and down visits each
        // edge once.
        for (int dir : {Direction::RIGHT, Direction::DOWN}) {
            // There is a wall on this edge, but this floor does not have it, so it belongs to the
            // neighbour.
            if (WallPlaceSystem::GetWall(floor, dir) || !WallPlaceSystem::WallBetween(floor, dir))
                continue;
            // The doors are noted before PartRooms rebuilds the wall, because they would be lost
            // with the old one. Afterwards those on this side are placed again.
            auto doors = ChipPlaceSystem::DoorsOf(floor);
            if (!WallPlaceSystem::PartRooms(floor, dir)) continue;
            for (const auto& door : doors)
                if (door.dir == dir) ChipPlaceSystem::PlaceChip(world, door);
            mended++;
        }
    }
    return mended;
}

// In older versions, there was grass under caves and under what was found in the mist, also in
// snow.
int RestoreLandUnderFinds(World& world) {
    auto& land = world.system<MapSystem>();
    auto& areas = world.system<AreaSystem>();
    std::vector<Rect> places;
    for (const AreaData& area : Data::areaData) {
        const MapChipData* found = Data::mapChipData.Find(area.secretChipId);
        // Areas without a special building, or whose index is not found, give no place.
        auto index = found ? areas.GetAreaIndex(areas.GetArea(area)) : std::nullopt;
        if (!index) continue;
        auto [x, y] = areas.GetCenter(*index);  // its last cell
        // The building extends to the left and upwards from that cell. With the last cell (10, 8)
        // and a size of 3 by 2, the place starts at (8, 7) and covers columns 8 to 10 and rows 7
        // to 8.
        int w = found->sizeWidth, h = found->sizeHeight;
        places.push_back({x - w + 1, y - h + 1, w, h});
    }
    for (const Entity& e : world.GetSubSet(ComponentType::Facility))
        if (e.hasMapChipRect() && e.mapChip().GetData().category == MapChipData::CATEGORY_DUNGEON)
            places.push_back(e.mapChipRect().ToRect());
    int mended = 0;
    for (const Rect& place : places)
        for (Location at : CellUtil::GetRange(place, Direction::DOWN)) {
            Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
            // The two calls differ in whether they see what stands on the ground. If both give the
            // same chip, the place is empty and its ground is not touched.
            if (MapSystem::GetMapChip(world, at.x, at.y, true) == ground) continue;  // moved away
            const MapChipData* former =
                Data::mapChipData.Find(land.GetDefaultMapChipData(at.x, at.y).dataId);
            // The ground is restored only where it is plain ground now and the map had something
            // else there at first. Places that were water stay as they are, since a building
            // stands on them.
            if (!IsAlive(ground) || !former ||
                ground->mapChip().GetData().category != MapChipData::CATEGORY_GROUND ||
                former->category == MapChipData::CATEGORY_GROUND ||
                former->category == MapChipData::CATEGORY_WATER)
                continue;
            mended += land.RestoreWastelandToInitTerrain(*ground);
        }
    return mended;
}

int LowerExhibits(World& world) {  // glass cases were higher in older versions
    int mended = 0;
    for (const Entity& glass : world.GetSubSet(ComponentType::Facility)) {
        if (!glass.hasMapChip() ||
            glass.mapChip().GetData().category != MapChipData::CATEGORY_EXHIBITION_SHELF)
            continue;
        // The inside floor of the case is its own height plus that of its chip. For a case at 0
        // with a chip height of 6, a product at 10 comes down to 6 and is counted; one that is
        // already at 6 is not.
        float floor = glass.position().y + float(glass.mapChip().GetData().height);
        for (Entity* shown : glass.cell().children)
            if (IsAlive(shown) && shown->hasProduct())
                mended += std::exchange(shown->position().y, floor) != floor;
    }
    return mended;
}

// They run in this order.
constexpr struct {
    // The name appears in the debug log and in the fault report. FixLandResidentList has to stay
    // before FixLandOwnerSetting, because it clears the places of dead owners, and the other one
    // looks for houses without an owner.
    const char* name;
    int (*mend)(World&);
} kRepairs[] = {
    {"名前を今の言語に合わせる", TranslateNames},
    {"領域が広がるチップのリストから無効なチップを削除", FixTownTerritoryChips},
    {"国王のランクを修正", FixKingRank},
    {"追加パラメータエンティティのリストから無効なエンティティを削除", FixTownsParameter},
    {"失われた施設を追加", CompensateSecretFacilities},
    {"霧が晴れた建物を明るくする", LightUpBuildings},
    {"不要な回復ゲージを削除", DestroyRecoveryGauges},
    {"壊れた時刻を修正", FixBrokenTime},
    {"町にある特別な宝箱を開けられるように修正", ToOpenableSpecialTreasuresInTown},
    {"マップの範囲外へ出てしまった人を復旧", RestoreResidentsOutOfMapRange},
    {"国王のパラメータの最大レベルを修正", FixKingParamMaxLevels},
    {"土地から無効な住民を削除", FixLandResidentList},
    {"不要なエフェクトを削除", RemoveNeedlessEffects},
    {"不要な商品を削除", RemoveNeedlessProducts},
    {"不要な ZZZ を削除", RemoveNeedlessZZZ},
    {"職場を知らない人の割り当てを解除", FixStaffAssign},
    {"土地の所有者を再設定", FixLandOwnerSetting},
    {"溜まり過ぎたスクリプトを削除", FixTooManyScriptsResidents},
    {"未公開職業購入費補償", CompensateUnreleasedJobPurchaseCost},
    {"泉と家具の絵を修正", RenewPictures},
    {"仲間モンスターの能力をレベルに合わせる", StrengthenMonsters},
    {"港を設置", MapSystem::PlacePorts},  // old realms had none
    {"しまってある家具を見つける", FindFurnitureInStock},
    {"戸口をふさぐ壁を削除", OpenDoorways},
    {"防壁の玄関に扉を付ける", HangGates},
    {"防壁と玄関の隙間をふさぐ", CloseGapsAtGates},
    {"部屋と部屋の間の壁を低くする", LowerWallsBetweenRooms},
    {"見つけた建物の下の地面を元に戻す", RestoreLandUnderFinds},
    {"飾った物をガラスケースの中に入れる", LowerExhibits},
};

}  // namespace

void PatchSystem::Init(World& world) {
    // The try block is inside the loop, so an exception ends a single repair. What that repair had
    // already changed remains.
    for (const auto& repair : kRepairs) try {
            int mended = repair.mend(world);
            if (mended > 0 && Config::DEBUG) Log::Info(fmt::format("{} ({})", repair.name, mended));
        } catch (const std::exception& error) {  // the realm starts anyway
            Faults::Report(repair.name, error);
        }
}

void PatchSystem::FollowClock() {
    int64_t now = AppData::GetTimeMillis();
    // Here -1 means that the time is not known. The saved date must not be overwritten with it.
    if (now == -1) return;
    // Stores the new date and at the same time computes how far the clock has gone back. If the
    // saved date is 10:00 and it is now 9:00, back is 3,600,000 ms. A clock that runs forward
    // gives a negative number, and nothing is moved.
    int64_t back = std::exchange(AppData::Saved(AppData::SAVEL_SAVEDATA_DATE), now) - now;
    if (back <= 0) return;
    auto move = [=](int64_t& time) {
        // An end at 10:30 becomes 9:30 in that case, so half an hour is still left to wait. The
        // lower limit of 1 keeps a small time from turning into 0.
        if (time > 0) time = std::max<int64_t>(time - back, 1);  // 0 means no time
    };
    // Points in the past move by the same amount as the ends, so the time that has passed since
    // then is preserved too.
    ForEachTime(world_, move, move);
}

}  // namespace game
