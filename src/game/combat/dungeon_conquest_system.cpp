/*
 * Keeps the records of all parties in dungeons and leads each party from the choice of its members
 * to the moment it walks in. A placed cave gets a record in state None; StartConquest makes it
 * wait, and the arrival of the last member or a touch on the start button calls StartAdvancing.
 * That builds memberQueue, the row of fighters, from the people in the party. Deaths shorten
 * memberIds and, once the party is inside, the row as well. The rest finds and measures the
 * windows above the caves.
 */
#include "game/combat/dungeon_conquest_system.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/log.h"
#include "game/ai/duties.h"
#include "game/combat/define.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/dungeon_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/view/button_ids.h"
#include "game/view/dungeon_window.h"
#include "game/view/projection.h"

namespace game {
namespace {

bool IsCave(const Entity& chip) {
    return chip.hasMapChip() && chip.mapChip().GetData().category == MapChipData::CATEGORY_DUNGEON;
}

}  // namespace

void DungeonConquestSystem::Init(World& world) {
    // Ids of people who no longer exist go before the handlers are registered, so that no arrival
    // is checked against a party with missing members.
    for (const auto& conquest : conquests_)
        std::erase_if(conquest->memberIds, [&](int64_t id) { return world.IsNullOrDestroyed(id); });
    // In older realms some caves have no record yet: they could not be entered.
    for (const Entity& chip : world.GetSubSet(ComponentType::Facility))
        if (IsCave(chip) && !Contains(conquests_, chip.id(),
                                      [](const auto& conquest) { return conquest->dungeonId; }))
            AddConquest(chip);
    using System = DungeonConquestSystem;
    world.AddEventHandler<&System::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&System::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&System::OnArrivedAtConquestPlace>(EventType::ArrivedAtConquestPlace,
                                                             this);
    world.AddEventHandler<&System::OnHumanDied>(EventType::HumanDied, this);
}

// ---- The list of all parties

void DungeonConquestSystem::OnPlaceMapChips(const Entities& chips) {
    for (const Entity* chip : chips)
        if (IsAlive(chip) && IsCave(*chip)) AddConquest(*chip);
}

// Does not look for an earlier record of the same cave; Init checks that itself before it calls.
// Dungeon and level come from the area around the cave, so without a living area there is no
// record.
void DungeonConquestSystem::AddConquest(const Entity& dungeon) {
    const Entity* area = world_.system<AreaSystem>().GetArea(At(dungeon).x, At(dungeon).y);
    if (!IsAlive(area)) return;
    const AreaData& data = area->area().GetData();
    auto conquest = std::make_shared<DungeonConquest>();
    // Counts up from 0 and is saved, so a number is not given twice and cannot meet kEndlessId,
    // which is −1.
    conquest->id = createdConquestsNum_++;
    conquest->dataId = data.dungeonId;
    conquest->dungeonId = dungeon.id();
    conquest->level = data.level;
    conquest->maxMembersNum = GetMaxMembersNum();
    AddConquestTable(std::move(conquest));
}

void DungeonConquestSystem::AddConquestTable(std::shared_ptr<DungeonConquest> conquest) {
    // A record with the same id is replaced. Endless dungeons all share one id, so a new one
    // pushes out the last. As this changes conquests_, it must not be called from a loop over that
    // list.
    std::erase_if(conquests_, [&](const auto& one) { return one->id == conquest->id; });
    conquest->PlaceDungeonObjects();
    conquests_.push_back(std::move(conquest));
}

std::shared_ptr<DungeonConquest> DungeonConquestSystem::MakeEndless(const Entity& entrance) {
    auto conquest = std::make_shared<DungeonConquest>();
    conquest->id = DungeonConquest::kEndlessId;
    conquest->dataId = DungeonConquest::PickEndless().id;
    // data() reads dataId, so that is set first. With a minExtraLv of 20 the party starts at level
    // 21. The record is not in the list yet and has no monsters; AddConquestTable sees to both.
    conquest->level = conquest->data().minExtraLv + 1;
    conquest->dungeonId = entrance.id();
    conquest->maxMembersNum = GetMaxMembersNum();
    return conquest;
}

std::shared_ptr<DungeonConquest> DungeonConquestSystem::SearchConquest(int id) const {
    return Search(conquests_, [&](const auto& one) { return one->id == id; });
}

int DungeonConquestSystem::GetMaxMembersNum() {
    return Define::INIT_MAX_DUNGEON_CONQUEST_MEMBERS_NUM +
           ValuableSystem::GetSpEffect(
               ValuableData::VALUABLE_TYPE_DUNGEON_CONQUEST_MEMBERS_NUM_MAX);
}

// ---- Before the party goes in

bool DungeonConquestSystem::CanJoin(const Entity& member, bool isFriend) {
    return Ai::IsFree(member, isFriend ? Ai::kToHelpParty : Ai::kToParty);
}

void DungeonConquestSystem::StartConquest(DungeonConquest& conquest) {
    // A second call changes nothing, so a party is sent out and counted once. The state changes
    // before SendOut because OnArrivedAtConquestPlace ignores parties that are not waiting.
    if (conquest.state != DungeonConquest::None) return;
    conquest.ChangeState(DungeonConquest::WaitingForMember);
    conquest.SendOut();
    AppData::Saved(AppData::SAVEI_DUNGEON_SORTIE_COUNT)++;
}

void DungeonConquestSystem::CancelConquest(DungeonConquest& conquest) {
    // A party that is already inside cannot be called off here.
    if (conquest.state != DungeonConquest::WaitingForMember) return;
    conquest.ChangeState(DungeonConquest::None);
    for (Entity* member : conquest.Members()) Conquest::SendBack(*member);
    conquest.SendFriendsBack();
    conquest.memberIds.clear();
    // The record of an island cave stays for the next party, with its monsters as they are. An
    // endless dungeon has no use for a record without a party, so it is marked for removal.
    conquest.isOver = conquest.isEndlessDungeon();
}

void DungeonConquestSystem::OnArrivedAtConquestPlace(Entity* member) {
    const auto& memory = member->ai().bl;
    if (memory.Get(BKL::CONQUEST_TYPE, -1) != Conquest::Dungeon) return;
    // The fallback must not be −1 here, as that is the id of the endless dungeon; INT32_MIN
    // belongs to no record.
    auto conquest = SearchConquest(int(memory.Get(BKL::CONQUEST_ID, INT32_MIN)));
    if (conquest && conquest->state == DungeonConquest::WaitingForMember &&
        conquest->CheckAllMemberArrived())
        StartAdvancing(*conquest);
}

// Monsters that live in the houses of members walk in front of them.
void DungeonConquestSystem::StartAdvancing(DungeonConquest& conquest) {
    constexpr int kFront = 40, kStep = 33, kFloor = 42;
    auto& queue = conquest.memberQueue;
    queue.clear();
    auto join = [&](GameObject member) {
        // Each one stands 33 pixels behind the one before. A member with one monster gives the
        // monster x = 40, the member 7 and the next in the row −26.
        member.x = kFront - kStep * int(queue.size()), member.y = kFloor;
        queue.push_back(std::move(member));
    };
    Entities members = conquest.Members();
    for (Entity* member : members) {
        for (Entity* monster : MonsterSystem::SearchAllyMonstersInHouse(*member)) {
            if (monster->hasInvisible()) continue;  // in another cave, with a former owner
            // This also marks the monster as taken: the check above then skips it when another
            // party goes in.
            monster->AddInvisible();
            join(GameObject::CreateMonster(monster->monster().data(), monster->monster().level,
                                           monster));
        }
        join(GameObject::CreateHuman(*member));
    }
    // Friends come after all members and their monsters, so they are the last to fight. The event
    // below goes to members only.
    for (Entity* helper : conquest.Friends()) join(GameObject::CreateHuman(*helper));
    for (Entity* member : members) world_.Send(EventType::ConquestStartAdvance, member);
    conquest.ChangeState(DungeonConquest::Advancing);
    Log::Info(fmt::format("[ダンジョンレベル] {}", conquest.level));
}

void DungeonConquestSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    auto touched = ConquestButtons::Read(e, Conquest::Dungeon);
    // Touches on other buttons and on records that are gone both end as null here.
    auto conquest = touched ? SearchConquest(touched->conquestId) : nullptr;
    if (!conquest) return;
    bool waits = conquest->state == DungeonConquest::WaitingForMember;
    switch (touched->button) {
        // Waiting, the button opens the menu; without a party, the choice of members; once the
        // party is inside, it does nothing.
        case ButtonIds::Conquest:
            if (waits)
                buttons_.ShowMenu(conquest);
            else if (conquest->state == DungeonConquest::None)
                AppData::Push(CreateConquestMemberSelect(conquest));
            break;
        case ButtonIds::StartConquestNow:
            if (!waits || conquest->CountArrivedMember() == 0) return;
            // Must come before StartAdvancing, which puts everyone in Members() into the row
            // without asking whether they have arrived.
            conquest->LeaveLatecomers();
            StartAdvancing(*conquest);
            break;
        case ButtonIds::CancelConquest:
            CancelConquest(*conquest);
            break;
    }
}

