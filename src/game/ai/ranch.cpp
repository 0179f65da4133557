/*
 * Moves wild animals from feeding places to the town's pastures and collects what the kept ones
 * give. Both jobs are states that pass their targets through the blackboard as entity ids, so each
 * step recalls them and copes with one that is gone. A caught animal is attached to its carrier
 * and hidden until PutDown hands it to a pasture with its counters at 0. UpdateBreeding later
 * counts in those fields, drops the produce on the ground and lets the animal vanish after its
 * last yield.
 */
#include "game/ai/ranch.h"

#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/common/clock.h"
#include "game/common/time_units.h"
#include "game/data/balloon_flags.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/block_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/town/animal_system.h"
#include "game/town/block_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/sprites.h"

// Catching wild animals in the morning, and looking after those on the pastures.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;
using Monster = MonsterComponent;

AnimalSystem& Animals(const Entity& e) { return e.world().system<AnimalSystem>(); }

void TalkToAnimal(Entity& e, int percent) {
    // Called on each update, but it draws only when the counter is a multiple of 20. At 20 percent
    // that makes about one balloon in 100 counts, at 10 percent one in 200.
    if (e.ai().loopCounter % 20 == 0 && Random::Hits(percent))
        e.world().CreateFukidashi(e, 0, BalloonFlags::CaptureAnimal, 20);
}

}  // namespace

// ---- Catching

static bool IsShepherd(const Entity& e) { return HasSkill(e, SkillData::TYPE_DAIRY_FARM); }
bool Ai::HasFreeShepherd(const Entity& town) { return HasFree(town, IsShepherd); }

bool Ai::DecideCapturingAnimal(Entity& e) {
    // The resident check must pass before e.resident() is used below and again in
    // UpdateCaptureAnimal.
    if (!AppData::IsHourBetween(8, 12) || !IsShepherd(e) || !e.hasResident()) return false;
    const Entity* feed = Animals(e).SearchFeedWithAnimals(false);
    const Entity* pasture = feed ? TownSystem::SearchEmptyPasture(e.resident().town) : nullptr;
    if (!pasture) return false;
    // No place on the pasture is held for the animal. It may fill up during the walk, which is why
    // kAtPasture tests it again.
    Remember(e, BKL::FEED_ENTITY_ID, *feed);
    Remember(e, BKL::PASTURE_ENTITY_ID, *pasture);
    AISystem::ChangeState(e, Human::STATE_CATPTURE_ANIMAL, 0);
    return true;
}

// Expects an animal with monster and AI components. It becomes a child of the carrier and
// invisible, and its picture on the carrier's lift layer stands in for it. Halt ends what it was
// doing before it goes into the carried state. PutDown reverses these steps on the animal;
// ExitCaptureAnimal clears the layer and the remembered id.
void Ai::CarryAnimal(Entity& e, Entity& animal) {
    Animals(e).CaptureAnimal(animal);
    Remember(e, BKL::ANIMAL_ENTITY_ID, animal);
    animal.position().parent = &e;
    animal.AddInvisible();
    Halt(animal);
    AISystem::ChangeState(animal, Monster::STATE_CARRIED, 0);
    AISystem::ChangeLayer(e, Human::IMG_LIFT, animal.monster().data().img);
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_LIFT_ANIMAL, false);
}

namespace {

void PutDown(Entity& animal, Entity& pasture) {
    Param::AddValue(&pasture, Param::Animal, 1);
    animal.position().parent = nullptr;
    animal.RemoveInvisible();
    animal.direction().dir = Direction::RIGHT;
    // UpdateBreeding counts frames in work1 and yields in work2. Values left from the animal's
    // wild life would make the first produce come too early or shorten its stay.
    animal.ai().work1 = animal.ai().work2 = 0;
    AISystem::ChangeState(animal, Monster::STATE_IDLE, 0);
    Animals(animal).KeepAnimal(animal);
}

}  // namespace

