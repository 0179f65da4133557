/*
 * Sells goods that have been crafted, on four tabs, for the copper coins of the current town.
 * OnInit fills one vector of cells per tab; the list counts cells, not goods, so headings and
 * blanks take up positions and have to be skipped when choosing. OnSelect goes to Buy, for
 * equipment usually through a dialog for the number, and Buy makes the trade and announces it.
 * kHousesOfTabs links the tabs to house categories, both for IsThereTownShop and for the hint on
 * what to build.
 */
#include "game/screens/shops/town_shop.h"

#include <algorithm>
#include <array>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_save.h"
#include "game/progress/mission_system.h"
#include "game/screens/dialog.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// InSections pads its rows to this width and the list uses it as its column count; headings line
// up only while both agree.
constexpr int kColumns = 4;

// Goods, or a heading across the whole row, or an empty cell.
struct Cell {
    // Points into one of the data tables. Null marks a cell that can't be bought, either a heading
    // or a blank.
    BaseData* goods = nullptr;
    // This is only a view, so the text of the heading must outlive the cells.
    std::string_view heading = {};
};

template <class Record, class Fits>
std::vector<Cell> Crafted(Table<Record>& table, Fits fits) {
    std::vector<Cell> cells;
    // The table's order is kept, which InSections relies on for its grouping.
    for (Record& record : table)
        if (record.IsCrafted() && fits(record)) cells.push_back({&record});
    return cells;
}

// All weapons are in one section. Each other kind of equipment has rows and a heading of its own.
std::vector<Cell> InSections(const std::vector<Cell>& equipment) {
    std::vector<Cell> cells;
    // All weapons share the section -1, whatever their type.
    auto sectionOf = [](const EquipData& equip) {
        return equip.category == EquipData::CATEGORY_WEAPON ? -1 : equip.type;
    };
    // This start value differs from the weapons' -1, so weapons get a heading too if they come
    // first.
    int section = -2;
    for (const Cell& cell : equipment) {
        // The cast needs cells that hold equipment and no null goods, which is what Crafted
        // returns for Data::equipData.
        auto& equip = static_cast<EquipData&>(*cell.goods);
        // std::exchange stores the new section and returns the former one, so a heading is added
        // at each change. Equipment of one section has to be adjacent in the input, or its heading
        // would appear again.
        if (std::exchange(section, sectionOf(equip)) != sectionOf(equip)) {
            // Rounds up to full rows: 5 cells become (5 + 3) / 4 * 4 = 8, while 8 stay 8. The new
            // heading therefore starts in the first column.
            cells.resize((cells.size() + kColumns - 1) / kColumns * kColumns);
            cells.push_back({nullptr, equip.partName()});
            // Three blanks fill the rest of the heading's row, so the goods begin on the next one.
            cells.resize(cells.size() + kColumns - 1);
        }
        cells.push_back(cell);
    }
    return cells;
}

std::vector<Cell> GoodsOf(int tab) {
    switch (tab) {
        case TOWN_SHOP_TAB_ITEM:
            return Crafted(Data::itemData, [](const ItemData& item) {
                return item.category == ItemData::CATEGORY_ITEM;
            });
        case TOWN_SHOP_TAB_EQUIP:
            return InSections(Crafted(Data::equipData,
                                      [](const EquipData& equip) { return equip.IsCraftable(); }));
        case TOWN_SHOP_TAB_FURNITURE:
            return Crafted(Data::mapChipData,
                           [](const MapChipData& chip) { return chip.IsCraftable(); });
        default:
            return Crafted(Data::skillData, [](const SkillData&) { return true; });
    }
}

// Indexed by tab number, so the order of the rows must follow the tabs. A single category from its
// row is enough to open a tab.
const std::vector<int> kHousesOfTabs[] = {
    {HouseData::CATEGORY_ITEM, HouseData::CATEGORY_RESTAURANT},
    {HouseData::CATEGORY_WEAPON, HouseData::CATEGORY_ARMOR, HouseData::CATEGORY_ACCESSORY},
    {HouseData::CATEGORY_FURNITURE},
    {HouseData::CATEGORY_SKILL}};

// The houses that are needed for a shop that no town has yet.
std::string HousesToBuild(int tab) {
    // Each name brings its own line break in front, so the list can be appended directly to the
    // sentence.
    std::string names;
    for (const HouseData& house : Data::houseData)
        if (std::ranges::count(kHousesOfTabs[tab], house.category) > 0)
            names += "<br>" + Language::LT(house.name);
    return Language::LT("この家が建つと開きます") + names;
}

