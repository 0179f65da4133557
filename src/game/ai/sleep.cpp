/*
 * Sends people to bed, restores one of their parameters overnight and starts their next day. Sleep
 * chooses between walking home and camping on the spot; the go-home state ends in the sleeping
 * state, which passes through lying down, sleeping and getting up. On the way, ai.work1 holds the
 * parameter that recovers, EXPECTED_PARAM_RECOVERY_RATE the goal in percent, and phaseBackup the
 * phase at which interrupted work may go on. Whatever lying down creates is remembered on the
 * blackboard, so that WakeUp can remove it however the sleep ends.
 */
#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/recover.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/dispatch_system.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/treasure_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gauge_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/components/visitor_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/define.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/town/visitor_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"

// Going home, sleeping and getting up.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using Ai::JourneyPhase::kNextCell;

// Values of ai.phase in STATE_SLEEP. Entering the state with phase 0 means kLiesDown, so the place
// is checked before anybody falls asleep.
enum SleepPhase { kLiesDown, kSleeps, kGetsUp };

// The result is either null or a living entity with a map chip, so callers need only the null
// check before they use mapChip().
const Entity* Underfoot(const Entity& e) {
    Location at = At(e);
    const Entity* chip = MapSystem::GetMapChip(e.world(), at.x, at.y, true);
    return IsAlive(chip) && chip->hasMapChip() ? chip : nullptr;
}
int CategoryUnderfoot(const Entity& e) {
    const Entity* chip = Underfoot(e);
    return chip ? chip->mapChip().GetData().category : -1;
}

bool IsAdventurer(const Entity& e) { return e.hasVisitor() && e.visitor().isAdventurer(); }

// The plot where a person sleeps: a resident's own, or the inn of a guest.
Entity* HomeOf(const Entity& e) {
    // The order counts: the owner check comes before the adventurer check, and only those who fail
    // both use their own plot. The result can be null, for example for a guest without an inn.
    if (e.hasOwnerPlayer()) return Recall(e, BKL::FRIEND_STAYING_INN_ENTITY_ID);
    if (IsAdventurer(e)) return Recall(e, BKL::ADVENTURER_STAYING_INN_ENTITY_ID);
    return Ai::LandOf(e);
}

// Plots are refused first, whatever chip lies there. The listed ground types then pass unless they
// are water; a chip of another type passes only as a tower or a cart park.
bool CanCampAt(World& world, Location cell) {
    const Chip* chip = world.system<MapSystem>().RecordAt(cell);
    if (!chip || LandSystem::GetLandHits(world, cell.x, cell.y)) return false;  // or in a house
    switch (chip->type) {
        case Chip::TYPE_TERRAIN:
        case Chip::TYPE_TERRAIN_BOUNDARY:
        case Chip::TYPE_ROAD:
        case Chip::TYPE_BRIDGE:
        case Chip::TYPE_FLOOR:
            return chip->category != Chip::CATEGORY_WATER;
    }
    return chip->category == Chip::CATEGORY_TOWER || chip->category == Chip::CATEGORY_CART_PARK;
}

bool CanCampHere(const Entity& e) { return CanCampAt(e.world(), At(e)); }

// People sleep at home or in a tent on open ground. In the wild, explorers put up their tents
// nearly anywhere, but not in a spring, nor on a special chest, which stays there. In town they
// would stand in the stable that lends them a mount, or on the steps of the town hall.
bool MaySleepHere(const Entity& e) {
    // Only residents without an owner player are tested further. Guests pass here on any cell.
    if (!e.hasResident() || e.hasOwnerPlayer()) return true;
    Location at = At(e);
    bool explores = e.ai().priorityState == Human::STATE_EXPLORE;
    // Someone with a house passes on any cell while not exploring; an explorer passes here only
    // inside the own plot. Both skip the chest and ground checks below.
    if (e.resident().isLivingHouse() &&
        (!explores || LandSystem::IsInLand(e.cell(), *e.resident().land)))
        return true;
    // This comes before the split between town and wild, because a special chest rules out its
    // cell in both.
    for (const Entity& chest : e.world().GetSubSet(ComponentType::Treasure))
        if (chest.treasure().GetData().isSpecial() && At(chest) == at) return false;
    // The strict ground rule holds for everybody who is not exploring, and for explorers inside
    // the town's territory.
    if (!explores || e.world().system<TownSystem>().IsTownTerritory(at.x, at.y))
        return CanCampHere(e);
    // In the wild a cell is refused only if it holds a facility with a recovery rate. Bare ground,
    // where Underfoot gives null, is fine.
    const Entity* building = Underfoot(e);
    return !building || !building->hasFacility() ||
           !building->facility().GetData().HasAvailableRecoveryRate();
}

