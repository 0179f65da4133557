
/*
 * Runs two daily pastimes with one set of functions: using furniture at home and using facilities
 * in town. A Leisure record holds what differs between them, and the public functions at the end
 * merely pass the right one. Decide remembers a place, Enter claims it, Update walks there, sits,
 * waits and stands up, and Exit releases whatever is still held. The place lives in the blackboard
 * between updates, as does a dish being cooked. After each visit the place counts as used today
 * and the cycle begins again with another one, until the time is over.
 */
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/choices.h"
#include "game/ai/craft.h"
#include "game/ai/define.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/recover.h"
#include "game/ai/states.h"
#include "game/combat/skill_system.h"
#include "game/common/clock.h"
#include "game/common/time_units.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

// People sit on a chair at home in the morning and in the evening, and bathe in town in the
// afternoon. Both teach a little. Beside a stove they sometimes cook a dish.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// What sets one pastime apart: its state, the blackboard key for the chosen place, the resident's
// list of places used today, the hours and the candidates. The list is a pointer to a member, so
// the same code can reach either one through the resident at hand.
struct Leisure {
    int state;
    BKL place;
    OrderedSet<Entity*> ResidentComponent::*usedToday;
    bool (*isTime)();
    Entities (*places)(const Entity& e);
};

// A place can be taken if it is alive, available, has no staff and was not used by this resident
// today. The cast is there for the lookup alone, as the set holds pointers to non-const entities.
bool IsFree(const Entity* place, const OrderedSet<Entity*>& used) {
    return IsAlive(place) && place->hasFacility() && place->facility().isAvailable() &&
           place->facility().NotAnyStaff() && !used.Contains(const_cast<Entity*>(place));
}

constexpr Leisure kAtHome{
    Human::STATE_USE_FURNITURE, BKL::USE_FURNITURE_ENTITY_ID,
    &ResidentComponent::usedFurnituresOneday,
    [] { return AppData::IsHourBetween(6, 10) || AppData::IsHourBetween(18, 24); },
    [](const Entity& e) {
        const ResidentComponent& resident = e.resident();
        if (!resident.isLivingHouse()) return Entities{};
        // This is a copy, so the filter below does not take furniture out of the house.
        Entities furniture = resident.land->land().furnitures;
        std::erase_if(furniture, [](const Entity* f) {
            if (!IsAlive(f) || !f->hasFacility()) return true;
            int category = f->mapChip().GetData().category;
            // A piece with a craft group is kept only as furniture or for cooking, so a workbench
            // of another category is not a place to sit. A piece with craft group -1 is kept
            // whatever its category.
            return f->facility().GetData().craftGroup != -1 &&
                   category != Chip::CATEGORY_FURNITURE && category != Chip::CATEGORY_COOKING;
        });
        return furniture;
    }};
constexpr Leisure kInTown{
    Human::STATE_USE_OUTDOOR_FACILITY, BKL::USE_FACILITY_ENTITY_ID,
    &ResidentComponent::usedOutdoorFacilityOneday, [] { return AppData::IsHourBetween(12, 18); },
    [](const Entity& e) {
        const Entity* town = e.resident().town;
        const Entities* buildings =
            IsAlive(town) ? e.world().system<TownSystem>().GetBuildings(town->town().id) : nullptr;
        // A town without a list of buildings yields no candidates instead of a null pointer.
        return buildings ? *buildings : Entities{};
    }};

// Picks at random among the candidates that are free, or returns null if none is left. It does not
// look at the hour; that is left to the callers.
Entity* FindPlace(const Entity& e, const Leisure& leisure) {
    if (!e.hasResident()) return nullptr;
    Entities places = leisure.places(e);
    std::erase_if(places, [&](const Entity* place) {
        return !IsFree(place, e.resident().*leisure.usedToday);
    });
    return Random::PickOr<Entities, Entity*>(places, nullptr);
}

bool Decide(Entity& e, const Leisure& leisure) {
    // The hour is tested first, so no list is built outside the proper time.
    const Entity* place = leisure.isTime() ? FindPlace(e, leisure) : nullptr;
    if (!place) return false;
    // Stored before the state change, because Enter looks the place up under the same key.
    Remember(e, leisure.place, *place);
    AISystem::ChangeState(e, leisure.state, 0);
    return true;
}

void Enter(Entity& e, const Leisure& leisure) {
    Entity* place = Recall(e, leisure.place);
    // Nothing is remembered when the state restarts itself after a visit, so a new place is sought
    // here. If there is none, the pastime ends at once.
    if (!place) place = FindPlace(e, leisure);
    if (!place) return AISystem::ToNextStateImmediate(e, 0);
    Remember(e, leisure.place, *place);
    // The place is claimed before the walk, so others see that it has staff. Update tests the
    // claim again on arrival.
    place->facility().AssignStaff(&e);
}

// ---- Dishes that a kitchen makes now and then

