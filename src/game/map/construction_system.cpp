/*
 * Takes building sites from the search for a worker to the finished building. A site can span
 * several cells, but progress and worker are kept in its parent. SearchAndConstruction links free
 * residents to sites at intervals; the link has two ends, workerId in the site and subject in the
 * worker, and HasWorker accepts it only if both agree. ProgressConstruction raises passingFrame,
 * and when Update finds it past endFrame it calls Complete, which lays the ground and places the
 * building. CallOff goes the other way and puts back what was there.
 */
#include "game/map/construction_system.h"

#include <algorithm>
#include <set>

#include "app/touch.h"
#include "base/cell_util.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/duties.h"
#include "game/ai/route.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/gatherable_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/destruct_system.h"
#include "game/map/map_system.h"
#include "game/map/sight.h"
#include "game/progress/event_scripts.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/button_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_system.h"
#include "game/view/game_view.h"
#include "game/view/info_system.h"
#include "game/view/menu_system.h"
#include "game/view/number_image.h"
#include "game/view/shortcut_system.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kMostWorkers = 3;  // for one town at one time
constexpr int kSearchEvery = 20;
constexpr int kSkipValue = VALUE_UI_BUTTON | ButtonIds::BuildSkip;
constexpr int kCorner = Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM;

Entity* TownOf(World& world, const Entity& e) {
    Location cell = At(e);
    return world.system<TownSystem>().SearchTown(cell.x, cell.y);
}

// A worker who has turned to something else has another subject, so the site counts as free
// although workerId still names that person.
bool HasWorker(const Entity& site) {
    const Entity* worker = site.world().GetEntity(site.construction().workerId);
    return IsAlive(worker) && worker->hasAI() && worker->ai().subject == &site;
}

}  // namespace

// Moves gatherable things and treasure from under a new building to one bare cell nearby. If there
// is none within kFar cells, they stay.
void ConstructionSystem::PushAside(World& world, const Rect& area) {
    auto isBare = [&](Location at) {
        const Entity* top = MapSystem::GetMapChip(world, at.x, at.y, true);
        if (!IsAlive(top) || top->hasFacility() || top->hasConstruction()) return false;
        const MapChipData& chip = top->mapChip().GetData();
        return chip.type == MapChipData::TYPE_ROAD ||
               (chip.type == MapChipData::TYPE_TERRAIN &&
                chip.category != MapChipData::CATEGORY_WATER);
    };
    constexpr int kFar = 3;  // a town hall has paving around it
    std::optional<Location> free;
    // The first pass takes cells in view, the second also those behind a roof, each from the
    // nearest ring outwards. So a visible cell at distance 3 wins over a hidden one at distance 1.
    for (bool isSeen : {true, false})
        for (int reach = 1; reach <= kFar && !free; reach++)
            for (Location at : RectUtil::EnumerateLocationsInRangeRect(area.x, area.y, area.width,
                                                                       area.height, reach, true))
                if (!free && isBare(at) && !(isSeen && IsBehindRoof(world, {at.x, at.y, 1, 1})))
                    free = at;
    if (!free) return;
    const MapComponent& map = world.map();
    for (Location at : CellUtil::GetRange(area, Direction::DOWN))
        for (Entity* e : Entities(world.system<CellCullingSystem>().GetCellEntities(at.x, at.y))) {
            if (!IsAlive(e) || e->hasMapChip() || !(e->hasGatherable() || e->hasTreasure()) ||
                (e->hasGatherable() && e->gatherable().isBusy()))
                continue;
            // Shifted by whole cells, things keep their offset within the cell: from (5, 5) to (7,
            // 5) x grows by 2 * stepX and z stays.
            e->position().x += float((free->x - at.x) * map.stepX);
            e->position().z += float((free->y - at.y) * map.stepZ);
            e->ChangeCell(free->x, free->y);
            world.Send(EventType::CellChange, e, map.GetCellKey(at.x, at.y));
        }
}

