/*
 * Tests the data of areas, monsters, dungeons, rewards, lotteries, research and events for gaps
 * that would leave the player stuck or keep the game in an endless loop. CheckWorld calls Run,
 * whose seven steps read the tables of Data and report through the helpers of Checker. Much of the
 * work goes across tables: an area needs monsters that suit it, a lottery needs prizes for the
 * ranks it can draw, and an event is followed through the events it calls. Prizes calls NewGame on
 * the lotteries before it reads their rates.
 */
#include "base/list_util.h"
#include "checker.h"
#include "checks.h"
#include "game/data/area_data.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/column.h"
#include "game/data/dungeon_data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/research_data.h"
#include "game/data/skill_data.h"
#include "game/data/slot_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/survey_data.h"
#include "game/data/terrain_data.h"
#include "game/data/traits.h"
#include "game/data/treasure_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "script_lines.h"

// Checks the data for the island, its prizes and its story.
namespace game {
namespace {

using Chip = MapChipData;

class WorldChecks : Checker {
  public:
    using Checker::Checker;
    void Run() {
        Lands();
        Monsters();
        Dungeons();
        Guests();
        Prizes();
        Steps();
        Stories();
    }

  private:
    void Lands();
    void Monsters();
    void Dungeons();
    void Guests();
    void Lottery(const BaseTable& table, const BaseGacha& gacha, const Ints& rankRates,
                 const BaseTable& prizes, int usualRank, bool forces);
    void Prizes();
    void Lives(const BaseTable& table, int id, std::string_view column, int monsterId);
    void Steps();
    void Stories();
};

// Areas and their caves.
void WorldChecks::Lands() {
    // Both ends of the level range count: a monster for levels 3 to 5 fits an area of level 5.
    // Records of other types than TYPE_MONSTER do not fill an area.
    auto hasMonsters = [](int terrain, int level) {
        for (const MonsterData& monster : Data::monsterData)
            if (monster.type == MonsterData::TYPE_MONSTER && monster.terrain == terrain &&
                monster.areaLevelMin <= level && level <= monster.areaLevelMax)
                return true;
        return false;
    };
    for (const AreaData& area : Data::areaData) {
        if (area.id < 9 && area.initState == AreaData::STATE_UNPLAYABLE)
            Wrong(Data::areaData, area.id, "initState", "the first land must not be deep water");
        if (!hasMonsters(area.terrain, area.level))
            Wrong(Data::areaData, area.id, "level",
                  fmt::format("no monster lives on terrain {} at level {}", area.terrain,
                              area.level));
        // If no chip has this id, the rest of the loop has nothing to test.
        const Chip* secret = Data::mapChipData.Find(area.secretChipId);
        if (!secret) continue;
        if (secret->sizeWidth > 2)
            Wrong(Data::areaData, area.id, "secretChipId", "larger than 2 x 2 cells");
        if ((secret->IsMorvoDungeon() || secret->IsDungeonEndless()) &&
            !secret->Check(Chip::FLAG_AVAILABLE))
            Wrong(Data::mapChipData, secret->id, "flag", "nobody can enter it without AVAILABLE");
    }
    // Unlike hasMonsters, this ignores level and type: it serves the dungeons below, where the
    // terrain and a flag decide.
    auto hasKind = [](int terrain, int flag) {
        for (const MonsterData& monster : Data::monsterData)
            if (monster.terrain == terrain && monster.Check(flag)) return true;
        return false;
    };
    for (int terrain = 1; terrain <= 7; terrain++) {
        Some(Data::terrainData, fmt::format("a DANGEON of type {} with its chip", terrain),
             [=](const TerrainData& cave) {
                 const Chip* chip = Data::mapChipData.Find(cave.dataId);
                 return cave.category == TerrainData::CATEGORY_DANGEON && cave.type == terrain &&
                        chip && chip->sizeWidth == 2;
             });
    }
    // The two flags may belong to different monsters, as each is searched for on its own.
    for (const DungeonData& dungeon : Data::dungeonData)
        if (dungeon.Check(DungeonData::FLAG_ENDLESS) &&
            (!hasKind(dungeon.monsterTerrain, MonsterData::FLAG_ENDLESS_MONSTER) ||
             !hasKind(dungeon.monsterTerrain, MonsterData::FLAG_ENDLESS_BOSS)))
            Wrong(Data::dungeonData, dungeon.id, "monsterTerrain",
                  "needs an ENDLESS_MONSTER and an ENDLESS_BOSS");
}

void WorldChecks::Monsters() {
    constexpr int kBesidesFights[] = {SkillData::TYPE_GUTS, SkillData::TYPE_LAND_SPEED_UP};
    for (const MonsterData& monster : Data::monsterData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::monsterData, monster.id, column, text);
        };
        // dropDataType decides which table dropDataId refers to; with other types the id is not
        // checked.
        int to = monster.dropDataType == MonsterData::DROP_DATA_TYPE_MATERIAL ? DataTypes::Material
                 : monster.dropDataType == MonsterData::DROP_DATA_TYPE_TREASURE
                     ? DataTypes::Treasure
                     : -1;
        if (to != -1) Exists(Data::monsterData, monster.id, "dropDataId", to, monster.dropDataId);
        if (monster.parameters.size() != std::size(MonsterData::PARAM_IDS))
            wrong("parameters", "seven rows: HP MP Attack Defense Agility Luck Dexterity");
        if (monster.allyExpRate < 1) wrong("allyExpRate", "above 0");
        // Null if there is no skill with that id, which is no error here.
        const SkillData* skill = Data::skillData.Find(monster.skillId);
        if (skill && !skill->Check(SkillData::FLAG_FOR_BATTLE) &&
            !Contains(kBesidesFights, skill->type))
            wrong("skillId", fmt::format("'{}' is of use to people only", skill->name));
    }
}

