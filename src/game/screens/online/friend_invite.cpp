/*
 * Leads the player through inviting a friend's character, as a chain of messages without a window
 * of its own: load the friends if needed, ask, invite, and show the new resident. As the screen
 * itself shows nothing, each way out has to end in Pop(), and FetchFriends does this when loading
 * fails.
 */
#include "game/common/sound.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/online/friend_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/town/owner_player_system.h"

namespace game {
namespace {

// Invites the character of a friend to stay in a bed at the inn.
class FriendInvite final : public SubForm {
  public:
    explicit FriendInvite(Entity* bed) : SubForm({.window = WINDOW_NONE}), bed_(bed) {}

  private:
    // The friends' characters are loaded only once while the game runs.
    void OnInit() override {
        if (GameFriendManager::GetInstance().IsReceived()) return AskToInvite();
        FetchFriends(*this, [this] { AskToInvite(); });
    }
    void AskToInvite() {
        auto close = [this] { Pop(); };
        if (MyFriend::GetInstance().friendList().empty())
            return Notice("フレンドを招待することが出来ます<br>フレンドを探そう", close);
        Ask(
            "フレンドを招待しますか", [this] { Invite(); }, close);
    }
    void Invite() {
        // The bed may have gone while the service or the player took time to answer, so IsAlive
        // has to come before the bed is used. A full bed and a lack of guests lead to the same
        // message.
        bool hasRoom = game::IsAlive(bed_) && bed_->facility().HasEmptyStaffSlot();
        Entity* guest = hasRoom ? world_->system<OwnerPlayerSystem>().InviteFriend(*bed_) : nullptr;
        if (!guest) return Notice("招待できる人がいませんでした", [this] { Pop(); });
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        Push(CreateEventNewResident(guest, 0));
        Pop();
    }

    Entity* bed_;
};

}  // namespace

SubFormRef CreateFriendInvite(Entity* bed) { return std::make_shared<FriendInvite>(bed); }

}  // namespace game
