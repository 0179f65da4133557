/*
 * Leads each boss from hiding to his defeat, with one shared record for each whose state drives
 * everything. A record goes from Hidden to Found, to WaitingForMember while the party walks, and
 * to Battling; defeat or cancelling leads back to Found, and victory removes it. Events from
 * members, battles and buttons cause these steps, and Update drops records whose boss is gone.
 * Members refer to their party by the type and number kept in ai().bl, so a record must be in the
 * list to be found.
 */
#include "game/combat/boss_conquest_system.h"

#include <algorithm>

#include "app/touch.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/plan.h"
#include "game/combat/define.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/invisible_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/program/battle_form.h"
#include "game/program/game_form.h"
#include "game/screens/parties/open.h"
#include "game/screens/sub_form.h"
#include "game/town/town_area.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/conquest_marks.h"
#include "game/view/info_system.h"
#include "game/view/toast.h"
#include "language/language.h"

namespace game {
namespace {

using Human = HumanComponent;

Entity* ById(World& world, int64_t id) {
    Entity* e = world.GetEntity(id);
    return IsAlive(e) ? e : nullptr;
}

// Until a boss is found, he and the captive beside him are shadows.
void Unveil(Entity& boss) {
    boss.RemoveColor();
    for (Entity& e : boss.world().GetSubSet(ComponentType::Human))
        if (e.human().Check(Human::FLAG_POW) && Distance(At(e), At(boss)) <= 2) e.RemoveColor();
}

void RefuseSecond() { Toast::Add("別のボス討伐が進行中です。"); }

// The middle of the view that shows him. The panel must not hide the button over a giant's head.
Location ViewOf(const Entity& boss) {
    // An XL boss at (10, 12) is shown from (8, 10), the others from their own cell.
    int above = boss.monster().data().size == MonsterData::SIZE_XL ? 2 : 0;
    return {At(boss).x - above, At(boss).y - above};
}

}  // namespace

// After a game that ended during a battle, or before its result was shown, the party may try again.
// A party that was on its way to the boss continues.
void BossConquestSystem::Init(World& world) {
    auto& towns = world.system<TownSystem>();
    for (const auto& conquest : conquests_) {
        // CheckAllMemberArrived compares the arrivals with the length of memberIds, so an id
        // without a living person would keep the party waiting.
        std::erase_if(conquest->memberIds, [&](int64_t id) {
            bool gone = !ById(world, id);
            if (gone) Log::Println("***ボス討伐 無効なメンバーを削除");
            return gone;
        });
        // Victory and Lose are treated like Battling, because CancelConquest acts only on
        // WaitingForMember and Battling. Of these two, Battling leaves the friends' last conquest
        // time as it is.
        if (conquest->state > BossConquest::WaitingForMember) {
            conquest->state = BossConquest::Battling;
            CancelConquest(*conquest);
        }
        // If the last member arrived just before the game ended, no further arrival would start
        // the battle, so those who wait report once more.
        conquest->ReportAgain();
        Entity* boss = conquest->boss();
        if (!boss) continue;
        // Sets the state directly, so this boss is found without the camera scroll and popup of
        // OnBossFound.
        if (Location at = At(*boss);
            conquest->state == BossConquest::Hidden && towns.IsTownTerritory(at.x, at.y))
            conquest->state = BossConquest::Found;
        if (conquest->state != BossConquest::Hidden) Unveil(*boss);
    }
    using System = BossConquestSystem;
    world.AddEventHandler<&System::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&System::OnBossFound>(EventType::BossFound, this);
    world.AddEventHandler<&System::OnAddTownArea>(EventType::AddTownArea, this);
    world.AddEventHandler<&System::OnArrivedAtConquestPlace>(EventType::ArrivedAtConquestPlace,
                                                             this);
    world.AddEventHandler<&System::OnHumanDied>(EventType::HumanDied, this);
    world.AddEventHandler<&System::OnBossConquestVictory>(EventType::BossConquestVictory, this);
    world.AddEventHandler<&System::OnBossConquestDefeat>(EventType::BossConquestDefeat, this);
}

// ---- The list of all bosses

void BossConquestSystem::AddConquest(Entity& boss) {
    Index index{boss.enemy().areaIndex.x, boss.enemy().areaIndex.y};
    const Entity* area = world_.system<AreaSystem>().GetArea(index);
    if (!IsAlive(area)) return;
    const AreaData& data = area->area().GetData();
    auto conquest = std::make_shared<BossConquest>();
    // The counter is saved and only goes up, so the number of an erased record is not given to a
    // new one.
    conquest->id = createdBossConquestsNum_++;
    conquest->areaDataId = data.id;
    conquest->bossId = boss.id();
    conquest->level = data.level;
    conquest->maxMembersNum = GetMaxMembersNum();
    conquest->followerDataIds = ChoiceFollowerIdsRandomly(data);
    conquests_.push_back(std::move(conquest));
    // The record must be in the list by now, since OnBossFound searches for it there.
    if (Location at = At(boss); world_.system<TownSystem>().IsTownTerritory(at.x, at.y))
        OnBossFound(&boss);
}

std::shared_ptr<BossConquest> BossConquestSystem::SearchConquest(int id) const {
    return Search(conquests_, [&](const auto& one) { return one->id == id; });
}
BossConquest* BossConquestSystem::SearchConquest(const Entity& boss) const {
    return Search(conquests_, [&](const auto& one) { return one->bossId == boss.id(); }).get();
}
BossConquest* BossConquestSystem::SearchConquest(const AreaData& area) const {
    return Search(conquests_, [&](const auto& one) { return one->areaDataId == area.id; }).get();
}

bool BossConquestSystem::IsFound(const Entity& boss) const {
    const BossConquest* conquest = SearchConquest(boss);
    return conquest && conquest->state != BossConquest::Hidden;
}
void BossConquestSystem::Forget(const Entity& boss) {
    ChangeState(SearchConquest(boss), BossConquest::Hidden);
}
int BossConquestSystem::CountChallengeAbleConquest() const {
    return int(std::ranges::count_if(
        conquests_, [](const auto& one) { return one->state == BossConquest::Found; }));
}
// Relies on the order of the State values: everything after Found counts, from WaitingForMember to
// Lose.
bool BossConquestSystem::ExistsStartedConquest() const {
    return std::ranges::any_of(conquests_,
                               [](const auto& one) { return one->state > BossConquest::Found; });
}
int BossConquestSystem::GetMaxMembersNum() {
    return Define::INIT_MAX_BOSS_BATTLE_MEMBERS_NUM +
           ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX);
}