// Takes the first bed on the plot that is assigned to this person and whose use count is not
// locked. Null means that the person needs a tent.
const Entity* BedOf(const Entity& e, const LandComponent& home) {
    for (const Entity* furniture : home.furnitures)
        if (IsAlive(furniture) && furniture->hasFacility() &&
            furniture->mapChip().GetData().category == Chip::CATEGORY_BED &&
            !furniture->facility().isUseCountLocked() && furniture->facility().IsAssigned(&e))
            return furniture;
    return nullptr;
}

// True: there was no bed at home when this person chose a place for the tent, but now there is.
// Explorers sleep where they are.
bool CampsBesideBed(const Entity& e) {
    // BedOf comes last because it goes through all the furniture; the cheaper checks rule out most
    // calls before that, which matters since tent sleepers ask in every update.
    const Entity* home = HomeOf(e);
    return home && e.ai().priorityState != Human::STATE_EXPLORE &&
           LandSystem::IsInLand(e.cell(), *home) && BedOf(e, home->land());
}

// A place for the tent of somebody without a bed: between the furniture, as long as there is room.
Location PlaceInside(World& world, const LandComponent& home) {
    // Leaves out the rim of the plot: 4 by 3 cells shrink to 2 by 1, starting one cell in. The
    // lower limit of 1 keeps a plot that is only one or two cells wide from asking for an empty
    // range.
    std::vector<Location> places =
        CellUtil::GetRange(home.xi + 1, home.yi + 1, std::max(home.width - 2, 1),
                           std::max(home.height - 2, 1), Direction::DOWN);
    std::vector<Location> free;
    for (Location at : places)
        if (const Chip* chip = world.system<MapSystem>().RecordAt(at);
            chip && (chip->type == Chip::TYPE_LAND || chip->type == Chip::TYPE_FLOOR))
            free.push_back(at);
    // When furniture covers all inner cells, any of them will do, so that the person still gets a
    // destination.
    return Random::Pick(free.empty() ? places : free);
}

// Queues the walk and then the change to STATE_SLEEP. The walk must end on the bed's own cell,
// because LieDown finds the bed by looking underfoot.
void GoToBed(Entity& e, const LandComponent& home) {
    const Entity* bed = BedOf(e, home);
    Location there = bed ? At(*bed) : PlaceInside(e.world(), home);
    e.human().FlagOff(Human::FLAG_DASH);
    Plan plan(e);
    plan.Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).Walk(there);
    if (bed) plan.Turn(bed->direction().dir == 0 ? 1 : 0);
    plan.State(Human::STATE_SLEEP);
}

// ---- Lying down on a tower, in a bed or in a tent. How well people rest depends on it.

// Watchmen are awake at night, unless they have a task that comes before their post.
bool WatchesAtNight(const Entity& e) {
    return e.human().Check(Human::FLAG_LOOKOUT) && Ai::IsFree(e, Ai::kBackToPost);
}

// The same question serves both shifts: a watchman on duty gets up for the night, everybody else
// for the day.
bool IsTimeToBeAwake(const Entity& e) {
    return WatchesAtNight(e) ? AppData::IsNight() : AppData::IsDaylight();
}

// Work often ends at a store or in a field, where nobody can camp. People walk on a little and try
// again, until the night is over.
void LookForAnotherPlace(Entity& e) {
    constexpr int kTries = 20, kWalks = 1;
    if (IsTimeToBeAwake(e)) return AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    std::optional<Location> spot = FindSpotToStroll(e);
    // Draws again up to 20 times while the spot is unsuitable. The last draw is not tested here,
    // but kLiesDown checks the cell after the walk and comes back to this search if need be.
    for (int i = 0; i < kTries && spot && !CanCampAt(e.world(), *spot); i++)
        spot = FindSpotToStroll(e);
    e.human().FlagOn(Human::FLAG_SLEEPY);  // nobody calls the person to a building site
    // Wandering is only a detour: with STATE_SLEEP as the next state, the ToNextState after the
    // walk leads back to kLiesDown.
    e.ai().nextState = Human::STATE_SLEEP;
    AISystem::ChangeState(e, Human::STATE_WANDER, spot ? kWalks : 0);
    if (!spot) return;
    Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).Walk(*spot).Wait(20);
    AISystem::ToNextState(e, 0);
}

