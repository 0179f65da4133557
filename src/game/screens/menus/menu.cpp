#include <algorithm>

#include "base/config.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/data/pvp_battle_data.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/online/my_friend.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/online/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/gauge_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

struct Row {
    const char* label;
    SubFormRef (*create)();
};
constexpr Row kRows[] = {
    {"セーブ", CreateSave},
    {"住民一覧", [] { return CreateResidentList(); }},
    {"設定変更", CreateConfig},
    {"遊び方", CreateManual},
    {"王国の情報", CreateOstrelInfo},
    {"秘宝", CreateValuableListMenu},
    {"名前変更", CreateNameChange},
    {"ハイスコア", CreateHighscoreRegister},
    {"チャット", CreateChat},
    {"サイトへ", [] { return Config::URL_SITE.empty() ? nullptr : CreateWeb(Config::URL_SITE); }},
    {"ﾓﾝｽﾀｰ図鑑", CreateMonsterList},
    {"ゲーム終了", CreateExit},
};

template <SubFormRef (*create)(Entity*)>
SubFormRef AtHall() {
    const Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
    return town && IsAlive(town->town().townhall) ? create(town->town().townhall) : nullptr;
}

// For developers: screens that a realm unlocks one by one are all available here
constexpr Row kDeveloperRows[] = {
    {"D:民家ｽﾛｯﾄ", CreateSlotHouse},
    {"D:伝説の洞窟", AtHall<CreateEndlessDungeon>},
    {"D:モルヴォの間", AtHall<CreateGuerrillaDungeon>},
    {"D:ﾓﾝｽﾀｰ合成", [] { return CreateMonsterGrow(nullptr); }},
    {"D:ﾓﾝｽﾀｰｼｮｯﾌﾟ", CreateSelectMonsterShop},
    {"D:ﾓﾝｽﾀｰ牧場", [] { return CreateMonsterFarmList(MODE_FARM_READ_LIST, nullptr, nullptr); }},
    {"D:金貨ｼｮｯﾌﾟ", CreateCoinTradeShop},
    {"D:師匠の部屋", CreateInheritSelect},
    {"D:地下闘技場", CreateArenaSelect},
    {"D:ﾌﾚﾝﾄﾞ", CreateFriendMenu},
    {"D:鍛冶屋",
     [] { return CreateItemBox({.tab = ITEM_BOX_TAB_EQUIP, .mode = ITEM_BOX_MODE_BLACK_SMITH}); }},
    {"D:ﾐｯｼｮﾝ", CreateMissionSelect},
    {"D:週間討伐", CreateCampaign},
    {"D:ﾄﾛﾌｨ", CreateTrophy},
    {"D:ﾗﾝｷﾝｸﾞ", CreateBattleScoreRankingSend},
    {"D:お試しﾌﾚﾝﾄﾞ", CreateTrialShopSelect},
    {"D:職業紹介", CreateJobShopList},
    {"D:素材屋", CreateMaterialShopList},
    {"D:秘宝屋", CreateValuableListShop},
    {"D:引越し屋", [] { return CreateRelocationSelect(0, nullptr); }},
    {"D:装備交換所", CreateEquipExchange},
    {"D:買取所", CreateBuyerShop},
};

// The main menu: rows that open the screens of the realm.
class Menu final : public SubForm {
  public:
    Menu() : SubForm({.type = TYPE_MENU, .left = SOFT_SAVE, .window = WINDOW_FULL}) {}

  private:
    void OnInit() override {
        auto exists = [](const Row& row) { return row.create() != nullptr; };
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
    // Also shows the rank in the arena, once it is open
    static void DrawRuler(Graphics& g) {
        using namespace AppData;
        constexpr int kFull = 9, kBelow = 12;  // pictures of the set gauge
        constexpr int kEdge = Rgb(81, 45, 27);
        bool arena = CheckStartFlag(ArenaStart);
        g.SetColor(ColorWhite);
        const MyFriend& me = MyFriend::GetInstance();
        bool isKnown = Config::INTERNET && me.CheckRegistFriend();
        std::string name = isKnown ? me.GetFriendName() : Saved(SAVES_NAME);
        constexpr int kBesideRank = 96;
        bool isLong = arena && int(g.StringWidth(name)) > kBesideRank;
        if (isLong) {
            g.PushFont(10);
            name = Shorten(g.GetFont(), name, kBesideRank);
        }
        g.DrawStringBold(name, arena ? 60 : 120, 58, kEdge, Graphics::ANCHOR_CENTER);
        if (isLong) g.PopFont();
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
    TownHeader header_{*this, {.byKeys = true}};
    ScreenList list_{*this, {.cellW = 94, .cellH = 24, .gapX = 4, .gapY = 4, .columns = 2}};
};

}  // namespace

SubFormRef CreateMenu() { return std::make_shared<Menu>(); }

}  // namespace game
