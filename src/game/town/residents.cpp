// Residents of a town, the staff of its buildings, and its wounded.
#include <algorithm>
#include <climits>

#include "base/deref.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/collect.h"
#include "game/ai/duties.h"
#include "game/ai/plan.h"
#include "game/ai/ranch.h"
#include "game/ai/recover.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/shop.h"
#include "game/combat/dungeon_conquest.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/block_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/block_system.h"
#include "game/town/town_system.h"
#include "game/view/draw_list.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"

namespace game {
namespace {

using Human = HumanComponent;

// The state and flag that a person gets with a post, by category of the building.
struct Post {
    // A flag of 0 means that the post sets no flag.
    int category, state, flag;
};
constexpr Post kPosts[] = {
    {MapChipData::CATEGORY_TOWER, Human::STATE_LOOKOUT, Human::FLAG_LOOKOUT},
    {MapChipData::CATEGORY_CART_PARK, Human::STATE_TRANSPORT, 0},
    {MapChipData::CATEGORY_MINE, Human::STATE_MINING, 0},
};
// Null for a building whose category gives no post, such as a laboratory or an inn.
const Post* PostIn(const Entity& facility) {
    return Search(kPosts, facility.mapChip().GetData().category, &Post::category);
}

bool HasTown(const Entity* e) {
    return IsAlive(e) && e->hasResident() && IsAlive(e->resident().town);
}

}  // namespace

// Guests owned by other players are residents too. They are in the list only if inFriend is set.
Entities TownSystem::GetResidents(World& world, const Entity* town, bool inFriend) {
    Entities residents;
    if (!town) return residents;
    auto look = [&](Entity& e, const HumanComponent&, const ResidentComponent& resident) {
        if (resident.town == town && (inFriend || !e.hasOwnerPlayer())) residents.push_back(&e);
    };
    world.GetSubSet(Filter::And(ComponentType::Human, ComponentType::Resident)).Each(look);
    return residents;
}

int TownSystem::CountResidents(World& world, const Entity* town) {
    return int(GetResidents(world, town).size());
}

// A town that is null or destroyed has room for nobody.
int TownSystem::GetMaxResidents(const Entity* town) {
    return IsAlive(town) ? Data::rankData.Get(town->parameter().GetValue(Param::Rank)).maxResidents
                         : 0;
}

int TownSystem::CountWorkers(World& world, const Entity* town, const JobData& job) {
    return int(std::ranges::count_if(GetResidents(world, town), [&](const Entity* resident) {
        return resident->human().jobId == job.id;
    }));
}

void TownSystem::AttachResident(World& world, Entity& town, Entity& resident) {
    const MapComponent& map = world.map();
    const MapChipRectComponent& hall = Deref(town.town().townhall).mapChipRect();
    PositionComponent& at = resident.position();
    // Puts the person in the column just right of the hall, at half its height. A hall at xi 10
    // and yi 20 with width 2 and height 2 gives cell (12, 21), which the steps of the map turn
    // into a position.
    at.x = float(map.stepX * (hall.xi + hall.width));
    at.z = float(map.stepZ * (hall.yi + hall.height / 2));
    resident.AddResident({});
    resident.resident().town = &town;
    resident.RemoveInvisible();
}

// Only the link to the town is cleared; the resident component stays. Lists that are found through
// the town, such as the wounded, have to be updated before this.
void TownSystem::DetachResident(Entity& resident) {
    if (HasTown(&resident)) resident.resident().town = nullptr;
}

// ---- Staff

void TownSystem::AttachStaff(Entity& e, Entity* human, int index) {
    // A destroyed building cannot take anybody, so the person is left without a post.
    if (e.isDestroyed()) {
        if (IsAlive(human)) human->human().staffId = -1;
        return;
    }
    Entities& staffs = e.facility().staffs;
    if (index < 0 || index >= int(staffs.size())) return;
    if (!IsAlive(human)) human = nullptr;
    // Nothing happens if the person already has this seat. To start the work again, RepairStaff
    // therefore has to detach first.
    if (staffs[index] == human) return;
    // The person who had the seat until now loses it properly, including flags and memory.
    if (human) DetachStaff(e, index);
    staffs[index] = human;
    if (!human) return;
    Human& person = human->human();
    // Has to happen before the new id is written. DetachStaff sets staffId to -1 and would
    // otherwise erase the new post.
    if (Entity* former = e.world().GetEntity(person.staffId); former && former != &e)
        DetachStaff(*former, human);  // nobody can have two posts
    person.staffId = e.id();
    person.assignedXi = e.cell().xi;
    person.assignedYi = e.cell().yi;
    if (const Post* post = PostIn(e)) {
        // The priority state is set even for someone who lies down, but the plan to start work is
        // made only for the others.
        human->ai().priorityState = post->state;
        if (human->ai().state != Human::STATE_DOWN) Plan(*human).State(post->state);
        person.FlagOn(post->flag);
    } else if (e.mapChip().GetData().category == MapChipData::CATEGORY_LAB) {
        // A laboratory has no entry in the table of posts. It is only remembered, and DetachStaff
        // removes that memory again.
        Remember(*human, BKL::LAB_ENTITY_ID, e);
    }
}

void TownSystem::DetachStaff(Entity& e, int index) {
    if (e.isDestroyed() || !e.hasFacility()) return;
    Entities& staffs = e.facility().staffs;
    if (index < 0 || index >= int(staffs.size())) return;
    // The seat is emptied but not removed, so the other seats keep their index.
    Entity* human = std::exchange(staffs[index], nullptr);
    if (!IsAlive(human) || !human->hasHuman()) return;
    if (e.mapChip().GetData().category == MapChipData::CATEGORY_TOWER)
        human->human().FlagOff(Human::FLAG_LOOKOUT);
    else if (e.mapChip().GetData().category == MapChipData::CATEGORY_CART_PARK) {
        human->ai().bl.Remove(BKL::GATHERABLE_ENTITY_ID);  // cargo that was left on the way
        if (e.hasSeb()) e.seb().frame = 0;                 // the cart is back
    } else if (human->ai().bl.Get(BKL::LAB_ENTITY_ID, -1) == e.id())  // else it was only a seat
        human->ai().bl.Remove(BKL::LAB_ENTITY_ID);
    int64_t& post = human->human().staffId;
    if (post == -1 || post == e.id()) {  // else the person only slept here and keeps another post
        // Cleared before FollowDuty, so that it deals with a person who no longer has this post.
        // Sleepers and people who are needed elsewhere are not sent wandering.
        post = -1;
        Ai::FollowDuty(*human);
        if (human->ai().state != Human::STATE_SLEEP && !IsNeededElsewhere(*human))
            Plan(*human).State(Human::STATE_WANDER);
    }
}

// For a person who does not work here the index is -1, which the other version ignores.
void TownSystem::DetachStaff(Entity& facility, const Entity* human) {
    DetachStaff(facility, GetStaffIndex(facility, human));
}

// Counting upwards works because DetachStaff empties seats without shortening the list.
void TownSystem::DetachAllStaffs(Entity& facility) {
    for (int i = 0; i < int(facility.facility().staffs.size()); i++) DetachStaff(facility, i);
}

bool TownSystem::IsNeededElsewhere(const Entity& human) {
    return !Ai::IsFree(human, Ai::kBackToPost);
}

// What people without a post use, or are on the way to, before a phase of their state.
struct Use {
    int state;
    BKL thing;
    // The first phase in which the thing no longer counts as used. The default covers the whole
    // state, while 1 covers phase 0 only.
    int before = INT_MAX;
};
constexpr Use kUses[] = {
    {Human::STATE_RECOVERY, BKL::RECOVERY_FACILITY_ENTITY_ID},
    {Human::STATE_REPAIRING, BKL::REPAIRING_FACILITY_ENTITY_ID},
    {Human::STATE_RESEARCHING, BKL::LAB_ENTITY_ID},
    {Human::STATE_USE_FURNITURE, BKL::USE_FURNITURE_ENTITY_ID},
    {Human::STATE_USE_OUTDOOR_FACILITY, BKL::USE_FACILITY_ENTITY_ID},
    {Human::STATE_BREEDING, BKL::PASTURE_ENTITY_ID},
    {Human::STATE_CATPTURE_ANIMAL, BKL::FEED_ENTITY_ID, Ai::CapturePhase::kAtFeed},
    {Human::STATE_COLLECTING, BKL::COLLECTING_SPOT_ENTITY_ID, Ai::CollectPhase::kCarries},
    {Human::STATE_SCOUTING, BKL::EXPEDITION_HUT_ENTITY_ID, 1},
    {Human::STATE_WASTELAND_RESTORING, BKL::WASTELAND_GUIDE_ENTITY_ID, 1},
};
// Finds the thing that a person's present state is about. Some states keep it in the subject; for
// the others the table names the memory that holds its id. Null means that the state uses nothing,
// or that its phase is already past that point.
Entity* TownSystem::GetUsed(const Entity& human) {
    const AIComponent& ai = human.ai();
    switch (ai.state) {
        case Human::STATE_TREASURE_ANALYSING: {
            constexpr int kAtStore = 2;  // the chest is there
            // In phases 0 and 1 the first subject counts, from phase 2 on the second.
            return ai.phase < kAtStore ? ai.subject : ai.subject2;
        }
        case Human::STATE_CONSTRUCT:
        case Human::STATE_BILLING:
        case Human::STATE_STAND_BEHIND_REGI:
            return ai.subject;
        case Human::STATE_WELCOMING:  // a king who runs to his seat
            return ai.phase == Ai::HostPhase::kRuns ? ai.subject : nullptr;
    }
    const Use* use = Search(kUses, ai.state, &Use::state);
    return use && ai.phase < use->before ? human.world().GetEntity(ai.bl.Get(use->thing, -1))
                                         : nullptr;
}
static bool IsUsing(const Entity& human, const Entity& e) {
    return TownSystem::GetUsed(human) == &e;
}

// True only for a party that is still on its way. Once it is inside, the place of the entrance no
// longer matters to it.
static bool GoesToCave(const Entity& human, const Entity& e) {
    const BlackboardLong& memory = human.ai().bl;
    if (human.ai().state != Human::STATE_CONQUERING ||
        memory.Get(BKL::CONQUEST_TYPE, -1) != Conquest::Dungeon)
        return false;
    auto party = e.world().system<DungeonConquestSystem>().SearchConquest(
        int(memory.Get(BKL::CONQUEST_ID, -1)));
    return party && party->dungeon() == &e && !party->isInside();
}

static Entities PeopleWho(bool (*fits)(const Entity& human, const Entity& e), const Entity& e) {
    // A list of its own, so callers can change the state of these people while they go through it.
    Entities people =
        e.world().GetSubSet(Filter::And(ComponentType::Human, ComponentType::AI)).ToList();
    std::erase_if(people, [&](const Entity* human) { return !fits(*human, e); });
    return people;
}

// Starts the work of staff and users again from phase 0, so that they head for the present place
// of the building. Staff also get its new cell.
void TownSystem::CallStaff(Entity& e) {
    constexpr int kAtWork[] = {Human::STATE_LOOKOUT, Human::STATE_MINING};
    for (Entity* staff : e.hasFacility() ? e.facility().EnumerateAssignedStaffs() : Entities{}) {
        if (staff->hasMonster() && staff->ai().state == MonsterComponent::STATE_IDLE)
            AISystem::ChangeState(*staff, MonsterComponent::STATE_IDLE, 0);  // it walks there
        // Seats can also hold people who only sleep here and have their post elsewhere. Those are
        // left alone.
        if (!staff->hasHuman() || staff->human().staffId != e.id()) continue;
        staff->human().assignedXi = e.cell().xi;
        staff->human().assignedYi = e.cell().yi;
        int state = staff->ai().state;
        // Someone asleep with the lookout flag who does not live in a house sleeps on the tower
        // itself. That person is treated as a lookout, because the sleeping state alone would be
        // skipped below.
        bool sleepsOnTower = state == Human::STATE_SLEEP &&
                             staff->human().Check(Human::FLAG_LOOKOUT) &&
                             !(staff->hasResident() && staff->resident().isLivingHouse());
        if (sleepsOnTower) state = Human::STATE_LOOKOUT;
        if (!Contains(kAtWork, state)) continue;
        Halt(*staff);
        // Back to ground level, since a lookout may be standing high up when the tower moves.
        staff->position().y = 0;
        AISystem::ChangeState(*staff, state, 0);
    }
    for (auto* fits : {IsUsing, GoesToCave})
        for (Entity* user : PeopleWho(fits, e)) {
            Halt(*user);
            AISystem::ChangeState(*user, user->ai().state, 0);
        }
}

// Without this they would first go on to where it was.
void TownSystem::SendUsersAway(const Entity& e) {
    // Unlike CallStaff, this gives up the present activity and goes on to the next state.
    for (Entity* user : PeopleWho(IsUsing, e)) {
        Halt(*user);
        AISystem::ToNextState(*user, 0);
    }
}

// The result -1 covers both a person who is not there and an entity that is no facility.
int TownSystem::GetStaffIndex(const Entity& facility, const Entity* human) {
    return facility.hasFacility() ? facility.facility().IndexOf(human) : -1;
}

// Goes by the post of the people and not by the seats, so someone who only sleeps in the building
// is not found.
Entity* TownSystem::SearchStaff(World& world, const Entity* facility) {
    if (!IsAlive(facility)) return nullptr;
    for (Entity& e : world.GetSubSet(ComponentType::Human))
        if (e.human().staffId == facility->id()) return &e;
    return nullptr;
}

// Sends staff back to work if something else has interrupted them. Frees beds that nobody uses any
// more.
void TownSystem::RepairStaff(Entity& e) {
    FacilityComponent* facility = e.findFacility();
    if (!facility || facility->staffs.empty()) return;
    const Post* post = PostIn(e);
    // Mines have a post too, but are left out here and go on to the check for places of recovery.
    if (post && post->state != Human::STATE_MINING) {
        for (int i = 0; i < int(facility->staffs.size()); i++) {
            Entity* human = facility->staffs[i];
            // People whose priority state still fits the post need no repair, and those with
            // something more urgent to do are not called back.
            if (!IsAlive(human) || !human->hasHuman() || human->ai().priorityState == post->state ||
                IsNeededElsewhere(*human))
                continue;
            Log::Info(
                fmt::format("{} を {} に再設定", human->human().name, e.mapChip().GetData().name));
            // Detaching and attaching again sets state, flag and assigned cell as for a new post.
            // AttachStaff alone would return at once, because the person already has the seat.
            DetachStaff(e, i);
            AttachStaff(e, human, i);
        }
        return;
    }
    Entity* user = facility->GetFirstStaff();
    // A building counts as a place of recovery if it restores at least 1 of any of the three
    // values.
    auto recovers = [&](int param) { return facility->GetRecoveryRate(param) >= 1; };
    if (!user || !user->hasHuman() || !user->hasAI() ||
        !(recovers(Param::HP) || recovers(Param::MP) || recovers(Param::Energy)))
        return;
    auto uses = [](int state) {
        return state == Human::STATE_RECOVERY || state == Human::STATE_USE_OUTDOOR_FACILITY;
    };
    // The next state counts as well, so a person who is about to recover keeps the place.
    if (!uses(user->ai().state) && !uses(user->ai().nextState)) facility->UnassignStaff(user);
}

// ---- The wounded

void TownSystem::AddWounded(Entity* e) {
    // The lists are kept by the id of the town. People without a living town are not listed, and
    // nobody is listed twice.
    if (HasTown(e) && !ContainsWounded(e)) woundeds_[e->resident().town->town().id].push_back(e);
}

bool TownSystem::ContainsWounded(const Entity* e) const {
    if (!HasTown(e)) return false;
    auto list = woundeds_.find(e->resident().town->town().id);
    return list != woundeds_.end() && Contains(list->second, e);
}

// Finds the list through the person's town, so it has to be called while the person still belongs
// to it.
void TownSystem::RemoveWounded(const Entity* e) {
    if (HasTown(e)) std::erase(woundeds_[e->resident().town->town().id], e);
}

int TownSystem::woundedsCount() const {
    int count = 0;
    for (const auto& [townId, list] : woundeds_) count += int(list.size());
    return count;
}

void TownSystem::VerifyAndFixWoundeds() {
    for (auto& [townId, list] : woundeds_) std::erase_if(list, &IsNullOrDestroyed);
}

// Lists wounded people again whose rescuer has given up, so that others can rescue them.
void TownSystem::FindWounded() {
    for (Entity& e : world_.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::AI))) {
        if (!Ai::LiesWounded(e) || !HasTown(&e) || ContainsWounded(&e)) continue;
        const Entity* rescuer = e.ai().subject;
        // A rescuer without AI cannot be asked for a state and is taken to be still at work.
        // Otherwise the rescue counts as given up once the rescuer is dead or does something else.
        if (IsAlive(rescuer) && (!rescuer->hasAI() || rescuer->ai().state == Human::STATE_RESCUE))
            continue;
        Log::Info("負傷者を再登録");
        AddWounded(&e);
    }
}

