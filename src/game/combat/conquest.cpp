/*
 * Gives the members of a party their orders, tells who has arrived and returns them to their usual
 * day. A party stores ids and looks them up in the main world on each call, so it holds no
 * pointers to people who may die. SendOut writes the party and the former duty into each member's
 * AI, and CancelMemberConquest undoes this for SendBack and Leave. ThrowOut works without a party:
 * it picks a landing place and leaves the flight to a projectile component.
 */
#include "game/combat/conquest.h"

#include <algorithm>

#include "base/random.h"
#include "game/ai/duties.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

namespace game {
namespace {

using Human = HumanComponent;

World& Realm() { return Worlds::Instance().Main; }

}  // namespace

// The phase counts only together with the state, because other states have phases of their own.
bool Conquest::HasArrived(const Entity& member) {
    return member.ai().state == Human::STATE_CONQUERING &&
           member.ai().phase == Ai::PartyPhase::kWaits;
}

Entities Conquest::EnumerateMembers() const {
    Entities members;
    for (int64_t id : memberIds) members.push_back(Realm().GetEntity(id));
    return members;
}

Entities Conquest::Members() const {
    Entities members = EnumerateMembers();
    std::erase_if(members, &IsNullOrDestroyed);
    return members;
}

void Conquest::SendFriendsBack() const {
    for (int id : friendIds) GameFriendManager::GetInstance().SetFriendLastConquestTime(id, 0);
}

// Until the friend list has been received nobody can be ruled out, so each lent character that can
// be found counts. After that, former friends are left out.
Entities Conquest::Friends() const {
    Entities friends;
    const MyFriend& known = MyFriend::GetInstance();
    for (int id : friendIds)
        if (auto sent = GameFriendManager::GetInstance().GetGameFriend(id);
            sent && (known.IsFriend(id) || !known.IsReceived()))
            friends.push_back(&sent->GetFriendCharaEntity());
    return friends;
}

Entity* Conquest::town() const { return Realm().system<TownSystem>().SearchTown(townId); }

void Conquest::SendOut() {
    for (Entity* member : Members()) {
        member->human().FlagOn(Human::FLAG_CONQUEST);
        AIComponent& ai = member->ai();
        ai.bl.Set(BKL::CONQUEST_TYPE, type());
        ai.bl.Set(BKL::CONQUEST_ID, id);
        // CancelMemberConquest takes this duty back. It must be stored before priorityState is
        // overwritten, and a second SendOut without a cancel in between would store
        // STATE_CONQUERING instead.
        ai.bi.Set(BKI::PRIORITY_STATE_BACK_UP, ai.priorityState);
        ai.priorityState = ai.nextState = Human::STATE_CONQUERING;
    }
}

int Conquest::CountArrivedMember() const {
    return int(std::ranges::count_if(Members(), [](const Entity* e) { return HasArrived(*e); }));
}

void Conquest::LeaveLatecomers() {
    for (Entity* member : Members()) {
        if (HasArrived(*member)) continue;
        // Members() has returned a list of its own, so erasing from memberIds does not upset the
        // loop.
        std::erase(memberIds, member->id());
        SendBack(*member);
    }
}

void Conquest::ReportAgain() {
    for (Entity* member : Members())
        if (HasArrived(*member)) member->ai().phase = Ai::PartyPhase::kArrives;
}

void Conquest::CancelMemberConquest(Entity& member) {
    if (member.hasHuman()) member.human().FlagOff(Human::FLAG_CONQUEST);
    AIComponent& ai = member.ai();
    Ai::FollowDuty(member, ai.bi.Pop(BKI::PRIORITY_STATE_BACK_UP, 0));
    ai.nextState = 0;
    // An order to conquer that is still queued would bring the member back into that state.
    std::erase_if(ai.scripts,
                  [](const Command& c) { return c.Is(SCR_STATE, Human::STATE_CONQUERING); });
    ai.bl.Remove(BKL::CONQUEST_TYPE);
    ai.bl.Remove(BKL::CONQUEST_ID);
}

void Conquest::SendBack(Entity& member) {
    // Comes first because priorityState is STATE_CONQUERING while a member is out, and the choice
    // between exploring and gathering below needs the usual duty.
    CancelMemberConquest(member);
    AIComponent& ai = member.ai();
    // Somebody who is down or asleep is freed from the party but gets no new plan.
    if (ai.state == Human::STATE_DOWN || ai.state == Human::STATE_SLEEP) return;
    member.speed() = {};
    ai.RemoveAllCommands(SCR_MOVE);
    Location at = At(member);
    bool isInTown = member.world().system<TownSystem>().SearchTown(at.x, at.y);
    if (ai.priorityState == Human::STATE_EXPLORE && !isInTown)  // goes on from here
        Plan(member).State(Human::STATE_EXPLORE, Ai::JourneyPhase::kPlanRound);
    else
        Plan(member).State(Human::STATE_GATHER);
}

void Conquest::Leave(Entity& member) {
    // The boss system finds the party through CONQUEST_TYPE and CONQUEST_ID, which
    // CancelMemberConquest removes, so the systems must be told first.
    member.world().system<DungeonConquestSystem>().OnHumanDied(&member);
    member.world().system<BossConquestSystem>().OnHumanDied(&member);
    CancelMemberConquest(member);
}

// Lands before the cave that it comes from, or at another side if there is water or a tree.
int ThrowOut(Entity& e, int farther) {
    constexpr float kHalf = Spot::kStep / 2;
    int reach = 30 + farther;
    const PositionComponent& p = e.position();
    Location inside = At(e);
    const Entity* cave = MapSystem::GetMapChipBuild(e.world().map(), inside.x, inside.y);
    Rect area = IsAlive(cave) && cave->hasMapChipRect() ? cave->mapChipRect().ToRect() : Rect{};
    Spot from{p.x, p.y, p.z};
    // Half a step less puts the corner on the edge between two cells: a Right() of 12 gives 11.5
    // steps. Outside a cave, distances count from the present position.
    if (area.width > 0)  // its front corner
        from = {float(area.Right() * Spot::kStep) - kHalf, p.y,
                float(area.Bottom() * Spot::kStep) - kHalf};
    int frames = Random::Rand(20, 40), x = Random::Rand(10, reach), z = Random::Rand(10, reach);
    // The order is a preference, since find_if takes the first one that fits: away from the front
    // corner on both axes comes first.
    const Spot ends[] = {{from.x + float(x), p.y, from.z + float(z)},
                         {from.x + float(x), p.y, from.z - float(z)},
                         {from.x - float(x), p.y, from.z + float(z)},
                         {from.x - float(x), p.y, from.z - float(z)}};
    auto cellOf = [&](const Spot& end) {  // the nearest one
        return Spot{end.x + kHalf, end.y, end.z + kHalf}.cell();
    };
    auto isDry = [&](const Spot& end) {
        Location at = cellOf(end);
        const Entity* ground = MapSystem::GetMapChip(e.world(), at.x, at.y, false);
        return !area.Contains(at.x, at.y) && IsAlive(ground) &&
               ground->mapChip().GetData().category != MapChipData::CATEGORY_WATER;
    };
    auto isSeen = [&](const Spot& end) {
        Location at = cellOf(end);
        return isDry(end) && !IsBehindTree(e.world(), {at.x, at.y, 1, 1});
    };
    // A place behind a tree is better than water: if no dry end is in sight, a hidden dry one is
    // taken. If none is dry, the flight ends at from.
    auto end = std::ranges::find_if(ends, isSeen);
    if (end == std::end(ends)) end = std::ranges::find_if(ends, isDry);
    e.RemoveProjectile();
    // A longer flight is also higher: 20 frames rise to 40, and 40 frames to 80. maxFrame equals
    // the result, so callers can wait for the landing.
    e.AddProjectile({.start = {p.x, p.y, p.z},
                     .end = end != std::end(ends) ? *end : from,
                     .speed = 1,
                     .maxHeight = 2 * frames,
                     .maxFrame = frames});
    e.world().CreateEffect({p.x, p.y + 10, p.z}, EffectIds::SMOKE);
    return frames;
}

Entity* BossConquest::boss() const {
    Entity* boss = Realm().GetEntity(bossId);
    return IsAlive(boss) ? boss : nullptr;
}

// For a boss at (10, 12) the party meets at (10, 13). Without a boss this is a default Location,
// so check boss() first where it matters.
Location BossConquest::place() const {
    const Entity* e = boss();
    if (!e) return {};
    Location at = At(*e);
    return {at.x, at.y + 1};
}

int BossConquest::CostOf(const Entity& member) const {
    const Entity* e = boss();
    // Guests of a special cave, people without a resident component and a boss who is gone cost
    // nothing.
    if (!e || !member.hasResident() || spBossDataId != -1) return 0;
    Location at = At(*e);
    return DispatchAreaSelectSystem::GetCost(member.resident().town, at.x, at.y, member);
}

const AreaData* BossConquest::area() const { return Data::areaData.Find(areaDataId); }

}  // namespace game
