#include <algorithm>

#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/main/colors.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/icons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

struct Door {
    const char* label;
    int type;
    SubFormRef (*create)(Entity* resident, EntityList all);
};
constexpr Door kDoors[] = {
    {"仲間ﾒﾆｭｰ", TYPE_RESIDENT_MENU,
     [](Entity* resident, EntityList) { return CreateResidentMenu(resident); }},
    {"育成", TYPE_RESIDENT_GROW,
     [](Entity* resident, EntityList all) { return CreateResidentGrow(resident, all, false); }},
    {"装備", TYPE_EQUIPMENT, CreateEquipment},
};

// One person of the realm, and through the arrows all others.
class ResidentProfile final : public SubForm {
  public:
    explicit ResidentProfile(Entity* resident)
        : SubForm(TYPE_RESIDENT_PROFILE), resident_(resident) {}

  private:
    enum Button { PREVIOUS, NEXT, FIRST_DOOR };

    void OnInit() override {
        *all_ = world_
                    ->GetSubSet(Filter::And(ComponentType::Resident, ComponentType::Human)
                                    .Nor(ComponentType::OwnerPlayer))
                    .ToList();
        if (!resident_ && !all_->empty()) resident_ = all_->front();
        if (!game::IsAlive(resident_)) {
            Pop();
            return;
        }
        auto found = std::ranges::find(*all_, resident_);
        page_ = found == all_->end() ? -1 : int(found - all_->begin());
        // A button appears with its screen.
        std::ranges::copy_if(kDoors, std::back_inserter(doors_), [this](const Door& door) {
            return door.create(resident_, all_)->type_ == door.type;
        });
        ShowSkills();
    }
    void ShowSkills() {
        const SkillComponent* skills = resident_->findSkill();
        skills_.Show(skills ? skills->maxSlotNum : 0);
    }

    void Turn(int step) {
        int count = int(all_->size());
        if (page_ == -1 || count < 2) return;
        page_ = (page_ + step + count) % count;
        resident_ = (*all_)[size_t(page_)];
        ShowSkills();
    }
    void OnUpdate() override {
        if (canvas_->CheckKeyRepeat(KEY_RIGHT))
            Turn(1);
        else if (canvas_->CheckKeyRepeat(KEY_LEFT))
            Turn(-1);
    }
    void OnLabel() override { showsExp_ = !showsExp_; }
    void OnButton(int button) override {
        if (button < FIRST_DOOR)
            Turn(button == NEXT ? 1 : -1);
        else
            Push(doors_[size_t(button - FIRST_DOOR)].create(resident_, all_));
    }

    std::string Title() const {
        std::string title = Language::LT("プロフィール");
        return page_ == -1 ? title : fmt::format("{} {}/{}", title, page_ + 1, all_->size());
    }

    void OnDraw(Graphics& g) override {
        if (!game::IsAlive(resident_)) return;
        DrawWindow(g, Title());
        if (all_->size() > 1 && page_ != -1) {
            DrawArrow(g, 44, 14, false, PREVIOUS, loopCounter_);
            DrawArrow(g, winW_ - 44, 14, true, NEXT, loopCounter_);
        }
        DrawResidentLine(g, *resident_);

        DrawBox(g, 11, 47, 213, 148, {Rgb(0xD5, 0x97, 0x56)});
        DrawResidentBox(g, *resident_, 12, 48, {.frame = loopCounter_, .dispNew = true});
        DrawResidentStatusBox(g, *resident_, 76, 48,
                              showsExp_ ? PARAM_EXP : PARAM_VALUE | PARAM_MAX_VALUE | PARAM_LEVEL);
        DrawResidentParamBox(g, *resident_, 12, 96,
                             showsExp_ ? PARAM_EXP : PARAM_VALUE | PARAM_LEVEL);
        DrawBelongings(g);

        int x = (winW_ - 71 * int(doors_.size()) + 1) / 2;
        for (int i = 0; i < int(doors_.size()); i++)
            DrawButton(g, doors_[size_t(i)].label, x + 71 * i, 195, FIRST_DOOR + i,
                       {.seb = RESCOM_SEB_BUTTON_MINI_00, .fontSize = 10});
    }

    void DrawBelongings(Graphics& g) {
        DrawBox(g, 12, 157, 211, 37, {Rgb(0xFC, 0xF4, 0xC8)});
        g.PushFont(10);
        if (const SkillComponent* skills = resident_->findSkill()) {
            auto used = std::ranges::count_if(skills->dataIds, [](int id) { return id != -1; });
            g.DrawString("技", 16, 159, 17, AppData::ColorBlue);
            g.DrawString(fmt::format("{}/{}", used, skills->maxSlotNum), 16, 172, 17,
                         AppData::ColorBlue);
            skills_.Draw(
                g, 43, 158,
                [&](int slot, int x, int y) {
                    const SkillData* skill = Data::skillData.Find(skills->dataIds[slot]);
                    g.DrawString(skill ? std::string_view(skill->name) : "空ｽﾛｯﾄ", float(x),
                                 float(y), 17, AppData::ColorBlack);
                },
                1);
        }
        g.DrawString("装備", 121, 159, 17, AppData::ColorBlue);
        g.PopFont();
        DrawEquipSlotMini(g, 118, 171, *resident_);
    }

    Entity* resident_;
    EntityList all_ = std::make_shared<std::vector<Entity*>>();
    int page_ = -1;  // of all; −1: he is none of them
    bool showsExp_ = false;
    std::vector<Door> doors_;
    ScreenList skills_{*this, {.cellW = 63, .cellH = 11, .gapY = 1, .height = 36}};
};

}  // namespace

SubFormRef CreateResidentProfile(Entity* resident, const ResidentProfileOptions&) {
    return std::make_shared<ResidentProfile>(resident);
}

}  // namespace game
