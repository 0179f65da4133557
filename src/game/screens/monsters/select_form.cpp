// Menus with large buttons: for a monster in a room, a monster on the farm, the monster shop, and
// an empty hatching room.
#include <algorithm>

#include "base/deref.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/costs.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/button_column.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/town/define.h"
#include "game/view/amount.h"
#include "game/view/assistant.h"
#include "game/view/gauge_system.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using AppData::Rgb;

// Base of the menus in this group. A subclass describes its buttons in Panels, and the base asks
// for them again at every draw and every press, so captions, prices and enabled states follow the
// game and nothing has to be refreshed. The number of a button is its position in that vector,
// which is why look and action are kept together in one Panel. Used by itself, the class is a menu
// without buttons.
class SelectForm : public SubForm {
  public:
    SelectForm() : SubForm({.type = TYPE_SELECT_FORM, .offsetY = 13}) {}

  protected:
    // OnButton runs press without looking at look.enabled, and a disabled panel still carries its
    // action. A button that can be pressed needs a press, since calling an empty std::function
    // throws.
    struct Panel {
        ButtonColumn::Row look;
        std::function<void()> press = {};
    };
    virtual std::vector<Panel> Panels() { return {}; }
    virtual std::string Comment() const { return ""; }  // spoken by the assistant

    MonsterSystem& farm() const { return world_->system<MonsterSystem>(); }
    // Replaces this menu with the new screen, so that going back from there does not lead to the
    // menu again.
    void GoTo(const SubFormRef& screen) {
        Push(screen);
        Pop();
    }
    // A button that needs another building.
    static Panel Behind(std::string_view caption, bool isOpen, int category,
                        std::function<void()> press) {
        // If the data has no building of this category, a closed button gets no note but is still
        // disabled.
        const MapChipData* building = MapChipData::FirstDataCategoryOf(category);
        std::string note =
            isOpen || !building ? "" : "※" + AppData::LT("<0>が必要です", building->name);
        return {{.caption = AppData::LT(caption), .note = note, .enabled = isOpen},
                std::move(press)};
    }
    static Panel BehindFarm(std::string_view caption, std::function<void()> press) {
        return Behind(caption, MonsterSystem::isMonsterFarmAvailable(),
                      MapChipData::CATEGORY_MONSTER_FARM, std::move(press));
    }

  private:
    // The temporary vector lives until the end of the statement, so press is not destroyed while
    // it runs.
    void OnButton(int panel) override { Panels().at(size_t(panel)).press(); }
    void OnBack() override { column_.Leave(); }
    void OnDraw(Graphics& g) override {
        std::vector<ButtonColumn::Row> rows;
        // The panels are built just for this loop, so their looks can be moved out of them.
        for (Panel& panel : Panels()) rows.push_back(std::move(panel.look));
        column_.Draw(g, rows);
        if (std::string comment = Comment(); !comment.empty())
            DrawAssistPopup(g, loopCounter_, comment);
    }

    ButtonColumn column_{*this};
};

// ---- A monster in its room

class MonsterBed final : public SelectForm {
  public:
    // The monster can be destroyed while the menu is open, for example by SendToFarm, so Panels
    // and Comment test it before they read it.
    explicit MonsterBed(Entity& monster) : monster_(monster) {}

