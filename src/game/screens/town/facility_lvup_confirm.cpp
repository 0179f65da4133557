/*
 * Shows what an upgrade costs in time, material and items, and starts it when the player confirms.
 * One screen serves three cases, an unlock, a town's next rank and a plain new level, told apart
 * by the lock flag and the kind of building. The hint on where to find missing items is worked out
 * once at opening, while costs and items are read afresh for each drawing. Confirming checks the
 * items and hands the costs to Pay, whose callback uses up the items and starts the work.
 */
#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/rank_data.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/economy/costs.h"
#include "game/economy/facility_system.h"
#include "game/economy/research_system.h"
#include "game/economy/trade.h"
#include "game/economy/upgrade_system.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/material_shop.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/backdrop.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/chip_model.h"
#include "game/screens/widgets/facility_boxes.h"
#include "game/town/town_system.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/library_texts.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kBoxWidth = 212;

// The requirements for the next level of a facility or for the next rank of a town. The player
// starts the upgrade here.
class FacilityLvupConfirm final : public SubForm {
  public:
    explicit FacilityLvupConfirm(Entity& facility)
        : SubForm({.type = TYPE_FACILITY_LVUP_CONFIRM}),
          entity_(facility),
          facility_(facility.facility()) {}

  private:
    enum Button { BEGIN };

    bool IsUnlock() const { return facility_.Check(FacilityComponent::FLAG_LOCK); }
    bool IsRankUp() const { return !IsUnlock() && ChipData().IsTownHall(); }
    const MapChipData& ChipData() const { return entity_.mapChip().GetData(); }
    std::string_view Verb() const {
        return IsUnlock() ? "ロック解除" : IsRankUp() ? "ランクアップ" : "レベルアップ";
    }
    // A rank-up takes its time from the table entry of the town's present rank, the other cases
    // from the building's own data.
    int Seconds() const {
        if (!IsRankUp()) return facility_.GetData().GetLevelupTimeSeconds(facility_.limitLevel());
        int rank = Param::GetValue(facility_.belongTown, Param::Rank);
        return Data::rankData.Get(rank).GetRankupTimeSeconds();
    }

    // Where the player gets the first thing that is missing: in the materials shop or with a study,
    // and from the town that has most of it. Empty: nowhere.
    std::string WhereFrom() const {
        const Entity* home = facility_.belongTown;
        if (!game::IsAlive(home) || facility_.GetData().levelupItemGroupId == -1) return "";
        for (auto [id, num] : facility_.GetData().EnumerateLevelupItems(facility_.limitLevel())) {
            const ItemData& item = Data::itemData.Get(id);
            // Items in sufficient number are skipped. Each path below this line returns, so just
            // the first missing item is explained.
            if (AppData::GetHeld(home, item) >= num) continue;
            // A town without room cannot take the item from any source, so the storage is dealt
            // with before the sources.
            if (AppData::GetRoom(home, item) < 1)
                return Language::LT(
                    world_->system<WarehouseSystem>().Warehouses(home, Param::Item).empty()
                        ? "まずはアイテム倉庫を建てましょう"
                        : "アイテム倉庫がいっぱいです。<br>仲間に与えると空きます");
            const Entities& towns = world_->system<TownSystem>().towns();
            auto held = [&](const Entity* town) { return AppData::GetHeld(town, item); };
            // Among towns with equal stock the first in the list wins. If that is home, or nobody
            // has the item, moving goods does not help and the text keeps just the maker, which
            // can be empty.
            const Entity* richest = *std::ranges::max_element(towns, {}, held);
            std::string text = WhoMakes(id);
            if (richest == home || held(richest) < 1) return text;
            return text + (text.empty() ? "" : "<br>") +
                   Language::LT("<0>に<1>が<2>個あります。<br>荷車で運べます", richest->town().name,
                                Language::LT(item.name), held(richest));
        }
        return "";
    }
    // A shop is preferred to a study. A study counts if it is found, can still be done, and has a
    // line in its effect script that begins with Script::Item and this id; the size test keeps
    // shorter lines from being read past their end.
    std::string WhoMakes(int itemId) const {
        if (const Entity* shop = MaterialShopWith(*world_, itemId)) {
            const Entity* town = world_->system<TownSystem>().SearchTownNear(At(*shop));
            return Language::LT("素材ショップ(<0>の近く)", Deref(town).town().name);
        }
        for (const Research& study : world_->system<ResearchSystem>().researches())
            if (study.data()->isFound() && study.checkResearchCount() &&
                std::ranges::any_of(study.data()->effectScript, [=](const Ints& line) {
                    return line.size() > 1 && line[0] == Script::Item && line[1] == itemId;
                }))
                return Language::LT("研究「<0>」でもらえます", Language::LT(study.data()->name));
        return "";
    }

