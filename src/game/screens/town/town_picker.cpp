// Screens in which the player chooses a town. They show one town at a time.
#include <algorithm>
#include <functional>

#include "base/deref.h"
#include "base/list_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/define.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/my_billing.h"
#include "game/screens/debt.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/facility_boxes.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/library_drawing.h"
#include "game/view/library_texts.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Pages through the towns of the world and hands the visible one to Choose when the player
// confirms. OnInit fills towns_, so an override has to call it before it uses Show, KeepTowns or
// towns, as both subclasses do. While the list has entries, page_ must be a valid index into it;
// shown() answers an empty list with null, and OnSelect then closes the screen.
class TownPicker : public SubForm {
  protected:
    enum Button { DECIDE };
    // The views don't own their characters, so they must point to text that outlives the screen.
    // Both subclasses pass literals.
    struct Texts {
        std::string_view title, question, note;
        int panelHeight;
    };

    TownPicker(const ScreenTraits& traits, const Texts& texts) : SubForm(traits), texts_(texts) {}

    Entity* shown() const { return towns_.empty() ? nullptr : towns_[page_]; }
    // A negative result of IndexOf is raised to 0, so a town that isn't in the list opens the
    // first page.
    void Show(const Entity* town) { page_ = std::max(IndexOf(towns_, town), 0); }
    const Entities& towns() const { return towns_; }
    // This leaves page_ alone. Shorten the list before calling Show, while page_ is still 0, or
    // the index may point past the end.
    void KeepTowns(const std::function<bool(const Entity*)>& fits) {
        std::erase_if(towns_, [&](const Entity* town) { return !fits(town); });
    }

    virtual void Choose(Entity& town) = 0;
    virtual std::string Decide() const { return "決定"; }
    virtual void DrawHead(Graphics& g) = 0;       // the line under the title
    virtual void DrawScene(Graphics&) {}          // behind the name of the town
    virtual void DrawTown(Graphics&, Entity&) {}  // below it

    void OnInit() override { towns_ = world_->GetSubSet(ComponentType::Town).ToList(); }

  private:
    void OnTurn(int step) override {
        int count = int(towns_.size());
        // Adding count first keeps the sum from falling below zero: with 3 towns, a step of -1
        // from page 0 gives (0 + 3 - 1) % 3 = 2, the last page.
        if (count > 1) page_ = (page_ + count + step) % count;
    }
    // DECIDE is the single button here, so its number needs no check.
    void OnButton(int) override { OnSelect(); }
    void OnSelect() override {
        if (shown())
            Choose(*shown());
        else
            Pop();  // there is no town
    }

