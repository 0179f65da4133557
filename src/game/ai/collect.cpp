/*
 * Runs the collecting state of a resident as a chain of phases. DecideCollecting picks a spot by
 * the category of the house and remembers it on the blackboard; UpdateCollecting recalls it on
 * each call, walks there, counts the updates of the search, makes the catch and brings it to the
 * hall. What takes time is queued through Plan, and a Phase command at the end of the queue starts
 * the next step, so kWalks and kCarries need no case of their own. ExitCollecting lets go of the
 * catch and clears the blackboard.
 */
#include "game/ai/collect.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/craft.h"
#include "game/ai/plan.h"
#include "game/ai/ranch.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/data/balloon_flags.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/animal_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

// Collectors catch beetles, fish and animals in the morning and bring them to the collector's hall.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// A chip that is gone gives −1 instead of a category, so callers can compare the result without
// testing the pointer first.
int CategoryOf(const Entity* chip) {
    return IsAlive(chip) && chip->hasMapChip() ? chip->mapChip().GetData().category : -1;
}

// Picks at random among the facilities of the resident's own town; null if there is none. Whether
// a way leads there is not asked here but found out on arrival.
Entity* FindSpot(const Entity& e, int category) {
    Entities spots;
    for (Entity& facility : e.world().GetSubSet(ComponentType::Facility))
        if (facility.facility().belongTown == e.resident().town &&
            CategoryOf(&facility) == category)
            spots.push_back(&facility);
    return Random::PickOr<Entities, Entity*>(spots, nullptr);
}

// Null for other kinds of houses and where no spot exists; DecideCollecting treats both as nothing
// to do.
Entity* SpotFor(const Entity& e, const HouseData& house) {
    switch (house.category) {
        case HouseData::CATEGORY_INSECTARIUM:
            return FindSpot(e, Chip::CATEGORY_INSECT_SPOT);
        case HouseData::CATEGORY_AQUARIUM:
            return FindSpot(e, Chip::CATEGORY_FISHING_SPOT);
        case HouseData::CATEGORY_ZOO:
            return e.world().system<AnimalSystem>().SearchFeedWithAnimals(true);
    }
    return nullptr;
}

// Changes the weapon image to the first fitting tool in the equipment table. Whoever does not fish
// gets the net, also for animals. UpdateCollecting calls ShowWornEquipment when the wait is over.
void TakeTool(Entity& e, const Entity& spot, bool fishes) {
    const EquipData* tool = Data::equipData.First([&](const EquipData& t) {
        return t.Check(fishes ? EquipData::FLAG_FISHING_ROD : EquipData::FLAG_BUTTERFLY_NET);
    });
    if (tool) AISystem::ChangeWeaponImage(e, tool);
    Plan plan(e);
    plan.Turn(FacilitySystem::GetUserDirection(&spot)).Say(BalloonFlags::Collecting);
    if (fishes)
        plan.Play(AnimationSet::BEHAVIOR_FISHING_START)
            .Animate(AnimationSet::BEHAVIOR_FISHING_WAIT);
    else
        plan.Animate(spot.facility().GetData().motion);
}

// True: a fish has bitten, or the time is up.
bool Waits(Entity& e, bool fishes) {
    BlackboardInt& memory = e.ai().bi;
    int frame = memory.Get(BKI::COLLECTING_FRAME, 0), length = Ai::CalcCollectingTimeFrame(e);
    if (fishes) {
        int catching = AnimationSet::GetLength(e, AnimationSet::BEHAVIOR_FISHING_DRAW);
        // Counted back from the end, so that the draw finishes with the wait: with a length of 100
        // and a draw of 20 frames, the bite shows at frame 70 and the draw starts at 80.
        if (frame == length - 10 - catching) Plan(e).Animate(AnimationSet::BEHAVIOR_FISHING_CAUGHT);
        if (frame == length - catching) Plan(e).Animate(AnimationSet::BEHAVIOR_FISHING_DRAW);
    }
    // The old value is compared after the new one is stored. Counting from 0 with a length of 100,
    // the 101st call is the first to return true.
    memory.Set(BKI::COLLECTING_FRAME, frame + 1);
    return frame >= length;
}

// False: there was nothing to catch.
bool CatchPiece(Entity& e, int category) {
    List<const CollectionData*> pieces;
    for (const CollectionData& piece : Data::collectionData)
        if (piece.category == category) pieces.push_back(&piece);
    if (pieces.empty()) return false;
    const CollectionData& piece = *Random::Pick(pieces);
    const PositionComponent& p = e.position();
    World& world = e.world();
    Entity& found = world.CreateProduct({p.x, p.y, p.z}, DataTypes::Collection, piece.id, 1);
    found.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    world.CreateEffect({.at = {p.x, p.y + 20, p.z},
                        .type = EffectComponent::TYPE_GET_COLLECTION,
                        .value1 = 1,
                        .value2 = piece.id,
                        .res = 0,
                        .anim = true,
                        .maxFrame = 40});
    world.CreateEffect({p.x, p.y + 5, p.z}, EffectIds::KIRAKIRA);
    found.AddGatherable({});
    // Reserved at once, because the piece stays on the ground during the wait before Lift. Through
    // subject4 the phase at the hall later tells whether it still exists.
    found.gatherable().Reserve(&e);
    e.ai().subject4 = &found;
    Plan(e).Wait(10).Lift();
    return true;
}

