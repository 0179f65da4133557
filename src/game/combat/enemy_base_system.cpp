/*
 * Looks after the places that monsters come from and the raids that they make on towns. Events of
 * placing and destroying keep enemyBases_ in step with the map, and the hour events fill the
 * generators, wake the watchmen and send monsters out at night. Update starts a raid once in each
 * full moon evening, keeps the raiders in attackEnemies_ and announces the end when that list is
 * empty. The death of a monster can leave a treasure or an egg, or bring a stronger one of its
 * kind elsewhere. The set wild_ is what nearly all of these searches walk through.
 */
#include "game/combat/enemy_base_system.h"

#include "base/list_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/choices.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/route.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/define.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/guerrilla_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/enemy_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/map/territory_system.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/town/define.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/number_image.h"
#include "game/view/projection.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {
namespace {

using Chip = MapChipData;
using Monster = MonsterComponent;

// False also for a base that is destroyed or has no chip, so callers can ask about any entry of
// enemyBases_ that still points to an entity.
bool Is(const Entity& base, int category) {
    return IsAlive(&base) && base.hasMapChip() && base.mapChip().GetData().category == category;
}
bool IsCommon(const Entity& e) {
    return !e.monster().Check(Monster::FLAG_BOSS | Monster::FLAG_AURA);
}
const AreaData* AreaOf(World& world, Location cell) {
    const Entity* area = world.system<AreaSystem>().GetArea(cell.x, cell.y);
    return IsAlive(area) ? &area->area().GetData() : nullptr;
}
// A saved rank below 0 counts as rank 0, so there are limits for caves and monsters from the
// start.
const RankData& BestRank() {
    return Data::rankData.Get(std::max(AppData::Saved(AppData::SAVEI_BEST_TOWN_RANK), 0));
}
// A destroyed chip is treated like none at all, so callers need only one test.
const Entity* ChipAt(World& world, Location cell) {
    const Entity* chip = MapSystem::GetMapChip(world, cell.x, cell.y, false);
    return IsAlive(chip) ? chip : nullptr;
}

// A random cell of the realm outside the towns that is not water; none if there is no such cell.
std::optional<Location> SomewhereWild(World& world) {
    // Every fitting cell is gathered before one is picked, so a call walks through all the land
    // outside the towns.
    std::vector<Location> cells;
    for (Location cell : world.system<TownSystem>().EnumerateLocationsOutOfTownTerritory())
        if (const Entity* chip = ChipAt(world, cell);
            chip && chip->mapChip().GetData().category != Chip::CATEGORY_WATER)
            cells.push_back(cell);
    if (cells.empty()) return std::nullopt;
    return Random::Pick(cells);
}

void PopUp(Entity& e) {
    e.RemoveModifyAnimation();
    e.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
}

void DrawLevelBox(Graphics& g, int level, int x, int y) {
    Sprites(AppData::RSRES_GAME)
        .DrawSebAnchor(g, x, y, RESGAME_SEB_LEVEL_BOX, Graphics::ANCHOR_CENTER);
    DrawNumImage(g, level, RESCOM_SEB_NUM_S_02, x + 15, y + 1, {.anchor = Graphics::ANCHOR_RIGHT});
}

}  // namespace