    void OnDraw(Graphics& g) override {
        using AppData::Rgb;
        DrawWindow(g, texts_.title);
        DrawHead(g);
        // The scene has to be drawn before the panel, because they overlap: the scene is clipped
        // to y 46 to 162, and the panel starts at y 54.
        DrawBackdrop(g, [&] { DrawScene(g); });
        DrawBox(g, 22, 54, 192, texts_.panelHeight + 13,
                {Rgb(233, 173, 73), Rgb(213, 160, 98), Rgb(253, 247, 203)});
        g.PushFont(10);
        g.DrawString(texts_.question, 118, 57, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        g.PopFont();
        if (Entity* town = shown()) {
            // The arrows follow the height of the panel: a panelHeight of 32 puts them at y 83,
            // one of 65 at y 99.
            int middle = 67 + texts_.panelHeight / 2;
            constexpr int kRoom = 130, kName = 83;  // the number of the page stands beside the name
            g.SetColor(AppData::ColorBrown);
            // The name gets x 53 to 183, centred on 118. This leaves the space up to 206 for the
            // page number, which is aligned to the right.
            g.DrawText(town->town().name, 118 - kRoom / 2, kName, kRoom, kMiddle);
            DrawHuman(g, Deref(DataCache::kingData()), AppData::Saved(AppData::SAVEI_GENDER), 37,
                      67 + texts_.panelHeight - 10, {.frame = loopCounter_});
            DrawTown(g, *town);
            if (towns_.size() > 1) {
                g.DrawString(fmt::format("{}/{}", page_ + 1, towns_.size()), 206, kName,
                             Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE, AppData::ColorBrown);
                DrawTurnArrows(g, 18, 218, middle, loopCounter_);
            }
        }
        DrawButton(g, Decide(), 68, 135, DECIDE);
        constexpr int kNoteWidth = 224;
        int x = (winW_ - kNoteWidth) / 2;
        DrawBox(g, x, 163, kNoteWidth, 51,
                {Rgb(233, 173, 73), Rgb(213, 160, 98), Rgb(253, 247, 203)});
        g.PushFont(10);
        TextLayout::Draw(g, Language::LT(texts_.note), x, 163, kNoteWidth, 51, AppData::ColorBlack,
                         3, kMiddle);
        g.PopFont();
    }

    const Texts texts_;
    Entities towns_;
    int page_ = 0;
};

// Chooses the town of a facility. This town pays for its levels, and its rank limits them.
class BelongTownSelect final : public TownPicker {
  public:
    explicit BelongTownSelect(Entity& facility)
        : TownPicker({.type = TYPE_BELONG_TOWN_SELECT},
                     {"所属する街の選択", "どの街に所属させますか",
                      "ﾚﾍﾞﾙｱｯﾌﾟなどの際に所属した街から<br>費用が引かれます。<br>"
                      "ﾚﾍﾞﾙ上限は所属ﾀｳﾝﾎｰﾙから算出されます。",
                      32}),
          entity_(facility) {}

  private:
    static constexpr int kPrice = Define::PORT_BELONG_TOWN_SETTING_DIA_COST;

    // A town that is no longer alive counts as no owner, so its facility can join another one
    // without paying.
    Entity* owner() const {
        Entity* town = entity_.facility().belongTown;
        return game::IsAlive(town) ? town : nullptr;
    }
    bool IsMove() const { return owner() && owner() != shown(); }  // only a change costs something

    void OnInit() override {
        TownPicker::OnInit();
        Show(owner());
    }
    // A change from a living owner goes through Pay, which receives join as a callback. A facility
    // without an owner joins at once and for nothing. Choosing the present owner again just closes
    // the screen, with no event and no save.
    void Choose(Entity& town) override {
        auto join = [this, &town] {
            // The link is set before the event is sent, so whoever handles the event already finds
            // the new town in belongTown.
            entity_.facility().belongTown = &town;
            world_->Send(EventType::BelongToTown, {&entity_, &town});
            AppData::ReserveAutoSave();
            Pop();
            return true;
        };
        if (IsMove())
            Pay({{kPrice, AppData::CURRENCY_COIN, 0}}, join);
        else if (!owner())
            join();
        else
            Pop();
    }
    // The button splits its text at "&" and draws the pieces over the same area, here the price
    // and the word. The word is translated here because the button looks up the whole string,
    // markup included; the plain word can be left to that lookup.
    std::string Decide() const override {
        return IsMove() ? fmt::format("<po=lm><pic=money>{}&<po=rm><bo=fefefe>{}</bo>",
                                      Lib::NumToPic(kPrice, "num_m_02"), Language::LT("決定"))
                        : "決定";
    }
    void DrawHead(Graphics& g) override {
        // The rank comes from the town on the page, not from the owner, so the head changes as the
        // player turns the pages.
        DrawFacilityHead(g, entity_, entity_.facility().level(),
                         Param::GetValue(shown(), Param::Rank), owner());
    }
    void DrawScene(Graphics& g) override {
        const MapChipData& chip = entity_.mapChip().GetData();
        DrawScaledChipModel(g, chip, 118, 125, 100, chip.FrontDirection());
    }

