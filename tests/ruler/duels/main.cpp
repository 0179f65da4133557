// Finds the needed strength of a party for each area of the island: the lowest level of its best
// member with which it wins most fights, with little equipment and with the equipment of this part
// of the island.
//     duels [FIGHTS [AREA:LEVEL …]]      with other levels of some bosses
#include <cstdio>
#include <cstdlib>

#include "game/combat/boss_conquest_system.h"
#include "game/combat/exp_system.h"
#include "game/data/area_data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/economy/gear.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/fixture/team_battle.h"
#include "game/screens/people/resident_choice.h"
#include "io/asset_reader.h"

using namespace game;

namespace {

// The first one is the best fighter of the town, and the others are weaker.
constexpr struct {
    const char* job;
    int share;  // of the first one's level, in percent
} kParty[] = {{"Knight", 100}, {"Blacksmith", 75}, {"Archer", 70}, {"Lightkeeper", 60}};
// Fights raise some abilities more than others. Percent of the shown level, from HP to Love.
constexpr int kLearnt[] = {150, 120, 30, 185, 135, 150, 125, 20, 50, 120, 70, 40, 65};
constexpr int kGear[] = {0, 0, 0, 0, 1, 2, 3, 3, 4, 5, 5};  // rank of the equipment, by ring

void Dress(Entity& e, int rank) {
    for (int slot : EQUIP_SLOTS) {
        const EquipData* best = e.equip().GetEquipData(slot);
        for (const EquipData& piece : Data::equipData)
            if (piece.rank <= rank && piece.IsCraftable() && FitsSlot(piece, slot) &&
                FitOf(e, piece) == Fit::Well && piece.GetEvaluation(&e) > best->GetEvaluation(&e))
                best = &piece;
        e.equip().SetEquipData(slot, best->id, false);
    }
}

int strength_ = 0;  // the evaluation of the last party

bool Wins(const AreaData& area, int level, size_t members, int gear, uint64_t seed) {
    constexpr int kLong = 20'000;
    Random::Seed(seed);
    auto world = BattleForm::CreateWorld();
    Worlds::Instance().Battle = world;
    TeamMember own, opponents;
    strength_ = 0;
    for (JobData& job : Data::jobData) job.NewGame();  // the jobs have their first levels
    for (auto [name, share] : std::span(kParty).first(members)) {
        const JobData* job =
            Data::jobData.First([&](const JobData& one) { return one.name == name; });
        Entity* e = world->CreateHuman({.job = job->id, .at = Location{}});
        for (int id : JobData::PARAM_IDS)
            for (int i = 1; i < level * share / 100 * kLearnt[id - Param::HP] / 100; i++)
                ExpSystem::LevelUp(*e, id);
        if (gear >= 0) Dress(*e, gear);
        Param::Full(e, Param::HP), Param::Full(e, Param::MP);
        strength_ += ResidentEvaluation(*e);
        own.Entities.push_back(e);
    }
    auto add = [&](int kind, int itsLevel) {
        opponents.Entities.push_back(world->CreateEnemyMonster(
            {.id = kind, .at = Location{}, .rank = itsLevel, .level = itsLevel, .maxLevel = 1000},
            nullptr, {}));
    };
    for (int id : BossConquestSystem::ChoiceFollowerIdsRandomly(area)) add(id, area.level);
    add(area.boss, area.bossLevel);
    own.Leader = own.Entities.front(), opponents.Leader = opponents.Entities.back();
    world->Init();
    world->system<CellCullingSystem>().AutoFill = false;
    auto& battle = world->system<BattleSystem>();
    battle.Start(own, opponents, nullptr, BattleSystem::Kind::PvP, [] {});
    for (int i = 0; i < kLong && battle.state() < BattleSystem::STATE_ENDING; i++)
        world->Update(0), world->LateUpdate();
    bool won = battle.result() == BattleSystem::Result::Victory;
    Worlds::Instance().Battle = nullptr;
    world->Destroy();
    return won;
}

int LevelFor(const AreaData& area, size_t members, int gear, int fights) {
    constexpr int kHighest = 150;
    auto wins = [&](int level) {
        int won = 0;
        for (int seed = 1; seed <= fights; seed++)
            won += Wins(area, level, members, gear, uint64_t(seed));
        return won * 2 > fights;
    };
    int low = 0, high = kHighest;
    while (high - low > 1) (wins((low + high) / 2) ? high : low) = (low + high) / 2;
    wins(high);
    return high;
}

}  // namespace

void Tell(const AreaData& area, int fights) {
    int gear = kGear[area.group];
    std::printf("%2d %-26s %5d %5d", area.id, Data::monsterData.Get(area.boss).name.c_str(),
                area.level, area.bossLevel);
    for (auto [members, worn] : {std::pair(3, -1), {3, gear}, {4, gear}}) {
        int level = LevelFor(area, size_t(members), worn, fights);
        std::printf(" %4d %6d", level, strength_);
    }
    std::printf("\n");
    std::fflush(stdout);
}

int main(int count, char** arguments) {
    int fights = count > 1 ? std::atoi(arguments[1]) : 9;
    AssetReader::languageHooks.folders = [] { return std::vector<std::string>{"English.lproj"}; };
    Realm realm;
    std::printf("%-29s %5s %5s %11s %11s %11s\n", "area", "level", "boss", "3, bare", "3, dressed",
                "4, dressed");
    for (int i = 2; i < count; i++) {
        int id = 0, level = 0;
        if (std::sscanf(arguments[i], "%d:%d", &id, &level) != 2) continue;
        AreaData area = Data::areaData.Get(id);
        area.bossLevel = level;
        Tell(area, fights);
    }
    for (const AreaData& area : Data::areaData) {
        if (area.boss == -1 || count > 2) continue;
        constexpr int kSome = 4;
        bool isFace = Data::monsterData.Get(area.boss).group == -1;  // a unique monster
        if (isFace || area.id % kSome == 0) Tell(area, fights);
    }
}