void WorldChecks::Dungeons() {
    for (const DungeonData& dungeon : Data::dungeonData) {
        // Endless dungeons need no area that leads to them; others need at least one.
        bool isSomewhere = dungeon.Check(DungeonData::FLAG_ENDLESS);
        for (const AreaData& area : Data::areaData) isSomewhere |= area.dungeonId == dungeon.id;
        if (!isSomewhere) Wrong(Data::dungeonData, dungeon.id, "id", "no area leads there");
        // The game creates a dungeon again and again until it contains enough.
        if (dungeon.minEnemyHitCount > 0 && dungeon.enemyRate < 1)
            Wrong(Data::dungeonData, dungeon.id, "enemyRate", "above 0, or nobody ever comes");
        if (dungeon.minTreasureHitCount > 0 && dungeon.treasureRate < 1)
            Wrong(Data::dungeonData, dungeon.id, "treasureRate", "above 0, or no chest ever comes");
        // Looks at the first grid alone, where the second number of a row is its chance: rows {4,
        // 0} and {7, 20} pass because of the second one. Shorter rows count as no chance, and an
        // empty table has none. With atLeast 0 nothing is reported, as the dungeon needs no such
        // content.
        auto table = [&](const char* column, const Ints3& grids, int atLeast) {
            bool some = false;
            if (!grids.empty())
                for (const Ints& row : grids[0]) some |= row.size() > 1 && row[1] > 0;
            if (atLeast > 0 && !some)
                Wrong(Data::dungeonData, dungeon.id, column, "nothing in it has a chance");
        };
        table("enemyTable", dungeon.enemyTable, dungeon.minEnemyHitCount);
        table("treasureTable", dungeon.treasureTable, dungeon.minTreasureHitCount);
        // Enemies and chests share the places, so 10 and 8 are too many though each would fit
        // alone.
        if (dungeon.minEnemyHitCount + dungeon.minTreasureHitCount > 17)
            Wrong(Data::dungeonData, dungeon.id, "minEnemyHitCount", "there are only 17 places");
        if (dungeon.distance < 1) Wrong(Data::dungeonData, dungeon.id, "distance", "above 0");
    }
}

