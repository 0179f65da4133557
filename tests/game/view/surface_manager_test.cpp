/*
 * Puts the game pad into three modes and reads the height left for the view and whether the third
 * soft label appears.
 */
#include "game/view/surface_manager.h"

#include "game/fixture/stage.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"

namespace game {

TEST_CASE("the view ends above the strip for the soft keys, which can show up to four") {
    Stage stage;
    GamePad& pad = GamePad::GetInstance();
    const GameView& view = GameView::GetInstance();
    Canvas& canvas = Canvas::GetInstance();
    struct {
        GamePad::Mode mode;
        int height;
        bool showsThird;
    } cases[] = {{GamePad::MODE_OVERLAP, 320, false},
                 {GamePad::MODE_PLAIN, 290, true},
                 {GamePad::MODE_FULL, 200, false}};
    for (const auto& c : cases) {
        CAPTURE(c.mode);
        pad.SetMode(c.mode);
        canvas.SetSoftLabel("", "back", "third", {});
        stage.Wait(1);
        stage.Wait(1);
        CHECK(view.GetHeight() == c.height);
        CHECK(stage.Shows("third") == c.showsThird);
        // A side width above zero means that the keys lie over the view, so the view need not get
        // shorter.
        bool coversView = view.GetSideSoftWidth() > 0;
        CHECK(coversView == (c.mode == GamePad::MODE_OVERLAP));
    }
    // The pad is a shared instance, so its mode could reach later tests.
    pad.SetMode(GamePad::MODE_OVERLAP);
}

}  // namespace game