void TownSystem::DrawRescueMark(const Entity& e) {
    constexpr int kWidth = 22, kHeight = 38;
    if (!Ai::LiesWounded(e)) return;
    const auto* towns = e.world().findSystem<TownSystem>();
    // Only the town that is shown at the moment gets marks.
    if (!towns || e.resident().town != towns->currentTown_) return;
    const Entity* rescuer = e.ai().subject;
    if (!IsAlive(rescuer) || !rescuer->hasAI() || rescuer->ai().state != Human::STATE_RESCUE)
        return;
    Pos at = AppData::ToScreenPos(&e, true);
    // The box stands on the person's position: at (100, 200) it covers x 89 to 111 and y 162 to
    // 200.
    if (!AppData::IsInOffscreen(at.x - kWidth / 2, at.y - kHeight, kWidth, kHeight)) return;
    const DepthComponent& depth = e.depth();
    AppData::InsertZSortObject({.res = AppData::RSRES_GAME,
                                .seb = RESGAME_SEB_RESCUE,
                                .x = at.x,
                                .y = at.y,
                                .depth = depth.depth + depth.extra - 1});
}

// ---- Animals

Entity* TownSystem::SearchEmptyPasture(const Entity* town) {
    if (!IsAlive(town)) return nullptr;
    // Finds the first chip of the block that has an animal value other than 0 and is not full. A
    // rate of 99 still counts as room, 100 does not.
    auto room = [](const Entity& block) -> Entity* {
        for (Entity* chip : block.block().entities)
            if (IsAlive(chip) && chip->hasParameter() && Param::Get(chip, Param::Animal) &&
                Param::GetRate(chip, Param::Animal) <= 99)
                return chip;
        return nullptr;
    };
    Entities pastures = town->world().system<BlockSystem>().SearchBlocks(town->town().id,
                                                                         MapChipData::TYPE_PASTURE);
    // Blocks without room go before the draw, so the block that is drawn has a chip to return.
    std::erase_if(pastures, [&](const Entity* block) { return !room(*block); });
    return pastures.empty() ? nullptr : room(*Random::Pick(pastures));
}

}  // namespace game
