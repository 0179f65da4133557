/*
 * Brings friends' characters into the world as residents and takes them out again when their stay
 * runs out or the friendship ends. InviteFriend picks a guest through AddRandomFriendResident and
 * AddFriendResident, then stores the inn in the guest's memory. Update counts the stay down and
 * passes those who leave to ReturnFriend, which finds the bed through that memory. Init has to run
 * first, because it sets the subset that the other non-static methods walk through.
 */
#include "game/town/owner_player_system.h"

#include <algorithm>

#include "base/deref.h"
#include "base/random.h"
#include "base/text.h"
#include "game/ai/ai_system.h"
#include "game/common/app_data.h"
#include "game/common/resource_sets.h"
#include "game/data/param.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "game/town/land_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {

void OwnerPlayerSystem::Init(World& world) {
    subset_ = &world.GetSubSet(Filter::And(ComponentType::OwnerPlayer, ComponentType::Resident));
}

void OwnerPlayerSystem::Update(int) {
    frame_++;
    MyFriend& friends = MyFriend::GetInstance();
    // Guests who leave are only collected in the loop and destroyed after it, so the subset does
    // not change while it is being walked.
    Entities leaving;
    for (Entity& guest : *subset_) {
        // A reference, so the countdown is stored in the component. A stay of 1 becomes 0 and ends
        // in this call. A stay of 0, as TownSystem::Dismiss sets it, becomes -1 and ends too.
        int& left = guest.ownerPlayer().stayLife;
        // Before the list of friends has arrived, the game cannot know who is no longer a friend.
        if (--left < 1 || (friends.IsReceived() && !friends.IsFriend(&guest)))
            leaving.push_back(&guest);
    }
    for (Entity* guest : leaving) {
        // Has to come before Destroy, because it still reads the guest's memory, world and friend
        // id.
        ReturnFriend(*guest);
        guest->Destroy();
    }
}

bool OwnerPlayerSystem::IsStaying(World& world, int friendId) {
    for (const Entity& guest :
         world.GetSubSet(Filter::And(ComponentType::Resident, ComponentType::OwnerPlayer)))
        if (FriendIdOf(guest) == friendId) return true;
    return false;
}

void OwnerPlayerSystem::ReturnFriend(Entity& e) {
    // The memory holds the inn but not the bed, so the guest is unassigned from each living piece
    // of furniture that is a facility.
    if (Entity* inn = Recall(e, BKL::FRIEND_STAYING_INN_ENTITY_ID); inn && inn->hasLand())
        for (Entity* bed : inn->land().furnitures)
            if (IsAlive(bed) && bed->hasFacility()) bed->facility().UnassignStaff(&e);
    AISystem::ChangeState(e, HumanComponent::STATE_THINKING, 0);
    e.world().Send(EventType::HumanDied, &e);
    AppData::Push(CreateFriendBye(FriendIdOf(e), &e));
}

void OwnerPlayerSystem::DrawDynamic(Graphics& g) {
    for (const Entity& guest : *subset_) {
        if (guest.hasInvisible()) continue;  // in a building or a cave, or carried home
        Pos at = AppData::ToScreenPos(&guest, true);
        // The box is 50 wide and centred on the guest: at x 100 it reaches from 75 to 125.
        if (AppData::IsInOffscreen(at.x - 25, at.y, 50, 46))
            DrawSprite(g, Deref(AppData::GetResourceManager(AppData::RSRES_COM)),
                       RESCOM_SEB_FRIEND_MARK, at.x, at.y - 31,
                       {.anchor = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_BOTTOM});
    }
}

Entity& OwnerPlayerSystem::AddFriendResident(GameFriend& friendly, Location at, Entity* town) {
    constexpr int kForever = -1;
    Entity& guest = friendly.CreateHuman(Spot(at), false, kStay);
    guest.AddResident({.town = town});
    Param::SetValue(&guest, Param::Life, kForever, true);  // a champion never dies away from home
    return guest;
}

Entity* OwnerPlayerSystem::AddRandomFriendResident(Location at, Entity* town) {
    std::vector<std::shared_ptr<GameFriend>> candidates;
    for (const Friend& other : MyFriend::GetInstance().friendList()) {
        // Null for a friend without a character, who is then left out below.
        auto sent = GameFriendManager::GetInstance().GetGameFriend(other.friendId);
        bool isHere = false;
        for (const Entity& guest : *subset_) isHere |= FriendIdOf(guest) == other.friendId;
        if (sent && !isHere) candidates.push_back(sent);
    }
    if (candidates.empty()) return nullptr;
    return &AddFriendResident(*Random::Pick(candidates), at, town);
}

Entity* OwnerPlayerSystem::InviteFriend(Entity& bed) {
    // A bed without a rectangle uses the cell to its right. With one, the door is the column just
    // past it at half height: xi 10, yi 20, width 3 and height 4 give (13, 22).
    Location door{bed.cell().xi + 1, bed.cell().yi};
    if (const MapChipRectComponent* rect = bed.findMapChipRect())
        door = {rect->xi + rect->width, rect->yi + rect->height / 2};
    // The land is looked up first, so no guest is created where there is no inn to remember.
    Entity* inn = world_.system<LandSystem>().SearchLand(door.x, door.y);
    Entity* guest = inn ? AddRandomFriendResident(door, bed.facility().belongTown) : nullptr;
    if (!guest) return nullptr;
    Remember(*guest, BKL::FRIEND_STAYING_INN_ENTITY_ID, *inn);
    bed.facility().AssignStaff(guest);
    return guest;
}

// Goes by the inn in the guest's memory and not by position, so guests who are out walking are
// found too.
Entities OwnerPlayerSystem::SearchStayingFriendsInInn(const Entity& land) const {
    Entities guests;
    for (Entity& guest : *subset_)
        if (Recall(guest, BKL::FRIEND_STAYING_INN_ENTITY_ID) == &land) guests.push_back(&guest);
    return guests;
}

const std::string& GetFrindId(const OwnerPlayerComponent& owner) { return owner.friendId; }
int GetFrindIdInt(const OwnerPlayerComponent& owner) { return ParseInt(owner.friendId); }

}  // namespace game
