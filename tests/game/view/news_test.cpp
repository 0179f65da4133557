/*
 * Checks that a skill adds one to the news count of its submenu once it is both found and in
 * stock, measured against the count before.
 */
#include "game/view/news.h"

#include <doctest/doctest.h>

#include "game/data/data.h"
#include "game/data/skill_data.h"
#include "game/fixture/realm.h"
#include "game/view/button_ids.h"

using namespace game;

TEST_CASE("information counts as news only after the player has got the thing") {
    Realm realm;
    SkillData& skill = *Data::skillData.begin();
    skill.ResetFound();
    int others = CountNews(SubMenuIds::Skill);
    skill.Find(true);
    CHECK(CountNews(SubMenuIds::Skill) == others);
    skill.AddStock(1);
    CHECK(CountNews(SubMenuIds::Skill) == others + 1);
}