// Both level limits are inclusive: an area of level 5 accepts monsters for levels 3 to 5 and 5 to
// 8, but not for 6 to 8. Without candidates the list stays empty, whatever followersNum is.
List<int> BossConquestSystem::ChoiceFollowerIdsRandomly(const AreaData& area) {
    List<int> candidates, ids;
    for (const MonsterData& monster : Data::monsterData)
        if (monster.type == MonsterData::TYPE_MONSTER && monster.terrain == area.terrain &&
            monster.areaLevelMin <= area.level && monster.areaLevelMax >= area.level)
            candidates.push_back(monster.id);
    for (int i = 0; i < area.followersNum && !candidates.empty(); i++)
        ids.push_back(Random::Pick(candidates));
    return ids;
}
// Only the first table counts. Each row holds a number and its chance and is rolled for by itself,
// so the result ranges from nobody to one follower for each row.
List<int> BossConquestSystem::GetFollowerIdsGuerrilla(const SpecialBossData& boss) {
    List<int> ids;
    if (boss.enemyTable.empty()) return ids;
    for (const auto& row : boss.enemyTable.front())
        if (row.size() >= 2 && Random::Hits(row[1])) ids.push_back(row[0]);
    return ids;
}

// ---- From finding a boss to the battle

void BossConquestSystem::OnBossFound(Entity* boss) {
    BossConquest* conquest = SearchConquest(*boss);
    // Only a Hidden boss passes, so a repeated event neither scrolls the camera again nor sets a
    // party on its way back to Found.
    if (!conquest || conquest->state != BossConquest::Hidden) return;
    conquest->state = BossConquest::Found;
    Unveil(*boss);
    Location at = ViewOf(*boss);
    world_.system<CameraScrollSystem>().StartScrollCamera(
        at.x, at.y, [this, at] { InfoSystem::AddPopupAt(world_, "ボスを見つけました。", at); });
}