// Bosses with their own caves, and chests as rewards of fights.
void WorldChecks::Guests() {
    for (const SpecialBossData& boss : Data::specialBossData) {
        const Chip* chip = Data::mapChipData.Find(boss.chipId);
        if (!chip || (chip->category != Chip::CATEGORY_DUNGEON_TOLLIVER &&
                      chip->category != Chip::CATEGORY_DUNGEON_MORVO))
            Wrong(Data::specialBossData, boss.id, "chipId", "is no special dungeon");
        Some(Data::treasureData, fmt::format("one of group {}", boss.rewardGroupId),
             [&](const TreasureData& treasure) { return treasure.group == boss.rewardGroupId; });
    }
    // Both count from 0 to 6, so 49 combinations need a chest of their own.
    for (int week = 0; week < 7; week++)
        for (int rank = 0; rank < 7; rank++)
            Some(Data::treasureData, fmt::format("a SCORE_RANKING of week {}, rank {}", week, rank),
                 [&](const TreasureData& treasure) {
                     return treasure.Check(TreasureData::FLAG_SCORE_RANKING) &&
                            treasure.week == week && treasure.rank == rank;
                 });
    Some(Data::treasureData, "a PVP_REWARD", [](const TreasureData& treasure) {
        return treasure.Check(TreasureData::FLAG_PVP_REWARD);
    });
}

// A draw is repeated until it finds a prize, so each group needs a prize for every possible rank.
void WorldChecks::Lottery(const BaseTable& table, const BaseGacha& gacha, const Ints& rankRates,
                          const BaseTable& prizes, int usualRank, bool forces) {
    // Searches the prize table for one group and rank. It goes on after the first match, so that
    // all matching jobs are tested for whether somebody can be hired.
    auto needs = [&](int group, int rank) {
        bool any = false;
        for (int id = 0; id < prizes.size(); id++) {
            // Ids without a record give null. The casts to references below throw if a record has
            // no group or rank, so the prize table must have records with both.
            BaseData* prize = prizes[id];
            if (!prize || dynamic_cast<IGroup&>(*prize).group != group ||
                dynamic_cast<IRank&>(*prize).rank != rank)
                continue;
            any = true;
            if (auto* job = dynamic_cast<const JobData*>(prize);
                job && job->type != JobData::TYPE_RESIDENT)
                Wrong(prizes, id, "jobRank", "a lottery draws it, but nobody can be hired for it");
        }
        if (!any)
            Wrong(table, gacha.id, "rankRates",
                  fmt::format("no {} of group {} has rank {}", prizes.name, group, rank));
    };
    // A row holds a group and its rate; groups with a rate below 1 are not drawn here and need no
    // prizes.
    for (const Ints& row : gacha.GroupRateTable()) {
        if (row[1] < 1) continue;
        // The usual rank is needed whatever rankRates says.
        needs(row[0], usualRank);
        // Index 0 stands for rank 3: rates {0, 10, 5} ask for prizes of ranks 4 and 5.
        for (size_t i = 0; i < rankRates.size(); i++)
            if (rankRates[i] > 0) needs(row[0], int(i) + 3);
    }
    // With `forces`, a group with an extra rate needs rank 6, too, even if its usual rate is 0.
    if (forces)
        for (const Ints& row : gacha.GroupSRankExtraRateTable())
            if (row[1] > 0) needs(row[0], 6);
}

void WorldChecks::Prizes() {
    // Prepares a table before Lottery reads it. An exception from NewGame becomes an error of that
    // record, so the remaining ones are still tested.
    auto ready = [&](auto& table) {
        for (auto& gacha : table) {
            try {
                gacha.NewGame();
            } catch (const std::exception& e) {
                Wrong(table, gacha.id, "groupRateTable", e.what());
            }
        }
        // Samples 36 dates: the start, the middle and day 31 of twelve months, the last one also
        // for shorter months.
        for (int month = 1; month <= 12; month++)
            for (int day : {1, 15, 31})
                Some(table, fmt::format("one for month {}, day {}", month, day),
                     [=](const BaseGacha& gacha) { return gacha.IsDuring(month, day); });
    };
    // Comes before `all`, which combines the rates of these records with each lottery.
    ready(Data::gachaFriendData);
    auto all = [&](auto& table, const BaseTable& prizes, int usualRank) {
        ready(table);
        for (auto& gacha : table) {
            // A lottery is tested with its own rates and then with those of each friend lottery.
            // The extra rates do not depend on these, so the first call covers them.
            Lottery(table, gacha, gacha.rankRates, prizes, usualRank, true);
            for (auto& friends : Data::gachaFriendData)
                Lottery(table, gacha, friends.rankRates, prizes, usualRank, false);
        }
    };
    all(Data::gachaJobData, Data::jobData, 3);
    all(Data::gachaEquipData, Data::equipData, 2);
    all(Data::gachaChipData, Data::mapChipData, 2);
    all(Data::gachaItemData, Data::itemData, 2);

    for (const ValuableData& valuable : Data::valuableData)
        if (valuable.bonusType == ValuableData::VALUABLE_TYPE_ITEM_MAX)
            Wrong(Data::valuableData, valuable.id, "bonusType", "nothing in the game asks for it");

    int places = 0;
    // The rates are added over all slots, so a single rate may be small: 16 slots of rate 5 reach
    // the 80.
    for (const SlotData& slot : Data::slotData) places += slot.rate;
    if (places < 80) Missing(Data::slotData, "80 places on the wheel, all rates together");
}

