/*
 * Offers the player realms that others have uploaded, uploads the own one, and swaps the running
 * game for another realm and back. Each request is a function that returns a closure: the game's
 * state is read before the closure exists, and the service is called inside it. The form passes
 * such a closure to Online and gets an optional back, where empty means that the request failed. A
 * chosen realm goes from VisitRealm to GoOnWith, which stores the own realm under kHome before it
 * enters the other. The existence of that record is what IsAway reports and what GoHome needs.
 */
#include <algorithm>

#include "base/log.h"
#include "base/random.h"
#include "base/string_util.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"
#include "game/online/morvo_service.h"
#include "game/online/support.h"
#include "game/program/game_save.h"
#include "game/program/realm.h"
#include "game/program/save_recorder.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/town_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "host/png.h"
#include "io/record_store.h"
#include "io/storage.h"
#include "language/language.h"
#include "service/http.h"

// Realms that other players have uploaded so that anyone can continue them. The records use these
// fields: v0 is the year of the realm, v2 marks this kind of record, v3 counts the visits, s0 is
// the name, s1 the date, d0 a small map of the town, d1 the save.
namespace game {
namespace {

// Upload and VisitRealm both use kRow, so a visit reads the record that an upload wrote. kBest is
// also the line on which DrawBest puts the player's own result.
constexpr int kRow = 1, kListed = 3, kBest = 7;
constexpr int kYears = 5;  // the largest difference in years to the player's realm
// Filter for both the search and the ranking. Upload writes the same two values in its own
// literal, so a change here must be made there too.
constexpr const char* kOnOffer = "is_alive=1,v2=1";
constexpr int32_t kBlue = AppData::Rgb(60, 100, 200);

constexpr const char* kHome = "home.0001";  // the player's own realm while another one is open
// There is no separate flag. As the answer comes from storage, it still holds after the game has
// been restarted.
bool IsAway() { return Storage::Exists(Storage::MEDIA_RECORDSTORE, kHome); }

// The land around the hall, two pixels for each cell.
Bytes DrawTownMap() {
    // 24 cells of 2 pixels give a picture of 48 by 48.
    constexpr int kCells = 24, kCell = 2, kSide = kCells * kCell;
    constexpr uint32_t kWater = 0xFFB59D4E, kGrass = 0xFF5AB47D, kPath = 0xFF8FC0D9,
                       kField = 0xFF4AB8D8, kHouse = 0xFFB6DDE9, kWall = 0xFF36526B,
                       kRoof = 0xFF3C50B8;  // a b g r
    using Chip = MapChipData;
    World& world = Worlds::Instance().Main;
    const Entity* town = world.system<TownSystem>().currentTown();
    // Without a current town the result is empty, and a viewer's Decode then gives no picture
    // instead of an error.
    if (!town) return {};
    Location hall = At(*town->town().townhall);
    auto colorOf = [&](int xi, int yi) {
        const Entity* chip = MapSystem::GetMapChip(world, xi, yi, true);
        // A cell without a living chip, such as one beyond the land, counts as water.
        if (!IsAlive(chip) || !chip->hasMapChip()) return kWater;
        const Chip& data = chip->mapChip().GetData();
        switch (data.type) {
            case Chip::TYPE_TERRAIN:
            case Chip::TYPE_TERRAIN_BOUNDARY:
                // Terrain is told apart only by its category: whatever is not water becomes grass.
                return data.category == Chip::CATEGORY_WATER ? kWater : kGrass;
            case Chip::TYPE_ROAD:
                return kPath;
            case Chip::TYPE_FARMING:
                return kField;
            case Chip::TYPE_BARRIER:
            case Chip::TYPE_LAND_BOUNDARY:
                return kWall;
            case Chip::TYPE_FLOOR:
            case Chip::TYPE_FURNITURE:
                return kHouse;
            default:
                // Types without a case of their own are drawn as roof, so a new type shows up as a
                // building until it gets a case.
                return kRoof;
        }
    };
    Pixels map{kSide, kSide, std::vector<uint32_t>(size_t(kSide * kSide))};
    for (int y = 0; y < kSide; y++)
        for (int x = 0; x < kSide; x++)
            map.data[size_t(y * kSide + x)] =
                colorOf(hall.x + x / kCell - kCells / 2, hall.y + y / kCell - kCells / 2);
    return EncodePng(map);
}

// One row of either the search or the ranking. The two ask for different fields, so each field has
// a default: a search row has no `_rank` and keeps rank 0, a ranking row has no map and no date.
struct UserRecord {
    explicit UserRecord(const GameDataRecord& row)
        : friendId(row.friendId),
          visitor(row.GetInteger("v3", 0)),
          rank(row.GetInteger("_rank", 0)),
          innName(row.GetString("s0").value_or("")),
          name(row.GetString("t_user.name").value_or("--")),
          country(row.GetString("country").value_or("")),
          map(row.GetData("d0").value_or(Bytes())) {
        // Upload writes year, month, week and a 0. From "3,4,1,0" only year 3 and month 4 are
        // used; a text with fewer than two parts leaves both at 0.
        List<std::string> date = StringUtil::Split(row.GetString("s1").value_or(""), ",");
        if (date.size() > 1) year = ParseInt(date[0]), month = ParseInt(date[1]);
    }