const ItemData* ChooseDish(Entity& e, const FacilityData& stove) {
    // Most furniture has craft group -1 or fails the draw, and then the visit goes on without a
    // dish.
    if (stove.craftGroup == -1 || !Random::Hits(Define::CRAFT_SUCCESS_RATE)) return nullptr;
    int wits = Param::GetValue(&e, Param::Intelligence);
    List<const ItemData*> dishes;
    // A dish must belong to the stove's group and be within the cook's intelligence. Food must
    // have been crafted before, and tools or harvest goods must have been found, so a kitchen does
    // not invent new dishes.
    for (const ItemData& item : Data::itemData)
        if (item.craftGroup == stove.craftGroup && item.CraftTermIntelligence() <= wits &&
            ((item.Check(ItemData::FLAG_FOOD) && item.IsCrafted()) ||
             (item.Check(ItemData::FLAG_TOOL | ItemData::FLAG_HARVEST) && item.isFound())))
            dishes.push_back(&item);
    return Random::PickOr<List<const ItemData*>, const ItemData*>(dishes, nullptr);
}

const ItemData* DishInWork(const Entity& e) {
    // The dish is kept as an id and looked up each time. Without one the search runs with -1, and
    // callers take a null result as no dish in work.
    return Data::itemData.Find(e.ai().bi.Get(BKI::CRAFT_DATA_ID, -1));
}

void ServeDish(Entity& e, ItemData& dish) {
    const PositionComponent& p = e.position();
    Entity& product = e.world().CreateProduct({p.x, p.y, p.z}, DataTypes::Item, dish.id, 1);
    product.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    product.AddGatherable({});
    // Reserved at once, so that nobody else picks up the dish before the cook lifts it.
    // AddGatherable has to come first, since it creates the component used here.
    product.gatherable().Reserve(&e);
    e.world().CreateEffect({p.x, p.y, p.z}, EffectIds::KIRAKIRA);
    dish.AddCraftCount(1);
    // The Lift command planned in StandUp picks up the subject stored here.
    e.ai().subject4 = &product;
    // Without the keys DishInWork no longer finds the dish, so it cannot be served twice.
    e.ai().bi.Remove(BKI::CRAFT_DATA_TYPE);
    e.ai().bi.Remove(BKI::CRAFT_DATA_ID);
}

// ---- Sitting there

void SitDown(Entity& e, const Entity& place, bool atHome) {
    AIComponent& ai = e.ai();
    const FacilityData& data = place.facility().GetData();
    const Chip& chip = place.mapChip().GetData();
    const ItemData* dish = ChooseDish(e, data);
    if (dish) {
        ai.bi.Set(BKI::CRAFT_DATA_TYPE, DataTypes::Item);
        ai.bi.Set(BKI::CRAFT_DATA_ID, dish->id);
    }
    e.position().offsetY = float(data.GetOffsetY(place.direction().dir, chip.rotation));
    Plan(e)
        .Turn(FacilitySystem::GetUserDirection(&place))
        .Animate(data.motion)
        .Say(dish                                                 ? BalloonFlags::CraftStart
             : atHome && chip.category == Chip::CATEGORY_TRAINING ? BalloonFlags::Training
                                                                  : BalloonFlags::UseFurniture);
    // The count must be reset before the skill is tried, since the skill may set it again. It then
    // starts at the dish's full craft time instead of 0, which leaves next to nothing to wait for
    // in kUses.
    ai.loopCounter = 0;
    if (dish)
        SkillSystem::UseActivitySkillIfSatisfyConditions(
            e, SkillData::TYPE_CRAFT_SKIP,
            [&](const SkillData&) { ai.loopCounter = Ai::CalcCraftTimeFrame(e, *dish); });
}

void Refresh(Entity& e, const Entity& place) {
    // A result of -1 means that there is nothing to restore here.
    int param = Ai::DecideRecoveryParamId(e, place);
    if (param != -1) Ai::GiveBack(e, param, Ai::CalcRecoveryValue(e, place, param));
}

// Ends a visit: frees the place, serves the dish, teaches, and queues the short pause before the
// next round.
void StandUp(Entity& e, Entity& place, const Leisure& leisure) {
    AIComponent& ai = e.ai();
    const FacilityComponent& facility = place.facility();
    place.facility().UnassignStaff(&e);
    // With the place forgotten, the next kSetOut cannot recall it and restarts the state, which
    // makes Enter choose another one.
    ai.bl.Remove(leisure.place);
    (e.resident().*leisure.usedToday).Add(&place);
    e.position().offsetY = 0;
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
    // Fetched before ServeDish removes the keys. The cast is needed because serving raises the
    // item's craft count.
    auto* dish = const_cast<ItemData*>(DishInWork(e));
    if (dish) ServeDish(e, *dish);
    Plan(e).Say(dish ? BalloonFlags::CraftEnd : BalloonFlags::UseFurnitureEnd);
    if (!e.hasOwnerPlayer()) {  // a friend's character does not learn here
        List<FacilityData::BonusParam> lessons = facility.GetAvailableBonusParams();
        Random::Shuffle(lessons);
        // The shuffle makes the choice random, and the smaller number decides: a draw of 3 with
        // two lessons on offer teaches two.
        size_t most = size_t(Random::Rand(1, 3));
        for (size_t i = 0; i < std::min(most, lessons.size()); i++)
            Plan(e).Exp(lessons[i].ParamId, lessons[i].Value);
        if (facility.GetData().Check(FacilityData::FLAG_EXTRA_RECOVERY_FACILITY)) Refresh(e, place);
    }
    Plan(e).Wait(10);
    // Lifting comes after the pause, when the dish has had time to pop up. Phase 0 is kSetOut, so
    // the resident then looks at the clock and chooses again.
    if (dish) Plan(e).Lift();
    Plan(e).Phase(0);
}

