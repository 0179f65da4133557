/*
 * Decides whether a chip may leave the map, explains a refusal to the player, and carries out the
 * removal. WhyNot is the one place for the decision; CheckDestruct wraps it with a message, and
 * Explain words the reason. DestructChip does not ask WhyNot itself, so a caller that must respect
 * the rules has to check first. A removal returns stock, announces the chips while they still
 * exist, clears children and links to the ground, lets TakeAway destroy or replace each chip, then
 * announces the cells and redraws. Land that a tower gives to its town is tested by comparing
 * areas.
 */
#include <algorithm>

#include "base/cell_util.h"
#include "base/deref.h"
#include "base/list_util.h"
#include "base/random.h"
#include "game/common/app_data.h"
#include "game/common/sound.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/wall_data.h"
#include "game/economy/material_system.h"
#include "game/economy/research_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/footprint.h"
#include "game/map/map_system.h"
#include "game/map/wall_place_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"
#include "game/view/toast.h"
#include "language/language.h"

// Removal of buildings, roads and all other chips from the map.
namespace game {
namespace {

using Chip = MapChipData;
using Objection = DestructSystem::Objection;

// Shared edges count as inside, so a rect encloses itself. With an outer rect from 0 to 10, an
// inner one from 4 to 10 fits, while one from 8 to 12 does not, since 12 > 10.
bool Encloses(const Rect& outer, const Rect& inner) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.Right() <= outer.Right() &&
           inner.Bottom() <= outer.Bottom();
}

// Whether some plots or buildings would be outside of all towns without the land of `facility`.
bool IsLandInUse(World& world, const Entity& facility) {
    std::vector<Rect> lands;  // that stay: of all halls, and of the same town's other towers
    for (const Entity& town : world.GetSubSet(ComponentType::Town))
        if (IsAlive(town.town().townhall))
            lands.push_back(TownSystem::GetTownAreaExpansionRect(*town.town().townhall));
    // A tower still under construction gives no land yet, and towers of other towns are left out,
    // though the halls of all towns are in the list.
    for (const Entity& e : world.GetSubSet(ComponentType::Facility))
        if (&e != &facility && e.hasMapChip() && !e.hasConstruction() &&
            e.facility().belongTown == facility.facility().belongTown &&
            e.facility().GetData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND))
            lands.push_back(TownSystem::GetTownAreaExpansionRect(e));
    // One single land has to hold the whole area. A plot that lies half in one land and half in
    // another counts as not covered.
    auto isCovered = [&](const Rect& area) {
        return std::ranges::any_of(lands, [&](const Rect& land) { return Encloses(land, area); });
    };
    // Only what touches the land of this facility can lose its cover, so plots and cells elsewhere
    // are not tested.
    Rect reach = TownSystem::GetTownAreaExpansionRect(facility);
    for (const Entity& e : world.GetSubSet(ComponentType::Land)) {
        Rect plot = e.land().ToRect();
        if (RectUtil::Overlap(plot, reach) && !isCovered(plot)) return true;
    }
    // True for a chip that needs town land and would lose it. Sites, chips that may stand outside
    // a territory, special facilities and chips the player cannot place do not hold the land. It
    // takes a pointer and tests for life first, since it also runs over the raw child lists of
    // cells.
    auto keeps = [&](const Entity* e) {
        if (!IsAlive(e) || e == &facility || e->hasConstruction() || !e->hasMapChip()) return false;
        const Chip& data = e->mapChip().GetData();
        return data.Check(Chip::FLAG_PLACABLE) && !data.Check(Chip::FLAG_OUT_TERRITORY_OK) &&
               !(e->hasFacility() &&
                 data.facilityData().Check(FacilityData::FLAG_SPECIAL_FACILITY)) &&
               !isCovered(Footprint::Of(*e));
    };
    // A building can be the chip of the cell itself or one of its children, so both are asked. The
    // first hit ends the search.
    for (Location at : CellUtil::GetRange(reach, Direction::DOWN)) {
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!IsAlive(ground)) continue;
        if (keeps(ground) || std::ranges::any_of(ground->cell().children, keeps)) return true;
    }
    return false;
}

