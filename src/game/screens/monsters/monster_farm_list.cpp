/*
 * Shows the monsters kept on the farm in a grid, where the mode decides what a tap does. OnUpdate
 * keeps monsters_ and the grid's count in step with the farm, and OnSelect opens a menu for the
 * chosen monster, moves it into a room, toggles it for a mix or makes it the base. Choices for a
 * mix go back to the opening screen through the shared list chosen_, which is edited in place.
 * CanSelectMonster guards those choices and also decides which cells are drawn dark, so the two
 * agree.
 */
#include "base/list_util.h"
#include "game/combat/monster_system.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/soft_labels.h"
#include "game/common/sound.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/world.h"
#include "game/progress/event_scripts.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/assistant.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kCell = 146;  // in the set com_2

// The monsters on the farm. The player looks at them, takes one into a room, or chooses monsters
// for a mix.
class MonsterFarmList final : public SubForm {
  public:
    // `subject` is the room that gets a monster, or the monster that grows. `chosen` is a list of
    // the screen that opened this one.
    MonsterFarmList(int mode, Entity* subject, EntityList chosen)
        : SubForm({.type = TYPE_MONSTER_FRAM_LIST, .offsetY = 13}),
          mode_(mode),
          subject_(subject),
          chosen_(std::move(chosen)) {}

  private:
    MonsterSystem& farm() const { return world_->system<MonsterSystem>(); }
    bool IsChosen(const Entity* monster) const { return chosen_ && Contains(*chosen_, monster); }
    // Restricts the choice only for a mix: the base and the monsters already in chosen_ are
    // barred. With no base yet, subject_ is null and matches no monster. For MODE_FARM_GROW_BASE
    // the list holds the current base, so a monster that is now a material can still become the
    // base.
    bool CanSelectMonster(const Entity* monster) const {
        bool forMix = mode_ == MODE_FARM_MIX_SELECT || mode_ == MODE_FARM_GROW_BASE;
        return !forMix || (monster != subject_ && !IsChosen(monster));
    }

