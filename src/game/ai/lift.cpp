/*
 * Lets a person carry the thing in ai.subject4 to where it belongs. ScrLift does one step per call
 * and keeps the step in c.w[1]: pick up, choose a place, put down. ChoosePlace plans the walk, and
 * PutDown either ends the work or sends it back to the first step. Holding is recorded on both
 * sides: subject4 names the thing for the carrier, position().parent names the carrier for the
 * thing. A lift that ends early has to undo both, which LetGo and its callers do.
 */
#include "game/ai/lift.h"
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/ai/collect.h"
#include "game/ai/craft.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_types.h"
#include "game/data/egg_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/data/treasure_data.h"
#include "game/economy/material_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/material_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/product_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/stock_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/view/animation_set.h"
#include "game/view/sprites.h"

// Carrying things to a store or away from a place.
namespace game {
namespace {

using Chip = MapChipData;
using Human = HumanComponent;

// Before a thing is put down, somebody else may already have taken it.
bool IsInOtherHands(const Entity& thing, const Entity& e) {
    // The parent of a thing is its carrier. A null or dead holder counts as nobody, and e itself
    // is no stranger, so the answer is true just for another living carrier.
    const Entity* holder = thing.position().parent;
    return IsAlive(holder) && holder != &e;
}

// A thing in a stranger's hands stays as it is. One without a carrier passes the check, so a thing
// that was merely reserved has its reservation cancelled here too. A thing without a gatherable
// gets a new one, because WhyNotLift refuses things that have none.
void LetGo(Entity& thing, const Entity& carrier) {
    if (IsInOtherHands(thing, carrier)) return;
    thing.position().parent = nullptr;
    thing.RemoveInvisible();
    if (thing.hasGatherable())
        thing.gatherable().Cancel(&carrier);
    else
        thing.AddGatherable({});
}

// The result refers to the plan passed in. With a temporary such as Plan::First(e) it may be used
// only inside the same expression.
Plan& WalkOnto(Plan&& plan, const Entity& building) {
    const PositionComponent& p = building.position();
    return plan.WalkTo(int(p.x), int(p.z));
}

// The thing is gone or taken by others. The state starts again if it can, with empty hands.
bool GiveUp(Entity& e, const char* why) {
    Log::Info(fmt::format("[ScrLift] {} 運ぼうとしたけど、失敗。 {}",
                          e.hasHuman() ? e.human().name : "", why));
    AIComponent& ai = e.ai();
    // DropOff also puts the pose and the lift layer back. A thing that lies on the ground or is
    // held by a stranger is not touched and stays in subject4.
    if (IsAlive(ai.subject4) && ai.subject4->position().parent == &e) {
        AISystem::DropOff(e);
        ai.subject4 = nullptr;
    }
    Halt(e);
    // States not named here keep their phase, so they go on from where they were.
    switch (ai.state) {
        case Human::STATE_GATHER:
        case Human::STATE_MINING:
        case Human::STATE_SUPPLY_MATERIAL:
            ai.phase = 0;
            break;
        case Human::STATE_COLLECTING:
            ai.phase = Ai::CollectPhase::kAtHall;
            break;
        case Human::STATE_EXPLORE:
            ai.phase = Ai::JourneyPhase::kPlanRound;
            break;
    }
    return false;
}

// The cell in front of the town hall, the cell beside it at the end of the path, and the foot of
// the hall's wall, where what people bring is stored.
struct Doorstep {
    Location front, beside, top;
};
std::optional<Doorstep> DoorstepOf(const Entity& e) {
    // The two answers are used crosswise: the one asked for with true becomes Doorstep::front, and
    // the one asked for with false is the start for beside. If either is missing, there is no
    // doorstep.
    auto front = SearchTownhallPosition(e, false), middle = SearchTownhallPosition(e, true);
    if (!front || !middle) return std::nullopt;
    const Entity& hall = *Ai::TownOf(e)->town().townhall;
    bool right = !hall.hasDirection() || hall.direction().dir < Direction::DOWN;
    const MapComponent& map = e.world().map();
    Location side = right ? Location{map.stepX, 0} : Location{0, map.stepZ};
    // Multiplying comes before dividing, since 3 / 4 alone would be 0 in whole numbers. With a
    // stepX of 40 the foot of the wall lies 30 before the front cell's position.
    Location step = right ? Location{map.stepX * 3 / 4, 0} : Location{0, map.stepZ * 3 / 4};
    return Doorstep{
        *middle, {front->x + side.x, front->y + side.y}, {middle->x - step.x, middle->y - step.y}};
}

enum LiftStep { kPickUp, kChoose, kPutDown };

// Starts the way to the place where the thing belongs. False: there is no such place.
bool ChoosePlace(Entity& e, const Entity& thing, Command& c) {
    World& world = e.world();
    Entity* place = nullptr;
    // The kind of thing is asked before the state, so a collection piece goes to the collector's
    // hall even while supplying material. If there is no such hall, place stays null and the piece
    // is put down on the spot.
    if (thing.hasProduct() && thing.product().dataType == DataTypes::Collection) {
        place = Ai::CollectorHall(e);
    } else if (e.ai().state == Human::STATE_SUPPLY_MATERIAL) {
        place = LandSystem::SearchMapChip(e.hasResident() ? e.resident().land : nullptr,
                                          Chip::TYPE_FURNITURE, Chip::CATEGORY_MATERIAL_PLACE);
        if (!place) return false;
    } else {
        // A kind of -1 rules out both the warehouse and the hall, so such a thing ends at the
        // drop-off further down.
        int kind = MaterialSystem::GetParamId(thing);
        auto store = kind == -1 ? std::nullopt
                                : world.system<WarehouseSystem>().SearchEmptyWarehousePosition(
                                      Ai::TownOf(e), kind);
        if (store) {
            c.w[1] = kPutDown;
            Plan::First(e).WalkTo(store->x, store->y);
            return true;
        }
        auto hall = kind == -1 ? std::nullopt : DoorstepOf(e);
        if (hall && thing.hasMaterial()) {  // the town itself keeps a little
            c.w[1] = kPutDown;
            Plan::First(e).WalkTo(hall->front.x, hall->front.y).Straight(hall->top.x, hall->top.y);
            return true;
        }
        if (hall) {
            // The command itself turns into a drop-off, so ScrLift does not come back to it for
            // kPutDown. The walk is planned to come first.
            c = {SCR_DROP_OFF, 0};
            const MapComponent& map = world.map();
            // Doorstep holds map positions, while the chip search wants cells. With a stepX of 40,
            // x = 130 gives cell 3.
            const Entity* there = MapSystem::GetMapChipBuild(map, hall->beside.x / map.stepX,
                                                             hall->beside.y / map.stepZ);
            bool isBuilt = IsAlive(there) && there->mapChip().GetData().type == Chip::TYPE_BUILDING;
            Location to = isBuilt ? hall->front : hall->beside;
            Plan::First(e).WalkTo(to.x, to.y);
            return true;
        }
    }
    if (!place) {
        c = {SCR_DROP_OFF, 0};
        return true;
    }
    c.w[1] = kPutDown;
    WalkOnto(Plan::First(e), *place);
    return true;
}

// True: nothing is left to carry.
bool PutDown(Entity& e, Entity& thing, Command& c) {
    Location cell = At(e);
    const Entity* store = MapSystem::GetMapChip(e.world(), cell.x, cell.y, true);
    int kind = MaterialSystem::GetParamId(thing);
    // Set before the outcomes below, so that each return of false starts the round again at
    // kPickUp, from where the next call leads to kChoose.
    c.w[1] = kPickUp;
    // Checked before letting go: if the warehouse filled up during the walk, or has no stock entry
    // for this kind, the thing stays in hand and a new place is chosen.
    if (IsAlive(store) && kind != -1 && kind != Param::Egg &&
        store->mapChip().GetData().category == Chip::CATEGORY_WAREHOUSE) {
        const Parameter* stock = store->hasParameter() ? store->parameter().Get(kind) : nullptr;
        if (!stock || stock->rate() >= 100) return false;  // full by now: look for another one
    }
    AISystem::DropOff(e);
    // A thing that no longer exists after the drop has been taken in. One that is still alive lies
    // on the ground, and unless the state is supplying material it is picked up again after the
    // wait.
    if (!IsAlive(&thing)) return true;
    if (e.ai().state == Human::STATE_SUPPLY_MATERIAL) {  // the store at home is full
        e.ai().subject4 = nullptr;
        return true;
    }
    Plan::First(e).Wait(20);  // there may be no way, and searching for one is slow
    return false;
}

}  // namespace

// Needs a living thing in subject4, which is used unchecked. With animates false the lift layer
// still changes, but no motion is played.
void AISystem::PickUp(Entity& e, int liftNum, bool animates) {
    AIComponent& ai = e.ai();
    Entity* thing = ai.subject4;
    if (e.hasHuman()) ChangeLayer(e, Human::IMG_LIFT, GetLiftImg(*thing));
    if (animates && ai.state == Human::STATE_MINING && HasSkill(e, SkillData::TYPE_LIFT)) {
        ChangeLayer(e, Human::IMG_VEHICLE, RESVEHICLE_IMG_WHEELBARROW);
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_WHEELBARROW_LOAD, false);
    } else if (animates) {
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_LIFT, false);
    }
    // Splits a pile that is too big. From 10 pieces with a liftNum of 3, 7 stay behind and a new
    // material of 3 becomes subject4. A pile of exactly 3 is taken whole, so no empty pile is
    // left.
    if (thing->hasMaterial() && thing->hasStock() && thing->stock().num > liftNum) {
        thing->stock().num -= liftNum;
        // The rest of the pile is freed for others; the reservation below then applies to the new,
        // smaller material.
        thing->gatherable().Cancel(&e);
        const PositionComponent& p = thing->position();
        thing = &e.world().CreateMaterial({p.x, p.y, p.z}, thing->material().dataId, liftNum);
        ai.subject4 = thing;
    }
    if (thing->hasGatherable()) thing->gatherable().Reserve(&e);
    thing->position().parent = &e;
    thing->AddInvisible();
    thing->AddSpeed({});
}