void EnemyBaseSystem::Init(World& world) {
    using namespace ComponentType;
    // Holds the entities that have all three components. Those added later are reported to
    // OnWildMonster.
    wild_ = &world.GetSubSet(Filter::And(Cell, ComponentType::Monster, Enemy));
    wild_->OnEntityAdded<&EnemyBaseSystem::OnWildMonster>(this);
    // Brings the box back when a raid was already going on: there must be raiders, and some town
    // must have been warned today. So attackEnemies_ has to be filled before Init runs.
    showsAttackEnemyNumBox_ =
        !attackEnemies_.empty() &&
        std::ranges::any_of(world.system<TownSystem>().towns(), [](const Entity* town) {
            return town->town().Check(TownComponent::FLAG_TODAY_ATTACK_NOTICED);
        });
    // These two are added here and not in OnEnabled, so enemyBases_ follows the map even while the
    // system is disabled.
    world.AddEventHandler<&EnemyBaseSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&EnemyBaseSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

// Whatever is added here must also be removed in OnDisabled, or it would be called twice after the
// system is enabled again.
void EnemyBaseSystem::OnEnabled() {
    world_.AddEventHandler<&EnemyBaseSystem::OnMonsterDown>(EventType::MonsterDown, this);
    world_.AddEventHandler<&EnemyBaseSystem::OnChangeHour>(EventType::ChangeHour, this);
    world_.AddEventHandler<&EnemyBaseSystem::OnChangeMonth>(EventType::ChangeMonth, this);
    world_.AddEventHandler<&EnemyBaseSystem::OnTownAttack>(EventType::TownAttack, this);
}
void EnemyBaseSystem::OnDisabled() {
    world_.RemoveEventHandler<&EnemyBaseSystem::OnMonsterDown>(EventType::MonsterDown, this);
    world_.RemoveEventHandler<&EnemyBaseSystem::OnChangeHour>(EventType::ChangeHour, this);
    world_.RemoveEventHandler<&EnemyBaseSystem::OnChangeMonth>(EventType::ChangeMonth, this);
    world_.RemoveEventHandler<&EnemyBaseSystem::OnTownAttack>(EventType::TownAttack, this);
}

// ---- Raids

// A hall that nobody repairs falls in one of the next raids.
static void TellWhoNeedsBuilder(World& world) {
    constexpr int kDamaged = 50;
    for (const Entity* town : world.system<TownSystem>().towns()) {
        const Entity* hall = town->town().townhall;
        // A hall at exactly half of its HP is already named.
        if (Param::GetRate(hall, Param::HP) <= kDamaged && !Ai::HasFreeBuilder(*town))
            InfoSystem::AddPopupAt(
                world, Language::LT("<0> 修理できる大工がいません", town->town().name), At(*hall));
    }
}

bool EnemyBaseSystem::IsAttackTiming() {
    return AppData::IsFullMoon() && AppData::IsHourBetween(20, 24);
}

void EnemyBaseSystem::Update(int) {
    constexpr int kMostAttackers = 128, kCaveEvery = 100;
    // Both lists are cleaned first, so the rest of this update meets no destroyed entity in them.
    std::erase_if(enemyBases_, &IsNullOrDestroyed);
    std::erase_if(attackEnemies_, [](const Entity* e) {  // it is gone, or its raid has ended
        return !IsAlive(e) || e->ai().priorityState != Monster::STATE_ATTACK;
    });
    auto& towns = world_.system<TownSystem>();
    if (!IsAttackTiming()) {
        // Leaving the hours of the raid makes the next evening count as new. Within them, the
        // exchange below returns false just once, so later updates do not start a second raid.
        attacked_ = false;
    } else if (!std::exchange(attacked_, true)) {
        for (Entity* town : towns.towns())
            town->town().BitOff(TownComponent::FLAG_TODAY_ATTACK_NOTICED);
        // With 128 raiders still about, nobody new is called, and the evening counts as used all
        // the same.
        if (attackEnemies_.size() < kMostAttackers) AttackTown();
    }
    // Tried again every 100 updates during these hours, because one try of GenerateDungeon can
    // fail on an unsuitable cell.
    if (frame_ % kCaveEvery == 0 && AppData::IsFullMoon() && AppData::IsHourBetween(21, 23) &&
        AppData::CheckStartFlag(AppData::DungeonGeneration) && towns.townsCount() > 0) {
        // Generators stand in the same list but do not use up the number of caves that the rank
        // allows.
        auto caves = std::ranges::count_if(
            enemyBases_, [](const Entity* e) { return Is(*e, Chip::CATEGORY_DUNGEON); });
        if (caves < BestRank().maxDangeons) GenerateDungeon();
    }
    // The flag is cleared at once, so the message comes a single time for each raid.
    if (showsAttackEnemyNumBox_ && attackEnemies_.empty()) {
        showsAttackEnemyNumBox_ = false;
        world_.system<InfoSystem>().EndAlarms();
        InfoSystem::AddPopup(world_, "襲撃が収まりました。");
        TellWhoNeedsBuilder(world_);
    }
    // Wraps before it can overflow and stays at 0 or above. DrawDynamic also takes the bobbing of
    // the boss mark from it.
    frame_ = (frame_ + 1) % INT32_MAX;
}

// Bosses, auras, animals, the largest monsters and those in a fight stay out of raids. Taking a
// pointer lets this serve as the test for a whole list, as in OnChangeHour.
static bool JoinsRaids(const Entity* who) {
    const Entity& e = *who;
    return e.ai().state != Monster::STATE_BATTLE && IsCommon(e) &&
           e.monster().data().type != MonsterData::TYPE_ANIMAL &&
           e.monster().data().size != MonsterData::SIZE_XL;
}

void EnemyBaseSystem::AttackTown() {
    for (Entity& e : *wild_)
        if (JoinsRaids(&e)) Attack(e);
}

// When a raid begins, watchmen would still be getting up. So they are called an hour earlier.
static void CallWatchmen(World& world) {
    // One frame more than the division gives, so its lost remainder does not let a watchman go too
    // early. A FRAME_TIME of 50 would give 73.
    constexpr int kHour = 3600 / AppData::FRAME_TIME + 1;
    Entities watched;
    for (Entity& e : world.GetSubSet(ComponentType::Resident)) {
        if (!e.human().Check(HumanComponent::FLAG_LOOKOUT)) continue;
        // A town counts as watched as soon as one resident is a lookout, whether he sleeps or not.
        // Only the sleepers are woken.
        AddIfNotContains(watched, e.resident().town);
        if (e.ai().state == HumanComponent::STATE_SLEEP) AISystem::WakeUpAndKeep(e, kHour);
    }
    Entities others = world.system<TownSystem>().towns();
    std::erase_if(others, [&](const Entity* town) { return Contains(watched, town); });
    // Comes first, since without any towns both lists are empty and this message is wanted. One or
    // two towns without a watch are named, three or more are only counted.
    if (watched.empty())
        InfoSystem::AddPopup(world, "満月です。見張り台にだれもいません。");
    else if (others.empty())
        InfoSystem::AddPopup(world, "満月です。見張りが早起きしました。");
    else if (others.size() > 2)  // there is no room for more names
        InfoSystem::AddPopup(world, Language::LT("満月です。街<0>つに見張りなし", others.size()));
    else
        InfoSystem::AddPopup(
            world, Language::LT("満月です。見張りなし：<0>",
                                others[0]->town().name +
                                    (others.size() > 1 ? ", " + others[1]->town().name : "")));
}

void EnemyBaseSystem::Attack(Entity& e) {
    constexpr ColorComponent kRage{255, 128, 128, 128};
    // Keeps a monster from being listed twice, which would also count it twice in the box.
    if (Contains(attackEnemies_, &e)) return;
    Location at = At(e);
    Entity* town = world_.system<TownSystem>().SearchNearestTown(at.x, at.y, true);
    if (!IsAlive(town)) return;
    // IsTownBeingAttacked compares this memory with a town, so it is set before the monster joins
    // the list.
    Remember(e, BKL::ATTACK_TARGET_TOWN_ENTITY_ID, *town);
    if (e.hasColor())
        e.color() = kRage;
    else
        e.AddColor(kRage);
    if (e.hasAnimation()) e.animation().rate = 4;
    Halt(e);
    // This is the sign of a raider: Update drops everybody from attackEnemies_ whose priorityState
    // is something else.
    e.ai().priorityState = Monster::STATE_ATTACK;
    AISystem::ChangeState(e, Monster::STATE_ATTACK, 0);
    attackEnemies_.push_back(&e);
}

// Choosing a target is slow: the monster searches a whole town and a way through half of the
// island. So only a few choose in each update, the oldest first.
bool EnemyBaseSystem::MayChooseTarget() {
    constexpr int kAtOnce = 4;
    // The exchange stores the number of this update and returns the last one seen, so the first
    // call in a new update starts the count again. The first four calls get true, and the others
    // have to ask again in a later update.
    if (std::exchange(choosingAt_, world_.updates()) != world_.updates()) choosing_ = 0;
    return choosing_++ < kAtOnce;
}

void EnemyBaseSystem::AnnihilateAttackEnemies() {
    // The list is emptied at once, so the raid counts as over while the monsters still blink. The
    // entities go away only when their animation ends.
    for (Entity* e : std::exchange(attackEnemies_, {})) {
        if (!IsAlive(e)) continue;
        Param::SetValue(e, Param::HP, 0);
        Halt(*e);
        if (e->hasAnimation()) e->animation().rate = 0;
        e->RemoveModifyAnimation();
        e->AddModifyAnimation(
            {.type = ModifyAnimationComponent::Type::Blink, .maxFrame = 15, .destroy = true});
    }
}

bool EnemyBaseSystem::IsTownBeingAttacked(const Entity* town) const {
    return IsAlive(town) && std::ranges::any_of(attackEnemies_, [&](const Entity* e) {
               return IsAlive(e) && Recall(*e, BKL::ATTACK_TARGET_TOWN_ENTITY_ID) == town;
           });
}

// ---- Caves and the monsters that come out of them

bool EnemyBaseSystem::CanPlaceDungeon(World& world, int xi, int yi,
                                      std::initializer_list<int> excluded) {
    const Entity* chip = ChipAt(world, {xi, yi});
    // Refuses cells outside the realm, cells of towns and the categories that the caller names.
    return chip && world.system<TerritorySystem>().IsTerritory(xi, yi) &&
           !world.system<TownSystem>().IsTownTerritory(xi, yi) &&
           !Contains(excluded, chip->mapChip().GetData().category);
}

Entities EnemyBaseSystem::EnumerateDungeons(bool includeTolliver) const {
    // Works on a copy, so enemyBases_ stays as it is. The result holds generators as well as
    // caves, and the cave of GuerrillaSystem comes last, so including it does not shift the other
    // indices.
    Entities all = enemyBases_;
    std::erase_if(all, &IsNullOrDestroyed);
    Entity* cave = includeTolliver ? world_.system<GuerrillaSystem>().tolliverDungeon() : nullptr;
    if (IsAlive(cave)) all.push_back(cave);
    return all;
}
Entity* EnemyBaseSystem::GetDungeon(int index, bool includeTolliver) const {
    Entities all = EnumerateDungeons(includeTolliver);
    // Any index outside the list gives null. An index is good only until a base comes or goes.
    return index >= 0 && index < int(all.size()) ? all[index] : nullptr;
}

bool EnemyBaseSystem::GenerateDungeon() {
    std::optional<Location> cell = SomewhereWild(world_);
    if (!cell) return false;
    // The chosen cell becomes the far corner of the cave: from (10, 7) the cave starts at (9, 6)
    // and covers 9 to 10 and 6 to 7.
    Location at{cell->x - 1, cell->y - 1};
    return !IsBehindRoof(world_, {at.x, at.y, 2, 2}) && PlaceDungeon(at);
}

bool EnemyBaseSystem::GenerateDungeonDebug() {
    constexpr int kTries = 100;
    for (int i = 0; i < kTries; i++)
        if (GenerateDungeon()) return true;
    return false;
}

// The cave needs free cells all around it.
bool EnemyBaseSystem::PlaceDungeon(Location at) {
    // Looks at 16 cells, the four of the cave and the ring around them. For a cave at (9, 6) these
    // are x from 8 to 11 and y from 5 to 8.
    for (int y = at.y - 1; y <= at.y + 2; y++)
        for (int x = at.x - 1; x <= at.x + 2; x++)
            if (!CanPlaceDungeon(world_, x, y, {Chip::CATEGORY_LOG_BRIDGE})) return false;
    const MapChipData& ground = ChipAt(world_, at)->mapChip().GetData();
    const AreaData* area = AreaOf(world_, at);
    // Wasteland says nothing about the land it lies in, so there the terrain of the area decides.
    // Without an area the type of the ground itself is used.
    int type = ground.category == Chip::CATEGORY_WASTELAND && area ? area->terrain
                                                                   : ground.terrainData().type;
    // The first cave terrain of the right type is taken. If there is none, nothing is placed and
    // the result is false. The cave is not put into enemyBases_ here, since OnPlaceMapChips does
    // that.
    for (const TerrainData& terrain : Data::terrainData) {
        if (terrain.category != TerrainData::CATEGORY_DANGEON || terrain.type != type) continue;
        if (!ChipPlaceSystem::PlaceChip(
                world_, {.xi = at.x,
                         .yi = at.y,
                         .dir = 1,
                         .chip = Data::mapChipData.Find(terrain.dataId),
                         .range = {at, {at.x + 1, at.y}, {at.x, at.y + 1}, {at.x + 1, at.y + 1}},
                         .constructStart = true,
                         .animation = true}))
            return false;
        InfoSystem::AddPopupAt(world_, "洞窟が出現しました", at);
        return true;
    }
    return false;
}

void EnemyBaseSystem::CreateMonster(Entity& source) {
    Location at = At(source);
    const AreaData* area = AreaOf(world_, at);
    // Chosen for the cell of the source, before the place is shifted below, so a boss or cave
    // calls what lives around itself.
    const MonsterData* data = ChooseMonsterData(world_, at, MonsterData::TYPE_MONSTER, false);
    if (!area || !data) return;
    // A building sends its monster out on the next cell in x. A boss gets it somewhere within one
    // cell, perhaps on his own.
    if (source.hasMapChip()) {
        at.x++;
    } else {
        at.x += Random::Rand(-1, 1);
        at.y += Random::Rand(-1, 1);
    }
    // The area sets both rank and level. The source goes along as the base, and by it
    // GenerateMonster counts how many each one has.
    Entity* e = world_.CreateEnemyMonster({.id = data->id,
                                           .at = at,
                                           .dir = 1,
                                           .rank = area->level,
                                           .level = area->level,
                                           .maxLevel = Define::MAX_MONSTER_LEVEL},
                                          &source, {0, 0});
    if (!e) return;
    PopUp(*e);
    e->ai().state = Monster::STATE_PATROL;
    const PositionComponent& p = e->position();
    world_.CreateEffect({p.x, 20, p.z}, EffectIds::PUFF);
}

// Each cave, and each boss who has been found, sends one monster at a time.
void EnemyBaseSystem::GenerateMonster() {
    const RankData& rank = BestRank();
    Entities sources;
    for (Entity* base : enemyBases_)
        if (Is(*base, Chip::CATEGORY_DUNGEON)) sources.push_back(base);
    // Counts common monsters only, so bosses, auras and animals do not use up maxEnemies. The loop
    // finds the bosses on the same walk.
    int common = 0;
    const auto& conquests = world_.system<BossConquestSystem>();
    for (Entity& e : *wild_) {
        if (e.monster().data().type != MonsterData::TYPE_MONSTER) continue;
        common += IsCommon(e);
        if (e.monster().Check(Monster::FLAG_BOSS) && conquests.IsFound(e)) sources.push_back(&e);
    }
    // Tested once for the whole round, before any source sends its monster.
    if (common >= rank.maxEnemies) return;
    // The sources were gathered in a list of their own, because CreateMonster adds to wild_, which
    // must not grow while it is being walked through.
    for (Entity* source : sources) {
        int children = 0;
        for (Entity& e : *wild_) children += e.enemy().enemyBase == source;
        // With a limit of 3, a source with two monsters out sends one more, and a source with
        // three waits until one is gone.
        if (children < rank.maxDangeonsEnemies) CreateMonster(*source);
    }
}

void EnemyBaseSystem::GenerateMonsterFromEnemyGenerators() {
    for (Entity* base : enemyBases_) {
        // A generator that has served its time, or whose town is gone, stays in the list but calls
        // nobody.
        if (!Is(*base, Chip::CATEGORY_ENEMY_GENERATOR) || base->facility().isUseCountLocked() ||
            !IsAlive(base->facility().belongTown))
            continue;
        // Limited by what is left in the deposit: with 3 allowed at a time and 2 left, two come,
        // and at 0 none.
        int num =
            std::min(Define::ENEMY_GENERATOR_GENERATION_NUM, Param::GetValue(base, Param::Deposit));
        for (int i = 0; i < num; i++) CreateMonster(*base);
        if (num > 0) Param::SubValue(base, Param::Deposit, num);
    }
}

void EnemyBaseSystem::OnChangeHour(int, int hour) {
    // Filled before the monsters are called further down, so a call in this same hour already
    // draws on the new deposit.
    if (hour == 20)
        for (Entity* base : enemyBases_)
            if (Is(*base, Chip::CATEGORY_ENEMY_GENERATOR)) {
                const FacilityComponent& facility = base->facility();
                // The capacity belongs to the level that limitLevel gives.
                Param::SetValue(base, Param::Deposit,
                                facility.GetData().GetProductCapacity(facility.limitLevel()), true);
            }
    // The same test that AttackTown will use, so nobody is woken when no monster could join a raid
    // at the moment.
    if (hour == 19 && AppData::IsFullMoon() && std::ranges::any_of(wild_->ToList(), JoinsRaids))
        CallWatchmen(world_);
    if (!AppData::IsNight()) return;
    GenerateMonsterFromEnemyGenerators();
    // Caves and bosses send monsters only in night hours that divide by three, such as 21, while
    // generators do so in each night hour.
    if (hour % 3 == 0) GenerateMonster();
}

void EnemyBaseSystem::OnChangeMonth(int, int) {
    for (Entity* base : enemyBases_) {
        if (!Is(*base, Chip::CATEGORY_ENEMY_GENERATOR)) continue;
        // One more for each month event, whether the generator was used or not. From
        // ENEMY_GENERATOR_LOCK_DAY_COUNT on it is locked, and nothing here opens it again.
        Param::AddValue(base, Param::UseCount, 1);
        if (Param::GetValue(base, Param::UseCount) >= Define::ENEMY_GENERATOR_LOCK_DAY_COUNT)
            base->facility().FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
    }
}

void EnemyBaseSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* e : chips) {
        if (!IsAlive(e) || !e->hasMapChipRect()) continue;
        bool calls = Is(*e, Chip::CATEGORY_ENEMY_GENERATOR);
        if (!calls && !Is(*e, Chip::CATEGORY_DUNGEON)) continue;
        // A chip that is reported twice is still listed once. Otherwise it would send twice the
        // monsters and count as two caves.
        AddIfNotContains(enemyBases_, e);
        // A generator gets its counter here, starting at 0, because OnChangeMonth adds to it.
        if (calls && e->hasParameter() && e->parameter().paramSet)
            e->parameter().paramSet->Add(Param::UseCount, 0, INT_MAX);
    }
}

