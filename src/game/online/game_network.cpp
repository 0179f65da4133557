#include "game/online/game_network.h"

#include "base/deref.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/main/app_data.h"
#include "game/main/save_keys.h"
#include "game/online/game_friend.h"
#include "game/online/morvo_service.h"
#include "io/player_prefs.h"

namespace game::GameNetwork {
namespace {

using namespace AppData;

// The player's own row. Whoever has just begun learns his number only from the first answer.
Fetch<GameDataRecord> AskOwnRow(GameDataRecord row, std::string once = "") {
    return [row, once] {
        GameDataRecord sent = row;
        sent.friendId = MorvoService::ConnectFriendId();
        return MorvoService::ConnectGameData(sent, once);
    };
}
Fetch<bool> Send(GameDataRecord row, std::string once = "") {
    return [ask = AskOwnRow(std::move(row), std::move(once))] { return ask().exist; };
}

}  // namespace

std::string PackDataPvPStringInfo() {
    return fmt::format("win,{}|lose,{}",
                       Saved(SAVEI_PVP_ATK_WIN_COUNT) + Saved(SAVEI_PVP_DEF_WIN_COUNT),
                       Saved(SAVEI_PVP_ATK_LOSE_COUNT) + Saved(SAVEI_PVP_DEF_LOSE_COUNT));
}

int GetPvPStringInfo(std::string_view info, std::string_view key) {
    for (const std::string& item : StringUtil::Split(info, "|")) {
        List<std::string> parts = StringUtil::Split(item, ",");
        if (parts.size() == 2 && parts[0] == key) return ParseInt(parts[1]);
    }
    return 0;
}

Fetch<bool> UpdateUserGameData(Entity* helperChara, std::optional<Bytes> campaign,
                               std::optional<Bytes> team) {
    GameDataRecord row(0, 0, "is_alive=1");
    row.Add("v0", int64_t(Saved(SAVEI_BEST_TOWN_RANK)));
    row.Add("v4", int64_t(Saved(SAVEI_BEST_PVP_BATTLE_RANK)));
    row.Add("s1", PackDataPvPStringInfo());
    if (helperChara) {
        row.Add("reg_friend", "1");
        row.Add("d0", GameFriend::UploadSerialize(*helperChara));
    }
    if (campaign) row.Add("d1", *campaign);
    if (team) row.Add("d2", *team);
    return Send(std::move(row));
}

Fetch<bool> SendCampaignData(int campaignId) {
    return UpdateUserGameData(nullptr, Deref(Data::campaignData[campaignId]).GetSendByteData());
}

Fetch<bool> AddHelperCount(int friendId) {
    return [friendId] {
        GameDataRecord row(friendId, 0, "v3=v3+1,is_alive=1");
        return MorvoService::ConnectGameData(row, fmt::format("thanks to {}", friendId)).exist;
    };
}
Fetch<int> GetHelperCount() {
    return [ask = AskOwnRow(GameDataRecord(0, 0, "v3"))] { return ask().GetInteger("v3", 0); };
}
Fetch<int> CollectHelperCount() {
    return [] {
        constexpr const char* kShown = "thanks shown";
        int shown = PlayerPrefs::GetInt(kShown);  // an answer that never came: the same once more
        if (!shown) shown = GetHelperCount()();
        if (shown < 1) return 0;
        PlayerPrefs::SetInt(kShown, shown);
        PlayerPrefs::Save();
        Send(GameDataRecord(0, 0, fmt::format("v3=v3-{}", shown)), "thanks received")();
        PlayerPrefs::DeleteKey(kShown);
        PlayerPrefs::Save();
        return shown;
    };
}

}  // namespace game::GameNetwork
