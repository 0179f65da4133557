#include "app/keypad.h"
#include "base/config.h"
#include "game/common/app_data.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/online/open.h"
#include "game/screens/sub_form.h"
#include "ruler.h"

// Things to do with other players: friends lend their best people, and there is an arena.
namespace game {
namespace {

// Lends the best person to friends. Only then friends lend theirs.
bool LendSomebody(Ruler& ruler) {
    if (FindHelper(ruler.world) || !ruler.town()) return false;
    ruler.Open(CreateFriendMenu());
    ruler.Key(KEY_SELECT);  // "choose somebody first"
    ruler.Press(0);         // the selected person
    ruler.CloseAll();
    ruler.Log(FindHelper(ruler.world) ? "lends his friends a champion" : "lends nobody");
    return FindHelper(ruler.world);
}

// Invites a friend to a bed for friends at the inn, or builds such a bed.
bool HostFriend(Ruler& ruler) {
    for (Entity& bed : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!bed.hasMapChip() || bed.hasConstruction() || !bed.facility().GetData().forFriend() ||
            !bed.facility().HasEmptyStaffSlot())
            continue;
        ruler.Open(CreateFriendInvite(&bed));
        ruler.Key(KEY_RIGHT);  // "yes"
        ruler.Key(KEY_SELECT);
        ruler.CloseAll();
        ruler.report.tries["friends at the inn"] += !bed.facility().HasEmptyStaffSlot();
        return !bed.facility().HasEmptyStaffSlot();
    }
    const MapChipData* bed = Data::mapChipData.First([](const MapChipData& chip) {
        return chip.category == MapChipData::CATEGORY_BED && chip.facilityData().forFriend();
    });
    return Furnish(ruler, bed);
}

bool FightOthers(Ruler& ruler) {
    constexpr int kEnergy = 40;  // percent
    enum { kMembers, kChange, kFight };
    if (AppData::GetStamina() * 100 < AppData::GetMaxStamina() * kEnergy) return false;
    int before = AppData::GetStamina();
    ruler.Open(CreateArenaSelect());
    ruler.Press(kMembers);
    ruler.Key(KEY_SOFT1);  // "choose for me"
    ruler.Key(KEY_SOFT2);
    ruler.Press(kFight);
    ruler.CloseAll();
    bool fought = AppData::GetStamina() < before;
    ruler.report.tries["matches in the arena"] += fought;
    return fought;
}

}  // namespace

bool MeetOthers(Ruler& ruler) {
    constexpr int kSome = 60, kMatch = 120;
    if (!Config::INTERNET || !MyFriend::GetInstance().CheckRegistFriend()) return false;
    if (ruler.Seldom(17, kSome) && (LendSomebody(ruler) || HostFriend(ruler))) return true;
    return ruler.Seldom(18, kMatch) && FightOthers(ruler);
}

}  // namespace game