// The tent stands in for the sleeper, who becomes invisible. FLAG_TENT tells Rest to recover more
// slowly and WakeUp what it has to undo.
int PitchTent(Entity& e) {
    constexpr int kPicture = 85;
    e.human().FlagOn(Human::FLAG_TENT);
    Entity& tent = e.world().CreateGadget(
        e, {.res = AppData::RSRES_GAME, .seb = kPicture, .offset = {0, -50, 0}});
    Remember(e, BKL::TENT_ENTITY_ID, tent);
    e.AddInvisible();
    return Define::MAX_TENT_ENERGY_RECOVERY_RATE;
}

// Picks the posture and returns how many percent it adds to the present rate. A lookout without a
// house is handled first and sleeps standing, even before the chip underfoot is looked at.
int LieDown(Entity& e, int param) {
    Human& human = e.human();
    if (human.Check(Human::FLAG_LOOKOUT) && e.hasResident() && !e.resident().isLivingHouse()) {
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_LOOKOUT_SLEEP, false);
        return Define::MAX_STANDING_SLEEP_ENERGY_RECOVERY_RATE;
    }
    const Entity* bed = Underfoot(e);
    // A chip without a facility has no recovery rate to ask for, so it counts as no bed and the
    // person pitches a tent.
    if (!bed || bed->mapChip().GetData().category != Chip::CATEGORY_BED || !bed->hasFacility())
        return PitchTent(e);
    human.FlagOff(Human::FLAG_TENT);
    Ai::LieOnBed(e, *bed);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_SLEEP, false);
    return bed->facility().GetRecoveryRate(param);
}

void FallAsleep(Entity& e) {
    int param = e.ai().work1;
    Ai::ShowRecovery(e, param);
    Remember(e, BKL::ZZZ_ENTITY_ID,
             e.world().CreateGadget(e, {.res = AppData::RSRES_GAME,
                                        .seb = RESGAME_SEB_SNORE,
                                        .anim = true,
                                        .offset = {0, -50, 0}}));
    // The goal is the present rate plus what the place gives, at most 100. Someone at 30 percent
    // in a bed worth 40 sleeps until 70; at 80 percent the sum of 120 becomes 100.
    int rest = LieDown(e, param) + Param::GetRate(&e, param);
    e.ai().bi.Set(BKI::EXPECTED_PARAM_RECOVERY_RATE, std::min(rest, 100));
    Plan(e).Say(BalloonFlags::Sleep);
}

// True: the person is as well rested as this bed allows. People who recover are checked in every
// update, all others now and then.
bool Rest(Entity& e) {
    AIComponent& ai = e.ai();
    // One step of recovery falls on every 3rd count of the loop, but only on every 10th in a tent,
    // so a tent takes more than three times as long for the same gain.
    bool recovers = ai.loopCounter % (e.human().Check(Human::FLAG_TENT) ? 10 : 3) == 0;
    if (!recovers && !e.human().Check(Human::FLAG_RECOVERY)) return false;
    int param = ai.work1, most = Param::GetMaxValue(&e, param);
    Parameter& rest = e.parameter()[param];
    // A step is one percent of the maximum, rounded down but at least 1: a maximum of 250 gains 2,
    // one of 40 gains 1. Without the lower limit, a maximum below 100 would never recover.
    if (recovers) rest.Add(std::max(most / 100, 1), most);
    int expected = ai.bi.Get(BKI::EXPECTED_PARAM_RECOVERY_RATE, 100);
    if (Param::GetRate(&e, param) < expected) return false;
    // Steps can overshoot the goal, so the value is set to it exactly: 70 percent of 250 is 175.
    // The product is taken in 64 bits because a large maximum times 100 could overflow an int.
    rest.Set(int(int64_t(expected) * most / 100), most, false);
    if (Entity* gauge = Recall(e, BKL::RECOVERY_GAUGE_ENTITY_ID); gauge && gauge->hasGauge())
        gauge->gauge().frameMax = 0;
    return true;
}

