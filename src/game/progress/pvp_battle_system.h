#pragma once
#include <array>
#include <deque>
#include <optional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/save_version.h"
#include "game/ecs/system.h"
#include "game/online/battle_log.h"
#include "game/online/game_friend.h"
#include "game/progress/define.h"
#include "game/progress/pvp_user_data.h"

namespace morvo {
struct TouchEvent;
}
namespace game {

// The arena: opponents from the service, one of whom can stand on the island; the player's teams;
// and the list of matches, including those that other players fought against them.
class PvPBattleSystem final : public BaseSystem {
  public:
    static constexpr int PVP_GENERATION_INTERVAL_FRAME =
        Define::PVP_GENERATE_INTERVAL_MINUTE * 1200;
    static constexpr int MATCHLOGLIMITS = 30;
    enum class PvPCache {
        Select,    // chosen in the arena
        Random,    // stands on the island
        Target,    // for revenge
        Versus,    // of the current match
        NextRand,  // loaded in advance
        End,
    };
    enum class MatchLog { Defence, Offence, End };

    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsLateUpdate() override { return NeedsDrawDynamic(); }
    void LateUpdate() override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;

    // ---- Opponents
    const PvPUserData& GetPvPCacheData(PvPCache slot) const { return cache_[size_t(slot)]; }
    void SetPvPCacheData(PvPUserData opponent, PvPCache slot) {
        cache_[size_t(slot)] = std::move(opponent);
    }
    void ClearPvPCacheData(PvPCache slot) { cache_[size_t(slot)].Clear(); }
    void ClearPvPCacheData(int friendId);  // in all slots
    void ClearRandomPvPEntity();           // the next one comes after a pause
    std::optional<Location> randomArena() const { return randomArena_; }
    List<PvPUserData> ReadOpponents(const GameFriendManager::Rows& rows) const;
    static int LotPvPReward(const PvPUserData& target);  // id of a treasure

    // ---- The player's teams, one for each town
    static int PvPJoinMax();
    static int CalcCost(const Entities& members, bool isRandom);  // in energy
    Entities GetPvPMember(int64_t townEntityId) const;
    void SetPvPMember(int64_t townEntityId, const Entities& members);
    Entity* TownOfLastTeam() const;  // null: nobody of it can fight any more
    void WaitForOthers();            // sends the best team of this town, so that others find it
    static void AddPvPBattlePoint(int point);

    // ---- Matches
    const List<BattleLog>& GetPvPLogData(MatchLog type) const { return matchLog_[size_t(type)]; }
    void AddMatchOffenceLog(const TeamMember& myTeam, const PvPUserData& target);
    void WinMatch();     // against the opponent in Versus; the result is shown later
    void ShowVictory();  // … at the next start, if the game was closed before
    const std::deque<TreasureResult>& Prize();             // the same each time when it is shown
    void ProcessPvPBattleResult(int state, int changePt);  // of the last attack
    static int PointsFor(bool won, const PvPUserData& opponent);  // below 0: lost
    int SettleMatch(bool won);  // against the opponent in Versus; returns the points won or lost
    bool IsRevengeTarget(int friendId) const;
    void ProcessPvPRevenge(int friendId);
    void TakeDefences(List<BattleLog> logs);
    void ShowDefences();  // those that have arrived, when the player has time for them
    void DebugClearPvPLog() { matchLog_ = {}; }

    // ---- Communication with the service during the game. Requests that fail are repeated later.
    void MeetNeighbours();  // all of these, at the start of the game
    void SetNextRandomPvPData();
    void FetchUsersPvPData();
    void UpdateServerMatchLog();
    void SendMatch();
    // Sends the team if it is the best one that the player has ever had.
    void SendTeam(const TeamMember& team);

    void Saved(auto& io) {
        io(frame_);
        int32_t lists = int32_t(matchLog_.size());
        io(lists);
        io.Expect(lists == int32_t(matchLog_.size()), "matches of the arena");
        for (List<BattleLog>& logs : matchLog_) {
            io.Count(logs);
            for (BattleLog& log : logs) io(log);
        }
        io.Count(registerMember_);
        for (Registration& team : registerMember_) io(team);
        if (io.version() < kSaveArenaPrize) return;
        PvPUserData& opponent = at(PvPCache::Versus);
        io(opponent.rewardId, Optionals(opponent.prize));
    }

  private:
    struct Registration {
        int64_t townId = -1;
        List<int64_t> members;
        void Saved(auto& io) { io(townId, members); }
    };

    PvPUserData& at(PvPCache slot) { return cache_[size_t(slot)]; }
    void GenerateRandomPvP();
    void OnButtonTouch(const morvo::TouchEvent& e, Entity*);

    int frame_ = 0, loopCounter_ = 0;
    std::array<List<BattleLog>, size_t(MatchLog::End)> matchLog_;  // newest first; oldest first
    List<BattleLog> defences_;                  // have arrived, but the player was busy
    std::vector<Registration> registerMember_;  // the last one was chosen last

    std::array<PvPUserData, size_t(PvPCache::End)> cache_;
    std::optional<Location> randomArena_;  // the place of the opponent on the island
    bool isFirstGeneration_ = true;
    bool isSentUsersPvPData_ = false;  // … or the service has confirmed that it has our team
};

namespace AppData {
int GetPvPTotalWin();  // attacks and defences
int GetPvPTotalLose();
}  // namespace AppData

}  // namespace game