// The layers and pose are reset even if the thing is already dead, so that nobody goes on walking
// with a picture of it.
void AISystem::DropOff(Entity& e) {
    Entity* thing = e.ai().subject4;
    if (!thing) return;
    if (e.hasHuman()) {
        ShowWornEquipment(e);
        ChangeLayer(e, Human::IMG_LIFT, -2);
    }
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
    if (!IsAlive(thing)) return;
    if (IsInOtherHands(*thing, e)) return void(e.ai().subject4 = nullptr);
    LetGo(*thing, e);
    e.world().Send(EventType::Dropoff, thing);
    // Handling the event may destroy the thing. If it survives, subject4 still names it, and
    // PutDown relies on that for its next try.
    if (!IsAlive(thing)) e.ai().subject4 = nullptr;
}

// Sends no Dropoff event and leaves layers and animation alone. The reference makes the last line
// clear subject4 itself and not a copy.
void AISystem::DropGatherableIfCarrying(Entity& e) {
    Entity*& thing = e.ai().subject4;
    if (!IsAlive(thing)) return;
    LetGo(*thing, e);
    thing = nullptr;
}

int AISystem::GetLiftImg(const Entity& thing) {
    constexpr int kParcel = 32, kInsect = 78, kFish = 79, kArt = 80;
    if (thing.hasTreasure()) return thing.treasure().GetData().img;
    if (thing.hasEgg()) return Data::eggData.Get(thing.egg().dataId).img;
    if (thing.hasMaterial()) return thing.material().GetData().GetDropImgId();
    if (!thing.hasProduct()) return 0;
    // A product that is no collection piece, or is one of another category, is shown as a parcel.
    if (const auto* piece = thing.product().GetData<CollectionData>()) {
        if (piece->category == CollectionData::CATEGORY_INSECT) return kInsect;
        if (piece->category == CollectionData::CATEGORY_FISH) return kFish;
        if (piece->category == CollectionData::CATEGORY_ART) return kArt;
    }
    return kParcel;
}