// Explorers are never sent to town land, so a boss who hides there is found at once.
void BossConquestSystem::OnAddTownArea(const TownArea& area) {
    for (const auto& conquest : conquests_)
        if (Entity* boss = conquest->boss(); boss && conquest->state == BossConquest::Hidden &&
                                             area.rect.Contains(At(*boss).x, At(*boss).y))
            OnBossFound(boss);
}

// memberIds must be filled before this call, as SendOut gives orders only to those listed. This
// record is still Found at the second check, so only another party can cause the refusal.
void BossConquestSystem::StartConquest(BossConquest& conquest) {
    if (conquest.state != BossConquest::Found) return;
    if (ExistsStartedConquest()) return RefuseSecond();
    conquest.state = BossConquest::WaitingForMember;
    conquest.SendOut();
    AppData::Saved(AppData::SAVEI_BOSS_BATTLE_SORTIE_COUNT)++;
}

void BossConquestSystem::OnArrivedAtConquestPlace(Entity* member) {
    const AIComponent& ai = member->ai();
    if (ai.bl.Get(BKL::CONQUEST_TYPE, -1) != Conquest::Boss) return;
    auto conquest = SearchConquest(int(ai.bl.Get(BKL::CONQUEST_ID, -1)));
    // Each arrival asks again, so the last member to come starts the battle.
    if (conquest && conquest->CheckAllMemberArrived()) StartBossBattle(*conquest);
}

void BossConquestSystem::StartBossBattle(BossConquest& conquest) {
    Location place = conquest.place();
    // The callback keeps the number and not the reference: while the camera moves, the record may
    // be erased or the party called back, so both are looked at anew.
    world_.system<CameraScrollSystem>().StartScrollCamera(
        place.x, place.y,
        [this, id = conquest.id] {
            auto started = SearchConquest(id);
            // Two taps start two scrolls, but only the first one begins a battle.
            if (!started || !started->boss() || started->state != BossConquest::WaitingForMember)
                return;
            for (Entity* member : started->Members()) member->AddInvisible({});
            started->state = BossConquest::Battling;
            // The screen that is pushed first lies on top.
            AppData::Push(CreateBossBattleStart(started->boss()->monster().data()));
            AppData::Push(BattleForm::CreateBossBattle(started, false));
        },
        CameraScrollSystem::FLAG_BOSS);
}

void BossConquestSystem::OnBossConquestVictory(BossConquest* conquest) {
    CompleteConquest(*conquest);
}
void BossConquestSystem::OnBossConquestDefeat(BossConquest* conquest) {
    AppData::Saved(AppData::SAVEI_BOSS_BATTLE_LOSE_COUNT)++;
    ResetConquest(*conquest);
}

void BossConquestSystem::CompleteConquest(BossConquest& conquest) {
    if (conquest.areaDataId == -1) return;
    // The boss and the members are found through the record, so the area is completed before the
    // record is erased. If no member is alive, null is passed.
    if (const Entity* boss = conquest.boss()) {
        Entities members = conquest.Members();
        world_.system<AreaSystem>().CompleteArea(
            {boss->enemy().areaIndex.x, boss->enemy().areaIndex.y},
            members.empty() ? nullptr : members.front(), true);
    }
    // This may free the record, so the reference must not be used afterwards unless the caller
    // holds a shared_ptr.
    std::erase_if(conquests_, [&](const auto& one) { return one.get() == &conquest; });
}