// The chip only gives the world and the height; x and z come from the caller. So a removal of many
// cells can put smoke on each of them with one chip.
void Smoke(const Entity& chip, float x, float z) {
    float y = chip.mapChip().GetData().type == Chip::TYPE_ROAD ? -10 : 12;
    chip.world()
        .CreateEffect(Spot(x, y, z), EffectIds::DESTROY)
        .AddModifyAnimation({.type = ModifyAnimationComponent::Type::None, .maxFrame = 10});
}

void PlaceGround(World& world, Location at, const Chip* ground) {
    ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                       .yi = at.y,
                                       .dir = Direction::DOWN,
                                       .chip = ground,
                                       .range = {at},
                                       .constructEnd = true});
}

// Restores the ground that was there before a bridge.
void RestoreGround(World& world, Location at) {
    // Acts only where the cell still has a chip of the ground category; anything else there stays
    // as it is. The old id is read before the change, because the event reports both the old and
    // the new one.
    Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
    if (!IsAlive(ground) || ground->mapChip().GetData().category != Chip::CATEGORY_GROUND) return;
    int old = ground->mapChip().dataId;
    int id = world.system<MapSystem>().GetDefaultMapChipData(at.x, at.y).dataId;
    MapSystem::ChangeMapChip(world.map(), at.x, at.y, id, false);
    world.Send(EventType::ChangeMapChip, {ground, old, id});
}

// The island's own bridges join its parts. There is no other ground below them.
bool IsOldBridge(World& world, int xi, int yi, const Chip& chip) {
    // A log bridge that people laid later differs from the default chip of its cell, so it does
    // not match here and can be removed.
    return chip.category == Chip::CATEGORY_LOG_BRIDGE &&
           world.system<MapSystem>().GetDefaultMapChipData(xi, yi).dataId == chip.id;
}

// Last step for one chip. A chip of the bottom layer is replaced by new ground, so that the cell
// never stays without any; a chip of another layer is destroyed. Its children and its links to the
// ground have to be gone by then.
void TakeAway(Entity& chip) {
    // World, cell and data are taken first, because the code after Destroy() still needs them and
    // may not touch the chip any more.
    World& world = chip.world();
    Location at{chip.cell().xi, chip.cell().yi};
    const Chip& data = chip.mapChip().GetData();
    if (data.layer == Chip::LAYER_BOTTOM) {
        if (chip.hasFacility()) MapSystem::TakeFacilityAway(chip);
        // People lay log bridges over water. It comes back.
        if (data.category == Chip::CATEGORY_LOG_BRIDGE)
            return PlaceGround(
                world, at,
                Data::mapChipData.Find(
                    world.system<MapSystem>().GetDefaultMapChipData(at.x, at.y).dataId));
        return PlaceGround(world, at, Random::Pick(DataCache::groundData()));
    }
    // Has to come before Destroy(), since the footprint is read from the living bridge. Each cell
    // below it gets its ground back, not only the first.
    if (data.type == Chip::TYPE_BRIDGE)
        for (Location cell : CellUtil::GetRange(Footprint::Of(chip), Direction::DOWN))
            RestoreGround(world, cell);
    chip.Destroy();
    // The floor chips join with their neighbours in their looks, so the cell is joined again once
    // this one is gone.
    if (Entity* floor = MapSystem::GetMapChip(world, at.x, at.y, false);
        data.type == Chip::TYPE_FLOOR && IsAlive(floor))
        WallPlaceSystem::JoinFloors(*floor);
}

// Furniture that came with a house may be missing in the list of things to build until now.
void PutAway(Chip& chip, int num) {
    // Chips that the player cannot place never enter the stock, so removing them gives nothing
    // back.
    if (!chip.Check(Chip::FLAG_PLACABLE)) return;
    if (chip.isUnfound() && !chip.facilityData().infiniteStock()) chip.Find(true);
    chip.AddStock(num);
}

