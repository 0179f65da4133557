/*
 * Darkens the view, lets a button swell to twice its resting size with a flash, then shrinks it
 * into the place where it stays. OnUpdate() counts frame_ and closes the form after ENDS, and
 * OnDraw() takes filter and scale from that one counter. GetIcon() picks place, size and sprite
 * for the mode, and DrawIcon() turns them into a scale and a drawing point. In mode MENU,
 * OnFinish() then opens the menu and resets the menu system.
 */
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/easing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

// Shows a new button that the player has earned: it grows, flashes and goes to its place.
class OpenProduction final : public SubForm {
  public:
    OpenProduction(int mode, int menu)
        : SubForm({.type = TYPE_OPEN_PRODUCTION, .right = SOFT_NONE}), mode_(mode), menu_(menu) {}

  private:
    enum Mode { MENU = 1, GACHA, HIGH_SPEED };
    // These are 17, 39 and 51. The filter takes 15 frames, so the view is dark before the button
    // shows, and the 10 frames of shrinking are over at 49, just before the form closes.
    enum Frame { SWELLS = 17, SETTLES = SWELLS + 22, ENDS = SETTLES + 12 };

    struct Icon {
        int x, y, w, h;  // of the button, and of its full-size picture
        AppData::ResourceSet res;
        // The size on the view is w * scale / 100: 128 at scale 25 gives 32 pixels.
        int seb, frame, scale;
    };
    Icon GetIcon() const {
        int bars = world_->system<InfoSystem>().GetTopY();
        if (mode_ == GACHA)
            return {.x = -1,
                    .y = bars - 33,
                    .w = 128,
                    .h = 128,
                    .res = AppData::RSRES_GAME,
                    .seb = RESGAME_SEB_GACHA_BUTTON_X4,
                    .scale = 25};
        if (mode_ == HIGH_SPEED)
            return {.x = GameView::GetInstance().GetGameWidth() - 40,
                    .y = bars - 40,
                    .w = 40,
                    .h = 38,
                    .res = AppData::RSRES_GAME,
                    .seb = RESGAME_SEB_HIGH_SPEED_MODE_BUTTON,
                    .scale = 100};
        // menu_ serves twice: it finds the row that gives the place, and it is the frame of the
        // picture.
        int row = MenuSystem::IndexOf(menu_);
        Pos at = row < 0 ? Pos{} : world_->system<MenuSystem>().GetMenuPos(row);
        return {.x = at.x,
                .y = at.y,
                .w = 136,
                .h = 136,
                .res = AppData::RSRES_GAME2,
                .seb = RESGAME2_SEB_MAIN_MENU_X4,
                .frame = menu_,
                .scale = 25};
    }

    void OnInit() override { blur_ = false; }
    void OnUpdate() override {
        if (++frame_ > ENDS) Pop();
    }
    // The button is added in any case, also if the screen is closed early.
    void OnFinish() override {
        if (mode_ != MENU) return;
        AppData::OpenMenu(menu_);
        // The reset comes after OpenMenu(), so it finds the menu already open.
        world_->system<MenuSystem>().ResetMenu(*world_);
    }

    void OnDraw(Graphics& g) override {
        if (mode_ == MENU && MenuSystem::IndexOf(menu_) < 0) return;
        const GameView& view = GameView::GetInstance();
        g.PushOrigin(0, 0, false);
        DrawScreenFilter(g, Graphics::BLACK, Graph::Easing(0, 128, 15, frame_, 80));
        if (frame_ >= SWELLS) DrawIcon(g, GetIcon(), view.GetGameWidth(), view.GetGameHeight());
        GameView::AddTouch(g, ID_DLGCMD, 0, 0, view.GetGameWidth(), view.GetGameHeight());
        g.PopOrigin();
    }

    // A button near an edge of the view grows towards the middle.
    void DrawIcon(Graphics& g, const Icon& icon, int viewWidth, int viewHeight) const {
        int swelling = frame_ - SWELLS, settling = frame_ - SETTLES;
        // For a resting scale of 25 the button swells from 0 to 50, then settles from 50 back to
        // 25.
        int scale = settling >= 0 ? Graph::Easing(2 * icon.scale, icon.scale, 10, settling, 100)
                                  : Easing::BackOut(0, 2 * icon.scale, 10, swelling);
        int x = icon.x + icon.w * icon.scale / 200, y = icon.y + icon.h * icon.scale / 200;
        // The middle moves by the whole gain in size, not by half of it: with w 128 and scale 50
        // instead of 25 that is 32 pixels. At the resting scale the move is 0, so the button ends
        // exactly in its place.
        int growX = (scale - icon.scale) * icon.w / 100,
            growY = (scale - icon.scale) * icon.h / 100;
        x += icon.x > viewWidth / 2 ? -growX : growX;
        y += icon.y > viewHeight / 2 ? -growY : growY;
        // Its parts lie around the drawing point, so an anchor in the middle would tear them apart.
        Rect parts = GetSpriteRect(Sprites(icon.res), icon.seb, icon.frame);
        // Half of 2 * x + width is the middle of the sprite's box, and the current scale is
        // applied to it. With parts.x -10, width 60 and scale 50 the shift is 40 * 50 / 200 = 10.
        x -= (2 * parts.x + parts.width) * scale / 200;
        y -= (2 * parts.y + parts.height) * scale / 200;
        SpriteOption look{.frame = icon.frame, .scale = scale};
        DrawSprite(g, Sprites(icon.res), icon.seb, x, y, look);
        if (settling >= 0) return;
        // The flash is the same sprite added on top of itself. It fades over 10 frames, starting
        // 10 frames into the swelling.
        g.PushRenderMode(Graphics::OP_ADD, Graph::Easing(255, 0, 10, swelling - 10, -100), 255);
        DrawSprite(g, Sprites(icon.res), icon.seb, x, y, look);
        g.PopRenderMode();
    }

    int mode_, menu_;
};

}  // namespace

SubFormRef CreateOpenProduction(int mode, int menuId) {
    return std::make_shared<OpenProduction>(mode, menuId);
}

}  // namespace game
