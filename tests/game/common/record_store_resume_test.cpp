/*
 * Checks that a failed save is tried again with the pictures out of memory, and that they are back
 * afterwards whether or not the retry works.
 */
#include "game/common/record_store_resume.h"

#include <doctest/doctest.h>

#include "base/deref.h"
#include "base/errors.h"
#include "game/common/resource_sets.h"
#include "game/fixture/stage.h"
#include "graphics/resource_manager.h"

using namespace game;
using namespace game::AppData;

TEST_CASE("pictures that were freed for a save are loaded again after it") {
    Stage stage;
    ResourceManager& set = Deref(GetResourceManager(RSRES_COM));
    auto count = [&] {
        // Counts filled slots, since the size alone would not show a picture that is missing.
        return std::pair{std::ranges::count_if(set.img, [](auto& image) { return bool(image); }),
                         std::ranges::count_if(set.seb, [](auto& seb) { return bool(seb); })};
    };
    auto before = count();
    REQUIRE(before.first > 0);
    RecordStoreResume resume;
    for (bool works : {true, false}) {
        auto retry = [&] {
            CHECK(set.img.empty());
            if (!works) throw MorvoException("no room");
        };
        CHECK(resume.OnWriteRecordError(retry, MorvoException("no room")) == works);
        CHECK(count() == before);
        // The manager itself must stay the same object, because references such as set outlive the
        // save.
        CHECK(GetResourceManager(RSRES_COM) == &set);
    }
}
