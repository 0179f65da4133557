/*
 * Runs a service on its own thread for as long as a Company lives, and plays several other players
 * against it. Visit signs these players up once, as soon as the ruler is registered. On each visit
 * it uploads records for them that are built from the ruler's own residents, so that they keep
 * pace with the ruler.
 */
#include "company.h"

#include <algorithm>
#include <thread>
#include <vector>

#include "base/random.h"
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/online/game_friend.h"
#include "game/online/my_friend.h"
#include "game/screens/people/resident_choice.h"
#include "service/players.h"
#include "service/server/listener.h"

namespace game {

// The order of the members matters: the listener is built on the service in players, and the
// thread starts at once and uses the listener.
struct Company::Inside {
    Players players;
    service::Listener listener{players.service, 0, false};
    std::thread thread{[this] { listener.Run(); }};
    std::vector<Identity> others;
};

Company::Company() : inside_(std::make_unique<Inside>()) {}
Company::~Company() {
    while (!inside_->listener.IsRunning()) std::this_thread::yield();  // needed for Stop()
    inside_->listener.Stop();
    // A std::thread that is still joinable when it is destroyed ends the program.
    inside_->thread.join();
}

const std::string& Company::address() const { return inside_->listener.address; }

void Company::KeepTime(int64_t nowMs) {
    service::Service& service = inside_->players.service;
    // MoveClock takes a difference, so this brings the service to nowMs exactly.
    service.MoveClock(nowMs - service.NowMs());
}

void Company::Visit(World& world) {
    constexpr int kTeam = 3;
    auto& [players, listener, thread, others] = *inside_;
    std::string ruler = MyFriend::GetFriendID();
    if (!MyFriend::GetInstance().CheckRegistFriend()) return;
    if (others.empty())
        for (const char* name : {"Maude", "Odo", "Finn"}) {
            others.push_back(players.Join(name));
            players.Get(others.back(),
                        "debug/debug_become_friend.php" + MakeQuery("targetFriendid", ruler));
        }
    // Their people are as strong as those of the ruler.
    Entities best;
    for (Entity& e : world.GetSubSet(ComponentType::Resident))
        if (!e.hasOwnerPlayer()) best.push_back(&e);
    std::ranges::stable_sort(best, std::greater{},
                             [](Entity* e) { return ResidentEvaluation(*e); });
    best.resize(std::min(best.size(), size_t(kTeam)));
    // From here on there is at least one resident, which best[0] and the modulo below need.
    if (best.empty()) return;
    Bytes team = TeamMember(best[0], best).UploadSerialize();
    for (size_t i = 0; i < others.size(); i++) {
        const Identity& other = others[i];
        GameDataRecord row(std::stoi(other.friendId), 0, "is_alive=1,reg_friend=1");
        row.Add("v0", int64_t(AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK)));
        row.Add("v4", int64_t(AppData::Saved(AppData::SAVEI_PVP_BATTLE_RANK_STAGE)));
        // With two residents, the players get the first, the second and the first again.
        row.Add("d0", GameFriend::UploadSerialize(*best[i % best.size()]));
        row.Add("d2", team);
        players.Code(other, "gamedata.php?mode=set", Players::Body(row));
        if (Random::Hits(50)) players.Set(other, std::stoi(ruler), "v3=v3+1");
        if (Random::Hits(50))
            players.Code(other,
                         "arena_log.php?mode=add" + MakeQuery("friendid", other.friendId) +
                             MakeQuery("vs_friendid", ruler) +
                             "&key=0&info=cn&my_score=1&vs_score=0" +
                             MakeQuery("result", Random::Hits(50)),
                         team);
    }
}

}  // namespace game