    int friendId, visitor, rank;
    std::string innName, name, country;
    Bytes map;
    // Both count from 0, as they are saved. DrawRealm adds 1 to each, so 3 and 4 appear as year 4,
    // month 5.
    int year = 0, month = 0;
    Ref<Image> picture;  // of the map; the screen decodes it
};

// The record is filled when Upload is called, so it holds the realm as it was at that moment. The
// friend number is asked from the service within the closure; until then a 0 stands in the record.
// The closure changes a copy, because what it has captured is const.
Fetch<bool> Upload() {
    GameDataRecord row(0, kRow, "is_alive=1,v2=1");
    row.Add("v0", int64_t(AppData::GetYear()));
    row.Add("s0", AppData::Saved(AppData::SAVES_NAME));
    row.Add("s1",
            fmt::format("{},{},{},0", AppData::GetYear(), AppData::Saved(AppData::SAVEI_MONTH),
                        AppData::Saved(AppData::SAVEI_WEEK)));
    row.Add("d0", DrawTownMap());
    row.Add("d1", AppData::PackGame());
    return [row] {
        GameDataRecord sent = row;
        sent.friendId = MorvoService::ConnectFriendId();
        return MorvoService::ConnectGameData(sent).exist;
    };
}

struct Offers {
    List<UserRecord> realms, best, own;  // `best`: the most visited; `own`: the player's among them
};
// Gets the list and the ranking in one go, so that switching between the two views needs no
// further request.
Fetch<Offers> AskForRealms() {
    return [year = int64_t(AppData::GetYear())] {
        Offers offers;
        // For a player in year 10 the search covers the years 5 to 15. It asks for up to 50
        // realms, far more than are listed, so that Refresh has a choice to draw from.
        for (const GameDataRecord& row : MorvoService::ConnectGameDataSearch(
                 {.get = "friendid,number,v0,v3,s0,s1,d0,country,t_user.name",
                .where = kOnOffer,
                .column = "v0",
                .value = year,
                .low = year - kYears,
                .high = year + kYears,
                .count = "50"}))
            offers.realms.emplace_back(row);
        auto ranking = MorvoService::ConnectGameDataRanking(
            {.friendId = std::to_string(MorvoService::ConnectFriendId()),
             .get = "friendid,number,v3,s0,t_user.name",
             .where = kOnOffer,
             .column = "v3",
             .top = kBest,
             .self = true});
        // The first list of the answer holds the top places, the second the player's own, which
        // `self` asks for.
        for (const GameDataRecord& row : ranking[0]) offers.best.emplace_back(row);
        for (const GameDataRecord& row : ranking[1]) offers.own.emplace_back(row);
        return offers;
    };
}
// One request both raises the visit count and asks for the save, so the count does not depend on
// whether GoOnWith accepts the realm. A record without a save gives empty bytes, which GoOnWith
// refuses.
Fetch<Bytes> VisitRealm(int friendId) {
    return [friendId] {
        GameDataRecord row(friendId, kRow, "v3=v3+1");
        row.Add("d1");
        return MorvoService::ConnectGameData(row).GetData("d1").value_or(Bytes());
    };
}

// Switches between a short random list and the ranking of visits. Both views draw from `offers_`,
// which Refresh replaces as a whole.
class MatchForm final : public SubForm {
    enum Button { REFRESH, RANKING, UPLOAD };