void ConstructionSystem::Init(World& world) {
    using namespace ComponentType;
    // The other methods walk through this set, so Init has to run before them.
    sites_ = &world.GetSubSet(Filter::And(Cell, Seb, Construction, MapChipRect));
    // The first fitting item wins. If there is none, skipItem_ stays null, and the button neither
    // appears nor reacts.
    for (ItemData& item : Data::itemData)
        if (!skipItem_ && item.bonusCategory == ItemData::BONUS_CATEGORY_COMMAND &&
            item.bonusType == ItemData::BONUS_TYPE_CMD_BUILD_SKIP)
            skipItem_ = &item;
    world.AddEventHandler<&ConstructionSystem::OnButtonTouch>(EventType::ButtonTouch, this);
    world.AddEventHandler<&ConstructionSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
}

void ConstructionSystem::Update(int) {
    frame_ = (frame_ + 1) % INT32_MAX;
    // The counter must pass 20 before anything happens, so the first search for workers comes at
    // 40.
    if (frame_ <= kSearchEvery) return;
    if (frame_ % kSearchEvery == 0) SearchAndConstruction();
    // Complete removes Construction components and so changes sites_; finished sites are therefore
    // gathered first and completed after the loop. One completion may affect another site, hence
    // the second look at each.
    Entities done;
    for (Entity& site : *sites_) {
        const ConstructionComponent& work = site.construction();
        if (!work.IsParent(site)) continue;
        // A site with endFrame 0 is done at once, which also keeps ShowProgress from dividing by
        // zero.
        if (work.endFrame == 0 || work.passingFrame > work.endFrame)
            done.push_back(&site);
        else if (site.mapChip().GetData().type == MapChipData::TYPE_CONSTRUCTION)
            ShowProgress(site);
    }
    for (Entity* site : done)
        if (IsAlive(site) && site->hasConstruction()) Complete(*site);
}

void ConstructionSystem::ShowProgress(Entity& site) {
    constexpr int kStages = 3;
    const ConstructionComponent& work = site.construction();
    // The product needs 64 bits, because a count of frames times 100 can exceed an int. The stage
    // is rounded down: 33 percent gives 99 / 100 = 0, 34 gives 1, 67 gives 2, and 3 shows only at
    // 100 percent, when passingFrame equals endFrame.
    int percent = int(int64_t(work.passingFrame) * 100 / work.endFrame);
    int stage = std::clamp(percent * kStages / 100, 0, kStages);
    for (Location at : CellUtil::GetRange(site.mapChipRect().ToRect(), Direction::DOWN))
        if (Entity* chip = MapSystem::GetMapChipBuild(world_.map(), at.x, at.y))
            chip->seb().frame = stage;
}

// First the ground is restored, then the new building is placed on it.
void ConstructionSystem::Complete(Entity& site) {
    // This is a copy, since the loop below removes the component it comes from, while range and
    // direction are still needed.
    ConstructionComponent work = site.construction();
    const MapChipData& target = work.GetData();
    Rect area = site.mapChipRect().ToRect();
    for (Location at : CellUtil::GetRange(area, Direction::DOWN))
        if (Entity* chip = MapSystem::GetMapChipBuild(world_.map(), at.x, at.y))
            chip->seb().frame = 0;
    for (Location at : work.range) {
        Entity* chip = MapSystem::GetMapChip(world_, at.x, at.y, true);
        if (chip && chip->hasConstruction()) chip->RemoveConstruction();
    }
    // If the site is the town hall itself, nothing is replaced and Restore repairs it. A hall that
    // rises from a plain site has another dataId there and goes on below.
    if (target.IsTownHall() && site.mapChip().dataId == target.id) return Restore(site);
    // Ground goes down cell by cell, because each cell may get a different one; the building then
    // covers them as one piece.
    for (Location at : work.range)
        ChipPlaceSystem::PlaceChip(world_, {.xi = at.x,
                                            .yi = at.y,
                                            .dir = work.dir,
                                            .chip = &Data::mapChipData.Get(GroundBelow(work, at)),
                                            .range = {at},
                                            .constructEnd = true});
    ChipPlaceSystem::PlaceChip(world_, {.xi = area.x,
                                        .yi = area.y,
                                        .dir = work.dir,
                                        .chip = &target,
                                        .range = {work.range.begin(), work.range.end()},
                                        .constructEnd = true,
                                        .animation = true,
                                        .force = true,
                                        .overrideUnitWidth = work.overrideUnitWidth,
                                        .overrideUnitHeight = work.overrideUnitHeight});
}

