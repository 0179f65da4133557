/*
 * Offers the eggs stored in the current town as a grid and puts the chosen one into the given
 * room. The eggs are searched once at the start, and the list's indices point into that result.
 * The form closes when the egg could be set.
 */
#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/world.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/monster_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/town/egg_system.h"
#include "game/town/town_system.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"

namespace game {
namespace {

using AppData::Rgb;

// The eggs in the stores of the current town. The player chooses one for a hatching room.
class EggList final : public SubForm {
  public:
    // The room is kept by reference and receives the egg in OnSelect.
    explicit EggList(Entity& room) : SubForm({.type = TYPE_EGG_LIST, .offsetY = 13}), room_(room) {}

  private:
    void OnInit() override {
        // The list gets its length from this result, so eggs_ must not change afterwards without
        // another Show.
        eggs_ = world_->system<EggSystem>().SearchEggsInWarehouse(town());
        list_.Show(int(eggs_.size()));
    }
    void OnSelect() override {
        auto index = list_.chosen();
        // Without a choice nothing happens. If SetEgg reports failure, the form stays open and
        // another egg can be chosen.
        if (index && EggSystem::SetEgg(room_, *eggs_[*index])) Pop();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "タマゴ一覧");
        if (town())
            g.DrawString(AppData::LT("街名 <0>", town()->town().name), 120, 35, kMiddle,
                         AppData::ColorBlack);
        DrawBox(g, 12, 43, 212, 152, {Rgb(0xD5, 0x97, 0x56), Rgb(0xEE, 0xF3, 0xFA)});
        if (eggs_.empty())
            g.DrawString("選択できるタマゴはありません", 118, 82, kMiddle, AppData::ColorRed);
        list_.Draw(
            g, 13, 44, [&](int i, int x, int y) { DrawEgg(g, *eggs_[i], x, y); }, 0);
        g.DrawString("育成するタマゴを選んで下さい", 118, 204, kMiddle, AppData::ColorBlack);
    }
    // Draws one cell: frame, gradation, egg and stars.
    static void DrawEgg(Graphics& g, const Entity& egg, int x, int y) {
        DrawBox(g, x, y, 52, 48, {Rgb(233, 180, 80), Rgb(236, 220, 173), Rgb(247, 252, 255)});
        Shape::FillGradationRectV(g, x + 2, y + 2, 48, 44, Graphics::WHITE, Rgb(255, 233, 163), 1);
        // Keeps egg and stars within the frame, one pixel inside the cell. It must be popped
        // again, or the next cells would be cut off.
        g.ClipRect(x + 1, y + 1, 50, 46, true);
        DrawEggMaterial(g, x + 26, y + 36, egg.egg().data(), {.grass = true});
        DrawMonsterStarRank(g, x + 31, y + 1, egg.egg().rank);
        g.PopClip();
    }

    Entity& room_;
    Entities eggs_;
    // Four columns of 52 pixels make 208, which fits into the box 212 wide.
    ScreenList list_{*this,
                     {.cellW = 52, .cellH = 48, .columns = 4, .height = 150, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateEggList(Entity* setPlace) { return std::make_shared<EggList>(Deref(setPlace)); }

}  // namespace game
