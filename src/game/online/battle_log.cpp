/*
 * Turns the summary of a team into text and back, and saves matches in binary form. MakeInfo
 * writes the text from a living team; the constructor of BattleLogInfo splits it into lines, and
 * ReadLine takes over the values that the game data knows. The parsed summary is not saved, so
 * Deserialize rebuilds it from the text at its end.
 */
#include "game/online/battle_log.h"

#include <algorithm>

#include "app/main_panel.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/combat/team.h"
#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/online/my_friend.h"
#include "io/stream_util.h"

namespace game {
namespace {

// Players choose their names, so a name may contain the separators.
std::string WithoutMarks(std::string_view name) {
    std::string plain(name);
    std::erase_if(plain, [](char c) { return c == ',' || c == '|' || c == '\n' || c == '\b'; });
    return plain;
}

using Values = List<std::string>;

void ReadLine(BattleLog::BattleLogInfo& info, std::string_view tag, const Values& values) {
    if (values.empty()) return;
    if (tag == "cn") {
        // The last value is the rank and all values before it form the name, so "cn|Ann,Lee,3"
        // gives "Ann Lee" with rank 3. A name that is refused leaves name_ empty, but the rank is
        // kept.
        info.rank_ = PvPBattleData::Known(ParseInt(values.back()));
        std::string name = StringUtil::Join(" ", Values(values.begin(), values.end() - 1));
        if (MyFriend::IsEffectiveRegistName(name)) info.name_ = name + MainPanel::END_MARK;
    } else if (tag == "jb") {
        // All four numbers are parsed before one is stored, so a bad number leaves the whole line
        // at its defaults. An unknown job or gender also drops the gear, while an unknown weapon
        // or shield only keeps its own default.
        int job = ParseInt(values[0]), gender = ParseInt(values[1]);
        int weapon = ParseInt(values[2]), shield = ParseInt(values[3]);
        if (!Data::jobData.Find(job) || (gender != 0 && gender != 1)) return;
        info.owerJobId_ = job, info.gender_ = gender;
        if (Data::equipData.Find(weapon)) info.weapon_ = weapon;
        if (Data::equipData.Find(shield)) info.shild_ = shield;
    } else if (tag == "rs") {
        info.lose_ = ParseInt(values[1]), info.win_ = ParseInt(values[0]);
    }
}

}  // namespace

BattleLog::BattleLogInfo::BattleLogInfo(std::string_view vsInfo) {
    for (const std::string& line : StringUtil::Split(vsInfo, "\n")) {
        size_t bar = line.find('|');
        if (bar == line.npos) continue;
        // Each line has its own try, so a damaged line does not stop the lines after it.
        try {
            ReadLine(*this, line.substr(0, bar), StringUtil::Split(line.substr(bar + 1), ","));
        } catch (const std::exception&) {  // a value is not a number or is missing
        }
    }
}

std::string BattleLog::MakeInfo(const TeamMember& team, std::string_view name, int rank, int win,
                                int lose) {
    BattleLogInfo info;
    // Without a living human leader the defaults are sent: job 0, gender 0, weapon 0 and shield 1.
    if (IsAlive(team.Leader) && team.Leader->hasHuman()) {
        const HumanComponent& leader = team.Leader->human();
        const List<int>& worn = team.Leader->equip().dataIds;
        info.owerJobId_ = leader.jobId, info.gender_ = leader.gender;
        info.weapon_ = worn[EquipComponent::SLOT_WEAPON];
        info.shild_ = worn[EquipComponent::SLOT_SHIELD];
    }
    return fmt::format("cn|{},{}\njb|{},{},{},{}\nrs|{},{}", WithoutMarks(name), rank,
                       info.owerJobId_, info.gender_, info.weapon_, info.shild_, win, lose);
}

void BattleLog::UnpackInfo() {
    // A blank text leaves the earlier vsBattleInfo_ as it is.
    if (!Trim(vsInfo_).empty()) vsBattleInfo_ = BattleLogInfo(vsInfo_);
}

int64_t BattleLog::GetRevangeRemainTime() const {
    constexpr int64_t kHour = 3'600'000;
    if (decision_ || isRevenge_ || result_ == 1) return 0;
    // For a match 5 hours ago, 24 - 5 = 19 hours remain, which is 68,400,000 ms. After 24 hours
    // the difference is negative and becomes 0.
    return std::max<int64_t>(timestamp_ + REVANGE_HOUR * kHour - AppData::GetTimeMillis(), 0);
}

// The values carry no names, so their order and widths are the format. Deserialize has to read
// them in exactly this order; a change on one side alone shifts everything after it.
void BattleLog::Serialize(OutputStream& out) const {
    using namespace StreamUtil;
    out.Put(int32_t(vsFriendid_));
    WriteString(out, vsInfo_);
    WriteString(out, myInfo_);
    WriteBytes(out, data_);
    for (int value : {result_, myScore_, vsScore_}) out.Put(int32_t(value));
    out.Put(isRevenge_);
    out.Put(timestamp_);
    out.Put(decision_);
    out.Put(sendLog_);
    out.Put(int32_t(key_));
    out.Put(int32_t(type_));
    out.Put(new_);
}

void BattleLog::Deserialize(InputStream& in) {
    using namespace StreamUtil;
    vsFriendid_ = in.Get<int32_t>();
    vsInfo_ = ReadString(in);
    myInfo_ = ReadString(in);
    data_ = ReadBytes(in);
    for (int* value : {&result_, &myScore_, &vsScore_}) *value = in.Get<int32_t>();
    isRevenge_ = in.Get<bool>();
    timestamp_ = in.Get<int64_t>();
    decision_ = in.Get<bool>();
    sendLog_ = in.Get<bool>();
    key_ = in.Get<int32_t>();
    type_ = in.Get<int32_t>();
    new_ = in.Get<bool>();
    UnpackInfo();
}

}  // namespace game