void EnemyBaseSystem::OnDestructMapChips(const Entities& chips, bool) {
    // Only pointers are compared, so chips that are not bases do no harm here.
    for (Entity* e : chips) std::erase(enemyBases_, e);
}

// ---- Which monster lives where

MonsterData* EnemyBaseSystem::ChooseMonsterData(World& world, Location cell, int type,
                                                bool forZoo) {
    const AreaData* area = AreaOf(world, cell);
    const Entity* chip = ChipAt(world, cell);
    if (!area || !chip) return nullptr;
    const TerrainData* terrain = &chip->mapChip().GetData().terrainData();
    // As in PlaceDungeon, wasteland takes its terrain from the area, here from the first entry of
    // that type.
    if (chip->mapChip().GetData().category == Chip::CATEGORY_WASTELAND) {
        terrain =
            Data::terrainData.First([&](const TerrainData& t) { return t.type == area->terrain; });
        if (!terrain) return nullptr;
    }
    List<MonsterData*> fitting;
    for (MonsterData& data : Data::monsterData) {
        // One match is enough, and -1 in either field means at home everywhere. So a kind with
        // terrain -1 fits any ground, whatever its group is.
        bool atHome = data.terrain == -1 || data.terrain == terrain->type || data.group == -1 ||
                      data.group == terrain->monsterGroupId;
        // Both ends of the level range belong to it: a kind for levels 3 to 5 still lives in an
        // area of level 5.
        if (atHome && !data.isUnreleased() && data.type == type &&
            data.Check(MonsterData::FLAG_FOR_ZOO) == forZoo && data.areaLevelMin <= area->level &&
            area->level <= data.areaLevelMax)
            fitting.push_back(&data);
    }
    // Null when nothing fits, and then CreateMonster makes no monster.
    return Random::PickOr<List<MonsterData*>, MonsterData*>(fitting, nullptr);
}

