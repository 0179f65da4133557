/*
 * Shows the goods found so far in four tabs and does with a chosen one what the mode asks: use it,
 * put it on a resident, feed it to an egg or take it to the smithy. OnInit fills the tabs once,
 * and from then on a cell number is an index into the current tab. CanChoose decides what sorts to
 * the front, what is veiled and what a tap may do, so these agree. A chosen piece of equipment
 * goes back to the opener as the result of Close, while egg food is written straight into the list
 * that the options point to.
 */
#include <algorithm>
#include <numeric>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/news.h"
#include "game/data/skill_data.h"
#include "game/economy/gear.h"
#include "game/economy/holdings.h"
#include "game/economy/item_use.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/dialog.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/screens/use_item.h"
#include "game/screens/widgets/goods_cell.h"
#include "game/screens/widgets/parameter_diff.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// An eggBonusType of -1 means no bonus type, so here 0 is a real value, unlike in the other two
// fields, where 0 means no effect.
bool IsEggFood(const ItemData& item) {
    return item.eggBonusType != -1 || item.eggBonusExp != 0 || item.eggBonusTime != 0;
}

int StockOf(const BaseData& goods) {
    if (auto* item = dynamic_cast<const ItemData*>(&goods)) {
        // Items are counted for the town that is current now, so the same item can give another
        // number after a change of town.
        const Entity* town = Worlds::Instance().Main.system<TownSystem>().currentTown();
        return AppData::GetItemStock(town, *item);
    }
    // Without this, only as many people could put something down as have ever taken something up.
    auto* piece = dynamic_cast<const EquipData*>(&goods);
    if (piece && piece->Check(EquipData::FLAG_EMPTY)) return piece->maxStock();
    auto* kept = dynamic_cast<const IStock*>(&goods);
    // Goods that keep no stock count as 0 and therefore can't be chosen by stock.
    return kept ? kept->stock() : 0;
}

bool IsWornByAnybody(World& world, int equipId) {
    for (const Entity& e : world.GetSubSet(ComponentType::Equip))
        if (std::ranges::count(e.equip().dataIds, equipId) > 0) return true;
    return false;
}

// The things that the realm has. The player uses them, gives them to residents, or chooses one for
// somebody.
class ItemBox final : public SubForm {
  public:
    explicit ItemBox(ItemBoxOptions options)
        : SubForm({.type = TYPE_ITEM_BOX, .window = WINDOW_FULL}), options_(std::move(options)) {
        // Reads options_ and not the parameter, which has been moved from by now. For
        // ITEM_BOX_MODE_EQUIP the requested tab is ignored and the equipment opens.
        tabs_.Turn(Is(ITEM_BOX_MODE_EQUIP) ? int(ITEM_BOX_TAB_EQUIP) : options_.tab);
    }

  private:
    // Each cell has two button numbers: index * 2 to feed and index * 2 + 1 to take back.
    enum { FEED, TAKE_BACK, PER_CELL };  // buttons of food for an egg

    bool Is(ItemBoxMode mode) const { return options_.mode == mode; }
    // What the resident has in the slot now, or null in the other modes. ITEM_BOX_MODE_EQUIP
    // therefore needs options_.who.
    const EquipData* worn() const {
        return Is(ITEM_BOX_MODE_EQUIP) ? options_.who->equip().GetEquipData(options_.equipSlot)
                                       : nullptr;
    }
    const List<BaseData*>& goods() const { return goods_[tabs_.current()]; }
    BaseData* chosen() const {
        auto index = list_.chosen();
        // The index is checked against the current tab, as tabs differ in length.
        return index && *index < int(goods().size()) ? goods()[*index] : nullptr;
    }

    // ---- The contents