void ConstructionSystem::OnPlaceMapChips(const Entities& chips) {
    // A building moved by ChipReplaceSystem sends the same event, so this clears its new place
    // too.
    for (const Entity* e : chips)
        if (IsAlive(e) && e->hasMapChipRect() &&
            e->mapChip().GetData().type == MapChipData::TYPE_BUILDING)
            PushAside(world_, e->mapChipRect().ToRect());
}

// Under bridges and buildings in the water the water stays. If such a building was destroyed in a
// fight, its site does not know the old ground; the original map does.
int ConstructionSystem::GroundBelow(const ConstructionComponent& work, Location cell) const {
    const MapChipData& target = work.GetData();
    if (target.type != MapChipData::TYPE_BRIDGE && !target.Check(MapChipData::FLAG_WATER_ONLY))
        return GetDefualtChipId();
    if (!work.oldMapChipDataIds.empty()) return work.oldMapChipDataIds[0];
    return world().system<MapSystem>().GetDefaultMapChipData(cell.x, cell.y).dataId;
}

bool ConstructionSystem::IsConstructionParent(const Entity& site) {
    const ConstructionComponent* work = site.findConstruction();
    return work && work->IsParent(site);
}

// What a raid has destroyed. People rebuild it without cost.
static bool IsRuin(const Entity& site) {
    return &site.mapChip().GetData() == DataCache::burnmarkData();
}

// Leads from a cell of a site to its parent, if the building there counts as an order. The answer
// is null for a ruin on house land, for a chip that is repaired in place, such as a town hall, and
// for targets without FLAG_PLACABLE.
Entity* ConstructionSystem::FindOrder(const Entity* chip) {
    const ConstructionComponent* work = IsAlive(chip) ? chip->findConstruction() : nullptr;
    if (!work) return nullptr;
    if (IsRuin(*chip) ? LandSystem::GetLandHits(chip->world(), chip->cell()) != nullptr
                      : chip->mapChip().GetData().type != MapChipData::TYPE_CONSTRUCTION)
        return nullptr;
    Entity* first = MapSystem::GetMapChip(chip->world(), work->parentXi, work->parentYi, true);
    if (!IsAlive(first) || !IsConstructionParent(*first)) return nullptr;
    const MapChipData& target = first->construction().GetData();
    // Without a hall or a tower that a raid has destroyed, houses would stand outside of the town.
    bool isAwaited =
        IsRuin(*chip) && target.facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND);
    return target.Check(MapChipData::FLAG_PLACABLE) && !isAwaited ? first : nullptr;
}

const MapChipData& ConstructionSystem::KindOf(const Entity& chip) {
    const Entity* order = FindOrder(&chip);
    return order ? order->construction().GetData() : chip.mapChip().GetData();
}

std::string ConstructionSystem::NameOf(const Entity& chip) {
    // The name of an order comes first, then that of the house planned on the plot, then that of
    // the chip as it stands.
    const Entity* plot =
        FindOrder(&chip) ? nullptr : LandSystem::FindHouseSite(chip.world(), chip.cell());
    return Language::LT(plot ? plot->land().houseData().name : KindOf(chip).name);
}