// Notes a newcomer at once, so that ChooseMonster can find it even after the squares of this
// update were gathered.
void EnemyBaseSystem::OnWildMonster(Entity* e, int, void*) { roamed_.Add(At(*e)); }

Entity* EnemyBaseSystem::ChooseMonster(Location cell, int range) const {
    // All people call this, and most of them live where no monsters are. So the squares with
    // monsters are noted once an update. Monsters change their cells only after all these calls.
    if (int64_t now = world_.updates(); std::exchange(roamedAt_, now) != now) {
        // Begins with an empty record, or squares that the monsters have left would still count.
        roamed_ = {};
        wild_->Each([&](Entity&, const CellComponent& at) { roamed_.Add({at.xi, at.yi}); });
    }
    // Spares the walk over all monsters when none is near. A boss or an animal also marks its
    // square, so a yes here is only a hint and the exact tests follow.
    if (!roamed_.AnyWithin(cell, range)) return nullptr;

    Entities near;
    wild_->Each([&](Entity& e, const CellComponent& at) {
        if (Distance({at.xi, at.yi}, cell) <= range && !e.monster().Check(Monster::FLAG_BOSS) &&
            e.monster().data().type == MonsterData::TYPE_MONSTER &&
            Param::GetValue(&e, Param::HP) > 0)
            near.push_back(&e);
    });
    return Random::PickOr<Entities, Entity*>(near, nullptr);
}