    void OnInit() override {
        if (Is(ITEM_BOX_MODE_EGG_HATCH)) SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_KETTEI);
        Fill(ITEM_BOX_TAB_GENERAL_ITEM, Data::itemData);
        Fill(ITEM_BOX_TAB_ITEM, Data::itemData);
        Fill(ITEM_BOX_TAB_EQUIP, Data::equipData);
        Fill(ITEM_BOX_TAB_SKILL, Data::skillData);
        OnTab(tabs_.current());
        // Opens with the worn piece already chosen. This needs the filled tab and the list shown
        // by OnTab.
        if (auto at = std::ranges::find(goods(), worn()); worn() && at != goods().end())
            list_.Choose(int(at - goods().begin()));
        if (Is(ITEM_BOX_MODE_BLACK_SMITH)) TellOfNewAnvil();
    }
    // The marks for new goods are cleared only at the end, because MarkNews still reads them while
    // the screen is open.
    void OnFinish() override {
        AppData::DeleteNew({&Data::itemData, &Data::equipData, &Data::skillData});
    }
    void Fill(int tab, const BaseTable& table) {
        List<BaseData*>& found = goods_[tab];
        // Numbers without a record are skipped, as are goods the player has not found. Both item
        // tabs read the same table, and BelongsTo divides it between them.
        for (int id = 0; id < table.size(); id++)
            if (BaseData* data = table.Find(id); data && data->isFound() && BelongsTo(tab, *data))
                found.push_back(data);
        // Moves what can be chosen to the front and keeps the order of ids within both groups: if
        // only 2 and 5 of 1, 2, 3, 5 can be chosen, the result is 2, 5, 1, 3. The worn piece is
        // named separately because CanChoose turns it down. The order stays as it is while the
        // screen is open, even if stock changes.
        std::ranges::stable_partition(
            found, [&](BaseData* data) { return data == worn() || CanChoose(tab, *data); });
        MarkNews(tab);
    }
    void OnTown() override { MarkNews(ITEM_BOX_TAB_ITEM); }  // each town has goods of its own
    void MarkNews(int tab) {
        // A new thing marks the tab only while there is some of it in stock.
        tabs_.SetNew(tab, std::ranges::any_of(goods_[tab], [](const BaseData* data) {
                         return data->isNew() && StockOf(*data) > 0;
                     }));
    }
    bool BelongsTo(int tab, const BaseData& data) const {
        if (auto* item = dynamic_cast<const ItemData*>(&data))
            return tab == ITEM_BOX_TAB_GENERAL_ITEM
                       ? item->category == ItemData::CATEGORY_GLOBAL_ITEM &&
                             item->type == ItemData::TYPE_ITEM
                       : item->category == ItemData::CATEGORY_ITEM &&
                             (item->type == ItemData::TYPE_FOOD || item->IsCoinItem());
        // When equipping, the slot alone decides. In the other modes the pieces flagged as empty
        // are hidden, since they stand for wearing nothing.
        if (auto* piece = dynamic_cast<const EquipData*>(&data))
            return Is(ITEM_BOX_MODE_EQUIP) ? FitsSlot(*piece, options_.equipSlot)
                                           : !piece->Check(EquipData::FLAG_EMPTY);
        return true;
    }
    bool CanChoose(int tab, const BaseData& data) const {
        if (Is(ITEM_BOX_MODE_EGG_HATCH))
            return tab == ITEM_BOX_TAB_ITEM && StockOf(data) > 0 &&
                   IsEggFood(static_cast<const ItemData&>(data));
        // General items with stock look available while equipping, but PutOn answers a tap on them
        // with a refusal.
        if (Is(ITEM_BOX_MODE_EQUIP) && tab != ITEM_BOX_TAB_EQUIP)
            return tab == ITEM_BOX_TAB_GENERAL_ITEM && StockOf(data) > 0;
        // A piece that somebody wears can be forged even if none is left in stock.
        if (Is(ITEM_BOX_MODE_BLACK_SMITH) && IsWornByAnybody(*world_, data.id)) return true;
        // The fit matters only when there is a worn piece to replace; Fit::Badly is still
        // accepted. The cast holds because worn() is null outside ITEM_BOX_MODE_EQUIP, and that
        // mode's other tabs have returned above.
        return StockOf(data) > 0 && &data != worn() &&
               (!worn() || FitOf(*options_.who, static_cast<const EquipData&>(data)) <= Fit::Badly);
    }
    void OnTab(int) override { list_.Show(int(goods().size())); }

    // A message for players whose equipment was improved under the old rules of the smithy.
    void TellOfNewAnvil() {
        // Both limits are exact: a first version of 122 still counts, and a piece must be above
        // level 4, so level 5 is the lowest that brings the message.
        constexpr int kLastVersion = 122, kForged = 4;
        if (AppData::IsFirstExecEvent(EVENT_BLACKSMITH_CHANGE_COMPENSATION) &&
            AppData::Saved(AppData::SYSSAVEI_FIRST_VERSION) <= kLastVersion &&
            Data::equipData.First([](const EquipData& piece) { return piece.level() > kForged; }))
            AppData::ExecEvent(EVENT_BLACKSMITH_CHANGE_COMPENSATION);
    }

    // ---- Actions

    void OnSelect() override {
        BaseData* data = chosen();
        if (!data) return;
        // Comes before CanChoose, because PutOn tells the player why a veiled piece is refused.
        if (Is(ITEM_BOX_MODE_EQUIP)) return PutOn(*data);
        if (!CanChoose(tabs_.current(), *data)) {
            // With none in stock the tap is ignored silently; the message is only for goods that
            // the player has but an egg can't eat.
            if (Is(ITEM_BOX_MODE_EGG_HATCH) && StockOf(*data) > 0) Tell("タマゴには使えません");
            return;
        }
        if (Is(ITEM_BOX_MODE_EGG_HATCH)) return Feed(int(*list_.chosen()));
        if (Is(ITEM_BOX_MODE_BLACK_SMITH)) return void(Push(CreateEquipGrow(data->id)));
        AskToUse(*data);
    }

    // Either closes the screen with the id of the piece or says why not. The order of the tests
    // decides which reason the player hears: a women's piece that is also out of stock is refused
    // as a women's piece.
    void PutOn(BaseData& data) {
        const std::string& name = dynamic_cast<const IName&>(data).name;
        auto* piece = dynamic_cast<const EquipData*>(&data);
        auto refuse = [&](int event) { AppData::ExecEvent(event, nullptr, name); };
        // Goods from the other tabs end here, with a message only if there are some in stock.
        if (!piece) return StockOf(data) > 0 ? refuse(EVENT_CAN_NOT_EQUIP) : void();
        if (FitOf(*options_.who, *piece) == Fit::ForWomen)
            return refuse(EVENT_THE_EQUIPMENT_IS_FOR_WOMEN);
        if (piece == worn()) return refuse(EVENT_CURRENT_EQUIP);
        if (StockOf(*piece) < 1) return refuse(EVENT_HAVE_NO_EQUIP);
        // What still fails here is a piece whose fit is worse than Badly. It is ignored without a
        // message.
        if (CanChoose(ITEM_BOX_TAB_EQUIP, data)) Close(data.id);
    }

    void AskToUse(const BaseData& data) {
        // Indexed by the current tab, so the order must match the tabs.
        constexpr const char* kQuestions[] = {
            "アイテムを<br>使用しますか?", "食べ物のアイテムを<br>仲間に使用しますか?",
            "装備を<br>仲間に渡しますか?", "技を<br>仲間に渡しますか?"};
        auto* item = dynamic_cast<const ItemData*>(&data);
        if (item && item->Check(ItemData::FLAG_UNUSEABLE)) return;
        // The tab is tested first: the general tab holds only items, so `item` is not null in the
        // tests after it. A single one in stock needs no question about the amount.
        bool several = tabs_.current() == ITEM_BOX_TAB_GENERAL_ITEM &&
                       item->Check(ItemData::FLAG_MULTIPLE_USABLE) && item->stock() > 1;
        std::string_view question = kQuestions[tabs_.current()], buttons = "使う\t戻る";
        Await(several ? MakeCountDialog(question, buttons, item->stock())
                      : MakeDialog(question, buttons),
              [this, &data](SubForm& dialog) {
                  auto* counts = dynamic_cast<CountDialog*>(&dialog);
                  if (dialog.GetResult() == 0) Use(data, counts ? counts->Count() : 1);
              });
    }
    // Leads to the screen where the goods are used. Apart from items with a global effect, all of
    // them need a resident to start with, so nothing happens when there is nobody.
    void Use(const BaseData& data, int amount) {
        EntityList all = OurPeople();
        Entity* first = all->empty() ? nullptr : all->front();
        if (tabs_.current() == ITEM_BOX_TAB_GENERAL_ITEM) {
            auto& item = static_cast<const ItemData&>(data);
            if (item.IsGrobalEffect())
                UseItem(*world_, item.id, amount);
            else if (first)
                Push(CreateResidentProfile(
                    first,
                    {.ctrl = RESIDENT_CTRL_ITEM_SELECT, .itemId = item.id, .amount = amount}));
        } else if (tabs_.current() == ITEM_BOX_TAB_ITEM && first) {
            Push(CreateResidentGrow(first, all, false));
        } else if (first) {
            Push(tabs_.current() == ITEM_BOX_TAB_EQUIP ? CreateEquipment(first, all)
                                                       : CreateSkillSlot(first, all));
        }
    }

    // ---- Food for an egg

    static constexpr int INSERT_ITEM_MAX = 11;  // different kinds for one meal

    // Finds the amount of this item in the meal, where each entry is an id and an amount, or null
    // if it is not in it. The pointer leads into the vector and must not be used after an entry is
    // added or removed. Other goods are ruled out first, since their ids come from tables of their
    // own.
    int* PortionOf(const BaseData& data) const {
        if (!options_.feed || !dynamic_cast<const ItemData*>(&data)) return nullptr;
        auto found =
            std::ranges::find(*options_.feed, data.id, [](auto& portion) { return portion[0]; });
        return found == options_.feed->end() ? nullptr : &(*found)[1];
    }
    int Portions() const {
        return std::accumulate(options_.feed->begin(), options_.feed->end(), 0,
                               [](int sum, auto& portion) { return sum + portion[1]; });
    }
    // Adds one portion if the stock, the egg's limit and the number of kinds allow it. Only the
    // meal's list changes, not the stock, so the portion must be compared with the stock: with 3
    // in stock and 3 in the meal, the tap does nothing.
    void Feed(int index) {
        const BaseData& item = *goods()[index];
        int* portion = PortionOf(item);
        if (StockOf(item) <= (portion ? *portion : 0)) return;
        if (Portions() >= options_.who->egg().remainingItemChargeNum())
            return Tell("投入数が最大です");
        // The limit on kinds concerns only a new item; with 11 kinds in the meal, more of those
        // can still be added.
        if (!portion && int(options_.feed->size()) >= INSERT_ITEM_MAX)
            return Tell("投入種類が最大です");
        if (portion)
            ++*portion;
        else
            options_.feed->push_back({item.id, 1});
        AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
    }
    void TakeBack(int index) {
        int* portion = PortionOf(*goods()[index]);
        // An entry that falls to 0 is removed, so that it no longer counts as one of the kinds and
        // its cell loses the buttons.
        if (portion && --*portion < 1)
            std::erase_if(*options_.feed, [](auto& entry) { return entry[1] < 1; });
    }
    static void Tell(std::string_view text) {
        // Clears older messages first, so quick taps don't pile them up.
        Toast::Clear();
        Toast::Add(Language::LT(text), Toast::COLOR_AQUA);
    }
    // Undoes the numbering of DrawCell: button 7 is cell 3 with remainder 1, so it takes back.
    void OnButton(int button) override {
        int index = button / PER_CELL;
        button % PER_CELL == FEED ? Feed(index) : TakeBack(index);
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        // The smithy has neither the header nor the tabs, so the player stays in the tab it was
        // opened with.
        if (Is(ITEM_BOX_MODE_BLACK_SMITH)) {
            DrawSmith(g);
        } else {
            header_.Draw(g);
            tabs_.Draw(g, 4, 52);
        }
        if (goods().empty())
            return DrawAssistFukidashi(g, "まだ発見されていません…", 40, 100, 164, 24,
                                       loopCounter_);
        list_.Draw(g, 6, 78, [&](int i, int x, int y) { DrawCell(g, i, x, y); });
        DrawExplanation(g);
    }
    static void DrawSmith(Graphics& g) {
        DrawSprite(g, Sprites(), RESCOM_SEB_BLACKSMITH_FUKI, 0, 0);
        TextLayout::Draw(g, Language::LT("鍛冶屋へようこそ<br>装備同士を組み合わせて強化できるよ"),
                         9, 5, 223, 30, AppData::ColorBlack, 4, kMiddle);
        g.DrawString("どの装備を鍛えますか", 120, 56, kMiddle, AppData::ColorWhite);
    }
    void DrawExplanation(Graphics& g) const {
        if (Is(ITEM_BOX_MODE_EGG_HATCH))
            return DrawAssistPopup(g, loopCounter_,
                                   Language::LT("投入種類 : <0>/<1><br>投入数   : <2>/<3>",
                                                options_.feed->size(), INSERT_ITEM_MAX, Portions(),
                                                options_.who->egg().remainingItemChargeNum()));
        const BaseData* data = chosen();
        // Compares the chosen piece with the worn one, which is null outside ITEM_BOX_MODE_EQUIP.
        if (auto* piece = dynamic_cast<const EquipData*>(data))
            return DrawParameterDiffPopup(g, loopCounter_, worn(), piece, options_.who);
        auto* item = dynamic_cast<const ItemData*>(data);
        auto* skill = dynamic_cast<const SkillData*>(data);
        std::string text = item ? item->explain : skill ? skill->explain : "";
        // With nothing chosen both casts give null and the text is empty, so this test also keeps
        // `data` from being read when it is null. A text of nothing but spaces gets no popup
        // either.
        if (text.find_first_not_of(' ') != text.npos)  // long names are cut off
            DrawAssistPopup(
                g, loopCounter_,
                fmt::format("{}: {}", Language::LT(dynamic_cast<const IName&>(*data).name),
                            Language::LT(text)));
    }

    void DrawCell(Graphics& g, int index, int x, int y) {
        constexpr int w = GoodsCell::kWidth;
        BaseData& data = *goods()[index];
        auto* piece = dynamic_cast<const EquipData*>(&data);
        bool empty = piece && piece->Check(EquipData::FLAG_EMPTY);
        auto* item = dynamic_cast<const ItemData*>(&data);
        bool canChoose = CanChoose(tabs_.current(), data);
        // Set anew for each cell. An item that is flagged as unusable can be looked at, but
        // AskToUse would do nothing with it.
        list_.opens = canChoose && !(item && item->Check(ItemData::FLAG_UNUSEABLE));
        DrawGoodsCell(g, x, y,
                      {.goods = &data,
                       .count = empty ? -1 : StockOf(data),
                       .veiled = &data != worn() && !canChoose,
                       .frame = loopCounter_});
        if (piece) DrawPieceMarks(g, *piece, x, y);
        const int* portion = Is(ITEM_BOX_MODE_EGG_HATCH) ? PortionOf(data) : nullptr;
        // From here on only for food that is already in the meal. The first portion comes through
        // OnSelect, and after that the two buttons take over the cell.
        if (!portion) return;
        DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 1, y + 44, {.frame = 0});
        DrawNumImage(g, Language::LT("x<0>", *portion), RESCOM_SEB_NUM_S_01, x + 12, y + 47);
        DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + w - 14, y + 24, {.frame = 1});
        list_.addTouchEnabled = false;  // otherwise one tap would both add and take back
        constexpr int kBack = 20;       // width of that button; the touch areas do not overlap
        TouchOption exact = TouchOption::Create().Margin(0, 0, 0, 0);
        // The left part of the cell adds and the right strip of 20 takes back. The margins are
        // zero so that neither area grows into the other.
        GameView::AddButton(g, index * PER_CELL + FEED, x, y, w - kBack, GoodsCell::kHeight, exact);
        GameView::AddButton(g, index * PER_CELL + TAKE_BACK, x + w - kBack, y, kBack,
                            GoodsCell::kHeight, exact);
    }
    void DrawPieceMarks(Graphics& g, const EquipData& piece, int x, int y) {
        DrawAttributeIconTile(g, x + 44, y + 22, piece.attribute, kTopLeft, 50);
        if (Is(ITEM_BOX_MODE_BLACK_SMITH) && piece.IsGrowLock() && !piece.IsMaxLevel())
            DrawSprite(g, Sprites(), RESCOM_SEB_LOCK_MINI, x + 27, y + 46, {.anchor = kMiddle});
        g.PushFont(8);
        g.SetColor(AppData::ColorWhite);
        if (!piece.Check(EquipData::FLAG_EMPTY))
            g.DrawStringBold(fmt::format("Lv{}", piece.level()), x + 3, y + 45,
                             AppData::ColorBlack);
        // The fit is judged against a resident, so it appears only when a piece is chosen for one.
        if (options_.who && Is(ITEM_BOX_MODE_EQUIP)) DrawFit(g, piece, x + 27, y + 38);
        g.PopFont();
    }
    void DrawFit(Graphics& g, const EquipData& piece, int x, int y) {
        // Indexed by the value of Fit, so the order must follow that enum. The first label is
        // empty: a piece that suits the resident gets no remark.
        constexpr struct {
            const char* text;
            int32_t color;
        } kLabels[] = {{"", 0},
                       {"苦手", AppData::ColorRed},
                       {"扱えない", AppData::ColorGray},
                       {"女性用", AppData::ColorGray}};
        auto label = kLabels[int(FitOf(*options_.who, piece))];
        // Being worn matters more than the fit and replaces its label.
        if (&piece == worn()) label = {"装備中", AppData::ColorWhite};
        g.SetColor(label.color);
        g.DrawStringBold(label.text, x, y, AppData::ColorBlack, kMiddle);
    }

    // Must stay the first member: the initialisers of header_ and list_ read it, the latter
    // through Is().
    const ItemBoxOptions options_;
    List<BaseData*> goods_[ITEM_BOX_TAB_END];
    TownHeader header_{*this, {.shown = options_.townSwitch}};
    // The order must match the ITEM_BOX_TAB values, because the current tab also indexes goods_
    // and the questions in AskToUse.
    TabBar tabs_{*this, {{"全体用ｱｲﾃﾑ"}, {"ｱｲﾃﾑ"}, {"装備"}, {"技"}}};
    ScreenList list_{*this,
                     {.cellW = GoodsCell::kWidth,
                      .cellH = GoodsCell::kHeight,
                      .gapX = 2,
                      .gapY = 3,
                      .columns = 4,
                      .asksTwice = !Is(ITEM_BOX_MODE_EGG_HATCH)}};
};

}  // namespace

SubFormRef CreateItemBox(ItemBoxOptions options) {
    return std::make_shared<ItemBox>(std::move(options));
}

}  // namespace game
