/*
 * Sorts growable ground chips into lists by ground category and grows plants on them at random.
 * Init builds the lists from the world; after that, events add and remove chips as ground is
 * changed, built on, cleared or added to the territory. Each update draws at most one chip per
 * group from the empty list and, if a plant grows there, moves the chip to the placed list, as
 * long as the group is below its permitted rate. Felled plants and ripening fields are looked at
 * less often. The lists may hold outdated chips, so Grow checks a chip again when it draws it.
 */
#include "game/map/grow_system.h"

#include <algorithm>
#include <climits>

#include "base/coordinate.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/common/resource_sets.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/terrain_data.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_factories.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_system.h"
#include "game/view/cell_culling_system.h"

namespace game {
namespace {

// The result is -1 for a category that is not in the list, so callers must test it before they use
// it as an index.
int GroupOf(int category) { return IndexOf(GrowSystem::NATURE_GROWABLE_CATEGORIES, category); }
int GroupOf(const Entity& chip) { return GroupOf(chip.mapChip().GetData().category); }

bool IsNature(const Entity* entity) {
    return IsAlive(entity) && entity->hasSeb() && entity->seb().res == AppData::RSRES_NATURE;
}

Entity* NatureOn(const Entity& chip) {
    for (Entity* child : chip.cell().children)
        if (IsNature(child)) return child;
    return nullptr;
}

// Free land without a building.
bool CheckNatureGrowable(const Entity& chip) {
    // Whether a plant already stands here is not tested; callers that need to know ask NatureOn as
    // well.
    const MapChipData& data = chip.mapChip().GetData();
    return (data.type == MapChipData::TYPE_TERRAIN || data.type == MapChipData::TYPE_FARMING) &&
           GroupOf(data.category) != -1 &&
           std::ranges::none_of(chip.cell().children, [](Entity* child) {
               return IsAlive(child) && child->hasMapChip();
           });
}

// Chooses what grows in a place: mostly the plant for this exact ground picture, else any plant of
// the same group.
const TerrainData* ChooseNature(const TerrainData& ground, int texId) {
    if (!Random::Hits(35)) {
        for (const TerrainData& terrain : Data::terrainData)
            if (terrain.img == texId) return Data::terrainData.Find(terrain.natureId);
        // Null here, or from Find above, means that nothing grows this time; Grow then keeps the
        // chip as a candidate.
        return nullptr;
    }
    List<const TerrainData*> candidates;
    for (const TerrainData& nature : Data::terrainData)
        if (nature.category == TerrainData::CATEGORY_NATURE &&
            nature.natureGroupId == ground.natureGroupId)
            candidates.push_back(&nature);
    if (candidates.empty()) return nullptr;
    const TerrainData* choice = nullptr;
    // A plant with a low appearRate is mostly rejected and drawn again. After ten rejections the
    // last draw stands, so the result is never null once there are candidates.
    for (int i = 0; i < 10; i++) {
        choice = Random::Pick(candidates);
        if (Random::Hits1000(choice->appearRate)) break;
    }
    return choice;
}

}  // namespace

// The position in this list is the group number used in every chip list. Ground must stay first,
// because Grow keeps group 0 out of the town's territory.
const int GrowSystem::NATURE_GROWABLE_CATEGORIES[] = {
    MapChipData::CATEGORY_GROUND, MapChipData::CATEGORY_GRASS, MapChipData::CATEGORY_SAND,
    MapChipData::CATEGORY_ROCK,   MapChipData::CATEGORY_SNOW,  MapChipData::CATEGORY_SWAMP,
    MapChipData::CATEGORY_VOLCANO};

void GrowSystem::Init(World& world) {
    using namespace ComponentType;
    const auto& territory = world.system<TerritorySystem>();
    subset_ = &world.GetSubSet(Filter::And(MapChip, Seb, Image, Cell).Nor(Facility));
    // Cleared first, so that a repeated Init does not list chips twice.
    for (auto* lists : {&allChipLists_, &territoryChipLists_, &territoryEmptyChipLists_,
                        &territoryPlacedChipLists_})
        for (Entities& list : *lists) list.clear();
    // Plants to remove are only collected in the loop and destroyed after it, so that entities do
    // not vanish while the subset is being walked.
    Entities buried;
    for (Entity& chip : *subset_) {
        Entity* nature = NatureOn(chip);
        if (!CheckNatureGrowable(chip)) {
            if (nature) buried.push_back(nature);
            continue;
        }
        // The group cannot be -1 here, because CheckNatureGrowable has already refused such chips.
        size_t group = size_t(GroupOf(chip));
        allChipLists_[group].push_back(&chip);
        // Land outside the territory counts only towards the total, which
        // GetTerritoryMaxPlacableRate compares with the territory.
        if (!territory.IsTerritory(chip.cell().xi, chip.cell().yi)) continue;
        territoryChipLists_[group].push_back(&chip);
        (nature ? territoryPlacedChipLists_ : territoryEmptyChipLists_)[group].push_back(&chip);
    }
    world.DestroyEntities(buried);  // because something was built on their cells
    if (!buried.empty()) Log::Info(fmt::format("不要な自然物を {} 個削除", buried.size()));
    world.AddEventHandler<&GrowSystem::OnChangeMapChip>(EventType::ChangeMapChip, this);
    world.AddEventHandler<&GrowSystem::OnChangeMapChips>(EventType::ChangeMapChips, this);
    world.AddEventHandler<&GrowSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&GrowSystem::OnDestructedMapChips>(EventType::DestructedMapChips, this);
    world.AddEventHandler<&GrowSystem::OnToTerritory>(EventType::ToTerritory, this);
}

int GrowSystem::GetTerritoryPlacedRate(int group) const {
    int chips = GetTerritoryChipNum(group);
    // Rounded down: one plant on three chips is 33 percent. A group without chips gives 0 instead
    // of a division by zero.
    return chips ? GetTerritoryPlacedChipNum(group) * 100 / chips : 0;
}

int GrowSystem::GetTerritoryMaxPlacableRate(int group) const {
    int all = GetAllChipNum(group), chips = GetTerritoryChipNum(group);
    if (!all || !chips) return 0;
    // With 250 of 1000 chips in the territory, 25 percent is owned and the limit is 25 * 40 / 100
    // = 10 percent. Both divisions round down, so the clamp keeps a tiny share, such as 2 of 1000,
    // at 1 percent instead of 0.
    return std::clamp(chips * 100 / all * MAX_RATE / 100, 1, MAX_RATE);
}

int GrowSystem::GetTerritoryMaxPlacableChipNum(int group) const {
    int chips = GetTerritoryChipNum(group);
    // At 10 percent, 250 chips allow 25 plants. Five chips would round down to 0, so one plant is
    // allowed wherever there is a chip at all.
    return std::max(chips * GetTerritoryMaxPlacableRate(group) / 100, std::min(chips, 1));
}

void GrowSystem::Update(int) {
    // The counter wraps to 0 before it reaches INT_MAX, so adding 1 cannot overflow.
    farmFrame_ = (farmFrame_ + 1) % INT_MAX;
    if (farmFrame_ % 5 == 0) {
        RipenFarms();
        // Runs before Grow, so a chip freed here can be planted again in the same update.
        FindFelled();
    }
    for (int group = 0; group < GROUPS; group++) Grow(group);
}

void GrowSystem::GrowUp(const Rect& glade) {
    for (int group = 0; group < GROUPS; group++) {
        Entities& empty = territoryEmptyChipLists_[group];
        Entities free;
        // Grow draws only from the empty list, so the glade stays bare while its chips are held in
        // `free`. They go back afterwards and can be planted in later updates.
        std::erase_if(empty, [&](Entity* chip) {
            bool inside = glade.Contains(chip->cell().xi, chip->cell().yi);
            if (inside) free.push_back(chip);
            return inside;
        });
        // This is the number of attempts, not of plants: Grow may return without planting, and it
        // stops at the permitted rate.
        for (int i = GetTerritoryMaxPlacableChipNum(group); i > 0; i--) Grow(group);
        empty.insert(empty.end(), free.begin(), free.end());
    }
    // Plants made in bulk should simply be there, so the pop animation that Grow gave them is
    // taken away.
    for (const Entities& grown : territoryPlacedChipLists_)
        for (Entity* chip : grown)
            if (Entity* nature = IsAlive(chip) ? NatureOn(*chip) : nullptr)
                nature->RemoveModifyAnimation();
}

// Where a tree was felled, a new one can grow.
void GrowSystem::FindFelled() {
    for (int group = 0; group < GROUPS; group++)
        std::erase_if(territoryPlacedChipLists_[group], [&](Entity* chip) {
            // The chip leaves the placed list in any case once its plant is gone. It becomes a
            // candidate again only if nothing was built on it and its ground is still of this
            // group.
            if (IsAlive(chip) && NatureOn(*chip)) return false;
            if (IsAlive(chip) && CheckNatureGrowable(*chip) && GroupOf(*chip) == group)
                AddIfNotContains(territoryEmptyChipLists_[group], chip);
            return true;
        });
}

void GrowSystem::RipenFarms() {
    using namespace ComponentType;
    for (Entity& farm : world_.GetSubSet(Filter::And(MapChip, Facility))) {
        const MapChipData& data = farm.mapChip().GetData();
        if (data.category != MapChipData::CATEGORY_FARM ||
            farm.facility().Check(FacilityComponent::FLAG_USE_COUNT_LOCK))
            continue;
        int type = data.terrainData().type;
        const TerrainData* stage = nullptr;
        // The stage of a field is not stored separately: it is the first terrain entry with the
        // field's type and its current picture frame.
        for (const TerrainData& terrain : Data::terrainData)
            if (!stage && terrain.type == type && terrain.frame == farm.seb().frame)
                stage = &terrain;
        if (!stage || !stage->Check(TerrainData::FLAG_GROW_NATURE)) continue;  // ripe
        const TerrainData* next = Data::terrainData.Find(stage->natureId);
        if (!next) continue;
        // Each run moves a field on by one stage. The new frame is also what the next run reads
        // the stage from.
        farm.seb().frame = next->frame;
        if (next->Check(TerrainData::FLAG_GROW_NATURE)) continue;
        // Only the step into the last stage gets here, so a field becomes gatherable, with full
        // Vitality, once per ripening.
        farm.AddGatherable({});
        Param::SetValue(&farm, Param::Vitality, Param::GetMaxValue(&farm, Param::Vitality));
    }
}

void GrowSystem::Grow(int group) {
    Entities& candidates = territoryEmptyChipLists_[group];
    if (candidates.empty() || GetTerritoryPlacedRate(group) >= GetTerritoryMaxPlacableRate(group))
        return;
    size_t at = size_t(Random::Rand(int(candidates.size())));
    Entity* chip = candidates[at];
    // Erases by position, so the list must not change between the draw and this call. Returns
    // below that skip it leave the chip as a candidate for a later update.
    auto drop = [&] { candidates.erase(candidates.begin() + ptrdiff_t(at)); };
    if (!IsAlive(chip) || !chip->hasMapChip()) return drop();
    if (!world_.system<TerritorySystem>().IsTerritory(chip->cell().xi, chip->cell().yi))
        return drop();  // the place has been covered
    const Entities& here =
        world_.system<CellCullingSystem>().GetCellEntities(chip->cell().xi, chip->cell().yi);
    if (std::ranges::any_of(here, &Entity::hasTreasure)) return;  // the trunk would be in the chest
    // A chip with a plant can be in the empty list, because OnChangeMapChip and
    // OnDestructedMapChips do not look for one. It is moved to the right list here.
    if (NatureOn(*chip)) {
        drop();
        AddIfNotContains(territoryPlacedChipLists_[group], chip);
        return;
    }
    if (group == 0 && world_.system<TownSystem>().IsTownTerritory(chip->cell().xi, chip->cell().yi))
        return;
    const TerrainData& ground = chip->mapChip().GetData().terrainData();
    // Such ground cannot carry plants at all, so the chip is dropped instead of being drawn again
    // and again.
    if (ground.type == -1 || ground.category != TerrainData::CATEGORY_TERRAIN ||
        !ground.Check(TerrainData::FLAG_GROW_NATURE))
        return drop();

    const TerrainData* data = ChooseNature(ground, chip->image().texIds[0]);
    if (!data) return;
    const CellComponent& cell = chip->cell();
    Entity& nature = world_.CreateNature({.at = {cell.xi, cell.yi},
                                          .y = chip->position().y,
                                          .res = AppData::RSRES_NATURE,
                                          .seb = data->seb,
                                          .img = data->img,
                                          .animation = data->Check(TerrainData::FLAG_ANIMATION)});
    nature.AddGatherable({});
    // As a child of the chip, the plant is found by NatureOn; without this, FindFelled would treat
    // it as felled.
    CellSystem::AddChild(chip, &nature);
    nature.AddModifyAnimation(
        {.type = ModifyAnimationComponent::Type::Pop, .scaleY = 0.25f, .maxFrame = 20});
    drop();
    territoryPlacedChipLists_[group].push_back(chip);
    world_.Send(EventType::GrowNature, &nature);
}

void GrowSystem::OnChangeMapChip(const ChangeMapChipEventArgs& change) {
    int oldGroup = GroupOf(Data::mapChipData.Get(change.oldDataId).category);
    int newGroup = GroupOf(Data::mapChipData.Get(change.newDataId).category);
    // Erasing before adding keeps the chip from being listed twice when both categories are in the
    // same group. Territory is not checked here; Grow drops chips outside it.
    if (oldGroup != -1) std::erase(territoryEmptyChipLists_[oldGroup], change.chip);
    if (newGroup != -1 && CheckNatureGrowable(*change.chip))
        territoryEmptyChipLists_[newGroup].push_back(change.chip);
}

void GrowSystem::OnChangeMapChips(const List<ChangeMapChipEventArgs>& changes) {
    for (const ChangeMapChipEventArgs& change : changes) OnChangeMapChip(change);
}

void GrowSystem::OnPlaceMapChips(const Entities& chips) {
    for (const Entity* chip : chips) {
        // Chips without a rectangle are skipped. For the others, the ground under every covered
        // cell stops being a candidate until OnDestructedMapChips adds it again.
        if (!IsAlive(chip) || !chip->hasMapChipRect()) continue;
        const MapChipRectComponent& rect = chip->mapChipRect();
        for (int yi = rect.yi; yi < rect.yi + rect.height; yi++)
            for (int xi = rect.xi; xi < rect.xi + rect.width; xi++) {
                Entity* ground = MapSystem::GetMapChip(world_, xi, yi, false);
                int group = IsAlive(ground) ? GroupOf(*ground) : -1;
                if (group != -1) std::erase(territoryEmptyChipLists_[group], ground);
            }
    }
}

void GrowSystem::OnDestructedMapChips(const List<Vector2D<int>>& range) {
    for (const Location& cell : range) {
        Entity* ground = MapSystem::GetMapChip(world_, cell.x, cell.y, false);
        if (IsAlive(ground) && CheckNatureGrowable(*ground))
            AddIfNotContains(territoryEmptyChipLists_[GroupOf(*ground)], ground);
    }
}

void GrowSystem::OnToTerritory(Entity* chip) {
    if (!IsAlive(chip) || !CheckNatureGrowable(*chip)) return;
    size_t group = size_t(GroupOf(*chip));
    // The event may name a chip that is already listed, and a duplicate would distort the rates.
    // The list of all chips needs no change, as Init fills it regardless of territory.
    AddIfNotContains(territoryChipLists_[group], chip);
    AddIfNotContains(
        (NatureOn(*chip) ? territoryPlacedChipLists_ : territoryEmptyChipLists_)[group], chip);
}

}  // namespace game