// A monster that the player must see off in numbers has to live in several areas. Turf, where the
// first monsters live, is everywhere.
void WorldChecks::Lives(const BaseTable& table, int id, std::string_view column, int monsterId) {
    constexpr int kTurf = 1, kEnough = 3;
    const MonsterData& monster = Data::monsterData.Get(monsterId);
    int areas = 0;
    // An area counts if its level lies in the monster's range and, except for turf, its terrain is
    // the same. A monster of terrain 2 for levels 3 to 5 is reported if just two areas of terrain
    // 2 have such levels.
    for (const AreaData& area : Data::areaData)
        areas += (monster.terrain == kTurf || monster.terrain == area.terrain) &&
                 monster.areaLevelMin <= area.level && area.level <= monster.areaLevelMax;
    if (areas < kEnough)
        Wrong(table, id, column, fmt::format("'{}' lives in {} areas", monster.name, areas));
}

void WorldChecks::Steps() {
    for (const ResearchData& research : Data::researchData) {
        int kinds = 0;
        // Minima and maxima belong together by index, and the size is tested before the access.
        // With minCosts {0, 5, 2} and maxCosts {0, 9}, index 2 is reported, while the two kinds of
        // material are in order.
        for (size_t i = 0; i < research.minCosts.size(); i++) {
            kinds += research.minCosts[i] > 0;
            if (research.minCosts[i] > 0 &&
                (research.maxCosts.size() <= i || research.maxCosts[i] < 1))
                Wrong(Data::researchData, research.id, "maxCosts", "above 0 where minCosts are");
        }
        if (kinds < 1 || kinds > 2)
            Wrong(Data::researchData, research.id, "minCosts", "one or two kinds of material");
        for (const Ints& term : research.findTermScript) {
            // A term starts with its command, followed here by the id of the earlier research. The
            // text has to contain its name exactly as the table spells it.
            if (term.size() < 2 || term[0] != Script::Researched) continue;
            const std::string& first = Data::researchData.Get(term[1]).name;
            if (research.findTermText.find(first) == std::string::npos)
                Wrong(Data::researchData, research.id, "findTermText",
                      fmt::format("'{}' comes first", first));
        }
    }
    // Finds a house whose studio chip can be used for surveys and which is open to the job group;
    // a house with group −1 is open to all.
    auto canSurvey = [](int jobGroup) {
        return Data::houseData.First([=](const HouseData& house) {
            const Chip* desk = Data::mapChipData.Find(house.studioId);
            return desk && desk->facilityData().Check(FacilityData::FLAG_SURVEYABLE) &&
                   (house.jobGroup == -1 || house.jobGroup == jobGroup);
        });
    };
    for (const SurveyData& survey : Data::surveyData) {
        if (survey.minHearts < 1 || survey.maxHearts < 1)
            Wrong(Data::surveyData, survey.id, "minHearts", "above 0");
        if (survey.jobGroupId != -1 && !canSurvey(survey.jobGroupId))
            Wrong(Data::surveyData, survey.id, "jobGroupId", "none of them may have a map table");
    }
    // Expects the ranks without gaps: with a size of 8, the ids 1 to 7.
    EveryId(Data::pvPBattleData, 1, Data::pvPBattleData.size() - 1);
    for (const PvPBattleData& rank : Data::pvPBattleData)
        if (rank.levelUpBorder < 1 || rank.levelDownBorder < 1)
            Wrong(Data::pvPBattleData, rank.id, "levelUpBorder", "both borders are above 0");
    for (const CampaignData& campaign : Data::campaignData) {
        if (campaign.periodOfTime < 1)
            Wrong(Data::campaignData, campaign.id, "periodOfTime", "a day or more");
        for (const Ints& line : campaign.clearTerm)
            if (line.size() > 1 && line[0] == Script::FriendMonsterNum)
                Lives(Data::campaignData, campaign.id, "clearTerm", line[1]);
    }
    for (const MissionData& mission : Data::missionData)
        if (mission.condType == MissionData::TYPE_MONSTAER_DEFEAT && mission.condTarget != -1)
            Lives(Data::missionData, mission.id, "condTarget", mission.condTarget);
    // A price below 1 is accepted if buyTerm sets a condition instead.
    for (const ValuableData& valuable : Data::valuableData)
        if (valuable.isShopItem() && valuable.coinPrice < 1 && valuable.buyTerm.empty())
            Wrong(Data::valuableData, valuable.id, "coinPrice", "the shop would give it away");
}