void Redraw() {
    // Without a game form there is no picture to update, and the call does nothing.
    if (const auto& town = AppData::Get().frmGame_) town->UpdateStaticRender();
}

}  // namespace

// A carpet lies as a child on the top chip and is preferred to it. The result can be null or dead,
// so callers test it with IsAlive.
Entity* DestructSystem::GetTopChip(World& world, int xi, int yi) {
    Entity* top = MapSystem::GetMapChip(world, xi, yi, true);
    if (!IsAlive(top)) return top;
    Entity* carpet = top->cell().SearchChildHasMapChipTypeOf(Chip::TYPE_FLOOR);
    return IsAlive(carpet) ? carpet : top;
}

// The first objection that applies wins, so the order of the tests decides which message the
// player gets.
Objection DestructSystem::WhyNot(World& world, int xi, int yi, const Chip* chip, bool isRangeMode) {
    const Entity* there = GetTopChip(world, xi, yi);
    // A site that can be called off is accepted before all other tests, even if the finished
    // building could not be removed. The kind is compared with what will stand there, not with the
    // chip on the cell now.
    if (ConstructionSystem::FindOrder(there) && &ConstructionSystem::KindOf(*there) == chip)
        return Objection::None;
    if (!chip || chip->Check(Chip::FLAG_NO_DESTRUCT) || IsOldBridge(world, xi, yi, *chip))
        return Objection::Forbidden;
    // In range mode only chips of the chosen kind go. The data is compared by address, so a drag
    // for one kind of road passes over another kind.
    if (!IsAlive(there) || (isRangeMode && &there->mapChip().GetData() != chip))
        return Objection::Nothing;
    // Tall grass is mown where a town wants to build.
    if (chip->type == Chip::TYPE_TERRAIN && !world.system<TownSystem>().IsTownTerritory(xi, yi))
        return Objection::Nothing;
    const FacilityComponent* facility = there->findFacility();
    // Roads, floors and other chips without a facility have no further conditions.
    if (!facility) return Objection::None;
    const FacilityData& data = there->mapChip().GetData().facilityData();
    if (HoldsTown(*there)) return Objection::HoldsTown;  // first, since the others can change
    if (data.isUpgrading) return Objection::Upgrading;
    if (data.Check(FacilityData::FLAG_RESEARCHABLE) &&
        world.system<ResearchSystem>().IsRunningResearch(*there))
        return Objection::Research;
    if (data.Check(FacilityData::FLAG_ASSIGNABLE) && std::ranges::any_of(facility->staffs, IsAlive))
        return Objection::Staff;
    return Objection::None;
}

// Passes the chip's own data to WhyNot, so the rule for terrain there applies: grass outside of
// every town territory gives false.
bool DestructSystem::IsTallGrass(World& world, Location at) {
    const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, true);
    if (!IsAlive(ground) || !ground->hasMapChip()) return false;
    const Chip& chip = ground->mapChip().GetData();
    return chip.type == Chip::TYPE_TERRAIN && WhyNot(world, at.x, at.y, &chip) == Objection::None;
}

// The cheap flag test comes first, so the search through lands, plots and cells runs only for
// buildings that extend a town.
bool DestructSystem::HoldsTown(const Entity& building) {
    return building.hasFacility() &&
           building.mapChip().GetData().facilityData().Check(FacilityData::FLAG_TOWN_AREA_EXPAND) &&
           IsLandInUse(building.world(), building);
}

// The toast flag changes only what the player sees, never the result. Land in use starts an event
// instead of a toast, and an empty cell is refused silently.
bool DestructSystem::CheckDestruct(World& world, int xi, int yi, const Chip* chip, bool isRangeMode,
                                   bool toast) {
    Objection why = WhyNot(world, xi, yi, chip, isRangeMode);
    if (toast && why == Objection::HoldsTown)
        AppData::ExecEvent(EVENT_CAN_NOT_DESTRUCT);
    else if (toast && why != Objection::None && why != Objection::Nothing)
        Toast::Add(Explain(world, xi, yi, why));
    return why == Objection::None;
}

