/*
 * Gives visible chips their colour in the late update, in one of two ways. Without an edit mode,
 * SetMapChipColors mixes the land colour with lamplight; in an edit mode, ShowAllowed paints cells
 * white or grey after asking the system of that mode. LateUpdate first finds out whether the view,
 * the mode or the chip has changed, and dirty_ carries this, together with news from event
 * handlers, to the painting. Both ways paint through SetColor, which remembers the entities that
 * got a colour component here, so that a change of mode can take it away again.
 */
#include "game/map/map_chip_color_system.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "game/combat/dispatch_area_select_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/color_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/map_system.h"
#include "game/program/game_form.h"
#include "game/town/land_system.h"
#include "game/view/lighting_system.h"
#include "game/view/render_system.h"
#include "graphics/graph.h"

namespace game {
namespace {

// The chip that is being placed or moved.
const MapChipData* ChipOf(World& world) {
    // An enabled ChipPlaceSystem decides alone, even if it has no chip; the carried chip counts
    // only when that system is off.
    const auto* place = world.findSystem<ChipPlaceSystem>();
    if (place && place->enabled()) return place->GetMapChipData();
    const auto* carry = world.findSystem<ChipReplaceSystem>();
    return carry && carry->enabled() ? carry->mapChipData() : nullptr;
}

// Null: it is not in a house.
const MapChipData* FloorUnder(const Entity& e) {
    if (!e.hasCell()) return nullptr;
    const Entity* floor = MapSystem::GetMapChip(e.world(), At(e).x, At(e).y, false);
    if (!floor || !floor->hasMapChip()) return nullptr;
    const MapChipData& data = floor->mapChip().GetData();
    return data.category == MapChipData::CATEGORY_HOME_FLOOR ? &data : nullptr;
}

// In the evening people sit in lit rooms. A room has one floor, so it goes dark as a whole. The
// houses go dark one after the other.
bool IsInLitRoom(const Entity& e) {
    // The remainder of the floor's id puts floors into five groups, 12 minutes apart: id 7 gives 7
    // % 5 * 12 = 24.
    constexpr int kMinutes = 12, kGroups = 5;
    const MapChipData* floor = FloorUnder(e);
    return floor && LightingSystem::IsEveningIndoors(floor->id % kGroups * kMinutes);
}

Entities LampsIndoors(World& world) {
    Entities lamps;
    for (Entity* e : world.visibleEntities())
        if (e->hasMapChip() && e->mapChip().GetData().type == MapChipData::TYPE_FURNITURE &&
            RenderSystem::Shines(*e))
            lamps.push_back(e);
    return lamps;
}

// The light of lamps in the same house, in percent
int LamplightOn(const Entity& e, const Entities& lamps) {
    constexpr int kByDistance[] = {90, 80, 40};
    int light = 0;
    for (const Entity* lamp : lamps) {
        Location at = At(e), from = At(*lamp);
        // The larger of the two distances counts, so a diagonal neighbour is 1 away and gets 80,
        // the lamp's own cell gets 90, and from 3 cells on there is no light.
        size_t away = size_t(std::max(std::abs(at.x - from.x), std::abs(at.y - from.y)));
        // The brightest lamp wins; lights are not added up. The lookups of floor and land come
        // last, so that they run only for a lamp that would improve the result.
        if (away < std::size(kByDistance) && kByDistance[away] > light && FloorUnder(e) &&
            LandSystem::GetLandHits(e.world(), at.x, at.y) ==
                LandSystem::GetLandHits(e.world(), from.x, from.y))
            light = kByDistance[away];
    }
    return light;
}

}  // namespace

void MapChipColorSystem::Init(World& world) {
    // Placed or removed chips may change what is allowed, so these two handlers also throw the
    // judgements away. The ones below only set dirty_, and cells that have been judged keep their
    // colour.
    world.AddEventHandler<&MapChipColorSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&MapChipColorSystem::OnDestructedMapChips>(EventType::DestructedMapChips,
                                                                     this);
    world.AddEventHandler<&MapChipColorSystem::OnCamera>(EventType::CameraTouchDrag, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::CameraTouchPinch, this);
    world.AddEventHandler<&MapChipColorSystem::OnScreen>(EventType::ScreenOrientate, this);
    world.AddEventHandler<&MapChipColorSystem::OnGrowNature>(EventType::GrowNature, this);
}

constexpr int kGrey = 128;  // where an edit mode can do nothing

void MapChipColorSystem::LateUpdate() {
    if (const Entity* camera = world_.camera()) {
        const auto& view = AppData::Get().frmGame_;  // it may be resized behind a menu
        Rect now{int(camera->position().x), int(camera->position().y),
                 view ? view->GetGameWidth() : 0, view ? view->GetGameHeight() : 0};
        // Stores the new view and compares it with the old one in one step. The |= keeps a dirty_
        // that an event has set before.
        dirty_ |= std::exchange(oldView_, now) != now;
    }
    if (forceUpdateFrame_ > 0) dirty_ = true, forceUpdateFrame_--;
    Mode mode = FindMode();
    const MapChipData* chip = ChipOf(world_);
    if (mode != mode_ || chip != chip_) {
        mode_ = mode, chip_ = chip;
        ClearColoredEntities();
        judged_.clear();
        dirty_ = true;
        // dirty_ is dropped at the end of this frame even if SetMapChipColors returns early
        // because lighting is off. With 0 here, a later land colour other than 0 still counts as a
        // change.
        oldColor_ = 0;
    }
    if (mode == Mode::None)
        SetMapChipColors(false);
    else if (dirty_)
        ShowAllowed(mode);
    dirty_ = false;
}

MapChipColorSystem::Mode MapChipColorSystem::FindMode() const {
    auto isOn = [](const BaseSystem* system) { return system && system->enabled(); };
    // The order decides when more than one system is on. Place is tested before Carry, as in
    // ChipOf, so that the mode and chip_ belong together. Without a chip neither of them applies.
    if (isOn(world_.findSystem<LandPlaceSystem>())) return Mode::PlaceLand;
    if (isOn(world_.findSystem<DestructSystem>())) return Mode::Remove;
    if (isOn(world_.findSystem<DispatchAreaSelectSystem>())) return Mode::Explore;
    if (!ChipOf(world_)) return Mode::None;
    return isOn(world_.findSystem<ChipPlaceSystem>()) ? Mode::Place : Mode::Carry;
}

bool MapChipColorSystem::IsAllowed(Mode mode, const Entity& ground) const {
    // For Place and Carry, chip_ must not be null. LateUpdate ensures this: FindMode returns these
    // modes only if ChipOf finds a chip, and it is stored before the painting.
    auto [x, y] = At(ground);
    if (mode == Mode::PlaceLand) return world_.system<LandPlaceSystem>().CheckPlace(x, y);
    if (mode == Mode::Explore)
        return world_.system<DispatchAreaSelectSystem>().CheckDispatch(x, y, false, false);
    if (mode == Mode::Remove) {
        // A cell counts as removable as soon as one thing there can go: something on the ground,
        // the ground chip itself, a door or a house site.
        auto goes = [&, x = x, y = y](const Entity* chip) {
            return IsAlive(chip) && chip->hasMapChip() &&
                   DestructSystem::WhyNot(world_, x, y, &ConstructionSystem::KindOf(*chip)) ==
                       DestructSystem::Objection::None;
        };
        return std::ranges::any_of(ground.cell().children, goes) || goes(&ground) ||
               !ChipPlaceSystem::DoorsOf(ground).empty() ||
               LandSystem::FindHouseSite(world_, ground.cell());
    }
    if (chip_->type == MapChipData::TYPE_BARRIER_ENTRANCE || chip_->type == MapChipData::TYPE_DOOR)
        return std::ranges::any_of(Direction::DIRECTIONS, [&, x = x, y = y](int dir) {
            return ChipPlaceSystem::CheckPlace(world_, x, y, dir, chip_);  // they turn themselves
        });
    return mode == Mode::Place ? world_.system<ChipPlaceSystem>().CheckPlace(x, y)
                               : world_.system<ChipReplaceSystem>().CheckPlace(x, y);
}

int32_t MapChipColorSystem::GetSkyColor() const {
    return mode_ == Mode::None ? LightingSystem::GetLandColor() : AppData::Rgb(kGrey, kGrey, kGrey);
}

void MapChipColorSystem::ShowAllowed(Mode mode) {
    const MapComponent& map = world_.map();
    // After a clear this fills the list with false; with an unchanged map size the judgements
    // stay. A cell is judged once, when something on it first becomes visible.
    judged_.resize(size_t(map.width) * size_t(map.height));
    bool any = false;
    for (Entity* e : world_.visibleEntities()) {
        if (!e->hasMapChip()) continue;
        auto [x, y] = At(*e);
        if (!map.Contains(x, y)) {  // the sea around the map
            // Has to be asked before SetColor adds the component. Sea that has its colour already
            // asks for no new picture.
            any |= !e->hasColor();
            SetColor(*e, kGrey, kGrey, kGrey);
            continue;
        }
        size_t cell = size_t(y) * size_t(map.width) + size_t(x);
        Entity* ground = MapSystem::GetMapChip(map, x, y, false);
        if (judged_[cell] || !ground) continue;
        judged_[cell] = any = true;
        int light = IsAllowed(mode, *ground) ? 255 : kGrey;
        SetColor(*ground, light, light, light);
    }
    if (const auto& form = AppData::Get().frmGame_; form && any) form->UpdateStaticRender();
}

void MapChipColorSystem::SetMapChipColors(bool force) {
    const auto* lighting = world_.findSystem<LightingSystem>();
    if (!lighting || !lighting->enabled()) return;
    int32_t color = LightingSystem::GetLandColor();
    constexpr int kLampsChange = 12 * 60;
    bool evening = LightingSystem::IsDark(0) && AppData::GetHour() >= AppData::HOUR_NIGHT &&
                   AppData::GetHour() < AppData::HOUR_MIDNIGHT + 2;
    // A number that goes up by one for every 720 units of the time of day. It makes the colours be
    // set again in the evening even while the land colour stays the same, because rooms go dark in
    // between.
    int lamps = evening ? AppData::GetTimeOfDay() / kLampsChange : 0;
    if (!force && !dirty_ && color == oldColor_ && lamps == oldLamps_) return;
    oldColor_ = color, oldLamps_ = lamps;
    constexpr int32_t kLamplight = AppData::Rgb(255, 222, 165);
    Entities indoors = LampsIndoors(world_);
    auto lit = [&](int shift, int light) {
        // shift selects the channel: 16 is red, 8 green and 0 blue. light says, in percent, how
        // far to go from the land colour to kLamplight.
        return Graph::Easing(color >> shift & 255, kLamplight >> shift & 255, 100, light, 0);
    };
    Entities shining;  // coloured last, because the ground colours all that stands on it
    for (Entity* entity : world_.visibleEntities()) {
        if (!entity->hasMapChip()) continue;
        if (entity->mapChip().GetData().Check(MapChipData::FLAG_AMBIENT_NO_EFFECT))
            shining.push_back(entity);
        else {
            int light = evening && IsInLitRoom(*entity) ? 100 : LamplightOn(*entity, indoors);
            SetColor(*entity, lit(16, light), lit(8, light), lit(0, light));
        }
    }
    for (Entity* entity : shining) SetColor(*entity, 255, 255, 255);
    if (const auto& form = AppData::Get().frmGame_) form->UpdateStaticRender();
}

void MapChipColorSystem::SetColor(Entity& entity, int r, int g, int b) {
    // An entity that already has a colour component keeps its alpha and is not added to the list
    // here, so one coloured elsewhere does not lose the component in ClearColoredEntities.
    if (ColorComponent* color = entity.findColor()) {
        color->r = r, color->g = g, color->b = b;
    } else {
        entity.AddColor({r, g, b, 255});
        coloredEntities_.push_back(&entity);
    }
    if (const CellComponent* cell = entity.findCell())
        for (Entity* child : cell->children)
            if (IsAlive(child)) SetColor(*child, r, g, b);
}

void MapChipColorSystem::ClearColoredEntities() {
    for (Entity* entity : coloredEntities_) entity->RemoveColor();
    coloredEntities_.clear();
}

}  // namespace game