// A recall wakes people at once. Those with FLAG_RECOVERY go only by being rested, whatever the
// hour; for all others the hour counts and rested is ignored. Their random draw on every 20th
// count keeps a town from rising in the same update.
bool WantsToGetUp(Entity& e, bool rested) {
    const Human& human = e.human();
    if (human.Check(Human::FLAG_RECALL)) return true;
    if (human.Check(Human::FLAG_RECOVERY)) return rested;
    return e.ai().loopCounter % 20 == 0 && IsTimeToBeAwake(e) && Random::Hits(30);
}

// Chooses what follows the night; the first case that fits wins. Guests leave or wander, then come
// crafting, idle people, recalled explorers and finally those who return to their former work.
void BeginTheDay(Entity& e) {
    AIComponent& ai = e.ai();
    Human& human = e.human();
    // Taken out and cleared in one step, so that an old phase cannot be resumed after a later
    // night. The branches for guests and crafting ignore it and start at 0.
    int phase = std::exchange(ai.phaseBackup, 0);
    if (IsAdventurer(e)) {
        if (ai.bi.Get(BKI::ADVENTURER_STAYING_DAY_COUNT, 0) >= Define::ADVENTURER_STAYING_DAYS)
            VisitorSystem::ReturnAdventurerToCountry(e, false);
        else
            ai.nextState = Human::STATE_WANDER;
        return AISystem::ToNextState(e, 0);
    }
    const HouseData* house = e.hasResident() ? e.resident().houseData() : nullptr;
    bool owns = LandSystem::IsHouseowner(&e);
    if (owns && house && house->Check(HouseData::FLAG_CRAFTABLE) && Ai::IsFree(e, Ai::kToWorkshop))
        ai.priorityState = Human::STATE_CRAFTING;
    // Also reached by people who had crafting as their priority before and own no house; only an
    // owner's counter for the day is reset.
    if (ai.priorityState == Human::STATE_CRAFTING) {
        if (owns) ai.bi.Set(BKI::CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY, 0);
        return AISystem::ToNextState(e, 0);
    }
    // Nothing is waiting. UpdateSleeping has already turned STATE_WANDER into 0 in both fields, so
    // people who merely wandered before the night end up here too.
    if (ai.priorityState == 0 && ai.nextState == 0) {
        if (house) {
            Plan(e).State(Human::STATE_USE_FURNITURE);
            return;
        }
        return AISystem::ToNextState(e, phase);
    }
    if (human.Check(Human::FLAG_RECALL))
        return e.world().system<DispatchSystem>().RecallExplorer(e, false);
    // A watchman who slept on the assigned tower is already at the post; from anywhere else the
    // climb comes first. This replaces the phase kept from before the night.
    if (WatchesAtNight(e)) {
        const Entity* tower = Underfoot(e);
        phase = tower && tower->id() == human.staffId ? Ai::WatchPhase::kOnTop
                                                      : Ai::WatchPhase::kClimbs;
    }
    // Sleep stores kNextCell for explorers and raiders, so they mount and travel on from where
    // they camped. A smaller phase belongs to the time before the journey proper and starts again
    // from 0.
    if (ai.priorityState == Human::STATE_EXPLORE || ai.priorityState == Human::STATE_RAIDING) {
        if (phase < kNextCell)
            phase = 0;
        else
            Mount(e);
    }
    AISystem::ToNextState(e, phase);
}

// WakeUp comes first, so that the person is visible again before the balloon appears. The ladder
// must come before BeginTheDay, which queues the way to the next state.
void GetUp(Entity& e) {
    Human& human = e.human();
    AISystem::WakeUp(e);
    Plan(e).Say(BalloonFlags::WakeUp).Wait(20);
    if (!WatchesAtNight(e) && CategoryUnderfoot(e) == Chip::CATEGORY_TOWER) DownLadder(e);
    human.FlagOff(Human::FLAG_RECOVERY);
    BeginTheDay(e);
}

}  // namespace

// The span runs across midnight, from 20 in the evening to 6 in the morning.
bool AISystem::IsSleepTime() { return AppData::IsHourBetween(20, 6); }

