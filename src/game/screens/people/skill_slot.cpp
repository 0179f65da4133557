#include "game/combat/define.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/entity.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/use_item.h"
#include "game/screens/widgets/parameter_diff.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/resident_pager.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/walking_text.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The skills of a person, and how often each of them is used.
class SkillSlot final : public SubForm {
  public:
    SkillSlot(Entity* resident, EntityList all)
        : SubForm({.type = TYPE_SKILL_SLOT, .left = SOFT_REMOVE}),
          pager_(*this, resident, std::move(all)) {}

  private:
    // Buttons of a slot
    enum { MORE_OFTEN, LESS_OFTEN, PER_SLOT };

    Entity& who() const { return *pager_.current(); }
    SkillComponent& skills() const { return who().skill(); }
    int slot() const { return int(list_.chosen().value_or(0)); }

    void OnInit() override {
        if (!game::IsAlive(pager_.current()) || !who().hasSkill()) return void(Pop());
        OnPerson();
    }
    void OnPerson() override {
        list_.Show(skills().maxSlotNum);
        if (skills().maxSlotNum > 0) list_.Choose(0);
    }
    void OnSelect() override {
        if (list_.chosen())
            Await(CreateSkillSelect(&who(), slot()), [this](SubForm& choice) {
                if (choice.GetResult() != -1) LearnSkill(who(), slot(), choice.GetResult());
            });
    }
    void OnLabel() override {
        if (skills().GetSkillAt(slot())) ForgetSkill(who(), slot());
    }
    void OnButton(int button) override {
        int slot = button / PER_SLOT, step = button % PER_SLOT == MORE_OFTEN ? -1 : 1;
        list_.Choose(slot);
        skills().SetInvocationLevelAt(
            slot, (skills().GetInvocationLevelAt(slot) + step + InvocationLevel::Count) %
                      InvocationLevel::Count);
    }

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(pager_.current())) return;
        DrawWindow(g, pager_.Title("技の変更"));
        pager_.Draw(g);
        DrawResidentLine(g, who());
        DrawBox(g, 11, 47, 213, 148, {Rgb(0xD4, 0x97, 0x56), AppData::ColorWhite});
        list_.Draw(g, 14, 50, [&](int i, int x, int y) { DrawSlot(g, i, x, y); });

        const SkillData* skill = skills().GetSkillAt(slot());
        DrawBox(g, 16, 142, 202, 50, {Rgb(0xAD, 0xAB, 0x9B), Rgb(0xD7, 0xD6, 0xC5)});
        TextLayout::Draw(g,
                         Language::LT(skill ? std::string_view(skill->explain) : "技を設定しよう"),
                         19, 142, 196, 50, AppData::ColorGray, 3, kMiddle);
        DrawResidentInCorner(g, who(), loopCounter_);
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(
            fmt::format("{} {}", Language::LT("技を選んで下さい"),
                        Language::LT("空き <0>枠", skills().maxSlotNum - skills().usingSlotNum())),
            winW_ / 2 + 8, 199, AppData::ColorWhite, Graphics::ANCHOR_CENTER);
    }

    void DrawSlot(Graphics& g, int slot, int x, int y) {
        DrawSprite(g, Sprites(), RESCOM_SEB_SKILL_SLOT, x, y);
        const SkillData* skill = skills().GetSkillAt(slot);
        list_.buttonsW = HasArrows(skill) ? 70 : 0;
        if (skill) DrawSkillIcon(g, x + 18, y + 15, *skill, kMiddle);
        DrawWalkingText(g, Language::LT(skill ? std::string_view(skill->name) : "空スロット"),
                        {.x = x + 50,
                         .y = y + 11,
                         .width = HasArrows(skill) ? 84 : 136,
                         .frame = loopCounter_,
                         .color = AppData::ColorBlack,
                         .fromLeft = true});
        g.PushFont(8);
        if (int choices = CountOffered(); choices > 0)
            DrawNumberCircle(g, x + 32, y + 21, choices, 0);
        if (skill) DrawUse(g, *skill, slot, x, y);
        g.PopFont();
    }
    void DrawUse(Graphics& g, const SkillData& skill, int slot, int x, int y) {
        if (int mp = skill.CalcUseMP(&who()); mp > 0)
            g.DrawString(Language::LT("MP <0>", mp), x + 130, y + 19, Graphics::ANCHOR_RIGHT,
                         AppData::ColorGray);
        if (HasArrows(&skill)) DrawEagerness(g, slot, x, y);
    }
    static bool HasArrows(const SkillData* skill) {
        return skill && skill->Check(SkillData::FLAG_INVOCATION_RATE_SETTABLE);
    }
    void DrawEagerness(Graphics& g, int slot, int x, int y) {
        g.DrawString("発動率", x + 166, y + 9, kMiddle, AppData::ColorBlack);
        g.DrawString(Define::SKILL_INVOCATION_LEVEL_STRS[skills().GetInvocationLevelAt(slot)],
                     x + 166, y + 21, kMiddle, AppData::ColorBlack);
        for (int arrow : {LESS_OFTEN, MORE_OFTEN}) {
            int left = arrow == MORE_OFTEN ? x + 176 : x + 132;
            Sprites().DrawSeb(g, arrow == MORE_OFTEN ? x + 190 : x + 142, y + 15, RESCOM_SEB_ARROWS,
                              loopCounter_, arrow == MORE_OFTEN);
            GameView::AddButton(
                g, slot * PER_SLOT + arrow, left, y, 24, 30,
                TouchOption::Create(TouchOption::FLAG_THROUGH | TouchOption::FLAG_TOP_PRIORITY));
        }
    }
    static int CountOffered() {
        int count = 0;
        for (const SkillData& skill : Data::skillData)
            count += skill.isFound() && skill.stock() > 0;
        return count;
    }

    ResidentPager pager_;
    ScreenList list_{*this, {.cellW = 202, .cellH = 30, .height = 90, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateSkillSlot(Entity* resident, EntityList residents) {
    return std::make_shared<SkillSlot>(resident, std::move(residents));
}

}  // namespace game
