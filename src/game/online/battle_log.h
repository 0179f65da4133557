#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

namespace game {
struct TeamMember;

// A match against the team of another player, as seen by one of the two.
struct BattleLog {
    static constexpr int REVANGE_HOUR = 24;
    enum LogType : int { Offence, Defence };

    // A summary of a team. It is sent as "cn|Ann,3⏎jb|2,1,5,7⏎rs|4,1". Values that are missing or
    // unknown keep their defaults.
    struct BattleLogInfo {
        std::string name_;
        int rank_ = 1;
        int owerJobId_ = 0, gender_ = 0, weapon_ = 0, shild_ = 1;  // of the leader
        int win_ = 0, lose_ = 0;

        BattleLogInfo() = default;
        explicit BattleLogInfo(std::string_view vsInfo);
    };

    BattleLog() = default;
    explicit BattleLog(LogType type) : type_(type) {}

    int vsFriendid_ = 0;
    std::string vsInfo_, myInfo_;
    Bytes data_;      // the opponent's team
    int result_ = 0;  // 1: won by the owner of this log
    int myScore_ = 0, vsScore_ = 0;
    // No revenge is possible any more. An attack that is not decided: it is a revenge itself.
    bool isRevenge_ = false;
    int64_t timestamp_ = 0;  // in ms
    bool decision_ = false;  // the result is final
    bool sendLog_ = false;   // the service has it
    int key_ = 0;
    int type_ = Offence;
    bool new_ = false;
    BattleLogInfo vsBattleInfo_;  // read from vsInfo_, not saved

    static std::string MakeInfo(const TeamMember& team, std::string_view name, int rank, int win,
                                int lose);
    void UnpackInfo();
    void SetBattleInfo(std::string_view info) { vsBattleInfo_ = BattleLogInfo(info); }
    int64_t GetRevangeRemainTime() const;  // in ms; 0: no revenge is possible

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

}  // namespace game
