#include <algorithm>

#include "base/log.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/online/morvo_service.h"
#include "game/online/support.h"
#include "game/program/game_save.h"
#include "game/program/realm.h"
#include "game/program/save_recorder.h"
#include "game/screens/online/late_forms.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "language/language.h"
#include "service/http.h"

// Whole realms that players have left at the service, to go on with. They lie in a row of their
// own: v2 marks it, v3 counts the visits, s0 is the name, d1 the save.
namespace game {
namespace {

constexpr int kRow = 1, kListed = 3, kBest = 7;

constexpr const char* kHome = "home.0001";  // the own realm, as long as the player is in another
bool IsAway() { return Storage::Exists(Storage::MEDIA_RECORDSTORE, kHome); }

struct UserRecord {
    int friendId = 0, visitor = 0, rank = 0;
    std::string innName, name, country;
};

Fetch<bool> Upload() {
    GameDataRecord row(0, kRow, "is_alive=1,v2=1");
    row.Add("v0", int64_t(AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK)));
    row.Add("s0", AppData::Saved(AppData::SAVES_NAME));
    row.Add("d1", AppData::PackGame());
    return [row] {
        GameDataRecord sent = row;
        sent.friendId = MorvoService::ConnectFriendId();
        return MorvoService::ConnectGameData(sent).exist;
    };
}

// All of them, the most visited first.
Fetch<List<UserRecord>> AskForRealms() {
    return [] {
        List<UserRecord> realms;
        for (const GameDataRecord& row : MorvoService::ConnectGameDataSearch(
                 {.get = "friendid,number,v0,v3,s0,country,t_user.name",
                .where = "is_alive=1,v2=1",
                .count = "50"}))
            realms.push_back({row.friendId, row.GetInteger("v3", 0), row.GetInteger("v0", 0),
                              row.GetString("s0").value_or(""),
                              row.GetString("t_user.name").value_or("--"),
                              row.GetString("country").value_or("")});
        std::ranges::stable_sort(realms, std::greater(), &UserRecord::visitor);
        return realms;
    };
}
Fetch<Bytes> VisitRealm(int friendId) {
    return [friendId] {
        GameDataRecord row(friendId, kRow, "v3=v3+1");
        row.Add("d1");
        return MorvoService::ConnectGameData(row).GetData("d1").value_or(Bytes());
    };
}

class MatchForm final : public SubForm {
    enum Button { REFRESH, RANKING, UPLOAD };

    void OnInit() override { Refresh(); }
    void OnButton(int button) override {
        if (button == RANKING) showsBest_ ^= true;
        if (button == REFRESH) Refresh();
        if (button == UPLOAD && isAway_)
            Ask("自分の国へ帰りますか?", [this] {
                if (!GoHome()) Notice("セーブデータが壊れています");
            });
        else if (button == UPLOAD)
            Online(*this, Upload(), [this](std::optional<bool> sent) {
                sent ? Refresh() : Notice(Http::GetErrorText());
            });
    }
    void Refresh() {
        Online(*this, AskForRealms(), [this](std::optional<List<UserRecord>> realms) {
            if (!realms) return Notice(Http::GetErrorText());
            best_ = *realms;
            std::erase_if(*realms, [](const UserRecord& realm) {
                return realm.friendId == MorvoService::GetInstance().GetFriendIdInt();
            });
            Random::Shuffle(*realms);
            realms->resize(std::min<size_t>(realms->size(), kListed));
            userList_ = *realms;
            list_.Show(int(userList_.size()));
        });
    }

    void OnSelect() override {
        if (!list_.chosen() || showsBest_) return;
        Ask("この国へ行きますか?<br>今の国は別に保管されます。",
            [this, other = userList_[*list_.chosen()]] {
                Online(*this, VisitRealm(other.friendId), [this](std::optional<Bytes> realm) {
                    if (!realm) return Notice(Http::GetErrorText());
                    if (!GoOnWith(*realm)) Notice("セーブデータが壊れています");
                });
            });
    }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, showsBest_ ? "訪問者ランキング" : "全国の旅館", CLOSE_BUTTON);
        if (showsBest_)
            DrawBest(g);
        else
            list_.Draw(g, 12, 30, [&](int i, int x, int y) { DrawRealm(g, userList_[i], x, y); });
        DrawButton(g, "リストを更新", 18, 150, REFRESH);
        DrawButton(g, "ランキング", 120, 150, RANKING);
        DrawButton(g, isAway_ ? "自分の国へ帰る" : "自分の国を公開", 14, 184, UPLOAD,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
    }
    static void DrawRealm(Graphics& g, const UserRecord& realm, int x, int y) {
        DrawBox(g, x, y, 212, 36, {AppData::DEF_COLOR_LIGHT_BROWN, AppData::ColorWhite});
        g.SetColor(AppData::ColorBlack);
        g.DrawString(realm.innName, x + 6, y + 4);
        g.DrawString(realm.country, x + 206, y + 4, Graphics::ANCHOR_RIGHT);
        g.DrawString(realm.name, x + 6, y + 19);
        g.DrawString(Language::LT("訪問者 <0> 人", realm.visitor), x + 206, y + 19,
                     Graphics::ANCHOR_RIGHT);
    }
    void DrawBest(Graphics& g) const {
        g.SetColor(AppData::ColorBlack);
        for (int i = 0; i < std::min(kBest, int(best_.size())); i++) {
            auto y = float(32 + 16 * i);
            const UserRecord& realm = best_[i];
            g.DrawString(fmt::format("{}  {}", i + 1, realm.innName), 18, y);
            g.DrawString(fmt::to_string(realm.visitor), 216, y, Graphics::ANCHOR_RIGHT);
        }
    }

    List<UserRecord> userList_, best_;
    bool showsBest_ = false, isAway_ = IsAway();
    ScreenList list_{*this, {.cellW = 212, .cellH = 36, .gapY = 2, .height = 114}};
};

}  // namespace

bool GoOnWith(const Bytes& realm) {
    auto enter = [](const Bytes& save) {
        Support::Take(save, true);
        EnterRealm([] { AppData::LoadGame(); });
    };
    Bytes own = AppData::PackGame();
    try {
        if (realm.empty() || Support::Check(realm) != Support::Received::Realm) return false;
    } catch (const std::exception&) {
        return false;
    }
    SaveRecorder::SaveGame();
    bool wasAway = IsAway();
    if (!wasAway) Storage::Write(Storage::MEDIA_RECORDSTORE, kHome, RecordStore::Pack(own));
    AppData::SetAsideNewerThan(AppData::SaveFile::End);
    try {
        return enter(realm), true;
    } catch (const std::exception& error) {  // whole as a file, but not as a realm
        Log::Info("another's realm", error);
        if (!wasAway) Storage::Delete(Storage::MEDIA_RECORDSTORE, kHome);
        return enter(own), false;
    }
}
bool GoHome() {
    auto own = Storage::Read(Storage::MEDIA_RECORDSTORE, kHome);
    if (!own || !GoOnWith(RecordStore::Unpack(std::move(*own)))) return false;
    Storage::Delete(Storage::MEDIA_RECORDSTORE, kHome);
    return true;
}

SubFormRef CreateMatch() { return std::make_shared<MatchForm>(); }

}  // namespace game
