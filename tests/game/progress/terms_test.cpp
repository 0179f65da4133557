// Tests the conditions in the tables, one line for each case.
#include "game/progress/terms.h"
#include "game/common/save_keys.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/script.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"

using namespace game;
using namespace game::AppData;

TEST_CASE("a condition reads a number or asks a question") {
    FirstTown realm(2);
    realm.Build("アイテム倉庫");
    // Without a break in the loop, the last record of the category is the one used.
    ItemData* item = nullptr;
    for (ItemData& candidate : Data::itemData)
        if (candidate.category == ItemData::CATEGORY_ITEM) item = &candidate;
    REQUIRE(item);
    // Brings the coins to exactly 100, whatever the realm starts with.
    AddCoin(100 - GetCoin());
    REQUIRE(AddItem(&realm.town(), *item, 3) == 0);
    realm.town().parameter()[Param::Wood].Store(25);
    // One millisecond short of two hours. Play time counts in full hours, so the table expects 1.
    Saved(SYSSAVEL_PLAY_TIME_MILLIS) = 7'199'999;
    // Sets bit 5 alone: the question for flag 5 holds, the one for flag 4 does not.
    Saved(SAVEI_FLAG) = 1 << 5;

    // Each case gives the condition, its result, and the value and target that are reported. The
    // coins show the limits: with 100 against 100, COMPARA_OVER and COMPARA_UNDER include
    // equality, while COMPARA_OVER_UP does not. An unknown comparison such as 9 fails but still
    // reports both numbers. Questions, unknown kinds and an empty line report 0 and 0.
    const struct {
        Ints line;
        bool holds;
        int64_t value, target;
    } cases[] = {
        {{Script::Coin, 100, Script::COMPARA_OVER}, true, 100, 100},
        {{Script::Coin, 100, Script::COMPARA_OVER_UP}, false, 100, 100},
        {{Script::Coin, 100, Script::COMPARA_UNDER}, true, 100, 100},
        {{Script::Coin, 100, 9}, false, 100, 100},
        {{Script::PlayTime, 2, Script::COMPARA_OVER}, false, 1, 2},
        {{Script::Point, Param::Wood, 25, Script::COMPARA_EQUAL}, true, 25, 25},
        {{Script::Item, item->id, 3, Script::COMPARA_OVER}, true, 3, 3},
        {{Script::Item, item->id, 4, Script::COMPARA_OVER}, false, 3, 4},
        {{Script::Item, 99999, 1, Script::COMPARA_OVER}, false, 0, 1},
        {{Script::TownsNum, 2, Script::COMPARA_EQUAL}, true, 2, 2},
        {{Script::Build, ChipCalled("アイテム倉庫").id, 1, Script::COMPARA_EQUAL}, true, 1, 1},
        {{Script::Build, ChipCalled("見張り台").id, 1, Script::COMPARA_OVER}, false, 0, 1},
        {{Script::ResidentsNum, 1, Script::COMPARA_EQUAL}, true, 1, 1},
        {{Script::RealDayOfWeek, 0}, true, 0, 0},
        {{Script::OpenFlag, 5}, true, 0, 0},
        {{Script::OpenFlag, 4}, false, 0, 0},
        {{Script::RankPointFull}, false, 0, 0},
        {{Script::LostWayCount, 0, Script::COMPARA_OVER}, false, 0, 0},
        {{Script::Talk, 0, Script::COMPARA_OVER}, false, 0, 0},
        {{-1, 0, 0}, false, 0, 0},
        {{5000, 0, 0}, false, 0, 0},
        {{}, false, 0, 0},
    };
    for (const auto& c : cases) {
        // An empty line has no first number to show, so -99 marks it.
        CAPTURE(c.line.empty() ? -99 : c.line[0]);
        // Starts with numbers that no case expects. This reveals a path in CheckTerm that leaves
        // the progress untouched.
        TermProgress progress{7, 7};
        CHECK(CheckTerm(c.line, progress) == c.holds);
        CHECK(progress.value == c.value);
        CHECK(progress.target == c.target);
    }

    // A price in goods is paid by the town that has them, not always by the current town.
    for (Entity& other : realm.world.GetSubSet(ComponentType::Town))
        realm.world.system<TownSystem>().SetCurrentTown(&other);
    // The loop has left the last town as the current one. Of 3 items and 100 coins, 1 item and 60
    // coins must remain.
    ConsumeScript({{Script::Item, item->id, 2, Script::COMPARA_OVER},
                   {Script::Coin, 40, Script::COMPARA_OVER}});
    TermProgress progress;
    CHECK(CheckTerm({Script::Item, item->id, 1, Script::COMPARA_EQUAL}, progress));
    CHECK(GetCoin() == 60);
}
