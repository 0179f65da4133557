/*
 * Packs records into bytes and reads them back. The tables of the real content are loaded, changed
 * as in a game, set back to their first state and then to the changed one, and their blocks are
 * compared after each step. A running script goes through SaveWriter and SaveReader in the same
 * way.
 */
#include <doctest/doctest.h>

#include <cstdlib>

#include "base/safe_file.h"
#include "game/common/clock.h"
#include "game/data/campaign_data.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"

using namespace game;

namespace {

void LoadTables() {
    // CONTENT_DIR has to be set. The archive is decoded in place before it is unpacked, and
    // InitAllData comes last, when all tables are filled; the counter shows that none was left
    // out.
    auto path = std::filesystem::path(std::getenv("CONTENT_DIR")) / "English.lproj/xls.dat";
    Bytes archive = morvo::ReadWholeFile(path).value();
    morvo::Encrypter::Decode(archive);
    std::atomic<int> count = 0;
    Data::Load(morvo::JarInflater(std::move(archive)), count);
    CHECK(count == Data::num);
    Data::InitAllData();
}

}  // namespace

TEST_CASE("only values that change during the game are saved") {
    LoadTables();
    // Tables that are not saved get an empty block, so the index of a block is also the index of
    // its table.
    auto fresh = [] {
        std::vector<std::vector<uint8_t>> blocks;
        for (BaseTable* table : Data::Tables())
            blocks.push_back(table->isSaved() ? table->Pack() : std::vector<uint8_t>());
        return blocks;
    };
    auto before = fresh();
    Data::jobData.Get(3).AddRecruitChance(4);
    Data::itemData.Get(120).AddStock(2);
    MonsterData& monster = Data::monsterData.Get(0);
    monster.UpdateLastBuyDay();
    CampaignData& hunt = Data::campaignData.Get(0);
    hunt.ReceiveReward();
    // Also changes the last record of each saved table, so that a block that ends too early would
    // lose something.
    for (BaseTable* table : Data::Tables())
        if (table->isSaved() && table->size() > 0)
            if (BaseData* record = (*table)[table->size() - 1]) record->Find(true);
    auto played = fresh();
    CHECK(before != played);

    World world("Main");
    auto tables = Data::Tables();
    // Reading the old blocks has to undo what was played, not just add to it: the day goes back to
    // 0 and the reward is open again.
    for (size_t i = 0; i < tables.size(); i++)
        if (tables[i]->isSaved()) tables[i]->Unpack(world, before[i], 164);
    CHECK(fresh() == before);
    CHECK(monster.lastBuyDay() == 0);
    CHECK_FALSE(hunt.IsRewardGet());
    for (size_t i = 0; i < tables.size(); i++) {
        if (!tables[i]->isSaved()) continue;
        CAPTURE(tables[i]->name);
        tables[i]->Unpack(world, played[i], 164);
        CHECK(tables[i]->Pack() == played[i]);
        auto cut = std::span(played[i]).first(played[i].size() - 1);
        // A block that is one byte short must throw instead of passing as complete.
        if (!played[i].empty()) CHECK_THROWS(tables[i]->Unpack(world, cut, 164));
    }
    CHECK(monster.lastBuyDay() == AppData::GetDayNumber());
    CHECK(hunt.IsRewardGet());
}

TEST_CASE("a waiting script continues in the same place") {
    DelayEvent event{{{31, 5}, {32, 3}, {33, 9}}, 2, 3, {}};
    SaveWriter out;
    out(event);
    DelayEvent again;
    World world("Main");
    SaveReader in(out.bytes(), world);
    in(again);
    CHECK(again.script_ == event.script_);
    CHECK(again.line_ == 2);
    CHECK(again.wait_ == 3);
    CHECK_FALSE(again.argi_);
}
