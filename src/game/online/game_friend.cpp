/*
 * Keeps what friends have sent, namely their characters and their progress in campaigns, and when
 * each friend last helped. The refresh functions return a fetch that asks the service; its rows
 * then go to TakeFriends or TakeCampaigns, which decode, check and store them. A stored GameFriend
 * holds plain values and creates entities from them on demand. RemoveNotFriend clears out former
 * friends, and Write and Read carry the three maps through the save, in the same order.
 */
#include "game/online/game_friend.h"

#include <algorithm>
#include <cstdlib>

#include "app/main_panel.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/log.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/team.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/morvo_service.h"
#include "game/online/my_friend.h"
#include "game/town/owner_player_system.h"
#include "graphics/graph.h"
#include "service/http.h"

namespace game {
namespace {

constexpr int64_t kHour = 3'600'000;

SaveReader Reader(const Bytes& data) { return {data, Worlds::Instance().Main}; }

// A champion who was called into a cave stays the same person until the way home.
bool FightsInCave(int friendId) {
    // Without the system nobody is in a cave. A friend counts only while the party is inside.
    auto* caves = Worlds::Instance().Main.findSystem<DungeonConquestSystem>();
    return caves && std::ranges::any_of(caves->conquests(), [&](const auto& party) {
               return party->isInside() && std::ranges::count(party->friendIds, friendId);
           });
}

// How many minutes the other player has played more than this player.
int GetLead(const Friend& other) {
    return other.minute - MyFriend::GetInstance().Saved(MyFriend::FRISAVEI_MINUTE_MY);
}

}  // namespace

// ---- A single character

GameFriend::~GameFriend() {
    // The draft from GetFriendCharaEntity belongs to this object and leaves the world with it.
    if (chara_) chara_->Destroy();
}

// Fills a temporary GameFriend so that sending and receiving share Sent and thus one layout. The
// name and the friendId are not set here; the receiver takes them from the row in ReadFriends.
Bytes GameFriend::UploadSerialize(Entity& human) {
    GameFriend sent;
    sent.jobId = human.human().jobId;
    sent.gender = human.human().gender;
    sent.paramSet_ = *human.parameter().paramSet;
    const SkillComponent& skills = human.skill();
    sent.skillMaxSlotNum_ = skills.maxSlotNum;
    sent.skillDataIds_ = skills.dataIds;
    sent.skillInvocationLevels_ = skills.invocationLevels;
    for (int slot = 0; slot < EquipComponent::SLOT_END; slot++) {
        // Ids and levels are stored by slot, side by side. Check later demands as many levels as
        // ids, so no slot may be left out.
        const EquipData& equip = Deref(human.equip().GetEquipData(slot));
        sent.equipIds_[slot] = equip.id;
        sent.equipLevels_.push_back(equip.level());
    }
    SaveWriter out;
    sent.Sent(out);
    return out.bytes();
}

// Replaces all sent values. If Check throws, the old values are already overwritten, so the object
// must not be used any further; ReadFriends drops it.
void GameFriend::DownloadDeserialize(const Bytes& data) {
    SaveReader in = Reader(data);
    Sent(in);
    Check();
    // A level that is too high does not make the character invalid, it is only lowered to the
    // maximum.
    for (int& level : equipLevels_) level = std::min(level, EquipData::MAX_LEVEL);
    // The draft still shows the old values. The next GetFriendCharaEntity creates a new one.
    if (chara_) chara_->Destroy();
    chara_ = nullptr;
}

// CreateHuman relies on these rules: a known job, one level for each piece of gear, one invocation
// level for each skill, and known gear in every slot. Only a skill slot may be empty, with -1. The
// three parameters must exist because CreateHuman fills them up at its end.
void GameFriend::Check() const {
    bool isSound = Data::jobData.Find(jobId) && (gender == 0 || gender == 1) &&
                   skillDataIds_.size() == skillInvocationLevels_.size() &&
                   equipLevels_.size() == equipIds_.size();
    for (int id : equipIds_) isSound &= Data::equipData.Find(id) != nullptr;
    for (int id : skillDataIds_) isSound &= id == -1 || Data::skillData.Find(id);
    for (int param : {Param::HP, Param::MP, Param::Energy}) isSound &= paramSet_.ContainsId(param);
    if (!isSound) throw IllegalFileException("a friend's character is damaged");
}

// The draft is created at the first call and then reused. The caller must not destroy it or keep
// the reference after a new download.
Entity& GameFriend::GetFriendCharaEntity() {
    if (!chara_) chara_ = &CreateHuman(Spot(0, 0, 0), true, -1);
    return *chara_;
}

// Creates a new entity at each call and does not remember it, so a caller other than
// GetFriendCharaEntity has to look after it.
Entity& GameFriend::CreateHuman(Spot at, bool isDraft, int lifetime) {
    Entity& e = Deref(Worlds::Instance().Main.CreateHuman(
        {.job = jobId, .at = at, .gender = gender, .isDraft = isDraft}));
    e.human().name = name;
    TakeAbilities(e, paramSet_);
    for (int slot = 0; slot < EquipComponent::SLOT_END; slot++)
        e.equip().SetEquipData(slot, equipIds_[slot], false);
    TakeSkills(e.skill(), skillMaxSlotNum_, skillDataIds_, skillInvocationLevels_);
    // The levels of the gear come in with this component, so it has to be added before HP, MP and
    // energy are filled up below.
    e.AddOwnerPlayer({.friendId = std::to_string(friendId),
                      .name = name,
                      .stayLife = lifetime,
                      .equipLevels = equipLevels_});
    // Gear and its levels raise the highest values.
    for (int id : {Param::HP, Param::MP, Param::Energy}) Param::Full(&e, id);
    AISystem::ChangeWeaponImage(e, e.equip().weapon());
    return e;
}

// The saved id can outlast its entity, so the helper has to be found and alive. An id of 0 or less
// means that there is none.
Entity* FindHelper(const World& world) {
    int64_t id = AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID);
    Entity* helper = id > 0 ? world.GetEntity(id) : nullptr;
    return IsAlive(helper) ? helper : nullptr;
}