std::string DestructSystem::Explain(World& world, int xi, int yi, Objection why) {
    if (why == Objection::Upgrading) return Language::LT("レベルアップ中は撤去できません");
    if (why == Objection::Research) return Language::LT("研究中は撤去できません");
    if (why == Objection::Staff) return Language::LT("担当者を外してからにしてください");
    // The other objections do not say enough, so the cause is looked up on the cell, from the most
    // special case to the most general. A plot without its first door is also unfinished, and
    // would get the wrong text if the tests were swapped.
    const Entity* there = GetTopChip(world, xi, yi);
    const Entity* land = LandSystem::GetLandHits(world, xi, yi);
    if (land && land->land().WaitsForFirstDoor())
        return Language::LT("この家には、まず玄関がいります");
    if ((IsAlive(there) && there->hasConstruction()) ||
        (land && !land->land().isHouseSetupFinished() &&
         !land->land().Check(LandComponent::FLAG_GIVE)))
        return Language::LT("建設が終わってからにしてください");
    if (land && !(IsAlive(there) && there->mapChip().GetData().type == Chip::TYPE_FURNITURE))
        return Language::LT("土地は、街で触れると撤去できます");  // with the menu of the plot
    if (IsAlive(there) && MaterialSystem::HasNatureChild(*there))
        return Language::LT(world.system<TownSystem>().IsTownTerritory(xi, yi)
                                ? "上に建てれば、木や石は片付きます"
                                : "街の領域外です");
    // For instance the town hall, a tower whose land is in use, or a log bridge
    bool stays = IsAlive(there) &&
                 (there->hasFacility() || there->mapChip().GetData().type == Chip::TYPE_BRIDGE);
    return Language::LT(stays ? "これは撤去できません" : "ここには撤去する物がありません");
}

bool DestructSystem::DestructChip(World& world, const Removal& r) {
    std::vector<Location> range = r.range;
    if (range.empty()) range = {{r.xi, r.yi}};
    // Three ways to choose the chip of a cell: carpets first, the top chip, or the ground when
    // r.building is false.
    auto chipAt = [&](Location at) {
        return r.carpets ? GetTopChip(world, at.x, at.y)
                         : MapSystem::GetMapChip(world, at.x, at.y, r.building);
    };
    // The chip on the chosen cell, or the first piece of its building. Its data decides what goes
    // back to the stock.
    Entity* reference = chipAt({r.xi, r.yi});
    if (IsAlive(reference)) reference = Footprint::Pieces(*reference).front();
    Entities chips;
    // Walks over a copy, because the loop appends cells to range, which would invalidate its
    // iterators.
    for (Location at : std::vector(range)) {
        Entity* chip = chipAt(at);
        if (!IsAlive(chip) || Contains(chips, chip)) continue;
        chips.push_back(chip);
        for (Entity* piece : Footprint::Pieces(*chip)) {
            if (!AddIfNotContains(chips, piece)) continue;
            for (Location cell : CellUtil::GetRange(Footprint::Of(*piece), Direction::DOWN))
                AddIfNotContains(range, cell);
        }
    }
    // Done while the reference is still alive. Five single road chips in range mode give 5 back;
    // one building of three pieces outside of range mode gives 1.
    if (r.addStock && IsAlive(reference))
        PutAway(reference->mapChip().GetData(), r.rangeMode ? int(chips.size()) : 1);

    if (!chips.empty()) {
        // Sent before anything is destroyed, so listeners can still read the chips. The event
        // after the removal carries only cells, since the chips may be gone.
        world.Send(EventType::DestructMapChips, chips, r.byAttack);
        const MapComponent& map = world.map();
        if (r.smoke)
            for (Location at : range) Smoke(*chips.front(), at.x * map.stepX, at.y * map.stepZ);
        if (r.playSe) AppData::PlaySe(AppData::RESSOUND_SND_SE_TEKKYO, *chips.front());
    }
    // Children go before their parents, so nothing is left standing on a chip that no longer
    // exists.
    for (Entity* chip : chips) RemoveOrDestroyChildren(*chip);
    // The ground drops its links to the chips before TakeAway destroys them; otherwise its list of
    // children would keep dead pointers.
    for (Location at : range) {
        Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        if (!IsAlive(ground)) continue;
        ground->RemoveMapChipRect();
        ground->RemoveConstruction();
        for (Entity* chip : chips) CellSystem::RemoveChild(ground, chip);
    }
    // A chip in the list can also have been the child of another one and be gone already, hence
    // the test.
    for (Entity* chip : chips)
        if (IsAlive(chip)) TakeAway(*chip);
    world.Send(EventType::DestructedMapChips, List<Location>(range.begin(), range.end()));
    Redraw();
    return true;
}