    void OnInit() override { Refresh(); }
    void OnButton(int button) override {
        if (button == RANKING) showsBest_ ^= true;
        if (button == REFRESH) Refresh();
        // The same button has two meanings: it leads home while another realm is open and uploads
        // otherwise. So another player's realm is not uploaded as the player's own.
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
        Online(*this, AskForRealms(), [this](std::optional<Offers> offers) {
            if (!offers) return Notice(Http::GetErrorText());
            offers_ = std::move(*offers);
            List<UserRecord>& realms = offers_.realms;
            // The player's own realm can be among those found, but nobody should visit himself.
            std::erase_if(realms, [](const UserRecord& realm) {
                return realm.friendId == MorvoService::GetInstance().GetFriendIdInt();
            });
            // Shuffling has to come before the cut, or the same first realms of the answer would
            // be listed each time. The minimum covers answers with fewer than three realms.
            Random::Shuffle(realms);
            realms.erase(realms.begin() + std::min(kListed, int(realms.size())), realms.end());
            // Decoded after the cut, so no work goes into pictures that are not shown.
            for (UserRecord& realm : realms) realm.picture = Decode(realm.map);
            list_.Show(int(realms.size()));
        });
    }

    void OnSelect() override {
        // While the ranking is shown, the list is not drawn, but it can still hold a choice, which
        // must not start a visit.
        if (!list_.chosen() || showsBest_) return;
        // The closure takes a copy of the realm, not its index, so the answer still refers to the
        // realm that was asked about if `offers_` has been replaced.
        Ask("この国へ行きますか?<br>今の国は別に保管されます。",
            [this, other = offers_.realms[*list_.chosen()]] {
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
            DrawRealms(g);
        DrawButton(g, "リストを更新", 18, 160, REFRESH);
        DrawButton(g, "ランキング", 120, 160, RANKING);
        DrawButton(g, isAway_ ? "自分の国へ帰る" : "自分の国を公開", 14, 192, UPLOAD,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
    }
    void DrawRealms(Graphics& g) {
        g.PushFont(10);
        g.DrawString("訪問する旅館を選びましょう", 120, 29, Graphics::ANCHOR_CENTER, kBlue);
        g.PopFont();
        list_.Draw(g, 12, 42, [&](int i, int x, int y) { DrawRealm(g, offers_.realms[i], x, y); });
    }
    // The data comes from other players, so it can be anything.
    static Ref<Image> Decode(const Bytes& map) try {
        // A realm whose picture is empty or cannot be read stays in the list; DrawRealm fills the
        // place of the picture with a plain colour.
        return map.empty() ? nullptr : Image::Load(map);
    } catch (const std::exception&) {
        return nullptr;
    }

    static void DrawRealm(Graphics& g, const UserRecord& realm, int x, int y) {
        constexpr int kText = 40, kRight = 206, kSide = 32;
        DrawBox(g, x, y, 212, 36, {AppData::DEF_COLOR_LIGHT_BROWN, AppData::ColorWhite});
        // The whole picture is scaled to 32 by 32, whatever size it has, so an unusual one cannot
        // cover the texts beside it.
        if (const Ref<Image>& map = realm.picture)
            g.DrawScaledImage(map, x + 2, y + 2, kSide, kSide, 0, 0, map->GetWidth(),
                              map->GetHeight());
        else
            g.FillRect(x + 2, y + 2, kSide, kSide, AppData::Rgb(238, 206, 149));
        g.SetColor(AppData::ColorBlack);
        g.PushFont(10);
        auto right = [&](const std::string& text, int line) {
            g.DrawString(text, x + kRight, y + line, Graphics::ANCHOR_RIGHT);
        };
        g.DrawString(realm.innName, x + kText, y + 2);
        right(realm.country, 2);
        g.DrawString(realm.name, x + kText, y + 13);
        right(Language::LT("<0>年目 <1>月", realm.year + 1, realm.month + 1), 13);
        right(Language::LT("訪問者 <0> 人", realm.visitor), 24);
        g.PopFont();
    }
    // If several places are equal, the number is drawn only once.
    void DrawBest(Graphics& g) const {
        constexpr int kPlace = 16, kRealm = 52, kRuler = 126, kVisits = 218, kTop = 43, kLine = 13;
        g.PushFont(10);
        g.DrawString(Language::LT("人気の旅館TOP<0>", kBest), kPlace, 29, kTopLeft, kBlue);
        g.DrawString("女将", kRuler, 29, kTopLeft, kBlue);
        g.DrawString("訪問者", kVisits, 29, Graphics::ANCHOR_RIGHT, kBlue);
        // Holds the rank of the line before. Ranks 1, 2, 2, 4 print 1, 2, nothing and 4; as it
        // starts at 0, a first line with rank 1 gets its number.
        int above = 0;
        for (int i = 0; i < int(offers_.best.size()); i++) {
            const UserRecord& realm = offers_.best[i];
            int y = kTop + kLine * i;
            if (std::exchange(above, realm.rank) != realm.rank)
                g.DrawString(Language::LT("<0>位", realm.rank), kPlace, y, kTopLeft, kBlue);
            g.SetColor(AppData::ColorBlack);
            g.DrawText(realm.innName, kRealm, y, kRuler - kRealm - 4, kTopLeft);
            g.DrawText(realm.name, kRuler, y, 60, kTopLeft);
            g.DrawString(AppData::Comma(realm.visitor), kVisits, y, Graphics::ANCHOR_RIGHT);
        }
        // The line stands at 43 + 13 * 7 = 134, directly below the last possible place. It is left
        // out if the ranking has no entry of the player.
        if (!offers_.own.empty())
            g.DrawString2(Language::LT("貴方の旅館は <co=60,100,200><0>人</co>に訪問され "
                                       "<co=60,100,200><1>位</co>です",
                                       AppData::Comma(offers_.own[0].visitor), offers_.own[0].rank),
                          120, kTop + kLine * kBest, Graphics::ANCHOR_CENTER, AppData::ColorBlack);
        g.PopFont();
    }

    Offers offers_;
    // Read once, when the form is created; it decides the label and the meaning of the UPLOAD
    // button.
    bool showsBest_ = false, isAway_ = IsAway();
    // Three cells of 36 with gaps of 2 need 112, so the kListed realms fit into the height of 114.
    ScreenList list_{*this, {.cellW = 212, .cellH = 36, .gapY = 2, .height = 114}};
};

}  // namespace

// Nothing is changed until the new realm has been checked. If entering it still fails, the realm
// that was open is entered again. GoHome uses the same way in the other direction.
bool GoOnWith(const Bytes& realm) {
    auto enter = [](const Bytes& save) {
        Support::Take(save, true);
        EnterRealm([] { AppData::LoadGame(); });
    };
    // Packed before anything is changed. It is the realm now open, which is the player's own only
    // if IsAway is false, and it serves both as the stored copy and as the way back.
    Bytes own = AppData::PackGame();
    try {
        // An exception from the check counts as damage too. Up to here the open game and the
        // storage are untouched, so returning is enough.
        if (realm.empty() || Support::Check(realm) != Support::Received::Realm) return false;
    } catch (const std::exception&) {
        return false;
    }
    SaveRecorder::SaveGame();
    // Must be asked before the write below, which makes IsAway true.
    bool wasAway = IsAway();
    // When the player goes from one foreign realm to another, or home, the stored own realm must
    // stay as it is; writing here would replace it with the foreign one.
    if (!wasAway) Storage::Write(Storage::MEDIA_RECORDSTORE, kHome, RecordStore::Pack(own));
    AppData::SetAsideNewerThan(AppData::SaveFile::End);
    try {
        return enter(realm), true;
    } catch (const std::exception& error) {  // the file is complete, but it is no valid realm
        Log::Info("another's realm", error);
        // Deleted only if this call has written it. If the player was away before, the record is
        // still the only way home.
        if (!wasAway) Storage::Delete(Storage::MEDIA_RECORDSTORE, kHome);
        return enter(own), false;
    }
}
bool GoHome() {
    auto own = Storage::Read(Storage::MEDIA_RECORDSTORE, kHome);
    // On failure the record stays, so the player is still away and can try again.
    if (!own || !GoOnWith(RecordStore::Unpack(std::move(*own)))) return false;
    // Only now is the own realm open again. Deleting the record earlier would lose it if loading
    // failed.
    Storage::Delete(Storage::MEDIA_RECORDSTORE, kHome);
    return true;
}

SubFormRef CreateMatch() { return std::make_shared<MatchForm>(); }

}  // namespace game
