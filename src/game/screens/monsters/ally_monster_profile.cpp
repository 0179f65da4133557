/*
 * Shows one monster of a town at a time and lets the player page to its neighbours, pick its home,
 * train it or change its skills. The methods reach the monster through monster(), which asks the
 * pager, so buttons, list and drawing follow a page turn by themselves. showsSkills_ switches the
 * one form between values and skill list, and selecting, the left label and Back depend on it.
 * Skill changes arrive in callbacks of forms opened on top; a new slot is checked against the
 * town's stock, confirmed and then paid.
 */
#include "base/deref.h"
#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/data/data.h"
#include "game/data/event_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/use_item.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/amount.h"
#include "game/view/icons.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

using AppData::Rgb;
constexpr int kRight = Graphics::ANCHOR_RIGHT;

// The profile of a monster that lives in a town, with its values and skills. The player can turn to
// other monsters of the town.
class AllyMonsterProfile final : public SubForm {
  public:
    // The pager gets the list of neighbours once, when the form is built. The monster handed in is
    // the first one shown.
    explicit AllyMonsterProfile(Entity& monster)
        : SubForm({.type = TYPE_ALLY_MONSTER_PROFILE, .offsetY = 13}),
          pager_(*this, &monster, NeighboursOf(monster)) {}

  private:
    enum Button { MENU, SKILLS, GROW };
    // Rows of the skill list, the same number for each monster. Rows that are neither owned nor
    // next to be added are drawn grey.
    static constexpr int kSlots = 5;

    // Read anew on each call, because the pager can change the monster while the form stays open.
    // A reference kept across a page turn would still mean the former monster.
    Entity& monster() const { return *pager_.current(); }
    // May be null. slots() gives 0 then, so code that has checked slot < slots() can use the
    // pointer without another test.
    SkillComponent* skills() const { return monster().findSkill(); }
    int slots() const { return skills() ? skills()->maxSlotNum : 0; }
    // The limit depends on the rank and adds 1 for the innate slot, which is not an addable one.
    // With 3 addable slots the result is 4, so index 3 is the last that can be bought.
    int mostSlots() const {
        return MonsterData::GetMaxAddableSkillSlotNum(monster().monster().rank) + 1;
    }
    // Slots are added in order, so just the one after the last owned qualifies. With 2 slots and a
    // limit of 4, index 2 can be added and index 3 not yet; with 4 slots none can.
    bool CanBeAdded(int slot) const { return slot == slots() && slot < mostSlots(); }

    void OnInit() override { list_.Show(kSlots); }