// ---- What a beaten monster leaves

void EnemyBaseSystem::OnMonsterDown(Entity* e, Entity*) {
    // Monsters on the side of the people leave nothing behind.
    if (!IsAlive(e) || e->hasAlly()) return;
    // Stands before the branch for auras, so they can drop a treasure as well as an egg.
    DropItem(*e);
    const Monster& monster = e->monster();
    const MonsterData& data = monster.data();
    const PositionComponent& p = e->position();
    if (monster.isAura()) {
        if (data.eggId != -1) {
            Entity& egg = world_.CreateEgg({p.x, p.y, p.z}, data.eggId, data.id, monster.level);
            PopUp(egg);
            world_.CreateEffect({p.x, p.y, p.z}, EffectIds::SMOKE);
            world_.Send(EventType::DropEgg, &egg);
        }
        return CellSystem::DestroyChildren(e);
    }
    // With an interval of 10, the defeats 10, 20 and 30 each bring an aura. The test for less than
    // 1 is needed because 0 divides by everything.
    int defeats = data.defeatCount();
    if (data.type != MonsterData::TYPE_MONSTER || defeats < 1 ||
        defeats % Define::AURA_ENEMY_APPEAR_DEFEAT_COUNT_INTERVAL != 0)
        return;
    // The new monster is only put into a queue, to be made later. It is ten levels above the
    // beaten one, so level 12 brings 22.
    if (std::optional<Location> cell = SomewhereWild(world_))
        world_.system<LazyEntityCreationSystem>().EnqueueEnemyMonsterCreation(
            {.id = data.id,
             .at = *cell,
             .dir = e->direction().dir,
             .level = monster.level + 10,
             .maxLevel = Define::MAX_MONSTER_LEVEL,
             .flag = Monster::FLAG_AURA},
            e->hasEnemy() ? e->enemy().areaIndex : Index{});
}

