/*
 * Runs the cycle of work and rest of the mines. Init fills mines_ from the facilities, and the
 * place and destruct events keep it up to date, so Update need not search the world. Update starts
 * a rest when the deposit of a mine is used up and calls Refill when the rest is over; while there
 * is still something to dig, it calls CheckMiners now and then. DrawDynamic shows timers for the
 * same list.
 */
#include "game/economy/mining_system.h"

#include <algorithm>

#include "base/log.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/common/clock.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/town/town_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"

namespace game {
namespace {

using Human = HumanComponent;

// Both component tests matter beyond this line: the other methods call mapChip() and facility() on
// listed mines without asking again.
bool IsMine(const Entity& e) {
    return e.hasMapChip() && e.hasFacility() &&
           e.mapChip().GetData().category == MapChipData::CATEGORY_MINE;
}

}  // namespace

void MiningSystem::Init(World& world) {
    mines_.clear();
    loopCounter_ = 0;
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        if (IsMine(e)) mines_.push_back(&e);
    world.AddEventHandler<&MiningSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&MiningSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

void MiningSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips)
        if (IsAlive(e) && IsMine(*e) && !std::ranges::count(mines_, e)) mines_.push_back(e);
}
void MiningSystem::OnDestructMapChips(const Entities& chips, bool) {
    std::erase_if(mines_, [&](Entity* e) { return std::ranges::count(chips, e); });
}

void MiningSystem::Update(int) {
    constexpr int kCheckEvery = 20;
    // Wraps before it can overflow. With kCheckEvery at 20, CheckMiners has its turn at 1, 21, 41
    // and so on, so the first turn comes on the first update after Init.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    for (Entity* e : mines_) {
        Entity& mine = *e;
        if (mine.isDestroyed()) continue;
        FacilityComponent& facility = mine.facility();
        if (facility.isRecovering()) {
            if (facility.remainingRecoveryTimeMillis() <= 0) Refill(mine);
        } else if (Param::GetValue(&mine, Param::Deposit) < 1) {
            // The end of the rest is a point in time, not a count of frames, so the frame rate
            // does not change its length.
            facility.recoveryFinishTimeMillis =
                AppData::GetTimeMillis() +
                facility.GetData().GetProductTimeMillis(facility.limitLevel());
            facility.FlagOn(FacilityComponent::FLAG_RECOVERING);
        } else if (loopCounter_ % kCheckEvery == 1) {
            CheckMiners(mine);
        }
    }
}

void MiningSystem::Refill(Entity& mine) {
    FacilityComponent& facility = mine.facility();
    facility.recoveryFinishTimeMillis = 0;
    facility.FlagOff(FacilityComponent::FLAG_RECOVERING);
    if (Parameter* deposit = Param::Get(&mine, Param::Deposit))
        deposit->Refill(facility.GetData().GetProductCapacity(facility.limitLevel()));
    for (Entity* miner : facility.EnumerateAssignedStaffs()) {
        if (!Ai::IsFree(*miner, Ai::kBackToPost)) continue;
        miner->ai().priorityState = Human::STATE_MINING;
        // A sleeping miner gets the priority above but no plan, so a refill does not interrupt his
        // sleep.
        if (miner->ai().state != Human::STATE_SLEEP) Plan(*miner).State(Human::STATE_MINING);
    }
}

// Gives miners their post again if another task made them lose it.
void MiningSystem::CheckMiners(Entity& mine) {
    // A copy, so that detaching and attaching cannot disturb the loop. The index i is the slot of
    // the miner, and he gets the same one back.
    Entities staffs = mine.facility().staffs;
    for (size_t i = 0; i < staffs.size(); i++) {
        Entity* miner = staffs[i];
        // Miners who have both the mining priority and a staff id still hold their post and are
        // left alone; if one of the two is missing, they are attached anew.
        if (!IsAlive(miner) || !Ai::IsFree(*miner, Ai::kBackToPost) ||
            (miner->ai().priorityState == Human::STATE_MINING && miner->human().staffId != -1))
            continue;
        TownSystem::DetachStaff(mine, miner);
        TownSystem::AttachStaff(mine, miner, int(i));
        Log::Println(fmt::format("[MiningSystem] {} を {} に再設定", miner->human().name,
                                 mine.mapChip().GetData().name));
    }
}

void MiningSystem::DrawDynamic(Graphics& g) {
    for (const Entity* mine : mines_) {
        if (!IsAlive(mine) || !mine->facility().isRecovering()) continue;
        Pos at = AppData::ToScreenPos(mine, true);
        if (!AppData::IsInOffscreen(at.x, at.y - 31, 40, 63)) continue;
        DrawTimer(g, at.x, at.y - 25, mine->facility().remainingRecoveryTimeSeconds());
    }
}

}  // namespace game