// Only prepares the next state and leaves the rest to ToNextState. Houses and inns lead to
// STATE_GO_HOME; explorers, and residents without a house on suitable ground, go straight to
// STATE_SLEEP.
void AISystem::Sleep(Entity& e) {
    AIComponent& ai = e.ai();
    // Checks the coming state as well as the present one, so that repeated calls in the same
    // evening do not restart the way to bed.
    for (int state : {ai.state, ai.nextState})
        if (state == Human::STATE_SLEEP || state == Human::STATE_GO_HOME ||
            state == Human::STATE_RETURN_EXIT)
            return;
    // Stays on during the way to bed; EnterSleeping clears it.
    e.human().FlagOn(Human::FLAG_SLEEPY);
    e.RemoveInvisible();
    if (e.hasOwnerPlayer() || IsAdventurer(e)) {
        if (HomeOf(e))
            ai.nextState = Human::STATE_GO_HOME;
        else if (IsAdventurer(e))
            return VisitorSystem::ReturnAdventurerToCountry(e, true);
    } else if (ai.priorityState == Human::STATE_EXPLORE) {
        // Explorers never walk home for the night. They camp where they are, and BeginTheDay lets
        // them go on at the next cell.
        ai.phaseBackup = kNextCell;
        ai.nextState = Human::STATE_SLEEP;
    } else if (e.hasResident() && e.resident().isLivingHouse()) {
        ai.nextState = Human::STATE_GO_HOME;
    } else if (e.hasResident() && CanCampHere(e)) {
        ai.phaseBackup = ai.priorityState == Human::STATE_RAIDING ? kNextCell : 0;
        ai.nextState = Human::STATE_SLEEP;
    } else if (ai.state == ai.priorityState) {
        ai.nextState = Human::STATE_WANDER;  // otherwise the old work starts again each time
    }
    ToNextState(e, 0);
}

void AISystem::WakeUp(Entity& e) {
    BlackboardLong& memory = e.ai().bl;
    // Pop also forgets the id. GetUp and ExitSleeping both come through here, and the second call
    // then gets -1 for each, which DestroyEntity has to accept.
    for (BKL thing : {BKL::RECOVERY_GAUGE_ENTITY_ID, BKL::ZZZ_ENTITY_ID, BKL::TENT_ENTITY_ID})
        e.world().DestroyEntity(memory.Pop(thing, -1));
    // The gadgets go in any state, but only a sleeper has an invisible body, a changed layer or a
    // sleeping animation to put right.
    if (e.ai().state != Human::STATE_SLEEP) return;
    if (e.human().Check(Human::FLAG_TENT))
        e.human().FlagOff(Human::FLAG_TENT);
    else
        ChangeLayer(e, Human::IMG_FURNITURE, -2);
    e.RemoveInvisible();
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
}

void AISystem::WakeUpAndKeep(Entity& e, int updates) {
    AIComponent& ai = e.ai();
    // Read before anything below can change the state, since the last line depends on what the
    // person was doing when the call came.
    bool sleeps = ai.state == Human::STATE_SLEEP;
    if (!sleeps) Plan(e).Say(BalloonFlags::WakeUp).Wait(20);
    WakeUp(e);
    e.human().awakeTimer = updates;
    ToNextState(e, std::exchange(ai.phaseBackup, 0));
    if (sleeps) ai.phase = kGetsUp;  // people who were awake do not need to get up
}

// ---- On the way home

enum HomePhase { kSetOut, kToDoor, kAtDoor, kToBed };

// Someone already on the plot skips the dash to the entrance. Without a home the phase is kSetOut,
// where the update gives up and moves on to the next state.
void Ai::EnterGoHome(Entity& e) {
    const Entity* home = HomeOf(e);
    e.ai().phase = home && LandSystem::IsInLand(e.cell(), *home) ? kAtDoor : kSetOut;
}

void Ai::UpdateGoHome(Entity& e) {
    AIComponent& ai = e.ai();
    // Looked up in every update, because the home can disappear while the person is walking there.
    const Entity* home = HomeOf(e);
    switch (ai.phase) {
        case kSetOut: {
            if (!home) return AISystem::ToNextStateImmediate(e, 0);
            const Entity* door =
                LandSystem::SearchMapChip(home, Chip::TYPE_ENTRANCE, Chip::CATEGORY_ENTRANCE);
            // A plot without an entrance is no obstacle: the next update goes on with kAtDoor and
            // walks directly to the bed.
            ai.phase = door ? kToDoor : kAtDoor;
            if (!door) return;
            const PositionComponent& p = door->position();
            e.human().FlagOn(Human::FLAG_DASH);
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_DASH)
                .WalkTo(int(p.x), int(p.z))
                .Phase(kAtDoor);
            return;
        }
        case kAtDoor:
            if (!home) return AISystem::ToNextStateImmediate(e, 0);
            ai.phase = kToBed;
            return GoToBed(e, home->land());
        default:
            // kToDoor and kToBed both wait here for their scripts, which end by setting a new
            // phase or state. If the scripts run out without that, the way home starts afresh.
            if (ai.scripts.empty()) ai.phase = kSetOut;
    }
}