void WorldChecks::Stories() {
    const EventData* opening = Data::eventData.Find(EVENT_FIRST_TALK);
    if (opening && !opening->onceLimit)
        Wrong(Data::eventData, EVENT_FIRST_TALK, "onceLimit",
              "the opening would begin again and again");
    for (const EventData& event : Data::eventData) {
        if (!event.termScript.empty() && !event.onceLimit)
            Wrong(Data::eventData, event.id, "onceLimit", "it would happen in every frame");
        // An event that calls itself through other events would never end.
        List<int> calls{event.id};
        // The list grows while it is read, so the loop goes by index and asks for the size again
        // each time. It ends because an id is added once at most, even if other events call each
        // other in a circle. If event 5 calls 8 and 8 calls 5, the list is 5, 8, and reading 8
        // reports event 5.
        for (size_t i = 0; i < calls.size(); i++)
            if (const EventData* called = Data::eventData.Find(calls[i]))
                for (const Ints& line : called->execScript)
                    if (line.size() > 1 && line[0] == Script::Event) {
                        if (line[1] == event.id)
                            Wrong(Data::eventData, event.id, "execScript", "it runs itself");
                        if (std::find(calls.begin(), calls.end(), line[1]) == calls.end())
                            calls.push_back(line[1]);
                    }
    }
    // Buildings with an unlimited stock must be given only once.
    auto gives = [](const Ints2& script, int chip) {
        return std::ranges::any_of(script, [=](const Ints& line) {
            return line.size() > 1 && line[0] == Script::Building && line[1] == chip;
        });
    };
    // Looks for unlimited chips that both a research and an event give; the error is placed at the
    // research and names the event.
    for (const Chip& chip : Data::mapChipData)
        for (const ResearchData& research : Data::researchData)
            if (chip.facilityData().infiniteStock() && gives(research.effectScript, chip.id))
                for (const EventData& event : Data::eventData)
                    if (gives(event.execScript, chip.id))
                        Wrong(Data::researchData, research.id, "effectScript",
                              fmt::format("event {} gives '{}', too", event.id, chip.name));
    for (const TutorialData& step : Data::tutorialData) {
        if (step.endTermScript.empty())
            Wrong(Data::tutorialData, step.id, "endTermScript", "without it the step never starts");
        if (step.explains.size() < 2)
            Wrong(Data::tutorialData, step.id, "explains", "two texts: before and after a touch");
    }
    // Bits 0 to 49 without 31 make 49 situations, and each needs a balloon.
    for (int bit = 0; bit < 50; bit++) {
        if (bit == 31) continue;
        // Shifted as 64 bits, because the higher bits do not fit an int.
        auto situation = BalloonFlags(int64_t(1) << bit);
        Some(Data::balloonData, fmt::format("something to say in situation {}", bit),
             [=](const BalloonData& balloon) { return balloon.CheckFlag(situation); });
    }
}

}  // namespace

void CheckWorld(Sheets& sheets) { WorldChecks(sheets).Run(); }

}  // namespace game