  private:
    const std::string& name() const { return monster_.monster().data().name; }
    // Mixing opens once the hint event of the building for it has been executed. If the data has
    // no such building or event, nothing holds it back.
    static bool CanMix() {
        const MapChipData* cauldron =
            MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_MIX);
        const EventData* hint =
            cauldron ? Data::eventData.Find(cauldron->facilityData().hintEvent) : nullptr;
        return !hint || hint->isExecuted();
    }

    void OnInit() override { winType_ = AppData::WINDOW_NONE; }  // four buttons need the space
    std::vector<Panel> Panels() override {
        if (!game::IsAlive(&monster_)) return {};
        Panel toFarm = BehindFarm("牧場に入れる", [this] { SendToFarm(); });
        // With a farm, the note shows how full it is, such as 3/20. Without one, it keeps the name
        // of the building that is needed.
        if (toFarm.look.enabled)
            toFarm.look.note =
                fmt::format("{}/{}", farm().monstersNumInFarm(), MonsterSystem::farmCapacity);
        return {{{.draw = [this](Graphics& g, int x, int y) { DrawCard(g, x, y); }},
                 [this] { GoTo(CreateAllyMonsterProfile(&monster_)); }},
                toFarm,
                {{.caption = "育成する"}, [this] { GoTo(CreateAllyMonsterGrow(&monster_)); }},
                Behind("合成する", CanMix(), MapChipData::CATEGORY_MONSTER_MIX, [this] {
                    // Mixing and the farm refuse a monster that is away; the profile and the
                    // growing screen open without this test.
                    if (!IsAway()) GoTo(CreateMonsterGrow(&monster_));
                })};
    }
    // Whether it is in a cave with its owner. If so, the player is told.
    bool IsAway() const {
        // Shows a message as a side effect, so it is called when a button is pressed and not while
        // the panels are built.
        if (monster_.hasInvisible()) Toast::Add("出かけています");
        return monster_.hasInvisible();
    }
    std::string Comment() const override {
        if (!game::IsAlive(&monster_)) return "";
        // The room is found through the id that the monster remembers. If there is none, or it is
        // not a building, the assistant says nothing.
        const Entity* home = Recall(monster_, BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
        return home && home->hasMapChip() ? home->mapChip().GetData().GetExplain() : "";
    }

    void SendToFarm() {
        if (IsAway()) return;
        // Tested before the question, so that the player does not agree to something that cannot
        // be done.
        if (farm().isMonsterFarmFull()) return Toast::Add("牧場が満員です。");
        Ask(AppData::LT("<0> を<br>モンスター牧場へ入れますか?", name()), [this] {
            // On success the monster is destroyed, so nothing after this may read monster_. The
            // result tells the opening screen what happened; if the farm does not take the
            // monster, the menu stays open.
            if (farm().AddMonsterToFarmAndDestroy(monster_)) Close(SELECT_FORM_RESULT_ADD_TO_FARM);
        });
    }

    void DrawCard(Graphics& g, int x, int y) {
        const MonsterComponent& monster = monster_.monster();
        g.FillRect(x + 3, y + 3, 168, 19, Rgb(195, 144, 93));
        g.DrawString(name(), x + 88, y + 12, kMiddle, AppData::ColorBlack);
        DrawMonsterStarRank(g, x + 8, y + 2, monster.rank);
        g.SetColor(AppData::ColorBlack);
        auto write = [&](std::string_view text, int left, int top, int anchor) {
            g.DrawStringBold(text, x + left, y + top, AppData::ColorWhite, anchor);
        };
        write(fmt::format("Lv.{}", monster.level), 14, 25, kTopLeft);
        write("EXP", 106, 25, Graphics::ANCHOR_RIGHT);
        GaugeSystem::DrawGauge(g, x + 109, y + 27, RESGAUGE_IMG_EXP, monster.expRate());
        write(fmt::format("HP {}/{}", Param::GetValue(&monster_, Param::HP),
                          Param::GetMaxValue(&monster_, Param::HP)),
              87, 40, Graphics::ANCHOR_CENTER);
    }

    Entity& monster_;
};

// ---- A monster on the farm

class MonsterRecover final : public SelectForm {
  public:
    explicit MonsterRecover(Entity& monster) : monster_(monster) {}

  private:
    static constexpr int kCoin = AppData::CURRENCY_COIN;
    const std::string& name() const { return monster_.monster().data().name; }

    std::vector<Panel> Panels() override {
        if (!game::IsAlive(&monster_)) return {};
        // The rate is a percentage, so 100 means full health. The heal button then only says so
        // and is disabled.
        bool healthy = Param::GetRate(&monster_, Param::HP) >= 100;
        ButtonColumn::Row heal{.caption = "HP回復", .captionX = 47};
        if (healthy)
            heal = {.caption = "HPは全快です", .enabled = false};
        else
            heal.draw = [this](Graphics& g, int x, int y) {
                // Worked out at each draw, so the price follows the HP. The digits come from
                // another set when the coins do not suffice.
                int cost = CalcMonsterRecover(monster_);
                DrawNumImageWithHeader(
                    g, RESCOM_SEB_COIN_MINI, 0, cost,
                    AppData::CheckCoin(cost) ? RESCOM_SEB_NUM_M_02 : RESCOM_SEB_NUM_SHORT, x + 130,
                    y + 28, kMiddle);
            };
        return {{{.caption = "お別れする"}, [this] { Release(); }}, {heal, [this] { Heal(); }}};
    }

