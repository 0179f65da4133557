#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "game/game.h"
#include "io/stream.h"

namespace game {
struct TeamMember;

// A match against the team of another player, as one of the two remembers it.
struct BattleLog {
    static constexpr int REVANGE_HOUR = 24;
    enum LogType : int { Offence, Defence };

    // A team in short, as it travels: "cn|Ann,3⏎jb|2,1,5,7⏎rs|4,1". What cannot be read, or is not
    // known here, keeps its default.
    struct BattleLogInfo {
        std::string name_;
        int rank_ = 1;
        int owerJobId_ = 0, gender_ = 0, weapon_ = 0, shild_ = 1;  // of its leader
        int win_ = 0, lose_ = 0;

        BattleLogInfo() = default;
        explicit BattleLogInfo(std::string_view vsInfo);
    };

    BattleLog() = default;
    explicit BattleLog(LogType type) : type_(type) {}

    int vsFriendid_ = 0;
    std::string vsInfo_, myInfo_;
    Bytes data_;      // the opponent's team
    int result_ = 0;  // 1: won by whoever remembers it
    int myScore_ = 0, vsScore_ = 0;
    bool isRevenge_ = false;  // none is left to be taken
    int64_t timestamp_ = 0;   // in ms
    bool decision_ = false;   // the result stands
    bool sendLog_ = false;    // the service knows it
    int key_ = 0;
    int type_ = Offence;
    bool new_ = false;
    BattleLogInfo vsBattleInfo_;  // read from vsInfo_, not saved

    static std::string MakeInfo(const TeamMember& team, std::string_view name, int rank, int win,
                                int lose);
    void UnpackInfo();
    void SetBattleInfo(std::string_view info) { vsBattleInfo_ = BattleLogInfo(info); }
    int64_t GetRevangeRemainTime() const;  // in ms; 0: too late, or nothing to avenge

    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

}  // namespace game