    void OnButton(int button) override {
        if (button == MENU) {
            // Without a remembered home the button does nothing.
            Entity* home = Recall(monster(), BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
            if (home)
                Await(CreateSelectMonsterFarm(&monster(), home), [this](SubForm& menu) {
                    // A positive result or the loss of the monster closes the profile too. Any
                    // other result leads back to it.
                    if (menu.GetResult() > 0 || !game::IsAlive(&monster())) Pop();  // it left
                });
        } else if (button == SKILLS) {
            ShowSkills(true);
        } else {
            Push(CreateAllyMonsterGrow(&monster()));
        }
    }
    // From the skills Back returns to the values, and from there it closes the form. The cast
    // gives both branches the type void.
    void OnBack() override { showsSkills_ ? ShowSkills(false) : void(Pop()); }
    // Flag and labels change together, so the left label offers removal just while the skills are
    // shown.
    void ShowSkills(bool shows) {
        showsSkills_ = shows;
        SetSoftLabel(shows ? AppData::SOFT_REMOVE : AppData::SOFT_NONE, AppData::SOFT_MODORU);
    }

    // ---- Skills. The first one is innate and cannot be changed.

    void OnSelect() override {
        auto slot = list_.chosen();
        if (!showsSkills_ || !slot || !skills()) return;
        // The order of the tests matters: index 0 is also below slots(), so the innate skill must
        // be caught first. With 2 slots, index 1 opens the skill choice, 2 asks for a new slot if
        // the limit allows it, and 3 does nothing.
        if (*slot == 0)
            Toast::Add("初期スキルは変更できません");
        else if (*slot < slots())
            Await(CreateSkillSelect(&monster(), *slot), [this, slot](SubForm& choice) {
                // -1 means that nothing was chosen, and the slot stays as it was. The index is
                // captured by value, since the local variable is gone when the callback runs.
                if (choice.GetResult() != -1) LearnSkill(monster(), *slot, choice.GetResult());
            });
        else if (CanBeAdded(*slot))
            AskForSlot();
    }
    // Works on owned slots after the first; a row that is not owned yet is ignored.
    void OnLabel() override {
        auto slot = list_.chosen();
        if (!showsSkills_ || !slot || !skills()) return;
        if (*slot == 0)
            Toast::Add("初期スキルは外せません");
        else if (*slot < slots())
            ForgetSkill(monster(), *slot);
    }

    // Which item pays for a slot depends on the monster's data. Check, payment and both displays
    // take it from here, so they agree.
    ItemData& SlotItem() const {
        return Data::itemData.Get(monster().monster().data().skillAdditionItemId);
    }
    void AskForSlot() {
        Entity* town = MonsterSystem::GetMonsterLivingTown(monster());
        // The price goes by the number of slots owned, which is also the index of the new one. The
        // list can therefore ask for the price by row index and show the same number.
        int price = MonsterData::GetItemNumToAddSkillSlot(slots());
        if (!AppData::CheckItem(town, SlotItem(), price))
            return void(AppData::ExecEvent(EVENT_ITEM_NOT_ENOUGH));
        Ask("技装備枠を追加しますか?", [this, town, price] {
            // The stock may have changed while the question was open, so the payment is tested
            // again. The slot is added after it has succeeded.
            if (!AppData::SubItem(town, SlotItem(), price)) return;
            skills()->ExtendSlot(1, mostSlots());
            Push(CreateMessageBox(AppData::LT("技装備枠を <0>つ追加しました。", 1)));
        });
    }

    // ---- Drawing

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(&monster())) return;
        DrawWindow(g, pager_.Title("プロフィール"));
        pager_.DrawArrows(g);
        const MonsterComponent& m = monster().monster();
        g.DrawString("ﾗﾝｸ", 13, 32, kTopLeft, AppData::ColorBrown);
        DrawMonsterStarRank(g, 40, 27, m.rank);
        g.DrawString(m.data().name, 217, 32, kRight, AppData::ColorBrown);
        DrawBox(g, 11, 47, 213, 148, {Rgb(0xD5, 0x97, 0x56), Rgb(0xFC, 0xF4, 0xC8)});
        DrawMonsterBox(g, 13, 49, monster(), loopCounter_);
        g.FillRect(104, 49, 118, 120, Rgb(0xDE, 0xDB, 0xC5));
        showsSkills_ ? DrawSkills(g) : DrawStatus(g);
    }
    void DrawStatus(Graphics& g) {
        g.SetColor(AppData::ColorBrown);
        g.DrawString("Lv", 106, 55);
        DrawMonsterLvAndExpGauge(g, 217, 55, monster(), kRight);
        int y = 69;
        for (int id : MonsterData::PARAM_IDS) {
            const Parameter* parameter = monster().parameter().Get(id);
            // A value the monster lacks takes no row: y grows at the end of the loop, so the next
            // value moves up.
            if (!parameter) continue;
            std::string value = std::to_string(Param::GetValue(&monster(), id));
            // A value with a maximum reads like 30/50, one without just 30.
            if (parameter->hasMaxValue())
                value += fmt::format("/{}", Param::GetMaxValue(&monster(), id));
            g.DrawString(Param::Names[id], 106, y);
            g.DrawString(value, 217, y, kRight);
            y += 14;
        }
        DrawAllyMonsterExplain(g, Duty(), 169, 24);
        ButtonLook look{.seb = RESCOM_SEB_BUTTON_MINI_00};
        int known = skills() ? skills()->usingSlotNum() : 0;
        DrawButton(g, "ﾒﾆｭｰ", 11, 195, MENU, look);
        DrawButton(g, fmt::format("{} ({})", AppData::LT("技"), known), 82, 195, SKILLS, look);
        DrawButton(g, "育成", 154, 195, GROW, look);
    }
    // Derives the duty from the category of the home's map chip. -1 stands for no home or a home
    // without a chip; it ends in the empty text like the categories not named here.
    const char* Duty() const {
        const Entity* home = Recall(monster(), BKL::ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID);
        int category = home && home->hasMapChip() ? home->mapChip().GetData().category : -1;
        return category == MapChipData::CATEGORY_MONSTER_HUT ? "攻め込まれた時に防衛してくれます"
               : category == MapChipData::CATEGORY_MONSTER_ROOM ? "家主が行く討伐についていきます"
                                                                : "";
    }
    void DrawSkills(Graphics& g) {
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("技一覧", 163, 62, AppData::ColorBrown, kMiddle);
        list_.Draw(
            g, 104, 79, [&](int i, int x, int y) { DrawSlot(g, i, x, y); }, 0);
        DrawAllyMonsterExplain(g, ExplainChosen(), 169, 24);
        DrawAllyMonsterExplain(g, "ﾗﾝｸで技装備枠が増加します", 195, 19);
    }
    // The row that can be added is tested first and explained by item and price. Other rows give
    // the text of their skill, or nothing if there is none.
    std::string ExplainChosen() const {
        auto slot = list_.chosen();
        if (!skills() || !slot) return "";
        if (CanBeAdded(*slot))
            return fmt::format("{} {}", AppData::LT(SlotItem().name),
                               AppData::LT("x<0>", MonsterData::GetItemNumToAddSkillSlot(*slot)));
        const SkillData* skill = skills()->GetSkillAt(*slot);
        return skill ? skill->explain : "";
    }
    static void DrawAllyMonsterExplain(Graphics& g, std::string_view text, int y, int h) {
        g.PushFont(10);
        TextLayout::Draw(g, AppData::LT(text), 13, y, 209, h, AppData::ColorBrown, 2, kMiddle);
        g.PopFont();
    }
    // A row is owned, next to be added, or out of reach. The last kind gets just its grey ground.
    void DrawSlot(Graphics& g, int slot, int x, int y) const {
        constexpr int w = 114, h = 16, kVertical = Graphics::ANCHOR_MIDDLE;
        bool known = slot < slots(), next = CanBeAdded(slot);
        g.FillRect(x, y, w, h, known || next ? Graphics::WHITE : Rgb(0xC8, 0xC8, 0xC0));
        g.PushFont(10);
        g.SetColor(AppData::ColorBlack);
        float middle = float(y + h / 2);
        // The chosen row ends 14 pixels earlier than the others.
        int right = x + (list_.chosen() == slot ? 96 : 110);  // beside the finger
        if (known) {
            const SkillData* skill = skills()->GetSkillAt(slot);
            // An empty slot counts as cost 0. The cost text is then empty and takes no width from
            // the name.
            int mp = skill ? skill->CalcUseMP(&monster()) : 0;
            std::string cost = mp > 0 ? fmt::format("MP {}", mp) : "";
            g.DrawString(cost, right - 2, middle, kRight | kVertical);
            // The name gets what the cost leaves. In a chosen row with a cost 30 pixels wide that
            // is 96 - 12 - 30 = 54; in another row without cost it is 98.
            int room = right - x - 12 - int(g.StringWidth(cost));
            DrawWalkingText(g, AppData::LT(skill ? skill->name : "空き"),
                            {.x = x + 6,
                             .y = y + h / 2,
                             .width = room,
                             .frame = loopCounter_,
                             .color = AppData::ColorBlack,
                             .fromLeft = true});
        } else if (next) {
            const Entity* town = MonsterSystem::GetMonsterLivingTown(monster());
            g.DrawString("追加する", x + 6, middle, kVertical);
            int stock = AppData::GetItemStock(town, SlotItem());
            int price = MonsterData::GetItemNumToAddSkillSlot(slot);
            // The amount is right aligned, and its width tells where the icon goes on its left.
            // With a stock of 3 and a price of 5 it reads 3/5 and counts as not covered.
            int width = DrawAmount(g, fmt::format("{}/{}", stock, price), stock >= price, right,
                                   y + h / 2, {.anchor = kRight | kVertical});
            DrawItemIcon(g, right - width - 10, y + h / 2, SlotItem(), kMiddle, 50);
        }
        g.PopFont();
    }

    ResidentPager pager_;
    bool showsSkills_ = false;
    // Five rows of 16 pixels with four gaps of 1 need 84, so they fit into the height of 85.
    ScreenList list_{*this,
                     {.cellW = 114, .cellH = 16, .gapY = 1, .height = 85, .asksTwice = true}};
};

}  // namespace

// Gives the monsters living in the same town as this one. The new vector copies the pointers from
// the search result and does not own the monsters.
EntityList NeighboursOf(const Entity& ally) {
    const Entity* town = MonsterSystem::GetMonsterLivingTown(ally);
    Entities all = ally.world().system<MonsterSystem>().SearchAllyMonstersInTown(town);
    return std::make_shared<std::vector<Entity*>>(all.begin(), all.end());
}

SubFormRef CreateAllyMonsterProfile(Entity* monster) {
    return std::make_shared<AllyMonsterProfile>(Deref(monster));
}

}  // namespace game