    void Release() {
        Ask(AppData::LT("<0>と\nお別れします", name()), [this] {
            // The dialog text needs the name, so it is made before the monster leaves the farm;
            // monster_ is not read after that.
            Push(MakeDialog(AppData::LT("<0>は<br>荒野に去っていきました", name())));
            farm().RemoveMonsterFromFarm(monster_);
            Close(SELECT_FORM_RESULT_RELEASE);
        });
    }
    void Heal() {
        // The cost is worked out anew from the HP at this moment. The healing is in the callback
        // handed to Pay and not after the call, so that it belongs to the payment.
        Pay({{CalcMonsterRecover(monster_), kCoin}}, Keep([this] {
                farm().RecoverMonsterFromFarm(monster_);
                Push(MakeDialog(AppData::LT("<0>の\nHPが回復しました!", name())));
                return true;
            }));
    }

    Entity& monster_;
};

// ---- The monster shop

class MonsterShopMenu final : public SelectForm {
    // The rank and level of the monsters on sale. An item raises each of them by one.
    struct Standard {
        // The name is shown to the player, saved is the value that is raised, most is where its
        // button disappears, and one raise uses up cost pieces of the item itemId.
        const char* name;
        AppData::SaveInt saved;
        int most, itemId, cost;
    };
    // The names of the two items are swapped: the one called RANK_UP raises the level.
    static constexpr Standard kStandards[] = {
        {"販売ランク", AppData::SAVEI_MONSTER_SHOP_RANK, Define::MONSTER_SHOP_MAX_RANK,
         Define::MONSTER_SHOP_LEVEL_UP_ITEM, Define::MONSTER_SHOP_RANK_UP_COST},
        {"販売レベル", AppData::SAVEI_MONSTER_SHOP_LEVEL, Define::MONSTER_SHOP_MAX_LEVEL,
         Define::MONSTER_SHOP_RANK_UP_ITEM, Define::MONSTER_SHOP_LEVEL_UP_COST},
    };

    std::vector<Panel> Panels() override {
        std::vector<Panel> panels = {
            {{.caption = "日替りモンスターの購入"}, [this] { GoTo(CreateMonsterShop()); }}};
        // A value at its limit gets no button, so the menu has one to three. The lambdas refer to
        // the array element after Panels has returned, which works because the array is static.
        for (const Standard& standard : kStandards)
            if (AppData::Saved(standard.saved) < standard.most)
                panels.push_back({{.draw = [&standard](Graphics& g, int x,
                                                       int y) { DrawRaise(g, standard, x, y); }},
                                  [this, &standard] { Raise(standard); }});
        return panels;
    }
    std::string Comment() const override {
        const MapChipData* building =
            MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_FARM);
        if (!building) return "";
        // The two values are joined by a tab and fill <0> and <1>, so their order must match the
        // text.
        return AppData::LT("<0><br>あと<1>匹休めます",
                           fmt::format("{}\t{}", building->name, farm().freeCapacity()));
    }

    void Raise(const Standard& standard) {
        ItemData& item = Data::itemData.Get(standard.itemId);
        // The question comes only if the stock covers the cost: with 2 pieces and a cost of 3
        // there is just the message.
        if (item.stock() < standard.cost)
            return Toast::Add(AppData::LT("<0>が足りません", item.name), Toast::COLOR_AQUA);
        Ask(AppData::LT("アイテムを消費して<br><0>を上昇させますか", standard.name),
            [&standard, &item] {
                item.SubStock(standard.cost);
                // Saved gives a reference, so this changes the saved value itself. The shop reads
                // it for the next monster that it shows or sells.
                AppData::Saved(standard.saved)++;
                AppData::PlaySe(AppData::RESSOUND_SND_SE_KIRAN1);
            });
    }
    static void DrawRaise(Graphics& g, const Standard& standard, int x, int y) {
        const ItemData& item = Data::itemData.Get(standard.itemId);
        int now = AppData::Saved(standard.saved);
        g.SetColor(AppData::ColorBlack);
        auto write = [&](std::string_view text, int middle, int top) {
            g.DrawStringBold(text, x + middle, y + top, AppData::ColorWhite, kMiddle);
        };
        write(AppData::LT("<0>をあげる", standard.name), 88, 15);
        // Shows the step that Raise would make, such as "3 → 4". A value at its limit has no
        // button, so the right number does not exceed it.
        write(fmt::format("{} → {}", now, now + 1), 42, 40);
        g.FillRect(x + 86, y + 29, 84, 22, Rgb(230, 141, 79));
        DrawItemIcon(g, x + 98, y + 40, item, kMiddle, 50);
        DrawAmount(g, fmt::format("{}/{}", item.stock(), standard.cost),
                   item.stock() >= standard.cost, x + 164, y + 40,
                   {.anchor = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE});
    }
};