void Ai::UpdateCaptureAnimal(Entity& e) {
    using namespace CapturePhase;
    AIComponent& ai = e.ai();
    Entity* pasture = Recall(e, BKL::PASTURE_ENTITY_ID);
    switch (ai.phase) {
        case kSetOut: {
            const Entity* feed = Recall(e, BKL::FEED_ENTITY_ID);
            if (!feed) return AISystem::ToNextState(e, 0);
            Plan(e).Animate(AnimationSet::BEHAVIOR_EQUIP_WALK).Walk(At(*feed)).Phase(kAtFeed);
            ai.phase = kWalks;
            return;
        }
        case kAtFeed: {
            Entity* animal = Animals(e).GetNearestAnimal(e, false);
            // Both are tested before the catch, so that no animal is picked up without a pasture
            // to bring it to.
            if (!animal || !pasture) return AISystem::ToNextState(e, 0);
            CarryAnimal(e, *animal);
            Plan(e).Walk(At(*pasture)).Phase(kAtPasture);
            ai.phase = kCarries;
            return;
        }
        case kCarries:
            // On the way there is only talk. If the pasture disappears, the rest of the walk is
            // dropped and the case below looks for another one at once, with pasture still null.
            if (pasture) return TalkToAnimal(e, 20);
            Halt(e);  // it was removed
            [[fallthrough]];
        case kAtPasture: {
            Entity* animal = Recall(e, BKL::ANIMAL_ENTITY_ID);
            if (!animal) return AISystem::ToNextState(e, 0);
            // A rate of 100 means full: with 3 animals of 4 it is 75 and this one fits, with 4 of
            // 4 the search goes on. The next pasture can be full on arrival too, so this may
            // repeat until one has room or none is found and the animal vanishes.
            if (pasture && Param::GetRate(pasture, Param::Animal) < 100) {
                PutDown(*animal, *pasture);
            } else if (const Entity* other = TownSystem::SearchEmptyPasture(e.resident().town)) {
                Remember(e, BKL::PASTURE_ENTITY_ID, *other);
                Plan(e).Walk(At(*other)).Phase(kAtPasture);
                ai.phase = kCarries;
                return;
            } else {
                AnimalSystem::Vanish(*animal, 50);
            }
            AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
            AISystem::ToNextState(e, 0);
        }
    }
}

void Ai::ExitCaptureAnimal(Entity& e) {
    AISystem::ChangeLayer(e, Human::IMG_LIFT, -2);
    // Breeding uses the same pasture and animal keys, so targets of this catch must not stay
    // behind.
    for (BKL key : {BKL::FEED_ENTITY_ID, BKL::PASTURE_ENTITY_ID, BKL::ANIMAL_ENTITY_ID})
        e.ai().bl.Remove(key);
}

// ---- Looking after them

bool Ai::DecideBreeding(Entity& e) {
    // Only the hour and the skill are tested here. Whether a pasture needs anybody is found out in
    // EnterBreeding, which turns to wandering if none does.
    if (!AppData::IsHourBetween(11, 17) || !IsShepherd(e)) return false;
    AISystem::ChangeState(e, Human::STATE_BREEDING, 0);
    return true;
}

