#include "game/screens/widgets/gender_pedestal.h"

#include "game/main/resource_sets.h"
#include "game/view/game_view.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {

void DrawGenderPedestal(Graphics& g, int x, int y, int gender, bool selected,
                        const std::function<void(int x, int y)>& drawFigure) {
    constexpr int kSign = 59;  // in the set com, a frame for each gender
    if (!selected) g.SetRenderMode(Graphics::OP_REPL, 128, 128);
    AppData::GetResourceManager(AppData::RSRES_COM)
        ->DrawSebAnchor(g, x + 3, y - 48, kSign, gender, Graphics::ANCHOR_CENTER);
    drawFigure(x, y);
    if (!selected) g.SetRenderMode();
    GameView::AddTouch(g, ID_DLGSEL, x - 12, y - 30, 24, 30, VALUE_1 | gender,
                       TouchOption::Create().Margin(35, 35, 20, 0));
}

}  // namespace game
