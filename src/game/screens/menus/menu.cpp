#include <algorithm>

#include "base/config.h"
#include "game/data/pvp_battle_data.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/save_keys.h"
#include "game/main/soft_labels.h"
#include "game/online/my_friend.h"
#include "game/progress/event_scripts.h"
#include "game/screens/open.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/gauge_system.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

struct Row {
    const char* label;
    int type;
    SubFormRef (*create)();
};
template <int type>
constexpr Row Numbered(const char* label) {
    return {label, type, [] { return CreateById(type); }};
}
constexpr Row kRows[] = {
    {"セーブ", TYPE_SAVE, CreateSave},
    {"住民一覧", TYPE_RESIDENT_LIST, [] { return CreateResidentList(); }},
    {"設定変更", TYPE_CONFIG, CreateConfig},
    {"遊び方", TYPE_MANUAL, CreateManual},
    {"王国の情報", TYPE_OSTREL_INFO, CreateOstrelInfo},
    {"秘宝", TYPE_VALUABLE_LIST, CreateValuableListMenu},
    {"名前変更", TYPE_NAME_CHANGE, CreateNameChange},
    {"ハイスコア", TYPE_HIGHSCORE_RESIGSTER, CreateHighscoreRegister},
    {"サイトへ", TYPE_WEB,
     [] { return Config::URL_SITE.empty() ? nullptr : CreateWeb(Config::URL_SITE); }},
    {"ﾓﾝｽﾀｰ図鑑", TYPE_MONSTER_LIST, CreateMonsterList},
    {"ゲーム終了", TYPE_EXIT, CreateExit},
};
template <SubFormRef (*create)(Entity*)>
SubFormRef AtHall() {
    const Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    return town && IsAlive(town->town().townhall) ? create(town->town().townhall) : nullptr;
}
// What a realm opens one after the other, for developers at once
constexpr Row kDeveloperRows[] = {
    Numbered<TYPE_SLOT_HOUSE>("D:民家ｽﾛｯﾄ"),
    {"D:伝説の洞窟", TYPE_CONQUEST_MEMBER_SELECT, AtHall<CreateEndlessDungeon>},
    {"D:モルヴォの間", TYPE_GUERRILLA_DUNGEON, AtHall<CreateGuerrillaDungeon>},
    {"D:ﾓﾝｽﾀｰ合成", TYPE_MONSTER_GROW, [] { return CreateMonsterGrow(nullptr); }},
    {"D:ﾓﾝｽﾀｰｼｮｯﾌﾟ", TYPE_SELECT_FORM, CreateSelectMonsterShop},
    {"D:ﾓﾝｽﾀｰ牧場", TYPE_MONSTER_FRAM_LIST,
     [] { return CreateMonsterFarmList(0, nullptr, nullptr); }},
    Numbered<TYPE_COIN_TRADE_SHOP>("D:金貨ｼｮｯﾌﾟ"),
    Numbered<TYPE_INHERIT_SELECT>("D:師匠の部屋"),
    Numbered<TYPE_ARENA_SELECT>("D:地下闘技場"),
    {"D:ﾌﾚﾝﾄﾞ", TYPE_FRIEND_MENU, CreateFriendMenu},
    {"D:鍛冶屋", TYPE_ITEM_BOX, [] { return CreateItemBox({.tab = 2, .mode = 2}); }},
    Numbered<TYPE_MISSION_SELECT>("D:ﾐｯｼｮﾝ"),
    Numbered<TYPE_CAMPAIGN>("D:週間討伐"),
    Numbered<TYPE_TROPHY>("D:ﾄﾛﾌｨ"),
    Numbered<TYPE_BATTLE_SCORE_SEND>("D:ﾗﾝｷﾝｸﾞ"),
    Numbered<TYPE_TRIAL_SHOP_SELECT>("D:お試しﾌﾚﾝﾄﾞ"),
    Numbered<TYPE_JOB_SHOP_LIST>("D:職業紹介"),
    Numbered<TYPE_MATERIAL_SHOP_LIST>("D:素材屋"),
    Numbered<TYPE_VALUABLE_LIST>("D:秘宝屋"),
    {"D:引越し屋", TYPE_RELOCATION_SHOP, [] { return CreateRelocationSelect(0, nullptr); }},
    Numbered<TYPE_EQUIP_EXCHANGE>("D:装備交換所"),
    Numbered<TYPE_BUYER_SHOP>("D:買取所"),
};

// The main menu: rows that open the screens of the realm.
class Menu final : public SubForm {
  public:
    Menu() : SubForm(TYPE_MENU) {}

  private:
    void OnInit() override {
        // A row appears with its screen: the stand-in for a missing one is of another type.
        auto exists = [](const Row& row) {
            SubFormRef screen = row.create();
            return screen && screen->type_ == row.type;
        };
        std::ranges::copy_if(kRows, std::back_inserter(rows_), exists);
        if (Config::DEBUG) std::ranges::copy_if(kDeveloperRows, std::back_inserter(rows_), exists);
        list_.Show(int(rows_.size()));
    }
    void OnSelect() override {
        if (auto row = list_.chosen()) Push(rows_[*row].create());
    }
    void OnLabel() override { Push(CreateSave()); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawRuler(g);
        list_.Draw(
            g, 24, 78, [&](int i, int x, int y) { DrawMenuListBox(g, rows_[i].label, x, y); }, 5);
    }
    // With the place in the arena, once it is open
    static void DrawRuler(Graphics& g) {
        using namespace AppData;
        constexpr int kFull = 9, kBelow = 12;  // pictures of the set gauge
        constexpr int kEdge = Rgb(81, 45, 27);
        bool arena = CheckStartFlag(ArenaStart);
        g.SetColor(ColorWhite);
        const MyFriend& me = MyFriend::GetInstance();
        g.DrawStringBold(me.CheckRegistFriend() ? me.GetFriendName() : Saved(SAVES_NAME),
                         arena ? 60 : 120, 58, kEdge, Graphics::ANCHOR_CENTER);
        if (!arena) return;
        int rank = Saved(SAVEI_PVP_BATTLE_RANK_STAGE);
        g.PushFont(10);
        g.DrawStringBold(Language::LT("ﾊﾞﾄﾙﾗﾝｸ : ") + std::to_string(rank), 164, 58, kEdge,
                         Graphics::ANCHOR_RIGHT);
        g.PopFont();
        GaugeSystem::DrawBothGauge(
            g, 168, 59, kFull, kBelow,
            PvPBattleData::GetRate(rank, Saved(SAVEI_PVP_BATTLE_RANK_POINT)));
    }

    std::vector<Row> rows_;
    TownHeader header_{*this};
    ScreenList list_{*this, {.cellW = 94, .cellH = 24, .gapX = 4, .gapY = 4, .columns = 2}};
};

}  // namespace

SubFormRef CreateMenu() { return std::make_shared<Menu>(); }

}  // namespace game