// Also called for people who leave the realm alive. The other members go on.
void DungeonConquestSystem::OnHumanDied(Entity* human) {
    using C = DungeonConquest;
    for (const auto& conquest : conquests_) {
        if (std::erase(conquest->memberIds, human->id()) == 0) continue;
        // The death can be what completes a waiting party: if two of three have arrived and the
        // third dies, the two go in at once. An empty party is handled first, since nobody is left
        // to go in.
        if (conquest->state == C::WaitingForMember) {
            if (conquest->memberIds.empty())
                ResetConquest(*conquest);
            else if (conquest->CheckAllMemberArrived())
                StartAdvancing(*conquest);
        } else {
            LoseFighters(*conquest, [&](const GameObject& member) {
                return member.human && member.human->entityId == human->id();
            });
        }
    }
}

void DungeonConquestSystem::LoseFighters(
    DungeonConquest& c, const std::function<bool(const GameObject& member)>& isGone) {
    using C = DungeonConquest;
    auto& queue = c.memberQueue;
    // Has to be asked before the erase, as another member may stand at the front afterwards.
    bool wasFirst = !queue.empty() && isGone(queue[0]);
    if (std::erase_if(queue, isGone) == 0) return;
    // Relies on the order of State: Battling, both attacks and MemberKnockedOut lie side by side.
    // If the first of three falls in these states, the next moves up; if the second falls, the
    // fight goes on unchanged. An empty row means defeat, unless the victory is already won.
    bool fights = c.state >= C::Battling && c.state <= C::MemberKnockedOut;
    if (queue.empty() && c.state != C::Victory)
        c.ChangeState(C::Lose);
    else if (wasFirst && fights)
        c.ChangeState(C::FormationToFront);
}

