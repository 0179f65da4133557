/*
 * Moves people with a queue component to their places and closes the gaps between their numbers. A
 * queue is nothing but the people who share the cell of a counter; queueIndex_ gives the order,
 * where 0 is the front and −1 a newcomer without a number. On an update a person gets a number if
 * needed and walks to its place, and once there reports the arrival at the front, waits, or closes
 * the gap ahead.
 */
#include "game/economy/queue_system.h"

#include <algorithm>
#include <climits>

#include "base/log.h"
#include "game/ai/plan.h"
#include "game/ai/route.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/queue_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"

namespace game {
namespace {

bool SameLine(const QueueComponent& a, const QueueComponent& b) {
    return a.queueXi_ == b.queueXi_ && a.queueYi_ == b.queueYi_;
}

// The number of people that fit in the queue. Others wait outside of it.
int LongestLine(const Entity& counter) {
    int most = counter.hasFacility() ? counter.facility().GetData().maxQueue : -1;
    return most == FacilityData::QUEUE_INFINITE ? INT_MAX : most;
}

void GiveUp(Entity& e) {
    if (!e.hasAI()) return e.RemoveQueue(), void();
    // UpdateQueue can ask again before the person has left, so the script is not added a second
    // time behind itself.
    if (e.ai().scripts.empty() || e.ai().scripts.back().code() != SCR_RETURN_QUEUE)
        Plan(e).Add({SCR_RETURN_QUEUE});
}

int DirectionFrom(const Entity& counter) {
    int door = MapSystem::GetEntranceDir(counter);
    if (door == -1) return Direction::RIGHT;
    bool studio = counter.mapChip().GetData().category == MapChipData::CATEGORY_STUDIO;
    return studio ? door : Direction::Invert(door);
}

}  // namespace

void QueueSystem::Update(int) {
    for (Entity& e : world_.GetSubSet(ComponentType::Queue)) UpdateQueue(e);
}

bool QueueSystem::IsSomebodyAhead(const Entity& e) const {
    const QueueComponent& queue = e.queue();
    // Asks for the next lower number alone. With 0, 2 and 3 in line, person 3 has somebody ahead
    // and person 2 has not, so it is person 2 who notices the gap.
    for (const Entity& other : world_.GetSubSet(ComponentType::Queue))
        if (SameLine(other.queue(), queue) && other.queue().queueIndex_ == queue.queueIndex_ - 1)
            return true;
    return false;
}

int QueueSystem::GetLastQueueIndex(Location counter) const {
    int last = -1;
    for (const Entity& e : world_.GetSubSet(ComponentType::Queue)) {
        const QueueComponent& queue = e.queue();
        if (queue.queueXi_ == counter.x && queue.queueYi_ == counter.y)
            last = std::max(last, queue.queueIndex_);
    }
    return last;
}

Location QueueSystem::GetOrderPosition(World& world, int xi, int yi, int dir, int index) {
    constexpr int kStep = 10, kPlaces = 3;
    const MapComponent& map = world.map();
    Location step = Direction::OFFSETS[dir];
    // Index 0 stands 10 units from the counter, 1 stands at 20 and 2 at 30; 3 and all higher ones
    // share the place at 40.
    int way = kStep * (1 + std::clamp(index, 0, kPlaces));
    return {xi * map.stepX + step.x * way, yi * map.stepZ + step.y * way};
}

void QueueSystem::UpdateQueue(Entity& e) {
    QueueComponent& queue = e.queue();
    const MapComponent& map = world_.map();
    const Entity* counter = MapSystem::GetMapChipBuild(map, queue.queueXi_, queue.queueYi_);
    if (!IsAlive(counter) || !counter->hasMapChip()) {
        Log::Println("[UpdateQueue] No mapChip. Give up.");
        return GiveUp(e);
    }
    if (queue.queueIndex_ == -1)
        queue.queueIndex_ = GetLastQueueIndex({queue.queueXi_, queue.queueYi_}) + 1;
    // People beyond the limit do not walk up, except one with a gap ahead: he must reach the end
    // of this method, where the gap is closed.
    if (queue.queueIndex_ >= LongestLine(*counter) && IsSomebodyAhead(e)) return;
    queue.queueDirection_ = DirectionFrom(*counter);
    auto [x, z] = GetOrderPosition(world_, queue.queueXi_, queue.queueYi_, queue.queueDirection_,
                                   queue.queueIndex_);
    if (!Move(e, float(x), float(z), 0)) return;
    e.speed().vx = e.speed().vz = 0;
    queue.queueing_ = true;
    e.direction().dir = Direction::Invert(queue.queueDirection_);
    // Sent again on each update that finds the person in place at the front. The return also keeps
    // him from the code below, which would count his 0 down to −1, the mark of a newcomer.
    if (queue.queueIndex_ < 1) return world_.Send(EventType::ArrivedAtQueue, &e);

    if (IsSomebodyAhead(e)) {
        // −1 waits without limit. Other counts run down only while the person stands in place: 3
        // gives up on the third such update.
        if (queue.queueWiatFrame_ != -1 && --queue.queueWiatFrame_ <= 0) GiveUp(e);
        return;
    }
    // The numbers 0, 2, 3 become 0, 1, 2; the loop also includes e itself.
    int from = queue.queueIndex_;  // everybody behind the gap moves up
    for (Entity& other : world_.GetSubSet(ComponentType::Queue))
        if (SameLine(other.queue(), queue) && other.queue().queueIndex_ >= from)
            other.queue().queueIndex_--;
}

}  // namespace game