// The cost lies between 35 and 150 and depends on how many minutes the friend is ahead, on a scale
// that ends at 3 * 24 * 60 = 4320 minutes. A sender who is not in the list of friends costs the
// full 150.
int CalcFriendCost(const GameFriend& sent) {
    constexpr int kLeast = 35, kMost = 150, kLongest = 3 * 24 * 60;
    const Friend* other = MyFriend::GetInstance().GetFriendData(sent.friendId);
    return other ? Graph::Easing(kLeast, kMost, kLongest, GetLead(*other), 0) : kMost;
}

// ---- Progress in a campaign

void CampaignFriend::DownloadDeserialize(const Bytes& data) {
    SaveReader in = Reader(data);
    in(dayNum, campaignId);
    SavedCounts(in);
    constexpr int kMost = 1'000'000;  // limits the sum over all friends
    // A single bad count rejects the whole record, so no partly valid progress is used.
    if (std::ranges::any_of(defeatCount, [](int count) { return count < 0 || count > kMost; }))
        throw IllegalFileException("a friend's campaign is damaged");
}

// The sent progress fits if it is for the same campaign, has one count for each term and is at
// most two periods away. With a period of 7 days and today being day 100, days 86 to 114 are
// accepted; later days pass too, as the other device may have a different date.
bool CampaignFriend::CheckCampain(const CampaignData& data) const {
    return campaignId == data.id && defeatCount.size() == data.clearTerm.size() &&
           std::abs(AppData::GetDayNumber() - dayNum) <= data.periodOfTime * 2;
}

// ---- All friends

GameFriendManager& GameFriendManager::GetInstance() {
    static GameFriendManager instance;
    return instance;
}

// The caller shares ownership, so the character stays valid even if TakeFriends replaces the entry
// meanwhile.
std::shared_ptr<GameFriend> GameFriendManager::GetGameFriend(int friendId) const {
    auto found = gameFriends_.find(friendId);
    return found == gameFriends_.end() ? nullptr : found->second;
}
// The pointer leads into the map. Do not keep it across TakeCampaigns, RemoveNotFriend or Read,
// which can change or erase the entry.
const CampaignFriend* GameFriendManager::GetCampaignFriend(int friendId) const {
    auto found = campaignFriends_.find(friendId);
    return found == campaignFriends_.end() ? nullptr : &found->second;
}

const CampaignFriend* GameFriendManager::GetPartIn(const CampaignData& campaign,
                                                   int friendId) const {
    const CampaignFriend* sent = GetCampaignFriend(friendId);
    return sent && sent->CheckCampain(campaign) ? sent : nullptr;
}

// False: the friendship could not be ended now, but the other friends can still be loaded.
static bool Refuse(int friendId) try {
    MorvoService::Connect("friend/friend_refuse.php" + MakeQuery("friendid", friendId));
    return true;
} catch (const Http::ConnectionException& error) {
    Log::Info("a friend", error);
    return false;
}