// Unlike CatchPiece, which ends with Lift, this queues the walk to the hall itself. The caller
// appends kAtHall behind either of them.
bool CatchAnimal(Entity& e, const Entity& hall) {
    Entity* animal = e.world().system<AnimalSystem>().GetNearestAnimal(e, true);
    if (!animal) return false;
    Ai::CarryAnimal(e, *animal);
    const PositionComponent& p = hall.position();
    Plan(e).WalkTo(int(p.x), int(p.z));
    return true;
}

}  // namespace

int Ai::CalcCollectingTimeFrame(const Entity&) { return 100; }

bool Ai::DecideCollecting(Entity& e) {
    const HouseData* house = e.hasResident() ? e.resident().houseData() : nullptr;
    if (!house || !house->Check(HouseData::FLAG_COLLECTABLE) || !AppData::IsHourBetween(7, 13) ||
        !CollectorHall(e))
        return false;
    Entity* spot = SpotFor(e, *house);
    // Just one spot is tried per call. If it was already used or found unreachable today, nothing
    // has been changed yet and the caller can decide on something else.
    if (!spot || e.resident().usedOutdoorFacilityOneday.Contains(spot)) return false;
    Remember(e, BKL::COLLECTING_SPOT_ENTITY_ID, *spot);
    AISystem::ChangeState(e, Human::STATE_COLLECTING, 0);
    return true;
}

void Ai::EnterCollecting(Entity&) {}

void Ai::UpdateCollecting(Entity& e) {
    using namespace CollectPhase;
    AIComponent& ai = e.ai();
    Entity* spot = Recall(e, BKL::COLLECTING_SPOT_ENTITY_ID);
    bool fishes = CategoryOf(spot) == Chip::CATEGORY_FISHING_SPOT;
    // Relies on the order of the enum: up to kTakes the spot is needed, while from kCarries on the
    // catch is made and the spot may disappear.
    if (!spot && ai.phase < kCarries) return AISystem::ToNextStateImmediate(e, 0);
    switch (ai.phase) {
        case kSetOut: {
            Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).WalkToUse(*spot).Phase(kArrived);
            // Leaves kSetOut at once; otherwise the next update would queue the same walk again.
            ai.phase = kWalks;
            return;
        }
        case kArrived:
            // The queue goes on to kArrived even if the walk failed, so the arrival has to be
            // tested.
            if (!HasReached(e, *spot)) {  // no way leads there today
                e.resident().usedOutdoorFacilityOneday.Add(spot);
                return AISystem::ToNextStateImmediate(e, 0);
            }
            TakeTool(e, *spot, fishes);
            ai.bi.Set(BKI::COLLECTING_FRAME, 0);
            ai.phase = kWaits;
            return;
        case kWaits:
            if (!Waits(e, fishes)) return;
            AISystem::ShowWornEquipment(e);
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
            ai.phase = kTakes;
            return;
        case kTakes: {
            const Entity* hall = CollectorHall(e);
            // The hall may have gone since the decision. It is tested before the catch, so no
            // piece or animal is taken that has nowhere to go.
            bool caught = hall && (CategoryOf(spot) == Chip::CATEGORY_FEED
                                       ? CatchAnimal(e, *hall)
                                       : CatchPiece(e, fishes ? CollectionData::CATEGORY_FISH
                                                              : CollectionData::CATEGORY_INSECT));
            if (!caught) return AISystem::ToNextStateImmediate(e, 0);
            Plan(e).Phase(kAtHall);
            ai.phase = kCarries;
            return;
        }
        case kAtHall: {
            Location at = At(e);
            Entity* animal = Recall(e, BKL::ANIMAL_ENTITY_ID);
            Entity* hall = CollectorHall(e);
            if (!hall) return AISystem::ToNextStateImmediate(e, 0);
            // Compares with the very hall that CollectorHall returns, not just with its category.
            if (MapSystem::GetMapChip(e.world(), at.x, at.y, true) == hall) {
                if (animal) e.world().Send(EventType::Dropoff, animal);
                return AISystem::ChangeState(e, Human::STATE_THINKING, 0);
            }
            ai.phase = kCarries;
            // Not there yet: a piece is lifted once more, an animal is led on with another walk,
            // and with neither left the state ends.
            if (IsAlive(ai.subject4) && ai.subject4->hasProduct()) {
                Plan(e).Wait(10).Lift().Phase(kAtHall);
            } else if (animal) {
                const PositionComponent& p = hall->position();
                Plan(e).Wait(20).WalkTo(int(p.x), int(p.z)).Phase(kAtHall);  // a search takes time
            } else {
                AISystem::ToNextStateImmediate(e, 0);
            }
        }
    }
}

void Ai::ExitCollecting(Entity& e) {
    AISystem::DropGatherableIfCarrying(e);
    // Has to come before the id is removed below, or the animal could not be found any more. One
    // that already has a garbage component is left alone.
    if (Entity* animal = Recall(e, BKL::ANIMAL_ENTITY_ID); animal && !animal->hasGarbage())
        AnimalSystem::Vanish(*animal, 50);
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    e.ai().bi.Remove(BKI::COLLECTING_FRAME);
    e.ai().bl.Remove(BKL::COLLECTING_SPOT_ENTITY_ID);
    e.ai().bl.Remove(BKL::ANIMAL_ENTITY_ID);
}

}  // namespace game