namespace {

// Chooses one of the connected pastures first, then a cell of it.
Entity* ChoosePasture(const Entity& e) {
    const Entity* town = Ai::TownOf(e);
    if (!IsAlive(town)) return nullptr;
    std::vector<Entities> pastures;
    for (const Entity* block :
         e.world().system<BlockSystem>().SearchBlocks(town->town().id, Chip::TYPE_PASTURE)) {
        // Cells count only with an animal on them and a free staff slot. Drawing the group first
        // gives a lone cell the same chance as a whole field: with groups of 1 and 9 cells, the
        // single one is chosen half the time. Empty groups are left out because Pick needs
        // something to pick from.
        Entities waiting;
        for (Entity* chip : block->block().entities)
            if (IsAlive(chip) && chip->hasFacility() && Param::GetValue(chip, Param::Animal) > 0 &&
                chip->facility().HasEmptyStaffSlot())
                waiting.push_back(chip);
        if (!waiting.empty()) pastures.push_back(waiting);
    }
    return pastures.empty() ? nullptr : Random::Pick(Random::Pick(pastures));
}

void TakeProduce(Entity& animal) {
    const MonsterData& data = animal.monster().data();
    if (data.dropDataType != MonsterData::DROP_DATA_TYPE_MATERIAL) return;
    const auto* material = dynamic_cast<const MaterialData*>(data.GetDropData());
    if (!material) return;
    World& world = animal.world();
    Location at = At(animal);
    Entity* pile = MaterialSystem::SearchMaterial(world, at.x, at.y, material->GetParamId(), true);
    // The yield is never split. If the pile has room for 2 more and 3 are given, all 3 go into a
    // new pile.
    if (pile && pile->stock().HasRoomFor(data.dropNum)) {
        pile->stock().num += data.dropNum;
    } else {
        pile = &world.CreateMaterial(at, material->id, data.dropNum);
        pile->AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    }
    const PositionComponent& p = pile->position();
    world.CreateEffect(
        {.at = {p.x, p.y + 10, p.z}, .res = AppData::RSRES_COM, .seb = RESCOM_SEB_EFFECT_00});
}

}  // namespace

void Ai::EnterBreeding(Entity& e) {
    Entity* pasture = ChoosePasture(e);
    const Entity* animal = pasture ? Animals(e).GetKeptAnimal(At(*pasture)) : nullptr;
    // Leaves before a slot is taken, so there is nothing to give back in this case. Once assigned,
    // the slot keeps ChoosePasture from counting it as free for others.
    if (!animal) return AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    pasture->facility().AssignStaff(&e);  // only for a while: it is not this person's post
    Remember(e, BKL::PASTURE_ENTITY_ID, *pasture);
    Remember(e, BKL::ANIMAL_ENTITY_ID, *animal);
}

void Ai::UpdateBreeding(Entity& e) {
    enum { kSetOut, kWalks, kTends, kDone };
    AIComponent& ai = e.ai();
    Entity* pasture = Recall(e, BKL::PASTURE_ENTITY_ID);
    if (!pasture) return AISystem::ChangeState(e, Human::STATE_WANDER, 0);
    if (ai.phase == kSetOut) {
        const PositionComponent& p = pasture->position();
        Plan(e)
            .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
            .WalkTo(int(p.x), int(p.z))
            .Animate(AnimationSet::BEHAVIOR_BREEDING)
            .Phase(kTends);
        ai.phase = kWalks;
    } else if (ai.phase == kTends) {
        TalkToAnimal(e, 10);
        Entity* animal = Recall(e, BKL::ANIMAL_ENTITY_ID);
        if (!animal) return AISystem::ToNextState(e, 0);
        const MonsterData& data = animal->monster().data();
        // Both counters are stored with the animal: the next keeper continues them.
        int &frames = animal->ai().work1, &given = animal->ai().work2;
        // Counts only while a keeper is tending. One yield ends the visit: frames starts again at
        // 0, but given goes on. With maxDropCount 3 the third yield is still dropped, then the
        // animal vanishes and is taken off the list of kept animals.
        if (++frames < Lib::SecToFrame(data.dropTakeTimeSeconds)) return;
        frames = 0;
        TakeProduce(*animal);
        if (++given >= data.maxDropCount) {
            AnimalSystem::Vanish(*animal);
            Animals(e).RemoveKeptAnimal(*animal);
        }
        ai.phase = kDone;
    } else if (ai.phase == kDone) {
        AISystem::ToNextState(e, 0);
    }
}

void Ai::ExitBreeding(Entity& e) {
    // The slot must be freed before the key is removed, since the key is the only way back to the
    // pasture. If the pasture is gone there is nothing to free.
    if (Entity* pasture = Recall(e, BKL::PASTURE_ENTITY_ID)) pasture->facility().UnassignStaff(&e);
    e.ai().bl.Remove(BKL::PASTURE_ENTITY_ID);
    e.ai().bl.Remove(BKL::ANIMAL_ENTITY_ID);
}

}  // namespace game
