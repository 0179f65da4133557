/*
 * Follows three popups through creation, display, a save and load halfway, and expiry, with an
 * exact count of updates.
 */
#include "game/view/popup_system.h"

#include <doctest/doctest.h>

#include "io/stream.h"

using namespace game;

TEST_CASE("popups are queued, close after some time and continue after loading") {
    PopupSystem queue;
    // The returned number is an id, not a position: SearchPopup(1) still finds the letter when it
    // is the last popup left.
    CHECK(queue.CreatePopup(Popup::Type::Assist, 28, "a ship\nis here") == 0);
    CHECK(queue.CreatePopup(Popup::Type::Assist, 28, "a ship") == -1);  // the same comment again
    CHECK(queue.CreatePopup(Popup::Type::Mail, 0, "a letter", true) == 1);
    CHECK(queue.CreatePopup(Popup::Type::NewFindResearch, 0, "", false, "", 3) == 2);

    for (int i = 0; i < 40; i++) queue.Update();
    CHECK(queue.SearchPopup(0)->offY == 27);
    CHECK(queue.SearchPopup(1)->offY == 27 + 32);

    OutputStream out;
    queue.Serialize(out);
    InputStream in(out.ToByteArray());
    PopupSystem loaded;
    loaded.Deserialize(in);
    CHECK(in.Available() == 0);
    CHECK(loaded.SearchPopup(2)->count == 3);

    // The counter goes on from the 40 updates before saving, so the time already shown must
    // survive loading.
    for (int i = 40; i < 81; i++) loaded.Update();  // a line is shown for 80 updates
    CHECK(loaded.GetPopupsNum() == 2);
    CHECK(loaded.SearchPopup(0)->line == 0);
    loaded.Update();
    CHECK(loaded.SearchPopup(0)->line == 1);
    for (int i = 82; i < 400; i++) loaded.Update();
    REQUIRE(loaded.GetPopupsNum() == 1);  // the letter waits until the player opens it
    CHECK(loaded.SearchPopup(1)->offY == 32);

    // One letter is still queued, so 41 popups are asked for in total.
    for (int i = 0; i < 40; i++) loaded.CreatePopup(Popup::Type::Mail, 0, "more");
    CHECK(loaded.GetPopupsNum() == PopupSystem::MAX_POPUPS);
}