// Removes exactly this chip. It looks neither for other pieces nor for children, and leaves the
// link in the parent's list alone; RemoveOrDestroyChildren handles both before it calls this.
bool DestructSystem::DestructChip(Entity& chip, bool addStock, bool smoke, bool playSe) {
    World& world = chip.world();
    Location at{chip.cell().xi, chip.cell().yi};
    if (addStock) PutAway(chip.mapChip().GetData(), 1);
    world.Send(EventType::DestructMapChips, Entities{&chip}, false);
    if (smoke) Smoke(chip, chip.position().x, chip.position().z);
    if (playSe) AppData::PlaySe(AppData::RESSOUND_SND_SE_TEKKYO);
    // The chip may be destroyed here, so the cell was copied above and the chip is not used
    // afterwards.
    TakeAway(chip);
    world.Send(EventType::DestructedMapChips, List<Location>{at});
    Redraw();
    return true;
}

// It is a wall with another picture.
void DestructSystem::RemoveDoor(World& world, Location at) {
    const Entity& floor = Deref(MapSystem::GetMapChip(world, at.x, at.y, false));
    auto doors = ChipPlaceSystem::DoorsOf(floor);
    if (doors.empty()) return;
    Entity& wall = Deref(WallPlaceSystem::WallBetween(floor, doors[0].dir));
    // Looks for the plain wall with the same image as this one. Without a match the door stays and
    // nothing is sent.
    const WallData* closed = Data::wallData.First([&](const WallData& looks) {
        return looks.type == WallData::TYPE_WALL && looks.img == wall.image().texIds[0];
    });
    if (!closed) return;
    wall.seb().id = closed->seb;
    Smoke(floor, wall.position().x, wall.position().z);
    AppData::PlaySe(AppData::RESSOUND_SND_SE_TEKKYO);
    // No chip leaves the map, so only the event about changed cells is sent, and nothing goes to
    // the stock.
    world.Send(EventType::DestructedMapChips, List<Location>{at});
    Redraw();
}

// Works from the deepest level up. Each pass has to take the front child out of the list, or the
// loop would never end.
void DestructSystem::RemoveOrDestroyChildren(Entity& parent) {
    while (!parent.cell().children.empty()) {
        Entity* child = parent.cell().children.front();
        if (IsAlive(child) && child->hasCell() && !child->cell().children.empty())
            RemoveOrDestroyChildren(*child);
        if (IsAlive(child) && child->hasMapChip() && child->hasCell()) {
            // Unlinked first, since the child may be destroyed in the next call. It goes to the
            // stock with smoke but without a sound, so a building full of furniture does not play
            // one for each piece.
            CellSystem::RemoveChild(&parent, child);
            DestructChip(*child, true, true, false);
            if (IsAlive(child)) child->Destroy();  // the shore of a pond is a part of the ground
        } else if (!child || !CellSystem::DestroyChild(&parent, child)) {
            // Null entries and children that DestroyChild could not remove are dropped from the
            // list here, which keeps the loop moving.
            std::erase(parent.cell().children, child);
        }
    }
}

}  // namespace game
