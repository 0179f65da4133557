/*
 * Draws the bonuses 2000 times in a row under a clock that the case moves itself, and compares how
 * often the photo bonus shows before and after a building, a click, a clock change and a purchase.
 */
#include "game/progress/bonus_button_system.h"

#include <doctest/doctest.h>

#include "app/touch.h"
#include "base/clock.h"
#include "game/data/item_data.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/view/touch_kind.h"

using namespace game;

TEST_CASE("a bonus appears sometimes, and pauses after it was taken") {
    // Static, because the clock functions below capture nothing.
    static int64_t now = 1'800'000'000'000;
    Clock::SetSource({[] { return now; }, [] { return now; }});
    Realm realm(3);
    auto& buttons = realm.world.system<BonusButtonSystem>();
    auto count = [&] {
        int shown = 0;
        for (int i = 0; i < 2000; i++) {
            buttons.LotExContents();
            for (int kind = 0; kind < BonusButtonSystem::EX_BONUS_END; kind++) {
                // The other bonuses have nothing to offer in this realm.
                if (kind != BonusButtonSystem::EX_BONUS_CAPTURE) CHECK_FALSE(buttons.Shows(kind));
                shown += buttons.Shows(kind);
            }
        }
        return shown;
    };
    // 2000 draws at this chance give about 100, so 61 to 139 leaves room for luck.
    auto isUsual = [](int shown) { return shown > 60 && shown < 140; };  // one in twenty
    constexpr int64_t kHour = 3'600'000;
    CHECK(count() == 0);  // there is nothing to photograph
    Build(realm.world, "タウンホール");
    CHECK(isUsual(count()));
    auto button = std::make_shared<TouchComponent>();
    button->id = ID_BUTTON;
    button->value = VALUE_BONUS_BUTTON | BonusButtonSystem::EX_BONUS_CAPTURE;
    realm.world.Send(EventType::ButtonTouch,
                     TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = button}, nullptr);
    // Exactly six hours after the click the pause still holds; one second more ends it.
    now += 6 * kHour;
    CHECK(count() == 0);
    now += 1000;
    CHECK(isUsual(count()));
    buttons.SetLastClickDate(BonusButtonSystem::EX_BONUS_CAPTURE, now / 1000);
    now -= 30 * 24 * kHour;  // the clock is set back, but the pause must not last a month
    CHECK(isUsual(count()));
    // Once the item counts as bought, there is nothing left to offer.
    BonusButtonSystem::SearchAvailableShareBonusItem()->AddPurchaseCount();
    CHECK(count() == 0);
}