// ---- An empty hatching room

class EggRoom final : public SelectForm {
  public:
    explicit EggRoom(Entity& room) : room_(room) {}

  private:
    std::vector<Panel> Panels() override {
        return {{{.caption = "タマゴをセット"}, [this] { GoTo(CreateEggList(&room_)); }},
                BehindFarm("モンスターを呼ぶ", [this] {
                    // The room is the subject of the list. No shared list is needed, since the
                    // monster moves straight into the room and nothing is handed back.
                    GoTo(CreateMonsterFarmList(MODE_FARM_TAKE_MONSTER, &room_, nullptr));
                })};
    }

    Entity& room_;
};

}  // namespace

// One point for every full 10 HP missing, plus level times rank, then the rate in percent and the
// discount. With 135 of 250 HP, 115 are missing, which gives 11; level 12 and rank 3 add 36, so 47
// is multiplied by the rate. Up to 9 missing HP add nothing. The second part does not depend on
// the HP, so even a scratch has its price; at full health the menu does not offer healing.
int CalcMonsterRecover(Entity& monster) {
    constexpr int kMissingForOne = 10;
    int missing = Param::GetMaxValue(&monster, Param::HP) - Param::GetValue(&monster, Param::HP);
    const MonsterComponent& m = monster.monster();
    return AppData::DiscountCoinCost((missing / kMissingForOne + m.level * m.rank) *
                                     Define::MONSTER_RECOVER_COST_RATE / 100);
}

// What entity1 means depends on the mode: a monster in a room, a monster on the farm, or the
// hatching room; the shop needs none. Other modes, such as MODE_SELECT_NORMAL, give the menu
// without buttons.
SubFormRef CreateSelectForm(int mode, Entity* entity1, Entity* entity2) {
    switch (mode) {
        case MODE_SELECT_MONSTER_BED:
            return CreateSelectMonsterFarm(entity1, entity2);
        case MODE_SELECT_MONSTER_RECOVER:
            return CreateSelectMonsterRecover(entity1);
        case MODE_SELECT_MONSTER_SHOP:
            return CreateSelectMonsterShop();
        case MODE_SELECT_EGG_ROOM:
            return CreateSelectEggRoom(entity1);
        default:
            return std::make_shared<SelectForm>();
    }
}
// The menu keeps a reference, so a monster is required here, while CreateMonsterGrow also accepts
// null.
SubFormRef CreateSelectMonsterFarm(Entity* monster, Entity*) {
    return std::make_shared<MonsterBed>(Deref(monster));
}
SubFormRef CreateSelectMonsterRecover(Entity* monster) {
    return std::make_shared<MonsterRecover>(Deref(monster));
}
SubFormRef CreateSelectMonsterShop() { return std::make_shared<MonsterShopMenu>(); }
SubFormRef CreateSelectEggRoom(Entity* room) { return std::make_shared<EggRoom>(Deref(room)); }

}  // namespace game