    void OnInit() override {
        AppData::SetStartFlag(AppData::MonsterFarm, true);  // available after the first visit
        if (mode_ == MODE_FARM_MIX_SELECT) SetSoftLabel(AppData::SOFT_NONE, AppData::SOFT_KETTEI);
        OnUpdate();
    }
    void OnUpdate() override {  // a menu above this screen may have released a monster
        // Fetches again when the counts differ, for example 5 cells but 4 monsters after a
        // release. An empty list is fetched at every update, which also covers the first call from
        // OnInit.
        if (int(monsters_.size()) == farm().monstersNumInFarm() && !monsters_.empty()) return;
        monsters_ = farm().GetMonstersInFarm();
        list_.SetCount(int(monsters_.size()));
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index || *index >= int(monsters_.size())) return;
        Entity* monster = monsters_[*index];
        // The list holds plain pointers, so a monster that has died since it was fetched is
        // skipped.
        if (!game::IsAlive(monster)) return;
        switch (mode_) {
            case MODE_FARM_READ_LIST:
                return void(Push(CreateSelectMonsterRecover(monster)));
            case MODE_FARM_TAKE_MONSTER:
                return TakeAlong(*monster);
            case MODE_FARM_MIX_SELECT:
                return Toggle(monster);
            case MODE_FARM_GROW_BASE:
                if (!CanSelectMonster(monster)) return;
                *chosen_ = {monster};
                Pop();
        }
    }
    void TakeAlong(Entity& monster) {
        if (!subject_->facility().HasEmptyStaffSlot()) return;
        // The restore takes the farm's monster as its source, so it comes before the removal.
        farm().RestoreMonsterEntity(monster, subject_);
        farm().RemoveMonsterFromFarm(monster);
        Pop();
    }
    void Toggle(Entity* monster) {
        // Tested before the limit, so that a full list of ten can still be reduced. In this mode a
        // barred monster is one already chosen or the base; for one that is not in the list,
        // std::erase does nothing.
        if (!CanSelectMonster(monster)) {
            std::erase(*chosen_, monster);
        } else if (chosen_->size() >= MONSTER_MIX_MAX) {
            Toast::Clear();
            Toast::Add("投入数が最大です", Toast::COLOR_AQUA);
        } else {
            AppData::PlaySe(AppData::RESSOUND_SND_SE_1_DO_SP);
            chosen_->push_back(monster);
        }
    }

    void OnDraw(Graphics& g) override {
        using AppData::Rgb;
        // Indexed by mode_, so the order must be that of FarmListMode, and a new mode needs a
        // caption at its place.
        constexpr const char* kCaptions[] = {
            "モンスター牧場へようこそ", "連れていくモンスターを選んでください",
            "合成するモンスターを選んでください", "強化したいモンスターを選んでください"};
        DrawWindow(g, AppData::LT("モンスター牧場 <0>/<1>",
                                  fmt::format("{}\t{}", monsters_.size(), farm().farmCapacity)));
        DrawBox(g, 10, 27, 216, 146, {Rgb(0xE0, 0xA9, 0x44), Rgb(0xFC, 0xF4, 0xC8)});
        if (monsters_.empty())
            g.DrawString("預かっているモンスターはいません", 118, 100, kMiddle, AppData::ColorRed);
        list_.Draw(
            g, 14, 28, [&](int i, int x, int y) { DrawMonsterCell(g, *monsters_[i], x, y); }, -1);
        DrawAssistCaption(g, kCaptions[mode_], 9, 177, loopCounter_);
    }
    void DrawMonsterCell(Graphics& g, Entity& e, int x, int y) const {
        constexpr int kRight = Graphics::ANCHOR_RIGHT;
        if (!game::IsAlive(&e)) return;
        const MonsterComponent& monster = e.monster();
        DrawSprite(g, Sprites(AppData::RSRES_COM2), kCell, x, y);
        DrawMonsterIn(g, {x + 3, y + 2, 62, 49}, monster.data(), x + 34, y + 52,
                      {.frame = loopCounter_});
        g.PushFont(8);
        auto write = [&](std::string_view text, int left, int top, int anchor = kTopLeft) {
            g.DrawString(text, x + left, y + top, anchor, AppData::ColorWhite);
        };
        write("Lv", 25, 52);
        write(std::to_string(monster.level), 66, 52, kRight);
        int now = Param::GetValue(&e, Param::HP), most = Param::GetMaxValue(&e, Param::HP);
        std::string hp = fmt::format("{}/{}", now, most);
        // Up to seven characters are kept: "999/999" stays, "1234/1234" becomes "1234". The label
        // is added for up to four characters, so "1234" gets it and "10/20" does not.
        if (hp.size() > 7) hp = std::to_string(now);  // between the star and the edge
        if (hp.size() < 5) write("HP", 25, 61);
        write(hp, 66, 61, kRight);
        g.PopFont();
        DrawMonsterStarRank(g, x + 2, y + 49, monster.rank);
        // From here on the cell is marked as barred: darkened, with a cross, and with a caption if
        // it is the base.
        if (CanSelectMonster(&e)) return;
        Lib::FillAlpha(g, Graphics::BLACK, x, y, 70, 71);
        DrawSprite(g, Sprites(), RESCOM_SEB_CHECK_CROSS_MINI, x + 1, y + 1, {.frame = 0});
        if (&e != subject_) return;
        g.PushFont(10);  // it looks like one of those that it swallows
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold("育てるﾓﾝｽﾀｰ", x + 34, y + 20, Graphics::BLACK, kMiddle);
        g.PopFont();
    }

    int mode_;
    Entity* subject_;
    // Shared with the opening screen. It may be null when a room takes a monster, but the two mix
    // modes write through it and need a list.
    EntityList chosen_;
    Entities monsters_;
    ScreenList list_{*this,
                     {.cellW = 70, .cellH = 71, .columns = 3, .height = 144, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateMonsterFarmList(int mode, Entity* entity1, EntityList entities) {
    return std::make_shared<MonsterFarmList>(mode, entity1, std::move(entities));
}

}  // namespace game
