// Settings of a cart: its driver, the town to which it goes, and the goods that it brings back.
#include <algorithm>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/screens/screen_types.h"
#include "game/screens/town/open.h"
#include "game/screens/town/staff_screen.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/status.h"
#include "game/town/coin_system.h"
#include "game/town/town_system.h"
#include "game/view/figures.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The cargo: a material, a kind of goods, or a coin.
struct CartCargo {
    int ParamId = -1;  // −1: none
    int Option = 0;    // for goods: a flag that they all have

    bool IsNotNull() const { return ParamId != -1; }
    // Materials and coins take their name from the Param table. Param::Item alone doesn't say
    // which goods are meant, so there the flag decides, and an unknown flag gives an empty name.
    std::string_view Name() const {
        if (ParamId == -1) return "";
        if (ParamId != Param::Item) return Param::Names[ParamId];
        return Option == ItemData::FLAG_TRANSPORT_FOOD          ? "食べ物"
               : Option == ItemData::FLAG_TRANSPORT_EXCEPT_FOOD ? "食べ物以外"
                                                                : "";
    }
};
// The position matters: the picker lists the names in this order and its result is used as an
// index here, so index 5 is food goods and index 7 the copper coin.
constexpr CartCargo kCargos[] = {
    {Param::Grass},
    {Param::Wood},
    {Param::Food},
    {Param::Iron},
    {Param::MagicStone},
    {Param::Item, ItemData::FLAG_TRANSPORT_FOOD},
    {Param::Item, ItemData::FLAG_TRANSPORT_EXCEPT_FOOD},
    {Param::CopperCoin},
    {Param::SilverCoin},
    {Param::GoldCoin},
};

// Without a box for such coins, or without a goods yard, the cart would always come back empty.
bool HasPlaceFor(const CartCargo& cargo, const Entity* town) {
    World& world = Worlds::Instance().Main;
    // A cargo that is a coin needs at least one coin box of its own kind in the town; boxes for
    // other coins do not count.
    if (auto coin = ItemData::ParamIdToCoinType(cargo.ParamId))
        return !world.system<CoinSystem>().SearchCoinBoxes(town, *coin).empty();
    // Materials such as wood pass without a check. For goods it is the total capacity that is
    // compared with zero, not the free space, so a full warehouse passes too.
    return cargo.ParamId != Param::Item ||
           world.system<WarehouseSystem>().TotalCapacityOfWarehouse(town, Param::Item) > 0;
}

// A small list of names in the middle of the view. After "back" `chosen` is empty.
class NamePicker final : public SubForm {
  public:
    NamePicker(int type, int height, std::vector<std::string> names)
        : SubForm({.type = type, .window = WINDOW_NONE}),
          names_(std::move(names)),
          list_(*this, {.cellW = 104, .cellH = 27, .height = height}) {}

    // Holds an index into the names given to the constructor, so the opener must keep its own list
    // in the same order.
    std::optional<int> chosen;

  private:
    void OnInit() override { list_.Show(int(names_.size())); }
    void OnSelect() override {
        // The picker closes only after a real choice; if the list reports none, it stays open and
        // chosen stays empty.
        chosen = list_.chosen();
        if (chosen) Pop();
    }
    void OnDraw(Graphics& g) override {
        constexpr int kWidth = 120, kHeight = 140, kOpaque = 210;
        int alpha = Graph::Easing(0, 255, 5, loopCounter_, 80);
        SetOffsetPosCenter(g, kWidth, kHeight, Graph::Easing(15, 0, 5, loopCounter_, 80));
        // The two weights add up to 255, so the box fades in over the view: with alpha 0 they are
        // 0 and 255, with alpha 255 they are 210 and 45, which leaves the view faintly visible.
        g.PushRenderMode(Graphics::OP_ADD, alpha * kOpaque / 255, 255 - alpha * kOpaque / 255);
        DrawBox(g, 0, 0, kWidth, kHeight, {Rgb(26, 13, 0), Rgb(129, 88, 26), Rgb(67, 43, 0)});
        g.PopRenderMode();
        list_.Draw(g, 4, 5, [&](int i, int x, int y) {
            DrawBox(g, x, y, 104, 26, {Rgb(93, 56, 27), AppData::ColorWhite, Rgb(252, 244, 200)});
            g.PushFont(10);
            g.DrawString(Language::LT(names_[i]), x + 52, y + 13, kMiddle, AppData::ColorBlack);
            g.PopFont();
        });
        if (names_.empty())
            TextLayout::Draw(g, Language::LT("他に街がありません"), 6, 0, kWidth - 12, kHeight,
                             AppData::ColorWhite, 4, kMiddle);
    }

    const std::vector<std::string> names_;
    ScreenList list_;
};

Ref<NamePicker> MakeTownPicker(const Entities& towns) {
    std::vector<std::string> names;
    for (const Entity* town : towns) names.push_back(town->town().name);
    return std::make_shared<NamePicker>(TYPE_CART_SETTING_TARGET, 130, names);
}
Ref<NamePicker> MakeCargoPicker() {
    std::vector<std::string> names;
    for (const CartCargo& cargo : kCargos) names.emplace_back(cargo.Name());
    return std::make_shared<NamePicker>(TYPE_CART_SETTING_RES, 135, names);
}
Entities TownsBut(const Entity* home, World& world) {
    Entities towns = world.GetSubSet(ComponentType::Town).ToList();
    std::erase(towns, home);
    return towns;
}

