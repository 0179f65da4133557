/*
 * Shows the resident who is to get a plot and, on confirmation, opens the choice of the house with
 * both of them. Nothing is assigned here; the plot is just carried through to the next screen. The
 * button and the select key take the same path.
 */
#include "game/common/colors.h"
#include "game/ecs/entity.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using AppData::Rgb;

// Chooses the new owner of a plot. The choice of the house comes next.
class LandSetting final : public SubForm {
  public:
    LandSetting(Entity* resident, Entity* land)
        : SubForm({.type = TYPE_LAND_SETTING}), resident_(resident), land_(land) {}

  private:
    void OnSelect() override { Push(CreateHousePolicy(resident_, land_)); }
    void OnButton(int) override { OnSelect(); }

    void OnDraw(Graphics& g) override {
        // The resident can be gone while the screen is open; then nothing is drawn, as the boxes
        // below read from it.
        if (!game::IsAlive(resident_)) return;
        DrawWindow(g, "土地を与える");
        DrawSprite(g, Sprites(), RESCOM_SEB_HOUSE_MARKS, 12, 31, {.frame = 0});
        DrawResidentLine(g, *resident_, nullptr);
        DrawBox(g, 11, 47, 213, 142, {Rgb(213, 151, 86)});
        DrawResidentBox(g, *resident_, 12, 48, {.frame = loopCounter_, .dispNew = true});
        DrawResidentStatusBox(g, *resident_, 76, 48, PARAM_VALUE | PARAM_MAX_VALUE | PARAM_LEVEL);
        DrawResidentParamBox(g, *resident_, 12, 96, PARAM_VALUE | PARAM_LEVEL);
        DrawResidentExplainBox(g, *resident_, 12, 157);
        DrawButton(g, "決定", 69, 190, 0);
    }

    // Plain pointers that the screen does not own.
    Entity *resident_, *land_;
};

}  // namespace

SubFormRef CreateLandSetting(Entity* resident, Entity* land) {
    return std::make_shared<LandSetting>(resident, land);
}

}  // namespace game