    void OnInit() override { whereFrom_ = WhereFrom(); }
    void OnSelect() override { OnButton(BEGIN); }
    // Items are tested first, so a shortage runs the event and Pay is not reached. The screen has
    // one button, so its number is not read.
    void OnButton(int) override {
        if (!FacilitySystem::CheckLvupItems(entity_)) {
            AppData::ExecEvent(EVENT_ITEM_NOT_ENOUGH);
            return;
        }
        // The position of an amount is also its currency type: size() is read before the push, so
        // the third amount gets type 2. Amounts of zero have to stay in the list to keep this
        // order.
        std::vector<Cost> costs;
        for (int amount : facility_.GetData().EnumerateLvupCost(facility_.limitLevel()))
            costs.push_back({amount, AppData::CURRENCY_POINT, int(costs.size())});
        // Pay decides when this runs, so the state is tested again. isUpgrading() comes first,
        // because UseLvupItems would otherwise be called for work that is already under way. On
        // false nothing is started and the screen is not closed from here.
        Pay(costs, [this] {
            if (facility_.isUpgrading() || !FacilitySystem::UseLvupItems(entity_)) return false;
            world_->system<UpgradeSystem>().StartUpgrade(entity_);
            AppData::ReserveAutoSave();
            Pop();
            return true;
        });
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, Verb(), CLOSE_BUTTON);
        DrawFacilityHead(g, entity_, facility_.level(), facility_.maxLevel(), facility_.belongTown);
        // The band with the costs would cover low things completely.
        constexpr int kLow = 60, kLowFoot = 118, kFits = 84, kFitsFoot = 128, kFoot = 145;
        const MapChipData& chip = ChipData();
        // Low buildings are put higher up, since the band begins at y 132. Height 50 gives foot
        // 118 and height 70 gives 128, both above the band; height 100 at full scale gives 145, so
        // just its lowest part is covered. Scaled-down buildings of at least 60 also stand at 128.
        int height = GetSpriteRect(Sprites(AppData::ResourceSet(chip.res)), chip.seb).height;
        int scale = ScaleForWindow(chip);
        int foot = height < kLow ? kLowFoot : scale < 100 || height < kFits ? kFitsFoot : kFoot;
        DrawBackdrop(
            g, [&] { DrawScaledChipModel(g, chip, 118, foot, scale, chip.FrontDirection()); });

        g.PushFont(10);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(Language::LT("所要") + " " + Lib::SecondsToString(Seconds()), 118, 48,
                         AppData::ColorBlack, Graphics::ANCHOR_CENTER);
        g.PopFont();

        Lib::FillAlpha(g, Lib::BLACK, 6, 132, 226, 30);
        Ints costs = facility_.GetData().EnumerateLvupCost(facility_.limitLevel());
        // Fills two rows column by column: type 1 stands at (7, 148), type 2 at (50, 134), type 3
        // at (50, 148). The place of type 0 stays free.
        for (int type = 1; type < int(costs.size()); type++)  // diamonds are not shown here
            DrawPointCost(g, 7 + type / 2 * 43, 134 + type % 2 * 14, type, costs[type], kTopLeft,
                          3);
        DrawButton(g, Verb(), 134, 135, BEGIN);
        DrawSprite(g, Sprites(AppData::RSRES_GAME),
                   IsUnlock() ? RESGAME_SEB_UNLOCK_BUTTON : RESGAME_SEB_RANKUP_BUTTON, 206,
                   137 + loopCounter_ / 10 % 2, {.frame = 0});
        DrawItems(g);
        constexpr int kReading = 60;
        // The two hints take turns, 60 updates each. Without a special hint the general one stays.
        bool isRead = !whereFrom_.empty() && loopCounter_ / kReading % 2;
        DrawAssistPopup(
            g, loopCounter_,
            isRead ? whereFrom_ : "資源やアイテムは派遣と<br>討伐を繰り返すと入手できます");
    }

    void DrawItems(Graphics& g) {
        const FacilityData& data = facility_.GetData();
        if (data.levelupItemGroupId == -1) return;
        auto items = data.EnumerateLevelupItems(facility_.limitLevel());
        if (items.empty()) return;
        int x = (winW_ - kBoxWidth) / 2;
        using AppData::Rgb;
        DrawBox(g, x, 163, kBoxWidth, 61,
                {Rgb(233, 173, 73), Rgb(213, 160, 98), Rgb(253, 247, 203)});
        x += 5;
        for (auto [id, num] : items) {
            DrawFacilityLevelupItemBox(g, x, 169, id, num, entity_, loopCounter_);
            x += 34;
        }
    }

    // References to the building and its component, not copies: both have to outlive the screen.
    Entity& entity_;
    FacilityComponent& facility_;
    std::string whereFrom_;
};

}  // namespace

// The pointer is dereferenced at once, so it must not be null.
SubFormRef CreateFacilityLvupConfirm(Entity* facility) {
    return std::make_shared<FacilityLvupConfirm>(*facility);
}

}  // namespace game
