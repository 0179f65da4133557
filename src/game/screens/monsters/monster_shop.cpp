/*
 * Sells monsters of the kinds whose sale condition holds and that were not bought today. OnInit
 * builds the list and runs again after a purchase, so the kind just bought disappears from it.
 * OnSelect makes its checks, has SendToFarm deliver the monster, and only then takes the coin and
 * records the purchase, so a failed delivery costs nothing. Rank and level are saved values common
 * to the whole shop; they are shown with the goods and given to the new monster.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/monster_data.h"
#include "game/economy/costs.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/terms.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/icons.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kPrice = 1;  // in silver coins, for all kinds

ItemData& Currency() { return Deref(DataCache::silverCoin()); }

// The shop for monsters of the day. Each kind can be bought once, for a silver coin of the current
// town. The monsters go directly to the farm.
class MonsterShop final : public SubForm {
  public:
    MonsterShop() : SubForm({.type = TYPE_MONSTER_SHOP, .offsetY = 13, .window = WINDOW_FULL}) {}

  private:
    // Read from the saved values at each call; the shop's menu with large buttons raises them.
    static int rank() { return AppData::Saved(AppData::SAVEI_MONSTER_SHOP_RANK); }
    static int level() { return AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL); }
    bool CanPay() const { return AppData::CheckCoinDeposit(town(), Currency(), kPrice); }
    // The day is compared for equality, so a kind bought on day 7 is off the list on day 7 and may
    // return on day 8 if its condition still holds.
    static bool IsOnSale(const MonsterData& kind) {
        return kind.lastBuyDay() != AppData::GetDayNumber() &&
               AppData::CheckTerm(kind.saleCond, false);
    }

    void OnInit() override {
        kinds_.clear();
        for (MonsterData& kind : Data::monsterData)
            if (IsOnSale(kind)) kinds_.push_back(&kind);
        list_.Show(int(kinds_.size()));
    }
    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        MonsterData& kind = *kinds_[*index];
        // Tested before the price, so that a player with a full farm is not sent to the event for
        // missing coins.
        if (world_->system<MonsterSystem>().isMonsterFarmFull())
            return Toast::Add("牧場が満員です。");
        // The list was built earlier, and the condition may have changed since then.
        if (!IsOnSale(kind)) return;
        if (!CanPay()) return AppData::ExecNotEnoughEvent(AppData::CURRENCY_SILVER_COIN);
        if (!SendToFarm(kind)) return;
        AppData::SubCoinDeposit(town(), Currency(), kPrice);
        kind.Meet();
        kind.AddBuyCount(1);
        // The day must be noted before OnInit, or the kind would be listed again and could be
        // bought twice. The reference stays valid when OnInit clears kinds_, since it leads into
        // Data::monsterData.
        kind.UpdateLastBuyDay();
        OnInit();
        AppData::ReserveAutoSave();
        AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN2);
        Notice(AppData::LT("<0>を購入して<br>モンスター牧場へ預けました", kind.name));
    }
    // The farm takes in a living entity, so one is created in the world just for the handover. Its
    // highest level follows from the shop's rank.
    bool SendToFarm(const MonsterData& kind) {
        Entity* monster = world_->CreateAllyMonster(
            {.id = kind.id,
             .at = Vector3{},
             .dir = 1,
             .rank = rank(),
             .level = level(),
             .maxLevel = MonsterSystem::CalcInitAllyMonsterMaxLevel(rank())});
        bool taken =
            monster && world_->system<MonsterSystem>().AddMonsterToFarmAndDestroy(*monster);
        // If the farm did not take the monster, it is still in the world and would stay there
        // without an owner's room.
        if (game::IsAlive(monster)) monster->Destroy();
        return taken;
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawPurse(g, AppData::LT("ﾓﾝｽﾀｰ屋") + "  " + AppData::LT("ﾗﾝｸ <0>", rank()), Currency());
        if (kinds_.empty())
            return g.DrawString("現在、販売品はありません。", 120, 114, Graphics::ANCHOR_CENTER,
                                AppData::ColorRed);
        list_.Draw(g, 10, 79, [&](int i, int x, int y) { DrawKind(g, *kinds_[i], x, y); });
        DrawAssistPopup(g, loopCounter_,
                        AppData::LT("<0>のある街を選んでから<br><1>を選んでください。",
                                    Currency().name + "\tﾓﾝｽﾀｰ"));
    }
    void DrawKind(Graphics& g, const MonsterData& kind, int x, int y) const {
        DrawShopRow(g, x, y,
                    {.drawGoods =
                         [&](Graphics& cell, int cx, int cy) {
                             DrawMonsterIn(cell, {cx - 22, cy - 21, 44, 42}, kind, cx, cy + 20,
                                           {.frame = loopCounter_});
                         },
                     .name = AppData::LT(kind.name),
                     .note = AppData::LT("Lv <0>", level()),
                     .prices = {{[](Graphics& cell, int cx, int cy) {
                                     DrawItemIcon(cell, cx, cy, Currency(), kMiddle);
                                 },
                                 kPrice, CanPay()}}});
        DrawMonsterStarRank(g, x + 2, y + 2, rank());
    }

    std::vector<MonsterData*> kinds_;
    TownHeader header_{*this, {.byKeys = true}};
    ScreenList list_{*this,
                     {.cellW = ShopRow::kWidth, .cellH = ShopRow::kHeight, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateMonsterShop() { return std::make_shared<MonsterShop>(); }

}  // namespace game