// The order matters: null and dead things are sorted out before the thing is used.
const char* Ai::WhyNotLift(const Entity& e, const Entity* thing) {
    return !thing                      ? "subject is null."
           : !IsAlive(thing)           ? "subject is destroyed."
           : !thing->hasGatherable()   ? "subject hasn't gatherable."
           : At(*thing) != At(e)       ? "subject.cell != e.cell"
           : IsInOtherHands(*thing, e) ? "subject is carried by somebody else."
                                       : nullptr;
}

bool Ai::ScrLift(Entity& e, Command& c) {
    Entity* thing = e.ai().subject4;
    // Checked before each step and not just before picking up, so a thing being carried must keep
    // its gatherable and share the cell of its carrier.
    if (const char* why = WhyNotLift(e, thing)) return GiveUp(e, why);
    switch (c.w[1]) {
        case kPickUp:
            c.w[1] = kChoose;
            // After a full warehouse the thing is still held, and a second PickUp would split or
            // reserve it again. The lower limit of 1 prevents splitting off a material with 0
            // pieces.
            if (!thing->position().parent)
                AISystem::PickUp(e, std::max(Param::GetValue(&e, Param::Movement), 1));
            return false;
        case kChoose:
            return !ChoosePlace(e, *thing, c);
        default:
            return PutDown(e, *thing, c);
    }
}

void Ai::UpdateLift(Entity& e) {
    // The plan is made once: phase 1, set below, keeps later updates from adding it again.
    if (e.ai().phase != 0) return;
    Plan(e).Lift().Wait(20);
    AISystem::ToNextState(e, 0);
    e.ai().phase = 1;
}

void Ai::ExitLift(Entity& e) { AISystem::DropGatherableIfCarrying(e); }

}  // namespace game