void EnemyBaseSystem::DropItem(Entity& e) {
    const MonsterData& data = e.monster().data();
    // The chance is drawn here. DropTreasure does not ask for it, so a direct call gives a chest
    // whenever the kind has a treasure.
    if (e.hasAlly() || data.type != MonsterData::TYPE_MONSTER ||
        data.dropDataType == MonsterData::DROP_DATA_TYPE_NONE || !Random::Hits(data.dropRate))
        return;
    DropTreasure(e);
}

Entity* EnemyBaseSystem::DropTreasure(Entity& e) {
    const MonsterData& data = e.monster().data();
    if (data.dropDataType != MonsterData::DROP_DATA_TYPE_TREASURE) return nullptr;
    World& world = e.world();
    const MapComponent& map = world.map();
    const PositionComponent& p = e.position();
    // Keeps the chest on the map even if the monster fell beyond its edge: 50 cells of 20 units
    // allow x from 0 to 980.
    Vector3 at{std::clamp(p.x, 0.f, float((map.width - 1) * map.stepX)), p.y,
               std::clamp(p.z, 0.f, float((map.height - 1) * map.stepZ))};
    int frames = Random::Rand(20, 40);
    Location free = Ai::OutOfPalisade(world, At(e));  // raiders stand on the palisade they break
    world.CreateEffect({at.x, at.y + 10, at.z}, EffectIds::SMOKE);
    Entity& chest = world.CreateTreasure(at, data.dropDataId);
    // If the cell itself is free, start and end are the same and the chest just hops up and down;
    // otherwise it flies to the free cell. The height follows the time, so 30 frames give 60.
    chest.AddProjectile({.start = at,
                         .end = free == At(e) ? at : Vector3(Spot(free)),
                         .speed = 1,
                         .maxHeight = 2 * frames,
                         .maxFrame = frames});
    return &chest;
}

