#include <algorithm>

#include "game/common/colors.h"
#include "game/data/data.h"
#include "game/data/monster_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/entity.h"
#include "game/screens/open.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/toast.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The skills that a resident or a monster can learn. The result is the chosen skill.
class SkillSelect final : public SubForm {
  public:
    SkillSelect(Entity& who, int slot)
        : SubForm({.type = TYPE_SKILL_SELECT}), who_(who), slot_(slot) {}

  private:
    void OnInit() override {
        for (SkillData& skill : Data::skillData)
            if (skill.isFound() &&
                (who_.hasHuman() ||
                 (who_.hasMonster() && skill.Check(SkillData::FLAG_MONSTER_EQUIPPABLE))))
                skills_.push_back(&skill);
        std::ranges::stable_partition(skills_, [](const SkillData* s) { return s->stock() > 0; });
        list_.Show(int(skills_.size()));
    }
    void OnButton(int) override { OnSelect(); }
    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        if (skills_[*index]->stock() < 1) {
            Toast::Clear();
            return Toast::Add(Language::LT("技の本は、技の書店や宝箱にあります"),
                              Toast::COLOR_AQUA);
        }
        int id = skills_[*index]->id;
        if (who_.hasMonster())
            Await(MakeDialog(
                      "街からいなくなる際に<br>装備中の技は消滅します。<br>※技の入替えは可能です。",
                      "装備する\t戻る"),
                  [this, id](SubForm& question) {
                      if (question.GetResult() == 0) Close(id);
                  });
        else
            Close(id);
    }

    void OnDraw(Graphics& g) override {
        constexpr int kRight = Graphics::ANCHOR_RIGHT;
        DrawWindow(g, "技一覧", CLOSE_BUTTON);
        const SkillData* now = who_.skill().GetSkillAt(slot_);
        g.PushFont(10);
        g.DrawString("何を設定しますか", 15, 33, kTopLeft, AppData::ColorBlack);
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(fmt::format("{}  {}", Language::LT("現在"),
                                     Language::LT(now ? std::string_view(now->name) : "なし")),
                         223, 33, AppData::ColorWhite, kRight);
        g.PopFont();
        DrawBox(g, 11, 47, 213, 142, {Rgb(0xD4, 0x97, 0x56), AppData::ColorWhite});
        if (skills_.empty())
            DrawAssistFukidashi(g, "まだ発見されていません…", 35, 106, 164, 24, loopCounter_);
        list_.Draw(
            g, 12, 48, [&](int i, int x, int y) { DrawRow(g, *skills_[i], x, y); }, 0);
        if (who_.hasHuman())
            DrawResidentInCorner(g, who_, loopCounter_);
        else
            DrawMonsterInCorner(g);
        auto index = list_.chosen();
        DrawButton(g, "決定", 69, 190, 0, {.enabled = index && skills_[*index]->stock() > 0});
    }
    void DrawRow(Graphics& g, SkillData& skill, int x, int y) {
        if (skill.stock() < 1) g.SetRenderMode(Graphics::OP_ADD, 128, 127);
        DrawSprite(g, Sprites(), RESCOM_SEB_SKILL_FRAME, x, y);
        DrawSkillIcon(g, x + 14, y + 16, skill, kMiddle);
        DrawNumImage(g, Language::LT("x<0>", skill.stock()), RESCOM_SEB_NUM_S_01, x + 23, y + 21);
        g.DrawString(skill.name, x + 25, y + 5, kTopLeft, AppData::ColorBlack);
        g.PushFont(8);
        if (int mp = skill.CalcUseMP(&who_); mp > 0)
            g.DrawString(fmt::format("MP {}", mp), x + 200, y + 5, Graphics::ANCHOR_RIGHT,
                         AppData::ColorBlack);
        std::string explain = Language::LT(skill.explain);
        TextLayout::Draw(g, explain.substr(0, explain.find("<br>")), x + 46, y + 19, 155, 9,
                         AppData::ColorGray, 0, Graphics::ANCHOR_RIGHT);
        g.PopFont();
        if (skill.stock() < 1) g.SetRenderMode();
    }
    void DrawMonsterInCorner(Graphics& g) {
        g.ClipRect(12, 191, 30, 23, true);
        DrawMonsterEx(g, who_.monster().data(), 27, 212, {.dir = 2, .frame = loopCounter_},
                      {100, 50, 25, 10});
        g.PopClip();
    }

    Entity& who_;
    int slot_;
    std::vector<SkillData*> skills_;
    ScreenList list_{*this, {.cellW = 206, .cellH = 32, .height = 140, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateSkillSelect(Entity* who, int slot) {
    return std::make_shared<SkillSelect>(Deref(who), slot);
}

}  // namespace game
