// The relocation agency: people who wait there, and the choice of a new resident from among them.
#include "game/common/colors.h"
#include "game/data/param.h"
#include "game/ecs/entity.h"
#include "game/ecs/world.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/marked_button.h"
#include "game/screens/widgets/person_row.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/define.h"
#include "game/town/relocation_system.h"
#include "game/view/assistant.h"
#include "game/view/number_image.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Rgb;

// Only RELOCATION_SELECT_MODE_CHOOSE_RELOCATOR is ever compared against, so any other mode number
// behaves like the normal one.
enum RelocationMode {
    RELOCATION_SELECT_MODE_NORMAL,
    RELOCATION_SELECT_MODE_CHOOSE_RELOCATOR,  // for a town
};

// One form serves two uses. In normal mode it shows the agency's places, with empty ones that can
// be filled. In choose mode it lists only the people who wait, and hands town_ on to the profile
// where the decision is made.
class RelocationShop final : public SubForm {
  public:
    RelocationShop(int mode, Entity* town)
        : SubForm({.type = TYPE_RELOCATION_SHOP, .offsetY = 13}), mode_(mode), town_(town) {}

  private:
    bool chooses() const { return mode_ == RELOCATION_SELECT_MODE_CHOOSE_RELOCATOR; }
    // Null means an empty place, and both drawing and selection rely on that. Only the upper bound
    // is checked, so place must not be negative. The list is read anew on each call, so a row
    // follows changes in the system.
    Entity* RelocatorAt(int place) const {
        const Entities& all = world_->system<RelocationSystem>().relocators();
        return place < int(all.size()) ? all[place] : nullptr;
    }

    void OnInit() override {
        int waiting = world_->system<RelocationSystem>().relocatorsCount();
        // The larger number wins, so people beyond the capacity still get a row. With a capacity
        // of 5, say, and 2 people waiting, normal mode shows 5 rows, and rows 2 to 4 are empty.
        places_.Show(chooses() ? waiting : std::max(waiting, Define::RELOCATION_SHOP_MAX_CAPACITY));
    }
    void OnSelect() override {
        auto place = places_.chosen();
        if (!place) return;
        // An empty row leads to the town's own residents instead, to pick somebody who is to move
        // away. In choose mode each row starts with a person, so that branch is for normal mode.
        if (Entity* relocator = RelocatorAt(*place))
            Push(CreateResidentProfile(relocator,
                                       {.ctrl = chooses() ? RESIDENT_CTRL_DECIDE_RELOCATION
                                                          : RESIDENT_CTRL_RELOCATOR_DETAIL,
                                        .town = town_}));
        else
            Push(CreateResidentList({.mode = RESIDENT_LIST_MODE_RELOCATION_SELECT}));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "引越し屋", CLOSE_BUTTON);
        DrawBox(g, 11, 28, 214, 174, {Rgb(0xCC, 0x97, 0x57), Rgb(0xFB, 0xF4, 0xC6)});
        // Empty places count as rows too, so with a capacity above zero this message can only
        // appear in choose mode.
        if (places_.GetCount() == 0)
            g.DrawString("該当する住民がいません…", 118, 110, kMiddle, AppData::ColorBrown);
        places_.Draw(g, 14, 30, [&](int place, int x, int y) {
            // The person may be null here, so the note with the average level is built only for an
            // occupied row.
            Entity* relocator = RelocatorAt(place);
            DrawPersonRow(
                g, x, y,
                {.person = relocator,
                 .note = relocator ? fmt::format("{} {}", Language::LT("Lv平均"),
                                                 Param::AverageHumanParamLevels(relocator))
                                   : "",
                 .button = relocator ? "詳細" : "設定",
                 .frame = loopCounter_});
        });
        DrawAssistCaption(g, "他の街に引越したい住民を選んでください", 8, 198, loopCounter_);
    }

    int mode_;
    Entity* town_;
    ScreenList places_{*this,
                       {.cellW = PersonRow::kWidth,
                        .cellH = PersonRow::kHeight,
                        .height = 4 * PersonRow::kHeight,
                        .asksTwice = true}};
};

// Before the player chooses a new resident: asks whether to take somebody from the agency, if
// people wait there.
class FindingWaySelect final : public SubForm {
  public:
    explicit FindingWaySelect(Entity* town)
        : SubForm(
              {.type = TYPE_NEW_RESIDENT_FINDING_WAY_SELECT, .offsetY = 13, .window = WINDOW_NONE}),
          town_(town) {}

  private:
    // The values are also row numbers: OnDraw multiplies them by kStep, which puts the frames at y
    // 0 and 66.
    enum Button { AS_USUAL, REMOVAL_MEN };

    void OnButton(int button) override {
        if (button == REMOVAL_MEN)
            Push(CreateRelocationSelect(RELOCATION_SELECT_MODE_CHOOSE_RELOCATOR, town_));
        // The opener gets 1 if the agency was chosen and -1 for any other button. The agency list
        // is pushed before this form closes.
        Close(button == REMOVAL_MEN ? 1 : -1);
    }
    void OnDraw(Graphics& g) override {
        constexpr int w = 174, h = 57, kStep = 66;
        // The centred area holds both buttons: 66 + 57 = 123 high.
        SetOffsetPosCenter(g, w, kStep + h);
        ButtonLook look{.seb = RESCOM_SEB_FRIEND_SELECT_BOX};
        DrawButton(g, "通常の方法で探す", 0, 0, AS_USUAL, look);
        DrawButton(g, "引越し屋から探す", 0, kStep, REMOVAL_MEN, look);
        for (int button : {AS_USUAL, REMOVAL_MEN})
            marked_.Draw(g, button, {0, kStep * button, w, h});
        // The number of people waiting sits on the lower button, at y 66 + 13 = 79.
        DrawNumberCircle(g, 17, kStep + 13, world_->system<RelocationSystem>().relocatorsCount(),
                         0);
    }

    Entity* town_;
    MarkedButton marked_{*this};
};

}  // namespace

SubFormRef CreateRelocationSelect(int mode, Entity* town) {
    return std::make_shared<RelocationShop>(mode, town);
}
// The form is built without looking at the number of people waiting, so that question belongs to
// the caller.
SubFormRef CreateNewResidentFindingWaySelect(Entity* town) {
    return std::make_shared<FindingWaySelect>(town);
}

}  // namespace game