// ---- Drawing

constexpr int kTop = 44, kHeight = 17;  // of the number of raiders

// 61 while the box is shown and 0 without it, so others can start below it.
int EnemyBaseSystem::GetCountEnd() const { return showsAttackEnemyNumBox_ ? kTop + kHeight : 0; }

std::optional<Location> EnemyBaseSystem::PlaceOfRaid() const {
    // The first raider in the list who still stands. There is no place when all have fallen.
    auto attacker = std::ranges::find_if(attackEnemies_, &Ai::Stands);
    return attacker == attackEnemies_.end() ? std::nullopt : std::optional(At(**attacker));
}

void EnemyBaseSystem::Draw(Graphics& g) {
    constexpr int kBox = 164;
    if (!showsAttackEnemyNumBox_) return;
    // Counts only those who still stand, while the box stays until the list is empty, so it can
    // show 0 for a while.
    auto standing = std::ranges::count_if(attackEnemies_, &Ai::Stands);
    Sprites(AppData::RSRES_GAME).DrawSeb(g, 0, kTop, kBox);
    GameView::AddTouch(g, ID_BUTTON, 0, kTop, 40, kHeight,
                       VALUE_TOWN_ATTACK_NOTICE_BUTTON | InfoSystem::kAttackers);
    DrawNumImage(g, int64_t(standing), RESCOM_SEB_NUM_M_02, 33, kTop + 5,
                 {.anchor = Graphics::ANCHOR_RIGHT});
}