// The goods don't depend on the current town, since a shop in any town opens its tab. Money, room
// and the amounts held do belong to the current town.
class TownShop final : public SubForm {
  public:
    TownShop() : SubForm({.type = TYPE_TOWN_SHOP, .window = WINDOW_FULL}) {}

  private:
    void OnInit() override {
        constexpr const char* TOWN_SHOP_TAB_NAMES[] = {"ｱｲﾃﾑ屋", "装備屋", "家具屋", "技屋"};
        for (int tab = 0; tab < TOWN_SHOP_TAB_END; tab++) {
            if (IsThereTownShop(tab)) cells_[tab] = GoodsOf(tab);
            tabs_.SetName(tab, cells_[tab].empty() ? "????" : TOWN_SHOP_TAB_NAMES[tab]);
            tabs_.SetNew(tab, std::ranges::any_of(cells_[tab], [](const Cell& cell) {
                             return cell.goods && cell.goods->isNew();
                         }));
        }
        // Has to follow the loop, because it takes the list's count from the filled cells.
        OnTab(tabs_.current());
    }
    void OnTab(int tab) override { list_.Show(int(cells_[tab].size())); }
    void OnUpdate() override {  // the arrow keys go past headings
        // Repeats the list's update while the choice is on a cell without goods. The count limits
        // the repeats to one per cell, so the loop ends even if the choice doesn't move.
        for (int i = 0; i < list_.GetCount() && list_.chosen() && !Chosen(); i++) list_.Update();
    }

    static ItemData& Coin() { return *ItemData::CopperCoinItem(); }
    int Coins() const { return AppData::GetHeld(town(), Coin()); }
    static int PriceOf(const BaseData& goods) {
        // Casting to a reference throws if the type does not fit, so each kind of goods sold here
        // must implement IPrice.
        return dynamic_cast<const IPrice&>(goods).GetPrice(SellTarget::User);
    }
    BaseData* Chosen() const {
        auto index = list_.chosen();
        return index ? cells_[tabs_.current()][*index].goods : nullptr;
    }

    void OnSelect() override {
        BaseData* goods = Chosen();
        if (!goods) return;
        int price = PriceOf(*goods), room = AppData::GetRoom(town(), *goods);
        // The most that both purse and room allow: 100 coins at a price of 30 with room for 2
        // gives min(3, 2) = 2. For free goods only the room counts, which also avoids dividing by
        // zero.
        int most = price > 0 ? std::min(Coins() / price, room) : room;
        // Only equipment is bought in numbers. If not even one piece is possible, the dialog is
        // skipped and Buy shows the refusal from the trade.
        if (tabs_.current() == TOWN_SHOP_TAB_EQUIP && most > 0)
            AskHowMany(*goods, most, price);
        else
            Buy(*goods, 1);  // or tells why not
    }

    void AskHowMany(BaseData& goods, int most, int price) {
        Await(MakeCountDialog("いくつ購入しますか?", "購入\t戻る", most, price),
              [this, &goods](SubForm& dialog) {
                  // Result 0 is the first button, the one for buying. The reference to the goods
                  // stays valid during the wait because it leads into a data table.
                  if (dialog.GetResult() == 0)
                      Buy(goods, static_cast<CountDialog&>(dialog).Count());
              });
    }