void Update(Entity& e, const Leisure& leisure) {
    enum { kSetOut, kWalks, kArrived, kUses, kLeaves };
    AIComponent& ai = e.ai();
    // During these two phases the queue does the work, and its last command sets the next phase.
    // An empty queue while the phase still stands means that this command was lost.
    if (ai.phase == kWalks || ai.phase == kLeaves) {
        if (ai.scripts.empty()) ai.phase = kSetOut;  // the walk was interrupted
        return;
    }
    // Time, waiting states and freedom are tested here alone, between visits. Somebody who already
    // sits finishes the visit even if the hour passes.
    if (ai.phase == kSetOut &&
        (!leisure.isTime() || ai.nextState != 0 || !Ai::IsFree(e, Ai::kToOwnWork)))
        return AISystem::ToNextStateImmediate(e, 0);
    Entity* place = Recall(e, leisure.place);
    // The place is gone or was forgotten after a visit. Restarting the state lets Enter find a new
    // one.
    if (!place) return AISystem::ChangeState(e, leisure.state, 0);
    switch (ai.phase) {
        case kSetOut: {
            Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).WalkToUse(*place).Phase(kArrived);
            ai.phase = kWalks;
            return;
        }
        case kArrived:
            // Marking the place as used keeps the resident from choosing it again today and
            // failing the same way.
            if (!HasReached(e, *place)) {  // no way leads to it
                (e.resident().*leisure.usedToday).Add(place);
                return AISystem::ToNextStateImmediate(e, 0);
            }
            // Somebody else holds the place. It is forgotten as well as marked, so the restart
            // does not recall it.
            if (!place->facility().IsAssigned(&e)) {
                (e.resident().*leisure.usedToday).Add(place);
                ai.bl.Remove(leisure.place);
                e.world().CreateFukidashi(e, 0, BalloonFlags::SomeoneUsing, 20);
                return AISystem::ChangeState(e, leisure.state, 0);
            }
            SitDown(e, *place, leisure.state == Human::STATE_USE_FURNITURE);
            ai.phase = kUses;
            return;
        case kUses: {
            const ItemData* dish = DishInWork(e);
            // A dish takes as long as its craft time, otherwise the facility's work time at its
            // limit level applies. With 600 frames the resident rises when the loop counter
            // reaches 601.
            int frames =
                dish
                    ? Lib::SecToFrame(Ai::CalcCraftTimeSec(e, *dish))
                    : place->facility().GetData().GetWorkTimeFrames(place->facility().limitLevel());
            if (frames >= ai.loopCounter) return;
            StandUp(e, *place, leisure);
            ai.phase = kLeaves;
        }
    }
}

// Cleans up from any phase, including a visit broken off halfway: seat height, a carried dish, the
// claim and the keys. After a normal StandUp most of this finds nothing left to do.
void Exit(Entity& e, const Leisure& leisure) {
    AIComponent& ai = e.ai();
    e.position().offsetY = 0;
    AISystem::DropGatherableIfCarrying(e);
    if (Entity* place = Recall(e, leisure.place)) place->facility().UnassignStaff(&e);
    ai.bi.Remove(BKI::CRAFT_DATA_TYPE);
    ai.bi.Remove(BKI::CRAFT_DATA_ID);
    ai.bl.Remove(leisure.place);
}

}  // namespace

// Unlike the Decide functions, these searches ignore the hour and change nothing.
Entity* Ai::SearchAvailableFurnitureRandomly(const Entity& e) { return FindPlace(e, kAtHome); }
Entity* Ai::SearchAvailableOutdoorFacilityRandomly(const Entity& e) {
    return FindPlace(e, kInTown);
}

bool Ai::DecideUseFurniture(Entity& e) { return Decide(e, kAtHome); }
void Ai::EnterUseFurniture(Entity& e) { Enter(e, kAtHome); }
void Ai::UpdateUseFurniture(Entity& e) { Update(e, kAtHome); }
void Ai::ExitUseFurniture(Entity& e) { Exit(e, kAtHome); }

// The outdoor pastime needs a lucky draw before its hour is even tested; the one at home does not.
bool Ai::DecideUseOutdoorFacility(Entity& e) { return Random::Hits(30) && Decide(e, kInTown); }
void Ai::EnterUseOutdoorFacility(Entity& e) { Enter(e, kInTown); }
void Ai::UpdateUseOutdoorFacility(Entity& e) { Update(e, kInTown); }
void Ai::ExitUseOutdoorFacility(Entity& e) { Exit(e, kInTown); }

}  // namespace game
