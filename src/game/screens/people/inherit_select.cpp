/*
 * Shows the masters as a list of places and opens the next screen for the place that is picked. A
 * place is only an index into the list held by InheritSystem. It is looked up again for drawing
 * and for a selection, so the screen keeps no copy that could grow stale. A place with a master
 * leads to that master's profile, and a free one leads to the choice of a resident for it.
 */
#include "game/common/colors.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/world.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/person_row.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/inherit_system.h"
#include "game/view/assistant.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// The room of the masters: those who teach there, and free places for more.
class InheritSelect final : public SubForm {
  public:
    InheritSelect() : SubForm({.type = TYPE_INHERIT_SELECT, .offsetY = 13}) {}

  private:
    InheritSystem& masters() const { return world_->system<InheritSystem>(); }
    // With two masters, places 0 and 1 give an entity and place 2 gives null, which both callers
    // read as a free place. The index must not be negative, as only the upper end is checked.
    const Entity* MasterAt(int place) const {
        const Entities& all = masters().masterHumans();
        return place < int(all.size()) ? all[place] : nullptr;
    }

    void OnInit() override {
        // Runs before the places are shown, so that they reflect the list as this check leaves it.
        masters().CheckAndRemoveMasterList();
        // The count is the maximum number of masters, not the present one, so free places appear
        // too.
        places_.Show(InheritSystem::GetMaxMasterHuman());
    }
    void OnSelect() override {
        auto place = places_.chosen();
        if (!place) return;
        // The list is read through a const view, while the profile screen takes a mutable entity.
        if (auto* master = const_cast<Entity*>(MasterAt(*place)))
            Push(CreateResidentProfile(master, {.ctrl = RESIDENT_CTRL_INHERIT}));
        else
            Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_MASTER_CREATE}));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "師匠の部屋", CLOSE_BUTTON);
        DrawBox(g, 11, 28, 214, 174, {Rgb(0xCC, 0x97, 0x57), Rgb(0xFB, 0xF4, 0xC6)});
        places_.Draw(g, 14, 30, [&](int place, int x, int y) {
            const Entity* master = MasterAt(place);
            // The person is null for a free place, so the count is read from the blackboard only
            // when there is a master.
            DrawPersonRow(
                g, x, y,
                {.person = master,
                 .note = master ? Language::LT("あと<0>回", master->ai().bi[BKI::INHERIT_COUNT])
                                : Language::LT("師匠を作成"),
                 .button = master ? "詳細" : "設定",
                 .frame = loopCounter_});
        });
        DrawAssistCaption(g, "師匠から能力を引き継げます", 8, 198, loopCounter_);
    }

    ScreenList places_{*this,
                       {.cellW = PersonRow::kWidth,
                        .cellH = PersonRow::kHeight,
                        .height = 4 * PersonRow::kHeight,
                        .asksTwice = true}};
};

}  // namespace

SubFormRef CreateInheritSelect() { return std::make_shared<InheritSelect>(); }

}  // namespace game
