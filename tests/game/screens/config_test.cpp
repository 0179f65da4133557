/*
 * Works the settings screen with keys and with a dragging finger, then compares what the settings
 * hold. One test changes row after row, closes the screen and looks the values up again; the other
 * drags the bar of a volume.
 */
#include "game/common/settings.h"
#include "game/fixture/stage.h"
#include "game/screens/menus/open.h"
#include "game/view/touch_kind.h"

using namespace game;

TEST_CASE("settings are saved when their screen closes") {
    Stage stage;
    stage.Open(CreateConfig());
    std::vector<std::pair<int, int>> made;
    // Must follow the order of the rows, because KEY_DOWN moves one row further after each change.
    for (int type :
         {VALUE_QUALITY, VALUE_RESOLUTION, VALUE_DRAW_FUKIDASHI_HUMAN, VALUE_DRAW_NIGHT, VALUE_DRAW,
          VALUE_AUTO_SAVE, VALUE_ZOOM_OUT, VALUE_BGM_VOLUME, VALUE_SE_VOLUME}) {
        CAPTURE(type);
        int before = Settings::Get(type);
        stage.Press(KEY_RIGHT);
        CHECK(Settings::Get(type) != before);
        made.push_back({type, Settings::Get(type)});
        stage.Press(KEY_DOWN);
    }
    stage.Press(KEY_SOFT2);
    REQUIRE_FALSE(stage.top());
    AppData::OpenSystemSave();
    for (auto [type, value] : made) {
        CAPTURE(type);
        CHECK(Settings::Get(type) == value);
    }
}

TEST_CASE("the bar of a volume follows the finger, wherever the settings stand in the window") {
    Stage stage({480, 320});
    stage.Open(CreateConfig());
    stage.Press(KEY_UP);  // the last row
    const RectangleF& label = stage.Drawn("Effects").area;
    // Measured from the label, not the window: the finger goes from 150 to 114 beside it.
    stage.Drag({label.left + 150, label.top + 5}, -36, 0);
    CHECK(Settings::Get(VALUE_SE_VOLUME) == 2);
}