// What was there before the site, if it was not plain ground
static const MapChipData* Replaced(World& world, const ConstructionComponent& work, size_t cell) {
    // A remembered id wins. Without one the category of the target decides: an entrance gives way
    // to a land boundary, reclaimed land to the default map, and a barrier entrance to a fence
    // like the one beside it. Null means that CallOff puts nothing back on this cell.
    if (cell < work.oldMapChipDataIds.size())
        return Data::mapChipData.Find(work.oldMapChipDataIds[cell]);
    Location at = work.range[cell];
    int category = work.GetData().category;
    if (category == MapChipData::CATEGORY_ENTRANCE)
        return MapChipData::FirstDataTypeOf(MapChipData::TYPE_LAND_BOUNDARY);
    if (category == MapChipData::CATEGORY_RECLAIM)
        return Data::mapChipData.Find(
            world.system<MapSystem>().GetDefaultMapChipData(at.x, at.y).dataId);
    if (category != MapChipData::CATEGORY_BARRIER_ENTRANCE) return nullptr;
    // The fence is looked for one quarter turn on from the direction of the entrance: for dir 3
    // that is (3 + 1) % 4 = 0.
    const Entity* fence =
        MapSystem::GetNeighborMapChip(world.map(), at.x, at.y, (work.dir + 1) % 4);
    bool stands = IsAlive(fence) && fence->mapChip().GetData().type == MapChipData::TYPE_BARRIER;
    return stands ? &fence->mapChip().GetData() : nullptr;
}

std::vector<Cost> ConstructionSystem::PriceOf(const Entity& order) {
    if (IsRuin(order)) return {};
    return ChipPlaceSystem::GetCosts(1, order.construction().GetData());
}

void ConstructionSystem::CallOff(Entity& order) {
    World& world = order.world();
    // Work and price are taken before DestructChip, because they are read from the site that it
    // clears away.
    ConstructionComponent work = order.construction();
    MapChipData& target = work.GetData();
    std::vector<Cost> price = PriceOf(order);
    DestructSystem::DestructChip(world, {.xi = work.parentXi,
                                         .yi = work.parentYi,
                                         .range = {work.range.begin(), work.range.end()},
                                         .smoke = true,
                                         .playSe = true});
    for (size_t i = 0; i < work.range.size(); i++)
        if (const MapChipData* old = Replaced(world, work, i))
            ChipPlaceSystem::PlaceChip(world, {.xi = work.range[i].x,
                                               .yi = work.range[i].y,
                                               .dir = work.dir,
                                               .chip = old,
                                               .range = {work.range[i]},
                                               .constructEnd = true});
    target.AddStock(1);
    for (const Cost& cost : price) AppData::AddPoint(cost.PointType, cost.Value);
}

// The pick is made anew for each call, so neighbouring cells can get different ground.
int ConstructionSystem::GetDefualtChipId() { return Random::Pick(DataCache::groundData())->id; }

// A town hall is repaired, not replaced. Its smoke and flames end with their animation.
void ConstructionSystem::Restore(Entity& hall) {
    for (Entity* effect : world_.system<EffectSystem>().SearchEffects(&hall)) {
        const SebComponent& sprite = effect->seb();
        const ResourceManager* set = AppData::GetResourceManager(sprite.res);
        // Without a loaded sprite 1 frame is assumed. With 12 frames and frame 4 showing, 12 - 4 -
        // 1 = 7 remain; the limit at 0 keeps the delay from becoming negative.
        int frames = set && set->seb[sprite.id] ? set->seb[sprite.id]->GetMaxFrame() : 1;
        effect->AddGarbage({.frame = std::max(frames - sprite.frame - 1, 0)});
    }
    Param::SetValue(&hall, Param::HP, Param::GetMaxValue(&hall, Param::HP));
}

int ConstructionSystem::GetConstructionCount() const {
    // The set counts a place once, however many sites it has: those on house land go by the cell
    // of the land, others by their parent cell. Two sites on one plot and a shop of four cells
    // make 2.
    std::set<std::pair<int, int>> places;
    for (const Entity& e : world().GetSubSet(ComponentType::Construction)) {
        const Entity* land = LandSystem::GetLandHits(world(), e.cell());
        if (land)
            places.emplace(land->land().xi, land->land().yi);
        else
            places.emplace(e.construction().parentXi, e.construction().parentYi);
    }
    return int(places.size());
}