// The changes are applied when the player confirms. Only a pause starts immediately.
class CartSetting final : public StaffScreen {
  public:
    explicit CartSetting(Entity& cartPark) : StaffScreen({.type = TYPE_CART_SETTING}, cartPark) {}

  private:
    // Numbering starts at MORE so that these buttons don't collide with those of StaffScreen,
    // which gets the other numbers.
    enum { TARGET = MORE, CARGO };

    // The settings are kept in the driver's memory, not in the cart park, so without a driver
    // there is nothing to load and the fields stay empty.
    void OnInit() override {
        driver_ = TownSystem::SearchStaff(*world_, &facility_);
        if (!driver_) return;
        const BlackboardInt& memory = driver_->ai().bi;
        cargo_ = {memory.Get(BKI::TRANSPORT_CARGO_PARAM_ID, -1),
                  memory.Get(BKI::TRANSPORT_CARGO_OPTION, 0)};
        target_ = Recall(*driver_, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID);
    }
    void OnButton(int button) override {
        if (button == TARGET)
            ChooseTarget();
        else if (button == CARGO)
            Await(MakeCargoPicker(), [this](NamePicker& picker) {
                if (picker.chosen) cargo_ = kCargos[*picker.chosen];
            });
        else
            StaffScreen::OnButton(button);
    }
    void ChooseTarget() {
        Entities towns = TownsBut(facility_.facility().belongTown, *world_);
        // The towns are captured by value: the callback can run after this function has returned,
        // and the index must refer to the same list that was shown.
        Await(MakeTownPicker(towns), [this, towns](NamePicker& picker) {
            if (picker.chosen) target_ = towns[*picker.chosen];
        });
    }
    // Only the field changes here; the target and cargo already chosen stay and go to the new
    // driver in Confirm.
    void Appoint(Entity& resident) override { driver_ = &resident; }
    void Pause() override {
        if (!driver_) return;
        TownSystem::DetachStaff(facility_, 0);
        // The memory is cleared before driver_ is reset, since it is reached through that pointer.
        // The screen stays open, and Confirm does nothing until a driver and a target are chosen
        // again.
        driver_->ai().bi.Remove(BKI::TRANSPORT_CARGO_PARAM_ID);
        driver_->ai().bi.Remove(BKI::TRANSPORT_CARGO_OPTION);
        driver_->ai().bl.Remove(BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID);
        driver_ = target_ = nullptr;
        cargo_ = {};
    }
    void Confirm() override {
        if (!driver_ || !target_) return;
        // Both messages are warnings only; the settings are stored in either case. An empty cargo
        // is stored as -1 and 0, which OnInit reads back as none.
        if (!cargo_.IsNotNull())  // the driver will give up the post in the other town
            Toast::Add(Language::LT("運ぶ資源を選んでください"));
        else if (!HasPlaceFor(cargo_, facility_.facility().belongTown))
            Toast::Add(Language::LT("この街には、しまう場所がありません"));
        TownSystem::AttachStaff(facility_, driver_, 0);
        Remember(*driver_, BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID, *target_);
        driver_->ai().bi.Set(BKI::TRANSPORT_CARGO_PARAM_ID, cargo_.ParamId);
        driver_->ai().bi.Set(BKI::TRANSPORT_CARGO_OPTION, cargo_.Option);
        Pop();
    }

    void OnDraw(Graphics& g) override {
        DrawFrame(g, "荷車の設定", "他の街から資源をもらいます");
        DrawScene(g, BAND, [&] {
            // This return leaves only the lambda; the rows and buttons below are drawn with or
            // without a driver.
            if (!driver_) return DrawBuilding(g, winW_ / 2, 98);
            DrawHuman(g, *driver_, 128, 109, {.frame = loopCounter_});
            // The room is checked in the home town, where the cargo ends up, and only after a
            // cargo is chosen.
            bool isFull =
                cargo_.IsNotNull() && !AppData::HasRoomForCargo(facility_.facility().belongTown,
                                                                cargo_.ParamId, cargo_.Option);
            DrawFukidashiMini(g, isFull ? "この街はもういっぱい" : "がんばるぞ", winW_ / 2,
                              75 + Bob(loopCounter_), Rgb(0, 90, 154));
        });
        DrawRow(g, {.y = 115}, "担当者", driver_ ? driver_->human().name : "");
        DrawRow(g, {.y = 138, .button = TARGET}, "行先", target_ ? target_->town().name : "");
        DrawRow(g, {.y = 161, .button = CARGO}, "運ぶ資源", Language::LT(cargo_.Name()));
        // The flags match the guards at the start of Pause and Confirm, so change them together.
        DrawButtons(g, driver_, driver_ && target_);
    }

    // Not owned. Until Confirm these hold the player's choices, which may differ from what the
    // driver remembers.
    Entity *driver_ = nullptr, *target_ = nullptr;
    CartCargo cargo_;
};

}  // namespace

SubFormRef CreateCartSetting(Entity* cartPark) { return std::make_shared<CartSetting>(*cartPark); }
SubFormRef CreateCartSettingTarget(Entity* home) {
    return MakeTownPicker(TownsBut(home, Worlds::Instance().Main));
}
SubFormRef CreateCartSettingRes() { return MakeCargoPicker(); }

}  // namespace game