void EnemyBaseSystem::DrawDynamic(Graphics& g) {
    constexpr int kHuntedMark = 151;
    constexpr int kHalf = 16, kMiddle = 8;  // of the box with the level
    const auto& caves = world_.system<DungeonConquestSystem>();
    for (Entity& e : *wild_) {
        // Whatever its name suggests, false here means that the monster is passed over, so true
        // stands for being in the picture.
        if (!AppData::IsInOffscreen(&e)) continue;
        Pos at = AppData::ToScreenPos(&e, true);
        if (caves.IsBehindWindow({at.x, at.y + kMiddle})) continue;
        int state = e.ai().state;
        // The level is shown in these four states only, so a monster in battle has none.
        bool isAtLarge = state == Monster::STATE_SLEEP || state == Monster::STATE_PATROL ||
                         state == Monster::STATE_ATTACK || state == Monster::STATE_RECOVERY;
        // Its level would lie on signs and buttons, or on the building that hides it.
        auto isCovered = [&] {
            // For a monster at (100, 50) this is x from 84 to 116 and y from 52 to 64, with the
            // tested point (100, 58) in the middle.
            Rect box{at.x - kHalf, at.y + 2, 2 * kHalf, 2 * (kMiddle - 2)};
            return GameView::BesideOthers(box) != 0 ||
                   IsBehindBuilding(world_, At(e), {at.x, at.y + kMiddle});
        };
        if (isAtLarge && !isCovered()) DrawLevelBox(g, e.monster().level, at.x, at.y + 2);
        const MonsterData& monster = e.monster().data();
        auto mark = [&](int seb, int height) {
            Sprites(AppData::RSRES_GAME)
                .DrawSebAnchor(g, at.x, at.y - height, seb, Graphics::ANCHOR_CENTER);
        };
        // The mark shifts by one pixel every ten updates: frames 0 to 9 take away 0, frames 10 to
        // 19 take away 1.
        if (e.monster().Check(Monster::FLAG_BOSS))
            mark(RESGAME_SEB_BOSS, MonsterData::IMAGE_HEIGHTS[monster.size] - frame_ / 10 % 2);
        // Asked apart from the boss mark, so a monster can carry both. The largest size needs it
        // higher, 80 pixels instead of 35.
        if (FriendCampaignSystem::IsCampaignTargetMonster(monster.id))
            mark(kHuntedMark, monster.size == MonsterData::SIZE_XL ? 80 : 35);
    }
}

}  // namespace game