// If the service refuses a record, each one is requested alone, so that the others still arrive. If
// the whole service has a problem, no record is to blame.
Fetch<GameFriendManager::Rows> GameFriendManager::RefreshGameData(List<int> friendIds,
                                                                  std::string columns,
                                                                  bool refuseWhenFailed) {
    // The function runs later, so it holds copies of the ids and columns and touches none of the
    // manager's maps.
    return [=] {
        Rows result;
        std::vector<GameDataRecord> questions;
        for (int id : friendIds)
            if (id > 0) questions.emplace_back(id, 0, columns, false);
        auto isRowToBlame = [](const Http::ConnectionException& error) {
            return !IsTrouble(error.code()) && error.code() != ErrorCode::ERROR_NG;
        };
        try {
            // The request throws before the loop begins, so result is still empty when the single
            // requests start and no row arrives twice.
            for (GameDataRecord& row : MorvoService::ConnectGameData(questions))
                if (row.exist) result.rows.push_back(std::move(row));
            return result;
        } catch (const Http::ConnectionException& error) {
            if (!isRowToBlame(error)) throw;
            Log::Info("friends' rows", error);
        }
        for (const GameDataRecord& question : questions) {
            try {
                GameDataRecord row = MorvoService::ConnectGameData(question);
                if (row.exist) result.rows.push_back(std::move(row));
            } catch (const Http::ConnectionException& error) {
                // A general problem also ends the single requests. Otherwise friends could be
                // refused although their records are fine.
                if (!isRowToBlame(error)) throw;
                Log::Info(fmt::format("damaged: {}", int(question.friendId)), error);
                // With |= one ended friendship is enough to set hasRefused, and a later failure to
                // refuse does not reset it.
                if (refuseWhenFailed) result.hasRefused |= Refuse(question.friendId);
            }
        }
        return result;
    };
}

// Without `all`, only friends whose character is not stored yet are requested. The ids are
// collected now, before the fetch runs.
Fetch<GameFriendManager::Rows> GameFriendManager::CgiRefreshFriend(bool all) {
    List<int> ids;
    for (const Friend& other : MyFriend::GetInstance().friendList())
        if (all || !GetInstance().ContainsGameFriend(other.friendId)) ids.push_back(other.friendId);
    return RefreshFriends(ids);
}
Fetch<GameFriendManager::Rows> GameFriendManager::RefreshFriends(List<int> friendIds) {
    // ReadFriends takes the rank from v0 and the character from d0. A friend whose record fails on
    // its own is refused.
    return RefreshGameData(std::move(friendIds), "t_user.name,v0,d0", true);
}
Fetch<GameFriendManager::Rows> GameFriendManager::CgiGeFriendDataList(List<int> friendIds) {
    // Asks for the same columns as RefreshFriends, but a bad record is only logged and no
    // friendship is ended.
    return RefreshGameData(std::move(friendIds), "t_user.name,v0,d0", false);
}
Fetch<GameFriendManager::Rows> GameFriendManager::CgiGetCampaignData(List<int> friendIds) {
    // TakeCampaigns reads the progress from d1, so these rows must go there and not to
    // ReadFriends.
    return RefreshGameData(std::move(friendIds), "t_user.name,v0,d1", true);
}

// Only decodes and stores nothing, so it also serves rows that should not enter the manager. A
// damaged character is logged and skipped, and the other rows still count.
List<std::shared_ptr<GameFriend>> GameFriendManager::ReadFriends(const Rows& rows) {
    List<std::shared_ptr<GameFriend>> friends;
    for (const GameDataRecord& row : rows.rows) {
        auto data = row.GetData("d0");
        if (!data) continue;  // this friend has sent no character
        auto other = std::make_shared<GameFriend>();
        other->friendId = row.friendId;
        other->name = row.GetString("t_user.name").value_or("") + MainPanel::END_MARK;
        try {
            other->rank = row.GetInteger("v0", 0);
            other->DownloadDeserialize(*data);
        } catch (const MorvoException& error) {
            Log::Info("a friend's character", error);
            continue;
        }
        other->timestamp = AppData::GetTimeMillis();
        friends.push_back(std::move(other));
    }
    return friends;
}

void GameFriendManager::TakeFriends(const Rows& rows) {
    // For a new friend the lookup creates an empty entry, and the assignment fills it at once, so
    // no null pointer stays in the map; Write depends on that. A stored character is left alone
    // while it fights in a cave.
    for (auto& other : ReadFriends(rows))
        if (!gameFriends_[other->friendId] || !FightsInCave(other->friendId))
            gameFriends_[other->friendId] = other;
    isReceived_ = true;
}

void GameFriendManager::TakeCampaigns(const Rows& rows) {
    for (const GameDataRecord& row : rows.rows) {
        auto data = row.GetData("d1");
        if (!data) continue;
        CampaignFriend campaign{.friendId = row.friendId};
        try {
            campaign.DownloadDeserialize(*data);
        } catch (const MorvoException& error) {
            Log::Info("a friend's campaign", error);
            continue;
        }
        // A campaignId of -1 is not stored, and progress that came earlier stays.
        if (campaign.campaignId != -1) campaignFriends_[row.friendId] = std::move(campaign);
    }
}