    void Buy(BaseData& goods, int num) {
        Goods price{&Coin(), num * PriceOf(goods)};
        auto* item = dynamic_cast<ItemData*>(&goods);
        // If the player has to choose a town for the item, the trade only takes the price and
        // hands over nothing. The item is then passed on to CreateItemAddToTownSelect with its
        // number.
        bool asksWhere = item && AppData::IsTownToChoose(*world_, *item);
        std::string refusal =
            AppData::Trade(town(), price, asksWhere ? Goods() : Goods{&goods, num});
        // Everything after this line happens only for a completed trade, including the mission
        // points.
        if (!refusal.empty()) return Notice(refusal);
        AppData::ReserveAutoSave();
        if (item) MissionSystem::AddPoint(MissionSystem::TYPE_ITEM_GET, num, item->id);
        const std::string& name = dynamic_cast<const IName&>(goods).name;
        // The count for other goods is read after the trade, so it includes the new ones.
        Push(CreateMessageBox(item ? Language::LT("<0> を倉庫に入れました。", name)
                                   : Language::LT("<0> を購入しました。\n現在 <1>個", name,
                                                  AppData::GetHeld(town(), goods))));
        if (asksWhere) Push(CreateItemAddToTownSelect(item, num));  // below the message
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        DrawPurse(g, "街のお店", Coin());
        tabs_.Draw(g, 3, 79);
        const auto& cells = cells_[tabs_.current()];
        // An empty tab explains itself: either the shop exists but has made nothing, or the houses
        // that would open it are named. With one row or less, a general hint fills the space, and
        // fuller shelves show none.
        if (cells.empty())
            DrawAssistFukidashi(
                g,
                Language::LT("まだ発見されていません…") + "<br>" +
                    (IsThereTownShop(tabs_.current())
                         ? Language::LT("まだ何も作っていません。<br>店主が夜に見張りをすると、"
                                        "<br>昼は寝ています。")
                         : HousesToBuild(tabs_.current())),
                30, 134, 180, 86, loopCounter_);
        else if (int(cells.size()) <= kColumns)  // there is room below
            DrawAssistFukidashi(
                g, "棚一つに、商品は一種類。<br>いっぱいになると、次の棚に<br>ほかの物を作ります。",
                30, 180, 180, 50, loopCounter_);
        list_.Draw(g, 4, 105, [&](int i, int x, int y) {
            if (cells[i].goods)
                DrawGoods(g, *cells[i].goods, x, y, list_.chosen() == i);
            else
                list_.addTouchEnabled = false;
            if (!cells[i].heading.empty()) DrawHeading(g, cells[i].heading, x, y);
        });
        DrawGoodsPopup(g, loopCounter_, Chosen(), "なにを購入しますか");
    }

    static void DrawHeading(Graphics& g, std::string_view part, int x, int y) {
        constexpr int kTop = 33, kHeight = 16;  // right above its goods
        // The box starts at the first cell and runs across the three blanks after it, which draw
        // nothing themselves.
        DrawBox(g, x, y + kTop, 224, kHeight,
                {AppData::Rgb(0x2B, 0x21, 0x39), AppData::Rgb(0x7E, 0x4A, 0x45)});
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(part, x + 112, y + kTop + kHeight / 2, Graphics::BLACK, kMiddle);
    }

    void DrawGoods(Graphics& g, BaseData& goods, int x, int y, bool chosen) {
        int price = PriceOf(goods);
        bool enough = Coins() >= price;
        DrawGoodsCell(g, x, y, {.goods = &goods, .frame = loopCounter_});
        if (chosen)
            DrawNumImage(g, Language::LT("x<0>", AppData::GetHeld(town(), goods)),
                         RESCOM_SEB_NUM_S_01, x + 51, y + 23, {.anchor = Graphics::ANCHOR_RIGHT});
        // The number is aligned to the right, so the coin is placed by the returned width and
        // stays directly in front of it however many digits there are.
        int width =
            DrawAmount(g, price, enough, x + 51, y + 45, {.anchor = Graphics::ANCHOR_RIGHT});
        DrawCoin(g, x + 44 - width, y + 49);
        // The shade comes last so that it covers the goods, the price and the coin alike.
        if (!enough)
            Lib::FillAlpha(g, Graphics::BLACK, x, y, GoodsCell::kWidth, GoodsCell::kHeight, 96);
    }

    std::array<std::vector<Cell>, TOWN_SHOP_TAB_END> cells_;
    TownHeader header_{*this};
    TabBar tabs_{*this, {{}, {}, {}, {}}};
    ScreenList list_{*this,
                     {.cellW = GoodsCell::kWidth,
                      .cellH = GoodsCell::kHeight,
                      .gapX = 2,
                      .gapY = 2,
                      .columns = kColumns,
                      .lower = 27,
                      .asksTwice = true}};
};

}  // namespace

// Searches all towns of the main world and stops at the first house that fits. It needs no open
// shop screen, which lets the shop list call it too, but tab must be a valid row of kHousesOfTabs.
bool IsThereTownShop(int tab) {
    World& world = Worlds::Instance().Main;
    for (const Entity* town : world.system<TownSystem>().towns())
        for (int category : kHousesOfTabs[tab])
            if (world.system<LandSystem>().IsThereLandOfCategory(town, category)) return true;
    return false;
}

SubFormRef CreateTownShop() { return std::make_shared<TownShop>(); }

}  // namespace game