// ---- The item that finishes all sites at once

Rect ConstructionSystem::GetSkipButton() const {
    constexpr int kSize = 40, kGap = 2;
    if (!skipItem_ || !sites_->count() || !AppData::CheckStartFlag(AppData::BuildSkip)) return {};
    int y = world_.system<InfoSystem>().GetTopY() - kGap;
    int x = MenuSystem::GetRight(y - kSize) - kSize;  // beside the button that hurries the time
    // In a narrow window it would cover the buttons that move the view, so it stands above.
    if (x - kSize < ShortcutSystem::GetRight()) y -= kSize, x = MenuSystem::GetRight(y - kSize);
    // Up to here x and y are the lower right corner. With a top at 500, y is 498; if GetRight
    // gives 300, x is 260, and the button starts at (220, 458).
    return {x - kSize, y - kSize, kSize, kSize};
}

void ConstructionSystem::Draw(Graphics& g) {
    constexpr int kButton = 117;
    Rect area = GetSkipButton();
    if (area.width == 0) return;
    int x = area.Right(), y = area.Bottom();
    GameView::KeepFromGuide(area);
    // With none in stock the button stays, in its other picture, and a touch then tells what is
    // missing.
    int stock = AppData::GetItemStock(nullptr, *skipItem_);
    DrawTouchButton(g, Sprites(AppData::RSRES_GAME), kButton, x, y,
                    {.kind = ID_BUTTON,
                     .value = kSkipValue,
                     .sprite = {.frame = stock > 0 ? 0 : 1, .anchor = kCorner},
                     .touch = world_.system<InfoSystem>().LiftedTouch({}, area)});
    DrawNumImage(g, fmt::format("x{}", stock), RESCOM_SEB_NUM_M_02, x - 3, y, {.anchor = kCorner});
}

void ConstructionSystem::OnButtonTouch(const TouchEvent& e, Entity*) {
    if (!skipItem_ || ButtonSystem::GetClicked(e) != kSkipValue) return;
    int sites = GetConstructionCount();  // they may be far away
    // The item is taken first, and nothing is finished if there was none. CompleteAll just marks
    // the sites; Update completes them.
    if (AppData::SubItem(nullptr, *skipItem_, 1)) {
        CompleteAll();
        return Toast::Add(Language::LT("工事完了 <0>か所", sites), AppData::ColorAqua);
    }
    const GameView& view = GameView::GetInstance();
    Toast::Add(Language::LT("<0>が足りません", skipItem_->name), Toast::COLOR_AQUA,
               view.GetGameWidth() * 3 / 4, view.GetGameHeight() * 3 / 4);
}

// ---- Builders

// People who have the skill come first in the list.
std::vector<Entity*> ConstructionSystem::FindBuilders() const {
    std::vector<Entity*> builders;
    for (Entity& e : world().GetSubSet(ComponentType::Resident)) {
        if (!e.hasAI() || !e.hasHuman() || !Ai::IsFree(e, Ai::kToBuild)) continue;
        bool learnt = HasSkill(e, SkillData::TYPE_BUILD);
        // Each skilled person goes to the very front: residents A, B, C, D with B and D skilled
        // give D, B, A, C.
        builders.insert(learnt ? builders.begin() : builders.end(), &e);
    }
    return builders;
}

