/*
 * Takes the areas of the map's grid from unplayable through closed and opened to explored, and
 * changes their land to match. ToPlayable rebuilds the ground under mist, OpenArea shows it and
 * has Fill place the contents, and CompleteArea makes it territory and has HandOver release them.
 * CloseArea brings mist back but leaves the area opened. Each change checks the state first and
 * returns false if it does not fit. Touched mist is kept in touchedHide_ and frame_, which Update
 * counts and DrawDynamic reads.
 */
#include "game/map/area_system.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/random.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/define.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/treasure_data.h"
#include "game/economy/material_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/effect_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/components/treasure_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_chip_color_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/map/territory_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/peace_rate.h"
#include "game/screens/people/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/area_boards.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/info_system.h"
#include "game/view/sprites.h"
#include "game/view/touched_building.h"
#include "graphics/graphics.h"

namespace game {
namespace {

using Animation = ModifyAnimationComponent;

constexpr int kChestDepth = 35;                  // in front of the tree or rock in its cell
// Black at half alpha. Having a colour at all also serves as a mark: HandOver releases only a
// chest that has one, and LeaveShadow knows an unseen building by its black.
constexpr ColorComponent kShadow{0, 0, 0, 128};  // for things that are still under the mist

// The origin is the area's first cell, as AreaIndexToLocation gives it, not its centre.
std::vector<Location> CellsOf(const MapComponent& map, Location origin) {
    return CellUtil::GetRange(origin.x, origin.y, map.areaWidth, map.areaHeight, Direction::UP);
}

// A building can span several cells, with its parts linked as parent and children, so all of them
// are shown together with the chip.
void Uncover(Entity& chip) {
    chip.RemoveInvisible();
    if (Entity* parent = chip.cell().parent; IsAlive(parent)) parent->RemoveInvisible();
    for (Entity* child : chip.cell().children)
        if (IsAlive(child)) child->RemoveInvisible();
}

// The old animation is removed first, so one that is still running gives way to the new one.
void Animate(Entity& e, const Animation& animation) {
    e.RemoveModifyAnimation().AddModifyAnimation(animation);
}

bool IsBoss(const Entity& e) {
    return e.hasMonster() && e.monster().Check(MonsterComponent::FLAG_BOSS);
}
bool IsCaptive(const Entity& e) {
    return e.hasHuman() && e.human().Check(HumanComponent::FLAG_POW);
}
bool IsAreaTreasure(const Entity& e) {
    return e.hasTreasure() && e.treasure().GetData().isSpecial();
}
// Entities that are no longer alive are passed over. The test is a plain function pointer, so a
// lambda given to it must not capture anything.
Entity* First(const Entities& entities, bool (*fits)(const Entity&)) {
    return Search(entities, [&](const Entity* e) { return IsAlive(e) && fits(*e); });
}

// False: the cell already has mist.
bool Cover(World& world, Location at) {
    // A cell without living ground gives false as well, so CloseArea takes territory away only
    // where mist was really added.
    Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
    if (!IsAlive(ground) || MapHideSystem::GetSmoke(ground)) return false;
    return CellSystem::AddChild(
        ground, &MapHideSystem::CreateHideSmoke(world, at.x, at.y, AreaData::STATE_OPENED));
}

// The form may not exist, and then there is nothing to redraw.
void RedrawGround() {
    if (const auto& form = AppData::Get().frmGame_) form->UpdateStaticRender();
}

}  // namespace

int AreaSystem::areaRowsNum() const { return int(world_.map().areas.size()); }

// The first row speaks for all of them, so the grid must be rectangular. Without rows there is no
// areas[0] to ask.
int AreaSystem::areaColsNum() const {
    const auto& areas = world_.map().areas;
    return areas.empty() ? 0 : int(areas[0].size());
}

// Negative cells are caught before the division, which rounds towards zero: with a width of 10,
// cell -3 would land in area 0. There is no upper limit here; GetArea answers nullptr for an index
// past the end.
Index AreaSystem::AreaIndexOfContains(int xi, int yi) const {
    const MapComponent& map = world_.map();
    if (xi < 0 || yi < 0) return {-1, -1};
    return {xi / map.areaWidth, yi / map.areaHeight};
}

// Gives the area's lowest cell, the reverse of the division in AreaIndexOfContains: with a width
// of 10, index 2 starts at cell 20.
Location AreaSystem::AreaIndexToLocation(Index index) const {
    const MapComponent& map = world_.map();
    return {index.x * map.areaWidth, index.y * map.areaHeight};
}

// With even sizes there is no middle cell, and this takes the lower of the two: a width of 10 and
// an origin of 20 give 20 + 5 - 1 = 24. Fill places everything relative to this cell.
Location AreaSystem::GetCenter(Index index) const {
    const MapComponent& map = world_.map();
    Location origin = AreaIndexToLocation(index);
    return {origin.x + map.areaWidth / 2 - 1, origin.y + map.areaHeight / 2 - 1};
}

bool AreaSystem::IsOutOfAreaRange(Index index) const {
    return index.x < 0 || index.y < 0 || index.x >= areaColsNum() || index.y >= areaRowsNum();
}

// The grid is stored by rows, so y comes first.
Entity* AreaSystem::GetArea(Index index) const {
    return IsOutOfAreaRange(index) ? nullptr : world_.map().areas[index.y][index.x];
}

// Compares ids rather than positions, and gives nullptr if no living area has this data.
Entity* AreaSystem::GetArea(const AreaData& data) const {
    for (const Entities& row : world_.map().areas)
        for (Entity* area : row)
            if (IsAlive(area) && area->area().dataId == data.id) return area;
    return nullptr;
}

// Searches the grid for the very same entity. Null, dead or unknown areas give an empty result,
// and the changes of state rely on this check before they read the area.
std::optional<Index> AreaSystem::GetAreaIndex(const Entity* area) const {
    if (!IsAlive(area)) return {};
    for (int y = 0; y < areaRowsNum(); y++)
        for (int x = 0; x < areaColsNum(); x++)
            if (GetArea(Index{x, y}) == area) return Index{x, y};
    return {};
}

// A missing area counts as closed, so CountAreaStateOf(STATE_CLOSED) includes empty places in the
// grid.
int AreaSystem::GetAreaState(const Entity* area) {
    return IsAlive(area) ? area->area().state : int(AreaData::STATE_CLOSED);
}

// Writes the bare state only. Mist, contents, territory and events stay as they are; OpenArea and
// CompleteArea change those too.
void AreaSystem::SetAreaState(int state, Entity* area) {
    if (IsAlive(area)) area->area().state = state;
}

int AreaSystem::CountAreaStateOf(int state) const {
    int count = 0;
    for (const Entities& row : world_.map().areas)
        count +=
            int(std::ranges::count(row, state, [](Entity* area) { return GetAreaState(area); }));
    return count;
}

// Leaves out the areas that the data has as explored from the beginning: 5 explored with 2 of them
// from the start give 3. The result never drops below 0.
int AreaSystem::CountExploredArea() const {
    int fromTheStart = 0;
    for (const AreaData& data : Data::areaData)
        fromTheStart += data.initState == AreaData::STATE_EXPLORED;
    return std::max(CountAreaStateOf(AreaData::STATE_EXPLORED) - fromTheStart, 0);
}

// In hundredths of a percent: 3 explored areas of 16 give 30000 / 16 = 1875, which is 18.75%. It
// multiplies before it divides, as the integer division would otherwise give 0 until all areas are
// explored.
int AreaSystem::CalcPeaceRate() const {
    return areasNum() ? CountAreaStateOf(AreaData::STATE_EXPLORED) * 10000 / areasNum() : 0;
}

// The share of one area on the same scale, rounded down: 16 areas give 625 each, 7 areas give
// 1428.
int AreaSystem::GetPeaceRaiseRatePerArea() const { return areasNum() ? 10000 / areasNum() : 0; }

// ---- Changes of state

void AreaSystem::Init(World& world) {
    // A loaded world already has its chests, so only their depth is set and none are created
    // again.
    if (world.isLoaded()) {
        for (Entity& e : world.GetSubSet(ComponentType::Treasure))
            if (IsAreaTreasure(e)) e.depth().extra = kChestDepth;  // older realms have less
        return;
    }
    for (int y = 0; y < areaRowsNum(); y++)
        for (int x = 0; x < areaColsNum(); x++) {
            // In a new world, areas explored from the start never pass through OpenArea, so Fill
            // does not run for them and their chests are placed here.
            const Entity* area = GetArea(Index{x, y});
            if (!IsAlive(area) || area->area().state != AreaData::STATE_EXPLORED) continue;
            if (int chest = area->area().GetData().treasureId; chest != -1)
                world.CreateTreasure(GetCenter({x, y}), chest);
        }
}

// Areas of the group that are past STATE_UNPLAYABLE are skipped by the other overload. The result
// is true even if nothing changed.
bool AreaSystem::ToPlayable(int areaGroup) {
    for (const AreaData& data : Data::areaData)
        if (data.group == areaGroup) ToPlayable(GetArea(data));
    return true;
}

bool AreaSystem::ToPlayable(Entity* area) {
    auto index = GetAreaIndex(area);
    if (!index || area->area().state != AreaData::STATE_UNPLAYABLE) return false;
    area->area().state = AreaData::STATE_CLOSED;
    const MapComponent& map = world_.map();
    auto& ground = world_.system<MapSystem>();
    Location origin = AreaIndexToLocation(*index);
    for (Location at : CellsOf(map, origin))
        if (Entity* chip = MapSystem::GetMapChip(map, at.x, at.y, false)) {
            // The water edge has to go while the chip still exists.
            ground.RemoveWaterEdge(*chip);
            chip->Destroy();
        }
    // Runs only after the whole area is cleared, so that new chips do not meet old ones.
    ground.CreateMapChips(world_, origin.x, origin.y, map.areaWidth, map.areaHeight,
                          MapSystem::MapChipCreationFlags::AreaToPlayable);
    for (Location at : CellsOf(map, origin)) {
        // The chips have to be looked up again, because those from the first loop were destroyed.
        Entity* chip = MapSystem::GetMapChip(map, at.x, at.y, false);
        if (!IsAlive(chip)) continue;
        // The ground stays invisible under its mist until Uncover shows it in OpenArea or
        // ToTerritory clears the cell.
        chip->AddInvisible();
        CellSystem::AddChild(
            chip, &MapHideSystem::CreateHideSmoke(world_, at.x, at.y, AreaData::STATE_CLOSED));
        ground.SetModifyState(at.x, at.y, ModifyState::None);
    }
    // The new ground can cost more or less to walk on, so path finding has to learn of it once all
    // chips stand.
    world_.system<PathFindingSystem>().UpdateNodeCost(origin.x, origin.y, map.areaWidth,
                                                      map.areaHeight);
    RedrawGround();
    return true;
}

bool AreaSystem::OpenArea(int dataId) {
    const AreaData* data = Data::areaData.Find(dataId);
    return data && OpenArea(GetArea(*data));
}

// Works only on a closed area, so Fill cannot place the contents twice. The mist stays on the
// cells, but now has hit points and lets the land be seen.
bool AreaSystem::OpenArea(Entity* area) {
    auto index = GetAreaIndex(area);
    if (!index || area->area().state != AreaData::STATE_CLOSED) return false;
    area->area().state = AreaData::STATE_OPENED;
    const MapComponent& map = world_.map();
    Location origin = AreaIndexToLocation(*index);
    Entities shown;
    for (Location at : CellsOf(map, origin)) {
        Entity* chip = MapSystem::GetMapChip(map, at.x, at.y, false);
        Entity* smoke = MapHideSystem::GetSmoke(chip);
        // Cells without mist are already open and are not reported as shown.
        if (!smoke) continue;
        smoke->seb().frame = 0;
        AddParameterToHideSmoke(*smoke);
        Uncover(*chip);
        shown.push_back(chip);
    }
    // The contents are placed before the event goes out, so its handlers find them there.
    Fill(*index, area->area().GetData());
    world_.Send(EventType::OpenArea, shown);
    for (const Entity* chip : shown)  // a town may reach into it, and its land needs no explorers
        if (Location at = At(*chip); world_.system<TownSystem>().IsTownTerritory(at.x, at.y))
            ToTerritory(world_, at.x, at.y, 0);
    return true;
}

// Places the contents of an area: a building, a chest, a person who wants to join, and the guards.
void AreaSystem::Fill(Index index, const AreaData& data) {
    Location center = GetCenter(index);
    // An id that is not in the data means that the area has no building.
    if (const MapChipData* chip = Data::mapChipData.Find(data.secretChipId)) {
        int w = chip->sizeWidth, h = chip->sizeHeight;
        // Moves the origin back so that the building ends at the centre: with a centre of 24, 24
        // and a size of 2 by 2 it starts at 23, 23.
        Location at{center.x - w + 1, center.y - h + 1};
        ChipPlaceSystem::PlaceChip(world_,
                                   {.xi = at.x,
                                    .yi = at.y,
                                    .dir = Direction::RIGHT,
                                    .chip = chip,
                                    .range = CellUtil::GetRange(at.x, at.y, w, h, Direction::DOWN),
                                    .constructEnd = true,
                                    .animation = true,
                                    .force = true,
                                    .skipConstruction = true,
                                    .hide = true});
    }
    if (data.treasureId != -1) {
        // With a centre of 24, 24 it tries 25, 25, then 25, 26, then 26, 25. If a tree or rock
        // stands on all three, the chest stays at the first one.
        Location at{center.x + 1, center.y + 1};
        for (Location next : {at, {at.x, at.y + 1}, {at.x + 1, at.y}})
            if (const Entity* ground = MapSystem::GetMapChip(world_, next.x, next.y, false);
                IsAlive(ground) && !MaterialSystem::HasNatureChild(*ground)) {
                at = next;  // not on a tree
                break;
            }
        Entity& chest = world_.CreateTreasure(at, data.treasureId);
        chest.depth().extra = kChestDepth;
        // A town's land needs no explorer to find the chest, so it can be opened at once and gets
        // no shadow.
        if (world_.system<TownSystem>().IsTownTerritory(at.x, at.y))
            chest.treasure().isOpenable = true;
        else
            chest.AddColor(kShadow);
    }

    auto& newcomers = world_.system<LazyEntityCreationSystem>();
    // A job of -1 means that nobody waits here. REWARD_JOB takes job and gender from the data,
    // while REWARD_TOWN brings the king's job with a random gender.
    int job = -1, gender = data.gender;
    if (data.rewardType == AreaData::REWARD_JOB) job = data.jobId;
    if (data.rewardType == AreaData::REWARD_TOWN)
        job = Deref(DataCache::kingData()).id, gender = Random::Rand(2);
    if (job != -1)
        newcomers.EnqueueHumanCreation(
            {.job = job,
             .at = Location{center.x + 3, center.y + 2},  // not behind the boss
             .gender = gender,
             .flag = HumanComponent::FLAG_POW},
            Direction::DOWN, AnimationSet::BEHAVIOR_EQUIP_POW);
    // Like the captive, the boss is only queued here and may appear later, which is why
    // CompleteArea runs the queue before it looks for them.
    if (data.boss != -1)
        newcomers.EnqueueEnemyMonsterCreation({.id = data.boss,
                                               .at = Location{center.x + 3, center.y + 3},
                                               .dir = Direction::DOWN,
                                               .level = data.bossLevel,
                                               .maxLevel = Define::MAX_MONSTER_LEVEL,
                                               .flag = MonsterComponent::FLAG_BOSS},
                                              index);
}

bool AreaSystem::CloseArea(int dataId) {
    const AreaData* data = Data::areaData.Find(dataId);
    return data && CloseArea(GetArea(*data));
}

// Nothing here changes the state, so the area remains STATE_OPENED and can be closed again. Cells
// that still have mist are then left alone by Cover.
bool AreaSystem::CloseArea(Entity* area) {
    auto index = GetAreaIndex(area);
    if (!index || area->area().state != AreaData::STATE_OPENED) return false;
    const MapComponent& map = world_.map();
    Location origin = AreaIndexToLocation(*index);
    auto& explorers = world_.system<DispatchSystem>();
    for (Location at : CellsOf(map, origin)) {
        if (const Dispatch* sent = explorers.SearchDispatch(at.x, at.y))
            explorers.FinishDispatch(*sent);  // they would clear the mist again
        // Nobody explores the land of a town, so clouds there would stay for ever.
        if (world_.system<TownSystem>().IsTownTerritory(at.x, at.y)) continue;
        Entities here = world_.system<CellCullingSystem>().GetCellEntities(at.x, at.y);
        if (Entity* boss = First(here, IsBoss)) {
            boss->AddColor(kShadow);
            // The boss is under the mist again, so the conquest system must not go on with it.
            world_.system<BossConquestSystem>().Forget(*boss);
        }
        // Only one chest and one captive are looked for in each cell, and those still in shadow
        // keep the colour they have.
        for (auto* is : {IsAreaTreasure, IsCaptive})
            if (Entity* found = First(here, is); found && !found->hasColor())
                found->AddColor(kShadow);
        if (Cover(world_, at)) world_.system<TerritorySystem>().SetTerritory(at.x, at.y, false);
    }
    world_.system<PathFindingSystem>().UpdateNodeCost(origin.x, origin.y, map.areaWidth,
                                                      map.areaHeight);
    world_.system<MapChipColorSystem>().ForceUpdate(2);  // else new mist stays bright at night
    return true;
}

// Without a winner no stars fly and no cleared clouds are counted, but the contents are handed
// over all the same.
bool AreaSystem::CompleteArea(int dataId, bool showEvent) {
    const AreaData* data = Data::areaData.Find(dataId);
    auto index = data ? GetAreaIndex(GetArea(*data)) : std::nullopt;
    return index && CompleteArea(*index, nullptr, showEvent);
}

// Any state but STATE_EXPLORED is accepted. The state is set before anything else, so a second
// call returns false and the rewards and the peace rate are not given twice.
bool AreaSystem::CompleteArea(Index index, Entity* winner, bool showEvent) {
    Entity* area = GetArea(index);
    if (!IsAlive(area) || area->area().state == AreaData::STATE_EXPLORED) return false;
    area->area().state = AreaData::STATE_EXPLORED;
    world_.system<LazyEntityCreationSystem>().Update(0);  // its boss may not exist yet
    const AreaData& data = area->area().GetData();
    const MapComponent& map = world_.map();
    Location origin = AreaIndexToLocation(index);
    std::vector<Location> cells = CellsOf(map, origin);
    // Every four cells share a start frame, so the mist folds up in a wave: cells 0 to 3 start at
    // 0, cells 4 to 7 at -1, and cell 10 at -2. Cells that were territory already still count for
    // n, but give no star.
    for (int n = 0; Location at : cells)
        if (ToTerritory(world_, at.x, at.y, -(n++ / 4)) && IsAlive(winner)) {
            AppData::Saved(AppData::SAVEI_CLOUD_REMOVED_NUM)++;  // or none are left for a trophy
            LaunchTownExpStar(world_, at, data.townExpCloud, *winner);
        }
    for (Location at : cells) HandOver(at, data);
    // Adds the rounded share rather than counting the areas anew, so this must happen exactly once
    // for each area.
    Deref(world_.ostrelEntity()).ostrel().peaceRate += GetPeaceRaiseRatePerArea();

    bool newJob = data.rewardType == AreaData::REWARD_JOB;
    if (showEvent) {
        if (const auto& form = AppData::Get().frmGame_)
            form->LookAt({origin.x + map.areaWidth / 2, origin.y + map.areaHeight / 2});
        if (newJob) AppData::Push(CreateNewJobFind(data.jobId, 1));
        if (world_.ostrelEntity()->ostrel().peaceRate >= kPeaceEverywhere)
            AppData::Saved(AppData::SAVEI_ENDING) = 1;
        AppData::Push(CreatePeaceRate(GetPeaceRaiseRatePerArea()));
        AppData::Push(CreateAreaOpen());
    } else if (newJob) {
        // HandOver may have found the job already through a captive in one of the cells, so only
        // an unfound one is taken.
        if (JobData* job = Data::jobData.Find(data.jobId); job && job->isUnfound()) job->Find(true);
    }
    return true;
}

// Pure black becomes full white, while other colours only regain their alpha: 0, 0, 0, 128 turns
// into 255, 255, 255, 255, but 90, 100, 140, 128 into 90, 100, 140, 255. A second call changes
// nothing, so a building may be met in several cells.
void AreaSystem::LeaveShadow(Entity& building) {
    ColorComponent* color = building.findColor();
    if (!color) return;
    if (color->r + color->g + color->b == 0) *color = {255, 255, 255, 255};  // not seen yet
    color->a = 255;  // the colours for the time of day stay
}

// The boss gives up, the captive is free, the building appears, and people may look for the chest.
void AreaSystem::HandOver(Location at, const AreaData& data) {
    Entities here = world_.system<CellCullingSystem>().GetCellEntities(at.x, at.y);
    if (Entity* boss = First(here, IsBoss)) {
        Animate(*boss, {.type = Animation::Type::Blink, .maxFrame = 20, .destroy = true});
        const PositionComponent& p = boss->position();
        world_.CreateEffect({p.x, p.y + 10, p.z}, EffectIds::FIREWORK_01);
    }
    if (Entity* captive = First(here, IsCaptive)) {
        if (data.rewardType == AreaData::REWARD_TOWN)
            AppData::ExecEvent(EVENT_CLEAR_AREA_AND_GET_TOWNHALL);
        if (JobData* job = Data::jobData.Find(data.jobId);
            job && data.rewardType == AreaData::REWARD_JOB)
            job->Find(true);
        Animate(
            *captive,
            {.type = Animation::Type::Fold, .maxFrame = 20, .anchor = kMiddle, .destroy = true});
    }
    // Without its colour the chest starts to answer touches: TellWhoIsNeededFor says nothing about
    // one that still has a colour.
    if (Entity* chest =
            First(here, [](const Entity& e) { return IsAreaTreasure(e) && e.hasColor(); }))
        chest->RemoveColor();
    if (Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
        IsAlive(chip) && chip->hasFacility())
        LeaveShadow(*chip);
}

// Returns true only if the cell was not territory before, even if it has no chip. CompleteArea
// counts its clouds and stars by this. animFrame is where the folding of the mist starts.
bool AreaSystem::ToTerritory(World& world, int xi, int yi, int animFrame) {
    auto& territory = world.system<TerritorySystem>();
    if (territory.IsTerritory(xi, yi)) return false;
    territory.SetTerritory(xi, yi, true);
    Entity* chip = MapSystem::GetMapChip(world, xi, yi, false);
    if (!IsAlive(chip)) return true;
    if (Entity* smoke = MapHideSystem::GetSmoke(chip)) {
        smoke->image().texIds = {-1};
        smoke->seb().frame = 2;
        Animate(*smoke, {.type = Animation::Type::Fold,
                         .frame = animFrame,
                         .maxFrame = 40,
                         .anchor = kMiddle,
                         .destroy = true});
        // The mist leaves the cell at once, although it is still seen until its animation ends and
        // destroys it.
        CellSystem::RemoveChild(chip, smoke);
    }
    chip->RemoveInvisible();
    // Chips that need parameters get them before the event goes out, so its handlers can use them.
    // Existing parameters are kept.
    if (const MapChipData& data = chip->mapChip().GetData();
        !chip->hasParameter() && data.Check(MapChipData::FLAG_PARAMETER))
        chip->AddParameter({.paramSet = std::make_shared<ParamSet>(CreateParamSet(data, 0))});
    world.Send(EventType::ToTerritory, chip);
    return true;
}

// The star flies from the cleared cell to the town hall of the resident's home and carries the
// experience as value1. Without a home or a living town hall there is no star.
void AreaSystem::LaunchTownExpStar(World& world, Location cell, int exp, Entity& resident) {
    constexpr int kFlight = 40;
    const ResidentComponent* home = resident.findResident();
    const Entity* hall = home && IsAlive(home->town) ? home->town->town().townhall : nullptr;
    if (!IsAlive(hall)) return;
    const PositionComponent& p = hall->position();
    Spot from = cell;
    Vector3 to{p.x, p.y, p.z};
    // Speed and height follow from the distance, so near and far stars take about the same time: a
    // distance of 200 gives a speed of 5 over 40 frames and a height of 100.
    float distance = Vector3::Distance(from, to);
    world
        .CreateEffect({.at = from,
                       .value1 = exp,
                       .seb = RESEFFECT_SEB_TOWN_EXP,
                       .depth = true,
                       .anim = true,
                       .maxFrame = kFlight + 2})
        .AddProjectile({.start = from,
                        .end = to,
                        .speed = int(distance / kFlight),
                        .maxHeight = int(distance / 2),
                        .maxFrame = kFlight,
                        .parent = &resident})
        .AddColor({255, 255, 255, 3255});  // draws it as light
}

// Mist that already has parameters is left alone, so damage done to it is not undone.
void AreaSystem::AddParameterToHideSmoke(Entity& hideSmoke) const {
    if (hideSmoke.hasParameter()) return;
    const MapChipData& smoke = Deref(DataCache::hideData());
    hideSmoke.AddParameter({.paramSet = std::make_shared<ParamSet>(CreateParamSet(smoke, 0))});
    const Entity* area = GetArea(hideSmoke.cell().xi, hideSmoke.cell().yi);
    int areaLevel = IsAlive(area) ? area->area().GetData().level : 1;
    // Spreads area levels 1 to 500 over facility levels 1 to 100: level 250 gives 1 + 249 * 99 /
    // 499 = 50, and level 500 gives 100. Higher levels stay at 100.
    int level = std::clamp(1 + (areaLevel - 1) * 99 / 499, 1, 100);
    if (Parameter* hp = hideSmoke.parameter().Get(Param::HP))
        hp->Refill(smoke.facilityData().GetMaxHp(level, 0));
}

// ---- Touches

void AreaSystem::OnEnabled() {
    world_.AddEventHandler<&AreaSystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
    world_.AddEventHandler<&AreaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}
// Every handler added in OnEnabled must be removed here with the same event, or it would still be
// called while the system is disabled.
void AreaSystem::OnDisabled() {
    world_.RemoveEventHandler<&AreaSystem::OnCameraTouchClick>(EventType::CameraTouchClick, this);
    world_.RemoveEventHandler<&AreaSystem::OnButtonTouch>(EventType::ButtonTouch, this);
}

void AreaSystem::Update(int) {
    constexpr int HIDE_BALLOON_FRAME = 60;
    // Starts again at 0 before it could overflow, as the sum never gets past INT32_MAX.
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    // A frame_ of -1 means that nothing is counted. A touch sets it to 0, and 60 updates later the
    // touched mist is forgotten.
    if (frame_ >= 0 && ++frame_ >= HIDE_BALLOON_FRAME) touchedHide_ = nullptr, frame_ = -1;
}

void AreaSystem::OnCameraTouchClick(const Vector2D<int>& point) {
    // Any touch takes the old level display away, even one that a chest answers or that hits no
    // mist.
    touchedHide_ = nullptr;
    bool choosesPlace = world_.systemManager().isPause;  // for a building, or to send somebody
    if (choosesPlace || AnswerAtChest(point)) return;
    // Chests and eggs are asked first, so mist answers only if none of them had something to tell.
    Entity* smoke = MapHideSystem::GetSmoke(TouchedBuilding(world_, point));
    if (!smoke) return;
    touchedHide_ = smoke;
    frame_ = 0;
    auto& info = world_.system<InfoSystem>();
    if (const Entity* area = GetArea(smoke->cell().xi, smoke->cell().yi); IsAlive(area))
        info.AddPopupBar(info.CreateAssistCommentBar(area->area().GetData().comment));
}

void AreaSystem::DrawDynamic(Graphics& g) {
    if (!world_.systemManager().isPause) DrawChestButtons(g, world_, loopCounter_);
    // The mist may have been destroyed since it was touched, so it is checked before it is drawn.
    // The last argument switches every 10 frames: 0 for frames 0 to 9, 1 for 10 to 19, and 0 again
    // at 25.
    if (IsAlive(touchedHide_) && !world_.system<DispatchAreaSelectSystem>().enabled())
        DrawAreaLevel(g, *touchedHide_, std::max(frame_, 0) / 10 % 2);
}

}  // namespace game