// Runs however the state is left, so an interrupted dash does not carry over into the next one.
void Ai::ExitGoHome(Entity& e) { e.human().FlagOff(Human::FLAG_DASH); }

// ---- Asleep

// A night gives back one thing. If there is no free spring, HP come back in bed. Adventurers never
// use a spring.
static int ChooseRecovery(const Entity& e) {
    constexpr int kRested = 50;  // percent
    int energy = Param::GetRate(&e, Param::Energy);
    if (energy < kRested) return Param::Energy;
    // With energy at 80, HP at 60 and MP at 70, the night restores HP if no spring is free,
    // otherwise MP, as 70 is below 80. With energy at 40, HP and MP are not even compared.
    if (Param::GetRate(&e, Param::HP) < energy && !Ai::SearchAvailableRecoveryHpFacility(e))
        return Param::HP;
    return Param::GetRate(&e, Param::MP) < energy ? Param::MP : Param::Energy;
}

void Ai::EnterSleeping(Entity& e) {
    Halt(e);
    e.human().FlagOff(Human::FLAG_SLEEPY);
    e.ai().work1 = ChooseRecovery(e);  // the state before has used it as a counter
}

void Ai::UpdateSleeping(Entity& e) {
    constexpr int kOpenTent = 1;
    AIComponent& ai = e.ai();
    switch (ai.phase) {
        case kLiesDown:  // where the last way ended
            if (!MaySleepHere(e)) return LookForAnotherPlace(e);
            // Someone who lies down elsewhere on the plot although a bed is assigned is sent
            // through STATE_GO_HOME, which ends at that bed.
            if (CategoryUnderfoot(e) != Chip::CATEGORY_BED && CampsBesideBed(e))
                return AISystem::ChangeState(e, Human::STATE_GO_HOME, 0);
            FallAsleep(e);
            ai.phase = kSleeps;
            return;
        case kSleeps: {
            if (e.human().Check(Human::FLAG_TENT) && CampsBesideBed(e))
                return AISystem::ChangeState(e, Human::STATE_GO_HOME, 0);
            // The ground under a tent can change during the night, so the place is tested again,
            // but only on every 20th count. Beds are not tested again.
            if (ai.loopCounter % 20 == 0 && e.human().Check(Human::FLAG_TENT)) {
                if (!MaySleepHere(e)) return LookForAnotherPlace(e);  // somebody builds there
                Entity* tent = Recall(e, BKL::TENT_ENTITY_ID);
                if (tent && AppData::IsHourBetween(6, 19)) tent->seb().frame = kOpenTent;
            }
            bool rested = Rest(e);
            if (!WantsToGetUp(e, rested)) return;
            // Wandering is no work worth resuming. With both fields at 0, BeginTheDay treats the
            // person as idle and can offer the furniture of the house.
            if (ai.priorityState == Human::STATE_WANDER) ai.priorityState = 0;
            if (ai.nextState == Human::STATE_WANDER) ai.nextState = 0;
            GetUp(e);
            ai.phase = kGetsUp;
            return;
        }
        case kGetsUp:
            // The scripts queued on waking should lead out of this state. If they are used up and
            // the person is still here, the log notes it and the next state starts at once, so
            // that nobody stays stuck in bed.
            if (!ai.scripts.empty()) return;
            Log::Info(fmt::format("{} 睡眠中にはまった", e.human().name));
            return AISystem::ToNextStateImmediate(e, 0);
        default:
            ai.phase = kSleeps;
    }
}

// Also cleans up after exits that bypass GetUp, such as moving from a tent to a new bed or looking
// for another place.
void Ai::ExitSleeping(Entity& e) {
    AIComponent& ai = e.ai();
    AISystem::WakeUp(e);
    // Gives back enough to work: a town whose people were all beaten must build its first spring.
    if (Param::GetValue(&e, Param::HP) < 1) Param::SetValue(&e, Param::HP, 1);
    // The goal belongs to this night only; FallAsleep works out a new one from the rate at that
    // time.
    ai.bi.Remove(BKI::EXPECTED_PARAM_RECOVERY_RATE);
    ai.subject = ai.subject2 = ai.subject3 = nullptr;
}

}  // namespace game