void ConstructionSystem::SearchAndConstruction() {
    Entities sites;
    for (Entity& site : *sites_)
        if (site.construction().IsParent(site)) sites.push_back(&site);
    if (std::ranges::all_of(sites, [](const Entity* site) { return HasWorker(*site); })) return;

    std::map<Entity*, int> atWork;  // index: town; null for builders without one
    for (Entity& e : world_.GetSubSet(ComponentType::Resident))
        if (e.hasAI() && e.ai().state == HumanComponent::STATE_CONSTRUCT && IsAlive(e.ai().subject))
            atWork[TownOf(world_, *e.ai().subject)]++;
    std::vector<Entity*> builders = FindBuilders();
    for (Entity* site : sites) {
        if (HasWorker(*site)) continue;
        // The old worker may have left, and the id would still be there; -1 lets
        // SearchConstructionWithoutWorker find the site.
        site->construction().workerId = -1;
        Entity* town = TownOf(world_, *site);
        // A town that has three at work gets only skilled people. Builders must belong to the town
        // of the site, while a site outside of towns takes anyone.
        auto free = std::ranges::find_if(builders, [&](Entity* e) {
            return (atWork[town] < kMostWorkers || HasSkill(*e, SkillData::TYPE_BUILD)) &&
                   (!town || e->resident().town == town);
        });
        if (free == builders.end()) continue;
        AttachWorker(*site, **free);
        // One person takes one site in a pass, and the count rises at once. With two at work and
        // three open sites, one more unskilled builder is sent, and the other sites wait unless
        // skilled people are free.
        builders.erase(free);
        atWork[town]++;
    }
}

// What it will be, and whether nobody builds. The people of a town may all sleep, explore or have
// posts, and a new town has none.
void ConstructionSystem::TellAbout(const Entity& site) {
    if (FindOrder(&site) || LandSystem::FindHouseSite(world_, site.cell()))
        Toast::Add(Language::LT("<0>の工事現場", NameOf(site)), AppData::ColorAqua);
    const Entity* town = TownOf(world_, site);
    if (!town) return;
    // One worker anywhere in the town is enough to keep quiet; the message is for a town where no
    // site has one.
    for (Entity& other : *sites_)
        if (HasWorker(other) && TownOf(world_, other) == town) return;
    Toast::Add(Language::LT("<0>に、いま建てられる人がいません", town->town().name));
}

// Goes by workerId alone, so a site with a stale id is passed over until SearchAndConstruction has
// reset it. The worker is not attached here; that is left to the caller.
Entity* ConstructionSystem::SearchConstructionWithoutWorker(const Entity& worker) const {
    for (Entity& site : *sites_) {
        const Entity* town = TownOf(world(), site);
        if (site.construction().workerId == -1 && (!town || town == worker.resident().town))
            return &site;
    }
    return nullptr;
}

void ConstructionSystem::AttachWorker(Entity& site, Entity& worker) {
    // Both ends of the link are set here. subject comes after the change of state, so whatever
    // that change leaves there is overwritten.
    site.construction().workerId = worker.id();
    Halt(worker);
    AISystem::ChangeState(worker, HumanComponent::STATE_CONSTRUCT, 0);
    worker.ai().subject = &site;
}

// People who have the skill do more in one step.
bool ConstructionSystem::ProgressConstruction(Entity* site, const Entity& worker) {
    // True means that the worker can stop: the site is gone or its work is done. The building
    // itself is placed by Update.
    if (!IsAlive(site) || !site->hasConstruction()) return true;
    const SkillData* skill = FindSkill(worker, SkillData::TYPE_BUILD);
    ConstructionComponent& work = site->construction();
    // A skill value of 250 adds 2. One of 50 would add 0, so 1 is the least.
    work.passingFrame += skill ? std::max(skill->value / 100, 1) : 1;
    return work.passingFrame > work.endFrame;
}

void ConstructionSystem::DetachWorker(Entity* site, Entity& worker) {
    worker.ai().subject = nullptr;
    // The site may be gone already, but the worker is let go in either case. With -1 someone else
    // can take over.
    if (IsAlive(site) && site->hasConstruction()) site->construction().workerId = -1;
}

void ConstructionSystem::CompleteConstructionImmediately(Entity& site) {
    ConstructionComponent& work = site.construction();
    // One past the end, because Update asks for more than endFrame; an equal count would leave the
    // last step to a worker.
    work.passingFrame = work.endFrame + 1;
}

void ConstructionSystem::CompleteAll() {
    for (Entity& site : *sites_) CompleteConstructionImmediately(site);
}

}  // namespace game