// ---- Going home

void BossConquestSystem::CancelConquest(BossConquest& conquest) {
    if (conquest.state != BossConquest::WaitingForMember &&
        conquest.state != BossConquest::Battling)
        return;
    // Must run before the state changes: only for a party that has not fought yet is the friends'
    // last conquest time cleared.
    if (conquest.state == BossConquest::WaitingForMember) conquest.SendFriendsBack();
    conquest.state = BossConquest::Found;
    for (Entity* member : conquest.Members()) {
        member->RemoveInvisible();
        Conquest::SendBack(*member);
    }
}

// Conquest::Leave also calls this for people who are alive, so the person is taken out by number
// and not only for being dead.
void BossConquestSystem::OnHumanDied(Entity* human) {
    if (human->hasHuman()) human->human().FlagOff(Human::FLAG_CONQUEST);
    AIComponent& ai = human->ai();
    bool against = ai.bl.Get(BKL::CONQUEST_TYPE, -1) == Conquest::Boss;
    auto conquest = against ? SearchConquest(int(ai.bl.Get(BKL::CONQUEST_ID, -1))) : nullptr;
    if (!conquest) return;
    ai.bl.Remove(BKL::CONQUEST_TYPE), ai.bl.Remove(BKL::CONQUEST_ID);
    std::erase_if(conquest->memberIds,
                  [&](int64_t id) { return id == human->id() || !ById(world_, id); });
    // The empty party must be tested first, because 0 arrivals of 0 members also count as all
    // arrived. Otherwise a death can start the battle: if two of three are waiting and the third
    // dies, it is 2 of 2.
    if (conquest->memberIds.empty())
        conquest->state = BossConquest::Found;
    else if (conquest->state == BossConquest::WaitingForMember && conquest->CheckAllMemberArrived())
        StartBossBattle(*conquest);
}

// ---- The buttons over a boss

void BossConquestSystem::Update(int) {
    buttons_.Update();
    // CancelConquest runs inside erase_if, so it must not add or remove records. It has to come
    // before the erasing, as the members are found through the record.
    std::erase_if(conquests_, [&](const auto& conquest) {  // his area was won in another way
        if (conquest->boss()) return false;
        CancelConquest(*conquest);
        return true;
    });
}

void BossConquestSystem::LateUpdate() { InsertBossFlags(*this, buttons_.loopCounter()); }

void BossConquestSystem::DrawDynamic(Graphics& g) {
    if (!ConquestButtons::AreHidden()) DrawBossButtons(g, *this, buttons_);
}

void BossConquestSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    auto touched = ConquestButtons::Read(e, Conquest::Boss);
    auto conquest = touched ? SearchConquest(touched->conquestId) : nullptr;
    if (!conquest) return;
    switch (touched->button) {
        case ButtonIds::Boss:
            // Tested before the other parties, since ExistsStartedConquest is true for this one as
            // well and would refuse its own menu.
            if (conquest->state == BossConquest::WaitingForMember)
                buttons_.ShowMenu(conquest);
            else if (ExistsStartedConquest())
                RefuseSecond();
            else if (conquest->state == BossConquest::Found)
                AppData::Push(CreateConquestMemberSelect(conquest));
            break;
        case ButtonIds::StartConquestNow:
            if (conquest->CountArrivedMember() == 0) return;
            // Latecomers are dropped first, so that only members who wait go into the battle. If
            // nobody has arrived, the tap does nothing and the party keeps walking.
            conquest->LeaveLatecomers();
            StartBossBattle(*conquest);
            break;
        case ButtonIds::CancelConquest:
            CancelConquest(*conquest);
            break;
    }
}

}  // namespace game