    // The screen keeps a reference, so the facility must outlive it.
    Entity& entity_;
};

// Chooses the town that stores goods which the realm has just got.
class ItemAddToTownSelect final : public TownPicker {
  public:
    explicit ItemAddToTownSelect(std::vector<Goods> items)
        : TownPicker(
              {.type = TYPE_ITEM_ADD_TO_TOWN_SELECT, .right = SOFT_NONE},
              {"街の選択", "どの街に与えますか",
               "取得したアイテムを与える街を選んで下さい。<br>アイテム倉庫にしまわれます。<br>"
               "溢れた分は、ほかの街か郵便で預かります。",
               65}),
          items_(std::move(items)) {}

  private:
    void OnInit() override {
        TownPicker::OnInit();
        // Room for one kind of the goods is enough; the town needn't be able to take them all.
        auto hasRoom = [&](const Entity* town) {
            return std::ranges::any_of(items_, [&](const Goods& goods) {
                return AppData::GetRoom(town, *goods.what) > 0;
            });
        };
        // This is also true for an empty list of goods, but then hasRoom is false for every town
        // and none is dropped.
        bool coins = std::ranges::all_of(items_, [](const Goods& goods) {
            return Data::itemData.Get(goods.what->id).IsCoinItem();
        });
        // The list is shortened only if at least one town would remain. If no town has room for
        // the coins, all of them stay on offer.
        if (coins && std::ranges::any_of(towns(), hasRoom)) KeepTowns(hasRoom);  // those with a box
        // If none has room, page_ stays 0 and the first town is shown.
        for (const Entity* town : towns())  // start with the first one that has room
            if (hasRoom(town)) return Show(town);
    }
    void Choose(Entity&) override { Pop(); }
    void Store() {  // in the visible town
        // Without a town nothing is stored, and no save is reserved either.
        if (!shown()) return;
        for (const Goods& goods : items_)
            MyBilling::GetInstance().Store(shown(), Data::itemData.Get(goods.what->id), goods.num);
        AppData::ReserveAutoSave();
    }
    void DrawHead(Graphics& g) override {
        int num = 0;
        for (const Goods& goods : items_) num += goods.num;
        g.DrawString(
            Language::LT("アイテム取得") + " " + Language::LT("<0>個", std::to_string(num)),
            winW_ / 2, 31, Graphics::ANCHOR_CENTER, AppData::ColorBrown);
    }
    void DrawTown(Graphics& g, Entity& town) override {
        auto& stores = world_->system<WarehouseSystem>();
        // The first of the goods alone decides which line is shown. The cast gives null if it
        // isn't an ItemData, and the line then tells the stock of the warehouse, as it does for an
        // empty list.
        const auto* first =
            items_.empty() ? nullptr : dynamic_cast<const ItemData*>(items_[0].what);
        std::string room =
            first && first->IsCoinItem()  // coins need no store
                ? Language::LT(first->name) + " " + std::to_string(AppData::GetHeld(&town, *first))
                : Language::LT("アイテム倉庫") + " " +
                      Language::LT("<0>/<1>", stores.TotalStockInWarehouse(&town, Param::Item),
                                   stores.TotalCapacityOfWarehouse(&town, Param::Item));
        g.DrawString(room, 118, 108, kMiddle, AppData::ColorBrown);
    }

    std::vector<Goods> items_;
    // This must stay below items_. Members are destroyed in reverse order, so the callbacks can
    // rely on items_ for as long as owed_ exists.
    Debt owed_{*this, [this] { Store(); }, [this] { return MyBilling::AsGifts(items_); }};
};

}  // namespace

// The pointer is dereferenced at once, so it must not be null.
SubFormRef CreateBelongTownSelect(Entity* facility) {
    return std::make_shared<BelongTownSelect>(*facility);
}
SubFormRef CreateItemAddToTownSelect(const ItemData* item, int num) {
    // The entry is looked up again by its id, so the goods point to what the item table returns
    // and not to the object of the caller.
    return CreateItemAddToTownSelect({{&Data::itemData.Get(item->id), num}});
}
SubFormRef CreateItemAddToTownSelect(std::vector<Goods> items) {
    return std::make_shared<ItemAddToTownSelect>(std::move(items));
}

}  // namespace game