// ---- What stands over the caves

void DungeonConquestSystem::DrawDynamic(Graphics& g) { DrawDungeonParties(g, *this, buttons_); }

bool DungeonConquestSystem::HasWindow(const DungeonConquest& c) {
    using C = DungeonConquest;
    // isInside() is also true for the states after the end, since they come later in State; they
    // are ruled out by name. The check of dungeon() lets the callers use the entrance without
    // testing it again.
    return c.dungeon() && c.isInside() && c.state != C::Lose && c.state != C::Victory &&
           c.state != C::Completed;
}

std::vector<Rect> DungeonConquestSystem::GetWindows() const {
    std::vector<Rect> windows;
    for (const auto& c : conquests_)
        if (HasWindow(*c))
            windows.push_back(DungeonWindowAbove(AppData::ToScreenPos(c->dungeon(), true)));
    return windows;
}

Entity* DungeonConquestSystem::CaveOfWindow(Pos at) const {
    for (const auto& c : conquests_)
        if (HasWindow(*c) &&
            DungeonWindowAbove(AppData::ToScreenPos(c->dungeon(), false)).Contains(at.x, at.y))
            return c->dungeon();
    return nullptr;
}

bool DungeonConquestSystem::IsBehindWindow(Pos at) const {
    constexpr int kMark = 18;  // half of its width
    return std::ranges::any_of(GetWindows(), [&](const Rect& window) {
        // The mark reaches 18 pixels to each side and 9 up and down. A window from x = 100 to 200
        // thus hides marks between 82 and 218.
        return at.x > window.x - kMark && at.x < window.Right() + kMark &&
               at.y > window.y - kMark / 2 && at.y < window.Bottom() + kMark / 2;
    });
}

bool DungeonConquestSystem::HasParty(Location entrance) const {
    return std::ranges::any_of(conquests_, [&](const auto& c) {
        // Waiting parties count too. The cell is that of the cave itself, not the one beside it
        // that place() gives.
        return c->state != DungeonConquest::None && c->dungeon() && At(*c->dungeon()) == entrance;
    });
}

}  // namespace game