// The times are kept as long as a pause can last, in case the friendship begins again.
void GameFriendManager::RemoveNotFriend() {
    const MyFriend& friends = MyFriend::GetInstance();
    // Before the list of friends has arrived nobody would count as a friend, and everything would
    // be erased.
    if (!friends.IsReceived()) return;
    std::erase_if(gameFriends_, [&](const auto& entry) {
        auto [id, _] = entry;
        bool isHere = OwnerPlayerSystem::IsStaying(Worlds::Instance().Main, id) || FightsInCave(id);
        return !friends.IsFriend(id) && !isHere;  // those who are here say goodbye first
    });
    std::erase_if(campaignFriends_,
                  [&](const auto& entry) { return !friends.IsFriend(entry.first); });
    std::erase_if(friendLastConquestTimes_, [&](const auto& entry) {
        return !friends.IsFriend(entry.first) &&
               AppData::GetTimeMillis() - entry.second > 36 * kHour;
    });
}

// ---- After helping, a character has to rest. Characters of experienced players rest longer.

void GameFriendManager::SetFriendLastConquestTime(int friendId, int64_t timeMillis) {
    friendLastConquestTimes_[friendId] = timeMillis;
    AppData::SaveSystemLater();
}
// Zero or less means that the friend can help again. This includes an unknown time, because the -1
// from below minus the current time is negative.
int64_t GameFriendManager::GetRemainingConquestCooldownTimeMillis(int friendId) const {
    return GetEstimatedConquestCooldownFinishTimeMillis(friendId) - AppData::GetTimeMillis();
}
// The rest lies between 2 and 36 hours, on a scale that ends at a lead of 72 hours. A lead of 4320
// minutes gives 259,200,000 ms, exactly that end.
int64_t GameFriendManager::GetEstimatedConquestCooldownFinishTimeMillis(int friendId) const {
    auto last = friendLastConquestTimes_.find(friendId);
    if (last == friendLastConquestTimes_.end()) return -1;
    if (last->second > AppData::GetTimeMillis()) return -1;  // the clock was set back
    const Friend* other = MyFriend::GetInstance().GetFriendData(friendId);
    // The lead of somebody who is not a friend is unknown, so the longest rest applies.
    if (!other) return last->second + 36 * kHour;
    // Widened before the multiplication, because a lead of more than 35,791 minutes, about 25
    // days, would overflow an int in milliseconds.
    int64_t lead = int64_t(GetLead(*other)) * 60'000;
    float rest =
        Graph::Easing(float(2 * kHour), float(36 * kHour), float(72 * kHour), float(lead), 0.0f);
    return last->second + int64_t(rest);
}

// ---- Saves

Bytes GameFriendManager::Write() const {
    // Each map is written as its count followed by its entries. Read expects the same three parts
    // in the same order.
    SaveWriter out;
    out.Count(gameFriends_);
    for (const auto& [id, other] : gameFriends_) out(*other);
    out.Count(campaignFriends_);
    for (const auto& [id, campaign] : campaignFriends_) out(campaign);
    out.Count(friendLastConquestTimes_);
    for (const auto& [id, time] : friendLastConquestTimes_) out(id, time);
    return out.bytes();
}

// Records that cannot be read are loaded again with the next refresh.
void GameFriendManager::Read(const Bytes& data) {
    *this = {};
    // Without saved data the manager stays as new, with empty maps.
    if (data.empty()) return;
    try {
        SaveReader in = Reader(data);
        List<int> room;  // one place for each following value
        in.Count(room);
        for (size_t i = 0; i < room.size(); i++) {
            auto other = std::make_shared<GameFriend>();
            in(*other);
            gameFriends_[other->friendId] = other;
        }
        in.Count(room);
        for (size_t i = 0; i < room.size(); i++) {
            CampaignFriend campaign;
            in(campaign);
            campaignFriends_[campaign.friendId] = campaign;
        }
        in.Count(room);
        for (size_t i = 0; i < room.size(); i++) {
            int id = 0;
            int64_t time = 0;
            in(id, time);
            friendLastConquestTimes_[id] = time;
        }
    } catch (const MorvoException& error) {
        Log::Info("what friends have sent", error);
        // Half-read maps are dropped as a whole. Times of rest that were already read stay,
        // because a refresh does not bring them back.
        gameFriends_.clear();
        campaignFriends_.clear();
    }
}

}  // namespace game
